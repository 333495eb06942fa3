/*
 * Puts props into the hands and other slots of a figure and gives them back to their sources.
 * Equip() fetches an item, hangs it on the bone of its slot and lists it; the disarming methods
 * take it off the list and pass it to Disarm(). The order of the list matters, since the figure
 * model shows the tool of the last item. The two state functions wrap this as steps of a sequence.
 */
#include "framework/movement/Equipment.h"

#include <ranges>
#include <utility>

#include "engine/base/Fields.h"
#include "engine/base/Log.h"
#include "engine/models/figures/FigureModel.h"
#include "framework/core/SequenceSSM.h"

namespace dawn {

void Item::Describe(Fields& fields) { FIELDS(offset, rotation, slotType, tool); }

void EquipmentController::Bind(SceneObject* value) { armature = value; }

SceneObject* EquipmentController::Bone(SlotType slotType) {
    SceneObject& root = armature ? *armature : Owner();
    switch (slotType) {
        case SlotType::RightHand: return root.FindBelow("hand.R");
        case SlotType::LeftHand: return root.FindBelow("hand.L");
        case SlotType::LowerChest: return root.FindBelow("lower_chest");
        // The pivot stays the figure's own object, even when another armature is bound.
        case SlotType::Pivot: return &Owner();
        default: return nullptr;
    }
}

Item* EquipmentController::Equip(const ComponentSource<Item>& source) {
    Item* item = nullptr;
    Guarded("Equip", [&] { item = source.GetComponentSync(&Owner()); });
    if (!item) return nullptr;
    SceneObject* bone = Bone(item->slotType);
    if (!bone) {
        // The item is not in the list yet, so nothing else would give it back.
        source.Release(item);
        return nullptr;
    }
    SceneObject& object = item->Owner();
    // Kept so that Disarm() can return the item to where it came from.
    item->source = source;
    object.SetParent(bone, false);
    object.SetLocalPosition(item->offset);
    object.SetLocalRotation(Quaternion::Euler(item->rotation));
    object.SetActive(true);
    equippedItems.emplace_back(item);
    HoldLast();
    TellHandlers(&IHierarchyChangedHandler::OnAfterGameObjectAdded, object);
    return item;
}

void EquipmentController::HoldLast() {
    auto* figure = Owner().GetHereOrBelow<FigureModel>(true);
    // After a spoon and then a tool, the tool shows; once that is given back, the spoon shows
    // again.
    if (figure)
        figure->carries =
            equippedItems.empty() || !equippedItems.back() ? FigureTool::None : equippedItems.back()->tool;
}

// The item must be off the list already, or HoldLast() could still show it. Handlers are told
// while the object is still in place.
void EquipmentController::Disarm(Item& item) {
    HoldLast();
    TellHandlers(&IHierarchyChangedHandler::OnBeforeGameObjectRemoved, item.Owner());
    item.OnRelease();
    // Taken out of the item first, so that the source outlives it should the release destroy the
    // item.
    const ComponentSource<Item> source = std::exchange(item.source, {});
    source.Release(&item);
}

bool EquipmentController::DisarmAndRelease(SlotType slotType) {
    for (size_t i = equippedItems.size(); i-- > 0;) {
        const Handle<Item> item = equippedItems[i];
        if (!item || item->slotType != slotType) continue;
        equippedItems.erase(equippedItems.begin() + static_cast<ptrdiff_t>(i));
        Disarm(*item);
        return true;
    }
    return false;
}

void EquipmentController::DisarmAndReleaseAll() {
    // The list is emptied first, so handlers that equip something meanwhile do not disturb the
    // loop.
    std::vector<Handle<Item>> items = std::exchange(equippedItems, {});
    for (const Handle<Item>& item : std::views::reverse(items)) {
        if (item) Disarm(*item);
    }
}

void EquipmentController::TellHandlers(void (IHierarchyChangedHandler::*what)(SceneObject&), SceneObject& object) {
    for (IHierarchyChangedHandler* handler : Owner().GetAll<IHierarchyChangedHandler>()) {
        const Behaviour* behaviour = As<Behaviour>(handler);
        if (behaviour && behaviour->IsActiveAndEnabled()) (handler->*what)(object);
    }
}

StackState EquipState(IAgent* agent, std::vector<ComponentSource<Item>> items) {
    // The step may run long after it is made, so it holds a handle and checks the agent then.
    return [agent = Handle(agent), items = std::move(items)] {
        EquipmentController* equipment = agent ? agent->Equipment() : nullptr;
        if (!equipment) return;
        for (const auto& item : items) equipment->Equip(item);
    };
}

StackState DisarmAllState(IAgent* agent) {
    return [agent = Handle(agent)] {
        if (EquipmentController* equipment = agent ? agent->Equipment() : nullptr) equipment->DisarmAndReleaseAll();
    };
}

}  // namespace dawn
