/*
 * Loads, opens and unloads battle modes as stacks of steps, and keeps the campaign's progress.
 * BattleMode leaves the fighting to a controller that it finds on its entity by alias. BattlerMode
 * saves a single number, battleIndex, from which the level, the battle, its dialogue and its
 * rewards all follow. CompleteBattle() pays for a win and raises that number, then leaves the
 * result screen to a coroutine that waits for the aftermath.
 */
#include "game/modes/BattlerMode.h"

#include <algorithm>

#include "framework/audio/BackgroundMusicController.h"
#include "framework/core/SavedNumbers.h"
#include "framework/core/TypeAlias.h"
#include "framework/entities/EntityRx.h"
#include "framework/scenarios/Scenario.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/UiStates.h"
#include "game/loading/LoadingScreen.h"
#include "game/modes/BattleScreenIds.h"

namespace dawn {

// ---- what battles have in common ----

IBattleModeController* BattleMode::Controller() const {
    // Null when the controller found doesn't fight battles. Loading, unloading and opening the
    // mode all go on without one.
    return dynamic_cast<IBattleModeController*>(GetEntity().GetExistingController(controllerAlias));
}

StackState BattleMode::Load() {
    const DimensionName dimension = GetEntity().GetDimensionName();
    return StackStates{
        LoadSceneState(*this),
        SetLoadingState(LoadingStates::SceneLoaded),
        [this] {
            // Runs as a step of its own after the scene is loaded, and not when the stack is
            // built.
            BeforeLoad();
            return Controller() ? Controller()->Load() : Task<>::From();
        },
        Game::LoadTutorialState(dimension),
        [this] { Message::Publish(LoadGameModeMessage{this, -1}); },
    };
}

StackState BattleMode::Unload() {
    return Game::InAnyCase({
        SetLoadingState(LoadingStates::JustStarted, true, true),
        Game::UnloadTutorialState(GetEntity().GetDimensionName()),
        [this] {
            // The controller lets go while its scene is still there; the scene is unloaded in a
            // later step.
            if (Controller()) Controller()->Unload();
            AfterUnload();
        },
        UnloadSceneState(*this),
        [this] { Message::Publish(UnloadGameModeMessage{this, -1}); },
    });
}

// The controller handed to the screen is looked up when this stack is built, the one that is
// switched to only when its step comes. So the controller should exist before this is called, or
// the screen gets null.
StackState BattleMode::SwitchTo() {
    return StackStates{
        PlayMusic(MusicType::Battler),
        ShowUiElements(screen, dynamic_cast<Mortal*>(Controller())),
        [this]() -> StackState { return Controller() ? Controller()->SwitchTo() : StackStates{}; },
        SetSessionState(SessionState::InGame),
    };
}

// ---- settings ----

void BattleUnit::Describe(Fields& fields) { FIELDS(config, level, starLevel, isBoss); }

void BattleInfo::Describe(Fields& fields) { FIELDS(enemies, rewards); }

bool BattleInfo::IsBoss() const { return std::ranges::any_of(enemies, &BattleUnit::isBoss); }

void BattlerSettings::DialogueInfo::Describe(Fields& fields) { FIELDS(battleNumber, dialogue); }

void BattlerSettings::Describe(Fields& fields) {
    FIELDS(battleRewardType, battleRewardValue, battles, dialogues, enemiesPowerFactor);
}

// ---- the mode of its entity ----

BattlerMode::BattlerMode() : BattleMode(TypeNamed("BattlerController"), Screens::BattlerView) {}

void BattlerMode::SetEntity(Entity& e) {
    IGameMode::SetEntity(e);
    settings = &e.Settings<BattlerSettings>();
    status = &e.GetOrAddComponent<BattlerStatus>();
    // One past the last battle is a valid value: with 10 battles the index goes from 0 to 10, and
    // 10 means that all are won.
    LimitSaved(status->battleIndex, 0, LastBattleIndex() + 1);
    ServicesRegistry::Register(UntilDisabled(e), *this);
}

void BattlerMode::PrimeInitialization() {
    CreateController(TypeNamed("BattlerController"));
    CreateController(TypeNamed("BattlerOfflineController"));
}

// Battles are fought without the player once he has won one.
void BattlerMode::FinishInitialization() {
    // First() lets a single value through, so later wins don't load the part again.
    status->battleIndex.Stream()
        .First([](int index) { return index > 0; })
        .Subscribe(UntilDisabled(GetEntity()), [this] { LoadPart(TypeNamed("BattlerOfflineController")); });
}

// ---- battles ----

Asset* BattlerMode::CurrentDialogue() const {
    // Dialogues count battles from 1, so at index 0 the one with battleNumber 1 is sought. The
    // first match counts.
    auto found = std::ranges::find(settings->dialogues, Level(), &BattlerSettings::DialogueInfo::battleNumber);
    return found == settings->dialogues.end() ? nullptr : found->dialogue.Get();
}

std::vector<RewardInfo> BattlerMode::CurrentRewards() const {
    // A copy, to which the settings' own reward is added in front. There must be an unfinished
    // battle, or at() throws. At index 2 the value is taken for level 3.
    std::vector<RewardInfo> rewards = CurrentBattle().rewards;
    if (settings->battleRewardValue) {
        const BigNumber amount = settings->battleRewardValue->Get(Level());
        rewards.insert(rewards.begin(), RewardInfo::AbsoluteResource(settings->battleRewardType, amount, false));
    }
    return rewards;
}

bool BattlerMode::WinBattleDebug() {
    if (!HasUnfinishedBattle()) return false;
    // Claimed before the index goes up, because CurrentRewards() reads it.
    for (const auto& reward : CreateRewards(CurrentRewards(), true)) reward->Claim();
    status->battleIndex = Index() + 1;
    return true;
}

void BattlerMode::CompleteBattle(bool success, Task<> aftermath) {
    lastBattleResult = success ? BattleResult::Win : BattleResult::Lose;
    // Noted before WinBattleDebug() raises the index. Afterwards this would give the next battle's
    // rewards, and throw after the last battle.
    const std::vector<RewardInfo> rewards = success ? CurrentRewards() : std::vector<RewardInfo>();
    if (success) WinBattleDebug();
    (void)ShowResult(success, rewards, std::move(aftermath));
    // The index has already gone up after a win: a battle won at index 4 is sent as mission_id 5,
    // a lost one as 4.
    Message::Publish(BattlerFinishedAnalyticMessage(*this, success));
}

// Rewards and aftermath are taken by value, since the coroutine may go on when CompleteBattle()
// has returned and its locals are gone.
Task<> BattlerMode::ShowResult(bool success, std::vector<RewardInfo> rewards, Task<> aftermath) {
    co_await aftermath;
    if (success) {
        UiManager::Get().ShowUiElement(Screens::BattlerVictory, AsRewardInfos(rewards),
                                       {.force = true, .persistent = true});
    } else {
        UiManager::Get().ShowUiElement(Screens::BattlerDefeat, {}, {.force = true, .persistent = true});
    }
    // Without the autopilot the result screen stays until something else closes it. With it, the
    // battle is left 10 frames later.
    if (!IAutoPilot::IsActive()) co_return;
    Frame::Get().AfterFrames(UntilDisabled(GetEntity()), 10, Game::LeaveBattle);
}

void BattlerFinishedAnalyticMessage::FillInParameters(EventParameters& parameters) const {
    parameters.Add("mission_id", mode.Index());
    parameters.Add("context", success ? "win" : "lose");
    // Controllers that fight add their own parameters to the same message.
    for (auto* fights : mode.GetEntity().GetControllersExceptMain<IBattleModeController>()) {
        fights->FillInParameters(parameters);
    }
}

}  // namespace dawn
