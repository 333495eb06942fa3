#pragma once

#include "engine/scene/SceneObject.h"
#include "game/merge/LevelModel.h"

namespace dawn {

class MergeTwoEnergy;

// How something new comes onto the board.
enum class SpawnType { Default, FromMerge, FromStorage };

// The moves. They change the model at once and tell whoever shows it; nothing waits for what one sees.
//
//     board.Drop(from, to);        // a merge, a move, a swap, or back to where it was
//     board.Use(cell, energy);     // what a spawner or an elixir is for
class MergeBoard {
public:
    explicit MergeBoard(LevelModel& level);

    // ---- where ----

    bool IsFree(Cell cell) const;
    // Looks for a free tile in ever wider rings around the origin.
    std::optional<Cell> GetNearestFreeTile(Cell origin, bool includeOrigin) const;
    Cell Middle() const { return {level.Width() / 2, level.Height() / 2}; }

    // ---- dragging ----

    bool CanMerge(Cell one, Cell other) const;
    // What would come of merging the two; none when they don't go together.
    ElementModel* MergeResult(Cell one, Cell other) const;
    enum class DropResult { Merged, Moved, Returned };
    DropResult Drop(Cell from, Cell to);
    // Finds two things that could be merged, rather those that free a tile.
    std::optional<std::pair<Cell, Cell>> FindPossibleMerge() const;

    // ---- tapping ----

    enum class UseResult { Nothing, NoEnergy, BoardFull, Spawned, SpawnedRare, Consumed };
    UseResult Use(Cell cell, MergeTwoEnergy& energy);
    // Removes the thing, and pays what it is worth, if anything.
    bool Sell(Cell cell, SceneObject* sender = nullptr);

    // ---- coming and going ----

    bool IsThere(const ElementModelInstance& element) const;
    // Puts a reward onto the free tile nearest to the middle. False when the board is full.
    bool TakeReward(ElementModel& model, SceneObject* from = nullptr);
    bool TakeFromStorage(StorageModel::Slot& slot, SceneObject* from = nullptr);
    bool Store(ElementPtr element);
    bool CanStore(const ElementModelInstance& element) const;
    // Pays the client and gives him what he asked for: the things fly to `goals`, one for each.
    bool CompleteOrder(class OrdersChainModel& client, SceneObject* sender = nullptr,
                       const std::vector<SceneObject*>& goals = {});
    // Removes the thing only if it still lies on the board.
    bool Remove(ElementPtr element, bool withEffect, SceneObject* to = nullptr);

    // ---- for whoever shows it ----

    struct Placed {
        ElementPtr element;
        SpawnType type = SpawnType::Default;
        std::optional<Cell> fromCell;  // with neither of these, it appears in its place
        Handle<SceneObject> fromObject;
    };
    struct Removed {
        ElementPtr element;
        bool withEffect = false;
        Handle<SceneObject> to;
    };
    Stream<Placed> OnPlaced() const { return placed.Stream(); }
    Stream<Removed> OnRemoved() const { return removed.Stream(); }
    Stream<Cell> OnTileChanged() const { return tileChanged.Stream(); }

private:
    void Merge(Cell first, Cell second, ElementModel& result);
    void Place(Cell cell, Placed what);
    bool PlaceNear(Cell origin, ElementPtr element);
    bool PlaceInTheMiddle(ElementModel& model, SpawnType type, SceneObject* from);
    void OpenTiles(Cell merged);
    void SpawnBonus(ElementModel& result, Cell near);
    void FollowBubble(const ElementPtr& element);
    void EndBubble(BubbleModelInstance& bubble, ElementModel* left);

    LevelModel& level;
    Subject<Placed> placed;
    Subject<Removed> removed;
    Subject<Cell> tileChanged;
    Lifetime life;
};

}  // namespace dawn
