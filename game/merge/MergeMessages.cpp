/*
 * Fills in what analytics hear when a visit to the board begins and ends. The merge and spawn
 * counts are copied when the exit message is made, while the rest is read from the service when
 * the parameters are filled in, so the service has to be registered at both moments.
 */
#include "game/merge/MergeMessages.h"

#include <algorithm>

#include "engine/frame/Frame.h"
#include "game/merge/MergeTwoService.h"

namespace dawn {

static std::string EnergyText(const MergeTwoService& service) {
    // Energy is there only while the service is active in a regular city; without it the text is
    // "0".
    return service.Energy() ? service.Energy()->Count().Get().ToString() : "0";
}

void MergerEnterAnalyticMessage::FillInParameters(EventParameters& parameters) const {
    const auto& service = *MergeTwoService::Get();
    parameters.Add("context", context.empty() ? "default" : context);
    parameters.Add("session_index", service.SessionIndex());
    parameters.Add("energy", EnergyText(service));
}

MergerExitAnalyticMessage::MergerExitAnalyticMessage(std::string context) : MergerAnalyticMessage(std::move(context)) {
    const auto& visit = MergeTwoService::Get()->Visit();
    // Copied now, since BeginVisit sets these counters back to zero.
    mergeCount = visit.merges;
    spawnSeeds = visit.spawnedSeeds;
    spawnTools = visit.spawnedTools;
}

void MergerExitAnalyticMessage::FillInParameters(EventParameters& parameters) const {
    auto& service = *MergeTwoService::Get();
    const auto& tiles = service.Level().Tiles();
    // Free means both open and empty: a tile in another state is no item slot, even with nothing
    // on it.
    const auto free = std::ranges::count_if(
        tiles, [](const TileModel& tile) { return tile.State() == TileState::Open && !tile.Element(); });
    parameters.Add("context", context.empty() ? "default" : context);
    parameters.Add("merge_count", mergeCount);
    parameters.Add("spawn_count_seeds", spawnSeeds);
    parameters.Add("spawn_count_tools", spawnTools);
    parameters.Add("session_index", service.SessionIndex());
    parameters.Add("energy", EnergyText(service));
    parameters.Add("orders_completed", service.Visit().ordersCompleted);
    parameters.Add("paytime", static_cast<int>(Frame::Get().UnscaledTime() - service.Visit().since));
    parameters.Add("item_slots", static_cast<int>(free));
}

}  // namespace dawn
