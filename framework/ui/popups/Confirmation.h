#pragma once

#include "engine/canvas/Controls.h"
#include "framework/input/InputController.h"
#include "framework/localization/LocalizableText.h"
#include "framework/ui/ScreenParts.h"
#include "framework/ui/skins/SkinSwitcher.h"

// Questions that the player answers with yes or no.
namespace dawn {

class Types;

// How a button of such a question looks.
#define BUTTON_STYLES(X) X(Hide, 0) X(Blue, 1) X(Green, 2) X(Red, 3)
NAMED_ENUM(EButtonStyle, int32_t, BUTTON_STYLES)

// What it means to close it without an answer.
#define HIDE_BUTTON_ACTIONS(X) X(Cancel, 0) X(Confirm, 1) X(None, 2)
NAMED_ENUM(EHideButtonActionType, int32_t, HIDE_BUTTON_ACTIONS)

struct Confirmation {
    std::string title, description, cancelText, confirmText;
    Callback<void()> onConfirm, onCancel;
    EButtonStyle cancelStyle = EButtonStyle::Red, confirmStyle = EButtonStyle::Green;
    EHideButtonActionType hideButtonAction = EHideButtonActionType::Cancel;
};

// A question as designers write it:
//
//     leaveClan.Show([this] { Leave(); });
struct ConfirmationScreenInfo {
    LocalizableText title, description, cancelText, confirmText;

    void Show(Callback<void()> onConfirm, Callback<void()> onCancel = {}, const TokenList& descriptionTokens = {},
              const TokenList& titleTokens = {}) const;
    void Describe(Fields& fields);

protected:
    Confirmation Ask(Callback<void()> onConfirm, Callback<void()> onCancel, const TokenList& descriptionTokens,
                     const TokenList& titleTokens) const;
};

// A question that can also look and close in other ways.
struct StylizableConfirmationContext : ConfirmationScreenInfo {
    EButtonStyle cancelButtonStyle = EButtonStyle::Red, confirmButtonStyle = EButtonStyle::Green;
    EHideButtonActionType hideButtonAction = EHideButtonActionType::Cancel;

    void Show(Callback<void()> onConfirm, Callback<void()> onCancel = {}, const TokenList& descriptionTokens = {},
              const TokenList& titleTokens = {}) const;
    void Describe(Fields& fields);
};

// Answers once, whatever closes it, and closes before that is acted upon. So what waits for the answer, such as a
// battle below it, always goes on.
class ConfirmationScreen : public UIElement<Confirmation>, public IBackButtonHandler {
public:
    Handle<Label> title, description;
    Handle<Button> cancelButton, confirmButton;

    void OnBackButton() override;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const Confirmation& question) override;
    void OnHide() override { Answer(&Confirmation::onCancel); }

private:
    void Answer(Callback<void()> Confirmation::* answer);
    std::optional<Confirmation> open;  // until it is answered
};
class StylizableConfirmationScreen : public ConfirmationScreen {};

// A window that only tells something.
struct MessageBoxInfo {
    std::string title, description;
    std::string ok;  // on the button, instead of the usual word
};
class MessageBoxPopup : public UIElement<MessageBoxInfo> {
public:
    Handle<Label> title, description;
    Handle<Button> okButton;

    void Describe(Fields& fields) override;

protected:
    void OnShow(const MessageBoxInfo& info) override;
};

void RegisterConfirmations(Types& types);

}  // namespace dawn
