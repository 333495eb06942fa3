#pragma once

#include <optional>

struct SDL_Window;
union SDL_Event;

// What only the display knows.
namespace dawn {

// Whether another window covers all of this one, so that nobody can see it. Systems that don't say answer with false.
bool IsCovered(SDL_Window* window);

// When a mouse button went down or up, in seconds. SDL itself only knows when it heard of that, which is late after a
// frame that took long. The display's event comes just before SDL's own; others have no such moment.
std::optional<double> MomentOfPress(const SDL_Event& event);

}  // namespace dawn
