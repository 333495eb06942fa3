#pragma once

#include <memory>

#include "engine/base/Callback.h"
#include "engine/base/Object.h"

namespace dawn {

struct CopyRules {
    // What a link in the copy leads to. A copied tree needs this: links inside it must lead to the copy's own parts.
    // Without it they lead where the original's do.
    Callback<Mortal*(Mortal*)> link;
    // Objects that the fields hold are shared with the original instead of copied.
    bool shareObjects = false;
};

// Copies the fields that a class describes to another object of that class.
void CopyFields(const Object& from, Object& to, const CopyRules& rules = {});

// A new object of the same class with the same fields. The class must be in the type table.
std::shared_ptr<Object> CopyOfObject(const Object& original, const CopyRules& rules = {});
template <class T>
std::shared_ptr<T> CopyOf(const T& original, const CopyRules& rules = {}) {
    return std::dynamic_pointer_cast<T>(CopyOfObject(original, rules));
}

}  // namespace dawn
