/*
 * Gives the automated player three things to do in battles: fight the campaign, play the arena and
 * buy from its store. Each state checks whether its action is possible and returns an empty result
 * if not; otherwise it loads the game mode or makes an exchange and reports success. The same
 * states serve as configurable actions and as ways to fulfil quests, which RegisterBattleAutopilot
 * ties together.
 */
#include <algorithm>
#include <numeric>

#include "engine/base/Types.h"
#include "engine/frame/Frame.h"
#include "framework/autopilot/AutopilotPlayer.h"
#include "framework/scenarios/Tutorial.h"
#include "game/battles/arena/AdventureController.h"
#include "game/battles/arena/ArenaQuests.h"
#include "game/battles/arena/ArenaStoreController.h"
#include "game/battles/campaign/BattleQuests.h"
#include "game/battles/campaign/BattlerController.h"
#include "game/battles/campaign/BattlerOfflineController.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/modes/VirodaMode.h"
#include "game/modules/Center.h"
#include "game/quests/QuestAutopilot.h"

// The automated player fights. What he does there is up to the screens of battles: they choose and confirm by
// themselves while he plays.
namespace dawn {

#define BATTLE_AUTOPILOT_TUTORIALS(X) X(C2_BeforeFirstBattle, 67)
MORE_NAMES(AuxiliaryTutorialType, Tutorials, BATTLE_AUTOPILOT_TUTORIALS)

namespace {

// What the player thinks of the next battle. It lasts for the whole run, for quests make new states each time.
struct Courage {
    // No battle has been considered yet, so the first look starts afresh.
    int battle = -1;
    float wanted = 0;  // of the enemies' power
    // Set on going into battle and cleared by the first look after a defeat, so that one defeat
    // raises the demand once, however often Perform is called.
    bool hasTried = false;
};

// What the player gets for being feared goes to those who fight. They do so once it looks as if they could win. After a
// defeat he trains them a little more than he thought he had to.
class FightBattleState : public IAutopilotState, public IAutopilotAction {
public:
    AutopilotActionResult Perform() override {
        BattlerMode& campaign = *BattlerMode::Get();
        const ICenter* center = ICenter::Current();
        if (!center || center->EventId() || !IsTabOpen(*center)) return {};
        // Comes before the check for a battle, so income is collected and spent even when the
        // campaign has none left.
        TrainFighters();
        if (!campaign.HasUnfinishedBattle()) return {};
        const bool hasLost = campaign.LastBattleResult() == BattlerMode::BattleResult::Lose;
        Courage& courage = Frame::Get().Own<Courage>();
        // A new battle is tried at 0.8 of the enemies' power. Against a power of 100 the team
        // needs 80 at first, 92 after one defeat and about 106 after two.
        if (courage.battle != campaign.Index()) courage = {campaign.Index(), 0.8f};
        else if (hasLost && std::exchange(courage.hasTried, false)) courage.wanted *= 1.15f;
        if (UnitGroup::PowerOf(OwnTeam()) < courage.wanted * UnitGroup::PowerOf(EnemiesOf(campaign.CurrentBattle())))
            return {};
        courage.hasTried = true;
        Game::LoadGameMode(campaign);
        return {true};
    }

private:
    static bool IsTabOpen(const ICenter& city) {
        constexpr int FirstCity = 2;
        const auto* tutorial = ServicesRegistry::Get<Tutorial>();
        // Cities before the first one with battles are closed and later ones open. In that city
        // itself the tutorial decides, or the city number alone if there is no tutorial service.
        if (city.Number() != FirstCity || !tutorial) return city.Number() >= FirstCity;
        return tutorial->IsCompleted(Tutorials::C2_BeforeFirstBattle);
    }
    static std::vector<CharacterCard*> Fighters() {
        auto fighters = ServicesRegistry::Get<ICardCollection>()->GetSortedUnlockedCards();
        // Keeps the front of the sorted list, as many as fit on one side. Both training and the
        // estimate of power use this choice.
        if (fighters.size() > BattlerController::BATTLE_MAX_UNITS_SIDE)
            fighters.resize(BattlerController::BATTLE_MAX_UNITS_SIDE);
        return fighters;
    }
    static void TrainFighters() {
        auto* fear = BattlerMode::Get()->GetEntity().GetExistingController<BattlerOfflineController>();
        if (!fear || fear->Income().Get() <= 0) return;
        fear->Collect(false);
        // Taken once, so the same heroes are trained through all rounds even if their growth would
        // change the sorting.
        const auto fighters = Fighters();
        // Each round offers every fighter one level, and rounds go on until nobody gains one. This
        // spreads the means: if levels cost the same and four can be paid for, three heroes get 2,
        // 1 and 1.
        for (bool hasGrown = true; std::exchange(hasGrown, false);) {
            for (CharacterCard* hero : fighters) {
                if (hero->CanStarLevelUp()) hero->StarLevelUp();
                hasGrown |= hero->TryLevelUp();
            }
        }
    }
    // Builds units from the cards' present levels just to compare power; they take no part in the
    // battle.
    static std::vector<UnitGroup::Unit> OwnTeam() {
        std::vector<UnitGroup::Unit> team;
        for (const CharacterCard* card : Fighters()) {
            team.push_back(std::make_shared<BattlerUnitInfo>(card->Config(), card->CurrentStarLevel(),
                                                             card->CurrentLevel(), BattleSide::Player));
        }
        return team;
    }
};

class PlayArenaState : public IAutopilotState, public IAutopilotAction {
public:
    AutopilotActionResult Perform() override {
        AdventureMode& arena = *AdventureMode::Get();
        // A run can be started or continued; in any other state there is nothing to play.
        const bool isOpen =
            arena.CurrentState() == AdventureState::NotStarted || arena.CurrentState() == AdventureState::InProgress;
        if (!isOpen || !ICenter::Current() || ICenter::Current()->EventId() || !AdventureController::IsUnlocked())
            return {};
        Game::LoadGameMode(arena);
        return {true};
    }
};

// Buys what costs most, as that is worth most.
class BuyFromArenaStoreState : public IAutopilotState, public IAutopilotAction {
public:
    AutopilotActionResult Perform() override {
        auto* store = ArenaStoreController::Get();
        if (!store || !AdventureController::IsUnlocked() || !store->CanExchangeSomething()) return {};
        const auto& entries = store->ExchangeEntries();
        std::vector<int> order(entries.size());
        std::iota(order.begin(), order.end(), 0);
        // Sorts positions and not entries, because TryExchange wants the index in the store. Costs
        // of 5, 20 and 20 give the order 1, 2, 0, equal costs keeping theirs.
        std::ranges::stable_sort(order, std::greater{},
                                 [&](int index) { return entries[static_cast<size_t>(index)].amountRequired; });
        // Stops at the first exchange that succeeds, so one call buys one thing at most. Entries
        // that are used up or too expensive are passed over.
        return {std::ranges::any_of(order, [&](int index) { return store->TryExchange(index); })};
    }
};

struct FightBattle : SimpleActionConfig<FightBattleState> {};
struct PlayArena : SimpleActionConfig<PlayArenaState> {};
struct BuyFromArenaStore : SimpleActionConfig<BuyFromArenaStoreState> {};

// Makes a new State for each request, so a state must not keep in its own fields what should last
// between attempts.
template <class State, class Info>
void Fulfil() {
    FulfilQuests<Info>(
        [](const Quest&, const Info&) -> std::unique_ptr<IAutopilotAction> { return std::make_unique<State>(); });
}

}  // namespace

// Several quests share a state: winning battles and advancing in the campaign both mean fighting,
// and both store quests mean buying.
void RegisterBattleAutopilot(Types& types) {
    types.Add<FightBattle>();
    types.Add<PlayArena>();
    types.Add<BuyFromArenaStore>();
    Fulfil<FightBattleState, WinBattleQuestInfo>();
    Fulfil<FightBattleState, BattlerLevelQuestInfo>();
    Fulfil<PlayArenaState, PlayArenaQuestInfo>();
    Fulfil<BuyFromArenaStoreState, BuyArenaShopQuestInfo>();
    Fulfil<BuyFromArenaStoreState, SpendArenaChipsQuestInfo>();
}

}  // namespace dawn
