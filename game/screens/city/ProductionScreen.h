#pragma once

#include "framework/ui/buttons/RadioButtons.h"
#include "framework/ui/lists/PanelsLayout.h"
#include "framework/ui/skins/SkinSwitcher.h"
#include "game/modules/Module.h"
#include "game/screens/city/HeatPanels.h"
#include "game/ui/ResourcePanels.h"

// How the city's economy stands.
namespace dawn {

#define SUPPLY_STATUSES(X) X(Enough, 0) X(Few, 1) X(NotEnough, 2)
NAMED_ENUM(SupplyStatus, int32_t, SUPPLY_STATUSES)

// Tells whether a module can go on for a while with what is there.
SupplyStatus GetSupplyStatus(ModuleController* module);

class BasicResourceInfoPanel : public UIElement<ModuleController> {
public:
    SpriteLoader resourceIcon, statusIcon;
    Handle<Label> nameText, statusText;
    Handle<BubbleInvoker> bubbleInvoker;
    void Describe(Fields& fields) override;

protected:
    void OnShow(ModuleController& module) override;
};

// Shows what an event's city earns of one of its currencies.
class EventResourceInfoPanel : public UIElement<Currency> {
public:
    SpriteLoader resourceIcon;
    Handle<Label> nameText, incomeText;
    Handle<BubbleInvoker> bubbleInvoker;
    void Describe(Fields& fields) override;

protected:
    void OnShow(Currency currency) override;
};

// Shows what the city makes and uses of one currency in a minute.
class ProductionResourcePanel : public UIElement<Currency> {
public:
    SpriteLoader icon;
    Handle<Label> nameText, currentText, productionText, consumptionText;
    Handle<BubbleInvoker> bubbleInvoker;
    void Describe(Fields& fields) override;

protected:
    void OnShow(Currency currency) override;
};

class ProductionReviewTab : public UIElement<> {
public:
    Handle<CityHeatPanel> heat;
    std::vector<Handle<BasicResourceInfoPanel>> basicResources;
    Handle<PanelsLayout<EventResourceInfoPanel>> eventResources;  // in the place of resources, in events
    Handle<PanelsLayout<ProductionResourcePanel>> layout;
    Handle<Label> restText;    // tells when work goes on, while nobody works
    Handle<Label> emptyState;  // shown when nothing is made here yet
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

// Shows the same in the diagram. Of what no module makes, nothing is known yet.
class ProductionNodePanel : public ProductionResourcePanel {
public:
    Handle<SkinSwitcher> skin;  // 1: locked
    void Describe(Fields& fields) override;

protected:
    void OnShow(Currency currency) override;
};

// A diagram of what is made from what: resources that come from nothing stand at the top, and ways lead down from them.
class ProductionChainTab : public UIElement<> {
public:
    Handle<Label> emptyState;
    Handle<PanelsLayout<ProductionNodePanel>> nodes;
    Vector2 nodeSize{290, 250};
    float width = 920, gap = 76;  // of the diagram, and between its rows
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    struct Way {
        Currency from, to;
        bool isOpen = false;
    };
    static std::vector<Way> FindWays();
    void Draw(const std::vector<Currency>& resources, std::vector<Way> ways);
    void AddLine(Vector2 from, Vector2 to, bool isOpen);
    // Lets something move along the way, again and again.
    void LetFlow(const std::vector<Vector2>& way);

    std::vector<Handle<SceneObject>> lines;
};

class ProductionScreen : public UIElement<> {
public:
    Handle<TabsPanel> tabs;
    Handle<ProductionReviewTab> reviewTab;
    Handle<ProductionChainTab> chainTab;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    void ShowPanels(int selectedIndex);
};

}  // namespace dawn
