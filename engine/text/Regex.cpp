/*
 * Checks a whole text against an expression with PCRE2, compiling the expression afresh on each
 * call and leaving it to unique_ptr to free what the library allocates.
 */
#include "engine/text/Regex.h"

#include <memory>

#include "engine/base/Errors.h"

// Has to stand before the include, as it makes the plain pcre2_ names mean the functions for 8-bit
// units.
#define PCRE2_CODE_UNIT_WIDTH 8
#include <pcre2.h>

namespace dawn {

namespace {

struct Free {
    void operator()(pcre2_code* code) const { pcre2_code_free(code); }
    void operator()(pcre2_match_data* match) const { pcre2_match_data_free(match); }
};

PCRE2_SPTR Bytes(std::string_view text) { return reinterpret_cast<PCRE2_SPTR>(text.data()); }

std::unique_ptr<pcre2_code, Free> Compile(std::string_view expression, uint32_t options) {
    int error = 0;
    size_t place = 0;
    std::unique_ptr<pcre2_code, Free> code(
        pcre2_compile(Bytes(expression), expression.size(), PCRE2_UTF | options, &error, &place, nullptr));
    if (!code) throw FormatError("no regular expression: " + std::string(expression));
    return code;
}

}  // namespace

bool Matches(std::string_view text, std::string_view expression) {
    // With the end anchored too, "a|ab" still fits "ab": the matcher goes on to the second choice
    // when the first stops short.
    auto code = Compile(expression, PCRE2_ANCHORED | PCRE2_ENDANCHORED);
    std::unique_ptr<pcre2_match_data, Free> match(pcre2_match_data_create_from_pattern(code.get(), nullptr));
    // Errors are negative just as a missing match is, so a text that is no UTF-8 gives false and
    // raises nothing.
    return pcre2_match(code.get(), Bytes(text), text.size(), 0, 0, match.get(), nullptr) >= 0;
}

}  // namespace dawn
