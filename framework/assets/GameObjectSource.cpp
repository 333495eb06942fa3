#include "framework/assets/GameObjectSource.h"

#include "engine/templates/Template.h"
#include "framework/assets/AddressablesHelper.h"

namespace dawn {

GameObjectSource::Place::Place(const InstantiationInfo& info) : parent(info.root) {
    prepare = [position = info.position, rotation = info.rotation](SceneObject& instance) {
        instance.SetPosition(position);
        instance.SetRotation(rotation);
    };
}

namespace {

// The template stays loaded for as long as there is an object made of it.
SceneObject& Make(const Loaded<Template>& loaded, const GameObjectSource::Place& place) {
    SceneObject& instance = loaded->Instantiate(place.parent.Get(), place.prepare);
    instance.UntilDestroyed().Add(Subscription([loaded] {}));
    return instance;
}

Task<Handle<SceneObject>> LoadAndMake(AssetReference reference, GameObjectSource::Place place,
                                      CancellationToken cancel) {
    const bool needsParent = place.parent != nullptr;
    auto loaded = co_await AddressablesHelper::Get().GetAssetAsync<Template>(reference, cancel);
    if (needsParent && !place.parent) co_return nullptr;
    co_return &Make(loaded, place);
}

}  // namespace

SceneObject* GameObjectSource::SwitchOn() const {
    if (existing) existing->SetActive(true);
    return existing.Get();
}

Task<Handle<SceneObject>> GameObjectSource::GetGameObjectAsync(Place place, CancellationToken cancel) const {
    if (reference.IsEmpty()) return Task<Handle<SceneObject>>::From(SwitchOn());
    return LoadAndMake(reference, std::move(place), cancel);
}

SceneObject* GameObjectSource::GetGameObjectSync(const Place& place) const {
    if (reference.IsEmpty()) return SwitchOn();
    auto loaded = AddressablesHelper::Get().GetAssetSync<Template>(reference);
    return loaded ? &Make(loaded, place) : nullptr;
}

void GameObjectSource::Release(SceneObject* object) const {
    if (!object) return;
    if (reference.IsEmpty()) {
        if (existing) existing->SetActive(false);
    } else if (auto* made = Assets::Get().Find<Template>(reference.RuntimeKey())) {
        made->Release(*object);
    }
}

bool TextForm<GameObjectSource>::Read(std::string_view text, GameObjectSource& source) {
    AssetReference reference;
    if (!TextForm<AssetReference>::Read(text, reference)) return false;
    source = GameObjectSource(reference);
    return true;
}

}  // namespace dawn
