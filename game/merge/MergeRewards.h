#pragma once

#include "game/inventory/InventoryItems.h"
#include "game/merge/Elements.h"
#include "game/resources/PriceItem.h"

// Things of the board that the rest of the game gives or asks for.
namespace dawn {

// Shows such a thing elsewhere in the game, and leads to the board.
class MergeTwoRewardInfo : public IRewardInfo {
public:
    MergeTwoRewardInfo(ElementModel& element, std::string amount) : element(&element), amount(std::move(amount)) {}

    bool virodaDesc = true;  // true for those who haven't seen the board

    SpriteSource Icon() const override { return element->IconSource(); }
    std::string Name() const override { return element->Name(); }
    std::string Description(const TokenList& tokens = {}) const override;
    Callback<void()> RedirectAction() const override;
    std::string Amount() const override { return amount; }

private:
    const Handle<ElementModel> element;
    const std::string amount;
};

// Gives a thing that waits beside the board until the player takes it.
class MergeTwoReward : public IReward {
public:
    MergeTwoReward(ElementModel* element, BigNumber amount) : element(element), amount(amount) {}

    Currency RewardId() const override { return Currency::MergeTwoItem; }
    BigNumber RewardAmount() const override { return amount; }
    void Claim(CurrencyAddContext context = {}) override;
    RewardClaimedSkins ClaimedSkin() const override;

private:
    const Handle<ElementModel> element;  // none for a thing that there isn't: then it gives nothing
    const BigNumber amount;
};

// Shows things of the board in the inventory until the player takes them.
class MergeTwoInventoryItem : public IInventoryItem {
public:
    explicit MergeTwoInventoryItem(ElementModel& element)
        : IInventoryItem(Currency::MergeTwoItem, 44), element(&element) {}
    BigNumber Amount() const override;
    std::shared_ptr<IRewardInfo> RewardInfo() const override {
        return std::make_shared<MergeTwoRewardInfo>(*element, Amount().ToString());
    }

private:
    const Handle<ElementModel> element;
};

// Asks for such a thing on the board, outside of bubbles. The automated player needs none.
class MergeTwoCurrencyInstance : public PriceItem {
public:
    explicit MergeTwoCurrencyInstance(ElementModel* element) : PriceItem(Currency::MergeTwoItem, 1), element(element) {}

    ElementModel* Model() const { return element.Get(); }
    std::shared_ptr<const IResourceSkin> Skin() const override;
    Stream<Unit> CurrencyChangedSub() const override;
    bool CanSpend() const override;
    void Spend(CurrencySpendContext context) const override;

private:
    const Handle<ElementModel> element;  // none for a thing that there isn't: then it costs nothing
};

// Gives a thing of the board a name by which all content can give it and ask for it:
//
//     MergeTwoItem: { Crowbar: { element: ["BuilderTools", 2] } }
//
//     reward: { item: "Crowbar", amount: 2 },   requiredItem: "Crowbar"
class MergeTwoItem : public Asset, public IRewardItem, public IPriceItem {
public:
    ElementInfoConfig element;

    // Gives none before the board is there.
    ElementModel* Model() const;

    dawn::RewardType RewardType() const override { return dawn::RewardType::MergeTwo; }
    std::shared_ptr<IReward> CreateReward(int amount, bool silent) const override;
    std::shared_ptr<IRewardInfo> AsRewardInfo(int amount) const override;
    std::shared_ptr<const PriceItem> AsPrice() const override {
        return std::make_shared<MergeTwoCurrencyInstance>(Model());
    }
    void Describe(Fields& fields) override { FIELDS(element); }
};

}  // namespace dawn
