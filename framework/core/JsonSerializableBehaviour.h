#pragma once

#include <string>
#include <string_view>

#include "engine/scene/Behaviour.h"

namespace dawn {

// A behaviour whose fields can be taken out of a scene object, and put into another.
class IJsonEngineComponent {
public:
    virtual ~IJsonEngineComponent() = default;
    // Which of the object's behaviours it is.
    virtual std::string Id() const = 0;
};

// Takes out or puts in the fields of all such behaviours on its object:
//
//     [{"engineComponent":"Door","data":{"isOpen":true}}]
class JsonSerializableBehaviour : public Behaviour {
public:
    std::string ToJson() const;
    void PrintInConsole() const;
    // What the object lacks is left out, with an error in the log.
    void FromJson(std::string_view json);
};

}  // namespace dawn
