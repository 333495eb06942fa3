#include "engine/canvas/Graphic.h"

#include <algorithm>
#include <limits>

#include "engine/base/Fields.h"
#include "engine/canvas/ImageEffect.h"
#include "engine/graphics/KeyedTexts.h"
#include "engine/motion/SkeletalAnimation.h"
#include "engine/scene/RectTransform.h"

namespace dawn {

void Graphic::Describe(Fields& fields) { FIELDS(color, takesTaps); }

void Look::Describe(Fields& fields) { FIELDS(top, bottom, border, borderWidth, radius, shadow, shine, lip, details); }

void LetterLook::Describe(Fields& fields) { FIELDS(size, color, bold, outlined, upperCase, heading); }

// ---- Ground ----

static float Brightness(Color c) { return 0.3f * c.r + 0.59f * c.g + 0.11f * c.b; }

bool Ground::IsLight() const { return fill.a > 0 && Brightness(fill) > 0.56f; }

Color Ground::Readable(Color letters) const {
    constexpr Color Ink = Color::Hex(0x33241A), QuietInk = Color::Hex(0x6A5238), Cream = Color::Hex(0xFFF4DA);
    const float bright = Brightness(letters);
    const auto [low, high] = std::minmax({letters.r, letters.g, letters.b});
    if (!IsLight()) return bright < 0.35f && high - low < 0.25f ? Cream.WithAlpha(letters.a) : letters;
    if (bright < 0.42f) return letters;
    if (high - low < 0.3f) return Lerp(QuietInk, Ink, (bright - 0.7f) / 0.2f).WithAlpha(letters.a);
    // The same colour, deep enough to be read.
    const float grey = low * 0.8f;
    const Color pure{letters.r - grey, letters.g - grey, letters.b - grey, 1};
    const float share = 0.34f / std::max(Brightness(pure), 0.34f);
    return {pure.r * share, pure.g * share, pure.b * share, letters.a};
}

// ---- Image ----

void Image::Describe(Fields& fields) {
    Graphic::Describe(fields);
    FIELDS(sprite, look, way, fill, keepsShape);
}

// Pictures without a size fit themselves into any.
static Vector2 SizeOf(const Sprite& sprite) { return sprite.size == Vector2{} ? Vector2{128, 128} : sprite.size; }

Vector2 Image::PreferredSize() const { return sprite && !look ? SizeOf(*sprite) : Vector2{}; }

void Image::SetNativeSize() {
    if (sprite && HasOwner()) Owner().MakeRect().SetSize(SizeOf(*sprite));
}

void Image::ShowSprite(Sprite* shown, Color shownColor, bool inItsOwnSize) {
    sprite = shown;
    color = shownColor;
    if (inItsOwnSize) SetNativeSize();
}

// From the upper left corner. The last ones are cut off.
static void DrawTiles(Painter& painter, const Placed& place, const Sprite& sprite, Color tint) {
    const Vector2 size = SizeOf(sprite);
    const Rect& all = place.rect;
    if (size.x < 1 || size.y < 1) return;
    painter.PushClip(place);
    Placed tile = place;
    for (float top = all.y + all.height; top > all.y; top -= size.y) {
        for (float left = all.x; left < all.x + all.width; left += size.x) {
            tile.rect = {left, top - size.y, size.x, size.y};
            painter.DrawSprite(tile, sprite, tint, FillWay::None, 1);
        }
    }
    painter.PopClip();
}

void Image::Draw(Painter& painter, const Placed& place, Color tint) const {
    if (look) painter.DrawLook(place, *look, tint);
    if (!sprite) return;
    const auto* effect = HasOwner() ? Owner().Get<ImageEffect>() : nullptr;
    const ImageEffectMode mode = effect && effect->IsEnabled() ? effect->Now() : ImageEffectMode::None;
    if (mode == ImageEffectMode::Tiles) return DrawTiles(painter, place, *sprite, tint);
    Placed picture = place;
    Rect& rect = picture.rect;
    if (keepsShape && sprite->size.x > 0 && sprite->size.y > 0) {
        const float scale = std::min(rect.width / sprite->size.x, rect.height / sprite->size.y);
        const Vector2 size = sprite->size * scale;
        rect = {rect.x + (rect.width - size.x) / 2, rect.y + (rect.height - size.y) / 2, size.x, size.y};
    }
    if (auto* artist = mode == ImageEffectMode::None ? nullptr : As<ImageEffectPainter>(&painter)) {
        if (mode == ImageEffectMode::Grey) return artist->DrawGrey(picture, *sprite, tint);
        return artist->DrawOutlined(picture, *sprite, tint);
    }
    auto* animation = HasOwner() ? Owner().Get<SkeletalAnimation>() : nullptr;
    const Moment moment = animation ? animation->Now() : Moment();
    if (moment.motion) return painter.DrawMoving(picture, *sprite, tint, moment);
    painter.DrawSprite(picture, *sprite, tint, way, way == FillWay::None ? 1 : Clamp01(fill));
}

// ---- Label ----

void Label::Describe(Fields& fields) {
    Graphic::Describe(fields);
    FIELDS(text, key, size, shrinks, upperCase, bold, heading, outlined, wraps, align);
}

const std::string& Label::Text() const {
    if (!key.empty() && keyRead != KeyedTexts::Get().Changes()) {
        keyRead = KeyedTexts::Get().Changes();
        text = KeyedTexts::Get().Read(key);
        layout = nullptr;
        oneLine.width = wrapped.width = -1;
    }
    return text;
}

void Label::SetKey(std::string written) {
    key = std::move(written);
    keyRead = 0;
}

void Label::SetText(std::string value) {
    key.clear();
    if (text == value) return;
    text = std::move(value);
    layout = nullptr;
    oneLine.width = wrapped.width = -1;
}

Vector2 Label::PreferredSize() const { return PreferredSize(0); }

Vector2 Label::PreferredSize(float width) const {
    Text();
    const TextLook now = TextLookNow();
    auto sizeWithin = [&](float limit) {
        // Rather than cut a word it gets smaller letters, and then it needs no second line.
        if (limit > 0 && wraps && shrinks)
            return TextLayout::Fit(text, now, {limit, std::numeric_limits<float>::max()}, true).size;
        return TextLayout::Make(text, now, limit).size;
    };
    auto measure = [&](Measured& kept, float limit) {
        if (kept.width != limit || kept.look != now) kept = {now, limit, text.empty() ? Vector2{} : sizeWithin(limit)};
        return kept.size;
    };
    const Vector2 inOneLine = measure(oneLine, 0);
    if (width <= 0 || inOneLine.x <= width) return inOneLine;
    const Vector2 inLines = measure(wrapped, width);
    return {inLines.x, std::max(inLines.y, inOneLine.y)};
}

void Label::Draw(Painter& painter, const Placed& place, Color tint) const { DrawOn({}, painter, place, tint); }

void Label::DrawOn(const Ground& ground, Painter& painter, const Placed& place, Color tint) const {
    if (Text().empty()) return;
    const TextLook now = TextLookNow();
    const Vector2 area = place.rect.Size();
    if (!layout || layoutLook != now || layoutArea != area || layoutGround != ground) {
        auto made = std::make_shared<TextLayout>(TextLayout::Fit(text, now, area, shrinks));
        if (outlined && !ground.IsLight()) made->outline = ground.edge;
        for (TextLayout::Piece& piece : made->pieces) {
            if (piece.color.a > 0) piece.color = ground.Readable(piece.color);
        }
        layout = std::move(made);
        layoutGround = ground;
        layoutLook = now;
        layoutArea = area;
    }
    painter.DrawText(place, *layout, ground.Readable(color) * tint);
}

}  // namespace dawn
