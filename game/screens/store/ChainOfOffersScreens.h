#pragma once

#include "framework/audio/AudioClipConfig.h"
#include "framework/purchases/PurchaseButton.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/values/ProgressBar.h"
#include "framework/ui/values/TimerText.h"
#include "game/offers/ChainOfOffers.h"
#include "game/screens/rewards/RewardPanel.h"
#include "game/ui/AdsButton.h"
#include "game/ui/PriceButton.h"

// The screens of packs that are bought one after the other.
namespace dawn {

// Takes any kind of price: money, a currency, a video or nothing. Exactly one of its buttons is there.
struct AnyPrice {
    std::shared_ptr<PriceImplementation> price;
    bool isLocked = false;
    Callback<void()> onPaid;  // not called for money, where the product gives the goods
    AdSource adSource = AdSource::MiniInventory;
};
class AnyPricePanel : public UIElement<AnyPrice> {
public:
    Handle<PurchaseButton> purchaseButton;
    Handle<PriceButton> priceButton;
    Handle<AdsButton> adsButton;
    Handle<Button> freeButton;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const AnyPrice& any) override;
};

struct ChainOfOffersBlockViewParams {
    std::shared_ptr<ChainOfferInstance> offer;
    int index = 0;
};
class ChainOfOffersBlockView : public UIElement<ChainOfOffersBlockViewParams> {
public:
    Handle<RewardLayout> rewards;
    Handle<SceneObject> additionalRewardIcon, lockedState;
    Handle<SceneObject> arrow;  // leads here from the block before it
    Handle<AnyPricePanel> price;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const ChainOfOffersBlockViewParams& block) override;
};

// Shows what one gets on top for the blocks that count.
class ChainOfOffersRewardPopup : public UIElement<IRewardInfo> {
public:
    Handle<RewardPanel> rewardPanel;
    AudioClipPlayback itemSound;
    void Describe(Fields& fields) override;

protected:
    void OnShow(IRewardInfo& reward) override;
};

struct ChainOfOffersPopupParams {
    std::shared_ptr<ChainOfferInstance> offerInstance;
    std::string openPlace;
};
class ChainOfOffersPopup : public UIElement<ChainOfOffersPopupParams> {
public:
    Handle<Label> title, subTitle;
    Handle<PanelsLayout<ChainOfOffersBlockView>> blocks;
    int numberOfBlocks = 6;  // how many are seen at once
    float moveAnimationTime = 1,
          moveAnimationDelayTime = 0.15f;  // the delay between two blocks that move up; the other is the time of each
    Handle<SceneObject> bar;
    Handle<ProgressBar> progressBar;
    Handle<SceneObject> progressBarGlow;
    Handle<Label> progressText;
    Handle<RewardPanel> rewardPanel;
    Handle<SceneObject> rewardClaimed;
    Handle<TimerText> timer;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const ChainOfOffersPopupParams& params) override;

private:
    void ShowBlocks(const std::shared_ptr<ChainOfferInstance>& offer);
    void ShowProgress(const ChainOfferInstance& offer, bool animated);
    void OnBought(const std::shared_ptr<ChainOfferInstance>& offer);

    Lifetime moving;
};

// The button over the city while a chain runs. It opens the popup by itself until the player has seen it.
class ChainOfOffersViewPanel : public UIElement<> {
public:
    Handle<Button> button;
    Handle<TimerText> timerText;
    Handle<SkinSwitcher> skinSwitcher;  // see EventsMode::SkinOfPlace
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    virtual ChainOfferScope* GetChainOfferScope() const;
    virtual int GetAutoShowPriority() const { return UiPriorities::ChainOfOffers; }

private:
    void ShowScreen() const;
};

void RegisterChainScreens(Types& types);

}  // namespace dawn
