#include "game/screens/battles/BattlerHubScreen.h"
#include "game/ui/ResourcePanels.h"

#include <algorithm>

#include "engine/motion/SceneTweens.h"
#include "framework/camera/CameraController.h"
#include "framework/localization/Tokens.h"
#include "framework/localization/UnitWords.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/popups/Notifications.h"
#include "framework/ui/values/UIHelper.h"
#include "game/battles/arena/AdventureController.h"
#include "game/battles/arena/ArenaStoreController.h"
#include "game/battles/campaign/BattlerController.h"
#include "game/modes/BattleScreens.h"
#include "game/modules/Module.h"
#include "game/purchases/GamePurchases.h"
#include "game/survivors/AgentsController.h"
#include "game/ui/Pointer.h"

namespace dawn {

static BattlerOfflineController* Offline() {
    return BattlerMode::Get()->GetEntity().GetExistingController<BattlerOfflineController>();
}

// ---- the way ----

void BattlePanel::OnShow(const BattleOnTheWay& battle) {
    number->SetText(ToText(battle.index + 1));
    boss->SetActive(BattlerMode::Get()->GetBattle(battle.index).IsBoss());
    skin->ActivateSkin(static_cast<int>(battle.state));
}

void BattlePanel::Describe(Fields& fields) { FIELDS(number, boss, skin); }

void BattlerHubScreen::ShowBattles() {
    const BattlerMode& campaign = *BattlerMode::Get();
    const int current = campaign.Index(), first = std::max(0, current - 3);
    std::vector<BattleOnTheWay> shown;
    for (int index = first; index <= std::min(first + ShownBattles - 1, campaign.LastBattleIndex()); ++index) {
        using State = BattleOnTheWay::State;
        shown.push_back({index, index > current ? State::Locked : index < current ? State::Completed : State::Current});
    }
    battles->ShowAll(shown);
    std::vector<BattlerCard> cards;
    std::vector<UnitGroup::Unit> units;
    std::string name;
    if (campaign.HasUnfinishedBattle()) {
        units = EnemiesOf(campaign.CurrentBattle());
        for (const auto& unit : units) {
            if (unit && cards.size() < 5) cards.push_back({unit});
        }
        name = BossOf(units);
        rewards->ShowAll(AsRewardInfos(campaign.CurrentRewards()));
    } else {
        rewards->Hide();
    }
    waiting.Show(units);
    const float ours = UnitGroup::PowerOf(BestTeam()),
                theirs = UnitGroup::PowerOf(units) * campaign.Settings().enemiesPowerFactor;
    strength->SetActive(ours > 0 && theirs > 0);
    ourPower->SetText(BigNumber(ours).ToStatFormat());
    theirPower->SetText(BigNumber(theirs).ToStatFormat());
    if (strength->IsActiveSelf() && !outlooks.empty()) {
        const auto found =
            std::ranges::find_if(outlooks, [&](const Outlook& one) { return ours < one.below * theirs; });
        outlookText->SetText((found == outlooks.end() ? outlooks.back() : *found).text.Localize());
    } else {
        outlookText->SetText("");
    }
    balance->SetValue(ours + theirs > 0 ? ours / (ours + theirs) : 0);
    enemies->ShowAll(cards);
    battleText->SetText(!name.empty() ? name
                                      : LocalizableText{"{battle.number}"}.Localize({Tokens::Level(current + 1)}));
    battlerStartButton->SetInteractable(campaign.HasUnfinishedBattle());
}

void BattlerHubScreen::Enter(BattleMode& mode) {
    if (!std::exchange(mode.isTutorial, false)) return Game::LoadGameMode(mode);
    Frame::Get().After(Lifetime::Forever(), 0.1, [&mode] { Game::LoadGameMode(mode); });
}

// ---- the arena ----

void BattlerHubScreen::ShowArena(AdventureState state) {
    arena.Renew();
    AdventureMode& mode = *AdventureMode::Get();
    const bool isUnlocked = AdventureController::IsUnlocked(),
               isFinished = state == AdventureState::Died || state == AdventureState::Completed;
    arenaStartSkin->ActivateSkin(!isUnlocked ? 0 : isFinished ? 3 : state == AdventureState::InProgress ? 2 : 1);
    arenaIndicator->Owner().SetActive(isUnlocked && state == AdventureState::NotStarted && !arenaClicked);
    arenaStartButton->SetInteractable(!isFinished || !isUnlocked);
    arenaTimer->Owner().SetActive(isUnlocked);
    arenaProgress->Owner().SetActive(isUnlocked);
    if (!isUnlocked) {
        arenaText->SetText(arenaLocked.Localize());
        const auto explain = [this] { ShowWarning(arenaLocked.Localize()); };
        arenaStartButton->Clicks().Subscribe(arena, explain);
        storeButton->Clicks().Subscribe(arena, explain);
        return;
    }
    arenaTimer->SetTimer(mode.ResetTimer());
    arenaProgress->Follow(arena, [&mode] { return mode.ResetTimer() ? mode.ResetTimer()->Progress() : 0; });
    storeButton->Clicks().Subscribe(
        arena, [] { UiManager::Get().ShowUiElement(Screens::ArenaStoreScreen, {}, {.force = true}); });
    if (isFinished) return arenaText->SetText(arenaFinished.Localize());
    const auto& text = state == AdventureState::InProgress ? arenaStage : arenaReady;
    arenaText->SetText(text.Localize({Tokens::Level(mode.CurrentStageNumber()), Tokens::Amount(mode.MaxStages())}));
    arenaStartButton->Clicks().Subscribe(arena, [this, &mode] {
        arenaClicked = true;
        Enter(mode);
    });
}

void BattlerHubScreen::ShowHelper(QuestContext context) {
    if (context == QuestContext::ArenaShop) PointAtControl(storeButton.Get());
}

// ---- the screen ----

void BattlerHubScreen::OnShow() {
    ServicesRegistry::Register<IQuestHelper>(showing, *this);
    ShowBattles();
    battlerStartButton->Clicks().Subscribe(showing, [] { Enter(*BattlerMode::Get()); });
    offlineButton->Show(Offline());
    AdventureMode::Get()->CurrentState().Subscribe(showing, [this](AdventureState state) { ShowArena(state); });
    if (const auto* store = ArenaStoreController::Get()) {
        store->CanExchangeSomething().Subscribe(showing, [this](bool canExchange) {
            storeIndicator->Owner().SetActive(canExchange && AdventureController::IsUnlocked());
        });
    }
    ShowScene();
}

// The road, instead of the city.
void BattlerHubScreen::ShowScene() {
    if (!scene) return;
    const auto lookAtIt = [this] {
        if (auto* camera = ServicesRegistry::Get<ICameraController>()) camera->TurnOffWhile(showing);
    };
    if (hub) {
        lookAtIt();
        return curtain.Open();
    }
    curtain.Change([this, lookAtIt] {
        lookAtIt();
        hub = scene->Instantiate().Get<BattlerHubBehaviour>();
        hub->SetTargetPosition(Screen::Get().ToPixel(offlineButton->Owner().Position().XY()));
    });
}

void BattlerHubScreen::HideScene() {
    if (!hub) return curtain.Open();
    curtain.Change([this] {
        if (hub) Destroy(&hub->Owner());
    });
}

void BattlerHubScreen::OnHide() {
    arena.Renew();
    arenaTimer->RemoveTimer(true);
    offlineButton->Hide();
    HideScene();
}

void Outlook::Describe(Fields& fields) { FIELDS(below, text); }

void BattlerHubScreen::Describe(Fields& fields) {
    waiting.AddTo(fields);
    FIELDS(battleText, battles, rewards, enemies, strength, ourPower, theirPower, balance, outlookText, outlooks,
           battlerStartButton, offlineButton, arenaStartSkin, arenaStartButton, arenaIndicator, arenaText, arenaTimer,
           arenaProgress, storeButton, storeIndicator, arenaLocked, arenaReady, arenaStage, arenaFinished, scene);
}

// ---- what victories bring ----

void BattlerOfflineButton::OnShow(BattlerOfflineController& offline) {
    Merge(offline.Income().Stream().AsUnit(), offline.Active().Stream().AsUnit()).Subscribe(showing, [this, &offline] {
        const BigNumber income = offline.Income();
        const bool isThere = offline.Active() && income > 0;
        button->SetInteractable(isThere);
        progress->SetValue(offline.Active() ? offline.Progress() : 0);
        amount->SetText(income.ToStatFormat());
        skin->ActivateSkin(!isThere ? 0 : offline.IsFull() ? 2 : 1);
    });
    button->Clicks().Subscribe(
        showing, [] { UiManager::Get().ShowUiElement(Screens::BattlerOfflineScreen, {}, {.force = true}); });
    Message::Receive<OnNitraCollected>().Subscribe(showing, [this, &offline] {
        if (!offline.IsFull()) PunchScale(&amount->Owner(), {0.3f, 0.3f, 0}, 0.4f).Play(showing);
    });
}

void BattlerOfflineButton::Describe(Fields& fields) { FIELDS(button, progress, amount, skin); }

namespace {
// Half as much again for a video.
class DoubleBattlerOfflineRewardAdsHandler : public IRewardedAdHandler {
public:
    explicit DoubleBattlerOfflineRewardAdsHandler(BattlerOfflineScreen& screen) : screen(&screen) {}
    dawn::AdSource AdSource() const override { return AdSource::IncreaseOfflineIncome; }
    bool IsAvailable() const override { return isAvailable; }
    void OnSuccess() override {
        isAvailable = false;
        Offline()->Collect(true);
        OnFail();
    }
    void OnFail() override {
        if (screen) screen->Hide();
    }

private:
    Handle<BattlerOfflineScreen> screen;
    bool isAvailable = true;
};
}  // namespace

void BattlerOfflineScreen::OnShow() {
    BattlerOfflineController& offline = *Offline();
    const int won = BattlerMode::Get()->Index();
    const auto perHour = [&](int victories) {
        return Tokens::Amount(WholePieces(offline.IncomePerMinute(victories) * 60));
    };
    nowText->SetText(now.Localize({perHour(won)}));
    nextText->SetText(next.Localize({perHour(won + 1)}));
    offline.Income().Subscribe(showing, [this, &offline](BigNumber income) {
        progress->SetValue(offline.Progress());
        incomeText->SetText(income.ToStatFormat());
        timeText->SetText(time.Localize(
            {Tokens::OfflineTime(UIHelper::FormatTime(offline.OfflineTime())),
             Tokens::OfflineLimit(TwoSectionsTime(TimeSpan::FromSeconds(offline.OfflineLimit()), false))}));
    });
    collectButton->Clicks().Subscribe(showing, [this, &offline] {
        offline.Collect(false);
        Hide();
    });
    premiumPanel->Show();
    Message::Receive<AnyInAppPurchaseCompleted>().AsUnit().StartWith({}).Subscribe(
        showing, [this] { skinSwitcher->ActivateSkin(AgentsController::IsPremium() ? 1 : 0); });
    adsButton->Show(std::make_shared<DoubleBattlerOfflineRewardAdsHandler>(*this));
    adsButton->claimText->SetText(LocalizableText{"{battle.offline.collectMore}"}.Localize());
}

void BattlerOfflineScreen::Describe(Fields& fields) {
    FIELDS(progress, timeText, incomeText, nowText, nextText, premiumPanel, skinSwitcher, collectButton, adsButton,
           time, now, next);
}

}  // namespace dawn
