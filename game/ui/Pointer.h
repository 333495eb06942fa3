#pragma once

#include "engine/scene/Behaviour.h"

namespace dawn {

class Button;

// Shows the player which control is meant: a frame that beats around it, until the next tap.
void PointAtControl(Behaviour* control);

// Shows how to go on to whoever scrolls to an end of one of many pages, where there is a way.
void BeckonAtEnds(Behaviour& page, Handle<Button> before, Handle<Button> after, Lifetime& showingPage);

}  // namespace dawn
