/*
 * Decides when two values are equal, and words the error for a wrong cast.
 */
#include "engine/base/Value.h"

#include "engine/base/Types.h"

namespace dawn {

bool operator==(const Value& a, const Value& b) {
    if (a.IsNone() || b.IsNone()) return a.IsNone() && b.IsNone();
    // Objects are compared by identity; a plain value has none inside and compares by content.
    Object* object = a.box->ObjectInside();
    return object ? object == b.box->ObjectInside() : a.box->Equals(*b.box);
}

void Value::RaiseInvalidCast(const Box& box, const std::type_info& wanted) {
    throw InvalidCast(ReadableName(box.TypeName()) + " is no " + ReadableName(wanted.name()));
}

}  // namespace dawn
