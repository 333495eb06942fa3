#include "framework/camera/CameraTargets.h"

#include "engine/base/Fields.h"
#include "framework/core/ServicesRegistry.h"

namespace dawn {

void CameraTarget::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(cameraTargetTag);
}

void CameraTarget::OnStart() {
    if (auto* targets = ServicesRegistry::Get<CameraTargetsController>()) targets->AddCameraTarget(*this);
}

void CameraTargetsController::OnEnable() { ServicesRegistry::Register(WhileEnabled(), *this); }

CameraTarget* CameraTargetsController::GetCameraTarget(const std::string& cameraTargetTag) const {
    for (const Handle<CameraTarget>& target : cameraTargets) {
        if (target && target->cameraTargetTag == cameraTargetTag) return target.Get();
    }
    return nullptr;
}

}  // namespace dawn
