/*
 * Builds the steps by which a sequence opens, awaits and removes screens. Opening runs in two
 * stages: ShowElement hands UiManager a command and, once that is answered, replaces itself by the
 * waiting state, which completes when nothing is being prepared. Both hang on `running`, so an
 * interrupted step doesn't move the machine on. Hiding and removing are plain functions with
 * nothing to wait for.
 */
#include "framework/ui/UiStates.h"

#include "framework/ui/UiManager.h"

namespace dawn {

namespace {

class WaitForUiManager : public InterruptibleState {
    void PerformState(IStackStateMachine& machine) override {
        UiManager::Get().OnNotPreparing().Subscribe(running, [this, &machine] { machine.StateCompleted(*this); });
    }
};

// Asks with a command that waits for its turn.
class ShowElement : public InterruptibleState {
public:
    using Request = Callback<void(UiCommand)>;
    ShowElement(Request ask, bool force) : ask(std::move(ask)), force(force) {}

private:
    void PerformState(IStackStateMachine& machine) override {
        // Copied into the callback, which may come after this state was interrupted; the machine
        // would then replace whatever step runs by that time.
        const CancellationToken wanted(running);
        ask({
            .force = force,
            .persistent = true,
            .priority = UiPriorities::Highest,
            .callback =
                [wanted, &machine](UIElementBase*) {
                    if (!wanted.IsCancelled()) machine.ReplaceState(WaitForUiManagerReady());
                },
            .cancel = wanted,
        });
    }

    const Request ask;
    const bool force;
};

}  // namespace

StackState ShowUiElements(UiElementType type, Value context, bool force) {
    return std::make_shared<ShowElement>(
        [type, context = std::move(context)](UiCommand command) {
            UiManager::Get().ShowUiElement(type, context, std::move(command));
        },
        force);
}

StackState ShowUiElementInfo(UiElementInfo info, Value context) {
    return std::make_shared<ShowElement>(
        [info = std::move(info), context = std::move(context)](UiCommand command) {
            UiManager::Get().ShowUiElement(info, context, std::move(command));
        },
        false);
}

StackState WaitForUiManagerReady() { return std::make_shared<WaitForUiManager>(); }

StackState HideUiState(UiElementType type) {
    return [type] {
        if (type == UiElementType::All) UiManager::Get().HideAllElements();
        else UiManager::Get().HideUiElement(type);
    };
}

StackState RemoveUiState() {
    return [] {
        UiManager& ui = UiManager::Get();
        ui.HideAllElements();
        SceneObject* root = ui.Root(ScalerType::ExpandedRaw);
        if (!root) return;
        const auto all = root->GetAllHereAndBelow<UIElementBase>();
        // The handles are copied out before the first SetActive, and each is tested in its turn,
        // in case switching one element off takes others with it.
        for (const Handle<UIElementBase>& element : std::vector<Handle<UIElementBase>>(all.begin(), all.end())) {
            // Elements without an Info, and those that still count as showing after
            // HideAllElements, stay as they are.
            if (element && element->Info() && !element->IsShowing()) element->Owner().SetActive(false);
        }
    };
}

}  // namespace dawn
