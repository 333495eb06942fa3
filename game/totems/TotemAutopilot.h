#pragma once

namespace dawn {

class Types;

// The automated player puts totems into modules and melts them.
void RegisterTotemAutopilot(Types& types);

}  // namespace dawn
