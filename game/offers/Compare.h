/*
 * Compares two values of one type by an operator that is chosen in data.
 */
#pragma once

#include "engine/base/Enums.h"
#include "engine/base/Errors.h"

namespace dawn::offers {

#define COMPARE_TYPES(X) X(Less, 0) X(LessOrEqual, 1) X(Equal, 2) X(MoreOrEqual, 3) X(More, 4)
NAMED_ENUM(CompareType, int32_t, COMPARE_TYPES)

template <class T>
bool Compare(const T& value, CompareType how, const T& with) {
    switch (how) {
        case CompareType::Less: return value < with;
        case CompareType::LessOrEqual: return value <= with;
        // Equality is exact, for floats too.
        case CompareType::Equal: return value == with;
        case CompareType::MoreOrEqual: return value >= with;
        case CompareType::More: return value > with;
    }
    // Reached only by a number outside the five enumerators.
    throw ArgumentOutOfRange("compare");
}

}  // namespace dawn::offers
