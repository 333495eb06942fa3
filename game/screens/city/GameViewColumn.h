#pragma once

#include "engine/canvas/Controls.h"
#include "framework/ui/Taps.h"
#include "framework/ui/UIElement.h"

namespace dawn {

// The buttons at one side of the city, the most important one at the bottom. Those for which there is no room wait
// behind a button of their own.
class GameViewColumn : public Behaviour, public IFold {
public:
    float room = 1120;

    void Add(UIElementBase& panel, int priority);
    SceneObject* Unfold(std::string_view name) override;

protected:
    void OnWake() override;
    void OnDisable() override { Open(false); }

private:
    struct Panel {
        Handle<SceneObject> object;
        int priority;
        float height = 160;
        bool isFolded = false;
    };
    void MakeMore();
    void Order();
    void Open(bool isOpen);
    void Follow();

    std::vector<Panel> panels;  // the most important one first
    Handle<SceneObject> more, drawer, badge;
    Lifetime whileOpen;
};

}  // namespace dawn
