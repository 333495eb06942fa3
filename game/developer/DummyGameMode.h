#pragma once

#include "game/modes/GameMode.h"
#include "game/modes/SceneController.h"

namespace dawn {

// A place without a game: an empty scene under the city's controls, to look at one thing alone.
class DummyGameMode : public IGameMode, public ISceneController {
public:
    static DummyGameMode& Get();  // of the running game

    std::string SceneName() const override { return "DummyScene"; }
    StackState Load() override;
    StackState Unload() override;
    StackState SwitchTo() override;
};

}  // namespace dawn
