#pragma once

#include "game/screens/totems/TotemPanels.h"
#include "game/totems/TotemEquation.h"

namespace dawn {

// One of the player's totems, with its index among them. A tap puts it into the equation.
struct TotemEvolveModel {
    TotemUnit unit;
    size_t index = 0;
    TotemEquation::State state = TotemEquation::State::Available;
};
class TotemEvolvePanel : public UIElement<TotemEvolveModel>, public IPointerClickHandler {
public:
    Handle<TotemPanel> totemPanel;
    Handle<Label> nameText;
    SpriteLoader moduleIcon;
    Handle<SceneObject> selectedMark;

    void OnPointerClick(PointerEvent&) override { SendHierarchy(*this, Context().Get<TotemEvolveModel>()); }
    void Describe(Fields& fields) override;

protected:
    void OnShow(const TotemEvolveModel& model) override;
};

// A place of the equation. A tap takes out what is in it.
struct TotemEquationItem {
    enum State { Empty, Filled, FullPreview, TypePreview };
    State state = Empty;
    Handle<Totem> totem;  // the totem in it, or one that would fit
    Handle<ModuleController> module;
    size_t place = 0;
};
class TotemEquationItemPanel : public UIElement<TotemEquationItem>, public IPointerClickHandler {
public:
    Handle<TotemPanel> totemPanel;
    SpriteLoader typeIcon, moduleIcon;
    Handle<SkinSwitcher> skinSwitcher;  // by its state

    void OnPointerClick(PointerEvent&) override { SendHierarchy(*this, Context().Get<TotemEquationItem>()); }
    void Describe(Fields& fields) override;

protected:
    void OnShow(const TotemEquationItem& item) override;
};

// A totem, and what it becomes.
struct TotemProgress {
    Handle<Totem> from, to;
    std::vector<Handle<Totem>> consumed{};  // all totems that went into it
};
class TotemProgressPanel : public UIElement<TotemProgress> {
public:
    Handle<Label> nameText, rarityText, effectText;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const TotemProgress& progress) override;
};

// The screen where totems are melted into better ones.
class TotemEvolveScreen : public UIElement<>,
                          public IHierarchyHandler<TotemEvolveModel>,
                          public IHierarchyHandler<TotemEquationItem> {
public:
    Handle<PanelsLayout<TotemEquationItemPanel>> equation;
    Handle<TotemEquationItemPanel> result;
    Handle<TotemProgressPanel> progress;
    Handle<Label> hintText;
    Handle<PanelsGrid<TotemEvolvePanel>> inventoryLayout;
    Handle<Button> upgradeButton;

    // Brings the first totem that fits into view. None if there is no such.
    UIElementBase* Reveal(const Callback<bool(const TotemEvolveModel&)>& fits);
    void OnMessage(const TotemEvolveModel& tapped) override;
    void OnMessage(const TotemEquationItem& tapped) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    void OnHide() override;

private:
    void Refresh();
    void Upgrade();
    std::optional<TotemEquation> model;
    std::vector<TotemEvolveModel> units;  // in the order in which they are listed
};

// Shows a new totem, and what it was made of.
class NewTotemPopup : public UIElement<TotemProgress> {
public:
    Handle<PanelsLayout<TotemPanel>> items;  // the totems that it was made of
    Handle<TotemPanel> totemPanel;
    Handle<TotemProgressPanel> progress;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const TotemProgress& made) override;
};

void RegisterTotemScreens(Types& types);

}  // namespace dawn
