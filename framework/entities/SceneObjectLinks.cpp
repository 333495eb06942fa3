#include "framework/entities/SceneObjectLinks.h"

#include "engine/frame/Frame.h"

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
        if (link->SceneObjectId() == sceneObjectId) return link;
    }
    return nullptr;
}

}  // namespace dawn
