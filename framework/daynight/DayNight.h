#pragma once

#include <map>
#include <vector>

#include "engine/graphics/Renderer.h"
#include "framework/clock/IntradayTimeController.h"
#include "framework/movement/Doors.h"
#include "framework/movement/Equipment.h"

// The light of the hour: what lies outdoors is tinted by the day of the loaded city.
namespace dawn {

struct DayNightPreset {
    IntradayTime start;
    Color tint = Color::White();
    float saturation = 1;
    void Describe(Fields& fields);
};

class DayNightPresetsConfig : public Asset {
public:
    // They are in the order of their start. One at 0:00 lets the day go around smoothly.
    std::vector<DayNightPreset> presets;

    // Blends the presets before and after that time.
    DayNightPreset At(TimeSpan timeOfDay) const;
    void Describe(Fields& fields) override { FIELD(presets, AtLeast(1)); }
};

struct MaterialsEntry {
    std::vector<Handle<Material>> materials;
    Handle<DayNightPresetsConfig> config;
    void Describe(Fields& fields);
};

class FogPresetConfig : public Asset {
public:
    float startHeight = -98.5f, startFalloff = -20, startBrightness = 0;
    float targetHeight = -28.5f, targetFalloff = 50, targetBrightness = -0.884f;
    float transitionTime = 5;
    void Describe(Fields& fields) override;
};

// The city activates it while it is loaded. Designers let events raise and lower the fog.
class DayNightMaterialsController : public Behaviour {
public:
    MaterialsEntry generalSettings;               // whatever is outdoors
    std::vector<MaterialsEntry> customMaterials;  // with colours of their own
    Handle<FogPresetConfig> fogConfig;
    std::vector<Handle<Material>> shadowMaterials;

    void Activate();
    void Deactivate();

    // Gives the material that something wears outdoors which wears this one indoors. Each has one.
    Material* OutdoorsMaterial(Material* indoors);
    std::vector<Handle<Material>> OutdoorsMaterials(const std::vector<Handle<Material>>& indoors);

    void EnableFog() { ActivateFog(true); }
    void DisableFog() { ActivateFog(false); }

    void Describe(Fields& fields) override;

protected:
    void OnWake() override;
    void OnDestroy() override;

private:
    static constexpr float FogInterval = 0.07f;

    void AdjustMaterials();
    void ActivateFog(bool rising);
    void AdjustFog(bool rising);
    void WriteFog();
    template <class Write>
    void ForEachMaterial(Write write);

    std::map<Material*, std::shared_ptr<Material>> runtimeMaterials;  // by those that are worn indoors
    DayNightPreset current;
    float elapsedFogTransition = 0;
    bool isActive = false;
    Lifetime active, fogTransition;
};

// Dresses everything below its object for indoors or outdoors. What has no material wears the general one outdoors.
class GenericOutdoorsHandler : public BaseOutdoorsHandler, public IHierarchyChangedHandler {
public:
    bool Outdoors() const override { return outdoors.value_or(false); }
    void SetOutdoors(bool value) override;

    // What a figure takes into its hands is dressed like the figure.
    void OnAfterGameObjectAdded(SceneObject& object) override;
    void OnBeforeGameObjectRemoved(SceneObject& object) override;

private:
    struct MeshEntry {
        Handle<Renderer> mesh;
        std::vector<Handle<Material>> indoorsMaterials;
    };
    void Find();

    std::optional<bool> outdoors;
    std::vector<MeshEntry> meshEntries;
    std::vector<Handle<BaseOutdoorsHandler>> outdoorsHandlers;
};

// Stands on what is always outdoors.
class OutdoorsAutoSet : public Behaviour {
protected:
    void OnStart() override;
};

void RegisterDayNight(Types& types);

}  // namespace dawn
