/*
 * Leads a campaign battle from the choice of heroes to its result. Load restores the saved cards,
 * sets up both sides and registers this controller as a service; SetCards fields the heroes anew
 * until ConfirmSelection creates the BattleInstance, whose end passes through OnFinished to
 * BattlerMode. The battle pointer separates the phases: while it is null, the heroes can still be
 * changed. Services, timers and subscriptions hang on the loaded lifetime, which Unload renews to
 * end them together.
 */
#include "game/battles/campaign/BattlerController.h"

#include <algorithm>
#include <utility>

#include "framework/entities/EntityRx.h"
#include "framework/scenarios/Dialogue.h"
#include "framework/scenarios/Tutorial.h"
#include "game/analytics/ShellEvents.h"
#include "game/battles/UnseenBattle.h"
#include "game/cards/CharacterCardCollection.h"

namespace dawn {

UnitGroup::Unit ToUnit(const BattleUnit& unit, BattleSide side) {
    if (!unit.config) return nullptr;
    return std::make_shared<BattlerUnitInfo>(*unit.config, unit.starLevel, unit.level, side, unit.isBoss);
}

// Keeps a null entry for each place without a config, so positions in the result match those in
// battle.enemies.
std::vector<UnitGroup::Unit> EnemiesOf(const BattleInfo& battle) {
    std::vector<UnitGroup::Unit> units;
    for (const BattleUnit& unit : battle.enemies) units.push_back(ToUnit(unit, BattleSide::Enemy));
    return units;
}

void BattlerController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    status = &e.GetOrAddComponent<BattlerControllerStatus>();
    loaded.EndWith(UntilDisabled(e));  // a battle that just ends would keep this
}

// ---- coming and going ----

Task<> BattlerController::Load() {
    const BattlerMode& mode = *BattlerMode::Get();
    // The flag is saved with the status, so the tutorial's scenarios are created on the first load
    // only and not again after a restart.
    if (!std::exchange(status->everLoaded, true)) {
        if (auto* tutorial = ServicesRegistry::Get<Tutorial>()) tutorial->CreateScenarios(GetEntity());
    }
    ServicesRegistry::Register<IBattleController>(loaded, *this);
    ServicesRegistry::Register<ICharacterSelector>(loaded, *this);

    // Saved cards may no longer fit the layout. One card that can't stand in its slot empties the
    // whole selection, while empty slots are accepted as they are.
    Cards cards = status->cards;
    cards.resize(Layout().slots.size());
    for (int slot = 0; slot < static_cast<int>(cards.size()); ++slot) {
        const CardID card = cards[static_cast<size_t>(slot)];
        if (card == CardID::None || CanStandIn(card, slot)) continue;
        cards.assign(cards.size(), CardID::None);
        break;
    }
    status->cards = std::move(cards);
    enemy.Setup(mode.HasUnfinishedBattle() ? EnemiesOf(mode.CurrentBattle()) : std::vector<UnitGroup::Unit>(),
                mode.Settings().enemiesPowerFactor);
    FieldHeroes();
    heroesChanged = false;
    Message::Publish(BattlerPreparationStartAnalyticsMessage());
    return Task<>::From();
}

void BattlerController::Unload() {
    // Must be read before battle is reset below, or leaving during a fight would also be reported
    // as the end of a preparation.
    const bool wasPreparing = !battle;
    // Comes before battle is dropped, because the delayed start in ConfirmSelection uses that
    // pointer and must not run any more.
    loaded.Renew();
    battle = nullptr;
    player.Setup({});
    enemy.Setup({});
    Field({});
    if (wasPreparing) Message::Publish(BattlerPreparationEndAnalyticsMessage());
}

// ---- before the battle ----

std::vector<UnitGroup::Unit> BattlerController::TeamOf(const std::vector<UnitGroup::Unit>& strongestFirst) {
    // Each hero takes the first free slot of his row, and a hero without one is passed over. With
    // two front slots and three front heroes, the weakest of the three stays out and the next hero
    // of another row gets his chance.
    std::vector<UnitGroup::Unit> team;
    std::vector<BattleRowType> free = UnseenBattle().Layout().slots;
    for (const auto& hero : strongestFirst) {
        const auto place = std::ranges::find(free, hero->CardConfig.possibleRow);
        if (place == free.end() || team.size() >= BATTLE_MAX_UNITS_SIDE) continue;
        free.erase(place);
        team.push_back(hero);
    }
    return team;
}

bool BattlerController::CanStandIn(CardID id, int slot) const {
    const auto* cards = ServicesRegistry::Get<ICardCollection>();
    const CharacterCard* card = cards ? cards->GetCard(id) : nullptr;
    // The slot must lie within the layout: at() throws otherwise, though only once the card has
    // been found.
    return card && card->Config().possibleRow == Layout().slots.at(static_cast<size_t>(slot));
}

void BattlerController::SetCards(Cards cards) {
    // The team is fixed once a battle exists, so later changes are dropped without notice.
    if (battle) return;
    status->cards = std::move(cards);
    heroesChanged = true;
    FieldHeroes();
}

void BattlerController::FieldHeroes() {
    player.Setup(UnitsOf(status->cards, player));
    Field({&player, &enemy});
}

bool BattlerController::ConfirmSelection() {
    // Refuses a second confirmation, and a battle in which either side is empty.
    if (battle || player.Amount() == 0 || enemy.Amount() == 0) return false;
    battle = std::make_unique<BattleInstance>(*this);
    // Subscribed before the delayed start, so the result can't be missed.
    battle->OnFinished().Subscribe(loaded, [this](bool success) { OnFinished(success); });
    Frame::Get().After(loaded, PREPARE_DURATION, [this] { battle->Start(); });
    Message::Publish(BattlerPreparationEndAnalyticsMessage());
    Message::Publish(BattleStartedAnalyticsMessage(Level(), heroesChanged));
    return true;
}

// ---- the battle ----

// The winners cheer, and a boss has his last word.
static Task<> Aftermath(const Dialogue* dialogue, CancellationToken cancel) {
    co_await Seconds(BattlerController::BATTLE_FINISHED_EVENT_DURATION, cancel);
    if (!dialogue) co_return;
    TaskSource<> said;
    // Without this, unloading during the dialogue would leave the coroutine waiting for a
    // completion that may not come.
    said.FailWhenCancelled(cancel);
    SequenceSSM::CreateAndRun({std::make_shared<DialogueState>(dialogue)},
                              [said](IStackStateMachine&) { said.Complete(); });
    co_await said.Task();
}

void BattlerController::OnFinished(bool success) {
    BattlerMode& mode = *BattlerMode::Get();
    // The mode gets the outcome at once, together with a task that ends after the cheering and, on
    // a win, the dialogue. A defeat passes no dialogue and so only waits.
    mode.CompleteBattle(success, Aftermath(success ? As<Dialogue>(mode.CurrentDialogue()) : nullptr, loaded));
}

void BattlerController::ChangeTimeScale() {
    const auto mode = status->timeScale.Get();
    // Steps to the next speed and wraps from MaxTimeScale back to X1.
    status->timeScale =
        mode < MaxTimeScale ? static_cast<BattlerTimeScaleMode>(static_cast<int>(mode) + 1) : BattlerTimeScaleMode::X1;
}

void BattlerController::RestrictMaxTimeScale(BattlerTimeScaleMode mode) {
    // Only ever lowers the speed: a player at X1 stays there when the limit is X2.
    status->timeScale = std::min(status->timeScale.Get(), mode);
}

void BattlerController::FillInParameters(EventParameters& parameters) const {
    float levels = 0;
    for (const auto& unit : player.Units()) levels += unit ? static_cast<float>(unit->Level) : 0;
    // Gives 0 instead of dividing by zero when a side has no power or no heroes.
    const auto ratio = [](float a, float b) { return b > 0 ? a / b : 0; };
    parameters.Add("power_coefficient", ratio(player.Power(), enemy.Power()));
    parameters.Add("battler_hero_level", ratio(levels, static_cast<float>(player.Amount().Get())));
}

}  // namespace dawn
