#pragma once

#include <vector>

#include "engine/scene/Behaviour.h"
#include "framework/entities/Component.h"
#include "framework/entities/EntityId.h"

// Entities whose scene object was placed in the scene by designers: both sides carry the same kind and number.
namespace dawn {

constexpr int CalculateSceneObjectId(TypeAlias alias, int number) { return number + 23 * static_cast<int>(alias); }

// In the entity's blueprint.
struct SceneObjectLinkComponent : SettingsComponent {
    int SceneObjectId() const { return CalculateSceneObjectId(typeAlias, number); }
    void Describe(Fields& fields) override { FIELDS(typeAlias, number); }
    TypeAlias typeAlias{};
    int number = 0;
};

// Older saves may hold one.
struct SceneObjectLink : Component {
    void Save(SaveStream& s) override { s(sceneObjectId); }
    std::string sceneObjectId;
};

// On the scene object. It can be found while it is enabled.
class SceneObjectLinkBehaviour : public Behaviour {
public:
    int SceneObjectId() const { return CalculateSceneObjectId(typeAlias, number); }
    // The first one that was enabled, for two of the same id.
    static SceneObjectLinkBehaviour* Find(int sceneObjectId);
    void Describe(Fields& fields) override { FIELDS(typeAlias, number); }
    TypeAlias typeAlias{};
    int number = 0;

protected:
    void OnEnable() override;
    void OnDisable() override;
};

// Every scene object of an entity carries it. The blank id stands for none.
class SceneObjectId : public Behaviour {
public:
    EntityId eId;
};

}  // namespace dawn
