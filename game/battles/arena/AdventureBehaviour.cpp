/*
 * Plays what happens in the ring around the fights: gates, camera, countdown, the walk with the
 * flag and the reward scene. Tweens and camera moves are started without being awaited; the tasks
 * wait out the matching durations instead, which keeps the steps in order.
 */
#include "game/battles/arena/AdventureBehaviour.h"

#include <algorithm>

#include "engine/models/figures/FigureModel.h"
#include "engine/motion/SceneTweens.h"
#include "framework/core/MessageService.h"
#include "framework/scenarios/Scenario.h"

namespace dawn {

// ---- the flag ----

Task<> EmptyBattleAgentBehaviour::MoveTo(Vector3 position, CancellationToken cancel) {
    Owner().LookAt(position);
    const float seconds = Distance(Owner().Position(), position) / speed;
    // The tween runs by itself and the returned wait lasts as long: 6 units at speed 2 take 3
    // seconds. `cancel` reaches only the wait.
    dawn::MoveTo(&Owner(), position, seconds).SetEase(Ease::Linear).Play(UntilDestroyed());
    return Seconds(seconds, cancel);
}

Task<> EmptyBattleAgentBehaviour::SetFlag(CancellationToken cancel) {
    co_await Seconds(settingFlagDuration, cancel);
    flagTransform->SetParent(ring.Get());
}

void EmptyBattleAgentBehaviour::ResetFlag() {
    // SetFlag may have left it on the ring; back on its bearer, it needs its local place and turn
    // cleared to sit at his origin.
    flagTransform->SetParent(&Owner());
    flagTransform->SetLocalPosition({});
    flagTransform->SetLocalRotation({});
}

void EmptyBattleAgentBehaviour::Describe(Fields& fields) {
    FIELD(speed, AtLeast(0.1));
    FIELDS(settingFlagDuration, flagTransform);
}

// ---- the ring ----

void AdventureBehaviour::MoveGates(float height) {
    if (gates) ScaleTo(gates, {1, height, 1}, gatesOpeningDuration).Play(UntilDestroyed());
}

void AdventureBehaviour::SetShowReward(bool active) {
    const auto play = [active](const Handle<SceneObject>& person, const char* celebration) {
        auto* figure = person ? person->Get<FigureModel>() : nullptr;
        if (figure) figure->Play(active ? celebration : "Idle", true);
    };
    if (chest) chest->SetActive(active);
    play(showman, "Waving");
    for (const auto& spectator : spectators) play(spectator, "Happy");
}

void AdventureBehaviour::OnBeforeRun() {
    MoveGates(1);
    if (extraBonus) extraBonus->SetActive(false);
    if (agentWithFlag) agentWithFlag->ResetFlag();
    SetShowReward(false);
    Camera()->GlideTo(Camera()->preparation, cameraTransitionDuration);
}

Task<> AdventureBehaviour::OnBeforeStage(CancellationToken cancel) {
    MoveGates(openedGatesHeight);
    if (extraBonus) extraBonus->SetActive(false);
    SetShowReward(false);
    Camera()->GlideTo(cameraBeforeStage, cameraTransitionDuration);
    // Both moves run side by side, so the longer one counts: 1 and 1.5 seconds make 1.5.
    return Seconds(std::max(gatesOpeningDuration, cameraTransitionDuration), cancel);
}

Task<> AdventureBehaviour::OnBeforeBattle(CancellationToken cancel) {
    auto* field = Owner().Get<BattlerBehaviour>();
    if (field) field->LetEnemiesIn();
    if (IAutoPilot::IsActive()) co_return;
    // The field is held by a handle, since it may go while this waits; that ends the wait as well.
    if (field) co_await Until([field = Handle(field)] { return !field || field->AllStand(); }, cancel);
    const int seconds = isFirstBattle ? counterTime : counterTimeShort;
    Message::Publish(StartBattleTimerMessage{seconds, !isFirstBattle});
    // Cleared only after the message, which reads it too. From then on the short countdown is
    // used.
    isFirstBattle = false;
    co_await Seconds(seconds, cancel);
}

Task<> AdventureBehaviour::OnEmptyBattle(CancellationToken cancel) {
    if (!agentWithFlag) co_return;
    agentWithFlag->Owner().SetPosition(agentInitialPosition);
    // The camera goes along with him from where it looks already.
    co_await agentWithFlag->MoveTo(cameraBeforeStage.focus, cancel);
    Camera()->StayOn(&agentWithFlag->Owner());
    co_await agentWithFlag->MoveTo(flagPosition, cancel);
    co_await agentWithFlag->SetFlag(cancel);
    co_await agentWithFlag->MoveTo(cameraBeforeStage.focus, cancel);
    // The camera lets go of him at the point where it began to follow, and he walks home without
    // it.
    Camera()->StayOn(nullptr);
    co_await agentWithFlag->MoveTo(agentInitialPosition, cancel);
}

Task<> AdventureBehaviour::OnAfterBattle(CancellationToken cancel) {
    co_await Seconds(happinessDuration, cancel);
    // Fetched only after the wait, so no pointer to it has to outlast the pause.
    if (auto* field = Owner().Get<BattlerBehaviour>()) field->CalmDown();
}

Task<> AdventureBehaviour::OnAfterStage(int index, Callback<void()> showRewards, CancellationToken cancel) {
    if (IAutoPilot::IsActive()) {
        // The autopilot skips the scene, but not the rewards.
        showRewards();
        co_return;
    }
    MoveGates(1);
    Camera()->GlideTo(cameraAfterStage, cameraTransitionDuration);
    co_await Seconds(cameraTransitionDuration, cancel);
    if (agentWithFlag) agentWithFlag->ResetFlag();
    // `index` counts from 0: 4 gives 5 % 5 = 0 and shows the bonus, as does 9, while 3 hides it.
    if (extraBonus) extraBonus->SetActive((index + 1) % 5 == 0);
    SetShowReward(true);
    // Called before the last wait, so the rewards come while the chest scene is still on.
    showRewards();
    co_await Seconds(chestSceneDuration, cancel);
}

void AdventureBehaviour::Describe(Fields& fields) {
    FIELDS(gates, gatesOpeningDuration, openedGatesHeight, cameraBeforeStage, cameraAfterStage,
           cameraTransitionDuration, counterTime, counterTimeShort, agentWithFlag, flagPosition, agentInitialPosition,
           happinessDuration, showman, chest, extraBonus, spectators, chestSceneDuration);
}

}  // namespace dawn
