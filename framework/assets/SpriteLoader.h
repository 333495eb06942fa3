#pragma once

#include "engine/content/AssetReference.h"
#include "engine/graphics/Sprite.h"
#include "engine/reactive/Lifetime.h"

namespace dawn {

// A sprite that is loaded only while somebody looks at it. Content names it, or writes an emoji: `icon: "💎"`.
struct SpriteSource : AssetReference {};

template <>
struct TextForm<SpriteSource> : TextForm<AssetReference> {
    static constexpr const char* expected = "an emoji or the name of a sprite";
};

// Frees the pictures below its object, once whatever shows them is hidden.
class IPurger {
public:
    virtual ~IPurger() = default;
    // Renewed with each showing.
    virtual Lifetime& UntilPurge() = 0;
};

// Fills one image of a screen with pictures that may take a while to load. The last one asked for counts. It goes with
// the nearest IPurger above the image.
//
//     icon.LoadImmediate(hero.portrait);
class SpriteLoader {
public:
    Handle<ISpriteView> image;
    Color loadedColor = Color::White();

    SpriteLoader() = default;
    SpriteLoader(const SpriteLoader& other) : image(other.image), loadedColor(other.loadedColor) {}
    SpriteLoader& operator=(const SpriteLoader& other);

    void LoadImmediate(const SpriteSource& source, bool setNativeSize = false);
    void Load(Sprite* sprite, bool setNativeSize = false);
    void Purge() { showing.Renew(); }

    void Describe(Fields& fields);

private:
    void Begin();

    Lifetime showing;
};

}  // namespace dawn
