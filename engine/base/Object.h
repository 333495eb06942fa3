#pragma once

#include <atomic>
#include <cstdint>
#include <iterator>
#include <memory>
#include <type_traits>

#include "engine/base/Found.h"

namespace dawn {

class Fields;

// The root of everything that travels as "any object" and can be asked what it is.
// Interfaces are plain abstract classes beside it; As<T>() finds them too.
class Object {
public:
    virtual ~Object() = default;

    // Names the fields that content may set: see Fields.h. A class calls its base's first.
    virtual void Describe(Fields&) {}

protected:
    Object() = default;
    Object(const Object&) = default;
    Object& operator=(const Object&) = default;
};

namespace detail {

// Remembers how many bytes lie between an object and its part of another class, for the classes that were asked last,
// because a dynamic_cast takes long. A class is known by the address of its virtual functions, with which each of its
// objects begins.
class KnownWays {
public:
    template <class T, class U>
    T* Go(U* object) {
        const auto from = reinterpret_cast<uintptr_t>(object);
        const auto kind = static_cast<uint64_t>(*reinterpret_cast<const uintptr_t*>(from));
        std::atomic<uint64_t>& known = ways[(kind >> 4 ^ kind >> 8) % std::size(ways)];
        const uint64_t last = known.load(std::memory_order_relaxed);
        if (last >> 16 == kind) {
            const auto steps = static_cast<int16_t>(last);
            return steps == Nowhere ? nullptr : reinterpret_cast<T*>(from + static_cast<uintptr_t>(steps * Step));
        }
        T* found = dynamic_cast<T*>(object);
        const intptr_t way = found ? static_cast<intptr_t>(reinterpret_cast<uintptr_t>(found) - from) / Step : Nowhere;
        if (way == static_cast<int16_t>(way) && (way != Nowhere || !found))
            known.store(kind << 16 | static_cast<uint16_t>(way), std::memory_order_relaxed);
        return found;
    }

private:
    static constexpr intptr_t Step = alignof(void*);
    static constexpr int16_t Nowhere = INT16_MIN;
    std::atomic<uint64_t> ways[16];
};

}  // namespace detail

// The same object as another class or interface; nothing when it is not of that class.
template <class T, class U>
T* As(U* object) {
    if constexpr (std::is_convertible_v<U*, T*>) {
        return object;
    } else {
        static constinit detail::KnownWays known;
        return object ? known.template Go<T>(object) : nullptr;
    }
}
template <class T, class U>
T* As(Found<U> object) {
    return As<T>(static_cast<U*>(object));
}
template <class T, class U>
std::shared_ptr<T> As(const std::shared_ptr<U>& object) {
    T* found = As<T>(object.get());
    return found ? std::shared_ptr<T>(object, found) : nullptr;
}

// An object of the game's world that can vanish while others refer to it: scene objects, their components, assets.
// It has one owner; everybody else holds a Handle, which reads as none from the moment it is destroyed.
class Mortal : public Object {
public:
    Mortal();
    ~Mortal() override;
    Mortal(const Mortal&) = delete;
    Mortal& operator=(const Mortal&) = delete;

    bool IsDestroyed() const;

protected:
    // All handles read as none from here on. The memory stays until the owner lets go of the object.
    void EndLife();

private:
    template <class T>
    friend class Handle;
    struct Life {
        uint32_t users;
        bool alive;
    };
    static void Release(Life* life) {
        if (--life->users == 0) delete life;
    }
    Life* life;
};

// A link to something that can vanish. T is its class, or an interface it implements. Whoever uses a link that leads to
// nothing raises an error: a field that FIELDS doesn't name stays such a link.
template <class T>
class Handle {
public:
    Handle() = default;
    Handle(std::nullptr_t) {}
    Handle(T* target) : target(target) {
        if (target) life = LifeOf(target);
        if (life) ++life->users;
    }
    template <class U>
        requires std::is_convertible_v<U*, T*>
    Handle(const Handle<U>& other) : Handle(static_cast<T*>(other.Get())) {}
    Handle(const Handle& other) : target(other.target), life(other.life) {
        if (life) ++life->users;
    }
    Handle(Handle&& other) noexcept : target(other.target), life(other.life) {
        other.target = nullptr;
        other.life = nullptr;
    }
    Handle& operator=(Handle other) noexcept {
        std::swap(target, other.target);
        std::swap(life, other.life);
        return *this;
    }
    ~Handle() {
        if (life) Mortal::Release(life);
    }

    T* Get() const { return life && life->alive ? target : nullptr; }
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (T* found = Get()) return *found;
        detail::RaiseNothingThere(__PRETTY_FUNCTION__);
    }
    explicit operator bool() const { return Get() != nullptr; }

    friend bool operator==(const Handle& a, const Handle& b) { return a.Get() == b.Get(); }
    friend bool operator==(const Handle& a, const T* b) { return a.Get() == b; }
    friend bool operator==(const Handle& a, std::nullptr_t) { return a.Get() == nullptr; }

private:
    static Mortal::Life* LifeOf(T* target) {
        if constexpr (std::is_convertible_v<T*, const Mortal*>) {
            return static_cast<const Mortal*>(target)->life;
        } else {
            const Mortal* mortal = As<const Mortal>(target);
            return mortal ? mortal->life : nullptr;
        }
    }

    T* target = nullptr;
    Mortal::Life* life = nullptr;
};

}  // namespace dawn
