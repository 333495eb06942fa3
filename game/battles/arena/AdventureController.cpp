/*
 * Carries an arena run from choosing the team, through its stages, to defeat or the last stage.
 * ConfirmSelection saves the team and starts the first stage. StartStage sets the scene and starts
 * a stage instance, whose result goes to CompleteStage, and a won stage before the last leads to a
 * choice of units that OnRewardSelected turns into the next StartStage. Progress that must outlast
 * a visit is kept in AdventureMode, from which Load rebuilds the team. Three lifetimes bound the
 * work: `loaded` for a visit, `run` for stages and their tasks, `health` for listeners on the
 * present units.
 */
#include "game/battles/arena/AdventureController.h"

#include <algorithm>
#include <utility>

#include "engine/random/Picks.h"
#include "framework/entities/EntityRx.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/ui/UiManager.h"
#include "game/analytics/ShellEvents.h"
#include "game/battles/arena/AdventureBehaviour.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/modes/BattleScreenIds.h"
#include "game/modules/Center.h"

namespace dawn {

#define ADVENTURE_CONTROLLER_TUTORIALS(X) X(C2_ArenaTicket, 62)
MORE_NAMES(AuxiliaryTutorialType, Tutorials, ADVENTURE_CONTROLLER_TUTORIALS)

namespace {

// A stage without enemies: the flag stands, and that is that.
class AdventureLootingInstance : public IStageInstance {
public:
    Stream<bool> OnFinished() const override { return onFinished.Stream(); }
    void Start() override {
        // The result comes later and not from inside Start, so StartStage is through before
        // CompleteStage runs. It is always a success, so CompleteStage treats a looting stage as
        // won.
        Frame::Get().After(life, 1, [this] { onFinished.Emit(true); });
    }
    void Dispose() override { life.End(); }

private:
    Subject<bool> onFinished;
    Lifetime life;
};

}  // namespace

// Either condition is enough. Without a current center only the tutorial can open the arena, and
// without both it stays closed.
bool AdventureController::IsUnlocked() {
    const auto* tutorial = ServicesRegistry::Get<Tutorial>();
    const ICenter* center = ICenter::Current();
    if (center && center->Farthest().Number() >= 3) return true;
    return tutorial && tutorial->IsScenarioCompletedOrRunning(Tutorials::C2_ArenaTicket);
}

void AdventureController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    status = &e.GetOrAddComponent<AdventureControllerStatus>();
    run.EndWith(UntilDisabled(e));  // a stage that is under way would keep this
}

// ---- coming and going ----

Task<> AdventureController::Load() {
    AdventureMode& mode = *AdventureMode::Get();
    // `everLoaded` is saved with the entity, so the scenarios are created on the first visit and
    // not again on later ones.
    if (!std::exchange(status->everLoaded, true)) {
        if (auto* tutorial = ServicesRegistry::Get<Tutorial>()) tutorial->CreateScenarios(GetEntity());
    }
    ServicesRegistry::Register<IBattleController>(loaded, *this);
    behaviour = World::Get().Find<AdventureBehaviour>();
    unitRewardSelector.OnOptionSelected().Subscribe(loaded, [this](const auto& unit) { OnRewardSelected(unit); });
    // A run can end with its period while the player is in the middle of it.
    mode.CurrentState().Subscribe(loaded, [this](AdventureState state) {
        if (state == AdventureState::NotStarted) PrepareRun();
    });
    mode.CurrentState().Changes().Subscribe(loaded, [this](AdventureState state) {
        if (state == AdventureState::NotStarted && behaviour) behaviour->OnBeforeRun();
    });
    // Rebuilds the team of a run that was left. A saved unit whose card has no config any more is
    // skipped. Health and shield are set after construction, as wounds have to carry over from the
    // stage before.
    if (mode.CurrentState() == AdventureState::InProgress) {
        std::vector<UnitGroup::Unit> units;
        for (const UnitSaveInfo& saved : mode.Units()) {
            const auto* config = ServicesRegistry::Get<ICardCollection>()->FindConfig(saved.id);
            if (!config) continue;
            units.push_back(
                std::make_shared<BattlerUnitInfo>(*config, saved.starLevel, saved.level, BattleSide::Player));
            units.back()->CurrentHealth = saved.health;
            units.back()->CurrentShield = saved.shield;
        }
        player.Setup(std::move(units));
        Field({&player});
    }
    FollowHealth();
    return Task<>::From();
}

void AdventureController::PrepareRun() {
    // Renewing `run` comes first: the steps of a stage and its result listener hang on it, and
    // should end before the stage instance and both teams are taken from under them.
    run.Renew();
    UiManager::Get().HideUiElement(Screens::UnitRewardSelector);
    stageInstance = nullptr;
    cards = Cards(HEROES);
    player.Setup({});
    enemy.Setup({});
    Field({});
}

// The work waits in the returned callback. A run in progress continues where it was left, at the
// choice of a unit or at the start of its stage. In any other state nothing starts here, and
// ConfirmSelection begins the run.
StackState AdventureController::SwitchTo() {
    return [this] {
        const AdventureMode& mode = *AdventureMode::Get();
        if (mode.CurrentState() != AdventureState::InProgress) return;
        if (mode.IsSelectingReward()) unitRewardSelector.InitiateSelection(player.Units(), mode.DifficultyLevel(), run);
        else (void)StartStage(run);
    };
}

void AdventureController::Unload() {
    // The listeners go before PrepareRun clears the teams. What AdventureMode has saved is not
    // touched by this, so a run in progress can be taken up again by Load.
    loaded.Renew();
    health.Renew();
    PrepareRun();
    Message::Publish(ArenaStageFinishedAnalyticsMessage(AdventureMode::Get()->CurrentStageNumber(),
                                                        ArenaStageFinishedContext::Quit));
}

// ---- a run ----

void AdventureController::SetCards(Cards changed) {
    // Once a run has started its team is fixed, and a change of cards is ignored.
    if (AdventureMode::Get()->CurrentState() != AdventureState::NotStarted) return;
    cards = std::move(changed);
    player.Setup(UnitsOf(cards, player));
    Field({&player});
}

bool AdventureController::ConfirmSelection() {
    AdventureMode& mode = *AdventureMode::Get();
    if (player.Amount() == 0 || mode.CurrentState() != AdventureState::NotStarted) return false;
    // Empty places must go before the search below, which looks into each unit.
    player.RemoveEmpty();
    // The strongest hero sets the difficulty of the run: levels 4, 9 and 6 give 9. Enemies and
    // offered units take their levels from it.
    mode.SetDifficultyLevel(
        (*std::ranges::max_element(player.Units(), {}, [](const auto& unit) { return unit->Level; }))->Level);
    Message::Publish(AnalyticsEvent("arena_start", {{"difficulty", mode.DifficultyLevel()}}));
    // Saved before the run starts, because Load relies on a saved team as soon as the state is
    // InProgress.
    SaveUnits();
    mode.Start();
    (void)StartStage(run);
    return true;
}

void AdventureController::SaveUnits() const {
    std::vector<UnitSaveInfo> saved;
    for (const auto& unit : player.Units()) {
        saved.push_back({unit->CardConfig.cardID, unit->StarLevel, unit->Level, unit->CurrentHealth,
                         unit->CurrentShield, unit->CurrentEnergy});
    }
    AdventureMode::Get()->SaveUnits(std::move(saved));
}

// Has to be called again whenever a team is set up with new units, since listeners are bound to
// the units and not to the group. Renewing `health` drops those of the former units. The shares
// are also set at once, so they are right before anybody is hurt.
void AdventureController::FollowHealth() {
    health.Renew();
    const auto follow = [this](const UnitGroup& group, Property<float>& percent) {
        percent = group.HealthShare();
        for (const auto& unit : group.Units()) {
            if (unit)
                unit->CurrentHealth.Changes().Subscribe(health, [&group, &percent] { percent = group.HealthShare(); });
        }
    };
    follow(player, playerHealthPercent);
    follow(enemy, enemyHealthPercent);
}

// ---- its stages ----

std::vector<UnitGroup::Unit> AdventureController::GenerateEnemies() const {
    // Makes one enemy for each offset of the stage. With difficulty 3, offsets of 1 and -5 give
    // levels 4 and 1, as a level never falls below 1. Cards are drawn independently, so one may
    // appear twice, and a stage that is started again gets new enemies.
    const AdventureMode& mode = *AdventureMode::Get();
    std::vector<UnitGroup::Unit> enemies;
    for (int offset : mode.CurrentStage().difficultyLevelOffset) {
        const CharacterCardConfig& config = RandomElement(ServicesRegistry::Get<ICardCollection>()->All())->Config();
        enemies.push_back(std::make_shared<BattlerUnitInfo>(
            config, config.InitialStarLevel(), std::max(1, mode.DifficultyLevel() + offset), BattleSide::Enemy));
    }
    return enemies;
}

Task<> AdventureController::StartStage(CancellationToken cancel) {
    const AdventureMode& mode = *AdventureMode::Get();
    const bool isBattle = mode.CurrentStage().IsBattle();
    enemy.Setup(isBattle ? GenerateEnemies() : std::vector<UnitGroup::Unit>());
    Field({&player, &enemy});
    // Comes after enemy.Setup, so that the listeners are on the new enemies.
    FollowHealth();
    if (behaviour) {
        co_await behaviour->OnBeforeStage(cancel);
        co_await (isBattle ? behaviour->OnBeforeBattle(cancel) : behaviour->OnEmptyBattle(cancel));
    }
    Message::Publish(ArenaStageStartedAnalyticsMessage(mode.CurrentStageNumber()));
    if (isBattle) stageInstance = std::make_unique<BattleInstance>(*this);
    else stageInstance = std::make_unique<AdventureLootingInstance>();
    // Subscribed before Start, so no result can be missed. The listener ends with `run`, and the
    // token goes on to CompleteStage, so the steps after the stage are bound to the same run.
    stageInstance->OnFinished().Subscribe(run, [this, cancel](bool success) { (void)CompleteStage(success, cancel); });
    stageInstance->Start();
}

Task<> AdventureController::CompleteStage(bool success, CancellationToken cancel) {
    AdventureMode& mode = *AdventureMode::Get();
    const bool wasBattle = mode.CurrentStage().IsBattle();
    // Heroes who fell are gone for the rest of the run; the choice below and the next save see the
    // survivors alone.
    player.RemoveDead();
    Message::Publish(ArenaStageFinishedAnalyticsMessage(
        mode.CurrentStageNumber(), success ? ArenaStageFinishedContext::Won : ArenaStageFinishedContext::Lost));
    // Who leaves from here on finds the choice when he comes back, and not the same stage with the same rewards. His
    // team is then as it was when the stage began.
    Rewards won;
    // The last stage offers no choice: of 10 stages, winning number 9 gets here and winning number
    // 10 does not.
    if (success && mode.CurrentStageNumber() < mode.MaxStages()) {
        mode.SetSelectingReward(true);
        won = mode.ClaimStageRewards();
    }
    if (behaviour && wasBattle) co_await behaviour->OnAfterBattle(cancel);
    // False means that the run is over, so neither rewards nor a choice are shown.
    if (!mode.CompleteStage(success)) {
        Message::Publish(AnalyticsEvent(
            "arena_finish", {{"difficulty", mode.DifficultyLevel()}, {"defeat_level", mode.CurrentStageNumber()}}));
        co_return;
    }
    // The rewards were claimed above; what is left is to show them. The callback owns them, as it
    // is handed to a task that may call it later.
    const auto show = [won = std::move(won)] {
        for (const auto& reward : won) reward->OnAfterClaimed();
    };
    if (behaviour) co_await behaviour->OnAfterStage(mode.CurrentStageIndex(), show, cancel);
    else show();
    Field({&player});
    unitRewardSelector.InitiateSelection(player.Units(), mode.DifficultyLevel(), cancel);
}

// All that must last happens before anything that takes time.
void AdventureController::OnRewardSelected(const UnitGroup::Unit& unit) {
    AdventureMode& mode = *AdventureMode::Get();
    // The flag is cleared below, so a second selection for the same stage changes nothing.
    if (!mode.IsSelectingReward()) return;
    player.AddUnit(unit);
    mode.GoToNextStage();
    mode.SetSelectingReward(false);
    // Saved after the new unit has joined and before the next stage starts. The team is not saved
    // during a stage, which is why leaving one brings back the team from its beginning.
    SaveUnits();
    (void)StartStage(run);
}

}  // namespace dawn
