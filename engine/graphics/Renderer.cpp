/*
 * Looks up the values that a renderer is drawn with, keeps the list of active renderers and joins
 * their boxes. Values set on the renderer itself win over those of its materials. OnEnable and
 * OnDisable keep the list through each renderer's place, so a subclass that overrides one must
 * call it, as ParticleSystem does.
 */
#include "engine/graphics/Renderer.h"

#include "engine/base/Fields.h"
#include "engine/content/Assets.h"
#include "engine/frame/Frame.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/graphics/RendererBounds.h"

namespace dawn {

void SurfaceValues::Describe(Fields& fields) { FIELDS(numbers, colors); }

float Material::Number(const std::string& name, float otherwise) const { return values.numbers.GetOr(name, otherwise); }
Color Material::GetColor(const std::string& name, Color otherwise) const {
    return values.colors.GetOr(name, otherwise);
}
bool Material::Has(const std::string& name) const {
    return values.numbers.Contains(name) || values.colors.Contains(name);
}
void Material::Describe(Fields& fields) { values.Describe(fields); }

float Renderer::Number(const std::string& name, float otherwise) const {
    if (const float* number = own.numbers.Find(name)) return *number;
    // The first material that has the number decides; empty handles are skipped.
    for (const auto& material : materials) {
        const float* number = material ? material->values.numbers.Find(name) : nullptr;
        if (number) return *number;
    }
    return otherwise;
}

Color Renderer::GetColor(const std::string& name) const {
    if (const Color* color = own.colors.Find(name)) return *color;
    Color all = Color::White();
    for (const auto& material : materials) {
        // A material without this colour counts as white and changes nothing; two that give 0.5
        // make 0.25.
        if (material) all = all * material->GetColor(name);
    }
    return all;
}

Bounds Renderer::BoundsBelow(const SceneObject& object) {
    std::vector<Renderer*> renderers = object.GetAllHereAndBelow<Renderer>();
    std::erase_if(renderers, [](Renderer* one) { return !one->IsActiveAndEnabled(); });
    return ComputeBounds(renderers);
}

Bounds ComputeBoundsForMeshesAndSkinMeshes(std::vector<Renderer*> renderers) {
    // The list is a copy, so the caller's stays whole. Missing ones must go first, for
    // ComputeBounds calls each without a check.
    std::erase_if(renderers, [](Renderer* one) { return !one || As<ParticleSystem>(one); });
    return ComputeBounds(renderers);
}

Bounds ComputeBounds(const std::vector<Renderer*>& renderers) {
    // Begins without a box, as an empty one would pull the origin in: boxes from 10 to 12 and 15
    // to 16 give 10 to 16, not 0 to 16.
    std::optional<Bounds> all;
    for (Renderer* renderer : renderers) {
        const Bounds one = renderer->WorldBounds();
        if (!all) {
            all = one;
            continue;
        }
        const Vector3 low = all->Min(), high = all->Max(), otherLow = one.Min(), otherHigh = one.Max();
        all = Bounds::Between(
            {std::min(low.x, otherLow.x), std::min(low.y, otherLow.y), std::min(low.z, otherLow.z)},
            {std::max(high.x, otherHigh.x), std::max(high.y, otherHigh.y), std::max(high.z, otherHigh.z)});
    }
    return all.value_or(Bounds{});
}

namespace {
struct ActiveRenderers {
    std::vector<Renderer*> all;
};
}  // namespace

const std::vector<Renderer*>& Renderer::All() { return Frame::Get().Own<ActiveRenderers>().all; }

void Renderer::OnWake() {
    if (!materials.empty()) return;
    // Where this finds nothing the list stays empty, and lookups fall back to their defaults.
    if (auto* outdoors = Assets::Get().Find<Material>("Outdoors")) materials = {outdoors};
}

void Renderer::OnEnable() {
    auto& all = Frame::Get().Own<ActiveRenderers>().all;
    place = all.size();
    all.push_back(this);
}

void Renderer::OnDisable() {
    auto& all = Frame::Get().Own<ActiveRenderers>().all;
    // The last renderer moves into the gap, so no others shift, but the order changes. Its place
    // must follow, or its own removal would take out another.
    all.back()->place = place;
    all[place] = all.back();
    all.pop_back();
}

void Renderer::Describe(Fields& fields) {
    FIELDS(materials);
    own.Describe(fields);
}

}  // namespace dawn
