#pragma once

#include "framework/ui/values/TimerText.h"
#include "game/offers/AdsOffers.h"
#include "game/screens/store/CumulativeAdsPanel.h"

// The offers that the player gets for a video.
namespace dawn {

// Offers to remove ads, to those who have not bought that.
class NoAdsSubscriptionOfferPanel : public UIElement<> {
public:
    Handle<Label> description;
    Handle<Button> storeButton;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

class AdsOfferPopup : public UIElement<AdsOffer> {
public:
    Handle<Label> title, value;
    SpriteLoader icon;
    Handle<AdsButton> adsButton;
    Handle<CumulativeAdsPanel> cumulativeAdsPanel;
    Handle<NoAdsSubscriptionOfferPanel> subscriptionPanel;
    void Describe(Fields& fields) override;

protected:
    void OnShow(AdsOffer& offer) override;
    void OnHide() override;

private:
    std::shared_ptr<AdsOffer> offer;
};

// The button over the city, as long as there is the offer.
class AdsOfferViewPanel : public UIElement<AdsOffer> {
public:
    Handle<Button> button;
    SpriteLoader icon;
    Handle<Label> amountText;
    Handle<TimerText> timerText;
    void Describe(Fields& fields) override;

protected:
    void OnShow(AdsOffer& offer) override;
};

void RegisterAdsOfferScreens(Types& types);

}  // namespace dawn
