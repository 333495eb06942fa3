/*
 * Counts the links that share a callback's body: a new body starts with one user, a copy adds one,
 * a move takes the body over, and the last link to go deletes it.
 */
#include "engine/base/Callback.h"

#include "engine/base/Errors.h"

namespace dawn::detail {

CallbackLink::CallbackLink(const CallbackLink& other) : body(other.body) {
    if (body) ++body->users;
}

CallbackLink::CallbackLink(CallbackLink&& other) noexcept : body(std::exchange(other.body, nullptr)) {}

CallbackLink& CallbackLink::operator=(const CallbackLink& other) { return *this = CallbackLink(other); }

// The old body passes to the other link, which releases it when it ends. Copy assignment relies on
// this with its temporary.
CallbackLink& CallbackLink::operator=(CallbackLink&& other) noexcept {
    std::swap(body, other.body);
    return *this;
}

CallbackLink::~CallbackLink() {
    if (body && --body->users == 0) delete body;
}

void RaiseEmptyCallback() { throw InvalidOperation("an empty callback was called"); }

}  // namespace dawn::detail
