/*
 * Decides when a game at the wall pays, and keeps a won reward until it is claimed. A repeating
 * timer makes a visit available, and Begin marks the next game as the paying one. A win ends the
 * visit and is saved as a debt, which OnGameWon pays, either when called directly or when the
 * center opens with the debt still there. The rest reports games to analytics, picks the waves and
 * shows a sign over the watchtower.
 */
#include "game/minigames/wall/WallDefenceService.h"

#include "engine/random/Picks.h"
#include "framework/session/IGameCycle.h"
#include "framework/session/IGameInstance.h"
#include "framework/time/TimeSystem.h"
#include "game/modules/Center.h"
#include "game/modules/Module.h"

namespace dawn {

void WallDefenceSettings::WavesConfigSettings::Describe(Fields& fields) {
    FIELD(config, Required());
    FIELDS(weight);
}

void WallDefenceSettings::Describe(Fields& fields) {
    FIELD(intervalInMinutes, AtLeast(1));
    FIELDS(reward);
    // A random one is picked from this list, so it can't be empty.
    FIELD(waves, AtLeast(1));
}

void WallDefenceStatus::Save(SaveStream& s) {
    // The order of reading and writing is the format, so new fields go at the end behind their own
    // version check. Older saves leave the later fields at their defaults.
    s(sessionCount);
    if (!s.Since(1900)) return;
    s(isAvailable);
    // The stream works on a plain pointer, which goes back into the property only on loading, so
    // saving doesn't set it.
    std::shared_ptr<SimpleTimer> running = timer;
    s.ObjectIfExists(running);
    if (s.IsLoading()) timer = running;
    if (s.Since(3100)) s(isRewardOwed);
}

// ---- what analytics hear ----

WallDefenceStartMessage::WallDefenceStartMessage(int index, const WavesConfig& scenario)
    : AnalyticsEvent("wall_game_start", {{"index", index}, {"id_scenario", scenario.Name()}}),
      index(index),
      scenario(&scenario) {}
std::string WallDefenceStartMessage::ReportContext() const {
    return Format("{0}/{1}", index, scenario ? scenario->Name() : "");
}

// The parameters hide the members of the same name, so the base is built from the arguments and
// not from members that don't exist yet.
WallDefenceFinishedMessage::WallDefenceFinishedMessage(int index, float playtime,
                                                       const WallDefenceFinishedMessageContext& context)
    : AnalyticsEvent("wall_game_finish", {{"index", index},
                                          {"playtime", playtime},
                                          {"id_scenario", context.scenario ? context.scenario->Name() : ""},
                                          {"is_win", context.isWon},
                                          {"player_hits", context.playerHits},
                                          {"skill_uses", context.skillUses}}),
      index(index),
      playtime(playtime),
      context(context) {}
std::string WallDefenceFinishedMessage::ReportContext() const { return Format("{0}/{1}", index, playtime); }

// ---- the service ----

void WallDefenceService::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    settings = &e.Settings<WallDefenceSettings>();
    status = &e.GetOrAddComponent<WallDefenceStatus>();
    // Ends what hung on an earlier entity before the service registers again.
    running.Renew();
    ServicesRegistry::Register(running, *this);
}

Task<bool> WallDefenceService::Initialize(CancellationToken cancel) {
    const std::shared_ptr<SimpleTimer> timer = status->timer;
    // Without a running timer a visit is due now, and OnTimer also starts the next interval. A
    // timer that still runs only gets its callback again.
    if (!timer || !timer->IsActive()) OnTimer();
    else timer->Restart(running, [this] { OnTimer(); });
    // The game ended before the player had left the wall.
    Message::Receive<CenterOpenedMessage>().Subscribe(running, [this] {
        if (status->isRewardOwed) OnGameWon();
    });
    return EntityController::Initialize(cancel);
}

// The timer goes on when the game is loaded again.
void WallDefenceService::Disable() { running.Renew(); }

void WallDefenceService::OnTimer() {
    // A visit that falls due during a paying game is remembered, so that the end of that game
    // doesn't take it away.
    haveOthersCome = isPaying;
    status->isAvailable = true;
    if (const std::shared_ptr<SimpleTimer> timer = status->timer) timer->Cancel();
    // Each round starts the next one. The setting is in minutes and the timer in seconds: 240
    // becomes 14400.
    status->timer = TimeSystem::Get().AddTimer(running, settings->intervalInMinutes * 60.0, [this] { OnTimer(); });
}

const WavesConfig* WallDefenceService::GetRandomWavesConfig() const {
    return RandomElementByWeight(settings->waves, [](const auto& entry) { return entry.weight; }).config.Get();
}

void WallDefenceService::OnStart(const WavesConfig& waves) {
    // The count starts at -1, so the first game has index 0. OnFinish reports the same number, as
    // it is raised only here.
    ++status->sessionCount;
    Message::Publish(WallDefenceStartMessage(status->sessionCount, waves));
}

void WallDefenceService::OnFinish(float playtime, const WallDefenceFinishedMessageContext& context) {
    if (context.isWon && isPaying) {
        EndVisit();
        // Set before the autosave, so that the save already holds the debt and the reward outlives
        // a restart.
        status->isRewardOwed = true;
        if (auto* game = ServicesRegistry::Get<IGameCycle>()) game->TryCreateAutoSave();
    }
    Message::Publish(WallDefenceFinishedMessage(status->sessionCount, playtime, context));
}

// Whoever came while the game went on is still there.
void WallDefenceService::EndVisit() {
    isPaying = false;
    // The visit stays available if another came meanwhile, and that note is used up here.
    if (!std::exchange(haveOthersCome, false)) status->isAvailable = false;
}

void WallDefenceService::OnGameWon() {
    // With a debt the visit was already ended in OnFinish; ending it again could take away one
    // that came since. The reward is paid in both cases, so call this once for each win.
    if (!std::exchange(status->isRewardOwed, false)) EndVisit();
    const std::shared_ptr<IReward> reward = settings->reward.CreateReward();
    reward->Claim();
    reward->OnAfterClaimed();
}

// ---- in a city ----

void WatchtowerWallDefenceInfoEffectHandler::OnPlay(const IContext& context) {
    // Drops the subscriptions of an earlier play, so that they can't switch the sign any more.
    showSub.Renew();
    sign->SetActive(false);
    const Handle<ModuleController> module = context.Get<ModuleController>();
    const auto* game = ServicesRegistry::Get<IGameInstance>();
    if (!game || !module) return;
    game->OnSessionState(SessionState::InGame, true).First().Subscribe(showSub, [this, module] {
        // The module may be gone by the time the session is in the game. After that the sign
        // follows the level: hidden at 0, shown from 1.
        if (module) module->Level().Subscribe(showSub, [this](int level) { sign->SetActive(level > 0); });
    });
}

void CenterWallDefenceSettings::Describe(Fields& fields) { FIELDS(sceneTemplate, useCustomConfig, waves); }

const WavesConfig* CenterWallDefenceController::Waves() const {
    // A city's own waves win over the random pick. The result is null when they aren't set or
    // there is no service, so callers must check it.
    if (settings && settings->useCustomConfig) return settings->waves.Get();
    const auto* service = WallDefenceService::Get();
    return service ? service->GetRandomWavesConfig() : nullptr;
}

}  // namespace dawn
