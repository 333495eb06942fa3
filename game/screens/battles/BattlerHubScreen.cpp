/*
 * Drives the battle hub: the wire of bulbs for the campaign, the next fight with its forecast, the
 * arena entrance, and the income that gathers offline. Showing the hub fills the campaign part
 * once, while the arena part is rebuilt whenever its state changes. Most subscriptions live as
 * long as the screen is showing; the arena's have a lifetime of their own, which must be renewed
 * before each rebuild and on hiding. The 3D road is created and destroyed behind a curtain. The
 * offline button and the collecting screen read the same controller, fetched from the campaign
 * mode.
 */
#include "game/screens/battles/BattlerHubScreen.h"
#include "game/ui/ResourcePanels.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/motion/SceneTweens.h"
#include "framework/camera/CameraController.h"
#include "framework/localization/Tokens.h"
#include "framework/localization/UnitWords.h"
#include "framework/session/RunningGame.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/popups/Notifications.h"
#include "framework/ui/values/UIHelper.h"
#include "game/battles/UnseenBattle.h"
#include "game/battles/arena/AdventureController.h"
#include "game/battles/arena/ArenaStoreController.h"
#include "game/battles/campaign/BattlerController.h"
#include "game/loading/LoadingScreen.h"
#include "game/modes/BattleScreenIds.h"
#include "game/modules/Module.h"
#include "game/purchases/GamePurchases.h"
#include "game/survivors/AgentsController.h"
#include "game/ui/Pointer.h"

namespace dawn {

// The collecting screen and its ad handler dereference the result at once, so the controller has
// to exist by the time either is used.
static BattlerOfflineController* Offline() {
    return BattlerMode::Get()->GetEntity().GetExistingController<BattlerOfflineController>();
}

// ---- the way ----

// How low the wire hangs there, from 0 at its left nail to 1. Beyond both it goes on to the next ones.
static float Sag(float share) { return 56 * std::abs(std::sin(Pi * share)); }

// Builds one strip of quads along the sagging curve. Shares run from -2.5 to 3.5, six spans of 21
// pieces each, so the wire continues well past both edges of the rectangle.
void WayOfBattles::DrawWire(Painter& painter, const Placed& place, Color tint) const {
    constexpr int pieces = 126;
    constexpr float thick = 3, beyond = 2.5f;
    const Rect& at = place.rect;
    std::vector<PaintVertex> vertices;
    std::vector<uint16_t> indices;
    for (int i = 0; i <= pieces; ++i) {
        const float share = Lerp(-beyond, 1 + beyond, static_cast<float>(i) / pieces);
        // Y grows upwards here: the nails are at the top edge of the rectangle, and the sag is
        // subtracted from it.
        const Vector2 point{at.x + at.width * share, at.y + at.height - Sag(share)};
        for (float side : {thick, -thick})
            vertices.push_back({point + Vector2{0, side}, Color::Hex(0x1A1210) * tint, {}});
        // Each step adds two vertices, so step i starts at 2 * i. The 127 steps make 254 vertices,
        // which fits 16-bit indices.
        const auto last = static_cast<uint16_t>(2 * i);
        // The last pair only closes the quad before it. Indices from there would point past the
        // end of the vertices.
        if (i < pieces)
            for (int corner : {0, 2, 1, 1, 2, 3}) indices.push_back(static_cast<uint16_t>(last + corner));
    }
    painter.DrawMesh(place, vertices, indices, nullptr);
}

// Draws a fan of 24 triangles around the middle. The light fades out because the rim has the same
// colour with alpha 0, and the painter blends between the two.
static void DrawGlow(Painter& painter, const Placed& place, Vector2 middle, float reach, Color light) {
    constexpr int corners = 24;
    std::vector<PaintVertex> vertices{{middle, light, {}}};
    std::vector<uint16_t> indices;
    for (int i = 0; i < corners; ++i) {
        const float angle = 2 * Pi * static_cast<float>(i) / corners;
        vertices.push_back({middle + Vector2{Cos(angle), Sin(angle)} * reach, light.WithAlpha(0), {}});
        // The modulo closes the circle: for i = 23 the neighbour is 1 + 24 % 24 = 1, the first
        // vertex on the rim.
        for (int index : {0, 1 + (i + 1) % corners, 1 + i}) indices.push_back(static_cast<uint16_t>(index));
    }
    painter.DrawMesh(place, vertices, indices, nullptr);
}

void WayOfBattles::Draw(Painter& painter, const Placed& place, Color tint) const {
    const BattlerMode& campaign = *BattlerMode::Get();
    const int current = campaign.Index();
    // Keeps three won battles in view before the current one, but stops at both ends of the
    // campaign. With 20 battles, current 10 gives first 7 and shows 7 to 14; current 18 would give
    // 15 and is held at 12, so that all eight places are filled. The inner max keeps the upper
    // bound from falling below 0 in a campaign shorter than eight, which std::clamp doesn't allow.
    const int first = std::clamp(current - 3, 0, std::max(0, campaign.LastBattleIndex() + 1 - Shown));
    DrawWire(painter, place, tint);
    for (int i = 0; i < Shown && first + i <= campaign.LastBattleIndex(); ++i) {
        const int index = first + i;
        // Bulbs sit in the middle of eight equal parts, the first at 0.0625 and the last at
        // 0.9375, so none hangs on a nail.
        const float size = index == current ? 122 : 78, share = (static_cast<float>(i) + 0.5f) / Shown;
        const Vector2 hook{place.rect.x + place.rect.width * share, place.rect.y + place.rect.height - Sag(share)};
        // The top of the bulb ends 14 below the wire whatever its size, while the socket reaches
        // down to 18. The bulb is painted later and covers that overlap of 4, so no gap shows.
        const Vector2 middle = hook - Vector2{0, 14 + size / 2};
        // Copies the whole placement and replaces only the rectangle, so the parts keep everything
        // else that the wire is drawn with.
        const auto around = [&](Vector2 center, float width, float height) {
            Placed one = place;
            one.rect = {center.x - width / 2, center.y - height / 2, width, height};
            return one;
        };
        const std::array<PaintVertex, 4> socket{{{hook + Vector2{-11, 4}, Color::Hex(0x1A1210) * tint, {}},
                                                 {hook + Vector2{11, 4}, Color::Hex(0x1A1210) * tint, {}},
                                                 {hook + Vector2{11, -18}, Color::Hex(0x1A1210) * tint, {}},
                                                 {hook + Vector2{-11, -18}, Color::Hex(0x1A1210) * tint, {}}}};
        painter.DrawMesh(place, socket, std::array<uint16_t, 6>{0, 1, 2, 0, 2, 3}, nullptr);
        // Drawn before the bulb, so that the light lies behind it. The next battle glows as well
        // as the won ones.
        if (index <= current) DrawGlow(painter, place, middle, size * 1.15f, Color::Hex(0xFFD98A).WithAlpha(0.4f));
        if (const Look* look = (index < current ? won : index > current ? later : next).Get())
            painter.DrawLook(around(middle, size, size), *look, tint);
        const Placed number = around(middle, size * 0.74f, size * 0.5f);
        const TextLayout text =
            TextLayout::Fit(ToText(index + 1), {.size = size * 0.4f, .bold = true}, number.rect.Size(), true);
        painter.DrawText(number, text, Color::Hex(index > current ? 0xE8DEF0 : 0x33241A) * tint);
        if (crown && campaign.GetBattle(index).IsBoss())
            painter.DrawSprite(around(middle + Vector2{0, size / 2 + 2}, 46, 46), *crown, tint, FillWay::None, 1);
    }
}

void WayOfBattles::Describe(Fields& fields) {
    Graphic::Describe(fields);
    FIELDS(won, next, later, crown);
}

// Shows the enemies of the next battle, or the player's own best team once nothing is left to
// fight. In that case units stays empty, and so does the name.
void BattlerHubScreen::ShowBattles() {
    const BattlerMode& campaign = *BattlerMode::Get();
    std::vector<BattlerCard> cards;
    std::vector<UnitGroup::Unit> units;
    std::string name;
    if (campaign.HasUnfinishedBattle()) {
        units = EnemiesOf(campaign.CurrentBattle());
        name = BossOf(units);
        rewards->ShowAll(AsRewardInfos(campaign.CurrentRewards()));
    } else {
        rewards->Hide();
    }
    const bool isAnybodyLeft = campaign.HasUnfinishedBattle();
    const auto there = isAnybodyLeft ? units : BestTeam();
    waiting.Show(there);
    for (const auto& unit : there) {
        // Places of a team may be empty and are skipped. The cards get no selector, so a tap on
        // one tells about the skill.
        if (unit && cards.size() < 5) cards.push_back({unit});
    }
    const float ours = UnitGroup::PowerOf(BestTeam()),
                theirs = UnitGroup::PowerOf(units) * campaign.Settings().enemiesPowerFactor;
    // The comparison needs two sides with some power. The forecast below depends on this too: it
    // runs only if the comparison is active, so no battle is rehearsed without one.
    strength->SetActive(ours > 0 && theirs > 0);
    ourPower->SetText(BigNumber(ours).ToStatFormat());
    theirPower->SetText(BigNumber(theirs).ToStatFormat());
    if (strength->IsActiveSelf() && !outlooks.empty()) {
        // Power alone doesn't know who beats whom, nor that one strong hero can't be everywhere.
        UnseenBattle rehearsal(false);
        // Fights the next battle out with the best team, without showing it, only to learn by how
        // much that team would lead.
        rehearsal.Fight(BestTeam(), EnemiesOf(campaign.CurrentBattle()));
        // Takes the first outlook whose limit lies above the lead, so the list must be sorted by
        // rising limits. With limits 0.2, 0.5 and 0.8, a lead of 0.3 gives the second text, and
        // 0.9 falls through to the last one.
        const auto found =
            std::ranges::find_if(outlooks, [&](const Outlook& one) { return rehearsal.Lead() < one.below; });
        outlookText->SetText((found == outlooks.end() ? outlooks.back() : *found).text.Localize());
    } else {
        outlookText->SetText(isAnybodyLeft ? "" : whatNow.Localize());
    }
    // Our share of the total: 300 against 100 fills 0.75 of the bar. Without any power on either
    // side the division is avoided and the bar is empty.
    balance->SetValue(ours + theirs > 0 ? ours / (ours + theirs) : 0);
    enemies->ShowAll(cards);
    // A boss's name goes before the battle's number.
    battleText->SetText(!isAnybodyLeft ? allBeaten.Localize()
                        : !name.empty()
                            ? name
                            : LocalizableText{"{battle.number}"}.Localize({Tokens::Level(campaign.Level())}));
    battlerStartButton->Owner().SetActive(isAnybodyLeft);
}

// Reads the tutorial flag and clears it in one step, so only the first entry after it was set
// takes the delayed way. That delay hangs on the life of the running game and not on this
// screen's, so hiding the hub meanwhile doesn't cancel it.
void BattlerHubScreen::Enter(BattleMode& mode) {
    if (!std::exchange(mode.isTutorial, false)) return Game::LoadGameMode(mode);
    Frame::Get().After(RunningGame::Get().life, 0.1, [&mode] { Game::LoadGameMode(mode); });
}

// ---- the arena ----

void BattlerHubScreen::ShowArena(AdventureState state) {
    // Ends the subscriptions made for the previous state. Without this they would pile up with
    // every change, and one tap would be answered several times.
    arena.Renew();
    AdventureMode& mode = *AdventureMode::Get();
    const bool isUnlocked = AdventureController::IsUnlocked(),
               isFinished = state == AdventureState::Died || state == AdventureState::Completed;
    // Being locked outranks every state, so a finished run behind a locked door still shows skin
    // 0.
    arenaStartSkin->ActivateSkin(!isUnlocked ? 0 : isFinished ? 3 : state == AdventureState::InProgress ? 2 : 1);
    arenaIndicator->Owner().SetActive(isUnlocked && state == AdventureState::NotStarted && !arenaClicked);
    // Only an unlocked, finished arena refuses taps. A locked one must accept them, or the
    // explanation below could never appear.
    arenaStartButton->SetInteractable(!isFinished || !isUnlocked);
    // Locked doors look so, and still answer.
    for (Button* door : {arenaStartButton.Get(), storeButton.Get()})
        door->Owner().GetOrAdd<CanvasGroup>().alpha = isUnlocked ? 1 : 0.5f;
    arenaTimer->Owner().SetActive(isUnlocked);
    arenaProgress->Owner().SetActive(isUnlocked);
    if (!isUnlocked) {
        arenaText->SetText(arenaLocked.Localize());
        const auto explain = [this] { ShowWarning(arenaLocked.Localize()); };
        arenaStartButton->Clicks().Subscribe(arena, explain);
        storeButton->Clicks().Subscribe(arena, explain);
        // Leaves before the timers and the real click actions are attached, so a locked door does
        // nothing but explain itself.
        return;
    }
    arenaTimer->Follow(arena, [&mode] { return mode.ResetTimer(); });
    // There may be no reset timer, in which case the bar stays empty.
    arenaProgress->Follow(arena, [&mode] { return mode.ResetTimer() ? mode.ResetTimer()->Progress() : 0; });
    storeButton->Clicks().Subscribe(
        arena, [] { UiManager::Get().ShowUiElement(Screens::ArenaStoreScreen, {}, {.force = true}); });
    // The store has its click action by now and stays reachable after a finished run; only the
    // start button goes without one.
    if (isFinished) return arenaText->SetText(arenaFinished.Localize());
    const auto& text = state == AdventureState::InProgress ? arenaStage : arenaReady;
    arenaText->SetText(text.Localize({Tokens::Level(mode.CurrentStageNumber()), Tokens::Amount(mode.MaxStages())}));
    arenaStartButton->Clicks().Subscribe(arena, [this, &mode] {
        // Keeps the indicator off from the next refresh on, for as long as this screen object
        // exists.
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

// Fades the view, except on the way from one place to another, where nothing is seen that could fade.
void BattlerHubScreen::Change(Callback<void()> view) {
    if (RunningGame::Get().isMoving || LoadingScreen::Get().IsShown()) view();
    else curtain.Change(std::move(view));
}

// Shows the road, in the city's place.
void BattlerHubScreen::ShowScene() {
    if (!scene) return;
    const auto lookAtIt = [this] {
        if (auto* camera = ServicesRegistry::Get<ICameraController>()) camera->TurnOffWhile(showing);
    };
    if (hub) {
        // A road that is still there is used again, so there is never a second one beside it.
        hub->ShowLand();
        lookAtIt();
        return curtain.Open();
    }
    Change([this, lookAtIt] {
        lookAtIt();
        hub = scene->Instantiate().Get<BattlerHubBehaviour>();
        hub->ShowLand();
        Frame::Get().Next(showing, [this] {  // it has its place then
            // The hub may have been destroyed during the frame in between, so it is tested again.
            if (hub) hub->SetTargetPosition(Screen::Get().ToPixel(offlineButton->Owner().Position().XY()));
        });
    });
}

void BattlerHubScreen::HideScene() {
    if (!hub) return curtain.Open();
    // The curtain may run this later, when the road is already gone, hence the second test.
    Change([this] {
        if (hub) Destroy(&hub->Owner());
    });
}

void BattlerHubScreen::OnHide() {
    // This lifetime isn't bound to showing, so the arena's subscriptions have to be ended by hand.
    arena.Renew();
    offlineButton->Hide();
    HideScene();
}

void Outlook::Describe(Fields& fields) { FIELDS(below, text); }

void BattlerHubScreen::Describe(Fields& fields) {
    waiting.AddTo(fields);
    FIELDS(battleText, battles, rewards, enemies, strength, ourPower, theirPower, balance, outlookText, outlooks,
           allBeaten, whatNow, battlerStartButton, offlineButton, arenaStartSkin, arenaStartButton, arenaIndicator,
           arenaText, arenaTimer, arenaProgress, storeButton, storeIndicator, arenaLocked, arenaReady, arenaStage,
           arenaFinished, scene);
}

// ---- what victories bring ----

void BattlerOfflineButton::OnShow(BattlerOfflineController& offline) {
    // Either value may change alone, so both streams lead to one update that reads everything
    // afresh. The controller is captured by reference and has to outlive the showing.
    Merge(offline.Income().Stream().AsUnit(), offline.Active().Stream().AsUnit()).Subscribe(showing, [this, &offline] {
        const BigNumber income = offline.Income();
        const bool isThere = offline.Active() && income > 0;
        button->SetInteractable(isThere);
        progress->SetValue(offline.Active() ? offline.Progress() : 0);
        amount->SetText(income.ToStatFormat());
        // Full counts only while there is something to collect; an inactive controller gives skin
        // 0 even at its limit.
        skin->ActivateSkin(!isThere ? 0 : offline.IsFull() ? 2 : 1);
    });
    button->Clicks().Subscribe(
        showing, [] { UiManager::Get().ShowUiElement(Screens::BattlerOfflineScreen, {}, {.force = true}); });
    Message::Receive<OnNitraCollected>().Subscribe(showing, [this, &offline] {
        // The amount jumps with each collected piece, but stays still once the limit is reached.
        if (!offline.IsFull()) PunchScale(&amount->Owner(), {0.3f, 0.3f, 0}, 0.4f).Play(showing);
    });
}

void BattlerOfflineButton::Describe(Fields& fields) { FIELDS(button, progress, amount, skin); }

namespace {
// Pays half as much again for a video.
class DoubleBattlerOfflineRewardAdsHandler : public IRewardedAdHandler {
public:
    explicit DoubleBattlerOfflineRewardAdsHandler(BattlerOfflineScreen& screen) : screen(&screen) {}
    dawn::AdSource AdSource() const override { return AdSource::IncreaseOfflineIncome; }
    bool IsAvailable() const override { return isAvailable; }
    Gain Brings() const override {
        // Below one whole piece there is nothing worth a video: an income of 0.4 is announced as
        // nothing yet.
        return Offline()->Income() >= BigNumber::One ? Gain() : Gain::Nothing("{gain.nothingYet}");
    }
    void OnSuccess() override {
        // One handler serves one video. The screen makes a new handler each time it is shown,
        // which makes the offer available again.
        isAvailable = false;
        Offline()->Collect(true);
        // Success and failure end alike, by closing the screen; the income has been collected by
        // then.
        OnFail();
    }
    void OnFail() override {
        // The screen may be gone when the video ends, so the handle is tested first.
        if (screen) screen->Hide();
    }

private:
    Handle<BattlerOfflineScreen> screen;
    bool isAvailable = true;
};
}  // namespace

void BattlerOfflineScreen::OnShow() {
    BattlerOfflineController& offline = *Offline();
    // The index of the current battle serves as the number of victories, so won + 1 below is the
    // income after one more.
    const int won = BattlerMode::Get()->Index();
    const auto perHour = [&](int victories) {
        // The controller reckons by the minute: 0.5 a minute is written as 30 an hour.
        return Tokens::Amount(WholePieces(offline.IncomePerMinute(victories) * 60));
    };
    nowText->SetText(now.Localize({perHour(won)}));
    nextText->SetText(next.Localize({perHour(won + 1)}));
    // After the last battle no further victory can raise the income, so the promise is hidden.
    nextText->Owner().SetActive(BattlerMode::Get()->HasUnfinishedBattle());
    // Bar, amount and times are refreshed together, whenever the income reports a value.
    offline.Income().Subscribe(showing, [this, &offline](BigNumber income) {
        progress->SetValue(offline.Progress());
        incomeText->SetText(income.ToStatFormat());
        const auto written = [](float seconds) { return TwoSectionsTime(TimeSpan::FromSeconds(seconds), false); };
        timeText->SetText(time.Localize({Tokens::OfflineTime(written(offline.OfflineTime())),
                                         Tokens::OfflineLimit(written(offline.OfflineLimit()))}));
    });
    collectButton->Clicks().Subscribe(showing, [this, &offline] {
        // After a video, closing pays what it was watched for.
        if (adsButton->CurrentState() != AdsButton::State::Success) offline.Collect(false);
        Hide();
    });
    premiumPanel->Show();
    // StartWith sets the skin right away; afterwards any completed purchase checks it again, so
    // buying premium here shows at once.
    Message::Receive<AnyInAppPurchaseCompleted>().AsUnit().StartWith({}).Subscribe(
        showing, [this] { skinSwitcher->ActivateSkin(AgentsController::IsPremium() ? 1 : 0); });
    adsButton->Show(std::make_shared<DoubleBattlerOfflineRewardAdsHandler>(*this));
    adsButton->viewAdsText->SetText(LocalizableText{"{battle.offline.watch}"}.Localize());
    adsButton->claimText->SetText(LocalizableText{"{battle.offline.collectMore}"}.Localize());
}

void BattlerOfflineScreen::Describe(Fields& fields) {
    FIELDS(progress, timeText, incomeText, nowText, nextText, premiumPanel, skinSwitcher, collectButton, adsButton,
           time, now, next);
}

}  // namespace dawn
