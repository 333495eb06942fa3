#include "game/screens/shell/TutorialMessageScreen.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Controls.h"
#include "engine/canvas/ScrollView.h"
#include "engine/frame/Frame.h"
#include "engine/scene/RectTransform.h"
#include "framework/presentation/EffectsManager.h"
#include "framework/ui/UiManager.h"

namespace dawn {

namespace {

constexpr float Edge = 24, FaceSize = 300, BesideFace = 270, AboveFoot = 56;

Rect Common(const Rect& a, const Rect& b) {
    const float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
    return {x, y, std::max(0.0f, std::min(a.Right(), b.Right()) - x), std::max(0.0f, std::min(a.Top(), b.Top()) - y)};
}
float AreaOf(const Rect& rect) { return rect.width * rect.height; }

// Something that one would miss if the bubble lay on it.
struct Seen {
    Rect area;
    float weight;
};

float WeightOf(const SceneObject& object) {
    constexpr float Meant = 60, Used = 4, Read = 3, Looked = 1;
    if (object.Name() == "pointer") return Meant;
    if (object.Get<Control>()) return Used;
    if (object.Get<Label>()) return Read;
    const Image* image = object.Get<Image>();
    return image && (image->sprite || image->look) ? Looked : 0;
}

void Look(const SceneObject& object, const Rect& visible, std::vector<Seen>& seen) {
    const CanvasGroup* group = object.Get<CanvasGroup>();
    if (!object.IsActiveSelf() || (group && group->alpha < 0.5f)) return;
    Rect inside = visible;
    if (object.Rect()) {
        const Rect shown = Common(object.Rect()->WorldRect(), visible);
        if (object.Get<Mask>()) inside = shown;
        // A ground on which other things lie may be covered, and so may a shade from edge to edge.
        constexpr float MostOfScreen = 0.3f;
        const bool isGround =
            AreaOf(shown) >= AreaOf(visible) * MostOfScreen || (shown.width >= visible.width && !object.Get<Control>());
        const float weight = isGround ? 0 : WeightOf(object);
        if (weight > 0 && AreaOf(shown) > 0) seen.push_back({shown, weight});
    }
    for (size_t i = 0; i < object.ChildCount(); ++i) Look(object.Child(i), inside, seen);
}

// Adds what a hand over the world points at. The hand is as small as nothing while it lies under words.
void LookAtPlaces(std::vector<Seen>& seen) {
    const SceneObject* signs = EffectsManager::Get().ScreenSpaceEffectsRoot();
    for (size_t i = 0; signs && i < signs->ChildCount(); ++i) {
        const SceneObject& sign = signs->Child(i);
        const SceneObject* place = sign.IsActive() ? sign.FindChild("pointer") : nullptr;
        if (!place || !place->Rect()) continue;
        const Vector2 size = place->Rect()->Size(),
                      middle = sign.Rect()->WorldRect().Center() + place->Rect()->anchoredPosition;
        seen.push_back({{middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y}, WeightOf(*place)});
    }
}

// Lists what the bubble must not cover. What a window hides doesn't count.
std::vector<Seen> AllBelow(const UIElementBase& own) {
    const Vector2 size = Screen::Get().Size();
    const Rect screen{-size.x / 2, -size.y / 2, size.x, size.y};
    std::vector<Seen> seen;
    LookAtPlaces(seen);
    for (const Handle<UIElementBase>& element : UiManager::Get().ActiveElements()) {
        if (!element || element == &own) continue;
        const bool hidesOthers = !element->Info()->allowOther && !element->Owner().GetHereOrBelow<BesideGame>();
        if (hidesOthers) seen.clear();
        Look(element->Owner(), screen, seen);
    }
    return seen;
}

const GuideSpeaksAt* PlaceByScreens() {
    const GuideSpeaksAt* found = nullptr;
    for (const Handle<UIElementBase>& element : UiManager::Get().ActiveElements()) {
        for (const auto* place : element->Owner().GetAllHereAndBelow<GuideSpeaksAt>()) found = place;
    }
    return found;
}

}  // namespace

void TutorialMessageScreen::OnShow(const LocalizableText& shown) {
    text->SetText(shown.Localize());
    StepAside();
    Frame::Get().Every(showing, 0.3f, [this] { StepAside(); });
}

float TutorialMessageScreen::HeightOf(float width) {
    box->MakeRect().SetWidth(width);
    RebuildLayout(*box);
    return box->Rect()->Size().y;
}

std::vector<TutorialMessageScreen::Spot> TutorialMessageScreen::Spots() {
    constexpr float Step = 40;
    const Rect free = Screen::Get().FreeArea();
    std::vector<Spot> spots;
    if (!Screen::Get().IsWide()) {
        const Vector2 size = box->MakeRect().Size();
        const Rect screen = Owner().MakeRect().WorldRect();
        const GuideSpeaksAt* byScreen = PlaceByScreens();
        const float usual = screen.Top() + (byScreen ? byScreen->place : place) - size.y;
        for (float y = screen.y + Edge; y < screen.Top() - size.y; y += Step) {
            const Rect area{screen.Center().x - size.x / 2, y, size.x, size.y};
            spots.push_back({area, area, std::abs(y - usual)});
        }
        const Rect area{screen.Center().x - size.x / 2, usual, size.x, size.y};
        spots.push_back({area, area, 0});
        return spots;
    }
    // The guide looks in from below, at the left, or over the city itself from above, but not where enemies stand.
    // Beside a window in the middle her words are narrower.
    const bool isOverCity = !UiManager::Get().IsLocked() && !PlaceByScreens();
    for (const float width : {860.0f, 450.0f}) {
        const float height = HeightOf(width);
        const Vector2 whole{BesideFace + width, std::max(FaceSize, AboveFoot + height)};
        const float most = free.Right() - whole.x - Edge, top = free.Top() - whole.y - Edge;
        const Vector2 usual = isOverCity ? Vector2{free.Center().x - whole.x / 2, top} : Vector2{free.x, free.y};
        for (float y = free.y; y <= top; y += 2 * Step) {
            for (float x = free.x + Edge; x <= std::max(most, free.x + Edge); x += 2 * Step) {
                spots.push_back({{x + BesideFace, y + AboveFoot, width, height},
                                 {x, y, whole.x, whole.y},
                                 std::abs(x - usual.x) / 2 + std::abs(y - usual.y) + (860 - width)});
            }
        }
    }
    return spots;
}

void TutorialMessageScreen::StepAside() {
    Screen::Get().UpdateLayout();
    const std::vector<Seen> seen = AllBelow(*this);
    const auto costOf = [&](const Spot& spot) {
        constexpr float PerUnit = 30;  // it rather covers a little than goes far
        float cost = spot.farness * PerUnit;
        for (const Seen& one : seen) cost += AreaOf(Common(one.area, spot.whole)) * one.weight;
        return cost;
    };
    const std::vector<Spot> spots = Spots();
    const auto best = std::ranges::min_element(spots, {}, costOf);
    if (best == spots.end()) return;
    const Rect screen = Owner().MakeRect().WorldRect();
    RectTransform& bubble = box->MakeRect();
    if (!Screen::Get().IsWide()) {
        bubble.anchoredPosition.y = best->bubble.Top() - screen.Top();
        return;
    }
    bubble.SetWidth(best->bubble.width);
    bubble.anchoredPosition = {best->bubble.Center().x - screen.Center().x, best->bubble.y - screen.y};
    face->MakeRect().anchoredPosition = {best->whole.x + FaceSize / 2 - screen.Center().x, best->whole.y - screen.y};
}

}  // namespace dawn
