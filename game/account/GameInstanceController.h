#pragma once

#include <string>

#include "framework/core/ServicesRegistry.h"
#include "framework/entities/EntityController.h"
#include "framework/legacy/LegacyEntity.h"
#include "framework/session/IGameInstance.h"
#include "framework/time/TimeInterval.h"

namespace dawn {

struct GameInstanceComponent : Component {
    GameInstanceComponent();
    explicit GameInstanceComponent(Blank) {}
    void Save(SaveStream& s) override;

    TimeSpan TimePlayed() const;
    // Time counts as played only while the player looks at the game.
    void SetAside(bool isAside);

    std::string userId;
    int sessionsCount = 0;
    SessionState sessionState = SessionState::None;
    TimeSpan totalTimePlayed;                      // up to the last save
    double periodStartTime = 0, lastLoadTime = 0;  // in real time
    bool isAside = false;
};

// How far developers have moved this game on.
struct GameTimeComponent : Component {
    void Save(SaveStream& s) override;
    TimeSpan shift;
};

// The day from which periods are counted that end for all players at once.
struct GameStartTimeSettings : SettingsComponent {
    int year = 2024, month = 1;
    TimeInterval timeInterval{.days = 1};  // the day of the month, and the time

    DateTime StartTime() const { return timeInterval.InMonth(year, month); }
    void Describe(Fields& fields) override;
};

// The question what the player thinks of the game. It stems from an older generation of entities.
struct GameInstanceSettings : SettingsComponent {
    Handle<utilities::EntityBlueprint> inAppReview;
    void Describe(Fields& fields) override { FIELDS(inAppReview); }
};
struct GameInstanceStatus : Component {
    std::shared_ptr<utilities::Entity> inAppReview;
    void Save(SaveStream& s) override { utilities::SaveObject(s, inAppReview); }
};

// The account: how long and how often it was played, and the features that the player has everywhere. Those are the
// other controllers of its entity. Each registers itself for those who need it.
class GameInstanceController : public MainController, public IGameInstance {
public:
    static Found<GameInstanceController> Get() { return ServicesRegistry::Get<GameInstanceController>(); }

    dawn::SessionState SessionState() const override { return component->sessionState; }
    void SetSessionState(dawn::SessionState state) override;
    Stream<Unit> OnSessionState(dawn::SessionState state, bool notifyCurrent) const override;

    int SessionsCount() const override { return component->sessionsCount; }
    TimeSpan TotalTimePlayed() const override { return component->TimePlayed(); }
    TimeSpan SessionTimePlayed() const;
    const std::string& UserId() const { return component->userId; }
    DateTime GameStartTime() const;

    // Leaves out real time in which nobody played.
    void LeaveOut(TimeSpan time);
    // Moves the game's time on, for developers.
    void SkipTime(TimeSpan shift);

    void SetEntity(Entity& e) override;

protected:
    void PrimeInitialization() override;
    void DisableClearEvents() override;
    void OnAfterCreated() override;
    void OnAfterLoaded() override;

private:
    GameInstanceComponent* component = nullptr;
    GameTimeComponent* time = nullptr;
};

void RegisterAccount(Types& types);

}  // namespace dawn
