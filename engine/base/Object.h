#pragma once

#include <cstdint>
#include <memory>
#include <type_traits>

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

// The same object as another class or interface; nothing when it is not one.
template <class T, class U>
T* As(U* object) {
    return dynamic_cast<T*>(object);
}
template <class T, class U>
std::shared_ptr<T> As(const std::shared_ptr<U>& object) {
    return std::dynamic_pointer_cast<T>(object);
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
    // All handles read as none from here on. The memory lives on until the owner lets go.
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

// A link to something that can vanish. T is its class, or an interface it implements.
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
    T* operator->() const { return Get(); }
    T& operator*() const { return *Get(); }
    explicit operator bool() const { return Get() != nullptr; }

    friend bool operator==(const Handle& a, const Handle& b) { return a.Get() == b.Get(); }
    friend bool operator==(const Handle& a, const T* b) { return a.Get() == b; }
    friend bool operator==(const Handle& a, std::nullptr_t) { return a.Get() == nullptr; }

private:
    static Mortal::Life* LifeOf(T* target) {
        if constexpr (std::is_convertible_v<T*, const Mortal*>) {
            return static_cast<const Mortal*>(target)->life;
        } else {
            const Mortal* mortal = dynamic_cast<const Mortal*>(target);
            return mortal ? mortal->life : nullptr;
        }
    }

    T* target = nullptr;
    Mortal::Life* life = nullptr;
};

}  // namespace dawn
