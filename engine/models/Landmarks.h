#pragma once

#include "engine/models/Mesh.h"

namespace dawn {

class PropModel;

// Large things by which one knows a place: ships, cranes, heaps, chimneys, masts.
void AddLandmark(Mesh& mesh, const PropModel& model);

// A ship on dry land, its bow toward -x, without anything on its deck. Leans to its side by `lean` degrees.
void AddHull(Mesh& mesh, Vector3 size, Color paint, float lean = 0);
// A mast of thin beams, narrower at the top.
void AddLattice(Mesh& mesh, Vector3 foot, float half, float top, float height, Color color);
// It listens upwards.
void AddDish(Mesh& mesh, Vector3 at, float radius);

}  // namespace dawn
