#pragma once

#include "engine/canvas/Canvas.h"

namespace dawn {

// Black over everything that is open, while the player's view changes behind it:
//
//     curtain.Change([this] { road = scene->Instantiate(); });
class Curtain {
public:
    float transitionTime = 0.15f;

    ~Curtain();
    // What was to happen in an earlier darkness doesn't any more.
    void Close(Callback<void()> whenDark = {});
    void Open();
    void Change(Callback<void()> view);

private:
    void Fade(float alpha, Callback<void()> then);

    Handle<CanvasGroup> black;
    Lifetime fading;
};

}  // namespace dawn
