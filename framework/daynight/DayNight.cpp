/*
 * Tints materials by the time of day, fades fog in and out, and switches objects between indoors
 * and outdoors materials. While active, the controller reads the clock at intervals, blends two
 * presets into current and writes it into general materials and its runtime copies; custom entries
 * follow their own config. Outdoors handlers find the controller through the registry and ask it
 * for copies of their indoors materials. The copies are kept in runtimeMaterials, which later
 * updates of light and fog also go through.
 */
#include "framework/daynight/DayNight.h"

#include <algorithm>
#include <cctype>

#include "engine/base/Types.h"
#include "engine/content/Assets.h"
#include "engine/frame/Frame.h"

namespace dawn {

// ---- settings ----

void DayNightPreset::Describe(Fields& fields) { FIELDS(start, tint, saturation); }

void MaterialsEntry::Describe(Fields& fields) { FIELDS(materials, config); }

void FogPresetConfig::Describe(Fields& fields) {
    FIELDS(startHeight, startFalloff, startBrightness, targetHeight, targetFalloff, targetBrightness, transitionTime);
}

// Blends the last preset started with the next one. With presets at 06:00 and 18:00, noon gives
// 21600 of 43200 seconds, a share of 0.5. The presets must be sorted by start and not empty, as
// front and back are used unchecked.
DayNightPreset DayNightPresetsConfig::At(TimeSpan timeOfDay) const {
    auto after =
        std::ranges::find_if(presets, [&](const auto& preset) { return preset.start.ToTimeSpan() > timeOfDay; });
    const DayNightPreset& next = after == presets.end() ? presets.front() : *after;
    const DayNightPreset& previous = after == presets.begin() ? presets.back() : *std::prev(after);
    const int span = (next.start - previous.start).TotalSeconds();
    const int elapsed = std::abs(static_cast<int>((timeOfDay - previous.start.ToTimeSpan()).TotalSeconds()));
    // Without a span between the two, as with a single preset, the next one's values are taken
    // whole.
    const float share = span > 0 ? Clamp01(static_cast<float>(elapsed) / static_cast<float>(span)) : 1;
    return {previous.start, Lerp(previous.tint, next.tint, share), Lerp(previous.saturation, next.saturation, share)};
}

// ---- the light ----

namespace {

void Write(Material& material, const DayNightPreset& preset) {
    material.values.colors.Set("_TintColor", preset.tint);
    material.values.numbers.Set("_Saturation", preset.saturation);
}

void WriteFogValues(Material& material, float height, float falloff) {
    material.values.numbers.Set("_FogYStartPos", height);
    material.values.numbers.Set("_FogHeight", falloff);
}

}  // namespace

void DayNightMaterialsController::OnWake() { ServicesRegistry::Register(UntilDestroyed(), *this); }

void DayNightMaterialsController::Activate() {
    // A second call must not start a second timer. The direct call below spares waiting 2.17
    // seconds for the first change.
    if (std::exchange(isActive, true)) return;
    Frame::Get().Every(active, 2.17, [this] { AdjustMaterials(); });
    AdjustMaterials();
}

void DayNightMaterialsController::Deactivate() {
    isActive = false;
    // Renewing ends the repeating call and leaves the lifetime ready for the next Activate. The
    // elapsed fog time is kept, so a later fade goes on from there.
    active.Renew();
    fogTransition.Renew();
    // The hour is the city's. Whoever fights elsewhere by night would hardly be seen.
    current = {};
    ForEachMaterial([this](Material& material) { Write(material, current); });
}

void DayNightMaterialsController::AdjustMaterials() {
    auto* clock = IntradayTimeController::Current();
    if (!clock) return;
    const TimeSpan time = clock->CenterTimeOfDay();
    // Without a config the last value of current is written again.
    if (generalSettings.config) current = generalSettings.config->At(time);
    for (const auto& material : generalSettings.materials) {
        if (material) Write(*material, current);
    }
    for (const auto& [indoors, material] : runtimeMaterials) Write(*material, current);
    for (const MaterialsEntry& entry : customMaterials) {
        for (const auto& material : entry.materials) {
            if (material && entry.config) Write(*material, entry.config->At(time));
        }
    }
}

Material* DayNightMaterialsController::OutdoorsMaterial(Material* indoors) {
    if (!indoors) return nullptr;
    // One copy is made for each indoors material and shared by those who ask for it again. This is
    // a reference into the map, and it must be filled before WriteFog, which goes through the map
    // and dereferences its entries.
    std::shared_ptr<Material>& outdoors = runtimeMaterials[indoors];
    if (!outdoors) {
        outdoors = Assets::Copy(*indoors, indoors->Name() + " outdoors");
        Write(*outdoors, current);
        WriteFog();
    }
    return outdoors.get();
}

std::vector<Handle<Material>> DayNightMaterialsController::OutdoorsMaterials(
    const std::vector<Handle<Material>>& indoors) {
    std::vector<Handle<Material>> outdoors;
    for (const auto& material : indoors) outdoors.push_back(OutdoorsMaterial(material.Get()));
    // A mesh that wears nothing indoors gets the first general material.
    if (outdoors.empty() && !generalSettings.materials.empty()) outdoors.push_back(generalSettings.materials.front());
    return outdoors;
}

// Visits general materials, runtime copies and custom ones, skipping empty handles. Shadow
// materials are not among them and are handled separately.
template <class Write>
void DayNightMaterialsController::ForEachMaterial(Write write) {
    auto all = [&](const std::vector<Handle<Material>>& materials) {
        for (const auto& material : materials) {
            if (material) write(*material);
        }
    };
    all(generalSettings.materials);
    for (const auto& [indoors, material] : runtimeMaterials) write(*material);
    for (const MaterialsEntry& entry : customMaterials) all(entry.materials);
}

// Shared materials outlast the scene.
void DayNightMaterialsController::OnDestroy() {
    ForEachMaterial([](Material& material) {
        Write(material, DayNightPreset());
        WriteFogValues(material, -90, -20);
    });
    for (const auto& material : shadowMaterials) {
        if (material) material->values.numbers.Set("_Brightness", 0);
    }
}

// ---- the fog ----

void DayNightMaterialsController::ActivateFog(bool rising) {
    // Stops a fade in the other direction; the new one starts from the elapsed time reached so
    // far.
    fogTransition.Renew();
    Frame::Get().Every(fogTransition, FogInterval, [this, rising] { AdjustFog(rising); });
}

void DayNightMaterialsController::AdjustFog(bool rising) {
    const float end = fogConfig ? fogConfig->transitionTime : 0;
    elapsedFogTransition += rising ? FogInterval : -FogInterval;
    // This must come before the clamping, after which the value would never lie outside and the
    // timer would not stop. Without a config the end is 0, so the first step already stops it.
    if (elapsedFogTransition < 0 || elapsedFogTransition > end) fogTransition.Renew();
    elapsedFogTransition = std::clamp(elapsedFogTransition, 0.0f, end);
    WriteFog();
}

void DayNightMaterialsController::WriteFog() {
    if (!fogConfig) return;
    const FogPresetConfig& fog = *fogConfig;
    // Avoids dividing by zero; with no transition time the start values hold.
    const float share = fog.transitionTime > 0 ? Clamp01(elapsedFogTransition / fog.transitionTime) : 0;
    const float height = Lerp(fog.startHeight, fog.targetHeight, share);
    const float falloff = Lerp(fog.startFalloff, fog.targetFalloff, share);
    ForEachMaterial([&](Material& material) { WriteFogValues(material, height, falloff); });
    for (const auto& material : shadowMaterials) {
        if (material)
            material->values.numbers.Set("_Brightness", Lerp(fog.startBrightness, fog.targetBrightness, share));
    }
}

void DayNightMaterialsController::Describe(Fields& fields) {
    FIELDS(generalSettings, customMaterials, fogConfig, shadowMaterials);
    fields.AddAction("EnableFog", [this] { EnableFog(); });
    fields.AddAction("DisableFog", [this] { DisableFog(); });
}

// ---- who wears it ----

void GenericOutdoorsHandler::Find() {
    for (Renderer* mesh : Owner().GetAllHereAndBelow<Renderer>(true)) {
        std::string name = mesh->Owner().Name();
        // The cast to unsigned char is needed because tolower is undefined for negative values.
        // Lower case lets Shadow and shadow both be left out.
        std::ranges::transform(name, name.begin(), [](unsigned char c) { return static_cast<char>(std::tolower(c)); });
        if (name.find("shadow") == name.npos) meshEntries.push_back({mesh, mesh->materials});
    }
}

void GenericOutdoorsHandler::SetOutdoors(bool value) {
    if (std::exchange(outdoors, value) == value) return;
    // The search runs before the first swap, so what the meshes wear then is remembered as their
    // indoors materials.
    if (meshEntries.empty()) Find();
    auto* light = ServicesRegistry::Get<DayNightMaterialsController>();
    for (const MeshEntry& entry : meshEntries) {
        if (!entry.mesh) continue;
        // With no controller registered, the indoors materials stay on even outdoors.
        entry.mesh->materials =
            value && light ? light->OutdoorsMaterials(entry.indoorsMaterials) : entry.indoorsMaterials;
    }
    // Goes through a copy, so the loop holds even if a handler's reaction adds or removes entries
    // in the list.
    for (const auto& handler : std::vector(outdoorsHandlers)) {
        if (handler) handler->SetOutdoors(value);
    }
}

// An object added later takes on the present state at once; one already listed is not added twice.
void GenericOutdoorsHandler::OnAfterGameObjectAdded(SceneObject& object) {
    auto* handler = object.Get<BaseOutdoorsHandler>();
    if (!handler || std::ranges::find(outdoorsHandlers, handler) != outdoorsHandlers.end()) return;
    outdoorsHandlers.emplace_back(handler);
    handler->SetOutdoors(Outdoors());
}

void GenericOutdoorsHandler::OnBeforeGameObjectRemoved(SceneObject& object) {
    auto* handler = object.Get<BaseOutdoorsHandler>();
    // Goes back indoors only if it was listed here, so handlers this one does not lead are left
    // alone.
    if (handler && std::erase(outdoorsHandlers, handler) > 0) handler->SetOutdoors(false);
}

void OutdoorsAutoSet::OnStart() {
    if (auto* handler = Owner().Get<BaseOutdoorsHandler>()) handler->SetOutdoors(true);
}

void RegisterDayNight(Types& types) {
    types.Add<GenericOutdoorsHandler>();
    types.Add<OutdoorsAutoSet>();
    types.Add<DayNightPresetsConfig>();
    types.Add<FogPresetConfig>();
    types.Add<DayNightMaterialsController>();
}

}  // namespace dawn
