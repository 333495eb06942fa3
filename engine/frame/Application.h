#pragma once

#include "engine/base/Math.h"
#include "engine/frame/Frame.h"
#include "engine/reactive/Property.h"

namespace dawn {

// The program as its player sees it: in front or not, and at last closed. The window reports it, or a test.
// Subscribers run inside the call, so that what must be kept is safe when it returns.
class Application {
public:
    static Application& Get() { return Frame::Get().Own<Application>(); }

    void SetFocus(bool isInFront) { hasFocus = isInFront; }
    bool IsInFront() const { return hasFocus; }
    // Tells of each change from now on.
    Stream<bool> FocusChanges() const { return hasFocus.Changes(); }

    // Tells once that the program ends, before anything does.
    void Quit() {
        if (!std::exchange(hasQuit, true)) quitting.Emit();
    }
    Stream<Unit> Quitting() const { return quitting.Stream(); }

    // The size in pixels: that of a phone's whole screen, unless the window says otherwise.
    Property<Vector2> windowSize{Vector2{1080, 2196}};

    // How many frames a second the game asks for; 0 for as many as the screen shows.
    int targetFrameRate = 0;

private:
    Property<bool> hasFocus{true};
    Subject<Unit> quitting;
    bool hasQuit = false;
};

}  // namespace dawn
