#pragma once

#include <cstdint>
#include <ext/pb_ds/assoc_container.hpp>
#include <ext/pb_ds/tree_policy.hpp>
#include <string>
#include <utility>
#include <vector>

namespace dawn::gameserver {

// Who merged most this week: players, and between them the neighbours, who earn theirs evenly while it lasts. `part` is
// how much of the week has gone by, from 0 to 1.
class WeeklyTable {
public:
    struct Row {
        std::string uid;
        int32_t points = 0, place = 0;
    };

    // Begins a week: nobody is in it but the neighbours.
    void Begin(int32_t week);
    void Add(const std::string& uid, int32_t points) { players.insert({-points, uid}); }
    void Remove(const std::string& uid, int32_t points) { players.erase({-points, uid}); }

    // Who has as many points shares the place.
    int32_t PlaceFor(int32_t points, double part) const;
    // Gives the rows from that place on, 1 being the first, as if there were no `reader`: the game adds its own player.
    std::vector<Row> Page(const Row& reader, int32_t from, int32_t count, double part);

private:
    struct Neighbour {
        std::string uid;
        double merges;  // in the whole week
        int32_t PointsAt(double part) const { return static_cast<int32_t>(merges * part); }
    };
    using Place = std::pair<int32_t, std::string>;  // the points below zero, so that the best come first
    __gnu_pbds::tree<Place, __gnu_pbds::null_type, std::less<Place>, __gnu_pbds::rb_tree_tag,
                     __gnu_pbds::tree_order_statistics_node_update>
        players;
    std::vector<Neighbour> neighbours;  // the best first
};

}  // namespace dawn::gameserver
