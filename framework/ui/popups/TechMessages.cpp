/*
 * Tells the player why the game can't go on, and brings loading back to life after a lost
 * connection. The daemon collects each NoInternetMessage and keeps one question open for all of
 * them. The retry button hides the screen and then calls Retry, which gives every waiting state
 * machine its retry states. If the screen goes in another way, the daemon asks again in the next
 * frame, as long as some loading still waits.
 */
#include "framework/ui/popups/TechMessages.h"

#include "engine/base/Fields.h"
#include "engine/frame/Frame.h"
#include "engine/text/Markup.h"
#include "framework/input/InputController.h"
#include "framework/localization/LocalizableText.h"
#include "framework/ui/Screens.h"
#include "framework/ui/UiManager.h"

namespace dawn {

void ShowTechMessage(TechMessageContext message, Callback<void(UIElementBase* shown)> callback) {
    UiManager::Get().ShowUiElement(
        Screens::TechMessageScreen, std::move(message),
        {.force = true, .persistent = true, .priority = UiPriorities::Highest, .callback = std::move(callback)});
}

void TechMessageScreen::OnShow(const TechMessageContext& message) {
    // The mode's name is part of the key, so NoInternet reads "{techMessage.NoInternet.title}" and
    // the description beside it. A new mode needs both texts.
    const std::string key = "{techMessage." + NameOf(message.mode);
    title->SetText(LocalizableText{key + ".title}"}.Localize());
    description->SetText(LocalizableText{key + ".description}"}.Localize({Token("[reason]", Literal(message.reason))}));
    retryButton->Clicks().First().Subscribe(showing, [this, onRetry = message.onRetry] {
        Hide();
        if (onRetry) onRetry();
    });
    // The button can be pressed only where there is an onOlderSave, which is why its handler calls
    // it without a check.
    olderSaveButton->Owner().SetActive(static_cast<bool>(message.onOlderSave));
    olderSaveButton->Clicks().First().Subscribe(showing, [this, onOlderSave = message.onOlderSave] {
        Hide();
        onOlderSave();
    });
    // Loading may have restricted the player's input, or does so while this is open.
    auto* input = ServicesRegistry::Get<InputController>();
    if (!input) return;
    input->RestrictedMode().Subscribe(showing, [this, input] {
        // Done anew at each change of the mode, so that both buttons can still be pressed after
        // others have switched it back and forth.
        for (const auto& button : {retryButton, olderSaveButton}) input->AddAllowed(&button->Owner());
    });
}

void TechMessageScreen::OnHide() {
    auto* input = ServicesRegistry::Get<InputController>();
    if (!input) return;
    for (const auto& button : {retryButton, olderSaveButton}) input->RemoveAllowed(&button->Owner());
}

void TechMessageScreen::Describe(Fields& fields) { FIELDS(title, description, olderSaveButton, retryButton); }

StackState TechMessageDaemon::Init() {
    return [] {
        auto& daemon = Frame::Get().Own<TechMessageDaemon>();
        daemon.life.Renew();
        ServicesRegistry::Register(daemon.life, daemon);
        auto* messages = ServicesRegistry::Get<MessageService>();
        if (!messages) return;
        messages->Receive<NoInternetMessage>().Subscribe(daemon.life, [&daemon](const NoInternetMessage& message) {
            daemon.waiting.push_back(message);
            daemon.Ask();
        });
        // This also runs after the retry button. Retry has emptied the list by the next frame, so
        // nothing is asked again then.
        UiManager::Get().OnAfterHide().Subscribe(daemon.life, [&daemon](const Handle<UIElementBase>& element) {
            if (element->Type() == Screens::TechMessageScreen) daemon.AskAgainIfNeeded();
        });
    };
}

void TechMessageDaemon::Ask() {
    // While a question is open, a further message only joins the waiting ones. The flag falls in
    // AskAgainIfNeeded, not when the button is pressed.
    if (std::exchange(isAsking, true)) return;
    ShowTechMessage({TechScreenMode::NoInternet, [this] { Retry(); }}, [this](UIElementBase* shown) {
        if (!shown) AskAgainIfNeeded();
    });
}

// The screen may have gone without an answer. Loading that still waits for one would never go on.
void TechMessageDaemon::AskAgainIfNeeded() {
    Frame::Get().Next(life, [this] {
        isAsking = false;
        // Loading that is gone or has finished in the meantime needs no answer, and must not bring
        // the screen back.
        std::erase_if(waiting, [](const NoInternetMessage& message) {
            return !message.loadingStateMachine || message.loadingStateMachine->IsFinished();
        });
        if (!waiting.empty()) Ask();
    });
}

void TechMessageDaemon::Retry() {
    // The list is taken over as a whole, so a message that comes during the delay starts a new one
    // and isn't lost. Unscaled time lets the delay end even while the game's time stands still.
    const std::vector<NoInternetMessage> all = std::exchange(waiting, {});
    Frame::Get().After(
        life, 1,
        [all] {
            for (const NoInternetMessage& message : all) {
                if (message.loadingStateMachine) message.loadingStateMachine->ReplaceStates(message.retryStates);
            }
        },
        TimeKind::Unscaled);
}

void RegisterTechMessages(Types& types) {
    AddScreen<TechMessageScreen>(types, Screens::TechMessageScreen, {.closesOnBack = false});
}

}  // namespace dawn
