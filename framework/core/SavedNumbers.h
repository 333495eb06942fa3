#pragma once

#include <algorithm>
#include <limits>
#include <source_location>
#include <type_traits>

#include "engine/reactive/Property.h"

// A number in a save may be anything: its table may have become shorter since, or it was written wrong. Whoever counts
// up to one or looks something up by it limits it after loading, and the player keeps the rest of his game.
namespace dawn {

namespace detail {
void TellOfLimit(double saved, double limited, const std::source_location& where);
}

template <class T>
    requires std::is_arithmetic_v<T>
void LimitSaved(T& number, std::type_identity_t<T> least, std::type_identity_t<T> most = std::numeric_limits<T>::max(),
                std::source_location where = std::source_location::current()) {
    if (number >= least && number <= most) return;
    const T limited = number > most ? std::max(least, most) : least;  // also for what is no number
    detail::TellOfLimit(number, limited, where);
    number = limited;
}

inline void LimitSaved(Property<int>& property, int least, int most = std::numeric_limits<int>::max(),
                       std::source_location where = std::source_location::current()) {
    int number = property;
    LimitSaved(number, least, most, where);
    property = number;
}

}  // namespace dawn
