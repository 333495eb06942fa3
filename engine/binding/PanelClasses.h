#pragma once

#include <memory>
#include <string>

#include "engine/base/Fields.h"
#include "engine/scene/Behaviour.h"

namespace dawn {

// A panel that makes others while it is shown. It says of which class, for no field refers to them.
class IMakesPanels {
public:
    virtual ~IMakesPanels() = default;
    // That of a Handle to one.
    virtual const FieldType& MadePanels() const = 0;
};

// One of the class after which a layout is named. None where the game has no such screen or panel: all that there are
// stand in the table of types, or are what the fields of those refer to.
std::shared_ptr<Behaviour> MakePanelNamed(const std::string& className);

}  // namespace dawn
