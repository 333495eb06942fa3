/*
 * Keeps the enabled links in a list owned by the Frame, finds them there by id, and makes entities
 * for placed scene objects.
 */
#include "framework/entities/SceneObjectLinks.h"

#include "engine/frame/Frame.h"
#include "framework/entities/Dimension.h"

namespace dawn {

namespace {
struct EnabledLinks {
    std::vector<SceneObjectLinkBehaviour*> links;
};
std::vector<SceneObjectLinkBehaviour*>& Links() { return Frame::Get().Own<EnabledLinks>().links; }
}  // namespace

void SceneObjectLinkBehaviour::OnEnable() { Links().push_back(this); }
void SceneObjectLinkBehaviour::OnDisable() { std::erase(Links(), this); }

SceneObjectLinkBehaviour* SceneObjectLinkBehaviour::Find(int sceneObjectId) {
    for (SceneObjectLinkBehaviour* link : Links()) {
        // The list is in order of enabling, so a link that is disabled and enabled again goes
        // behind others of its id.
        if (link->SceneObjectId() == sceneObjectId) return link;
    }
    return nullptr;
}

std::shared_ptr<Entity> SceneObjectEntityCreator::CreateEntity() const {
    if (!Dimension::Current()) throw InvalidOperation("there is no current dimension");
    Entity* entity = Dimension::Current()->CreateEntity(config.value);
    if (!entity) return nullptr;
    const auto* placed = Owner().Get<SceneObjectLinkBehaviour>();
    // This replaces a link component that the blueprint may have brought. Without a behaviour
    // beside the creator, the entity gets the default alias and number 0.
    entity->AddOrReplace(placed ? std::make_shared<SceneObjectLinkComponent>(placed->typeAlias, placed->number)
                                : std::make_shared<SceneObjectLinkComponent>());
    entity->LinkGameObject(Owner());
    return entity->shared_from_this();
}

void SceneObjectEntityCreator::Describe(Fields& fields) { FIELDS(entityType, config, creationPriority); }

}  // namespace dawn
