/*
 * Keeps a column of buttons within a fixed height by moving the least important ones into a drawer
 * behind a "more" button. Panels are kept sorted by priority, and in each layout step the column
 * measures them, decides which ones fold and moves those whose state has changed between itself
 * and the drawer. The drawer opens by a tap or when a folded panel is asked for by name. Waking
 * has to come before the first panel is added, since ordering uses the "more" button.
 */
#include "game/screens/city/GameViewColumn.h"

#include <algorithm>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Look.h"
#include "engine/canvas/Widgets.h"
#include "engine/content/Assets.h"
#include "engine/frame/Frame.h"
#include "engine/input/Input.h"
#include "engine/scene/RectTransform.h"
#include "framework/ui/UiManager.h"

namespace dawn {

void GameViewColumn::OnWake() {
    MakeMore();
    Frame::Get().On(FrameStep::Layout).Subscribe(UntilDestroyed(), [this] {
        if (IsActiveAndEnabled()) Follow();
    });
}

void GameViewColumn::Add(UIElementBase& panel, int priority) {
    // Inserts before the first panel of lower priority, so equals keep the order in which they
    // came: adding 4 to 5, 3 gives 5, 4, 3.
    const auto place = std::ranges::find_if(panels, [&](const Panel& other) { return other.priority < priority; });
    panels.insert(place, {&panel.Owner(), priority});
    Order();
}

// The least important one at the top.
void GameViewColumn::Order() {
    // Putting one after another at index 0 reverses the list: 5, 4, 3 stands as 3, 4, 5 from the
    // top, with `more` above them.
    for (const Panel& panel : panels) panel.object->SetSiblingIndex(0);
    more->SetSiblingIndex(0);
}

void GameViewColumn::MakeMore() {
    Button& button = Widgets::TextButton("moreButton", Owner(), "Tile");
    more = &button.Owner();
    more->SetActive(false);
    LayoutGroup& face = *more->Get<LayoutGroup>();
    face.kind = LayoutKind::Column;
    face.spacing = {};
    face.SetPadding(10);
    Widgets::SetLetters(*button.label, "SmallText");
    button.label->SetKey("{city.more}");
    Image& icon = Widgets::Picture("icon", *more, 84);
    icon.sprite = Assets::Get().Find<Sprite>("🗂️");
    icon.Owner().SetSiblingIndex(0);
    badge = &Widgets::Box("badge", *more, "Badge");
    Widgets::Float(*badge, {1, 1}, {-8, -8}, {44, 44});
    button.Clicks().Subscribe(UntilDestroyed(), [this] { Open(!drawer->IsActiveSelf()); });

    drawer = &Widgets::Box("drawer", Owner(), "Board");
    drawer->SetActive(false);
    // The drawer opens away from the column. At the right edge `side` is 1, so it hangs 24 to the
    // left of the column and grows leftwards; at the left edge `side` is 0 and it is the other way
    // round.
    const float side = Owner().Rect()->anchorMin.x;
    Widgets::Float(*drawer, {1 - side, 1}, {side > 0.5f ? -24.0f : 24.0f, 0}, {}).pivot = {side, 1};
    LayoutGroup& grid = *drawer->Get<LayoutGroup>();
    grid.kind = LayoutKind::Grid;
    grid.cell = {160, 0};
    drawer->Add<SizeFitter>().width = true;
}

void GameViewColumn::Open(bool isOpen) {
    // Ends the watches of an earlier opening. The drawer is checked because OnDisable also comes
    // here, perhaps when there is none.
    whileOpen.Renew();
    if (drawer) drawer->SetActive(isOpen);
    if (!isOpen) return;
    UiManager::Get().OnAfterShow().Subscribe(whileOpen, [this] { Open(false); });
    Frame::Get().On(FrameStep::Update).Subscribe(whileOpen, [this] {
        if (!Input::Get().DidPointerGoDown()) return;
        const SceneObject* touched = Screen::Get().Find(Input::Get().PointerPosition());
        // A press on `more` is left to its click handler. If it closed the drawer here, the click
        // that follows would open it again.
        if (!touched || !(touched->IsBelow(*more) || touched->IsBelow(*drawer))) Open(false);
    });
}

SceneObject* GameViewColumn::Unfold(std::string_view name) {
    for (const Panel& panel : panels) {
        if (!panel.isFolded || !panel.object || !panel.object->IsActiveSelf()) continue;
        SceneObject* found = panel.object->Name() == name ? panel.object.Get() : panel.object->FindBelow(name);
        if (!found) continue;
        Open(true);
        // Looked at after opening, since a folded panel is not active in the scene while the
        // drawer is closed.
        return found->IsActive() ? found : nullptr;
    }
    return nullptr;
}

// Something in there waits for the player.
static bool HasBadge(const SceneObject& panel) {
    bool has = false;
    panel.Walk([&](SceneObject& object) {
        const Image* image = object.Get<Image>();
        has |= object.IsActiveSelf() && image && image->look && image->look->Name() == "Badge";
        return !has && object.IsActiveSelf();
    });
    return has;
}

void GameViewColumn::Follow() {
    std::erase_if(panels, [](const Panel& panel) { return !panel.object; });
    const float gap = Owner().Get<LayoutGroup>()->spacing.y;
    // Starts at minus one gap because n panels have n - 1 gaps between them.
    float needed = -gap;
    for (Panel& panel : panels) {
        // A panel in the closed drawer has no current layout, so its last height is kept, or 160
        // if it was not measured yet.
        if (panel.object->IsActive()) panel.height = panel.object->Rect()->Size().y;
        if (panel.object->IsActiveSelf()) needed += panel.height + gap;
    }
    const bool areTooMany = needed > room;
    // With a room of 1120, a gap of 20 and seven panels of 160, 1240 is needed. The button takes
    // 180, which leaves 940; five panels use 880 of it and two fold.
    float left = room - (areTooMany ? 160 + gap : 0);
    int folded = 0;
    bool hasBadge = false, hasChanged = more->IsActiveSelf() != areTooMany;
    for (Panel& panel : panels) {
        if (!panel.object->IsActiveSelf()) continue;
        left -= panel.height + gap;
        const bool isFolded = areTooMany && left + gap < 0;
        if (isFolded) {
            ++folded;
            hasBadge = hasBadge || HasBadge(*panel.object);
        }
        if (std::exchange(panel.isFolded, isFolded) == isFolded) continue;
        hasChanged = true;
        panel.object->SetParent(isFolded ? drawer.Get() : &Owner(), false);
    }
    // Set before the return below, as a badge can come or go while the folding stays the same.
    badge->SetActive(hasBadge);
    if (!hasChanged) return;
    Order();
    drawer->Get<LayoutGroup>()->columns = std::min(folded, 3);
    more->SetActive(areTooMany);
    if (!areTooMany) Open(false);
    Screen::Get().UpdateLayout();
}

}  // namespace dawn
