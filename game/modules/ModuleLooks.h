#pragma once

#include "engine/base/Fields.h"
#include "engine/models/SolidModel.h"
#include "engine/reactive/Stream.h"

namespace dawn {

class ModuleController;

// Another look for a module's building. What is left out stays.
struct BuildingLook {
    std::optional<BuildingShape> shape;
    std::optional<Color> walls, roof;
    Handle<Sprite> sign;

    void Describe(Fields& fields) { FIELDS(shape, walls, roof, sign); }
};

// The player may dress his modules. Whoever knows how registers as this service.
class IModuleLooks {
public:
    virtual ~IModuleLooks() = default;
    // Gives none for a module that keeps its own look.
    virtual const BuildingLook* LookOf(const ModuleController& module) const = 0;
    virtual Stream<Unit> OnLooksChanged() const = 0;
};

}  // namespace dawn
