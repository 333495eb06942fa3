#pragma once

#include "engine/input/Handlers.h"
#include "framework/audio/AudioClipConfig.h"
#include "framework/ui/UIElement.h"
#include "game/merge/MergeTwoService.h"
#include "game/screens/merge/MergeElementBehaviour.h"

namespace dawn {

// Something beside the board that takes what is dropped on it.
class IElementTaker {
public:
    virtual ~IElementTaker() = default;
    virtual void Take(ElementPtr element) = 0;
};

// What grows on closed tiles. Designers draw it as one sees it: a digit is one of the sprites, and a dot none.
struct TileStatesMap {
    std::vector<Handle<Sprite>> sprites;
    std::vector<std::string> rows;

    Sprite* GetSprite(size_t column, size_t row) const;
    void Describe(Fields& fields);
};

// Shows the board and is played with a finger: a tap selects, a second one uses, a drag moves and merges. Moves happen
// in the model at once (game/merge/MergeBoard.h); what one sees follows, and never keeps the next touch waiting.
class BoardBehaviour : public UIElement<MergeTwoService>,
                       public IUpdated,
                       public IPointerDownHandler,
                       public IDragHandler,
                       public IPointerUpHandler {
public:
    std::vector<AudioClipPlayback> mergeSounds;  // by grade; the last one for all above
    AudioClipPlayback spawnCommonSound, spawnRareSound, noEnergySound, selectLockedSound, removeSound;
    LocalizableText noEnergyText, rareItemText, boardFullText, lockedTileText;
    float mergeHintDelay = 5;  // seconds without a touch
    TileStatesMap tileStatesMap;

    // The tile that the player has selected; an invalid cell for none.
    const Property<Cell>& SelectedTile() const { return selected; }
    TileModel* SelectedModel() const;
    void Select(Cell cell);
    const ElementPtr& DraggingElement() const { return dragging; }

    // Shows a few words over a tile, or over another object.
    void Say(const LocalizableText& text, Cell cell) { Say(text, ToPoint(cell)); }
    void Say(const LocalizableText& text, const SceneObject& over) { Say(text, ToPoint(over)); }

    // ---- for tutorials ----

    MergeElementBehaviour* FindView(const ElementModelInstance* element) const;
    // Finds all things of that type and grade, open ones first.
    std::vector<MergeElementBehaviour*> FindElements(ElementType type, int grade) const;
    // The first thing that could be stored; none if there is no such.
    const TileModel* FindStorable() const;
    // Lets the player pick up, drop on and tap nothing but these things.
    void SetRestriction(ElementType type, int grade);
    // Lets the player touch only what FindStorable finds.
    void SetRestriction();
    void RemoveRestriction() { allowedTiles.reset(); }
    const std::optional<std::vector<Cell>>& AllowedTiles() const { return allowedTiles; }

    void Update() override;
    void OnPointerDown(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow(MergeTwoService& service) override;
    void OnHide() override;

private:
    LevelModel& Level() const { return service->Level(); }
    MergeBoard& Board() const { return service->Board(); }
    Vector2 ToPoint(Cell cell) const;
    Vector2 ToPoint(const SceneObject& object) const;
    Vector2 ToPoint(const PointerEvent& event) const;
    Cell CellAt(Vector2 point) const;
    float RoomForCell() const;
    bool IsAllowed(Cell cell) const;
    MergeElementBehaviour* ViewAt(Cell cell) const;

    void MakeTile(Cell cell);
    MergeElementBehaviour& MakeView(const ElementPtr& element);
    void OnPlaced(const MergeBoard::Placed& placed);
    void OnRemoved(const MergeBoard::Removed& removed);
    void Flash(Vector2 point);
    void CelebrateDiscovery(Vector2 point);
    void Say(const LocalizableText& text, Vector2 point);

    void ShowPartner(Cell cell);
    void Drop(Cell cell);
    void Interact(Cell cell);
    void Use(Cell cell);
    void ShowHint(bool value);

    Handle<MergeTwoService> service;
    float cellSize = 150;
    Handle<SceneObject> tilesRoot, elementsRoot, selector;
    std::vector<Handle<SceneObject>> tiles;
    std::vector<Handle<MergeElementBehaviour>> views;
    Property<Cell> selected;

    Handle<MergeElementBehaviour> picked;
    ElementPtr dragging;
    Vector2 finger;
    Cell startCell, lastCell;
    std::optional<std::vector<Cell>> allowedTiles;

    std::pair<Handle<MergeElementBehaviour>, Handle<MergeElementBehaviour>> possibleMerge;
    double hintTime = 0, refreshTime = 0, discoveredAt = -1;
    bool hintShown = false;
};

}  // namespace dawn
