#pragma once

namespace dawn {

class Types;

void RegisterModules(Types& types);

}  // namespace dawn
