/*
 * Keeps the words and number signs of the current language and writes time spans with them.
 * SetCurrent replaces both parts of this shared state together, and TwoSectionsTime reads the
 * words at each call, so it follows a change of language at once.
 */
#include "framework/localization/UnitWords.h"

#include "engine/base/Fields.h"
#include "engine/system/DateTime.h"
#include "engine/text/Format.h"

namespace dawn {

namespace {
UnitWords current;
Culture numbers;

// What stands between two parts of a number. No line ends there.
std::string Between(const std::string& text, std::string_view left, std::string_view right) {
    const size_t from = text.find(left), to = text.find(right);
    // For "1,234.5" the left "1" ends at 1 and "234" begins at 2, which leaves ",". Parts that are
    // missing or out of order give no mark.
    if (from == text.npos || to == text.npos || to < from + left.size()) return "";
    const std::string mark = text.substr(from + left.size(), to - from - left.size());
    return mark == " " ? "\u00a0" : mark;
}
}  // namespace

const UnitWords& UnitWords::Current() { return current; }
const Culture& UnitWords::Numbers() { return numbers; }
void UnitWords::SetCurrent(UnitWords words) {
    // The signs are cut out of the new words, so these must be in place first.
    current = std::move(words);
    numbers.groupSeparator = Between(current.number, "1", "234");
    numbers.decimalPoint = Between(current.number, "234", "5");
}

void UnitWords::Describe(Fields& fields) {
    FIELDS(daysShort, daySingular, daysPlural, hoursShort, hourSingular, hoursPlural, minutesShort, minutesPlural,
           minutesAlone, secondsShort, perMinute, level, levelShort, number);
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
    // The test for the last section comes first, as nothing follows the seconds that first[1]
    // could read.
    const bool isAlone = first == last || (first[1].value == 0 && !insertSecondSectionIfZero);
    // Sections refer to the words instead of copying them, so the address tells minutes apart even
    // from a unit with an equal word.
    if (isAlone && shortFormat && &first->shortWord == &w.minutesShort) {
        return ToText(first->value, "") + " " + w.minutesAlone;
    }
    std::string text = write(*first, "");
    if (!isAlone) text += " " + write(first[1], "D2");
    return text;
}

}  // namespace dawn
