/*
 * Turns numbers, shares, times and temperatures into the texts of the interface. Number patterns
 * go through ToText with the number format of UnitWords, and the unit letters come from its
 * current words. The temperature functions ask TemperatureSettings at each call, so a text made
 * earlier does not change with the unit.
 */
#include "framework/ui/values/UIHelper.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Math.h"
#include "engine/text/Format.h"
#include "framework/localization/UnitWords.h"
#include "framework/ui/values/TemperatureSettings.h"

namespace dawn::UIHelper {

std::string FormatNumber(int value, bool asDelta) {
    // A negative number brings its own minus, so only zero and above get a sign here: 0 becomes
    // "+0".
    return (asDelta && value >= 0 ? "+" : "") + ToText(value, "N0", UnitWords::Numbers());
}
std::string FormatFloat(double value, std::string_view pattern) {
    return ToText(static_cast<float>(value), pattern, UnitWords::Numbers());
}
std::string FormatMultiplierFloat(double value, std::string_view pattern) { return "×" + FormatFloat(value, pattern); }
std::string WithSign(std::string_view sign, const std::string& amount, std::string_view atRest) {
    // Looks at the written amount and not at the number, so the pattern decides what counts as
    // nothing. Only the exact text "0" does.
    return amount == "0" ? std::string(atRest) : std::string(sign) + amount;
}
std::string FormatRaiting(int place) { return Format("#{0}", place); }

std::string Colorize(std::string_view text, std::string_view hex) {
    return hex.empty() ? std::string(text) : Format("<color={0}>{1}</color>", hex, text);
}
std::string FormatColor(std::string_view text, bool positive) {
    return Colorize(text, positive ? "#00FF00" : "#F83D3D");
}

std::string AsIntPercent(int chance0100) { return Format("{0}%", std::clamp(chance0100, 0, 100)); }
// Halves go to the even neighbour: 0.125 gives 12.5 and then 12, while 0.375 gives 37.5 and then
// 38.
std::string AsIntPercent(float chance01) { return AsIntPercent(RoundToInt(chance01 * 100)); }
std::string AsFloatPercent(float chance01, std::string_view pattern) {
    return FormatFloat(Clamp(chance01 * 100, 0, 100), pattern) + "%";
}

std::string FormatTime(TimeSpan time, bool fractionSeconds) {
    const UnitWords& words = UnitWords::Current();
    // The largest unit that reaches one picks the form. A negative time reaches none of them and
    // ends up in seconds, as "-5s".
    if (time.TotalDays() >= 1) {
        return Format("{0}{1} {2}{3}", time.Days(), words.daysShort, time.Hours(), words.hoursShort);
    }
    if (time.TotalHours() >= 1) {
        return Format("{0}{1} {2:D2}{3}", time.Hours(), words.hoursShort, time.Minutes(), words.minutesShort);
    }
    if (time.TotalMinutes() >= 1) {
        return Format("{0}{1} {2:D2}{3}", time.Minutes(), words.minutesShort, time.Seconds(), words.secondsShort);
    }
    if (!fractionSeconds) return Format("{0}{1}", time.Seconds(), words.secondsShort);
    // Two decimals below ten seconds and one from there on: 9.876 gives "9.88s" and 30.456 gives
    // "30.5s".
    return FormatFloat(time.TotalSeconds(), time.TotalSeconds() < 10 ? "0.##" : "0.#") + words.secondsShort;
}

std::string FormatWeightedTime(TimeSpan time) {
    const UnitWords& words = UnitWords::Current();
    if (time.TotalDays() >= 1) return Format("{0} {1}", time.Days(), words.daysShort);
    if (time.TotalHours() >= 4) return Format("{0} {1}", time.Hours(), words.hoursShort);
    // Takes the total, since up to four hours are told in minutes: 3:59:59 is 239, where Minutes()
    // would give 59.
    if (time.TotalMinutes() >= 1) return Format("{0} {1}", ToInt(time.TotalMinutes()), words.minutesAlone);
    return FormatFloat(time.TotalSeconds(), "0.##") + " " + words.secondsShort;
}

std::string PerMinute(float value, bool showPlusSign, std::string_view pattern) {
    // The amount is written without its sign, so that WithSign can drop the sign when it rounds to
    // nothing: -0.3 under "N0" becomes "0".
    const std::string amount = FormatFloat(std::abs(value), pattern);
    return WithSign(value < 0 ? "-" : showPlusSign ? "+" : "", amount) + UnitWords::Current().perMinute;
}

float ToDegrees(float celsius) {
    switch (TemperatureSettings::Mode()) {
        case TemperatureMode::Celsius: return celsius;
        case TemperatureMode::Fahrenheit: return celsius * 1.8f + 32;
    }
    // Reached when the stored number is neither of the units, for Mode() casts it without a check.
    return 0;
}

std::string DegreesSymbol() {
    switch (TemperatureSettings::Mode()) {
        case TemperatureMode::Celsius: return "°C";
        case TemperatureMode::Fahrenheit: return "°F";
    }
    return "";
}

}  // namespace dawn::UIHelper
