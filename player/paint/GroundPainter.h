#pragma once

#include <vector>

#include "engine/base/Object.h"
#include "engine/models/ground/PaintedGround.h"
#include "player/paint/Eye.h"
#include "player/paint/Pictures.h"
#include "player/paint/Strokes.h"

namespace dawn {

class GroundModel;

// Draws the ground. What is seen of it is drawn piece by piece while the game goes on, and copied from then on; until
// then coarse tiles stand in for it.
class GroundPainter {
public:
    explicit GroundPainter(Pictures& pictures) : pictures(pictures) {}

    // A sharp picture waits for all pieces.
    void Draw(const GroundModel& ground, const Eye& eye, Color light, bool isSharp, Strokes& brush);
    // The zoom is changing: what would be drawn for this size alone is left out.
    bool isPassing = false;
    // Prepares what will soon be seen from there. Gives true when all pieces are there.
    bool Await(const GroundModel& ground, const Eye& eye);
    // Other worlds are shown for a while: only what was seen last is kept.
    void PutAside();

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
    struct Piece;
    struct Picture;
    struct Lacking {
        std::vector<Piece> missing, unknown;  // those of which nothing at all is there are in both
    };

    Tile& TileAt(const GroundModel& ground, const Place& place);
    // Has the tiles drawn that are not there yet. Only a sharp picture waits for them.
    void Complete(const GroundModel& ground, const std::vector<Place>& places, bool isSharp);
    // Gives none until the piece is drawn.
    const Bitmap* Find(const Piece& piece);
    void Begin(const GroundModel& ground, const Sheet& sheet, const Piece& piece);
    void FinishPieces(const Picture& picture, const std::vector<Piece>& all);
    void BeginWholeLand(const Picture& picture, const Rect& seen);
    Lacking DrawKnown(const Picture& picture, const std::vector<Piece>& all);
    // Draws a piece from one in another size, which may be there already.
    bool DrawFromOthers(const Picture& picture, const Piece& piece);
    void DrawRoughly(const Picture& picture, const Piece& piece, int level);
    void Rest(const GroundModel& ground, const View& view);
    void ForgetOld();
    // Forgets the pieces last used before that frame, except so many of the latest.
    void ForgetPieces(int64_t since, size_t most);
    // Draws the coarse tiles for when the player moves on or zooms, one after the other, while nothing else is missing.
    void LookAhead(const GroundModel& ground, const Sheet& sheet, const Rect& pixels, int level);
    void ForgetOtherViews();
    void DrawAhead(const GroundModel& ground, const Eye& eye, Color light, bool isSharp, Strokes& brush);
    void PutAhead(const GroundModel& ground, const Eye& eye, const std::vector<Place>& places, Color light,
                  Strokes& brush);

    Pictures& pictures;
    GroundSight sight;  // of the eye that it is drawn for
    Vector3 lastForward;
    // The last views in which nothing was missing, the newest first.
    struct Rested {
        Handle<const GroundModel> ground;
        int look;
        View view;
    };
    std::vector<Rested> restedIn;
    std::unordered_map<uint64_t, Tile> tiles, pieces;
    int64_t frame = 0;
    Bitmap ahead;                         // with perspective, all that the resting eye sees
    uint64_t aheadOf = 0, lastAhead = 0;  // by the eye's place
};

}  // namespace dawn
