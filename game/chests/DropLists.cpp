/*
 * Draws rewards by weight from lists and works out their chances in advance. Roll repeats each
 * list through RollOnce, which copies the list's weights, lets the modifiers stop the roll or
 * change the weights in order, and then draws one place. Counters and exclusion pools lie in
 * RollsStatus by tag, so lists with the same tag share them, and SetEntity must run before
 * anything is rolled. The const methods apply the same rules without moving a counter.
 */
#include "game/chests/DropLists.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "engine/random/Random.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/entities/EntityRx.h"
#include "game/cards/CharacterCardCollection.h"

namespace dawn {

namespace {

std::vector<int> WeightsOf(const DropListConfig& list) {
    std::vector<int> weights;
    for (const WeightReward& reward : list.rewards) weights.push_back(reward.weight);
    return weights;
}

// Whom the player's own city needs counts as one of an early city, wherever the chest is opened.
int CityOf(CardID hero, int defaultCity) {
    const auto* places = ServicesRegistry::Get<IHeroPlaces>();
    const int city = places && !places->IsNeededAtHome(hero) ? places->CenterOf(hero) : 0;
    return city > 0 ? city : defaultCity;
}

// The share of a hero's weight that is left: the later his city, the less.
float ShareByCity(CardID hero, const RollModifier& rule) {
    auto* places = ServicesRegistry::Get<IHeroPlaces>();
    int playerCity = places ? places->LastUnlockedCenterNumber() - 1 : 0;
    // With playerCity 1 and offset 4, a hero of city 1 keeps 4/4 of his weight, one of city 2
    // keeps 3/4, and from city 5 on nothing is left. The clamp keeps heroes of earlier cities from
    // gaining weight.
    float ahead = static_cast<float>(playerCity + rule.offset - CityOf(hero, rule.defaultCity));
    return Clamp01(ahead / static_cast<float>(std::max(rule.offset, 1)));
}

// Place i of weights belongs to list.rewards[i], so an excluded reward gets 0 and is not removed.
// Each rule works on what the one before it left.
void ModifyWeights(const DropListConfig& list, const RollModifier& rule, std::vector<int>& weights) {
    for (size_t i = 0; i < weights.size(); ++i) {
        const RewardInfo& reward = list.rewards[i].reward;
        if (reward.card == CardID::None) continue;
        if (rule.modifier == RollModifyType::ReducingWeightHeroesByCity) {
            weights[i] = ToInt(ShareByCity(reward.card, rule) * static_cast<float>(weights[i]));
        } else if (rule.modifier == RollModifyType::ExcludeNotOpenCards) {
            if (std::ranges::count(rule.heroes, reward.card) && !FindHero(reward.card).IsUnlocked()) weights[i] = 0;
        }
    }
}

// -1 when there is nothing to draw.
int DrawByWeight(const std::vector<int>& weights) {
    int sum = std::accumulate(weights.begin(), weights.end(), 0);
    if (sum <= 0) return -1;
    // With weights 1, 0, 3 the sum is 4: a 0 gives place 0, and 1 to 3 give place 2. A weight of 0
    // is passed over, since subtracting it leaves rest at 0 or more. The loop does not check for
    // the end of the weights; it relies on rest starting below sum.
    int rest = Random::Picks().Int(0, sum);
    int place = 0;
    while ((rest -= weights[static_cast<size_t>(place)]) >= 0) ++place;
    return place;
}

}  // namespace

bool DropListConfig::IsRare() const {
    return std::ranges::any_of(modifiers, [](const RollModifier& rule) {
        return rule.modifier == RollModifyType::OneForCount && rule.oneForCount > 1;
    });
}

// ---- rolling ----

void RollsMechanicController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    status = &e.GetOrAddComponent<RollsStatus>();
    ServicesRegistry::Register(UntilDisabled(e), *this);
}

std::vector<RewardInfo> RollsMechanicController::Roll(const DropsCollection& drops) {
    std::vector<RewardInfo> drawn;
    for (const RepeatedDropList& repeated : drops) {
        for (int i = 0; i < repeated.repeatCount && repeated.dropList; ++i) RollOnce(*repeated.dropList, drawn);
    }
    return drawn;
}

void RollsMechanicController::RollOnce(const DropListConfig& list, std::vector<RewardInfo>& drawn) {
    std::vector<int> weights = WeightsOf(list);
    for (const RollModifier& rule : list.modifiers) {
        // An unmet count ends the whole roll, so the counters of later rules do not move. Behind a
        // rule of one in 20, the next counter goes up once in 20 rolls.
        if (rule.modifier == RollModifyType::OneForCount && !CountReaches(rule)) return;
        ModifyWeights(list, rule, weights);
    }
    int place = list.exclusionPoolTag.empty() ? DrawByWeight(weights) : DrawOnce(list, std::move(weights));
    if (place >= 0) drawn.push_back(list.rewards[static_cast<size_t>(place)].reward);
}

bool RollsMechanicController::CountReaches(const RollModifier& rule) {
    // With oneForCount 3, two rolls fail, the third passes and the count starts over. Lists that
    // share the tag move the same count, even when their limits differ.
    if (++status->openCount[rule.oneForCountTag] < rule.oneForCount) return false;
    status->openCount.Remove(rule.oneForCountTag);
    return true;
}

int RollsMechanicController::DrawOnce(const DropListConfig& list, std::vector<int> weights) {
    std::vector<int> left = weights;
    for (uint16_t place : status->exclusionPool[list.exclusionPoolTag]) {
        // The pool can hold a place beyond this list's end, when the list has become shorter or a
        // longer one shares the tag.
        if (place < left.size()) left[place] = 0;
    }
    // Rewards whose weight is 0 do not keep a round open. Once the rest are drawn, the pool is
    // emptied and this same draw starts the next round with full weights.
    if (std::ranges::none_of(left, [](int weight) { return weight > 0; })) {
        status->exclusionPool.Remove(list.exclusionPoolTag);
        left = std::move(weights);
    }
    int place = DrawByWeight(left);
    if (place >= 0) status->exclusionPool[list.exclusionPoolTag].push_back(static_cast<uint16_t>(place));
    return place;
}

// ---- looking ahead ----

std::vector<DropChance> RollsMechanicController::CalculateDropChance(const DropsCollection& drops) const {
    std::vector<DropChance> chances;
    for (const RepeatedDropList& repeated : drops) {
        if (!repeated.dropList) continue;
        const DropListConfig& list = *repeated.dropList;
        DropChance chance{&list, static_cast<float>(repeated.repeatCount), WeightsOf(list)};
        for (const RollModifier& rule : list.modifiers) {
            // Ten repeats under a rule of one in 30 give 10 / 30, a third of a draw per roll on
            // average. How far the count has already come plays no part.
            if (rule.modifier == RollModifyType::OneForCount) chance.counter /= static_cast<float>(rule.oneForCount);
            ModifyWeights(list, rule, chance.weights);
        }
        chances.push_back(std::move(chance));
    }
    return chances;
}

std::optional<int> RollsMechanicController::CalculateElapsedCount(const DropsCollection& drops,
                                                                  std::string_view oneForCountTag) const {
    for (const RepeatedDropList& repeated : drops) {
        if (!repeated.dropList) continue;
        int outer = 1;  // of so many rolls, one gets as far as the rule
        for (const RollModifier& rule : repeated.dropList->modifiers) {
            if (rule.modifier != RollModifyType::OneForCount) continue;
            if (rule.oneForCountTag != oneForCountTag) {
                outer *= rule.oneForCount;
                continue;
            }
            // With 12 of 30 counted, 18 are missing; at 10 repeats per roll that is 1.8, so 2
            // rolls. An earlier rule of one in 20 makes perRoll 10 / 20, which is 0 in whole
            // numbers, and there is no answer.
            int missing = rule.oneForCount - status->openCount.GetOr(rule.oneForCountTag, 0);
            int perRoll = repeated.repeatCount / std::max(1, outer);
            if (perRoll < 1) return std::nullopt;
            return static_cast<int>(std::ceil(static_cast<double>(missing) / perRoll));
        }
    }
    return std::nullopt;
}

// ---- content and saves ----

void WeightReward::Describe(Fields& fields) {
    FIELD(weight, AtLeast(0));
    FIELDS(reward);
}
void RollModifier::Describe(Fields& fields) {
    FIELDS(modifier);
    // CalculateDropChance divides by this number, so it must not be 0.
    FIELD(oneForCount, AtLeast(1));
    FIELDS(oneForCountTag, offset, defaultCity, heroes);
}
void DropListConfig::Describe(Fields& fields) {
    FIELDS(modifiers, exclusionPoolTag);
    FIELD(rewards, AtLeast(1));
}
void RepeatedDropList::Describe(Fields& fields) {
    FIELD(dropList, Required());
    FIELDS(repeatCount);
}

void RollsStatus::Save(SaveStream& s) {
    s(openCount);
    if (s.Since(2600)) s(exclusionPool);
}

}  // namespace dawn
