/*
 * Carries out rewards: grants what they hold, says which pictures fly where, and enters them in
 * summaries. Cards go through the collection service, currencies through the amount's own Grant or
 * straight into the store of one city. Claim and the display calls share state: for a whole hero,
 * ClaimedSkin and AddToSummary read a flag that Claim sets, so they should be asked afterwards.
 */
#include "game/rewards/Reward.h"

#include "engine/random/Picks.h"
#include "engine/scene/SceneObject.h"
#include "framework/core/MessageService.h"
#include "framework/ui/UiManager.h"
#include "game/cards/interface/HeroScreenIds.h"
#include "game/resources/Payments.h"
#include "game/rewards/HeroGift.h"
#include "game/rewards/RewardSummary.h"

namespace dawn {

namespace {

// Throws instead of returning null, so callers use the result unchecked.
ICardCollectionForRewards& Cards() {
    auto* cards = ServicesRegistry::Get<ICardCollectionForRewards>();
    if (!cards) throw InvalidOperation("there is no card collection");
    return *cards;
}

// Narrows the ids open to rolling down to one rarity and skips ids without a card. The list may be
// empty.
std::vector<CardID> CardsToRoll(CardRarity rarity) {
    ICardCollectionForRewards& cards = Cards();
    std::vector<CardID> found;
    for (CardID id : cards.AvailableToRoll()) {
        const ICard* card = cards.GetCard(id);
        if (card && card->Rarity() == rarity) found.push_back(id);
    }
    return found;
}

// Whatever is not Rare counts as Epic, as in CardRarityUiConfig::Get. A third rarity would need a
// case in both.
Currency CurrencyOf(CardRarity rarity) { return rarity == CardRarity::Rare ? Currency::CardRare : Currency::CardEpic; }

// The amount goes in twice, as text for lists and as a number for the flight;
// FullCardReward::ClaimedSkin changes only the number.
RewardClaimedSkin SkinOfShards(CardRarity rarity, CardID id, int amount) {
    return {.targetType = TargetType::Cards,
            .rewardInfo = std::make_shared<CardRewardInfo>(rarity, id, std::to_string(amount)),
            .amount = amount};
}

}  // namespace

// Each call draws anew. Whoever needs the same hero later has to keep the id, as RewardInfo does
// in rolledCard.
CardID RollCard(CardRarity rarity) { return RandomElement(CardsToRoll(rarity)); }

// ---- what flies ----

TargetType ToTargetType(Currency currency) {
    switch (currency) {
        case Currency::Water: return TargetType::Water;
        case Currency::Oil:
        case Currency::OilDontPick: {
            // Only cities that make oil show how much there is.
            auto* city = ServicesRegistry::Get<IProductionResources>();
            // Having no city service counts the same as a city without oil.
            return city && city->FindResource(Currency::Oil) ? TargetType::Oil : TargetType::Other;
        }
        case Currency::Gems: return TargetType::Gems;
        case Currency::VarnhollowCup: return TargetType::EverQuestResource;
        case Currency::EventChipResource: return TargetType::Event1Chips;
        case Currency::ArmyMoto: return TargetType::ArmyMoto;
        case Currency::ArmyCars: return TargetType::ArmyCars;
        case Currency::ArmyTrucks: return TargetType::ArmyTrucks;
        case Currency::Gears: return TargetType::Gears;
        case Currency::MergeTwoEnergy: return TargetType::MergeTwoEnergy;
        case Currency::DailyQuestsCoin:
        case Currency::WeeklyQuestsCoin: return TargetType::DailyQuestsCoin;
        case Currency::BattlePassPoints: return TargetType::BattlePassExp;
        case Currency::KeyChestLegendary:
        case Currency::KeyChestEpic: return TargetType::Inventory;
        default: break;
    }
    // Reached by whatever the switch did not settle. The range compares ids by number, so
    // renumbering Currency would change where things fly.
    bool isKept = IsBetween(currency, 51, 62) || IsWaterSkip(currency) || IsOilSkip(currency) ||
                  IsNitraSkip(currency) || IsLuckyBox(currency);
    return isKept ? TargetType::Inventory : TargetType::Other;
}

RewardClaimedSkin ClaimedSkinOf(const SingleCurrencyInstance& amount) {
    return {.targetType = ToTargetType(amount.type), .sprite = Icon(amount.type), .amount = amount.amount};
}

RewardsClaimedMessage::RewardsClaimedMessage(SceneObject* sender, RewardClaimedSkins rewards, bool instantShow)
    : BaseContextMessage(sender), rewards(std::move(rewards)), instantShow(instantShow) {}

// Takes whatever the derived class's ClaimedSkin returns at this moment, so it belongs after
// Claim.
void IReward::OnAfterClaimed(SceneObject* sender) { Message::Publish(RewardsClaimedMessage(sender, ClaimedSkin())); }

// ---- currencies ----

void ResourceReward::AddToSummary(RewardSummary& summary) const { summary.Add(reward.type, reward.amount); }

void CenterLocalResourceReward::Claim(CurrencyAddContext context) {
    ICurrencyData* store = center.GetStore(reward.type);
    if (!store) return;
    // The store is filled directly and not by Grant, so the currency is entered here, before the
    // context is moved away.
    context.SetCurrency(reward.type);
    store->Add(reward.amount, std::move(context));
}

void CenterLocalResourceReward::OnAfterClaimed(SceneObject* sender) {
    // Without a store or a skin there is nothing to fly, and no message goes out at all.
    if (!ClaimedSkin().empty()) IReward::OnAfterClaimed(sender);
}

RewardClaimedSkins CenterLocalResourceReward::ClaimedSkin() const {
    const ResourceSkin* skin = center.GetResourceSkin(reward.type);
    // The store is checked as well as the skin, so that nothing flies for an amount that Claim did
    // not add.
    if (!skin || !center.GetStore(reward.type)) return {};
    return {{.targetType = ToTargetType(reward.type), .sprite = skin->Icon(), .amount = reward.amount}};
}

// ---- cards ----

void CardReward::RollCards() {
    // Draws from the full list each time, so a hero may come up twice: an amount of 3 can give A,
    // A, B, and Claim then adds two shards to A. Without candidates the list stays empty, though
    // the amount is kept.
    types.clear();
    const std::vector<CardID> candidates = CardsToRoll(rarity);
    for (int i = 0; i < amount && !candidates.empty(); ++i) types.push_back(RandomElement(candidates));
}

Currency CardReward::RewardId() const { return CurrencyOf(rarity); }

void CardReward::Modify(float factor) {
    // Random cards need one entry per shard, so a new amount means a new draw: 4 times 1.5 makes 6
    // fresh cards, and whatever Types() gave before is outdated. A chosen hero stays, and only his
    // number changes.
    amount = RoundToInt(static_cast<float>(amount) * factor);
    if (!singleCardMode) RollCards();
}

void CardReward::Claim(CurrencyAddContext context) {
    for (CardID id : types) {
        // In single card mode the one id gets the whole amount; otherwise each entry stands for
        // one shard. Ids without a card are passed over.
        if (ICard* card = Cards().GetCard(id)) card->AddShards(singleCardMode ? amount : 1, context);
    }
}

RewardClaimedSkins CardReward::ClaimedSkin() const {
    RewardClaimedSkins skins;
    for (CardID id : types) skins.push_back(SkinOfShards(rarity, id, singleCardMode ? amount : 1));
    return skins;
}

void CardReward::AddToSummary(RewardSummary& summary) const {
    for (CardID id : types) summary.Add(id, singleCardMode ? amount : 1);
}

FullCardReward::FullCardReward(CardRarity rarity) : FullCardReward(rarity, RollCard(rarity)) {}

Currency FullCardReward::RewardId() const { return CurrencyOf(rarity); }

bool GiveHero(ICard& hero, const CurrencyAddContext& context) {
    if (hero.IsUnlocked()) {
        hero.AddShards(Cards().FullCharacterToShards(), context);
        return false;
    }
    // Read before the star level goes up, because that takes shards. The difference is then put
    // back: with 30 collected and 10 left, 20 return. They are no new gain, hence the Ignore
    // context.
    const int collected = hero.Shards();
    hero.StarLevelUp();  // which takes the price of joining
    hero.AddShards(collected - hero.Shards(), CurrencyAddContext::Ignore());
    Message::Publish(EarnedMessage{});
    return true;
}

// The panel may have to wait and gets the hero by address, so the card must live until it is
// shown.
void IntroduceHero(ICard& hero) {
    UiManager::Get().ShowUiElement(Screens::NewHeroStatePanel, &hero,
                                   {.force = true, .persistent = true, .condition = [] {
                                        return !UiManager::Get().IsShowing(Screens::NewHeroStatePanel);
                                    }});
}

void FullCardReward::Claim(CurrencyAddContext context) {
    ICard* hero = Cards().GetCard(card);
    // Leaves early when there is no such card or when the hero was there already and got shards.
    // The flag therefore means that he joined through this very reward, and a second Claim does
    // not clear it.
    if (!hero || !GiveHero(*hero, context)) return;
    hasBeenUnlocked = true;
    IntroduceHero(*hero);
}

RewardClaimedSkins FullCardReward::ClaimedSkin() const {
    RewardClaimedSkin skin = SkinOfShards(rarity, card, Cards().FullCharacterToShards());
    if (hasBeenUnlocked) skin.rewardInfo = std::make_shared<FullCardRewardInfo>(rarity, card);
    // One picture flies either way. How many shards it stands for is told only by the text in
    // rewardInfo.
    skin.amount = 1;
    return {skin};
}

void FullCardReward::AddToSummary(RewardSummary& summary) const {
    const ICard* hero = Cards().GetCard(card);
    // After Claim the hero is unlocked in both cases, and only the flag tells whether he is new. A
    // hero who has not joined yet, or whose card is not found, is entered as a full card.
    const bool wasThereAlready = hero && hero->IsUnlocked() && !hasBeenUnlocked;
    if (wasThereAlready) summary.Add(card, Cards().FullCharacterToShards());
    else summary.AddFullCard(card, 1);
}

}  // namespace dawn
