/*
 * Ranks players and neighbours in one order without putting them in one list. Players are in a
 * tree that counts how many come before a key, neighbours in a sorted list. All neighbours' points
 * grow by the same `part`, so that list stays in order all week and can be searched by halves.
 */
#include "gameserver/WeeklyTable.h"

#include <algorithm>
#include <ranges>

#include "gameserver/Neighbours.h"

namespace dawn::gameserver {

void WeeklyTable::Begin(int32_t week) {
    players.clear();
    neighbours.clear();
    for (int32_t number = 0; number < neighbours::Count; ++number) {
        neighbours.push_back({neighbours::Get(number).uid, neighbours::WeeklyMerges(number, week)});
    }
    std::ranges::stable_sort(neighbours, std::greater(), &Neighbour::merges);
}

int32_t WeeklyTable::PlaceFor(int32_t points, double part) const {
    // An empty uid sorts before all others, so only players with more points are counted. With 80,
    // 50 and a neighbour's 70, 50 points give place 3.
    const auto better = std::ranges::partition_point(
        neighbours, [&](const Neighbour& neighbour) { return neighbour.PointsAt(part) > points; });
    return static_cast<int32_t>(players.order_of_key({-points, ""}) +
                                static_cast<size_t>(better - neighbours.begin())) +
           1;
}

std::vector<WeeklyTable::Row> WeeklyTable::Page(const Row& reader, int32_t from, int32_t count, double part) {
    const bool isHere = players.erase({-reader.points, reader.uid}) > 0;
    // Of all before the page, so many are neighbours. Players come first where points are equal.
    const auto before = static_cast<size_t>(std::max(from, 1) - 1);
    const auto numbers = std::views::iota(size_t{0}, neighbours.size());
    // A neighbour's row is its index plus the players with at least as many points. With players
    // 90 and 50, neighbours 70 and 50, and `from` 3, one neighbour and one player are passed.
    const size_t passed = *std::ranges::partition_point(numbers, [&](size_t number) {
        return number + players.order_of_key({1 - neighbours[number].PointsAt(part), ""}) < before;
    });
    std::vector<Row> rows;
    auto neighbour = neighbours.begin() + static_cast<ptrdiff_t>(passed);
    auto player = players.find_by_order(before - passed);
    for (int32_t place = std::max(from, 1); static_cast<int32_t>(rows.size()) < count; ++place) {
        const bool areLeft = neighbour != neighbours.end();
        if (player != players.end() && (!areLeft || -player->first >= neighbour->PointsAt(part))) {
            rows.push_back({player->second, -player->first, place});
            ++player;
        } else if (areLeft) {
            rows.push_back({neighbour->uid, neighbour->PointsAt(part), place});
            ++neighbour;
        } else {
            break;
        }
    }
    if (isHere) players.insert({-reader.points, reader.uid});
    return rows;
}

}  // namespace dawn::gameserver
