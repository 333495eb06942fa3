/*
 * Searches upwards for a hero level that wins each campaign battle and prints the outcome as text,
 * one row per battle. BattleTable drives the search and asks UsualTeam for a new team at each
 * level it tries. UsualTeam ranks the heroes by power and leaves the choice by rows to
 * BattlerController::TeamOf.
 */
#include "game/battles/campaign/BattleTable.h"

#include <algorithm>
#include <cstdio>

#include "engine/content/Assets.h"
#include "game/battles/UnseenBattle.h"
#include "game/battles/campaign/BattlerController.h"
#include "game/cards/CharacterCardCollection.h"

namespace dawn {

std::vector<UnitGroup::Unit> UsualTeam(int battle, int level) {
    constexpr int firstCity = 2, battlesInCity = 20;
    std::vector<UnitGroup::Unit> heroes;
    for (const auto& card : ServicesRegistry::Get<ICardCollection>()->All()) {
        const int home = ServicesRegistry::Get<IHeroPlaces>()->CenterOf(card->ID());
        // A home of 0 leaves the hero out. The bound grows with the battle: at index 45 it is 2 +
        // 45 / 20 = 4, so a hero from center 5 isn't met yet.
        if (home == 0 || home > firstCity + battle / battlesInCity) continue;
        const CharacterCardConfig& config = card->Config();
        const int levelsForStar = config.growth->maxLevelMultiplier;
        // Rounds up: with 20 levels for a star, level 20 needs 1 star and level 21 needs 2.
        const int stars = std::max(config.InitialStarLevel(), (level + levelsForStar - 1) / levelsForStar);
        heroes.push_back(std::make_shared<BattlerUnitInfo>(config, stars, level, BattleSide::Player));
    }
    // TeamOf takes heroes in the order given, so the strongest must come first.
    std::ranges::stable_sort(heroes, std::greater(), [](const auto& hero) { return hero->Power; });
    return BattlerController::TeamOf(heroes);
}

std::string BattleTable() {
    const BattlerMode& campaign = *BattlerMode::Get();
    std::string table = "battle  enemies   power | heroes' level   power  ratio  seconds\n";
    int level = 1;
    for (int index = 0; index <= campaign.LastBattleIndex(); ++index) {
        const BattleInfo& battle = campaign.GetBattle(index);
        UnseenBattle fight;
        // Starts five levels below the last result, as a battle may be easier than the one before.
        // At 150 the loop ends without a fight, so that level marks the bound and not a win.
        for (level = std::max(1, level - 5); level < 150 && !fight.Fight(UsualTeam(index, level), EnemiesOf(battle));
             ++level) {}
        const float enemies = UnitGroup::PowerOf(EnemiesOf(battle)),
                    heroes = UnitGroup::PowerOf(UsualTeam(index, level));
        char line[100];
        std::snprintf(line, sizeof line, "%4d%c  %7d  %6.0f | %13d  %6.0f  %5.2f  %7.1f\n", index + 1,
                      battle.IsBoss() ? '!' : ' ', static_cast<int>(EnemiesOf(battle).size()), enemies, level, heroes,
                      heroes / enemies, fight.Seconds());
        table += line;
    }
    return table;
}

}  // namespace dawn
