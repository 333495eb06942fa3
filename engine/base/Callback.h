#pragma once

#include <cstddef>
#include <type_traits>
#include <utility>

namespace dawn {

namespace detail {
// Holds the function of a Callback and counts who shares it. Its members are compiled once, and not in every place that
// passes a lambda.
class CallbackBody {
public:
    virtual ~CallbackBody() = default;

protected:
    friend class CallbackLink;
    int users = 1;
};
class CallbackLink {
public:
    explicit operator bool() const { return body != nullptr; }

protected:
    CallbackLink() = default;
    CallbackLink(const CallbackLink& other);
    CallbackLink(CallbackLink&& other) noexcept;
    CallbackLink& operator=(const CallbackLink& other);
    CallbackLink& operator=(CallbackLink&& other) noexcept;
    ~CallbackLink();
    CallbackBody* body = nullptr;
};
[[noreturn, gnu::cold]] void RaiseEmptyCallback();
}  // namespace detail

// A function to be called later. Copies are the same function and share what it captured, so it may keep state. To call
// an empty one raises an error.
//
// It does the work of std::function at a third of the cost to the compiler, which meets thousands of them.
template <class Signature>
class Callback;

template <class Result, class... Arguments>
class Callback<Result(Arguments...)> : public detail::CallbackLink {
public:
    Callback() = default;
    Callback(std::nullptr_t) {}
    template <class Function>
        requires(!std::is_same_v<Function, Callback> &&
                 requires(Function& function) { function(std::declval<Arguments>()...); })
    Callback(Function function) {
        if constexpr (requires { function == nullptr; }) {
            if (function == nullptr) return;
        }
        body = new BodyOf<Function>(std::move(function));
    }

    Result operator()(Arguments... arguments) const {
        if (!body) detail::RaiseEmptyCallback();
        return static_cast<Body*>(body)->Call(std::forward<Arguments>(arguments)...);
    }

private:
    struct Body : detail::CallbackBody {
        virtual Result Call(Arguments... arguments) = 0;
    };
    template <class Function>
    struct BodyOf final : Body {
        explicit BodyOf(Function&& function) : function(std::move(function)) {}
        Result Call(Arguments... arguments) override { return function(std::forward<Arguments>(arguments)...); }
        Function function;
    };
};

}  // namespace dawn
