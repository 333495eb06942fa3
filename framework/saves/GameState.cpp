/*
 * Holds the running game and the program's own state, and finds the dimension that belongs to a
 * name. Both sit in one struct owned by the frame loop. The program's state is there from Load on
 * and a game from Run on, so dimensions can be looked up only after these. The game's own
 * dimensions come into being when they are first asked for.
 */
#include "framework/saves/GameState.h"

#include "engine/base/Log.h"
#include "engine/frame/Frame.h"
#include "engine/system/Device.h"
#include "engine/system/Files.h"
#include "engine/text/Format.h"

namespace dawn {

namespace {

// What runs now. It goes with the frame loop.
struct Running {
    std::shared_ptr<ApplicationState> application;
    std::shared_ptr<GameState> game;
};
Running& Now() { return Frame::Get().Own<Running>(); }

std::string ApplicationStatePath() { return Device::Get().dataFolder + "/app_state.dat"; }

}  // namespace

// ---- the game ----

GameState* GameState::Get() { return Now().game.get(); }

void GameState::Run(std::shared_ptr<GameState> state) {
    std::swap(Now().game, state);
    // After the swap this is the game before, if there was one. It is handed to the frame loop
    // instead of being dropped here, and Get already gives the new one.
    Frame::Get().Bury(std::move(state));
}

// Gives null instead of making the dimension, so that a mere look adds nothing to the save.
Dimension* GameState::GetExistingDimension(DimensionName name) const {
    for (const auto& dimension : dimensions) {
        if (dimension->Name() == name) return dimension.get();
    }
    return nullptr;
}

Dimension& GameState::GetDimension(DimensionName name) {
    Dimension* existing = GetExistingDimension(name);
    // Dimensions are held by pointer, so references given out earlier stay valid when the list
    // grows.
    return existing ? *existing : *dimensions.emplace_back(std::make_shared<Dimension>(name));
}

// ---- the program ----

ApplicationState* ApplicationState::Get() { return Now().application.get(); }

void ApplicationState::Load() {
    // A fresh state comes first, so a missing or unreadable file still leaves one to work with.
    Now().application = std::make_shared<ApplicationState>();
    const std::optional<std::string> bytes = ReadFile(ApplicationStatePath());
    if (!bytes) return;
    try {
        std::tie(Now().application) = SaveStream::LoadFromBytes<ApplicationState>(*bytes);
    } catch (const std::exception& error) {
        LogError(
            Format("Не удается загрузить ApplicationState, скорее всего сейв был произведен "
                   "в устаревшей версии игры. {0}",
                   error.what()));
    }
}

void ApplicationState::SaveToFile() {
    if (Get()) (void)ReplaceFile(ApplicationStatePath(), SaveStream::GetBytes({Get()}));
}

// ---- all dimensions ----

namespace {

GameState& Game() {
    if (GameState* running = GameState::Get()) return *running;
    throw InvalidOperation("no game has begun yet");
}

Dimension* FindDimension(DimensionName name) {
    switch (name) {
        // The program's state must have been loaded by now, as there is no check for it here or in
        // the next case.
        case DimensionName::Application: return &ApplicationState::Get()->Application();
        case DimensionName::AppTemp: return &ApplicationState::Get()->Temp();
        case DimensionName::GameTemp: return &Game().Temp();
        default: break;
    }
    // Realms and events are recognised by the range of their values, so a new one has to be
    // declared between these two ends.
    if (name == DimensionName::General || (name >= DimensionName::Realm_First && name <= DimensionName::Event_Last)) {
        return &Game().GetDimension(name);
    }
    throw ArgumentError("name", "Нет Dimension для – " + NameOf(name));
}

}  // namespace

StackState ConfigureDimensions() {
    return [] {
        // The running game is looked up at each call, so these functions stay right when another
        // game takes its place.
        DimensionsUtility::Configure({
            .dimension = FindDimension,
            .messages = [](DimensionName) { return ServicesRegistry::Get<MessageService>(); },
            .allDimensions = [] { return std::vector{Dimension::Current()}; },
        });
    };
}

}  // namespace dawn
