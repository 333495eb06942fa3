/*
 * Shows an object of the world through one orthographic camera, either live until it is stopped or
 * once as a picture. Both ways wait for the source to give an instance, centre the rig on it, fit
 * the view and apply the material switches. The live way remembers its source and instance, so
 * that StopRender can give them back; a picture releases its instance itself. Since they share the
 * camera, a picture puts back the place, size and target it found.
 */
#include "framework/presentation/DecorPreview.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Fields.h"
#include "engine/base/Log.h"
#include "framework/core/ServicesRegistry.h"

namespace dawn {

void DecorPreviewController::OnWake() {
    ServicesRegistry::Register(UntilDestroyed(), *this);
    camera->SetEnabled(false);
}

// Projects the box onto the view from the yaw and pitch of the rig. Extents of (2, 1, 1) seen
// level along z give 2 across and 1 up, so 2; turned by 45 degrees they give about 2.1 across. The
// larger one is enough as long as the target is no narrower than it is high.
float DecorPreviewController::CalculateSize(const Bounds& bounds) const {
    const Vector3 ahead = cameraRoot->Forward(), size = bounds.extents;
    // Rounding can push the component just past 1, where asin gives no number.
    const float yaw = std::atan2(ahead.x, ahead.z), pitch = std::asin(Clamp(-ahead.y, -1, 1));
    const float sinYaw = std::abs(std::sin(yaw)), cosYaw = std::abs(std::cos(yaw));
    const float horizontal = size.x * cosYaw + size.z * sinYaw;
    const float vertical =
        size.y * std::abs(std::cos(pitch)) + (size.x * sinYaw + size.z * cosYaw) * std::abs(std::sin(pitch));
    return std::max(horizontal, vertical);
}

// Writes the values of the new material over the renderer's own and leaves its list of materials
// as it is. These values belong to the whole renderer: if two of its materials are switched, the
// later one wins for a name they share.
void DecorPreviewController::ChangeMaterials(SceneObject& object) const {
    for (Renderer* renderer : object.GetAllHereAndBelow<Renderer>()) {
        for (const Handle<Material>& worn : renderer->materials) {
            const auto change = std::ranges::find(materialInfo, worn, &MaterialSwitchInfo::from);
            if (change == materialInfo.end() || !change->to) continue;
            for (const auto& [name, value] : change->to->values.numbers) renderer->own.numbers.Set(name, value);
            for (const auto& [name, value] : change->to->values.colors) renderer->own.colors.Set(name, value);
        }
    }
}

void DecorPreviewController::Frame(const SceneObject& object) {
    const Bounds bounds = Renderer::BoundsBelow(object);
    cameraRoot->SetPosition(bounds.center);
    const auto* own = object.Get<DecorPreview>();
    camera->orthographicSize = CalculateSize(bounds) + (own ? own->additionalOrthographicSize : 0);
}

// ---- as it moves ----

Task<Handle<SceneObject>> DecorPreviewController::StartRender(GameObjectSource source, std::string texture,
                                                              std::optional<DecorPreviewSpawnSettings> settings) {
    // Comes before the token is taken: it cancels an earlier start that still waits, and the token
    // then belongs to this start alone.
    StopRender();
    currentSource = source;
    const CancellationToken current(rendering);
    // The controller may be destroyed during the wait, so this is asked before any member is
    // touched.
    const Handle<DecorPreviewController> self = this;
    const Handle<SceneObject> instance = co_await source.GetGameObjectAsync(&Owner(), current);
    if (!self || !instance) co_return nullptr;
    // StopRender can't release this instance, as it was never stored; the local source does it.
    if (current.IsCancelled()) {
        source.Release(instance.Get());
        co_return nullptr;
    }
    currentInstance = instance;
    Frame(*instance);
    if (settings) {
        camera->orthographicSize = settings->additionalOrthographicSize;
        instance->SetLocalScale(settings->scale);
        instance->SetLocalPosition(settings->position);
    }
    ChangeMaterials(*instance);
    if (!texture.empty()) {
        camera->target = texture;
        camera->SetEnabled(true);
    }
    co_return instance;
}

void DecorPreviewController::StopRender() {
    rendering.Renew();
    if (currentInstance) currentSource.Release(currentInstance.Get());
    currentSource = {};
    currentInstance = nullptr;
    // During destruction the camera may be gone before this object.
    if (!camera) return;
    camera->SetEnabled(false);
    camera->target.clear();
}

// ---- once ----

void DecorPreviewController::TakeSnapshot(std::string texture, GameObjectSource source,
                                          Callback<void(SceneObject&)> prepare) {
    (void)Photograph(std::move(texture), std::move(source), std::move(prepare));
}

// Not bound to `rendering`, so StopRender doesn't cancel a picture that still waits.
Task<> DecorPreviewController::Photograph(std::string texture, GameObjectSource source,
                                          Callback<void(SceneObject&)> prepare) {
    const Handle<DecorPreviewController> self = this;
    try {
        const Handle<SceneObject> instance = co_await source.GetGameObjectAsync(&Owner());
        if (!self || !instance) co_return;
        // Before the framing, so that changes of size are measured too.
        if (prepare) prepare(*instance);
        const Vector3 place = cameraRoot->Position();
        const float size = camera->orthographicSize;
        const std::string target = std::exchange(camera->target, texture);
        Frame(*instance);
        ChangeMaterials(*instance);
        camera->TakePicture(texture);
        camera->target = target;
        camera->orthographicSize = size;
        cameraRoot->SetPosition(place);
        source.Release(instance.Get());
    } catch (...) {
        // TakeSnapshot drops the task, so no caller would learn of the failure.
        LogCurrentException("a picture of a thing");
    }
}

void DecorPreview::Describe(Fields& fields) { FIELDS(additionalOrthographicSize); }
void PreviewCameraSnapshotBehaviour::Describe(Fields& fields) { FIELDS(fieldOfView); }
void DecorPreviewController::MaterialSwitchInfo::Describe(Fields& fields) { FIELDS(from, to); }
void DecorPreviewController::Describe(Fields& fields) {
    FIELD(cameraRoot, Required());
    FIELD(camera, Required());
    FIELDS(materialInfo);
}

}  // namespace dawn
