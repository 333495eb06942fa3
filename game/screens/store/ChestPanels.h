#pragma once

#include "framework/ui/popups/Confirmation.h"
#include "framework/ui/values/TimerText.h"
#include "game/screens/rewards/ChestView.h"
#include "game/screens/rewards/RewardPanel.h"
#include "game/screens/store/AdsOfferScreens.h"
#include "game/screens/store/StoreTabs.h"
#include "game/ui/AdsButton.h"
#include "game/ui/PriceButton.h"

// Chests, as the store offers them.
namespace dawn {

// The chests that the store has now, the free one first.
std::vector<StoreChestConfig*> ChestsForSale();
// Opens so many chests, and shows everything in them together.
void OpenChests(const StoreChestConfig& config, int count);
void ShowAllAbout(StoreChestConfig& config);

class ChestPicturePanel : public RewardPanel {};

// Gives the free chest as soon as it is there again, and one for each video until then. Hides for other chests.
class ChestClaimPanel : public UIElement<StoreChestConfig> {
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

// Sells one chest, or five at once: for keys while the player has some, else for gems. Hides where there is no price.
class ChestPricesPanel : public UIElement<StoreChestConfig> {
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

// Shows a chest in the store. A tap on its picture tells more.
class StoreChestPanel : public UIElement<StoreChestConfig> {
public:
    Handle<ChestPicturePanel> chest;
    Handle<Label> label, openRemainingText;  // say what is special about one of the next chests
    Handle<ChestClaimPanel> claims;
    Handle<ChestPricesPanel> prices;

    void Describe(Fields& fields) override;

protected:
    void OnShow(StoreChestConfig& config) override;
};

// Shows a chest, what is in it, and how one gets it.
class ChestPopup : public UIElement<StoreChestConfig>, public IHierarchyHandler<StoreScrollToTab> {
public:
    Handle<Label> titleText;
    Handle<ChestView> chest;
    Handle<PanelsGrid<RewardPanel>> content;
    Handle<Label> possibleLabel;
    Handle<PanelsGrid<RewardPanel>> possibleContent;
    Handle<Label> labelText;  // says how often it is free
    Handle<CumulativeAdsPanel> cumulativeAdsPanel;
    Handle<ChestClaimPanel> claims;
    Handle<ChestPricesPanel> prices;
    Handle<NoAdsSubscriptionOfferPanel> subscriptionPanel;
    Handle<Button> dropRateButton;

    void OnMessage(const StoreScrollToTab& tab) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow(StoreChestConfig& config) override;
    void OnHide() override;
};

class ChestCollectionPanel : public UIElement<> {
public:
    Handle<StoreChestPanel> freeChestPanel, epicChestPanel, legendaryChestPanel;
    Handle<StoreChestPanel> totemRareChestPanel, totemEpicChestPanel;  // for players who know what totems are for
    Handle<Button> dropRateButton;

    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

}  // namespace dawn
