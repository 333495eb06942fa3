#pragma once

#include "framework/ui/buttons/RadioButtons.h"
#include "framework/ui/lists/PanelsLayout.h"
#include "game/modules/Module.h"
#include "game/ui/ResourcePanels.h"

// How the city's economy stands.
namespace dawn {

#define SUPPLY_STATUSES(X) X(Enough, 0) X(Few, 1) X(NotEnough, 2)
NAMED_ENUM(SupplyStatus, int32_t, SUPPLY_STATUSES)

// Whether a module can go on for a while with what is there.
SupplyStatus GetSupplyStatus(ModuleController* module);

class BasicResourceInfoPanel : public UIElement<ModuleController> {
public:
    SpriteLoader resourceIcon;
    Handle<Label> nameText, statusText;
    Handle<BubbleInvoker> bubbleInvoker;
    void Describe(Fields& fields) override;

protected:
    void OnShow(ModuleController& module) override;
};

// What an event's city earns of one of its currencies.
class EventResourceInfoPanel : public UIElement<Currency> {
public:
    SpriteLoader resourceIcon;
    Handle<Label> nameText, incomeText;
    Handle<BubbleInvoker> bubbleInvoker;
    void Describe(Fields& fields) override;

protected:
    void OnShow(Currency currency) override;
};

// What the city makes and uses of one currency in a minute.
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
    std::vector<Handle<BasicResourceInfoPanel>> basicResources;
    Handle<PanelsLayout<EventResourceInfoPanel>> eventResources;  // instead of them, in events
    Handle<PanelsLayout<ProductionResourcePanel>> layout;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

// A module with what goes into it and what comes out.
class ProductionLinkPanel : public UIElement<ModuleController> {
public:
    std::vector<SpriteLoader> inputs;
    Handle<Label> arrowText;
    SpriteLoader outputIcon;
    Handle<Label> nameText;
    Handle<SceneObject> lockedState;
    void Describe(Fields& fields) override;

protected:
    void OnShow(ModuleController& module) override;
};

// Which resource is made from which.
class ProductionChainTab : public UIElement<> {
public:
    Handle<Label> emptyState;
    Handle<PanelsLayout<ProductionLinkPanel>> links;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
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
