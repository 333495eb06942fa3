/*
 * Animates a window's arrival and departure as functions of the time since the start.
 * OnElementShown and OnElementHidden choose a duration, a function that poses the window for a
 * given time, and one that sets the end state; Run calls the first on animation frames and the
 * second once at the end. `moving` holds that subscription, so a new run ends the one before. With
 * Force, or on an inactive object, the end state is set at once.
 */
#include "framework/ui/WindowTransition.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Layout.h"
#include "engine/canvas/ScrollView.h"
#include "engine/input/Input.h"
#include "engine/motion/Ease.h"
#include "engine/scene/RectTransform.h"

namespace dawn {

namespace {

constexpr float Drop = 80, DropSeconds = 0.28f, FadeSeconds = 0.12f, SwingSeconds = 0.5f, Swing = 2;
constexpr float NoteSeconds = 0.14f, BetweenNotes = 0.04f, LeaveSeconds = 0.16f;
constexpr size_t MostNotes = 8;

// One that takes the place of another comes from its side, if its layout says so, and not from above.
float HeightOf(TransitionMode mode) {
    return Includes(mode, TransitionMode::Next | TransitionMode::Previous) ? 0 : Drop;
}

}  // namespace

void WindowTransition::OnElementShown(UIElementBase&, TransitionMode mode) {
    auto& group = Owner().GetOrAdd<CanvasGroup>();
    group.blocksTaps = group.interactable = true;
    window = Owner().FindChild("window");
    sign = window ? window->FindBelow("sign") : nullptr;
    CollectNotes();
    // Ten seconds lie past every duration here, so the shares clamp to 1: full alpha, no offset, a
    // straight sign and opaque notes.
    const auto arrive = [this] { PutComing(10); };
    drop = HeightOf(mode);
    if (Includes(mode, TransitionMode::Force) || !Owner().IsActive()) return arrive();
    // Eight notes give 0.14 + 0.04 * 9 = 0.5, no more than the swing; the last begins at 0.32 and
    // is full at 0.46.
    const float notesEnd = NoteSeconds + BetweenNotes * static_cast<float>(notes.size() + 1);
    Run(std::max(SwingSeconds, notesEnd), [this](float time) { PutComing(time); }, arrive);
}

void WindowTransition::OnElementHidden(UIElementBase&, TransitionMode mode) {
    auto& group = Owner().GetOrAdd<CanvasGroup>();
    group.blocksTaps = group.interactable = false;
    drop = HeightOf(mode);
    const auto arrive = [this] {
        // Notes and sign take their final pose first, as a window closed while it arrives would
        // keep half-faded notes, which CollectNotes passes over next time. PutWindow comes second
        // because PutComing makes the window opaque.
        PutComing(10);
        PutWindow(0, 0);
        Owner().SetActive(false);
    };
    if (Includes(mode, TransitionMode::Force) || !Owner().IsActive()) return arrive();
    Run(LeaveSeconds, [this](float time) { PutLeaving(time); }, arrive);
}

void WindowTransition::Run(float seconds, Callback<void(float)> put, Callback<void()> arrive) {
    moving.Renew();
    const double start = Frame::Get().UnscaledTime();
    put(0);
    Frame::Get().On(FrameStep::Animation).Subscribe(moving, [=, this] {
        const auto time = static_cast<float>(Frame::Get().UnscaledTime() - start);
        if (time < seconds && !Input::Get().DidAnythingGoDown()) return put(time);
        moving.Renew();
        arrive();
    });
}

void WindowTransition::PutComing(float time) {
    PutWindow(Clamp01(time / FadeSeconds), drop * (1 - Eased(Ease::OutBack, Clamp01(time / DropSeconds))));
    if (sign) {
        const float share = Clamp01(time / SwingSeconds);
        // One full sine wave that dies out: 1.5 at a quarter of the time, -0.5 at three quarters,
        // 0 at the end.
        sign->SetLocalRotation(Quaternion::Euler({0, 0, Swing * Sin(2 * Pi * share) * (1 - share)}));
    }
    for (size_t i = 0; i < notes.size(); ++i) {
        const float begins = BetweenNotes * static_cast<float>(i + 1);
        if (notes[i]) notes[i]->alpha = Clamp01((time - begins) / NoteSeconds);
    }
}

void WindowTransition::PutLeaving(float time) {
    const float share = Clamp01(time / LeaveSeconds);
    PutWindow(1 - share, drop * share * share);
}

void WindowTransition::PutWindow(float alpha, float y) {
    Owner().GetOrAdd<CanvasGroup>().alpha = alpha;
    // Adds the change since the last call, so the position the layout gave is kept: going from 80
    // to 20 adds -60.
    if (window && window->Rect()) window->Rect()->anchoredPosition.y += y - std::exchange(lifted, y);
}

// Those that fade for reasons of their own are left alone.
void WindowTransition::CollectNotes() {
    notes.clear();
    SceneObject* body = window ? window->FindBelow("body") : nullptr;
    auto* scroll = body ? body->Get<ScrollView>() : nullptr;
    if (!scroll || !scroll->content) return;
    const auto add = [this](SceneObject& note) {
        if (!note.IsActiveSelf() || notes.size() == MostNotes) return;
        auto* group = note.Get<CanvasGroup>();
        if (!group) group = &note.Add<CanvasGroup>();
        else if (group->alpha < 1) return;
        notes.emplace_back(group);
    };
    for (size_t i = 0; i < scroll->content->ChildCount(); ++i) {
        SceneObject& child = scroll->content->Child(i);
        // A bare layout group with several children counts as a list, whose children fade one by
        // one instead of the group as a whole.
        const bool isList = !child.Get<Graphic>() && child.Get<LayoutGroup>() && child.ChildCount() > 1;
        if (!isList) add(child);
        for (size_t k = 0; isList && k < child.ChildCount(); ++k) add(child.Child(k));
    }
}

}  // namespace dawn
