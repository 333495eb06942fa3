#pragma once

#include <memory>
#include <vector>

#include "framework/core/SaveStream.h"

namespace dawn {

class Random;

// Random numbers for drifters alone: who comes by changes nobody else's luck.
Random& DriftersLuck();

// One kind of lot in a bag.
class ISackEntry {
public:
    virtual ~ISackEntry() = default;
    // Whether the lot stays in the bag for now.
    virtual bool IsExcludedFromRoll() const { return false; }
    virtual int Max() const = 0;
    int Weight() const { return std::max(Max() - current, 0); }
    bool IsMaxReached() const { return Weight() == 0; }
    void Increase() { ++current; }
    void Reset() { current = 0; }

protected:
    int current = 0;  // how often it was drawn
};

class SackEntry : public Object, public ISackEntry, public IBinarySerializable {
public:
    explicit SackEntry(int max = 0) : max(max) {}
    int Max() const override { return max; }
    void Save(SaveStream& s) override { s(current, max); }

private:
    int max;
};

// A bag of lots: each comes out as often as it is in there, in random order, and an empty bag is filled anew. So chance
// is fair within a few draws.
class Sack {
public:
    Sack() = default;
    explicit Sack(std::vector<std::shared_ptr<ISackEntry>> entries) : entries(std::move(entries)) {}
    static Sack FromMaxes(const std::vector<int>& maxes);

    // Draws a lot and gives its index; -1 for none.
    int Roll();

private:
    std::vector<std::shared_ptr<ISackEntry>> entries;
};

}  // namespace dawn
