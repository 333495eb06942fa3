#pragma once

#include <functional>

#include "engine/base/Fields.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Value.h"

// Named values for effects, scenario steps and whatever designers wire to messages: who, where, how much.
//
//     Context context;
//     context.Add(ContextProperty::Number, 5).Add(ContextProperty::Color, Color::White());
//     context.Get<int>(ContextProperty::Number);
namespace dawn {

#define CONTEXT_PROPERTIES(X)                                                                                   \
    X(UseTypeInsteadProperty, 0) X(Sender, 5) X(Position, 7) X(Destination, 8) X(Subject, 10)                   \
    X(Number, 100) X(Duration, 101) X(BigNumber, 102) X(StatChange, 103) X(Progress, 104) X(Color, 105)         \
    X(ReplicaType, 106) X(Text, 200) X(GameObject, 300) X(Sprite, 400) X(SpriteSource, 401)
NAMED_ENUM(ContextProperty, int32_t, CONTEXT_PROPERTIES)

class IContext {
public:
    virtual ~IContext() = default;

    // Gives a T* for classes with virtual functions, else a T; nothing or a blank one where there is none. A value of
    // another type raises InvalidCast. `UseTypeInsteadProperty` asks by type.
    template <class T>
    auto Get(ContextProperty property) const {
        return Find(property, [](const Value& value) { return value.Is<T>(); }).template Get<T>();
    }
    // The first value that is a T.
    template <class T>
    auto Get() const {
        return Get<T>(ContextProperty::UseTypeInsteadProperty);
    }

    // Finds what stands under the property, or the first value that fits where it is asked for by type.
    virtual Value Find(ContextProperty property, bool (*fits)(const Value&)) const = 0;
    // The same values for later: a message only lasts as long as the call it came with.
    virtual std::shared_ptr<const IContext> Keep() const = 0;
};

class Context : public Object, public IContext {
public:
    // Makes a context of values that can be found by their type only.
    template <class... Values>
    static Context FromArgs(Values&&... values) {
        Context context;
        (context.Add(std::forward<Values>(values)), ...);
        return context;
    }

    Context& Add(ContextProperty property, Value value);
    Context& Add(Value value) { return Add(ContextProperty::UseTypeInsteadProperty, std::move(value)); }

    Value Find(ContextProperty property, bool (*fits)(const Value&)) const override;
    std::shared_ptr<const IContext> Keep() const override { return std::make_shared<Context>(*this); }

private:
    OrderedMap<int, Value> values;  // under negative keys: those without a property
    int noPropertyIndex = 0;
};

// A message with named values. Those that it passes on its way may add to it, so Add is open to readers too.
class IContextMessage : public IContext {
public:
    virtual void Add(ContextProperty property, Value value) const = 0;
};

class BaseContextMessage : public Object, public IContextMessage {
public:
    explicit BaseContextMessage(Value sender = {}, Value subject = {}) {
        context.Add(ContextProperty::Sender, std::move(sender)).Add(ContextProperty::Subject, std::move(subject));
    }
    void Add(ContextProperty property, Value value) const override { context.Add(property, std::move(value)); }

    Value Find(ContextProperty property, bool (*fits)(const Value&)) const override {
        return context.Find(property, fits);
    }
    std::shared_ptr<const IContext> Keep() const override { return context.Keep(); }

private:
    mutable Context context;
};

struct EmptyContextMessage : BaseContextMessage {};
struct ButtonClickMessage : BaseContextMessage {
    using BaseContextMessage::BaseContextMessage;
};
struct AnimationVisitMessage : BaseContextMessage {
    using BaseContextMessage::BaseContextMessage;
};

// Answers with one value whatever is asked, where the type fits.
class SingleArgumentContextMessage : public Object, public IContextMessage {
public:
    explicit SingleArgumentContextMessage(Value argument) : argument(std::move(argument)) {}
    void Add(ContextProperty, Value) const override {}

    Value Find(ContextProperty, bool (*fits)(const Value&)) const override {
        return fits(argument) ? argument : Value();
    }
    std::shared_ptr<const IContext> Keep() const override {
        return std::make_shared<SingleArgumentContextMessage>(*this);
    }

private:
    Value argument;
};

// A value that designers either set or take from the context.
template <class T>
class ContextGetter {
    using Stored = std::conditional_t<std::is_polymorphic_v<T>, Handle<T>, T>;

public:
    auto GetContext(const IContext& context) const {
        if constexpr (std::is_polymorphic_v<T>) return selectManually ? manualValue.Get() : context.Get<T>(property);
        else return selectManually ? manualValue : context.Get<T>(property);
    }

    void Describe(Fields& fields) { FIELDS(property, manualValue, selectManually); }

private:
    ContextProperty property = ContextProperty::UseTypeInsteadProperty;
    Stored manualValue{};
    bool selectManually = false;
};

}  // namespace dawn
