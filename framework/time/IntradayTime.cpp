/*
 * Calculates with times of day in whole minutes and wraps the results around midnight, for single
 * times and for daily ranges.
 */
#include "framework/time/IntradayTime.h"

#include "engine/base/Fields.h"
#include "engine/random/Random.h"
#include "engine/text/Format.h"
#include "framework/core/SaveStream.h"

namespace dawn {

constexpr int MinutesOfDay = 24 * 60;

const IntradayTime IntradayTime::Midnight{0, 0}, IntradayTime::TwentyFourHours{24, 0};

IntradayTime IntradayTime::FromMinutes(int minutes) {
    if (minutes > MinutesOfDay) throw ArgumentOutOfRange("minutes");
    return {minutes / 60 % 24, minutes % 60};
}

IntradayTime IntradayTime::TimeInTheMiddle(IntradayTime first, IntradayTime second) {
    // From 22:00 to 6:00 the difference is 8:00, half of it 4:00, and 22:00 + 4:00 wraps to 2:00.
    return first + FromMinutes((second - first).TotalMinutes() / 2);
}

IntradayTime IntradayTime::operator+(IntradayTime other) const {
    const int sum = TotalMinutes() + other.TotalMinutes();
    return {sum / 60 >= 24 ? sum / 60 - 24 : sum / 60, sum % 60};
}

IntradayTime IntradayTime::operator-(IntradayTime other) const {
    // Midnight as the end of a day counts 1440 minutes: 0:00 - 18:00 is 6:00. Other negative
    // differences get one day added.
    int difference = (*this == Midnight ? MinutesOfDay : TotalMinutes()) - other.TotalMinutes();
    if (difference < 0) difference += MinutesOfDay;
    return {difference / 60, difference % 60};
}

TimeSpan IntradayTime::RandomInRange(IntradayTime end) const {
    if (*this >= end) return ToTimeSpan();
    return TimeSpan(0, 0, 0, Random::Engine().Int(TotalSeconds(), end.TotalSeconds()));
}

std::string IntradayTime::ToString() const { return Format("{0}:{1}", hours, minutes); }

void IntradayTime::Describe(Fields& fields) { FIELDS(hours, minutes); }

bool TimeRangeInfo::IsValidTime(IntradayTime time) const {
    // IsTimeWithinRange would accept the one shared time of two equal ends; here such a range is
    // empty.
    return startTime != finishTime && IsTimeWithinRange(time, startTime, finishTime);
}

float TimeRangeInfo::Progress(IntradayTime time) const {
    const auto minutesUntil = [this](IntradayTime end) {
        // Adding a day before the remainder keeps ranges over midnight positive. From 22:00 to
        // 6:00, 2:00 is 240 of 480 minutes, so 0.5. A time outside the range isn't clamped: 7:00
        // gives 540 / 480.
        return (end.TotalMinutes() - startTime.TotalMinutes() + MinutesOfDay) % MinutesOfDay;
    };
    return static_cast<float>(minutesUntil(time)) / static_cast<float>(minutesUntil(finishTime));
}

void TimeRangeInfo::Describe(Fields& fields) { FIELDS(startTime, finishTime); }

void IntradayTime::Save(SaveStream& s) { s.Byte(hours, minutes); }

}  // namespace dawn
