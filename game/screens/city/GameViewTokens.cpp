/*
 * Lays out the tokens over a city in one row, the most urgent first, and folds those beyond its
 * limit into a drawer behind a "more" button. Sorting decides the order, and with it which tokens
 * fold, as the places are handed out from the front of the list. It runs when a token is added,
 * every few seconds because remaining times change, and after tokens have moved. The layout step
 * counts places and moves tokens between row and drawer, and touches the layout only when
 * something has changed.
 */
#include "game/screens/city/GameViewTokens.h"

#include <algorithm>
#include <tuple>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Widgets.h"
#include "engine/content/Assets.h"
#include "engine/frame/Frame.h"
#include "engine/frame/Timing.h"
#include "engine/input/Input.h"
#include "engine/input/QuickTaps.h"
#include "engine/scene/RectTransform.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/values/TimerText.h"
#include "game/ui/GameViewPanels.h"
#include "game/ui/TimedToken.h"

namespace dawn {

void GameViewTokens::OnWake() {
    LayoutGroup& row = Owner().GetOrAdd<LayoutGroup>();
    row.kind = LayoutKind::Row;
    row.align = {0, 0};
    row.stretches = false;
    MakeMore();
    NowAndEvery(5).Subscribe(UntilDestroyed(), [this] { Sort(); });
    Frame::Get().On(FrameStep::Layout).Subscribe(UntilDestroyed(), [this] {
        if (IsActiveAndEnabled()) Follow();
    });
}

void GameViewTokens::Add(UIElementBase& panel, int priority) {
    panels.push_back({&panel.Owner(), priority});
    Sort();
}

void GameViewTokens::Sort() {
    std::erase_if(panels, [](const Panel& panel) { return !panel.object; });
    // A panel that tells its own time comes first; otherwise a timer on it or below it is asked,
    // even one that is switched off. No value means that the panel has no time limit.
    const auto timeLeft = [](const SceneObject& panel) {
        if (const auto* token = panel.Get<ITimedToken>()) return token->TimeLeft();
        const auto* timer = panel.GetHereOrBelow<TimerText>(true);
        return timer ? timer->TimeLeft() : std::nullopt;
    };
    // Offers, whose priority is below Event, go last. Within each group those with a time come
    // first, the shortest ahead, and equals go by higher priority. An event with 300 s, one with
    // 60 s, one without a time and an offer with 10 s become 60 s, 300 s, no time, offer.
    std::ranges::stable_sort(panels, {}, [&timeLeft](const Panel& panel) {
        const auto left = timeLeft(*panel.object);
        const bool isOffer = panel.priority < GameViewPriorities::Event;
        return std::tuple(isOffer, !left, left ? left->TotalSeconds() : 0, -panel.priority);
    });
    // Moved one after another, the tokens end up in the order of the list, with `more` behind the
    // last.
    for (const Panel& panel : panels) panel.object->MoveToFront();
    more->MoveToFront();
}

void GameViewTokens::MakeMore() {
    Button& button = Widgets::TextButton("moreButton", Owner(), "None");
    more = &button.Owner();
    more->SetActive(false);
    LayoutGroup& face = *more->Get<LayoutGroup>();
    face.kind = LayoutKind::Column;
    face.spacing = {0, 2};
    face.SetPadding(0);
    Widgets::SetSize(*more, {120, 0});
    more->Get<LayoutElement>()->preferred.y = -1;
    more->Get<LayoutElement>()->least = {};
    Widgets::SetLetters(*button.label, "TokenText");
    button.label->SetKey("{city.more}");
    SceneObject& token = Widgets::Box("token", *more, "Token");
    Widgets::SetSize(token, {104, 104});
    token.Get<LayoutGroup>()->align = {0.5f, 0.5f};
    token.SetSiblingIndex(0);
    Widgets::Picture("icon", token, 64).sprite = Assets::Get().Find<Sprite>("🗂️");
    badge = &Widgets::Box("badge", *more, "Badge");
    Widgets::Float(*badge, {1, 1}, {-12, -10}, {36, 36});
    // Toggles on the click. The press watch in Open therefore leaves presses on this button alone,
    // or the drawer would close on the press and open again on the click.
    button.Clicks().Subscribe(UntilDestroyed(), [this] { Open(!drawer->IsActiveSelf()); });
    more->Add<QuickTaps>().areTaken = false;  // a double-click leaves it open

    drawer = &Widgets::Box("drawer", Owner(), "Board");
    drawer->SetActive(false);
    Widgets::Float(*drawer, {0, 1}, {0, 72}, {}).pivot = {0, 0};  // clear of the visitors beside it
    LayoutGroup& grid = *drawer->Get<LayoutGroup>();
    grid.stretches = false;
    grid.SetPadding(30);
    grid.spacing = {24, 24};
    grid.cell = {};
    drawer->Add<SizeFitter>().width = true;
}

void GameViewTokens::Open(bool isOpen) {
    whileOpen.Renew();
    if (drawer) drawer->SetActive(isOpen);
    if (!isOpen) return;
    UiManager::Get().OnAfterShow().Subscribe(whileOpen, [this] { Open(false); });
    Frame::Get().On(FrameStep::Update).Subscribe(whileOpen, [this] {
        if (!Input::Get().DidPointerGoDown()) return;
        const SceneObject* touched = Screen::Get().Find(Input::Get().PointerPosition());
        if (!touched || !(touched->IsBelow(*more) || touched->IsBelow(*drawer))) Open(false);
    });
}

// Finds folded tokens only, so null can also mean that the token stands in the row. The drawer is
// opened before the result is checked, because nothing in a closed one is active in the scene.
SceneObject* GameViewTokens::Unfold(std::string_view name) {
    for (const Panel& panel : panels) {
        if (!panel.isFolded || !panel.object || !panel.object->IsActiveSelf()) continue;
        SceneObject* found = panel.object->Name() == name ? panel.object.Get() : panel.object->FindBelow(name);
        if (!found) continue;
        Open(true);
        return found->IsActive() ? found : nullptr;
    }
    return nullptr;
}

// Whether something in there waits for the player.
static bool HasBadge(const SceneObject& panel) {
    bool has = false;
    panel.Walk([&](SceneObject& object) {
        const Image* image = object.Get<Image>();
        has |= object.IsActiveSelf() && image && image->look && image->look->Name() == "Badge";
        // False keeps the walk out of objects that are switched off, so a badge inside a hidden
        // part does not count.
        return !has && object.IsActiveSelf();
    });
    return has;
}

void GameViewTokens::Follow() {
    std::erase_if(panels, [](const Panel& panel) { return !panel.object; });
    int there = 0;
    for (Panel& panel : panels) {
        // A width of 124 is one place, and one of 260 rounds to two. A token that is not active in
        // the scene keeps the number measured last.
        if (panel.object->IsActive()) panel.places = std::max(1, RoundToInt(panel.object->Rect()->Size().x / 124));
        if (panel.object->IsActiveSelf()) there += panel.places;
    }
    // If `most` were 5, six places would still stand without the button. With seven, five stay,
    // the button takes the sixth place and the rest folds.
    const bool areTooMany = there > most + 1;  // the button itself takes the place of one
    int left = areTooMany ? most : most + 1, folded = 0, foldedPlaces = 0, widest = 1;
    bool hasBadge = false, hasChanged = more->IsActiveSelf() != areTooMany;
    for (Panel& panel : panels) {
        if (!panel.object->IsActiveSelf()) continue;
        // Folded tokens are subtracted too, so once one does not fit, those after it fold as well.
        // With one place left, a token of two folds, and so does a single one behind it; the order
        // is kept.
        left -= panel.places;
        const bool isFolded = left < 0;
        if (isFolded) {
            ++folded;
            foldedPlaces += panel.places;
            widest = std::max(widest, panel.places);
            hasBadge = hasBadge || HasBadge(*panel.object);
        }
        // Goes on only for a token whose state has changed, so an unchanged row costs no new
        // layout.
        if (std::exchange(panel.isFolded, isFolded) == isFolded) continue;
        hasChanged = true;
        panel.object->SetParent(isFolded ? drawer.Get() : &Owner(), false);
    }
    badge->SetActive(hasBadge);
    if (!hasChanged) return;
    // Changing the parent upsets the order of siblings, so row and drawer are put in order again.
    Sort();
    // The tokens stand in one row, or else in cells for the widest, of which fewer fit on a phone.
    constexpr int MostInRow = 7, MostCells = 6, Cell = 136;
    LayoutGroup& grid = *drawer->Get<LayoutGroup>();
    // Three folded tokens of two places make 6 and stand in a row. Four make 8 and need a grid,
    // with cells 272 wide and three columns, since 6 / 2 is 3.
    grid.kind = foldedPlaces <= MostInRow ? LayoutKind::Row : LayoutKind::Grid;
    grid.cell.x = static_cast<float>(Cell * widest);
    grid.columns = std::min(folded, MostCells / widest);
    more->SetActive(areTooMany);
    if (!areTooMany) Open(false);
    Screen::Get().UpdateLayout();
}

}  // namespace dawn
