/*
 * Words what a price lacks: a store that is too small, or an amount that must read as less.
 */
#include "game/resources/WhatIsMissing.h"

#include "framework/localization/Tokens.h"

namespace dawn {

std::string WhyNeedsLargerStore(const SingleCurrencyInstance& price) {
    const ICurrencyData* store = price.Store();
    const BigNumber missing = store ? price.amount - store->Amount() : BigNumber::Zero;
    // Without a store, missing is zero, so store isn't touched.
    if (missing <= 0 || store->CanBeAdded(missing) >= missing) return "";
    const BigNumber cap = store->Amount() + store->CanBeAdded(missing);
    return LocalizableText{"{price.largerStore}"}.Localize({Tokens::Amount(cap.ToString())});
}

std::string ShownBeside(BigNumber owned, BigNumber needed) {
    std::string text = WholePieces(owned).ToString();
    const std::string limit = needed.ToString();
    // Takes off 0.05% each time: 304.1 beside 304.2 becomes 303.95 and reads 303.
    for (BigNumber less = owned; owned < needed && less >= 1 && text == limit; text = WholePieces(less).ToString())
        less *= 0.9995f;
    return text;
}

}  // namespace dawn
