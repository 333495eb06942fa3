#pragma once

#include "framework/scenarios/ScenarioStep.h"
#include "game/modules/Module.h"
#include "game/modules/Places.h"
#include "game/rewards/RewardInfo.h"

namespace dawn {

// Saves hold these numbers.
#define NARRATIVE_STATES(X)                                                            \
    X(Construction, 0) /* the level is being paid and built */                         \
    X(ClaimReward, 1)  /* it stands, and its reward waits */                           \
    X(StartScenario, 2) /* it stands, and has a story to tell before the level rises */
NAMED_ENUM(ENarrativeState, uint8_t, NARRATIVE_STATES)

struct NarrativeSettings : SettingsComponent {
    // What happens when the construction from that level on is finished.
    struct AfterLevelInfo {
        std::vector<RewardInfo> rewards;
        LocalizableText story;  // one thing that the building remembers
        AssetId scenario;       // a blueprint; a ModuleNextLevelStep in it raises the level
        void Describe(Fields& fields);
    };
    std::vector<AfterLevelInfo> levels;

    const AfterLevelInfo& GetInfo(int currentLevel) const;
    void Describe(Fields& fields) override;
};

struct NarrativeStatus : Component {
    std::vector<SingleCurrencyInstance> spendResources;  // paid for the level under way
    Property<ENarrativeState> currentLevelState{ENarrativeState::Construction};
    void Save(SaveStream& s) override;
};

// A building with a story, which the player repairs level by level. Each part of a level's cost is brought by itself.
// When it is built, the level rises with the claim of its reward, or at the end of a scenario.
class NarrativeModuleController : public ModuleController {
public:
    const Property<ENarrativeState>& NarrativeState() const { return narrativeStatus->currentLevelState; }
    const NarrativeSettings::AfterLevelInfo& CurrentInfo() const { return narrativeSettings->GetInfo(Level()); }
    // The rewards that the player will get for this level. In a completed city he has had most of them.
    std::vector<RewardInfo> CurrentRewards() const;

    // Whether that part of the cost was brought already.
    bool HasResource(const SingleCurrencyInstance& currency) const;
    bool SpendResource(const SingleCurrencyInstance& currency);
    bool CanSpendAnyResource() const;
    Stream<Unit> OnSpendResource() const { return onSpendResource.Stream(); }

    bool CanStartConstruction(bool checkCost) const override;
    // Whether another module must grow first.
    bool HasConstructionRequirement() const;
    ConstructionResult TryStartConstruction() override;
    void OnConstructionFinished() override;
    void ClaimRewardAndNextLevel();
    bool CanStartScenario() const;
    // Whether its story goes on at this moment.
    bool IsTelling() const { return static_cast<bool>(telling); }
    void StartScenario();

    bool TakeTap() override;
    const IResourceSkin& ResourceSkin() const override { return skin; }
    void SetEntity(Entity& e) override;

protected:
    const CanvasEffectInfo* ModuleInfoEffect() const override;
    bool IsVisibleForConstruction() const override { return true; }
    std::shared_ptr<PropertyEffectInfo> GetPropertyEffectInfo(int index) override;

private:
    void WarnOfRequirement() const;

    const NarrativeSettings* narrativeSettings = nullptr;
    NarrativeStatus* narrativeStatus = nullptr;
    Subject<Unit> onSpendResource;
    Handle<Entity> telling;  // the scenario, while it goes on
    const DummyResourceSkin skin;
};

// In a scenario: the building's level rises.
struct ModuleNextLevelStep : ScenarioStep {
    RefContext module = Places::Module_Narrative_1;
    void Describe(Fields& fields) override { FIELDS(module); }
    void PerformState(IStackStateMachine& machine) override;
};

void RegisterNarrativeConstruction(Types& types);

}  // namespace dawn
