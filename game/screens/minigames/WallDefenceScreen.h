#pragma once

#include "engine/canvas/Graphic.h"
#include "engine/graphics/ParticleSystem.h"
#include "framework/ui/skins/SkinSwitcher.h"
#include "framework/ui/values/TimerText.h"
#include "game/city/WallDefenceContext.h"
#include "game/minigames/wall/WallDefenceBehaviour.h"
#include "game/screens/city/ScreenButton.h"
#include "game/screens/minigames/MiniGameScreen.h"
#include "game/screens/rewards/RewardPanel.h"

namespace dawn {

// Tells whether somebody is at the wall, and what it brings to send him away.
class WallDefenceStarterScreen : public UIElement<> {
public:
    Handle<SkinSwitcher> skinSwitcher;  // 0: somebody is there
    Handle<Label> about;
    Handle<TimerText> timer;
    Handle<RewardPanel> reward;
    Handle<Button> goButton;

    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

class WallDefenceBossPanel : public UIElement<WallDefenceEnemyBehaviour> {
public:
    Handle<Label> bossName;
    Handle<ProgressBar> healthBar;

    void Describe(Fields& fields) override;

protected:
    void OnShow(WallDefenceEnemyBehaviour& boss) override;
};

// How a game ended, and what that brings.
struct WallDefenceResult {
    bool isWon = false;
    RewardInfos rewards;
};
class WallDefenceFinishedPanel : public UIElement<WallDefenceResult> {
public:
    Handle<SkinSwitcher> skinSwitcher;  // 1: won
    Handle<Label> resultTitle, resultText;
    Handle<RewardLayout> rewards;
    Handle<Button> continueButton;
    AudioClipPlayback crowdSound;  // plays on its own source, until the panel hides
    AudioClipPlayback fireworksSound;
    Handle<ParticleSystem> fireworksEffect;
    float fireworksIntervalMin = 3, fireworksIntervalMax = 5;

    void Describe(Fields& fields) override;

protected:
    void OnShow(const WallDefenceResult& result) override;
    void OnHide() override;

private:
    void Fireworks();
    Lifetime fireworksSub;
};

class WallDefenceScreen : public MiniGameScreen {
public:
    Handle<Button> skillButton;
    Handle<Image> skillCooldown, heart, skull;
    Handle<Label> totalEnemies;
    Handle<WallDefenceBossPanel> bossPanel;
    Handle<WallDefenceFinishedPanel> finishedPanel;

    void Describe(Fields& fields) override;

    // Goes on to the city when the game is over.
    void OnBackButton() override {
        if (finishedPanel->IsShowing()) Hide();
        else MiniGameScreen::OnBackButton();
    }

protected:
    void OnShow() override;
    void OnHide() override;
    bool CanExitManually() const override { return context.canExitManually; }
    void OnLeft() override;

private:
    Task<> Play(CancellationToken cancel);
    void Follow(WallDefenceBehaviour& game);
    void OnHealth(WallDefenceBehaviour& game, float now);
    // Ends the game, so that nothing can be done any more.
    void End(WallDefenceBehaviour& game);
    void ShowControls(bool areThere);

    WallDefenceScreenContext context;
    bool isWon = false;
};

// The button over the city.
class WallDefenceButton : public ScreenButton {};

// Waits while somebody is at the wall.
class WallDefenceIndicator : public AttentionIndicator {
    void Follow(Lifetime& showing, Callback<void(bool)> tell) const override;
};

}  // namespace dawn
