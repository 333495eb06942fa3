/*
 * Declares the popup, the screen and the sign that make up a survey for the player. The popup
 * knows nothing of surveys: whoever shows it passes the words, the reward and the action. The
 * screen owns the state of the current question, and the option panels and the exit popup report
 * back to it.
 */
#pragma once

#include "framework/input/InputController.h"
#include "framework/ui/ScreenParts.h"
#include "framework/ui/skins/SkinSwitcher.h"
#include "framework/ui/values/ProgressBar.h"
#include "game/screens/rewards/RewardPanel.h"
#include "game/surveys/Surveys.h"

namespace dawn {

// ---- a few words, a reward and one button ----

struct GenericPopupContent {
    std::string title, description;
    std::shared_ptr<IRewardInfo> rewardInfo;  // may be none
    std::string buttonLabel;
    // May be empty; then the button just closes the popup.
    Callback<void()> buttonAction;
    bool performButtonActionOnHide = false;  // true: the action comes however the popup is closed
};

class GenericRewardPopup : public UIElement<GenericPopupContent>, public IBackButtonHandler {
public:
    Handle<Label> titleText, descriptionText;
    Handle<RewardPanel> reward;
    Handle<Button> actionButton;
    void OnBackButton() override { Close(false); }
    void Describe(Fields& fields) override;

protected:
    void OnShow(const GenericPopupContent& shown) override;

private:
    void Close(bool isConfirmed);
    // Filled by OnShow and emptied by Close, so that one showing runs its action once at most.
    GenericPopupContent content;
};

// ---- the questions ----

struct SurveyOption {
    std::string text;
    bool isSelected = false;
};
// Serves choices and ratings alike. It doesn't change its own look at a tap, but waits for the
// screen to show it again with a new isSelected.
class OptionPanel : public UIElement<SurveyOption> {
public:
    Handle<Button> button;
    Handle<Label> text;
    Handle<SkinSwitcher> skinSwitcher;  // 1 selected
    void Describe(Fields& fields) override;

protected:
    void OnShow(const SurveyOption& option) override;
};
// Carries the panel instead of a number, as a panel doesn't know its place in the list.
struct SurveyOptionTapped {
    OptionPanel* panel;
};

class SurveyScreen : public UIElement<SurveyInstance>,
                     public IHierarchyHandler<SurveyOptionTapped>,
                     public IBackButtonHandler {
public:
    Handle<Label> titleText, questionText, progressText;
    Handle<ProgressBar> progressBar;
    Handle<RewardPanel> rewardPanel;
    // Filled for questions with options, while ratings is filled for rate questions. For contacts
    // both are switched off.
    Handle<PanelsLayout<OptionPanel>> options;
    Handle<PanelsGrid<OptionPanel>> ratings;
    Handle<InputField> emailField, chatField;
    Handle<Button> answerButton;

    // Called by the exit popup once the player has picked one of its buttons. The back key alone
    // doesn't end the survey.
    void OnUserCancelled(bool dontRemind);
    void OnMessage(const SurveyOptionTapped& tapped) override;
    void OnBackButton() override { ShowExitPopup(); }
    void Describe(Fields& fields) override;

protected:
    void OnShow(SurveyInstance& shown) override;
    void OnHide() override { survey = nullptr; }

private:
    void ShowNextQuestion();
    void ShowOptions();
    void Answer();
    void OnCompleted();
    void ShowExitPopup();

    // Null while the screen is hidden.
    std::shared_ptr<SurveyInstance> survey;
    // Not owned. Replaced by each ShowNextQuestion.
    const SurveyQuestion* question = nullptr;
    // Marks in the order of the answers shown; empty when the question asks for contacts.
    std::vector<bool> selected;
};

// Asks whoever leaves whether he wants to be asked again.
class SurveyExitPopup : public UIElement<SurveyScreen> {
public:
    Handle<Button> laterButton, dontRemindButton;
    void Describe(Fields& fields) override;

protected:
    void OnShow(SurveyScreen& screen) override;
};

// The sign over the city that says what there is for answering.
class SurveyGameViewElement : public UIElement<SurveyService> {
public:
    Handle<Button> button;
    SpriteLoader rewardIcon;
    Handle<Label> rewardText;
    void Describe(Fields& fields) override;

protected:
    void OnShow(SurveyService& service) override;
};

}  // namespace dawn
