/*
 * Lays the city signs, the camps and the event buttons over a land that is drawn in metres, and
 * plays the drive from one city to the next. Showing the screen picks a mode, makes the land and
 * then places the signs; from there on, each update turns the scroll position into a place on the
 * land and points the camera at it. One number between 0 and 1 blends the view of the cities into
 * that of the suburbs, and decides what can be seen, tapped and scrolled. The drive and the intro
 * are timed sequences that hold the input while they run. `top` and the land's units per metre
 * link scrolling to metres, so both must be up to date before anything is placed.
 */
#include "game/screens/map/MapScreen.h"

#include <algorithm>
#include <ranges>

#include "engine/canvas/Widgets.h"
#include "engine/frame/Timing.h"
#include "engine/motion/SceneTweens.h"
#include "framework/core/MessageService.h"
#include "framework/input/InputController.h"
#include "framework/localization/Tokens.h"
#include "framework/localization/UnitWords.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/session/RunningGame.h"
#include "framework/ui/ScreenParts.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/popups/Notifications.h"
#include "game/city/CityScreenIds.h"
#include "game/raids/RaidScreenIds.h"
#include "game/screens/clans/ClanEventScreens.h"
#include "game/screens/events/EventHub.h"
#include "game/ui/Pointer.h"

namespace dawn {

// ---- what else there is ----

void MapClanRaid::OnShow() {
    const ClanRaidController* raids = ClanRaidController::Get();
    LocalizableText reason;
    // Without a controller the whole entry goes, and nothing is subscribed. A raid that isn't
    // available leaves it visible with a lock, but without timer and bar.
    if (!raids) return Owner().SetActive(false);
    openButton->Clicks().Subscribe(showing, [] { OpenClanRaid(); });
    const bool isAvailable = raids->IsRaidAvailable(reason);
    raidAvailableSwitcher->ActivateSkin(0);
    countText->SetText("🔒");
    timerText->Owner().SetActive(isAvailable);
    timeProgress->Owner().SetActive(isAvailable);
    if (!isAvailable) return;
    raids->RaidSendCount().Subscribe(showing, [this, raids](int count) {
        raidAvailableSwitcher->ActivateSkin(count > 0 ? 1 : 0);
        countText->SetText(Format("{0}/{1}", count, raids->MaxSendCount()));
    });
    // Asks the controller anew on each call and doesn't keep one timer, so that a timer that is
    // replaced later is followed too. It may also give null.
    const auto timer = [raids]() -> std::shared_ptr<const SimpleTimer> { return raids->ResetTimer().Get(); };
    timerText->Follow(showing, timer);
    // Turns the progress round: a timer that is a quarter done fills the bar to 0.75. Without a
    // timer the bar is empty.
    timeProgress->Follow(showing, [timer] { return timer() ? 1 - timer()->Progress() : 0; });
}
void MapClanRaid::Describe(Fields& fields) {
    FIELDS(raidAvailableSwitcher, openButton, countText, timerText, timeProgress);
}

void RogueliteEventButton::OnShow() {
    BaseEventController* event = BaseEventController::Find(EventID::Roguelite);
    if (!event) return Owner().SetActive(false);
    // The handlers keep a bare pointer to the event, so it has to outlive `showing`.
    event->UpdateStatusObservable().Subscribe(showing, [this, event] { OnStatus(*event); });
    button->Clicks().Subscribe(showing, [this, event] {
        if (event->IsLocked()) ShowWarning(lockedTooltip.Localize({Tokens::Module(event->LockedBy())}));
        else OpenEvent(*event);
    });
}
void RogueliteEventButton::OnStatus(BaseEventController& event) {
    // While another event's center is being played, the button is hidden whatever its own status
    // is.
    const bool isHidden = ICenter::Current()->EventId() || !event.IsVisible();
    Owner().SetActive(!isHidden);
    if (isHidden || event.IsLocked()) return skin->ActivateSkin(isHidden ? 0 : 1);
    // Ends the countdown of the status before, so that two of them don't write to the same bar.
    // The new one also ends when the button is hidden.
    time.Renew();
    time.EndWith(showing);
    const EventStatus status = event.Status();
    const bool isTimed = status == EventStatus::Scheduled || status == EventStatus::Active;
    // A status that is neither timed nor ready to start leaves the skin as it was, and further
    // down loses the bar and its text.
    if (isTimed) skin->ActivateSkin(status == EventStatus::Active ? 3 : 4);
    else if (status == EventStatus::ReadyToStart) skin->ActivateSkin(2);
    progressBar->Owner().SetActive(isTimed);
    progressBarText->Owner().SetActive(isTimed);
    if (!isTimed) return;
    // The timer is asked for each time and may be missing. The bar then keeps its value, while the
    // text goes on with the time left.
    NowAndEveryFrames(5).Subscribe(time, [this, &event] {
        if (const auto timer = event.Timer()) progressBar->SetValue(timer->Progress());
        progressBarText->SetText(TwoSectionsTime(event.TimeLeft()));
    });
}
void RogueliteEventButton::Describe(Fields& fields) {
    FIELDS(skin, button, progressBar, progressBarText, lockedTooltip);
}

// ---- the map ----

constexpr float TruckLeaves = 0.1f, TruckArrives = 0.92f;  // on the road from city to city, with all its wheels

// The order matters: the land comes first, as suburbs and signs are placed on it, then the signs,
// whose layer SetView fades, and last the truck or the drive.
void MapScreen::OnShow() {
    ServicesRegistry::Register<IQuestHelper>(showing, *this);
    const bool hasRaids = RaidMechanic::Get() && RaidMechanic::Get()->IsActive();
    // Whoever opens the map can give the mode. Otherwise it depends on whether raids are active.
    mode = Context().Is<MapScreenMode>() ? Context().Get<MapScreenMode>()
           : hasRaids                    ? MapScreenMode::EverythingUnlocked
                                         : MapScreenMode::CitiesOnly;
    // Relies on the order of the enum: this mode and those declared after it count as playing,
    // here and in OnPointerClick.
    const bool isPlaying = mode >= MapScreenMode::RelocationBeforeRoadChase;
    const bool isFree = mode == MapScreenMode::EverythingUnlocked || mode == MapScreenMode::EverythingUnlockedSuburbs;
    waterMapIndicator->Show();
    oilMapIndicator->Show();
    land = &ShowMapLand(showing, *scene);
    // A place kept from an earlier showing would make ShowCities scroll there and not to the
    // player's city.
    looksAt.reset();
    suburbs->land = land;
    suburbs->Show();
    clanRaid->Show();
    rogueliteMapButton->Show();
    // `usual` is kept from before the first change, so that turning the window again and again
    // doesn't add up: 110 becomes 165 when wide, and 110 again after.
    Screen::Get().FollowShape(showing, [this, usual = land->width, isPlaying](bool isWide) {
        land->width = isWide ? usual * 1.5f : usual;  // so low a window holds two cities
        ShowCities();
        // There is nothing to tap while the truck is on its way.
        for (const auto& city : cities) city->waterSupplies->Owner().Parent()->SetActive(!isPlaying);
    });
    waterMapIndicator->Owner().Parent()->SetActive(!isPlaying);
    for (const Behaviour* part : std::initializer_list<const Behaviour*>{clanRaid.Get(), rogueliteMapButton.Get()}) {
        if (isPlaying) part->Owner().SetActive(false);
    }
    viewButton->Owner().SetActive(isFree && hasRaids);
    viewButton->Clicks().Subscribe(showing, [this] { SwitchView(); });
    ambush->SetActive(false);
    transition.Kill();
    const bool isSuburbs = mode == MapScreenMode::EverythingUnlockedSuburbs || mode == MapScreenMode::SuburbsOnly;
    SetView(isSuburbs ? 1 : 0);
    if (mode == MapScreenMode::EverythingUnlocked && !ServicesRegistry::Get<Tutorial>()->IsAnyScenarioActive())
        TellCitiesAreActive();

    const int here = VirodaMode::Get()->Here().Index();
    // Where it arrives in an earlier city, that one's supplies would lie over it.
    const bool isLeaving = here == 0 || here < VirodaMode::Get()->Home().Index();
    if (!isPlaying) land->ShowTruck(isLeaving ? here + 1 : here, isLeaving ? TruckLeaves : TruckArrives);
    // In the last city there is no road onward, so a relocation there does nothing and holds no
    // input.
    if (mode == MapScreenMode::IntroAnimation) PlayIntro();
    else if (isPlaying && here + 1 < static_cast<int>(AllCities().size()))
        Relocate(here + 1, mode == MapScreenMode::RelocationAfterRoadChase);
}

void MapScreen::OnMessage(const RelocationIntentionMessage& message) {
    if (message.centerIndex < 0) return;
    Hide();
    VirodaMode::Get()->LoadCenter(message.centerIndex);
}

void MapScreen::OnHide() {
    suburbs->Hide();
    clanRaid->Hide();
    rogueliteMapButton->Hide();
    for (const auto& city : cities) city->Hide(TransitionMode::Inner3);
}

// ---- the cities ----

constexpr float MapMargin = 70;        // metres beyond the first and the last city
constexpr float CityRoom = 33;         // from its middle to the upper edge of all that belongs to it
constexpr float SignBelow = 16;        // its middle: there its houses end
constexpr float ButtonsOverMap = 260;  // at the bottom: the first city's supplies can be scrolled out from below them

// Runs again whenever the window changes its shape. Panels are built once and then only placed and
// filled anew, so what is set here must bear being set twice.
void MapScreen::ShowCities() {
    const std::vector<CenterController*> known = AllCities();
    const float perMetre = land->UnitsPerMetre();
    RectTransform& view = mapScroll->Owner().MakeRect();
    view.Stretch();
    view.SetOffsetMin({0, 170});                                          // the tabs stay, and can be tapped
    mapScroll->Owner().Get<Mask>()->SetEnabled(!Screen::Get().IsWide());  // names beside them are whole
    mapScroll->Owner().GetOrAdd<Image>().color = Color::White().WithAlpha(0);
    // The buttons are measured in canvas units, the rest in metres. At 10 units per metre, 260
    // units are 26 metres, and the map ends 96 metres below the first city.
    const float bottom = land->OnMap(land->CityPlace(0)).y - MapMargin - ButtonsOverMap / perMetre;
    top = land->OnMap(land->CityPlace(land->Count() - 1)).y + MapMargin;
    SceneObject& content = *mapScroll->content;
    content.GetOrAdd<LayoutGroup>().SetPadding(0);
    if (!citiesLayer) {
        citiesLayer = &Widgets::Box("citiesLayer", content);
        citiesLayer->GetOrAdd<CanvasGroup>();
    }
    // This height is what can be scrolled. With `top` at 470, `bottom` at -96 and 10 units per
    // metre, it is 5660 units.
    citiesLayer->GetOrAdd<LayoutElement>().preferred = {-1, (top - bottom) * perMetre};
    while (static_cast<int>(cities.size()) < land->Count()) {
        cities.emplace_back(static_cast<MapCity*>(&BuildPanel(std::make_shared<MapCity>(), *citiesLayer)));
        cities.back()->Owner().SetName(Format("cities[{0}]", cities.size() - 1));
    }
    for (int i = 0; i < land->Count(); ++i) {
        MapCity& city = *cities[static_cast<size_t>(i)];
        // Signs hang from the upper edge, so their y is negative: a city at 400 under a `top` of
        // 470 has its sign at (400 - 470 - 16) * 10 = -860.
        const Vector2 place = land->OnMap(land->CityPlace(i));
        // The sign is as large as what it says, as guides frame it.
        Widgets::Float(city.Owner(), {0.5f, 1}, {place.x * perMetre, (place.y - top - SignBelow) * perMetre}, {})
            .pivot = {0.5f, 1};
        city.Owner().GetOrAdd<SizeFitter>().width = true;
        // The land may have more cities than the game knows. With 3 known and 5 in the land, those
        // at index 3 and 4 show made-up data.
        const bool isKnown = i < static_cast<int>(known.size());
        city.Show(isKnown ? MapCityData::FromCenter(*known[static_cast<size_t>(i)])
                          : fakeCities->GetData(static_cast<int>(known.size()), i));
    }
    // The sizes that are read from here on, by FocusOnRoad too, are right only after the layout
    // has run.
    Screen::Get().UpdateLayout();
    // The view begins with the city before this one, whose supplies wait there, as far as the player's own stays whole.
    const int here = VirodaMode::Get()->Here().Index();
    FocusOnRoad(here, Screen::Get().IsWide() ? 0.53f : 0.65f);
    // Scrolling further than this would push the city's upper part out of view. For a city 70
    // metres below `top` it leaves 37 metres, or 370 units at 10 per metre.
    const float aboveCity = top - land->OnMap(land->CityPlace(here)).y - CityRoom;
    float& scrolled = mapScroll->content->MakeRect().anchoredPosition.y;
    scrolled = std::max(0.0f, std::min(scrolled, aboveCity * perMetre));
    // Taken before an older place is restored, as Update measures from here how far the player has
    // scrolled.
    openedAt = scrolled;
    if (!looksAt) return;
    // The window has got another shape, and the player goes on looking at the same place.
    const float hidden = std::max(0.0f, mapScroll->content->MakeRect().Size().y - view.Size().y);
    // The reverse of what Update does to get `looksAt`. If one of the two changes, the other must
    // too, or the map jumps when the window changes its shape.
    scrolled = std::clamp((top - *looksAt) * perMetre - view.Size().y / 2 - view.WorldRect().Center().y, 0.0f, hidden);
}

// Scrolls so that the place is in the middle of the view, as far as the content reaches. A place
// 1000 units below the upper edge, in a view 1000 high, gives 500.
void MapScreen::FocusOnRoad(int toCity, float share) {
    const float perMetre = land->UnitsPerMetre(), seen = mapScroll->Owner().MakeRect().Size().y;
    RectTransform& content = mapScroll->content->MakeRect();
    const float from = (top - land->OnMap(land->OnRoad(toCity, share)).y) * perMetre - seen / 2;
    content.anchoredPosition.y = std::clamp(from, 0.0f, std::max(0.0f, content.Size().y - seen));
    // Otherwise a swipe that is still running would carry the map away from there.
    mapScroll->Stop();
}

// Numbers begin at 1, indices at 0: number 1 is `cities[0]`. For 0, or more than there are, it
// gives null.
MapCity* MapScreen::FindCity(int number) const {
    return number >= 1 && number <= static_cast<int>(cities.size()) ? cities[static_cast<size_t>(number - 1)].Get()
                                                                    : nullptr;
}

// What can't be seen can't be tapped.
static void Fade(SceneObject& part, float alpha) {
    auto& group = part.GetOrAdd<CanvasGroup>();
    group.alpha = alpha;
    // At exactly one half it can no longer be tapped.
    group.interactable = group.blocksTaps = alpha > 0.5f;
}

// The land moves with what the player scrolls, and the run stays behind.
void MapScreen::Update() {
    if (!land || !IsShowing()) return;
    const RectTransform& view = mapScroll->Owner().MakeRect();
    // The view leaves room for the tabs, so its middle is not that of the picture. Without
    // `middleOfView` the land would be shifted against the signs.
    const float perMetre = land->UnitsPerMetre(), middleOfView = view.WorldRect().Center().y;
    const float fromTop = mapScroll->content->MakeRect().anchoredPosition.y + view.Size().y / 2 + middleOfView;
    looksAt = top - fromTop / perMetre;
    LookAtSuburbs(*land, currentMode, {0, *looksAt});
    // Fades out towards the suburbs, where the scroll position says nothing about the button.
    const float scrolled = std::abs(mapScroll->content->MakeRect().anchoredPosition.y - openedAt) * (1 - currentMode);
    ambush->MakeRect().pivot = {0.5f, 0};
    ambush->MakeRect().anchoredPosition = land->ToCanvas(ambushPlace) - Vector2{0, 60};
    ClearTheEdges();
    // With a threshold of 400 the button is whole up to 400 units, half gone at 475 and away at
    // 550.
    Fade(rogueliteMapButton->Owner(), Clamp01((mapScrollPositionThreshold - scrolled) / 150 + 1));
}

void MapScreen::OnPointerClick(PointerEvent& event) {
    constexpr float CitySize = 17;
    if (!land || mode >= MapScreenMode::RelocationBeforeRoadChase) return;
    // The first city that is hit takes the tap. Taps beside all cities, and those in the suburbs
    // view, go on to the suburbs.
    for (int i = 0; currentMode < 0.5f && i < static_cast<int>(cities.size()); ++i) {
        if (land->IsTapped(event.position, land->CityPlace(i), CitySize))
            return cities[static_cast<size_t>(i)]->OnPointerClick(event);
    }
    suburbs->OnPointerClick(event);
}

// Keeps names off what the player has of water and oil, and off the tabs.
void MapScreen::ClearTheEdges() {
    constexpr float Soon = 60;
    const SceneObject& bar = *waterMapIndicator->Owner().Parent();
    if (!bar.IsActive()) return;
    const float upper = bar.Rect()->WorldRect().y, lower = mapScroll->Owner().Rect()->WorldRect().y;
    for (const auto& city : cities) {
        const Rect name = city->Owner().Rect()->WorldRect();
        // In a wide window the mask is off, so names would show below the view. One that reaches
        // 30 units below its edge is half gone, at 60 it is away.
        const float below = Screen::Get().IsWide() ? Clamp01((name.y - lower) / Soon + 1) : 1;
        // A name 30 units under the bar is half faded, and one that touches it is gone. The
        // stronger of both fades counts.
        Fade(city->Owner(), std::min(below, Clamp01((upper - name.Top()) / Soon)));
    }
}

// ---- from one view to the other ----

void MapScreen::SetView(float value) {
    currentMode = value;
    // One layer is gone before the other comes: at 0.25 the cities are half visible and the
    // suburbs not at all, at 0.5 neither is, at 0.75 the suburbs are half there.
    Fade(*citiesLayer, Clamp01(1 - value * 2));
    Fade(suburbs->Owner(), Clamp01(value * 2 - 1));
    mapScroll->vertical = value < 0.5f;  // the camps stay where they are
    viewButton->SetText((value > 0.5f ? toCities : toSuburbs).Localize());
}

void MapScreen::SwitchView() {
    transition.Kill();
    // Starts from where a running change is. On the way to the suburbs, a tap at 0.3 still goes on
    // to 1, and one at 0.6 turns back to 0, in 0.6 of the full time.
    const float from = currentMode, to = from > 0.5f ? 0.0f : 1.0f;
    transition = To([this] { return currentMode.Get(); }, [this](float now) { SetView(now); }, to,
                    std::abs(to - from) * maxDuration);
    transition.Play(showing);
    // Sent as the change begins, before the cities can be tapped.
    if (to == 0) TellCitiesAreActive();
}
void MapScreen::TellCitiesAreActive() { Message::Publish(MapCitiesLayerActive{}); }

// ---- on the way ----

// Holds the input until what this returns is called. Whoever sent the player on his way may have done that already, and
// then ends it himself.
static Callback<void()> HoldInput() {
    auto* input = ServicesRegistry::Get<InputController>();
    // Here somebody else holds the input, so the callback does nothing and leaves the release to
    // him.
    if (input->RestrictedMode()) return [] {};
    input->SwitchToRestricted();
    return [input] { input->SwitchToRegular(); };
}

// The truck leaves a city that has turned green, and gets half the way. Later it arrives, and the next one opens.
void MapScreen::Relocate(int to, bool isAfterChase) {
    // The road is driven in two calls: from 0.1 to 0.5 before the chase, and from 0.5 to 0.92
    // after it.
    const float start = isAfterChase ? 0.5f : TruckLeaves, end = isAfterChase ? TruckArrives : 0.5f;
    const auto drive = [this, to](float share) {
        // The sequence can outlast the showing of the map, so each step asks whether there still
        // is a land.
        if (!land) return;
        land->ShowRoad(to, share);
        land->ShowTruck(to, share);
        FocusOnRoad(to, share);
    };
    Sequence way;
    const auto release = HoldInput();
    if (!isAfterChase) {
        way.AppendCallback([this, to] {
            if (land) land->ShowGreen(to - 1, 1.2f);
        });
        way.AppendInterval(1.2f + 1);
    }
    // Shared, as the tween reads and writes it long after this method has returned.
    const auto share = std::make_shared<float>(start);
    way.Append(To([share] { return *share; }, [share, drive](float now) { drive(*share = now); }, end,
                  isAfterChase ? 3.0f : 2.0f));
    way.AppendCallback([this, to, isAfterChase] {
        if (isAfterChase) OpenCity(to);
        else if (land) ShowAmbush(false);
    });
    way.AppendInterval(1);
    way.AppendCallback([isAfterChase, release] {
        // Comes before the message, so that whoever receives it finds the input as it was before
        // the drive.
        release();
        if (isAfterChase) Message::Publish(CenterCompletedPreviewFinishedMessage{});
        else Message::Publish(CenterCompletedRoadChaseMessage{});
    });
    // Puts truck, road and view in place at once. Before a chase, the drive itself starts only 2.2
    // seconds later, after the greening.
    drive(start);
    // Lies ahead of the half way where the truck stops. Update needs it to keep the ambush at its
    // place on the land.
    ambushPlace = land->OnRoad(to, 0.68f);
    if (isAfterChase) ShowAmbush(true);
    // Whoever waits for the end gets it, even if the map is closed. The next game doesn't wait for it.
    way.Play(Owner().UntilDestroyed());
    RunningGame::Get().life.Add(Subscription([way] { way.Kill(); }));
}

// The ambush stands in the way of the truck, and goes when that has got through.
void MapScreen::ShowAmbush(bool isAfterChase) {
    ambush->SetActive(true);
    // An earlier ambush may have been shrunk to nothing, and would stay invisible.
    ambush->SetLocalScale({1, 1, 1});
    roadChaseBaronFace->Owner().SetActive(isAfterChase);
    if (!isAfterChase) return PunchScale(&roadChaseCross->Owner(), {0.7f, 0.7f, 0}, 0.8f).Play(showing);
    ShakePosition(&roadChaseBaronFace->Owner(), {14, 6, 0}, 1.2f).Play(showing);
    // Waits until the shaking is over, then shrinks: gone after 1.6 seconds.
    ScaleTo(ambush, 0, 0.4f).SetEase(Ease::InBack).SetDelay(1.2f).Play(showing);
}

void MapScreen::PlayIntro() {
    land->ShowCity(0, false);
    land->ShowTruck(1, TruckLeaves);
    Sequence opening;
    opening.AppendInterval(1);
    opening.AppendCallback([this] { OpenCity(0); });
    opening.AppendInterval(3);
    // HoldInput runs right here, so the input is held from the start. What it returns is called at
    // the end, 4 seconds later.
    opening.OnEnded(HoldInput());
    opening.Play(showing);
}

void MapScreen::OpenCity(int index) {
    if (!land) return;
    land->ShowCity(index, true);
    // The number of the state serves as the index of the skin, so the two must stay in the same
    // order.
    cities[static_cast<size_t>(index)]->skinSwitcher->ActivateSkin(static_cast<int>(CenterState::Active));
    PunchScale(&cities[static_cast<size_t>(index)]->Owner(), {0.3f, 0.3f, 0}, 0.8f).Play(showing);
}

// Points at the nearest city that has some.
void MapScreen::ShowHelper(QuestContext context) {
    if (context == QuestContext::RaidQuest) return suburbs->ShowHelper(context);
    for (const auto& city : cities | std::views::reverse) {
        // Every quest but those for raids and oil is taken as one for water.
        const auto& supplies = context == QuestContext::OilSupply ? city->oilSupplies : city->waterSupplies;
        // Goes from the last city to the first and stops at the first match. If none has supplies
        // to show, nothing is pointed at.
        if (city->IsShowing() && supplies->Owner().IsActive()) return PointAtControl(supplies->button.Get());
    }
}

void MapScreen::Describe(Fields& fields) {
    FIELDS(mapScroll, suburbs, waterMapIndicator, oilMapIndicator, viewButton, clanRaid, rogueliteMapButton, ambush,
           roadChaseCross, roadChaseBaronFace, scene, fakeCities, maxDuration, mapScrollPositionThreshold, toCities,
           toSuburbs);
}

void WaterSuppliesTabIndicator::Follow(Lifetime& showing, Callback<void(bool)> tell) const {
    // The stores here fill up by themselves, too.
    Merge(Message::Receive<SupplyGatheredMessage>().AsUnit(), NowAndEvery(5).AsUnit()).Subscribe(showing, [tell] {
        // One kind that waits is enough. Both are asked again at each gathering and on each beat
        // of the timer.
        tell(IsSupplyWaiting(SupplyId::Water) || IsSupplyWaiting(SupplyId::Oil));
    });
}

void RaidsTabIndicator::Follow(Lifetime& showing, Callback<void(bool)> tell) const {
    // StartWith makes it tell once right away, or the indicator would know nothing until the next
    // raid message.
    Message::Receive<RaidStatusMessage>().AsUnit().StartWith({}).Subscribe(showing, [tell] {
        // Fetched at each message, and without raids it tells false.
        const RaidMechanic* raids = RaidMechanic::Get();
        tell(raids && raids->IsAnyRaidFinished());
    });
}

void RegisterMapScreens(Types& types) {
    types.Add<MapCity>();
    types.Add<MapLand>();
    types.Add<FakeCitiesData>();
    types.Add<MapCityPopup>();
    AddScreen<MapScreen>(types, Screens::MapScreen);
    AddScreen<RaidsScreen>(types, Screens::RaidsScreen);
    types.Add<WaterSuppliesTabIndicator>();
    types.Add<RaidsTabIndicator>();
    RegisterRaidScenarios(types);
}

}  // namespace dawn
