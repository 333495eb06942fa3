#pragma once

#include "engine/canvas/Controls.h"
#include "framework/ui/UIElement.h"
#include "game/battles/BattlerAgent.h"

namespace dawn {

class FigureModel;
class Template;

// Lets a hero of the sandbox strike another figure and use his skill on it. There is no battle, so nobody is hurt.
class SandboxFightingTargetPanel : public UIElement<> {
public:
    Handle<Label> tooltip;
    Handle<Button> select;
    Handle<Template> unit;  // shows the hero while he fights

    // Called with the figure that was tapped: the hero, or the one he is to strike.
    void OnSelected(FigureModel& figure);
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    void OnHide() override { Forget(); }

private:
    void Forget();
    void Fight(FigureModel& target);

    Handle<FigureModel> hero;
    std::shared_ptr<BattlerAgent> fighter, victim;
    Handle<SceneObject> figure;
    bool selectTargetMode = false;
    int blows = 0;
    Lifetime fighting;
};

}  // namespace dawn
