#pragma once

#include "engine/motion/Tween.h"
#include "framework/core/HierarchyMessage.h"
#include "game/city/MapScreenMode.h"
#include "game/screens/city/AttentionIndicator.h"
#include "game/screens/map/MapCities.h"
#include "game/screens/map/Suburbs.h"

namespace dawn {

class Types;

// Shows the clan's raid on the map: whether an army can be sent, and how often.
class MapClanRaid : public UIElement<> {
public:
    Handle<SkinSwitcher> raidAvailableSwitcher;  // 1: an army can be sent now
    Handle<Button> openButton;
    Handle<Label> countText;
    Handle<TimerText> timerText;
    Handle<ProgressBar> timeProgress;  // empties until there are more turns
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

// The roguelite event on the map. Looks: 0 not there, 1 locked, 2 ready, 3 running, 4 to come.
class RogueliteEventButton : public UIElement<> {
public:
    Handle<SkinSwitcher> skin;
    Handle<Button> button;
    Handle<ProgressBar> progressBar;
    Handle<Label> progressBarText;
    LocalizableText lockedTooltip{"{map.eventLocked}"};
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    void OnStatus(class BaseEventController& event);
    Lifetime time;
};

// The map shows the cities. Tutorials wait for this.
struct MapCitiesLayerActive {};

// The world: all cities with the road between them, and nearer, the camps around the one where the player is. When he
// leaves for the next one, it shows the way.
class MapScreen : public UIElement<>,
                  public IQuestHelper,
                  public IUpdated,
                  public IPointerClickHandler,
                  public IHierarchyHandler<RelocationIntentionMessage> {
public:
    Handle<SupplyMapIndicator> waterMapIndicator, oilMapIndicator;
    Handle<ScrollView> mapScroll;
    Handle<SuburbsLayer> suburbs;
    Handle<Button> viewButton;  // changes from one view to the other
    Handle<MapClanRaid> clanRaid;
    Handle<RogueliteEventButton> rogueliteMapButton;
    Handle<SceneObject> ambush;  // half way to the next city: a cross, and later the face of who waited there
    Handle<Image> roadChaseCross, roadChaseBaronFace;
    Handle<Template> scene;  // has a MapLand
    Handle<const FakeCitiesData> fakeCities;
    float maxDuration = 0.5f;                // so long it takes at most from one view to the other
    float mapScrollPositionThreshold = 400;  // so far the run's button goes along when the player scrolls
    LocalizableText toCities{"{map.toCities}"}, toSuburbs{"{map.toSuburbs}"};

    MapScreenMode Mode() const { return mode; }
    // The view: 0 shows the cities, 1 the suburbs.
    const Property<float>& CurrentMode() const { return currentMode; }
    MapCity* FindCity(int number) const;

    void ShowHelper(QuestContext context) override;
    void OnMessage(const RelocationIntentionMessage& message) override;
    void Update() override;
    // Cities and camps can be tapped as well as their signs.
    void OnPointerClick(PointerEvent& event) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    void OnHide() override;

private:
    void ShowCities();
    void ClearTheEdges();
    void SwitchView();
    void SetView(float value);
    void TellCitiesAreActive();
    void FocusOnRoad(int toCity, float share);
    void Relocate(int to, bool isAfterChase);
    void ShowAmbush(bool isAfterChase);
    void PlayIntro();
    void OpenCity(int index);

    MapScreenMode mode = MapScreenMode::CitiesOnly;
    Property<float> currentMode{0};
    Tween transition;
    Handle<MapLand> land;
    Handle<SceneObject> citiesLayer;
    std::vector<Handle<MapCity>> cities;
    Vector3 ambushPlace;
    float top = 0;                 // the upper edge of the map, in metres
    float openedAt = 0;            // where it was scrolled to when it opened
    std::optional<float> looksAt;  // the middle of the view, in metres
};

// Waits while some city's supply is full, and there is room for it here.
class WaterSuppliesTabIndicator : public AttentionIndicator {
    void Follow(Lifetime& showing, Callback<void(bool)> tell) const override;
};

// Waits while an army is back from its raid.
class RaidsTabIndicator : public AttentionIndicator {
    void Follow(Lifetime& showing, Callback<void(bool)> tell) const override;
};

void RegisterMapScreens(Types& types);
void RegisterRaidScenarios(Types& types);

}  // namespace dawn
