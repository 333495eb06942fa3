#pragma once

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Controls.h"
#include "framework/scenarios/ScenarioData.h"
#include "framework/ui/Screens.h"
#include "framework/ui/UIElement.h"
#include "framework/ui/skins/SkinSwitcher.h"
#include "game/modules/Center.h"
#include "game/quests/QuestScreenIds.h"
#include "game/screens/city/CenterNotifications.h"
#include "game/screens/city/StatusPanels.h"
#include "game/screens/city/SurvivorPanels.h"
#include "game/screens/city/Weather.h"
#include "game/ui/GameViewPanels.h"

namespace dawn {

class QuestCompletedAnalyticMessage;
class Types;

#define UI_ELEMENT_SHOW_TYPES(X) X(Viroda, 0) /* in cities */ X(Event, 1) /* in those of events */ X(Always, 2)
NAMED_ENUM(UIElementShowType, int32_t, UI_ELEMENT_SHOW_TYPES)

// When a part of the game view is there for the player.
struct CenterCondition {
    UIElementShowType showType = UIElementShowType::Always;
    std::optional<EventID> eventID;  // none: in all cities; else only in that event's city
    int minCenterIndex = 0;          // the index that the farthest city must have, wherever the player is
    bool showInCompletedCenter = true;
    // This scenario must be completed first, where the farthest city has it.
    std::optional<AuxiliaryTutorialType> scenario;

    // Tells at once whether the condition is met, and once more when the scenario is completed.
    void Follow(Lifetime& showing, Callback<void(bool)> tell) const;
    void Describe(Fields& fields);
};

// A badge at the corner of a button of the game view, as long as something behind the button waits for the player:
//
//     storeButton: { set: { attention: { class: "FreeChestAvailableIndicator" } } }
class AttentionIndicator : public Object {
public:
    void ShowAt(SceneObject& button, Lifetime& showing) const;
    // Tells at once whether something waits, and whenever that may have changed.
    virtual void Follow(Lifetime& showing, Callback<void(bool)> tell) const = 0;
};

// Waits while all quests of the city are done, and there is a next one to go to.
struct CenterCompletedIndicator : AttentionIndicator {
    void Follow(Lifetime& showing, Callback<void(bool)> tell) const override;
};

// Shows the badge of a button behind which several things may wait.
class AnyIndicator : public AttentionIndicator {
public:
    std::vector<std::shared_ptr<AttentionIndicator>> of;
    void Follow(Lifetime& showing, Callback<void(bool)> tell) const override;
    void Describe(Fields& fields) override;
};

// A button that opens a screen. It is only there when the game has that screen.
class ScreenButton : public UIElement<> {
public:
    UiElementType screen = UiElementType::Unknown;
    TransitionMode mode = TransitionMode::OpenOrClose;  // how the screen opens
    CenterCondition condition;
    SpriteSource picture;
    LocalizableText caption;
    Handle<Button> button;
    Handle<Image> icon;
    Handle<Label> text;
    std::shared_ptr<AttentionIndicator> attention;
    bool IsThere() const { return isThere && IsOfUse(); }
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    virtual void OnTap();
    // Whether the button is of any use now. Call Refresh when that changes.
    virtual bool IsOfUse() const { return true; }
    void Refresh() { Owner().SetActive(IsThere()); }
    SpriteLoader iconLoader;

private:
    bool isThere = false;
};

// A button on the belt, which is always there.
class BeltButton : public ScreenButton {};

// A small button in the upper corner.
class CornerButton : public ScreenButton {};

// Shows the player's portrait, and opens the screen where he says who he is.
class ProfileButton : public CornerButton {
protected:
    void OnShow() override;
};

// Shows how much waits to be claimed behind the button that it is on.
class TasksIndicator : public UIElement<> {
public:
    Handle<Label> amount;
    // When one of these closes, the player is to notice the button once more.
    std::vector<UiElementType> resettingScreens{Screens::Quests, Screens::DailyQuestsScreen};
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    void FoldOut();
    Lifetime folding;
};

// It beats while there is something to claim, and shines for a player who has not touched anything for a while. In the
// first city it does both.
class QuestsButton : public ScreenButton {
public:
    Handle<TasksIndicator> tasksIndicator;
    Handle<Image> shineBackground;
    float showDelayInFirstCenter = 7, showDelayInOtherCenters = 14;
    // How many of the city's quests wait to be claimed.
    virtual int AwaitingForClaim() const;
    // Whether that quest is claimed on the screen that the button opens.
    virtual bool Lists(const QuestCompletedAnalyticMessage& quest) const;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    void OnHide() override { hint.Renew(); }

    virtual SceneObject& Beating() { return Owner(); }

private:
    void RestartHint();
    void ShowHint(bool beats, bool shines);
    Lifetime hint;
};

// ---- the tabs at the bottom ----

// One of the places between which the player changes. The city's own tab stands for the view itself.
class GameTab : public UIElement<> {
public:
    UiElementType type = Screens::GameView;
    SpriteSource picture;
    LocalizableText caption;
    Handle<SkinSwitcher> skin;  // 0 locked, 1 open, 2 selected
    Handle<Button> button;
    Handle<Image> icon;
    Handle<Label> captionText;
    CenterCondition unlockCondition;
    std::vector<AuxiliaryTutorialType>
        openedBy;  // once one of these scenarios of the city is completed, the tab is open whatever the condition says
    bool showLockedWarning = true;
    LocalizableText lockedText;
    std::shared_ptr<AttentionIndicator> attention;

    // Opens the tab until the view is next shown.
    void Unlock() { isUnlocked = true; }
    const Property<bool>& IsUnlocked() const { return isUnlocked; }
    bool IsThere() const;
    void Open(TransitionMode way);
    void Close(TransitionMode way);
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    SpriteLoader iconLoader;
    Property<bool> isUnlocked{true};
};

class GameTabsPanel : public UIElement<> {
public:
    std::vector<Handle<GameTab>> tabs;

    void SetActive(GameTab& tab);
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    void OnHide() override;

private:
    void Select(GameTab* tab);
    void StandOverWindow();
    GameTab* CityTab() const;
    Handle<GameTab> active;  // follows the open screen, not the taps
};

// ---- the whole view ----

class QuestBoard;

// What lies over a city as long as the player looks at it. It shows all the panels that are in it.
class GameView : public UIElement<> {
public:
    Handle<HeatFrame> heatFrame;
    Handle<SandstormUIElement> sandstorm;
    Handle<CenterEventPanel> centerEventPanel;
    Handle<AgentsPanel> agentsPanel;
    Handle<CenterTimePanel> timePanel;
    Handle<CenterTemperaturePanel> temperaturePanel;
    Handle<SupplyGameViewPanel> waterPanel, oilPanel;
    Handle<CurrenciesPanel> currenciesPanel;
    Handle<QuestBoard> questsButton;
    Handle<ProfileButton> profileButton;
    Handle<CornerButton> settingsButton;
    Handle<BeltButton> scheduleButton, productionButton, managementButton, storeButton;
    // For panels of other features: see game/ui/GameViewPanels.h
    Handle<SceneObject> tokenGroup, beltGroup, boardGroup, visitorGroup, statusGroup;
    Handle<GameTabsPanel> tabsPanel;
    Handle<CenterNotificationsListener> notifications;
    Handle<QuestNotifications> questNotifications;

    void Describe(Fields& fields) override;

protected:
    void OnWake() override;
    void OnShow() override;
    std::vector<Handle<UIElementBase>> Children() const override;

private:
    std::vector<Handle<UIElementBase>> panels;
};

// ---- for layouts ----

// Fades its object, or one part of it, away while one of these screens is open.
class CanvasGroupScreenHandler : public Behaviour, public IElementShowHandler {
public:
    std::vector<UiElementType> screens;
    bool besideGame = false;  // also for a screen that leaves the game to be seen beside it
    std::string part;
    float showDelay = 0;

    void OnElementShown(UIElementBase& element, TransitionMode mode) override;
    void Describe(Fields& fields) override;

private:
    CanvasGroup& Group();
    void Fade(bool visible);
    Lifetime following, fading;
    bool isGroupVisible = true;
};

void RegisterCityScreens(Types& types);
// The steps by which scenarios change the game view.
void RegisterCitySteps(Types& types);

}  // namespace dawn
