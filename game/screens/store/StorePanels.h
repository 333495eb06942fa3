#pragma once

#include "framework/purchases/PurchaseButton.h"
#include "framework/ui/lists/PanelsLayout.h"
#include "framework/ui/values/TimerText.h"
#include "game/offers/GemsBonusOffer.h"
#include "game/screens/store/OfferPanels.h"
#include "game/subscriptions/Subscriptions.h"

// The sections of the store beside its chests.
namespace dawn {

// Lists the offers. Those that stand on the counter today come first, and are not listed again.
class InAppOffersCollection : public UIElement<> {
public:
    Handle<Label> header;
    Handle<PanelsLayout<InAppOfferPanel>> content;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

// Shows a pack of gems, with what a purchase would give at this moment.
class GemsStorePanel : public UIElement<GemsPurchaseConfig> {
public:
    SpriteLoader picture;
    Handle<Label> gemsNumber, bonusText, usualNumber;
    Handle<PurchaseButton> buyButton;
    void Describe(Fields& fields) override;

protected:
    void OnShow(GemsPurchaseConfig& config) override;
};

// Shows a subscription that the player pays for by the week or month.
class SubscriptionPanel : public UIElement<InAppSubscriptionConfig> {
public:
    Handle<Label> title, description, activeText;
    Handle<PurchaseButton> buyButton;
    void Describe(Fields& fields) override;

protected:
    void OnShow(InAppSubscriptionConfig& config) override;
};

// Leads to where the players are, with a gift for the first visit.
class DiscordOfferConfig : public Asset {
public:
    SpriteSource picture;
    int gems = 0;
    std::string url;
    void Describe(Fields& fields) override;
};
struct DiscordOfferStatus : Component {
    bool isAvailable = true;
    void Save(SaveStream& s) override { s(isAvailable); }
};
class DiscordStorePanel : public UIElement<DiscordOfferConfig> {
public:
    SpriteLoader picture;
    Handle<Label> title;
    Handle<Button> button;
    void Describe(Fields& fields) override;

protected:
    void OnShow(DiscordOfferConfig& config) override;
};

// The packs of gems that are on sale, the small ones first.
std::vector<GemsPurchaseConfig*> GemPacks();

class GemsCollection : public UIElement<> {
public:
    Handle<Label> header, subscriptionsHeader;
    Handle<PanelsGrid<GemsStorePanel>> packs;
    Handle<PanelsLayout<SubscriptionPanel>> subscriptions;
    Handle<PanelsLayout<DiscordStorePanel>> links;
    Handle<RestorePurchasesButton> restoreButton;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

// ---- more gems for a while ----

class GemsBonusOfferPopup : public UIElement<> {
public:
    Handle<Label> subtitle;
    Handle<TimerText> timer;
    Handle<Button> awesomeButton;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

// The button over the city.
class GemsBonusOfferViewPanel : public UIElement<> {
public:
    Handle<Button> button;
    Handle<Label> amountText;
    Handle<TimerText> timerText;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

void RegisterStorePanels(Types& types);

}  // namespace dawn
