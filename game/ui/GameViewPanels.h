#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/base/Types.h"
#include "framework/ui/UIElement.h"

namespace dawn {

#define GAME_VIEW_SIDES(X) X(Left, 0) X(Right, 1)
NAMED_ENUM(GameViewSide, int32_t, GAME_VIEW_SIDES)

// Panels that features put over the city, at its edge: a button, an event's progress. Each is shown and hidden with the
// game view, and decides when it is shown whether there is something to see: Owner().SetActive(false) if not.
struct GameViewPanel {
    GameViewSide side;
    std::shared_ptr<UIElementBase> (*make)();
};
std::vector<GameViewPanel>& GameViewPanels();

//     AddGameViewPanel<RacingEventButton>(types, GameViewSide::Right);
template <class T>
void AddGameViewPanel(Types& types, GameViewSide side) {
    if (!types.Of<T>()) types.Add<T>();
    auto make = []() -> std::shared_ptr<UIElementBase> { return std::make_shared<T>(); };
    for (const GameViewPanel& known : GameViewPanels()) {
        if (known.make == +make) return;
    }
    GameViewPanels().push_back({side, make});
}

}  // namespace dawn
