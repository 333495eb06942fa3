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
    // Leads from a battle to the player's city, also when it began in that of an event.
    static void LeaveBattle();

    // ---- a new game comes: its time system, and the end of the old one ----

    static void Initialize();
    static void Disable();

    // ---- steps. The mode is asked for when the step begins ----

    using GetMode = std::function<IGameMode*()>;

    // Runs the steps one after the other, even where one fails: what is half there is taken down whole.
    static StackState InAnyCase(StackStates steps);
    // Between these two there is neither saving nor input, and screens are gone.
    static StackState StartLoadingState();
    static StackState FinishLoadingState();
    static StackState UnloadGameModeState(GetMode mode);
    static StackState LoadGameModeState(GetMode mode);
    static StackState SwitchToGameModeState(GetMode mode);
    // Moves the player to another place of the same or another mode. `prepare` runs between unloading and loading,
    // `arrived` at the end.
    static void Relocate(IGameMode& target, std::function<void()> prepare, std::function<void()> arrived);

    // The scenarios of a dimension come and go with the place it belongs to.
    static StackState LoadTutorialState(DimensionName dimension);
    static StackState UnloadTutorialState(DimensionName dimension);
};

}  // namespace dawn
