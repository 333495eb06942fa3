#pragma once

#include "engine/base/Math.h"

namespace dawn {

class Canvas;
class CanvasGroup;
class Control;
class GradientTint;
class Graphic;
class Image;
class Label;
class LayoutElement;
class LayoutGroup;
class Mask;
class ParticleSystem;
class SceneObject;
class ScrollView;
class SizeFitter;

// What an object has of all that layouts, drawing and taps ask for. Looked up once, and again when one of its
// behaviours has come or gone.
struct CanvasParts {
    explicit CanvasParts(const SceneObject& object);
    // The object must have a rectangle.
    static CanvasParts& Of(const SceneObject& object);

    Canvas* canvas;
    CanvasGroup* fading;
    Mask* mask;
    Control* control;
    Graphic* graphic;
    GradientTint* colors;
    Label* label;
    Image* image;
    ScrollView* view;
    ParticleSystem* particles;
    LayoutGroup* group;
    LayoutElement* element;
    SizeFitter* fitter;

    // ---- as the last layout has left it, see LayoutPass ----

    bool mustPlace = true;            // it or something below has changed since
    Vector2 size{-1, -1};             // for which all below was placed
    Vector2 place, seenPlace;         // where its group has put it, and where it was lately
    Vector2 wishes{-1, -1};           // the size of its content
    uint64_t members = 0, flags = 0;  // who is below it, and what it is made of
    Vector2 least, most;              // the limits of its fitter
};

}  // namespace dawn
