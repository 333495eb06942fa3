#pragma once

#include "engine/canvas/Controls.h"
#include "framework/purchases/InAppPurchaseConfig.h"
#include "framework/ui/UIElement.h"

namespace dawn {

// Sells one product for real money. What becomes of it, the player and the screens hear by the purchase's messages.
//
//     buyButton->offerContext = "banner";    // where the player was, for analytics
//     buyButton->Show(config);
class PurchaseButton : public UIElement<InAppPurchaseConfig> {
public:
    Handle<Button> button;
    Handle<Label> price;
    std::string offerContext;

    void Describe(Fields& fields) override;

protected:
    void OnShow(InAppPurchaseConfig& purchase) override;
};

// Gives back what was bought once and for all, on another device perhaps.
class RestorePurchasesButton : public UIElement<> {
public:
    Handle<Button> button;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

// Gives a price as the store writes it, or as "EUR 4.99" where that could not be read or would be mistaken for another
// currency. The first price that is asked for decides it for all. "-" for what is not sold.
std::string GetLocalizedPrice(const StoreProduct* product);

}  // namespace dawn
