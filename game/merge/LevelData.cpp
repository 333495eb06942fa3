/*
 * Writes the board to a save and reads it back. Each Save serves both ways, so the order of its
 * calls is the layout of the save, and derived data put the part of their base first. LevelData
 * reads some parts only from saves new enough to have them.
 */
#include "game/merge/LevelData.h"

#include "framework/core/TypeAlias.h"

namespace dawn {

// Another object in its place counts as none.
static void SaveTimer(SaveStream& s, std::shared_ptr<SimpleTimer>& timer) {
    // A pointer to Object can take whatever the save holds; the cast below then leaves null for
    // what is no SimpleTimer. When saving, timer stays untouched.
    std::shared_ptr<Object> any = timer;
    s.ObjectIfExists(any);
    if (s.IsLoading()) timer = std::dynamic_pointer_cast<SimpleTimer>(any);
}

void ContainerData::Save(SaveStream& s) {
    ElementData::Save(s);
    s(interactionsCounter);
}
void SpawnerWithTimerData::Save(SaveStream& s) {
    ContainerData::Save(s);
    SaveTimer(s, timer);
}
void BubbleElementData::Save(SaveStream& s) {
    ElementData::Save(s);
    SaveTimer(s, timer);
}

void TileData::Save(SaveStream& s) {
    s(state);
    s.ObjectIfExists(element);
}

void StoreData::Save(SaveStream& s) {
    s.List<uint8_t>(commonItems, [&s](auto& item) {
        s.Object(item.first);
        s(item.second);
    });
    SaveTimer(s, refreshTimer);
}

void LevelData::Save(SaveStream& s) {
    s.Map<uint8_t>(reachedGrades, [&s](ElementGroupUid& group, std::vector<uint8_t>& grades) {
        s(group);
        s.List<uint8_t>(grades);
    });
    s.ObjectList<uint8_t>(tiles);
    // Reading rewards from an older save would take other bytes for them.
    if (s.Since(1800)) {
        s.List<uint8_t>(rewards, [&s](auto& reward) {
            s.Object(reward.first);
            s(reward.second);
        });
    }
    if (s.Since(1900)) s.Object(storage, store);
}

// Tiles hold their things by a pointer to ElementData, so each derived kind has an entry of its
// own.
void RegisterLevelData(Types& types) {
    types.Add<LevelData>(35005, "MergeTwoLevel");
    types.Add<TileData>(35006, "MergeTwoTile");
    types.Add<ElementData>(35007, "MergeTwoElement");
    types.Add<ContainerData>(35008, "MergeTwoContainer");
    types.Add<SpawnerWithTimerData>(35024, "MergeTwoSpawnerWithTimer");
    types.Add<BubbleElementData>(35025, "MergeTwoBubbleElement");
    types.Add<StorageData>(35010, "MergeTwoStorage");
    types.Add<StoreData>(35011, "MergeTwoStore");
}

}  // namespace dawn
