#pragma once

#include <optional>
#include <vector>

#include "engine/navigation/NavMesh.h"

// Where figures can stand around a thing, for those who only want to be near it.
//
//     if (auto place = positions.Reserve(standing, figure)) ... walk there; free again when `standing` ends
namespace dawn {

class InteractionPositions : public Behaviour {
public:
    // Gives the best place for somebody who comes from there.
    virtual std::optional<Vector3> GetBestInteractionPosition(Vector3 from) = 0;
    virtual std::vector<Vector3> GetAllInteractionPositions() = 0;
    // Renews the lifetime, which is the one for all places that this figure reserves.
    virtual std::optional<Vector3> Reserve(Lifetime& standing, SceneObject& figure);
};

// The places of some objects, one figure at each while there are enough.
class TransformInteractionPositions : public InteractionPositions {
public:
    std::vector<Handle<SceneObject>> positions;

    std::optional<Vector3> GetBestInteractionPosition(Vector3 from) override;
    std::vector<Vector3> GetAllInteractionPositions() override;
    std::optional<Vector3> Reserve(Lifetime& standing, SceneObject& figure) override;
    void Describe(Fields& fields) override;

private:
    SceneObject* FindBest(Vector3 from);
    std::vector<std::pair<Handle<SceneObject>, Handle<SceneObject>>> occupied;  // places with their figures
};

// Places on a circle around the thing.
class RadiusInteractionPositions : public InteractionPositions {
public:
    float radius = 1;
    int totalPositionsTries = 4;

    std::optional<Vector3> GetBestInteractionPosition(Vector3 from) override;
    std::vector<Vector3> GetAllInteractionPositions() override;
    void Describe(Fields& fields) override;
};

// The places nearest to the thing, in some directions, where there is ground to stand on.
class NearestOnNavMeshPositions : public InteractionPositions {
public:
    float centerOffset = 2.4f, stepSize = 0.5f;
    int stepCount = 4, totalPositionsTries = 6;
    AreaMask areas = 1;

    std::optional<Vector3> GetBestInteractionPosition(Vector3 from) override;
    std::vector<Vector3> GetAllInteractionPositions() override;
    void Describe(Fields& fields) override;

private:
    std::optional<Vector3> Along(Vector3 direction) const;
};

}  // namespace dawn
