#pragma once

#include "engine/content/AssetReference.h"
#include "engine/scene/SceneObject.h"
#include "engine/tasks/Task.h"
#include "framework/core/InstantiationInfo.h"

namespace dawn {

// Where a scene object comes from. Content names a template, which is loaded when it is needed: `model: "Chest"`.
// Whoever gets an object gives it back to the same source:
//
//     Handle<SceneObject> chest = co_await model.GetGameObjectAsync(&table, cancel);
//     model.Release(chest.Get());
class GameObjectSource {
public:
    // Where the object is put: below a parent as the template says, or at a place in the world.
    struct Place {
        Place(SceneObject* parent) : parent(parent) {}
        Place(const Handle<SceneObject>& parent) : parent(parent) {}
        Place(const InstantiationInfo& info);

        Handle<SceneObject> parent;
        Callback<void(SceneObject&)> prepare;
    };

    GameObjectSource() = default;  // gives none
    explicit GameObjectSource(AssetReference templateReference) : reference(std::move(templateReference)) {}
    // Gives an object that is there already: it is only switched on and off.
    explicit GameObjectSource(SceneObject& existing) : existing(&existing) {}

    // Raises what went wrong. Gives none when the parent has gone meanwhile.
    Task<Handle<SceneObject>> GetGameObjectAsync(Place place, CancellationToken cancel = {}) const;
    // Gives the object inside the call, or none when it fails.
    SceneObject* GetGameObjectSync(const Place& place) const;
    void Release(SceneObject* object) const;

    const AssetReference& Reference() const { return reference; }

private:
    SceneObject* SwitchOn() const;

    AssetReference reference;
    Handle<SceneObject> existing;
};

// A source for those who need one of the object's behaviours.
template <class T>
class ComponentSource : public GameObjectSource {
public:
    using GameObjectSource::GameObjectSource;

    Task<Handle<T>> GetComponentAsync(Place place, CancellationToken cancel = {}) const {
        return Take(*this, GetGameObjectAsync(std::move(place), cancel));
    }
    T* GetComponentSync(const Place& place) const { return ComponentOf(GetGameObjectSync(place)); }

    using GameObjectSource::Release;
    void Release(T* component) const {
        if (component) Release(&component->Owner());
    }

private:
    static Task<Handle<T>> Take(ComponentSource source, Task<Handle<SceneObject>> made) {
        const Handle<SceneObject> object = co_await made;
        co_return Handle<T>(source.ComponentOf(object.Get()));
    }
    // An object without that behaviour is of no use to anybody.
    T* ComponentOf(SceneObject* object) const {
        T* component = object ? object->Get<T>() : nullptr;
        if (component || !object) return component;
        Release(object);
        throw InvalidOperation(Reference().RuntimeKey() + " has no " + ReadableName(typeid(T).name()));
    }
};

template <>
struct TextForm<GameObjectSource> {
    static constexpr bool exists = true;
    static constexpr const char* expected = "the name of a template";
    static std::string Write(const GameObjectSource& source) { return source.Reference().RuntimeKey(); }
    static bool Read(std::string_view text, GameObjectSource& source);
    static bool IsThere(std::string_view text) { return TextForm<AssetReference>::IsThere(text); }
};
template <class T>
struct TextForm<ComponentSource<T>> : TextForm<GameObjectSource> {};

}  // namespace dawn
