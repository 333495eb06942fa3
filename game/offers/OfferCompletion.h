#pragma once

#include "engine/base/Fields.h"
#include "engine/base/Object.h"

namespace dawn {

class Types;

// How long an offer that starts now will run: one of several rules, which designers choose.
//
//     completion: { class: "HoursCompletion", hours: 48 }
//     completion: { class: "DayOfWeekCompletion", day: "Monday" }
class OfferCompletion : public Object {
public:
    // In whole hours; at least one, or an offer that comes again and again would never come to rest.
    int GetDurationInHours() const { return std::max(Hours(), 1); }

protected:
    virtual int Hours() const = 0;
};

void RegisterOfferCompletions(Types& types);

#define DAYS_OF_WEEK(X) \
    X(Sunday, 0) X(Monday, 1) X(Tuesday, 2) X(Wednesday, 3) X(Thursday, 4) X(Friday, 5) X(Saturday, 6)
NAMED_ENUM(DayOfWeek, int32_t, DAYS_OF_WEEK)

}  // namespace dawn
