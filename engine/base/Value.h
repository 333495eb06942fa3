#pragma once

#include <memory>
#include <string>
#include <typeinfo>
#include <utility>

#include "engine/base/Errors.h"
#include "engine/base/Object.h"

namespace dawn {

// Any value: nothing, a number, a text, a vector, a record, or a link to an object.
//
//     Value value = 5;
//     value.Get<int>();        // 5; a value of another type raises InvalidCast, nothing reads as 0
//     Value sender = this;     // objects: Get<Button>() gives a Button*, by class, base or interface
//
// A scene object, component or asset is held by a handle and reads as none once it is destroyed; a shared object is
// kept alive by the value.
class Value {
public:
    Value() = default;
    Value(std::nullptr_t) {}
    Value(const char* text) : Value(std::string(text)) {}
    template <class T>
        requires(!std::is_same_v<std::remove_cvref_t<T>, Value> && !std::is_pointer_v<std::remove_cvref_t<T>>)
    Value(T&& value);
    template <class T>
        requires std::is_class_v<T>
    Value(T* mortal);

    bool IsNone() const { return !box || box->IsNone(); }
    explicit operator bool() const { return !IsNone(); }

    template <class T>
    bool Is() const;

    // T* for classes with virtual functions, else a T. None gives nullptr or T{}.
    template <class T>
    auto Get() const;

    // The shared object itself, for whoever wants to keep it. None for an object that the value holds by a handle.
    template <class T>
    std::shared_ptr<T> GetShared() const;

    // Equal are values that hold the same object, or equal plain values of one type.
    friend bool operator==(const Value& a, const Value& b);

private:
    struct Box {
        virtual ~Box() = default;
        virtual bool IsNone() const { return false; }
        virtual Object* ObjectInside() const { return nullptr; }
        virtual std::shared_ptr<Object> SharedInside() const { return nullptr; }
        virtual const void* Find(const std::type_info&) const { return nullptr; }
        virtual bool Equals(const Box&) const { return false; }
        virtual const char* TypeName() const = 0;
    };
    template <class T>
    struct Plain;
    struct Shared;
    struct Held;

    [[noreturn]] static void RaiseInvalidCast(const Box& box, const std::type_info& wanted);

    std::shared_ptr<const Box> box;
};

template <class T>
struct Value::Plain : Value::Box {
    explicit Plain(T value) : value(std::move(value)) {}
    const void* Find(const std::type_info& type) const override { return type == typeid(T) ? &value : nullptr; }
    bool Equals(const Box& other) const override {
        if constexpr (requires(const T& t) {
                          { t == t } -> std::convertible_to<bool>;
                      }) {
            const void* found = other.Find(typeid(T));
            return found && value == *static_cast<const T*>(found);
        } else {
            return this == &other;
        }
    }
    const char* TypeName() const override { return typeid(T).name(); }
    T value;
};

struct Value::Shared : Value::Box {
    explicit Shared(std::shared_ptr<Object> object) : object(std::move(object)) {}
    Object* ObjectInside() const override { return object.get(); }
    std::shared_ptr<Object> SharedInside() const override { return object; }
    const char* TypeName() const override { return typeid(*object).name(); }
    std::shared_ptr<Object> object;
};

struct Value::Held : Value::Box {
    explicit Held(Handle<Mortal> mortal) : mortal(std::move(mortal)) {}
    bool IsNone() const override { return !mortal; }
    Object* ObjectInside() const override { return mortal.Get(); }
    const char* TypeName() const override { return mortal ? typeid(*mortal).name() : "none"; }
    Handle<Mortal> mortal;
};

namespace detail {
template <class T>
struct Pointed {
    static constexpr bool isShared = false, isHandle = false;
};
template <class T>
struct Pointed<std::shared_ptr<T>> {
    static constexpr bool isShared = true, isHandle = false;
};
template <class T>
struct Pointed<Handle<T>> {
    static constexpr bool isShared = false, isHandle = true;
};
}  // namespace detail

template <class T>
    requires(!std::is_same_v<std::remove_cvref_t<T>, Value> && !std::is_pointer_v<std::remove_cvref_t<T>>)
Value::Value(T&& value) {
    using Plainly = std::remove_cvref_t<T>;
    if constexpr (detail::Pointed<Plainly>::isShared) {
        if (value) box = std::make_shared<Shared>(std::dynamic_pointer_cast<Object>(value));
    } else if constexpr (detail::Pointed<Plainly>::isHandle) {
        *this = Value(value.Get());
    } else if constexpr (std::is_convertible_v<Plainly, std::string> && !std::is_same_v<Plainly, std::string>) {
        box = std::make_shared<Plain<std::string>>(std::string(value));
    } else {
        static_assert(!std::is_polymorphic_v<Plainly>, "objects are boxed by shared_ptr, pointer or handle");
        box = std::make_shared<Plain<Plainly>>(std::forward<T>(value));
    }
}

template <class T>
    requires std::is_class_v<T>
Value::Value(T* mortal) {
    if (!mortal) return;
    auto* writable = const_cast<std::remove_const_t<T>*>(mortal);  // many assets are given out as const
    Mortal* found;
    if constexpr (std::is_convertible_v<decltype(writable), Mortal*>) {
        found = writable;
    } else {
        found = As<Mortal>(writable);
        if (!found) throw InvalidCast("only objects that can vanish are boxed by pointer; box others by shared_ptr");
    }
    if (!found->IsDestroyed()) box = std::make_shared<Held>(Handle<Mortal>(found));
}

template <class T>
bool Value::Is() const {
    if (IsNone()) return false;
    if constexpr (std::is_polymorphic_v<T>) {
        return As<T>(box->ObjectInside()) != nullptr;
    } else {
        return box->Find(typeid(T)) != nullptr;
    }
}

template <class T>
auto Value::Get() const {
    if constexpr (std::is_polymorphic_v<T>) {
        T* found = nullptr;
        if (!IsNone()) {
            found = As<T>(box->ObjectInside());
            if (!found) RaiseInvalidCast(*box, typeid(T));
        }
        return found;
    } else {
        if (IsNone()) return T{};
        const void* found = box->Find(typeid(T));
        if (!found) RaiseInvalidCast(*box, typeid(T));
        return *static_cast<const T*>(found);
    }
}

template <class T>
std::shared_ptr<T> Value::GetShared() const {
    if (IsNone()) return nullptr;
    std::shared_ptr<T> found = std::dynamic_pointer_cast<T>(box->SharedInside());
    if (!found) RaiseInvalidCast(*box, typeid(T));
    return found;
}

}  // namespace dawn
