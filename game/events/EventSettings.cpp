#include "game/events/EventSettings.h"

#include <algorithm>

namespace dawn {

void EventTimeSettings::Describe(Fields& fields) {
    fields.Add("year", year);
    fields.Add("month", month);
    fields.Add("startTime", startTime);
    fields.Add("finishTime", finishTime);
    fields.Add("eventInterval", eventInterval, AtLeast(1));
}

EventWindow EventTimeSettings::NextWindow(DateTime now, bool skipActive) const {
    const TimeSpan interval = EventInterval();
    DateTime start = startTime.InMonth(year, month), finish = finishTime.InMonth(year, month);
    if (finish < start) finish = start + TimeSpan::FromDays(3);
    int64_t number = now < finish ? 0 : (now - finish).Ticks() / interval.Ticks() + 1;
    const auto at = [&](DateTime first) { return first + TimeSpan(interval.Ticks() * number); };
    if (skipActive && at(start) < now && now < at(finish)) ++number;
    return {static_cast<int>(number), at(start), at(finish)};
}

void EventSettingsComponent::Describe(Fields& fields) {
    fields.Add("sceneName", sceneName);
    fields.Add("centerConfig", centerConfig, Required());
    fields.Add("smallIcon", smallIcon);
    fields.Add("icon", icon);
    fields.Add("picture", picture);
    fields.Add("smallPicture", smallPicture);
    fields.Add("lockedTooltip", lockedTooltip);
    fields.Add("chipsResource", chipsResource);
    fields.Add("buttonInputTag", buttonInputTag);
    fields.Add("buttonHubInputTag", buttonHubInputTag);
    fields.Add("eventOverElement", eventOverElement);
    fields.Add("minCenterLevel", minCenterLevel);
    fields.Add("needCompleteEvent", needCompleteEvent);
    fields.Add("requiredCompleteEventIndex", requiredCompleteEventIndex);
    fields.Add("requiredBuiltModule", requiredBuiltModule);
    fields.Add("showAlwaysWhenScheduledState", showAlwaysWhenScheduledState);
    fields.Add("welcomeTutorial", welcomeTutorial);
    fields.Add("oneShotTutorials", oneShotTutorials);
    fields.Add("repeatedTutorials", repeatedTutorials);
    fields.Add("hasWelcomeFromOtherCity", hasWelcomeFromOtherCity);
    fields.Add("welcomeFromOtherCity", welcomeFromOtherCity);
    fields.Add("welcomeFromOtherCityId", welcomeFromOtherCityId);
    fields.Add("enableProgressReport", enableProgressReport);
    fields.Add("secondsBetweenReports", secondsBetweenReports, AtLeast(1));
}

void ObjectiveInfo::Describe(Fields& fields) {
    fields.Add("requirement", requirement);
    fields.Add("reward", reward);
}

// ---- what is saved ----

Property<bool>& EventInstanceComponent::MilestoneClaimed(size_t index) {
    while (milestones.size() <= index) milestones.push_back(std::make_shared<Property<bool>>());
    return *milestones[index];
}

void EventInstanceComponent::Purge() {
    startTime = finishTime = activatedTime = DateTime();
    resourceCollected = 0;
    for (const auto& claimed : milestones) *claimed = false;
}

void EventInstanceComponent::Save(SaveStream& s) {
    s.Byte(eventStatus);
    const auto known = ValuesOf<EventStatus>();
    if (std::ranges::find(known, eventStatus.Get()) == known.end())
        throw SerializationError("an event has no status of that number");
    s(startTime, finishTime);
    if (!s.Since(1400)) s.Unused<int32_t>();
    s(resourceCollected);
    if (s.Since(500)) s(activatedTime);
    if (!s.Since(1400)) return;
    s.List(milestones, [&s](std::shared_ptr<Property<bool>>& claimed) {
        if (!claimed) claimed = std::make_shared<Property<bool>>();
        s(*claimed);
    });
}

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
