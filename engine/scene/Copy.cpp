/*
 * Copies a scene object tree in two passes. The first creates the objects and behaviours and
 * records which copy belongs to which original; the second copies the behaviours' fields and
 * redirects references by that record. The root stays inactive until both are done.
 */
#include "engine/scene/Copy.h"

#include <unordered_map>

#include "engine/base/CopyFields.h"
#include "engine/base/Errors.h"
#include "engine/base/Types.h"
#include "engine/scene/RectTransform.h"

namespace dawn {

namespace {

class TreeCopier {
public:
    SceneObject& Copy(const SceneObject& original, SceneObject* parent) {
        SceneObject& copy = CopyObject(original, parent, false);
        const CopyRules rules{.link = [this](Mortal* target) {
            auto inside = copies.find(target);
            // A target outside the copied tree, or null, is not in the map and stays as it is.
            return inside == copies.end() ? target : inside->second;
        }};
        // Has to wait for the whole tree, since a field may point to an object that is copied
        // later.
        for (auto& [from, to] : behaviours) CopyFields(*from, *to, rules);
        // Comes last, so that behaviours wake with their fields filled in.
        copy.SetActive(original.IsActiveSelf());
        return copy;
    }

private:
    SceneObject& CopyObject(const SceneObject& original, SceneObject* parent, bool isActive) {
        SceneObject& copy = SceneObject::Create(original.Name(), parent);
        copy.SetActive(isActive);
        copy.SetLayer(original.Layer());
        if (const RectTransform* from = original.Rect()) {
            RectTransform& to = copy.MakeRect();
            to.anchorMin = from->anchorMin;
            to.anchorMax = from->anchorMax;
            to.pivot = from->pivot;
            to.anchoredPosition = from->anchoredPosition;
            to.sizeDelta = from->sizeDelta;
        } else {
            copy.SetLocalPosition(original.LocalPosition());
        }
        copy.SetLocalRotation(original.LocalRotation());
        copy.SetLocalScale(original.LocalScale());
        copies[&original] = &copy;

        for (const Handle<Behaviour>& from : original.Behaviours()) {
            const Type* type = Types::Get().Of(*from);
            // Thrown halfway through, this leaves the part already created under the parent, still
            // inactive.
            if (!type) throw InvalidOperation(Types::NameFor(typeid(*from)) + " is not in the type table");
            Behaviour& to = copy.Add(As<Behaviour>(type->make()));
            to.SetEnabled(from->IsEnabled());
            copies[from.Get()] = &to;
            behaviours.emplace_back(from.Get(), &to);
        }
        // Children get their own flag at once; the inactive root above holds them back.
        for (const Handle<SceneObject>& child : original.Children()) CopyObject(*child, &copy, child->IsActiveSelf());
        return copy;
    }

    std::unordered_map<const Mortal*, Mortal*> copies;
    std::vector<std::pair<const Behaviour*, Behaviour*>> behaviours;
};

}  // namespace

SceneObject& Copy(const SceneObject& original, SceneObject* parent) { return TreeCopier().Copy(original, parent); }

}  // namespace dawn
