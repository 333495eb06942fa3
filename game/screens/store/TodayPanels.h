#pragma once

#include "game/screens/store/ChestPanels.h"
#include "game/screens/store/StorePanels.h"

// What is worth a look today, with somebody who sells it.
namespace dawn {

// She stands behind the counter.
class StorekeeperPanel : public UIElement<> {
public:
    Handle<Image> figure;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override {}
};

// The first of all offers.
class TodaysOfferPanel : public InAppOfferPanel {
public:
    Handle<StorekeeperPanel> storekeeper;
    void Describe(Fields& fields) override;

protected:
    void OnShow(IOfferInstance& offer) override;
};

// While there is none: the chest that costs nothing.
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

// A chest on the shelf. Its tag says what it costs, and leads to all about it.
class TodaysChestPanel : public UIElement<StoreChestConfig> {
public:
    Handle<ChestPicturePanel> chest;
    Handle<Button> claimButton;  // it is free now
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
    int mostChests = 3, mostGems = 5;  // on their shelves
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

}  // namespace dawn
