#include "game/screens/modules/FocusOnModule.h"

#include "engine/canvas/Canvas.h"
#include "framework/camera/BesideWindows.h"
#include "framework/camera/CameraController.h"
#include "game/modules/MainModule.h"
#include "game/modules/ModuleBehaviour.h"
#include "game/modules/ModuleProperty.h"

namespace dawn {

constexpr float Duration = 0.3f;
static float TargetZoom() { return ZoomBesideSheet(34); }
static float PlaceOnScreen() { return Screen::Get().IsWide() ? 0.5f : 0.74f; }  // from the bottom
constexpr Vector3 OfBuiltModule{0, 4, 0};  // the middle of a building rather than its ground

static Vector3 FocusPoint(const ModuleController& module, size_t property) {
    const bool hasEquipment =
        !dynamic_cast<const MainModuleController*>(&module) && property < module.Properties().size();
    if (module.IsBuilt() && hasEquipment) {
        const ModulePropertyController& improved = *module.Properties()[property];
        return improved.FocusTarget(improved.Level());
    }
    const Vector3 ground = module.InScene()->FocusPosition();
    return module.IsBuilt() ? ground + OfBuiltModule : ground;
}

void LeaveModule(const ModuleController* module) {
    auto* camera = ServicesRegistry::Get<ICameraController>();
    if (camera && module && module->InScene())
        camera->Movement().FocusDurationBased(module->InScene()->FocusPosition(), Duration);
}

void FocusOnModule(Lifetime& showing, const ModuleController& module) {
    auto* camera = ServicesRegistry::Get<ICameraController>();
    if (!camera || !module.InScene()) return;
    auto focus = [camera, &module](size_t property) {
        const Vector2 place{0, camera->Camera().PictureSize().y * PlaceOnScreen()};
        camera->Movement().FocusDurationBased(FocusPoint(module, property), Duration, place, TargetZoom());
    };
    Screen::Get().FollowShape(showing, [focus, camera, &module](bool isWide) {
        focus(isWide ? module.Properties().size() : 0);  // a wide window has room for all of it
        camera->Zoom().SetZoomDurationBased(TargetZoom(), Duration);
    });
    if (!module.IsBuilt()) return;
    for (size_t i = 0; i < module.Properties().size(); ++i) {
        module.Properties()[i]->Level().Changes().Subscribe(showing, [focus, i] { focus(i); });
    }
}

}  // namespace dawn
