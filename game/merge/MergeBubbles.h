#pragma once

#include "game/merge/Spawners.h"

namespace dawn {

// What happens to bubbles that nobody pops.
class MergeTwoBubblesConfig : public Asset {
public:
    struct Entry {
        int totalPrice = 0;  // counts for bubbles up to that price
        ElementInfoConfig element;
        void Describe(Fields& fields);
    };
    float adsAvailableMaxPrice = 5;  // up to that price a video pops them, too
    float timerDuration = 5;         // seconds
    std::vector<Entry> entries;

    ElementInfoConfig GetElement(int totalPrice) const;
    void Describe(Fields& fields) override;
};

// The player pays and gets what is in it, or waits and gets something cheaper. The board sees to both.
class BubbleModelInstance : public ElementModelInstance, public ITimerElement {
public:
    BubbleModelInstance(ElementModel& inside, const MergeTwoBubblesConfig& config);

    ElementType Type() const override { return ElementType::Bubble; }
    const MergeTwoBubblesConfig& BubblesConfig() const { return config; }
    // Tells when the time is up, once at most.
    Stream<Unit> OnTimerEnd() const { return onTimerEnd.Stream(); }

    const std::shared_ptr<SimpleTimer>& Timer() const override { return timer; }
    int TotalPrice() const override { return model.BubbleSkipPrice(); }
    int CurrentPrice() const override { return TotalPrice(); }
    void SkipTimer() override;

    std::shared_ptr<ElementData> ToData() const override;
    void LoadFromData(const ElementData& data) override;

private:
    void End();

    const MergeTwoBubblesConfig& config;
    std::shared_ptr<SimpleTimer> timer;
    Lifetime waiting;
    Subject<Unit> onTimerEnd;
};

}  // namespace dawn
