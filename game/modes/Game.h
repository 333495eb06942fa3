#pragma once

#include <functional>

#include "framework/core/ServicesRegistry.h"
#include "game/modes/GameMode.h"

namespace dawn {

class VirodaMode;
class Dimension;

// The running game: where the player is, and the steps from which every change of place is made.
class Game {
public:
    // There is none while one mode goes and the next comes.
    static IGameMode* Mode() { return ServicesRegistry::Get<IGameMode>(); }
    template <class Mode>
    static bool IsIn() {
        return dynamic_cast<Mode*>(Game::Mode()) != nullptr;
    }

    // Leaves the current mode for another. Ignored while anything loads. Should it fail, the game goes on from its
    // save.
    static void LoadGameMode(IGameMode& target);
    // From a battle to where it began: the city, or that of an event as long as there is one.
    static void LeaveBattle();

    // ---- a new game comes: its time system, and the end of the old one ----

    static void Initialize();
    static void Disable();

    // ---- steps. The mode is asked for when the step begins ----

    using GetMode = std::function<IGameMode*()>;

    // One after the other, whatever becomes of those before: what is half there is taken down whole.
    static StackState InAnyCase(StackStates steps);
    // Neither saving nor input, and no screens, until it is finished.
    static StackState StartLoadingState();
    static StackState FinishLoadingState();
    static StackState UnloadGameModeState(GetMode mode);
    static StackState LoadGameModeState(GetMode mode);
    static StackState SwitchToGameModeState(GetMode mode);
    // To another place of the same or another mode. `prepare` runs between the unloading and the loading, `arrived` at
    // the end.
    static void Relocate(IGameMode& target, std::function<void()> prepare, std::function<void()> arrived);

    // The scenarios of a dimension come and go with the place it belongs to.
    static StackState LoadTutorialState(DimensionName dimension);
    static StackState UnloadTutorialState(DimensionName dimension);
};

}  // namespace dawn
