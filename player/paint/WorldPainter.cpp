#include "player/paint/WorldPainter.h"

#include <algorithm>

#include "engine/camera/Camera.h"
#include "engine/canvas/Canvas.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/models/FigureModel.h"
#include "engine/models/GroundMark.h"
#include "engine/models/GroundModel.h"
#include "engine/models/SolidModel.h"
#include "engine/scene/SceneObject.h"

namespace dawn {

namespace {

constexpr size_t NewSizesAFrame = 4;
constexpr float GroundDetail = 20;  // pixels a metre, seen from above
constexpr int TileSize = 256;
constexpr float TileLength = TileSize / GroundDetail;

float TurnOf(const SceneObject& object) {
    const Vector3 ahead = object.Forward();
    return std::round(std::atan2(ahead.x, ahead.z) * RadiansToDegrees);
}

float Luminance(Color color) { return color.r * 0.3f + color.g * 0.59f + color.b * 0.11f; }

// How much of the lamps shows: what it is told, or as much as it is dark.
float GlowOf(const Renderer& renderer, Color light) {
    return renderer.Number("_Glow", Clamp01((0.85f - Luminance(light)) / 0.45f));
}

Bitmap SoftBall(int size) {
    Bitmap ball(size, size);
    for (int y = 0; y < size; ++y) {
        for (int x = 0; x < size; ++x) {
            const Vector2 from{(static_cast<float>(x) + 0.5f) / static_cast<float>(size) * 2 - 1,
                               (static_cast<float>(y) + 0.5f) / static_cast<float>(size) * 2 - 1};
            const float inside = Clamp01(1 - from.Length());
            ball.Row(y)[x] = ToPixel(Color::White().WithAlpha(inside * (2 - inside)));
        }
    }
    return ball;
}

}  // namespace

void WorldPainter::SetView(const Camera& camera, const Bitmap& target) {
    const Quaternion rotation = camera.Owner().Rotation();
    eye = camera.Owner().Position();
    isOrthographic = camera.isOrthographic;
    size = {static_cast<float>(target.width), static_cast<float>(target.height)};
    const float half = camera.fieldOfView / 2 * DegreesToRadians;
    focus = size.y / 2 / (isOrthographic ? camera.orthographicSize : Sin(half) / Cos(half));
    // Nearly the same zoom counts as the same, so that tiles and pictures fit each other.
    const float scale = isOrthographic ? std::round(focus * 64) / 64 : 20;
    view = {rotation * Vector3{1, 0, 0}, rotation * Vector3{0, 1, 0}, rotation * Vector3{0, 0, 1}, scale};
    const Vector2 shift = isOrthographic ? view.Project(eye) : Vector2{};
    origin = {std::round(size.x / 2 - shift.x), std::round(size.y / 2 - shift.y)};
}

WorldPainter::Spot WorldPainter::See(Vector3 place) const {
    if (isOrthographic) return {view.Project(place) + origin, view.scale};
    const Vector3 from = place - eye;
    const float scale = focus / std::max(Dot(from, view.forward), 0.1f);
    return {origin + Vector2{Dot(from, view.right), -Dot(from, view.up)} * scale, scale};
}

// Along the ground: what is higher doesn't come nearer.
float WorldPainter::DepthOf(Vector3 place) const { return place.x * view.forward.x + place.z * view.forward.z; }

Color WorldPainter::LightOn(const Renderer& renderer) {
    const float bright = 1 + renderer.Number("_Brightness");
    const Color light = renderer.GetColor("_TintColor");
    const float there = 1 - std::abs(renderer.Number("_Dissolve", 0.5f) * 2 - 1);
    return {light.r * bright, light.g * bright, light.b * bright, light.a * Clamp01(there)};
}

void WorldPainter::Draw(const Camera& camera, Bitmap& target, bool sharp) {
    if (++frame % 60 == 0) {
        std::erase_if(solids, [this](const auto& entry) {
            const SolidPicture& picture = entry.second;
            const bool isLarge = picture.body.pixels.size() > 100'000;  // there may be one for each degree
            return frame - picture.lastUse > (isLarge ? 60 : 600);
        });
    }
    SetView(camera, target);
    isSharp = sharp;
    restsFor = focus == lastFocus ? restsFor + 1 : 0;
    lastFocus = focus;
    isResting = isSharp || frame == 1 || restsFor >= 4;
    Strokes brush(target);
    brush.Fill(brush.Clip(), Color::Hex(0x8A7350));

    std::vector<const Renderer*> seen;
    const Rect screen{-size.x * 0.1f, -size.y * 0.1f, size.x * 1.2f, size.y * 1.2f};
    for (const Renderer* renderer : Renderer::All()) {
        if (!(camera.cullingMask >> renderer->Owner().Layer() & 1)) continue;
        if (As<const ParticleSystem>(renderer) && renderer->Owner().GetAbove<Canvas>()) continue;
        const Bounds box = renderer->WorldBounds();
        const Spot spot = See(box.center);
        const float reach = (box.extents.x + box.extents.y + box.extents.z) * spot.scale;
        if (!isOrthographic && Dot(box.center - eye, view.forward) < 0.3f && reach < size.x) continue;
        if (Rect{spot.at.x - reach, spot.at.y - reach, 2 * reach, 2 * reach}.Overlaps(screen)) seen.push_back(renderer);
    }
    // In an order of their own, whatever order they came in.
    std::vector<Item> items;
    for (const Renderer* renderer : seen) {
        if (auto* ground = As<const GroundModel>(renderer)) DrawGround(*ground, brush);
    }
    for (const Renderer* renderer : seen) {
        if (auto* mark = As<const GroundMark>(renderer)) DrawMark(*mark, brush);
    }
    PrepareSolids(seen);
    PrepareFigures(seen);
    for (const Renderer* renderer : seen) DrawShadow(*renderer, brush);
    for (const Renderer* renderer : seen) AddItems(*renderer, items);
    std::stable_sort(items.begin(), items.end(), [](const Item& a, const Item& b) { return a.depth > b.depth; });
    for (const Item& item : items) {
        if (auto* solid = As<const SolidModel>(item.renderer)) DrawSolid(*solid, item, brush);
        else if (auto* figure = As<const FigureModel>(item.renderer)) DrawFigure(*figure, brush, false);
        else if (auto* particles = As<const ParticleSystem>(item.renderer)) DrawParticles(*particles, brush);
    }
    for (const Renderer* renderer : seen) {
        if (auto* ground = As<const GroundModel>(renderer)) DrawAir(*ground, brush);
    }
    for (const Item& item : items) {
        auto* solid = As<const SolidModel>(item.renderer);
        if (solid && item.from == 0) DrawSign(*solid, brush);
    }
    brush.Finish();
}

// ---- the ground ----

void WorldPainter::DrawMark(const GroundMark& mark, Strokes& brush) {
    const Color light = LightOn(mark);
    const auto point = [&](size_t i) {
        const GroundMark::Corner& corner = mark.corners[i];
        return Brush::Point{See(mark.Owner().ToWorld(corner.place)).at, corner.color * light, {}};
    };
    for (size_t i = 0; i + 2 < mark.corners.size(); i += 3) brush.Triangle(point(i), point(i + 1), point(i + 2));
}

void WorldPainter::PrepareGround(const GroundModel& ground, const std::vector<std::pair<int, int>>& tiles) {
    std::vector<Bitmap> made(tiles.size());
    Share(tiles.size(), [&](size_t i) {
        const Vector2 low = Vector2{static_cast<float>(tiles[i].first), static_cast<float>(tiles[i].second)} * TileLength;
        const GroundPlan plan = ground.Plan().Near({low.x, low.y, TileLength, TileLength});
        made[i] = Bitmap(TileSize, TileSize);
        for (int y = 0; y < TileSize; ++y) {
            for (int x = 0; x < TileSize; ++x) {
                const Vector2 at{static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f};
                made[i].Row(y)[x] = ToPixel(plan.At(low + at / GroundDetail));
            }
        }
    });
    for (size_t i = 0; i < tiles.size(); ++i) {
        const auto [x, z] = tiles[i];
        pictures.Kept(PictureKey('g', &ground, ground.Changes(), x, z), [&] { return std::move(made[i]); });
    }
}

void WorldPainter::DrawGround(const GroundModel& ground, Strokes& brush) {
    const Vector3 middle = ground.Owner().Position();
    const Color light = LightOn(ground);
    if (!isOrthographic) return DrawGroundAhead(ground, brush);
    // Which tiles can be seen: those under the corners of the screen and all between them.
    const Vector2 alongX = view.Project({1, 0, 0}), alongZ = view.Project({0, 0, 1});
    const Vector2 zero = view.Project({0, middle.y, 0}) + origin;
    const float area = alongX.x * alongZ.y - alongX.y * alongZ.x;
    if (std::abs(area) < 1e-3f) return;
    auto under = [&](Vector2 pixel) {
        const Vector2 from = pixel - zero;
        return Vector2{(from.x * alongZ.y - from.y * alongZ.x) / area, (alongX.x * from.y - alongX.y * from.x) / area};
    };

    // The screen in pieces, each of which is kept while the zoom rests.
    constexpr int Piece = 256;
    const int left = FloorToInt(-origin.x / Piece), right = FloorToInt((size.x - origin.x) / Piece);
    const int top = FloorToInt(-origin.y / Piece), bottom = FloorToInt((size.y - origin.y) / Piece);
    auto draw = [&](auto& to, Vector2 shift, Rect pixels, Color tint) {
        Vector2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
        for (Vector2 corner : {Vector2{pixels.x, pixels.y}, {pixels.Right(), pixels.y}, {pixels.x, pixels.Top()},
                               {pixels.Right(), pixels.Top()}}) {
            const Vector2 p = under(corner);
            low = {std::min(low.x, p.x), std::min(low.y, p.y)};
            high = {std::max(high.x, p.x), std::max(high.y, p.y)};
        }
        low = {std::max(low.x, middle.x - ground.size.x / 2), std::max(low.y, middle.z - ground.size.y / 2)};
        high = {std::min(high.x, middle.x + ground.size.x / 2), std::min(high.y, middle.z + ground.size.y / 2)};
        std::vector<std::pair<int, int>> tiles, missing;
        for (int x = FloorToInt(low.x / TileLength); x <= FloorToInt(high.x / TileLength); ++x) {
            for (int z = FloorToInt(low.y / TileLength); z <= FloorToInt(high.y / TileLength); ++z) {
                const Vector2 corner = zero + (alongX * static_cast<float>(x) + alongZ * static_cast<float>(z)) * TileLength;
                const Vector2 a = alongX * TileLength, b = alongZ * TileLength;
                const float x0 = corner.x + std::min({0.0f, a.x, b.x, a.x + b.x}), x1 = corner.x + std::max({0.0f, a.x, b.x, a.x + b.x});
                const float y0 = corner.y + std::min({0.0f, a.y, b.y, a.y + b.y}), y1 = corner.y + std::max({0.0f, a.y, b.y, a.y + b.y});
                if (!Rect{x0 - 2, y0 - 2, x1 - x0 + 4, y1 - y0 + 4}.Overlaps(pixels)) continue;
                tiles.emplace_back(x, z);
                if (!pictures.Has(PictureKey('g', &ground, ground.Changes(), x, z))) missing.emplace_back(x, z);
            }
        }
        PrepareGround(ground, missing);
        for (auto [x, z] : tiles) {
            const Bitmap& tile = pictures.Kept(PictureKey('g', &ground, ground.Changes(), x, z), [] { return Bitmap(1, 1); });
            const Vector2 corner = zero + (alongX * static_cast<float>(x) + alongZ * static_cast<float>(z)) * TileLength;
            to.Draw(tile, corner - shift, alongX * TileLength, alongZ * TileLength, tint);
        }
    };
    if (!isResting) return draw(brush, {}, {0, 0, size.x, size.y}, light);
    for (int y = top; y <= bottom; ++y) {
        for (int x = left; x <= right; ++x) {
            const Vector2 corner = origin + Vector2{static_cast<float>(x * Piece), static_cast<float>(y * Piece)};
            const Bitmap& piece = pictures.Kept(
                PictureKey('G', &ground, ground.Changes(), view.right, view.up, view.scale, x, y), [&] {
                    Bitmap made(Piece, Piece, 0xFF8A7350);
                    Brush to(made);
                    draw(to, corner, {corner.x, corner.y, Piece, Piece}, Color::White());
                    return made;
                });
            brush.Draw(piece, RoundToInt(corner.x), RoundToInt(corner.y), light);
        }
    }
}

// With perspective: near tiles in small pieces, and a plain colour up to the horizon.
void WorldPainter::DrawGroundAhead(const GroundModel& ground, Strokes& brush) {
    constexpr float Sight = 70;  // metres
    constexpr int Pieces = 4;    // along each side of a tile
    const Color light = LightOn(ground);
    const float height = ground.Owner().Position().y;
    const Vector3 ahead = Vector3{view.forward.x, 0, view.forward.z}.Normalized();
    const Vector3 horizon = eye + ahead * 1e4f - Vector3{0, eye.y - height, 0};
    const int top = Floor(See(horizon).at.y);
    brush.Fill({0, 0, brush.Clip().right, top}, Color::Hex(0xC9D6DC) * light);
    brush.Fill({0, top, brush.Clip().right, brush.Clip().bottom}, ground.Plan().At({eye.x, eye.z}) * light);

    const Vector3 middle = eye + ahead * (Sight * 0.6f);
    std::vector<std::pair<int, int>> tiles, missing;
    const int reach = CeilToInt(Sight * 0.7f / TileLength);
    for (int x = -reach; x <= reach; ++x) {
        for (int z = -reach; z <= reach; ++z) {
            const std::pair tile(x + FloorToInt(middle.x / TileLength), z + FloorToInt(middle.z / TileLength));
            const Vector3 center{(static_cast<float>(tile.first) + 0.5f) * TileLength, height,
                                 (static_cast<float>(tile.second) + 0.5f) * TileLength};
            const Spot spot = See(center);
            const float radius = TileLength * spot.scale;
            if (Dot(center - eye, view.forward) < -TileLength) continue;
            if (!Rect{spot.at.x - radius, spot.at.y - radius, 2 * radius, 2 * radius}.Overlaps({0, 0, size.x, size.y})) continue;
            tiles.push_back(tile);
            if (!pictures.Has(PictureKey('g', &ground, ground.Changes(), tile.first, tile.second))) missing.push_back(tile);
        }
    }
    PrepareGround(ground, missing);
    for (auto [x, z] : tiles) {
        const Bitmap& tile = pictures.Kept(PictureKey('g', &ground, ground.Changes(), x, z), [] { return Bitmap(1, 1); });
        auto corner = [&](int i, int j) {
            const Vector2 part{static_cast<float>(i) / Pieces, static_cast<float>(j) / Pieces};
            const Vector3 place{(static_cast<float>(x) + part.x) * TileLength, height, (static_cast<float>(z) + part.y) * TileLength};
            return std::pair(Brush::Point{See(place).at, light, part}, Dot(place - eye, view.forward) > 0.3f);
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

// What the hour and the weather do to everything, as far as it isn't done to each thing.
void WorldPainter::DrawAir(const GroundModel& ground, Strokes& brush) {
    const float saturation = ground.Number("_Saturation", 1);
    if (std::abs(saturation - 1) > 0.01f) brush.Saturate(saturation);
    const float start = ground.Number("_FogYStartPos"), height = ground.Number("_FogHeight");
    const float thick = height > 0 ? Clamp01(1 - (ground.Owner().Position().y - start) / height) : 0;
    brush.Fill(brush.Clip(), Color::Hex(0xC9A46E, thick) * LightOn(ground));
}

// ---- what stands on it ----

namespace {

bool IsSolid(const SolidModel& model) {
    auto* prop = As<const PropModel>(&model);
    return !prop || prop->shape != PropShape::Picture;
}

}  // namespace

uint64_t WorldPainter::KeyOf(const SolidModel& model) const {
    return PictureKey(model.LookId(), TurnOf(model.Owner()), model.Owner().WorldScale(), view.right, view.up).value;
}

void WorldPainter::PrepareSolids(const std::vector<const Renderer*>& seen) {
    struct Missing {
        const SolidModel* model;
        float turn;
        Vector3 grown;
        SolidPicture* picture;
    };
    std::vector<Missing> missing;
    size_t newSizes = 0;
    for (const Renderer* renderer : seen) {
        auto* model = As<const SolidModel>(renderer);
        if (!model || !IsSolid(*model)) continue;
        SolidPicture& picture = PictureOf(*model);
        if (picture.lastUse == frame) continue;
        picture.lastUse = frame;
        const bool isNew = picture.scale == 0;
        if (!isNew && (picture.scale == view.scale || !isResting || (!isSharp && newSizes++ >= NewSizesAFrame))) continue;
        missing.push_back({model, TurnOf(model->Owner()), model->Owner().WorldScale(), &picture});
    }
    Share(missing.size(), [&](size_t i) {
        const Missing& one = missing[i];
        View its = view;
        // A large thing that turns looks different in each frame. It gets sharp when it rests.
        if (!isSharp && one.picture->scale == 0 && one.model->Size().Length() * view.scale > 600) its.scale /= 2;
        Mesh mesh = one.model->Build();
        for (Mesh::Triangle& triangle : mesh.triangles) {
            for (Vector3& p : triangle.corners) p = {p.x * one.grown.x, p.y * one.grown.y, p.z * one.grown.z};
        }
        *one.picture = dawn::DrawSolid(mesh, one.turn, its);
        one.picture->lastUse = frame;
    });
}

int WorldPainter::HeightOf(float metres, float scale) const {
    const int height = RoundToInt(metres * scale);
    return isResting ? height : (height + 2) / 4 * 4;
}

void WorldPainter::DrawShadow(const Renderer& renderer, Strokes& brush) {
    const Vector3 place = renderer.Owner().Position();
    const Spot spot = See(place);
    auto* solid = As<const SolidModel>(&renderer);
    auto* prop = As<const PropModel>(&renderer);
    if (solid && IsSolid(*solid)) {
        const SolidPicture& picture = PictureOf(*solid);
        const float stretch = spot.scale / picture.scale;
        if (stretch == 1) {
            const int x = RoundToInt(spot.at.x), y = RoundToInt(spot.at.y);
            brush.Draw(picture.shadow, x + picture.shadowX, y + picture.shadowY);
            const float glow = picture.pool.IsEmpty() ? 0 : GlowOf(renderer, LightOn(renderer));
            if (glow > 0) brush.Shine(picture.pool, x + picture.poolX, y + picture.poolY, glow);
        } else {
            const Vector2 corner{static_cast<float>(picture.shadowX), static_cast<float>(picture.shadowY)};
            brush.Draw(picture.shadow, spot.at + corner * stretch, {static_cast<float>(picture.shadow.width) * stretch, 0},
                       {0, static_cast<float>(picture.shadow.height) * stretch});
        }
        return;
    }
    if (auto* figure = As<const FigureModel>(&renderer)) return DrawFigure(*figure, brush, true);
    if (!prop) return;
    const float width = prop->size.x * 1.1f * spot.scale;
    const int wide = std::max(4, HeightOf(width, 1)), tall = std::max(3, wide * 2 / 5);
    const Bitmap& shadow = pictures.Kept(PictureKey('o', wide, tall), [&] {
        return SoftBall(64).Resized(wide, tall).Silhouette(Color::Hex(0x1A1420, 0.5f), 0);
    });
    brush.Draw(shadow, RoundToInt(spot.at.x) - wide * 2 / 5, RoundToInt(spot.at.y) - tall / 2);
}

void WorldPainter::AddItems(const Renderer& renderer, std::vector<Item>& items) {
    if (As<const GroundModel>(&renderer) || As<const GroundMark>(&renderer)) return;
    const Vector3 place = renderer.Owner().Position();
    const float depth = DepthOf(place);
    auto* solid = As<const SolidModel>(&renderer);
    const Vector3 size = solid ? solid->Size() : Vector3{1, 1, 1};
    if (!solid || !IsSolid(*solid) || std::max(size.x, size.z) < 1.3f * std::min(size.x, size.z) || !isOrthographic) {
        items.push_back({depth, &renderer});
        return;
    }
    // Somebody may stand before one end of a long thing and behind the other: each part has its own depth.
    const SolidPicture& picture = PictureOf(*solid);
    const float scale = picture.scale;
    if (picture.body.IsEmpty()) return;
    const Quaternion rotation = renderer.Owner().Rotation();
    const Vector3 aside = rotation * Vector3{size.x / 2, 0, 0}, ahead = rotation * Vector3{0, 0, size.z / 2};
    const Vector3 corners[] = {-aside - ahead, ahead - aside, aside + ahead, aside - ahead};
    constexpr float PartLength = 1;  // in metres
    const int step = std::max(8, RoundToInt(PartLength * scale));
    for (int from = 0; from < picture.body.width; from += step) {
        const float column = (static_cast<float>(picture.bodyX + from) + static_cast<float>(step) / 2) / scale;
        float near = 1e9f, far = -1e9f;
        for (int i = 0; i < 4; ++i) {
            const Vector3 a = corners[i], b = corners[(i + 1) % 4];
            const float ra = Dot(a, view.right), rb = Dot(b, view.right);
            if ((ra < column) == (rb < column)) continue;
            const float d = DepthOf(a + (b - a) * ((column - ra) / (rb - ra)));
            near = std::min(near, d);
            far = std::max(far, d);
        }
        const float middle = near <= far ? (near + far) / 2 : 0;
        items.push_back({depth + middle, &renderer, from, std::min(from + step, picture.body.width)});
    }
}

void WorldPainter::Stand(const Bitmap& picture, Vector2 at, Strokes& brush, Color tint) {
    brush.Draw(picture, RoundToInt(at.x) - picture.width / 2, RoundToInt(at.y) - picture.height, tint);
}

void WorldPainter::DrawSolid(const SolidModel& model, const Item& item, Strokes& brush) {
    const Spot spot = See(model.Owner().Position());
    const Color light = LightOn(model);
    if (auto* prop = As<const PropModel>(&model); prop && prop->shape == PropShape::Picture) {
        const int height = HeightOf(prop->size.y * model.Owner().WorldScale().y, spot.scale);
        if (!prop->picture || height < 2) return;
        const bool isEmoji = prop->picture->shape == SpriteShape::None && prop->picture->file.empty();
        Stand(isEmoji ? pictures.Emoji(prop->picture->glyph, height) : pictures.SpriteIn(*prop->picture, height, height),
              spot.at + Vector2{0, spot.scale * 0.15f}, brush, light);
        return;
    }
    const SolidPicture& picture = PictureOf(model);
    const float stretch = spot.scale / picture.scale, glow = picture.light.IsEmpty() ? 0 : GlowOf(model, light);
    const int x = RoundToInt(spot.at.x) + picture.bodyX, y = RoundToInt(spot.at.y) + picture.bodyY;
    if (stretch != 1) {
        const Vector2 corner{static_cast<float>(picture.bodyX), static_cast<float>(picture.bodyY)};
        if (item.from == 0) {
            brush.Draw(picture.body, spot.at + corner * stretch, {static_cast<float>(picture.body.width) * stretch, 0},
                       {0, static_cast<float>(picture.body.height) * stretch}, light);
        }
        return;
    }
    const Area before = brush.Clip();
    if (item.to > 0) brush.SetClip(before.And({x + item.from, before.top, x + item.to, before.bottom}));
    brush.Draw(picture.body, x, y, light);
    if (glow > 0) brush.Shine(picture.light, x, y, glow * 0.75f);
    brush.SetClip(before);
}

void WorldPainter::DrawSign(const SolidModel& model, Strokes& brush) {
    const Sprite* sign = model.Sign();
    if (!sign) return;
    const Spot spot = See(model.Owner().Position() + Vector3{0, model.SignHeight() * model.Owner().WorldScale().y, 0});
    const int height = HeightOf(Clamp(3.4f * spot.scale, size.y / 60, size.y / 18), 1);
    Stand(pictures.Sign(*sign, height), spot.at + Vector2{0, static_cast<float>(height) * 0.25f}, brush, Color::White());
}

// ---- figures ----

void WorldPainter::PrepareFigures(const std::vector<const Renderer*>& seen) {
    std::vector<FigurePictures::Seen> all;
    for (const Renderer* renderer : seen) {
        auto* figure = As<const FigureModel>(renderer);
        if (figure) all.push_back({figure, isResting || !isOrthographic ? See(figure->Owner().Position()).scale : view.scale * 0.999f});
    }
    figures.Prepare(all, view, isSharp);
}

void WorldPainter::DrawFigure(const FigureModel& figure, Strokes& brush, bool isShadow) {
    const SolidPicture* picture = figures.Of(figure);
    if (!picture) return;
    const Spot spot = See(figure.Owner().Position());
    const Bitmap& drawn = isShadow ? picture->shadow : picture->body;
    const Vector2 corner{static_cast<float>(isShadow ? picture->shadowX : picture->bodyX), static_cast<float>(isShadow ? picture->shadowY : picture->bodyY)};
    const Color light = isShadow ? Color::White() : LightOn(figure);
    const float stretch = spot.scale * figure.height * figure.Owner().WorldScale().y / picture->scale;
    if (std::abs(stretch - 1) < 1e-3f) {
        return brush.Draw(drawn, RoundToInt(spot.at.x + corner.x), RoundToInt(spot.at.y + corner.y), light);
    }
    brush.Draw(drawn, spot.at + corner * stretch, {static_cast<float>(drawn.width) * stretch, 0},
               {0, static_cast<float>(drawn.height) * stretch}, light);
}

void DrawParticle(const ParticleSystem& system, const Particle& particle, Vector2 at, float size, Color tint,
                  Pictures& pictures, Strokes& brush) {
    if (size < 1) return;
    const Color color = system.ColorOf(particle) * tint;
    if (!system.sprite) {  // round, so that it needs no turning
        const int wide = (RoundToInt(size) + 3) / 4 * 4;
        const Bitmap& cloud = pictures.Kept(PictureKey('p', wide), [wide] { return SoftBall(wide); });
        return brush.Draw(cloud, RoundToInt(at.x) - wide / 2, RoundToInt(at.y) - wide / 2, color);
    }
    const bool isEmoji = system.sprite->shape == SpriteShape::None && system.sprite->file.empty();
    const Bitmap& picture = isEmoji ? pictures.Emoji(system.sprite->glyph, 64) : pictures.SpriteIn(*system.sprite, 64, 64);
    const float c = Cos(particle.angle * DegreesToRadians) * size, s = Sin(particle.angle * DegreesToRadians) * size;
    const Vector2 right{c, s}, down{-s, c};
    brush.Draw(picture, at - (right + down) * 0.5f, right, down, color);
}

void WorldPainter::DrawParticles(const ParticleSystem& system, Strokes& brush) {
    const Color light = LightOn(system);
    for (const Particle& particle : system.Particles()) {
        const Spot spot = See(particle.position);
        DrawParticle(system, particle, spot.at, system.SizeOf(particle) * spot.scale, light, pictures, brush);
    }
}

}  // namespace dawn
