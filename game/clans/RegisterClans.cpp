/*
 * Hands the clan types to the registry, some under a number and some without, and defines a
 * scenario trigger that listens to the player's clan role while a scenario step has it enabled.
 */
#include "framework/core/TypeAlias.h"
#include "framework/scenarios/ScenarioStep.h"
#include "game/clans/ClanAutopilot.h"
#include "game/clans/ClanChat.h"
#include "game/clans/ClanController.h"
#include "game/clans/ClanRaid.h"
#include "game/clans/ClanSupport.h"

namespace dawn {

// Fires when the player is in a clan.
struct InClanTrigger : ScenarioTrigger {
    void OnEnable(Entity*) override {
        const ClanController* clan = ClanController::Get();
        if (!clan) return;
        // Each role that arrives and is not None invokes the trigger, so a change from Member to
        // another rank in the clan does so too.
        clan->Role().Subscribe(enabled, [this](EClanRole role) {
            if (role != EClanRole::None) InvokeOnTrigger();
        });
    }
};

// The numbers are distinct but not in order, 45011 stands before 45010, so look through the whole
// list before choosing a new one.
void RegisterClans(Types& types) {
    types.Add<InClanTrigger>();
    types.Add<ClanController>(45005);
    types.Add<ClanSettings>(45006);
    types.Add<ClanStatus>(45007);

    types.Add<ClanEventsController>(45008);
    types.Add<ClanEventsStatus>(45009);
    types.Add<ClanEventsSettings>(45011);
    types.Add<ClanEventSettings>();
    types.Add<ConsumablesClanEventSettings>();
    types.Add<ClashRaidsClanEventSettings>();
    types.Add<RaidClanEventSettings>();
    types.Add<RaidStageDescription>();
    types.Add<MergeTwoClanEvent>(45010);
    types.Add<GemsClanEvent>(45012);
    types.Add<GamblingClanEvent>(45013);
    types.Add<ConsumablesClanEvent>(45025);
    types.Add<ClashRaidsClanEvent>(45026);
    types.Add<RaidClanEvent>(45506);

    types.Add<ClanRaidController>(45507);
    types.Add<ClanRaidStatus>(45508, "ClanRaidEventStatus");

    types.Add<ClanSupportController>(45504);
    types.Add<ClanSupportSettings>(45503);
    types.Add<ClanSupportStatus>(45505);

    types.Add<LiveInClan>();

    types.Add<ClanChatController>(45016);
    types.Add<ClanChatSettings>(45017);
    types.Add<ClanChatStatus>(45018);
}

}  // namespace dawn
