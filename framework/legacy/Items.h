#pragma once

#include "engine/base/Fields.h"
#include "framework/legacy/LegacyEntity.h"
#include "framework/legacy/Services.h"

// What the older generation's features give: an entity that knows how to grant itself, and how much of it.
namespace dawn::utilities {

#define AMOUNT_MODES(X) X(Fixed, 0) X(Range, 1)
NAMED_ENUM(AmountMode, int32_t, AMOUNT_MODES)

struct AmountData {
    AmountMode mode = AmountMode::Fixed;
    int value = 1, minValue = 1, maxValue = 2;

    // Draws the number anew each time, both ends included.
    int GetValue() const;
    std::string DisplayedValue() const;  // "5", "1-2"
    void Describe(Fields& fields);
};

struct ItemData {
    Handle<const EntityBlueprint> item;  // its controller is an IItem
    AmountData amount;
    void Describe(Fields& fields);
};

class IItem {
public:
    virtual ~IItem() = default;
    virtual void Grant(int amount) = 0;
};
// What analytics are told of something.
class IAnalyticsSubject {
public:
    virtual ~IAnalyticsSubject() = default;
    virtual std::string ID() const = 0;
    virtual std::vector<std::string> StringParams() const = 0;
    virtual std::vector<int> IntParams() const = 0;
};
// An item that analytics hear of, and where it comes from.
class IAnalyticsItem : public IAnalyticsSubject {};
class IAnalyticsItemSource : public IAnalyticsSubject {};

struct ItemAmountChangedMessage {
    const IAnalyticsItem* item;
    int delta;
};

class ItemInstanceData {
public:
    explicit ItemInstanceData(const ItemData& data);
    const AmountData& Amount() const { return amount; }
    void Grant() const;

private:
    std::shared_ptr<Entity> entity;
    AmountData amount;
};

// Tells somebody of all items that come from one source. A game says whom.
class AnalyticsItemTracker {
public:
    virtual ~AnalyticsItemTracker() = default;
    // Follows a source until this is disposed, set up anew or gone. The source must last as long.
    AnalyticsItemTracker& Setup(const IAnalyticsItemSource& source);
    void Dispose() const { sub.End(); }
    // A copy has the original's subscription, and can end it, until it is set up itself.
    virtual std::unique_ptr<AnalyticsItemTracker> Clone() const = 0;

protected:
    AnalyticsItemTracker() = default;
    AnalyticsItemTracker(const AnalyticsItemTracker& original) : sub(original.sub) {}
    virtual void SendMessage(const IAnalyticsItemSource& source, const IAnalyticsItem& item, int delta) = 0;

private:
    Lifetime listening;
    Subscription sub;
};

}  // namespace dawn::utilities
