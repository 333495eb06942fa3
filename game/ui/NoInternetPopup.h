#pragma once

#include "engine/canvas/Controls.h"
#include "framework/core/HierarchyMessage.h"
#include "framework/ui/ScreenParts.h"
#include "framework/ui/skins/SkinSwitcher.h"

namespace dawn {

struct NoInternetPopupActionInfo {
    int errorCode = 0;
    Callback<void()> retryAction, exitAction;  // either may be none
};

// The game server gave no answer that the game can use, and the player may try again:
//
//     NoInternetPopup::ShowScreen(response.errorCode, [this] { Load(); });
class NoInternetPopup : public UIElement<NoInternetPopupActionInfo>, public IHierarchyHandler<HideIntentionMessage> {
public:
    Handle<Label> description;
    Handle<Button> retryButton;
    Handle<SkinSwitcher> skinSwitcher;  // 1 without a connection, 0 for all else

    // Scenarios set this to false to keep the popup from coming.
    static inline bool available = true;
    static void ShowScreen(int errorCode, Callback<void()> retryAction = {}, Callback<void()> exitAction = {});

    void OnMessage(const HideIntentionMessage& message) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const NoInternetPopupActionInfo& info) override;

private:
    // Closes the popup before it calls the action, which may show it again.
    void Close(Callback<void()> NoInternetPopupActionInfo::* action);
};

}  // namespace dawn
