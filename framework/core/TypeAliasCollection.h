#pragma once

#include <algorithm>
#include <cstdint>
#include <utility>
#include <vector>

#include "engine/base/Errors.h"
#include "framework/core/TypeAlias.h"

namespace dawn {

// A few values by their alias, in ascending order, found by halving.
template <class T>
class TypeAliasCollection {
public:
    explicit TypeAliasCollection(int capacity = 0) : capacity(capacity) {}

    int Count() const { return static_cast<int>(typeAliases.size()); }
    bool HasElement(TypeAlias alias) const { return BinarySearch(alias) >= 0; }
    // Gives nothing where there is none. The pointer is good until the next one is added.
    const T* Find(TypeAlias alias) const {
        int index = BinarySearch(alias);
        return index >= 0 ? &elements[index] : nullptr;
    }

    // Raises an error when the alias is taken.
    T& Add(TypeAlias alias, T element) {
        int index = BinarySearch(alias);
        if (index >= 0) throw ArgumentOutOfRange("alias", NameOf(alias) + " is there already");
        return Insert(alias, std::move(element), ~index);
    }
    T& AddOrReplace(TypeAlias alias, T element) {
        int index = BinarySearch(alias);
        if (index < 0) return Insert(alias, std::move(element), ~index);
        return elements[index] = std::move(element);
    }
    void Clear() {
        typeAliases.clear();
        elements.clear();
    }

    // The place of the alias, or the complement of the place where it belongs.
    int BinarySearch(TypeAlias alias) const {
        auto place = std::lower_bound(typeAliases.begin(), typeAliases.end(), alias);
        int index = static_cast<int>(place - typeAliases.begin());
        return place != typeAliases.end() && *place == alias ? index : ~index;
    }

    // How many fit before it grows: 4 at first, then twice as many each time. Saves write it.
    int Capacity() const { return capacity; }
    void SetCapacity(int value) {
        if (value < Count()) throw IndexError("the capacity is below the count");
        capacity = value;
    }

    auto begin() const { return elements.begin(); }
    auto end() const { return elements.end(); }

private:
    T& Insert(TypeAlias alias, T element, int index) {
        if (Count() == capacity) SetCapacity(capacity == 0 ? 4 : capacity * 2);
        typeAliases.reserve(capacity);
        elements.reserve(capacity);
        typeAliases.insert(typeAliases.begin() + index, alias);
        return *elements.insert(elements.begin() + index, std::move(element));
    }

    std::vector<TypeAlias> typeAliases;
    std::vector<T> elements;
    int capacity = 0;
};

}  // namespace dawn
