#include "player/paint/WorldPainter.h"

#include <algorithm>
#include <bit>
#include <limits>

#include "engine/base/Spent.h"
#include "engine/camera/Camera.h"
#include "engine/canvas/Canvas.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/models/SolidModel.h"
#include "engine/models/figures/FigureModel.h"
#include "engine/models/ground/GroundMark.h"
#include "engine/models/ground/GroundModel.h"
#include "engine/scene/SceneObject.h"
#include "framework/ui/TakenPlaces.h"

namespace dawn {

namespace {

constexpr float MuchLarger = 1.25f;  // than what is seen: a picture of that size is halved

float Luminance(Color color) { return color.r * 0.3f + color.g * 0.59f + color.b * 0.11f; }

float DarkIn(Color light) { return Clamp01((0.85f - Luminance(light)) / 0.45f); }

// How much of the lamps shows: what it is told, or as much as it is dark.
float GlowOf(const Renderer& renderer, Color light) { return renderer.Number("_Glow", DarkIn(light)); }

// What they throw on the ground never shows more than it is dark.
float PoolOf(const Renderer& renderer, Color light) { return std::min(GlowOf(renderer, light), DarkIn(light)); }

Bitmap SoftBall(int size) {
    Bitmap ball(size, size);
    for (int y = 0; y < (size + 1) / 2; ++y) {
        for (int x = 0; x < size; ++x) {
            const Vector2 from{(static_cast<float>(x) + 0.5f) / static_cast<float>(size) * 2 - 1,
                               (static_cast<float>(y) + 0.5f) / static_cast<float>(size) * 2 - 1};
            const float inside = Clamp01(1 - from.Length());
            ball.Row(y)[x] = ToPixel(Color::White().WithAlpha(inside * (2 - inside)));
        }
        std::copy_n(ball.Row(y), size, ball.Row(size - 1 - y));
    }
    return ball;
}

bool IsSolid(const SolidModel& model) {
    auto* prop = As<const PropModel>(&model);
    return !prop || prop->IsModelled();
}

}  // namespace

// Along the ground: what is higher doesn't come nearer.
float WorldPainter::DepthOf(Vector3 place) const { return place.x * view.forward.x + place.z * view.forward.z; }

Color WorldPainter::LightOn(const Renderer& renderer) {
    // What fades does so in steps that are too small to be seen: each of them is drawn anew.
    constexpr float Steps = 24;
    const auto inSteps = [](float value) { return std::round(value * Steps) / Steps; };
    const float bright = 1 + inSteps(renderer.Number("_Brightness"));
    const Color light = renderer.GetColor("_TintColor") * renderer.GetColor("_SurfaceColor");
    const float there = 1 - std::abs(renderer.Number("_Dissolve", 0.5f) * 2 - 1);
    return {light.r * bright, light.g * bright, light.b * bright, light.a * Clamp01(inSteps(there))};
}

void WorldPainter::Draw(const Camera& camera, Strokes& brush, bool sharp) {
    const Spent here("world");
    if (++frame % 60 == 0) std::erase_if(slowOnes, [this](const auto& slow) { return slow.second.until <= frame; });
    isSharp = sharp;
    Look(camera, {static_cast<float>(brush.Clip().Width()), static_cast<float>(brush.Clip().Height())});
    const Motion motion = FollowCamera();
    if (drawnScale == view.scale || isRough) DrawInItsSize(camera, brush);
    else DrawStretched(camera, motion, brush);
    DrawSigns(brush, camera.target.empty());
}

void WorldPainter::PutAside() {
    stretched = {};
    slowOnes.clear();
    grounds.PutAside();
    solids.PutAside();
    figures.PutAside();
}

WorldPainter::Motion WorldPainter::FollowCamera() {
    constexpr int Patience = 120;  // pictures
    const Motion motion{eye - lastEye, focus < lastFocus};
    const bool isStill = isOrthographic || eye == lastEye;
    restsFor = focus == lastFocus && isStill ? restsFor + 1 : 0;
    lastFocus = focus;
    lastEye = eye;
    if (isSharp || frame == 1 || !isOrthographic || (IsResting() && (isReady || restsFor > Patience)))
        drawnScale = view.scale;
    isComplete = IsResting() && (isComplete || isReady);
    return motion;
}

void WorldPainter::DrawInItsSize(const Camera& camera, Strokes& brush) {
    stretched = {};
    Eye soon = *this;
    if (camera.next && isComplete) soon.LookAhead(camera, size);
    const bool isKnown = drawnScale == view.scale && (isOrthographic || IsResting());
    DrawWorld(camera, isKnown ? &soon : nullptr, brush);
}

void WorldPainter::DrawStretched(const Camera& camera, const Motion& motion, Strokes& brush) {
    const Eye own = *this;
    float scale = drawnScale;
    while (scale > MuchLarger * view.scale) scale /= 2;
    const float share = scale / view.scale;
    const bool isNew = MakeRoomToStretch(share, motion.goesAway);
    PlaceStretched(camera, motion, scale, isNew);
    const Vector2 whole = size, middle = See(own.eye).at;
    toStretch.Begin();
    grounds.isPassing = true;
    DrawWorld(camera, IsResting() ? &own : nullptr, toStretch);
    grounds.isPassing = false;
    if (!pictures.IsPutOff()) {
        const Spent here("pixels in another size");
        toStretch.Finish();
    }
    static_cast<Eye&>(*this) = own;
    brush.Draw(stretched, size / 2 - middle / share, {whole.x / share, 0}, {0, whole.y / share});
}

// It shows more than is seen, so that it can stay where it is until the camera has left it.
bool WorldPainter::MakeRoomToStretch(float share, bool goesAway) {
    constexpr float Room = 1.1f, TooMuch = 1.9f;
    const int width = CeilToInt(size.x * share) + 2, height = CeilToInt(size.y * share) + 2;
    const auto holds = [](int has, int needs) { return has >= needs && has <= needs * TooMuch; };
    if (holds(stretched.width, width) && holds(stretched.height, height)) return false;
    const auto most = [](float length) { return CeilToInt(length * MuchLarger) + 2; };
    const auto withRoom = [goesAway](int length) {
        return CeilToInt(static_cast<float>(length) * (goesAway ? MuchLarger : Room));
    };
    stretched.width = std::min(withRoom(width), most(size.x));
    stretched.height = std::min(withRoom(height), most(size.y));
    stretched.pixels.reserve(static_cast<size_t>(most(size.x)) * static_cast<size_t>(most(size.y)));
    stretched.pixels.resize(static_cast<size_t>(stretched.width) * static_cast<size_t>(stretched.height));
    stretched.id = {};
    return true;
}

// Hardly anything in it changes while it stays. When the camera has left it, it moves to where the camera is going.
void WorldPainter::PlaceStretched(const Camera& camera, const Motion& motion, float scale, bool isNew) {
    const Eye own = *this;
    const Vector2 whole{static_cast<float>(stretched.width), static_cast<float>(stretched.height)};
    Look(camera, stretchedFrom, camera.orthographicSize, whole, scale);
    const Vector2 off = See(own.eye).at - whole / 2, room = (whole - own.size * (scale / own.view.scale)) / 2;
    if (!isNew && std::abs(off.x) <= room.x && std::abs(off.y) <= room.y) return;
    // There it needs most of the room.
    const Vector2 way = (See(own.eye + motion.step).at - See(own.eye).at) * (motion.goesAway ? 4.0f : 10.0f);
    const Vector2 ahead{Clamp(way.x, 1 - room.x, room.x - 1), Clamp(way.y, 1 - room.y, room.y - 1)};
    stretchedFrom = own.eye + view.right * (ahead.x / scale) - view.up * (ahead.y / scale);
    Look(camera, stretchedFrom, camera.orthographicSize, whole, scale);
}

// What lies behind the eye is not seen, and what reaches across it would fill the picture. One stands on the ground,
// though, and walks through clouds.
bool WorldPainter::IsCut(const Renderer& renderer, const Bounds& box) const {
    constexpr float Near = 0.3f;  // metres
    const float ahead = Dot(box.center - eye, view.forward), half = std::abs(view.forward.x) * box.extents.x +
                                                                    std::abs(view.forward.y) * box.extents.y +
                                                                    std::abs(view.forward.z) * box.extents.z;
    const bool mayBeAround = As<const GroundModel>(&renderer) || As<const ParticleSystem>(&renderer);
    return ahead + (mayBeAround ? half : -half) < Near;
}

float WorldPainter::Drawable(float scale, const Bounds& box) const {
    if (isOrthographic) return scale;
    return std::min(scale, std::max(size.x, size.y) * 0.75f / std::max(box.extents.Length(), 0.01f));
}

void WorldPainter::DrawWorld(const Camera& camera, const Eye* soon, Strokes& brush) {
    // What is drawn for a screen stands on its own.
    if (camera.target.empty()) brush.Fill(brush.Clip(), Color::Hex(0x8A7350));
    InView inView = FindVisible(camera, soon);
    DrawGround(inView, brush);
    Prepare(inView, soon);
    if (onlyGround) {
        inView.things.clear();
        inView.people.clear();
        inView.clouds.clear();
    }
    DrawWhatStands(inView, brush);
    DrawWhatIsInTheAir(inView, brush);
    brush.drawnNow = nullptr;
    withSigns.clear();
    for (const Item& item : items) {
        if (item.solid && item.from == 0 && item.solid->Sign()) withSigns.push_back(item.solid);
    }
}

WorldPainter::InView WorldPainter::FindVisible(const Camera& camera, const Eye* soon) const {
    InView found;
    const Rect screen{-size.x * 0.1f, -size.y * 0.1f, size.x * 1.2f, size.y * 1.2f};
    for (const Renderer* renderer : Renderer::All()) {
        if (!(camera.cullingMask >> renderer->Owner().Layer() & 1)) continue;
        const Bounds box = renderer->WorldBounds();
        const Spot spot = See(box.center);
        const float reach = (box.extents.x + box.extents.y + box.extents.z) * spot.scale;
        if (!isOrthographic && IsCut(*renderer, box)) continue;
        if (!Rect{spot.at.x - reach, spot.at.y - reach, 2 * reach, 2 * reach}.Overlaps(screen)) continue;
        if (auto* figure = As<const FigureModel>(renderer)) {
            found.people.push_back({figure, Drawable(See(figure->Owner().Position()).scale, box)});
        } else if (auto* solid = As<const SolidModel>(renderer)) {
            found.things.push_back(solid);
            if (IsSolid(*solid))
                found.modelled.push_back({solid, SolidScale(*this, *solid), soon ? SolidScale(*soon, *solid) : 0});
        } else if (auto* ground = As<const GroundModel>(renderer)) {
            found.lands.push_back(ground);
        } else if (auto* mark = As<const GroundMark>(renderer)) {
            found.marks.push_back(mark);
        } else if (auto* particles = As<const ParticleSystem>(renderer)) {
            if (!particles->Owner().GetAbove<Canvas>()) found.clouds.push_back(particles);
        }
    }
    return found;
}

void WorldPainter::DrawGround(const InView& inView, Strokes& brush) {
    for (const GroundModel* ground : inView.lands) {
        brush.drawnNow = &ground->Owner();
        grounds.Draw(*ground, *this, LightOn(*ground), isSharp, brush);
    }
    for (const GroundMark* mark : inView.marks) {
        brush.drawnNow = &mark->Owner();
        if (!mark->isInAir) DrawMark(*mark, brush);
    }
}

void WorldPainter::Prepare(InView& inView, const Eye* soon) {
    isReady = solids.Prepare(inView.modelled, view, isSharp) && soon;
    if (!solids.AreAllShown()) pictures.LackSomething();
    if (soon && soon->view.scale != view.scale) {
        for (const GroundModel* ground : inView.lands) isReady &= grounds.Await(*ground, *soon);
    }
    figures.Prepare(inView.people, view, isSharp, !isOrthographic);
}

void WorldPainter::DrawWhatStands(const InView& inView, Strokes& brush) {
    items.clear();
    for (const SolidModel* thing : inView.things) {
        brush.drawnNow = &thing->Owner();
        if (!inView.lands.empty()) DrawShadow(*thing, brush);  // there is something to fall on
        AddItems(*thing, items);
    }
    for (const FigurePictures::Seen& person : inView.people) {
        brush.drawnNow = &person.figure->Owner();
        DrawFigure(person, brush, true);
        items.push_back({.depth = DepthOf(person.figure->Owner().Position()), .person = &person});
    }
    for (const ParticleSystem* cloud : inView.clouds)
        items.push_back({.depth = cloud->shape == EmitterShape::View ? std::numeric_limits<float>::lowest()
                                                                     : DepthOf(cloud->Owner().Position()),
                         .particles = cloud});
    std::stable_sort(items.begin(), items.end(), [](const Item& a, const Item& b) { return a.depth > b.depth; });
    for (const Item& item : items) {
        const Renderer& its = item.solid    ? static_cast<const Renderer&>(*item.solid)
                              : item.person ? static_cast<const Renderer&>(*item.person->figure)
                                            : *item.particles;
        brush.drawnNow = &its.Owner();
        if (item.solid) DrawSolid(*item.solid, item, brush);
        else if (item.person) DrawFigure(*item.person, brush, false);
        else DrawParticles(*item.particles, brush);
    }
}

void WorldPainter::DrawWhatIsInTheAir(const InView& inView, Strokes& brush) {
    for (const GroundMark* mark : inView.marks) {
        brush.drawnNow = &mark->Owner();
        if (mark->isInAir) DrawMark(*mark, brush);
    }
    for (const GroundModel* ground : inView.lands) {
        brush.drawnNow = &ground->Owner();
        DrawAir(*ground, brush);
    }
}

// ---- the ground ----

void WorldPainter::DrawMark(const GroundMark& mark, Strokes& brush) {
    const Color hour = LightOn(mark), light = mark.isLight ? Color::White().WithAlpha(GlowOf(mark, hour)) : hour;
    if (light.a <= 0) return;
    const float scale = See(mark.Owner().Position()).scale;
    if (mark.isRound && Drawable(scale, mark.WorldBounds()) == scale) return DrawRoundMark(mark, light, brush);
    const auto point = [&](size_t i) {
        const GroundMark::Corner& corner = mark.corners[i];
        return Brush::Point{See(mark.Owner().ToWorld(corner.place)).at, corner.color * light, {}};
    };
    for (size_t i = 0; i + 2 < mark.corners.size(); i += 3) brush.Triangle(point(i), point(i + 1), point(i + 2));
}

// Most of them move with somebody: one picture does for all places where its edges lie within a pixel of these.
void WorldPainter::DrawRoundMark(const GroundMark& mark, Color light, Strokes& brush) {
    const Vector3 center = mark.Owner().Position(), grown = mark.Owner().WorldScale();
    const Vector2 middle = See(center).at;
    const auto placeOf = [&](Vector3 place) {
        return See(center + Vector3{place.x * grown.x, place.y * grown.y, place.z * grown.z}).at - middle;
    };
    PictureKey key('m');
    float reach = 0;
    for (const GroundMark::Corner& corner : mark.corners) {
        key = PictureKey(key.value, corner.place, corner.color);
        reach = std::max(reach, corner.place.Length());
    }
    for (const Vector2 across :
         {placeOf({reach, 0, 0}) - placeOf({-reach, 0, 0}), placeOf({0, 0, reach}) - placeOf({0, 0, -reach})})
        key = PictureKey(key.value, RoundToInt(across.x / 2), RoundToInt(across.y / 2));
    const Bitmap& picture = pictures.Kept(key, [&] {
        std::vector<Brush::Point> points;
        Vector2 most;
        for (const GroundMark::Corner& corner : mark.corners) {
            points.push_back({placeOf(corner.place), corner.color, {}});
            most = {std::max(most.x, std::abs(points.back().at.x)), std::max(most.y, std::abs(points.back().at.y))};
        }
        const int wide = CeilToInt(most.x) + 1, tall = CeilToInt(most.y) + 1;
        Bitmap drawn(2 * wide, 2 * tall);
        for (Brush::Point& point : points) point.at += Vector2{static_cast<float>(wide), static_cast<float>(tall)};
        Brush own(drawn);
        for (size_t i = 0; i + 2 < points.size(); i += 3) own.Triangle(points[i], points[i + 1], points[i + 2]);
        return drawn;
    });
    brush.Draw(picture, RoundToInt(middle.x) - picture.width / 2, RoundToInt(middle.y) - picture.height / 2, light);
}

// What the hour and the weather do to everything, as far as it isn't done to each thing.
void WorldPainter::DrawAir(const GroundModel& ground, Strokes& brush) {
    const float saturation = ground.Number("_Saturation", 1);
    if (std::abs(saturation - 1) > 0.01f) brush.Saturate(saturation);
    const float start = ground.Number("_FogYStartPos"), height = ground.Number("_FogHeight");
    constexpr float Steps = 24;  // each of them is drawn anew
    const float thick = height > 0 ? Clamp01(1 - (ground.Owner().Position().y - start) / height) : 0;
    brush.Fill(brush.Clip(), Color::Hex(0xDCE4E6, std::round(thick * Steps) / Steps) * LightOn(ground));
}

// ---- what stands on the ground ----

float WorldPainter::SolidScale(const Eye& from, const SolidModel& model) const {
    if (isOrthographic) {
        // One that is much larger than the screen, as a wire over the whole city, is stretched, too.
        constexpr float MostPixels = 1080 * 1920;
        const Vector3 half = model.WorldBounds().extents;
        const auto across = [half](Vector3 way) {
            return 2 * (std::abs(way.x) * half.x + std::abs(way.y) * half.y + std::abs(way.z) * half.z);
        };
        const float area = across(from.view.right) * across(from.view.up);
        return std::min(from.view.scale, std::sqrt(MostPixels / std::max(area, 1.0f)));
    }
    const float scale = Drawable(from.See(model.Owner().Position()).scale, model.WorldBounds());
    return restsFor > 0 ? std::round(scale * 64) / 64 : std::exp2(std::ceil(std::log2(scale) * 2) / 2);
}

float WorldPainter::StretchOf(const Spot& spot, const SolidPicture& picture) {
    const float stretch = spot.scale / picture.scale;
    return std::abs(stretch - 1) < 2e-3f ? 1 : stretch;
}

void WorldPainter::DrawShadow(const SolidModel& model, Strokes& brush) {
    if (model.Leans()) return;  // it hangs in the air
    const Spot spot = See(model.Owner().Position());
    if (IsSolid(model)) {
        const SolidPicture& picture = solids.Of(model);
        const float stretch = StretchOf(spot, picture);
        const float glow = picture.pool.IsEmpty() ? 0 : PoolOf(model, LightOn(model));
        if (stretch == 1) {
            const int x = RoundToInt(spot.at.x), y = RoundToInt(spot.at.y);
            brush.Draw(picture.shadow, x + picture.shadowX, y + picture.shadowY);
            if (glow > 0) brush.Shine(picture.pool, x + picture.poolX, y + picture.poolY, glow);
        } else if (!picture.shadow.IsEmpty()) {
            auto corner = [&](int x, int y) {
                return spot.at + Vector2{static_cast<float>(x), static_cast<float>(y)} * stretch;
            };
            auto wide = [&](const Bitmap& part) { return Vector2{static_cast<float>(part.width) * stretch, 0}; };
            auto tall = [&](const Bitmap& part) { return Vector2{0, static_cast<float>(part.height) * stretch}; };
            brush.Draw(picture.shadow, corner(picture.shadowX, picture.shadowY), wide(picture.shadow),
                       tall(picture.shadow));
            if (glow > 0)
                brush.Shine(picture.pool, corner(picture.poolX, picture.poolY), wide(picture.pool), tall(picture.pool),
                            glow);
        }
        return;
    }
    const float width = model.Size().x * 1.1f * spot.scale;
    const int wide = std::max(4, RoundToInt(width)), tall = std::max(3, wide * 2 / 5);
    const Bitmap& shadow = pictures.Kept(PictureKey('o', wide, tall), [&] {
        return SoftBall(64).Resized(wide, tall).Silhouette(Color::Hex(0x1A1420, 0.5f), 0);
    });
    brush.Draw(shadow, RoundToInt(spot.at.x) - wide * 2 / 5, RoundToInt(spot.at.y) - tall / 2);
}

void WorldPainter::AddItems(const SolidModel& model, std::vector<Item>& items) {
    const float depth = DepthOf(model.Owner().Position());
    const Vector3 size = model.Size();
    if (!IsSolid(model) || std::max(size.x, size.z) < 1.3f * std::min(size.x, size.z) || !isOrthographic) {
        items.push_back({.depth = depth, .solid = &model});
        return;
    }
    // Somebody may stand before one end of a long thing and behind the other: each part has its own depth.
    const SolidPicture& picture = solids.Of(model);
    const float scale = picture.scale;
    if (picture.body.IsEmpty()) return;
    const Quaternion rotation = model.Owner().Rotation();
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
        items.push_back(
            {.depth = depth + middle, .solid = &model, .from = from, .to = std::min(from + step, picture.body.width)});
    }
}

void WorldPainter::Stand(const Bitmap& picture, Vector2 at, Strokes& brush, Color tint) {
    brush.Draw(picture, RoundToInt(at.x) - picture.width / 2, RoundToInt(at.y) - picture.height, tint);
}

void WorldPainter::DrawSolid(const SolidModel& model, const Item& item, Strokes& brush) {
    const Spot spot = See(model.Owner().Position());
    const Color light = LightOn(model);
    if (auto* prop = As<const PropModel>(&model); prop && !prop->IsModelled()) {
        const int height = RoundToInt(prop->size.y * model.Owner().WorldScale().y * spot.scale);
        if (!prop->picture || height < 2) return;
        const bool isEmoji = prop->picture->shape == SpriteShape::None && prop->picture->file.empty();
        Stand(
            isEmoji ? pictures.Emoji(prop->picture->glyph, height) : pictures.SpriteIn(*prop->picture, height, height),
            spot.at + Vector2{0, spot.scale * 0.15f}, brush, light);
        return;
    }
    const SolidPicture& picture = solids.Of(model);
    const float stretch = StretchOf(spot, picture), glow = picture.light.IsEmpty() ? 0 : GlowOf(model, light);
    const Vector2 corner =
        spot.at + Vector2{static_cast<float>(picture.bodyX), static_cast<float>(picture.bodyY)} * stretch;
    const Vector2 wide{static_cast<float>(picture.body.width) * stretch, 0},
        tall{0, static_cast<float>(picture.body.height) * stretch};
    const int x = RoundToInt(spot.at.x) + picture.bodyX, y = RoundToInt(spot.at.y) + picture.bodyY;
    const Area before = brush.Clip();
    if (item.to > 0) {
        auto column = [&](int at) {
            return stretch == 1 ? x + at : RoundToInt(corner.x + static_cast<float>(at) * stretch);
        };
        brush.SetClip(before.And({column(item.from), before.top,
                                  column(item.to) + (stretch != 1 && item.to == picture.body.width), before.bottom}));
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

// None lies under a button of what is over the world.
void WorldPainter::DrawSigns(Strokes& brush, bool isUnderControls) {
    const Spent here("signs");
    int number = 0;
    for (const SolidModel* model : withSigns) {
        const Spot spot =
            See(model->Owner().Position() + Vector3{0, model->SignHeight() * model->Owner().WorldScale().y, 0});
        const float height = Clamp(3.4f * spot.scale, size.y / 60, size.y / 18);
        const Vector2 foot = spot.at + Vector2{0, height * 0.25f};
        if (isUnderControls) {
            const Vector2 corner = Screen::Get().FromPixel({foot.x - height / 2, size.y - foot.y});
            const float side = height / Screen::Get().PixelsPerUnit();
            if (LiesUnderControls({corner.x, corner.y, side, side})) continue;
        }
        if (isSharp || restsFor > 4 + number++) {
            Stand(pictures.Sign(*model->Sign(), RoundToInt(height)), foot, brush, Color::White());
            continue;
        }
        const float step = std::exp2(std::round(std::log2(height) * 2) / 2);
        const Bitmap& sign = pictures.Sign(*model->Sign(), RoundToInt(step));
        const Vector2 area = Vector2{static_cast<float>(sign.width), static_cast<float>(sign.height)} * (height / step);
        brush.Draw(sign, foot - Vector2{area.x / 2, area.y}, {area.x, 0}, {0, area.y});
    }
}

void WorldPainter::DrawFigure(const FigurePictures::Seen& person, Strokes& brush, bool isShadow) {
    const FigurePicture* picture = person.picture;
    if (!picture || picture->body.IsEmpty()) return;
    const FigureModel& figure = *person.figure;
    const Spot spot = See(figure.Owner().Position());
    const Bitmap& drawn = isShadow ? picture->shadow : picture->body;
    const int grows = isShadow ? picture->shadowGrows : 1;
    const Vector2 corner{static_cast<float>(isShadow ? picture->shadowX : picture->bodyX),
                         static_cast<float>(isShadow ? picture->shadowY : picture->bodyY)};
    const Color light = isShadow ? Color::White() : LightOn(figure);
    const float stretch = spot.scale * figure.height * figure.Owner().WorldScale().y / picture->scale;
    // Less than a pixel.
    const bool isItsSize = std::abs(stretch - 1) * static_cast<float>(std::max(drawn.width, drawn.height) * grows) < 1;
    const float grown = (isItsSize ? 1 : stretch) * static_cast<float>(grows);
    const int x = RoundToInt(spot.at.x + corner.x), y = RoundToInt(spot.at.y + corner.y);
    const Vector2 at = isItsSize ? Vector2{static_cast<float>(x), static_cast<float>(y)} : spot.at + corner * stretch;
    const Area whole = brush.Clip();
    for (const Area& part : isShadow ? picture->shadowParts : picture->bodyParts) {
        const auto pixelAt = [grown](float start, int place) {
            return RoundToInt(start + static_cast<float>(place) * grown);
        };
        brush.SetClip(whole.And({pixelAt(at.x, part.left), pixelAt(at.y, part.top), pixelAt(at.x, part.right),
                                 pixelAt(at.y, part.bottom)}));
        if (!isItsSize)
            brush.Draw(drawn, at, {static_cast<float>(drawn.width) * grown, 0},
                       {0, static_cast<float>(drawn.height) * grown}, light);
        else if (grows > 1) brush.DrawGrown(drawn, grows, x, y);
        else brush.Draw(drawn, x, y, light);
    }
    brush.SetClip(whole);
}

void DrawParticle(const ParticleSystem& system, const Particle& particle, Vector2 at, float size, Color tint,
                  Pictures& pictures, Strokes& brush) {
    if (size < 1) return;
    const Color color = system.ColorOf(particle) * tint;
    if (!system.sprite) {  // round, so that it needs no turning
        // Of the large ones few sizes must do.
        const int step = std::max(4, static_cast<int>(std::bit_floor(static_cast<unsigned>(size))) / 16);
        const int wide = (RoundToInt(size) + step - 1) / step * step;
        const Bitmap& cloud = pictures.Kept(PictureKey('p', wide), [wide] { return SoftBall(wide); });
        return brush.Draw(cloud, RoundToInt(at.x) - wide / 2, RoundToInt(at.y) - wide / 2, color);
    }
    const bool isEmoji = system.sprite->shape == SpriteShape::None && system.sprite->file.empty();
    const int wide = size > 128 ? 256 : 64;
    const float shape = system.sprite->size.y / system.sprite->size.x;  // its height, of its width
    const Bitmap& picture = isEmoji
                                ? pictures.Emoji(system.sprite->glyph, 64)
                                : pictures.SpriteIn(*system.sprite, wide, RoundToInt(shape * static_cast<float>(wide)));
    const float c = Cos(particle.angle * DegreesToRadians) * size, s = Sin(particle.angle * DegreesToRadians) * size;
    const Vector2 right{c, s}, down{-s * shape, c * shape};
    brush.Draw(picture, at - (right + down) * 0.5f, right, down, color);
}

const std::vector<Particle>& WorldPainter::ParticlesOf(const ParticleSystem& system) {
    constexpr float Least = 0.2f, Most = 0.5f, Shades = 8;  // seconds of a step, and what it may change of a pixel
    if (system.sprite || system.gravity != 0 || isSharp) return system.Particles();
    const float size = std::max(system.size.x, 0.01f), life = std::max(system.lifetime.x, 0.01f);
    const float edge = system.speed.y + std::abs(system.growth - 1) * system.size.y / 2 / life;  // metres a second
    const float step = Shades / ((2 * edge / size + 2 / life) * system.color.a * 255 + 1);
    // What is quicker and as soft as smoke moves in every other picture.
    const bool isSmoke = system.size.x > 1 && system.lifetime.x > 2;
    if (step < Least && !isSmoke) return system.Particles();
    Slow& slow = slowOnes[&system];
    if (frame >= slow.until)
        slow = {system.Particles(), frame + (step < Least ? 2 : RoundToInt(60 * std::min(step, Most)))};
    return slow.particles;
}

void WorldPainter::DrawParticles(const ParticleSystem& system, Strokes& brush) {
    const Color light = LightOn(system);
    for (const Particle& particle : ParticlesOf(system)) {
        const float across = system.SizeOf(particle);
        if (!isOrthographic && Dot(particle.position - eye, view.forward) < across) continue;  // one is in it
        const Spot spot = See(particle.position);
        DrawParticle(system, particle, spot.at, across * spot.scale, light, pictures, brush);
    }
}

}  // namespace dawn
