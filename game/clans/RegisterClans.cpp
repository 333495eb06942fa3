#include "framework/core/TypeAliases.h"
#include "game/clans/ClanAutopilot.h"
#include "game/clans/ClanChat.h"
#include "game/clans/ClanController.h"
#include "game/clans/ClanRaid.h"
#include "game/clans/ClanSupport.h"

namespace dawn {

void RegisterClans(Types& types) {
    types.Add<ClanController>(TypeAlias::ClanController);
    types.Add<ClanSettings>(TypeAlias::ClanSettings);
    types.Add<ClanStatus>(TypeAlias::ClanStatus);

    types.Add<ClanEventsController>(TypeAlias::ClanEventsController);
    types.Add<ClanEventsStatus>(TypeAlias::ClanEventsStatus);
    types.Add<ClanEventsSettings>(TypeAlias::ClanEventsSettings);
    types.Add<ClanEventSettings>();
    types.Add<ConsumablesClanEventSettings>();
    types.Add<ClashRaidsClanEventSettings>();
    types.Add<RaidClanEventSettings>();
    types.Add<RaidStageDescription>();
    types.Add<MergeTwoClanEvent>(TypeAlias::MergeTwoClanEvent);
    types.Add<GemsClanEvent>(TypeAlias::GemsClanEvent);
    types.Add<GamblingClanEvent>(TypeAlias::GamblingClanEvent);
    types.Add<ConsumablesClanEvent>(TypeAlias::ConsumablesClanEvent);
    types.Add<ClashRaidsClanEvent>(TypeAlias::ClashRaidsClanEvent);
    types.Add<RaidClanEvent>(TypeAlias::RaidClanEvent);

    types.Add<ClanRaidController>(TypeAlias::ClanRaidController);
    types.Add<ClanRaidStatus>(TypeAlias::ClanRaidEventStatus);

    types.Add<ClanSupportController>(TypeAlias::ClanSupportController);
    types.Add<ClanSupportSettings>(TypeAlias::ClanSupportSettings);
    types.Add<ClanSupportStatus>(TypeAlias::ClanSupportStatus);

    types.Add<LiveInClan>();

    types.Add<ClanChatController>(TypeAlias::ClanChatController);
    types.Add<ClanChatSettings>(TypeAlias::ClanChatSettings);
    types.Add<ClanChatStatus>(TypeAlias::ClanChatStatus);
}

}  // namespace dawn
