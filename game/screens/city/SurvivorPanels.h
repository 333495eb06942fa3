#pragma once

#include "engine/input/Handlers.h"
#include "framework/assets/SpriteLoader.h"
#include "framework/ui/popups/Bubble.h"
#include "framework/ui/skins/SkinSwitcher.h"
#include "framework/ui/values/ProgressBar.h"
#include "game/modules/IVirodaAgent.h"

// What the game view tells of the survivors.
namespace dawn {

// A need that is not met well. A tap explains it. It hides as long as all is well.
class ComplaintPanel : public UIElement<StatType> {
public:
    SpriteLoader icon;
    Handle<SkinSwitcher> skin;  // 1: it is urgent
    Handle<BubbleInvoker> bubbleInvoker;
    void Describe(Fields& fields) override;

protected:
    void OnShow(StatType need) override;
};

// Shows how many survivors had too much heat. A tap leads to the hospital.
class HeatstrokePanel : public UIElement<>, public IPointerClickHandler {
public:
    Handle<Image> icon;
    Handle<Label> amount;

    void OnPointerClick(PointerEvent&) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

// Shows how many survivors there are, in what mood, and what they lack. A tap tells more.
class AgentsPanel : public UIElement<>, public IPointerClickHandler {
public:
    SpriteLoader icon;
    Handle<Label> agentsText, populationText;
    Handle<RadialProgressBar> agentsMood;
    std::vector<Handle<ComplaintPanel>> complaints;  // one for each need
    Handle<HeatstrokePanel> heatstrokePanel;

    void OnPointerClick(PointerEvent&) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    void OnHide() override;
};

}  // namespace dawn
