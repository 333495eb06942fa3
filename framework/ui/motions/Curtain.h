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
    void Open(float delay = 0);
    // Dark at once, over all that is open by now; it opens after so many seconds.
    void Begin(float dark);
    void Change(Callback<void()> view);

private:
    void Fade(float alpha, Callback<void()> then, float delay = 0);

    Handle<CanvasGroup> black;
    Lifetime fading;
};

}  // namespace dawn
