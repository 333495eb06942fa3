#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "engine/scene/Behaviour.h"

namespace dawn {

class Types;

// Ground belongs to an area from 0 to 15; walkers keep to those whose bits are set.
using AreaMask = uint32_t;
constexpr AreaMask AllAreas = 0xFFFF;

struct NavPath {
    std::vector<Vector3> corners;  // the first is the start; none where there is no way
    bool isPartial = false;        // ends as near to the target as one can get

    explicit operator bool() const { return !corners.empty(); }
    float Length() const;
};

// Where one can walk: all ground that scenes offer, less what stands on it. It follows them by itself; only the parts
// around a change are made anew.
class NavMesh {
public:
    static NavMesh& Get();
    NavMesh();
    ~NavMesh();

    // Gives the nearest place to stand, at most so far away.
    std::optional<Vector3> Nearest(Vector3 point, float radius, AreaMask areas = AllAreas);
    bool Contains(Vector3 point, AreaMask areas = AllAreas) { return Nearest(point, 0.2f, areas).has_value(); }
    // Both ends may lie a little beside the mesh.
    NavPath FindPath(Vector3 from, Vector3 to, AreaMask areas = AllAreas);
    // Goes from a place on the mesh straight to another, sliding along its edges, and gives where it gets to.
    Vector3 Slide(Vector3 from, Vector3 to, AreaMask areas = AllAreas);

    // A number that grows with every change.
    int Version();

private:
    friend class NavMeshSource;
    friend class NavMeshObstacle;
    struct Built;
    void Refresh();

    Lifetime life;
    std::vector<Handle<class NavMeshSource>> sources;
    std::vector<Handle<class NavMeshObstacle>> obstacles;
    std::unique_ptr<Built> built;
};

// Ground to walk on: a rectangle around its object, flat or as a ramp with it.
class NavMeshSource : public Behaviour {
public:
    Vector2 size{10, 10};  // along its x and z
    int area = 0;          // where several lie on each other, the highest counts

    void Describe(Fields& fields) override;

protected:
    void OnEnable() override;
    void OnDisable() override;
};

// Something that one has to walk around.
class NavMeshObstacle : public Behaviour {
public:
    Vector3 center{0, 1, 0}, size{1, 2, 1};

    void Describe(Fields& fields) override;

protected:
    void OnEnable() override;
    void OnDisable() override;
};

void RegisterNavigation(Types& types);

}  // namespace dawn
