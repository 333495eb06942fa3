/*
 * Shows a price on a button, and on a tap either takes it or leads to a way to get what is
 * missing. OnShow() keeps a copy of the PriceInfo, lists its amounts and subscribes to changes of
 * the currencies; Refresh() then decides whether the button can be tapped, and Tap() carries out
 * the sale. The With...() methods fill a PriceInfo before it is shown. StickyPriceButton changes
 * only where the taps come from and when a held one stops.
 */
#include "game/ui/PriceButton.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "engine/input/QuickTaps.h"
#include "framework/core/MessageService.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/input/Clicks.h"
#include "game/resources/ResourceSkin.h"
#include "game/ui/ResourcePanels.h"

namespace dawn {

// Flattens a price of either kind into single amounts in their given order. Amounts of zero are
// dropped, so a free price gives an empty list.
static std::vector<PriceAmount> AmountsOf(const std::shared_ptr<const ICurrencyInstance>& price) {
    std::vector<PriceAmount> amounts;
    if (const auto one = std::dynamic_pointer_cast<const SingleCurrencyInstance>(price)) amounts.push_back({one});
    if (auto* several = dynamic_cast<const CurrencyInstance*>(price.get())) {
        for (const auto& one : several->Currencies()) amounts.push_back({one});
    }
    std::erase_if(amounts, [](const PriceAmount& one) { return !(one.price->amount > 0); });
    return amounts;
}

PriceInfo& PriceInfo::WithNotEnoughAction(Callback<void()> action, Callback<bool()> condition) {
    onNotEnough = std::move(action);
    canTapWithoutEnough = std::move(condition);
    return *this;
}

PriceInfo& PriceInfo::WithHelp(Part sold) {
    // The price is captured by itself and not through `this`, as the PriceInfo is copied when
    // shown and the first one may be gone by the time of a tap. The amounts are looked up on each
    // call, so the answer follows what the player has now.
    const auto find = [price = price](Part part) -> std::shared_ptr<const SingleCurrencyInstance> {
        const auto amounts = AmountsOf(price);
        if (part == Part::Last) return amounts.empty() ? nullptr : amounts.back().price;
        const auto missing = std::ranges::find_if(amounts, [](const auto& one) { return !one.price->CanSpend(); });
        return missing == amounts.end() ? nullptr : missing->price;
    };
    const auto ask = [find] {
        if (const auto missing = find(Part::FirstMissing))
            Message::Publish(NotEnoughResourceMessage{missing->type, missing->amount});
    };
    // `sold` decides only whether a tap is allowed; the message names the first missing part in
    // either case. With nothing owned of a price of 10 scrolls and 5 wheels, a store that sells
    // wheels allows the tap for Part::Last, and the message asks for scrolls.
    return WithNotEnoughAction(ask, [find, sold] {
        const auto* store = ServicesRegistry::Get<IMiniInventory>();
        const auto part = find(sold);
        return store && part && store->CanShowMiniInventory(part->type);
    });
}

PriceInfo& PriceInfo::WithGain(Callback<Gain()> gain) {
    brings = std::move(gain);
    return *this;
}

PriceInfo& PriceInfo::WithSpendContext(CurrencySpendContext spent) {
    context = std::move(spent);
    return *this;
}

void PricePanel::OnShow(const PriceAmount& shown) {
    const auto& one = shown.price;
    icon.LoadImmediate(shown.Item() ? shown.Item()->Skin()->Icon() : Icon(one->type));
    amount->SetText(one->amount.ToString());
    one->CurrencyChangedSub().Subscribe(
        showing, [this, one] { amount->color = one->CanSpend() ? Color::White() : Color::Hex(0xFF8A7A); });
}

void PricePanel::Describe(Fields& fields) { FIELDS(icon, amount); }

// Whether the panel around the button has a place of its own for the price, in a list perhaps.
static bool IsPriceBeside(const PriceButton& button) {
    const auto* panel = button.Owner().GetAbove<UIElementBase>();
    if (!panel) return false;
    auto isBeside = [&](const UIElementBase* part) {
        const auto* above = part->Owner().GetAbove<UIElementBase>();
        // Climbs from a price panel towards the panel around the button, passing only lists and
        // the button itself. A price in the button's own list doesn't count, and one inside
        // another element belongs to that element.
        while (above && above != panel && (above == &button || As<const PanelsLayoutBase>(above))) {
            if (above == button.prices.Get()) return false;
            above = above->Owner().GetAbove<UIElementBase>();
        }
        return above == panel;
    };
    return std::ranges::any_of(panel->Owner().GetAllHereAndBelow<PricePanel>(true), isBeside) ||
           std::ranges::any_of(panel->Owner().GetAllHereAndBelow<RequiredResourcePanel>(true), isBeside);
}

void PriceButton::OnShow(const PriceInfo& shown) {
    // Shared, so that Tap() can hold on to this sale while a callback shows the next one.
    info = std::make_shared<const PriceInfo>(shown);
    if (prices && IsPriceBeside(*this)) prices->Hide();
    else if (prices) prices->ShowAll(AmountsOf(info->price));
    Refresh();
    // Subscribing reports the present state at once. The flag is false until that is over, so
    // merely showing a price that is too high publishes nothing.
    isFollowing = false;
    info->price->CurrencyChangedSub().Subscribe(showing, [this] {
        // Refresh() comes first, since the next line reads the isEnough that it sets.
        Refresh();
        if (isFollowing && !isEnough) Message::Publish(MostRequiredCurrencyMessage{info->price});
    });
    isFollowing = true;
    const auto* store = ServicesRegistry::Get<IMiniInventory>();
    if (store && info->canTapWithoutEnough) store->OnGoodsChanged().Subscribe(showing, [this] { Refresh(); });
    button->Owner().GetOrAdd<QuickTaps>().areTaken = TakesQuickTaps();
    Taps().Subscribe(showing, [this] { Tap(); });
}

// The callbacks may show the button anew, or destroy it.
void PriceButton::Tap() {
    // Without this copy, a Show() from a callback would replace the sale halfway through.
    const auto sold = info;
    const Handle<PriceButton> self(this);
    clicks.Emit();
    // Asked before the price, so nothing is paid for a gain that would not arrive.
    if (sold->brings && !sold->brings().OrSayWhyNot()) return OnNotEnough();
    if (sold->price->CanSpend()) {
        if (sold->chargePrice) sold->price->TrySpend(sold->context);
        if (sold->onSuccess) sold->onSuccess();
        // The spending has already run Refresh(), so isEnough tells about the next tap. With 7
        // gems at a price of 1, the seventh purchase ends here, and a held button stops before it
        // asks for more. The handle is checked because onSuccess may have destroyed the button.
        if (self && !isEnough) OnNotEnough();
    } else {
        OnNotEnough();
        if (sold->onNotEnough) sold->onNotEnough();
    }
}

void PriceButton::SetBlocked(bool blocked) {
    isBlocked = blocked;
    Refresh();
}

void PriceButton::Refresh() {
    if (!info) return button->SetInteractable(!isBlocked);
    isEnough = info->price->CanSpend();
    const bool hasOtherWay = static_cast<bool>(info->onNotEnough);
    if (hasOtherWay && skinSwitcher) skinSwitcher->ActivateSkin(isEnough ? 0 : 1);
    // Without enough, a tap needs an action to run; a missing condition then counts as a yes.
    const bool canTap = isEnough || (hasOtherWay && (!info->canTapWithoutEnough || info->canTapWithoutEnough()));
    button->SetInteractable(!isBlocked && canTap);
}

Stream<Unit> PriceButton::Taps() { return button->Clicks(); }

void PriceButton::Describe(Fields& fields) { FIELDS(button, prices, skinSwitcher); }

Stream<Unit> StickyPriceButton::Taps() {
    button->State().Subscribe(showing, [this](ControlState state) {
        // Letting go clears the flag, so the next press may try once more.
        if (state != ControlState::Pressed) isHeldInVain = false;
    });
    return OnStickClickAsObservable(&button->Owner()).Where([this](Unit) {
        return !isHeldInVain && button->IsInteractable();
    });
}

}  // namespace dawn
