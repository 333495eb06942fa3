/*
 * Keeps the number of road chases an account has started, and gives each city's controller its
 * chase settings. The service takes its status from the entity in SetEntity, registers itself, and
 * from then on answers OnStart and OnFinish with messages that carry the current number.
 */
#pragma once

#include "framework/assets/GameObjectSource.h"
#include "framework/entities/EntityController.h"
#include "framework/scenarios/Dialogue.h"
#include "game/city/RoadChaseContext.h"
#include "game/minigames/road/Vehicles.h"

namespace dawn {

struct RoadChaseStatus : Component {
    // Starts at -1 because OnStart raises it before use: the first chase is 0, the second 1.
    int sessionCount = -1;
    void Save(SaveStream& s) override { s(sessionCount); }
};

// The same index goes into the event's parameters and, as text, into the report's context.
struct RoadChaseStartMessage : AnalyticsEvent, IGameReportMessage {
    explicit RoadChaseStartMessage(int index) : AnalyticsEvent("chase_game_start", {{"index", index}}), index(index) {}
    std::string ReportId() const override { return Id(); }
    std::string ReportContext() const override { return std::to_string(index); }
    const int index;
};

// Counts the chases of the account.
class RoadChaseService : public EntityController {
public:
    static RoadChaseService* Get() { return ServicesRegistry::Get<RoadChaseService>(); }

    void OnStart();
    void OnFinish(float playtime);

    void SetEntity(Entity& e) override;
    // Takes the service out of the registry, while the status stays as it is.
    void Disable() override { registered.Renew(); }

private:
    // Set by SetEntity, which must run before OnStart and OnFinish.
    RoadChaseStatus* status = nullptr;
    Lifetime registered;
};

// The road to one city.
struct CenterRoadChaseSettings : SettingsComponent {
    GameObjectSource sceneTemplate;
    Handle<const EnemiesConfig> waves;
    Handle<const Dialogue> startDialogue;

    void Describe(Fields& fields) override;
};
class CenterRoadChaseController : public EntityController {
public:
    void SetEntity(Entity& e) override {
        EntityController::SetEntity(e);
        settings = e.GetStaticComponent<CenterRoadChaseSettings>();
    }
    // Gives none for a city to which no road leads.
    const CenterRoadChaseSettings* Settings() const { return settings; }

private:
    // Belongs to the entity's static data; the controller just points to it.
    const CenterRoadChaseSettings* settings = nullptr;
};

}  // namespace dawn
