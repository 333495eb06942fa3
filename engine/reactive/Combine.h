#pragma once

#include <optional>
#include <utility>
#include <vector>

#include "engine/reactive/Operator.h"

// Streams made of several values, or of several streams. For a value that follows properties see Property::Follow.
namespace dawn {

namespace detail {
using KeptValues = std::vector<Kept>;
using Join = Callback<void(const KeptValues& values, const Receiver& next)>;

Source CombineLatest(std::vector<Source> sources, std::vector<KeepValue> keep, Join join);
Source WhenAllEnded(std::vector<Source> sources);
Source Groups(Source source, int count, KeepValue keep, Join join);

template <class T>
const T& FromKept(const Kept& value) {
    return *static_cast<const T*>(value.get());
}
}  // namespace detail

// Gives what `combine` makes of the latest values of all streams, whenever one comes and each has had one.
//
//     CombineLatest([](int level, bool isOpen) { ... }, levels, openings)
template <class Combine, class... T>
auto CombineLatest(Combine combine, const Stream<T>&... streams) {
    using To = std::remove_cvref_t<std::invoke_result_t<Combine, const T&...>>;
    auto join = [combine = std::move(combine)](const detail::KeptValues& values, const detail::Receiver& next) mutable {
        [&]<size_t... I>(std::index_sequence<I...>) {
            const To combined = combine(detail::FromKept<T>(values[I])...);
            next(&combined);
        }(std::index_sequence_for<T...>());
    };
    return Stream<To>(detail::CombineLatest({streams.Untyped()...}, {&detail::Keep<T>...}, std::move(join)));
}

// Gives one value when the last of them has ended.
template <class T>
Stream<Unit> WhenAllEnded(const std::vector<Stream<T>>& streams) {
    std::vector<detail::Source> sources;
    for (const Stream<T>& stream : streams) sources.push_back(stream.Untyped());
    return Stream<Unit>(detail::WhenAllEnded(std::move(sources)));
}

// Gives the values in groups of `count`, each when it is full.
template <class T>
Stream<std::vector<T>> Groups(const Stream<T>& stream, int count) {
    auto join = [](const detail::KeptValues& values, const detail::Receiver& next) {
        std::vector<T> group;
        for (const detail::Kept& value : values) group.push_back(detail::FromKept<T>(value));
        next(&group);
    };
    return Stream<std::vector<T>>(detail::Groups(stream.Untyped(), count, &detail::Keep<T>, join));
}

}  // namespace dawn
