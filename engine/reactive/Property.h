#pragma once

#include "engine/reactive/Stream.h"

namespace dawn {

namespace detail {
// The streams of a value that is stored elsewhere.
class PropertySource {
public:
    // Calls back with a copy, for the value may change meanwhile.
    using HandOut = void (*)(const void* value, void (*use)(const void* copy, void* context), void* context);

    PropertySource(const void* value, HandOut handOut);
    PropertySource(const PropertySource&) = delete;
    ~PropertySource();

    void Publish() const;
    Source Stream() const;
    Source Changes() const;

private:
    struct Current;
    std::shared_ptr<Current> current;
};
}  // namespace detail

// Whether a property takes a new value for the one it has. Overload it where == asks for something else.
template <class T>
bool IsSameValue(const T& a, const T& b) {
    return a == b;
}

// A value that tells of its changes. It is stored first and then delivered, so whoever is called can read it anywhere.
// Give it out as `const Property<T>&` to those who may only read.
//
// When a subscriber sets it again, those after it are called with the new value first and then with the old one: read
// the property rather than the argument where that matters.
template <class T>
class Property {
public:
    Property() : Property(T{}) {}
    explicit Property(T initial) : value(std::move(initial)), source(&value, &HandOut) {}

    const T& Get() const { return value; }
    operator const T&() const { return value; }
    const T* operator->() const { return &value; }

    // Tells nobody when the value is the one it has already.
    void Set(T next) { *this = std::move(next); }
    Property& operator=(T next) {
        if (!IsSameValue(value, next)) SetAndNotify(std::move(next));
        return *this;
    }
    void SetAndNotify(T&& next) {
        value = std::move(next);
        source.Publish();
    }

    // Stays what `compute` makes of other properties: right again when the setter of any of them returns.
    //
    //     canPay.Follow(life, [this] { return coins >= price; }, coins, price);
    template <class Compute, class... Others>
    void Follow(Lifetime& life, Compute compute, const Property<Others>&... others) {
        Callback<void()> update = [this, compute = std::move(compute)]() mutable { Set(compute()); };
        (others.Changes().Subscribe(life, update), ...);
        update();
    }

    // Calls back with the current value inside this call, then with every new one.
    template <class Function>
    Subscription Subscribe(Lifetime& life, Function callback) const {
        return Stream().Subscribe(life, std::move(callback));
    }
    dawn::Stream<T> Stream() const { return dawn::Stream<T>(source.Stream()); }
    // Gives only the values that come from now on.
    dawn::Stream<T> Changes() const { return dawn::Stream<T>(source.Changes()); }

private:
    static void HandOut(const void* value, void (*use)(const void*, void*), void* context) {
        const T copy = *static_cast<const T*>(value);
        use(&copy, context);
    }

    T value;
    detail::PropertySource source;
};

}  // namespace dawn
