#pragma once

namespace dawn {

class Types;

// The automated player uses what he has.
void RegisterInventoryAutopilot(Types& types);

}  // namespace dawn
