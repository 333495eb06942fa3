#pragma once

struct SDL_Window;

namespace dawn {

// Whether another window covers all of this one, so that nobody can see it. Systems that don't say answer with false.
bool IsCovered(SDL_Window* window);

}  // namespace dawn
