/*
 * Filters event parameters: null values and empty texts are dropped, while 0 and false stay.
 */
#include "game/analytics/AnalyticsMessages.h"

namespace dawn {

void EventParameters::Add(std::string_view name, Json value) {
    if (value.IsNull() || (value.GetKind() == Json::Kind::Text && value.AsText().empty())) return;
    // A repeated name is appended again, not replaced.
    values.emplace_back(name, std::move(value));
}

}  // namespace dawn
