/*
 * Runs the merge board beside the city. SetEntity finds the settings and the saved parts,
 * Initialize builds the level and the board from them and starts listening to the board's
 * messages, and Activate adds energy and clients in a regular city. Deactivate takes those two
 * away again, and Disable also drops the board and the level. Saving pulls the live level back
 * into MergeTwoStatus through its update callback, while energy is kept as the moment when the
 * next point is due. MergeTwoEnergy watches the currency and runs the timer that refills it.
 */
#include "game/merge/MergeTwoService.h"

#include <cmath>

#include "engine/frame/Frame.h"
#include "framework/core/MessageService.h"
#include "framework/core/SavedNumbers.h"
#include "framework/saves/AllSavesController.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/time/SavedMoments.h"
#include "framework/time/TimeSystem.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/popups/Notifications.h"
#include "game/city/CenterOfflineController.h"
#include "game/inventory/InventoryService.h"
#include "game/merge/MergeMessages.h"
#include "game/merge/MergeRewards.h"
#include "game/merge/MergeScreenIds.h"

namespace dawn {

#define MERGE_TWO_SERVICE_TUTORIALS(X) X(C1_MergeTwo, 17)
MORE_NAMES(AuxiliaryTutorialType, Tutorials, MERGE_TWO_SERVICE_TUTORIALS)

// ---- settings and status ----

void MergeTwoSettings::Describe(Fields& fields) {
    FIELDS(config, maxEnergy);
    // CalculateOffline divides by this time, so it must not be zero.
    FIELD(energyRestoreTime, AtLeast(1));
    FIELDS(lockedText);
}

void MergeTwoStatus::Save(SaveStream& s) {
    // Turns the live level into fresh data before writing; levelData would otherwise be out of
    // date.
    if (!s.IsLoading() && update) update(*this);
    if (!levelData) levelData = std::make_unique<LevelData>();
    s.Object(*levelData);
    if (s.Since(1800)) {
        s(sessionCount, energyTimeLeft);
        s.Dictionary(clientProgress);
    }
    if (s.Since(2100)) s(activeClients);
    if (s.Since(2600)) s(mergesCount);
    // A limit of one billion leaves the int plenty of room for further merges.
    if (s.IsLoading()) LimitSaved(mergesCount, 0, 1'000'000'000);
}

// ---- energy ----

MergeTwoEnergy::MergeTwoEnergy(int maxCount, float restoreTime, float remainingTime)
    : maxCount(maxCount), restoreTime(restoreTime), remainingTime(remainingTime) {
    Count().Subscribe(life, [this](BigNumber amount) { Follow(amount); });
}

const Property<BigNumber>& MergeTwoEnergy::Count() const { return Data(Currency::MergeTwoEnergy)->Amount(); }

void MergeTwoEnergy::Follow(BigNumber amount) {
    if (amount >= maxCount) {
        restoring.Renew();
        // A running timer stays as it is, so spending more energy doesn't lengthen the wait.
        restoreTimer = nullptr;
    } else if (!restoreTimer) {
        restoreTimer = TimeSystem::Get().AddTimer(restoring, remainingTime, [this] {
            // Add changes the count that Follow listens to, and Follow starts the next timer only
            // if none is set. So both fields have to be ready before it: the wait that just ended
            // may have been a shorter remainder, and the next one takes the full time.
            restoreTimer = nullptr;
            remainingTime = restoreTime;
            Add(1);
        });
    }
}

void MergeTwoEnergy::Add(int count) { Data(Currency::MergeTwoEnergy)->Add(count, CurrencyAddContext::Ignore()); }
void MergeTwoEnergy::SpendOne() {
    if (!IsEmpty()) Data(Currency::MergeTwoEnergy)->TrySpend(1, CurrencySpendContext::Ignore());
}

// Example with 120 seconds for each point, 50 left and 300 away: the first point comes after 50,
// the remaining 250 hold two more, and 10 seconds of the next wait have passed. The result is 3
// points and 110 seconds. An absence of exactly 50 gives 1 point and the full 120.
std::pair<int, float> MergeTwoEnergy::CalculateOffline(float offline, float restoreTime, float timeLeft) {
    if (offline < timeLeft) return {0, timeLeft - offline};
    const float rest = offline - timeLeft;
    return {static_cast<int>(rest / restoreTime) + 1, restoreTime - std::fmod(rest, restoreTime)};
}

// ---- coming and going ----

void MergeTwoService::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    settings = e.GetStaticComponent<MergeTwoSettings>();
    status = &e.GetOrAddComponent<MergeTwoStatus>();
    energyStatus = &e.GetOrAddComponent<MergeEnergyStatus>();
    // Registered apart from the service itself, so merges can be asked for even where Initialize
    // makes no board.
    ServicesRegistry::Register<IMergeCounter>(UntilDisabled(e), *this);
}

Task<bool> MergeTwoService::Initialize(CancellationToken) {
    // Without a configured level the service is not registered, and callers that check Get() go
    // without a board.
    if (!settings || !settings->config) return Task<bool>::From(true);
    // The saved time may come from settings with a longer restore time.
    LimitSaved(status->energyTimeLeft, 0, settings->energyRestoreTime);
    level = std::make_unique<LevelModel>(*settings->config, status->levelData.get());
    board = std::make_unique<MergeBoard>(*level);
    // Captures this and reads the level, so Disable has to clear it before the level goes.
    status->update = [this](MergeTwoStatus& saved) { saved.levelData = std::make_unique<LevelData>(level->ToData()); };
    Message::Receive<BeforeSaveMessage>().Subscribe(life, [this] { RememberEnergy(); });
    ListRewards();
    ServicesRegistry::Register<MergeTwoService>(life, *this);
    Message::Receive<MergeTwoElementMergedMessage>().Subscribe(life, [this](const auto& message) {
        ++visit.merges;
        ++status->mergesCount;
        merged.Emit();
        if (const ElementModel* made = message.resultElement)
            Message::Publish(AnalyticsEvent("merger_merge", {{"chain_id", NameOf(made->Group().ID())},
                                                             {"element_number", made->Grade()},
                                                             {"merged_element_type", NameOf(made->Type())}}));
    });
    Message::Receive<MergeTwoElementSpawnedMessage>().Subscribe(life, [this](const auto& spawned) {
        const ElementGroupUid group = spawned.spawner->Group().ID();
        // The comparison adds 0 or 1. It counts by the spawner's group, before the check for an
        // element below, which holds back only the analytics event.
        visit.spawnedSeeds += group == ElementGroupUid::SeedsContainer;
        visit.spawnedTools += group == ElementGroupUid::Toolbox;
        if (!spawned.element) return;
        Message::Publish(AnalyticsEvent("merger_spawn", {{"spawner_chain_id", NameOf(group)},
                                                         {"spawner_element_number", spawned.spawner->Grade()},
                                                         {"chain_id", NameOf(spawned.element->Group().ID())},
                                                         {"element_number", spawned.element->Grade()}}));
    });
    Message::Receive<MergeTwoGrantClientRewardMessage>().Subscribe(life, [this] { ++visit.ordersCompleted; });
    return Task<bool>::From(true);
}

// Lists the rewards that wait in the inventory, each kind once.
void MergeTwoService::ListRewards() {
    auto* inventory = InventoryService::Get();
    if (!inventory) return;
    const auto list = [this, inventory](ElementModel* element) {
        inventory->Register(life, std::make_shared<MergeTwoInventoryItem>(*element));
    };
    for (const auto& [element, count] : level->Rewards().Entries()) list(element);
    // The lambda is copied into the subscription, because the local one ends with this function.
    level->Rewards().Added().Subscribe(life, [list](const MapItem<ElementModel*, int>& added) { list(added.key); });
}

void MergeTwoService::Disable() {
    // Must come first: it still needs the level and the energy. Renewing life then ends the
    // subscriptions that use them, and the board goes before the level it was built on.
    Deactivate();
    life.Renew();
    status->update = nullptr;
    board.reset();
    level.reset();
}

void MergeTwoService::Activate() {
    const ICenter* center = ICenter::Current();
    // A center with an event id gets neither energy nor clients, and the level stays loaded
    // without them.
    if (!level || !center || center->EventId()) return;
    RestoreEnergy(*center);
    AddMustHaveElements(center->Farthest().Number());
    clientOrders = std::make_unique<ClientOrdersModel>(*settings->config, *level, *status);
    // Reads clientOrders whenever the store asks, so Deactivate clears this callback before it
    // drops the clients.
    level->Store().goals = [this] { return clientOrders->GetGoalElements(); };
}

// Energy comes back wherever the player is, for as long as the city would pay him for his absence.
void MergeTwoService::RestoreEnergy(const ICenter& center) {
    const auto* offline = center.CenterEntity().GetExistingController<CenterOfflineController>();
    const DateTime now = TimeSystem::Get().DateTimeNow();
    DateTime& next = energyStatus->next;
    // No moment has been saved yet, so it is worked out from the older time left, less the last
    // absence.
    if (next == DateTime())
        next = now + TimeSpan::FromSeconds(status->energyTimeLeft - (offline ? offline->LastOfflineTime() : 0));
    LimitDue(next, TimeSpan::FromSeconds(settings->energyRestoreTime));
    // Positive once the point was due, negative while it is still ahead. With 120 seconds for each
    // point and a moment 300 seconds ago, 3 points are back and the next takes 60 seconds. With a
    // moment 40 seconds ahead nothing is back and 40 seconds are left.
    const auto late = static_cast<float>((now - next).TotalSeconds());
    const float counts = offline ? std::min(late, offline->OfflineLimit()) : late;
    const auto [restored, timeLeft] =
        MergeTwoEnergy::CalculateOffline(std::max(counts, 0.0f), settings->energyRestoreTime, std::max(-late, 0.0f));
    const int amount = Data(Currency::MergeTwoEnergy)->Amount().Get().AsInt(), cap = settings->maxEnergy;
    energy = std::make_unique<MergeTwoEnergy>(cap, settings->energyRestoreTime, amount < cap ? timeLeft : 0);
    // Fills up to the cap and no further: 48 of 50 with 5 restored gets 2. An amount above the cap
    // is left alone.
    if (amount < cap) energy->Add(std::min(restored, cap - amount));
}

void MergeTwoService::RememberEnergy() {
    // While no timer runs, TimeLeft is zero and the moment saved is now.
    if (energy) energyStatus->next = TimeSystem::Get().DateTimeNow() + energy->TimeLeft();
}

void MergeTwoService::Deactivate() {
    // Energy marks the service as active. Without it there is nothing to take down, so Disable may
    // call this after an earlier Deactivate.
    if (!energy) return;
    RememberEnergy();
    level->Store().goals = nullptr;
    clientOrders.reset();
    energy.reset();
}

// ---- what the player must have ----

bool MergeTwoService::IsHeld(const MustHaveElementConfig& needed, ElementModel& element) const {
    if (level->Storage().CountOf(element) > 0) return true;
    for (const auto& model : element.Group().Elements()) {
        // With allowNextGrades a thing of grade 3 stands in for a needed one of grade 2; without
        // it just the needed element counts. Waiting rewards and available instances are both
        // looked at.
        const bool counts = model.get() == &element || (needed.allowNextGrades && model->Grade() > element.Grade());
        if (counts && (level->GetRewardsCount(model.get()) > 0 || !model->AvailableInstances().IsEmpty())) return true;
    }
    return false;
}

// Adds a needed thing that is not there, in place of what else there is of its group.
void MergeTwoService::AddMustHaveElements(int centerNumber) {
    for (const MustHaveElementConfig& needed : settings->config->mustHaveElements) {
        ElementModel* element = level->GetElementModel(needed.element);
        if (!element || centerNumber < needed.minCenterNumber || IsHeld(needed, *element)) continue;
        std::vector<ElementModel*> group;
        for (const auto& model : element->Group().Elements()) group.push_back(model.get());
        // The group includes the needed element itself, so clearing has to come before the new
        // reward is added, or it would be removed too.
        level->RemoveAllFromRewards(group);
        level->RemoveAllFromTiles(true, group);
        level->AddReward(element);
    }
}

// ---- visits ----

bool MergeTwoService::IsUnlocked() const {
    // The board stays locked only in the player's first city, and only if that city has the
    // tutorial scenario and it isn't completed. Without a center, or in an event, it counts as
    // unlocked.
    const ICenter* center = ICenter::Current();
    const auto* tutorial = ServicesRegistry::Get<Tutorial>();
    return !center || center->EventId() || center->Farthest().Index() > 0 ||
           !HasScenario(center->CenterEntity(), Tutorials::C1_MergeTwo) ||
           (tutorial && tutorial->IsCompleted(Tutorials::C1_MergeTwo));
}

void MergeTwoService::OpenMergeScreen(const std::string& context) {
    if (!energy) return;
    if (IsUnlocked()) {
        UiManager::Get().ShowUiElement(Screens::MergeTwoScreen);
        Message::Publish(MergerEnterAnalyticMessage(context));
    } else if (!ServicesRegistry::Get<Tutorial>()->IsScenarioRunning(Tutorials::C1_MergeTwo)) {
        ShowWarning(settings->lockedText.Localize());
    }
}

void MergeTwoService::BeginVisit() {
    ++status->sessionCount;
    // Replaces all counters at once: those not named here start at zero. Unlike them, sessionCount
    // is saved.
    visit = {.since = Frame::Get().UnscaledTime()};
}

}  // namespace dawn
