#include "framework/localization/UnitWords.h"

#include "engine/base/Fields.h"
#include "engine/system/DateTime.h"
#include "engine/text/Format.h"

namespace dawn {

namespace {
UnitWords current;
}

const UnitWords& UnitWords::Current() { return current; }
void UnitWords::SetCurrent(UnitWords words) { current = std::move(words); }

void UnitWords::Describe(Fields& fields) {
    FIELDS(daysShort, daySingular, daysPlural, hoursShort, hourSingular, hoursPlural, minutesShort, minutesPlural,
           minutesAlone, secondsShort, perMinute, level, levelShort);
}

std::string TwoSectionsTime(TimeSpan time, bool insertSecondSectionIfZero, bool shortFormat) {
    struct Section {
        int value;
        const std::string &shortWord, &one, &many;
    };
    const UnitWords& w = current;
    const Section sections[] = {{time.Days(), w.daysShort, w.daySingular, w.daysPlural},
                                {time.Hours(), w.hoursShort, w.hourSingular, w.hoursPlural},
                                {time.Minutes(), w.minutesShort, w.minutesPlural, w.minutesPlural},
                                {time.Seconds(), w.secondsShort, w.secondsShort, w.secondsShort}};
    auto write = [&](const Section& section, const char* pattern) {
        std::string number = ToText(section.value, pattern);
        if (shortFormat) return number + section.shortWord;
        return number + " " + (section.value == 1 ? section.one : section.many);
    };

    const Section* first = sections;
    const Section* last = std::end(sections) - 1;
    while (first != last && first->value == 0) ++first;
    std::string text = write(*first, "");
    if (first != last && (first[1].value != 0 || insertSecondSectionIfZero)) text += " " + write(first[1], "D2");
    return text;
}

}  // namespace dawn
