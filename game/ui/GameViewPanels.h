#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/base/Types.h"
#include "framework/ui/UIElement.h"

namespace dawn {

#define GAME_VIEW_SIDES(X) X(Left, 0) X(Right, 1)
NAMED_ENUM(GameViewSide, int32_t, GAME_VIEW_SIDES)

// Where there is room only for some, those with the highest priority stand at the bottom, near the thumb. The others
// are behind a button at the top of them.
struct GameViewPriorities {
    static constexpr int City = 100, Feature = 50, Event = 40, Offer = 10;
};

// Panels that features put over the city, at its edge: a button, an event's progress. Each is shown and hidden with the
// game view, and decides when it is shown whether there is something to see: Owner().SetActive(false) if not.
struct GameViewPanel {
    GameViewSide side;
    int priority;
    std::shared_ptr<UIElementBase> (*make)();
};
std::vector<GameViewPanel>& GameViewPanels();

//     AddGameViewPanel<RacingEventButton>(types, GameViewSide::Right, GameViewPriorities::Event);
template <class T>
void AddGameViewPanel(Types& types, GameViewSide side, int priority = GameViewPriorities::Feature) {
    if (!types.Of<T>()) types.Add<T>();
    auto make = []() -> std::shared_ptr<UIElementBase> { return std::make_shared<T>(); };
    for (const GameViewPanel& known : GameViewPanels()) {
        if (known.make == +make) return;
    }
    GameViewPanels().push_back({side, priority, make});
}

}  // namespace dawn
