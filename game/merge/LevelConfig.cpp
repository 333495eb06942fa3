#include "game/merge/LevelConfig.h"

#include <algorithm>
#include <charconv>

#include "engine/content/Assets.h"
#include "game/merge/ClientOrders.h"

namespace dawn {

std::string TextForm<TileConfig>::Write(const TileConfig& tile) {
    const std::string mark = tile.state == TileState::Blocked ? "~" : tile.state == TileState::Closed ? "#" : "";
    return tile.element ? Format("{0}{1} {2}", mark, tile.element->groupUid, tile.element->grade) : mark;
}

bool TextForm<TileConfig>::Read(std::string_view text, TileConfig& tile) {
    tile = {};
    if (text.starts_with('~')) tile.state = TileState::Blocked;
    if (text.starts_with('#')) tile.state = TileState::Closed;
    if (tile.state != TileState::Open) text.remove_prefix(1);
    if (text.empty()) return true;
    const size_t gap = text.find(' ');
    if (gap == text.npos) return false;
    const auto group = ParseEnum<ElementGroupUid>(text.substr(0, gap));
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
    FIELD(store, Required());
    FIELDS(bubbles, mustHaveElements);
}

void LevelConfig::OnLoaded() {
    for (const std::string& problem : Validate()) Assets::Get().Report(Name() + ": " + problem);
}

std::vector<std::string> LevelConfig::Validate() const {
    std::vector<std::string> problems;
    const auto add = [&](std::string problem) { problems.push_back(std::move(problem)); };
    // What is wrong with a reference: "group", "grade" or nothing.
    const auto wrong = [this](const ElementInfoConfig& element) -> const char* {
        const auto group = std::ranges::find_if(availableElementGroups,
                                                [&](const auto& one) { return one && one->id == element.groupUid; });
        if (group == availableElementGroups.end()) return "group";
        return element.grade < 0 || element.grade >= static_cast<int>((*group)->grades.size()) ? "grade" : nullptr;
    };

    if (Width() < 1) add("Board size must be greater than 0.");
    if (Width() > MaxSize || Height() > MaxSize) add(Format("Board size must not be greater than {0}.", MaxSize));
    if (std::ranges::any_of(board, [this](const auto& row) { return static_cast<int>(row.size()) != Width(); }))
        add("All rows of the board must be as long as the first.");

    std::set<ElementGroupUid> groups;
    for (const auto& group : availableElementGroups) {
        if (!group) {
            add("Element group is null.");
            continue;
        }
        if (group->id == ElementGroupUid::None) add(group->Name() + " has no ID.");
        if (!groups.insert(group->id).second) add(Format("Element group {0} is duplicated.", group->id));
        for (size_t grade = 0; grade < group->grades.size(); ++grade) {
            const ElementDataConfig& data = *group->grades[grade];
            if (const auto* spawner = As<const SpawnerElementDataConfig>(&data)) {
                if (spawner->elements.empty()) add(group->Name() + " has spawner with no elements.");
                for (size_t i = 0; i < spawner->elements.size(); ++i) {
                    const char* fault = wrong(spawner->elements[i].element);
                    if (!fault) continue;
                    add(Format(std::string(fault) == "group"
                                   ? "{0} has spawner at index {1} with unavailable element group at index {2}."
                                   : "{0} has spawner at index {1} with invalid element grade at index {2}.",
                               group->Name(), grade, i));
                }
            }
            if (data.spawnOnMergeMode != SpawnOnMergeMode::Element) continue;
            if (const char* fault = wrong(data.spawnedElement))
                add(Format("{0} has bonus element with invalid {1}.", group->Name(), fault));
        }
    }
    for (int x = 0; x < Width() && problems.empty(); ++x) {
        for (int y = 0; y < Height(); ++y) {
            const TileConfig& tile = Tile({x, y});
            const char* fault = tile.element ? wrong(*tile.element) : nullptr;
            if (fault) add(Format("Tile {0},{1} has element config with invalid {2}.", x, y, fault));
        }
    }
    std::set<ClientUid> known;
    for (const auto& client : clients) {
        if (!client) {
            add("Client is null.");
            continue;
        }
        if (!known.insert(client->uid).second) add("Client " + client->Name() + " is duplicated.");
        for (const auto& order : client->orders) {
            for (const ElementInfoConfig& goal : order.goals) {
                if (const char* fault = wrong(goal))
                    add(Format("Client {0} has order with goal with invalid {1}.", client->Name(), fault));
            }
        }
    }
    if (store) {
        for (const auto& item : store->specialItems) {
            if (const char* fault = wrong(item.element)) add(Format("Store has special item with invalid {0}.", fault));
        }
    }
    return problems;
}

}  // namespace dawn
