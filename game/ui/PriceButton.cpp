#include "game/ui/PriceButton.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "engine/input/QuickTaps.h"
#include "framework/core/MessageService.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/input/Clicks.h"
#include "framework/localization/Tokens.h"
#include "framework/ui/popups/Notifications.h"
#include "game/resources/ResourceSkin.h"
#include "game/resources/WhatIsMissing.h"
#include "game/ui/ResourcePanels.h"

namespace dawn {

PriceInfo& PriceInfo::WithNotEnoughAction(Callback<void()> action, Callback<bool()> condition, Stream<Unit> changed) {
    onNotEnough = std::move(action);
    canTapWithoutEnough = std::move(condition);
    changes = std::move(changed);
    return *this;
}

static bool IsSold(Currency currency) {
    auto* store = ServicesRegistry::Get<IMiniInventory>();
    return store && store->CanShowMiniInventory(currency);
}

static bool IsHelpOffered(const ICurrencyInstance& price) {
    auto* several = dynamic_cast<const CurrencyInstance*>(&price);
    auto* last = several && !several->Currencies().empty() ? several->Currencies().back().get()
                                                           : dynamic_cast<const SingleCurrencyInstance*>(&price);
    return last && IsSold(last->type);
}

// Says only the first thing that is missing. The player reads it where nobody sells it to him.
static void AskForMissing(const ICurrencyInstance& price) {
    auto ask = [](const SingleCurrencyInstance& one) {
        if (one.CanSpend()) return false;
        if (auto* thing = dynamic_cast<const PriceItem*>(&one)) {
            const auto skin = thing->Skin();
            ShowNotification(skin->Icon(),
                             LocalizableText{"{price.missingThing}"}.Localize({Tokens::Name(skin->Name())}));
            return true;
        }
        const std::string why = WhyNeedsLargerStore(one);
        // Nobody sells here what another store would need.
        const bool isForElsewhere = one.Store() != Data(one.type);
        if (isForElsewhere || (!IsSold(one.type) && why.empty()))
            ShowNotification(Icon(one.type), why.empty() ? HowMuchIsMissing(one) : why);
        if (!isForElsewhere) Message::Publish(NotEnoughResourceMessage{one.type, one.amount});
        return true;
    };
    if (auto* one = dynamic_cast<const SingleCurrencyInstance*>(&price)) {
        ask(*one);
    } else if (auto* several = dynamic_cast<const CurrencyInstance*>(&price)) {
        std::ranges::any_of(several->Currencies(), [&](const auto& each) { return ask(*each); });
    }
}

PriceInfo& PriceInfo::WithHelp() {
    return WithNotEnoughAction([price = price] { AskForMissing(*price); });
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

static std::vector<PriceAmount> AmountsOf(const std::shared_ptr<const ICurrencyInstance>& price) {
    std::vector<PriceAmount> amounts;
    if (const auto one = std::dynamic_pointer_cast<const SingleCurrencyInstance>(price)) amounts.push_back({one});
    if (auto* several = dynamic_cast<const CurrencyInstance*>(price.get())) {
        for (const auto& one : several->Currencies()) amounts.push_back({one});
    }
    std::erase_if(amounts, [](const PriceAmount& one) { return !(one.price->amount > 0); });
    return amounts;
}

// Whether the panel around the button has a place of its own for the price, in a list perhaps.
static bool IsPriceBeside(const PriceButton& button) {
    const auto* panel = button.Owner().GetAbove<UIElementBase>();
    if (!panel) return false;
    auto isBeside = [&](const UIElementBase* part) {
        const auto* above = part->Owner().GetAbove<UIElementBase>();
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
    auto price = std::make_shared<PriceInfo>(shown);
    if (!price->onNotEnough && IsHelpOffered(*price->price)) price->WithHelp();
    info = price;
    if (prices && IsPriceBeside(*this)) prices->Hide();
    else if (prices) prices->ShowAll(AmountsOf(info->price));
    Refresh();
    isFollowing = false;
    info->price->CurrencyChangedSub().Subscribe(showing, [this] {
        Refresh();
        if (isFollowing && !isEnough) Message::Publish(MostRequiredCurrencyMessage{info->price});
    });
    isFollowing = true;
    info->changes.Subscribe(showing, [this] { Refresh(); });
    button->Owner().GetOrAdd<QuickTaps>().areTaken = TakesQuickTaps();
    Taps().Subscribe(showing, [this] { Tap(); });
    Message::Receive<MiniStoreClosedMessage>().Subscribe(showing, [this](const MiniStoreClosedMessage& closed) {
        if (std::exchange(isWaiting, false) && closed.isEnough && button->IsInteractable()) Tap();
    });
}

// The callbacks may show the button anew, or destroy it.
void PriceButton::Tap() {
    const auto sold = info;
    clicks.Emit();
    if (sold->brings && !sold->brings().OrSayWhyNot()) return OnNotEnough();
    if (sold->price->CanSpend()) {
        if (sold->chargePrice) sold->price->TrySpend(sold->context);
        if (sold->onSuccess) sold->onSuccess();
    } else {
        OnNotEnough();
        isWaiting = true;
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
    const bool canTap = isEnough || (hasOtherWay && (!info->canTapWithoutEnough || info->canTapWithoutEnough()));
    button->SetInteractable(!isBlocked && canTap);
}

Stream<Unit> PriceButton::Taps() { return button->Clicks(); }

void PriceButton::Describe(Fields& fields) { FIELDS(button, prices, skinSwitcher); }

Stream<Unit> StickyPriceButton::Taps() {
    button->State().Subscribe(showing, [this](ControlState state) {
        if (state != ControlState::Pressed) isHeldInVain = false;
    });
    return OnStickClickAsObservable(&button->Owner()).Where([this](Unit) {
        return !isHeldInVain && button->IsInteractable();
    });
}

}  // namespace dawn
