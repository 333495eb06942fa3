/*
 * Writes the fields of the object's IJsonEngineComponent behaviours as a list of ids with their
 * data, and reads such a list back by looking up each id on the object it is called on.
 */
#include "framework/core/JsonSerializableBehaviour.h"

#include "engine/base/Log.h"
#include "engine/content/FieldsJson.h"
#include "engine/scene/SceneObject.h"

namespace dawn {

namespace {
constexpr const char *EngineComponent = "engineComponent", *Data = "data";
}

std::string JsonSerializableBehaviour::ToJson() const {
    Json all = Json::List();
    for (auto* component : Owner().GetAll<IJsonEngineComponent>()) {
        const Json fields = dawn::ToJson(*As<Object>(component));
        all.Add(Json::Object().Add(EngineComponent, component->Id()).Add(Data, fields));
    }
    return all.Write();
}

void JsonSerializableBehaviour::PrintInConsole() const { LogMessage(ToJson()); }

void JsonSerializableBehaviour::FromJson(std::string_view json) {
    for (const Json& one : Json::Parse(json)) {
        const std::string& id = one[EngineComponent].AsText();
        Object* found = nullptr;
        for (auto* component : Owner().GetAll<IJsonEngineComponent>()) {
            // Keeps the first match, so where behaviours share an id, each entry with that id is
            // read into the same one.
            if (!found && component->Id() == id) found = As<Object>(component);
        }
        // A missing behaviour costs only its own entry; the loop goes on with the next.
        if (found) dawn::FromJson(one[Data], *found);
        else LogError(Owner().Name() + " – отсутствует компонент " + id);
    }
}

}  // namespace dawn
