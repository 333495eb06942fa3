#pragma once

#include <initializer_list>

#include "engine/models/Mesh.h"

namespace dawn {

class PropModel;
class Random;

// Large things by which one knows a place: ships, cranes, heaps, chimneys, masts. Each kind of place has a function of
// its own, which gives false for what belongs elsewhere.
void AddLandmark(Mesh& mesh, const PropModel& model);
bool AddHarbourThing(Mesh& mesh, const PropModel& model, Random& random);
bool AddFoundryThing(Mesh& mesh, const PropModel& model, Random& random);
bool AddForestThing(Mesh& mesh, const PropModel& model, Random& random);
bool AddTowerThing(Mesh& mesh, const PropModel& model, Random& random);
bool AddTownThing(Mesh& mesh, const PropModel& model, Random& random);
bool AddFairThing(Mesh& mesh, const PropModel& model, Random& random);

// Adds the smaller things that stand about everywhere.
bool AddEverydayThing(Mesh& mesh, const PropModel& model, Random& random);

// ---- what several are made of ----

// Lets all faces from that one on shine.
void Light(Mesh& mesh, size_t from, Color light);
void AddLamp(Mesh& mesh, Vector3 at, float size, Color color);
// A tent, open toward -x or -z, where its ridge ends.
void AddTent(Mesh& mesh, Vector3 at, Vector3 size, Color color);
// A heap or a hill: rings around its middle, each a little out of shape. `steps` are shares of its radius and its
// height.
void AddRings(Mesh& mesh, Vector3 size, std::initializer_list<Vector2> steps, Color low, Color high, int sides,
              float uneven, Random& random);
// A ship on dry land, its bow toward -x, without anything on its deck. Leans to its side by `lean` degrees.
void AddHull(Mesh& mesh, Vector3 size, Color paint, float lean = 0);
// A mast of thin beams, narrower at the top.
void AddLattice(Mesh& mesh, Vector3 foot, float half, float top, float height, Color color);
// Adds a dish that listens upwards.
void AddDish(Mesh& mesh, Vector3 at, float radius);

}  // namespace dawn
