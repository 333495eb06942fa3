#pragma once

#include "engine/canvas/Controls.h"
#include "framework/core/Messages.h"
#include "framework/ui/UIElement.h"

// Why the game can't go on.
namespace dawn {

class Types;

#define TECH_SCREEN_MODES(X) X(NoInternet, 0) X(IncompatibleSave, 1) X(ObsoleteVersion, 2) X(StartFailed, 3)
NAMED_ENUM(TechScreenMode, int32_t, TECH_SCREEN_MODES)

struct TechMessageContext {
    TechScreenMode mode = TechScreenMode::NoInternet;
    Callback<void()> onRetry;
    std::string reason;  // of a start that failed, as the log has it
    Callback<void()> onOlderSave;
};

// Shows a message over everything else, until the player answers.
void ShowTechMessage(TechMessageContext message, Callback<void(UIElementBase* shown)> callback = {});

class TechMessageScreen : public UIElement<TechMessageContext> {
public:
    Handle<Label> title, description;
    Handle<Button> retryButton, olderSaveButton;

    void Describe(Fields& fields) override;

protected:
    void OnShow(const TechMessageContext& message) override;
    void OnHide() override;
};

// Asks the player to try again whenever a step of loading finds no connection. Trying again helps all that wait.
class TechMessageDaemon {
public:
    static StackState Init();

private:
    void Ask();
    void AskAgainIfNeeded();
    void Retry();

    std::vector<NoInternetMessage> waiting;
    bool isAsking = false;
    Lifetime life;
};

void RegisterTechMessages(Types& types);

}  // namespace dawn
