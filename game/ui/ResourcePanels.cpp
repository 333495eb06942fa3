/*
 * Shows currencies and things with their icon, name and an explaining bubble.
 * RequiredResourcePanel compares what the player owns with what is asked and offers a way to more
 * while it is too little, with ShowItem() taking over where the price is a thing and not a
 * currency. The texts live on subscriptions that end with the showing, so nothing has to be
 * refreshed by hand.
 */
#include "game/ui/ResourcePanels.h"

#include "engine/base/Fields.h"
#include "framework/ui/values/UIHelper.h"
#include "game/resources/WhatIsMissing.h"

namespace dawn {

BubbleData ResourceBubble(const IResourceSkin* resource) {
    // Without a skin the bubble data is empty, so callers may pass what a lookup found without
    // asking first.
    if (!resource) return {};
    Callback<void()> redirect = resource->RedirectAction();
    if (!redirect) return BubbleData::TitleMessage(resource->Name(), resource->Description());
    return BubbleData::TitleMessageButton(resource->Name(), resource->Description(), std::move(redirect));
}

// The label is captured by reference and must outlive `showing`.
void FollowStore(Lifetime& showing, Currency currency, Label& text) {
    Data(currency)->Amount().Subscribe(showing,
                                       [&text, store = Data(currency)] { text.SetText(store->DisplayedValue()); });
}

void FigurePanel::OnShow(const Figure& figure) {
    icon.LoadImmediate(figure.icon);
    valueText->SetText(figure.text);
    nameText->SetText(figure.name);
    // An empty name switches its label off, so a figure without one shows no blank line.
    nameText->Owner().SetActive(!figure.name.empty());
    bubbleInvoker->Show(figure.explanation);
}

void FigurePanel::Describe(Fields& fields) { FIELDS(icon, valueText, nameText, bubbleInvoker); }

// Connects the button to the resource's redirect for this showing and tells whether there was one.
// A null resource counts as having none.
bool RequiredResourcePanel::LeadTo(const IResourceSkin* resource) {
    Callback<void()> redirect = resource ? resource->RedirectAction() : Callback<void()>();
    if (!redirect) return false;
    redirectButton->Clicks().Subscribe(showing, std::move(redirect));
    return true;
}

void RequiredResourcePanel::ShowItem(std::shared_ptr<const PriceItem> item) {
    const auto skin = item->Skin();
    icon.LoadImmediate(skin->Icon());
    nameText->SetText(skin->Name());
    bubbleInvoker->Show(ResourceBubble(skin.get()));
    // LeadTo() runs in the capture, once for each showing. Inside the handler it would add another
    // click subscription with every change.
    item->CurrencyChangedSub().Subscribe(showing, [this, item, hasWay = LeadTo(skin.get())] {
        const bool isThere = item->CanSpend();
        amountText->SetText(isThere ? "1/1" : UIHelper::FormatColor("0", false) + "/1");
        redirectButton->Owner().SetActive(!isThere && hasWay);
    });
}

void RequiredResourcePanel::OnShow(const PriceAmount& shown) {
    if (const auto item = shown.Item()) return ShowItem(item);
    const SingleCurrencyInstance& required = *shown.price;
    // There may be no skin; then the name stays empty and the bubble has nothing to say.
    const IResourceSkin* skin = ProductionOrResourceSkin(required.type);
    icon.LoadImmediate(Icon(required.type));
    nameText->SetText(skin ? skin->Name() : "");
    bubbleInvoker->Show(ResourceBubble(skin));
    // `required` is a reference into the shown price, but capturing it by value copies the amount,
    // so the handler doesn't depend on `shown`.
    Data(required.type)->Amount().Subscribe(showing, [this, required, hasWay = LeadTo(skin)] {
        const ICurrencyData& store = *Data(required.type);
        const bool isEnough = store.CanSpend(required.amount);
        const std::string owned = isEnough ? store.DisplayedValue() : ShownBeside(store.Amount(), required.amount);
        // Only the owned part is coloured: with 120 of 400 that is the part before "/400".
        amountText->SetText((isEnough ? owned : UIHelper::FormatColor(owned, false)) + "/" +
                            required.amount.ToString());
        redirectButton->Owner().SetActive(!isEnough && hasWay);
    });
}

void RequiredResourcePanel::Describe(Fields& fields) {
    FIELDS(icon, nameText, amountText, redirectButton, bubbleInvoker);
}

}  // namespace dawn
