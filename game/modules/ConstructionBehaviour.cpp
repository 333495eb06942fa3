/*
 * Keeps up to three things standing for a module: a site while it may be built, the works while it
 * is under construction, and whatever belongs to its level. Initialize shows them once without
 * effects and then runs Show again on each change of level, visibility or construction. Each Stage
 * swaps its object only when another template is wanted.
 */
#include "game/modules/ConstructionBehaviour.h"

#include <algorithm>

#include "engine/templates/Template.h"
#include "framework/presentation/TweenConstructor.h"
#include "game/modules/Module.h"

namespace dawn {

Task<bool> ConstructionBehaviour::Initialize(CancellationToken) {
    const ModuleController& module = *GetEntity().MainController<ModuleController>();
    initialized.Renew();
    Show(module, false);
    const auto update = [this, &module] { Show(module, true); };
    module.VisualLevel().Changes().Subscribe(initialized, update);
    module.VisibleForConstruction().Changes().Subscribe(initialized, update);
    module.IsConstructing().Changes().Subscribe(initialized, update);
    return Task<bool>::From(true);
}

void ConstructionBehaviour::Disable() {
    initialized.Renew();
    for (Stage* stage : {&site, &works, &finished}) stage->Show(nullptr, Owner(), false);
}

void ConstructionBehaviour::Show(const ModuleController& module, bool playsEffects) {
    const auto at = [&module](const std::vector<Handle<Template>>& levels) -> Template* {
        // With three entries, level 5 gives entry 2 and level 0 gives entry 0. An empty list makes
        // this -1, and nothing is shown.
        const int last = static_cast<int>(levels.size()) - 1;
        return last < 0 ? nullptr : levels[static_cast<size_t>(std::clamp(module.VisualLevel().Get(), 0, last))].Get();
    };
    site.Show(module.VisibleForConstruction() ? available.Get() : nullptr, Owner(), playsEffects);
    works.Show(module.IsConstructing() ? at(constructing) : nullptr, Owner(), playsEffects);
    finished.Show(at(built), Owner(), playsEffects);
}

void ConstructionBehaviour::Stage::Show(Template* wanted, SceneObject& place, bool playsEffects) {
    // The same template stays as it is, unless its object is gone: then a new one is made.
    if (from == wanted && (object || !wanted)) return;
    // The object goes back to the template that it came from, so this has to come before from
    // changes.
    if (from && object) from->Release(*object);
    from = wanted;
    object = wanted ? &wanted->Instantiate(&place) : nullptr;
    auto* effects = object && playsEffects ? object->Get<TweenConstructorBehaviour>() : nullptr;
    if (effects) effects->Play();
}

void ConstructionBehaviour::Describe(Fields& fields) {
    EntityBehaviour::Describe(fields);
    FIELDS(available, constructing, built);
}

}  // namespace dawn
