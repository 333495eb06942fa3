#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/reactive/Lifetime.h"

// Streams of values, delivered inside the call that emits them.
//
// A delivery reaches the subscribers as they were when it began, in the order in which they subscribed. Who subscribes
// meanwhile gets the next value; who ended gets nothing more, at once. A value emitted by a subscriber is delivered
// completely before the outer delivery goes on. An error raised by a subscriber stops that delivery and reaches whoever
// emitted the value.
namespace dawn {

namespace detail {

// All streams are one untyped machinery; Stream<T> only puts the casts around it.
using Receiver = std::function<void(const void* value)>;

struct Observer {
    Receiver next;
    std::function<void()> ended;
};

class StreamSource {
public:
    virtual ~StreamSource() = default;
    virtual Subscription Subscribe(Observer observer) = 0;
};
using Source = std::shared_ptr<StreamSource>;

class SubjectSource : public StreamSource, public std::enable_shared_from_this<SubjectSource> {
public:
    ~SubjectSource() override;
    Subscription Subscribe(Observer observer) override;
    void Emit(const void* value);
    // What a subscriber raises is logged, and the others still get the value.
    void EmitGuarded(const void* value, std::string_view where);
    void End();
    bool HasEnded() const { return ended; }
    bool HasSubscribers() const;

private:
    struct Listener;
    template <class Call>
    void Deliver(Call call);
    void DropEnded();
    std::vector<std::shared_ptr<Listener>> listeners;
    int deliveries = 0;
    bool ended = false;
};

// A stream whose subscribing is a function.
Source MakeSource(std::function<Subscription(Observer)> subscribe);
Source Filter(Source source, std::function<bool(const void*)> accepts);
Source Map(Source source, std::function<void(const void*, const Receiver&)> convert);
Source Merge(std::vector<Source> sources);
Source Take(Source source, int count);
Source Skip(Source source, int count);
Source TakeWhile(Source source, std::function<bool(const void*)> accepts);
Source TakeUntil(Source source, Source end);
// Each subscriber first gets what `first` hands on, being subscribed already.
Source StartWith(Source source, std::function<void(const Receiver&)> first);

}  // namespace detail

// Has a value for those who want nothing but the fact.
struct Unit {
    bool operator==(const Unit&) const = default;
};

template <class T>
class Stream {
public:
    // Never yields anything.
    Stream() : source(detail::MakeSource([](detail::Observer) { return Subscription(); })) {}
    explicit Stream(detail::Source source) : source(std::move(source)) {}

    // Calls back with every value until the lifetime ends.
    template <class Callback>
    Subscription Subscribe(Lifetime& life, Callback callback, std::function<void()> ended = {}) const {
        Subscription subscription = source->Subscribe({Receive(std::move(callback)), std::move(ended)});
        life.Add(subscription);
        return subscription;
    }

    template <class Predicate>
    Stream Where(Predicate accepts) const {
        return Stream(detail::Filter(source, [accepts = std::move(accepts)](const void* value) -> bool {
            return accepts(*static_cast<const T*>(value));
        }));
    }

    template <class Convert>
    auto Select(Convert convert) const {
        using To = std::remove_cvref_t<std::invoke_result_t<Convert, const T&>>;
        return Stream<To>(detail::Map(source, [convert = std::move(convert)](const void* value, const detail::Receiver& next) {
            const To converted = convert(*static_cast<const T*>(value));
            next(&converted);
        }));
    }
    Stream<Unit> AsUnit() const {
        return Select([](const T&) { return Unit{}; });
    }

    Stream First() const { return Take(1); }
    Stream Take(int count) const { return Stream(detail::Take(source, count)); }
    Stream Skip(int count) const { return Stream(detail::Skip(source, count)); }
    template <class Predicate>
    Stream TakeWhile(Predicate accepts) const {
        return Stream(detail::TakeWhile(source, [accepts = std::move(accepts)](const void* value) -> bool {
            return accepts(*static_cast<const T*>(value));
        }));
    }
    template <class U>
    Stream TakeUntil(const Stream<U>& end) const { return Stream(detail::TakeUntil(source, end.Untyped())); }

    // The value for each subscriber inside its subscribing, then the stream.
    Stream StartWith(T value) const {
        return Stream(detail::StartWith(source, [value = std::move(value)](const detail::Receiver& next) { next(&value); }));
    }

    const detail::Source& Untyped() const { return source; }

private:
    template <class Callback>
    static detail::Receiver Receive(Callback callback) {
        return [callback = std::move(callback)](const void* value) mutable {
            if constexpr (std::is_invocable_v<Callback&, const T&>) callback(*static_cast<const T*>(value));
            else callback();
        };
    }

    detail::Source source;
};

// The values of all, each as it comes.
template <class T, class... Others>
Stream<T> Merge(const Stream<T>& first, const Others&... others) {
    return Stream<T>(detail::Merge({first.Untyped(), others.Untyped()...}));
}

// Where values enter. Remembers nothing: late subscribers get what comes after them.
template <class T>
class Subject {
public:
    Subject() : source(std::make_shared<detail::SubjectSource>()) {}
    Subject(const Subject&) = delete;
    Subject& operator=(const Subject&) = delete;

    void Emit(const T& value) const {
        auto keep = source;  // a subscriber may destroy the subject
        keep->Emit(&value);
    }
    void Emit() const requires std::is_same_v<T, Unit> { Emit(Unit{}); }
    // No value comes after this; whoever subscribes later is told so at once.
    void End() const {
        auto keep = source;
        keep->End();
    }
    bool HasSubscribers() const { return source->HasSubscribers(); }

    dawn::Stream<T> Stream() const { return dawn::Stream<T>(source); }
    template <class Callback>
    Subscription Subscribe(Lifetime& life, Callback callback, std::function<void()> ended = {}) const {
        return Stream().Subscribe(life, std::move(callback), std::move(ended));
    }

private:
    std::shared_ptr<detail::SubjectSource> source;
};

}  // namespace dawn
