/*
 * Lays an appearance over an object and leaves alone whatever the appearance doesn't name. Apply
 * sets the general properties first and then dresses the components that it finds. For a gradual
 * change, Of reads the present values that the target names, After computes a state between those
 * and the target, and Apply puts that state on the object.
 */
#include "framework/ui/skins/Appearance.h"

#include <algorithm>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Controls.h"
#include "engine/canvas/GradientTint.h"
#include "engine/canvas/Layout.h"
#include "engine/canvas/Widgets.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/scene/RectTransform.h"

namespace dawn {

namespace {

void Dress(Image& image, const Appearance& skin) {
    if (skin.look) image.look = skin.look;
    if (skin.sprite) image.sprite = skin.sprite;
    if (skin.way) image.way = *skin.way;
    if (skin.keepsShape) image.keepsShape = *skin.keepsShape;
}

void Dress(Label& label, const Appearance& skin) {
    // The size is set after the letters, so an explicit textSize has the last word.
    if (skin.letters) Widgets::SetLetters(label, skin.letters->Name());
    if (skin.text) label.SetText(skin.text->Localize());
    if (skin.textSize) label.size = *skin.textSize;
    if (skin.shrinks) label.shrinks = *skin.shrinks;
}

void Dress(ParticleSystem& particles, const Appearance& skin) {
    // Particles begin anew only if something about them changes. Otherwise a skin that merely
    // moves the object would interrupt them.
    if (!skin.color && !skin.sprite) return;
    if (skin.color) particles.color = *skin.color;
    if (skin.sprite) particles.sprite = skin.sprite;
    particles.Clear();
    particles.Play();
}

void Dress(LayoutGroup& group, const Margins& margins) {
    group.left = margins.left, group.right = margins.right, group.top = margins.top, group.bottom = margins.bottom;
}

// Sets the rectangle and the wishes for a layout together, so the size holds with and without one.
// A side of 0 or less keeps its value: {200, 0} on a rectangle of 100 by 50 gives 200 by 50.
void Resize(SceneObject& object, Vector2 size) {
    const auto orAsItComes = [](float wanted, float other) { return wanted > 0 ? wanted : other; };
    RectTransform& rect = object.MakeRect();
    rect.sizeDelta = {orAsItComes(size.x, rect.sizeDelta.x), orAsItComes(size.y, rect.sizeDelta.y)};
    auto& element = object.GetOrAdd<LayoutElement>();
    element.preferred = {orAsItComes(size.x, element.preferred.x), orAsItComes(size.y, element.preferred.y)};
    // The least size is only ever lowered. With a wanted width of 200, a least width of 300
    // becomes 200, while one of 100 stays, so the layout may still shrink the object.
    element.least = {std::min(element.least.x, orAsItComes(size.x, element.least.x)),
                     std::min(element.least.y, orAsItComes(size.y, element.least.y))};
}

// Movements may swing beyond their end.
template <class T>
T Between(const T& from, const T& to, float share) {
    // The share isn't clamped: from 0 to 10 with a share of 1.1 gives 11. Colours take the
    // overload below instead.
    return from + (to - from) * share;
}
Color Between(Color from, Color to, float share) { return Lerp(from, to, share); }

}  // namespace

// Gradient, alpha and size add the component they need, while padding, texts and pictures have an
// effect only where the fitting component exists already.
void Appearance::Apply(SceneObject& object) const {
    if (isActive) object.SetActive(*isActive);
    if (gradient) object.GetOrAdd<GradientTint>().gradient = *gradient;
    if (alpha) object.GetOrAdd<CanvasGroup>().alpha = *alpha;
    if (scale) object.SetLocalScale({*scale, *scale, 1});
    if (position) object.MakeRect().anchoredPosition = *position;
    if (size) Resize(object, *size);
    if (auto* group = object.Get<LayoutGroup>(); group && padding) Dress(*group, *padding);
    if (auto* button = object.Get<Button>()) {
        if (isInteractable) button->SetInteractable(*isInteractable);
        if (text) button->SetText(text->Localize());
    }
    if (auto* particles = object.Get<ParticleSystem>()) Dress(*particles, *this);
    auto* graphic = object.Get<Graphic>();
    if (auto* image = As<Image>(graphic)) Dress(*image, *this);
    if (auto* label = As<Label>(graphic)) Dress(*label, *this);
    // Comes after the look and the sprite, and holds for any kind of graphic, not only images and
    // labels.
    if (graphic && color) graphic->color = *color;
}

Appearance Appearance::Of(const SceneObject& object, const Appearance& other) {
    Appearance now;
    const auto* graphic = object.Get<Graphic>();
    const auto* group = object.Get<CanvasGroup>();
    if (other.color && graphic) now.color = graphic->color;
    // An object without a CanvasGroup counts as fully opaque. Reading adds no component; that is
    // left to Apply.
    if (other.alpha) now.alpha = group ? group->alpha : 1;
    // One axis is enough, since Apply gives x and y the same scale.
    if (other.scale) now.scale = object.LocalScale().x;
    if (other.position && object.Rect()) now.position = object.Rect()->anchoredPosition;
    if (other.size && object.Rect()) now.size = object.Rect()->sizeDelta;
    return now;
}

Appearance Appearance::After(const Appearance& before, float share) const {
    Appearance now;
    const auto glide = [share](auto& to, const auto& from, const auto& end) {
        // A value missing on either side stays empty, and Apply then doesn't touch it. Alpha from
        // 0 to 1 with a share of 0.25 gives 0.25. What can't glide, such as texts and sprites, is
        // never part of the result.
        if (from && end) to = Between(*from, *end, share);
    };
    glide(now.color, before.color, color);
    glide(now.alpha, before.alpha, alpha);
    glide(now.scale, before.scale, scale);
    glide(now.position, before.position, position);
    glide(now.size, before.size, size);
    return now;
}

void Margins::Describe(Fields& fields) { FIELDS(left, right, top, bottom); }

void Appearance::Describe(Fields& fields) {
    FIELDS(isActive, color, gradient, alpha, scale, position, size, padding, look, sprite, way, keepsShape, text,
           letters, textSize, shrinks, isInteractable);
}

}  // namespace dawn
