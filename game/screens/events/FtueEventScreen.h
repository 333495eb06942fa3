#pragma once

#include "framework/ui/values/TimerText.h"
#include "game/events/FtueEvent.h"
#include "game/screens/events/EventInfoScreen.h"

namespace dawn {

// Shows a hero whom the player should find.
class FtueEventCardPanel : public UIElement<CardID>, public IPointerClickHandler {
public:
    SpriteLoader agentPicture, professionIcon, factionIcon, roleIcon;
    Handle<Label> nameText;
    Handle<SkinSwitcher> skin;  // 0 rare, 1 epic, 2 not met yet
    Handle<SceneObject> newIndicator;
    void OnPointerClick(PointerEvent&) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow(CardID id) override;
};

class FTUEEventScreen : public UIElement<> {
public:
    Handle<TimerText> timer;
    Handle<Label> aboutText;
    Handle<PanelsGrid<FtueEventCardPanel>> requiredCards;
    Handle<RewardPanel> rewardChest;
    Handle<Button> goButton;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

// The panel over a city that has such an event.
class FtueEventGameViewPanel : public UIElement<> {
public:
    Handle<Button> button;
    Handle<Image> icon;
    Handle<TimerText> timer;
    Handle<SceneObject> newIndicator;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

}  // namespace dawn
