/*
 * Reads and writes board tiles as short words, lists the fields of the level's configs, and looks
 * for mistakes once a level is loaded. OnLoaded reports what Validate returns, and Validate runs a
 * new LevelCheck, which gathers its findings in one list. Nothing here turns a faulty level down.
 * The order of the checks matters, as tiles are looked at only while that list is empty.
 */
#include "game/merge/LevelConfig.h"

#include <algorithm>
#include <charconv>

#include "engine/content/Assets.h"
#include "game/merge/ClientOrders.h"

namespace dawn {

std::string TextForm<TileConfig>::Write(const TileConfig& tile) {
    // The mark is written without a thing too, so a closed empty tile is "#" and an open empty one
    // is "".
    const std::string mark = tile.state == TileState::Blocked ? "~" : tile.state == TileState::Closed ? "#" : "";
    return tile.element ? Format("{0}{1} {2}", mark, tile.element->groupUid, tile.element->grade) : mark;
}

// Takes off the mark, then splits at the first space: "#Bike 2" gives Closed, then "Bike" and 2.
// On false the tile may already have its state but has no element.
bool TextForm<TileConfig>::Read(std::string_view text, TileConfig& tile) {
    tile = {};
    if (text.starts_with('~')) tile.state = TileState::Blocked;
    if (text.starts_with('#')) tile.state = TileState::Closed;
    if (tile.state != TileState::Open) text.remove_prefix(1);
    if (text.empty()) return true;
    const size_t gap = text.find(' ');
    if (gap == text.npos) return false;
    const auto group = ParseEnum<ElementGroupUid>(text.substr(0, gap));
    // from_chars leaves the -1 as it is when it finds no number or one too big for an int.
    // Together with the check that it stopped at the end of the text, this turns down a missing
    // grade, "Bike -1" and "Bike 3x".
    int grade = -1;
    const auto end = std::from_chars(text.data() + gap + 1, text.data() + text.size(), grade).ptr;
    if (!group || grade < 0 || end != text.data() + text.size()) return false;
    tile.element = ElementInfoConfig{*group, grade};
    return true;
}

void StorageConfig::Describe(Fields& fields) { FIELDS(defaultSlotsCount, slotPrices); }
void MergeTwoStoreConfig::SpecialItemConfig::Describe(Fields& fields) { FIELDS(element, price); }
void MergeTwoStoreConfig::Describe(Fields& fields) {
    FIELDS(specialItems, commonItemsDefaultCount, commonItemsPerGenerator, orderItemWeightMultiplier, refreshTime,
           refreshPrice);
}
void MustHaveElementConfig::Describe(Fields& fields) { FIELDS(minCenterNumber, element, allowNextGrades); }
void LevelConfig::Describe(Fields& fields) {
    FIELDS(board, availableElementGroups, clients, maxOrders, storage);
    // LevelModel dereferences the store when it is built, so a level cannot do without one.
    FIELD(store, Required());
    FIELDS(bubbles, mustHaveElements);
}

void LevelConfig::OnLoaded() {
    for (const std::string& problem : Validate()) Assets::Get().Report(Name() + ": " + problem);
}

namespace {

// Looks for mistakes in a board, part by part.
class LevelCheck {
public:
    explicit LevelCheck(const LevelConfig& level) : level(level) {}

    std::vector<std::string> Run() {
        CheckSize();
        CheckGroups();
        CheckTiles();
        CheckClients();
        CheckStore();
        return std::move(problems);
    }

private:
    void Add(std::string problem) { problems.push_back(std::move(problem)); }

    // What is wrong with a reference: "group", "grade" or nothing.
    const char* WrongIn(const ElementInfoConfig& element) const {
        const auto& groups = level.availableElementGroups;
        // Null groups are passed over here, as CheckGroups reports them. In a group of 3 grades, 0
        // to 2 are right and 3 gives "grade".
        const auto group =
            std::ranges::find_if(groups, [&](const auto& one) { return one && one->id == element.groupUid; });
        if (group == groups.end()) return "group";
        return element.grade < 0 || element.grade >= static_cast<int>((*group)->grades.size()) ? "grade" : nullptr;
    }

    void CheckSize() {
        const int width = level.Width(), most = LevelConfig::MaxSize;
        // Width is that of the first row and 0 without rows, so this also catches an empty board.
        if (width < 1) Add("Board size must be greater than 0.");
        if (width > most || level.Height() > most) Add(Format("Board size must not be greater than {0}.", most));
        if (std::ranges::any_of(level.board, [&](const auto& row) { return static_cast<int>(row.size()) != width; }))
            Add("All rows of the board must be as long as the first.");
    }

    void CheckGroups() {
        std::set<ElementGroupUid> known;
        for (const auto& group : level.availableElementGroups) {
            if (!group) {
                Add("Element group is null.");
                continue;
            }
            if (group->id == ElementGroupUid::None) Add(group->Name() + " has no ID.");
            // Lookups by ID stop at the first match, so a second group with the same ID would not
            // be found.
            if (!known.insert(group->id).second) Add(Format("Element group {0} is duplicated.", group->id));
            for (size_t grade = 0; grade < group->grades.size(); ++grade) {
                CheckElement(group->Name(), grade, *group->grades[grade]);
            }
        }
    }

    void CheckElement(const std::string& group, size_t grade, const ElementDataConfig& data) {
        if (const auto* spawner = As<const SpawnerElementDataConfig>(&data)) {
            if (spawner->elements.empty()) Add(group + " has spawner with no elements.");
            for (size_t i = 0; i < spawner->elements.size(); ++i) {
                const char* fault = WrongIn(spawner->elements[i].element);
                if (!fault) continue;
                // WrongIn returns a char pointer; made into a string, its text is compared and not
                // its address.
                Add(Format(std::string(fault) == "group"
                               ? "{0} has spawner at index {1} with unavailable element group at index {2}."
                               : "{0} has spawner at index {1} with invalid element grade at index {2}.",
                           group, grade, i));
            }
        }
        // In the other modes BonusSpawn does not use spawnedElement, so it may hold anything.
        if (data.spawnOnMergeMode != SpawnOnMergeMode::Element) return;
        if (const char* fault = WrongIn(data.spawnedElement))
            Add(Format("{0} has bonus element with invalid {1}.", group, fault));
    }

    void CheckTiles() {
        // Tile would index past the end of a shorter row, so an earlier problem of any kind skips
        // this. A faulty tile ends the search too, but only after its column is done.
        for (int x = 0; x < level.Width() && problems.empty(); ++x) {
            for (int y = 0; y < level.Height(); ++y) {
                const TileConfig& tile = level.Tile({x, y});
                const char* fault = tile.element ? WrongIn(*tile.element) : nullptr;
                if (fault) Add(Format("Tile {0},{1} has element config with invalid {2}.", x, y, fault));
            }
        }
    }

    void CheckClients() {
        std::set<ClientUid> known;
        for (const auto& client : level.clients) {
            if (!client) {
                Add("Client is null.");
                continue;
            }
            // Its orders are still checked, so one load shows those mistakes as well.
            if (!known.insert(client->uid).second) Add("Client " + client->Name() + " is duplicated.");
            for (const auto& order : client->orders) {
                for (const ElementInfoConfig& goal : order.goals) {
                    if (const char* fault = WrongIn(goal))
                        Add(Format("Client {0} has order with goal with invalid {1}.", client->Name(), fault));
                }
            }
        }
    }

    void CheckStore() {
        if (!level.store) return;
        for (const auto& item : level.store->specialItems) {
            if (const char* fault = WrongIn(item.element))
                Add(Format("Store has special item with invalid {0}.", fault));
        }
    }

    const LevelConfig& level;
    std::vector<std::string> problems;
};

}  // namespace

std::vector<std::string> LevelConfig::Validate() const { return LevelCheck(*this).Run(); }

}  // namespace dawn
