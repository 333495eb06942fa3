/*
 * Supplies the scenario steps that lead the player through his things and his totems. The finders
 * search the objects of an open screen and give back the one that a later step works with. The
 * button step turns such a found totem into a guided tap. The waiting steps end once their popup
 * is showing.
 */
#include <algorithm>

#include "framework/scenarios/InputObjects.h"
#include "game/screens/inventory/ConsumablePopups.h"
#include "game/screens/inventory/InventoryScreen.h"
#include "game/screens/totems/TotemEvolveScreen.h"
#include "game/screens/totems/TotemPanels.h"

namespace dawn {

namespace {

struct FindInventoryItemStep : FindUiElementAndSetAsContext<InventoryScreen> {
    void Describe(Fields& fields) override { FIELDS(itemType); }
    Behaviour* GetElement(InventoryScreen& screen) const override {
        const auto panels = screen.Owner().GetAllHereAndBelow<InventoryItemPanel>();
        // A panel that holds no item is passed over. What is given back is the reward panel inside
        // the match, not the whole item panel.
        const auto found = std::ranges::find_if(panels, [this](const InventoryItemPanel* panel) {
            const auto* item = panel->Context().Get<IInventoryItem>();
            return item && item->Id() == itemType;
        });
        return found == panels.end() ? nullptr : (*found)->reward.Get();
    }
    Currency itemType{};
};

struct FindTotemPanelState : FindUiElementAndSetAsContext<TotemModulePopup> {
    void Describe(Fields& fields) override { FIELDS(panelIndex); }
    Behaviour* GetElement(TotemModulePopup& screen) const override {
        const auto panels = screen.Owner().GetAllHereAndBelow<TotemPanelState>();
        if (panels.empty()) return nullptr;
        // The index is brought into range: with three panels, 7 means the last and -1 the first.
        // The check for none has to come before, as the clamp would get an upper end of -1.
        return panels[static_cast<size_t>(std::clamp(panelIndex, 0, static_cast<int>(panels.size()) - 1))];
    }
    int panelIndex = 0;
};

// The player chooses the totem that an earlier step found.
struct TotemPanelButtonStep : ScenarioStep {
    void Describe(Fields& fields) override { tap.Describe(fields); }
    void PerformState(IStackStateMachine& machine) override {
        // The tap takes the place of this step, so the step does not complete by itself. Where the
        // context is no totem panel it completes at once, and the scenario goes on.
        if (auto* totem = As<TotemPanelState>(ContextUiElement(machine))) machine.ReplaceState(tap.On(totem->Owner()));
        else machine.StateCompleted(*this);
    }
    GuidedTap tap;
};

// The player melts one of these next, rather than one that hangs in a module.
struct FindTotemEvolvePanel : FindUiElementAndSetAsContext<TotemEvolveScreen> {
    void Describe(Fields& fields) override {
        FIELD(totemId, Required());
        FIELDS(rarity);
    }
    Behaviour* GetElement(TotemEvolveScreen& screen) const override {
        const auto reveal = [&](bool hangs) {
            return screen.Reveal([this, hangs](const TotemEvolveModel& model) {
                return model.state == TotemEquation::State::Available && model.unit.totem->StringId() == totemId &&
                       model.unit.totem->Rarity() == rarity && bool(model.unit.module) == hangs;
            });
        };
        // The screen is asked twice. One that hangs in a module is revealed only if no free one
        // has this id and rarity and is available.
        UIElementBase* free = reveal(false);
        return free ? free : reveal(true);
    }
    std::string totemId;
    TotemRarity rarity = TotemRarity::Common;
};

// Waits until the player looks into a box, or at a time skip.
template <class Popup>
struct WaitForConsumablePopup : ScenarioStep {
    static bool IsOpen() {
        const auto* popup = UiManager::Get().GetActiveUiElement<Popup>();
        return popup && popup->IsShowing();
    }
    void PerformState(IStackStateMachine& machine) override {
        // A popup that is open already sends no further word of being shown, so this is checked
        // before the subscription.
        if (IsOpen()) return machine.StateCompleted(*this);
        UiManager::Get().OnAfterShow().Subscribe(running, [this, &machine] {
            if (IsOpen()) machine.StateCompleted(*this);
        });
    }
};
struct WaitForCurrencyConsumableItemPopup : WaitForConsumablePopup<CurrencyConsumableItemPopup> {};
struct WaitForTimeSkipConsumableItemPopup : WaitForConsumablePopup<TimeSkipConsumableItemPopup> {};

}  // namespace

// A step has to be added here for scenarios to be able to name it.
void RegisterInventorySteps(Types& types) {
    types.Add<FindInventoryItemStep>();
    types.Add<FindTotemPanelState>();
    types.Add<FindTotemEvolvePanel>();
    types.Add<TotemPanelButtonStep>();
    types.Add<WaitForCurrencyConsumableItemPopup>();
    types.Add<WaitForTimeSkipConsumableItemPopup>();
}

}  // namespace dawn
