/*
 * Offers a race against other racers, shows it over the city and in its own windows, and closes it
 * after the finish. RacingEventInvoker shows nothing itself: it tries to start a race each second
 * and looks for its end at several moments. The windows form a chain: the start screen opens the
 * race screen as it hides, the race screen opens the finish screen in the state WaitingForFinish,
 * and the finish screen ends the event as it hides. All of them read one shared
 * RacingEventInstance. Their motion runs on unscaled time, so a change of the game's time scale
 * does not slow it.
 */
#include "game/screens/racing/RacingScreens.h"

#include "engine/frame/Frame.h"
#include "engine/frame/Timing.h"
#include "engine/input/Input.h"
#include "engine/motion/SceneTweens.h"
#include "engine/random/Random.h"
#include "engine/text/Markup.h"
#include "engine/text/Text.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/scenarios/Unasked.h"
#include "framework/session/GameStatusBuilder.h"
#include "framework/ui/ScreenParts.h"
#include "game/racing/RacingScreenIds.h"
#include "game/ui/GameViewPanels.h"

namespace dawn {

// ---- over the city ----

static bool CanPerformAction() {
    // The controller is tested first, so callers may use it without a test of their own once this
    // is true.
    return RacingEventController::Current() &&
           ServicesRegistry::Get<IGameInstance>()->SessionState() != SessionState::Loading &&
           !UiManager::Get().LockedOrPreparing();
}

// Offers a race, but never begins one behind the player's back, or while somebody talks to him.
void RacingEventInvoker::OfferRace() {
    // TryStart stands last because it begins the race: all other conditions must hold before it is
    // called, and Announce follows only its success.
    if (CanPerformAction() && IsPlayerFree() && IsUnaskedAllowed() && RacingEventController::Current()->TryStart())
        Announce();
}
// Tells of a race that is on, as is its button over the city. Only this window waits for a moment of its own.
void RacingEventInvoker::Announce() {
    const RacingEventInstancePtr race = RacingEventController::Current()->Instance();
    ShowUnasked(Screens::RacingEventStartScreen, race,
                {
                    .priority = UiPriorities::RacingEvent,
                    .condition = [race] { return race->State() == RacingEventState::Active; },
                    .cancel = CancellationToken(showing),
                });
}
void RacingEventInvoker::ShowFinish() {
    // TryFinish is likewise left to the end. What opens is the race screen, whose own subscription
    // sees WaitingForFinish and puts the finish screen over it.
    if (!CanPerformAction() || !RacingEventController::Current()->TryFinish()) return;
    // When its turn comes the player may have something else to do.
    UiManager::Get().ShowUiElement(Screens::RacingEventScreen, RacingEventController::Current()->Instance().Get(),
                                   {.priority = UiPriorities::RacingEvent, .condition = IsPlayerFree});
}

void RacingEventInvoker::OnShow() {
    // Nothing is to be seen here; the work hangs on the showing scope.
    Owner().SetActive(false);
    const auto* races = RacingEventController::Current();
    if (!races) return;
    const auto& race = races->Instance().Get();
    // OfferRace announces only a race that it has just started. One that was already active, and
    // whose window was held back, needs this call.
    if (race && race->State() == RacingEventState::Active && WasHeldBack(Screens::RacingEventStartScreen)) Announce();
    NowAndEvery(1).Subscribe(showing, [this] { OfferRace(); });
    GameStatusBuilder().BuildAsObservable().Subscribe(showing, ShowFinish);
    // The end of a race may come while ShowFinish is not allowed to act, so it is tried again
    // after any window hides, one frame later.
    DelayedFrames(1, UiManager::Get().OnAfterHide().AsUnit()).Subscribe(showing, ShowFinish);
    DelayedFrames(1, RacingEventController::Current()->Instance().Stream())
        .Subscribe(showing, [this](const RacingEventInstancePtr& race) {
            // Drops the wait for the former race before the new one is followed. Without this an
            // old race could still call ShowFinish.
            finishing.Renew();
            if (!race) return;
            race->State()
                .Stream()
                .First([](RacingEventState state) { return state == RacingEventState::WaitingForFinish; })
                .Subscribe(finishing, [] { ShowFinish(); });
        });
}

// None once it is decided.
static std::shared_ptr<SimpleTimer> TimeOf(const RacingEventInstancePtr& race) {
    return race && race->State() == RacingEventState::Active ? race->Timer() : nullptr;
}

void RacingEventGameViewPanel::OnShow() {
    const auto* races = RacingEventController::Current();
    if (!races) return Owner().SetActive(false);
    races->Instance().Subscribe(showing, [this](const RacingEventInstancePtr& race) { Follow(race); });
    // The function is asked for the timer of the present race, so a new race needs no new call of
    // Follow.
    time->Follow(showing, [races] { return TimeOf(races->Instance()); });
    button->Clicks().Subscribe(showing, [races] {
        if (races->Instance().Get())
            UiManager::Get().ShowUiElement(Screens::RacingEventScreen, races->Instance().Get());
    });
}

void RacingEventGameViewPanel::Follow(const RacingEventInstancePtr& race) {
    // Ends the subscriptions to the former race, and does so before the test for null: otherwise
    // its place could still be written here after it has gone.
    racing.Renew();
    Owner().SetActive(race != nullptr);
    if (!race) return;
    icon.LoadImmediate(race->Config().icon);
    race->Player().place.Subscribe(racing, [this](int now) { place->SetText(std::to_string(now)); });
    // Follows changes and not the first value, so the number jumps when the place really changes
    // and not when the panel appears.
    race->Player().place.Changes().Subscribe(racing, [this] {
        PunchScale(&place->Owner(), {0.4f, 0.4f, 0}, 0.5f, 4).SetTime(TimeKind::Unscaled).Play(showing);
    });
}

void RacingEventGameViewPanel::Describe(Fields& fields) { FIELDS(icon, place, time, button); }

// ---- what there is to win, and how ----

void RacingEventPlacePanel::OnShow(RacingEventInstance& race) {
    // Places count from 0 here, so index 0 is the first place for the skin and for the rewards
    // alike.
    skin->ActivateSkin(placeIndex);
    rewards->ShowAll(AsRewardInfos(race.Config().GetRewards(placeIndex)));
}
void RacingEventPlacePanel::Describe(Fields& fields) { FIELDS(placeIndex, skin, rewards); }

void RacingEventActivityPanel::OnShow(IPointsSource& source) {
    icon.LoadImmediate(source.Icon());
    description->SetText(source.Description().Localize());
    amount->SetText(source.CountsHere() ? "+" + std::to_string(source.Amount()) : "—");
    button->Clicks().Subscribe(showing, [this, &source] {
        // The action is fetched before the message that asks the window to hide, and is then
        // called from a local copy. A source that does not count here leaves the window open.
        const auto go = source.HelperAction();
        if (source.CountsHere()) SendHierarchy(*this, HideIntentionMessage{});
        go();  // or says why there is no way
    });
}
void RacingEventActivityPanel::Describe(Fields& fields) { FIELDS(icon, description, amount, button); }

// ---- a racer ----

static float ShareOf(const RacingLane& lane) {
    // The part of the track that is done: 150 points of 200 required give 0.75, and 1 is the
    // finish.
    return (lane.unit->points.Get() / BigNumber(lane.race->Config().pointsRequired)).AsFloat();
}

void RacingEventUnitPanel::OnShow(const RacingLane& lane) {
    skin->ActivateSkin(lane.index);
    icon.LoadImmediate(lane.unit->Avatar().Portrait());
    const std::string called = lane.unit->Avatar().Name();
    // With a limit of 10, a name of 12 symbols keeps its first 10 and gets three dots, while one
    // of exactly 10 stays whole.
    name->SetText(Literal(TextLength(called) > maxNameSymbols ? Substring(called, 0, maxNameSymbols) + "..." : called));
    lane.unit->points.Subscribe(showing, [this](BigNumber now) { points->SetText(now.ToString()); });
    // The first three places have skins 0 to 2, and all from the fourth on share skin 3.
    lane.unit->place.Subscribe(showing, [this](int place) { placeSkin->ActivateSkin(std::clamp(place - 1, 0, 3)); });

    // The position outlasts the showing, so a car drives on from where it was last seen. If that
    // is ahead of the present share, as in a new race, the car is set down there at once and does
    // not drive backwards.
    if (position > ShareOf(lane)) PlaceCar(ShareOf(lane));
    DriveTo(ShareOf(lane));
    lane.unit->points.Changes().Subscribe(showing, [this, lane] { DriveTo(ShareOf(lane)); });
    ShowPrize(lane, false);
    // The prize depends on points and place together, so a change of either has to check it. These
    // later checks are animated, the one above is not.
    Merge(lane.unit->points.Changes().AsUnit(), lane.unit->place.Changes().AsUnit()).Subscribe(showing, [this, lane] {
        ShowPrize(lane, true);
    });

    // It shakes a little, each at its own moment.
    const double since = Frame::Get().Time(TimeKind::Unscaled) - Random::Engine().Float(0, carAnimationTime);
    Frame::Get().On(FrameStep::Update).Subscribe(showing, [this, since] {
        const auto phase = static_cast<float>((Frame::Get().Time(TimeKind::Unscaled) - since) / carAnimationTime);
        // The -1 mirrors the picture. The height swings around 1: with a carBounce of 0.05, a
        // quarter of the cycle gives 1.05 and three quarters 0.95.
        carIcon->Owner().SetLocalScale({-1, 1 + carBounce * Sin(phase * 2 * Pi), 1});
    });
}

void RacingEventUnitPanel::PlaceCar(float share) {
    position = share;
    RectTransform& rect = car->MakeRect();
    // Anchors and pivot share one value, so at 0 the car's left edge meets the track's left edge,
    // and at 1 the right edges meet. In between the car stays inside the track, and the trail ends
    // at the same share.
    rect.anchorMin.x = rect.anchorMax.x = rect.pivot.x = trail->Owner().MakeRect().anchorMax.x = share;
}

void RacingEventUnitPanel::DriveTo(float share) {
    // A drive under way is stopped where it is, and the new one begins from that position. A car
    // that is already there makes no sound.
    driving.Kill();
    if (share == position) return;
    carSound.Play();
    // The time grows with the distance: from 0.25 to 0.75 with a carFullPathTime of 4 takes 2
    // seconds.
    driving = To([this] { return position; }, [this](float now) { PlaceCar(now); }, share,
                 std::abs(share - position) * carFullPathTime);
    driving.SetEase(Ease::InOutQuad).SetTime(TimeKind::Unscaled).Play(showing);
}

// Shows the cup that the first three who arrive have.
void RacingEventUnitPanel::ShowPrize(const RacingLane& lane, bool animated) {
    const bool has = lane.unit->place <= 3 && ShareOf(lane) >= 1;
    // Changes that leave the prize as it is must not start the motion again. A call without
    // animation goes on in any case, since the panel may now show another racer.
    if (animated && has == hasPrize) return;
    hasPrize = has;
    SceneObject &cup = finishedPanel->Owner(), &flag = cupAtTheFinish->Owner();
    cup.SetActive(has);
    // The cup at the finish and the one at the racer change places. Without animation the end is
    // set at once: the first at 0, the second at full size. With it they start the other way round
    // and swap within half a second.
    flag.SetLocalScale(has && !animated ? Vector3{0, 0, 1} : Vector3{1, 1, 1});
    cup.SetLocalScale(has && animated ? Vector3{0, 0, 1} : Vector3{1, 1, 1});
    if (!has || !animated) return;
    ScaleTo(&flag, {0, 0, 1}, 0.5f).SetEase(Ease::InQuad).SetTime(TimeKind::Unscaled).Play(showing);
    ScaleTo(&cup, {1, 1, 1}, 0.5f).SetEase(Ease::OutBack).SetTime(TimeKind::Unscaled).Play(showing);
}

void RacingEventUnitPanel::Describe(Fields& fields) {
    FIELDS(icon, name, points, maxNameSymbols, placeIcon, placeSkin, skin, trail, car, carIcon, carFullPathTime,
           carAnimationTime, carBounce, carSound, cupAtTheFinish, finishedPanel);
}

// ---- the screens ----

void RacingEventStartScreen::OnShow(RacingEventInstance& race) {
    shown = race.shared_from_this();
    title->SetText(race.Config().title.Localize());
    description->SetText(race.Config().description.Localize());
    picture.LoadImmediate(race.Config().icon);
    // The timer gets its own copy of the pointer, because OnHide empties the field.
    timer->Follow(showing, [race = shown] { return TimeOf(race); });
    for (const auto& place : places) place->Show(Context());
    arrowsSkin->ActivateSkin(0);
    // One round passes through skins 0, 1, 2, 3 and back to 0, so each stays for a quarter of
    // arrowsAnimationTime.
    Frame::Get().Every(
        showing, arrowsAnimationTime / 4, [this] { arrowsSkin->ActivateSkin((arrowsSkin->Index() + 1) % 4); },
        TimeKind::Unscaled);
    // Hiding is enough: OnHide opens the race screen, so the button, the end of the race and other
    // ways of closing lead to the same place.
    goButton->Clicks().Subscribe(showing, [this] { Hide(); });
    // Whoever waits until it is over sees how it ended.
    race.State().Subscribe(showing, [this](RacingEventState state) {
        if (state != RacingEventState::Active) Hide();
    });
}
void RacingEventStartScreen::OnHide() {
    // The exchange empties the field as it hands the race on, so one showing opens the race screen
    // once.
    if (shown) UiManager::Get().ShowUiElement(Screens::RacingEventScreen, std::exchange(shown, nullptr));
}
void RacingEventStartScreen::Describe(Fields& fields) {
    FIELDS(title, picture, description, timer, arrowsText, arrowsSkin, arrowsAnimationTime, places, goButton);
}

void RacingEventScreen::OnShow(RacingEventInstance& race) {
    const auto shown = race.shared_from_this();
    title->SetText(race.Config().title.Localize());
    timer->Follow(showing, [shown] { return TimeOf(shown); });
    pointsRequired->SetText(std::to_string(race.Config().pointsRequired));
    std::vector<RacingLane> lanes;
    // The index is the number of lanes before this one is added: 0, 1, 2 and so on. It chooses the
    // skin of the racer's panel.
    for (const auto& unit : race.Units()) lanes.push_back({unit, shown, static_cast<int>(lanes.size())});
    units->ShowAll(lanes);
    activities->ShowAll(race.Config().sources);
    rewardsInfoButton->Clicks().Subscribe(showing, [shown] {
        UiManager::Get().ShowUiElement(UiElementInfo::Of<RacingEventRewardsInfoPopup>(), shown, {.force = true});
    });
    race.State().Subscribe(showing, [this, shown](RacingEventState state) {
        // Finished comes after the finish screen has ended the event, so this screen closes behind
        // it.
        if (state == RacingEventState::Finished) Hide();
        if (state == RacingEventState::WaitingForFinish)
            UiManager::Get().ShowUiElement(Screens::RacingEventFinishScreen, shown, {.force = true});
    });
}
void RacingEventScreen::Describe(Fields& fields) {
    FIELDS(title, timer, pointsRequired, units, activities, rewardsInfoButton);
}

void RacingEventRewardsInfoPopup::OnShow(RacingEventInstance& race) {
    for (const auto& place : places) place->Show(Context());
    race.State()
        .Stream()
        .First([](RacingEventState state) { return state == RacingEventState::WaitingForFinish; })
        .Subscribe(showing, [this] { Hide(); });
}

void RacingEventFinishScreen::OnShow(RacingEventInstance& race) {
    const int place = race.Player().place;
    // The place counts from 1, skins and rewards from 0: second place uses index 1 for both.
    skin->ActivateSkin(place - 1);
    placeText->SetText(std::to_string(place));
    rewards->ShowAll(AsRewardInfos(race.Config().GetRewards(place - 1)));
    for (RewardPanel* panel : rewards->Panels()) panel->onTap = [] {};  // each touch goes on, wherever it is
    PunchScale(&placeText->Owner(), {0.5f, 0.5f, 0}, 0.8f, 4).SetTime(TimeKind::Unscaled).Play(showing);
    // When the sequence is through the window hides by itself, which leads to OnHide and the end
    // of the event.
    rewardsSequence.GetBrandNewTween().SetTime(TimeKind::Unscaled).OnComplete([this] { Hide(); }).Play(showing);
}
void RacingEventFinishScreen::OnHide() {
    // Ending the event here and not in a button covers each way in which the window can close.
    if (auto* races = RacingEventController::Current()) races->FinishEvent();
}
void RacingEventFinishScreen::Describe(Fields& fields) { FIELDS(skin, placeText, rewards, rewardsSequence); }

void RegisterRacingScreens(Types& types) {
    types.Add<RacingEventRewardsInfoPopup>();
    AddScreen<RacingEventStartScreen>(types, Screens::RacingEventStartScreen);
    AddScreen<RacingEventScreen>(types, Screens::RacingEventScreen);
    AddScreen<RacingEventFinishScreen>(types, Screens::RacingEventFinishScreen);
    // The invoker is registered as a panel over the city although it hides itself, because its
    // work begins in OnShow.
    AddGameViewPanel<RacingEventInvoker>(types, GameViewPlace::Status, GameViewPriorities::Event);
    AddGameViewPanel<RacingEventGameViewPanel>(types, GameViewPlace::Token, GameViewPriorities::Event);
}

}  // namespace dawn
