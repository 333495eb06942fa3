#pragma once

#include "framework/ui/Screens.h"
#include "framework/ui/UiManager.h"

// How a screen, or a tap in the world, leads the player somewhere else.
namespace dawn {

// A screen that stands where the game view usually does, such as a battle's. Without it no button would be left.
class IGroundScreen {
public:
    virtual ~IGroundScreen() = default;
    // The player wants to go somewhere in his city. One that has not let him in yet does so first.
    virtual void LetThrough(Callback<void()> then) { then(); }
};

// Closes all that lies over the ground. What opens next does so by force, for the ground may allow no others.
void CloseWindows(TransitionMode mode = TransitionMode::Force);

// Leads to something in the city, from wherever the player is:
//
//     GoThere([] { UiManager::Get().ShowUiElement(Screens::StatInfo); });
void GoThere(Callback<void()> open);

// Call it before what was tapped in the world opens: a wide window shows the world beside a screen, which then closes.
void GiveWay();

}  // namespace dawn
