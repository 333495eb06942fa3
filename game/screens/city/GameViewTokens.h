#pragma once

#include "engine/canvas/Controls.h"
#include "framework/ui/Taps.h"
#include "framework/ui/UIElement.h"

namespace dawn {

// What passes over the city, in a row: what ends first comes first, and offers come last. Those for which there is no
// room wait behind a button of their own.
class GameViewTokens : public Behaviour, public IFold {
public:
    int most = 4;

    void Add(UIElementBase& panel, int priority);
    SceneObject* Unfold(std::string_view name) override;
    SceneObject* Opener() const override { return more.Get(); }

protected:
    void OnWake() override;
    void OnDisable() override { Open(false); }

private:
    struct Panel {
        Handle<SceneObject> object;
        int priority;
        int places = 1;  // how many places it takes
        bool isFolded = false;
    };
    void MakeMore();
    void Sort();
    void Open(bool isOpen);
    void Follow();

    std::vector<Panel> panels;  // the most important one first
    Handle<SceneObject> more, drawer, badge;
    Lifetime whileOpen;
};

}  // namespace dawn
