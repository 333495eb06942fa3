#pragma once

namespace dawn {

class SceneObject;
struct Vector3;

// A city to look at: every kind of building, prop and figure, with people who walk about. It shows that drawing works,
// and measures how long that takes.
SceneObject& BuildShowcaseCity();

// Beside the city, where all heroes stand in rows, and others show what figures can do.
extern const Vector3 Parades;

}  // namespace dawn
