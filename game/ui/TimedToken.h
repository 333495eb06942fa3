#pragma once

#include <optional>

#include "engine/system/DateTime.h"

namespace dawn {

// A round token over the city whose time is not that of a `TimerText`. Its timer is none where nothing ends.
class ITimedToken {
public:
    virtual ~ITimedToken() = default;
    virtual std::optional<TimeSpan> TimeLeft() const = 0;
};

}  // namespace dawn
