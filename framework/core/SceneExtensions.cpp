#include "framework/core/SceneExtensions.h"

namespace dawn {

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

}  // namespace dawn
