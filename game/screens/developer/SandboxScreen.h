#pragma once

#include "engine/canvas/Controls.h"
#include "engine/input/Handlers.h"
#include "engine/models/figures/FigureModel.h"
#include "framework/ui/UIElement.h"
#include "game/screens/developer/SandboxFighting.h"

namespace dawn {

// A place to try figures in the loaded city: put one where the ground is tapped, let it do something, let it hold a
// thing. Buttons act on the one tapped last. All go with the screen, and the log tells what content would say of one.
class SandboxScreen : public UIElement<>, public IPointerClickHandler {
public:
    Handle<Dropdown> agentsDropdown, animationDropdown, itemsDropdown;
    Handle<Button> createButton, playButton, pauseButton, equipButton, disarmButton, printButton;
    Handle<Label> selectedAgentName;
    Handle<SandboxFightingTargetPanel> fightingPanel;
    void Describe(Fields& fields) override;
    // Taps beside it are for the ground, and don't close it.
    void OnPointerClick(PointerEvent&) override {}

protected:
    void OnShow() override;
    void OnHide() override;

private:
    void OnTap(Vector2 pixel);
    void Create(Vector3 place);
    void Select(FigureModel* figure);

    std::vector<Handle<FigureModel>> figures;
    Handle<FigureModel> selected;
    bool isPlacing = false;
};

}  // namespace dawn
