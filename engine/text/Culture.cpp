/*
 * Supplies the ways of writing numbers and dates: two fixed ones, and the system's, which is asked
 * of the C library and translated into the patterns used here.
 */
#include "engine/text/Culture.h"

#include <langinfo.h>
#include <locale.h>

#include <string_view>
#include <utility>

#include "engine/text/Text.h"

namespace dawn {

namespace {

// From the C library's way of writing it: "%d.%m.%Y".
std::string DatePattern(std::string pattern) {
    // The order counts: whole forms are spelled out first, and ":%S" goes before "%S" is replaced.
    // So "%T" becomes "%H:%M:%S", then "%H:%M", then "HH:mm".
    static constexpr std::pair<std::string_view, std::string_view> parts[] = {
        {"%T", "%H:%M:%S"}, {"%R", "%H:%M"}, {":%S", ""},  {"%d", "dd"},   {"%e", "d"},  {"%-d", "d"},
        {"%m", "MM"},       {"%-m", "M"},    {"%y", "yy"}, {"%Y", "yyyy"}, {"%H", "HH"}, {"%k", "H"},
        {"%I", "hh"},       {"%l", "h"},     {"%M", "mm"}, {"%S", "ss"},   {"%p", "tt"}, {" %Z", ""}};
    for (auto [theirs, ours] : parts) pattern = ReplaceAll(std::move(pattern), theirs, ours);
    return pattern;
}

}  // namespace

const Culture& Culture::Invariant() {
    static const Culture culture;
    return culture;
}

const Culture& Culture::Russian() {
    static const Culture culture{",", "\u00a0", "dd.MM.yyyy", "HH:mm"};
    return culture;
}

Culture Culture::OfSystem() {
    locale_t system = newlocale(LC_ALL_MASK, "", nullptr);
    if (!system) return Invariant();
    // Copies each answer, for the library's text need not outlive freelocale.
    auto ask = [system](nl_item item) { return std::string(nl_langinfo_l(item, system)); };
    std::string time = ask(T_FMT);
    Culture culture{ask(RADIXCHAR), ask(THOUSEP), DatePattern(ask(D_FMT)),
                    DatePattern(time == "%r" ? ask(T_FMT_AMPM) : time)};
    freelocale(system);
    return culture;
}

}  // namespace dawn
