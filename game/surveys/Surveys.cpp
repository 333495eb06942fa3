/*
 * Offers surveys, takes the answers to analytics and pays the reward. SurveyService makes an
 * instance for each configured survey that the save still has as Awaiting, and each instance waits
 * for its own trigger. A fired one joins the queue of offers. Whoever shows it calls Run, and then
 * GetNextQuestion and Answer in turn until no question comes. The last answer or a Cancel goes
 * back to the service, which saves the outcome and sets the status anew.
 */
#include "game/surveys/Surveys.h"

#include <algorithm>
#include <cmath>

#include "framework/autopilot/AutopilotPlayer.h"
#include "framework/core/MessageService.h"
#include "framework/core/TypeAlias.h"
#include "framework/entities/EntityRx.h"
#include "framework/time/ServerTimeController.h"
#include "game/analytics/AnalyticsMessages.h"
#include "game/modes/VirodaMode.h"

namespace dawn {

// ---- what designers set ----

void SurveyQuestion::Describe(Fields& fields) {
    // May stay empty, as answers are reported under the asset's name. Cancel is what reads this
    // one.
    FIELDS(analyticsName);
    FIELD(title, Required());
}
void SurveyAnswer::Describe(Fields& fields) {
    FIELD(analyticsName, Required());
    FIELD(answer, Required());
}
void OptionsQuestion::Describe(Fields& fields) {
    SurveyQuestion::Describe(fields);
    FIELDS(multiSelect);
    // The automated player picks option 0 without looking.
    FIELD(options, AtLeast(1));
}
void SurveyConfig::Describe(Fields& fields) {
    FIELD(id, Required());
    FIELDS(analyticsName, title, intro);
    FIELD(trigger, Required());
    FIELDS(reward);
    // Progress divides by the number of questions, and GetNextQuestion takes the first one without
    // a check.
    FIELD(questions, AtLeast(1));
}
void SurveySettingsComponent::Describe(Fields& fields) {
    FIELDS(configs, title, buttonOpenSurvey, descriptionCompleted, claim);
}

void SurveyStatusComponent::Entry::Save(SaveStream& s) { s.Byte(id, status); }
// Adds an Awaiting entry for an id that is not there yet, even if the caller just wants to read.
// The reference points into the vector, so use it before asking for another id, which may move the
// entries.
SurveyInstanceStatus& SurveyStatusComponent::Status(SurveyId id) {
    const auto found = std::ranges::find(entries, id, &Entry::id);
    return (found != entries.end() ? *found : entries.emplace_back(Entry{.id = id})).status;
}

// ---- one survey ----

namespace {

DateTime Now() { return ServerTimeController::Now(); }
int SecondsSince(DateTime start) {
    // Rounds to the nearest second, and halves to the even one by default: 2.5 becomes 2, and 3.5
    // becomes 4.
    return static_cast<int>(std::nearbyint(static_cast<float>((Now() - start).TotalSeconds())));
}

// Fires from that city on, as a survey makes no sense before it.
struct CenterUnlockedTrigger : ScenarioTrigger {
    void Describe(Fields& fields) override { FIELD(cityNumber, AtLeast(1)); }
    void OnEnable(Entity*) override {
        // A player who is already that far would wait in vain for a relocation, so the trigger
        // fires at once, still inside Enable.
        if (VirodaMode::Get()->LastUnlockedCenterNumber() >= cityNumber) return InvokeOnTrigger();
        Message::Receive<RelocationMessage>().Subscribe(enabled, [this](const RelocationMessage& message) {
            // The index counts from 0 and the number from 1: the move to index 1 is the move to
            // city 2.
            if (message.centerIndex + 1 >= cityNumber) InvokeOnTrigger();
        });
    }
    int cityNumber = 2;
};

}  // namespace

void SurveyInstance::Activate(Entity& account) {
    // The config is shared content, so each instance enables and cancels a copy of its own.
    trigger = CopyOf<ScenarioTrigger>(*config.trigger);
    // Subscribed before Enable, as a trigger may fire during that call and would go unheard.
    trigger->OnTrigger().Subscribe(waiting, [this] {
        // Stops listening, so a trigger that fires again does not queue the survey twice.
        waiting.Renew();
        rewardInfo = config.reward.AsRewardInfo();
        service.OnSurveyTriggered(*this);
    });
    trigger->Enable(&account);
}

void SurveyInstance::Run() {
    surveyStartTime = Now();
    Message::Publish(AnalyticsEvent("survey_started", {{"name", config.analyticsName}}));
    service.status = SurveyServiceStatus::Running;
}

// Does not move on by itself: until an answer comes, another call gives the same question and
// starts its time again.
const SurveyQuestion* SurveyInstance::GetNextQuestion() {
    if (isCompleted) return nullptr;
    currentQuestionStartTime = Now();
    return config.questions[static_cast<size_t>(questionIndex)].Get();
}

// Adds what all kinds of questions report. Call it before GoOn, which changes the question number.
void SurveyInstance::OnAnswer(const SurveyQuestion& question, const EventParameters& answer) {
    EventParameters parameters{{"question", question.Name()}};
    for (const auto& [name, value] : answer.Values()) parameters.Add(name, value);
    parameters.Add("question_number", CurrentQuestionNumber());
    parameters.Add("time", SecondsSince(currentQuestionStartTime));
    Message::Publish(AnalyticsEvent("survey_question", parameters));
}

void SurveyInstance::Answer(const OptionsQuestion& question, int answer) {
    OnAnswer(question, {{"answer_single",
                         question.Name() + "_" + question.options.at(static_cast<size_t>(answer)).analyticsName}});
    GoOn();
}
void SurveyInstance::Answer(const OptionsQuestion& question, const std::vector<bool>& answers) {
    EventParameters all;
    for (size_t i = 0; i < answers.size(); ++i)
        all.Add((i < 9 ? "answer_0" : "answer_") + std::to_string(i + 1), answers[i] ? 1 : 0);
    OnAnswer(question, all);
    GoOn();
}
void SurveyInstance::Answer(const RateQuestion& question, int rating) {
    OnAnswer(question, {{"answer_rate", rating}});
    GoOn();
}
void SurveyInstance::Answer(const EnterContactsQuestion& question, const std::string& email,
                            const std::string& chatName) {
    // The common event carries no contacts; they go into one of their own, with the time since the
    // survey began.
    OnAnswer(question, {});
    Message::Publish(AnalyticsEvent("survey_contacts", {{"question", question.Name()},
                                                        {"email", email},
                                                        {"discord", chatName},
                                                        {"time", SecondsSince(surveyStartTime)}}));
    GoOn();
}

void SurveyInstance::GoOn() {
    // With 3 questions, the answers at index 0 and 1 move on, and the one at index 2 completes the
    // survey. The index then stays at 2, so Progress ends at 3 / 3.
    isCompleted = CurrentQuestionNumber() == TotalQuestions();
    if (!isCompleted) {
        ++questionIndex;
        return;
    }
    Message::Publish(
        AnalyticsEvent("survey_finished", {{"name", config.analyticsName}, {"time", SecondsSince(surveyStartTime)}}));
    // Comes last, as the service drops its pointers to this survey. A caller who goes on using the
    // survey must hold one himself.
    service.OnSurveyCompleted(*this);
}

void SurveyInstance::Cancel(bool dontRemind) {
    if (dontRemind) {
        Message::Publish(AnalyticsEvent(
            "survey_cancelled", {{"name", config.analyticsName},
                                 {"question", config.questions[static_cast<size_t>(questionIndex)]->analyticsName},
                                 {"question_number", CurrentQuestionNumber()},
                                 {"time", SecondsSince(surveyStartTime)}}));
    }
    // Reset after the event has reported where the player stopped. A survey that was put off
    // begins again at its first question.
    questionIndex = 0;
    service.OnSurveyCancelled(*this, dontRemind);
}

// ---- all of them ----

void SurveyService::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    settings = e.GetStaticComponent<SurveySettingsComponent>();
    saved = &e.GetOrAddComponent<SurveyStatusComponent>();
    // Without settings the service cannot be found through Get(), so nobody gets from there to
    // Settings() or InnerActivate(), which need them.
    if (settings) ServicesRegistry::Register(UntilDisabled(e), *this);
}

void SurveyService::Disable() {
    // The list is emptied before the triggers are cancelled, so nothing that a cancel sets off can
    // change it during the walk.
    for (const auto& survey : std::exchange(all, {})) {
        if (survey->trigger) survey->trigger->Cancel();
    }
}

void SurveyService::Activate() {
    if (SurveyService* service = Get()) service->InnerActivate();
}

void SurveyService::InnerActivate() {
    Disable();
    triggered.clear();
    status = SurveyServiceStatus::NotAvailable;
    for (const auto& config : settings->configs) {
        if (config && saved->Status(config->id) == SurveyInstanceStatus::Awaiting) {
            all.push_back(std::make_shared<SurveyInstance>(*config, *this));
        }
    }
    // Starts after the list is full, as OnSurveyTriggered ignores a survey that it does not find
    // there. The copy keeps the walk valid if a trigger that fires at once leads to a change of
    // `all`.
    for (const auto& survey : std::vector(all)) survey->Activate(GetEntity());
}

void SurveyService::Refresh() {
    status = triggered.empty() ? SurveyServiceStatus::NotAvailable : SurveyServiceStatus::Available;
}

void SurveyService::OnSurveyTriggered(SurveyInstance& survey) {
    const auto found = std::ranges::find(all, &survey, &std::shared_ptr<SurveyInstance>::get);
    if (found == all.end()) return;
    triggered.push_back(*found);
    // A running survey keeps its status. The new one waits in the queue until Refresh is called at
    // the end of the running one.
    if (status != SurveyServiceStatus::Running) Refresh();
}

void SurveyService::OnSurveyCompleted(SurveyInstance& survey) {
    const auto isIt = [&survey](const auto& other) { return other.get() == &survey; };
    saved->Status(survey.Config().id) = SurveyInstanceStatus::Completed;
    reward = survey.Config().reward.CreateReward();
    // The reward is given here, while OnAfterClaimed waits for OnRewardVisualClaim, when the
    // player has seen it.
    reward->Claim();
    std::erase_if(all, isIt);
    std::erase_if(triggered, isIt);
    Refresh();
}

void SurveyService::OnSurveyCancelled(SurveyInstance& survey, bool dontRemind) {
    const auto isIt = [&survey](const auto& other) { return other.get() == &survey; };
    saved->Status(survey.Config().id) = dontRemind ? SurveyInstanceStatus::Cancelled : SurveyInstanceStatus::Awaiting;
    std::erase_if(all, isIt);
    // A survey that is put off stays in the queue at its old place, so Refresh makes it available
    // again in this session. One refused for good leaves both lists.
    if (dontRemind) std::erase_if(triggered, isIt);
    Refresh();
}

void SurveyService::OnRewardVisualClaim() {
    // Taking the reward out first makes a second call do nothing.
    if (const auto given = std::exchange(reward, nullptr)) given->OnAfterClaimed();
}

// The automated player is content, and leaves no address.
struct AnswerSurveyState : IAutopilotState {
    AutopilotActionResult Perform() override {
        const auto survey = SurveyService::Get() ? SurveyService::Get()->GetTriggeredSurvey() : nullptr;
        if (!survey) return AutopilotActionResult::Fail();
        survey->Run();
        // Ends because each Answer moves on by one question. A question of an unknown kind throws
        // bad_cast in the last branch.
        while (const SurveyQuestion* question = survey->GetNextQuestion()) {
            if (const auto* options = dynamic_cast<const OptionsQuestion*>(question)) survey->Answer(*options, 0);
            else if (const auto* rate = dynamic_cast<const RateQuestion*>(question))
                survey->Answer(*rate, RateQuestion::Highest);
            else survey->Answer(dynamic_cast<const EnterContactsQuestion&>(*question), "", "");
        }
        // No screen is open to report that the reward was seen, so this does it.
        SurveyService::Get()->OnRewardVisualClaim();
        return AutopilotActionResult::Success();
    }
};
struct AnswerSurvey : SimpleActionConfig<AnswerSurveyState> {};

void RegisterSurveys(Types& types) {
    types.Add<AnswerSurvey>();
    types.Add<SurveyService>(30020);
    types.Add<SurveySettingsComponent>(30021);
    types.Add<SurveyStatusComponent>(30022);
    types.Add<SurveyConfig>();
    types.Add<OptionsQuestion>();
    types.Add<RateQuestion>();
    types.Add<EnterContactsQuestion>();
    types.Add<CenterUnlockedTrigger>();
}

}  // namespace dawn
