/*
 * Plays three effects on an object from the context: a change of brightness, particles emitted
 * from its mesh, and two particle strips along its base. Each OnPlay does nothing if the object is
 * not there. The brightness run belongs to a behaviour on the object itself, which is reused when
 * the effect is played again.
 */
#include "game/effects/city/ObjectEffects.h"

#include "engine/base/Fields.h"
#include "framework/core/MathHelper.h"

namespace dawn {

void HighlightMaterialBehaviour::Play(float fromValue, float toValue, float duration) {
    std::vector<Handle<Renderer>> parts;
    // Collected anew for each run, so parts added since the last one are lit too. Particle systems
    // are renderers as well and are left out.
    for (Renderer* part : Owner().GetAllHereAndBelow<Renderer>()) {
        if (!As<ParticleSystem>(part)) parts.emplace_back(part);
    }
    const auto light = [parts](float value) {
        for (const Handle<Renderer>& part : parts) {
            if (part) part->own.numbers["_Brightness"] = value;
        }
    };
    // Ends a run that is still going, so that two do not write the same brightness.
    playing.Renew();
    playing.EndWith(UntilDestroyed());
    light(fromValue);
    To([fromValue] { return fromValue; }, light, toValue, duration)
        .OnEnded([light, toValue] { light(toValue); })
        .Play(playing);
}

void HighlightMaterialEffectHandler::OnPlay(const IContext& context) {
    auto* object = context.Get<SceneObject>(gameObjectProperty);
    if (object) object->GetOrAdd<HighlightMaterialBehaviour>().Play(fromValue, toValue, duration);
}

void MeshRendererEffectHandler::OnPlay(const IContext& context) {
    const auto* object = context.Get<SceneObject>(target);
    Renderer* renderer = object ? object->Get<Renderer>() : nullptr;
    if (!renderer) return;
    const float volume = TwoDimensionFakeVolume(renderer->WorldBounds().extents * 2);
    // With sizePerVolume 0.5, a volume of 4 and maxSize 1.5, the product 2 is cut to 1.5.
    const float size = Clamp(sizePerVolume * volume, minSize, maxSize);
    designedSizes.resize(resizableParticleSystems.size());
    for (size_t i = 0; i < designedSizes.size(); ++i) {
        ParticleSystem* system = resizableParticleSystems[i].Get();
        if (!system) continue;
        // Kept from the first play, because size is overwritten below. A designed size of 2 at
        // factor 1.5 gives 3 on every play; scaling the current size would give 4.5 on the second.
        if (designedSizes[i] == Vector2{}) designedSizes[i] = system->size;
        system->size = designedSizes[i] * size;
    }
    for (const Handle<ParticleSystem>& system : particleSystems) {
        if (!system) continue;
        system->emitter = renderer;
        system->Play();
    }
}

void VirodaSkillEffectHandler::OnPlay(const IContext& context) {
    const auto* building = context.Get<SceneObject>(ContextProperty::GameObject);
    if (!building) return;
    const Renderer* walls = building->Get<Renderer>();  // without the yard
    const Bounds box = walls ? walls->WorldBounds() : Renderer::BoundsBelow(*building);
    const Vector3 ground{box.center.x, box.Min().y, box.center.z};
    Owner().SetPosition(ground);
    const auto stretch = [&](const Handle<ParticleSystem>& system, Vector3 edge, Vector3 along) {
        if (!system) return;
        system->Owner().SetPosition(ground + edge);
        system->shape = EmitterShape::Box;
        system->extents = along;
    };
    // Extents are half sizes: a box 4 wide around x 10 puts this strip at x 8, running along z.
    // The other lies on the low z side and runs along x.
    stretch(bottomLeft, {-box.extents.x, 0, 0}, {0, 0, box.extents.z});
    stretch(bottomRight, {0, 0, -box.extents.z}, {box.extents.x, 0, 0});
}

// ---- fields ----

void HighlightMaterialEffectHandler::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(gameObjectProperty, fromValue, toValue, duration);
}
void MeshRendererEffectHandler::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(target, particleSystems, resizableParticleSystems, sizePerVolume, minSize, maxSize);
}
void VirodaSkillEffectHandler::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(bottomLeft, bottomRight);
}

}  // namespace dawn
