#pragma once

#include <functional>
#include <optional>
#include <unordered_map>
#include <utility>
#include <vector>

namespace dawn {

// A hash map that is walked in the order in which its members were added. A member removed leaves a gap, and the next
// new one takes the gap made last: saves write this order, so it is part of the format.
template <class Key, class Value, class Hash = std::hash<Key>>
class OrderedMap {
public:
    using Entry = std::pair<const Key, Value>;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<std::pair<Key, Value>> entries) {
        for (const auto& [key, value] : entries) Set(key, value);
    }
    OrderedMap(const OrderedMap&) = default;
    OrderedMap(OrderedMap&&) = default;
    OrderedMap& operator=(OrderedMap other) noexcept {
        slots.swap(other.slots);
        gaps.swap(other.gaps);
        places.swap(other.places);
        return *this;
    }

    size_t Count() const { return places.size(); }
    bool IsEmpty() const { return places.empty(); }
    bool Contains(const Key& key) const { return places.contains(key); }

    // Pointers stay good until the next new key.
    Value* Find(const Key& key) {
        auto place = places.find(key);
        return place == places.end() ? nullptr : &slots[place->second]->second;
    }
    const Value* Find(const Key& key) const { return const_cast<OrderedMap*>(this)->Find(key); }
    Value GetOr(const Key& key, Value fallback) const {
        const Value* found = Find(key);
        return found ? *found : std::move(fallback);
    }

    // The member at that place of the order in which they are walked.
    Entry& At(size_t index) {
        if (gaps.empty()) return *slots[index];
        auto entry = begin();
        while (index-- > 0) ++entry;
        return *entry;
    }
    const Entry& At(size_t index) const { return const_cast<OrderedMap*>(this)->At(index); }

    // Adds a blank value where the key is new.
    Value& operator[](const Key& key) {
        if (Value* found = Find(key)) return *found;
        return Insert(key, Value{});
    }
    void Set(const Key& key, Value value) {
        if (Value* found = Find(key)) *found = std::move(value);
        else Insert(key, std::move(value));
    }
    // False, changing nothing, when the key is there already.
    bool Add(const Key& key, Value value) {
        if (places.contains(key)) return false;
        Insert(key, std::move(value));
        return true;
    }
    bool Remove(const Key& key) {
        auto place = places.find(key);
        if (place == places.end()) return false;
        slots[place->second].reset();
        gaps.push_back(place->second);
        places.erase(place);
        return true;
    }
    void Clear() {
        slots.clear();
        gaps.clear();
        places.clear();
    }

    template <class Map, class Item>
    class Walk {
    public:
        Walk(Map* map, size_t at) : map(map), at(at) { SkipGaps(); }
        Item& operator*() const { return *map->slots[at]; }
        Item* operator->() const { return &*map->slots[at]; }
        Walk& operator++() {
            ++at;
            SkipGaps();
            return *this;
        }
        bool operator==(const Walk& other) const { return at == other.at; }

    private:
        void SkipGaps() {
            while (at < map->slots.size() && !map->slots[at]) ++at;
        }
        Map* map;
        size_t at;
    };
    auto begin() { return Walk<OrderedMap, Entry>(this, 0); }
    auto end() { return Walk<OrderedMap, Entry>(this, slots.size()); }
    auto begin() const { return Walk<const OrderedMap, const Entry>(this, 0); }
    auto end() const { return Walk<const OrderedMap, const Entry>(this, slots.size()); }

private:
    Value& Insert(const Key& key, Value value) {
        size_t place = slots.size();
        if (gaps.empty()) {
            slots.emplace_back();
        } else {
            place = gaps.back();
            gaps.pop_back();
        }
        slots[place].emplace(key, std::move(value));
        places.emplace(key, place);
        return slots[place]->second;
    }

    std::vector<std::optional<Entry>> slots;
    std::vector<size_t> gaps;
    std::unordered_map<Key, size_t, Hash> places;
};

}  // namespace dawn
