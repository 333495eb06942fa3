#pragma once

#include "engine/frame/Frame.h"

namespace dawn {

// For a step that keeps the town from its life, each time it does or ends that. After a minute it lets go by itself:
// the player may have opened a window, or left a talk open and gone to dinner.
template <class Step>
void HoldTheTown(bool isHeld, Callback<void()> letGo) {
    struct Hold {
        Lifetime life;
    };
    Lifetime& hold = Frame::Get().Own<Hold>().life;
    hold.Renew();
    if (isHeld) Frame::Get().After(hold, 60, std::move(letGo));
}

}  // namespace dawn
