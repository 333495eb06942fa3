/*
 * Keeps the list of cities and turns two saved indices into steps that load, show and unload one
 * of them. lastUnlockedCenterIndex is the player's home; lastLoadedCenterIndex is the city that
 * the next Load brings up, so it has to be set before Load is called. PrimeInitialization fills
 * the list and then mends the indices, on which the other methods rely. currentCenter is set early
 * in Load and cleared in Unload, and is null while the player is elsewhere.
 */
#include "game/modes/VirodaMode.h"

#include "engine/base/Log.h"
#include "framework/audio/BackgroundMusicController.h"
#include "framework/core/MessageService.h"
#include "framework/core/TypeAlias.h"
#include "framework/entities/EntityRx.h"
#include "framework/entities/EntityStates.h"
#include "framework/scenarios/Tutorial.h"
#include "game/analytics/ShellEvents.h"
#include "game/loading/LoadingScreen.h"
#include "game/modes/AdventureMode.h"
#include "game/modes/EventsMode.h"

namespace dawn {

void VirodaSettings::Describe(Fields& fields) {
    // With an empty list StayInTheGame would fall back to index -1.
    FIELD(centers, AtLeast(1));
    FIELDS(realCitiesAmount);
}

void VirodaMode::SetEntity(Entity& e) {
    IGameMode::SetEntity(e);
    settings = &e.Settings<VirodaSettings>();
    status = &e.GetOrAddComponent<VirodaStatus>();
    // Registered before the controllers below are created, so that they can already find the mode.
    ServicesRegistry::Register(UntilDisabled(e), *this);
    ServicesRegistry::Register<IHeroPlaces>(UntilDisabled(e), *this);
    CreateController(TypeNamed("StashVirodaController"));
    CreateController(TypeNamed("ChainOfOffersController"));
    CreateController(TypeNamed("VirodaTutorialController"));
}

void VirodaMode::PrimeInitialization() {
    CreateController(TypeNamed("ConstructionController"));
    for (int i = 0; i < static_cast<int>(settings->centers.size()); ++i) {
        auto& center =
            GetOrCreate<ICenterController>(DimensionsUtility::GetDimension(RealmDimension(i)), settings->centers[i]);
        // The index counts from 0 and the number for analytics from 1: the first city gets 0 and
        // 1.
        center.SetIndex(i, i + 1);
        // Only started here. IGameMode::Initialize waits for all of these tasks together.
        initializing.push_back(center.Initialize());
        centers.push_back(&center);
    }
    // These three depend on their order. The first makes sure that the home exists, which the
    // second takes for granted, and the third needs the final index.
    StayInTheGame();
    SkipCompletedCenters();
    CloseCentersBehind();
    ExistingCenter(status->lastUnlockedCenterIndex).ShowWelcomeBack();
    // A game starts at home, even if it was saved during a visit.
    status->lastLoadedCenterIndex = status->lastUnlockedCenterIndex;
    CreateController(TypeNamed("InAppsController"));
    CreateController(TypeNamed("RacingEventController"));
    Message::Receive<UnloadGameModeMessage>().Subscribe(
        UntilDisabled(GetEntity()), [this](const UnloadGameModeMessage& left) {
            // This mode's own unloading is heard as well: it clears the flag but keeps the index.
            // With home 3 and a visit to 1, a battle leads back to 1 and an event to 3.
            returnedFromBattleMode = left.mode && left.mode->IsBattle();
            // From an event he comes home, wherever he was before.
            if (left.mode != this && !returnedFromBattleMode)
                status->lastLoadedCenterIndex = status->lastUnlockedCenterIndex;
        });
}

// A save may name a city that is not in the game any more, or not yet. Its player goes on in the last one there is.
void VirodaMode::StayInTheGame() {
    const int last = static_cast<int>(centers.size()) - 1;
    if (GetCenter(status->lastUnlockedCenterIndex)) return;
    LogWarning(Format("there is no city {0}: the game goes on in the last one", status->lastUnlockedCenterIndex));
    // With five cities and a save that names 7, the player goes on in 4. The mark is taken off
    // that city, so that it can be played.
    status->lastUnlockedCenterIndex = last;
    GetCenter(last)->SetCompleted(false);
}

// Before 0.34 the truck of a completed city set the game back to the city after it. Nobody lives in a completed one.
void VirodaMode::SkipCompletedCenters() {
    // A reference, so the loop changes the status itself. With 0 and 1 completed and 2 not, index
    // 0 becomes 2. The last city is kept even when completed, as there is none after it.
    int& index = status->lastUnlockedCenterIndex;
    while (GetCenter(index)->IsCompleted() && GetCenter(index + 1)) ++index;
}

// Whoever quits on his way to the next city, or on a visit, has not left the one where he was.
void VirodaMode::CloseCentersBehind() {
    for (int i = 0; i < status->lastUnlockedCenterIndex; ++i) {
        if (GetCenter(i)->IsCompleted()) GetCenter(i)->BeginAnew();
    }
}

// ---- the cities ----

ICenterController* VirodaMode::GetCenter(int index) const {
    return index >= 0 && index < static_cast<int>(centers.size()) ? centers[static_cast<size_t>(index)].Get() : nullptr;
}

ICenterController& VirodaMode::ExistingCenter(int index) const {
    if (ICenterController* center = GetCenter(index)) return *center;
    throw IndexError(Format("there is no city {0}", index));
}

int VirodaMode::CenterOf(CardID hero) const {
    const auto home =
        std::ranges::find_if(centers, [hero](const auto& center) { return center && center->HasManager(hero); });
    // A number that counts from 1, so that 0 can mean that no city has this hero. If several have
    // him, the first in the list counts.
    return home == centers.end() ? 0 : (*home)->Index() + 1;
}

bool VirodaMode::IsInLastCity() const {
    // Last means the player's home, not the end of the list.
    return Game::Mode() == this && currentCenter && currentCenter->Index() == status->lastUnlockedCenterIndex;
}

void VirodaMode::LoadCenter(int index) {
    if (currentCenter && currentCenter->Index() == index) return;
    // The index is set between unloading and loading. Coming from an event, the unload message
    // first sets it to the home, so setting it sooner would be lost: with home 3 and target 1 he
    // would end up in 3.
    Game::Relocate(
        *this, [this, index] { status->lastLoadedCenterIndex = index; },
        [this] { Message::Publish(RelocationMessage{status->lastLoadedCenterIndex}); });
}

bool VirodaMode::CanCompleteCurrentCenter() const {
    // Numbers count from 1. With realCitiesAmount 8 but five cities in the list, only numbers 1 to
    // 4 can be completed.
    return currentCenter && !currentCenter->IsCompleted() && CurrentCenterNumber() < RealCitiesAmount();
}

void VirodaMode::CompleteCurrentCenter() {
    if (!CanCompleteCurrentCenter()) return LogWarning("a city is completed once, and the last one never");
    currentCenter->OnCompleted();
    Message::Publish(CenterCompletedAnalyticsMessage(currentCenter->UniqueID()));
    Message::Publish(CenterUnlockedAnalyticsMessage(currentCenter->UniqueID() + 1));
    // The next index exists, since the check above keeps the number below the count of cities.
    // currentCenter stays as it is, so the player remains here until the next move loads the new
    // home.
    status->lastLoadedCenterIndex = status->lastUnlockedCenterIndex = currentCenter->Index() + 1;
}

void VirodaMode::CheatLoadCenter(int index) {
    // Called only for its exception: a wrong index stops here, before anything is changed.
    ExistingCenter(index);
    // Going to an earlier city is a visit and must not lock the later ones again. The loop
    // completes what lies before the home, which can be more than what lies before `index`.
    status->lastUnlockedCenterIndex = std::max(status->lastUnlockedCenterIndex, index);
    for (int i = 0; i < status->lastUnlockedCenterIndex; ++i) {
        if (!GetCenter(i)->IsCompleted()) GetCenter(i)->SetCompleted();
    }
    LoadCenter(index);
}

// Brings the scenarios of the story, which go on from city to city.
class VirodaTutorialController : public EntityController, public IModePart {
public:
    void Load() override {
        auto& status = GetEntity().GetOrAddComponent<VirodaTutorialStatus>();
        // The flag is set in the same breath as it is read, so loading another city later does not
        // create the scenarios a second time.
        if (!std::exchange(status.everLoaded, true)) ServicesRegistry::Get<Tutorial>()->CreateScenarios(GetEntity());
    }
};

void RegisterModes(Types& types) {
    types.Add<VirodaTutorialController>(45014);
    types.Add<VirodaSettings>(21012);
    types.Add<VirodaStatus>(21013);
    types.Add<VirodaMode>(20952);
    types.Add<TimedEvents>();
    types.Add<EventsSettings>(21073);
    types.Add<EventsMode>(20953);
    types.Add<BattlerSettings>(21004);
    types.Add<BattlerStatus>(21005);
    types.Add<BattlerMode>(20950);
    types.Add<AdventureSettings>(21010);
    types.Add<AdventureStatus>(21011);
    types.Add<AdventureMode>(20951);
}

// ---- the mode ----

StackState VirodaMode::Load() {
    // The city is chosen when Load is called, and the steps keep to it. An index without a city
    // throws here, before any part is prepared.
    ICenterController* center = &ExistingCenter(status->lastLoadedCenterIndex);
    const DimensionName dimension = center->GetEntity().GetDimensionName();
    BeforeLoad();
    return StackStates{
        SetLoadingState(LoadingStates::SceneLoaded),
        // So early that one which fails to load is taken down again.
        [this, center] { currentCenter = center; },
        LoadSceneState(*center),
        std::make_shared<SetCurrentDimension>(dimension),
        [center] { return center->Load(); },
        Game::LoadTutorialState(dimension),
        [this] { LoadPart(TypeNamed("VirodaTutorialController")); },
        Game::LoadTutorialState(GetEntity().GetDimensionName()),
        [this] {
            // The parts load after the city, its dimension and the scenarios, and the message
            // follows last, so its listeners find everything in place.
            LoadPart(TypeNamed("InAppsController"));
            LoadPart(TypeNamed("ChainOfOffersController"));
            LoadPart(TypeNamed("StashVirodaController"));
            LoadPart(TypeNamed("RacingEventController"));
            Message::Publish(LoadGameModeMessage{this, status->lastLoadedCenterIndex});
        },
    };
}

StackState VirodaMode::Unload() {
    // Kept apart from currentCenter, which is cleared halfway, while later steps still need the
    // city. Without one nothing was loaded, and there is nothing to do.
    ICenterController* center = currentCenter.Get();
    if (!center) return StackStates{};
    AfterUnload();
    // Roughly Load in reverse: scenarios of the mode, parts, scenarios of the city, the city, its
    // dimension, its scene. An error in one step does not keep the scene from being removed.
    return Game::InAnyCase({
        SetLoadingState(LoadingStates::JustStarted, true, true),
        [] {
            if (AdventureMode* arena = AdventureMode::Get()) arena->CacheResourceIncome();
        },
        Game::UnloadTutorialState(GetEntity().GetDimensionName()),
        [this] {
            UnloadPart(TypeNamed("RacingEventController"));
            UnloadPart(TypeNamed("InAppsController"));
            UnloadPart(TypeNamed("ChainOfOffersController"));
            UnloadPart(TypeNamed("StashVirodaController"));
            currentCenter = nullptr;
        },
        Game::UnloadTutorialState(center->GetEntity().GetDimensionName()),
        [center] { center->Unload(); },
        std::make_shared<SetCurrentDimension>(DimensionName::General),
        UnloadSceneState(*center),
        [this] { Message::Publish(UnloadGameModeMessage{this, status->lastLoadedCenterIndex}); },
    });
}

StackState VirodaMode::SwitchTo() {
    // The city is looked up as the list is made, so SwitchTo may only be called once
    // lastLoadedCenterIndex is settled.
    return StackStates{
        PlayMusic(MusicType::Main),
        ExistingCenter(status->lastLoadedCenterIndex).SwitchTo(),
    };
}

}  // namespace dawn
