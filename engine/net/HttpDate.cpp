/*
 * Writes and reads the fixed date form of HTTP, with English names cut from tables of three
 * letters each.
 */
#include "engine/net/HttpDate.h"

#include <cstdio>

#include "engine/base/Errors.h"
#include "engine/text/Format.h"

namespace dawn {

namespace {
constexpr std::string_view Days = "SunMonTueWedThuFriSat", Months = "JanFebMarAprMayJunJulAugSepOctNovDec";
}

std::string ToHttpDate(DateTime utc) {
    // Month 11 starts at (11 - 1) * 3 = 30, which gives "Nov"; the table of days needs Sunday to
    // be 0.
    return Format("{0}, {1:dd} {2} {1:yyyy HH:mm:ss} GMT", Days.substr(static_cast<size_t>(utc.DayOfWeek()) * 3, 3),
                  utc, Months.substr(static_cast<size_t>(utc.Month() - 1) * 3, 3));
}

DateTime ParseHttpDate(const std::string& text) {
    int day, year, hour, minute, second, length = 0;
    char month[4];
    std::sscanf(text.c_str(), "%*3c, %2d %3s %4d %2d:%2d:%2d GMT%n", &day, month, &year, &hour, &minute, &second,
                &length);
    // %n is reached only when all before it matched, so 0 means a mismatch, and a smaller length
    // means text after "GMT".
    if (length == 0 || static_cast<size_t>(length) != text.size()) return {};
    const size_t place = Months.find(month);
    if (place == std::string_view::npos) return {};
    try {
        return DateTime(year, static_cast<int>(place / 3) + 1, day, hour, minute, second);
    } catch (const ArgumentError&) {
        return {};
    }
}

}  // namespace dawn
