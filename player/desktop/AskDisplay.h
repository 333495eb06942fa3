#pragma once

#include <optional>

struct SDL_Window;
union SDL_Event;

// What only the display knows.
namespace dawn {

// Whether another window lies over all of this one, so that nobody can see it. Systems that do not say answer false.
bool IsCovered(SDL_Window* window);

// When a mouse button went down or up, in seconds. SDL only knows when it heard of that, which is late after a frame
// that took long. Of the event that comes before SDL's own; none for others.
std::optional<double> MomentOfPress(const SDL_Event& event);

}  // namespace dawn
