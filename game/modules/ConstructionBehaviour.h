#pragma once

#include <vector>

#include "framework/entities/EntityController.h"

namespace dawn {

class ModuleController;
class Template;

// What else is to be seen of a module at some of its levels only, from templates. It stands beside the ModuleBehaviour:
//
//     { class: "ConstructionBehaviour", built: ["EmptyLot", "OneTable", "TwoTables"], constructing: ["HeapOfBricks"] }
//
// A sequence of steps on such a template (TweenConstructorBehaviour) plays when it comes while the city runs.
class ConstructionBehaviour : public EntityBehaviour {
public:
    Handle<Template> available;  // while the module may be built
    // By the module's visual level, which is 0 before it is built: what stands there while the next one is being built,
    // and what stands there when it is done. The last entry counts for all levels above it, too.
    std::vector<Handle<Template>> constructing, built;

    Task<bool> Initialize(CancellationToken cancel) override;
    void Disable() override;
    void Describe(Fields& fields) override;

private:
    // Shows one thing at a time.
    struct Stage {
        Handle<Template> from;
        Handle<SceneObject> object;
        void Show(Template* wanted, SceneObject& place, bool playsEffects);
    };
    void Show(const ModuleController& module, bool playsEffects);

    Stage site, works, finished;
    Lifetime initialized;
};

}  // namespace dawn
