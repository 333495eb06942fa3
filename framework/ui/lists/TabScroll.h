#pragma once

#include <optional>

#include "engine/canvas/ScrollView.h"
#include "engine/reactive/Property.h"
#include "framework/ui/buttons/RadioButtons.h"

namespace dawn {

// How much of a stretch can be seen in a window, both given by their ends in reading direction.
struct VisibilityInfo {
    bool isFullyVisible = false;
    float length = 0;
    bool operator==(const VisibilityInfo&) const = default;

    static VisibilityInfo Of(float start, float end, float windowStart, float windowEnd);
};

class PanelsLayoutBase;

// A long page in sections, or pages side by side, on the object of a ScrollView. Buttons, one for each, lead there and
// stay in step when the player scrolls, and hide with what they lead to. Pages snap: a swipe goes on by one, and so
// does the wheel.
class TabScroll : public Behaviour,
                  public IUpdated,
                  public IDragBeginHandler,
                  public IDragEndHandler,
                  public IScrollHandler {
public:
    std::vector<Handle<SceneObject>> tabs;  // unless others are set, what lies in the scroll view
    Handle<SceneObject> pages;              // or what this shows, each as wide as the view: see MakePages
    Handle<RadioButtonsGroup> buttons;
    Handle<Button> forwardArrow, backArrow;
    Handle<SceneObject> navigationPanel;  // gets a point for each tab
    bool arePointsSwitchable = false;     // a tap on one leads there
    bool isCyclical = false;              // the arrows, and swipes, lead from the last one to the first
    bool snaps = false;
    bool focusInCenter = false;
    float focusOffset = 0;  // room left before the tab that is gone to
    float scrollFocusSpeed = 2000, minScrollTime = 0.2f, maxScrollTime = 0.4f;

    void SetTabs(std::vector<Handle<SceneObject>> all);
    // The tab chosen last, and the one that can be seen.
    const Property<int>& CurrentIndex() const { return current; }
    const Property<int>& VisibleIndex() const { return visible; }
    // Goes to the section at once, or as a movement.
    void SetTab(int index);
    void FocusTab(int index);

    void Update() override;
    void OnDragBegin(PointerEvent& event) override;
    void OnDragEnd(PointerEvent& event) override;
    void OnScroll(PointerEvent& event) override;
    void Describe(Fields& fields) override;

protected:
    void OnWake() override;

private:
    int Count() const { return static_cast<int>(tabs.size()); }
    void LookForPages();
    void Arrive(int index);
    bool IsHorizontal() const { return scroll->horizontal; }
    float Room() const;  // by how much the content can be moved
    float Position() const;
    void SetPosition(float position);
    // Where a tab begins and ends, seen from the content's beginning.
    std::pair<float, float> EndsOf(int index) const;
    float PlaceFor(int index) const;
    bool IsThere(int index) const;
    int MostVisible() const;
    void ChooseButton(int index);
    void ShowArrows();
    void HideButtons();
    void ShowPoints();
    int Neighbour(int index, int step) const;

    Handle<ScrollView> scroll;
    Property<int> current, visible;
    Vector2 dragStart;
    std::optional<float> rest;  // where it was led: there the tab stays chosen, however little of it can be seen
    bool isDragged = false, isMoving = false;
    Lifetime moving;
};

// Turns a list into pages, one at a time. Unless there are buttons for them, they get points and arrows below:
//
//     void OfferCarouselPopup::OnWake() { pages = &MakePages(*offersLayout); }
TabScroll& MakePages(PanelsLayoutBase& list, Handle<RadioButtonsGroup> buttons = {});

}  // namespace dawn
