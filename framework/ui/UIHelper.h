#pragma once

#include <string>
#include <string_view>

// Numbers, shares and colours as the interface shows them. Amounts write themselves: see
// game/numbers/BigNumber.h.
namespace dawn::UIHelper {

std::string FormatNumber(int value, bool asDelta = false);                // 1,234,567 or +5
std::string FormatFloat(double value, std::string_view pattern);          // in single precision
std::string FormatMultiplierFloat(double value, std::string_view pattern);  // ×1.5
std::string FormatRaiting(int place);                                     // #3

// Marks the text with a colour such as "#B9FF72"; without one it stays as it is.
std::string Colorize(std::string_view text, std::string_view hex);
// Green for good news, red for bad.
std::string FormatColor(std::string_view text, bool positive);

// From 0% to 100%, whatever the value.
std::string AsIntPercent(int chance0100);
std::string AsIntPercent(float chance01);
std::string AsFloatPercent(float chance01, std::string_view pattern);

}  // namespace dawn::UIHelper
