#pragma once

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
//
// Combine.h joins several streams, engine/frame/Timing.h has those that need time.
namespace dawn {

namespace detail {

// All streams are one untyped machinery; Stream<T> only puts the casts around it.
using Receiver = Callback<void(const void* value)>;

struct Observer {
    Receiver next;
    Callback<void()> ended;
};

class StreamSource {
public:
    virtual ~StreamSource() = default;
    // The subscription that it gives ends it, and is idle once no value can come any more.
    virtual Subscription Subscribe(Observer observer) = 0;
};

// Shares a source. Its work is not inlined: it would stand wherever streams are used.
class Source {
public:
    template <class Kind>
    Source(const std::shared_ptr<Kind>& source) : source(source) {}
    Source(const Source& other);
    Source(Source&& other) noexcept;
    Source& operator=(Source other) noexcept;
    ~Source();
    StreamSource* operator->() const { return source.get(); }
    StreamSource& operator*() const { return *source; }

private:
    std::shared_ptr<StreamSource> source;
};

class SubjectSource : public StreamSource, public std::enable_shared_from_this<SubjectSource> {
public:
    ~SubjectSource() override;
    Subscription Subscribe(Observer observer) override;
    void Emit(const void* value);
    // What a subscriber raises is logged, and the others still get the value.
    void EmitGuarded(const void* value, std::string_view where);
    void End();
    bool HasEnded() const { return ended; }
    bool HasSubscribers() const { return listeners.size() > gone; }

private:
    struct Listener;
    template <class Call>
    void ForEach(Call call);
    void Forget(Listener& listener);
    void Sweep();

    std::vector<std::shared_ptr<Listener>> listeners;
    size_t gone = 0;  // listeners that have ended, but are still in the list
    int deliveries = 0;
    bool ended = false;
};

// Subscribes for as long as the lifetime lasts, and not at all when it is over.
Subscription SubscribeFor(Lifetime& life, StreamSource& source, Observer observer);

// Makes a stream to which one subscribes by calling a function.
Source MakeSource(Callback<Subscription(Observer)> subscribe);
Source Never();
Source Empty();
Source Filter(Source source, Callback<bool(const void*)> accepts);
Source Map(Source source, Callback<void(const void*, const Receiver&)> convert);
Source Merge(std::vector<Source> sources);
Source Take(Source source, int count);
Source Skip(Source source, int count);
Source TakeWhile(Source source, Callback<bool(const void*)> accepts);
Source TakeUntil(Source source, Source end);
// Each subscriber first gets what `first` hands on, being subscribed already.
Source StartWith(Source source, Callback<void(const Receiver&)> first);

template <class T, class Function>
Receiver Receive(Function callback) {
    return [callback = std::move(callback)](const void* value) mutable {
        if constexpr (requires { callback(*static_cast<const T*>(value)); }) callback(*static_cast<const T*>(value));
        else callback();
    };
}

}  // namespace detail

// The value of a stream that only tells that something happened.
struct Unit {
    bool operator==(const Unit&) const = default;
};

template <class T>
class Stream {
public:
    // A stream that never yields anything.
    Stream() : source(detail::Never()) {}
    explicit Stream(detail::Source source) : source(std::move(source)) {}
    // Gives a stream that ends at once.
    static Stream Empty() { return Stream(detail::Empty()); }
    // Gives one value, then the end.
    static Stream Of(T value) { return Empty().StartWith(std::move(value)); }

    // Calls back with every value until the lifetime ends.
    template <class Function>
    Subscription Subscribe(Lifetime& life, Function callback, Callback<void()> ended = {}) const {
        return detail::SubscribeFor(life, *source, {detail::Receive<T>(std::move(callback)), std::move(ended)});
    }

    template <class Predicate>
    Stream Where(Predicate accepts) const {
        return Stream(detail::Filter(source, [accepts = std::move(accepts)](const void* value) mutable -> bool {
            return accepts(*static_cast<const T*>(value));
        }));
    }

    template <class Convert>
    auto Select(Convert convert) const {
        using To = std::remove_cvref_t<std::invoke_result_t<Convert, const T&>>;
        auto untyped = [convert = std::move(convert)](const void* value, const detail::Receiver& next) mutable {
            const To converted = convert(*static_cast<const T*>(value));
            next(&converted);
        };
        return Stream<To>(detail::Map(source, std::move(untyped)));
    }
    Stream<Unit> AsUnit() const {
        return Select([](const T&) { return Unit{}; });
    }

    Stream First() const { return Take(1); }
    template <class Predicate>
    Stream First(Predicate accepts) const {
        return Where(std::move(accepts)).First();
    }
    Stream Take(int count) const { return Stream(detail::Take(source, count)); }
    Stream Skip(int count) const { return Stream(detail::Skip(source, count)); }
    template <class Predicate>
    Stream TakeWhile(Predicate accepts) const {
        return Stream(detail::TakeWhile(source, [accepts = std::move(accepts)](const void* value) mutable -> bool {
            return accepts(*static_cast<const T*>(value));
        }));
    }
    template <class U>
    Stream TakeUntil(const Stream<U>& end) const {
        return Stream(detail::TakeUntil(source, end.Untyped()));
    }

    // Gives each subscriber that value inside its subscribing, then the stream.
    Stream StartWith(T value) const {
        return StartWithResult([value = std::move(value)] { return value; });
    }
    // Begins with a value that is read when somebody subscribes.
    template <class Getter>
    Stream StartWithResult(Getter getter) const {
        return Stream(detail::StartWith(source, [getter = std::move(getter)](const detail::Receiver& next) mutable {
            const T value = getter();
            next(&value);
        }));
    }

    const detail::Source& Untyped() const { return source; }

private:
    detail::Source source;
};

// Gives the values of all streams, each as it comes.
template <class T, class... Others>
Stream<T> Merge(const Stream<T>& first, const Others&... others) {
    return Stream<T>(detail::Merge({first.Untyped(), others.Untyped()...}));
}

// The place where the values of a stream enter. It remembers nothing: late subscribers get what comes after them.
template <class T>
class Subject {
public:
    Subject() : source(std::make_shared<detail::SubjectSource>()) {}
    Subject(const Subject&) = delete;
    Subject& operator=(const Subject&) = delete;

    void Emit(const T& value) const { source->Emit(&value); }
    void Emit() const
        requires std::is_same_v<T, Unit>
    {
        Emit(Unit{});
    }
    // No value comes after this; whoever subscribes later is told so at once.
    void End() const { source->End(); }
    bool HasSubscribers() const { return source->HasSubscribers(); }

    dawn::Stream<T> Stream() const { return dawn::Stream<T>(source); }
    template <class Function>
    Subscription Subscribe(Lifetime& life, Function callback, Callback<void()> ended = {}) const {
        return detail::SubscribeFor(life, *source, {detail::Receive<T>(std::move(callback)), std::move(ended)});
    }

private:
    std::shared_ptr<detail::SubjectSource> source;
};

}  // namespace dawn
