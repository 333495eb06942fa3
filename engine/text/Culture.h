#pragma once

#include <string>

namespace dawn {

// How a country writes numbers and dates.
struct Culture {
    std::string decimalPoint = ".";
    std::string groupSeparator = ",";
    std::string shortDate = "MM/dd/yyyy";
    std::string shortTime = "HH:mm";

    // Writes 1,234.5: for all texts that don't ask for another culture.
    static const Culture& Invariant();
    static const Culture& Russian();
    // The player's own, as the system's settings say.
    static Culture OfSystem();
};

}  // namespace dawn
