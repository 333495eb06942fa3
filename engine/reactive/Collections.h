#pragma once

#include <algorithm>
#include <array>
#include <memory>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/reactive/Property.h"

// A list and a map that tell of their changes, each after it was made.
namespace dawn {

namespace detail {
class CollectionStreams {
public:
    // The number of members after each change of it.
    Stream<int> CountChanges() const { return streams->count.Changes(); }
    // The same, beginning with the present number.
    Stream<int> CountStream() const { return streams->count.Stream(); }
    Stream<Unit> Cleared() const { return Stream<Unit>(Of(Change::Cleared)); }

protected:
    enum class Change { Added, Replaced, Removed, Cleared, Kinds };

    explicit CollectionStreams(int count = 0);
    CollectionStreams(const CollectionStreams&) = delete;
    const std::shared_ptr<SubjectSource>& Of(Change change) const;
    // Tells of the change first, then of the number of members. A subscriber may destroy the collection: nothing of it
    // is touched after the call.
    template <class Item, class Key, class Value>
    void Tell(Change change, int count, const Key& key, const Value& value) const {
        if (!HasSubscribers(change)) return Tell(change, count, nullptr);
        const Item item{key, value};
        Tell(change, count, &item);
    }
    void Tell(Change change, int count, const void* item) const;

private:
    struct Streams {
        explicit Streams(int count) : currentCount(count), count(count) {}
        std::array<std::shared_ptr<SubjectSource>, static_cast<size_t>(Change::Kinds)> subjects;  // made when asked for
        int currentCount;
        Property<int> count;
    };
    bool HasSubscribers(Change change) const;
    std::shared_ptr<Streams> streams;
};
}  // namespace detail

template <class T>
struct ListItem {
    int index;
    T value;
};

// A loop over the list goes over its members as they were when it began, whatever its body does to the list.
template <class T>
class ObservableList : public detail::CollectionStreams {
public:
    ObservableList() : items(std::make_shared<std::vector<T>>()) {}
    explicit ObservableList(std::vector<T> members)
        : CollectionStreams(static_cast<int>(members.size())),
          items(std::make_shared<std::vector<T>>(std::move(members))) {}

    int Count() const { return static_cast<int>(items->size()); }
    bool IsEmpty() const { return items->empty(); }
    const T& operator[](int index) const { return items->at(static_cast<size_t>(index)); }
    // Gives -1 for a value that is not in the list.
    int IndexOf(const T& value) const {
        auto found = std::find(items->begin(), items->end(), value);
        return found == items->end() ? -1 : static_cast<int>(found - items->begin());
    }
    bool Contains(const T& value) const { return IndexOf(value) >= 0; }
    // They are good until the next change.
    const std::vector<T>& Items() const { return *items; }

    void Add(T value) { Insert(Count(), std::move(value)); }
    void Insert(int index, T value) {
        auto& writable = Writable();
        writable.insert(writable.begin() + index, value);
        Tell<ListItem<T>>(Change::Added, Count(), index, value);
    }
    // Gives false for a value that is not in the list.
    bool Remove(const T& value) {
        int index = IndexOf(value);
        if (index >= 0) RemoveAt(index);
        return index >= 0;
    }
    void RemoveAt(int index) {
        const T removed = (*this)[index];
        auto& writable = Writable();
        writable.erase(writable.begin() + index);
        Tell<ListItem<T>>(Change::Removed, Count(), index, removed);
    }
    void Replace(int index, T value) {
        Writable().at(static_cast<size_t>(index)) = value;
        Tell<ListItem<T>>(Change::Replaced, Count(), index, value);
    }
    void Clear() {
        items = std::make_shared<std::vector<T>>();
        const Unit cleared;
        Tell(Change::Cleared, 0, &cleared);
    }

    Stream<ListItem<T>> Added() const { return Stream<ListItem<T>>(Of(Change::Added)); }
    Stream<ListItem<T>> Removed() const { return Stream<ListItem<T>>(Of(Change::Removed)); }
    // Each comes with the new member.
    Stream<ListItem<T>> Replaced() const { return Stream<ListItem<T>>(Of(Change::Replaced)); }

    struct End {};
    class Walk {
    public:
        explicit Walk(std::shared_ptr<const std::vector<T>> items) : items(std::move(items)) {}
        const T& operator*() const { return (*items)[at]; }
        void operator++() { ++at; }
        bool operator==(End) const { return at >= items->size(); }

    private:
        std::shared_ptr<const std::vector<T>> items;
        size_t at = 0;
    };
    Walk begin() const { return Walk(items); }
    End end() const { return {}; }

private:
    // Somebody who walks over the members keeps them as they are.
    std::vector<T>& Writable() {
        if (items.use_count() > 1) items = std::make_shared<std::vector<T>>(*items);
        return *items;
    }
    std::shared_ptr<std::vector<T>> items;
};

template <class Key, class Value>
struct MapItem {
    Key key;
    Value value;
};

template <class Key, class Value, class Hash = std::hash<Key>>
class ObservableMap : public detail::CollectionStreams {
public:
    using Item = MapItem<Key, Value>;

    int Count() const { return static_cast<int>(entries.Count()); }
    bool Contains(const Key& key) const { return entries.Contains(key); }
    const Value* Find(const Key& key) const { return entries.Find(key); }
    Value GetOr(const Key& key, Value fallback) const { return entries.GetOr(key, std::move(fallback)); }
    // The entries in the order in which they were added.
    const OrderedMap<Key, Value, Hash>& Entries() const { return entries; }

    void Set(const Key& key, Value value) {
        const Change change = entries.Contains(key) ? Change::Replaced : Change::Added;
        entries.Set(key, value);
        Tell<Item>(change, Count(), key, value);
    }
    // Gives false for a key that is not there.
    bool Remove(const Key& key) {
        const Value* found = entries.Find(key);
        if (!found) return false;
        const Item removed{key, *found};
        entries.Remove(removed.key);
        Tell(Change::Removed, Count(), &removed);
        return true;
    }
    void Clear() {
        entries.Clear();
        const Unit cleared;
        Tell(Change::Cleared, 0, &cleared);
    }

    Stream<Item> Added() const { return Stream<Item>(Of(Change::Added)); }
    // Each comes with the new value.
    Stream<Item> Replaced() const { return Stream<Item>(Of(Change::Replaced)); }
    Stream<Item> Removed() const { return Stream<Item>(Of(Change::Removed)); }

private:
    OrderedMap<Key, Value, Hash> entries;
};

}  // namespace dawn
