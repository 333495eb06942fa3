/*
 * Runs a card draw that is paid in chips: Play publishes the spending, lets GetRewardsPool draw
 * from the settings, and keeps the result in the saved table component as numbers into the list
 * that AllCards builds. OnTable turns those numbers back into cards. Grant hands out the chosen
 * card and empties the table, while ClearTable first offers what is left to the run's extra
 * rewards. SetEntity has to come before all of this, since it sets the settings and table
 * pointers.
 */
#include "game/roguelite/RogueliteGambling.h"

#include "engine/random/Picks.h"
#include "framework/core/TypeAlias.h"
#include "framework/entities/EntityRx.h"
#include "game/events/EventMessages.h"
#include "game/modules/WorkModule.h"
#include "game/roguelite/RogueliteEvent.h"
#include "game/roguelite/RogueliteMessages.h"

namespace dawn {

void RogueliteGamblingRewardRarityInfo::Describe(Fields& fields) {
    FIELDS(rarity);
    FIELD(baseWeight, AtLeast(0));
    FIELDS(reward, analyticsId);
}
void RogueliteGamblingRewardEffectInfo::Describe(Fields& fields) {
    FIELDS(baseWeight, addWeight, modWeight, module);
    FIELD(rarityRewards, AtLeast(1));
}
void RogueliteGamblingRewardGroupInfo::Describe(Fields& fields) {
    FIELDS(type);
    // An empty list would make weights.size() - 1 wrap around where GetRewardsPool picks the
    // weight for a card.
    FIELD(weights, AtLeast(1));
    FIELD(rewards, AtLeast(1));
}
void RogueliteGamblingSettings::Describe(Fields& fields) {
    FIELD(baseCost, AtLeast(1));
    FIELD(cardRollCount, AtLeast(1));
    FIELD(tutorialCardIndex, AtLeast(0));
    FIELDS(tutorialRewards);
    FIELD(rewardPool, AtLeast(1));
}

void RogueliteGamblingController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    settings = &e.Settings<RogueliteGamblingSettings>();
    table = &e.GetOrAddComponent<RogueliteTableStatus>();
    ServicesRegistry::Register(UntilDisabled(e), *this);
}

// Draws one of the list in any case: where nothing has a weight, all are alike.
template <class List, class Weight>
static const ElementOf<List>& Draw(const List& list, Weight weightOf) {
    // Negative weights count as zero. The list must have at least one entry, and the result refers
    // into it, so the list has to outlive the result.
    std::vector<float> weights;
    for (const auto& one : list) weights.push_back(std::max(weightOf(one), 0.0f));
    const int drawn = RandomIndexByWeight(weights);
    return list[drawn >= 0 ? static_cast<size_t>(drawn)
                           : static_cast<size_t>(Random::Engine().Int(0, static_cast<int>(list.size())))];
}

RogueliteGamblingResult RogueliteGamblingController::GetRewardsPool() const {
    // The fixed cards are returned unshuffled, so that tutorialCardIndex keeps meaning the same
    // one.
    if (isTutorial && !settings->tutorialRewards.empty()) return settings->tutorialRewards;
    int levels = 0;
    OrderedMap<RefContext, int> built;
    const ICenter* city = ICenter::Current();
    for (const ModuleController* module : city ? city->Modules() : std::vector<ModuleController*>()) {
        if (!module->IsBuilt() || !dynamic_cast<const IProductionModule*>(module)) continue;
        levels += module->Level();
        built.Set(module->RefContext(), module->Level());
    }
    // A skill that is at its last level helps nobody.
    const auto helps = [](const RewardInfo& reward) {
        return !reward.item || !reward.CreateReward()->Brings().IsNothing();
    };
    const auto weightOf = [&](const RogueliteGamblingRewardEffectInfo& effect) {
        // The first rarity stands for the whole effect. An effect whose module isn't built gets
        // zero too, yet Draw may still return it when every weight in the group is zero.
        if (!helps(effect.rarityRewards.front().reward)) return 0.0f;
        // With baseWeight 1, addWeight 2 and modWeight 1.5, level 2 gives 1 + 2 * 2.25 = 5.5.
        if (effect.module == RefContext::None) return effect.GetWeight(levels);
        const int* level = built.Find(effect.module);
        return level ? effect.GetWeight(*level) : 0.0f;
    };
    RogueliteGamblingResult cards;
    for (size_t i = 0; i < static_cast<size_t>(settings->cardRollCount); ++i) {
        // Cards past the end of the weights use the last one: with two weights, the third card
        // takes the second. Cards are drawn independently, so the same reward can come twice.
        const auto& group = Draw(settings->rewardPool,
                                 [i](const auto& one) { return one.weights[std::min(i, one.weights.size() - 1)]; });
        const auto& effect = Draw(group.rewards, weightOf);
        cards.push_back(
            Draw(effect.rarityRewards, [&](const auto& one) { return one.GetWeight(ModifierOf(group.type)); }));
    }
    // Group weights depend on the order of drawing, so without this a card's position would hint
    // at its group.
    Shuffle(cards);
    return cards;
}

// The order matters to saves, because the table stores indices into this list. With three tutorial
// cards, the first card of the pool is number 3. Inserting or moving entries in the settings
// changes what saved numbers mean.
std::vector<const RogueliteGamblingRewardRarityInfo*> RogueliteGamblingController::AllCards() const {
    std::vector<const RogueliteGamblingRewardRarityInfo*> all;
    for (const auto& card : settings->tutorialRewards) all.push_back(&card);
    for (const auto& group : settings->rewardPool) {
        for (const auto& effect : group.rewards) {
            for (const auto& card : effect.rarityRewards) all.push_back(&card);
        }
    }
    return all;
}

RogueliteGamblingResult RogueliteGamblingController::Play() {
    Message::Publish(EventChipsSpentMessage{ChipCost(), EventID::Roguelite});
    const RogueliteGamblingResult drawn = GetRewardsPool();
    const auto all = AllCards();
    table->cards.clear();
    for (const auto& card : drawn) {
        // The drawn cards are copies, so they are matched by content and not by address; of equal
        // ones the first is taken.
        const auto known = std::ranges::find_if(all, [&card](const auto* one) {
            return one->analyticsId == card.analyticsId && one->rarity == card.rarity &&
                   one->reward.RewardType() == card.reward.RewardType();
        });
        table->cards.push_back(static_cast<int32_t>(known - all.begin()));
    }
    return drawn;
}

RogueliteGamblingResult RogueliteGamblingController::OnTable() const {
    const auto all = AllCards();
    RogueliteGamblingResult cards;
    for (const int32_t number : table->cards) {
        // Saved numbers that don't fit the settings are skipped, so fewer cards may come back than
        // were stored.
        if (number >= 0 && static_cast<size_t>(number) < all.size()) cards.push_back(*all[static_cast<size_t>(number)]);
    }
    return cards;
}

void RogueliteGamblingController::ClearTable() {
    RogueliteGamblingResult cards = OnTable();
    // Highest rarity first, with table order kept among equals. any_of stops at the first card
    // that AddExtraReward accepts, so at most one is kept.
    std::ranges::stable_sort(cards, std::greater(), &RogueliteGamblingRewardRarityInfo::rarity);
    auto* run = GetEntity().MainController<RogueliteEventController>();
    (void)std::ranges::any_of(cards,
                              [run](const auto& card) { return run->AddExtraReward(*card.reward.CreateReward()); });
    table->cards.clear();
}

std::string RogueliteGamblingController::CheatRolls(int draws) const {
    OrderedMap<std::string, int> counts;
    for (int i = 0; i < draws; ++i) {
        for (const auto& card : GetRewardsPool()) {
            // Each card counts twice, under its rarity and under its id.
            for (const std::string& what : {NameOf(card.rarity), card.analyticsId}) ++counts[what];
        }
    }
    std::string lines = Format("{0} draws", draws);
    for (const auto& [what, count] : counts) lines += Format("\n{0}: {1}", what, count);
    return lines;
}

void RogueliteGamblingController::Grant(const RogueliteGamblingRewardRarityInfo& card, SceneObject* sender) {
    table->cards.clear();
    const auto reward = card.reward.CreateReward();
    // What belongs to the account waits until the player takes it home.
    if (!GetEntity().MainController<RogueliteEventController>()->AddExtraReward(*reward)) reward->Claim();
    // Runs also when the reward was only put aside. Just event skills get the sender.
    reward->OnAfterClaimed(card.reward.RewardType() == RewardType::EventSkill ? sender : nullptr);
}

// The group's first effect stands for all of them. The results are raw weights, not shares: with
// modifier 2, a common 10 and a rare 1 become 8 and 3. A group that isn't in the pool gives an
// empty list.
std::vector<float> RogueliteGamblingController::GetRarityWeights(EGamblingRewardGroup group, int modifier) const {
    std::vector<float> weights;
    const auto found = std::ranges::find(settings->rewardPool, group, &RogueliteGamblingRewardGroupInfo::type);
    if (found == settings->rewardPool.end()) return weights;
    for (const auto& rarity : found->rewards.front().rarityRewards) weights.push_back(rarity.GetWeight(modifier));
    return weights;
}

RogueliteGamblingResultAnalyticsMessage::RogueliteGamblingResultAnalyticsMessage(
    int bank, const RogueliteGamblingResult& drawn, const RogueliteGamblingRewardRarityInfo& chosen)
    : AnalyticsEvent("rogue_gamble_game", [&] {
          const auto card = [&drawn](size_t index) {
              // A missing card is reported with the defaults of the struct: an empty id and the
              // common rarity.
              return index < drawn.size() ? drawn[index] : RogueliteGamblingRewardRarityInfo();
          };
          return EventParameters{{"bank", bank},
                                 {"reward_1", card(0).analyticsId},
                                 {"reward_2", card(1).analyticsId},
                                 {"reward_3", card(2).analyticsId},
                                 {"rarity_1", NameOf(card(0).rarity)},
                                 {"rarity_2", NameOf(card(1).rarity)},
                                 {"rarity_3", NameOf(card(2).rarity)},
                                 {"reward_chosen", chosen.analyticsId},
                                 {"rarity_chosen", NameOf(chosen.rarity)}};
      }()) {}

void RegisterRogueliteGambling(Types& types) {
    types.Add<RogueliteGamblingSettings>(45003);
    types.Add<RogueliteGamblingController>(45002);
    types.Add<RogueliteTableStatus>(46120);
}

}  // namespace dawn
