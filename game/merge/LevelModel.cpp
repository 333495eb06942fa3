/*
 * Keeps the living board: the models of each group, the tiles, the waiting rewards, the storage
 * and the store. The constructor builds them in that order from the config and, if there is one, a
 * save, since tiles and rewards look up models made before; ToData goes the other way. SetState
 * and SetElement keep each model's list of available things and the count for the tutorial in step
 * with the open tiles. Swap goes round them.
 */
#include "game/merge/LevelModel.h"

#include <algorithm>

#include "engine/base/Log.h"

namespace dawn {

// ---- tiles ----

void TileModel::SetState(TileState value) {
    const bool wasOpen = state == TileState::Open, isOpen = value == TileState::Open;
    state = value;
    // Only things on open tiles are counted, so a change from Closed to Blocked leaves the lists
    // alone.
    if (element && wasOpen != isOpen) level->Count(element, isOpen);
    UpdateReachedGrades();
}

void TileModel::SetElement(ElementPtr value) {
    const ElementPtr before = std::exchange(element, std::move(value));
    if (element) element->position = position;
    UpdateReachedGrades();
    // Setting the same thing again changes no count, and on a tile that is not open nothing is
    // counted until SetState opens it.
    if (state != TileState::Open || before == element) return;
    if (before) level->Count(before, false);
    if (element) level->Count(ElementPtr(element), true);
}

void TileModel::UpdateReachedGrades() const {
    if (element && state != TileState::Closed) element->Model().Reach();
}

void LevelModel::Count(const ElementPtr& counted, bool isThere) {
    ElementModel& model = counted->Model();
    if (isThere) model.AvailableInstances().Add(counted);
    else model.AvailableInstances().Remove(counted);
    // Asks the model and not the instance, so a bubble counts by what is in it.
    if (model.Type() != ElementType::Spawner) availableForTutorial = availableForTutorial + (isThere ? 1 : -1);
}

// ---- the level ----

LevelModel::LevelModel(const LevelConfig& config, const LevelData* data) : config(config) {
    for (const auto& group : config.availableElementGroups) {
        if (!group) continue;
        groups.push_back(std::make_unique<ElementGroupModel>(*group));
        const auto* reached = data ? data->reachedGrades.Find(group->id) : nullptr;
        if (reached) groups.back()->reachedGrades.insert(reached->begin(), reached->end());
    }
    // Runs after the loop above, as a spawner may refer to a group that comes later in the list.
    ForEachModel([this](ElementModel& model) {
        if (auto* spawner = As<SpawnerModel>(&model)) spawner->FillElements(*this);
    });

    tiles.resize(static_cast<size_t>(Width() * Height()));
    const bool isSaved = CanUse(data);
    for (size_t i = 0; i < tiles.size(); ++i) {
        // Tiles go column by column from the lower left, as in saves: with a height of 9, tile 20
        // is x 2, y 2. The level must be set before FillTile, which counts through it.
        tiles[i].level = this;
        tiles[i].position = {static_cast<int>(i) / Height(), static_cast<int>(i) % Height()};
        FillTile(tiles[i], isSaved ? &data->tiles[i] : nullptr);
    }
    if (data) {
        // Rewards are taken over even when the saved tiles could not be used. AddReward passes
        // over a model that is not found.
        for (const auto& [element, count] : data->rewards) AddReward(GetElementModel(*element), count);
    }
    storage = std::make_unique<StorageModel>(config.storage, data ? &data->storage : nullptr, *this);
    store = std::make_unique<StoreModel>(*config.store, data ? &data->store : nullptr, *this);
}

bool LevelModel::CanUse(const LevelData* data) const {
    if (!data) return false;
    if (data->tiles.size() != tiles.size()) {
        LogError(Format("MergeTwo: Tiles count in data is not equal to board size, expected {0}, got {1}", tiles.size(),
                        data->tiles.size()));
        return false;
    }
    // One thing of an unknown group turns down all saved tiles, while a grade that is too high
    // does not, as the lookup lowers it.
    return std::ranges::all_of(
        data->tiles, [this](const TileData& tile) { return !tile.element || GetElementModel(*tile.element); });
}

// What was not open yet is as designers have it now.
void LevelModel::FillTile(TileModel& tile, const TileData* data) {
    const TileConfig& designed = config.Tile(tile.position);
    // With the element set first, a thing under a closed tile could be counted and marked as
    // reached.
    tile.SetState(data ? data->state : designed.state);
    if (!data || data->state != TileState::Open) {
        if (ElementModel* model = designed.element ? GetElementModel(*designed.element) : nullptr)
            tile.SetElement(model->CreateInstance());
    } else if (data->element) {
        ElementModel& model = *GetElementModel(*data->element);
        const ElementPtr element = As<const BubbleElementData>(data->element.get())
                                       ? model.CreateBubble(BubblesConfig())
                                       : model.CreateInstance();
        tile.SetElement(element);
        element->LoadFromData(*data->element);
    }
}

ElementGroupModel* LevelModel::FindGroup(ElementGroupUid id) const {
    const auto found = std::ranges::find(groups, id, [](const auto& group) { return group->ID(); });
    return found == groups.end() ? nullptr : found->get();
}

ElementModel* LevelModel::GetElementModel(const ElementInfoConfig& info) const {
    const ElementGroupModel* group = FindGroup(info.groupUid);
    return group && info.grade >= 0 && info.grade <= group->MaxGrade()
               ? group->Elements()[static_cast<size_t>(info.grade)].get()
               : nullptr;
}

ElementModel* LevelModel::GetElementModel(const ElementData& data) const {
    const ElementGroupModel* group = FindGroup(data.groupID);
    // Unlike the lookup by config, this lowers a grade above the highest: a saved grade 7 in a
    // group of 5 grades becomes 4.
    if (group) return group->Elements()[static_cast<size_t>(std::min<int>(data.grade, group->MaxGrade()))].get();
    LogError(Format("MergeTwo: Group with id {0} not found", data.groupID));
    return nullptr;
}

// ---- rewards ----

void LevelModel::AddReward(ElementModel* model, int count) {
    if (model && count > 0) rewards.Set(model, GetRewardsCount(model) + count);
}
void LevelModel::SpendReward(ElementModel* model) {
    if (GetRewardsCount(model) > 0) rewards.Set(model, GetRewardsCount(model) - 1);
}

std::pair<ElementModel*, int> LevelModel::GetCurrentReward() const {
    std::pair<ElementModel*, int> current{nullptr, 0};
    for (const auto& [model, count] : rewards.Entries()) {
        // Spent rewards stay as entries with 0 and are passed over. Counts of 0, 2 and 1 give the
        // second model and a total of 3.
        if (count > 0 && !current.first) current.first = model;
        current.second += count;
    }
    return current;
}

void LevelModel::RemoveAllFromRewards(const std::vector<ElementModel*>& models) {
    for (ElementModel* model : models) {
        if (GetRewardsCount(model) > 0) rewards.Set(model, 0);
    }
}

// ---- what goes unseen ----

void LevelModel::RemoveFromTiles(ElementModel* model) {
    // Takes one thing at most, the first found on an open tile. A bubble with such a thing in it
    // matches too.
    for (TileModel& tile : tiles) {
        if (!model || tile.State() != TileState::Open || !tile.Element() || &tile.Element()->Model() != model) continue;
        return tile.SetElement(nullptr);
    }
}

void LevelModel::RemoveAllFromTiles(bool includeBlocked, const std::vector<ElementModel*>& models) {
    for (TileModel& tile : tiles) {
        if (!tile.Element() || std::ranges::find(models, &tile.Element()->Model()) == models.end()) continue;
        if (tile.State() != TileState::Open && !includeBlocked) continue;
        // Opening counts a blocked thing in and the next line counts it off again, so the sums
        // stay right. It is marked as reached on the way. With includeBlocked, closed tiles are
        // opened too.
        tile.SetState(TileState::Open);
        tile.SetElement(nullptr);
    }
}

void LevelModel::Swap(Cell one, Cell other) {
    TileModel& first = (*this)[one];
    TileModel& second = (*this)[other];
    // Nothing is counted anew, which is right only if both tiles are open or neither is.
    std::swap(first.element, second.element);
    if (first.element) first.element->position = one;
    if (second.element) second.element->position = other;
}

// ---- saving ----

LevelData LevelModel::ToData() {
    LevelData data;
    for (const auto& group : groups)
        data.reachedGrades.Set(group->ID(), {group->reachedGrades.begin(), group->reachedGrades.end()});
    for (const TileModel& tile : tiles) {
        TileData& saved = data.tiles.emplace_back();
        saved.state = tile.state;
        if (tile.element) saved.element = tile.element->ToData();
    }
    for (const auto& [model, count] : rewards.Entries()) {
        // Spent entries are left out, so they are gone after the next load.
        if (count > 0) data.rewards.emplace_back(std::make_shared<ElementData>(model->Info()), count);
    }
    data.storage = storage->ToData();
    data.store = store->ToData();
    return data;
}

}  // namespace dawn
