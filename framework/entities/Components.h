#pragma once

#include <string>
#include <vector>

#include "engine/graphics/Sprite.h"
#include "engine/system/DateTime.h"
#include "framework/assets/GameObjectSource.h"
#include "framework/entities/Component.h"
#include "framework/entities/EntityId.h"

// The components that the framework itself knows.
namespace dawn {

// What kind of thing the entity is. Its main controller has the same alias.
struct TypeComponent : Component {
    explicit TypeComponent(TypeAlias alias = {}) : alias(alias) {}
    bool IsJsonComponent() const override { return true; }
    void Describe(Fields& fields) override { FIELDS(alias); }
    void Save(SaveStream& s) override { s(alias); }
    TypeAlias alias;
};

struct BlueprintComponent : Component {
    explicit BlueprintComponent(int blueprintHash = 0) : blueprintHash(blueprintHash) {}
    void Save(SaveStream& s) override { s(blueprintHash); }
    int blueprintHash;
};

// How a main controller gets the scene object of its entity.
#define GAME_OBJECT_INITIALIZATION_MODES(X)                                                     \
    X(Custom, 0)                    /* makes it itself */                                       \
    X(LinkToExistingSceneObject, 1) /* the one that designers placed: see SceneObjectLinks.h */ \
    X(GameObjectSource, 10)         /* from the source in its blueprint */                      \
    X(Prefab, 2)                    /* the same, in older blueprints */                         \
    X(Addressable, 3)               /* the same */                                              \
    X(Injected, 20)                 /* given by whoever made it */
NAMED_ENUM(GameObjectInitializationMode, uint8_t, GAME_OBJECT_INITIALIZATION_MODES)

struct InitializedComponent : Component {
    void Describe(Fields& fields) override;
    void Save(SaveStream& s) override {
        s(firstTimeInitialization, involveGameObject, mode);
        s.List<uint8_t>(initializedControllers);
    }
    bool firstTimeInitialization = true;
    std::vector<TypeAlias> initializedControllers;  // made again whenever the entity comes to life
    bool involveGameObject = false;
    GameObjectInitializationMode mode = GameObjectInitializationMode::Custom;
};

struct VersionComponent : Component {
    int AppVersion() const { return major * 10000 + minor * 100 + build; }
    std::string ToString() const;
    void Save(SaveStream& s) override { s.Byte(major, minor, build); }
    int major = 0, minor = 0, build = 0;
};

struct DateTimeComponent : Component {
    void Save(SaveStream& s) override { s(dateTime); }
    DateTime dateTime;
};
struct TimeSpanComponent : Component {
    void Save(SaveStream& s) override { s(timeSpan); }
    TimeSpan timeSpan;
};

// The entity that holds this one: see EntityReferences.h.
struct LockComponent : Component {
    bool IsLocked() const { return !lockSource.IsNone(); }
    void Save(SaveStream& s) override { s.Object(lockSource); }
    EntityId lockSource;
};

struct InterruptionComponent : Component {
    static constexpr const char* CompleteImmediately = "CompleteImmediately";
    static constexpr const char* Cancel = "Cancel";
    static constexpr const char* Pause = "Pause";
    static constexpr const char* Resume = "Resume";
    void Save(SaveStream& s) override { s(interruptionContext); }
    std::string interruptionContext;
};

struct DescriptionComponent : SettingsComponent {
    void Describe(Fields& fields) override { FIELDS(description); }
    std::string description;
};

struct PictureComponent : SettingsComponent {
    void Describe(Fields& fields) override;
    Handle<Sprite> picture;
    std::vector<Handle<Sprite>> pictures;
};

// Where an entity's scene object comes from when its mode says that the blueprint tells.
struct GameObjectSourceComponent : SettingsComponent {
    void Describe(Fields& fields) override { FIELDS(gameObjectSource); }
    dawn::GameObjectSource gameObjectSource;
};

// Ties classes to their aliases: entities, dimensions and everything above.
void RegisterEntities(Types& types);

}  // namespace dawn
