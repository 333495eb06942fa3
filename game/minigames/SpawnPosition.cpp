/*
 * Puts new objects on a line that a curve describes and keeps handles to them, so that they are
 * destroyed along with the line.
 */
#include "game/minigames/SpawnPosition.h"

#include "engine/base/Fields.h"
#include "engine/templates/Template.h"

namespace dawn {

// Only x follows the curve; y and z stay those of the line's own object.
Vector3 SpawnLineBehaviour::GetPosition(float normalizedX) const {
    return Owner().Position() + Vector3{inputToPositionXCurve.At(normalizedX), 0, 0};
}

// The copy becomes a sibling of the line, not its child, so the line's end would not remove it
// without the list.
SceneObject& SpawnLineBehaviour::Place(Template& source, float normalizedX) {
    SceneObject& made = source.Instantiate(Owner().Parent(), [&](SceneObject& object) {
        object.SetPosition(GetPosition(normalizedX));
        object.SetRotation(Owner().Rotation());
    });
    objects.emplace_back(&made);
    return made;
}

void SpawnLineBehaviour::OnDestroy() {
    for (const Handle<SceneObject>& object : std::exchange(objects, {})) Destroy(object);
}

void SpawnLineBehaviour::Describe(Fields& fields) { FIELDS(inputToPositionXCurve); }

}  // namespace dawn
