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

bool IsSolid(const SolidModel& model) {
    auto* prop = As<const PropModel>(&model);
    return !prop || prop->shape != PropShape::Picture;
}

}  // namespace

// Along the ground: what is higher doesn't come nearer.
float WorldPainter::DepthOf(Vector3 place) const { return place.x * view.forward.x + place.z * view.forward.z; }

Color WorldPainter::LightOn(const Renderer& renderer) {
    const float bright = 1 + renderer.Number("_Brightness");
    const Color light = renderer.GetColor("_TintColor");
    const float there = 1 - std::abs(renderer.Number("_Dissolve", 0.5f) * 2 - 1);
    return {light.r * bright, light.g * bright, light.b * bright, light.a * Clamp01(there)};
}

void WorldPainter::Draw(const Camera& camera, Bitmap& target, bool sharp) {
    ++frame;
    Look(camera, {static_cast<float>(target.width), static_cast<float>(target.height)});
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
        if (auto* ground = As<const GroundModel>(renderer)) grounds.Draw(*ground, *this, LightOn(*ground), isSharp, isResting, brush);
    }
    for (const Renderer* renderer : seen) {
        if (auto* mark = As<const GroundMark>(renderer)) DrawMark(*mark, brush);
    }
    std::vector<const SolidModel*> models;
    for (const Renderer* renderer : seen) {
        auto* model = As<const SolidModel>(renderer);
        if (model && IsSolid(*model)) models.push_back(model);
    }
    solids.Prepare(models, view, isSharp, isResting);
    for (const Renderer* renderer : seen) DrawShadow(*renderer, brush);
    for (const Renderer* renderer : seen) AddItems(*renderer, items);
    std::stable_sort(items.begin(), items.end(), [](const Item& a, const Item& b) { return a.depth > b.depth; });
    for (const Item& item : items) {
        if (auto* solid = As<const SolidModel>(item.renderer)) DrawSolid(*solid, item, brush);
        else if (auto* figure = As<const FigureModel>(item.renderer)) DrawFigure(*figure, brush);
        else if (auto* particles = As<const ParticleSystem>(item.renderer)) DrawParticles(*particles, brush);
    }
    for (const Renderer* renderer : seen) {
        if (auto* ground = As<const GroundModel>(renderer)) DrawAir(*ground, brush);
    }
    int number = 0;
    for (const Item& item : items) {
        auto* solid = As<const SolidModel>(item.renderer);
        if (solid && item.from == 0 && solid->Sign()) DrawSign(*solid, number++, brush);
    }
    brush.Finish();
}

void WorldPainter::DrawMark(const GroundMark& mark, Strokes& brush) {
    const Color light = LightOn(mark);
    const auto point = [&](size_t i) {
        const GroundMark::Corner& corner = mark.corners[i];
        return Brush::Point{See(mark.Owner().ToWorld(corner.place)).at, corner.color * light, {}};
    };
    for (size_t i = 0; i + 2 < mark.corners.size(); i += 3) brush.Triangle(point(i), point(i + 1), point(i + 2));
}

// What the hour and the weather do to everything, as far as it isn't done to each thing.
void WorldPainter::DrawAir(const GroundModel& ground, Strokes& brush) {
    const float saturation = ground.Number("_Saturation", 1);
    if (std::abs(saturation - 1) > 0.01f) brush.Saturate(saturation);
    const float start = ground.Number("_FogYStartPos"), height = ground.Number("_FogHeight");
    const float thick = height > 0 ? Clamp01(1 - (ground.Owner().Position().y - start) / height) : 0;
    brush.Fill(brush.Clip(), Color::Hex(0xC9A46E, thick) * LightOn(ground));
}

// ---- what stands on the ground ----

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
        const SolidPicture& picture = solids.Of(*solid);
        const float stretch = spot.scale / picture.scale;
        const float glow = picture.pool.IsEmpty() ? 0 : GlowOf(renderer, LightOn(renderer));
        if (stretch == 1) {
            const int x = RoundToInt(spot.at.x), y = RoundToInt(spot.at.y);
            brush.Draw(picture.shadow, x + picture.shadowX, y + picture.shadowY);
            if (glow > 0) brush.Shine(picture.pool, x + picture.poolX, y + picture.poolY, glow);
        } else if (!picture.shadow.IsEmpty()) {
            auto corner = [&](int x, int y) { return spot.at + Vector2{static_cast<float>(x), static_cast<float>(y)} * stretch; };
            auto wide = [&](const Bitmap& part) { return Vector2{static_cast<float>(part.width) * stretch, 0}; };
            auto tall = [&](const Bitmap& part) { return Vector2{0, static_cast<float>(part.height) * stretch}; };
            brush.Draw(picture.shadow, corner(picture.shadowX, picture.shadowY), wide(picture.shadow), tall(picture.shadow));
            if (glow > 0) brush.Shine(picture.pool, corner(picture.poolX, picture.poolY), wide(picture.pool), tall(picture.pool), glow);
        }
        return;
    }
    auto* figure = As<const FigureModel>(&renderer);
    if (!prop && !figure) return;
    const float width = (prop ? prop->size.x * 1.1f : figure->height * (figure->hasLegs ? 0.5f : 0.9f)) * spot.scale;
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
    const SolidPicture& picture = solids.Of(*solid);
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
    const SolidPicture& picture = solids.Of(model);
    const float stretch = spot.scale / picture.scale, glow = picture.light.IsEmpty() ? 0 : GlowOf(model, light);
    const Vector2 corner = spot.at + Vector2{static_cast<float>(picture.bodyX), static_cast<float>(picture.bodyY)} * stretch;
    const Vector2 wide{static_cast<float>(picture.body.width) * stretch, 0}, tall{0, static_cast<float>(picture.body.height) * stretch};
    const int x = RoundToInt(spot.at.x) + picture.bodyX, y = RoundToInt(spot.at.y) + picture.bodyY;
    const Area before = brush.Clip();
    if (item.to > 0) {
        auto column = [&](int at) { return stretch == 1 ? x + at : RoundToInt(corner.x + static_cast<float>(at) * stretch); };
        brush.SetClip(before.And({column(item.from), before.top, column(item.to) + (stretch != 1 && item.to == picture.body.width), before.bottom}));
    }
    if (stretch == 1) {
        brush.Draw(picture.body, x, y, light);
        if (glow > 0) brush.Shine(picture.light, x, y, glow * 0.75f);
    } else {
        brush.Draw(picture.body, corner, wide, tall, light);
        if (glow > 0) brush.Shine(picture.light, corner, wide, tall, glow * 0.75f);
    }
    brush.SetClip(before);
}

void WorldPainter::DrawSign(const SolidModel& model, int number, Strokes& brush) {
    const Spot spot = See(model.Owner().Position() + Vector3{0, model.SignHeight() * model.Owner().WorldScale().y, 0});
    const float height = Clamp(3.4f * spot.scale, size.y / 60, size.y / 18);
    const Vector2 foot = spot.at + Vector2{0, height * 0.25f};
    if (isSharp || restsFor > 4 + number) return Stand(pictures.Sign(*model.Sign(), RoundToInt(height)), foot, brush, Color::White());
    const float step = std::exp2(std::round(std::log2(height) * 2) / 2);
    const Bitmap& sign = pictures.Sign(*model.Sign(), RoundToInt(step));
    const Vector2 room = Vector2{static_cast<float>(sign.width), static_cast<float>(sign.height)} * (height / step);
    brush.Draw(sign, foot - Vector2{room.x / 2, room.y}, {room.x, 0}, {0, room.y});
}

// ---- figures ----

namespace {

// A thick line with round ends.
void DrawLimb(Bitmap& picture, Vector2 a, Vector2 b, float width, Color color) {
    Brush brush(picture);
    const Vector2 way = b - a;
    const int top = std::max(0, FloorToInt(std::min(a.y, b.y) - width)), bottom = std::min(picture.height, CeilToInt(std::max(a.y, b.y) + width));
    for (int y = top; y < bottom; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            const Vector2 p{static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f};
            const float t = Clamp01(Dot(p - a, way) / std::max(way.SquaredLength(), 1e-3f));
            const float covered = Clamp01(width / 2 - Distance(p, a + way * t) + 0.5f);
            if (covered > 0) brush.Fill({x, y, x + 1, y + 1}, color.WithAlpha(covered));
        }
    }
}

}  // namespace

const Bitmap& WorldPainter::FigureIn(const FigureModel& figure, int height, int step, bool looksRight) {
    const Sprite& face = *figure.picture;
    const PictureKey key('f', face.glyph, figure.trousers, figure.hasLegs, figure.pose, height, step, looksRight);
    return pictures.Kept(key, [&] {
        // Emoji that look aside look to the left.
        if (!figure.hasLegs) {
            const Bitmap& whole = pictures.Emoji(face.glyph, height);
            return looksRight ? whole.Mirrored() : whole;
        }
        const float h = static_cast<float>(height), w = h * 0.8f;
        Bitmap picture(RoundToInt(w), RoundToInt(h));
        const float swing = Sin(static_cast<float>(step) / 8 * 2 * Pi), hip = h * 0.68f, foot = h * 0.95f, thick = h * 0.12f;
        const bool sits = figure.pose == FigurePose::Sitting;
        for (float side : {-1.0f, 1.0f}) {
            const float reach = step == 0 && !sits ? 0 : side * swing * h * 0.13f;
            const float lift = std::max(0.0f, -side * swing) * h * 0.05f;
            const Vector2 from{w / 2 + side * h * 0.07f, hip};
            const Vector2 to = sits ? Vector2{from.x - h * 0.14f, h * 0.8f} : Vector2{from.x + reach, foot - lift};
            DrawLimb(picture, from, to, thick, Shade(figure.trousers, side < 0 ? 0.8f : 1));
            DrawLimb(picture, to, to + Vector2{-h * 0.05f, 0}, thick * 0.9f, Color::Hex(0x2B2420));
        }
        const Bitmap& bust = pictures.Emoji(face.glyph, RoundToInt(h * 0.74f));
        const int bob = RoundToInt(std::abs(swing) * h * 0.03f);
        Brush(picture).Draw(bust, (picture.width - bust.width) / 2, bob);
        return looksRight ? picture.Mirrored() : picture;
    });
}

void WorldPainter::DrawFigure(const FigureModel& figure, Strokes& brush) {
    if (!figure.picture) return;
    const Spot spot = See(figure.Owner().Position());
    const int height = HeightOf(figure.height * figure.Owner().WorldScale().y, spot.scale);
    if (height < 3) return;
    const Color light = LightOn(figure);
    const bool looksRight = Dot(figure.Owner().Forward(), view.right) > 0.05f;
    const int step = figure.Step() > 0 ? 1 + static_cast<int>(figure.Step() * 7.99f) % 8 : 0;
    const Bitmap& picture = FigureIn(figure, height, figure.hasLegs ? step : 0, looksRight);
    const float tall = static_cast<float>(height);
    Vector2 foot = spot.at + Vector2{0, tall * 0.06f};
    if (figure.pose == FigurePose::Cheering) foot.y -= std::abs(Sin(figure.Step() * 2 * Pi)) * tall * 0.25f;
    if (!figure.hasLegs && figure.Speed() > 0.05f) foot.y -= std::abs(Sin(figure.Step() * 2 * Pi)) * tall * 0.05f;
    if (figure.pose == FigurePose::Lying) {
        const float w = static_cast<float>(picture.width), h = static_cast<float>(picture.height);
        brush.Draw(picture, foot + Vector2{-h / 2, 0}, {0, -w}, {h, 0}, light);
    } else {
        Stand(picture, foot, brush, light);
    }
    if (figure.carried) {
        const Bitmap& thing = pictures.Emoji(figure.carried->glyph, std::max(3, height * 2 / 5));
        Stand(thing, foot + Vector2{looksRight ? tall * 0.22f : -tall * 0.22f, -tall * 0.2f}, brush, light);
    }
    if (figure.mood) {
        const int size = std::max(8, height * 3 / 5);
        const Bitmap& bubble = pictures.Kept(PictureKey('m', figure.mood->glyph, size), [&] {
            Sprite round;
            round.glyph = figure.mood->glyph;
            round.shape = SpriteShape::Circle;
            round.color = Color::Hex(0xFFF9EC);
            return pictures.SpriteIn(round, size, size);
        });
        Stand(bubble, foot - Vector2{0, tall * 1.02f}, brush, Color::White());
    }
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
