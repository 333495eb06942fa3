#pragma once

#include <span>

#include "framework/core/MessageService.h"
#include "framework/scenarios/Scenario.h"

namespace dawn {

// Starts scenarios, one after the other or side by side, and remembers which ones the player has been through:
//
//     ServicesRegistry::Get<Tutorial>()->IsCompleted(Tutorials::C1_MergeTwo)
class Tutorial : public MainController {
public:
    void SetEntity(Entity& e) override;

    // ---- what the player has seen ----

    // Only one-shot scenarios are remembered.
    bool IsCompleted(AuxiliaryTutorialType type) const { return status->IsCompleted(type); }
    bool AllCompleted(const std::vector<AuxiliaryTutorialType>& types) const;
    bool IsScenarioRunning(AuxiliaryTutorialType type) const;
    bool IsScenarioCompletedOrRunning(AuxiliaryTutorialType type) const {
        return IsCompleted(type) || IsScenarioRunning(type);
    }
    bool IsAnyScenarioActive() const;
    // How many seconds ago the last scenario was over, or the game was loaded.
    double Lull() const;
    // Whether anything was told since the game was loaded.
    bool HasTold() const { return lastHeard > 0; }
    // How long ago the last scenario was over, in whichever visit that was.
    TimeSpan Silence() const;
    // Gives one value: now, or when it is completed.
    Stream<Unit> OnScenarioCompleted(AuxiliaryTutorialType type) const;

    // Does as if the player had seen them. The dimension is the one that holds the tutorial's entity.
    static void MarkOneShotTutorialAsCompleted(Dimension& dimension, std::span<const AuxiliaryTutorialType> types);

    // ---- where scenarios come from ----

    // None for a one-shot scenario that was completed, or a blueprint that is no scenario. Whoever wants it to start in
    // the running game initialises its controller. In the dimension `GameTemp` it isn't saved.
    Entity* CreateScenarioEntity(Dimension& dimension, int config);
    void CreateScenariosEntities(Dimension& dimension, const std::vector<AssetId>& configs);
    // Makes those that the entity's blueprint lists, where it lives, at its first load. In a game without scenarios
    // they count as completed instead.
    void CreateScenarios(const Entity& owner);
    // Makes those that a newer version of the game has added to the list, on a later load.
    void CreateAddedScenarios(const Entity& owner);

    // Scenarios run between these two, which belong to the loading and the unloading of a city, a battle or an event.
    void Enable();
    void Reset();
    bool IsEnabled() const { return enabled; }
    // For those who make the game: all that run are over, as if the player had been through them.
    void ForceDestroyActiveScenarios();

    // ---- restrictions ----

    // Whether some scenario holds others back.
    bool IsActivationRestricted() const { return restrictionsCounter > 0; }
    const Property<bool>& OnActivationRestriction() const { return activationRestriction; }
    void IncreaseRestrictions();
    void DecreaseRestrictions();
    // A scenario calls it that begins to restrict others while it runs. Nobody is told.
    void RestrictScenariosActivation() { ++restrictionsCounter; }

private:
    friend class Scenario;
    using Scenarios = std::vector<Handle<Scenario>>;

    void FinishInitialization() override;
    void EnableScenario(Scenario& scenario);
    void OnStatusChanged(Scenario& scenario);
    void LaunchTriggeredScenarios();
    Scenario* TakeNextToLaunch();
    void OnCompleted(const Scenario& scenario);

    TutorialStatusComponent* status = nullptr;
    DateTimeComponent* lastTold = nullptr;
    Scenarios initializedScenarios;  // before Enable
    Scenarios triggeredScenarios;    // in the order of their triggers
    Scenarios activeScenarios;
    int restrictionsCounter = 0;
    Property<bool> activationRestriction;
    bool enabled = false;
    double loadedAt = 0, lastHeard = 0;
};

// Whether the entity's blueprint lists a scenario of that type.
bool HasScenario(const Entity& owner, AuxiliaryTutorialType type);

// Whether this is a moment to show the player something of one's own accord, and no scenario holds his attention:
//
//     UiManager::Get().ShowUiElement(Screens::InAppOfferPopup, offer, {.condition = IsPlayerFree});
bool IsPlayerFree();

}  // namespace dawn
