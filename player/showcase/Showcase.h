#pragma once

#include "engine/scene/Behaviour.h"

namespace dawn {

// What the layer under the game can do, on one screen: a city that can be swiped, zoomed and tapped, every widget, a
// list to scroll, a panel in a panel, something that moves by itself, in Latin and Cyrillic letters.
class Showcase : public Behaviour {
public:
    static Showcase& Open();

protected:
    void OnWake() override;

private:
    void AddCamera();
    void AddTopBar();
    void AddWidgets();
    void Say(const std::string& text);

    Handle<class Label> said;
};

}  // namespace dawn
