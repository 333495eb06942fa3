#include "engine/base/Types.h"
#include "game/app/App.h"

namespace dawn {

// The libraries that have classes which content or saves name. Each has a function such as RegisterAudio(Types&).
#define LIBRARIES(X)   \
    X(Audio)           \
    X(Camera)          \
    X(Canvas)          \
    X(Graphics)        \
    X(Models)          \
    X(Motion)          \
    X(Navigation)      \
    X(Physics)         \
    X(Templates)       \
                       \
    X(AudioService)    \
    X(Autopilot)       \
    X(Cameras)         \
    X(Clock)           \
    X(ConfigAssets)    \
    X(DayNight)        \
    X(Entities)        \
    X(Input)           \
    X(Localization)    \
    X(MessageRouting)  \
    X(Movement)        \
    X(Presentation)    \
    X(Saves)           \
    X(Scenarios)       \
    X(Time)            \
    X(Ui)              \
    X(Utilities)       \
                       \
    X(Account)         \
    X(Ads)             \
    X(Cards)           \
    X(Chests)          \
    X(City)            \
    X(CityEffects)     \
    X(Effects)         \
    X(GameAutopilot)   \
    X(GameScenarios)   \
    X(GameUi)          \
    X(Loading)         \
    X(Modes)           \
    X(Modules)         \
    X(ModuleScreens)   \
    X(Notifications)   \
    X(Numbers)         \
    X(Quests)          \
    X(Patches)         \
    X(Rating)          \
    X(Resources)       \
    X(Rewards)         \
    X(Survivors)       \
    X(Truck)           \
                       \
    X(CityScreens)     \
    X(HeroScreens)     \
    X(IntroScreens)    \
    X(MapScreens)      \
    X(QuestsScreens)   \
    X(ShellScreens)    \
    X(StoreScreens)    \
    X(TruckScreens)

#define DECLARE(Library) void Register##Library(Types& types);
LIBRARIES(DECLARE)

void RegisterTypes() {
    Types& types = Types::Get();
#define REGISTER(Library) Register##Library(types);
    LIBRARIES(REGISTER)
}

}  // namespace dawn
