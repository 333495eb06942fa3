#pragma once

#include "engine/base/Fields.h"
#include "engine/base/Object.h"
#include "framework/time/ServerTimeController.h"

namespace dawn {

class Types;

// How long an offer that starts now will run: one of several rules, which designers choose.
//
//     completion: { class: "HoursCompletion", hours: 48 }
//     completion: { class: "DayOfWeekCompletion", day: "Monday" }
class OfferCompletion : public Object {
public:
    // In whole hours; at least one, or an offer that comes again and again would never come to rest.
    int GetDurationInHours() const { return std::max(HoursFrom(ServerTimeController::Now()), 1); }
    // When the next period of such an offer ends, if the last one did then. What ends by the calendar does so within
    // the hour before, and then goes on to the date after that.
    virtual DateTime NextFinish(DateTime last, DateTime now) const {
        const DateTime next = now + TimeSpan::FromHours(1);
        return next + TimeSpan::FromHours(HoursFrom(next));
    }

protected:
    virtual int HoursFrom(DateTime now) const = 0;
};

void RegisterOfferCompletions(Types& types);

#define DAYS_OF_WEEK(X) \
    X(Sunday, 0) X(Monday, 1) X(Tuesday, 2) X(Wednesday, 3) X(Thursday, 4) X(Friday, 5) X(Saturday, 6)
NAMED_ENUM(DayOfWeek, int32_t, DAYS_OF_WEEK)

}  // namespace dawn
