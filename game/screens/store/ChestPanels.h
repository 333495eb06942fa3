#pragma once

#include "framework/ui/Confirmation.h"
#include "framework/ui/TimerText.h"
#include "game/screens/rewards/RewardPanel.h"
#include "game/ui/AdsButton.h"
#include "game/ui/PriceButton.h"

// Chests, as the store offers them.
namespace dawn {

class ChestPicturePanel : public RewardPanel {};

// What all of them show: the chest, which a tap explains, and what is special about one of the next.
class BaseChestPanel : public UIElement<StoreChestConfig> {
public:
    Handle<ChestPicturePanel> chest;
    Handle<Label> label, openRemainingText;

    void Describe(Fields& fields) override;

protected:
    void OnShow(StoreChestConfig& config) override;
};

// One for nothing every few hours, and more for watching videos until then.
class FreeChestPanel : public BaseChestPanel {
public:
    Handle<Button> claimButton;
    Handle<AdsButton> adsButton;
    Handle<TimerText> timerLeft;

    void Describe(Fields& fields) override;

protected:
    void OnShow(StoreChestConfig& config) override;

private:
    void UpdateInfo(StoreChestConfig& config);
};

// One, or five at once: for keys while the player has some, else for gems.
class StoreChestPanel : public BaseChestPanel {
public:
    Handle<PriceButton> buyButton, buyFiveButton;
    ConfirmationScreenInfo costGemsConfirmationInfo;

    void Describe(Fields& fields) override;

protected:
    void OnShow(StoreChestConfig& config) override;

private:
    void UpdateView(StoreChestConfig& config);
    void ShowPrice(PriceButton& view, StoreChestConfig& config, const SingleCurrencyInstance* price, int count);
};

// For gems, or now and then for a video.
class TotemRareChestPanel : public StoreChestPanel {
public:
    Handle<AdsButton> adsButton;
    void Describe(Fields& fields) override;

protected:
    void OnShow(StoreChestConfig& config) override;
};

class ChestCollectionPanel : public UIElement<> {
public:
    Handle<FreeChestPanel> freeChestPanel;
    Handle<StoreChestPanel> epicChestPanel, legendaryChestPanel;
    Handle<TotemRareChestPanel> totemRareChestPanel;  // once the player knows what totems are for
    Handle<StoreChestPanel> totemEpicChestPanel;
    Handle<Button> dropRateButton;

    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

}  // namespace dawn
