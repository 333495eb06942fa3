#pragma once

#include <typeinfo>
#include <utility>

#include "engine/base/Errors.h"
#include "engine/base/Types.h"

namespace dawn {

// What the whole program has one of, such as its assets. A test makes its own, which then counts until it goes:
//
//     class Assets : public Current<Assets> { ... };
//     Assets::Get();    // the one that was made last; raises when there is none
template <class T>
class Current {
public:
    static T& Get() {
        if (!current) throw InvalidOperation("there is no " + ReadableName(typeid(T).name()) + " yet");
        return *current;
    }
    Current(const Current&) = delete;

protected:
    Current() : previous(std::exchange(current, static_cast<T*>(this))) {}
    ~Current() { current = previous; }

private:
    static inline T* current = nullptr;
    T* previous;
};

}  // namespace dawn
