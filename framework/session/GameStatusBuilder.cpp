/*
 * Collects what must hold before the game may show something by itself. BuildAsResult reads the
 * services and conditions afresh on each call, and both BuildAsObservable forms repeat that call
 * until it is true for the first time.
 */
#include "framework/session/GameStatusBuilder.h"

#include <algorithm>

#include "engine/frame/Timing.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/session/IGameCycle.h"
#include "framework/ui/UiManager.h"

namespace dawn {

GameStatusBuilder& GameStatusBuilder::AddCondition(Callback<bool()> condition) {
    conditions.push_back(std::move(condition));
    return *this;
}
GameStatusBuilder& GameStatusBuilder::In(SessionState states) {
    sessionState = states;
    return *this;
}
GameStatusBuilder& GameStatusBuilder::IgnoreUiManager() {
    uiManagerReady = false;
    return *this;
}

bool GameStatusBuilder::BuildAsResult() const {
    auto* cycle = ServicesRegistry::Get<IGameCycle>();
    auto* instance = ServicesRegistry::Get<IGameInstance>();
    // A service that isn't registered counts as not ready. The added conditions come last, so they
    // run only once a session is active and the other checks have passed.
    return cycle && cycle->GameCycleState() == GameCycleState::SessionActive && instance &&
           IsOneOf(instance->SessionState(), sessionState) && !cycle->IsSaveForbidden() &&
           !(uiManagerReady && UiManager::Get().LockedOrPreparing()) &&
           std::ranges::all_of(conditions, [](const auto& condition) { return condition(); });
}

Stream<Unit> GameStatusBuilder::BuildAsObservable() const {
    // The stream tests a copy, so it outlives a temporary builder, and later changes to the
    // builder don't reach it.
    return Frame::Get().On(FrameStep::Late).First([status = *this](Unit) { return status.BuildAsResult(); });
}

Stream<Unit> GameStatusBuilder::BuildAsObservable(float interval) const {
    return Every(interval).AsUnit().First([status = *this](Unit) { return status.BuildAsResult(); });
}

}  // namespace dawn
