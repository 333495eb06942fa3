#include "engine/base/Types.h"
#include "game/app/App.h"
#include "game/app/PlainCenterController.h"

namespace dawn {

// The libraries that have classes which content or saves name. Each has a function such as RegisterAudio(Types&).
#define LIBRARIES(X)   \
    X(Audio)           \
    X(Camera)          \
    X(Canvas)          \
    X(Graphics)        \
    X(Navigation)      \
    X(Physics)         \
    X(Templates)       \
                       \
    X(AudioService)    \
    X(Cameras)         \
    X(Clock)           \
    X(ConfigAssets)    \
    X(Entities)        \
    X(Input)           \
    X(Localization)    \
    X(MessageRouting)  \
    X(Movement)        \
    X(Presentation)    \
    X(Saves)           \
    X(Scenarios)       \
    X(Time)            \
    X(Utilities)       \
                       \
    X(Account)         \
    X(Cards)           \
    X(Chests)          \
    X(Effects)         \
    X(Loading)         \
    X(Modes)           \
    X(Numbers)         \
    X(Resources)       \
    X(Rewards)

#define DECLARE(Library) void Register##Library(Types& types);
LIBRARIES(DECLARE)

void RegisterTypes() {
    Types& types = Types::Get();
#define REGISTER(Library) Register##Library(types);
    LIBRARIES(REGISTER)
    types.Add<CenterStatus>(TypeAlias::CenterStatus);
    types.Add<PlainCenterController>(TypeAlias::CenterController);
}

}  // namespace dawn
