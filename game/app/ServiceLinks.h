#pragma once

namespace dawn {

struct AdsConfiguration;

// Once it is known what the player agreed to: asks where he came from, and tells the outside services of each other.
void LinkServices(const AdsConfiguration& consent);

}  // namespace dawn
