#pragma once

#include <vector>

#include "engine/content/EventList.h"
#include "engine/scene/Behaviour.h"
#include "framework/clock/IntradayTimeController.h"
#include "framework/core/MessageRouting.h"

// What designers let happen in the scene of a city at certain times of its day.
namespace dawn {

struct TimeOfDayEntry {
    IntradayTime timeOfDay;
    float failChance = 0;  // how often it does not happen, from 0 to 1
    EventList events;
    void Describe(Fields& fields);
};

// Does things at their times of day, such as lighting lamps in the evening. What is due at the hour happens at once.
class TimeOfDayHandler : public Behaviour {
public:
    std::vector<TimeOfDayEntry> entries;
    void Describe(Fields& fields) override { FIELDS(entries); }

protected:
    void OnEnable() override;

private:
    void Activate();
};

// Sends a message at that time of each day.
class ExactTimeOfDayMessageCreator : public Behaviour {
public:
    IntradayTime timeOfDay;
    Modifier modifier;
    Gate gate;
    void Describe(Fields& fields) override;

protected:
    void OnEnable() override;
};

}  // namespace dawn
