#pragma once

#include <string>
#include <string_view>

#include "engine/system/DateTime.h"

// Numbers, shares, times and colours as the interface shows them. Amounts write themselves: see
// game/numbers/BigNumber.h.
namespace dawn::UIHelper {

std::string FormatNumber(int value, bool asDelta = false);                  // 1,234,567 or +5
std::string FormatFloat(double value, std::string_view pattern);            // in single precision
std::string FormatMultiplierFloat(double value, std::string_view pattern);  // ×1.5
std::string FormatRaiting(int place);                                       // #3
// Writes "+5". What rounds to nothing is written as `atRest`, without a sign.
std::string WithSign(std::string_view sign, const std::string& amount, std::string_view atRest = "0");

// Marks the text with a colour such as "#B9FF72"; without one it stays as it is.
std::string Colorize(std::string_view text, std::string_view hex);
// Marks the text green for good news, red for bad.
std::string FormatColor(std::string_view text, bool positive);

// Writes "0%" to "100%", whatever the value.
std::string AsIntPercent(int chance0100);
std::string AsIntPercent(float chance01);
std::string AsFloatPercent(float chance01, std::string_view pattern);

// Writes a time in its two largest units, such as "1d 3h" and "2h 05m"; below a minute in seconds, with their fraction
// if asked. What counts down is shown by TwoSectionsTime.
std::string FormatTime(TimeSpan time, bool fractionSeconds = false);
inline std::string FormatTime(float seconds, bool fractionSeconds = false) {
    return FormatTime(TimeSpan::FromSeconds(seconds), fractionSeconds);
}
// Writes a time in one unit: "2 d", "4 h", but "239 m".
std::string FormatWeightedTime(TimeSpan time);
inline std::string FormatWeightedTime(float seconds) { return FormatWeightedTime(TimeSpan::FromSeconds(seconds)); }
std::string PerMinute(float value, bool showPlusSign, std::string_view pattern);

// Gives degrees Celsius in the unit that the player reads, and that unit's sign.
float ToDegrees(float celsius);
std::string DegreesSymbol();

}  // namespace dawn::UIHelper
