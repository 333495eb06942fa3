#pragma once

#include "game/analytics/AnalyticsMessages.h"
#include "game/merge/LevelData.h"
#include "game/merge/MergeBubbles.h"

namespace dawn {

class OrdersChainModel;

// ---- what happened ----

// Something new lies on the board. Bubbles send no such message.
struct MergeTwoElementAddedMessage {
    ElementModel* element;
};
// Two things become one. The message comes before they are gone.
struct MergeTwoElementMergedMessage {
    ElementModel *firstElement, *secondElement, *resultElement;
    TileState secondState;
};
struct MergeTwoElementRemovedMessage {
    ElementModel* element;
};
// A spawner gave something.
struct MergeTwoElementSpawnedMessage {
    ElementModel *spawner, *element;
};
// A client was paid.
struct MergeTwoGrantClientRewardMessage {
    OrdersChainModel* ordersChain;
};
struct MergeTwoShopPurchaseMessage {
    ElementModel* element;
    int count;
};
struct PopBubbleMessage {
    std::shared_ptr<BubbleModelInstance> bubbleInstance;
};

// ---- what analytics hear ----

class MergerAnalyticMessage : public IEverywhereAnalyticsMessage {
public:
    explicit MergerAnalyticMessage(std::string context) : context(std::move(context)) {}

protected:
    const std::string context;
};
class MergerEnterAnalyticMessage : public MergerAnalyticMessage {
public:
    using MergerAnalyticMessage::MergerAnalyticMessage;
    std::string Id() const override { return "merger_enter"; }
    void FillInParameters(EventParameters& parameters) const override;
};
// Tells what the player did on the visit that ends.
class MergerExitAnalyticMessage : public MergerAnalyticMessage {
public:
    explicit MergerExitAnalyticMessage(std::string context = "");
    std::string Id() const override { return "merger_exit"; }
    void FillInParameters(EventParameters& parameters) const override;

private:
    int mergeCount = 0, spawnSeeds = 0, spawnTools = 0;
};

}  // namespace dawn
