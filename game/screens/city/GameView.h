#pragma once

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Controls.h"
#include "framework/ui/Screens.h"
#include "framework/ui/UIElement.h"
#include "framework/ui/skins/SkinSwitcher.h"
#include "game/quests/QuestScreenIds.h"
#include "game/screens/city/CenterNotifications.h"
#include "game/screens/city/ScreenButton.h"
#include "game/screens/city/StatusPanels.h"
#include "game/screens/city/SurvivorPanels.h"
#include "game/screens/city/Weather.h"
#include "game/ui/GameViewPanels.h"

namespace dawn {

class QuestCompletedAnalyticMessage;
class Types;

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
