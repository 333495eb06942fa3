/*
 * Draws the parts of a canvas into a pixel picture through a brush. Places come in canvas units,
 * with the origin in the middle and y going up, and ToPixel turns them into pixels with y going
 * down. Looks, sprites and letters get a ready picture in the right pixel size from `pictures` and
 * hand it to Put, which copies it straight or lays it along turned axes; InColors then cuts the
 * area up where gradients lie over it. Meshes, particles and camera targets go to the brush
 * without Put. Clips and gradients are stacks, so pushes and pops must come in pairs.
 */
#include "player/paint/CanvasPainter.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "engine/base/Frame2D.h"
#include "engine/canvas/Look.h"
#include "engine/graphics/Font.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/graphics/Sprite.h"
#include "engine/graphics/TextLayout.h"
#include "engine/models/figures/FigureLook.h"
#include "engine/text/Text.h"
#include "player/paint/Surfaces.h"
#include "player/paint/WorldPainter.h"

namespace dawn {

// The middle is taken from the brush's clip once, so the clip must cover the whole picture at this
// moment. Clips pushed later don't move the origin.
CanvasPainter::CanvasPainter(Pictures& pictures, Strokes& brush, float pixelsPerUnit, FindTarget findTarget)
    : pictures(pictures),
      brush(brush),
      middle{static_cast<float>(brush.Clip().Width()) / 2, static_cast<float>(brush.Clip().Height()) / 2},
      scale(pixelsPerUnit),
      findTarget(std::move(findTarget)) {}

// With a clip of 800 by 600 and a scale of 2, the canvas point (10, 20) lands on pixel (420, 260).
Vector2 CanvasPainter::ToPixel(Vector2 p) const { return {middle.x + p.x * scale, middle.y - p.y * scale}; }

// The pixels that have these points at their ends.
static Area AreaAround(const std::array<Vector2, 4>& points) {
    // For a turned rectangle this is the upright box around its four corners, larger than the
    // rectangle itself. Edges are rounded, not sizes, so two rectangles that share an edge also
    // share it in pixels.
    Frame2D frame;
    for (Vector2 p : points) frame.Add(p);
    return {RoundToInt(frame.low.x), RoundToInt(frame.low.y), RoundToInt(frame.high.x), RoundToInt(frame.high.y)};
}

Area CanvasPainter::PixelsOf(const Placed& place) const {
    const Rect& r = place.rect;
    return AreaAround({ToPixel(place.At({r.x, r.y})), ToPixel(place.At({r.Right(), r.y})),
                       ToPixel(place.At({r.x, r.Top()})), ToPixel(place.At({r.Right(), r.Top()}))});
}

// `from` has y going up like the canvas, so a positive y begins above the rectangle. Margin and
// `more` count pixels of the picture. The margin isn't multiplied by `grows`, so a picture that
// grows has to come without one.
void CanvasPainter::Put(const Placed& place, const Bitmap& picture, Color color, Vector2 from, int margin, int more,
                        int grows) {
    const Vector2 corner = ToPixel(place.At(Vector2{place.rect.x, place.rect.Top()} + from));
    const int wide = picture.width + more, tall = picture.height;
    // A plain place is snapped to whole pixels, which keeps the picture sharp. One that grows
    // can't be copied pixel by pixel and takes the way below.
    if (IsPlain(place) && grows == 1) {
        const int x = RoundToInt(corner.x) - margin, y = RoundToInt(corner.y) - margin;
        return InColors({x, y, x + wide, y + tall}, color, [&](Color now) { brush.Draw(picture, x, y, now, more); });
    }
    // Canvas axes as pixel directions: y changes its sign, and down is the opposite of up. For a
    // plain place they are (1, 0) and (0, 1).
    const Vector2 pixelRight{place.right.x, -place.right.y}, pixelDown{-place.up.x, place.up.y};
    // The margin is stepped back along the turned axes, so that the picture's inner corner, not
    // its margin, lies on the rectangle's corner.
    const Vector2 start = corner - (pixelRight + pixelDown) * static_cast<float>(margin);
    const Vector2 right = pixelRight * static_cast<float>(wide * grows),
                  down = pixelDown * static_cast<float>(tall * grows);
    InColors(AreaAround({start, start + right, start + down, start + right + down}), color,
             [&](Color now) { brush.Draw(picture, start, right, down, now, more); });
}

// Multiplies the gradients that cover this pixel; one whose rectangle doesn't contain it changes
// nothing. A tint holds only a pointer to its colours, so these must live until PopColors.
Color CanvasPainter::ColorAt(Vector2 pixel) const {
    Color all = Color::White();
    for (const Tint& tint : tints) {
        // ToPixel backwards, since gradients are laid out in canvas units.
        const auto inside = PointOn(tint.place, {(pixel.x - middle.x) / scale, (middle.y - pixel.y) / scale});
        if (inside) all = all * tint.colors->At(tint.place.rect, *inside);
    }
    return all;
}

template <class Draw>
void CanvasPainter::InColors(const Area& area, Color color, Draw draw) {
    // Without gradients there is one draw and the clip stays untouched.
    if (tints.empty()) return draw(color);
    constexpr int Fine = 4;  // pixels that look alike
    // Only what lies inside the present clip is walked through. If nothing does, the loops below
    // draw nothing.
    const Area outer = brush.Clip(), inside = area.And(outer);
    // Half a square is added, so the colour is that of the middle of a 4 by 4 square.
    const auto colorAt = [this](int x, int y) {
        return ColorAt({static_cast<float>(x) + Fine / 2.0f, static_cast<float>(y) + Fine / 2.0f});
    };
    for (int y = inside.top; y < inside.bottom; y += Fine) {
        // If both ends of a strip have the same colour, as when colours run from top to bottom,
        // the strip is drawn at once. Otherwise it takes a draw for each 4 pixels.
        const bool isLevel = colorAt(inside.left, y) == colorAt(inside.right, y);
        const int step = isLevel ? inside.Width() : Fine;
        for (int x = inside.left; x < inside.right; x += step) {
            // `draw` draws the whole picture each time, and the clip lets just this piece through.
            // The And keeps the last pieces from reaching over the edge.
            brush.SetClip(Area{x, y, x + step, y + Fine}.And(inside));
            draw(color * colorAt(x, y));
        }
    }
    // Needed because the loop has narrowed the clip; what is drawn next would otherwise be cut to
    // the last piece.
    brush.SetClip(outer);
}

void CanvasPainter::DrawLook(const Placed& place, const Look& look, Color color) {
    if (pictures.IsLate()) return;
    Vector2 size = PixelSize(place);
    // A plain place takes its size from the rounded edges, so that the picture ends exactly where
    // its neighbour begins. From 10.4 and 20.3 wide it covers 10 to 31, which is 21 pixels, while
    // rounding the width alone would give 20.
    if (IsPlain(place)) {
        const Area area = PixelsOf(place);
        size = {static_cast<float>(area.Width()), static_cast<float>(area.Height())};
    }
    if (size.x < 1 || size.y < 1) return;
    const int width = RoundToInt(size.x), height = RoundToInt(size.y);
    // If there is no such target, the look is drawn below like others.
    if (look.Has(LookDetails::City) && PutTarget(place, "City", color)) return;
    if (look.Has(LookDetails::Bulbs)) {
        const auto draw = [width, height, s = scale] { return DrawBulbs(width, height, s); };
        return Put(place, pictures.Soon(PictureKey('b', width, height, scale), width, height, draw), color);
    }
    // What fills a round bar begins as its round end, cut off.
    const bool isRound = look.radius * 2 >= place.rect.height && look.borderWidth == 0;
    // Such a narrow bar is drawn as wide as it is high, with the clip showing its left part: of a
    // bar 20 high and 6 wide, the first 6 units of a circle. The call to itself gets a width equal
    // to the height, so it doesn't come here again.
    if (isRound && place.rect.width < place.rect.height) {
        Placed end = place;
        end.rect.width = place.rect.height;
        PushClip(place);
        DrawLook(end, look, color);
        return PopClip();
    }
    const SurfaceStyle style(look, scale, place.sunk);
    const Bitmap& picture = pictures.Surface(style, width, height);
    const int margin = style.Margin();
    // The surface's picture may be narrower than what it has to cover. Its middle column fills the
    // rest: with 200 pixels wanted, a margin of 5 and a picture of 60, it is there 150 times more.
    Put(place, picture, color, {}, margin, width + 2 * margin - picture.width);
    if (look.Has(LookDetails::Pin)) {
        // At a scale of 1 the pin gets 24, so its picture begins 24 units left of the middle and
        // 20 above the upper edge. The least of 4 pixels keeps it visible on small screens.
        const int pin = std::max(4, RoundToInt(24 * scale));
        const auto half = static_cast<float>(pin) / scale;
        Put(place, pictures.Kept(PictureKey('n', pin), [pin] { return DrawPin(pin); }), color,
            {place.rect.width / 2 - half, half - 4});
    }
}

namespace {

// Clears the pixels that the fill hasn't reached and leaves the others as they are. The size stays
// the same, so the part lies exactly over the whole.
Bitmap FilledPart(const Bitmap& whole, FillWay way, float fill) {
    Bitmap part = whole;
    const float wide = static_cast<float>(whole.width), tall = static_cast<float>(whole.height);
    for (int y = 0; y < part.height; ++y) {
        for (int x = 0; x < part.width; ++x) {
            const Vector2 at{(static_cast<float>(x) + 0.5f) / wide, (static_cast<float>(y) + 0.5f) / tall};
            float from = 0;  // how much must be full for this pixel to show
            switch (way) {
                case FillWay::Right: from = at.x; break;
                case FillWay::Left: from = 1 - at.x; break;
                case FillWay::Up: from = 1 - at.y; break;
                case FillWay::Down: from = at.y; break;
                // Runs clockwise from the top: just right of the top it is 0, at the right 0.25,
                // at the bottom 0.5 and at the left 0.75.
                case FillWay::Around: from = 0.5f - std::atan2(at.x - 0.5f, at.y - 0.5f) / (2 * Pi); break;
                case FillWay::None: break;
            }
            if (from > fill) part.Row(y)[x] = 0;
        }
    }
    return part;
}

// As bright as it is to the eye.
Bitmap Greyed(const Bitmap& whole) {
    Bitmap grey = whole;
    for (uint32_t& pixel : grey.pixels) {
        // The weights of red, green and blue add up to 256, so white stays 255 and no result
        // outgrows its byte. The product below copies it into three channels, and the opacity is
        // kept.
        const uint32_t bright = ((pixel >> 16 & 255) * 77 + (pixel >> 8 & 255) * 151 + (pixel & 255) * 28) >> 8;
        pixel = (pixel & 0xFF000000) | bright * 0x010101;
    }
    return grey;
}

}  // namespace

void CanvasPainter::DrawSprite(const Placed& place, const Sprite& sprite, Color color, FillWay way, float fill) {
    if (pictures.IsLate()) return;
    const Vector2 size = PixelSize(place);
    if (size.x < 1 || size.y < 1) return;
    if (way == FillWay::None || fill >= 1) {
        // One that reaches far beyond the window, as rays do, is drawn smaller.
        int grows = 1;
        while (size.x * size.y > 8 * middle.x * middle.y * static_cast<float>(grows * grows)) grows *= 2;
        // The loop above halves each side until the picture has at most twice as many pixels as
        // the window. In a window of 1000 by 500, a sprite of 2000 by 2000 is made as 1000 by 1000
        // and drawn twice as large.
        const Vector2 drawn = size / static_cast<float>(grows);
        return Put(place, pictures.SpriteIn(sprite, RoundToInt(drawn.x), RoundToInt(drawn.y)), color, {}, 0, 0, grows);
    }
    const Bitmap& whole = pictures.SpriteIn(sprite, RoundToInt(size.x), RoundToInt(size.y));
    if (fill <= 0) return;
    constexpr int steps = 512;
    // The fill is rounded to one of 512 steps, so a bar that moves slowly uses the same pictures
    // again instead of needing one for each tiny change. 0.3 becomes step 154.
    const int step = RoundToInt(fill * steps);
    const PictureKey key('w', whole.id.Value(), way, step);
    const auto draw = [&whole, way, step] { return FilledPart(whole, way, static_cast<float>(step) / steps); };
    Put(place, pictures.Soon(key, whole.width, whole.height, draw), color);
}

void CanvasPainter::DrawGrey(const Placed& place, const Sprite& sprite, Color color) {
    if (pictures.IsLate()) return;
    const Vector2 size = PixelSize(place);
    if (size.x < 1 || size.y < 1) return;
    const Bitmap& whole = pictures.SpriteIn(sprite, RoundToInt(size.x), RoundToInt(size.y));
    // The key holds the id of the sized picture, so each size of a sprite has its own grey one.
    // The letter in front keeps it apart from other pictures made of the same one.
    const PictureKey key('y', whole.id.Value());
    Put(place, pictures.Soon(key, whole.width, whole.height, [&whole] { return Greyed(whole); }), color);
}

void CanvasPainter::DrawOutlined(const Placed& place, const Sprite& sprite, Color color) {
    if (pictures.IsLate()) return;
    const Vector2 size = PixelSize(place);
    if (size.x < 1 || size.y < 1) return;
    const Bitmap& whole = pictures.SpriteIn(sprite, RoundToInt(size.x), RoundToInt(size.y));
    // A picture 216 high gets a white edge of 12 pixels and a dark line of 4 around it, so a
    // margin of 16. The least values keep both visible on small sprites.
    const int edge = std::max(2, whole.height / 18), line = std::max(1, edge / 3), margin = edge + line;
    const PictureKey key('o', whole.id.Value());
    const auto draw = [&whole, edge, line] {
        return whole.Outlined(Color::White(), edge).Outlined(Color::Hex(0x5A3A1E), line);
    };
    const Bitmap& cutOut = pictures.Soon(key, whole.width + 2 * margin, whole.height + 2 * margin, draw);
    // The cut-out takes only the opacity of `color`. The sprite goes over it without a margin, so
    // that both lie on the same corner.
    Put(place, cutOut, Color::White().WithAlpha(color.a), {}, margin);
    Put(place, whole, color);  // in its own colour, and the edge stays white
}

void CanvasPainter::DrawMoving(const Placed& place, const Sprite& sprite, Color color, const Moment& moment) {
    if (pictures.IsLate()) return;
    const Vector2 size = PixelSize(place);
    if (size.x < 1 || size.y < 1) return;
    // Figures are drawn anew in their pose. Other sprites keep one picture, which is moved, turned
    // and stretched below.
    if (auto* figure = As<const FigureLook>(&sprite)) {
        const int height = RoundToInt(size.y);
        const Bitmap& picture = pictures.FigureIn(*figure, moment, RoundToInt(size.x), height);
        // A figure that jumps has a picture higher than asked for. It begins that much higher, so
        // that its feet stay in place: 130 rows for a height of 100 begin 30 pixels above the
        // rectangle.
        const int above = std::max(0, picture.height - height);
        return Put(place, picture, color, {0, static_cast<float>(above) / scale});
    }
    // In shares of its height.
    const Pose pose = moment.motion->At(moment.share);
    // This way needs a motion in the moment. The turn is in degrees and goes clockwise: at 90 the
    // axis that pointed right points down.
    const float turn = pose[Pose::Turn].z * DegreesToRadians, c = Cos(turn), s = Sin(turn);
    Placed moved = place;
    // This `middle` is the rectangle's centre in canvas units and hides the member, which is in
    // pixels.
    const Vector2 middle = place.rect.Center(),
                  way{pose[Pose::Move].x * place.rect.height, pose[Pose::Move].y * place.rect.height};
    moved.right = (place.right * c - place.up * s) * pose[Pose::Size].x;
    moved.up = (place.right * s + place.up * c) * pose[Pose::Size].y;
    // Chosen so that the moved place puts its centre where the old one has centre plus way. It
    // therefore turns and stretches around its centre and not around the old pivot.
    moved.pivot = place.At(middle + way) - moved.right * middle.x - moved.up * middle.y;
    // The size in pixels comes from the rectangle alone, so the same sprite picture serves for the
    // whole motion.
    DrawSprite(moved, sprite, color, FillWay::None, 1);
}

// All lines around the letters first, so that none covers its neighbour.
void CanvasPainter::DrawText(const Placed& place, const TextLayout& text, Color color) {
    if (pictures.IsLate()) return;
    if (text.outline.a > 0) {
        // Gradients are for the letters, not for the lines around them. They are set aside here
        // and must be back before the letters are drawn.
        const std::vector<Tint> colors = std::exchange(tints, {});
        DrawLetters(place, text, text.outline.WithAlpha(color.a), true);
        tints = colors;
    }
    DrawLetters(place, text, color, false);
}

void CanvasPainter::DrawLetters(const Placed& place, const TextLayout& text, Color color, bool isOutline) {
    const float unit = 1 / scale;
    for (const TextLayout::Piece& piece : text.pieces) {
        const float size = piece.size * scale;
        // A sprite or an emoji stands for its whole piece, in its own colours, and has no outline.
        if (piece.sprite || piece.font == &Font::Emoji()) {
            if (isOutline) continue;
            const int high = RoundToInt(size * 1.12f);
            const Bitmap& picture =
                piece.sprite ? pictures.SpriteIn(*piece.sprite, high, high) : pictures.Emoji(piece.text, high);
            // Centred in the width that the layout left for it. At a size of 100 it is 112 high
            // and begins 91 above the line, so 21 hang below.
            const Vector2 at =
                piece.place + Vector2{(piece.width - static_cast<float>(picture.width) * unit) / 2, piece.size * 0.91f};
            Put(place, picture, Color::White().WithAlpha(color.a), at);
            continue;
        }
        const bool hasOwn = piece.color.a > 0 && !isOutline;
        // A piece with its own colour still fades with the whole text, since both opacities are
        // multiplied.
        const Color own = hasOwn ? piece.color.WithAlpha(piece.color.a * color.a) : color;
        float x = piece.place.x;
        for (size_t at = 0; at < piece.text.size();) {
            // NextCharacter also moves `at` on to the following character; the loop has no other
            // step.
            const char32_t character = NextCharacter(piece.text, at);
            if (character != ' ') {
                const Pictures::Letter& letter =
                    pictures.LetterOf(*piece.font, character, std::max(4, RoundToInt(size)), isOutline);
                Put(place, letter.shape, own,
                    {x + static_cast<float>(letter.left) * unit,
                     piece.place.y + static_cast<float>(letter.ascent) * unit});
            }
            // Steps on in canvas units by the font's exact width. Only the letter's picture is
            // rounded to pixels, so errors don't add up along a line.
            x += piece.font->WidthOf(character) * piece.size;
        }
    }
}

void CanvasPainter::DrawMesh(const Placed& place, std::span<const PaintVertex> vertices,
                             std::span<const uint16_t> indices, const Sprite* sprite) {
    // Texture places are shares of the picture, so it is taken in the sprite's own size, whatever
    // size the mesh has.
    const Bitmap* picture =
        sprite ? &pictures.SpriteIn(*sprite, RoundToInt(sprite->size.x), RoundToInt(sprite->size.y)) : nullptr;
    auto point = [&](uint16_t index) {
        const PaintVertex& vertex = vertices[index];
        const Vector2 at = ToPixel(place.At(vertex.position));
        // Gradients are worked out at the corners only. Texture y goes up while the rows of a
        // picture go down, so it is turned over.
        return Brush::Point{at, vertex.color * ColorAt(at), {vertex.texture.x, 1 - vertex.texture.y}};
    };
    // One or two indices left over at the end make no triangle and are skipped.
    for (size_t i = 0; i + 2 < indices.size(); i += 3) {
        brush.Triangle(point(indices[i]), point(indices[i + 1]), point(indices[i + 2]), picture);
    }
}

void CanvasPainter::DrawParticles(const ParticleSystem& system, Color color) {
    // Particles have their positions in canvas units already, so there is no place to go through.
    // Gradients don't reach them.
    for (const Particle& particle : system.Particles()) {
        DrawParticle(system, particle, ToPixel(particle.position.XY()), system.SizeOf(particle) * scale, color,
                     pictures, brush);
    }
}

bool CanvasPainter::PutTarget(const Placed& place, const std::string& target, Color color) {
    const Vector2 size = PixelSize(place);
    if (size.x < 1 || size.y < 1) return false;
    // There may be no function to ask, or it may have no picture; both give false, and nothing has
    // been drawn by then.
    const Bitmap* picture = findTarget ? findTarget(target, RoundToInt(size.x), RoundToInt(size.y)) : nullptr;
    if (!picture || picture->IsEmpty()) return false;
    const Vector2 corner = ToPixel(place.At({place.rect.x, place.rect.Top()}));
    // Stretches the picture over the whole rectangle, whatever its own size, and leaves gradients
    // out.
    brush.Draw(*picture, corner, Vector2{place.right.x, -place.right.y} * size.x,
               Vector2{-place.up.x, place.up.y} * size.y, color);
    return true;
}

void CanvasPainter::DrawTarget(const Placed& place, const std::string& target, Color color) {
    PutTarget(place, target, color);
}

void CanvasPainter::PushClip(const Placed& place) {
    clips.push_back(brush.Clip());
    // A clip can only narrow the one before it. For a turned place it is the upright box around
    // it.
    brush.SetClip(brush.Clip().And(PixelsOf(place)));
}

void CanvasPainter::PopClip() {
    // Needs a PushClip before it, as an empty list has no last entry.
    brush.SetClip(clips.back());
    clips.pop_back();
}

}  // namespace dawn
