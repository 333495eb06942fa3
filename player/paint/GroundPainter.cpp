#include "player/paint/GroundPainter.h"

#include <algorithm>
#include <cmath>

#include "engine/models/GroundModel.h"
#include "engine/scene/SceneObject.h"
#include "player/paint/PictureStore.h"

namespace dawn {

namespace {

constexpr int TileSize = 256;
constexpr float FinestDetail = 40;  // pixels a metre, seen from above
constexpr int Coarser = 2;          // levels from a fine tile to the one that stands in for it
constexpr uint32_t Nothing = 0xFF8A7350;
constexpr int Piece = 256;  // of the screen
constexpr size_t NewPiecesAFrame = 8;
constexpr std::chrono::milliseconds TimeAFrame{4};

int LevelFor(float pixelsPerMetre) {
    return std::clamp(FloorToInt(std::log2(FinestDetail / (0.75f * pixelsPerMetre))), 0, 6);
}

GroundSight SightOf(const Eye& eye) {
    const Vector3 ahead = eye.view.forward;
    const Vector2 along{ahead.x, ahead.z};
    if (!eye.isOrthographic || along.Length() < 0.01f || ahead.y > -0.01f) return {{0, 1}, 0};
    return {along.Normalized(), along.Length() / -ahead.y};
}

// The same in each run.
PictureKey KeyOf(const GroundPlan& plan, const GroundSight& sight, Vector2 low, float length) {
    PictureKey key('g', plan.kind, plan.road, plan.repeats, sight.ahead, sight.perMetre, low, length);
    const auto add = [&key](const std::vector<Vector2>& points) {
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
Bitmap DrawTile(const GroundPlan& plan, const GroundSight& sight, Vector2 low, float length, bool isAwaited) {
    Bitmap made(TileSize, TileSize);
    const float step = length / TileSize;
    const int parts = isAwaited ? 8 : 1;
    const Rect area{low.x, low.y, length, length};
    const PaintedGround ground(plan, sight, &area);
    Share(static_cast<size_t>(parts), [&](size_t part) {
        for (int y = static_cast<int>(part); y < TileSize; y += parts) {
            HelpOthers();
            for (int x = 0; x < TileSize; ++x) {
                made.Row(y)[x] = ToPixel(
                    ground.At(low + Vector2{static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f} * step));
            }
        }
    });
    return made;
}

}  // namespace

float GroundPainter::Place::Length() const { return static_cast<float>(TileSize << level) / FinestDetail; }

// The ground as a picture of its own: where each of its places lies on the screen, and the other way round.
class GroundPainter::Sheet {
public:
    Sheet(const GroundModel& ground, const Eye& eye)
        : alongX(eye.view.Project({1, 0, 0})),
          alongZ(eye.view.Project({0, 0, 1})),
          zero(eye.view.Project({0, ground.Owner().Position().y, 0}) + eye.origin),
          area(alongX.x * alongZ.y - alongX.y * alongZ.x),
          middle(ground.Owner().Position()),
          size(ground.size) {}

    bool IsSeen() const { return std::abs(area) > 1e-3f; }

    // Those that show in a part of the screen.
    std::vector<Place> Under(const Rect& pixels, int level) const {
        Vector2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
        for (Vector2 corner : {Vector2{pixels.x, pixels.y},
                               {pixels.Right(), pixels.y},
                               {pixels.x, pixels.Top()},
                               {pixels.Right(), pixels.Top()}}) {
            const Vector2 from = corner - zero;
            const Vector2 p{(from.x * alongZ.y - from.y * alongZ.x) / area,
                            (alongX.x * from.y - alongX.y * from.x) / area};
            low = {std::min(low.x, p.x), std::min(low.y, p.y)};
            high = {std::max(high.x, p.x), std::max(high.y, p.y)};
        }
        low = {std::max(low.x, middle.x - size.x / 2), std::max(low.y, middle.z - size.y / 2)};
        high = {std::min(high.x, middle.x + size.x / 2), std::min(high.y, middle.z + size.y / 2)};
        const float length = Place{level, 0, 0}.Length();
        const Vector2 a = alongX * length, b = alongZ * length;
        const Vector2 least{std::min({0.0f, a.x, b.x, a.x + b.x}), std::min({0.0f, a.y, b.y, a.y + b.y})};
        const Vector2 most{std::max({0.0f, a.x, b.x, a.x + b.x}), std::max({0.0f, a.y, b.y, a.y + b.y})};
        std::vector<Place> places;
        for (int x = FloorToInt(low.x / length); x <= FloorToInt(high.x / length); ++x) {
            for (int z = FloorToInt(low.y / length); z <= FloorToInt(high.y / length); ++z) {
                const Vector2 corner = CornerOf({level, x, z}) + least, wide = most - least;
                if (Rect{corner.x - 2, corner.y - 2, wide.x + 4, wide.y + 4}.Overlaps(pixels))
                    places.push_back({level, x, z});
            }
        }
        return places;
    }

    template <class To>
    void Put(const Bitmap& tile, const Place& place, Vector2 shift, Color tint, To& to) const {
        to.Draw(tile, CornerOf(place) - shift, alongX * place.Length(), alongZ * place.Length(), tint);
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

GroundPainter::Tile& GroundPainter::TileAt(const GroundModel& ground, const Place& place) {
    Tile& tile = tiles[PictureKey(ground.Look(), sight.ahead, sight.perMetre, place.level, place.x, place.z).value];
    tile.lastUse = frame;
    if (std::optional<Bitmap> made = tile.coming.Take()) tile.picture = std::move(*made);
    return tile;
}

// One that is not there yet, with all that it needs.
struct GroundPainter::Missing {
    Missing(const GroundModel& ground, const GroundSight& sight, Tile& tile, const Place& place)
        : tile(&tile),
          sight(sight),
          length(place.Length()),
          low(Vector2{static_cast<float>(place.x), static_cast<float>(place.z)} * length),
          plan(ground.Plan().Near({low.x, low.y, length, length})) {}

    Bitmap Draw(bool isAwaited) const {
        const auto draw = [&] { return SolidPicture{.body = DrawTile(plan, sight, low, length, isAwaited)}; };
        return PictureStore::Get().Kept(KeyOf(plan, sight, low, length), draw).body;
    }
    void Begin() const {
        if (!tile->coming) tile->coming.Begin([*this] { return Draw(false); });
    }

    Tile* tile;
    GroundSight sight;
    float length;
    Vector2 low;
    GroundPlan plan;
};

void GroundPainter::Prepare(const GroundModel& ground, const std::vector<Place>& places, bool isSharp) {
    std::vector<Missing> now, later;
    // Neighbouring parts share places, and each is drawn by one worker.
    const auto isIn = [](const std::vector<Missing>& list, const Tile& tile) {
        return std::ranges::find(list, &tile, &Missing::tile) != list.end();
    };
    for (const Place& place : places) {
        Tile& tile = TileAt(ground, place);
        if (!tile.picture.IsEmpty()) continue;
        if (isSharp) {
            if (!isIn(now, tile)) now.emplace_back(ground, sight, tile, place);
            continue;
        }
        if (!tile.coming && !isIn(later, tile)) later.emplace_back(ground, sight, tile, place);
        const Place rough = place.Above(Coarser);
        Tile& standIn = TileAt(ground, rough);
        if (standIn.picture.IsEmpty() && !isIn(now, standIn)) now.emplace_back(ground, sight, standIn, rough);
    }
    const auto draw = [&](size_t i) { now[i].tile->picture = now[i].Draw(true); };
    if (!isSharp && !now.empty() && pictures.PutOff()) {
        std::ranges::for_each(now, &Missing::Begin);
    } else if (isSharp || !std::exchange(wasSeen, true)) {
        Share(now.size(), draw);
    } else {
        ShareFor(TimeAFrame, now.size(), draw);  // far away from where the player was, the ground may come bit by bit
    }
    std::ranges::for_each(later, &Missing::Begin);
}

void GroundPainter::LookAhead(const GroundModel& ground, const Sheet& sheet, Vector2 size, int level) {
    for (int above : {Coarser, Coarser + 1, Coarser - 1}) {
        for (const Place& place : sheet.Under({-size.x / 2, -size.y / 2, size.x * 2, size.y * 2}, level + above)) {
            Tile& tile = TileAt(ground, place);
            if (tile.picture.IsEmpty()) return Missing(ground, sight, tile, place).Begin();
        }
    }
}

bool GroundPainter::Await(const GroundModel& ground, const Eye& eye) {
    const Sheet sheet(ground, eye);
    if (!sheet.IsSeen()) return true;
    sight = SightOf(eye);
    bool areAllThere = true;
    for (const Place& place : sheet.Under({0, 0, eye.size.x, eye.size.y}, LevelFor(eye.view.scale))) {
        Tile& tile = TileAt(ground, place);
        if (!tile.picture.IsEmpty()) continue;
        areAllThere = false;
        if (!tile.coming) Missing(ground, sight, tile, place).Begin();
    }
    return areAllThere;
}

void GroundPainter::Draw(const GroundModel& ground, const Eye& from, Color light, bool isSharp, Strokes& brush) {
    if (++frame % 60 == 0)
        std::erase_if(tiles, [this](const auto& entry) { return frame - entry.second.lastUse > 600; });
    sight = SightOf(from);
    if (!from.isOrthographic) return DrawAhead(ground, from, light, isSharp, brush);
    Eye eye = from;
    const Vector2 slide = eye.view.Project(ground.slide);
    eye.origin += {std::round(slide.x), std::round(slide.y)};
    const Sheet sheet(ground, eye);
    if (!sheet.IsSeen()) return;
    const int level = LevelFor(eye.view.scale);

    struct Part {
        PictureKey key;
        Vector2 corner;
        std::vector<Place> places;
        Bitmap made;
    };
    std::vector<Part> parts;
    std::vector<Place> all;
    const int left = FloorToInt(-eye.origin.x / Piece), right = FloorToInt((eye.size.x - eye.origin.x) / Piece);
    const int top = FloorToInt(-eye.origin.y / Piece), bottom = FloorToInt((eye.size.y - eye.origin.y) / Piece);
    for (int y = top; y <= bottom; ++y) {
        for (int x = left; x <= right; ++x) {
            const Vector2 corner = eye.origin + Vector2{static_cast<float>(x * Piece), static_cast<float>(y * Piece)};
            const PictureKey key('G', ground.Look(), eye.view.right, eye.view.up, eye.view.scale, x, y);
            if (pictures.Has(key)) {
                brush.Draw(pictures.Kept(key, [] { return Bitmap(); }), RoundToInt(corner.x), RoundToInt(corner.y),
                           light);
                continue;
            }
            parts.push_back({key, corner, sheet.Under({corner.x, corner.y, Piece, Piece}, level), {}});
            all.insert(all.end(), parts.back().places.begin(), parts.back().places.end());
        }
    }
    if (parts.empty() && !isSharp) LookAhead(ground, sheet, eye.size, level);
    Prepare(ground, all, isSharp);

    // What is complete is put together once; the rest is drawn from what there is.
    std::vector<Part*> complete;
    const Area whole = brush.Clip();
    for (Part& part : parts) {
        auto isFine = [&](const Place& place) { return !TileAt(ground, place).picture.IsEmpty(); };
        if ((isSharp || complete.size() < NewPiecesAFrame) && std::ranges::all_of(part.places, isFine)) {
            complete.push_back(&part);
            continue;
        }
        const int x = RoundToInt(part.corner.x), y = RoundToInt(part.corner.y);
        brush.SetClip(whole.And({x, y, x + Piece, y + Piece}));
        std::vector<const Tile*> drawn;  // a rough one stands in for many
        for (bool isRough : {true, false}) {
            for (const Place& place : part.places) {
                if (isFine(place) == isRough) continue;
                const Place from = isRough ? place.Above(Coarser) : place;
                const Tile& tile = TileAt(ground, from);
                if (std::ranges::find(drawn, &tile) != drawn.end()) continue;
                drawn.push_back(&tile);
                sheet.Put(tile.picture, from, {}, light, brush);
            }
        }
    }
    brush.SetClip(whole);
    Share(complete.size(), [&](size_t i) {
        Part& part = *complete[i];
        part.made = Bitmap(Piece, Piece, Nothing);
        Brush to(part.made);
        for (const Place& place : part.places) {
            sheet.Put(
                tiles.at(PictureKey(ground.Look(), sight.ahead, sight.perMetre, place.level, place.x, place.z).value)
                    .picture,
                place, part.corner, Color::White(), to);
        }
    });
    for (Part* part : complete) {
        const Bitmap& piece = pictures.Kept(part->key, [&] { return std::move(part->made); });
        brush.Draw(piece, RoundToInt(part->corner.x), RoundToInt(part->corner.y), light);
    }
}

// With perspective: near tiles in small pieces, and a plain colour up to the horizon.
void GroundPainter::DrawAhead(const GroundModel& ground, const Eye& eye, Color light, bool isSharp, Strokes& brush) {
    constexpr float Sight = 70;           // metres
    constexpr int Level = 1, Pieces = 4;  // along each side of a tile
    const float length = Place{Level, 0, 0}.Length();
    const float height = ground.Owner().Position().y;
    const Vector3 ahead = Vector3{eye.view.forward.x, 0, eye.view.forward.z}.Normalized();
    const Vector3 horizon = eye.eye + ahead * 1e4f - Vector3{0, eye.eye.y - height, 0};
    const int top = Floor(eye.See(horizon).at.y);
    brush.Fill({0, 0, brush.Clip().right, top}, Color::Hex(0xC9D6DC) * light);
    brush.Fill({0, top, brush.Clip().right, brush.Clip().bottom}, ground.Plan().At({eye.eye.x, eye.eye.z}) * light);

    const Vector3 middle = eye.eye + ahead * (Sight * 0.6f);
    std::vector<Place> seen;
    const int reach = CeilToInt(Sight * 0.7f / length);
    for (int x = -reach; x <= reach; ++x) {
        for (int z = -reach; z <= reach; ++z) {
            const Place place{Level, x + FloorToInt(middle.x / length), z + FloorToInt(middle.z / length)};
            const Vector3 center{(static_cast<float>(place.x) + 0.5f) * length, height,
                                 (static_cast<float>(place.z) + 0.5f) * length};
            const Eye::Spot spot = eye.See(center);
            const float radius = length * spot.scale;
            if (Dot(center - eye.eye, eye.view.forward) < -length) continue;
            if (Rect{spot.at.x - radius, spot.at.y - radius, 2 * radius, 2 * radius}.Overlaps(
                    {0, 0, eye.size.x, eye.size.y}))
                seen.push_back(place);
        }
    }
    Prepare(ground, seen, isSharp);
    for (const Place& place : seen) {
        Place from = place;
        if (TileAt(ground, from).picture.IsEmpty()) from = place.Above(Coarser);
        const Bitmap& tile = TileAt(ground, from).picture;
        if (tile.IsEmpty()) continue;
        auto corner = [&](int i, int j) {
            const Vector2 part{static_cast<float>(i) / Pieces, static_cast<float>(j) / Pieces};
            const Vector2 at = (Vector2{static_cast<float>(place.x), static_cast<float>(place.z)} + part) * length;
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
                if (!seesA || !seesB || !seesC || !seesD) continue;
                brush.Triangle(a, b, c, &tile);
                brush.Triangle(a, c, d, &tile);
            }
        }
    }
}

}  // namespace dawn
