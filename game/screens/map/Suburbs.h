#pragma once

#include "engine/input/Handlers.h"
#include "engine/templates/Template.h"
#include "framework/ui/values/TimerText.h"
#include "game/quests/QuestHelper.h"
#include "game/screens/map/MapLand.h"
#include "game/screens/raids/RaidTiers.h"

namespace dawn {

// The sign of a camp: what it holds, and how the raid on it goes.
class MapRaid : public UIElement<RaidInstance>, public IPointerClickHandler {
public:
    Handle<Label> title, timeLeft;
    SpriteLoader rewardIcon;
    Handle<Label> rewardText;
    Handle<SkinSwitcher> statusSkinSwitcher;  // 0, 1 victory, 2 defeat, 3 under way

    std::shared_ptr<RaidInstance> Raid() const { return IsShowing() ? Context().GetShared<RaidInstance>() : nullptr; }
    void Highlight(float delay);
    void OnPointerClick(PointerEvent&) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow(RaidInstance& raid) override;

private:
    void Bounce();
};

// Shows the camps around the city where the player is. The screen around it lends it the land where they stand.
class SuburbsLayer : public UIElement<>, public IUpdated, public IPointerClickHandler {
public:
    Handle<Label> title;
    Handle<TimerText> refreshTimerText;
    std::vector<Handle<MapRaid>> mapRaids;  // by their index on the map
    Handle<RaidsTierPanel> tierPanel;
    Handle<PlayerArmySuppliesPanel> army;
    Handle<MapLand> land;

    MapRaid* GetMapRaid(const RaidInstance& raid) const;
    // Finds the raid that comes first in its tier.
    MapRaid* GetTopPriorityMapRaid() const;
    void ShowHelper(QuestContext context);
    void Update() override;
    // A camp can be tapped as well as its sign.
    void OnPointerClick(PointerEvent& event) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    void UpdateRaids(const RaidInstance* started = nullptr);
};

// The screen of the camps alone, to which the bar sends the player.
class RaidsScreen : public UIElement<>, public IQuestHelper {
public:
    Handle<SuburbsLayer> suburbs;
    Handle<Button> backButton;
    Handle<Template> scene;  // has a MapLand

    void ShowHelper(QuestContext context) override { suburbs->ShowHelper(context); }
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    void OnHide() override;
};

// Lets the player see the land instead of the city, as long as the lifetime lasts. The cities and roads are as he has
// left them.
MapLand& ShowMapLand(Lifetime& showing, Template& scene);
// Moves the view from `otherwiseAt` to the suburbs as `share` goes from 0 to 1.
void LookAtSuburbs(MapLand& land, float share, Vector2 otherwiseAt);

}  // namespace dawn
