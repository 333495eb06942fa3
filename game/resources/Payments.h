#pragma once

namespace dawn {

// The player has paid a price, and gets what it was for in the same frame. What modules use up is no payment.
struct PricePaidMessage {};

// The player has got something, wherever it came from. What his cities make by themselves does not count.
struct EarnedMessage {};

}  // namespace dawn
