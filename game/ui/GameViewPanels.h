#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/base/Types.h"
#include "framework/ui/UIElement.h"

namespace dawn {

#define GAME_VIEW_PLACES(X)                                                                    \
    X(Token, 0)   /* a round one for what passes: those that end first, and the rest behind "More" */ \
    X(Belt, 1)    /* where the player goes again and again */                                  \
    X(Board, 2)   /* what the player is after, instead of his quests */                        \
    X(Visitor, 3) /* somebody who looks over the board */                                      \
    X(Status, 4)  /* below the numbers at the top */
NAMED_ENUM(GameViewPlace, int32_t, GAME_VIEW_PLACES)

// The panel with the highest one comes first in its place. Offers wait for all else.
struct GameViewPriorities {
    static constexpr int City = 100, Feature = 50, Event = 40, Offer = 10;
};

// Panels that features put over the city: a button, an event's progress. Each is shown and hidden with the
// game view, and decides when it is shown whether there is something to see: Owner().SetActive(false) if not.
struct GameViewPanel {
    GameViewPlace place;
    int priority;
    std::shared_ptr<UIElementBase> (*make)();
};
std::vector<GameViewPanel>& GameViewPanels();

//     AddGameViewPanel<WallDefenceButton>(types, GameViewPlace::Token);
template <class T>
void AddGameViewPanel(Types& types, GameViewPlace place, int priority = GameViewPriorities::Feature) {
    if (!types.Of<T>()) types.Add<T>();
    auto make = []() -> std::shared_ptr<UIElementBase> { return std::make_shared<T>(); };
    for (const GameViewPanel& known : GameViewPanels()) {
        if (known.make == +make) return;
    }
    GameViewPanels().push_back({place, priority, make});
}

}  // namespace dawn
