#pragma once

#include "framework/assets/GameObjectSource.h"
#include "framework/entities/EntityController.h"
#include "game/modules/ModuleObjectID.h"

namespace dawn {

class ModuleController;

// Shows one object at a time, made from a template. What is asked for last counts: what comes late goes back.
class SceneObjectReference {
public:
    const Handle<SceneObject>& Object() const { return object; }
    // In place of what was there. None for no source.
    void Show(const GameObjectSource& source, SceneObject& parent, Callback<void(SceneObject&)> shown = {});
    void Release();
    ~SceneObjectReference() { Release(); }

private:
    GameObjectSource source;
    Handle<SceneObject> object;
    Lifetime waiting;
};

// A piece of equipment that grows with one of the module's properties: beds, workstations, tables. Behaviours on the same
// object that serve survivors implement IModuleObjectHandler, and are told when it is there.
class IModuleObjectHandler {
public:
    virtual ~IModuleObjectHandler() = default;
    virtual void OnInitialized(ModuleController& module) = 0;
};

class ModuleObjectBehaviour : public Behaviour {
public:
    ModuleObjectIndexedID id;
    std::vector<GameObjectSource> grades;  // from 0, which is not there yet

    void Initialize(ModuleController& module);
    void Disable();
    void Describe(Fields& fields) override;

private:
    void Bind(ModuleController& module);
    void SetState(int grade);

    SceneObjectReference shown;
    Lifetime bound;
};

// A module in the city's scene: what players see and tap, and where survivors go in. It follows the module and changes
// nothing of it.
class ModuleBehaviour : public EntityBehaviour {
public:
    // By visual level, from 0: not built. The last one stays for all higher levels.
    std::vector<GameObjectSource> built, constructing;
    GameObjectSource available;  // a sign that it can be built
    Handle<SceneObject> entrance, focus;

    Vector3 Entrance() const;
    Vector3 FocusPosition() const;
    // A piece of equipment, or none.
    SceneObject* GetObject(const ModuleObjectIndexedID& id) const;
    // The building as it looks now.
    const Property<Handle<SceneObject>>& CurrentBuiltTier() const { return currentBuiltTier; }

    Task<bool> Initialize(CancellationToken cancel) override;
    void Disable() override;
    void Describe(Fields& fields) override;

private:
    ModuleController& Module() const;
    std::vector<ModuleObjectBehaviour*> Objects() const;

    SceneObjectReference shownAvailable, shownConstructing, shownBuilt;
    Property<Handle<SceneObject>> currentBuiltTier;
    Lifetime initialized;
};

}  // namespace dawn
