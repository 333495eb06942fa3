#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/Callback.h"
#include "engine/base/OrderedMap.h"
#include "engine/content/Asset.h"
#include "engine/content/Json.h"
#include "engine/scene/SceneObject.h"

namespace dawn {

class Types;

// A scene object with all below it, which content describes once and the game copies as often as it is needed:
//
//     Template: {
//         Truck: {
//             with: ["AudioSource", { class: "ActionMessageReactor", receiver: "Storm", action: [["Cargo", "Hide"]] }],
//             children: { Cargo: { position: [0, 1, -2], with: ["Crate"] } },
//         },
//     }
//
// Its behaviours name other objects of the template just as they name assets. What several templates have in common is
// one more template, which they and their children can be `like`: they get all that it has, and add to it.
class Template : public Asset {
public:
    // The object that is copied. It is never active: it is there to be looked at, not to be used.
    const SceneObject& Original() const { return *original; }

    // `prepare` runs before it wakes.
    SceneObject& Instantiate(SceneObject* parent = nullptr, const Callback<void(SceneObject&)>& prepare = {});
    // Instances that are given back serve again where the template is `pooled`; others are destroyed.
    void Release(SceneObject& instance);

    void Describe(Fields& fields) override;

protected:
    void OnLoaded() override;
    void OnDestroyed() override { Destroy(original); }

private:
    struct Node {
        Vector3 position, rotation, scale{1, 1, 1};  // the rotation in degrees
        std::optional<Vector2> size;                 // of a rectangle, for what lies on a canvas
        bool isActive = true;
        std::string layer;  // "": its parent's
        Handle<Template> like;
        std::vector<Json> with;  // behaviours
        OrderedMap<std::string, Node> children;

        void Describe(Fields& fields);
    };
    class Builder;

    Node root;
    bool pooled = false;
    Handle<SceneObject> original;
    std::vector<Handle<SceneObject>> pool;
};

// Gives its object back to the template that it is named after, so long after each time it was switched on.
class AutoReleaseToDatabase : public Behaviour {
public:
    float delay = 0;

    void Describe(Fields& fields) override;

protected:
    void OnEnable() override;
};

void RegisterTemplates(Types& types);

}  // namespace dawn
