#pragma once

#include "framework/core/TypeAlias.h"
#include "framework/saves/Patches.h"
#include "framework/scenarios/Tutorial.h"

namespace dawn {

// Scenarios that came later than the save, and that its player need not see any more.
class CompletedTutorialsPatch : public Patch {
public:
    std::vector<AuxiliaryTutorialType> completedTutorials;

    void PatchGameState(GameState& game) override { Complete(game, completedTutorials); }
    void Describe(Fields& fields) override {
        Patch::Describe(fields);
        FIELDS(completedTutorials);
    }

protected:
    static void Complete(GameState& game, const std::vector<AuxiliaryTutorialType>& tutorials) {
        Dimension& general = game.GetDimension(DimensionName::General);
        if (!general.GetEntitiesByType(TypeNamed("Tutorial")).empty())
            Tutorial::MarkOneShotTutorialAsCompleted(general, tutorials);
    }
};

}  // namespace dawn
