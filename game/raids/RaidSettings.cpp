/*
 * Checks raid content when it is loaded, draws enemy troops, and looks up tiers, templates, views
 * and troop configs. Describe sets the limits that the lookups rely on, such as at least one view
 * and one tier. The lookups are const and remember nothing, so a random result must be kept by the
 * caller if it is to last.
 */
#include "game/raids/RaidSettings.h"

#include <algorithm>

#include "engine/content/Assets.h"
#include "engine/random/Picks.h"

namespace dawn {

// Only reports. Loading goes on, so later code must cope with an asset that failed.
static void Demand(const Asset& asset, bool isRight, const char* what) {
    if (!isRight) Assets::Get().Report(asset.Name() + ": " + what);
}

// `Random` is a wish that GetView answers, not a look of its own.
void RaidViewConfig::OnLoaded() { Demand(*this, view != RaidView::Random, "Нужно выбрать вид"); }
void RaidTemplate::OnLoaded() {
    if (enemyMode == EnemyMode::Manual)
        Demand(*this, (static_cast<int>(enemyTroopsTypes) & 7) != 0, "Нужно выбрать состав армии противника");
    else Demand(*this, oneUnitWeight || twoUnitsWeight || threeUnitsWeight, "Нужно назначить вес армии противника");
}

void RaidViewConfig::Describe(Fields& fields) { FIELDS(view, title, description, picture, place); }

// Gives one to three different kinds, never an empty list.
std::vector<TroopsType> RaidTemplate::DrawEnemyTypes() const {
    std::vector<TroopsType> types;
    if (enemyMode == EnemyMode::Manual) {
        for (TroopsType type : AllTroopsTypes) {
            if (static_cast<int>(enemyTroopsTypes) & static_cast<int>(type)) types.push_back(type);
        }
        // Flags that match no kind still have to give an army.
        if (types.empty()) types.push_back(TroopsType::Moto);
        return types;
    }
    const int weights[] = {oneUnitWeight, twoUnitsWeight, threeUnitsWeight};
    // Draws how many kinds come on top of the first. Weights 1, 1, 2 give all three kinds in half
    // of the draws.
    const int more = RandomElementByWeight(std::vector{0, 1, 2}, [&](int i) { return static_cast<float>(weights[i]); });
    if (more == 2) return {std::begin(AllTroopsTypes), std::end(AllTroopsTypes)};
    types.push_back(RandomElement(AllTroopsTypes));
    // Runs only when `more` is 1 and draws until the second kind differs. Comparing with the first
    // is enough, as the list ends at two.
    while (static_cast<int>(types.size()) <= more) {
        const TroopsType other = RandomElement(AllTroopsTypes);
        if (other != types[0]) types.push_back(other);
    }
    // A pair comes out in the same order whichever kind was drawn first.
    std::ranges::sort(types);
    return types;
}
void RaidTemplate::Describe(Fields& fields) {
    FIELDS(priority, difficulty, durationInMinutes, oilRewardFactor, view, rarity);
    FIELD(enemyArmyPower, Required());
    FIELDS(enemyMode, enemyTroopsTypes, oneUnitWeight, twoUnitsWeight, threeUnitsWeight, rewards);
}

void RaidTierConfig::Describe(Fields& fields) {
    FIELD(raidsForUp, AtLeast(1));
    FIELDS(templates, rewards, levelUpDialogue);
}

const RaidTroopsConfig* RaidMechanicSettings::GetConfig(TroopsType type) const {
    const auto found = std::ranges::find_if(units, [type](const auto& unit) { return unit->type == type; });
    return found == units.end() ? nullptr : found->Get();
}
const RaidViewConfig& RaidMechanicSettings::GetView(RaidView view) const {
    const auto found = std::ranges::find_if(views, [view](const auto& each) { return each->view == view; });
    // A look that is not in the list is drawn at random too, so two calls may differ.
    return found == views.end() || view == RaidView::Random ? *RandomElement(views) : **found;
}

template <class List>
static auto& Clamped(const List& list, int index) {
    // With five entries, -1 gives the first and 7 the last. The inner max keeps clamp's bounds in
    // order for an empty list, where at() then throws.
    return *list.at(static_cast<size_t>(std::clamp(index, 0, std::max(0, static_cast<int>(list.size()) - 1))));
}
const RaidTierConfig& RaidMechanicSettings::GetTier(int index) const { return Clamped(tiers, index); }
const RaidTemplate& RaidMechanicSettings::GetTemplate(int tierIndex, int templateIndex) const {
    return Clamped(GetTier(tierIndex).templates, templateIndex);
}

void RaidMechanicSettings::Describe(Fields& fields) {
    FIELDS(availableInCity, units, m);
    FIELD(rollSackHours, AtLeast(1));
    FIELDS(totalMapRaids, maxMapRaids, speedUpCostProgression, speedUpRaidProgression, recommendedPowerArmyRatio);
    FIELD(views, AtLeast(1));
    FIELD(tiers, AtLeast(1));
    // Exactly three, one for each hero's place in a raid.
    FIELD(heroFactions, Between(3, 3));
}

}  // namespace dawn
