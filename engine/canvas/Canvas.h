#pragma once

#include "engine/canvas/Painter.h"
#include "engine/frame/Application.h"
#include "engine/input/Input.h"
#include "engine/scene/Behaviour.h"

namespace dawn {

// The root of what is drawn on the screen and of what can be tapped there. A canvas below another one keeps its
// place in the tree, but can be drawn by its own order.
class Canvas : public Behaviour {
public:
    static constexpr Vector2 Reference{1080, 2196};
    // A window that is wider than high shows so many units from top to bottom: its letters are read from farther away.
    static constexpr float WideHeight = 1440;
    int order = 0;
    bool overridesOrder = false;  // a canvas below another one is drawn by its own `order`
    bool takesTaps = true;

    // Makes a canvas that fills the screen.
    static Canvas& Create(std::string name, int order = 0);
    // Whether the world behind it lies out of focus.
    bool ShowsWorldBehind() const;

    void Describe(Fields& fields) override;

protected:
    void OnEnable() override;
    void OnDisable() override;
};

// Fades all below it, and keeps taps from it.
class CanvasGroup : public Behaviour {
public:
    float alpha = 1;
    bool interactable = true, blocksTaps = true;

    // Both set all three values at once.
    void Show() { alpha = 1, interactable = blocksTaps = true; }
    void Hide() { alpha = 0, interactable = blocksTaps = false; }
    void Describe(Fields& fields) override;
};

// Stands on a window that takes one side, and leaves the game to be seen beside it.
class BesideGame : public Behaviour {
protected:
    void OnEnable() override;
    void OnDisable() override;
};

// Cuts off what below it lies outside its rectangle.
class Mask : public Behaviour {};

// All canvases of the game, in the size of the window. Canvas units are measured from the middle of the screen: the
// reference canvas fits into it, and what the window has beyond that is there too.
class Screen : IRaycaster {
public:
    static Screen& Get();  // of the running game
    Screen();

    // The size of the application's window.
    Vector2 PixelSize() const { return Application::Get().windowSize; }
    // The part that no notch or rounded corner covers.
    Rect SafeArea() const { return safeArea.width > 0 ? safeArea : Rect{0, 0, PixelSize().x, PixelSize().y}; }
    void SetSafeArea(Rect inPixels) { safeArea = inPixels; }

    bool IsWide() const { return PixelSize().x > PixelSize().y * 1.2f; }
    // Tells the shape at once, and whenever the window becomes wide or high.
    void FollowShape(Lifetime& life, Callback<void(bool isWide)> tell) const;
    float PixelsPerUnit() const;
    Vector2 Size() const { return PixelSize() / PixelsPerUnit(); }  // in canvas units
    // Pixels are counted from the lower left corner.
    Vector2 ToPixel(Vector2 canvasPoint) const { return canvasPoint * PixelsPerUnit() + PixelSize() / 2; }
    Vector2 FromPixel(Vector2 pixel) const { return (pixel - PixelSize() / 2) / PixelsPerUnit(); }

    // What windows beside the game leave of it, in canvas units. Cameras show there what they look at, and what lies
    // over the game keeps to it.
    Rect FreeArea() const;

    // Gives all that changed its size and place, and what depends on it, too. Runs by itself at the end of each frame.
    void UpdateLayout();
    void Draw(Painter& painter);
    // Whether nothing behind the canvases can be seen.
    bool HidesWorld() const;
    // Whether something shows the world out of focus.
    bool ShowsWorldBehind() const;
    // Gives all texts that can be read on the screen now, what is behind first.
    std::vector<std::string> Texts();
    // Gives the topmost thing that a tap there reaches, or none where it would go through to the world. Movements pass
    // controls that only answer taps.
    SceneObject* Find(Vector2 pixel, bool isMovement = false);

private:
    friend class Canvas;
    friend class BesideGame;
    PointerHit Raycast(Vector2 pixel) override;
    bool StopsGestures(Vector2 pixel) override { return Find(pixel, true) != nullptr; }
    bool IsUI() const override { return true; }
    // The canvases in the order in which they are drawn.
    std::vector<Canvas*> Sorted() const;

    Rect safeArea;
    std::vector<Canvas*> canvases;  // those that are on
    std::vector<const BesideGame*> besideGame;
    Lifetime life;
};

// Where an object on a canvas stands now.
Placed PlaceOf(const SceneObject& object);

// Brings the sizes and places below an object up to date at once.
void RebuildLayout(SceneObject& object);

}  // namespace dawn
