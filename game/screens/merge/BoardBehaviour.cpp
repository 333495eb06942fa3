/*
 * Draws a merge board and turns touches into moves on it. OnShow builds the tiles and views, then
 * listens to the board, so elements that come or go through a drop, a use or other code are drawn
 * by OnPlaced and OnRemoved. A touch begins in OnPointerDown, which sets `picked`; OnDrag sets
 * `dragging`, and OnPointerUp ends in Drop if that is set and in Interact if not. Update moves the
 * dragged view, rebuilds the board for a new size and offers hints.
 */
#include "game/screens/merge/BoardBehaviour.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Widgets.h"
#include "engine/motion/SceneTweens.h"
#include "framework/core/MessageService.h"
#include "framework/ui/popups/Notifications.h"
#include "game/merge/MergeMessages.h"
#include "game/ui/PriceButton.h"

namespace dawn {

void BoardBehaviour::Describe(Fields& fields) {
    FIELDS(mergeSounds, spawnCommonSound, spawnRareSound, noEnergySound, selectLockedSound, removeSound, noEnergyText,
           rareItemText, boardFullText, lockedTileText, mergeHintDelay, tileStatesMap);
}

void TileStatesMap::Describe(Fields& fields) { FIELDS(sprites, rows); }
Sprite* TileStatesMap::GetSprite(size_t column, size_t row) const {
    // Places outside the rows read as '.', which lies before '0' in the character set. The
    // difference then wraps round to a huge index, so they get no sprite.
    const char digit = row < rows.size() && column < rows[row].size() ? rows[row][column] : '.';
    const size_t index = static_cast<size_t>(digit - '0');
    return index < sprites.size() ? sprites[index].Get() : nullptr;
}

// ---- where things are; points are measured from the middle of the board ----

Vector2 BoardBehaviour::ToPoint(Cell cell) const {
    // The middle of a cell: with 7 columns of size 100, column 0 lies at -300, column 3 at 0 and
    // column 6 at 300.
    const float width = static_cast<float>(Level().Width()), height = static_cast<float>(Level().Height());
    return Vector2{static_cast<float>(cell.x) - width / 2 + 0.5f, static_cast<float>(cell.y) - height / 2 + 0.5f} *
           cellSize;
}
Vector2 BoardBehaviour::ToPoint(const SceneObject& object) const {
    // Taking off the root's pivot and dividing by its scale brings a place on the canvas into the
    // board's own units.
    const Placed place = PlaceOf(object), here = PlaceOf(*elementsRoot);
    return (place.At(place.rect.Center()) - here.pivot) / here.right.x;
}
Vector2 BoardBehaviour::ToPoint(const PointerEvent& event) const {
    const Placed here = PlaceOf(*elementsRoot);
    return (Screen::Get().FromPixel(event.position) - here.pivot) / here.right.x;
}
Cell BoardBehaviour::CellAt(Vector2 point) const {
    // The reverse of ToPoint. It rounds down and not toward zero, so with 7 columns of 100 a point
    // at -351 gives column -1 and not 0. The cell may lie off the board, so callers check it.
    return {FloorToInt(point.x / cellSize + static_cast<float>(Level().Width()) / 2),
            FloorToInt(point.y / cellSize + static_cast<float>(Level().Height()) / 2)};
}

MergeElementBehaviour* BoardBehaviour::FindView(const ElementModelInstance* element) const {
    const auto found = std::ranges::find_if(
        views, [element](const auto& view) { return view && view->ModelInstance().get() == element; });
    // An empty cell asks with null, which must not match a view that has no element.
    return element && found != views.end() ? found->Get() : nullptr;
}
MergeElementBehaviour* BoardBehaviour::ViewAt(Cell cell) const {
    return Level().IsValid(cell) ? FindView(Level()[cell].Element().get()) : nullptr;
}

float BoardBehaviour::RoomForCell() const {
    const Vector2 size = Owner().Rect()->Size();
    // The smaller side decides, so cells stay square: 700 by 1200 for 7 by 9 cells gives 100.
    // Update compares this with `cellSize` to notice a new shape.
    return std::min(size.x / static_cast<float>(Level().Width()), size.y / static_cast<float>(Level().Height()));
}

// ---- building it ----

void BoardBehaviour::OnShow(MergeTwoService& shown) {
    // Update shows the board again while it is standing; without this the old roots would stay
    // beneath the new ones.
    OnHide();
    service = &shown;
    cellSize = RoomForCell();
    // The elements are created second and so lie over the tiles. Both roots stretch over the board
    // and stay out of its layout, so their middle is the board's middle.
    for (auto* root : {&tilesRoot, &elementsRoot}) {
        *root = &SceneObject::Create(root == &tilesRoot ? "tiles" : "elements", &Owner());
        (*root)->MakeRect().Stretch();
        (*root)->GetOrAdd<LayoutElement>().ignored = true;
    }
    SceneObject& table = SceneObject::Create("table", tilesRoot.Get());
    Widgets::SetLook(table, "MergeTable");
    table.Get<Image>()->takesTaps = false;
    // The table reaches 13 beyond the cells on each side.
    table.MakeRect().sizeDelta =
        Vector2{static_cast<float>(Level().Width()), static_cast<float>(Level().Height())} * cellSize + Vector2{26, 26};
    tiles.resize(Level().Tiles().size());
    for (const TileModel& tile : Level().Tiles()) MakeTile(tile.Position());
    selector = &SceneObject::Create("selector", tilesRoot.Get());
    Widgets::SetLook(*selector, "Outline");
    selector->Get<Image>()->takesTaps = false;
    selector->MakeRect().sizeDelta = {cellSize + 4, cellSize + 4};
    ScaleTo(selector, 0.93f, 0.7f)
        .SetEase(Ease::InOutSine)
        .SetLoops(Endless, LoopMode::BackAndForth)
        .Play(selector->UntilDestroyed());
    // An empty Cell stands for nowhere, so this hides the selector.
    Select({});
    for (const TileModel& tile : Level().Tiles()) {
        if (tile.Element()) MakeView(tile.Element()).Put(ToPoint(tile.Position()));
    }

    Board().OnPlaced().Subscribe(showing, [this](const MergeBoard::Placed& placed) { OnPlaced(placed); });
    Board().OnRemoved().Subscribe(showing, [this](const MergeBoard::Removed& removed) { OnRemoved(removed); });
    Board().OnTileChanged().Subscribe(showing, [this](Cell cell) {
        // Tiles lie column by column: with a height of 9, the cell 2, 4 is number 22. The old one
        // must be fetched first, as MakeTile puts the new one into the same slot.
        SceneObject* old = tiles[static_cast<size_t>(cell.x * Level().Height() + cell.y)].Get();
        ScaleTo(old, 0.6f, 0.25f)
            .SetEase(Ease::InQuad)
            .OnComplete([old = Handle<SceneObject>(old)] { Destroy(old); })
            .Play(old->UntilDestroyed());
        MakeTile(cell);
        // The old tile shrinks above the new one, which thus comes to light from its edges inward.
        old->MoveToFront();
        MergeElementBehaviour* view = ViewAt(cell);
        if (!view) return;
        // The view of a closed tile has existed since the element was placed, but was switched
        // off.
        view->Owner().SetActive(true);
        view->SetState(Level()[cell].State() != TileState::Open);
        if (Level()[cell].State() == TileState::Blocked) CelebrateDiscovery(ToPoint(cell));
    });
}

// Something lay below the weeds. Several that come to light together are heard once.
void BoardBehaviour::CelebrateDiscovery(Vector2 point) {
    Flash(point);
    const double now = Frame::Get().UnscaledTime();
    // The time is stored even when nothing is played, so a chain stays silent: of discoveries at
    // 0, 0.2 and 0.4 seconds only the first is heard.
    if (now - std::exchange(discoveredAt, now) > 0.3) spawnRareSound.Play();
}

void BoardBehaviour::OnHide() {
    dragging = nullptr;
    picked = nullptr;
    // A restriction ends with the showing; Update saves it when it only rebuilds.
    allowedTiles.reset();
    views.clear();
    tiles.clear();
    Destroy(tilesRoot);
    Destroy(elementsRoot);
    // Zero tells Update to start the wait for a hint anew.
    hintTime = 0;
}

// Takes over the slot of the cell but does not remove the tile that was there; that is left to the
// caller.
void BoardBehaviour::MakeTile(Cell cell) {
    const TileState state = Level()[cell].State();
    SceneObject& tile = SceneObject::Create(Format("tile {0},{1}", cell.x, cell.y), tilesRoot.Get());
    tile.SetSiblingIndex(1);  // on the table, below the others
    const bool isDark = (cell.x + cell.y) % 2 == 0;
    Widgets::SetLook(tile, state == TileState::Closed    ? "MergeTileClosed"
                           : state == TileState::Blocked ? "MergeTileBlocked"
                           : isDark                      ? "MergeTileDark"
                                                         : "MergeTile");
    tile.MakeRect().sizeDelta = {cellSize, cellSize};
    tile.Rect()->anchoredPosition = ToPoint(cell);
    tiles[static_cast<size_t>(cell.x * Level().Height() + cell.y)] = &tile;
    // The map of plants counts its rows the other way round: with a height of 9, cell.y 0 reads
    // row 8.
    Sprite* plant =
        tileStatesMap.GetSprite(static_cast<size_t>(cell.x), static_cast<size_t>(Level().Height() - 1 - cell.y));
    if (state != TileState::Closed || !plant) return;
    SceneObject& grown = SceneObject::Create("plant", &tile);
    Image& image = grown.Add<Image>();
    image.sprite = plant;
    image.color = {0.85f, 0.78f, 0.66f, 0.75f};
    grown.MakeRect().sizeDelta = {cellSize * 0.42f, cellSize * 0.42f};
}

MergeElementBehaviour& BoardBehaviour::MakeView(const ElementPtr& element) {
    MergeElementBehaviour& view = MergeElementBehaviour::Create(*elementsRoot, element, cellSize);
    // The element must already have its place on the level, since the tile there decides whether
    // it looks locked or is hidden.
    const TileState state = Level()[element->CurrentPosition()].State();
    view.SetState(state != TileState::Open);
    view.Owner().SetActive(state != TileState::Closed);
    // Views that were destroyed leave empty handles behind, which are cleared out here.
    std::erase_if(views, [](const auto& old) { return !old; });
    views.emplace_back(&view);
    return view;
}

// ---- following the model ----

void BoardBehaviour::OnPlaced(const MergeBoard::Placed& placed) {
    MergeElementBehaviour& view = MakeView(placed.element);
    const Vector2 target = ToPoint(placed.element->CurrentPosition());
    const bool flies = placed.fromCell || placed.fromObject;
    view.Put(placed.fromCell ? ToPoint(*placed.fromCell) : placed.fromObject ? ToPoint(*placed.fromObject) : target);
    view.ShowSpawnEffect();
    // For things that come out of a cell, Use plays the sound.
    if (placed.fromObject) spawnCommonSound.Play();  // from beside the board
    // The element may be gone or the board rebuilt before the flight ends, so both are looked at
    // again on landing.
    const auto flash = [this, landed = Handle<MergeElementBehaviour>(&view)] {
        if (landed && elementsRoot) Flash(landed->Position());
    };
    // Without a flight it flashes at once. The default kind flies and lands without a flash, the
    // others flash where they land.
    if (!flies) flash();
    else if (placed.type == SpawnType::Default) view.CurveMoveTo(target);
    else view.CurveMoveTo(target, flash);
}

void BoardBehaviour::OnRemoved(const MergeBoard::Removed& removed) {
    MergeElementBehaviour* view = FindView(removed.element.get());
    if (!view) return;
    // Forgotten at once, though it may still be seen flying off or fading, so that searches and
    // hints no longer find it.
    std::erase_if(views, [view](const auto& one) { return one.Get() == view; });
    // This is how OnPointerUp learns that a taker has accepted the element, and that nothing is
    // left to drop.
    if (dragging == removed.element) {
        dragging = nullptr;
        picked = nullptr;
    }
    if (selected == removed.element->CurrentPosition()) Select({});
    // Something with a goal flies there before it bursts. The others burst on the spot or simply
    // vanish.
    if (removed.to)
        view->CurveMoveTo(ToPoint(*removed.to), [here = Handle<MergeElementBehaviour>(view)] {
            if (here) here->ShowDestroyEffect();
        });
    else if (removed.withEffect) view->ShowDestroyEffect();
    else Destroy(&view->Owner());
}

void BoardBehaviour::Flash(Vector2 point) {
    SceneObject& ring = SceneObject::Create("flash", elementsRoot.Get());
    Widgets::SetLook(ring, "MergeFlash");
    Image& image = *ring.Get<Image>();
    image.takesTaps = false;
    ring.MakeRect().sizeDelta = {cellSize, cellSize};
    ring.Rect()->anchoredPosition = point;
    ring.SetLocalScale({0.5f, 0.5f, 1});
    ScaleTo(&ring, 1.5f, 0.35f).SetEase(Ease::OutCubic).Play(ring.UntilDestroyed());
    // Fades over the same 0.35 seconds in which the ring grows, then removes it. The tween ends
    // with the ring, so the reference to its image holds.
    To([&image] { return image.color.a; }, [&image](float a) { image.color.a = a; }, 0, 0.35f)
        .OnComplete([ring = Handle<SceneObject>(&ring)] { Destroy(ring); })
        .Play(ring.UntilDestroyed());
}

void BoardBehaviour::Say(const LocalizableText& text, Vector2 point) {
    SceneObject& words = SceneObject::Create("words", &Owner());
    words.GetOrAdd<LayoutElement>().ignored = true;
    Label& label = words.Add<Label>();
    Widgets::SetLetters(label, "ValueText");
    label.SetText(text.Localize());
    label.takesTaps = false;
    label.wraps = false;
    // `edge` is how far the middle of the words may lie from the middle of the board: a board of
    // 700 and words of 300 give 200, so a point at 300 moves in to 200. Words wider than the board
    // make it negative, and both limits become 0.
    const float width = label.PreferredSize().x, edge = Owner().Rect()->Size().x / 2 - width / 2;
    words.MakeRect().sizeDelta = {width + 20, 60};
    words.Rect()->anchoredPosition = {Clamp(point.x, std::min(-edge, 0.0f), std::max(edge, 0.0f)),
                                      point.y + cellSize * 0.3f};
    RectTo(&words, &RectTransform::anchoredPosition, words.Rect()->anchoredPosition + Vector2{0, cellSize * 0.7f}, 1.3f)
        .SetEase(Ease::OutCubic)
        .OnComplete([words = Handle<SceneObject>(&words)] { Destroy(words); })
        .Play(words.UntilDestroyed());
}

// ---- touching it ----

TileModel* BoardBehaviour::SelectedModel() const {
    return service && Level().IsValid(selected) ? &Level()[selected] : nullptr;
}

void BoardBehaviour::Select(Cell cell) {
    const bool isThere = Level().IsValid(cell);
    // A free cell leaves the selection as it was.
    if (isThere && Board().IsFree(cell)) return;
    selector->SetActive(isThere);
    if (isThere) selector->Rect()->anchoredPosition = ToPoint(cell);
    selector->MoveToFront();
    selected = isThere ? cell : Cell{};
    if (isThere) return;
    // Only losing the selection clears these. When a cell is selected they stay, as Interact needs
    // `lastCell` to know the second tap.
    picked = nullptr;
    startCell = lastCell = {};
}

bool BoardBehaviour::IsAllowed(Cell cell) const {
    // No list means no restriction, while an empty list allows nothing.
    return Level().IsValid(cell) && (!allowedTiles || std::ranges::find(*allowedTiles, cell) != allowedTiles->end());
}

void BoardBehaviour::OnPointerDown(PointerEvent& event) {
    // Further fingers are ignored here and in the other two handlers, so they cannot disturb a
    // drag.
    if (!service || event.finger != 0) return;
    ShowHint(false);
    finger = ToPoint(event);
    const Cell cell = CellAt(finger);
    picked = nullptr;
    Select(cell);
    if (!Level().IsValid(cell)) return;
    if (Level()[cell].State() != TileState::Open) {
        // Tapping the same locked tile again repeats the words but not the sound.
        if (cell != startCell) selectLockedSound.Play();
        Say(lockedTileText, cell);
        startCell = lastCell = cell;
    } else if (IsAllowed(cell) && ViewAt(cell)) {
        picked = ViewAt(cell);
        startCell = cell;
    }
}

void BoardBehaviour::OnDrag(PointerEvent& event) {
    if (!service || event.finger != 0 || !picked) return;
    finger = ToPoint(event);
    // Set here and not on touching down, so a touch that does not move remains a tap.
    dragging = picked->ModelInstance();
    picked->ShowDragEffect(true);
    const Cell cell = CellAt(finger);
    // Partners are looked for only when the finger enters another cell.
    if (cell == lastCell) return;
    selector->SetActive(false);
    ShowPartner(cell);
}

// Shows that two things go together: both beat.
void BoardBehaviour::ShowPartner(Cell cell) {
    MergeElementBehaviour* before = ViewAt(lastCell);
    // The partner left behind stops beating first, so calling this with an empty cell ends the
    // show for both.
    if (before && before != picked.Get()) before->ShowMergePossibility(false);
    lastCell = cell;
    if (!picked) return;
    MergeElementBehaviour* other = ViewAt(cell);
    // Needs `dragging`; OnDrag sets it before the call, and OnPointerUp calls only while it is
    // set.
    const bool goTogether = other && other != picked.Get() && Board().CanMerge(dragging->CurrentPosition(), cell);
    if (goTogether) other->ShowMergePossibility(true);
    picked->ShowMergePossibility(goTogether);
}

void BoardBehaviour::OnPointerUp(PointerEvent& event) {
    if (!service || event.finger != 0) return;
    const Vector2 point = ToPoint(event);
    if (!dragging) return Interact(CellAt(point));
    ShowPartner({});
    SceneObject* under = Input::Get().Pick(event.position).object.Get();
    auto* taker = under ? under->GetHereOrAbove<IElementTaker>() : nullptr;
    // A taker that accepts the element has it removed from the board, which empties `dragging`
    // through OnRemoved. If it refuses, the empty cell below sends the element back to where it
    // came from.
    if (taker) taker->Take(dragging);
    if (dragging) Drop(taker ? Cell{} : CellAt(point));
}

void BoardBehaviour::Drop(Cell cell) {
    // Both fields are emptied before the board acts, so the messages it sends meanwhile find no
    // drag under way.
    const Handle<MergeElementBehaviour> dropped = std::exchange(picked, nullptr);
    const ElementPtr element = std::exchange(dragging, nullptr);
    dropped->ShowDragEffect(false);
    // Place and grade are read before the drop, which may move the element or merge it away.
    const Cell from = element->CurrentPosition();
    const int grade = element->Model().Grade();
    const bool isAllowed = IsAllowed(cell);
    // A cell that is not allowed counts as a return without asking the board.
    const auto result = isAllowed ? Board().Drop(from, cell) : MergeBoard::DropResult::Returned;
    if (result == MergeBoard::DropResult::Merged) {
        // Each grade has its sound and higher ones share the last: with 3 sounds, grade 5 plays
        // the one at index 2.
        if (!mergeSounds.empty()) mergeSounds[std::min(static_cast<size_t>(grade), mergeSounds.size() - 1)].Play();
    } else {
        // Whatever now stands in either cell glides to its place, be it the dropped element, one
        // that made room or one that came back. After a merge, OnRemoved and OnPlaced have done
        // this.
        for (const Cell moved : {from, cell}) {
            if (MergeElementBehaviour* view = ViewAt(moved)) view->MoveTo(ToPoint(moved));
        }
    }
    Select(result == MergeBoard::DropResult::Returned ? from : cell);
    // So the next tap on the cell counts as a first one.
    lastCell = {};
}

// The first tap on a thing looks at it, the next one uses it.
void BoardBehaviour::Interact(Cell cell) {
    picked = nullptr;
    MergeElementBehaviour* view = ViewAt(cell);
    if (!view || !IsAllowed(cell) || Level()[cell].State() != TileState::Open) return;
    view->ShowInteraction();
    // Stores the cell and compares it with the one before: taps on A, B and A only look at them,
    // while A and A again uses it.
    if (std::exchange(lastCell, cell) == cell) Use(cell);
}

void BoardBehaviour::Use(Cell cell) {
    MergeTwoEnergy* energy = service->Energy();
    if (!energy) return;
    Cell placed = cell;
    Lifetime whileUsing;
    // Listens only while Use runs, to learn where the new element has landed, so that the words
    // appear there and not over the cell that was used.
    Board().OnPlaced().Subscribe(whileUsing,
                                 [&placed](const MergeBoard::Placed& one) { placed = one.element->CurrentPosition(); });
    switch (Board().Use(cell, *energy)) {
        case MergeBoard::UseResult::NoEnergy:
            ShowWarning(noEnergyText.Localize());
            noEnergySound.Play();
            Message::Publish(NotEnoughResourceMessage{Currency::MergeTwoEnergy, 0});
            break;
        case MergeBoard::UseResult::BoardFull: Say(boardFullText, cell); break;
        case MergeBoard::UseResult::SpawnedRare:
            Say(rareItemText, placed);
            spawnRareSound.Play();
            break;
        case MergeBoard::UseResult::Spawned: spawnCommonSound.Play(); break;
        case MergeBoard::UseResult::Consumed: removeSound.Play(); break;
        case MergeBoard::UseResult::Nothing: break;
    }
}

// ---- between touches ----

void BoardBehaviour::Update() {
    if (!service || !IsShowing()) return;
    if (cellSize != RoomForCell()) {  // the window has got another shape
        // Show goes through OnHide, which drops the restriction, so it is kept here and put back.
        const auto allowed = allowedTiles;
        Show(service.Get());
        allowedTiles = allowed;
    }
    if (dragging && picked) picked->Follow(finger);
    const double now = Frame::Get().UnscaledTime();
    if (now >= refreshTime) {
        // The views are refreshed five times a second and not in each frame.
        refreshTime = now + 0.2;
        for (const auto& view : views) {
            if (view) view->Refresh();
        }
    }
    // A touch puts the hint off: with a delay of 5, one at 12 seconds lets it appear after 17.
    if (hintTime == 0 || Input::Get().IsPointerDown()) {
        ShowHint(false);
        hintTime = now + mergeHintDelay;
    } else if (now > hintTime && !hintShown) {
        ShowHint(true);
    }
}

// Shows two things that go together, until the next touch.
void BoardBehaviour::ShowHint(bool value) {
    // The earlier pair stops in either case, so calling this with false is enough to clean up.
    for (const auto* view : {&possibleMerge.first, &possibleMerge.second}) {
        if (*view) (*view)->ShowMergePossibility(false);
    }
    possibleMerge = {};
    // Set even if no pair is found, so that Update does not search again in each frame.
    hintShown = value;
    const auto pair = value ? Board().FindPossibleMerge() : std::nullopt;
    if (!pair) return;
    possibleMerge = {ViewAt(pair->first), ViewAt(pair->second)};
    for (const auto* view : {&possibleMerge.first, &possibleMerge.second}) {
        if (*view) (*view)->ShowMergePossibility(true);
    }
}

// ---- for tutorials ----

std::vector<MergeElementBehaviour*> BoardBehaviour::FindElements(ElementType type, int grade) const {
    std::vector<MergeElementBehaviour*> open, blocked;
    for (const TileModel& tile : Level().Tiles()) {
        const ElementPtr& element = tile.Element();
        if (!element || tile.State() == TileState::Closed || element->Type() != type ||
            element->Model().Grade() != grade)
            continue;
        // Those on open tiles come first in the result, then those on blocked ones; closed tiles
        // were passed over above.
        if (auto* view = FindView(element.get())) (tile.State() == TileState::Open ? open : blocked).push_back(view);
    }
    open.insert(open.end(), blocked.begin(), blocked.end());
    return open;
}

void BoardBehaviour::SetRestriction(ElementType type, int grade) {
    // The cells are noted as they are now and do not follow elements that move later. They limit
    // both what can be picked up and where it can be dropped. If nothing matches, no cell is
    // allowed.
    allowedTiles.emplace();
    for (const TileModel& tile : Level().Tiles()) {
        const ElementPtr& element = tile.Element();
        if (element && element->Type() == type && element->Model().Grade() == grade)
            allowedTiles->push_back(tile.Position());
    }
}

const TileModel* BoardBehaviour::FindStorable() const {
    const auto& tiles = Level().Tiles();
    // Takes the first in the order of the tiles. The pointer leads into the level's own tiles.
    const auto found = std::ranges::find_if(tiles, [](const TileModel& tile) {
        const ElementPtr& element = tile.Element();
        return element && tile.State() == TileState::Open && element->Type() != ElementType::Bubble &&
               element->Type() != ElementType::Spawner;
    });
    return found == tiles.end() ? nullptr : &*found;
}

void BoardBehaviour::SetRestriction() {
    // Allows this one cell, or none if nothing can be stored.
    allowedTiles.emplace();
    if (const TileModel* tile = FindStorable()) allowedTiles->push_back(tile->Position());
}

}  // namespace dawn
