#pragma once

#include "framework/purchases/PurchaseButton.h"
#include "framework/ui/lists/PanelsLayout.h"
#include "framework/ui/skins/SkinSwitcher.h"
#include "framework/ui/values/ProgressBar.h"
#include "game/ministore/MiniStore.h"
#include "game/ui/AdsButton.h"

namespace dawn {

// Shows one pack: to be opened, bought, earned with a video or just taken.
class MiniInventoryProductPanel : public UIElement<ProductPanelInfo> {
public:
    SpriteLoader icon;
    Handle<Label> rewardText, counter, limitText;
    Handle<SceneObject> discountMark;
    Handle<PriceButton> button;
    Handle<PurchaseButton> purchaseButton;
    Handle<AdsButton> adsButton;
    Handle<Label> unavailableText;
    Appearance priceButton, useButton;  // for packs that cost gems, and for what the player has or gets for nothing
    void Describe(Fields& fields) override;

protected:
    void OnShow(const ProductPanelInfo& product) override;
};

// The small store over whatever the player was about to pay. It goes as soon as he has enough.
class MiniInventoryPopup : public UIElement<MiniInventoryResourceInfo> {
public:
    Handle<Label> titleText;
    SpriteLoader resourceIcon;
    Handle<Label> resourceAmount;
    Handle<ProgressBar> progressBar;
    Handle<PanelsGrid<MiniInventoryProductPanel>> products;
    Handle<SkinSwitcher> skinSwitcher;  // 0 in cities, in an event one more than its number

    // What the store has opened for; scenarios wait for that.
    MiniStoreMode CurrentMode() const { return mode; }
    void Describe(Fields& fields) override;

protected:
    void OnShow(const MiniInventoryResourceInfo& info) override;

private:
    void ShowAmount(bool isAnimated);
    void UpdateView(bool isAnimated);
    bool IsEnough() const;
    MiniStoreMode mode = MiniStoreMode::SupplyBoxes;
};

// The small store for what battles bring.
class MiniInventoryCardLevelPopup : public MiniInventoryPopup {
public:
    Handle<Button> battlerButton;  // leads to battles, where one can fight for it
    void Describe(Fields& fields) override;

protected:
    void OnShow(const MiniInventoryResourceInfo& info) override;
};

void RegisterMiniStoreScreens(Types& types);

}  // namespace dawn
