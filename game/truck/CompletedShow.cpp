#include "game/truck/CompletedShow.h"

#include "engine/canvas/Canvas.h"
#include "engine/motion/SceneTweens.h"
#include "engine/random/Picks.h"
#include "framework/camera/CameraController.h"
#include "framework/core/MessageService.h"
#include "framework/presentation/EffectsManager.h"
#include "game/city/MapScreenMode.h"
#include "game/modes/GameMode.h"
#include "game/survivors/AgentsController.h"
#include "game/truck/TruckInScene.h"

namespace dawn {

StackStates GoToFireShowTask::States() {
    return {std::make_shared<HangAroundDecision>(*this, hangAroundBehaviour.Get(), 1, MoveMode::Run),
            std::make_shared<HangAroundDecision>(*this, hangAroundBehaviour.Get(), maxCycles)};
}

// ---- when it begins ----

static void OpenMap() {
    if (!ShowWayOnMap(MapScreenMode::RelocationBeforeRoadChase)) Message::Publish(CenterCompletedRoadChaseMessage{});
}

void CenterCompletedShowController::OnEnable() {
    Message::Receive<CenterCompletedMessage>().Subscribe(WhileEnabled(), [this] {
        if (!hasShow) return OpenMap();
        if (const auto* truck = ServicesRegistry::Get<CenterTravelTruckBehaviour>())
            Owner().SetPosition(truck->Owner().Position());
        if (!show.GetComponentSync(&Owner())) OpenMap();
    });
}
void CenterCompletedShowController::Describe(Fields& fields) { FIELDS(hasShow, show); }

// ---- the show ----

void CenterCompletedShowBehaviour::OnEnable() {
    for (const ParticleSystemInfo& jet : burstJets) StartJet(jet);
    UiManager::Get().HideAllElements();
    HideSigns();
    CallSurvivors();
    MoveCamera();
    if (auto* truck = ServicesRegistry::Get<CenterTravelTruckBehaviour>()) truck->HideMarker();
    Frame::Get().After(WhileEnabled(), duration, [this] { FadeOut(); });
    Frame::Get().After(WhileEnabled(), duration + fadeOutEffect.releaseAfter, [this] {
        UiManager::Get().OnAfterShow().First().Subscribe(WhileEnabled(), [this] { Destroy(&Owner()); });
        OpenMap();
    });
}

// Hides the signs, as they would lie in front of the fire.
void CenterCompletedShowBehaviour::HideSigns() {
    const Handle<SceneObject> signs = EffectsManager::Get().ScreenSpaceEffectsRoot();
    if (!signs) return;
    signs->GetOrAdd<CanvasGroup>().alpha = 0;
    WhileEnabled().Add(Subscription([signs] {
        if (signs) signs->GetOrAdd<CanvasGroup>().alpha = 1;
    }));
}

void CenterCompletedShowBehaviour::StartJet(const ParticleSystemInfo& jet) {
    if (!jet.particleSystem || jet.settings.empty()) return;
    jet.particleSystem->Stop();
    Sequence schedule;
    float from = 0;
    for (const auto& row : jet.settings) {
        schedule.AppendCallback([particles = jet.particleSystem, isActive = row.active] {
            if (!particles) return;
            if (isActive) particles->Play();
            else particles->Stop();
        });
        schedule.AppendInterval(row.time - std::exchange(from, row.time));
    }
    schedule.SetLoops(Endless)
        .OnEnded([particles = jet.particleSystem] {
            if (particles) particles->Stop();
        })
        .Play(WhileEnabled());
}

void CenterCompletedShowBehaviour::CallSurvivors() {
    const auto agents = AgentsController::Current();
    if (!agents || !agentsArea) return;
    std::vector<Handle<VirodaAgentController>> all;
    for (const auto& agent : agents->Agents()) all.push_back(agent);
    for (const auto& agent : ChooseRandomElements(all, agentsAmount)) {
        if (agent) agent->Brain().ReviewTask(std::make_shared<GoToFireShowTask>(*agentsArea, -1));
    }
}

void CenterCompletedShowBehaviour::MoveCamera() {
    auto* camera = ServicesRegistry::Get<ICameraController>();
    if (!camera) return;
    camera->Movement().SetBounds(nullptr, nullptr);
    if (cameraFocusPoint) camera->Movement().FocusOnWorldPoint(cameraFocusPoint->Position());
    camera->Zoom().SetZoomDurationBased(startCameraZoom, 0).Complete(true);
    camera->Zoom().SetZoomDurationBased(finishCameraZoom, duration);
}

void CenterCompletedShowBehaviour::FadeOut() {
    fadeOutEffect.Show(&Owner(), Context().Add(ContextProperty::Duration, fadeOutEffect.releaseAfter));
    if (auto* truck = ServicesRegistry::Get<CenterTravelTruckBehaviour>()) truck->Leave();
}

void CenterCompletedShowBehaviour::Describe(Fields& fields) {
    FIELDS(burstJets);
    FIELD(duration, AtLeast(0));
    FIELDS(cameraFocusPoint, startCameraZoom, finishCameraZoom);
    FIELD(agentsAmount, AtLeast(0));
    FIELDS(agentsArea, fadeOutEffect);
}
void CenterCompletedShowBehaviour::ParticleSystemInfo::Describe(Fields& fields) { FIELDS(particleSystem, settings); }
void CenterCompletedShowBehaviour::ParticleSystemInfo::ActivityInfo::Describe(Fields& fields) { FIELDS(time, active); }

}  // namespace dawn
