#pragma once

#include "engine/reactive/Property.h"
#include "framework/ui/UiElementType.h"
#include "game/cards/CardConfig.h"
#include "game/modes/Game.h"
#include "game/modes/SceneController.h"
#include "game/rewards/RewardInfo.h"

// Battles, and the campaign, in which they are fought one after the other.
namespace dawn {

// Fights the battles of a mode: a controller of its entity.
class IBattleModeController {
public:
    virtual ~IBattleModeController() = default;
    virtual Task<> Load() = 0;
    virtual void Unload() = 0;
    // Comes when the mode's screen is open.
    virtual StackState SwitchTo() { return StackStates{}; }
    // How strong both sides are, for analytics.
    virtual void FillInParameters(EventParameters& parameters) const {}
};

// What the campaign and the arena have in common: a scene of their own, a controller that fights, and a screen.
class BattleMode : public IGameMode, public ISceneController {
public:
    bool isTutorial = false;  // a scenario leads the player here

    bool IsBattle() const override { return true; }
    StackState Unload() override;
    StackState Load() override;
    StackState SwitchTo() override;

protected:
    BattleMode(TypeAlias controller, UiElementType screen) : controllerAlias(controller), screen(screen) {}

private:
    IBattleModeController* Controller() const;
    const TypeAlias controllerAlias;
    const UiElementType screen;
};

// One of a battle's enemies, or a hero as he fights.
struct BattleUnit {
    bool isBoss = false;
    Handle<BaseCardConfig> config;  // none where nobody stands
    int starLevel = 1, level = 1;
    void Describe(Fields& fields);
};
struct BattleInfo {
    std::vector<BattleUnit> enemies;
    std::vector<RewardInfo> rewards;
    bool IsBoss() const;
    void Describe(Fields& fields);
};
struct BattlerSettings : SettingsComponent {
    struct DialogueInfo {
        int battleNumber = 1;
        Handle<Asset> dialogue;
        void Describe(Fields& fields);
    };
    // Each battle gives so much of this, besides its own rewards.
    Currency battleRewardType = Currency::CardLevelResource;
    Handle<ProgressiveValueAsset> battleRewardValue;
    std::vector<BattleInfo> battles;
    std::vector<DialogueInfo> dialogues;
    float enemiesPowerFactor = 1.5f;

    void Describe(Fields& fields) override;
};
struct BattlerStatus : Component {
    Property<int> battleIndex{0};  // the number of battles won
    void Save(SaveStream& s) override { s(battleIndex); }
};

class BattlerMode : public BattleMode {
public:
    BattlerMode();
    enum class BattleResult { None, Win, Lose };

    static Found<BattlerMode> Get() { return ServicesRegistry::Get<BattlerMode>(); }

    const BattlerSettings& Settings() const { return *settings; }
    // The number of the next battle, from 0.
    int Index() const { return status->battleIndex; }
    const Property<int>& BattleIndex() const { return status->battleIndex; }
    void SetCurrentBattleIndex(int index) { status->battleIndex = index; }
    int Level() const { return Index() + 1; }
    int LastBattleIndex() const { return static_cast<int>(settings->battles.size()) - 1; }
    bool HasUnfinishedBattle() const { return Index() <= LastBattleIndex(); }
    const BattleInfo& GetBattle(int index) const { return settings->battles.at(static_cast<size_t>(index)); }
    const BattleInfo& CurrentBattle() const { return GetBattle(Index()); }
    Asset* CurrentDialogue() const;  // may be none
    std::vector<RewardInfo> CurrentRewards() const;
    // How the last battle since the program began has ended.
    BattleResult LastBattleResult() const { return lastBattleResult; }

    // Ends the battle: a won one is paid for at once, and the next one waits. Its result is shown after the
    // aftermath, unless that is cut short.
    void CompleteBattle(bool success, Task<> aftermath = Task<>::From());
    // Lets developers win the next battle without a fight.
    bool WinBattleDebug();

    std::string SceneName() const override { return "Battler"; }
    void SetEntity(Entity& e) override;

protected:
    void PrimeInitialization() override;
    void FinishInitialization() override;

private:
    Task<> ShowResult(bool success, std::vector<RewardInfo> rewards, Task<> aftermath);

    const BattlerSettings* settings = nullptr;
    BattlerStatus* status = nullptr;
    BattleResult lastBattleResult = BattleResult::None;
};

struct BattlerFinishedAnalyticMessage : IEverywhereAnalyticsMessage {
    BattlerFinishedAnalyticMessage(BattlerMode& mode, bool success) : mode(mode), success(success) {}
    std::string Id() const override { return "battle_progress"; }
    void FillInParameters(EventParameters& parameters) const override;

    BattlerMode& mode;
    const bool success;
};

}  // namespace dawn
