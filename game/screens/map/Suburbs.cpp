/*
 * Lays the land with its cities behind a screen and puts a sign over each camp around the player's
 * city that has a raid. A screen gets the land from ShowMapLand, lends it to the layer and only
 * then shows the layer. From then on raid messages and the refresh timer lead to UpdateRaids,
 * which matches raids to signs by their index on the map, while Update keeps the signs above their
 * camps. Subscriptions and tweens hang on `showing`, so hiding ends them.
 */
#include "game/screens/map/Suburbs.h"

#include "engine/content/Assets.h"
#include "engine/frame/Application.h"
#include "engine/frame/Timing.h"
#include "engine/motion/SceneTweens.h"
#include "framework/camera/CameraController.h"
#include "framework/core/MessageService.h"
#include "framework/ui/Screens.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/values/UIHelper.h"
#include "game/raids/RaidScreenIds.h"
#include "game/screens/map/MapCities.h"
#include "game/screens/raids/RaidScreens.h"
#include "game/screens/raids/RaidTiers.h"

namespace dawn {

// ---- the land behind ----

MapLand& ShowMapLand(Lifetime& showing, Template& scene) {
    SceneObject& object = scene.Instantiate();
    auto& land = *object.GetHereOrBelow<MapLand>();
    if (auto* camera = ServicesRegistry::Get<ICameraController>()) camera->TurnOffWhile(showing);
    // The land that is returned goes with this object, so callers must not use it after `showing`
    // has ended.
    showing.Add(Subscription([object = Handle(&object)] { Destroy(object); }));

    const std::vector<CenterController*> cities = AllCities();
    // City numbers count from 1 and places on the land from 0: number 3 gives 2, so the places 0
    // to 2 are shown. The land may have more places than there are cities, hence the checks of the
    // size.
    const int last = VirodaMode::Get()->LastUnlockedCenterNumber() - 1;
    for (int i = 0; i < land.Count(); ++i) {
        land.ShowCity(i, i <= last && i < static_cast<int>(cities.size()));
        land.ShowRoad(i, i <= last ? 1 : 0);
        if (i < static_cast<int>(cities.size()) && cities[static_cast<size_t>(i)]->IsCompleted()) land.ShowGreen(i, 0);
    }
    return land;
}

static int CurrentCity() { return VirodaMode::Get()->Here().Index(); }

void LookAtSuburbs(MapLand& land, float share, Vector2 otherwiseAt) {
    constexpr float Across = 96, BelowHead = 5, BesideHead = 27;  // that stands to the left in a wide window
    const Vector2 home = land.OnMap(land.CityPlace(std::min(CurrentCity(), land.Count() - 1))) +
                         Vector2{Screen::Get().IsWide() ? -BesideHead : 0, BelowHead};
    // Starts and ends gently: a share of 0.25 gives about 0.16, and 0.5 gives 0.5. At 1
    // `otherwiseAt` no longer counts and the width is 96.
    const float smooth = share * share * (3 - 2 * share);
    land.LookAt(Lerp(otherwiseAt, home, smooth), land.width + (Across - land.width) * smooth);
}

// ---- one camp ----

void MapRaid::OnShow(RaidInstance& raid) {
    title->SetText(raid.View().title.Localize());
    title->color = ColorOf(raid.Template().rarity);
    const auto reward = raid.MainReward();
    rewardIcon.LoadImmediate(reward ? reward->Icon() : raid.View().picture);
    rewardText->SetText(reward ? reward->Amount() : "");
    const RaidStatus status = raid.Status();
    const bool isRunning = status == RaidStatus::InProgress;
    statusSkinSwitcher->ActivateSkin(status == RaidStatus::Victory  ? 1
                                     : status == RaidStatus::Defeat ? 2
                                     : isRunning                    ? 3
                                                                    : 0);
    timeLeft->Owner().SetActive(isRunning);
    if (isRunning) {
        NowAndEvery(1).Subscribe(showing, [this, &raid] {
            if (const auto& timer = raid.FinishTimer())
                timeLeft->SetText("⏱️ " + UIHelper::FormatTime(timer->TimeLeft()));
        });
    }
    // A tween cut off with an earlier showing can leave the sign tilted or enlarged, so it goes
    // back to rest first.
    Owner().SetLocalScale({1, 1, 1});
    Owner().SetLocalRotation({});
    if (status == RaidStatus::Victory) Bounce();
}

// Lets the sign jump again and again, until somebody comes for the raid.
void MapRaid::Bounce() {
    const auto turn = [this](float degrees, float seconds) {
        return RotateTo(&Owner(), {0, 0, degrees}, seconds).SetEase(Ease::OutQuad);
    };
    // The turns go to fixed angles, so the middle one covers 12 degrees and takes twice as long as
    // its neighbours. A round moves for 1.8 seconds and rests for 1.5.
    Sequence bounce;
    bounce.Append(ScaleTo(&Owner(), 1.1f, 0.4f).SetEase(Ease::OutQuad));
    bounce.Append(turn(6, 0.2f));
    bounce.Append(turn(-6, 0.4f));
    bounce.Append(turn(0, 0.2f));
    bounce.Append(ScaleTo(&Owner(), 1, 0.6f).SetEase(Ease::OutQuad));
    bounce.AppendInterval(1.5f);
    bounce.SetLoops(Endless).Play(showing);
}
void MapRaid::Highlight(float delay) {
    ScaleTo(&Owner(), 1.2f, 0.23f).SetLoops(2, LoopMode::BackAndForth).SetDelay(delay).Play(showing);
}
void MapRaid::OnPointerClick(PointerEvent&) {
    if (const auto raid = Raid()) OpenRaid(raid);
}
void MapRaid::Describe(Fields& fields) { FIELDS(rewardIcon, rewardText, title, timeLeft, statusSkinSwitcher); }

// ---- all of them ----

void SuburbsLayer::OnShow() {
    RaidMechanic* raids = RaidMechanic::Get();
    if (!raids || !raids->IsActive() || !land) return Owner().SetActive(false);
    title->SetText(AllCities().at(static_cast<size_t>(CurrentCity()))->Name());
    tierPanel->Show();
    army->Show();
    Message::Receive<RaidStatusMessage>().Subscribe(showing, [this](const RaidStatusMessage& message) {
        const bool hasStarted = message.raidInstance->Status() == RaidStatus::InProgress;
        // Comes before the search for the marker, since a sign knows its raid only while it shows
        // it. The started raid is passed on in this one update, so its camp is Leaving now and
        // Raided in later ones.
        UpdateRaids(hasStarted ? message.raidInstance.get() : nullptr);
        MapRaid* marker = GetMapRaid(*message.raidInstance);
        if (marker && hasStarted) marker->Highlight(0.7f);
    });
    refreshTimerText->Follow(showing, [raids] { return raids->RefreshTimer().Get(); });
    // OnShow has no other call that fills the signs, so their first filling rests on this
    // subscription reporting the present timer at once.
    raids->RefreshTimer().Subscribe(showing, [this] { UpdateRaids(); });
}

// Whatever is neither available nor in progress counts as reached, won or lost. The started raid
// is known by its address.
static MapLand::CampState StateOf(const RaidInstance& raid, const RaidInstance* started) {
    if (raid.Status() == RaidStatus::Available) return MapLand::CampState::Quiet;
    if (raid.Status() != RaidStatus::InProgress) return MapLand::CampState::Reached;
    return &raid == started ? MapLand::CampState::Leaving : MapLand::CampState::Raided;
}

void SuburbsLayer::UpdateRaids(const RaidInstance* started) {
    for (size_t i = 0; i < mapRaids.size(); ++i) {
        std::shared_ptr<RaidInstance> raid;
        // If two raids had the same index, the later one would win. An index without a raid hides
        // its sign and leaves its camp quiet.
        for (const auto& each : RaidMechanic::Get()->ActiveRaids()) {
            if (each->Data().mapRaidIndex == static_cast<int>(i)) raid = each;
        }
        if (raid) mapRaids[i]->Show(raid);
        else mapRaids[i]->Hide(TransitionMode::Inner3);
        land->ShowCamp(CurrentCity(), static_cast<int>(i),
                       raid ? Assets::Get().Find<Template>(raid->View().place) : nullptr,
                       raid ? StateOf(*raid, started) : MapLand::CampState::Quiet);
    }
}

void SuburbsLayer::Update() {
    if (!land || !IsShowing()) return;
    for (size_t i = 0; i < mapRaids.size(); ++i) {
        // Done in each update, since the view of the land can move under the signs. With the pivot
        // at the lower edge, the foot of a sign stays 118 above the camp, however tall the sign
        // is.
        const Vector2 place = land->ToCanvas(land->CampPlace(CurrentCity(), static_cast<int>(i)));
        RectTransform& marker = mapRaids[i]->Owner().MakeRect();
        marker.pivot = {0.5f, 0};
        marker.anchoredPosition = place + Vector2{0, 118};
    }
}

void SuburbsLayer::OnPointerClick(PointerEvent& event) {
    constexpr float CampSize = 11;
    if (!land || !IsShowing()) return;
    for (size_t i = 0; i < mapRaids.size(); ++i) {
        // Camps without a raid are passed over. Where two lie close together, the lower index gets
        // the tap.
        if (mapRaids[i]->Raid() &&
            land->IsTapped(event.position, land->CampPlace(CurrentCity(), static_cast<int>(i)), CampSize))
            return mapRaids[i]->OnPointerClick(event);
    }
}

MapRaid* SuburbsLayer::GetMapRaid(const RaidInstance& raid) const {
    for (const auto& marker : mapRaids) {
        if (marker->Raid().get() == &raid) return marker.Get();
    }
    return nullptr;
}
MapRaid* SuburbsLayer::GetTopPriorityMapRaid() const {
    MapRaid* top = nullptr;
    for (const auto& marker : mapRaids) {
        // Only a higher priority replaces the one found, so equals go to the lower index: 3, 5, 5
        // gives the second sign.
        if (marker->Raid() && (!top || marker->Raid()->Template().priority > top->Raid()->Template().priority))
            top = marker.Get();
    }
    return top;
}

void SuburbsLayer::ShowHelper(QuestContext context) {
    if (context != QuestContext::RaidQuest) return;
    const auto highlight = [this](auto isMeant) {
        bool isAny = false;
        for (const auto& marker : mapRaids) {
            if (!marker->Raid() || !isMeant(marker->Raid()->Status())) continue;
            marker->Highlight(0.5f);
            isAny = true;
        }
        return isAny;
    };
    // Victories that wait for the player come first, then raids that are available or under way.
    // If neither is there, the timer jumps instead.
    if (highlight([](RaidStatus status) { return status == RaidStatus::Victory; })) return;
    if (highlight(
            [](RaidStatus status) { return status == RaidStatus::Available || status == RaidStatus::InProgress; }))
        return;
    PunchScale(&refreshTimerText->Owner(), {0.3f, 0.3f, 0}, 0.5f).Play(showing);
}

void SuburbsLayer::Describe(Fields& fields) { FIELDS(title, refreshTimerText, tierPanel, army, mapRaids); }

// ---- a screen of its own ----

void RaidsScreen::OnShow() {
    ServicesRegistry::Register<IQuestHelper>(showing, *this);
    UiManager::Get().HideElementsExcept(TransitionMode::OpenOrClose, {Screens::RaidsScreen, Screens::GameView});
    MapLand& land = ShowMapLand(showing, *scene);
    Application::Get().windowSize.Subscribe(showing, [&land] { LookAtSuburbs(land, 1, {}); });
    // Must come before Show, as the layer switches itself off without a land.
    suburbs->land = &land;
    suburbs->Owner().GetOrAdd<Image>().color = Color::Clear();  // so that taps beside the signs reach it
    suburbs->Show();
    backButton->Clicks().Subscribe(showing, [this] { Hide(); });
}
void RaidsScreen::OnHide() { suburbs->Hide(); }
void RaidsScreen::Describe(Fields& fields) { FIELDS(suburbs, backButton, scene); }

}  // namespace dawn
