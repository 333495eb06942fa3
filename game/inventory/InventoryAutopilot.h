#pragma once

namespace dawn {

class Types;

// Lets the automated player use what is in his inventory.
void RegisterInventoryAutopilot(Types& types);

}  // namespace dawn
