#pragma once

#include <string_view>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "engine/scene/World.h"
#include "framework/core/HierarchyMessage.h"

// What a scene object does not offer itself.
namespace dawn {

// All that are a T on the object and below it, active or not. Parts that have a `Blocking` of their own are left out.
template <class T, class Blocking>
std::vector<Handle<T>> GetComponentsInHierarchyBelow(const SceneObject& root) {
    std::vector<Handle<T>> all;
    root.Walk([&](SceneObject& object) {
        if (&object != &root && object.Get<Blocking>()) return false;
        for (T* found : object.GetAll<T>()) all.push_back(found);
        return true;
    });
    return all;
}

// Finds a behaviour on the object itself, or on its parent and no higher.
template <class T>
T* GetComponentOrInDirectParent(const SceneObject& object) {
    T* here = object.Get<T>();
    return here || !object.Parent() ? here : object.Parent()->Get<T>();
}

// The object itself if that is its name, or else what the name or path leads to, from it or from anything below it.
SceneObject* FindGrandChild(SceneObject& parent, std::string_view name);
// The object itself or the first of its children whose name contains the text; in the second form of all below it.
SceneObject* FindChildContaining(SceneObject& parent, std::string_view text);
SceneObject* FindGrandChildContaining(SceneObject& parent, std::string_view text);

// Calls back so many frames later, unless its object is switched off before; with 0, inside the call.
Subscription InvokeAfterFrames(Behaviour& behaviour, Callback<void()> action, int frames);

// A manager that stands in a scene, of which there is one: a second one that wakes takes itself away.
//
//     class Weather : public SingletonBehaviour<Weather> { ... };
template <class T>
class SingletonBehaviour : public Behaviour {
public:
    // None where no scene has one: it is never made here.
    static T* Instance() {
        if (!instance) instance = World::Get().Find<T>();
        return instance.Get();
    }

protected:
    void OnWake() override {
        if (!instance) instance = static_cast<T*>(this);
        else if (instance.Get() != this) Destroy(this);
    }

private:
    static inline Handle<T> instance;
};

// Its object stays when its scene goes.
class DontDestroyOnLoad : public Behaviour {
    void OnWake() override { World::Get().KeepAcrossScenes(Owner()); }
};

// A behaviour that needs a scene object which it cannot know: the nearest handler above gives its own.
class GameObjectRequester : public Behaviour {
public:
    virtual void SetGameObject(SceneObject& object) = 0;

protected:
    void OnStart() override { SendHierarchy(*this, this); }
};
class GameObjectRequestHandler : public Behaviour, public IHierarchyHandler<GameObjectRequester*> {
public:
    void OnMessage(GameObjectRequester* const& requester) override { requester->SetGameObject(Owner()); }
};

}  // namespace dawn
