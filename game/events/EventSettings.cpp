/*
 * Reads the settings of events, works out when an event runs, and saves its state. NextWindow
 * turns one dated window into a series at a fixed interval. The saved part holds a run's times,
 * collected resource and claimed milestones, and the balances of its currencies. Both Save methods
 * go by position, so their order is part of the format.
 */
#include "game/events/EventSettings.h"

#include <algorithm>

namespace dawn {

void EventTimeSettings::Describe(Fields& fields) {
    // The dates can be checked only against the new year and month, so all four are read first and
    // put back together if one does not fit.
    const EventTimeSettings before = *this;
    FIELDS(year, month, startTime, finishTime);
    const bool areDates = startTime.IsInMonth(year, month) && finishTime.IsInMonth(year, month);
    if (!fields.Expect(areDates, Date::Expected)) *this = before;
    FIELD(eventInterval, AtLeast(1));
}

EventWindow EventTimeSettings::NextWindow(DateTime now, bool skipActive) const {
    const TimeSpan interval = EventInterval();
    DateTime start = startTime.InMonth(year, month), finish = finishTime.InMonth(year, month);
    if (finish < start) finish = start + TimeSpan::FromDays(3);
    // Take days 1 to 4, every 7 days. On day 5, (5 - 4) / 7 + 1 = 1 gives days 8 to 11. Day 10
    // gives the same window, which skipActive turns into days 15 to 18. The interval must not be
    // zero.
    int64_t number = now < finish ? 0 : (now - finish).Ticks() / interval.Ticks() + 1;
    // Reads number by reference, so a later increment moves both ends.
    const auto at = [&](DateTime first) { return first + TimeSpan(interval.Ticks() * number); };
    if (skipActive && at(start) < now && now < at(finish)) ++number;
    return {static_cast<int>(number), at(start), at(finish)};
}

void EventSettingsComponent::Describe(Fields& fields) {
    FIELDS(sceneName);
    FIELD(centerConfig, Required());
    FIELDS(smallIcon, icon, picture, smallPicture, lockedTooltip, chipsResource, buttonInputTag, buttonHubInputTag,
           eventOverElement, minCenterLevel, needCompleteEvent, requiredCompleteEventIndex, requiredBuiltModule,
           showAlwaysWhenScheduledState, welcomeTutorial, oneShotTutorials, repeatedTutorials, hasWelcomeFromOtherCity,
           welcomeFromOtherCity, welcomeFromOtherCityId, enableProgressReport);
    FIELD(secondsBetweenReports, AtLeast(1));
}

void ObjectiveInfo::Describe(Fields& fields) { FIELDS(requirement, reward); }

// ---- what is saved ----

Property<bool>& EventInstanceComponent::MilestoneClaimed(size_t index) {
    while (milestones.size() <= index) milestones.push_back(std::make_shared<Property<bool>>());
    // Entries are shared pointers, so a reference given out stays valid when the list grows.
    return *milestones[index];
}

void EventInstanceComponent::Purge() {
    startTime = finishTime = activatedTime = DateTime();
    resourceCollected = 0;
    // The flags are set back and the list is kept, so whoever holds a property still has the right
    // one.
    for (const auto& claimed : milestones) *claimed = false;
}

void EventInstanceComponent::Save(SaveStream& s) {
    s.Byte(eventStatus);
    s(startTime, finishTime);
    // Older data has one more number here, and skipping it keeps the later fields in line.
    if (!s.Since(1400)) s.Unused<int32_t>();
    s(resourceCollected);
    if (s.Since(500)) s(activatedTime);
    if (!s.Since(1400)) return;
    s.List(milestones, [&s](std::shared_ptr<Property<bool>>& claimed) {
        if (!claimed) claimed = std::make_shared<Property<bool>>();
        s(*claimed);
    });
}

// Any currency not listed gives null and false.
bool EventCurrencyStatus::Get(Currency id, ICurrencyData*& value) {
    switch (id) {
        case Currency::EventCash: value = &cash; break;
        case Currency::EventLevelResource: value = &levelResource; break;
        case Currency::EventSkillResource: value = &skillResource; break;
        case Currency::EventChipResource: value = &chipResource; break;
        default: value = nullptr;
    }
    return value != nullptr;
}

void EventCurrencyStatus::Describe(Fields& fields) {
    fields.Add("EventCash", cash);
    fields.Add("EventLevelResource", levelResource);
    fields.Add("EventSkillResource", skillResource);
    fields.Add("EventChipResource", chipResource);
}

void EventCurrencyStatus::Save(SaveStream& s) {
    for (CurrencyData* store : {&cash, &levelResource, &skillResource, &chipResource}) store->Save(s);
}

}  // namespace dawn
