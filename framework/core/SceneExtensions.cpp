/*
 * Searches a scene object's tree by exact name or by part of a name, and delays a behaviour's
 * callback by frames. The searches try the given object first, then its direct children, then
 * descend depth-first, and they give null when nothing fits.
 */
#include "framework/core/SceneExtensions.h"

#include "engine/frame/Frame.h"

namespace dawn {

SceneObject* FindGrandChild(SceneObject& parent, std::string_view name) {
    if (parent.Name() == name) return &parent;
    SceneObject* found = parent.FindChild(name);
    // A branch is searched to its bottom before its next sibling, so a deep match in the first
    // child wins over one in the second child's subtree.
    for (size_t i = 0; !found && i < parent.ChildCount(); ++i) found = FindGrandChild(parent.Child(i), name);
    return found;
}

SceneObject* FindChildContaining(SceneObject& parent, std::string_view text) {
    auto fits = [text](SceneObject& object) { return object.Name().find(text) != std::string::npos; };
    if (fits(parent)) return &parent;
    for (size_t i = 0; i < parent.ChildCount(); ++i) {
        if (fits(parent.Child(i))) return &parent.Child(i);
    }
    return nullptr;
}

SceneObject* FindGrandChildContaining(SceneObject& parent, std::string_view text) {
    if (SceneObject* found = FindChildContaining(parent, text)) return found;
    for (size_t i = 0; i < parent.ChildCount(); ++i) {
        if (SceneObject* found = FindGrandChildContaining(parent.Child(i), text)) return found;
    }
    return nullptr;
}

Subscription InvokeAfterFrames(Behaviour& behaviour, Callback<void()> action, int frames) {
    if (frames <= 0) {
        action();
        return {};
    }
    const Subscription waiting = Frame::Get().AfterFrames(behaviour.UntilDestroyed(), frames, std::move(action));
    // The wait already ends with the behaviour's destruction; adding it here ends it also when the
    // owner is switched off.
    behaviour.Owner().WhileActive().Add(waiting);
    return waiting;
}

}  // namespace dawn
