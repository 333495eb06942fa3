#pragma once

#include "engine/frame/Frame.h"
#include "engine/reactive/Property.h"

// For games that are lost or missed when nobody plays them: they wait while nobody can see the program, and all else
// goes on.
namespace dawn {

struct Visibility {
    Property<bool> isSeen{true};
};

// The window tells it before each frame, or a test.
inline void SetSeen(bool isSeen) { Frame::Get().Own<Visibility>().isSeen = isSeen; }
inline const Property<bool>& IsSeen() { return Frame::Get().Own<Visibility>().isSeen; }
// How far the game goes on in this frame.
inline float SeenStep() { return IsSeen() ? Frame::Get().Step() : 0; }

}  // namespace dawn
