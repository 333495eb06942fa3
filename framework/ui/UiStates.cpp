#include "framework/ui/UiStates.h"

#include "framework/ui/UiManager.h"

namespace dawn {

namespace {

class WaitForUiManager : public InterruptibleState {
    void PerformState(IStackStateMachine& machine) override {
        UiManager::Get().OnNotPreparing().Subscribe(running, [this, &machine] { machine.StateCompleted(*this); });
    }
};

class ShowElement : public InterruptibleState {
public:
    ShowElement(UiElementType type, Value context, bool force) : type(type), context(std::move(context)), force(force) {}

private:
    void PerformState(IStackStateMachine& machine) override {
        const CancellationToken wanted(running);
        UiManager::Get().ShowUiElement(type, context, {
            .force = force,
            .persistent = true,
            .priority = UiPriorities::Highest,
            .callback = [wanted, &machine](UIElementBase*) {
                if (!wanted.IsCancelled()) machine.ReplaceState(WaitForUiManagerReady());
            },
            .cancel = wanted,
        });
    }

    UiElementType type;
    Value context;
    bool force;
};

}  // namespace

StackState ShowUiElements(UiElementType type, Value context, bool force) {
    return std::make_shared<ShowElement>(type, std::move(context), force);
}

StackState WaitForUiManagerReady() { return std::make_shared<WaitForUiManager>(); }

StackState HideUiState(UiElementType type) {
    return [type] {
        if (type == UiElementType::All) UiManager::Get().HideAllElements();
        else UiManager::Get().HideUiElement(type);
    };
}

}  // namespace dawn
