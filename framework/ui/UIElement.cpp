#include "framework/ui/UIElement.h"

#include "engine/base/Log.h"
#include "engine/input/Input.h"
#include "framework/ui/ElementTransition.h"
#include "framework/ui/UiManager.h"

namespace dawn {

UiElementType UIElementBase::Type() const { return info ? info->elementType : UiElementType::Unknown; }

// Whatever it has shown must not go on behind its back.
static void HideParts(UIElementBase& whole, TransitionMode mode) {
    const auto below = whole.Owner().GetAllHereAndBelow<UIElementBase>(true);
    for (const Handle<UIElementBase>& part : std::vector<Handle<UIElementBase>>(below.begin(), below.end())) {
        if (part && part != &whole && part->IsShowing()) part->Hide(mode);
    }
}

void UIElementBase::Show(const Value& shown, TransitionMode mode) {
    if (!CanShow(shown)) return;
    const Value next = shown;  // it may be the present one
    if (next != context) Input::Get().StandsForAnother(Owner());
    showing.Renew();
    const CancellationToken thisTime(showing);
    purges.Emit(true);
    context = next;
    isGone = false;
    RemoveLeftOver();
    Owner().SetActive(true);
    try {
        Fill(next);
        for (const Handle<UIElementBase>& child : Children()) {
            if (child) child->Show(next, mode);
        }
    } catch (...) {
        if (isShowing) throw;
        // Nobody will hide what has never come up.
        showing.Renew();
        Guarded("a part of what could not be shown", [&] { HideParts(*this, mode); });
        Owner().SetActive(false);
        throw;
    }
    if (isShowing || thisTime.IsCancelled()) return;  // it was showing already, or has hidden itself
    isShowing = true;
    for (auto* handler : Owner().GetAll<IElementShowHandler>()) {
        Guarded("showing a screen", [&] {
            if (handler->CanHandleShow(mode)) handler->OnElementShown(*this, mode);
        });
    }
    if (info) UiManager::Get().NotifyShow(*this);
}

// It goes, whatever error those raise who follow it: nobody could close it any more.
void UIElementBase::Hide(TransitionMode mode) {
    showing.Renew();
    Guarded("hiding a screen", [&] { purges.Emit(false); });
    if (!std::exchange(isGone, true)) {
        const bool wasShowing = std::exchange(isShowing, false);
        Disappear(mode);
        if (info && wasShowing) UiManager::Get().NotifyHide(*this);
    }
    for (const Handle<UIElementBase>& child : Children()) {
        if (child) child->Hide(mode);
    }
    OnHide();
    HideParts(*this, mode);
}

// A part of something that fades away goes together with that.
void UIElementBase::Disappear(TransitionMode mode) {
    bool isGoing = false;
    for (auto* handler : Owner().GetAll<IElementHideHandler>()) {
        Guarded("hiding a screen", [&] {
            if (!handler->CanHandleHide(mode)) return;
            handler->OnElementHidden(*this, mode);
            const auto* slow = As<ISlowHideHandler>(handler);
            isGoing |= slow && slow->SwitchesOff();
        });
    }
    if (isGoing) return;
    for (auto* above = Owner().GetAbove<UIElementBase>(); above; above = above->Owner().GetAbove<UIElementBase>()) {
        if (above->isGone) return above->leftOver.push_back(this);
    }
    Owner().SetActive(false);
}

void UIElementBase::RemoveLeftOver() {
    for (const Handle<UIElementBase>& part : std::exchange(leftOver, {})) {
        if (part && !part->isShowing) part->Owner().SetActive(false);
    }
}

}  // namespace dawn
