#pragma once

namespace dawn {

namespace detail {
// Raises an error that names the class. `function` is the __PRETTY_FUNCTION__ of a member of its link.
[[noreturn, gnu::cold]] void RaiseNothingThere(const char* function);
}  // namespace detail

// What a search has found, which may be nothing. Whoever asks first has a pointer, and whoever uses nothing raises an
// error:
//
//     if (ICenter* center = ICenter::Current()) ...
//     Data(Currency::Gems)->Add(5);
template <class T>
class Found {
public:
    Found(T* target) : target(target) {}
    operator T*() const { return target; }
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (target) return *target;
        detail::RaiseNothingThere(__PRETTY_FUNCTION__);
    }

private:
    T* target;
};

}  // namespace dawn
