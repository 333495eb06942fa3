#pragma once

#include "engine/canvas/Controls.h"
#include "framework/assets/SpriteLoader.h"
#include "framework/ui/lists/PanelsLayout.h"
#include "framework/ui/skins/SkinSwitcher.h"
#include "game/resources/PriceItem.h"

namespace dawn {

// A button whose click leads somewhere: screens block it while something else goes on. All of the game's own are
// PriceButtons; this is for one of another kind.
class IResourceButton {
public:
    virtual ~IResourceButton() = default;
    virtual bool IsBlocked() const = 0;
    virtual void SetBlocked(bool blocked) = 0;
    virtual Stream<Unit> OnClick() = 0;
};

// Said to a PriceInfo whose tap calls what takes the price itself, as each TryUpgrade() does. Without it the button
// pays, and then calls what only gives.
constexpr bool PaidByController = false;

// What a PriceButton sells:
//
//     buyButton->Show(PriceInfo(price, [this] { GiveTheChest(); })
//                         .WithSpendContext(CurrencySpendContext::Store("chest"))
//                         .WithHelp());
struct PriceInfo {
    PriceInfo() = default;
    // `price` is one amount or several.
    template <std::derived_from<ICurrencyInstance> Price>
    PriceInfo(Price price, Callback<void()> onSuccess, bool chargePrice = true)
        : price(std::make_shared<Price>(std::move(price))), onSuccess(std::move(onSuccess)), chargePrice(chargePrice) {}

    // Sets what a tap does while the price can't be paid, and whether there may be one. Without this, there is none.
    PriceInfo& WithNotEnoughAction(Callback<void()> action, Callback<bool()> condition = {});
    // Lets a tap that can't be paid lead to the small store. It must sell that part of the price, or there is no tap.
    enum class Part { Last, FirstMissing };
    PriceInfo& WithHelp(Part sold = Part::Last);
    // Sets what is asked before anything is paid, and before a tap leads to the small store.
    PriceInfo& WithGain(Callback<Gain()> brings);
    PriceInfo& WithSpendContext(CurrencySpendContext spent);

    std::shared_ptr<const ICurrencyInstance> price;
    Callback<void()> onSuccess, onNotEnough;
    Callback<bool()> canTapWithoutEnough;
    Callback<Gain()> brings;
    CurrencySpendContext context;
    bool chargePrice = true;
};

// A price can't be paid, and the player wants it. The small store answers.
struct NotEnoughResourceMessage {
    Currency currency;
    BigNumber required;
};

// The small store that sells what is missing, without leaving the screen.
class IMiniInventory {
public:
    virtual ~IMiniInventory() = default;
    virtual bool CanShowMiniInventory(Currency currency) const = 0;
    // Tells when that may be answered in another way than before.
    virtual Stream<Unit> OnGoodsChanged() const = 0;
};

// Somebody looks at something and got currency, but still can't pay for it.
struct MostRequiredCurrencyMessage {
    std::shared_ptr<const ICurrencyInstance> price;
};

// One amount of a price, red while there is too little.
struct PriceAmount {
    std::shared_ptr<const SingleCurrencyInstance> price;

    // Gives the thing that is asked for, where it is no currency.
    std::shared_ptr<const PriceItem> Item() const { return std::dynamic_pointer_cast<const PriceItem>(price); }
};
class PricePanel : public UIElement<PriceAmount> {
public:
    SpriteLoader icon;
    Handle<Label> amount;

    void Describe(Fields& fields) override;

protected:
    void OnShow(const PriceAmount& shown) override;
};

// Pays on a tap, and says the price unless a panel beside it does. It is on while the price can be paid, and else only
// where its owner lets a tap lead somewhere. Skin 1: not enough.
class PriceButton : public UIElement<PriceInfo>, public IResourceButton {
public:
    Handle<Button> button;
    Handle<PanelsLayout<PricePanel>> prices;
    Handle<SkinSwitcher> skinSwitcher;

    bool IsBlocked() const override { return isBlocked; }
    void SetBlocked(bool blocked) override;
    // Tells of each tap, whether it could be paid or not.
    Stream<Unit> OnClick() override { return clicks.Stream(); }

    void Describe(Fields& fields) override;

protected:
    void OnShow(const PriceInfo& info) override;
    void OnHide() override { isEnough = false; }
    virtual Stream<Unit> Taps();
    // Whether each click of a double-click buys.
    virtual bool TakesQuickTaps() const { return false; }
    // Called when a tap, or the next one, can't be paid or would bring nothing.
    virtual void OnNotEnough() {}

private:
    void Refresh();
    void Tap();

    std::shared_ptr<const PriceInfo> info;
    bool isEnough = false, isBlocked = false;
    bool isFollowing = false;  // true once it hears of changes, and not of what stands already
    Subject<Unit> clicks;
};

// Buys again and again while it is held, faster and faster.
class StickyPriceButton : public PriceButton {
protected:
    Stream<Unit> Taps() override;
    bool TakesQuickTaps() const override { return true; }
    void OnNotEnough() override { isHeldInVain = true; }

private:
    bool isHeldInVain = false;
};

}  // namespace dawn
