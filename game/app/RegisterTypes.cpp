#include "engine/base/Types.h"
#include "game/app/App.h"

namespace dawn {

// The libraries that have classes which content or saves name. Each says so in its library.cmake and has a function
// such as RegisterAudio(Types&).
#define X(Library) void Register##Library(Types& types);
#include "Libraries.inc"
#undef X

void RegisterTypes() {
    Types& types = Types::Get();
#define X(Library) Register##Library(types);
#include "Libraries.inc"
#undef X
}

}  // namespace dawn
