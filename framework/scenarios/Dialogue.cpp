/*
 * Puts dialogues on the dialogue screen for state machines, for coroutines and for scenarios.
 * `DialogueState` and `PerformDialogue` both go through `ShowToItsEnd`, which asks the UI manager
 * for the screen and then listens for its hiding. `ShowDialogueStep` asks by itself, because it
 * goes on once the dialogue is shown and does not wait for its end. `TalkStep` takes the dialogue
 * from its scenario's entity and hands over to a `DialogueState`.
 */
#include "framework/scenarios/Dialogue.h"

#include "engine/frame/Frame.h"
#include "framework/entities/Entity.h"
#include "framework/scenarios/ScenarioStep.h"
#include "framework/scenarios/Scenarios.h"
#include "framework/scenarios/StoryScreenIds.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/UiStates.h"

namespace dawn {

void Character::Describe(Fields& fields) { FIELDS(picture, hasSmallPicture, smallPicture, name, nameColor); }

void PhraseInfo::Describe(Fields& fields) { FIELDS(character, text, picturePosition); }

void Dialogue::Describe(Fields& fields) { FIELDS(skippable, mode, chapters); }

// Of two that are due, the second waits until the first has been read.
static bool IsNobodyTalking() { return !UiManager::Get().IsShowing(Screens::Dialogue); }

// Tells when it has been read, or, with false, that it cannot be shown. One without phrases closes itself at once.
static void ShowToItsEnd(const Handle<const Dialogue>& dialogue, UiCommand command, Lifetime& waiting,
                         const Callback<void(bool isRead)>& onEnd) {
    // These three settings replace whatever the caller has put there. Priority, force and
    // cancelling remain the caller's.
    command.persistent = true;
    command.condition = IsNobodyTalking;
    command.callback = [onEnd, &waiting, wanted = CancellationToken(waiting)](UIElementBase* shown) {
        // Must come first: `waiting` is held by reference and may be gone when the callback runs,
        // and only the token can tell.
        if (wanted.IsCancelled()) return;
        // Without an element the dialogue could not be shown, which gives false. One that has
        // already closed again counts as read, since its hiding is past and would not be heard any
        // more.
        if (!shown || !shown->IsShowing()) return onEnd(shown != nullptr);
        // The event comes for other elements as well, so the type is compared. The subscription
        // ends with `waiting`.
        UiManager::Get().OnAfterHide().Subscribe(waiting, [onEnd](const Handle<UIElementBase>& element) {
            if (element && element->Type() == Screens::Dialogue) onEnd(true);
        });
    };
    UiManager::Get().ShowUiElement(Screens::Dialogue, dialogue, std::move(command));
}

void DialogueState::PerformState(IStackStateMachine& machine) {
    ShowToItsEnd(dialogue, {.priority = UiPriorities::Highest, .cancel = running}, running,
                 [this, &machine](bool isRead) {
                     if (!isRead) return machine.StateFailed(*this);
                     // Completes in the next frame, outside the manager's hiding event. If the
                     // state ends before that, `running` drops the call.
                     Frame::Get().Next(running, [this, &machine] { machine.StateCompleted(*this); });
                 });
}

Task<> PerformDialogue(Handle<const Dialogue> dialogue, CancellationToken cancel) {
    // Ends the subscription when the coroutine is left, also by cancelling, so that nothing writes
    // to `isRead` afterwards.
    Lifetime waiting;
    std::optional<bool> isRead;
    // The answer is only noted here. The loop below looks every 0.2 seconds, so the caller goes on
    // up to that much later.
    ShowToItsEnd(dialogue, {.force = true, .cancel = cancel}, waiting, [&isRead](bool value) { isRead = value; });
    while (!isRead) co_await Seconds(0.2, cancel);
    if (!*isRead) throw InvalidOperation("the dialogue cannot be shown now");
}

namespace {

// The scenario goes on as soon as it can be read.
struct ShowDialogueStep : ScenarioStep {
    void Describe(Fields& fields) override {
        FIELDS(force);
        FIELD(dialogue, Required());
    }
    void PerformState(IStackStateMachine& machine) override {
        // The element is not looked at, so the scenario goes on even where none could be shown.
        // The token guards `machine` against a callback that comes after the step has ended.
        const auto goOn = [wanted = CancellationToken(running), &machine](UIElementBase*) {
            if (!wanted.IsCancelled()) machine.ReplaceState(WaitForUiManagerReady());
        };
        UiManager::Get().ShowUiElement(Screens::Dialogue, dialogue,
                                       {.force = force,
                                        .persistent = true,
                                        .priority = UiPriorities::Highest,
                                        .condition = IsNobodyTalking,
                                        .callback = goOn,
                                        .cancel = running});
    }
    // Completes without showing the dialogue.
    void CompleteOnStart(IStackStateMachine& machine) override { machine.StateCompleted(*this); }
    bool force = false;
    Handle<const Dialogue> dialogue;
};

// What is said in a scenario whose steps are those of many.
struct Talk : SettingsComponent {
    void Describe(Fields& fields) override { FIELD(dialogue, Required()); }
    Handle<const Dialogue> dialogue;
};
struct TalkStep : ScenarioStep {
    void PerformState(IStackStateMachine& machine) override {
        const Entity* scenario = machine.GetContext<Entity>();
        const auto* talk = scenario ? scenario->GetStaticComponent<Talk>() : nullptr;
        // Fails without a scenario in the context, or if its settings have no `Talk`.
        if (!talk) return machine.StateFailed(*this);
        machine.ReplaceState(std::make_shared<DialogueState>(talk->dialogue));
    }
};

}  // namespace

void RegisterDialogues(Types& types) {
    types.Add<Character>();
    types.Add<Dialogue>();
    types.Add<ShowDialogueStep>();
    types.Add<Talk>();
    types.Add<TalkStep>();
}

}  // namespace dawn
