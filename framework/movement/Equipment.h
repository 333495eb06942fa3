#pragma once

#include "framework/assets/GameObjectSource.h"
#include "framework/core/SequenceSSM.h"
#include "framework/movement/Agent.h"

// What figures hold: a spoon at the canteen, a tool at work.
namespace dawn {

enum class FigureTool : int32_t;

#define SLOT_TYPES(X) X(None, 0) X(RightHand, 1) X(LeftHand, 2) X(LowerChest, 10) X(Pivot, 20)
NAMED_ENUM(SlotType, int32_t, SLOT_TYPES)

// Stands on the prop's object.
class Item : public Behaviour {
public:
    Vector3 offset;    // seen from the bone
    Vector3 rotation;  // degrees
    SlotType slotType = SlotType::None;
    FigureTool tool{};  // for people, whose hands are drawn with what they hold

    void Describe(Fields& fields) override;

protected:
    // Is called when it goes back to where it came from.
    virtual void OnRelease() {}

private:
    friend class EquipmentController;
    ComponentSource<Item> source;
};

// Behaviours on the figure that are told of what it takes and gives back.
struct IHierarchyChangedHandler {
    virtual ~IHierarchyChangedHandler() = default;
    virtual void OnAfterGameObjectAdded(SceneObject& object) = 0;
    virtual void OnBeforeGameObjectRemoved(SceneObject& object) = 0;
};

// Is on the figure. Its slots are bones below it: "hand.R", "hand.L" and "lower_chest"; the pivot is the figure itself.
class EquipmentController : public Behaviour {
public:
    // None where the prop cannot be had or the figure has no slot for it.
    Item* Equip(const ComponentSource<Item>& source);
    // Gives back the last item of that slot.
    bool DisarmAndRelease(SlotType slotType);
    void DisarmAndReleaseAll();

    // Looks for the bones anew, for a figure that has changed its skeleton.
    void Bind(SceneObject* armature = nullptr);
    // None where the figure has no such bone.
    SceneObject* Bone(SlotType slotType);

protected:
    void OnDisable() override { DisarmAndReleaseAll(); }

private:
    void Disarm(Item& item);
    void HoldLast();
    void TellHandlers(void (IHierarchyChangedHandler::*what)(SceneObject&), SceneObject& object);

    Handle<SceneObject> armature;  // its own object, unless told otherwise
    std::vector<Handle<Item>> equippedItems;
};

// Steps of a sequence.
StackState EquipState(IAgent* agent, std::vector<ComponentSource<Item>> items);
StackState DisarmAllState(IAgent* agent);

}  // namespace dawn
