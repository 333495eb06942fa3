#pragma once

#include <string>

#include "engine/tasks/Task.h"

namespace dawn {

struct AdsConfiguration;

// Once it is known what the player agreed to: asks where he came from, and tells the outside services of each other.
void LinkServices(const AdsConfiguration& consent);

// What led the player here, as the attribution service tells it. Empty where it says nothing.
struct userAttributes {
    std::string af_status, campaign, media_source, retargeting_conversion_type, af_channel;
    float af_cpi = 0;  // what it cost
};
// Waits until the service has answered, which may be never.
Task<userAttributes> GetUserAttributes();

}  // namespace dawn
