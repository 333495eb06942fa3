#pragma once

#include <string>

#include "engine/text/Culture.h"

namespace dawn {

class Fields;
class TimeSpan;

// The words for units in the player's language. Their texts have keys such as "{words.daysShort}".
struct UnitWords {
    std::string daysShort = "d", daySingular = "day", daysPlural = "days";
    std::string hoursShort = "h", hourSingular = "hour", hoursPlural = "hours";
    std::string minutesShort = "m", minutesPlural = "minutes";
    std::string minutesAlone = "min";  // beside no other unit, where "5 m" could be metres
    std::string secondsShort = "s";
    std::string perMinute = "/m";
    std::string level = "Level", levelShort = "lvl";
    std::string number = "1,234.5";  // how that one is written

    static const UnitWords& Current();
    // How all numbers are written in that language.
    static const Culture& Numbers();
    // Is called by whoever loads a language.
    static void SetCurrent(UnitWords words);

    void Describe(Fields& fields);
};

// What a countdown shows: the largest unit and the one below it, "1d 00h" or "3h 07m". The second one can be left out
// when it is zero, and the words can be written out.
std::string TwoSectionsTime(TimeSpan time, bool insertSecondSectionIfZero = true, bool shortFormat = true);

}  // namespace dawn
