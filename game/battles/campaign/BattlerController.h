#pragma once

#include "game/battles/BattleInstance.h"
#include "game/battles/CharacterSelector.h"
#include "game/modes/BattlerMode.h"

// The campaign: one battle after the other, for which the player sets up his heroes.
namespace dawn {

struct BattlerControllerStatus : Component {
    bool everLoaded = false;
    Property<std::vector<CardID>> cards;  // by slot
    Property<bool> useSkillsAutomatically{false};
    Property<BattlerTimeScaleMode> timeScale{BattlerTimeScaleMode::X1};
    void Save(SaveStream& s) override { s(everLoaded, cards, useSkillsAutomatically, timeScale); }
};

class BattlerController : public EntityController,
                          public IBattleModeController,
                          public IBattleController,
                          public ICharacterSelector {
public:
    static constexpr int BATTLE_MAX_UNITS_SIDE = 5;
    static constexpr double PREPARE_DURATION = 1;  // between the player's word and the first blow
    static constexpr double BATTLE_FINISHED_EVENT_DURATION = 2;
    static constexpr auto MaxTimeScale = BattlerTimeScaleMode::X2;

    void SetEntity(Entity& e) override;
    Task<> Load() override;
    void Unload() override;
    void FillInParameters(EventParameters& parameters) const override;

    // ---- before the battle ----

    const Property<Cards>& CharacterCards() const override { return status->cards; }
    int MostHeroes() const override { return BATTLE_MAX_UNITS_SIDE; }
    bool CanStandIn(CardID card, int slot) const override;
    bool ConfirmSelection() override;
    // Picks the strongest units for whom the rows have room beside each other.
    static std::vector<UnitGroup::Unit> TeamOf(const std::vector<UnitGroup::Unit>& strongestFirst);

    // ---- the battle ----

    int Level() const { return BattlerMode::Get()->Level(); }
    const UnitGroup& Player() const { return player; }
    const UnitGroup& Enemy() const { return enemy; }
    // There is no battle before the selection is confirmed.
    const BattleInstance* Battle() const { return battle.get(); }

    const Property<bool>& PlayerSkills() const override { return status->useSkillsAutomatically; }
    void TogglePlayerSkills() { status->useSkillsAutomatically = !status->useSkillsAutomatically; }
    const Property<BattlerTimeScaleMode>& TimeScaleMode() const override { return status->timeScale; }
    void ChangeTimeScale();
    void RestrictMaxTimeScale(BattlerTimeScaleMode mode);

protected:
    void SetCards(Cards cards) override;

private:
    void FieldHeroes();
    void OnFinished(bool success);

    BattlerControllerStatus* status = nullptr;
    UnitGroup player, enemy;
    std::unique_ptr<BattleInstance> battle;
    bool heroesChanged = false;
    Lifetime loaded;
};

// Makes the unit that designers have set; none where nobody stands.
UnitGroup::Unit ToUnit(const BattleUnit& unit, BattleSide side);
std::vector<UnitGroup::Unit> EnemiesOf(const BattleInfo& battle);

}  // namespace dawn
