/*
 * Leads the player through a survey. The sign over the city opens a popup with an invitation, its
 * button opens the questions, and after the last answer the same kind of popup gives thanks. The
 * survey instance hands out the questions and takes the answers, while the screen keeps just the
 * current question and a mark for each answer on offer. A tap on an option goes up to the screen
 * as a message, which changes the marks and draws the options again from them.
 */
#include "game/screens/surveys/SurveyScreens.h"

#include "framework/ui/UiManager.h"
#include "game/surveys/SurveyScreenIds.h"

namespace dawn {

// ---- a few words, a reward and one button ----

void GenericRewardPopup::OnShow(const GenericPopupContent& shown) {
    content = shown;
    titleText->SetText(content.title);
    descriptionText->SetText(content.description);
    reward->Owner().SetActive(content.rewardInfo != nullptr);
    if (content.rewardInfo) reward->Show(content.rewardInfo);
    actionButton->SetText(content.buttonLabel);
    actionButton->Clicks().Subscribe(showing, [this] { Close(true); });
}

// Both ways out end here: the button confirms, the back key doesn't. With
// performButtonActionOnHide false, as in the invitation, the back key just closes the popup; with
// true, as in the thanks, it runs the action too.
void GenericRewardPopup::Close(bool isConfirmed) {
    // The content is taken out before anything else happens. The action then runs from this local
    // copy, a second Close finds none to run, and an action that fills this popup anew isn't wiped
    // out afterwards.
    const GenericPopupContent closed = std::exchange(content, {});
    Hide();
    if (closed.buttonAction && (isConfirmed || closed.performButtonActionOnHide)) closed.buttonAction();
}

void GenericRewardPopup::Describe(Fields& fields) { FIELDS(titleText, descriptionText, reward, actionButton); }

// ---- the questions ----

void OptionPanel::OnShow(const SurveyOption& option) {
    text->SetText(option.text);
    skinSwitcher->ActivateSkin(option.isSelected ? 1 : 0);
    button->Clicks().Subscribe(showing, [this] { SendHierarchy(*this, SurveyOptionTapped{this}); });
}
void OptionPanel::Describe(Fields& fields) { FIELDS(button, text, skinSwitcher); }

void SurveyScreen::OnShow(SurveyInstance& shown) {
    // A share of the survey, not just the reference, keeps it alive until OnHide lets go of it.
    survey = Context().GetShared<SurveyInstance>();
    shown.Run();
    titleText->SetText(shown.Config().title.Localize());
    rewardPanel->Show(shown.RewardInfo());
    answerButton->Clicks().Subscribe(showing, [this] { Answer(); });
    emailField->Confirmed().Subscribe(showing, [this] { chatField->Focus(); });
    // Goes through the button, so that the keyboard and a tap take the same path to Answer.
    chatField->Confirmed().Subscribe(showing, [this] { answerButton->Click(); });
    ShowNextQuestion();
}

void SurveyScreen::ShowNextQuestion() {
    const bool isOver = survey->IsCompleted();
    progressBar->SetValue(isOver ? 1 : survey->Progress(), true);
    progressText->SetText(Format("{0}/{1}", survey->CurrentQuestionNumber(), survey->TotalQuestions()));
    question = survey->GetNextQuestion();
    // Leaves before question is read, since a completed survey need not have another one.
    if (isOver) return OnCompleted();
    questionText->SetText(Format("{0}. {1}", survey->CurrentQuestionNumber(), question->title.Localize()));

    const auto* choice = As<const OptionsQuestion>(question);
    const bool isRating = As<const RateQuestion>(question), isContacts = As<const EnterContactsQuestion>(question);
    // A kind of question that has no fields on this screen fails here instead of showing an empty
    // page.
    if (!choice && !isRating && !isContacts) throw ArgumentOutOfRange("question");
    // One mark for each answer. Ratings run from 0 to Highest, hence the extra one. Contacts get
    // no marks, and ShowOptions takes an empty list as leave to go on.
    selected.assign(choice ? choice->options.size() : isRating ? RateQuestion::Highest + 1 : 0, false);
    options->Owner().SetActive(choice != nullptr);
    ratings->Owner().SetActive(isRating);
    for (const auto& field : {emailField, chatField}) {
        field->Owner().SetActive(isContacts);
        field->SetSilently("");
    }
    ShowOptions();
}

// Shows what can be answered. The player can't go on before something is chosen; contacts can be left out.
void SurveyScreen::ShowOptions() {
    std::vector<SurveyOption> all;
    const auto* choice = As<const OptionsQuestion>(question);
    for (size_t i = 0; i < selected.size(); ++i)
        all.push_back({choice ? choice->options[i].answer.Localize() : std::to_string(i), selected[i]});
    // For contacts the list is empty and neither layout is filled.
    if (choice) options->ShowAll(all);
    else if (!all.empty()) ratings->ShowAll(all);
    answerButton->Owner().SetActive(selected.empty() || std::ranges::count(selected, true) > 0);
}

// Finds the answer by the place of its panel. This works because ShowOptions lists the answers in
// the order of their marks; a panel that isn't in the current list is ignored.
void SurveyScreen::OnMessage(const SurveyOptionTapped& tapped) {
    const auto* choice = As<const OptionsQuestion>(question);
    const auto panels = choice ? options->Panels() : ratings->Panels();
    const auto found = std::ranges::find(panels, tapped.panel);
    if (found == panels.end()) return;
    const auto index = static_cast<size_t>(found - panels.begin());
    // With several answers allowed, a tap turns one on or off. Otherwise it moves the single mark,
    // and a second tap on the same answer leaves it chosen.
    if (choice && choice->multiSelect) {
        selected[index] = !selected[index];
    } else {
        selected.assign(selected.size(), false);
        selected[index] = true;
    }
    ShowOptions();
}

void SurveyScreen::Answer() {
    // The place of the first mark: {false, true, false} gives 1. Without a mark it would be the
    // size of the list, which is out of range, but the button is hidden until something is marked.
    // Contacts don't use it.
    const int chosen = static_cast<int>(std::ranges::find(selected, true) - selected.begin());
    if (const auto* choice = As<const OptionsQuestion>(question)) {
        if (choice->multiSelect) survey->Answer(*choice, selected);
        else survey->Answer(*choice, chosen);
    } else if (const auto* rating = As<const RateQuestion>(question)) {
        survey->Answer(*rating, chosen);
    } else if (const auto* contacts = As<const EnterContactsQuestion>(question)) {
        survey->Answer(*contacts, emailField->Text(), chatField->Text());
    }
    ShowNextQuestion();
}

// Shows the reward, which was given with the last answer.
void SurveyScreen::OnCompleted() {
    const SurveySettingsComponent& words = SurveyService::Get()->Settings();
    // Must be put together before Hide, because OnHide drops the survey that the reward is read
    // from.
    const GenericPopupContent thanks{
        .title = words.title.Localize(),
        .description = words.descriptionCompleted.Localize(),
        .rewardInfo = survey->RewardInfo(),
        .buttonLabel = words.claim.Localize(),
        .buttonAction =
            [] {
                if (auto* service = SurveyService::Get()) service->OnRewardVisualClaim();
            },
        .performButtonActionOnHide = true,
    };
    Hide();
    UiManager::Get().ShowUiElement(Screens::GenericPopup, thanks, {.force = true});
}

void SurveyScreen::ShowExitPopup() {
    UiManager::Get().ShowUiElement(UiElementInfo::Of<SurveyExitPopup>(), this, {.force = true});
}

void SurveyScreen::OnUserCancelled(bool dontRemind) {
    // Cancel comes before Hide, after which there is no survey left to cancel.
    if (survey) survey->Cancel(dontRemind);
    Hide();
}

void SurveyScreen::Describe(Fields& fields) {
    FIELDS(titleText, rewardPanel, progressBar, progressText, questionText, options, ratings, emailField, chatField,
           answerButton);
}

void SurveyExitPopup::OnShow(SurveyScreen& screen) {
    // One loop serves both buttons: false stands for later, true for never again. The handler
    // checks its handle to the screen, which may be gone by the time of the tap.
    for (const bool isForGood : {false, true}) {
        (isForGood ? dontRemindButton : laterButton)
            ->Clicks()
            .Subscribe(showing, [this, isForGood, left = Handle<SurveyScreen>(&screen)] {
                Hide();
                if (left) left->OnUserCancelled(isForGood);
            });
    }
}
void SurveyExitPopup::Describe(Fields& fields) { FIELDS(laterButton, dontRemindButton); }

// ---- over the city ----

void SurveyGameViewElement::OnShow(SurveyService& service) {
    service.Status().Subscribe(showing, [this, &service](SurveyServiceStatus status) {
        const auto survey = service.GetTriggeredSurvey();
        // The sign needs three things at once: a triggered survey, the status Available and a
        // reward. If one is missing, it is switched off and the icon and text are left alone.
        const auto reward = survey && status == SurveyServiceStatus::Available ? survey->RewardInfo() : nullptr;
        Owner().SetActive(reward != nullptr);
        if (!reward) return;
        rewardIcon.LoadImmediate(reward->Icon());
        rewardText->SetText("+" + reward->Amount());
    });
    button->Clicks().Subscribe(showing, [&service] {
        // Asks for the survey again at the tap, since the one seen at the last change of status
        // may be gone.
        const auto survey = service.GetTriggeredSurvey();
        if (!survey) return;
        const SurveySettingsComponent& words = service.Settings();
        const GenericPopupContent invitation{
            .title = words.title.Localize(),
            .description = survey->Config().intro.Localize(),
            .rewardInfo = survey->RewardInfo(),
            .buttonLabel = words.buttonOpenSurvey.Localize(),
            .buttonAction =
                [survey] { UiManager::Get().ShowUiElement(Screens::SurveyScreen, survey, {.force = true}); },
        };
        UiManager::Get().ShowUiElement(Screens::GenericPopup, invitation);
    });
}
void SurveyGameViewElement::Describe(Fields& fields) { FIELDS(button, rewardIcon, rewardText); }

void RegisterSurveyScreens(Types& types) {
    AddScreen<GenericRewardPopup>(types, Screens::GenericPopup);
    AddScreen<SurveyScreen>(types, Screens::SurveyScreen);
    // Has no screen id, as ShowExitPopup opens it by its type.
    types.Add<SurveyExitPopup>();
}

}  // namespace dawn
