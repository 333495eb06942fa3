#pragma once

#include "framework/ui/motions/Curtain.h"
#include "framework/ui/values/TimerText.h"
#include "game/ads/RewardedAds.h"
#include "game/battles/campaign/BattlerOfflineController.h"
#include "game/battles/campaign/HubScene.h"
#include "game/modes/AdventureMode.h"
#include "game/quests/QuestHelper.h"
#include "game/screens/battles/BattlePanels.h"
#include "game/screens/city/PremiumAdvPanel.h"
#include "game/screens/rewards/RewardPanel.h"
#include "game/ui/AdsButton.h"

namespace dawn {

// Shows the battles as bulbs on a wire: those that are won shine, the next one is larger.
class WayOfBattles : public Graphic {
public:
    static constexpr int Shown = 8;
    Handle<Look> won, next, later;
    Handle<Sprite> crown;  // over a boss

    void Draw(Painter& painter, const Placed& place, Color tint) const override;
    void Describe(Fields& fields) override;

private:
    void DrawWire(Painter& painter, const Placed& place, Color tint) const;
};

// What victories have brought while nobody looked. Opens the screen where that is collected.
class BattlerOfflineButton : public UIElement<BattlerOfflineController> {
public:
    Handle<Button> button;
    Handle<ProgressBar> progress;
    Handle<Label> amount;
    Handle<SkinSwitcher> skin;  // 0 nothing yet, 1 some, 2 full
    void Describe(Fields& fields) override;

protected:
    void OnShow(BattlerOfflineController& offline) override;
};

// A part of what a victory brings. It lies at the enemies' feet.
class PrizePanel : public RewardPanel {};

// What is said of a battle that the best team would end with a smaller lead, if it used no skills: see UnseenBattle.
struct Outlook {
    float below = 0;
    LocalizableText text;
    void Describe(Fields& fields);
};

// From here players go to the next battle and into the arena.
class BattlerHubScreen : public UIElement<>, public IQuestHelper {
public:
    Handle<Label> battleText;  // says who waits there, or which battle it is
    Lineup waiting;
    Handle<WayOfBattles> battles;
    Handle<PanelsLayout<PrizePanel>> rewards;        // of the next battle
    Handle<PanelsLayout<BattlerCardPanel>> enemies;  // of the next battle
    Handle<SceneObject> strength;                    // shows the strength of both sides
    Handle<Label> ourPower, theirPower;
    Handle<ProgressBar> balance;
    Handle<Label> outlookText;
    std::vector<Outlook> outlooks;       // the worst first; the last one counts for all better teams
    LocalizableText allBeaten, whatNow;  // shown after the last battle
    Handle<Button> battlerStartButton;
    Handle<BattlerOfflineButton> offlineButton;

    Handle<SkinSwitcher> arenaStartSkin;  // 0 locked, 1 not started, 2 in progress, 3 finished
    Handle<Button> arenaStartButton;
    Handle<Image> arenaIndicator;
    Handle<Label> arenaText;
    Handle<TimerText> arenaTimer;
    Handle<ProgressBar> arenaProgress;
    Handle<Button> storeButton;
    Handle<Image> storeIndicator;
    LocalizableText arenaLocked, arenaReady, arenaStage, arenaFinished;
    Handle<Template> scene;

    void ShowHelper(QuestContext context) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    void OnHide() override;

private:
    void ShowBattles();
    void ShowArena(AdventureState state);
    void ShowScene();
    void HideScene();
    void Change(Callback<void()> view);
    static void Enter(class BattleMode& mode);

    bool arenaClicked = false;
    Lifetime arena;
    Curtain curtain;
    Handle<BattlerHubBehaviour> hub;
};

class BattlerOfflineScreen : public UIElement<> {
public:
    Handle<ProgressBar> progress;
    Handle<Label> timeText, incomeText, nowText, nextText;
    Handle<PremiumAdvPanel> premiumPanel;
    Handle<SkinSwitcher> skinSwitcher;  // 1: the player pays for longer absences
    Handle<Button> collectButton;
    Handle<AdsButton> adsButton;
    LocalizableText time, now, next;

    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

}  // namespace dawn
