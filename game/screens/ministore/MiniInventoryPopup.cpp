/*
 * Draws a small shop for one currency and a panel for each pack it offers. The popup gets its
 * offers from MiniInventoryController and draws them anew after a purchase, a received item or a
 * change of mood. A panel chooses among buttons for money, a video or gems, and gives its pack
 * back to the same controller through SetReward and Buy. With a required amount the popup closes
 * once that is reached; with zero it has no goal and closes after a purchase. A scenario trigger
 * at the end watches for the popup and compares its mode.
 */
#include "game/screens/ministore/MiniInventoryPopup.h"

#include "engine/base/Fields.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Layout.h"
#include "framework/core/MessageService.h"
#include "framework/localization/Tokens.h"
#include "framework/scenarios/ScenarioStep.h"
#include "framework/ui/GiveWay.h"
#include "framework/ui/Screens.h"
#include "framework/ui/UiManager.h"
#include "game/inventory/InventoryService.h"
#include "game/ministore/MiniStoreScreenIds.h"
#include "game/modes/BattleScreenIds.h"
#include "game/modules/Center.h"
#include "game/resources/WhatIsMissing.h"
#include "game/screens/store/TimeSkipScreens.h"
#include "game/survivors/Happiness.h"

namespace dawn {

// ---- a pack ----

static void Take(const ProductPanelInfo& product) {
    // Buy takes no pack, so SetReward has to come first to tell the controller which one is meant.
    MiniInventoryController::Get()->SetReward(product);
    MiniInventoryController::Get()->Buy();
}

namespace {
// Gives the pack once its video has succeeded. It keeps its own copy of the pack, for the button
// holds the handler longer than the OnShow call that made it. After a success it reports itself
// unavailable, and another video needs a new handler, which the panel makes the next time it is
// shown.
class MiniInventoryAdsHandler : public IRewardedAdHandler {
public:
    explicit MiniInventoryAdsHandler(ProductPanelInfo product) : product(std::move(product)) {}
    dawn::AdSource AdSource() const override { return AdSource::MiniInventory; }
    bool IsAvailable() const override { return !isUsed; }
    Gain Brings() const override { return product.Brings(); }
    void OnSuccess() override {
        // Set before Take, so that whatever reacts to the purchase already finds this handler used
        // up.
        isUsed = true;
        Take(product);
    }

private:
    const ProductPanelInfo product;
    bool isUsed = false;
};
}  // namespace

void MiniInventoryProductPanel::OnShow(const ProductPanelInfo& product) {
    const auto text = [](const char* key, auto... tokens) { return LocalizableText{key}.Localize({tokens...}); };
    icon.LoadImmediate(product.icon);
    As<Behaviour>(icon.image.Get())->Owner().GetOrAdd<LayoutElement>().preferred = product.iconSize;
    // Packs in stock win over the number a pack consists of. With 2 owned the counter says ×2;
    // with none owned and a rewardParentNumber of 3 it says ×3, and the reward is worded as so
    // much for each. A single owned pack still shows ×1, while its reward reads as a plain "+"
    // amount.
    const int owned = product.numberOfProductAvailable;
    const int count = owned > 0 ? owned : product.rewardParentNumber;
    const std::string amount = product.reward.amount.ToStatFormat();
    rewardText->SetText(count > 1 ? text("{ministore.each}", Tokens::Amount(amount)) : "+" + amount);
    counter->Owner().SetActive(owned > 0 || count > 1);
    counter->SetText(Format("×{0}", count));
    const char* howMany = product.isAds ? "{event.videosLeft}" : "{ministore.left}";
    // A positive limit is shown as a number, and its words differ for videos. Only exactly 0
    // counts as gone below; a negative limit shows no number and leaves the pack obtainable.
    limitText->SetText(product.limit > 0 ? text(howMany, Tokens::Amount(product.limit)) : product.Brings().Why());
    // Owned packs are never charged for: with owned at 1, a pack that has a money price still gets
    // the plain button and loses its discount mark.
    const bool isGone = product.limit == 0, isForMoney = product.priceIAP && owned == 0,
               isForAds = product.isAds && !isGone;
    discountMark->SetActive(product.isDiscount && owned == 0);
    unavailableText->Owner().SetActive(isGone);

    if (isForMoney) {
        // A click only names the pack here. Unlike Take, it does not call Buy, since the payment
        // runs through the purchase button.
        purchaseButton->button->Clicks().Subscribe(showing,
                                                   [product] { MiniInventoryController::Get()->SetReward(product); });
        purchaseButton->Show(product.priceIAP.Get());
    } else {
        purchaseButton->Hide(TransitionMode::Force);
    }
    // Taken before the ads button is shown, because showing it can settle a video at once and run
    // OnShow again for this same panel. The token belongs to the earlier showing, so the outer
    // call stops below and does not draw the old pack over the new one.
    const CancellationToken thisTime(showing);
    if (isForAds) adsButton->Show(std::make_shared<MiniInventoryAdsHandler>(product));
    else adsButton->Hide(TransitionMode::Force);
    if (thisTime.IsCancelled()) return;  // a video was paid, and the list is filled anew
    if (isForMoney || isForAds || isGone) return button->Hide(TransitionMode::Force);
    // One button serves three cases through its price. With 2 owned and a priceHard of 50 the
    // price is 0 and the text says "use"; with none owned it is 50 and the text stays empty; with
    // none owned and a priceHard of 0 it is offered as free. The last and the first share the look
    // of useButton.
    const BigNumber price = owned > 0 ? BigNumber::Zero : product.priceHard;
    button->Show(PriceInfo(SingleCurrencyInstance(Currency::Gems, price), [product] {
                     Take(product);
                 }).WithGain([product] {
                       return product.Brings();
                   }).WithNotEnoughAction([price] {
        // The popup is given the whole price, not the part that is lacking.
        UiManager::Get().ShowUiElement(UiElementInfo::Of<NotEnoughGemsPopup>(), price.AsInt(), {.force = true});
    }));
    (price > 0 ? priceButton : useButton).Apply(button->button->Owner());
    button->button->SetText(owned > 0 ? text("{ministore.use}") : price > 0 ? "" : text("{ministore.free}"));
}

void MiniInventoryProductPanel::Describe(Fields& fields) {
    FIELDS(icon, rewardText, counter, limitText, discountMark, button, purchaseButton, adsButton, unavailableText,
           priceButton, useButton);
}

// ---- the store ----

void MiniInventoryPopup::OnShow(const MiniInventoryResourceInfo& info) {
    resourceIcon.LoadImmediate(Icon(info.currency));
    MiniInventoryController& store = *MiniInventoryController::Get();
    const MiniStoreOffers offers = store.GetOffers(info.currency);
    mode = offers.mode;
    // Leaves before anything is subscribed, but after mode is set, so CurrentMode is already right
    // for this opening.
    if (IsEnough()) return Hide();
    UpdateView(false);
    store.OnBought().Subscribe(showing, [this] {
        // With 100 required and 60 in hand, a pack of 30 leaves the popup open and moves the bar
        // from 0.6 to 0.9; another 30 closes it.
        if (IsEnough() || Context().Get<MiniInventoryResourceInfo>().requiredResource == 0) Hide();
        else UpdateView(true);
    });
    Message::Receive<InventoryItemReceivedMessage>().Subscribe(showing, [this] { UpdateView(false); });
    // Whatever has covered it: the town goes on working meanwhile.
    Data(info.currency)->Amount().Changes().Subscribe(showing, [this] {
        if (IsEnough()) Hide();
        else ShowAmount(true);
    });
    // What boxes of supplies hold follows the town's mood.
    if (const auto* mood = HappyController::Current(); mood && mode == MiniStoreMode::SupplyBoxes)
        mood->HappyData().Changes().Subscribe(showing, [this] { UpdateView(false); });
    store.OnShow(offers, info.requiredResource);
    // Whoever was tapping a price buys nothing by accident.
    CanvasGroup& group = products->Owner().GetOrAdd<CanvasGroup>();
    // The packs ignore taps for 0.8 seconds of unscaled time, so a paused or slowed game does not
    // prolong the wait. The timer hangs on showing: if the popup closes earlier, the next OnShow
    // starts the wait afresh.
    group.interactable = false;
    Frame::Get().After(showing, 0.8f, [&group] { group.interactable = true; }, TimeKind::Unscaled);
}

// Zero required means that no goal was given, so it never counts as enough. The goal itself is
// included: 50 of 50 is enough.
bool MiniInventoryPopup::IsEnough() const {
    const auto info = Context().Get<MiniInventoryResourceInfo>();
    return info.requiredResource > 0 && Data(info.currency)->Amount() >= info.requiredResource;
}

void MiniInventoryPopup::ShowAmount(bool isAnimated) {
    const auto info = Context().Get<MiniInventoryResourceInfo>();
    const BigNumber current = Data(info.currency)->Amount();
    const bool isKnown = info.requiredResource > 0;
    progressBar->Owner().SetActive(isKnown);
    resourceAmount->SetText(
        isKnown ? Format("{0} / {1}", ShownBeside(current, info.requiredResource), info.requiredResource)
                : WholePieces(current).ToString());
    // The division happens only with a goal above zero. 30 of 120 gives 0.25, and anything beyond
    // the goal stays at 1.
    if (isKnown) progressBar->SetValue(Clamp01(current.AsFloat() / info.requiredResource.AsFloat()), isAnimated);
}

// Asks the controller for the offers again instead of keeping those from OnShow, because stock and
// limits may have changed since.
void MiniInventoryPopup::UpdateView(bool isAnimated) {
    const auto info = Context().Get<MiniInventoryResourceInfo>();
    const MiniStoreOffers offers = MiniInventoryController::Get()->GetOffers(info.currency);
    titleText->SetText(offers.title);
    ShowAmount(isAnimated);
    // Four packs stand two by two; any other number goes in rows of three, so five make three and
    // two.
    if (auto* grid = products->Owner().Get<LayoutGroup>()) grid->columns = offers.products.size() == 4 ? 2 : 3;
    products->ShowAll(offers.products);
    const auto event = ICenter::Current() ? ICenter::Current()->EventId() : std::nullopt;
    skinSwitcher->ActivateSkin(event ? static_cast<int>(*event) + 1 : 0);
}

void MiniInventoryPopup::Describe(Fields& fields) {
    FIELDS(titleText, resourceIcon, resourceAmount, progressBar, products, skinSwitcher);
}

void MiniInventoryCardLevelPopup::OnShow(const MiniInventoryResourceInfo& info) {
    MiniInventoryPopup::OnShow(info);
    // The way to battles is offered only if that screen exists and there is a current centre.
    battlerButton->Owner().SetActive(HasScreen(Screens::BattleMapScreen) && ICenter::Current());
    battlerButton->Clicks().Subscribe(
        showing, [] { GoThere([] { UiManager::Get().ShowUiElement(Screens::BattleMapScreen); }); });
}
void MiniInventoryCardLevelPopup::Describe(Fields& fields) {
    MiniInventoryPopup::Describe(fields);
    FIELDS(battlerButton);
}

// Waits until the small store opens for something.
struct MiniInventoryOpenedTrigger : ScenarioTrigger {
    // Hears of every element that is shown and picks out the store by its type, so the card level
    // popup, which derives from it, counts as well. Only the mode decides between them.
    void OnEnable(Entity*) override {
        UiManager::Get().OnAfterShow().Subscribe(enabled, [this](const auto& element) {
            const auto* store = dynamic_cast<const MiniInventoryPopup*>(&*element);
            if (store && store->CurrentMode() == targetMode) InvokeOnTrigger();
        });
    }
    void Describe(Fields& fields) override { FIELDS(targetMode); }
    MiniStoreMode targetMode = MiniStoreMode::Water;
};

void RegisterMiniStoreScreens(Types& types) {
    types.Add<MiniInventoryOpenedTrigger>();
    AddScreen<MiniInventoryPopup>(types, Screens::MiniInventoryPopup);
    AddScreen<MiniInventoryCardLevelPopup>(types, Screens::MiniInventoryCardLevelPopup);
}

}  // namespace dawn
