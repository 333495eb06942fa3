/*
 * Makes the trailer clickable and keeps its sign, hatch and info effect in step with whether the
 * merge service is unlocked. Once the session is in the game, the state is polled twice a second
 * and handed to SetOpen, which changes the sign and hatch only when the state differs.
 */
#include "game/screens/merge/MergeTwoTrailer.h"

#include "engine/frame/Timing.h"
#include "engine/motion/SceneTweens.h"
#include "framework/input/Clicks.h"
#include "framework/session/IGameInstance.h"
#include "framework/ui/GiveWay.h"
#include "game/effects/EffectsDatabase.h"
#include "game/merge/MergeTwoService.h"
#include "game/modules/ModuleBehaviour.h"

namespace dawn {

void MergeTwoTrailerBehaviour::OnWake() { MakeSolid(Owner(), Owner().Get<BuildingModel>()->Size()); }

void MergeTwoTrailerBehaviour::OnEnable() {
    // Forgetting the state makes the first SetOpen after enabling place the hatch directly,
    // without a motion.
    isOpen.reset();
    info = CanvasEffectInstance(EffectsDatabase::Get().trailerInfo, &Owner());
    OnClickWithinThresholdAsObservable(&Owner(), 0.02f).Subscribe(WhileEnabled(), [] {
        auto* service = MergeTwoService::Get();
        if (!service) return;
        if (service->IsUnlocked()) GiveWay();
        service->OpenMergeScreen();
    });
    const auto* game = ServicesRegistry::Get<IGameInstance>();
    if (!game) return;
    game->OnSessionState(SessionState::InGame, true).First().Subscribe(WhileEnabled(), [this] {
        NowAndEvery(0.5, TimeKind::Game).Subscribe(WhileEnabled(), [this] {
            const auto* service = MergeTwoService::Get();
            SetOpen(service && service->IsUnlocked());
        });
    });
}

void MergeTwoTrailerBehaviour::SetOpen(bool value) {
    // None shows while the city is out of view or only comes into it.
    if (value && (!info.Get() || !info.Get()->IsPlaying())) info.Show();
    // An empty isOpen equals neither true nor false, so the first call always gets past this line.
    // The effect above is tried before it, so that it can still appear on a later poll.
    if (isOpen == value) return;
    const bool isSeen = isOpen.has_value();  // else it has been so for long
    isOpen = value;
    Owner().Get<BuildingModel>()->sign = value ? nullptr : closedSign;
    const Vector3 angles = value ? openAngles : Vector3();
    if (isSeen) RotateLocalTo(hatch, angles, openingTime).SetEase(Ease::OutBack).Play(WhileEnabled());
    else hatch->SetLocalRotation(Quaternion::Euler(angles));
    if (!value) info.Hide();
}

void MergeTwoTrailerBehaviour::Describe(Fields& fields) {
    FIELD(hatch, Required());
    FIELDS(closedSign, openAngles, openingTime);
}

}  // namespace dawn
