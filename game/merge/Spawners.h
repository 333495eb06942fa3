#pragma once

#include <limits>

#include "framework/time/Timers.h"
#include "game/merge/Elements.h"

// Things that give other things when they are tapped. A generator draws by weight and never ends, but may have to rest
// now and then. A container has so many things in it, and then is gone; it may be locked for a while.
namespace dawn {

#define SPAWNER_TYPES(X) X(Generator, 0) X(Container, 1)
NAMED_ENUM(SpawnerType, uint8_t, SPAWNER_TYPES)

struct ExhaustConfig {
    float exhaustTime = 60;  // seconds
    int exhaustAmount = 10;  // things until it rests
    int resetPrice = 1;      // gems a minute
    void Describe(Fields& fields);
};
struct UnlockTimerConfig {
    float unlockTime = 60;
    int resetPrice = 1;
    void Describe(Fields& fields);
};

class SpawnerElementDataConfig : public ElementDataConfig {
public:
    struct Entry {
        ElementInfoConfig element;
        int weight = 1;
        void Describe(Fields& fields);
    };

    SpawnerType spawnerType = SpawnerType::Generator;
    bool useEnergy = false;
    std::optional<int> limit;  // for a generator that ends like a container
    std::optional<ExhaustConfig> exhaust;
    std::optional<UnlockTimerConfig> unlockTimer;  // only for what has an end
    std::vector<Entry> elements;                   // a container gives them in this order

    bool IsLimited() const { return spawnerType == SpawnerType::Container || limit; }
    std::shared_ptr<ElementModel> CreateModel(int grade, ElementGroupModel& group) const override;
    void Describe(Fields& fields) override;
};

struct SpawnedItem {
    ElementModel* model = nullptr;  // none: it gives nothing now
    bool isRare = false;
};

class SpawnerModel : public ElementModel {
public:
    SpawnerModel(int grade, ElementGroupModel& group, const SpawnerElementDataConfig& config)
        : ElementModel(grade, group, config), spawner(config) {}

    ElementType Type() const override { return ElementType::Spawner; }
    const SpawnerElementDataConfig& Config() const { return spawner; }
    bool UseEnergy() const { return spawner.useEnergy; }
    const std::vector<ElementModel*>& Elements() const { return elements; }
    // How many things it gives until it rests or ends.
    int Limit() const;

    // Looks up what it gives, once all groups are there.
    void FillElements(const LevelModel& level);
    // Draws a thing by weight. What has the smallest weight is rare.
    SpawnedItem GetItem() const;
    SpawnedItem GetItem(int index) const;
    ElementPtr CreateInstance() override;

private:
    const SpawnerElementDataConfig& spawner;
    std::vector<ElementModel*> elements;
    int rareWeight = std::numeric_limits<int>::max();
};

// Something that the player waits for, or pays for.
class ITimerElement {
public:
    virtual ~ITimerElement() = default;
    virtual const std::shared_ptr<SimpleTimer>& Timer() const = 0;  // none: there is nothing to wait for
    bool TimerExpired() const { return !Timer() || !Timer()->IsActive(); }
    virtual int TotalPrice() const = 0;  // in gems
    virtual int CurrentPrice() const = 0;
    virtual void SkipTimer() = 0;
};

// The time that a spawner rests or is locked. Each minute that is left has its price.
class SpawnerTimer : public ITimerElement {
public:
    SpawnerTimer(float duration, int minutePrice) : duration(duration), minutePrice(minutePrice) {}

    const std::shared_ptr<SimpleTimer>& Timer() const override { return timer; }
    int TotalPrice() const override;
    int CurrentPrice() const override;
    void SkipTimer() override;

protected:
    std::shared_ptr<ElementData> TimerData(const ElementModel& model, uint8_t interactionsCounter) const;

    const float duration;  // seconds
    std::shared_ptr<SimpleTimer> timer;
    Lifetime waiting;

private:
    const int minutePrice;  // gems
};

class SpawnerModelInstance : public ElementModelInstance {
public:
    explicit SpawnerModelInstance(SpawnerModel& model) : ElementModelInstance(model), spawner(model) {}

    const SpawnerModel& Spawner() const { return spawner; }
    virtual bool IsEmpty() const { return false; }
    virtual SpawnedItem GetItem() const = 0;
    // Called when it has given something.
    virtual void ConsiderSpawn() {}

protected:
    const SpawnerModel& spawner;
};

class GeneratorModelInstance : public SpawnerModelInstance {
public:
    using SpawnerModelInstance::SpawnerModelInstance;
    bool tutorialMode = false;  // it gives the first thing of its list, and nothing else
    SpawnedItem GetItem() const override { return tutorialMode ? spawner.GetItem(0) : spawner.GetItem(); }
};

class ExhaustableGeneratorModelInstance : public SpawnerModelInstance, public SpawnerTimer {
public:
    explicit ExhaustableGeneratorModelInstance(SpawnerModel& model);

    bool IsExhausted() const { return timer != nullptr; }
    SpawnedItem GetItem() const override { return IsExhausted() ? SpawnedItem{} : spawner.GetItem(); }
    void ConsiderSpawn() override;

    std::shared_ptr<ElementData> ToData() const override { return TimerData(model, interactionsCounter); }
    void LoadFromData(const ElementData& data) override;

private:
    void Recover();

    uint8_t interactionsCounter = 0;
};

class ContainerModelInstance : public SpawnerModelInstance {
public:
    using SpawnerModelInstance::SpawnerModelInstance;

    int InteractionsLeft() const { return spawner.Limit() - interactionsCounter; }
    bool IsEmpty() const override { return InteractionsLeft() < 1; }
    SpawnedItem GetItem() const override;
    void ConsiderSpawn() override { ++interactionsCounter; }

    std::shared_ptr<ElementData> ToData() const override;
    void LoadFromData(const ElementData& data) override;

protected:
    uint8_t interactionsCounter = 0;
};

class TimedContainerModelInstance : public ContainerModelInstance, public SpawnerTimer {
public:
    explicit TimedContainerModelInstance(SpawnerModel& model);

    bool IsUnlocked() const { return !timer; }
    SpawnedItem GetItem() const override { return IsUnlocked() ? ContainerModelInstance::GetItem() : SpawnedItem{}; }

    int CurrentPrice() const override { return IsUnlocked() ? TotalPrice() : SpawnerTimer::CurrentPrice(); }

    std::shared_ptr<ElementData> ToData() const override { return TimerData(model, interactionsCounter); }
    void LoadFromData(const ElementData& data) override;
};

}  // namespace dawn
