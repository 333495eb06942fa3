/*
 * Tells the player that the server can't be used, and runs what the caller wants next.
 * ShowScreen() packs the error code and both actions into the context, OnShow() picks skin and
 * text from the code, and the retry button or a hide request ends in Close() with one of the
 * actions.
 */
#include "game/ui/NoInternetPopup.h"

#include "framework/localization/LocalizableText.h"
#include "framework/ui/Screens.h"
#include "framework/ui/UiManager.h"

namespace dawn {

constexpr int NotRegistered = -1, NoConnection = -3;

void NoInternetPopup::ShowScreen(int errorCode, Callback<void()> retryAction, Callback<void()> exitAction) {
    // Neither action is called in this case.
    if (!available) return;
    UiManager::Get().ShowUiElement(Screens::NoInternetPopup,
                                   NoInternetPopupActionInfo{errorCode, std::move(retryAction), std::move(exitAction)},
                                   {.force = true});
}

void NoInternetPopup::OnShow(const NoInternetPopupActionInfo& info) {
    // Code -3 gives skin 1 and the offline text, -1 gives skin 0 with that same text, and 500
    // gives skin 0 and the text about trouble.
    skinSwitcher->ActivateSkin(info.errorCode == NoConnection);
    // Players are registered as soon as the server can be reached.
    const bool isOffline = info.errorCode == NoConnection || info.errorCode == NotRegistered;
    description->SetText(LocalizableText{isOffline ? "{noInternet.offline}" : "{noInternet.trouble}"}.Localize());
    retryButton->Clicks().Subscribe(showing, [this] { Close(&NoInternetPopupActionInfo::retryAction); });
}

void NoInternetPopup::OnMessage(const HideIntentionMessage&) { Close(&NoInternetPopupActionInfo::exitAction); }

void NoInternetPopup::Close(Callback<void()> NoInternetPopupActionInfo::* action) {
    // Copied before Hide(), so that the call below doesn't depend on what a closed popup still
    // holds.
    const Callback<void()> chosen = Context().Get<NoInternetPopupActionInfo>().*action;
    Hide();
    if (chosen) chosen();
}

void NoInternetPopup::Describe(Fields& fields) { FIELDS(description, retryButton, skinSwitcher); }

}  // namespace dawn
