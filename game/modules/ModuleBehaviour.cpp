#include "game/modules/ModuleBehaviour.h"

#include <algorithm>

#include "framework/input/Clicks.h"
#include "game/modules/Module.h"
#include "game/modules/ModuleTap.h"

namespace dawn {

namespace {
GameObjectSource OfLevel(const std::vector<GameObjectSource>& all, int level) {
    if (all.empty()) return {};
    return all[std::clamp(level, 0, static_cast<int>(all.size()) - 1)];
}
}  // namespace

// ---- one object at a time ----

void SceneObjectReference::Show(const GameObjectSource& newSource, SceneObject& parent,
                                Callback<void(SceneObject&)> shown) {
    Release();
    source = newSource;
    Start(waiting, [this, source = newSource, parent = Handle<SceneObject>(&parent),
                    shown = std::move(shown)](CancellationToken cancel) mutable -> Task<> {
        const Handle<SceneObject> made = co_await source.GetGameObjectAsync(parent, cancel);
        if (cancel.IsCancelled()) co_return source.Release(made.Get());
        object = made;
        if (made && shown) shown(*made);
    });
}

void SceneObjectReference::Release() {
    waiting.Renew();
    if (object) source.Release(std::exchange(object, {}).Get());
}

// ---- equipment ----

void ModuleObjectBehaviour::Initialize(ModuleController& module) {
    bound.Renew();
    module.Level().Stream().First([](int level) { return level > 0; }).Subscribe(bound, [this, &module] { Bind(module); });
}

void ModuleObjectBehaviour::Bind(ModuleController& module) {
    const Property<int>& grade = module.ObjectGrade(id);
    grade.Subscribe(bound, [this](int newGrade) { SetState(newGrade); });
    grade.Stream().First([](int newGrade) { return newGrade > 0; }).Subscribe(bound, [this, &module] {
        for (auto* handler : Owner().GetAll<IModuleObjectHandler>()) handler->OnInitialized(module);
    });
}

void ModuleObjectBehaviour::SetState(int grade) { shown.Show(OfLevel(grades, grade), Owner()); }

void ModuleObjectBehaviour::Disable() {
    bound.Renew();
    shown.Release();
}

void ModuleObjectBehaviour::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    fields.Add("id", id);
    fields.Add("grades", grades);
}

// ---- the building ----

ModuleController& ModuleBehaviour::Module() const { return *GetEntity().MainController<ModuleController>(); }

std::vector<ModuleObjectBehaviour*> ModuleBehaviour::Objects() const {
    return Owner().GetAllHereAndBelow<ModuleObjectBehaviour>(true);
}

Task<bool> ModuleBehaviour::Initialize(CancellationToken cancel) {
    ModuleController& module = Module();
    initialized.Renew();
    for (ModuleObjectBehaviour* object : Objects()) object->Initialize(module);

    module.VisibleForConstruction().Subscribe(initialized, [this](bool isVisible) {
        shownAvailable.Show(isVisible ? available : GameObjectSource(), Owner());
    });
    module.IsConstructing().Subscribe(initialized, [this, &module](bool isConstructing) {
        shownConstructing.Show(isConstructing ? OfLevel(constructing, module.VisualLevel()) : GameObjectSource(), Owner());
    });
    module.VisualLevel().Subscribe(initialized, [this](int level) {
        shownBuilt.Show(OfLevel(built, level), Owner(), [this](SceneObject& building) { currentBuiltTier = &building; });
    });
    OnClickWithinThresholdAsObservable(&Owner(), 0.02f).Subscribe(initialized, [&module] { OpenModule(module); });
    return Task<bool>::From(true);
}

void ModuleBehaviour::Disable() {
    initialized.Renew();
    for (ModuleObjectBehaviour* object : Objects()) object->Disable();
    for (auto* shown : {&shownAvailable, &shownConstructing, &shownBuilt}) shown->Release();
}

Vector3 ModuleBehaviour::Entrance() const { return entrance ? entrance->Position() : Owner().Position(); }
Vector3 ModuleBehaviour::FocusPosition() const { return focus ? focus->Position() : Owner().Position(); }

SceneObject* ModuleBehaviour::GetObject(const ModuleObjectIndexedID& id) const {
    for (ModuleObjectBehaviour* object : Objects()) {
        if (object->id == id) return &object->Owner();
    }
    return nullptr;
}

void ModuleBehaviour::Describe(Fields& fields) {
    EntityBehaviour::Describe(fields);
    fields.Add("built", built);
    fields.Add("constructing", constructing);
    fields.Add("available", available);
    fields.Add("entrance", entrance);
    fields.Add("focus", focus);
}

}  // namespace dawn
