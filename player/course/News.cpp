/*
 * Notices what is new in the running game and remembers it by its text. Two ways lead to Tell: the
 * messages that Listen subscribes to, for moments that pass, and the state that Look reads, for
 * what lasts. `known` is kept over all visits, so each text is news once, while Take empties
 * `fresh`. The subscriptions hang on `visit`, so Listen has to be called again after EndVisit.
 */
#include "player/course/News.h"

#include "engine/content/Assets.h"
#include "engine/text/Format.h"
#include "framework/autopilot/AutopilotPlayer.h"
#include "framework/entities/EntityBuilder.h"
#include "framework/scenarios/ScenarioData.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/drifters/Drifters.h"
#include "game/events/BaseEventController.h"
#include "game/merge/MergeTwoService.h"
#include "game/modules/Module.h"
#include "game/modules/Places.h"
#include "game/narrative/NarrativeModule.h"
#include "game/quests/QuestLists.h"
#include "game/truck/TravelTruck.h"

namespace dawn {

void News::Tell(const std::string& what) {
    // The text alone decides: two things with the same name count as one.
    if (known.insert(what).second) fresh.emplace_back(clock(), what);
}

void News::Listen() {
    Message::Receive<ScenarioCompletedMessage>().Subscribe(visit, [this](const ScenarioCompletedMessage& told) {
        if (const auto* blueprint = Assets::Get().Find<EntityBuilder>(told.blueprint))
            Tell("\"" + blueprint->Name() + "\"");
    });
    Message::Receive<AutopilotActedMessage>().Subscribe(
        visit, [this](const AutopilotActedMessage& acted) { Tell(acted.what); });
    Message::Receive<QuestClaimedMessage>().Subscribe(visit, [this](const QuestClaimedMessage& claimed) {
        // The cast gives null for quests of other lists, and they are passed over.
        const bool isSurprise = dynamic_cast<const HiddenListQuestProvider*>(&claimed.quest->Parent());
        if (isSurprise) Tell("the surprise " + claimed.quest->Info().Name());
    });
    Message::Receive<DrifterStatusMessage>().Subscribe(visit, [this](const DrifterStatusMessage& message) {
        if (message.status == DrifterCenterStatus::Present) Tell(message.drifter->Config().drifterName.Localize());
    });
}

void News::Look() {
    const ICenter* city = ICenter::Current();
    // In a city with an event id nothing is told at all, neither its buildings nor the truck,
    // cards, clients and events further down.
    if (!city || city->EventId()) return;
    for (const ModuleController* module : city->Modules()) {
        if (!module->IsBuilt()) continue;
        // With the level in the text each new level is news again; other buildings are told once.
        const bool hasChapters =
            module->RefContext() == Places::Module_Main || dynamic_cast<const NarrativeModuleController*>(module);
        // The first city goes unnamed; the same building in city 2 ends in " of city 2" and so is
        // new.
        Tell(module->Name() + (hasChapters ? Format(" {0}", module->Level().Get()) : "") +
             (city->Number() > 1 ? Format(" of city {0}", city->Number()) : ""));
    }
    if (const auto* truck = CenterTravelTruckController::Current(); truck && truck->Level() > 0)
        Tell(Format("a part for the truck ({0})", truck->VisualLevel()));
    for (const CharacterCard* card :
         ServicesRegistry::Get<CharacterCardCollectionController>()->GetSortedUnlockedCards())
        Tell(card->Config().name.Localize());
    if (auto* merging = MergeTwoService::Get(); merging && merging->IsUnlocked() && merging->ClientOrders()) {
        for (const auto& client : merging->ClientOrders()->Chains()) {
            if (client->IsActive()) Tell(Format("{0} at the merge board", client->Uid()));
        }
    }
    for (const BaseEventController* event : BaseEventController::All()) {
        if (event->IsVisible() && event->IsActive() && !event->IsLocked()) Tell(event->Name());
    }
}

}  // namespace dawn
