#pragma once

#include "framework/core/ServicesRegistry.h"
#include "framework/entities/EntityController.h"
#include "framework/scenarios/ScenarioStep.h"
#include "game/rewards/RewardInfo.h"

// Short questionnaires that pay for the player's time. Content says when one is offered, and what it asks.
namespace dawn {

class SurveyService;
class Types;

#define SURVEY_IDS(X) X(None, 0) X(Test, 1) X(GamerSurvey, 2)
NAMED_ENUM(SurveyId, uint8_t, SURVEY_IDS)
void HasUnnamedValues(SurveyId);  // content may have more of them, or have had
#define SURVEY_SERVICE_STATUSES(X) X(NotAvailable, 0) X(Available, 1) X(Running, 2)
NAMED_ENUM(SurveyServiceStatus, int32_t, SURVEY_SERVICE_STATUSES)
#define SURVEY_INSTANCE_STATUSES(X) X(Awaiting, 0) X(Completed, 1) X(Cancelled, 2)
NAMED_ENUM(SurveyInstanceStatus, uint8_t, SURVEY_INSTANCE_STATUSES)

// ---- what designers set. Analytics know questions by the names of their assets ----

class SurveyQuestion : public Asset {
public:
    std::string analyticsName;
    LocalizableText title;
    void Describe(Fields& fields) override;
};
struct SurveyAnswer {
    std::string analyticsName;
    LocalizableText answer;
    void Describe(Fields& fields);
};
class OptionsQuestion : public SurveyQuestion {
public:
    bool multiSelect = true;
    std::vector<SurveyAnswer> options;
    void Describe(Fields& fields) override;
};
// Asks for a number from 0 to 10.
class RateQuestion : public SurveyQuestion {
public:
    static constexpr int Highest = 10;
};
// Asks where the player can be reached, if he likes.
class EnterContactsQuestion : public SurveyQuestion {};

class SurveyConfig : public Asset {
public:
    SurveyId id = SurveyId::None;
    std::string analyticsName = "survey_name";
    LocalizableText title, intro;
    std::shared_ptr<ScenarioTrigger> trigger;  // the survey is offered when this fires
    RewardInfo reward;
    std::vector<Handle<const SurveyQuestion>> questions;
    void Describe(Fields& fields) override;
};

struct SurveySettingsComponent : SettingsComponent {
    std::vector<Handle<const SurveyConfig>> configs;
    LocalizableText title, buttonOpenSurvey, descriptionCompleted, claim;
    void Describe(Fields& fields) override;
};

struct SurveyStatusComponent : Component {
    struct Entry {
        SurveyId id = SurveyId::None;
        SurveyInstanceStatus status = SurveyInstanceStatus::Awaiting;
        void Save(SaveStream& s);
    };
    std::vector<Entry> entries;
    SurveyInstanceStatus& Status(SurveyId id);
    void Save(SaveStream& s) override { s(entries); }
};

// ---- a survey that the player has not answered yet ----

class SurveyInstance : public Object {
public:
    SurveyInstance(const SurveyConfig& config, SurveyService& service) : config(config), service(service) {}

    const SurveyConfig& Config() const { return config; }
    const std::shared_ptr<IRewardInfo>& RewardInfo() const { return rewardInfo; }  // none before it is offered
    int CurrentQuestionNumber() const { return questionIndex + 1; }
    int TotalQuestions() const { return static_cast<int>(config.questions.size()); }
    float Progress() const {
        return static_cast<float>(CurrentQuestionNumber()) / static_cast<float>(TotalQuestions());
    }
    bool IsCompleted() const { return isCompleted; }

    void Run();
    // Gives the next question, and none after the last one. The time for it begins here.
    const SurveyQuestion* GetNextQuestion();
    void Answer(const OptionsQuestion& question, int answer);
    void Answer(const OptionsQuestion& question, const std::vector<bool>& answers);
    void Answer(const RateQuestion& question, int rating);
    void Answer(const EnterContactsQuestion& question, const std::string& email, const std::string& chatName);
    // Ends the survey when the player leaves it: for now, or for good.
    void Cancel(bool dontRemind);

private:
    friend class SurveyService;
    void Activate(Entity& account);
    void OnAnswer(const SurveyQuestion& question, const EventParameters& answer);
    void GoOn();

    const SurveyConfig& config;
    SurveyService& service;
    std::shared_ptr<ScenarioTrigger> trigger;
    std::shared_ptr<IRewardInfo> rewardInfo;
    int questionIndex = 0;
    bool isCompleted = false;
    DateTime surveyStartTime, currentQuestionStartTime;
    Lifetime waiting;
};

class SurveyService : public EntityController {
public:
    static SurveyService* Get() { return ServicesRegistry::Get<SurveyService>(); }

    const SurveySettingsComponent& Settings() const { return *settings; }
    const Property<SurveyServiceStatus>& Status() const { return status; }
    // The first survey that is offered, or none.
    std::shared_ptr<SurveyInstance> GetTriggeredSurvey() const {
        return triggered.empty() ? nullptr : triggered.front();
    }
    // Called when the player has seen what he got.
    void OnRewardVisualClaim();

    void SetEntity(Entity& e) override;
    void Disable() override;
    // A step of each game's start, when the city is there.
    static void Activate();

private:
    friend class SurveyInstance;
    void InnerActivate();
    void OnSurveyTriggered(SurveyInstance& survey);
    void OnSurveyCompleted(SurveyInstance& survey);
    void OnSurveyCancelled(SurveyInstance& survey, bool dontRemind);
    void Refresh();

    const SurveySettingsComponent* settings = nullptr;
    SurveyStatusComponent* saved = nullptr;
    std::vector<std::shared_ptr<SurveyInstance>> all, triggered;
    std::shared_ptr<IReward> reward;  // given, but not shown yet
    Property<SurveyServiceStatus> status{SurveyServiceStatus::NotAvailable};
};

void RegisterSurveys(Types& types);

}  // namespace dawn
