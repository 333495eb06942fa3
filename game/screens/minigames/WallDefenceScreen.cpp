/*
 * Plays the wall defence, from the offer in the city to the reward. The starter screen or the
 * autopilot calls PlayForReward, which begins a game at the service and shows the screen with
 * callbacks into that service. Play brings up the scene, Follow ties its streams to the controls,
 * and a win or a death leads through End to the finished panel. The result is told only in OnLeft,
 * when the player is back. Subscriptions hang on the lifetime of the showing and end with it.
 */
#include "game/screens/minigames/WallDefenceScreen.h"

#include "engine/audio/AudioSource.h"
#include "framework/autopilot/AutopilotPlayer.h"
#include "framework/scenarios/Scenario.h"
#include "framework/session/RunningGame.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/popups/Notifications.h"
#include "game/city/CenterController.h"
#include "game/minigames/MiniGameScreenIds.h"
#include "game/minigames/wall/MineField.h"

namespace dawn {

// ---- before ----

// Begins a game that is played for its reward.
static void PlayForReward() {
    // Turns a method of the service into a callback that looks the service up when it is called.
    // The game may have been loaded anew by then, and a kept pointer would be stale. With no
    // service the callback does nothing.
    const auto tell = [](void (WallDefenceService::*what)()) {
        return [what] {
            if (auto* current = WallDefenceService::Get()) (current->*what)();
        };
    };
    // The last parentheses call the callback at once, so the game has begun before its screen is
    // asked for.
    tell (&WallDefenceService::Begin)();
    UiManager::Get().ShowUiElement(
        Screens::WallDefenceScreen,
        WallDefenceScreenContext{.onGameWon = tell(&WallDefenceService::OnGameWon),
                                 .onGameLost = tell(&WallDefenceService::OnGameLost),
                                 .rewards = {WallDefenceService::Get()->Reward().AsRewardInfo()}},
        {.persistent = true});  // somebody may have had something to say just then
}

struct DefendWallState : IAutopilotState {
    AutopilotActionResult Perform() override {
        const auto* service = WallDefenceService::Get();
        const ICenter* city = ICenter::Current();
        // Cities 0 and 1 and those with an event id are passed over, and nothing is begun while
        // the UI is locked or preparing something.
        if (!service || !service->IsAvailable() || !city || city->EventId() || city->Index() < 2 ||
            UiManager::Get().LockedOrPreparing())
            return {false};
        PlayForReward();
        return {true};
    }
};
struct DefendWall : SimpleActionConfig<DefendWallState> {};

void RegisterWallDefenceAutopilot(Types& types) { types.Add<DefendWall>(); }

void WallDefenceStarterScreen::OnShow() {
    auto* service = WallDefenceService::Get();
    if (!service) return Hide();
    timer->Follow(showing, [service] { return service->Timer().Get(); });
    service->IsAvailable().Subscribe(showing,
                                     [this](bool isAvailable) { skinSwitcher->ActivateSkin(isAvailable ? 0 : 1); });
    reward->Show(service->Reward().AsRewardInfo());
    goButton->Clicks().Subscribe(showing, [this] {
        Hide();
        PlayForReward();
    });
}

void WallDefenceStarterScreen::Describe(Fields& fields) { FIELDS(skinSwitcher, about, timer, reward, goButton); }

// Where there is no service, tell isn't called at all.
void WallDefenceIndicator::Follow(Lifetime& showing, Callback<void(bool)> tell) const {
    if (auto* service = WallDefenceService::Get()) service->IsAvailable().Subscribe(showing, tell);
}

// ---- the game ----

void WallDefenceScreen::OnShow() {
    context = Context().Is<WallDefenceScreenContext>() ? Context().Get<WallDefenceScreenContext>()
                                                       : WallDefenceScreenContext();
    // Each showing starts as not won, so one that closes early counts as lost in OnLeft.
    isWon = false;
    MiniGameScreen::OnShow();
    controlArea->Show();
    finishedPanel->continueButton->Clicks().Subscribe(showing, [this] { Hide(); });
    // End switches the controls off, so a screen that is shown again has to switch them on.
    ShowControls(true);
    Start(showing, [this](CancellationToken cancel) { return Play(cancel); });
}

Task<> WallDefenceScreen::Play(CancellationToken cancel) {
    auto* city = As<CenterController>(ICenter::Current());
    auto* wall = city ? city->GetEntity().GetExistingController<CenterWallDefenceController>() : nullptr;
    const Handle<SceneObject> scene = co_await ShowScene(wall ? wall->SceneTemplate() : nullptr, cancel);
    auto* game = scene ? scene->Get<WallDefenceBehaviour>() : nullptr;
    const WavesConfig* waves = wall ? wall->Waves() : nullptr;
    if (!game || !waves) co_return Hide();
    // Listens before the game is activated, so that nothing from its first moments is missed.
    Follow(*game);
    game->Activate(*waves, *controlArea, showing);
    // Who can't lose can't stay there for ever, either.
    if (IAutoPilot::IsActive()) game->PlayAutomatically();
    else if (context.isImmortal) game->PlayAutomatically(8);
    Reveal();
}

void WallDefenceScreen::Follow(WallDefenceBehaviour& game) {
    game.hero->CurrentHealth().Subscribe(showing, [this, &game](float now) { OnHealth(game, now); });
    WallDefenceSkillBehaviour& skill = *game.hero->skill;
    skill.CooldownLeft().Subscribe(showing, [this, &skill](float left) {
        skillButton->SetInteractable(left <= 0);
        // The part of the cooldown that is still to come: with 5 left of 20 the image is filled to
        // 0.25 and the button stays off until 0 is reached.
        skillCooldown->fill = Clamp01(left / skill.Cooldown());
    });
    skillButton->Clicks().Subscribe(showing, [&skill] { skill.Activate(); });
    game.spawnBehaviour->TotalEnemies().Subscribe(showing,
                                                  [this](int left) { totalEnemies->SetText(std::to_string(left)); });
    // The panel has room for one boss. When the count changes it is shown anew for whoever is
    // first in the list then.
    game.ActiveBosses().CountStream().Subscribe(showing, [this, &game](int count) {
        if (count > 0) bossPanel->Show(game.ActiveBosses()[0].Get());
        else bossPanel->Hide();
    });
    Message::Receive<WallDefenceFinishedMessage>().Subscribe(
        showing, [this, &game](const WallDefenceFinishedMessage& end) {
            // A loss is handled in OnHealth, where the panel may have to wait for the fall of the
            // wall.
            if (!end.IsWon()) return;
            isWon = true;
            // Told at once, while onGameWon waits until the player has left.
            if (context.onLastEnemyBeaten) context.onLastEnemyBeaten();
            End(game);
            finishedPanel->Show(WallDefenceResult{true, context.rewards});
        });
}

void WallDefenceScreen::OnHealth(WallDefenceBehaviour& game, float now) {
    ShowHealth(now, game.hero->MaxHealth());
    // A game ends once. A hero who is healed by a late barrel and falls again, or who falls after
    // his victory, changes nothing more.
    if (now > 0 || game.HasFinished()) return;
    if (context.isImmortal) {
        if (game.hero->skill->IsReady()) game.hero->skill->Activate();
        ShowSuccess(LocalizableText{"{wall.mended}"}.Localize());
        // As this runs inside the notification of the health, the refill is put off to the next
        // frame.
        Frame::Get().Next(showing, [&game] { game.hero->health->Setup(game.hero->MaxHealth()); });
        return;
    }
    // The game is finished before the sequence plays, so a further blow meanwhile is stopped by
    // HasFinished above. The panel is left to the sequence, or comes at once if there is none.
    game.FinishGame(false);
    End(game);
    const auto show = [this] { finishedPanel->Show(WallDefenceResult{}); };
    if (game.loseBehaviour) game.loseBehaviour->PlaySequence(showing, show);
    else show();
}

void WallDefenceScreen::End(WallDefenceBehaviour& game) {
    controlArea->Hide();
    game.hero->gun->StopShooting();
    ShowControls(false);
}

void WallDefenceScreen::ShowControls(bool areThere) {
    // Works on the owning objects, so the parts disappear altogether and aren't just disabled.
    for (Behaviour* part : std::initializer_list<Behaviour*>{heart.Get(), health.Get(), skillButton.Get(),
                                                             skillCooldown.Get(), skull.Get(), totalEnemies.Get()}) {
        part->Owner().SetActive(areThere);
    }
}

void WallDefenceScreen::OnHide() {
    MiniGameScreen::OnHide();
    bossPanel->Hide();
    // Its OnHide also silences the crowd and ends the fireworks, which would otherwise go on
    // without the screen.
    finishedPanel->Hide();
}

void WallDefenceScreen::OnLeft() {
    // The context is moved out before anybody is told, so a callback that opens this screen again
    // doesn't lose its new one.
    const WallDefenceScreenContext ended = std::exchange(context, {});
    // When the running game itself has ended, for instance to be loaded anew, an undecided game
    // isn't reported as lost. A victory is still told.
    if (!isWon && RunningGame::Get().life.HasEnded()) return;  // it was put away, not lost
    // The exchange also clears isWon, so a victory can't be told a second time.
    const auto& tell = std::exchange(isWon, false) ? ended.onGameWon : ended.onGameLost;
    if (tell) tell();
}

void WallDefenceScreen::Describe(Fields& fields) {
    MiniGameScreen::Describe(fields);
    FIELDS(skillButton, skillCooldown, heart, skull, totalEnemies, bossPanel, finishedPanel);
}

// ---- its parts ----

void WallDefenceBossPanel::OnShow(WallDefenceEnemyBehaviour& boss) {
    bossName->SetText(boss.Name());
    // The bar takes a fraction: 30 left of 120 shows as 0.25.
    boss.CurrentHealth().Subscribe(showing,
                                   [this, &boss](float now) { healthBar->SetValue(now / boss.MaxHealth(), true); });
}

void WallDefenceBossPanel::Describe(Fields& fields) { FIELDS(bossName, healthBar); }

void WallDefenceFinishedPanel::OnShow(const WallDefenceResult& result) {
    skinSwitcher->ActivateSkin(result.isWon ? 1 : 0);
    if (result.rewards.empty()) rewards->Hide(TransitionMode::Force);
    else rewards->ShowAll(result.rewards);
    // Stands before the return below, so the autopilot gets past a lost game as well as a won one.
    if (IAutoPilot::IsActive()) Frame::Get().After(showing, 1, [this] { continueButton->Click(); });
    if (!result.isWon) return;
    crowdSound.Play(Owner().Get<AudioSource>());
    Frame::Get().After(fireworksSub, 1, [this] { Fireworks(); });
}

// Keeps itself going: each burst sets the timer for the next, at a random time between the two
// intervals. It stops when fireworksSub is renewed in OnHide.
void WallDefenceFinishedPanel::Fireworks() {
    if (fireworksEffect) fireworksEffect->Play();
    fireworksSound.Play();
    // Lets go of what the lifetime held, so that just one burst is due at a time.
    fireworksSub.Renew();
    Frame::Get().After(fireworksSub, Random::Engine().Float(fireworksIntervalMin, fireworksIntervalMax),
                       [this] { Fireworks(); });
}

void WallDefenceFinishedPanel::OnHide() {
    if (auto* crowd = Owner().Get<AudioSource>()) crowd->Stop();
    // Drops the burst that is still due. It would set off all later ones behind a hidden panel.
    fireworksSub.Renew();
    if (fireworksEffect) fireworksEffect->Stop();
}

void WallDefenceFinishedPanel::Describe(Fields& fields) {
    FIELDS(skinSwitcher, resultTitle, resultText, rewards, continueButton, fireworksEffect, crowdSound, fireworksSound,
           fireworksIntervalMin, fireworksIntervalMax);
}

}  // namespace dawn
