/*
 * Registers the types of the merge board in one call: quests, the autopilot's step, content
 * configs, level data, and the service with its settings and saved parts.
 */
#include "framework/core/TypeAlias.h"
#include "game/merge/MergeAutopilot.h"
#include "game/merge/MergeRewards.h"
#include "game/merge/MergeTwoService.h"

namespace dawn {

// Declared here because its definition in MergeQuests.cpp has no header.
void RegisterMergeQuests(Types& types);

void RegisterMerge(Types& types) {
    RegisterMergeQuests(types);
    types.Add<PlayMergeBoard>();
    types.Add<ElementDataConfig>();
    types.Add<ConsumableElementDataConfig>();
    types.Add<SpawnerElementDataConfig>();
    types.Add<ElementGroupConfig>();
    types.Add<MergeTwoBubblesConfig>();
    types.Add<MergeTwoStoreConfig>();
    types.Add<ClientOrdersConfig>();
    types.Add<LevelConfig>();
    types.Add<MergeTwoItem>();
    RegisterLevelData(types);
    // Unlike the content types above, these four are registered with a number.
    types.Add<MergeTwoSettings>(35004);
    types.Add<MergeTwoStatus>(35009);
    types.Add<MergeEnergyStatus>(46210);
    types.Add<MergeTwoService>(35003);
}

}  // namespace dawn
