#pragma once

#include "engine/navigation/NavMesh.h"

namespace dawn {

// Lets its object walk on the navigation mesh, along a path that it is given. Those that avoid others walk around each
// other; one that gets nowhere for a second looks for its way anew and goes straight through whoever stands there, so
// nobody is stuck for good.
class NavMeshAgent : public Behaviour {
public:
    float speed = 3.5f;        // a second
    float angularSpeed = 360;  // degrees a second
    float stoppingDistance = 0.1f;
    float radius = 0.3f;
    bool avoidsOthers = true;
    AreaMask areas = AllAreas;

    void Describe(Fields& fields) override;

    void SetPath(NavPath path);
    void ResetPath() { SetPath({}); }
    bool HasPath() const { return !path.corners.empty(); }
    const NavPath& Path() const { return path; }
    // How far it is along the rest of the path.
    float RemainingDistance() const;
    Vector3 Velocity() const { return velocity; }

    void SetStopped(bool value) { isStopped = value; }

    bool IsOnNavMesh();
    // The place where it walks. Its object is there too, unless that doesn't follow it.
    Vector3 NextPosition();
    // Puts it somewhere at once, without a path. Gives false when there is no ground.
    bool Warp(Vector3 point);

    // Says whether its object follows it. When that begins to do so again, it goes to where the walker is.
    void SetUpdatesPosition(bool value);
    bool updatesRotation = true;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class Crowd;
    void Place();
    void FollowObject();
    void FollowMesh();
    void MoveTo(Vector3 point);
    void Advance(float seconds, const class Crowd& crowd);
    void AdvanceOnPath(float seconds);
    void AdvanceAround(float seconds, const class Crowd& crowd);
    void LookWhereItGoes(float seconds);
    void FindWayAnew();

    NavPath path;
    size_t next = 0;  // the corner ahead
    Vector3 position, objectPosition, velocity, facing;
    bool isPlaced = false, isOnMesh = false, isStopped = false, updatesPosition = true;
    int meshVersion = 0;

    // How near it has come, and for how long it has come no nearer: so it notices that it is stuck.
    float bestRemaining = 0, sinceProgress = 0;
    float pushesThroughFor = 0;
};

}  // namespace dawn
