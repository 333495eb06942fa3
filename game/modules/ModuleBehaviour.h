#pragma once

#include "engine/models/SolidModel.h"
#include "framework/assets/GameObjectSource.h"
#include "framework/entities/EntityController.h"
#include "framework/entities/EntityReferences.h"
#include "framework/input/Clicks.h"
#include "framework/presentation/Effects.h"
#include "game/modules/ModuleLooks.h"
#include "game/modules/ModuleObjectID.h"

namespace dawn {

class ModuleController;

// Behaviours of a piece of equipment that serve survivors: a bed, a workstation, a table. They are told when it is
// there.
class IModuleObjectHandler {
public:
    virtual ~IModuleObjectHandler() = default;
    virtual void OnInitialized(ModuleController& module) = 0;
};

// A piece of equipment at its place in the yard, made from the template of its name. It comes when the property that it
// belongs to is far enough, and changes with it.
class ModuleObjectBehaviour : public Behaviour {
public:
    ModuleObjectIndexedID id;

    void Bind(ModuleController& module);
    // Lets such a piece look as it does at that grade in the loaded city.
    static void ShowGrade(SceneObject& object, int grade);

private:
    void Show(ModuleController& module, int grade);

    GameObjectSource source;
    Handle<SceneObject> object;
    Lifetime bound;
};

// Lets a thing of that size be tapped, and people walk around it.
void MakeSolid(SceneObject& thing, Vector3 size);

// A module in the city's scene: what players see and tap, and where survivors go in. It follows the module and changes
// nothing of it. It stands beside a BuildingModel, which shows the module at its best; the yard for its equipment lies
// toward the viewer.
//
//     Canteen: { position: [17, 0, 0], with: [
//         { class: "ModuleBehaviour", place: "Module_Canteen" },
//         { class: "BuildingModel", shape: "Hall", size: [11, 7, 8] }] }
class ModuleBehaviour : public EntityBehaviour, public IChildClickHandler<IClickDispatcher> {
public:
    RefContext place = RefContext::None;  // which of the city's modules it is
    Vector2 yard{11, 4.5f};               // its size; 0 for none
    std::vector<Handle<SceneObject>> visibleOnBuilt;

    // The place where survivors go in.
    Vector3 Entrance() const;
    // The place that the camera looks at.
    Vector3 FocusPosition() const { return Owner().Position(); }
    // Hides the module in a city that doesn't build it.
    void Remove();
    // Finds a piece of equipment; none where it is not there.
    SceneObject* GetObject(const ModuleObjectIndexedID& id) const;
    // The place above the building where signs of the module hang.
    SceneObject& Roof();

    // Comes when a piece of its equipment was tapped.
    void OnChildClick(IClickDispatcher&) override;

    Task<bool> Initialize(CancellationToken cancel) override;
    void Disable() override;
    void Describe(Fields& fields) override;

protected:
    void OnWake() override;
    void UpdateLook();

    // ---- what a kind of buildings may show in its own way ----

    virtual float Scaffolding() const;
    virtual bool IsBuildingHidden() const { return false; }  // behind what is shown in its place
    virtual Sprite* SignOfSite() const;

    Lifetime initialized;

private:
    ModuleController& Module() const;
    void ArrangeEquipment();
    Vector3 Spot(int number, int count) const;

    void ShowBuff();
    float RoofHeight() const;

    WorldEffectInstance buff;
    Handle<BuildingModel> building;
    BuildingLook own;  // of the finished building
    Handle<SceneObject> roof, signPlace;
    bool isFlat = false;  // true while there is only a site
    std::vector<Handle<ModuleObjectBehaviour>> equipment;
};

}  // namespace dawn
