#pragma once

#include "framework/assets/GameObjectSource.h"
#include "framework/core/MessageService.h"
#include "framework/entities/EntityController.h"
#include "framework/presentation/Effects.h"
#include "framework/time/Timers.h"
#include "game/analytics/AnalyticsMessages.h"
#include "game/analytics/ReportMessages.h"
#include "game/minigames/wall/Waves.h"
#include "game/rewards/RewardInfo.h"

// When there is somebody at the wall to fight off, and what that brings.
namespace dawn {

struct WallDefenceSettings : SettingsComponent {
    struct WavesConfigSettings {
        Handle<const WavesConfig> config;
        float weight = 1;
        void Describe(Fields& fields);
    };
    int intervalInMinutes = 240;
    RewardInfo reward;
    std::vector<WavesConfigSettings> waves;

    void Describe(Fields& fields) override;
};

struct WallDefenceStatus : Component {
    int sessionCount = -1;
    Property<bool> isAvailable{true};
    Property<std::shared_ptr<SimpleTimer>> timer;
    bool isRewardOwed = false;  // for a game that was won and not left yet

    void Save(SaveStream& s) override;
};

struct WallDefenceFinishedMessageContext {
    Handle<const WavesConfig> scenario;
    bool isWon = false;
    int playerHits = 0, skillUses = 0;
};

struct WallDefenceStartMessage : AnalyticsEvent, IGameReportMessage {
    WallDefenceStartMessage(int index, const WavesConfig& scenario);
    std::string ReportId() const override { return Id(); }
    std::string ReportContext() const override;
    const int index;
    const Handle<const WavesConfig> scenario;
};
struct WallDefenceFinishedMessage : AnalyticsEvent, IGameReportMessage {
    WallDefenceFinishedMessage(int index, float playtime, const WallDefenceFinishedMessageContext& context);
    std::string ReportId() const override { return Id(); }
    std::string ReportContext() const override;
    bool IsWon() const { return context.isWon; }
    const int index;
    const float playtime;  // in seconds
    const WallDefenceFinishedMessageContext context;
};

// The account's side of the game. Again and again there is one that pays; who lets it pass misses it.
class WallDefenceService : public EntityController {
public:
    static WallDefenceService* Get() { return ServicesRegistry::Get<WallDefenceService>(); }

    const Property<bool>& IsAvailable() const { return status->isAvailable; }
    const Property<std::shared_ptr<SimpleTimer>>& Timer() const { return status->timer; }
    const RewardInfo& Reward() const { return settings->reward; }
    const WavesConfig* GetRandomWavesConfig() const;

    // Lets the next game be one that pays. It ends with one of the two calls below.
    void Begin() { isPaying = true; }
    void OnGameWon();
    void OnGameLost() { EndVisit(); }

    void OnStart(const WavesConfig& waves);
    void OnFinish(float playtime, const WallDefenceFinishedMessageContext& context);

    void SetEntity(Entity& e) override;
    Task<bool> Initialize(CancellationToken cancel) override;
    void Disable() override;

private:
    void OnTimer();
    void EndVisit();

    const WallDefenceSettings* settings = nullptr;
    WallDefenceStatus* status = nullptr;
    bool isPaying = false, haveOthersCome = false;
    Lifetime running;
};

// Over the watchtower, as soon as there is one: from there one sees who comes.
class WatchtowerWallDefenceInfoEffectHandler : public VisualEffectHandler {
public:
    Handle<SceneObject> sign;

    void OnPlay(const IContext& context) override;
    void OnRelease() override { showSub.Renew(); }
    void Describe(Fields& fields) override { FIELD(sign, Required()); }

private:
    Lifetime showSub;
};

// What is played in one city.
struct CenterWallDefenceSettings : SettingsComponent {
    GameObjectSource sceneTemplate;
    bool useCustomConfig = false;
    Handle<const WavesConfig> waves;

    void Describe(Fields& fields) override;
};
class CenterWallDefenceController : public EntityController {
public:
    void SetEntity(Entity& e) override {
        EntityController::SetEntity(e);
        settings = e.GetStaticComponent<CenterWallDefenceSettings>();
    }
    // Gives none in a city without a wall.
    const GameObjectSource* SceneTemplate() const { return settings ? &settings->sceneTemplate : nullptr; }
    // The waves of the city's own game, or others each time.
    const WavesConfig* Waves() const;

private:
    const CenterWallDefenceSettings* settings = nullptr;
};

}  // namespace dawn
