#pragma once

#include <vector>

#include "framework/session/IGameInstance.h"

namespace dawn {

// Whether this is a moment to show the player something of one's own accord: he is in the game, nothing is open, and
// nothing is half done.
//
//     GameStatusBuilder().BuildAsObservable().Subscribe(life, [this] { ShowOffer(); });
class GameStatusBuilder {
public:
    GameStatusBuilder& AddCondition(Callback<bool()> condition);
    GameStatusBuilder& In(SessionState states);  // one of them; InGame unless another is asked for
    GameStatusBuilder& IgnoreUiManager();

    bool BuildAsResult() const;
    // Tells once, at the first such moment. It is looked for in every frame, or after each interval.
    Stream<Unit> BuildAsObservable() const;
    Stream<Unit> BuildAsObservable(float interval) const;

private:
    SessionState sessionState = SessionState::InGame;
    bool uiManagerReady = true;
    std::vector<Callback<bool()>> conditions;
};

}  // namespace dawn
