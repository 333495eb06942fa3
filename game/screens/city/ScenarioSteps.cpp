/*
 * Provides two scenario steps for the city's tabs and registers them. The first looks up a tab of
 * GameView by its type and makes it the context; the second unlocks the tab in the context, so it
 * has to run after the first. If the context is no GameTab, unlocking does nothing.
 */
#include "framework/scenarios/InputObjects.h"
#include "game/screens/city/GameView.h"

namespace dawn {

namespace {

struct FindGameTabStep : FindUiElementAndSetAsContext<GameView> {
    void Describe(Fields& fields) override { FIELD(type, Required()); }
    Behaviour* GetElement(GameView& screen) const override {
        for (const auto& tab : screen.tabsPanel->tabs) {
            if (tab && tab->type == type) return tab.Get();
        }
        return nullptr;
    }
    UiElementType type = UiElementType::Unknown;
};

// Opens the tab that an earlier step has found.
struct UnlockGameTabStep : InstantStep {
    void Do(IStackStateMachine& machine) override {
        if (auto* tab = As<GameTab>(ContextUiElement(machine))) tab->Unlock();
    }
};

}  // namespace

void RegisterCitySteps(Types& types) {
    types.Add<FindGameTabStep>();
    types.Add<UnlockGameTabStep>();
}

}  // namespace dawn
