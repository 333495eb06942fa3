/*
 * Pairs the empty scene's load and unload states with messages that carry this mode and -1, and on
 * switching pairs the game view screen with the in-game session state.
 */
#include "game/developer/DummyGameMode.h"

#include "engine/frame/Frame.h"
#include "framework/ui/Screens.h"
#include "framework/ui/UiStates.h"

namespace dawn {

DummyGameMode& DummyGameMode::Get() { return Frame::Get().Own<DummyGameMode>(); }

StackState DummyGameMode::Load() {
    return StackStates{LoadSceneState(*this), [this] { Message::Publish(LoadGameModeMessage{this, -1}); }};
}
StackState DummyGameMode::Unload() {
    return StackStates{UnloadSceneState(*this), [this] { Message::Publish(UnloadGameModeMessage{this, -1}); }};
}
StackState DummyGameMode::SwitchTo() {
    return StackStates{ShowUiElements(Screens::GameView), SetSessionState(SessionState::InGame)};
}

}  // namespace dawn
