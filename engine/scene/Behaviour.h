#pragma once

#include "engine/scene/SceneObject.h"

namespace dawn {

// What makes a scene object do something. The callbacks come in this order: OnWake once, when the object first becomes
// active; OnEnable and OnDisable at every change of its activity or of the enabled flag; OnStart once, before the first
// Update; OnDestroy at the end.
class Behaviour : public Mortal {
public:
    SceneObject& Owner() const { return *owner; }
    bool HasOwner() const { return owner != nullptr; }

    bool IsEnabled() const { return enabled; }
    void SetEnabled(bool value);
    bool IsActiveAndEnabled() const { return running; }

    // Lifetimes for what it subscribes to.
    Lifetime& WhileEnabled() { return whileEnabled; }
    Lifetime& UntilDestroyed() { return untilDestroyed; }

    // Lets it wake although its object was never active: its fields and subscriptions are then ready for use.
    void WakeNow();

protected:
    virtual void OnWake() {}
    virtual void OnEnable() {}
    virtual void OnStart() {}
    virtual void OnDisable() {}
    virtual void OnDestroy() {}

private:
    friend class SceneObject;
    friend class World;
    friend void Destroy(Behaviour* behaviour);
    void UpdateRunning();
    void End();

    SceneObject* owner = nullptr;
    bool enabled = true, woken = false, started = false, running = false, dying = false;
    Lifetime whileEnabled, untilDestroyed;
};

// A behaviour that wants a call in every frame implements one of these too.
struct IUpdated {
    virtual ~IUpdated() = default;
    virtual void Update() = 0;
};
struct ILateUpdated {
    virtual ~ILateUpdated() = default;
    virtual void LateUpdate() = 0;
};
struct IPhysicsUpdated {
    virtual ~IPhysicsUpdated() = default;
    virtual void PhysicsUpdate() = 0;
};

// ---- bodies ----

template <class T>
T* SceneObject::Get() const {
    for (const auto& behaviour : behaviours) {
        if (T* found = As<T>(behaviour.get())) return found;
    }
    return nullptr;
}

template <class T>
std::vector<T*> SceneObject::GetAll() const {
    std::vector<T*> all;
    for (const auto& behaviour : behaviours) {
        if (T* found = As<T>(behaviour.get())) all.push_back(found);
    }
    return all;
}

template <class T>
T& SceneObject::Add(std::function<void(T&)> prepare) {
    auto behaviour = std::make_shared<T>();
    if (prepare) prepare(*behaviour);
    Add(std::shared_ptr<Behaviour>(behaviour));
    return *behaviour;
}

template <class T>
T& SceneObject::GetOrAdd() {
    T* found = Get<T>();
    return found ? *found : Add<T>();
}

template <class T>
T* SceneObject::GetHereOrAbove() const {
    T* here = Get<T>();
    return here ? here : GetAbove<T>();
}

template <class T>
T* SceneObject::GetAbove() const {
    for (SceneObject* above = parent; above; above = above->parent) {
        if (T* found = above->Get<T>()) return found;
    }
    return nullptr;
}

template <class T>
T* SceneObject::GetHereOrBelow(bool alsoInactive) const {
    T* found = nullptr;
    Walk([&](SceneObject& object) {
        if (!found && (alsoInactive || object.active)) found = object.Get<T>();
        return !found;
    });
    return found;
}

template <class T>
std::vector<T*> SceneObject::GetAllHereAndBelow(bool alsoInactive) const {
    std::vector<T*> all;
    Walk([&](SceneObject& object) {
        if (!alsoInactive && !object.active) return false;
        for (T* found : object.GetAll<T>()) all.push_back(found);
        return true;
    });
    return all;
}

}  // namespace dawn
