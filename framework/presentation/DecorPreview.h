#pragma once

#include "engine/camera/Camera.h"
#include "engine/canvas/Graphic.h"
#include "engine/graphics/Renderer.h"
#include "framework/assets/GameObjectSource.h"

namespace dawn {

// What a camera draws into its target, on a screen.
class TargetImage : public Graphic {
public:
    std::string target;
    void Draw(Painter& painter, const Placed& place, Color tint) const override {
        painter.DrawTarget(place, target, tint);
    }
    Vector2 PreferredSize() const override { return {128, 128}; }
};

// Stands on the template of something that needs more room around it.
struct DecorPreview : Behaviour {
    float additionalOrthographicSize = 0;
    void Describe(Fields& fields) override;
};

// A place from which a camera may show something: its rig stands there and turns as this object does.
struct PreviewCameraSnapshotBehaviour : Behaviour {
    float fieldOfView = 10;  // half the height that it sees
    void Describe(Fields& fields) override;
};

struct DecorPreviewSpawnSettings {
    Vector3 position, scale{1, 1, 1};
    float additionalOrthographicSize = 0;
};

// Shows things of the world on screens, as a TargetImage: one at a time as it moves, or a picture of anything.
//
//     if (auto* previews = ServicesRegistry::Get<DecorPreviewController>()) previews->TakeSnapshot("bed", bed);
//     bedImage->target = "bed";
class DecorPreviewController : public Behaviour {
public:
    struct MaterialSwitchInfo {
        Handle<Material> from, to;
        void Describe(Fields& fields);
    };
    Handle<SceneObject> cameraRoot;  // it turns as one is to look
    Handle<Camera> camera;           // below it
    std::vector<MaterialSwitchInfo> materialInfo;

    // Gives none when it was stopped before the thing was there.
    Task<Handle<SceneObject>> StartRender(GameObjectSource source, std::string texture,
                                          std::optional<DecorPreviewSpawnSettings> settings = {});
    void StopRender();
    // `prepare` may still change the thing.
    void TakeSnapshot(std::string texture, GameObjectSource source, Callback<void(SceneObject&)> prepare = {});

    void ChangeMaterials(SceneObject& object) const;
    // Half the height that a camera with this view needs to see all of it.
    float CalculateSize(const Bounds& bounds) const;

    void Describe(Fields& fields) override;

protected:
    void OnWake() override;
    void OnDestroy() override { StopRender(); }

private:
    void Frame(const SceneObject& object);
    Task<> Photograph(std::string texture, GameObjectSource source, Callback<void(SceneObject&)> prepare);

    GameObjectSource currentSource;
    Handle<SceneObject> currentInstance;
    Lifetime rendering;
};

}  // namespace dawn
