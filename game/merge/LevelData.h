#pragma once

#include "framework/time/Timers.h"
#include "game/merge/Elements.h"

// The board as saves hold it. LevelModel.h makes it from the living one, and the living one from it.
namespace dawn {

#define TILE_STATES(X)                                               \
    X(Open, 0)                                                       \
    X(Blocked, 1) /* shows what lies there; a merge onto it frees it */ \
    X(Closed, 2)  /* a merge beside it uncovers it */
NAMED_ENUM(TileState, uint8_t, TILE_STATES)

struct ElementData : Object, IBinarySerializable {
    ElementGroupUid groupID = ElementGroupUid::None;
    uint8_t grade = 0;

    ElementData() = default;
    explicit ElementData(const ElementInfoConfig& info)
        : groupID(info.groupUid), grade(static_cast<uint8_t>(info.grade)) {}
    void Save(SaveStream& s) override { s(groupID, grade); }
};
struct ContainerData : ElementData {
    uint8_t interactionsCounter = 0;
    using ElementData::ElementData;
    void Save(SaveStream& s) override;
};
struct SpawnerWithTimerData : ContainerData {
    std::shared_ptr<SimpleTimer> timer;
    using ContainerData::ContainerData;
    void Save(SaveStream& s) override;
};
struct BubbleElementData : ElementData {
    std::shared_ptr<SimpleTimer> timer;
    using ElementData::ElementData;
    void Save(SaveStream& s) override;
};

struct TileData : Object, IBinarySerializable {
    TileState state = TileState::Open;
    std::shared_ptr<ElementData> element;
    void Save(SaveStream& s) override;
};

struct StorageData : Object, IBinarySerializable {
    std::vector<ElementData> slots;  // an empty slot has the group None
    void Save(SaveStream& s) override { s.ObjectList<uint8_t>(slots); }
};
struct StoreData : Object, IBinarySerializable {
    std::vector<std::pair<ElementData, uint8_t>> commonItems;  // with how often each can still be bought
    std::shared_ptr<SimpleTimer> refreshTimer;
    void Save(SaveStream& s) override;
};

struct LevelData : Object, IBinarySerializable {
    OrderedMap<ElementGroupUid, std::vector<uint8_t>> reachedGrades;
    std::vector<TileData> tiles;  // column by column
    std::vector<std::pair<std::shared_ptr<ElementData>, int>> rewards;
    StorageData storage;
    StoreData store;
    void Save(SaveStream& s) override;
};

void RegisterLevelData(Types& types);

}  // namespace dawn
