#pragma once

#include "engine/base/Fields.h"
#include "framework/core/SaveStream.h"

namespace dawn {

class Entity;

// Data of an entity, by its TypeAlias. A status is the entity's own and is saved with it; settings belong to its
// blueprint, and all entities made from that share them.
//
//     struct CanteenStatus : Component {
//         void Save(SaveStream& s) override { s(dinnersReady); }
//         Property<int> dinnersReady;
//     };
//     struct CanteenDinnerSettings : SettingsComponent {
//         void Describe(Fields& fields) override { FIELDS(price); }
//         int price = 0;
//     };
//     types.Add<CanteenStatus>(21040);
//     types.Add<CanteenDinnerSettings>(21047);
//
// Who wants to know that its entity was created or loaded implements one of the interfaces below.
class Component : public Object, public IBinarySerializable {
public:
    virtual bool IsReadOnly() const { return false; }
    // Whether it belongs to the JSON form of a blueprint: see EntityBuilder::ToJson.
    virtual bool IsJsonComponent() const { return false; }
    // Without a saved form of its own, a component is saved as the JSON text of the fields it describes.
    void Save(SaveStream& s) override { s.Json(*this); }
};

class SettingsComponent : public Component {
public:
    bool IsReadOnly() const final { return true; }
};

class IOnAfterCreatedCallbackReceiver {
public:
    virtual ~IOnAfterCreatedCallbackReceiver() = default;
    virtual void OnAfterCreated(Entity& entity) = 0;
};
class IOnAfterLoadedCallbackReceiver {
public:
    virtual ~IOnAfterLoadedCallbackReceiver() = default;
    virtual void OnAfterLoaded(Entity& entity) = 0;
};

}  // namespace dawn
