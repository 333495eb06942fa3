#pragma once

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Controls.h"
#include "engine/input/Handlers.h"
#include "framework/assets/SpriteLoader.h"
#include "framework/core/HierarchyMessage.h"
#include "framework/ui/lists/PanelsLayout.h"
#include "framework/ui/skins/SkinSwitcher.h"
#include "game/cards/CharacterCard.h"

// Shortcuts for those who make the game: ./play --developer puts a button for them over the city.
namespace dawn {

void ShowDeveloperTools();

// One action in a list of developers' tools.
class TechButton;
struct CheatContext {
    std::string name;
    Callback<void()> onClick;
    Color color{0.88f, 0.49f, 0.08f, 1};
    bool hidesTools = true;                 // the tools close when it is done, to see what has come of it
    Callback<void(TechButton&)> onSetup{};  // called when the button appears, and after each click
};
struct TechActionChosen {
    const CheatContext& action;
};
class TechButton : public UIElement<CheatContext> {
public:
    Handle<Button> button;
    Handle<Label> text;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const CheatContext& context) override;
};

class TechHeroButton : public UIElement<CharacterCard> {
public:
    SpriteLoader image;
    Handle<Button> button;
    Handle<Label> nameText;
    Handle<SkinSwitcher> skinSwitcher;  // 1 chosen
    void Describe(Fields& fields) override;

protected:
    void OnShow(CharacterCard& card) override;
};
struct TechHeroChosen {
    CharacterCard* card;
};

// Chooses a hero and a level for him.
class TechHeroSelector : public UIElement<>, public IHierarchyHandler<TechHeroChosen> {
public:
    Handle<ScrollView> scroll;
    Handle<PanelsGrid<TechHeroButton>> heroes;
    Handle<Slider> levelSlider;
    Handle<Label> levelValue;
    Handle<Button> addButton, addCardButton;
    void OnMessage(const TechHeroChosen& chosen) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    Handle<CharacterCard> selected;
};

// Shows the game as it is after some time.
class TechTimeSkipSelector : public UIElement<> {
public:
    Handle<Slider> minutesSlider, hoursSlider, daysSlider;
    Handle<Label> minutesValue, hoursValue, daysValue;
    Handle<Button> skipButton;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

class TechLogs : public UIElement<> {
public:
    static constexpr int maxLines = 250;
    Handle<ScrollView> scroll;
    Handle<Label> logsText;
    void Describe(Fields& fields) override { FIELDS(scroll, logsText); }

protected:
    void OnShow() override;
};

// Windows that lie on each other. The one that the pointer comes to is in front from then on.
class TechCanvasParent : public UIElement<> {
public:
    Handle<TechHeroSelector> heroSelector;
    Handle<TechLogs> logs;
    Handle<TechTimeSkipSelector> timeSkip;
    int GetFrontSortingOrder() { return ++frontOrder; }
    void Describe(Fields& fields) override { FIELDS(heroSelector, logs, timeSkip); }

protected:
    void OnShow() override;

private:
    int frontOrder = 0;
};
class TechCanvasBringToFrontOnClick : public Behaviour, public IPointerEnterHandler {
public:
    void OnPointerEnter(PointerEvent&) override { BringToFront(); }

protected:
    void OnStart() override { BringToFront(); }

private:
    void BringToFront();
};

class DeveloperScreen : public UIElement<>, public IHierarchyHandler<TechActionChosen> {
public:
    Handle<Label> framesText;
    Handle<PanelsGrid<TechButton>> actions;
    Handle<TechCanvasParent> windows;
    void OnMessage(const TechActionChosen& chosen) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    void ShowActions();
};

// The button over the city that opens the tools.
class DeveloperButton : public UIElement<> {
public:
    Handle<Button> button;
    void Describe(Fields& fields) override { FIELDS(button); }

protected:
    void OnShow() override;
};

}  // namespace dawn
