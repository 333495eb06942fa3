#pragma once

#include "engine/scene/Behaviour.h"
#include "framework/assets/GameObjectSource.h"
#include "framework/assets/SpriteLoader.h"

// What content puts on objects to have something large loaded only while it can be seen.
namespace dawn {

// Shows its picture on the image of its object, and frees it when the screen is hidden.
class LoadedPicture : public Behaviour {
public:
    SpriteSource picture;
    Color loadedColor = Color::White();

    void Describe(Fields& fields) override;

protected:
    void OnEnable() override;

private:
    SpriteLoader loader;
};

// Has an instance of a template below it while it is there.
class LoadedTemplate : public Behaviour {
public:
    GameObjectSource source;
    float delay = 0;           // seconds to wait, for what may come a little later
    bool staysLoaded = false;  // also while its object is switched off

    void Load();
    void Release();
    void Describe(Fields& fields) override;

protected:
    void OnEnable() override { Load(); }
    void OnDisable() override;
    void OnDestroy() override { Release(); }

private:
    Lifetime loading;
    bool isLoaded = false;
    Handle<SceneObject> made;
};

}  // namespace dawn
