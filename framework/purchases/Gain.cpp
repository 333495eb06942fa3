/*
 * Builds and merges gains, and warns the player with the stored reason when there is nothing.
 */
#include "framework/purchases/Gain.h"

#include "framework/ui/popups/Notifications.h"

namespace dawn {

Gain Gain::Nothing(const char* why, const TokenList& tokens) {
    return {Share::Nothing, LocalizableText{why}.Localize(tokens)};
}
Gain Gain::Part(const char* howMuch, const TokenList& tokens) {
    return {Share::Part, LocalizableText{howMuch}.Localize(tokens)};
}

bool Gain::OrSayWhyNot() const {
    if (IsNothing()) ShowWarning(why);
    return !IsNothing();
}

// Shares that differ make Part, even Nothing with All, and the lower share's reason stays; equal
// ones keep the first reason that isn't empty.
Gain Gain::operator+(const Gain& other) const {
    if (share == other.share) return why.empty() ? other : *this;
    return {Share::Part, share < other.share ? why : other.why};
}

}  // namespace dawn
