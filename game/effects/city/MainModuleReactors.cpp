/*
 * Makes animators, materials, particles, water and a fan react to the generator. Each OnEnable
 * goes through WaitForMainModuleMechanic, and what it subscribes there lasts while the behaviour
 * is enabled. MainModuleReactorBase turns the running state into one of two virtual calls that its
 * subclasses fill in. The water and fan behaviours listen for themselves and change their values
 * over time with tweens.
 */
#include "game/effects/city/MainModuleReactors.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "engine/motion/SceneTweens.h"
#include "engine/system/Hash.h"
#include "framework/daynight/DayNight.h"

namespace dawn {

// Calls found before returning if the generator is there; otherwise it asks again on the next
// frame, for as long as life lasts. The waiting callback holds life by reference, so life must
// outlive the wait.
void WaitForMainModuleMechanic(Lifetime& life, Callback<void(MainModuleController&)> found) {
    if (auto* generator = MainModuleController::Current()) return found(*generator);
    Frame::Get().Next(life, [&life, found] { WaitForMainModuleMechanic(life, found); });
}

// Something of one thing's look that changes over time.
static Tween Change(const Handle<Renderer>& renderer, const std::string& property, float to, float duration) {
    // Works on the renderer's own numbers, not on the material's. The tween comes back unstarted:
    // the caller plays it and chooses the lifetime that bounds it.
    return To([=] { return renderer ? renderer->Number(property) : 0; },
              [=](float now) {
                  if (renderer) renderer->own.numbers[property] = now;
              },
              to, duration);
}

// ---- on and off ----

void MainModuleReactorBase::OnEnable() {
    WaitForMainModuleMechanic(WhileEnabled(), [this](MainModuleController& generator) {
        generator.Active().Subscribe(WhileEnabled(),
                                     [this](bool active) { active ? SetActiveMode() : SetInactiveMode(); });
    });
}

void MainModuleAnimationSwitcher::SetMode(int mode) {
    static const int32_t Mode = NameHash("Mode");
    if (anim) anim->SetInteger(Mode, mode);
}

void MainModuleReactorMaterialSwitcher::Wear(const Handle<Material>& material) {
    auto* light = ServicesRegistry::Get<DayNightMaterialsController>();
    const std::vector worn{material};
    for (const Handle<Renderer>& mesh : meshes) {
        if (mesh) mesh->materials = light ? light->OutdoorsMaterials(worn) : worn;
    }
}

void MainModuleReactorTubeFlow::SetContrast(float contrast) {
    // Written to the material itself, so no list of renderers is needed.
    if (material) material->values.numbers["_Brightness"] = contrast;
}

// ---- water ----

float MainModuleWaterEffectBehaviour::Height(const MainModuleController& generator) const {
    // Index 0 is the height for a stopped generator. With three heights, level 2 takes index 2 and
    // level 5 is clamped to 2 as well; an empty list gives 0.
    if (waterLevels.empty()) return 0;
    const int level = generator.Active() ? generator.Level().Get() : 0;
    return waterLevels[static_cast<size_t>(std::clamp(level, 0, static_cast<int>(waterLevels.size()) - 1))];
}

void MainModuleWaterEffectBehaviour::OnEnable() {
    // The tweens below play until the object is destroyed, so disabling has to kill them here.
    WhileEnabled().Add(Subscription([this] {
        waterLevelTween.Kill();
        waterfallTween.Kill();
    }));
    WaitForMainModuleMechanic(WhileEnabled(), [this](MainModuleController& generator) {
        const auto place = [this, &generator] {
            Vector3 position = waterLevelTransform ? waterLevelTransform->LocalPosition() : Vector3{};
            position.y = Height(generator);
            return position;
        };
        // The basin and the dissolve value take their first state at once; later changes are
        // animated.
        if (waterLevelTransform) waterLevelTransform->SetLocalPosition(place());
        if (water) water->own.numbers[dissolvePropertyName] = generator.Active() ? 0.5f : 1;
        OnFall(generator.Active());

        // Either change can move the water: a stop at level 3 lowers it to the height at index 0,
        // and a new start raises it to the one at index 3, if the list reaches that far.
        Merge(generator.Active().Changes().AsUnit(), generator.Level().Changes().AsUnit())
            .Subscribe(WhileEnabled(), [this, place] {
                waterLevelTween.Kill();
                waterLevelTween = MoveLocalTo(waterLevelTransform, place(), transitionDuration);
                waterLevelTween.Play(UntilDestroyed());
            });
        generator.Active().Changes().Subscribe(WhileEnabled(), [this](bool active) {
            OnFall(active);
            active ? Dissolve(0, 0.5f) : Dissolve(0.5f, 1);
        });
    });
}

void MainModuleWaterEffectBehaviour::OnFall(bool active) {
    for (const Handle<ParticleSystem>& system : particles) {
        if (system) active ? system->Play() : system->Stop();
    }
}

void MainModuleWaterEffectBehaviour::Dissolve(float from, float to) {
    waterfallTween.Kill();
    if (!water) return;
    // The tween reads its start from the property, so the start is written first. After a fall has
    // ended the value is 1, and going from there to 0.5 would play the ending backwards instead of
    // a new beginning from 0.
    water->own.numbers[dissolvePropertyName] = from;
    waterfallTween = Change(water, dissolvePropertyName, to, transitionDuration);
    waterfallTween.Play(UntilDestroyed());
}

void MainModuleWaterEffectBehaviour1::OnFall(bool active) {
    MainModuleWaterEffectBehaviour::OnFall(active);
    ChangeVisibility(active, 0.5f);
    ScaleMesh(active, 0.3f, 0.1f);
}

void MainModuleWaterEffectBehaviour1::OnDisable() {
    // Hides the parts whether the generator runs or not. The tweens are bound to the object's
    // destruction, not to its being enabled, so that they can go on after this call. Enabling
    // brings the parts back through OnFall if the generator runs.
    ChangeVisibility(false, 0.3f);
    ScaleMesh(false, 0.2f, 0);
}

void MainModuleWaterEffectBehaviour1::ChangeVisibility(bool visible, float duration) {
    for (const Handle<Renderer>& mesh : meshesToAffect) {
        Change(mesh, visiblePropertyName, visible ? 0.15f : -1, duration).Play(UntilDestroyed());
    }
}

void MainModuleWaterEffectBehaviour1::ScaleMesh(bool active, float duration, float delay) {
    scaleTween.Kill();
    if (!meshToScale) return;
    scaleTween = ScaleTo(meshToScale, active ? 1.0f : 0.0f, duration).SetDelay(delay);
    scaleTween.Play(UntilDestroyed());
}

// ---- air ----

void VentRotatorBehaviour::OnEnable() {
    currentSpeed = 0;
    WhileEnabled().Add(Subscription([this] { tween.Kill(); }));
    WaitForMainModuleMechanic(WhileEnabled(), [this](MainModuleController& generator) {
        generator.Active().Subscribe(WhileEnabled(), [this](bool active) {
            if (wind) {
                wind->Owner().SetActive(active);
                if (active && !windPropertyName.empty()) wind->own.numbers[windPropertyName] = windNormalSpeed;
            }
            tween.Kill();
            // Begins at the speed reached so far: a stop at 90 of 180 goes from 90 down to 0, over
            // the full transitionDuration.
            tween = To([this] { return currentSpeed; }, [this](float now) { currentSpeed = now; },
                       active ? normalSpeed : 0, transitionDuration);
            tween.Play(UntilDestroyed());
        });
    });
}

void VentRotatorBehaviour::Update() {
    if (!vent || currentSpeed == 0) return;
    // At 180 degrees a second, a step of 0.02 seconds turns the fan by 3.6 degrees. The turn is
    // multiplied on the right, which keeps it about the fan's own axis, not its parent's.
    const Quaternion turn = Quaternion::AngleAxis(currentSpeed * Frame::Get().Step(), {1, 0, 0});
    vent->SetLocalRotation(vent->LocalRotation() * turn);
}

// ---- fields ----

void MainModuleReactorBase::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    // Content refers to the modes by these names, so they have to stay even if a method is
    // renamed.
    fields.AddAction("SetInactiveMode", [this] { SetInactiveMode(); });
    fields.AddAction("SetActiveMode", [this] { SetActiveMode(); });
    fields.AddAction("SetTurboMode", [this] { SetTurboMode(); });
}
void MainModuleAnimationSwitcher::Describe(Fields& fields) {
    MainModuleReactorBase::Describe(fields);
    FIELDS(anim);
}
void MainModuleReactorAction::Describe(Fields& fields) {
    MainModuleReactorBase::Describe(fields);
    FIELDS(inactiveMode, activeMode, turboMode);
}
void MainModuleReactorMaterialSwitcher::Describe(Fields& fields) {
    MainModuleReactorBase::Describe(fields);
    FIELDS(meshes, inactive, active);
}
void MainModuleReactorTubeFlow::Describe(Fields& fields) {
    MainModuleReactorBase::Describe(fields);
    FIELDS(material, inactiveMainContrast, activeMainContrast);
}
void MainModuleWaterEffectBehaviour::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(water, dissolvePropertyName, particles, transitionDuration);
    FIELD(waterLevels, AtLeast(1));
    FIELDS(waterLevelTransform);
}
void MainModuleWaterEffectBehaviour1::Describe(Fields& fields) {
    MainModuleWaterEffectBehaviour::Describe(fields);
    FIELDS(meshesToAffect, visiblePropertyName, meshToScale);
}
void VentRotatorBehaviour::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(vent, normalSpeed, wind, windPropertyName, windNormalSpeed, transitionDuration);
}

}  // namespace dawn
