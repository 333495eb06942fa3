#pragma once

#include "framework/assets/GameObjectSource.h"
#include "framework/audio/AudioClipConfig.h"
#include "framework/ui/motions/Curtain.h"
#include "framework/ui/popups/Confirmation.h"
#include "framework/ui/values/ProgressBar.h"
#include "game/city/CenterController.h"
#include "game/screens/city/ScreenButton.h"
#include "game/screens/rewards/RewardPanel.h"
#include "game/truck/TruckInScene.h"
#include "game/ui/ResourcePanels.h"

namespace dawn {

// The truck from near, its next level with what that costs and brings, and at the end the way to the next city.
class TravelTruckScreen : public UIElement<> {
public:
    GameObjectSource truckTemplate;  // has a CenterTravelTruckPreviewBehaviour
    Handle<Label> nameText, aboutText;
    Handle<ProgressBar> progress;
    Handle<Label> progressText;
    Handle<RequiredResourcePanel> gears;
    Handle<RewardPanel> reward;
    Handle<PriceButton> upgradeButton;
    Handle<Button> nextCenterButton;
    LocalizableText realName, hiddenName;  // players learn the truck's name with its second level
    LocalizableText about, aboutFinal, aboutLastCity, aboutVisit, relocationNotAvailable;
    ConfirmationScreenInfo staysBehind;  // asks whether he leaves all the same
    AudioClipPlayback truckEngineSound;
    int truckEngineSoundStartVisualLevel = 3;

    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    void OnHide() override;

private:
    void ShowName();
    void ShowYard();
    void StandInYard();
    void HideYard();
    void ShowLevel();
    void ShowReward();
    void Upgrade();
    void OnAnimation(bool isPlaying);
    void Complete();
    void Leave();

    Handle<CenterTravelTruckController> truck;
    Curtain curtain;
    Handle<CenterTravelTruckPreviewBehaviour> yard;
};

// Shows a city that is done: what it was, what it yields from now on, and the way to the next one.
class CenterCompletedScreen : public UIElement<CenterController> {
public:
    Handle<Label> centerName, sandstormsLabel, resourceLabel, loreTitle, loreDescription;
    SpriteLoader centerPicture, resourceIcon;
    Handle<Button> continueButton;
    LocalizableText sandstormsText, resourceText;

    void Describe(Fields& fields) override;

protected:
    void OnShow(CenterController& center) override;
};

// The button over a city that has a truck. It says when there are Gears enough.
class TravelTruckButton : public ScreenButton {
public:
    Handle<SceneObject> readyState;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

void RegisterTruckScreens(Types& types);

}  // namespace dawn
