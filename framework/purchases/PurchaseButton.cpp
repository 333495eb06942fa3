/*
 * Shows prices and turns taps into calls to the store. The form of a price is decided once, by the
 * first available product, and kept in the frame's PriceForm, so all buttons write prices alike.
 */
#include "framework/purchases/PurchaseButton.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "engine/frame/Frame.h"
#include "engine/graphics/Font.h"
#include "engine/system/Device.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "framework/purchases/InAppStore.h"

namespace dawn {

namespace {

enum class CurrencyMode { NotResolved, ProductLocalizedString, CurrencyCode };
struct PriceForm {
    CurrencyMode mode = CurrencyMode::NotResolved;
};

// The store's own text is used only if the font has all its characters and a "$" in it can't
// mislead. "$5" with a currency that is not in the list, such as MXN, becomes "MXN 5".
CurrencyMode Resolve(const StoreProduct& product) {
    static constexpr const char* dollars[] = {"CAD", "NZD", "HKD", "AUD", "USD", "KWD", "BHD", "BRL"};
    const std::string& text = product.priceText;
    // NextCharacter moves `place` on, so the loop has no step of its own.
    for (size_t place = 0; place < text.size();) {
        if (!Font::Get().Has(NextCharacter(text, place))) return CurrencyMode::CurrencyCode;
    }
    const bool isClear = text.find('$') == text.npos || std::ranges::count(dollars, product.currencyCode) > 0;
    return isClear ? CurrencyMode::ProductLocalizedString : CurrencyMode::CurrencyCode;
}

}  // namespace

std::string GetLocalizedPrice(const StoreProduct* product) {
    // Returns before the form is decided, so a product that isn't available has no say in it.
    if (!product || !product->isAvailable) return "-";
    auto& form = Frame::Get().Own<PriceForm>();
    if (form.mode == CurrencyMode::NotResolved) form.mode = Resolve(*product);
    if (form.mode == CurrencyMode::ProductLocalizedString) return product->priceText;
    return Format(Device::Get().culture, "{0} {1:0.##}", product->currencyCode, product->price);
}

void PurchaseButton::OnShow(InAppPurchaseConfig& purchase) {
    price->SetText(GetLocalizedPrice(purchase.Product().get()));
    // The handler keeps a reference, so the configuration must outlive the showing. The store is
    // looked up at the tap, as it may have been activated since the button appeared.
    button->Clicks().Subscribe(showing, [this, &purchase] {
        if (auto* store = InAppStore::Get()) store->InitiatePurchase(purchase, offerContext);
    });
}

void PurchaseButton::Describe(Fields& fields) { FIELDS(button, price); }

void RestorePurchasesButton::OnShow() {
    button->Clicks().Subscribe(showing, [] {
        if (auto* store = InAppStore::Get()) store->RestorePurchases();
    });
}
void RestorePurchasesButton::Describe(Fields& fields) { FIELDS(button); }

}  // namespace dawn
