#include "framework/scenarios/Dialogue.h"

#include "framework/scenarios/ScenarioStep.h"
#include "framework/scenarios/Scenarios.h"
#include "framework/ui/UiManager.h"

namespace dawn {

void Character::Describe(Fields& fields) {
    fields.Add("picture", picture);
    fields.Add("name", name);
    fields.Add("nameColor", nameColor);
}

void PhraseInfo::Describe(Fields& fields) {
    fields.Add("character", character);
    fields.Add("text", text);
    fields.Add("picturePosition", picturePosition);
}

void Dialogue::Describe(Fields& fields) {
    fields.Add("skippable", skippable);
    fields.Add("mode", mode);
    fields.Add("chapters", chapters);
}

void DialogueState::PerformState(IStackStateMachine& machine) {
    UiManager& ui = UiManager::Get();
    ui.OnAfterHide().Subscribe(running, [this, &machine](const Handle<UIElementBase>& element) {
        if (element && element->Type() == UiElementType::Dialogue) machine.StateCompleted(*this);
    });
    const CancellationToken wanted(running);
    ui.ShowUiElement(UiElementType::Dialogue, dialogue, {
        .persistent = true,
        .priority = UiPriorities::Highest,
        .callback = [this, wanted, &machine](UIElementBase* shown) {
            if (!wanted.IsCancelled() && (!shown || !shown->IsShowing())) machine.StateCompleted(*this);
        },
        .cancel = wanted,
    });
}

// The scenario goes on after the last phrase.
struct ShowDialogueStep : ScenarioStep {
    void Describe(Fields& fields) override { fields.Add("dialogue", dialogue); }
    void PerformState(IStackStateMachine& machine) override { machine.ReplaceState(std::make_shared<DialogueState>(dialogue)); }
    Handle<const Dialogue> dialogue;
};

void RegisterDialogues(Types& types) {
    types.Add<Character>();
    types.Add<Dialogue>();
    types.Add<ShowDialogueStep>();
}

}  // namespace dawn
