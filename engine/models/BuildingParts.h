#pragma once

#include "engine/models/Paints.h"
#include "engine/models/SolidModel.h"
#include "engine/random/Random.h"

namespace dawn {

// What many buildings are put together from.
class BuildingParts {
protected:
    explicit BuildingParts(const BuildingModel& model);

    void Walls(Vector3 at, Vector3 size, Color color, Surface surface);
    void Gable(Vector3 at, Vector3 size, Color roof, Surface surface);
    void Pad(float wider = 1.2f, Color color = paints::Concrete);
    // Rows of windows on all four sides of a box, and a door on its front.
    void Windows(Vector3 at, Vector3 size, int floors, bool hasDoor = true, float share = 0.42f);
    // A flat roof with a rim and what stands on roofs.
    void FlatRoof(Vector3 at, float width, float depth, Color rim, bool equipped = true);
    void Chimney(Vector3 at, float height, float radius, Color color);
    void Flag(Vector3 at, float height, Color color);
    void CrateStack(Vector3 at);
    // Lets all faces shine that `add` adds.
    template <class Add>
    void Shining(Color light, Add add) {
        const size_t from = mesh.triangles.size();
        add();
        for (size_t i = from; i < mesh.triangles.size(); ++i) mesh.triangles[i].light = light;
    }
    void Bulb(Vector3 at, float size, Color color = paints::Lamp);
    // A round pipe that hangs around something.
    void Ring(Vector3 at, float radius, float thickness, Color color, int sides = 16);
    // A roof like half a barrel, with its ridge along x, and the walls at its ends.
    void Barrel(Vector3 at, Vector3 size, Color color, Color ends, Surface surface);

    const BuildingModel& model;
    const float w, h, d;
    const int tier;  // at most 5: what comes later is the same for all
    Random random;
    Mesh mesh;

private:
    template <class Point>
    void Pane(Point point, float middle, float half, float low, float high, Color color, Color light);
};

// Each makes the buildings of one kind of place, and an empty mesh for a building that belongs elsewhere.
Mesh BuildInHarbour(const BuildingModel& model);
Mesh BuildInFoundry(const BuildingModel& model);
Mesh BuildInForest(const BuildingModel& model);
Mesh BuildOnTower(const BuildingModel& model);

// What each tier from the second on adds to a house of any shape, in the style of its place.
Mesh BuildImprovements(const BuildingModel& model, const Mesh& house);

}  // namespace dawn
