/*
 * Keeps values under the number of their property, or under a negative key when they have none.
 */
#include "framework/core/Context.h"

namespace dawn {

Context& Context::Add(ContextProperty property, Value value) {
    const bool named = property != ContextProperty::UseTypeInsteadProperty;
    // Counts down before use: the first value without a property gets -1, the next -2, clear of
    // the properties, whose numbers start at 0.
    values.Set(named ? static_cast<int>(property) : --noPropertyIndex, std::move(value));
    return *this;
}

Value Context::Find(ContextProperty property, bool (*fits)(const Value&)) const {
    if (property != ContextProperty::UseTypeInsteadProperty) return values.GetOr(static_cast<int>(property), {});
    // Values that were added under a property are looked at too.
    for (const auto& [key, value] : values) {
        if (fits(value)) return value;
    }
    return {};
}

}  // namespace dawn
