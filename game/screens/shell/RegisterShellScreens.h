#pragma once

namespace dawn {

class Types;

void RegisterShellScreens(Types& types);

}  // namespace dawn
