#pragma once

#include "framework/purchases/PurchaseButton.h"
#include "framework/ui/lists/TabScroll.h"
#include "framework/ui/values/TimerText.h"
#include "game/cards/CharacterCard.h"
#include "game/offers/Offers.h"
#include "game/screens/rewards/RewardPanel.h"

// Offers, as the player sees them: by themselves, in the store, and one after the other on a button over the city.
namespace dawn {

// Shows one of the heroes that are in an offer.
class OfferHeroPanel : public UIElement<CharacterCard> {
public:
    SpriteLoader portrait;
    Handle<Label> nameText;
    void Describe(Fields& fields) override;

protected:
    void OnShow(CharacterCard& hero) override;
};

// Shows the rewards as wide as there is room, however few they are.
void ShowInFullRows(RewardLayout& layout, const RewardInfos& rewards);

class InAppOfferPanel : public UIElement<IOfferInstance> {
public:
    Handle<SceneObject> label, profit;  // these are ribbons, with their texts
    Handle<Label> title, description, labelText, profitText, limitText, timer;
    SpriteLoader posterBackground, picture;
    SpriteSource defaultPoster;
    Handle<PanelsLayout<OfferHeroPanel>> heroes;  // shown in the picture's place
    Handle<RewardLayout> rewards;
    SpriteLoader fillIcon;  // shows the picture again, where few rewards leave room
    bool showFillIcon = true;
    Handle<PurchaseButton> purchaseButton;
    Handle<SkinSwitcher> skinSwitcher;

    void Describe(Fields& fields) override;

protected:
    void OnShow(IOfferInstance& offer) override;
};

// Shows an offer, and opens by itself when it begins. When it closes, one sees where the offer is from now on.
class InAppOfferPopup : public UIElement<IOfferInstance> {
public:
    Handle<InAppOfferPanel> offerPanel;
    void Describe(Fields& fields) override { FIELDS(offerPanel); }

protected:
    std::vector<Handle<UIElementBase>> Children() const override { return {offerPanel}; }
    void OnShow(IOfferInstance& offer) override;
    void OnHide() override;

private:
    InAppsController::Offer shown;
};

// Shows all offers that are on the button, a page each, beginning with the one that was tapped.
class OfferCarouselPopup : public UIElement<IOfferInstance> {
public:
    Handle<PanelsLayout<InAppOfferPanel>> offersLayout;
    void Describe(Fields& fields) override { FIELDS(offersLayout); }

protected:
    void OnWake() override { scroll = &MakePages(*offersLayout); }
    void OnShow(IOfferInstance& offer) override;
    void OnHide() override;

private:
    TabScroll* scroll = nullptr;
};

// Tells of an offer on another screen, where one misses what is in it. The first of these that runs is shown.
class OfferAdditionalPlacement : public UIElement<> {
public:
    std::vector<Handle<OfferConfig>> configs;
    SpriteLoader picture;
    Handle<RewardLayout> rewards;
    Handle<Button> openButton;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

// The button over the city, which shows one offer at a time.
class OfferCarouselInvoker : public UIElement<> {
public:
    Handle<Button> button;
    SpriteLoader icon;
    Handle<CompositeIconPanel> compositeIcon;
    Handle<IconLabel> iconLabel;
    Handle<TimerText> timerText;
    Handle<SkinSwitcher> skinSwitcher;  // see EventsMode::SkinOfPlace

    InAppsController::Offer Current() const { return current; }
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    void OnCountChanged();
    void ScrollToNext();
    void Turn(int index);

    InAppsController::Offer current;
    int currentIndex = 0;
    Lifetime turning;
};

void RegisterOfferPanels(Types& types);

}  // namespace dawn
