/*
 * Draws amounts, grants items through their entities' controllers and passes the grants of items
 * that analytics know to trackers over a global message.
 */
#include "framework/legacy/Items.h"

#include "engine/random/Random.h"

namespace dawn::utilities {

int AmountData::GetValue() const {
    // The upper bound of Int is exclusive, so the default range of 1 to 2 draws from Int(1, 3).
    return mode == AmountMode::Fixed ? value : Random::Engine().Int(minValue, maxValue + 1);
}
std::string AmountData::DisplayedValue() const {
    return mode == AmountMode::Fixed ? std::to_string(value)
                                     : std::to_string(minValue) + "-" + std::to_string(maxValue);
}
void AmountData::Describe(Fields& fields) { FIELDS(mode, value, minValue, maxValue); }
void ItemData::Describe(Fields& fields) {
    FIELD(item, Required());
    FIELDS(amount);
}

ItemInstanceData::ItemInstanceData(const ItemData& data) : entity(data.item->Generate()), amount(data.amount) {}

void ItemInstanceData::Grant() const {
    IItem* item = entity->GetController<IItem>();
    if (!item) throw InvalidCast("an item's blueprint makes no item");
    // Drawn once and kept, so that the item and the message get the same number even for a range.
    const int granted = amount.GetValue();
    item->Grant(granted);
    if (auto* known = As<IAnalyticsItem>(item)) GlobalMessenger<ItemAmountChangedMessage>::Send({known, granted});
}

AnalyticsItemTracker& AnalyticsItemTracker::Setup(const IAnalyticsItemSource& source) {
    // Renewing ends the earlier subscription; without it a second Setup would report a grant
    // twice.
    listening.Renew();
    sub = GlobalMessenger<ItemAmountChangedMessage>::Listen().Subscribe(
        listening, [this, &source](const ItemAmountChangedMessage& message) {
            SendMessage(source, *message.item, message.delta);
        });
    return *this;
}

}  // namespace dawn::utilities
