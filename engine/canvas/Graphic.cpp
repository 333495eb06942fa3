#include "engine/canvas/Graphic.h"

#include "engine/base/Fields.h"
#include "engine/canvas/Look.h"
#include "engine/graphics/KeyedTexts.h"
#include "engine/motion/SkeletalAnimation.h"
#include "engine/scene/RectTransform.h"

namespace dawn {

void Graphic::Describe(Fields& fields) { FIELDS(color, takesTaps); }

void Look::Describe(Fields& fields) { FIELDS(top, bottom, border, borderWidth, radius, shadow, shine); }

void LetterLook::Describe(Fields& fields) { FIELDS(size, color, bold, outlined, upperCase); }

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

void Image::Draw(Painter& painter, const Placed& place, Color tint) const {
    if (look) painter.DrawLook(place, *look, tint);
    if (!sprite) return;
    Placed picture = place;
    Rect& rect = picture.rect;
    if (keepsShape && sprite->size.x > 0 && sprite->size.y > 0) {
        const float scale = std::min(rect.width / sprite->size.x, rect.height / sprite->size.y);
        const Vector2 size = sprite->size * scale;
        rect = {rect.x + (rect.width - size.x) / 2, rect.y + (rect.height - size.y) / 2, size.x, size.y};
    }
    auto* animation = HasOwner() ? Owner().Get<SkeletalAnimation>() : nullptr;
    const Moment moment = animation ? animation->Now() : Moment();
    if (moment.motion) return painter.DrawMoving(picture, *sprite, tint, moment);
    painter.DrawSprite(picture, *sprite, tint, way, way == FillWay::None ? 1 : Clamp01(fill));
}

// ---- Label ----

void Label::Describe(Fields& fields) {
    Graphic::Describe(fields);
    FIELDS(text, key, size, shrinks, upperCase, bold, outlined, wraps, align);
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
    auto measure = [&](Measured& kept, float limit) {
        if (kept.width != limit || kept.look != now) {
            kept = {now, limit, text.empty() ? Vector2{} : TextLayout::Make(text, now, limit).size};
        }
        return kept.size;
    };
    const Vector2 inOneLine = measure(oneLine, 0);
    return width <= 0 || inOneLine.x <= width ? inOneLine : measure(wrapped, width);
}

void Label::Draw(Painter& painter, const Placed& place, Color tint) const {
    if (Text().empty()) return;
    const TextLook now = TextLookNow();
    const Vector2 area = place.rect.Size();
    if (!layout || layoutLook != now || layoutArea != area) {
        auto made = std::make_shared<TextLayout>(TextLayout::Fit(text, now, area, shrinks));
        made->outlined = outlined;
        layout = std::move(made);
        layoutLook = now;
        layoutArea = area;
    }
    painter.DrawText(place, *layout, tint);
}

}  // namespace dawn
