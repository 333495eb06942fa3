#include "engine/base/Types.h"
#include "game/patches/TutorialPatch.h"
#include "game/survivors/Needs.h"

// Repairs for saves of the game's first versions. Content lists them in its PatchesConfig.
namespace dawn {

namespace {

class CleasterPatch : public CompletedTutorialsPatch {};
class HappyBossPatch : public CompletedTutorialsPatch {};

struct RealmEntry {
    int cityNumber = 1;
    AssetId cityConfig, previousModuleConfig;
    std::vector<RefContextSubstitution> refContextSubstitutions;

    void Describe(Fields& fields) {
        fields.Add("cityNumber", cityNumber);
        fields.Add("cityConfig", cityConfig);
        fields.Add("previousModuleConfig", previousModuleConfig);
        fields.Add("refContextSubstitutions", refContextSubstitutions);
    }
};

// The hall is another one now: whoever worked there looks for a new job.
void RemoveWorkers(Dimension& city, const std::vector<RefContextSubstitution>& halls) {
    for (Entity* survivor : city.GetEntitiesByType(TypeAlias::VirodaAgentController)) {
        auto* status = survivor->GetInstanceComponent<AgentStatus>();
        if (!status || status->workRefContext == RefContext::None) continue;
        for (const RefContextSubstitution& hall : halls) {
            if (status->workRefContext != hall.previousContext && status->workRefContext != hall.newContext) continue;
            status->workRefContext = RefContext::None;
            break;
        }
    }
}

// One of the halls of old cities becomes their oil well.
class RoguePatch : public Patch {
public:
    std::vector<RealmEntry> entries;

    void PatchGameState(GameState& game) override {
        for (const RealmEntry& entry : entries) {
            Dimension* city = game.GetExistingDimension(RealmDimension(entry.cityNumber - 1));
            if (!city) continue;
            SubstituteOilModuleMainController(*city, entry.previousModuleConfig);
            UpdateRefContext(*city, entry.cityConfig, entry.refContextSubstitutions);
            RemoveWorkers(*city, entry.refContextSubstitutions);
        }
    }
    void Describe(Fields& fields) override {
        Patch::Describe(fields);
        fields.Add("entries", entries);
    }
};

}  // namespace

void RegisterPatches(Types& types) {
    types.Add<CleasterPatch>();
    types.Add<HappyBossPatch>();
    types.Add<RoguePatch>();
}

}  // namespace dawn
