/*
 * Lets the player's heroes show their skills one at a time, and dims everything else meanwhile.
 * The stage is one handle shared by all of them: Show waits until it is empty, takes it and
 * publishes the start, then waits until it is freed or the show is cancelled and publishes the
 * finish. The surroundings and the particles know only these two messages, and fade on each.
 * Stopping a show doesn't free the stage; that takes OnSkillEffectApplied or GiveUp.
 */
#include "game/battles/scene/SkillStaging.h"

#include "engine/frame/Frame.h"
#include "engine/motion/Tween.h"
#include "framework/core/MessageService.h"
#include "framework/core/ServicesRegistry.h"
#include "game/battles/scene/BattlerFigure.h"

namespace dawn {

// ---- one after the other ----

namespace {
struct SkillStage {
    Handle<SkillUsageBehaviour> inProgress;
};
Handle<SkillUsageBehaviour>& InProgress() { return Frame::Get().Own<SkillStage>().inProgress; }
bool IsStageFree() { return !InProgress(); }
}  // namespace

void SkillUsageBehaviour::StartSkill() {
    // Cancels an earlier show of the same hero, so that he doesn't wait in line twice.
    StopSkill();
    (void)Show(showing);
}

Task<> SkillUsageBehaviour::Show(CancellationToken cancel) {
    const Handle<SkillUsageBehaviour> self(this);  // which may be gone in the end
    // If it is cancelled here, the exception leaves the method before anything is published, so no
    // finish is sent without a start.
    co_await Until(IsStageFree, cancel);
    InProgress() = self;
    Message::Publish(SkillStartedMessage{self});
    try {
        // A cancelled wait is caught, because the finish has to follow the start in any case, or
        // the scene would stay dark.
        co_await Until(IsStageFree, cancel);
    } catch (const Cancelled&) {}
    Message::Publish(SkillFinishedMessage{self});
}

void SkillUsageBehaviour::OnSkillEffectApplied() {
    // Skills take effect whether or not they are on show, so a hero may free the stage only if he
    // holds it himself.
    if (InProgress().Get() == this) InProgress() = nullptr;
}

void SkillUsageBehaviour::GiveUp() {
    // Both steps are needed: the first ends a wait or a show, the second frees the stage for the
    // others.
    StopSkill();
    OnSkillEffectApplied();
}

// ---- the surroundings ----

void SkillUsageMaterialBehaviour::OnEnable() {
    // The particles look it up here for their brightness and the duration of their fade.
    ServicesRegistry::Register<SkillUsageMaterialBehaviour>(enabled, *this);
    Message::Receive<SkillStartedMessage>().Subscribe(enabled, [this] { OnActivate(); });
    Message::Receive<SkillFinishedMessage>().Subscribe(enabled, [this] { OnDeactivate(); });
}

void SkillUsageMaterialBehaviour::OnDisable() {
    enabled.Renew();
    // The fade has to end first, or its next step would overwrite the brightness set below.
    fading.Renew();
    SetBrightness(defaultBrightness);
}

void SkillUsageMaterialBehaviour::Fade(float to) {
    fading.Renew();
    // Gathered anew for each fade, so that objects added since the last one are included. At a
    // figure the walk goes no deeper, which keeps the units bright.
    surroundings.clear();
    Owner().Walk([this](SceneObject& object) {
        if (object.Get<BattlerFigure>()) return false;
        for (auto* renderer : object.GetAll<Renderer>()) surroundings.emplace_back(renderer);
        return true;
    });
    // Starts from the present brightness, so a fade that is turned back halfway doesn't jump.
    To([this] { return brightness; }, [this](float value) { SetBrightness(value); }, to, transitionDuration)
        .SetTime(TimeKind::Unscaled)
        .Play(fading);
}

void SkillUsageMaterialBehaviour::SetBrightness(float value) {
    brightness = value;
    for (const auto& renderer : surroundings) {
        // A renderer may have been destroyed since the list was made.
        if (renderer) renderer->own.numbers.Set("_Brightness", value);
    }
}

void SkillUsageMaterialBehaviour::Describe(Fields& fields) {
    FIELD(transitionDuration, AtLeast(0));
    FIELDS(defaultBrightness, activeBrightness, particlesBrightness);
}

// ---- particles ----

void SkillUsageParticleBehaviour::OnEnable() {
    Message::Receive<SkillStartedMessage>().Subscribe(
        enabled, [this](const SkillStartedMessage& message) { Fade(message.owner, true); });
    Message::Receive<SkillFinishedMessage>().Subscribe(
        enabled, [this](const SkillFinishedMessage& message) { Fade(message.owner, false); });
}

void SkillUsageParticleBehaviour::Fade(const Handle<SkillUsageBehaviour>& owner, bool isStart) {
    const auto* stage = ServicesRegistry::Get<SkillUsageMaterialBehaviour>();
    // Without the surroundings' behaviour in the scene, the particles use values of their own.
    const float faint = stage ? stage->particlesBrightness + extraBrightness : 0.25f;
    fading.Renew();
    const auto set = [this](float value) {
        currentBrightness = value;
        Owner().Walk([value](SceneObject& object) {
            // Here 1 means unchanged, while the shader value is an offset: 1 becomes 0, and 0.25
            // becomes -0.75.
            for (auto* renderer : object.GetAll<Renderer>()) renderer->own.numbers.Set("_Brightness", value - 1);
            return true;
        });
    };
    set(1);
    // Particles of the hero on show stay at the full brightness just set, unless they are told to
    // fade too.
    if (!adjustBrightnessForOwner && owner && Owner().GetAbove<SkillUsageBehaviour>() == owner.Get()) return;
    // Each fade runs between fixed ends, from 1 to faint at the start and from faint to 1 at the
    // finish, wherever the last one stopped.
    if (!isStart) set(faint);
    To([this] { return currentBrightness; }, set, isStart ? faint : 1.0f, stage ? stage->transitionDuration : 0.5f)
        .SetTime(TimeKind::Unscaled)
        .Play(fading);
}

void SkillUsageParticleBehaviour::Describe(Fields& fields) { FIELDS(adjustBrightnessForOwner, extraBrightness); }

}  // namespace dawn
