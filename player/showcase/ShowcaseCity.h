#pragma once

namespace dawn {

class SceneObject;

// A city to look at: every kind of building, prop and figure, with people who walk about. It shows that drawing works, and
// measures how long that takes.
SceneObject& BuildShowcaseCity();

}  // namespace dawn
