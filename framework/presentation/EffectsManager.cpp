/*
 * Makes the roots under which effects live and ties each effect to a master that ends it. Nothing
 * shows until Initialize has made the world root, which IsInitialized asks for. ReleaseEffects
 * then swaps the default master for a new one, while the roots stay.
 */
#include "framework/presentation/EffectsManager.h"

#include <algorithm>
#include <utility>

#include "engine/canvas/Canvas.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"
#include "framework/camera/CameraController.h"
#include "framework/core/ServicesRegistry.h"

namespace dawn {

namespace {
constexpr int BelowAllScreens = -100, OverAllScreens = 5000;

// Effects over the world go with the world, when a screen covers all of it.
class SeenWithTheWorld : public Behaviour, public ILateUpdated {
    void LateUpdate() override {
        const bool isThere = ServicesRegistry::Get<ICameraController>() != nullptr;
        // Only the canvas is switched, not its object, so this behaviour can switch it on again.
        // Without a camera service it stays on.
        Owner().Get<Canvas>()->SetEnabled(!isThere || EffectsManager::SeenThrough());
    }
};

SceneObject& Kept(SceneObject& object) {
    World::Get().KeepAcrossScenes(object);
    return object;
}
}  // namespace

bool MasterObject::AddLinkedObject(VisualEffect& effect) {
    if (!IsActiveAndEnabled()) return false;
    linkedObjects.emplace_back(&effect);
    return true;
}

void MasterObject::RemoveLinkedObject(VisualEffect& effect) {
    // Finding nothing is normal: during OnDisable the list has been emptied already.
    auto found = std::ranges::find(linkedObjects, Handle(&effect));
    if (found != linkedObjects.end()) linkedObjects.erase(found);
}

void MasterObject::OnDisable() {
    // Takes the list out first, because each Release comes back to RemoveLinkedObject, which would
    // erase from the list being walked. The newest effect goes first.
    const auto linked = std::exchange(linkedObjects, {});
    for (auto effect = linked.rbegin(); effect != linked.rend(); ++effect) {
        if (*effect) (*effect)->Release();
    }
}

const Camera* EffectsManager::SeenThrough() {
    const auto* city = ServicesRegistry::Get<ICameraController>();
    if (city && city->Camera().IsActiveAndEnabled()) return &city->Camera();
    const std::vector<Handle<Camera>> others = Camera::All();
    // A camera that has a target set is passed over.
    const auto other = std::ranges::find_if(others, [](const Handle<Camera>& each) { return each->target.empty(); });
    return other == others.end() ? nullptr : other->Get();
}

void EffectsManager::Initialize() {
    if (IsInitialized()) return;
    world = &Kept(SceneObject::Create("Effects"));
    screenSpace = &Kept(Canvas::Create("EffectsCanvas", BelowAllScreens).Owner());
    screenSpace->Add<SeenWithTheWorld>();
    overlay = &Kept(Canvas::Create("EffectsOverlay", OverAllScreens).Owner());
    // At this point it serves to make the first master object.
    ReleaseEffects();
}

void EffectsManager::ReleaseEffects() {
    Destroy(masterObject);
    masterObject = &Kept(SceneObject::Create("EffectsMasterObject"));
    masterObject->Add<MasterObject>();
}

StackState EffectsManager::InitializeState() {
    return [] { Get().Initialize(); };
}
StackState EffectsManager::ReleaseEffectsState() {
    return [] { Get().ReleaseEffects(); };
}

bool EffectsManager::SetMasterObject(SceneObject& object, VisualEffect& effect) {
    auto& master = object.GetOrAdd<MasterObject>();
    // The effect learns of its master only once the link stands, so a refused one keeps no master.
    if (!master.AddLinkedObject(effect)) return false;
    effect.SetMasterObject(&master);
    return true;
}

}  // namespace dawn
