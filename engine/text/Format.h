#pragma once

#include <cstdint>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>

#include "engine/text/Culture.h"

// Numbers, names and dates as text.
//
//     Format("{0}, {1} Entities", name, count)
//     Format("{0:00}:{1:00}", hours, minutes)           "07:30"
//     Format(Culture::Russian(), "{0:N2}%", rest)       "1,50%"
//     ToText(price, "0.##")                             "9.88" for 9.876
//
// Patterns of numbers: 0 is a digit that always stands, # one that stands where there is something to show ("0.#"); N0
// groups thousands, F1 doesn't, the figure being the decimals; D3 is a whole number of at least three digits.
// Halves round away from zero, as they look in the number's own shortest text. Without a pattern a number has all its
// digits. Patterns of dates: see DateTime.h.
namespace dawn {

// One value on its way into a text: a number, a text, a named enumeration, or an object with either of
//     std::string ToString() const;
//     std::string ToString(std::string_view pattern, const Culture& culture) const;
class FormatValue {
public:
    template <class T>
    FormatValue(const T& value) : value(&value), write(&Write<T>) {}
    FormatValue(const char* text) : value(text), write(&WriteLiteral) {}

    void AppendTo(std::string& out, std::string_view pattern, const Culture& culture) const {
        write(out, value, pattern, culture);
    }

private:
    using Writer = void(std::string& out, const void* value, std::string_view pattern, const Culture& culture);

    template <class T>
    static void Write(std::string& out, const void* value, std::string_view pattern, const Culture& culture);
    static Writer WriteLiteral;
    static void WriteWhole(std::string& out, uint64_t size, bool negative, std::string_view, const Culture&);
    static void WriteReal(std::string& out, float value, std::string_view pattern, const Culture& culture);
    static void WriteReal(std::string& out, double value, std::string_view pattern, const Culture& culture);

    const void* value;
    Writer* write;
};

std::string ToText(FormatValue value, std::string_view pattern = {}, const Culture& culture = Culture::Invariant());

// {0} is the first value, {1:0.#} the second with a pattern, {{ a brace.
std::string Fill(const Culture& culture, std::string_view text, std::initializer_list<FormatValue> values);

template <class... Values>
std::string Format(std::string_view text, const Values&... values) {
    return Fill(Culture::Invariant(), text, {FormatValue(values)...});
}
template <class... Values>
std::string Format(const Culture& culture, std::string_view text, const Values&... values) {
    return Fill(culture, text, {FormatValue(values)...});
}

// Gives the number that a text is, blanks around it aside, or nothing when it is none or does not fit.
std::optional<int> ParseInt(std::string_view text);
std::optional<float> ParseFloat(std::string_view text, const Culture& culture = Culture::Invariant());

template <class T>
void FormatValue::Write(std::string& out, const void* untyped, std::string_view pattern, const Culture& culture) {
    const T& value = *static_cast<const T*>(untyped);
    if constexpr (std::is_same_v<T, bool>) {
        out += value ? "True" : "False";
    } else if constexpr (std::is_same_v<T, char>) {
        out += value;
    } else if constexpr (std::is_integral_v<T>) {
        bool negative = value < T{};
        WriteWhole(out, negative ? 0 - static_cast<uint64_t>(value) : static_cast<uint64_t>(value), negative, pattern,
                   culture);
    } else if constexpr (std::is_floating_point_v<T>) {
        WriteReal(out, value, pattern, culture);
    } else if constexpr (std::is_convertible_v<const T&, std::string_view>) {
        out += std::string_view(value);
    } else if constexpr (std::is_enum_v<T>) {
        out += NameOf(EnumNamesOf(value), static_cast<int64_t>(value));
    } else if constexpr (requires { value.ToString(pattern, culture); }) {
        out += value.ToString(pattern, culture);
    } else {
        out += value.ToString();
    }
}

}  // namespace dawn
