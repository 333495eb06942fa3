#pragma once

#include "engine/base/Enums.h"
#include "engine/system/DateTime.h"
#include "framework/core/SequenceSSM.h"

namespace dawn {

// What the player is doing, from the first frame of a loaded game on.
#define SESSION_STATES(X) X(None, 0) X(WelcomeBack, 1) X(InGame, 2) X(Loading, 4)
NAMED_ENUM(SessionState, int32_t, SESSION_STATES)
void HasUnnamedValues(SessionState);
// Joins states for those who ask whether it is one of several.
constexpr SessionState operator|(SessionState a, SessionState b) {
    return static_cast<SessionState>(static_cast<int>(a) | static_cast<int>(b));
}
constexpr bool IsOneOf(SessionState state, SessionState states) {
    return (static_cast<int>(state) & static_cast<int>(states)) != 0;
}

// The running game as an account. A registered service.
class IGameInstance {
public:
    virtual ~IGameInstance() = default;

    virtual dawn::SessionState SessionState() const = 0;
    virtual void SetSessionState(dawn::SessionState state) = 0;
    // Tells each time the session comes into that state; with `notifyCurrent` also when it is there at subscribing.
    virtual Stream<Unit> OnSessionState(dawn::SessionState state, bool notifyCurrent = false) const = 0;

    virtual int SessionsCount() const = 0;
    virtual TimeSpan TotalTimePlayed() const = 0;
};

// A step of a sequence.
StackState SetSessionState(SessionState state);

}  // namespace dawn
