#pragma once

#include "engine/scene/SceneObject.h"

namespace dawn {

// Where a scene object is made.
struct InstantiationInfo {
    Vector3 position;
    Quaternion rotation;
    Handle<SceneObject> root;

    static InstantiationInfo At(const SceneObject& point, SceneObject* root = nullptr) {
        return {point.Position(), point.Rotation(), root};
    }
};

}  // namespace dawn
