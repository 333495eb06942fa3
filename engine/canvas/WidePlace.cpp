#include "engine/canvas/WidePlace.h"

#include <algorithm>
#include <utility>

#include "engine/base/Fields.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Layout.h"
#include "engine/scene/RectTransform.h"

namespace dawn {

void WideSpot::Describe(Fields& fields) { FIELDS(at, by, size, hidden, only, columns); }

void WidePlace::OnWake() {
    Screen::Get().FollowShape(UntilDestroyed(), [this](bool isWide) {
        if (spot.only || spot.hidden) return LeaveOut(isWide == spot.hidden);
        if (isWide != isThere) Go(isThere = isWide);
    });
}

// Its place is kept by something that is switched off, and it lies in there: whoever shows it meanwhile doesn't bring
// it back, and later it is as it was last told to be.
void WidePlace::LeaveOut(bool isOut) {
    if (isOut == (nowhere != nullptr)) return;
    const int place = (isOut ? &Owner() : nowhere.Get())->SiblingIndex();
    if (isOut) {
        nowhere = &SceneObject::Create("nowhere", Owner().Parent());
        nowhere->SetActive(false);
        nowhere->MakeRect();
        nowhere->SetSiblingIndex(place);
        return Owner().SetParent(nowhere.Get(), false);
    }
    Owner().SetParent(nowhere->Parent(), false);
    Owner().SetSiblingIndex(place);
    Destroy(std::exchange(nowhere, nullptr));
}

void WidePlace::Go(bool toSpot) {
    RectTransform& rect = Owner().MakeRect();
    LayoutElement& element = Owner().GetOrAdd<LayoutElement>();
    if (auto* grid = Owner().Get<LayoutGroup>(); grid && spot.columns > 0) grid->columns = toSpot ? spot.columns : 0;
    if (!toSpot) {
        if (home && Owner().Parent() != home.Get()) {
            Owner().SetParent(home.Get(), false);
            Owner().SetSiblingIndex(std::min(index, home->ChildCount() - 1));
        }
        rect.anchorMin = anchorMin;
        rect.anchorMax = anchorMax;
        rect.pivot = pivot;
        rect.anchoredPosition = position;
        if (spot.size) rect.sizeDelta = size, element.preferred = preferred;
        element.ignored = isIgnored;
        if (fitter) fitter->SetEnabled(false);
        return;
    }
    home = Owner().Parent();
    index = Owner().SiblingIndex();
    anchorMin = rect.anchorMin;
    anchorMax = rect.anchorMax;
    pivot = rect.pivot;
    position = rect.anchoredPosition;
    size = rect.sizeDelta;
    preferred = element.preferred;
    isIgnored = element.ignored;
    if (spot.at) {
        if (panel && !isIgnored) Owner().SetParent(panel.Get(), false);
        element.ignored = true;
        rect.anchorMin = rect.anchorMax = rect.pivot = *spot.at;
    }
    // What had its size from the group around it asks for its own there.
    if (!isIgnored && spot.at && Owner().Get<LayoutGroup>() && (fitter || !Owner().Get<SizeFitter>())) {
        if (!fitter) fitter = &Owner().Add<SizeFitter>();
        fitter->width = !spot.size || spot.size->x <= 0;
        fitter->height = !spot.size || spot.size->y <= 0;
        fitter->SetEnabled(true);
    }
    if (spot.by) rect.anchoredPosition = *spot.by;
    if (!spot.size) return;
    if (spot.size->x > 0) rect.SetWidth(element.preferred.x = spot.size->x);
    if (spot.size->x < 0) {
        rect.anchorMin.x = 0;
        rect.anchorMax.x = 1;
        rect.sizeDelta.x = spot.size->x;
    }
    if (spot.size->y > 0) {
        element.least.y = std::min(element.least.y, spot.size->y);  // a mouse needs less than a thumb
        rect.SetHeight(element.preferred.y = spot.size->y);
    }
}

}  // namespace dawn
