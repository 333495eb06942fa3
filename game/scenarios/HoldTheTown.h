#pragma once

#include "engine/frame/Frame.h"
#include "engine/input/Input.h"
#include "framework/scenarios/StoryScreenIds.h"
#include "framework/ui/UiManager.h"

namespace dawn {

// For a step that keeps the town from its life, each time it does or ends that. It waits for somebody who goes on
// reading, and a minute later it lets go by itself: he may have opened a window, or left a talk open and gone to
// dinner.
template <class Step>
void HoldTheTown(bool isHeld, Callback<void()> letGo) {
    struct Hold {
        Lifetime life;
        float waited = 0;
    };
    constexpr float Longest = 60;
    Hold& hold = Frame::Get().Own<Hold>();
    hold.life.Renew();
    hold.waited = 0;
    if (!isHeld) return;
    Frame::Get().On(FrameStep::Update).Subscribe(hold.life, [&hold, letGo = std::move(letGo)] {
        const bool isReading = Input::Get().DidAnythingGoDown() && UiManager::Get().IsShowing(Screens::Dialogue);
        hold.waited = isReading ? 0 : hold.waited + Frame::Get().Step();
        if (hold.waited < Longest) return;
        hold.life.Renew();
        letGo();
    });
}

}  // namespace dawn
