#include "engine/canvas/Canvas.h"

#include <algorithm>
#include <memory>
#include <optional>
#include <utility>

#include "engine/base/Fields.h"
#include "engine/base/Frame2D.h"
#include "engine/canvas/CanvasParts.h"
#include "engine/canvas/Controls.h"
#include "engine/canvas/GradientTint.h"
#include "engine/canvas/Look.h"
#include "engine/canvas/ScrollView.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/graphics/TextLayout.h"
#include "engine/scene/RectTransform.h"

namespace dawn {

Canvas& Canvas::Create(std::string name, int order) {
    SceneObject& object = SceneObject::Create(std::move(name));
    object.MakeRect().sizeDelta = Screen::Get().Size();
    return object.Add<Canvas>([order](Canvas& canvas) { canvas.order = order; });
}

void Canvas::Describe(Fields& fields) { FIELDS(order, overridesOrder, takesTaps); }

void Canvas::OnEnable() { Screen::Get().canvases.push_back(this); }
void Canvas::OnDisable() { std::erase(Screen::Get().canvases, this); }

void CanvasGroup::Describe(Fields& fields) { FIELDS(alpha, interactable, blocksTaps); }

Screen& Screen::Get() { return Frame::Get().Own<Screen>(); }

Screen::Screen() {
    Frame::Get().On(FrameStep::Layout).Subscribe(life, [this] { UpdateLayout(); });
    Input::Get().Add(life, *this);
}

PointerHit Screen::Raycast(Vector2 pixel) {
    SceneObject* object = Find(pixel);
    const Vector2 point = FromPixel(pixel);
    return {object, {point.x, point.y, 0}, object != nullptr};
}

float Screen::PixelsPerUnit() const {
    constexpr float LeastWide = 2300;  // for a window beside the game, and the display
    if (IsWide()) return std::min(PixelSize().y / Canvas::WideHeight, PixelSize().x / LeastWide);
    return std::min(PixelSize().x / Canvas::Reference.x, PixelSize().y / Canvas::Reference.y);
}

void Screen::FollowShape(Lifetime& following, Callback<void(bool isWide)> tell) const {
    auto known = std::make_shared<std::optional<bool>>();
    Application::Get().windowSize.Subscribe(following, [this, tell = std::move(tell), known] {
        if (*known == IsWide()) return;
        *known = IsWide();
        tell(IsWide());
    });
}

void BesideGame::OnEnable() { Screen::Get().besideGame.push_back(this); }
void BesideGame::OnDisable() { std::erase(Screen::Get().besideGame, this); }

// A window takes the side that it stands at, as far as it has come in.
Rect Screen::FreeArea() const {
    const Vector2 size = Size();
    Rect free{-size.x / 2, -size.y / 2, size.x, size.y};
    for (const BesideGame* window : besideGame) {
        if (!window->Owner().Rect()) continue;
        const Rect taken = window->Owner().Rect()->WorldRect();
        if (!taken.Overlaps(free)) continue;
        if (!IsWide()) {
            const float top = std::min(taken.Top(), free.Top());
            free = {free.x, top, free.width, free.Top() - top};
        } else if (taken.Center().x > 0) {
            free.width = std::max(0.0f, taken.x - free.x);
        } else {
            const float right = free.Right();
            free.x = std::min(taken.Right(), right);
            free.width = right - free.x;
        }
    }
    return free;
}

namespace {

template <class T>
T* Running(T* part) {
    return part && part->IsActiveAndEnabled() ? part : nullptr;
}

template <class T>
T* Running(const SceneObject& object) {
    return Running(object.Get<T>());
}

bool HangsInAnother(const Canvas& canvas) {
    for (const SceneObject* above = canvas.Owner().Parent(); above; above = above->Parent()) {
        if (above->Rect() ? CanvasParts::Of(*above).canvas : above->Get<Canvas>()) return true;
    }
    return false;
}

Placed PlaceBelow(const Placed& above, const SceneObject& object) {
    Placed place{.right = above.right, .up = above.up};
    if (const RectTransform* rect = object.Rect()) {
        const Vector2 share = rect->anchorMax - rect->anchorMin, pivot = rect->pivot;
        const Vector2 size{share.x * above.rect.width + rect->sizeDelta.x,
                           share.y * above.rect.height + rect->sizeDelta.y};
        place.rect = {-pivot.x * size.x, -pivot.y * size.y, size.x, size.y};
        place.pivot = above.At(
            {above.rect.x + (rect->anchorMin.x + share.x * pivot.x) * above.rect.width + rect->anchoredPosition.x,
             above.rect.y + (rect->anchorMin.y + share.y * pivot.y) * above.rect.height + rect->anchoredPosition.y});
    } else {
        place.pivot = above.At(object.LocalPosition().XY());
    }
    const Quaternion rotation = object.LocalRotation();
    const Vector3 scale = object.LocalScale();
    if (rotation != Quaternion{}) {
        const Vector3 right = rotation * Vector3{1, 0, 0}, up = rotation * Vector3{0, 1, 0};
        place.right = above.right * right.x + above.up * right.y;
        place.up = above.right * up.x + above.up * up.y;
    }
    place.right = place.right * scale.x;
    place.up = place.up * scale.y;
    return place;
}

bool Contains(const Placed& place, Vector2 point) {
    const std::optional<Vector2> inside = PointOn(place, point);
    return inside && place.rect.Contains(*inside);
}

// The upright rectangle around it.
Rect FrameOf(const Placed& place) {
    const Rect& r = place.rect;
    const Vector2 corners[] = {place.At({r.x, r.y}), place.At({r.x, r.Top()}), place.At({r.Right(), r.Top()}),
                               place.At({r.Right(), r.y})};
    Frame2D frame;
    for (Vector2 corner : corners) frame.Add(corner);
    return {frame.low.x, frame.low.y, frame.Size().x, frame.Size().y};
}

class Drawing {
public:
    Drawing(Painter& painter, Vector2 screen)
        : painter(painter), visible{-screen.x / 2, -screen.y / 2, screen.x, screen.y} {}

    void Draw(const SceneObject& object, const Placed& place, Color tint) {
        if (object.Rect()) Draw(object, CanvasParts::Of(object), place, tint);
        else Draw(object, CanvasParts(object), place, tint);
    }

private:
    void Draw(const SceneObject& object, const CanvasParts& parts, Placed place, Color tint) {
        if (const CanvasGroup* group = Running(parts.fading)) tint.a *= group->alpha;
        if (tint.a <= 0) return;
        const float fadedAround = faded;
        if (const Control* control = Running(parts.control)) {
            tint = tint * control->Tint();
            faded *= control->Tint().a;
            if (const float pressed = control->Pressed(); pressed > 0) Press(place, parts, pressed);
        }
        const Rect frame = FrameOf(place);
        const bool isVisible = frame.Overlaps(visible);
        const Graphic* graphic = isVisible ? Running(parts.graphic) : nullptr;
        const bool hasArea = place.rect.width > 0 && place.rect.height > 0;
        if (graphic && hasArea && graphic->color.a > 0) {
            const GradientTint* colors = Running(parts.colors);
            auto* colorist = colors ? As<GradientPainter>(&painter) : nullptr;
            if (colorist) colorist->PushColors(place, *colors);
            if (graphic == parts.label) parts.label->DrawOn(ground, painter, place, ForWords(tint));
            else graphic->Draw(painter, place, tint * graphic->color);
            if (colorist) colorist->PopColors();
        }
        if (const auto* particles = Running(parts.particles)) painter.DrawParticles(*particles, tint);
        if (object.ChildCount() > 0) {
            const Ground around = ground;
            LieOn(parts);
            if (Running(parts.mask)) DrawInside(object, place, tint, frame, isVisible);
            else DrawBelow(object, place, tint);
            ground = around;
        }
        faded = fadedAround;
    }

    // What can't be used now grows pale, but it can still be read.
    Color ForWords(Color tint) const { return tint.WithAlpha(std::min(tint.a / faded, std::max(tint.a, 0.85f))); }

    void DrawInside(const SceneObject& object, const Placed& place, Color tint, const Rect& frame, bool isVisible) {
        if (!isVisible) return;
        const Rect outer = visible;
        const float left = std::max(outer.x, frame.x), bottom = std::max(outer.y, frame.y);
        visible = {left, bottom, std::min(outer.Right(), frame.Right()) - left,
                   std::min(outer.Top(), frame.Top()) - bottom};
        painter.PushClip(place);
        DrawBelow(object, place, tint);
        painter.PopClip();
        visible = outer;
    }

    void DrawBelow(const SceneObject& object, const Placed& place, Color tint) {
        for (size_t i = 0; i < object.ChildCount(); ++i) {
            const SceneObject& child = object.Child(i);
            if (!child.IsActiveSelf()) continue;
            const Canvas* canvas = child.Rect() ? CanvasParts::Of(child).canvas : child.Get<Canvas>();
            if (canvas && (!canvas->IsEnabled() || canvas->overridesOrder)) continue;
            const Placed there = PlaceBelow(place, child);
            Draw(child, there, tint);
            // One that fills its parent lies under those after it.
            const Vector2 beside = there.At(there.rect.Center()) - place.At(place.rect.Center());
            const bool isBehind =
                there.rect.width >= place.rect.width * 0.9f && there.rect.height >= place.rect.height * 0.9f &&
                std::abs(beside.x) < place.rect.width / 2 && std::abs(beside.y) < place.rect.height / 2;
            if (isBehind && child.Rect()) LieOn(CanvasParts::Of(child));
        }
    }

    void LieOn(const CanvasParts& parts) {
        const Image* image = Running(parts.image);
        if (!image || !image->look) return;
        const Color fill = Lerp(image->look->top, image->look->bottom, 0.5f) * image->color;
        if (fill.a <= 0.5f) return;
        if (const float share = fill.a * faded; share < 0.7f && ground.fill.a > 0) {  // what lies below shines through
            ground.fill = Lerp(ground.fill, fill, share).WithAlpha(1);
            return;
        }
        const bool hasEdge = image->look->borderWidth > 0;
        ground = {fill, hasEdge ? image->look->border * image->color : Lerp(fill, Color::Black(), 0.65f).WithAlpha(1)};
    }

    // What has a lip sinks into it, all else gives way.
    static void Press(Placed& place, const CanvasParts& parts, float pressed) {
        constexpr float GivesWay = 0.06f, Rest = 2;
        if (parts.image && parts.image->look && parts.image->look->lip > Rest) {
            place.sunk = (parts.image->look->lip - Rest) * pressed;
            place.pivot = place.pivot - place.up * place.sunk;
            return;
        }
        const Vector2 center = place.rect.Center(), middle = place.At(center);
        place.right = place.right * (1 - GivesWay * pressed);
        place.up = place.up * (1 - GivesWay * pressed);
        place.pivot = middle - place.right * center.x - place.up * center.y;
    }

    Painter& painter;
    Rect visible;
    Ground ground;
    float faded = 1;  // by the controls around
};

bool OnlyAnswersTaps(const SceneObject& object) {
    return Running<Control>(object) && !object.Get<IDragHandler>() && !object.Get<IScrollHandler>();
}

SceneObject* FindAt(SceneObject& object, const Placed& place, Vector2 point, bool isMovement) {
    if (isMovement && OnlyAnswersTaps(object)) return nullptr;
    const CanvasGroup* group = Running<CanvasGroup>(object);
    if (group && !group->blocksTaps) return nullptr;
    const bool isInside = Contains(place, point);
    if (!isInside && Running<Mask>(object)) return nullptr;
    for (size_t i = object.ChildCount(); i-- > 0;) {
        SceneObject& child = object.Child(i);
        if (!child.IsActiveSelf()) continue;
        const Canvas* canvas = child.Get<Canvas>();
        if (canvas && (!canvas->IsEnabled() || canvas->overridesOrder)) continue;
        if (SceneObject* found = FindAt(child, PlaceBelow(place, child), point, isMovement)) return found;
    }
    if (!isInside) return nullptr;
    const Graphic* graphic = Running<Graphic>(object);
    const bool takesTap = (graphic && graphic->takesTaps) || Running<Control>(object) || Running<ScrollView>(object);
    return takesTap ? &object : nullptr;
}

float AlphaAbove(const SceneObject& object) {
    float alpha = 1;
    for (const SceneObject* above = object.Parent(); above; above = above->Parent()) {
        if (const CanvasGroup* group = Running<CanvasGroup>(*above)) alpha *= group->alpha;
    }
    return alpha;
}

}  // namespace

Placed PlaceOf(const SceneObject& object) {
    return PlaceBelow(object.Parent() ? PlaceOf(*object.Parent()) : Placed{}, object);
}

std::vector<Canvas*> Screen::Sorted() const {
    std::vector<Canvas*> sorted;
    std::ranges::copy_if(canvases, std::back_inserter(sorted),
                         [](Canvas* canvas) { return canvas->overridesOrder || !HangsInAnother(*canvas); });
    std::ranges::stable_sort(sorted, {}, &Canvas::order);
    return sorted;
}

void Screen::UpdateLayout() {
    // They stand at the same place: the one that came last hides what would look out behind it.
    for (const BesideGame* window : besideGame) {
        const bool isCovered = window != besideGame.back();
        if (isCovered || window->Owner().Get<CanvasGroup>())
            window->Owner().GetOrAdd<CanvasGroup>().alpha = isCovered ? 0.0f : 1.0f;
    }
    for (Canvas* canvas : std::vector(canvases)) {
        if (HangsInAnother(*canvas)) continue;
        SceneObject& object = canvas->Owner();
        object.MakeRect().SetSize(Size());
        RebuildLayout(object);
    }
}

bool Screen::HidesWorld() const {
    const Vector2 size = Size();
    return std::ranges::any_of(canvases, [&](const Canvas* canvas) {
        const SceneObject& object = canvas->Owner();
        const Image* image = Running<Image>(object);
        const CanvasGroup* group = Running<CanvasGroup>(object);
        if (!image || !image->look || image->color.a < 1 || (group && group->alpha < 1) || AlphaAbove(object) < 1)
            return false;
        const Look& look = *image->look;
        if (look.top.a < 1 || look.bottom.a < 1 || look.radius > 0) return false;
        const Rect frame = FrameOf(PlaceOf(object));
        return frame.width >= size.x - 1 && frame.height >= size.y - 1 && frame.Center().Length() < 1;
    });
}

bool Canvas::ShowsWorldBehind() const {
    const Image* image = Running<Image>(Owner());
    return image && image->look && image->look->Has(LookDetails::City);
}

bool Screen::ShowsWorldBehind() const { return std::ranges::any_of(canvases, &Canvas::ShowsWorldBehind); }

void Screen::Draw(Painter& painter) {
    Drawing drawing(painter, Size());
    for (const Canvas* canvas : Sorted()) {
        const SceneObject& object = canvas->Owner();
        drawing.Draw(object, PlaceOf(object), Color::White().WithAlpha(AlphaAbove(object)));
    }
}

namespace {

// Draws nothing, but knows what would be written.
class Reader : public Painter {
public:
    std::vector<std::string> texts;

    void DrawText(const Placed&, const TextLayout& text, Color color) override {
        if (text.pieces.empty() || color.a <= 0) return;
        std::string all;
        float line = text.pieces[0].place.y;
        for (const TextLayout::Piece& piece : text.pieces) {
            if (std::exchange(line, piece.place.y) - piece.place.y > piece.size / 2 && !all.ends_with(' ')) all += ' ';
            all += piece.text;
        }
        texts.push_back(std::move(all));
    }
    void DrawLook(const Placed&, const Look&, Color) override {}
    void DrawSprite(const Placed&, const Sprite&, Color, FillWay, float) override {}
    void DrawMesh(const Placed&, std::span<const PaintVertex>, std::span<const uint16_t>, const Sprite*) override {}
    void DrawTarget(const Placed&, const std::string&, Color) override {}
    void PushClip(const Placed&) override {}
    void PopClip() override {}
};

}  // namespace

std::vector<std::string> Screen::Texts() {
    UpdateLayout();
    Reader reader;
    Draw(reader);
    return std::move(reader.texts);
}

SceneObject* Screen::Find(Vector2 pixel, bool isMovement) {
    const std::vector<Canvas*> sorted = Sorted();
    for (size_t i = sorted.size(); i-- > 0;) {
        SceneObject& object = sorted[i]->Owner();
        if (!sorted[i]->takesTaps) continue;
        if (SceneObject* found = FindAt(object, PlaceOf(object), FromPixel(pixel), isMovement)) return found;
    }
    return nullptr;
}

}  // namespace dawn
