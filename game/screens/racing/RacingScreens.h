#pragma once

#include "engine/motion/Tween.h"
#include "framework/audio/AudioClipConfig.h"
#include "framework/presentation/TweenConstructor.h"
#include "framework/ui/lists/PanelsLayout.h"
#include "framework/ui/skins/SkinSwitcher.h"
#include "framework/ui/values/TimerText.h"
#include "game/racing/RacingEvent.h"
#include "game/screens/rewards/RewardPanel.h"

// A race from its start to the prizes. All screens show the running one.
namespace dawn {

// ---- over the city ----

// An element that can't be seen. It lets races begin, and shows those that are over, when the player is free for it.
class RacingEventInvoker : public UIElement<> {
protected:
    void OnShow() override;
    void OnHide() override { finishing.Renew(); }

private:
    void OfferRace();
    void Announce();
    static void ShowFinish();
    Lifetime finishing;
};

class RacingEventGameViewPanel : public UIElement<> {
public:
    SpriteLoader icon;
    Handle<Label> place;
    Handle<TimerText> time;
    Handle<Button> button;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    void Follow(const RacingEventInstancePtr& race);
    Lifetime racing;
};

// ---- parts ----

class RacingEventPlacePanel : public UIElement<RacingEventInstance> {
public:
    int placeIndex = 0;         // 0 for the first
    Handle<SkinSwitcher> skin;  // by that place
    Handle<RewardLayout> rewards;
    void Describe(Fields& fields) override;

protected:
    void OnShow(RacingEventInstance& race) override;
};

// Shows something that earns points. Its button leads there.
class RacingEventActivityPanel : public UIElement<IPointsSource> {
public:
    SpriteLoader icon;
    Handle<Label> description, amount;
    Handle<Button> button;
    void Describe(Fields& fields) override;

protected:
    void OnShow(IPointsSource& source) override;
};

struct RacingLane {
    std::shared_ptr<RacingEventUnit> unit;
    std::shared_ptr<RacingEventInstance> race;
    int index = 0;  // 0 is the player's
};
// Shows a racer with his car, which drives to where his points are.
class RacingEventUnitPanel : public UIElement<RacingLane> {
public:
    SpriteLoader icon;
    Handle<Label> name, points;
    Handle<Image> placeIcon;
    size_t maxNameSymbols = 9;
    Handle<SkinSwitcher> placeSkin, skin;  // the skin is that of his lane
    Handle<SceneObject> car;
    Handle<Image> carIcon, trail;
    float carFullPathTime = 2;  // the time that it needs for the whole track
    float carAnimationTime = 0.5f, carBounce = 0.06f;
    AudioClipPlayback carSound;
    Handle<Image> cupAtTheFinish, finishedPanel;  // the flag stands at the finish until somebody has the cup
    void Describe(Fields& fields) override;

protected:
    void OnShow(const RacingLane& lane) override;

private:
    void PlaceCar(float share);
    void DriveTo(float share);
    void ShowPrize(const RacingLane& lane, bool animated);
    float position = 0;
    Tween driving;
    bool hasPrize = false;
};

// ---- the screens ----

class RacingEventStartScreen : public UIElement<RacingEventInstance> {
public:
    Handle<Label> title, description;
    SpriteLoader picture;
    Handle<TimerText> timer;
    std::vector<Handle<RacingEventPlacePanel>> places;
    Handle<Label> arrowsText;  // these arrows move on
    Handle<SkinSwitcher> arrowsSkin;
    float arrowsAnimationTime = 1;
    Handle<Button> goButton;
    void Describe(Fields& fields) override;

protected:
    void OnShow(RacingEventInstance& race) override;
    void OnHide() override;

private:
    std::shared_ptr<RacingEventInstance> shown;
};

class RacingEventScreen : public UIElement<RacingEventInstance> {
public:
    Handle<Label> title, pointsRequired;
    Handle<TimerText> timer;
    Handle<PanelsLayout<RacingEventUnitPanel>> units;
    Handle<PanelsLayout<RacingEventActivityPanel>> activities;
    Handle<Button> rewardsInfoButton;
    void Describe(Fields& fields) override;

protected:
    void OnShow(RacingEventInstance& race) override;
};

class RacingEventRewardsInfoPopup : public UIElement<RacingEventInstance> {
public:
    std::vector<Handle<RacingEventPlacePanel>> places;
    void Describe(Fields& fields) override { FIELDS(places); }

protected:
    void OnShow(RacingEventInstance& race) override;
};

// Shows what the player has won at the first touch, and gives it with the next one. However it closes, he gets it.
class RacingEventFinishScreen : public UIElement<RacingEventInstance> {
public:
    Handle<SkinSwitcher> skin;  // by the player's place
    Handle<Label> placeText;
    Handle<RewardLayout> rewards;
    TweenConstructor rewardsSequence;  // shows the rewards; the screen closes at its end
    void Describe(Fields& fields) override;

protected:
    void OnShow(RacingEventInstance& race) override;
    void OnHide() override;
};

}  // namespace dawn
