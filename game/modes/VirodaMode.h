#pragma once

#include <algorithm>
#include <vector>

#include "game/cards/interface/Cards.h"
#include "game/modes/Game.h"
#include "game/modes/SceneController.h"

namespace dawn {

// A city as the modes know it: the main controller of its entity. There is one for each city from the start of a game,
// and at most one of them is loaded.
class ICenterController : public MainController, public ISceneController {
public:
    // The index is its place in the list of cities or of events, the other number is for analytics.
    virtual void SetIndex(int index, int analyticsNumber) = 0;
    virtual int Index() const = 0;
    virtual int UniqueID() const = 0;

    virtual Task<> Load() = 0;
    virtual void Unload() = 0;
    // Shows the loaded city, or first what was earned while the player was away.
    virtual StackState SwitchTo() = 0;
    // Lets the next showing begin with what was earned while the player was away.
    virtual void ShowWelcomeBack() = 0;

    virtual bool IsCompleted() const = 0;
    // Whether one of its modules is that hero's to manage.
    virtual bool HasManager(CardID hero) const = 0;
    // OnCompleted ends the player's time in the city and tells him. SetCompleted only sets the mark.
    virtual void OnCompleted() = 0;
    virtual void SetCompleted(bool isCompleted = true) = 0;
    // Forgets what a completed city doesn't need until the next visit. Leaving it does so, too.
    virtual void BeginAnew() = 0;
};

struct VirodaSettings : SettingsComponent {
    std::vector<AssetId> centers;  // blueprints of the cities
    int realCitiesAmount = 8;      // the last of them is never completed

    void Describe(Fields& fields) override;
};
struct VirodaStatus : Component {
    int lastLoadedCenterIndex = 0, lastUnlockedCenterIndex = 0;
    void Save(SaveStream& s) override { s(lastLoadedCenterIndex, lastUnlockedCenterIndex); }
};

// The player is in one of the cities, which are played one after the other.
class VirodaMode : public IGameMode, public IHeroPlaces {
public:
    static Found<VirodaMode> Get() { return ServicesRegistry::Get<VirodaMode>(); }

    // The one that is loaded or being loaded. None while the player is elsewhere.
    ICenterController* CurrentCenter() const { return currentCenter.Get(); }
    // Where the player lives: the last city that he has reached, wherever he is now. What belongs to the account and
    // needs a city asks for this one.
    ICenterController& Home() const { return ExistingCenter(status->lastUnlockedCenterIndex); }
    // The city where the player is now, or his home while he is in none.
    ICenterController& Here() const { return currentCenter ? *currentCenter : Home(); }
    const std::vector<Handle<ICenterController>>& Centers() const { return centers; }
    ICenterController* GetCenter(int index) const;  // none for an index that there isn't
    int LastUnlockedCenterNumber() const override { return status->lastUnlockedCenterIndex + 1; }
    int CurrentCenterNumber() const override { return currentCenter ? currentCenter->Index() + 1 : 0; }
    int CenterOf(CardID hero) const override;
    bool IsNeededAtHome(CardID hero) const override { return Home().HasManager(hero); }
    // How many cities players can live in, but no more than there are.
    int RealCitiesAmount() const { return std::min(settings->realCitiesAmount, static_cast<int>(centers.size())); }
    bool IsInLastCity() const;
    // Whether the place that the player left last was a battle, or the arena.
    bool ReturnedFromBattleMode() const { return returnedFromBattleMode; }

    // Moves the player there. Ignored while anything loads.
    void LoadCenter(int index);
    // False for the last city, and for one that is only visited.
    bool CanCompleteCurrentCenter() const;
    // Unlocks the next one. The player goes there later.
    void CompleteCurrentCenter();
    // For developers: completes all cities before that one.
    void CheatLoadCenter(int index);

    StackState Unload() override;
    StackState Load() override;
    StackState SwitchTo() override;

    void SetEntity(Entity& e) override;

protected:
    void PrimeInitialization() override;

private:
    ICenterController& ExistingCenter(int index) const;
    void StayInTheGame();
    void SkipCompletedCenters();
    void CloseCentersBehind();

    const VirodaSettings* settings = nullptr;
    VirodaStatus* status = nullptr;
    std::vector<Handle<ICenterController>> centers;
    Handle<ICenterController> currentCenter;
    bool returnedFromBattleMode = false;
};

void RegisterModes(Types& types);

}  // namespace dawn
