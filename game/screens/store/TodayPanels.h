#pragma once

#include "game/screens/store/ChestPanels.h"
#include "game/screens/store/StorePanels.h"

// What is worth a look today, with somebody who sells it.
namespace dawn {

// Shows the woman who stands behind the counter.
class StorekeeperPanel : public UIElement<> {
public:
    Handle<Image> figure;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override {}
};

// Shows the offer that has begun first.
class TodaysOfferPanel : public InAppOfferPanel {
public:
    Handle<StorekeeperPanel> storekeeper;
    void Describe(Fields& fields) override;

protected:
    void OnShow(IOfferInstance& offer) override;
};

// Shows the chest that costs nothing, while there is no offer.
class TodaysGiftPanel : public UIElement<StoreChestConfig> {
public:
    Handle<StorekeeperPanel> storekeeper;
    Handle<Label> title;
    Handle<ChestPicturePanel> chest;
    Handle<ChestClaimPanel> claims;
    void Describe(Fields& fields) override;

protected:
    void OnShow(StoreChestConfig& config) override;
};

// Shows a chest on the shelf. Its tag says what it costs, and leads to all about it.
class TodaysChestPanel : public UIElement<StoreChestConfig> {
public:
    Handle<ChestPicturePanel> chest;
    Handle<Button> claimButton;  // shown when it is free now
    Handle<Button> tag;
    Handle<TimerText> timerLeft;  // until it is free again
    void Describe(Fields& fields) override;

protected:
    void OnShow(StoreChestConfig& config) override;
};

class TodaysGemsPanel : public GemsStorePanel {};

class TodayPanel : public UIElement<> {
public:
    Handle<TodaysOfferPanel> offer;
    Handle<TodaysGiftPanel> gift;
    Handle<PanelsLayout<TodaysChestPanel>> chests;
    Handle<PanelsLayout<TodaysGemsPanel>> gems;
    int mostChests = 3, mostGems = 5;  // so many stand on their shelves
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

}  // namespace dawn
