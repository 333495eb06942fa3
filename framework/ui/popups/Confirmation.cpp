/*
 * Asks the player a question and calls back with the answer. The infos turn localized texts into a
 * Confirmation and hand it to UiManager. ConfirmationScreen keeps it in open until a button, the
 * back button or another question settles it. MessageBoxPopup only informs and has one button that
 * hides it.
 */
#include "framework/ui/popups/Confirmation.h"

#include "engine/base/Fields.h"
#include "engine/canvas/Layout.h"
#include "engine/canvas/Widgets.h"
#include "engine/input/QuickTaps.h"
#include "framework/ui/Screens.h"
#include "framework/ui/UiManager.h"

namespace dawn {

// Texts are localized here, when the question is asked. The tokens go into title and description
// only, not into the buttons.
Confirmation ConfirmationScreenInfo::Ask(Callback<void()> onConfirm, Callback<void()> onCancel,
                                         const TokenList& descriptionTokens, const TokenList& titleTokens) const {
    return {.title = title.Localize(titleTokens),
            .description = description.Localize(descriptionTokens),
            .cancelText = cancelText.Localize(),
            .confirmText = confirmText.Localize(),
            .onConfirm = std::move(onConfirm),
            .onCancel = std::move(onCancel)};
}

void ConfirmationScreenInfo::Show(Callback<void()> onConfirm, Callback<void()> onCancel,
                                  const TokenList& descriptionTokens, const TokenList& titleTokens) const {
    UiManager::Get().ShowUiElement(Screens::ConfirmationScreen,
                                   Ask(std::move(onConfirm), std::move(onCancel), descriptionTokens, titleTokens),
                                   {.force = true});
}

void ConfirmationScreenInfo::Describe(Fields& fields) { FIELDS(title, description, cancelText, confirmText); }

void StylizableConfirmationContext::Show(Callback<void()> onConfirm, Callback<void()> onCancel,
                                         const TokenList& descriptionTokens, const TokenList& titleTokens) const {
    Confirmation question = Ask(std::move(onConfirm), std::move(onCancel), descriptionTokens, titleTokens);
    question.cancelStyle = cancelButtonStyle;
    question.confirmStyle = confirmButtonStyle;
    question.hideButtonAction = hideButtonAction;
    UiManager::Get().ShowUiElement(Screens::StylizableConfirmationScreen, std::move(question), {.force = true});
}

void StylizableConfirmationContext::Describe(Fields& fields) {
    ConfirmationScreenInfo::Describe(fields);
    FIELDS(cancelButtonStyle, confirmButtonStyle, hideButtonAction);
}

void ConfirmationScreen::OnShow(const Confirmation& question) {
    // Puts the new question in place first and keeps the one it pushes out, which still has to be
    // cancelled below.
    const std::optional<Confirmation> before = std::exchange(open, question);
    title->SetText(question.title);
    description->SetText(question.description);
    // Both buttons are set up alike, and a pointer to member says which callback a click leads to.
    // A style of Red gives the look ButtonRed. The clicks are bound to this showing, so they don't
    // add up when the screen is shown again.
    auto show = [this](Button& button, const std::string& text, EButtonStyle style,
                       Callback<void()> Confirmation::* answer) {
        button.SetText(text);
        button.Owner().SetActive(style != EButtonStyle::Hide);
        Widgets::SetLook(button.Owner(), "Button" + NameOf(style));
        button.Clicks().Subscribe(showing, [this, answer] { Answer(answer); });
    };
    show(*cancelButton, question.cancelText, question.cancelStyle, &Confirmation::onCancel);
    show(*confirmButton, question.confirmText, question.confirmStyle, &Confirmation::onConfirm);
    // Whoever still taps what was there before agrees to nothing.
    confirmButton->Owner().GetOrAdd<QuickTaps>().areTaken = false;
    // What destroys something is never the larger one.
    const bool isHarmful = question.confirmStyle == EButtonStyle::Red && question.cancelStyle != EButtonStyle::Red;
    // The button with 1 takes the spare width. When both are red, isHarmful is false and
    // confirming stays the wide one.
    cancelButton->Owner().GetOrAdd<LayoutElement>().flexible.x = isHarmful ? 1 : 0;
    confirmButton->Owner().GetOrAdd<LayoutElement>().flexible.x = isHarmful ? 0 : 1;
    // Comes last, when the new question is complete, because this callback may itself show another
    // one.
    if (before && before->onCancel) before->onCancel();  // this one has taken its place
}

void ConfirmationScreen::Answer(Callback<void()> Confirmation::* answer) {
    // Taking the question out first means that a second tap finds nothing and returns, so no
    // question is answered twice. The local copy also keeps the callback alive while it runs.
    const std::optional<Confirmation> answered = std::exchange(open, std::nullopt);
    if (!answered) return;
    // Hides before calling, as the callback may show this screen again with its next question,
    // which a later Hide would close.
    if (IsShowing()) Hide();
    if (const auto& action = (*answered).*answer) action();
}

void ConfirmationScreen::OnBackButton() {
    // With None, or with no open question, the back button does nothing, and the player has to use
    // the buttons.
    const EHideButtonActionType meaning = open ? open->hideButtonAction : EHideButtonActionType::None;
    if (meaning == EHideButtonActionType::None) return;
    Answer(meaning == EHideButtonActionType::Cancel ? &Confirmation::onCancel : &Confirmation::onConfirm);
}

void ConfirmationScreen::Describe(Fields& fields) { FIELDS(title, description, cancelButton, confirmButton); }

void MessageBoxPopup::OnShow(const MessageBoxInfo& info) {
    title->SetText(info.title);
    description->SetText(info.description);
    // Without a text of its own, the button gets the common one.
    okButton->SetText(info.ok.empty() ? LocalizableText{"{ui.ok}"}.Localize() : info.ok);
    okButton->Clicks().Subscribe(showing, [this] { Hide(); });
}

void MessageBoxPopup::Describe(Fields& fields) { FIELDS(title, description, okButton); }

void RegisterConfirmations(Types& types) {
    // One class serves two screens here, each with its own entry.
    AddScreen<ConfirmationScreen>(types, Screens::ConfirmationScreen);
    AddScreen<ConfirmationScreen>(types, Screens::DebugConfirmation);
    AddScreen<StylizableConfirmationScreen>(types, Screens::StylizableConfirmationScreen);
    AddScreen<MessageBoxPopup>(types, Screens::MessageBox);
}

}  // namespace dawn
