/*
 * Gives scenarios their steps on the screen of a built module. Two steps look for an element, an
 * upgrade button or a survivor's panel, and make it the context. The other two read that context
 * and need a RoomerPanel in it, so FindRoomerPanel has to come before them. RegisterModuleSteps
 * adds all four to the known types.
 */
#include "framework/scenarios/InputObjects.h"
#include "framework/ui/popups/Bubble.h"
#include "game/screens/modules/ModuleScreens.h"

namespace dawn {

namespace {

// Finds a piece of equipment that can be improved for that resource.
struct FindResourceCostIconStep : FindUiElementAndSetAsContext<ModuleScreen_Built> {
    void Describe(Fields& fields) override { FIELDS(resource); }
    Behaviour* GetElement(ModuleScreen_Built& screen) const override {
        for (const auto& panel : screen.properties) {
            const auto* property =
                panel && panel->IsShowing() ? panel->Context().Get<ModulePropertyController>() : nullptr;
            // The context is read only from a panel that is showing, and the cost only below the
            // maximum level. The first match wins.
            if (!property || property->IsMaxLevel() || property->UpgradeCost().type != resource) continue;
            return panel->upgradeButton->Owner().GetHereOrBelow<Image>();
        }
        return nullptr;
    }
    Currency resource = Currency::CenterResource1;
};

// Finds the survivor with that number, or the nearest one.
struct FindRoomerPanel : FindUiElementAndSetAsContext<ModuleScreen_Built> {
    void Describe(Fields& fields) override { FIELDS(panelIndex); }
    Behaviour* GetElement(ModuleScreen_Built& screen) const override {
        const auto panels = screen.Owner().GetAllHereAndBelow<RoomerPanel>();
        if (panels.empty()) return nullptr;
        // With three panels, 5 becomes 2 and -1 becomes 0. The check for an empty list must stay
        // ahead of this, since the upper bound would be -1.
        return panels[static_cast<size_t>(std::clamp(panelIndex, 0, static_cast<int>(panels.size()) - 1))];
    }
    int panelIndex = 0;
};

// Waits until the player gives something to drink to the survivor whom an earlier step found.
struct HydrateRoomerStep : ScenarioStep {
    void Describe(Fields& fields) override { tap.Describe(fields); }
    void PerformState(IStackStateMachine& machine) override {
        // Without a survivor in the context the step completes at once, so the scenario doesn't
        // wait for a tap that can't come.
        if (auto* roomer = As<RoomerPanel>(ContextUiElement(machine)))
            machine.ReplaceState(tap.On(roomer->drinkButton->Owner()));
        else machine.StateCompleted(*this);
    }
    GuidedTap tap;
};

// Shows or hides words beside him.
struct ToggleRoomerHintStep : InstantStep {
    // Lives on the survivor's panel and owns the bubble's end: whatever destroys the hint also
    // hides the words.
    struct Hint : Behaviour {
        Handle<UIElementBase> bubble;
        void OnDestroy() override {
            if (bubble) bubble->Hide();
        }
    };

    void Describe(Fields& fields) override { FIELDS(active, message); }
    void Do(IStackStateMachine& machine) override {
        auto* roomer = As<RoomerPanel>(ContextUiElement(machine));
        if (!roomer) return;
        // An earlier hint goes first in either case, so two never stand side by side. To switch
        // off, this is all there is to do.
        Destroy(roomer->Owner().Get<Hint>());
        if (!active) return;
        auto& hint = roomer->Owner().Add<Hint>();
        WhenCutShort(machine, [hint = Handle(&hint)] { Destroy(hint.Get()); });
        ShowBubble(BubbleData::MessageOnly(message.Localize()), AlignSettings(*roomer),
                   [hint = Handle(&hint)](UIElementBase* shown) {
                       // The hint may be gone by the time the bubble appears. Nobody would hide it
                       // later, so it is hidden here.
                       if (hint) hint->bubble = shown;
                       else if (shown) shown->Hide();
                   });
    }
    bool active = false;
    LocalizableText message;
};

}  // namespace

void RegisterModuleSteps(Types& types) {
    types.Add<FindResourceCostIconStep>();
    types.Add<FindRoomerPanel>();
    types.Add<HydrateRoomerStep>();
    types.Add<ToggleRoomerHintStep>();
}

}  // namespace dawn
