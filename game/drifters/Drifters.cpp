/*
 * Runs the visits of drifters, with one controller for each configured one, and keeps how well
 * they know the player in one saved component that the controllers share. IsForbiddenToAppear
 * prepares the offer and has to come before AppearInCenter, which draws it. From there the status
 * goes through Arriving and Present to Leaving and back to NotPresent. The stay timer or a
 * completed exchange starts the departure, and the interaction and dialogue locks hold it up until
 * both are off.
 */
#include "game/drifters/Drifters.h"

#include <algorithm>

#include "engine/random/Random.h"
#include "framework/core/MessageService.h"
#include "framework/entities/Dimension.h"
#include "framework/entities/EntityRx.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/session/GameStatusBuilder.h"
#include "framework/session/IGameCycle.h"
#include "framework/time/TimeSystem.h"
#include "framework/time/WaitStates.h"
#include "framework/ui/UiManager.h"
#include "game/drifters/DrifterCenter.h"
#include "game/drifters/DrifterExchanges.h"
#include "game/drifters/DrifterScreenIds.h"

namespace dawn {

// ---- what designers set ----

void DrifterLevelUpData::Describe(Fields& fields) {
    // With 1, a single exchange is enough: the count goes from 0 to 1, which is no longer below
    // what is required.
    FIELD(exchangesForUp, AtLeast(1));
    FIELDS(rewardForUp, talkAfterLevelUp);
}

// With three levels, indexes 0 and 1 give data, while 2 and above give null. An empty list gives
// null for any index, and a negative index counts as 0.
const DrifterLevelUpData* DrifterExchangeSettings::LevelUpData(int levelIndex) const {
    const auto index = static_cast<size_t>(std::max(levelIndex, 0));
    return index + 1 < levels.size() ? &levels[index] : nullptr;
}

int DrifterExchangeSettings::PriceLevel(int levelIndex) const {
    // With three levels, index 0 gives 1 and index 5 gives 3. The -1 of a drifter without a
    // relationship gives 1, as does an empty list.
    return std::clamp(levelIndex + 1, 1, std::max(static_cast<int>(levels.size()), 1));
}

void DrifterExchangeSettings::Describe(Fields& fields) { FIELDS(hasRelationship, levels); }

std::string DrifterConfig::RandomGreetings() const {
    if (greetings.empty()) return "";
    return greetings[static_cast<size_t>(DriftersLuck().Int(0, static_cast<int>(greetings.size())))].Localize();
}

void DrifterConfig::Describe(Fields& fields) {
    FIELD(id, Required());
    FIELD(drifterName, Required());
    FIELDS(description, picture);
    FIELD(exchangeSettings, Required());
    FIELDS(drifterWeight);
    FIELD(adsChance, Between(0, 1));
    FIELDS(unlockTutorial, tutorial, tutorialType, greetings);
}

void DriftersUiConfig::Describe(Fields& fields) {
    FIELDS(waterTillCapSprite, oilTillCapSprite, waterTillCapText, oilTillCapText, foodForRides, exchangerRewardsTitle,
           exchangerRewardsTitle2, randomProductionResource);
}

void DrifterMechanicSettings::Describe(Fields& fields) { FIELDS(drifters, uiConfig, displayedDrifters); }

// ---- what is saved ----

void DrifterRelationshipEntry::Save(SaveStream& s) {
    s(id, level, exchangesCompleted, everAppeared);
    if (level < 0 || exchangesCompleted < 0) throw SerializationError("a drifter is known for less than nothing");
}

// Adds a fresh entry for an unknown id, so even a question such as EverAppeared may grow the list.
// That can move the entries: don't hold the reference across a call for another id.
DrifterRelationshipEntry& DrifterMechanicStatus::GetRelationship(DrifterId id) {
    const auto found = std::ranges::find(relationships, id, &DrifterRelationshipEntry::id);
    return found != relationships.end() ? *found : relationships.emplace_back(DrifterRelationshipEntry{.id = id});
}

DrifterInteractionAnalyticsMessage::DrifterInteractionAnalyticsMessage(DrifterId id, int levelBefore, bool isExchanged,
                                                                       bool isLevelUp)
    : AnalyticsEvent("wanderer_interaction", {{"wanderer_id", NameOf(id)},
                                              {"current_level", levelBefore},
                                              {"result", isExchanged ? "exchange" : "no_exchange"},
                                              {"is_levelup", isLevelUp}}),
      context(NameOf(id) + (isExchanged ? "/exchange" : "/no_exchange")) {}

// ---- how well he knows the player ----

DrifterRelationship::DrifterRelationship(DrifterController& drifter, DrifterMechanicStatus& status)
    : drifter(drifter), status(status) {}

// Both ids of the archeologist share one level and one count of exchanges. The everAppeared flag
// is not shared, because the controller looks it up by its own id.
DrifterRelationshipEntry& DrifterRelationship::Entry() const {
    const DrifterId id = drifter.Id();
    return status.GetRelationship(id == DrifterId::ArcheologistC1 ? DrifterId::Archeologist : id);
}

bool DrifterRelationship::IsAvailable() const { return drifter.Config().exchangeSettings->hasRelationship; }

const DrifterLevelUpData* DrifterRelationship::Next() const {
    return IsAvailable() ? drifter.Config().exchangeSettings->LevelUpData(Entry().level) : nullptr;
}

std::shared_ptr<IRewardInfo> DrifterRelationship::RewardForUp() const {
    return Next() && Next()->rewardForUp ? Next()->rewardForUp->AsRewardInfo() : nullptr;
}

std::shared_ptr<IReward> DrifterRelationship::IncreaseExchanges() {
    if (!IsAvailable()) return nullptr;
    // Taken before the level goes up, since Next() would afterwards give the data of the following
    // step.
    const DrifterLevelUpData* next = Next();
    // The count goes up even on the highest level, where nothing more is required and next is
    // null. With exchangesForUp 3, the third exchange makes 3 < 3 false and the level rises.
    if (++Entry().exchangesCompleted < ExchangesRequired() || !next) return nullptr;
    const auto reward = next->rewardForUp ? next->rewardForUp->CreateReward() : nullptr;
    Entry().exchangesCompleted = 0;
    const int level = ++Entry().level;
    // The saved level counts from 0 and the reported one from 1: the first rise makes level 1 and
    // reports 2, the same as CurrentLevel().
    if (reward)
        reward->Claim(
            CurrencyAddContext("level_up_wanderer", {{"wanderer_name", NameOf(drifter.Id())}, {"level", level + 1}}));
    if (next->talkAfterLevelUp) drifter.StartDialogue(next->talkAfterLevelUp);
    return reward;
}

// ---- one of them ----

DrifterController::DrifterController(const DrifterConfig& config, DrifterMechanicStatus& status)
    : config(config),
      status(status),
      relationship(*this, status),
      exchange(config.exchangeSettings->CreateExchange(*this)) {}

DrifterController::~DrifterController() { EndLife(); }

// Not a mere question: Prepare() works the offer out anew. It comes last, so a drifter who is here
// or still locked by his tutorial keeps the offer he has.
bool DrifterController::IsForbiddenToAppear() {
    if (centerStatus != DrifterCenterStatus::NotPresent) return true;
    const auto* tutorial = ServicesRegistry::Get<Tutorial>();
    const bool isKnown = EverAppeared() || !config.unlockTutorial;
    if (!isKnown && tutorial && !tutorial->IsCompleted(*config.unlockTutorial)) return true;
    return !exchange->Prepare();
}

// The drifter's own weight replaces that of the city, but the extra weight of the exchange is
// added in either case.
int DrifterController::Weight(int centerWeight) const {
    return (config.drifterWeight ? config.drifterWeight->GetWeight(centerWeight) : centerWeight) +
           exchange->AdditionalWeight();
}

// The field changes first, so the center and then the subscribers already find the new status when
// they ask for it.
void DrifterController::SetStatus(DrifterCenterStatus next) {
    centerStatus = next;
    if (auto* center = DrifterCenterMechanic::Current()) center->OnDrifterStatus(*this, next);
    Message::Publish(DrifterStatusMessage{this, next});
}

void DrifterController::AppearInCenter(int stayTime) {
    if (centerStatus != DrifterCenterStatus::NotPresent) return;
    // Ends what still hangs on the previous visit, such as a dialogue that has not begun.
    visit.Renew();
    status.GetRelationship(Id()).everAppeared = true;
    // Kept until the departure, which compares it with the level at that time to report a rise.
    levelAtArrival = relationship.CurrentLevel();
    isExchanged = false;
    adsAvailable = DriftersLuck().Float() < config.adsChance;
    // Has to come before the status changes, so that whoever hears of the arrival finds the offer
    // drawn.
    exchange->RollRewards();
    SetStatus(DrifterCenterStatus::Arriving);
    SetStatus(DrifterCenterStatus::Present);
    staying.Renew();
    TimeSystem::Get().AddTimer(staying, static_cast<double>(stayTime), [this] { Leave(); });
}

void DrifterController::StartInteraction() {
    auto* tutorials = ServicesRegistry::Get<Tutorial>();
    const bool hasWelcome =
        config.tutorialType != AuxiliaryTutorialType::None && !ServicesRegistry::Get<IGameCycle>()->SkipScenarios();
    if (hasWelcome && tutorials && !tutorials->IsCompleted(config.tutorialType)) {
        // The welcome is already under way, so neither a second one nor the popup is opened.
        if (tutorials->IsScenarioRunning(config.tutorialType)) return;
        Entity* scenario = tutorials->CreateScenarioEntity(DimensionsUtility::GetDimension(DimensionName::GameTemp),
                                                           config.tutorial.value);
        if (scenario) {
            // Locked before the scenario starts, so that the end of the stay can't remove the
            // drifter in the middle of it. This method does not unlock: that takes a call of
            // SetInteractionLock(false). If no scenario could be created, trade opens at once.
            SetInteractionLock(true);
            (void)scenario->MainController()->Initialize();
            return;
        }
    }
    UiManager::Get().ShowUiElement(Screens::DrifterPopup, this);
}

void DrifterController::SetInteractionLock(bool isLocked) {
    isInteractionLock = isLocked;
    // Does nothing on locking. On unlocking, it completes a departure that fell due meanwhile; a
    // drifter who is still Present stays.
    LeaveUnlessLocked();
}

// The dialogue begins when the player is done with the rest. Until then the drifter waits.
void DrifterController::StartDialogue(Handle<const Dialogue> dialogue) {
    if (IAutoPilot::IsActive()) return;
    // Set at once and not when the dialogue begins, since the drifter may be told to leave while
    // it is still waiting for its turn.
    isDialogueLock = true;
    GameStatusBuilder().BuildAsObservable().Subscribe(visit, [this, dialogue] {
        const CancellationToken isHere(visit);
        SequenceSSM::CreateAndRun({std::make_shared<DialogueState>(dialogue), std::make_shared<WaitState>(1)},
                                  [this, isHere](IStackStateMachine&) {
                                      // The visit may have been ended by an unload while the
                                      // dialogue ran. The lock then belongs to a later visit, if
                                      // there is one, and must not be touched.
                                      if (isHere.IsCancelled()) return;
                                      isDialogueLock = false;
                                      LeaveUnlessLocked();
                                  });
    });
}

void DrifterController::OnExchangeCompleted() {
    // Must be set before Leave(), which reports the visit at once if no lock holds it.
    isExchanged = true;
    Leave();
}

void DrifterController::Leave() {
    // Drops the stay timer, so that after an exchange it doesn't make the drifter leave a second
    // time. The visit itself goes on, because a dialogue may still be due.
    staying.Renew();
    SetStatus(DrifterCenterStatus::Leaving);
    LeaveUnlessLocked();
}

void DrifterController::LeaveUnlessLocked() {
    if (centerStatus != DrifterCenterStatus::Leaving || isInteractionLock || isDialogueLock) return;
    // Arriving at level 1 and leaving at 2 counts as a rise. Without a relationship both are 0, so
    // it does not.
    const bool isLevelUp = isExchanged && levelAtArrival < relationship.CurrentLevel();
    Message::Publish(DrifterInteractionAnalyticsMessage(Id(), levelAtArrival, isExchanged, isLevelUp));
    SetStatus(DrifterCenterStatus::NotPresent);
}

// Skips Leaving and its report, and clears both locks, which would otherwise hold up the departure
// of the next visit.
void DrifterController::OnCenterUnload() {
    visit.Renew();
    staying.Renew();
    isInteractionLock = isDialogueLock = false;
    SetStatus(DrifterCenterStatus::NotPresent);
}

// ---- all of them ----

void DrifterMechanic::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    settings = e.GetStaticComponent<DrifterMechanicSettings>();
    // Without settings the mechanic is not registered as a service.
    if (!settings) return;
    auto& status = e.GetOrAddComponent<DrifterMechanicStatus>();
    for (const Handle<DrifterConfig>& config : settings->drifters) {
        if (config) drifters.push_back(std::make_shared<DrifterController>(*config, status));
    }
    ServicesRegistry::Register(UntilDisabled(e), *this);
}

DrifterController& DrifterMechanic::GetDrifter(DrifterId id) const {
    const auto found = std::ranges::find(drifters, id, &DrifterController::Id);
    if (found == drifters.end()) throw ArgumentError("id", NameOf(id));
    return **found;
}

// Each id in displayedDrifters needs a configured drifter, as GetDrifter throws for one that is
// missing.
std::vector<Handle<DrifterController>> DrifterMechanic::DisplayedDrifters() const {
    std::vector<Handle<DrifterController>> displayed;
    for (DrifterId id : settings->displayedDrifters) displayed.push_back(&GetDrifter(id));
    return displayed;
}

}  // namespace dawn
