#pragma once

#include "game/merge/LevelData.h"
#include "game/merge/MergeBubbles.h"

namespace dawn {

class ClientOrdersConfig;

// In content a word: "" is free, "Bike 0" lies there, "~Bike 0" is blocked, "#Bike 0" lies under a closed tile.
struct TileConfig {
    TileState state = TileState::Open;
    std::optional<ElementInfoConfig> element;
};
template <>
struct TextForm<TileConfig> {
    static constexpr bool exists = true;
    static constexpr const char* expected = "a tile, such as \"~Bike 0\"";
    static std::string Write(const TileConfig& tile);
    static bool Read(std::string_view text, TileConfig& tile);
};

struct StorageConfig {
    int defaultSlotsCount = 0;
    std::vector<int> slotPrices;  // in gems, for each slot that is bought
    void Describe(Fields& fields);
};

class MergeTwoStoreConfig : public Asset {
public:
    struct SpecialItemConfig {
        ElementInfoConfig element;
        SingleCurrencyInstance price;
        void Describe(Fields& fields);
    };
    std::vector<SpecialItemConfig> specialItems;  // always on sale
    int commonItemsDefaultCount = 3, commonItemsPerGenerator = 1;
    int orderItemWeightMultiplier = 2;  // for things that orders ask for
    float refreshTime = 3600;           // seconds
    SingleCurrencyInstance refreshPrice;
    void Describe(Fields& fields) override;
};

// The player has this thing from that city on, as he could not go on without it.
struct MustHaveElementConfig {
    int minCenterNumber = 1;
    ElementInfoConfig element;
    bool allowNextGrades = true;
    void Describe(Fields& fields);
};

class LevelConfig : public Asset {
public:
    static constexpr int MaxSize = 15;

    std::vector<std::vector<TileConfig>> board;  // the rows from the top, as one sees them
    std::vector<Handle<const ElementGroupConfig>> availableElementGroups;
    std::vector<Handle<const ClientOrdersConfig>> clients;
    int maxOrders = 3;  // clients at a time
    StorageConfig storage;
    Handle<const MergeTwoStoreConfig> store;
    Handle<const MergeTwoBubblesConfig> bubbles;
    std::vector<MustHaveElementConfig> mustHaveElements;

    int Width() const { return board.empty() ? 0 : static_cast<int>(board.front().size()); }
    int Height() const { return static_cast<int>(board.size()); }
    const TileConfig& Tile(Cell cell) const {
        return board[static_cast<size_t>(Height() - 1 - cell.y)][static_cast<size_t>(cell.x)];
    }

    // Lists all that does not fit together.
    std::vector<std::string> Validate() const;
    void Describe(Fields& fields) override;

protected:
    void OnLoaded() override;
};

}  // namespace dawn
