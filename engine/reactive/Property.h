#pragma once

#include "engine/reactive/Stream.h"

namespace dawn {

// Whether a property takes a new value for the one it has. Overload it where == asks for something else.
template <class T>
bool IsSameValue(const T& a, const T& b) {
    return a == b;
}

// A value that tells of its changes. It is stored first and then delivered, so whoever is called can read it anywhere.
// Give it out as `const Property<T>&` to those who may only read.
template <class T>
class Property {
public:
    Property() = default;
    explicit Property(T value) : value(std::move(value)) {}
    Property(const Property&) = delete;

    const T& Get() const { return value; }
    operator const T&() const { return value; }
    const T* operator->() const { return &value; }

    // Silent for the value it has already.
    void Set(T next) {
        if (IsSameValue(value, next)) return;
        SetAndNotify(std::move(next));
    }
    Property& operator=(T next) {
        Set(std::move(next));
        return *this;
    }
    void SetAndNotify(T next) {
        value = std::move(next);
        const T delivered = value;
        changes.Emit(delivered);
    }

    // The current value inside this call, then every new one.
    template <class Callback>
    Subscription Subscribe(Lifetime& life, Callback callback) const {
        return Stream().Subscribe(life, std::move(callback));
    }
    dawn::Stream<T> Stream() const {
        return dawn::Stream<T>(detail::StartWith(changes.Stream().Untyped(), [this](const detail::Receiver& next) {
            const T current = value;
            next(&current);
        }));
    }
    // Only what comes from now on.
    dawn::Stream<T> Changes() const { return changes.Stream(); }

private:
    T value{};
    Subject<T> changes;
};

}  // namespace dawn
