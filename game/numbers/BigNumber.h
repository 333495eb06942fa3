#pragma once

#include <compare>
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>

namespace dawn {

class SaveStream;
template <class T>
struct TextForm;

// The grades that have names. Every whole number is a grade.
namespace NumberGrade {
enum : int32_t {
    Units,
    Thousands,
    Millions,
    Billions,
    Trillions,
    Quadrillions,
    Quintillions,
    Sextillions,
    Septillions,
    Octillions,
    Nonillions,
    Decillions,
    Undecillions,
    Duodecillions,
    Tredecillions,
    Quattuordecillions,
    Quindecillions,
    Sexdecillions,
    Septendecillions,
    Octodecillions,
    Novemdecillions,
    Vigintillions
};
}

// An amount of anything the game counts: base x 1000^grade, in single precision.
//
//     BigNumber price = 1500;                 // 1.5 at grade 1
//     if (gems >= price * 2) ...
//     price.ToString()                        // "1,500"; from ten thousand on "12.3K", "1.5M", "250aa"
//
// Whatever is computed or made from a plain number is normalised: 1 <= |base| < 1000 at grades above 0.
struct BigNumber {
    float base = 0;
    int32_t grade = 0;

    constexpr BigNumber() = default;
    // Takes exactly these two values, and does not normalise them.
    constexpr BigNumber(float base, int32_t grade) : base(base), grade(grade) {}
    template <class T>
        requires std::is_arithmetic_v<T>
    BigNumber(T value) : BigNumber(BigNumber(static_cast<float>(value), 0).CorrectGrade()) {}

    static const BigNumber Zero, One;
    // What a store without limit says it holds.
    static const BigNumber Invalid;
    // 2^31: from here on AsInt has no answer.
    static const BigNumber MaxInt;

    // Gives the same number, normalised. The base is rounded to three decimals when the grade grows.
    BigNumber CorrectGrade() const;
    bool IsFinite() const;

    BigNumber operator-() const { return {-base, grade}; }
    // An addend three grades below the other is lost.
    friend BigNumber operator+(BigNumber a, BigNumber b);
    friend BigNumber operator-(BigNumber a, BigNumber b) { return a + -b; }
    friend BigNumber operator*(BigNumber a, BigNumber b);
    friend BigNumber operator/(BigNumber a, BigNumber b);
    BigNumber& operator+=(BigNumber other) { return *this = *this + other; }
    BigNumber& operator-=(BigNumber other) { return *this = *this - other; }
    BigNumber& operator*=(BigNumber other) { return *this = *this * other; }
    BigNumber& operator/=(BigNumber other) { return *this = *this / other; }

    // Compares normalised values. What is not a number stands below all numbers, and equals itself.
    friend std::weak_ordering operator<=>(BigNumber a, BigNumber b);
    friend bool operator==(BigNumber a, BigNumber b) { return (a <=> b) == 0; }

    float AsFloat() const;
    // Rounds, halves to the even neighbour. 0 for amounts from 2.148 billion on.
    int32_t AsInt() const;
    // Cuts the fraction off.
    int64_t AsLong() const;

    std::string ToString() const;
    // For hero stats: whole numbers up to a hundred thousand.
    std::string ToStatFormat() const;
    // "1,50E+6", as spreadsheets of the game's designers read it.
    std::string ToEFormat() const;
    static BigNumber FromEFormat(std::string_view text);
    // "", "K", "M", "B", "T", "aa" ... "zz", "Aa" ... "Zz", then "ZZ" for all that follow.
    std::string ShortGrade() const;

    void Save(SaveStream& s);
};

inline constexpr BigNumber BigNumber::Zero{0.0f, 0};
inline constexpr BigNumber BigNumber::One{1.0f, 0};
inline constexpr BigNumber BigNumber::Invalid{-1.0f, 0};
inline constexpr BigNumber BigNumber::MaxInt{2147483648.0f, 0};

// Cuts an amount to whole pieces: a part of a piece buys nothing, so it isn't shown.
BigNumber WholePieces(BigNumber amount);

// A property is silent only for exactly the amount it has.
inline bool IsSameValue(const BigNumber& a, const BigNumber& b) { return a.base == b.base && a.grade == b.grade; }

namespace UIHelper {
std::string FormatNumberDelta(BigNumber value);  // +12.3K
std::string FormatNumberAbs(BigNumber value);    // without its sign
}  // namespace UIHelper

// Content says 1500, "1500" or "20aa". With letters it is stored as written: "1.5K" is 1.5 at grade 1.
template <>
struct TextForm<BigNumber> {
    static constexpr bool exists = true;
    static constexpr bool canBeNumber = true;
    static constexpr const char* expected = "a number such as 1500 or 1.5K";
    static std::string Write(BigNumber number);
    static bool Read(std::string_view text, BigNumber& number);
};

}  // namespace dawn
