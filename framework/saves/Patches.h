#pragma once

#include <vector>

#include "engine/content/Asset.h"
#include "framework/entities/EntityReferences.h"
#include "framework/saves/GameState.h"

// Repairs of games that older versions saved.
namespace dawn {

// Changes the loaded entities in place, before they come to life. Those that it looks for may be missing.
class Patch : public Asset {
public:
    int patchVersion = 10002;  // for saves of versions below: 10002 is 1.0.2

    virtual void PatchGameState(GameState& game) = 0;
    void Describe(Fields& fields) override { FIELDS(patchVersion); }
};

// The order in which they run. There is one such asset.
class PatchesConfig : public Asset {
public:
    std::vector<Handle<Patch>> patches;
    void Describe(Fields& fields) override { FIELDS(patches); }
};

void PatchGameState(GameState& game, int saveVersion);

// Takes away the quests that once began anew without end.
class Inde7DPatch : public Patch {
public:
    void PatchGameState(GameState& game) override;
};

// ---- what several patches do ----

struct RefContextSubstitution {
    RefContext previousContext = RefContext::None, newContext = RefContext::None;
    void Describe(Fields& fields);
};

// Turns the entity made from that blueprint, if there is one, into an oil well.
void SubstituteOilModuleMainController(Dimension& dimension, int previousModuleConfig);
// Renames references of the entity made from that blueprint, none of them twice.
void UpdateRefContext(Dimension& dimension, int blueprintId, const std::vector<RefContextSubstitution>& substitutions);

void RegisterSaves(Types& types);

}  // namespace dawn
