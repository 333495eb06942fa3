/*
 * Fights a battle to its end in one call: listens for the result before the first tick, ticks
 * until it stops running, then keeps its length and health lead.
 */
#include "game/battles/UnseenBattle.h"

namespace dawn {

bool UnseenBattle::Fight(std::vector<UnitGroup::Unit> players, std::vector<UnitGroup::Unit> enemies) {
    UnitGroup player, enemy;
    player.Setup(std::move(players));
    enemy.Setup(std::move(enemies));
    Field({&player, &enemy});
    BattleInstance battle(*this);
    Lifetime life;
    bool hasWon = false;
    battle.OnFinished().Subscribe(life, [&](bool success) { hasWon = success; });
    while (battle.IsRunning()) battle.Tick();
    seconds = battle.Seconds();
    lead = player.HealthShare() - enemy.HealthShare();
    return hasWon;
}

}  // namespace dawn
