#pragma once

#include "framework/core/TypeAlias.h"
#include "framework/entities/EntityReferences.h"
#include "framework/scenarios/ScenarioData.h"
#include "framework/time/TimeInterval.h"
#include "framework/ui/UiElementType.h"
#include "game/modes/EventsMode.h"
#include "game/modules/Places.h"
#include "game/resources/CurrencyInstance.h"
#include "game/resources/ResourceSkin.h"
#include "game/rewards/RewardInfo.h"

// What designers set for a timed event, and what is saved of it. docs/features.md shows how an event is added.
namespace dawn {

struct EventWindow {
    int number = 0;  // from 0, the first that there ever was
    DateTime start, finish;
};

// An event comes back again and again. Nobody announces it: its first time and the interval say when it is on.
struct EventTimeSettings : SettingsComponent {
    int year = 2024, month = 1;
    TimeInterval startTime{.days = 1}, finishTime{.days = 1};  // their days are those of that month
    int eventInterval = 7;                                     // days

    // The first time of the event that is not over by then. It may be on already; `skipActive` leaves out such a one.
    EventWindow NextWindow(DateTime now, bool skipActive) const;
    TimeSpan EventInterval() const { return TimeSpan::FromDays(eventInterval > 0 ? eventInterval : 7); }
    void Describe(Fields& fields) override;
};

struct EventSettingsComponent : SettingsComponent {
    std::string sceneName = "Event";
    // The blueprint of its city, a CenterController, which is made anew each time.
    AssetId centerConfig;

    SpriteSource smallIcon, icon, picture, smallPicture;
    LocalizableText lockedTooltip;
    Handle<ResourceSkin> chipsResource;
    std::string buttonInputTag, buttonHubInputTag;    // by which tutorials find its buttons
    std::string eventOverElement = "EventOverPopup";  // for a player who is there when it ends

    // Who sees it: whoever has come to that city, built that there, and been through that other event.
    int minCenterLevel = 2;  // the city's index
    bool needCompleteEvent = true;
    int requiredCompleteEventIndex = static_cast<int>(EventID::First);
    RefContext requiredBuiltModule = Places::Module_Resource_2;
    bool showAlwaysWhenScheduledState = false;

    // The scenarios of its city: for the player's first event to its end, for every event, and for all after the first.
    AssetId welcomeTutorial;
    std::vector<AssetId> oneShotTutorials, repeatedTutorials;
    // Whether a scenario leads the player there from his own city. Until it has run, the event's screen does not open.
    bool hasWelcomeFromOtherCity = false;
    AssetId welcomeFromOtherCity;
    AuxiliaryTutorialType welcomeFromOtherCityId{};

    bool enableProgressReport = true;
    int secondsBetweenReports = 60;

    void Describe(Fields& fields) override;
};

// How much the player must earn in the event, and what he gets for it.
struct ObjectiveInfo {
    SingleCurrencyInstance requirement{Currency::EventCash, 0};
    RewardInfo reward;
    void Describe(Fields& fields);
};
struct EventObjectivesSettings : SettingsComponent {
    std::vector<ObjectiveInfo> milestones;
    void Describe(Fields& fields) override { FIELD(milestones, AtLeast(1)); }
};

// The event that is on, or comes next.
struct EventInstanceComponent : Component {
    Property<EventStatus> eventStatus{EventStatus::None};
    DateTime startTime, finishTime;
    Property<BigNumber> resourceCollected;
    DateTime activatedTime;                                   // when the player first came
    std::vector<std::shared_ptr<Property<bool>>> milestones;  // by milestone, whether its reward was taken

    Property<bool>& MilestoneClaimed(size_t index);
    void Purge();
    void Save(SaveStream& s) override;
};

// Counts all the rounds of the event that there ever were.
struct EventStatisticsComponent : Component {
    bool everLoaded = false;
    int eventAbsoluteIndex = 0;  // of the present one, counted from the first that there ever was
    int eventsCompleted = 0;     // those that the player took part in and was paid for
    void Save(SaveStream& s) override { s(everLoaded, eventAbsoluteIndex, eventsCompleted); }
};

// Keeps the event's currencies on the entity of its city, and is gone with it.
class EventCurrencyStatus : public Component, public ICurrencySubProvider {
public:
    bool Get(Currency id, ICurrencyData*& value) override;
    void Describe(Fields& fields) override;
    void Save(SaveStream& s) override;

private:
    CurrencyData cash, levelResource, skillResource, chipResource;
};

}  // namespace dawn
