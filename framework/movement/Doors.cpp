/*
 * Opens a door while somebody is in its collider, and tells figures whether they are outdoors. A
 * door counts who enters and leaves: the first one in plays a tween forwards, the last one out
 * plays the same tween backwards. Subclasses add the opening movement in AddMotion, from which the
 * base builds that tween. OutdoorsTrigger shares the collider set-up, but hands a fixed value to
 * whoever enters.
 */
#include "framework/movement/Doors.h"

#include "engine/base/Fields.h"
#include "engine/base/Log.h"
#include "engine/motion/SceneTweens.h"
#include "engine/physics/Collider.h"
#include "framework/movement/MovementBehaviour.h"

namespace dawn {

namespace {

constexpr float CloseDelay = 0.5f;

// What figures walk into.
Collider* DoorwayOf(const Behaviour& behaviour) {
    Collider* doorway = behaviour.Owner().GetHereOrBelow<Collider>(true);
    if (!doorway) {
        LogError(behaviour.Owner().Name() + " has no collider to walk into");
        return nullptr;
    }
    doorway->isTrigger = doorway->isStill = doorway->exitOnLoss = true;
    return doorway;
}

Tween Turn(const Handle<SceneObject>& leaf, float angle, float seconds) {
    // The angle is absolute: a leaf at (0, 10, 0) with an angle of 122 turns to (0, 122, 0), not
    // to 132.
    const Vector3 closed = leaf ? leaf->LocalRotation().EulerAngles() : Vector3{};
    return RotateLocalTo(leaf, {closed.x, angle, closed.z}, seconds);
}

}  // namespace

void Door::Describe(Fields& fields) { FIELDS(transitionTime, openEase); }

Tween& Door::Motion() {
    // One kept tween lets a door reverse midway. With a transition of 0.5 s it lasts 1 s, so if
    // the last figure leaves at 0.7 s, the door stays open for another 0.2 s.
    if (!openTween.IsActive()) {
        Sequence motion;
        AddMotion(motion);
        // Played backwards, this is how long it stays open behind the last one.
        motion.AppendInterval(CloseDelay);
        openTween = motion.Keep();
    }
    return openTween;
}

void Door::Open() { Motion().Play(UntilDestroyed()); }
void Door::Close() { Motion().PlayBackward(UntilDestroyed()); }

void Door::OnEnable() {
    Collider* doorway = DoorwayOf(*this);
    if (!doorway) return;
    doorway->Entered().Subscribe(WhileEnabled(), [this] {
        // With two inside, the first to leave takes the count from 2 to 1 and the door stays open.
        if (agentsInDoorway++ == 0) Open();
    });
    doorway->Left().Subscribe(WhileEnabled(), [this] {
        if (--agentsInDoorway == 0) Close();
    });
}

// A count above 0 means that Open() has run, so there is a tween to rewind.
void Door::OnDisable() {
    // Those inside are counted anew when it is back.
    if (agentsInDoorway > 0) openTween.Rewind();
    agentsInDoorway = 0;
}

void HingedDoor::Describe(Fields& fields) {
    Door::Describe(fields);
    FIELD(doorObject, Required());
    FIELDS(openedAngle);
}
void HingedDoor::AddMotion(Sequence& motion) {
    motion.Append(Turn(doorObject, openedAngle, transitionTime).SetEase(openEase));
}

void Gates::Describe(Fields& fields) {
    Door::Describe(fields);
    FIELD(leftDoor, Required());
    FIELD(rightDoor, Required());
    FIELDS(leftOpenedAngle, rightOpenedAngle);
}
void Gates::AddMotion(Sequence& motion) {
    motion.Append(Turn(leftDoor, leftOpenedAngle, transitionTime).SetEase(openEase));
    // Joined, not appended, so that both leaves turn at the same time.
    motion.Join(Turn(rightDoor, rightOpenedAngle, transitionTime).SetEase(openEase));
}

void SlidingDoor::Describe(Fields& fields) {
    Door::Describe(fields);
    FIELD(doorObject, Required());
    FIELDS(openedPosition, yAxis);
}
void SlidingDoor::AddMotion(Sequence& motion) {
    // The other axes keep their values: from (1, 0, 3), an openedPosition of 2 leads to (2, 0, 3).
    Vector3 open = doorObject ? doorObject->LocalPosition() : Vector3{};
    (yAxis ? open.y : open.x) = openedPosition;
    motion.Append(MoveLocalTo(doorObject, open, transitionTime).SetEase(openEase));
}

void OutdoorsTrigger::Describe(Fields& fields) { FIELDS(outdoors); }

void OutdoorsTrigger::OnEnable() {
    Collider* zone = DoorwayOf(*this);
    if (!zone) return;
    // Leaving changes nothing, so the value holds until something else sets it.
    zone->Entered().Subscribe(WhileEnabled(), [this](const Handle<Collider>& collider) {
        // The collider may be on the figure itself or on a part of it.
        const auto* figure = collider ? collider->Owner().GetHereOrAbove<MovementBehaviour>() : nullptr;
        auto* handler = figure ? figure->Owner().GetHereOrBelow<BaseOutdoorsHandler>() : nullptr;
        if (handler) handler->SetOutdoors(outdoors);
    });
}

}  // namespace dawn
