#pragma once

#include <vector>

#include "engine/base/Errors.h"
#include "engine/base/Fields.h"
#include "engine/base/OrderedMap.h"
#include "engine/scene/Behaviour.h"
#include "engine/templates/Template.h"

namespace dawn {

// Copies of one template that serve again and again. Whoever is done with one switches it off.
class GameObjectPoolBase {
public:
    GameObjectPoolBase(SceneObject& owner, Template& source) : owner(&owner), source(&source) {}
    virtual ~GameObjectPoolBase() { Dispose(); }

    // Removes all copies. The next request begins anew.
    void Dispose();
    size_t UsedCount() const { return used.size(); }

protected:
    SceneObject& RequestObject();
    void ReleaseObject(SceneObject& element);

private:
    Handle<SceneObject> owner, root;
    Handle<Template> source;
    std::vector<Handle<SceneObject>> idle, used;
    Lifetime subs;
};

template <class T>
class GameObjectPool : public GameObjectPoolBase {
public:
    using GameObjectPoolBase::GameObjectPoolBase;

    // Gives a copy that is free, at the pool's own place, unturned and in its own size.
    T& Request() {
        T* element = RequestObject().template Get<T>();
        if (!element) throw InvalidOperation("the template lacks a " + ReadableName(typeid(T).name()));
        return *element;
    }
    void Release(T& element) { ReleaseObject(element.Owner()); }
};

// The pools of a mini-game's scene; a service while that is there.
class GameObjectPoolBehaviour : public Behaviour {
public:
    // Gives none when the pool was made for elements of another kind.
    template <class T>
    std::shared_ptr<GameObjectPool<T>> GetObjectPool(Template& source) {
        std::shared_ptr<GameObjectPoolBase>& pool = pools[&source];
        if (!pool) pool = std::make_shared<GameObjectPool<T>>(Owner(), source);
        return std::dynamic_pointer_cast<GameObjectPool<T>>(pool);
    }
    void DisposePool(Template& source);

protected:
    void OnWake() override;
    void OnDestroy() override;

private:
    OrderedMap<const Template*, std::shared_ptr<GameObjectPoolBase>> pools;
};

}  // namespace dawn
