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
    // Calls back when it is dark. What an earlier call waited to do then doesn't happen any more.
    void Close(Callback<void()> whenDark = {});
    void Open(float delay = 0);
    // Makes it dark at once, over all that is open by now, and opens after so many seconds.
    void Begin(float dark);
    void Change(Callback<void()> view);

private:
    void Fade(float alpha, Callback<void()> then, float delay = 0);

    Handle<CanvasGroup> black;
    Lifetime fading;
};

}  // namespace dawn
