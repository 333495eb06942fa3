#pragma once

#include "game/merge/LevelConfig.h"
#include "game/merge/StorageAndStore.h"

namespace dawn {

class TileModel {
public:
    dawn::Cell Position() const { return position; }
    TileState State() const { return state; }
    void SetState(TileState value);
    const ElementPtr& Element() const { return element; }
    void SetElement(ElementPtr value);

private:
    friend class LevelModel;
    void UpdateReachedGrades() const;

    LevelModel* level = nullptr;
    dawn::Cell position;
    TileState state = TileState::Open;
    ElementPtr element;
};

// All that lies on the merge board, in its storage, in its store, and waits to come onto it. MergeBoard.h has the
// moves.
class LevelModel {
public:
    // Begins as the level was saved, or as a new one where there is no data.
    LevelModel(const LevelConfig& config, const LevelData* data);

    int Width() const { return config.Width(); }
    int Height() const { return config.Height(); }
    bool IsValid(Cell cell) const { return cell.x >= 0 && cell.x < Width() && cell.y >= 0 && cell.y < Height(); }
    TileModel& operator[](Cell cell) { return tiles[static_cast<size_t>(cell.x * Height() + cell.y)]; }
    // All tiles, column by column, each from below.
    std::vector<TileModel>& Tiles() { return tiles; }

    const std::vector<std::unique_ptr<ElementGroupModel>>& Groups() const { return groups; }
    ElementGroupModel* FindGroup(ElementGroupUid id) const;
    // Gives none for a thing that the level doesn't have.
    ElementModel* GetElementModel(const ElementInfoConfig& info) const;
    // Finds what was saved, or the best of its group that there is by now. None without the group, and the log says so.
    ElementModel* GetElementModel(const ElementData& data) const;
    template <class Visit>
    void ForEachModel(Visit visit) const {
        for (const auto& group : groups) {
            for (const auto& model : group->Elements()) visit(*model);
        }
    }
    const MergeTwoBubblesConfig& BubblesConfig() const { return *config.bubbles; }

    // ---- what was earned, and is not on the board yet ----

    const ObservableMap<ElementModel*, int>& Rewards() const { return rewards; }
    void AddReward(ElementModel* model, int count = 1);
    void SpendReward(ElementModel* model);
    int GetRewardsCount(ElementModel* model) const { return rewards.GetOr(model, 0); }
    // The next reward, and how many wait in all.
    std::pair<ElementModel*, int> GetCurrentReward() const;
    void RemoveAllFromRewards(const std::vector<ElementModel*>& models);

    // ---- on the board ----

    // Removes all such things while the board is not seen: it shows that when it is opened next.
    void RemoveFromTiles(ElementModel* model);
    void RemoveAllFromTiles(bool includeBlocked, const std::vector<ElementModel*>& models);
    // Swaps what lies on two open tiles. Nothing comes and nothing goes.
    void Swap(Cell one, Cell other);
    // Counts the things on open tiles, spawners aside.
    const Property<int>& AvailableInstancesCountForTutorial() const { return availableForTutorial; }

    StorageModel& Storage() { return *storage; }
    StoreModel& Store() { return *store; }

    LevelData ToData();

private:
    friend class TileModel;
    bool CanUse(const LevelData* data) const;
    void FillTile(TileModel& tile, const TileData* data);
    void Count(const ElementPtr& element, bool isThere);

    const LevelConfig& config;
    std::vector<std::unique_ptr<ElementGroupModel>> groups;
    std::vector<TileModel> tiles;
    ObservableMap<ElementModel*, int> rewards;
    Property<int> availableForTutorial{0};
    std::unique_ptr<StorageModel> storage;
    std::unique_ptr<StoreModel> store;
};

}  // namespace dawn
