#pragma once

namespace dawn {

class Types;

// What content can place on objects, and the framework's own screens.
void RegisterUi(Types& types);

}  // namespace dawn
