#pragma once

#include <vector>

#include "engine/models/PaintedGround.h"
#include "player/paint/Eye.h"
#include "player/paint/Pictures.h"
#include "player/paint/Strokes.h"

namespace dawn {

class GroundModel;

// Draws the ground from square tiles, which are as fine as the zoom asks for. Fine ones are made while the game goes
// on; coarse ones stand in for them.
class GroundPainter {
public:
    explicit GroundPainter(Pictures& pictures) : pictures(pictures) {}

    // A sharp picture waits for the fine tiles. What was put together from them is kept.
    void Draw(const GroundModel& ground, const Eye& eye, Color light, bool isSharp, Strokes& brush);
    // For when it will soon be seen from there: true when all its fine tiles are there.
    bool Await(const GroundModel& ground, const Eye& eye);

private:
    struct Tile {
        Bitmap picture;
        Coming<Bitmap> coming;
        int64_t lastUse = 0;
    };
    // Each level's tiles are twice as long as those of the one below, and have as many pixels.
    struct Place {
        int level, x, z;
        float Length() const;
        Place Above(int levels) const { return {level + levels, x >> levels, z >> levels}; }
    };
    class Sheet;
    struct Missing;

    Tile& TileAt(const GroundModel& ground, const Place& place);
    // Sees to it that there is something to draw at each place.
    void Prepare(const GroundModel& ground, const std::vector<Place>& places, bool isSharp);
    // While nothing else is missing: one after the other, the coarse tiles for when the player moves on or zooms.
    void LookAhead(const GroundModel& ground, const Sheet& sheet, Vector2 size, int level);
    void DrawAhead(const GroundModel& ground, const Eye& eye, Color light, bool isSharp, Strokes& brush);

    Pictures& pictures;
    GroundSight sight;  // of the eye that it is drawn for
    std::unordered_map<uint64_t, Tile> tiles;
    bool wasSeen = false;
    int64_t frame = 0;
};

}  // namespace dawn
