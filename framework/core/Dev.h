#pragma once

#include "engine/base/Log.h"

// What developers tell themselves, beyond the log's own three levels, while they look for a fault: code that is done
// has no use for it.
namespace dawn::Dev {

// What doesn't hold is an error in the log, and the game goes on.
inline void AssertIsTrue(bool condition, std::string_view message) {
    if (!condition) LogError(message);
}

}  // namespace dawn::Dev
