#pragma once

#include "engine/canvas/Painter.h"
#include "engine/scene/Behaviour.h"

namespace dawn {

// The root of what is drawn on the screen and of what can be tapped there. One below another keeps its place in the tree
// but is drawn by its own order.
class Canvas : public Behaviour {
public:
    static constexpr Vector2 Reference{1080, 2196};
    int order = 0;
    bool overridesOrder = false;  // for those below another

    void Describe(Fields& fields) override;
};

// Fades all below it, and keeps taps from it.
class CanvasGroup : public Behaviour {
public:
    float alpha = 1;
    bool interactable = true, blocksTaps = true;

    void Describe(Fields& fields) override;
};

// Cuts off what below it lies outside its rectangle.
class Mask : public Behaviour {};

// All canvases of the game, in the size of the window.
class Screen {
public:
    static Screen& Get();  // one a running game

    Vector2 PixelSize() const;
    void SetPixelSize(Vector2 pixels);
    // The part that no notch or rounded corner covers.
    Rect SafeArea() const;
    void SetSafeArea(Rect pixels);

    // Sizes and places of everything that changed. Runs by itself at the end of each frame.
    void UpdateLayout();
    void Draw(Painter& painter);
};

// Sizes and places below an object are right when it returns.
void RebuildLayout(SceneObject& object);

}  // namespace dawn
