/*
 * Runs the truck window, the page for a completed city and the truck button over the city. An
 * upgrade goes from the button through Upgrade to the controller; the new level redraws progress
 * and cost in ShowLevel, while the yard reports its animation to OnAnimation, which brings the
 * next reward and the name once it ends. Subscriptions are bound to showing and end with the
 * window. OnShow has to set truck first, since ShowLevel, ShowReward and StandInYard use it
 * unchecked.
 */
#include "game/screens/truck/TravelTruckScreen.h"

#include "engine/audio/AudioSource.h"
#include "framework/camera/CameraController.h"
#include "framework/localization/Tokens.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/popups/Notifications.h"
#include "framework/ui/values/UIHelper.h"
#include "game/city/CityScreenIds.h"
#include "game/city/LeavingCity.h"
#include "game/effects/RewardFlight.h"
#include "game/modes/VirodaMode.h"
#include "game/quests/QuestScreenIds.h"
#include "game/resources/CurrencyProviders.h"
#include "game/truck/TruckScreenIds.h"
#include "game/ui/GameViewPanels.h"

namespace dawn {

#define TRAVEL_TRUCK_SCREEN_TUTORIALS(X) X(C1_SecondTruckUpgrade, 3)
MORE_NAMES(AuxiliaryTutorialType, Tutorials, TRAVEL_TRUCK_SCREEN_TUTORIALS)

void TravelTruckScreen::OnShow() {
    truck = CenterTravelTruckController::Current();
    if (!truck) return Hide();
    ShowYard();
    ShowName();
    if (auto* tutorial = ServicesRegistry::Get<Tutorial>())  // she may get her name behind this very window
        tutorial->OnScenarioCompleted(Tutorials::C1_SecondTruckUpgrade).Subscribe(showing, [this] { ShowName(); });
    truck->Level().Subscribe(showing, [this] { ShowLevel(); });
    ShowReward();
    // The engine sound starts once, as soon as the visual level reaches the threshold. First
    // ignores what follows, so later upgrades don't start the clip again.
    truck->Level()
        .Stream()
        .First([this](int) { return truck->VisualLevel() >= truckEngineSoundStartVisualLevel; })
        .Subscribe(showing, [this] {
            auto& engine = Owner().GetOrAdd<AudioSource>();
            engine.output = NameOf(MixerGroupId::Effects);
            truckEngineSound.Play(&engine);
        });
    nextCenterButton->Clicks().Subscribe(showing, [this] { Complete(); });
}

// In the first city, index 0, the name stays hidden until the tutorial is completed; in later
// cities, or without a tutorial service, it is known at once.
void TravelTruckScreen::ShowName() {
    const auto* tutorial = ServicesRegistry::Get<Tutorial>();
    const bool isKnown =
        ICenter::Current()->Index() > 0 || !tutorial || tutorial->IsCompleted(Tutorials::C1_SecondTruckUpgrade);
    nameText->SetText((isKnown ? realName : hiddenName).Localize());
}

void TravelTruckScreen::OnHide() {
    for (UIElementBase* part : std::initializer_list<UIElementBase*>{gears.Get(), reward.Get(), upgradeButton.Get()})
        part->Hide();
    if (auto* engine = Owner().Get<AudioSource>()) engine->Stop();
    // OnAnimation makes this call when an animation ends, but its subscription ends with the
    // window. Closing in the middle would skip the call, so it is made here, before truck is
    // cleared.
    if (truck) truck->OnAfterUpgrade();
    truck = nullptr;
    HideYard();
}

// ---- the yard, which the player sees instead of the city ----

void TravelTruckScreen::ShowYard() {
    // After a quick reopening the old yard may still stand, because HideYard drops it only inside
    // the curtain's change. It is then used again instead of loading a second one.
    if (yard) {
        StandInYard();
        return curtain.Open();
    }
    curtain.Change([this] {
        SceneObject* object = truckTemplate.GetGameObjectSync(nullptr);
        yard = object ? object->Get<CenterTravelTruckPreviewBehaviour>() : nullptr;
        if (yard) StandInYard();
    });
}

void TravelTruckScreen::StandInYard() {
    if (auto* camera = ServicesRegistry::Get<ICameraController>()) camera->TurnOffWhile(showing);
    yard->Activate(*truck);
    yard->IsAnimationPlaying().Subscribe(showing, [this](bool isPlaying) { OnAnimation(isPlaying); });
}

void TravelTruckScreen::HideYard() {
    if (!yard) return curtain.Open();
    curtain.Change([this] {
        if (yard) truckTemplate.Release(&yard->Owner());
        yard = nullptr;
    });
}

// ---- levels ----

void TravelTruckScreen::ShowLevel() {
    // A level above the maximum counts as the maximum: 12 of 10 shows 10/10 and a full bar, 3 of
    // 10 shows 3/10 and 0.3. A maximum of 0 gives a full bar instead of a division by zero.
    const int level = std::min(truck->Level().Get(), truck->MaxLevel()), most = truck->MaxLevel();
    const bool isFinal = truck->IsFinalLevel(), isVisit = ICenter::Current()->IsCompleted();
    const bool canLeave = VirodaMode::Get()->CanCompleteCurrentCenter();
    progressText->SetText(Format("{0}/{1}", level, most));
    progress->SetValue(most > 0 ? static_cast<float>(level) / static_cast<float>(most) : 1, IsShowing());
    // The order matters: a visit to a completed city comes before all else, and a city that can't
    // be left shows aboutLastCity even at the final level.
    aboutText->SetText((isVisit ? aboutVisit : !canLeave ? aboutLastCity : isFinal ? aboutFinal : about).Localize());
    gears->Owner().SetActive(!isFinal);
    upgradeButton->Owner().SetActive(!isFinal);
    nextCenterButton->Owner().SetActive(isFinal && canLeave);
    if (isFinal) return;

    const int cost = truck->NextUpgradeCost();
    gears->Show(PriceAmount{std::make_shared<const SingleCurrencyInstance>(Currency::Gears, cost)});
    const IResourceSkin* skin = Skin(Currency::Gears);
    if (skin) {
        gears->bubbleInvoker->Show(BubbleData::TitleMessageButton(skin->Name(), skin->Description(), [] {
            UiManager::Get().HideUiElement(Screens::TravelTruckScreen);
            if (!UiManager::Get().IsShowing(Screens::Quests))
                UiManager::Get().ShowUiElement(Screens::Quests, {}, {.force = true});
        }));
    }
    upgradeButton->Show(
        PriceInfo(SingleCurrencyInstance(Currency::Gears, cost), [this] { Upgrade(); }, PaidByController));
}

void TravelTruckScreen::Upgrade() {
    // Without a yard no animation will report its end, so the steps that follow one are done at
    // once.
    if (truck->TryUpgrade() && !yard) OnAnimation(false);
}

// The reward comes when the player has seen what is new.
void TravelTruckScreen::OnAnimation(bool isPlaying) {
    upgradeButton->SetBlocked(isPlaying);
    nextCenterButton->SetInteractable(!isPlaying);
    if (isPlaying) return;
    truck->OnAfterUpgrade();
    ShowReward();
    ShowName();
}

void TravelTruckScreen::ShowReward() {
    if (truck->IsFinalLevel()) reward->Hide();
    else reward->Show(truck->NextReward());
}

void TravelTruckScreen::Complete() {
    if (!VirodaMode::Get()->CanCompleteCurrentCenter()) return ShowWarning(relocationNotAvailable.Localize());
    std::vector<std::string> ends;
    // Whoever hears the message may fill ends, and must do so before Publish returns, as the very
    // next line reads it. If it stays empty, the player leaves without being asked.
    Message::Publish(LeavingCityMessage{ends});
    if (ends.empty()) return Leave();
    std::string all;
    for (const std::string& one : ends) all += (all.empty() ? "" : "\n") + one;
    staysBehind.Show(
        [life = CancellationToken(showing), this] {
            // The question can outlive this window. The token was taken from showing, so a yes
            // after the window has closed does nothing.
            if (!life.IsCancelled()) Leave();
        },
        {}, {Tokens::Name(all)});
}

void TravelTruckScreen::Leave() {
    Hide(TransitionMode::Inner3);
    UiManager::Get().HideUiElement(Screens::Quests);
    VirodaMode::Get()->CompleteCurrentCenter();
}

void TravelTruckScreen::Describe(Fields& fields) {
    FIELDS(truckTemplate, nameText, aboutText, progress, progressText, gears, reward, upgradeButton, nextCenterButton,
           realName, hiddenName, about, aboutFinal, aboutLastCity, aboutVisit, relocationNotAvailable, staysBehind,
           truckEngineSound, truckEngineSoundStartVisualLevel);
}

// ---- the way out ----

void CenterCompletedScreen::OnShow(CenterController& center) {
    const CenterCommonSettings& city = center.CommonSettings();
    const auto marked = [](const std::string& value) { return UIHelper::FormatColor(value, true); };
    centerName->SetText(center.Name());
    centerPicture.LoadImmediate(city.unlockedPicture);
    sandstormsLabel->SetText(
        sandstormsText.Localize({Tokens::Amount(marked(std::to_string(center.SandstormsCount())))}));
    const ResourceSkin* endless = Skin(city.infiniteResourceAfterCompletion);
    resourceIcon.LoadImmediate(Icon(city.infiniteResourceAfterCompletion));
    resourceLabel->SetText(resourceText.Localize({Tokens::Resource(marked(endless ? endless->Name() : ""))}));
    loreTitle->SetText(city.titleAfterCompletion.Localize());
    loreDescription->SetText(city.descriptionAfterCompletion.Localize());
    continueButton->Clicks().Subscribe(showing, [this, &center] {
        Hide();
        center.ProcceedCompleting();
    });
}

void CenterCompletedScreen::Describe(Fields& fields) {
    FIELDS(centerName, centerPicture, loreTitle, loreDescription, sandstormsLabel, resourceIcon, resourceLabel,
           continueButton, sandstormsText, resourceText);
}

// ---- over the city ----

void TravelTruckButton::OnShow() {
    const auto* truck = CenterTravelTruckController::Current();
    if (!truck) return Owner().SetActive(false);
    ScreenButton::OnShow();
    FlyRewardsTo(showing, TargetType::Gears, icon->Owner());
    // Either can change the answer: more Gears may pay for the upgrade, and a new level brings
    // another cost or the end. The truck is looked up anew each time, since the one found above
    // needn't be current any more.
    Merge(truck->Level().Stream().AsUnit(), Data(Currency::Gears)->Amount().Stream().AsUnit())
        .Subscribe(showing, [this] {
            const auto* now = CenterTravelTruckController::Current();
            readyState->SetActive(now && (now->CanUpgrade() || now->IsReadyToLeave()));
        });
}

void TravelTruckButton::Describe(Fields& fields) {
    ScreenButton::Describe(fields);
    FIELDS(readyState);
}

void RegisterTruckScreens(Types& types) {
    AddScreen<TravelTruckScreen>(types, Screens::TravelTruckScreen);
    // The continue button is what leads on to ProcceedCompleting, so going back must not close
    // this screen, or the move would stop halfway.
    AddScreen<CenterCompletedScreen>(types, Screens::CenterCompleted, {.closesOnBack = false});
    AddGameViewPanel<TravelTruckButton>(types, GameViewPlace::Belt, GameViewPriorities::City);
}

}  // namespace dawn
