#pragma once

#include <string>
#include <string_view>

namespace dawn {

// "ConstructionTicketsSmall" as analytics name it: "construction_tickets_small".
std::string ConvertToUnderscore(std::string_view name);

}  // namespace dawn
