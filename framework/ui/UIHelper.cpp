/*
 * Turns numbers and shares into text for the interface; ToText and Format do the writing, and the
 * colour and percent helpers build on one another.
 */
#include "framework/ui/UIHelper.h"

#include <algorithm>

#include "engine/base/Math.h"
#include "engine/text/Format.h"

namespace dawn::UIHelper {

// Zero counts as a gain: as a delta it gets the plus sign too.
std::string FormatNumber(int value, bool asDelta) { return (asDelta && value >= 0 ? "+" : "") + ToText(value, "N0"); }
std::string FormatFloat(double value, std::string_view pattern) { return ToText(static_cast<float>(value), pattern); }
std::string FormatMultiplierFloat(double value, std::string_view pattern) { return "×" + FormatFloat(value, pattern); }
std::string FormatRaiting(int place) { return Format("#{0}", place); }

std::string Colorize(std::string_view text, std::string_view hex) {
    return hex.empty() ? std::string(text) : Format("<color={0}>{1}</color>", hex, text);
}
std::string FormatColor(std::string_view text, bool positive) {
    return Colorize(text, positive ? "#00FF00" : "#F83D3D");
}

std::string AsIntPercent(int chance0100) { return Format("{0}%", std::clamp(chance0100, 0, 100)); }
// 0.256 becomes 25.6, then 26, and gives 26%; 1.7 becomes 170 and is held at 100%.
std::string AsIntPercent(float chance01) { return AsIntPercent(RoundToInt(chance01 * 100)); }
std::string AsFloatPercent(float chance01, std::string_view pattern) {
    return FormatFloat(Clamp(chance01 * 100, 0, 100), pattern) + "%";
}

}  // namespace dawn::UIHelper
