#include "framework/core/MessageService.h"
#include "framework/entities/EntityReferences.h"
#include "framework/scenarios/InputObjects.h"
#include "framework/ui/GiveWay.h"
#include "framework/ui/Screens.h"
#include "game/quests/QuestScreenIds.h"
#include "game/raids/RaidScreenIds.h"
#include "game/screens/map/MapScreen.h"

// Steps and triggers of scenarios about raids. The raid that a scenario is about is kept with it.
namespace dawn {

namespace {

std::shared_ptr<RaidInstance> RaidOf(IStackStateMachine& machine) {
    auto* scenario = machine.GetContext<Entity>();
    const Value raid = scenario ? GetObjectRef(*scenario, RefContext::Object) : Value();
    return raid.Is<RaidInstance>() ? raid.GetShared<RaidInstance>() : nullptr;
}

// ---- raids begin ----

struct ActivateRaidsStep : InstantStep {
    void Do(IStackStateMachine&) override { RaidMechanic::Get()->Activate(true); }
};

// Closes all windows when one of these lies over the raids.
struct HideRaidRelatedUIStep : InstantStep {
    void Do(IStackStateMachine&) override {
        UiManager& ui = UiManager::Get();
        for (UiElementType type : {Screens::BarScreen, Screens::DailyQuestsScreen, Screens::Quests}) {
            if (ui.IsShowing(type)) return CloseWindows(TransitionMode::OpenOrClose);
        }
    }
};

// Fires when the player has sent troops out, now or in an earlier visit. They may be back or lost by now.
struct RaidSentTrigger : ScenarioTrigger {
    void OnEnable(Entity*) override {
        Frame::Get().On(FrameStep::End).Subscribe(enabled, [this] {
            const RaidMechanic* raids = RaidMechanic::Get();
            if (raids && raids->IsActive() && HasSent(*raids)) InvokeOnTrigger();
        });
    }
    static bool HasSent(const RaidMechanic& raids) {
        const auto isAttacked = [](const auto& raid) { return raid->Status() != RaidStatus::Available; };
        return std::ranges::any_of(raids.ActiveRaids(), isAttacked) || raids.TierInfo()->completed > 0 ||
               raids.TierInfo()->currentTierIndex > 0 ||
               std::ranges::none_of(AllTroopsTypes, [](TroopsType type) { return AvailableTroops(type) > 0; });
    }
};

// ---- the one that it is about ----

// Fires when a raid has got that far.
struct RaidStatusTrigger : ScenarioTrigger {
    void Describe(Fields& fields) override { FIELDS(status); }
    void OnEnable(Entity* activator) override {
        const RaidMechanic* raids = RaidMechanic::Get();
        if (!raids) return;
        const auto fire = [this, activator](const std::shared_ptr<RaidInstance>& raid) {
            if (activator) ReplaceObjectRef(*activator, raid, RefContext::Object);
            InvokeOnTrigger();
        };
        for (const auto& raid : raids->ActiveRaids()) {
            if (raid->Status() == status) return fire(raid);
        }
        Message::Receive<RaidStatusMessage>()
            .First([this](const RaidStatusMessage& message) { return message.raidInstance->Status() == status; })
            .Subscribe(enabled, [fire](const RaidStatusMessage& message) { fire(message.raidInstance); });
    }
    RaidStatus status = RaidStatus::Victory;
};

struct HighlightFinishedRaid : InstantStep {
    void Do(IStackStateMachine& machine) override {
        const auto raid = RaidOf(machine);
        auto* map = UiManager::Get().GetActiveUiElement<MapScreen>();
        MapRaid* marker = raid && map ? map->suburbs->GetMapRaid(*raid) : nullptr;
        if (marker) marker->Highlight(0.5f);
    }
};

// Goes on with the branch only while the player has not taken what the raid brought.
struct EvaluateRaidStillActive : ScenarioStep {
    void Describe(Fields& fields) override { FIELDS(raidActiveBranch); }
    void PerformState(IStackStateMachine& machine) override {
        const auto raid = RaidOf(machine);
        if (raid && raid->Status() == RaidStatus::Victory && raidActiveBranch)
            machine.ReplaceState(CopyOf<ScenarioStep>(*raidActiveBranch));
        else machine.StateCompleted(*this);
    }
    std::shared_ptr<ScenarioStep> raidActiveBranch;
};

// ---- places on the map ----

// Finds the water of a city, as long as there is some to take.
struct FindMapCity : FindUiElementAndSetAsContext<MapScreen> {
    void Describe(Fields& fields) override { FIELDS(cityNumber); }
    Behaviour* GetElement(MapScreen& map) const override {
        MapCity* city = map.FindCity(cityNumber);
        if (city && city->waterSupplies->Owner().IsActive()) return city->waterSupplies.Get();
        return city;
    }
    int cityNumber = 2;
};
struct FindMaxPriorityMapRaid : FindUiElementAndSetAsContext<RaidsScreen> {
    Behaviour* GetElement(RaidsScreen& screen) const override { return screen.suburbs->GetTopPriorityMapRaid(); }
};

}  // namespace

void RegisterRaidScenarios(Types& types) {
    types.Add<ActivateRaidsStep>();
    types.Add<HideRaidRelatedUIStep>();
    types.Add<RaidSentTrigger>();
    types.Add<RaidStatusTrigger>();
    types.Add<HighlightFinishedRaid>();
    types.Add<EvaluateRaidStillActive>();
    types.Add<FindMapCity>();
    types.Add<FindMaxPriorityMapRaid>();
}

}  // namespace dawn
