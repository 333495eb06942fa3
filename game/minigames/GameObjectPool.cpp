/*
 * Hands out copies of one template and takes them back once they are switched off. A request moves
 * an idle copy, or a fresh one, into the used list and waits for its next active change; that
 * change or an explicit release returns it below the pool's root. The behaviour keeps one pool per
 * template and disposes them when it is destroyed.
 */
#include "game/minigames/GameObjectPool.h"

#include <algorithm>

#include "engine/templates/Template.h"
#include "framework/core/ServicesRegistry.h"

namespace dawn {

SceneObject& GameObjectPoolBase::RequestObject() {
    if (!root) root = &SceneObject::Create(owner->Name() + "_pool", owner.Get());
    // A copy destroyed elsewhere leaves an empty handle, which must go before the front one is
    // dereferenced.
    std::erase(idle, nullptr);
    SceneObject* element = nullptr;
    if (!idle.empty()) {
        element = idle.front().Get();
        idle.erase(idle.begin());
        element->SetLocalPosition({});
        element->SetLocalRotation({});
        element->SetLocalScale({1, 1, 1});
        element->SetActive(true);
    } else {
        element = &source->Instantiate(root.Get());
    }
    // Subscribed after the switching on, or that very change would release the copy again.
    element->ActiveChanges().First().Subscribe(subs, [this, element] { ReleaseObject(*element); });
    used.emplace_back(element);
    return *element;
}

void GameObjectPoolBase::ReleaseObject(SceneObject& element) {
    const auto place = std::ranges::find(used, &element);
    // SetActive(false) below can fire the subscription and call this anew. The element has left
    // `used` by then, so the inner call ends here.
    if (place == used.end()) return;
    *place = std::move(used.back());
    used.pop_back();
    if (element.Parent() != root.Get()) element.SetParent(root.Get());
    element.SetActive(false);
    idle.emplace_back(&element);
}

void GameObjectPoolBase::Dispose() {
    subs.Renew();
    for (auto* elements : {&used, &idle}) {
        for (const Handle<SceneObject>& element : std::exchange(*elements, {})) Destroy(element);
    }
    Destroy(root);
}

void GameObjectPoolBehaviour::DisposePool(Template& source) {
    if (std::shared_ptr<GameObjectPoolBase>* pool = pools.Find(&source)) {
        // Keeps the pool alive after its entry, to which `pool` points, is removed.
        const std::shared_ptr<GameObjectPoolBase> kept = *pool;
        pools.Remove(&source);
        kept->Dispose();
    }
}

void GameObjectPoolBehaviour::OnWake() { ServicesRegistry::Register(UntilDestroyed(), *this); }

void GameObjectPoolBehaviour::OnDestroy() {
    for (const auto& [source, pool] : std::exchange(pools, {})) pool->Dispose();
}

}  // namespace dawn
