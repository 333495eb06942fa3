/*
 * Draws ground from two kinds of square picture, painted by background jobs and kept between
 * frames. Tiles lie on the land at levels of detail; pieces lie on the projected picture and hold
 * what one view shows at one scale. With an orthographic eye, Draw puts down the pieces that are
 * there, fills gaps from pieces of another scale or from coarse tiles, and begins what is missing.
 * With perspective, DrawAhead projects tiles directly. The member sight has to be set before tiles
 * are looked up or jobs begun, because it enters their keys. Frame numbers decide what is dropped.
 */
#include "player/paint/GroundPainter.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Frame2D.h"
#include "engine/base/Spent.h"
#include "engine/camera/Camera.h"
#include "engine/models/ground/GroundModel.h"
#include "engine/scene/SceneObject.h"
#include "player/paint/PictureStore.h"

namespace dawn {

namespace {

constexpr int TileSize = 256;
constexpr float FinestDetail = 40;  // pixels a metre, seen from above
constexpr int Coarser = 3;          // levels from what is as fine as the zoom asks for to what stands in for it
constexpr int Coarsest = 6;         // from there on a tile is as long as a whole land
constexpr int PieceSize = 256;      // of the screen
constexpr int Grounds = 4;          // in one picture: each counts as a frame

// Rounding down gives the coarsest level whose tiles still have at least three quarters of the
// asked pixels a metre, unless the clamp stops at 0. For 10 pixels a metre: 40 / 7.5 is 5.33, its
// logarithm 2.4, so level 2, which has 40 / 4 = 10 pixels a metre.
int LevelFor(float pixelsPerMetre) {
    return std::clamp(FloorToInt(std::log2(FinestDetail / (0.75f * pixelsPerMetre))), 0, Coarsest);
}

// The result is part of the picture keys, so every case that returns the plain {{0, 1}, 0} shares
// tiles whatever the direction of the view. Otherwise perMetre is the horizontal part of the view
// direction over its downward part: 1 when looking down at 45 degrees. The limits of 0.01 avoid
// normalizing almost nothing and dividing by almost nothing.
GroundSight SightOf(const Eye& eye, const GroundModel& ground) {
    const Vector3 ahead = eye.view.forward;
    const Vector2 along{ahead.x, ahead.z};
    // Flat ground looks the same from everywhere.
    const bool isFlat = std::ranges::all_of(ground.Plan().patches, [](const auto& patch) { return patch.height == 0; });
    if (isFlat || !eye.isOrthographic || along.Length() < 0.01f || ahead.y > -0.01f) return {{0, 1}, 0};
    return {along.Normalized(), along.Length() / -ahead.y};
}

// The same in each run.
PictureKey KeyOf(const GroundPlan& plan, const GroundSight& sight) {
    // Each step feeds the value so far into a new key, so order matters. Whatever changes the look
    // of the painted ground has to be added here, or an old stored picture would be found for a
    // new plan.
    PictureKey key('g', plan.kind, plan.road, plan.repeats, sight.ahead, sight.perMetre);
    const auto add = [&key](const std::vector<Vector2>& points) {
        // The count goes in before the points, so that two lists cannot run into each other and
        // give the same sequence.
        key = PictureKey(key.value, points.size());
        for (Vector2 point : points) key = PictureKey(key.value, point);
    };
    for (const GroundPlan::Patch& patch : plan.patches) {
        key = PictureKey(key.value, patch.at, patch.size, patch.kind, patch.isRound, patch.turn, patch.width,
                         patch.height, patch.cliff);
        add(patch.points);
    }
    for (const GroundPlan::Road& road : plan.roads) {
        key = PictureKey(key.value, road.width, road.isMarked);
        add(road.points);
    }
    return key;
}

// One that somebody waits for is drawn by all processors.
template <class ColorAt>
Bitmap DrawSquare(int size, bool isAwaited, ColorAt colorAt) {
    Bitmap made(size, size);
    // The parts take turns by rows: with 8, part 3 draws rows 3, 11, 19 and so on. No two parts
    // write the same row, so they need no lock, and costly regions are spread over them.
    const int parts = isAwaited ? 8 : 1;
    Share(static_cast<size_t>(parts), [&](size_t part) {
        for (int y = static_cast<int>(part); y < size; y += parts) {
            HelpOthers();
            for (int x = 0; x < size; ++x)
                made.Row(y)[x] = ToPixel(colorAt(Vector2{static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f}));
        }
    });
    return made;
}

// The store keeps pictures of solids, so the bitmap travels as the body of one. The key has to
// cover everything that draw depends on.
Bitmap Stored(const PictureKey& key, const std::function<Bitmap()>& draw) {
    return PictureStore::Get().Kept(key, [&] { return SolidPicture{.body = draw()}; }).body;
}

}  // namespace

// A tile has 256 pixels at every level, so each level doubles its side: 256 / 40 = 6.4 metres at
// level 0, 12.8 at level 1 and 409.6 at level 6.
float GroundPainter::Place::Length() const { return static_cast<float>(TileSize << level) / FinestDetail; }

// The ground as a picture of its own: where each of its places lies on the screen, and the other way round.
class GroundPainter::Sheet {
public:
    // The projection is linear, so a place on the land shows at zero + alongX * x + alongZ * z.
    // The height of the ground is already in zero. The determinant of the two directions, area, is
    // what PlaceAt divides by to go back.
    Sheet(const GroundModel& ground, const View& view)
        : alongX(view.Project({1, 0, 0})),
          alongZ(view.Project({0, 0, 1})),
          zero(view.Project({0, ground.Owner().Position().y, 0})),
          area(alongX.x * alongZ.y - alongX.y * alongZ.x),
          middle(ground.Owner().Position()),
          size(ground.size) {}

    // Seen edge-on, both directions fall on one line and the determinant goes to zero. Check this
    // before PlaceAt or anything that uses it, such as AreaUnder and Under.
    bool IsSeen() const { return std::abs(area) > 1e-3f; }
    // Solves the two equations by Cramer's rule. With alongX (10, 0) and alongZ (0, 5) the
    // determinant is 50, and a pixel (20, 10) away from zero gives x = 20 * 5 / 50 = 2 and z = 10
    // * 10 / 50 = 2.
    Vector2 PlaceAt(Vector2 pixel) const {
        const Vector2 from = pixel - zero;
        return {(from.x * alongZ.y - from.y * alongZ.x) / area, (alongX.x * from.y - alongX.y * from.x) / area};
    }
    bool Has(Vector2 place) const {
        return std::abs(place.x - middle.x) <= size.x / 2 && std::abs(place.y - middle.z) <= size.y / 2;
    }

    uint64_t Key() const { return PictureKey(alongX, alongZ, zero, middle, size).value; }

    // The rectangle around what shows there.
    Rect AreaUnder(const Rect& pixels) const {
        Frame2D frame;
        for (Vector2 corner : {Vector2{pixels.x, pixels.y},
                               {pixels.Right(), pixels.y},
                               {pixels.x, pixels.Top()},
                               {pixels.Right(), pixels.Top()}}) {
            frame.Add(PlaceAt(corner));
        }
        // Cut to the land, so that Under does not walk over places outside it. For pixels wholly
        // beside the land, low can exceed high and the rectangle gets a negative side.
        const Vector2 low{std::max(frame.low.x, middle.x - size.x / 2), std::max(frame.low.y, middle.z - size.y / 2)};
        const Vector2 high{std::min(frame.high.x, middle.x + size.x / 2),
                           std::min(frame.high.y, middle.z + size.y / 2)};
        return {low.x, low.y, high.x - low.x, high.y - low.y};
    }
    std::vector<Place> Under(const Rect& pixels, int level) const {
        const Rect around = AreaUnder(pixels);
        const float length = Place{level, 0, 0}.Length();
        const Vector2 a = alongX * length, b = alongZ * length;
        // A tile shows as a parallelogram; least and most are the corners of the rectangle around
        // it, relative to where the tile's own corner lands. Directions may point left or up,
        // hence the zeros in both.
        const Vector2 least{std::min({0.0f, a.x, b.x, a.x + b.x}), std::min({0.0f, a.y, b.y, a.y + b.y})};
        const Vector2 most{std::max({0.0f, a.x, b.x, a.x + b.x}), std::max({0.0f, a.y, b.y, a.y + b.y})};
        std::vector<Place> places;
        for (int x = FloorToInt(around.x / length); x <= FloorToInt(around.Right() / length); ++x) {
            for (int z = FloorToInt(around.y / length); z <= FloorToInt(around.Top() / length); ++z) {
                const Vector2 corner = CornerOf({level, x, z}) + least, wide = most - least;
                // In a turned view the rectangle on the land also holds tiles that miss the
                // pixels, so each is tested on the screen. The margin of 2 pixels keeps those that
                // just touch the edge.
                if (Rect{corner.x - 2, corner.y - 2, wide.x + 4, wide.y + 4}.Overlaps(pixels))
                    places.push_back({level, x, z});
            }
        }
        return places;
    }

    void Put(const Bitmap& tile, const Place& place, Vector2 origin, Color tint, Strokes& to) const {
        to.Draw(tile, CornerOf(place) + origin, alongX * place.Length(), alongZ * place.Length(), tint);
    }

private:
    Vector2 CornerOf(const Place& place) const {
        return zero + (alongX * static_cast<float>(place.x) + alongZ * static_cast<float>(place.z)) * place.Length();
    }

    Vector2 alongX, alongZ, zero;
    float area;
    Vector3 middle;
    Vector2 size;
};

// Makes an empty entry when there is none, marks it as used in this frame and takes over the
// picture if its job is done. A tile's job thus shows its result at the next lookup, not by
// itself. Callers test the picture for being empty.
GroundPainter::Tile& GroundPainter::TileAt(const GroundModel& ground, const Place& place) {
    Tile& tile = tiles[PictureKey(ground.Look(), sight.ahead, sight.perMetre, place.level, place.x, place.z).value];
    tile.lastUse = frame;
    if (std::optional<Bitmap> made = tile.coming.Take()) tile.picture = std::move(*made);
    return tile;
}

// One that is not there yet, with all that it needs.
struct GroundPainter::Missing {
    // The members are initialised in the order they are declared: low needs length, and plan needs
    // both. Keep that order when adding any.
    Missing(const GroundModel& ground, const GroundSight& sight, Tile& tile, const Place& place)
        : tile(&tile),
          sight(sight),
          length(place.Length()),
          low(Vector2{static_cast<float>(place.x), static_cast<float>(place.z)} * length),
          plan(ground.Plan().Near({low.x, low.y, length, length})) {}

    Bitmap Draw(bool isAwaited) const {
        // The key is made from the part of the plan near this tile, not from the whole land, so a
        // change elsewhere leaves the stored picture usable.
        return Stored(PictureKey(KeyOf(plan, sight).value, low, length), [&] {
            const Rect area{low.x, low.y, length, length};
            const PaintedGround ground(plan, sight, &area);
            return DrawSquare(TileSize, isAwaited,
                              [&](Vector2 at) { return ground.At(low + at * (length / TileSize)); });
        });
    }
    void Begin(Need need) const {
        // The job gets its own copy of the plan and sight and does not touch the tile pointer, so
        // it can outlast the tile and the land. A job already on its way is not begun twice.
        if (!tile->coming) tile->coming.Begin([*this] { return Draw(false); }, {need, length});
    }

    Tile* tile;
    GroundSight sight;
    float length;
    Vector2 low;
    GroundPlan plan;
};

// Sharp pictures are drawn at once, and the call returns when they are there. Otherwise jobs are
// begun and the tiles stay empty for now, so callers need something to draw instead.
void GroundPainter::Complete(const GroundModel& ground, const std::vector<Place>& places, bool isSharp) {
    std::vector<Missing> missing;
    for (const Place& place : places) {
        Tile& tile = TileAt(ground, place);
        // Neighbours share places, and each is drawn by one worker.
        const bool isListed = std::ranges::find(missing, &tile, &Missing::tile) != missing.end();
        if (tile.picture.IsEmpty() && !isListed) missing.emplace_back(ground, sight, tile, place);
    }
    if (missing.empty()) return;
    // Each worker writes the picture of one tile. That holds because the list has no tile twice;
    // the pointers in it were collected before, while entries were still being added.
    if (isSharp) return Share(missing.size(), [&](size_t i) { missing[i].tile->picture = missing[i].Draw(true); });
    pictures.LackSomething();
    for (const Missing& one : missing) one.Begin(Need::World);
}

// A square of what can be seen from one side in one size, wherever the screen is.
struct GroundPainter::Piece {
    // The squares are counted from the projected origin of the world, not from the corner of the
    // screen. Scrolling therefore finds the same keys again, while another scale, side or look
    // gives new ones.
    Piece(int look, const View& view, int x, int y)
        : key('G', look, view.right, view.up, view.scale, x, y),
          pixels{static_cast<float>(x * PieceSize), static_cast<float>(y * PieceSize), PieceSize, PieceSize} {}

    static std::vector<Piece> Under(int look, const View& view, const Rect& seen) {
        std::vector<Piece> pieces;
        // Rounding down on both ends takes in squares that are partly seen, also left of zero:
        // from -100 to 700 pixels, columns -1 to 2.
        for (int y = FloorToInt(seen.y / PieceSize); y <= FloorToInt(seen.Top() / PieceSize); ++y) {
            for (int x = FloorToInt(seen.x / PieceSize); x <= FloorToInt(seen.Right() / PieceSize); ++x)
                pieces.emplace_back(look, view, x, y);
        }
        return pieces;
    }
    // What draws it, with all that it needs.
    auto Plan(const GroundModel& ground, const GroundSight& sight, const Sheet& sheet) const {
        // Everything is captured by value, since Begin hands this to a job that may run after the
        // sheet and the ground are gone.
        return [pixels = pixels, sight, sheet, plan = ground.Plan().Near(sheet.AreaUnder(pixels))](bool isAwaited) {
            return Stored(PictureKey(KeyOf(plan, sight).value, sheet.Key(), pixels), [&] {
                const Rect area = sheet.AreaUnder(pixels);
                const PaintedGround painted(plan, sight, &area);
                return DrawSquare(PieceSize, isAwaited, [&](Vector2 at) {
                    const Vector2 place = sheet.PlaceAt(Vector2{pixels.x, pixels.y} + at);
                    // Pieces at the border reach past the land; those pixels stay clear so that
                    // whatever is drawn below shows there.
                    return sheet.Has(place) ? painted.At(place) : Color::Clear();
                });
            });
        };
    }

    PictureKey key;
    Rect pixels;
};

// Called when nothing is missing on the screen. It goes from near and fine to far and coarse and
// stops at the first empty tile, even if that one is already on its way. So at most one job is
// begun a call, with the lowest claim, Need::None.
void GroundPainter::LookAhead(const GroundModel& ground, const Sheet& sheet, const Rect& pixels, int level) {
    const auto isMissing = [&](const Rect& area, int its) {
        for (const Place& place : sheet.Under(area, its)) {
            Tile& tile = TileAt(ground, place);
            if (!tile.picture.IsEmpty()) continue;
            Missing(ground, sight, tile, place).Begin(Need::None);
            return true;
        }
        return false;
    };
    const Rect around{pixels.x - pixels.width / 4, pixels.y - pixels.height / 8, pixels.width * 1.5f,
                      pixels.height * 1.25f};
    const Rect far{pixels.x - 2 * pixels.width, pixels.y - 2 * pixels.height, pixels.width * 5, pixels.height * 5};
    (void)(isMissing(around, level) || isMissing(around, level + 1) ||
           isMissing(far, std::max(level + 1, Coarsest - 2)));
}

// Remembers views whose pieces were all there, newest first, so that DrawFromOthers can enlarge or
// shrink them after a zoom. A land keeps one entry for each scale and loses those of another side,
// which could not stand in. Entries of other lands stay until there are more than four.
void GroundPainter::Rest(const GroundModel& ground, const View& view) {
    constexpr size_t Few = 4;
    const bool isKnown = !restedIn.empty() && restedIn.front().ground == &ground &&
                         restedIn.front().look == ground.Look() && restedIn.front().view.scale == view.scale;
    if (isKnown) return;
    std::erase_if(restedIn, [&](const Rested& other) {
        const bool isOfAnotherSide = other.view.right != view.right || other.view.up != view.up;
        return !other.ground || (other.ground == &ground && (other.view.scale == view.scale || isOfAnotherSide));
    });
    restedIn.insert(restedIn.begin(), {&ground, ground.Look(), view});
    if (restedIn.size() > Few) restedIn.pop_back();
}

void GroundPainter::ForgetOld() {
    constexpr int Kept = 600;  // pictures, for a player who looks around and comes back
    std::erase_if(tiles, [this](const auto& entry) { return frame - entry.second.lastUse > Kept; });
    // He may read in a window for long, and see the same again when he has closed it.
    constexpr size_t Unseen = 48;
    ForgetPieces(frame - 60, Unseen);
}

// Of the pieces last used before since, keeps about the most recently used ones, up to the given
// number. Empty ones get 0 and so fall below any limit. Those used since then stay, because the
// limit cannot rise above since.
void GroundPainter::ForgetPieces(int64_t since, size_t most) {
    std::vector<int64_t> others;
    for (auto& [key, its] : pieces) {
        if (its.lastUse >= since) continue;
        if (its.picture.IsEmpty()) its.lastUse = 0;  // nobody waits for it any more
        else others.push_back(its.lastUse);
    }
    int64_t oldest = 1;
    if (others.size() > most) {
        std::ranges::nth_element(others, others.begin() + static_cast<std::ptrdiff_t>(most), std::greater());
        // Ties go together: with 2 to keep and last uses 9, 7, 7, 3, the entry at index 2 is 7, so
        // all below 8 go and one stays. With 0 to keep, the newest itself sets the limit and none
        // stays.
        oldest = others[most] + 1;
    }
    std::erase_if(pieces, [oldest](const auto& entry) { return entry.second.lastUse < oldest; });
}

// Keeps what the last few calls of Draw used and drops the rest. The copy of the perspective view
// and its key are cleared together; with the key left, DrawAhead would cover the screen with an
// empty picture.
void GroundPainter::PutAside() {
    const int64_t last = frame - Grounds;
    std::erase_if(tiles, [last](const auto& entry) { return entry.second.lastUse < last; });
    ForgetPieces(last, 0);
    ahead = {};
    aheadOf = 0;
}

// Looking for a piece also makes its entry and marks it as used, which protects it from
// ForgetPieces. The pointer is null until the job is done and its picture has been taken over
// here.
const Bitmap* GroundPainter::Find(const Piece& piece) {
    Tile& its = pieces[piece.key.value];
    its.lastUse = frame;
    if (std::optional<Bitmap> made = its.coming.Take()) its.picture = std::move(*made);
    return its.picture.IsEmpty() ? nullptr : &its.picture;
}

void GroundPainter::Begin(const GroundModel& ground, const Sheet& sheet, const Piece& piece) {
    Tile& its = pieces[piece.key.value];
    if (its.coming) return;
    its.coming.Begin([draw = piece.Plan(ground, sight, sheet)] { return draw(false); }, {Need::Finer, PieceSize});
}

// Nobody will see them, and what can be seen now would have to wait for them.
void GroundPainter::ForgetOtherViews() {
    for (auto* all : {&tiles, &pieces}) {
        for (auto& [key, its] : *all) {
            if (its.lastUse < frame - Grounds) its.coming.Forget();
        }
    }
}

// Can be asked again and again: each call takes over finished pieces and begins those that are
// missing without waiting for them. Land seen edge-on has nothing to show and counts as ready.
bool GroundPainter::Await(const GroundModel& ground, const Eye& eye) {
    const Spent here("ground");
    const Sheet sheet(ground, eye.view);
    if (!sheet.IsSeen()) return true;
    sight = SightOf(eye, ground);
    bool areAllThere = true;
    for (const Piece& piece :
         Piece::Under(ground.Look(), eye.view, {-eye.origin.x, -eye.origin.y, eye.size.x, eye.size.y})) {
        if (Find(piece)) continue;
        Begin(ground, sheet, piece);
        areAllThere = false;
    }
    return areAllThere;
}

// One land in one picture: all that its pieces need to be put there.
struct GroundPainter::Picture {
    const GroundModel& ground;
    const View& view;
    const Sheet& sheet;
    Vector2 origin;
    Color light;
    Strokes& brush;
    // Taken when the picture is made, so make it before the first ClipTo. Each piece is cut
    // against this area rather than against the clip of the piece before, which would leave
    // nothing.
    const Area whole = brush.Clip();

    Vector2 CornerOf(const Piece& piece) const { return origin + Vector2{piece.pixels.x, piece.pixels.y}; }
    void ClipTo(const Piece& piece) const {
        const int x = RoundToInt(CornerOf(piece).x), y = RoundToInt(CornerOf(piece).y);
        brush.SetClip(whole.And({x, y, x + PieceSize, y + PieceSize}));
    }
    void ClipToAll() const { brush.SetClip(whole); }
};

void GroundPainter::Draw(const GroundModel& ground, const Eye& eye, Color light, bool isSharp, Strokes& brush) {
    const Spent here("ground");
    if (++frame % 60 == 0) ForgetOld();
    sight = SightOf(eye, ground);
    if (!eye.isOrthographic) return DrawAhead(ground, eye, light, isSharp, brush);
    // On the very first frame there is no earlier direction to compare with, so it doesn't count
    // as turning.
    const bool isTurning = std::exchange(lastForward, eye.view.forward) != eye.view.forward && frame > 1;
    if (isTurning) ForgetOtherViews();
    const Sheet sheet(ground, eye.view);
    if (!sheet.IsSeen()) return;
    const Vector2 slide = eye.view.Project(ground.slide);
    // The slide moves the land by whole pixels, so its pieces are shifted as they are and need not
    // be painted anew.
    const Vector2 origin = eye.origin + Vector2{std::round(slide.x), std::round(slide.y)};
    const Rect seen{-origin.x, -origin.y, eye.size.x, eye.size.y};
    const int level = LevelFor(eye.view.scale) + Coarser;
    const std::vector<Piece> all = Piece::Under(ground.Look(), eye.view, seen);
    const Picture picture{ground, eye.view, sheet, origin, light, brush};

    if (isSharp) FinishPieces(picture, all);
    else BeginWholeLand(picture, seen);
    // The first list holds every piece without a picture of its own; the second holds those among
    // them that nothing from another scale could cover. With a sharp picture FinishPieces has run
    // before, so the pieces are found here.
    const auto [missing, unknown] = DrawKnown(picture, all);
    if (missing.empty()) {
        if (!isPassing) Rest(ground, eye.view);
        return LookAhead(ground, sheet, seen, level);
    }
    std::vector<Place> places;
    for (const Piece& piece : unknown) std::ranges::copy(sheet.Under(piece.pixels, level), std::back_inserter(places));
    Complete(ground, places, isSharp);  // first: it doesn't take long
    // While the view turns, pieces would be out of date before they are done, so rough tiles have
    // to do. The jobs begin once the direction is the same in two calls.
    if (!isTurning && !isPassing) {
        for (const Piece& piece : missing) Begin(ground, sheet, piece);
    }
    for (const Piece& piece : unknown) DrawRoughly(picture, piece, level);
    picture.ClipToAll();
}

void GroundPainter::FinishPieces(const Picture& picture, const std::vector<Piece>& all) {
    std::vector<Bitmap*> drawn;
    // Entries are made here, one after the other, because adding to the map from several workers
    // at once would break it. The workers then fill one picture each.
    for (const Piece& piece : all) drawn.push_back(&pieces[piece.key.value].picture);
    Share(all.size(), [&](size_t i) {
        if (drawn[i]->IsEmpty()) *drawn[i] = all[i].Plan(picture.ground, sight, picture.sheet)(true);
    });
}

// A few tiles that show all of it come before all others, for a busy machine.
void GroundPainter::BeginWholeLand(const Picture& picture, const Rect& seen) {
    for (const Place& place : picture.sheet.Under(seen, Coarsest)) {
        Tile& tile = TileAt(picture.ground, place);
        if (tile.picture.IsEmpty()) Missing(picture.ground, sight, tile, place).Begin(Need::World);
    }
}

GroundPainter::Lacking GroundPainter::DrawKnown(const Picture& picture, const std::vector<Piece>& all) {
    Lacking lacking;
    for (const Piece& piece : all) {
        if (const Bitmap* drawn = Find(piece)) {
            const Vector2 corner = picture.CornerOf(piece);
            picture.brush.Draw(*drawn, RoundToInt(corner.x), RoundToInt(corner.y), picture.light);
            continue;
        }
        lacking.missing.push_back(piece);
        picture.ClipTo(piece);
        if (!DrawFromOthers(picture, piece)) lacking.unknown.push_back(piece);
        picture.ClipToAll();
    }
    return lacking;
}

bool GroundPainter::DrawFromOthers(const Picture& picture, const Piece& piece) {
    const View& view = picture.view;
    for (const Rested& rested : restedIn) {
        if (rested.ground != &picture.ground || rested.view.right != view.right || rested.view.up != view.up) continue;
        // At scale 20, with a remembered view at 10, grown is 2: a piece from 512 to 768 covers
        // 256 to 384 there, and the old piece is drawn 512 pixels wide. The remembered look is
        // used, so an earlier look can stand in while the new one is painted.
        const float grown = view.scale / rested.view.scale;
        const Rect area{piece.pixels.x / grown, piece.pixels.y / grown, piece.pixels.width / grown,
                        piece.pixels.height / grown};
        std::vector<std::pair<Vector2, Tile*>> parts;
        bool areAllThere = true;
        for (const Piece& other : Piece::Under(rested.look, rested.view, area)) {
            // Searched without adding, since nobody has asked for these pieces. One that is
            // missing rules out the whole view, so no half-covered piece is drawn.
            const auto found = pieces.find(other.key.value);
            areAllThere = found != pieces.end() && !found->second.picture.IsEmpty();
            if (!areAllThere) break;
            parts.emplace_back(Vector2{other.pixels.x, other.pixels.y} * grown + picture.origin, &found->second);
        }
        if (!areAllThere) continue;
        const float size = PieceSize * grown;
        for (auto& [corner, part] : parts) {
            // Marked only when it is really used, so that it isn't dropped while it still stands
            // in.
            part->lastUse = frame;
            picture.brush.Draw(part->picture, corner, {size, 0}, {0, size}, picture.light);
        }
        return true;
    }
    return false;
}

// The finest tiles that are there, over the coarser ones.
void GroundPainter::DrawRoughly(const Picture& picture, const Piece& piece, int level) {
    const GroundModel& ground = picture.ground;
    picture.ClipTo(piece);
    std::vector<Place> under = picture.sheet.Under(piece.pixels, level);
    const auto isThere = [&](const Place& place) { return !TileAt(ground, place).picture.IsEmpty(); };
    std::vector<std::vector<Place>> layers{under};
    // Adds coarser layers until one is complete or the coarsest level is reached. An empty layer
    // counts as complete, so front() is not reached on one.
    while (!std::ranges::all_of(layers.back(), isThere) && layers.back().front().level < Coarsest) {
        for (Place& place : under) place = place.Above(1);
        layers.push_back(under);
    }
    // Even the last layer has gaps, so the colour of the ground at the middle of the piece goes
    // below everything.
    if (!std::ranges::all_of(layers.back(), isThere)) {
        const Vector2 middle = picture.sheet.PlaceAt(piece.pixels.Center());
        picture.brush.Fill(picture.brush.Clip(),
                           ground.Plan().Near({middle.x, middle.y, 0, 0}).At(middle) * picture.light);
    }
    // From the coarsest to the finest, so that finer tiles cover the coarser ones. The clip stays
    // on this piece; Draw resets it after the last one.
    for (auto layer = layers.rbegin(); layer != layers.rend(); ++layer) {
        for (const Place& place : *layer)
            picture.sheet.Put(TileAt(ground, place).picture, place, picture.origin, picture.light, picture.brush);
    }
}

// With perspective: near tiles in small pieces, and a plain colour up to the horizon. When the eye rests, all of it is
// copied.
void GroundPainter::DrawAhead(const GroundModel& ground, const Eye& eye, Color light, bool isSharp, Strokes& brush) {
    constexpr float Sight = 90;  // metres
    const float height = ground.Owner().Position().y;
    const PictureKey key(eye.eye, eye.view.right, eye.view.forward, eye.focus, eye.size, height, &ground);
    // The eye rests when two calls in a row have the same key. The light is not part of it: the
    // copy is drawn in white and lit when it is put on the screen, so a change of light doesn't
    // need a new one.
    const bool isResting = std::exchange(lastAhead, key.value) == key.value;
    if (aheadOf == key.value) return brush.Cover(ahead, light);

    // As fine as what is in the middle of the picture.
    const auto focus = MeetPlane({eye.eye, eye.view.forward}, height);
    const int level = focus ? std::min(LevelFor(eye.See(*focus).scale), 1) : 1;
    const float length = Place{level, 0, 0}.Length();
    const Vector3 forward = Vector3{eye.view.forward.x, 0, eye.view.forward.z}.Normalized(),
                  below{eye.eye.x, height, eye.eye.z}, middle = below + forward * (Sight / 2);
    const float wide = std::max(eye.origin.x, eye.size.x - eye.origin.x) / eye.See(below + forward * Sight).scale;
    std::vector<Place> seen;
    // Tiles to each side of a point 45 metres ahead. At level 1 that is 45 / 12.8, rounded up to
    // 4, or more if the screen is wider than that at the far end.
    const int reach = CeilToInt(std::max(Sight / 2, wide) / length);
    for (int x = -reach; x <= reach; ++x) {
        for (int z = -reach; z <= reach; ++z) {
            const Place place{level, x + FloorToInt(middle.x / length), z + FloorToInt(middle.z / length)};
            const Vector3 center{(static_cast<float>(place.x) + 0.5f) * length, height,
                                 (static_cast<float>(place.z) + 0.5f) * length};
            if (Dot(center - below, forward) > Sight) continue;
            const Eye::Spot spot = eye.See(center);
            // A whole side of the tile is more than half its diagonal, so the square around the
            // centre holds the tile however it is turned.
            const float radius = length * spot.scale;
            if (Dot(center - eye.eye, eye.view.forward) < -length) continue;
            if (Rect{spot.at.x - radius, spot.at.y - radius, 2 * radius, 2 * radius}.Overlaps(
                    {0, 0, eye.size.x, eye.size.y}))
                seen.push_back(place);
        }
    }
    // Those that somebody waits for; else fine ones come later, and rough ones stand in for them.
    std::vector<Place> awaited;
    bool areAllFine = true;
    for (const Place& place : seen) {
        Tile& tile = TileAt(ground, place);
        if (!isSharp && tile.picture.IsEmpty()) Missing(ground, sight, tile, place).Begin(Need::Finer);
        if (!tile.picture.IsEmpty()) continue;
        awaited.push_back(isSharp ? place : place.Above(Coarser));
        areAllFine = false;
    }
    Complete(ground, awaited, isSharp);
    // Copied only when no tile was empty in this call. Tiles that Complete has just drawn for a
    // sharp picture still count as empty, so the copy follows in a later call.
    if (!areAllFine || !isResting) return PutAhead(ground, eye, seen, light, brush);
    ahead = Bitmap(CeilToInt(eye.size.x), CeilToInt(eye.size.y));
    aheadOf = key.value;
    Strokes own(ahead);
    own.Begin();
    PutAhead(ground, eye, seen, Color::White(), own);
    own.Finish();
    brush.Cover(ahead, light);
}

void GroundPainter::PutAhead(const GroundModel& ground, const Eye& eye, const std::vector<Place>& places, Color light,
                             Strokes& brush) {
    constexpr int Pieces = 4;  // along each side of a tile
    const float height = ground.Owner().Position().y;
    // A point 10 kilometres ahead at the height of the ground stands for the horizon; the row
    // where it shows parts the sky from the land.
    const Vector3 forward = Vector3{eye.view.forward.x, 0, eye.view.forward.z}.Normalized(),
                  horizon = eye.eye + forward * 1e4f - Vector3{0, eye.eye.y - height, 0};
    const int top = Floor(eye.See(horizon).at.y);
    brush.Fill({0, 0, brush.Clip().right, top}, Color::Hex(0xC9D6DC) * light);
    // Farther than that, it looks like the mean of what lies before it.
    constexpr int Samples = 24;
    Color far = Color::Clear();
    for (int i = 0; i < Samples; ++i) {
        const Vector3 at = eye.eye + forward * (30 + static_cast<float>(i));
        // Steps of 7 in 24 reach each sideways offset from -12 to 11 once: -12, -5, 2, 9, -8 and
        // so on. The samples thus spread over the width as well as from 30 to 53 metres ahead.
        const Color one = ground.Plan().At({at.x + static_cast<float>(i * 7 % Samples - Samples / 2), at.z});
        far = {far.r + one.r / Samples, far.g + one.g / Samples, far.b + one.b / Samples, 1};
    }
    brush.Fill({0, top, brush.Clip().right, brush.Clip().bottom}, far * light);
    for (const Place& place : places) {
        Place from = place;
        // A fine tile that isn't there yet is replaced by the part of the coarser one below it. If
        // that is missing too, the plain colour remains.
        if (TileAt(ground, from).picture.IsEmpty()) from = place.Above(Coarser);
        const Bitmap& tile = TileAt(ground, from).picture;
        if (tile.IsEmpty()) continue;
        auto corner = [&](int i, int j) {
            const Vector2 part{static_cast<float>(i) / Pieces, static_cast<float>(j) / Pieces};
            const Vector2 at =
                (Vector2{static_cast<float>(place.x), static_cast<float>(place.z)} + part) * place.Length();
            // Where the corner lies within the tile it is drawn from, from 0 to 1. Place 5 of
            // level 0 starts at 32 metres; in place 0 of level 3, 51.2 metres long, that is 0.625.
            const Vector2 texture =
                at / from.Length() - Vector2{static_cast<float>(from.x), static_cast<float>(from.z)};
            const Vector3 there{at.x, height, at.y};
            return std::pair(Brush::Point{eye.See(there).at, light, texture},
                             Dot(there - eye.eye, eye.view.forward) > 0.3f);
        };
        for (int i = 0; i < Pieces; ++i) {
            for (int j = 0; j < Pieces; ++j) {
                const auto [a, seesA] = corner(i, j);
                const auto [b, seesB] = corner(i + 1, j);
                const auto [c, seesC] = corner(i + 1, j + 1);
                const auto [d, seesD] = corner(i, j + 1);
                // Corners beside or behind the eye have no usable place on the screen, so a square
                // with even one of them is left out.
                if (!seesA || !seesB || !seesC || !seesD) continue;
                brush.Triangle(a, b, c, &tile);
                brush.Triangle(a, c, d, &tile);
            }
        }
    }
}

}  // namespace dawn
