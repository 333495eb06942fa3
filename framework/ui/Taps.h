#pragma once

#include <string_view>

// Plays by names, for tests, pictures and players that are programs.
namespace dawn {

class SceneObject;

// Keeps things out of sight for want of room. Whoever looks for one of them by its name opens it.
class IFold {
public:
    virtual ~IFold() = default;
    // Shows the thing of that name, and gives it; none if that is not among them.
    virtual SceneObject* Unfold(std::string_view name) = 0;
    // The control that is tapped to see them.
    virtual SceneObject* Opener() const = 0;
};

// Looks through all that is open, beginning with the screen that was opened last. None where it can't be seen.
SceneObject* FindOnScreen(std::string_view name);
// Taps the middle of a thing. What is not on a screen is looked for in the world. Gives false when there is none.
bool TapOn(std::string_view name);

}  // namespace dawn
