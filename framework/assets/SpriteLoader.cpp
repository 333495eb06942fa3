#include "framework/assets/SpriteLoader.h"

#include "engine/scene/SceneObject.h"
#include "framework/assets/AddressablesHelper.h"

namespace dawn {

SpriteLoader& SpriteLoader::operator=(const SpriteLoader& other) {
    Purge();
    image = other.image;
    loadedColor = other.loadedColor;
    return *this;
}

void SpriteLoader::Describe(Fields& fields) { FIELDS(image, loadedColor); }

// Empties the image now, and again when the picture is to go.
void SpriteLoader::Begin() {
    showing.Renew();
    if (!image) return;
    image->ShowSprite(nullptr, Color::Clear(), false);
    showing.Add(Subscription([image = image] {
        if (image) image->ShowSprite(nullptr, Color::Clear(), false);
    }));
    SceneObject& object = As<Behaviour>(image.Get())->Owner();
    auto* purger = object.GetAbove<IPurger>();
    showing.EndWith(purger ? purger->UntilPurge() : object.UntilDestroyed());
}

void SpriteLoader::Load(Sprite* sprite, bool setNativeSize) {
    Begin();
    if (image && sprite) image->ShowSprite(sprite, loadedColor, setNativeSize);
}

void SpriteLoader::LoadImmediate(const SpriteSource& source, bool setNativeSize) {
    Begin();
    if (source.IsEmpty()) return;
    Start(showing, [image = image, color = loadedColor, source, setNativeSize](CancellationToken cancel) -> Task<> {
        const auto sprite = co_await AddressablesHelper::Get().GetAssetAsync<Sprite>(source, cancel);
        if (image) image->ShowSprite(sprite.Get(), color, setNativeSize);
        cancel.Add(Subscription([sprite] {}));  // it stays loaded while it shows
    });
}

}  // namespace dawn
