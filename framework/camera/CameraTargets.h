#pragma once

#include <string>
#include <vector>

#include "engine/scene/Behaviour.h"

namespace dawn {

// Something that scenarios show to the player by its tag.
class CameraTarget : public Behaviour {
public:
    std::string cameraTargetTag;

    void Describe(Fields& fields) override;

protected:
    void OnStart() override;
};

// Knows the targets of a scene; a service while it is on.
class CameraTargetsController : public Behaviour {
public:
    void AddCameraTarget(CameraTarget& target) { cameraTargets.emplace_back(&target); }
    // The first of those that came with that tag, or none.
    CameraTarget* GetCameraTarget(const std::string& cameraTargetTag) const;

protected:
    void OnEnable() override;
    void OnDisable() override { cameraTargets.clear(); }

private:
    std::vector<Handle<CameraTarget>> cameraTargets;
};

}  // namespace dawn
