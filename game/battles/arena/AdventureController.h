#pragma once

#include "game/battles/BattleInstance.h"
#include "game/battles/CharacterSelector.h"
#include "game/battles/arena/UnitRewardSelector.h"
#include "game/modes/AdventureMode.h"

// The arena: three heroes go through one stage after the other, and after each somebody joins them. Their wounds stay.
namespace dawn {

class AdventureBehaviour;

struct AdventureControllerStatus : Component {
    bool everLoaded = false;
    void Save(SaveStream& s) override { s(everLoaded); }
};

class AdventureController : public EntityController,
                            public IBattleModeController,
                            public IBattleController,
                            public ICharacterSelector {
public:
    static constexpr int HEROES = 3;

    // The arena opens once the player has reached the third city, or when the invitation has come.
    static bool IsUnlocked();

    void SetEntity(Entity& e) override;
    Task<> Load() override;
    void Unload() override;
    StackState SwitchTo() override;

    const Property<Cards>& CharacterCards() const override { return cards; }
    bool ConfirmSelection() override;

    // In the arena, fights have always the first speed, and everybody uses his skills by himself.
    const Property<BattlerTimeScaleMode>& TimeScaleMode() const override { return timeScale; }
    const Property<bool>& PlayerSkills() const override { return playerSkills; }

    const UnitGroup& Player() const { return player; }
    const Property<float>& PlayerHealthPercent() const { return playerHealthPercent; }
    const Property<float>& EnemyHealthPercent() const { return enemyHealthPercent; }

protected:
    void SetCards(Cards changed) override;

private:
    void PrepareRun();
    void FollowHealth();
    Task<> StartStage(CancellationToken cancel);
    Task<> CompleteStage(bool success, CancellationToken cancel);
    void OnRewardSelected(const UnitGroup::Unit& unit);
    void SaveUnits() const;
    std::vector<UnitGroup::Unit> GenerateEnemies() const;

    AdventureControllerStatus* status = nullptr;
    Property<Cards> cards;
    UnitGroup player, enemy;
    UnitRewardSelector unitRewardSelector;
    std::unique_ptr<IStageInstance> stageInstance;
    Handle<AdventureBehaviour> behaviour;
    Property<BattlerTimeScaleMode> timeScale{BattlerTimeScaleMode::X1};
    Property<bool> playerSkills{true};
    Property<float> playerHealthPercent, enemyHealthPercent;
    Lifetime loaded, run, health;
};

}  // namespace dawn
