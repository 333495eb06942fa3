#pragma once

#include "engine/reactive/Property.h"
#include "framework/core/SequenceSSM.h"

namespace dawn {

// A place or the whole game is about to be left. All of it is still there, and what is paid now is saved.
struct BeforeLoadingMessage {};

// The game that is being played. Screens and outside services stay when it is given up for one that is loaded, so what
// they do for it belongs here.
struct RunningGame {
    static RunningGame& Get();

    // Runs a sequence that stops when the game is left. Nobody is called back then.
    void Run(StackStates steps, SequenceSSM::Callback callback = {});

    // It has ended from the moment when one game is left until the next one is read.
    Lifetime life;
    // From when the screens of one place are gone until all of the next one is there.
    Property<bool> isLoading{false};
    // One place is taken down and another built. That can't be stopped half-way.
    bool isMoving = false;
};

}  // namespace dawn
