/*
 * Picks and makes moves on the merge board by fixed rules, up to eight in one call of Perform. For
 * each move a new Hand is built, which first collects what the buildings cost and then tries its
 * kinds of move in turn until one succeeds. Nothing is remembered between moves, so each choice
 * rests on the level as the last move left it. Hand reads the level directly but changes it only
 * through the board's calls.
 */
#include "game/merge/MergeAutopilot.h"

#include <algorithm>

#include "game/merge/MergeRewards.h"
#include "game/merge/MergeTwoService.h"
#include "game/modules/Center.h"
#include "game/modules/Module.h"

namespace dawn {

namespace {

// Things of the board that the next levels of the city's buildings cost.
std::vector<const ElementModel*> ToolsForBuildings() {
    std::vector<const ElementModel*> tools;
    for (const ModuleController* module : ICenter::Current()->Modules()) {
        // A building at its top level or under construction adds nothing to the list, so nothing
        // is kept back for it.
        if (module->IsMaxLevel() || module->IsConstructing()) continue;
        const CurrencyInstance cost = module->ConstructionCost();
        for (const auto& part : cost.Currencies()) {
            if (const auto* tool = dynamic_cast<const MergeTwoCurrencyInstance*>(part.get()))
                tools.push_back(tool->Model());
        }
    }
    return tools;
}

// Orders first, then what makes room, then what fills it again.
class Hand {
public:
    explicit Hand(MergeTwoService& service) : service(service), level(service.Level()), board(service.Board()) {}

    // The || stops at the first kind that succeeds: spawners are tapped only after delivering,
    // taking and merging have failed, and selling is the last resort.
    bool Move() { return GiveToClients() || TakeWhatCame() || Merge() || Open(true) || Open(false) || MakeRoom(); }

private:
    bool GiveToClients() {
        return std::ranges::any_of(service.ClientOrders()->Chains(),
                                   [this](const auto& client) { return board.CompleteOrder(*client); });
    }
    bool TakeWhatCame() {
        ElementModel* next = level.GetCurrentReward().first;
        return next && board.TakeReward(*next);
    }
    // What somebody waits for is kept, unless there is more of it.
    int Wanted(const ElementModel& model) const {
        // The comparison adds 1 at most, however many buildings cost the thing: a goalTargetCount
        // of 2 and three such buildings give 3.
        return model.goalTargetCount + (std::ranges::count(tools, &model) > 0);
    }
    bool IsKept(const ElementModel& model) const {
        // Merging two alike uses up both, hence the + 1: with Wanted at 1, two available things
        // are kept, while from three a merge still leaves one.
        return Wanted(model) > 0 && model.CountAvailable() <= Wanted(model) + 1;
    }

    bool Merge() {
        for (const TileModel& from : level.Tiles()) {
            if (from.State() != TileState::Open || !from.Element() || IsKept(from.Element()->Model())) continue;
            // Blocked partners are tried first, because a merge onto a blocked tile also opens it.
            for (const TileState wanted : {TileState::Blocked, TileState::Open}) {
                for (const TileModel& to : level.Tiles()) {
                    if (to.State() == wanted && board.CanMerge(from.Position(), to.Position())) {
                        return board.Drop(from.Position(), to.Position()) == MergeBoard::DropResult::Merged;
                    }
                }
            }
        }
        return false;
    }
    // A building waits for something that grows from what it gives.
    bool IsAwaited(const ElementModel& spawner) const {
        return std::ranges::any_of(tools, [&spawner](const ElementModel* tool) {
            return tool && tool->CountAvailable() == 0 &&
                   std::ranges::count(tool->Sources(), &spawner, &Handle<ElementModel>::Get) > 0;
        });
    }
    bool Open(bool onlyAwaited) {
        for (const TileModel& tile : level.Tiles()) {
            if (onlyAwaited && !(tile.Element() && IsAwaited(tile.Element()->Model()))) continue;
            using enum MergeBoard::UseResult;
            const auto result = board.Use(tile.Position(), *service.Energy());
            // The other results go on to the next tile, where a spawner may need no energy or a
            // consumable may lie.
            if (result == Spawned || result == SpawnedRare || result == Consumed) return true;
        }
        return false;
    }
    // What nothing grows from any more goes, but for one of its kind, and then the least of all.
    bool MakeRoom() {
        if (board.GetNearestFreeTile(board.Middle(), true)) return false;
        const TileModel* least = nullptr;
        bool isSold = false;
        for (const TileModel& tile : level.Tiles()) {
            if (tile.State() != TileState::Open || !tile.Element() || !tile.Element()->Model().CanSell()) continue;
            const ElementModel& model = tile.Element()->Model();
            // Sells at once and counts afresh for the next tile, so with Wanted at 0 a kind is
            // sold only while more than one is available.
            if (model.IsMaxGrade() && model.CountAvailable() > Wanted(model) + 1) {
                isSold |= board.Sell(tile.Position());
                continue;
            }
            if (Wanted(model) > 0) continue;
            // The strict < keeps the first tile found among equal grades.
            if (!least || model.Grade() < least->Element()->Model().Grade()) least = &tile;
        }
        return isSold || (least && board.Sell(least->Position()));
    }

    MergeTwoService& service;
    LevelModel& level;
    MergeBoard& board;
    const std::vector<const ElementModel*> tools = ToolsForBuildings();
};

}  // namespace

AutopilotActionResult PlayMergeBoardState::Perform() {
    constexpr int Moves = 8;  // that a person makes in the time of one tick
    auto* service = MergeTwoService::Get();
    // Energy and the centre are dereferenced in Hand without another check, so both must exist
    // before the first move.
    if (!service || !ICenter::Current() || !service->Energy() || !service->IsUnlocked())
        return AutopilotActionResult::Fail();
    int made = 0;
    while (made < Moves && Hand(*service).Move()) ++made;
    return {made > 0};
}

}  // namespace dawn
