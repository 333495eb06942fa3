/*
 * Holds the scenes and passes the steps of the frame on to their behaviours. The constructor
 * subscribes to the steps, and the physics, update and late ones each walk a `Called` list that
 * Include adds to and Exclude blanks. The update step runs StartNew first, so that OnStart
 * precedes the first Update. The end step frees what was buried.
 */
#include "engine/scene/World.h"

#include <algorithm>
#include <utility>

#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "engine/frame/Frame.h"

namespace dawn {

namespace {
World* running = nullptr;
}

std::vector<Handle<SceneObject>> Scene::Roots() const {
    std::vector<Handle<SceneObject>> list;
    for (const auto& root : roots) list.emplace_back(root.get());
    return list;
}

template <class T>
void World::Called<T>::Add(Behaviour& behaviour) {
    if (T* called = As<T>(&behaviour)) members.emplace_back(&behaviour, called);
}

template <class T>
void World::Called<T>::Remove(Behaviour& behaviour) {
    for (auto& member : members) {
        if (member.first != &behaviour) continue;
        // Only blanked, as a walk may be going on: erasing would shift the next member into a
        // place already passed. Each() clears the blanks afterwards.
        member = {};
        anyGone = true;
    }
}

template <class T>
template <class Call>
void World::Called<T>::Each(Call call) {
    // Goes by index up to the count at the start, because a call may add members and move the
    // storage.
    for (size_t i = 0, count = members.size(); i < count; ++i) {
        if (T* called = members[i].second) Guarded("frame", [&] { call(*called); });
    }
    if (std::exchange(anyGone, false)) std::erase_if(members, [](auto& member) { return !member.first; });
}

World::World() : previous(std::exchange(running, this)) {
    kept = &AddScene("kept");
    current = &AddScene("first");
    Frame& frame = Frame::Get();
    frame.On(FrameStep::Physics).Subscribe(life, [this] {
        physicsUpdated.Each([](IPhysicsUpdated& called) { called.PhysicsUpdate(); });
    });
    frame.On(FrameStep::Update).Subscribe(life, [this] {
        StartNew();
        updated.Each([](IUpdated& called) { called.Update(); });
    });
    frame.On(FrameStep::Late).Subscribe(life, [this] {
        lateUpdated.Each([](ILateUpdated& called) { called.LateUpdate(); });
    });
    // Swapped into a local first: a destructor that buries something adds to the new list, not to
    // the one being cleared.
    frame.On(FrameStep::End).Subscribe(life, [this] { auto buried = std::exchange(graves, {}); });
}

World::~World() {
    while (!scenes.empty()) RemoveScene(scenes.back().get());
    life.End();
    graves.clear();
    // Comes last, so that callbacks of the objects destroyed above still reach this world through
    // Get().
    running = previous;
}

World& World::Get() {
    if (!running) throw InvalidOperation("there is no world");
    return *running;
}

Scene& World::AddScene(std::string name) {
    scenes.emplace_back(new Scene(std::move(name)));
    return *scenes.back();
}

void World::RemoveScene(Scene* scene) {
    if (!scene) return;
    while (!scene->roots.empty()) Destroy(scene->roots.back().get());
    auto place = std::find_if(scenes.begin(), scenes.end(), [scene](auto& s) { return s.get() == scene; });
    std::unique_ptr<Scene> removed = std::move(*place);
    scenes.erase(place);
    if (current == scene) current = scenes.empty() ? nullptr : scenes.back().get();
}

std::vector<Handle<Scene>> World::Scenes() const {
    std::vector<Handle<Scene>> list;
    for (const auto& scene : scenes) list.emplace_back(scene.get());
    return list;
}

void World::KeepAcrossScenes(SceneObject& root) {
    if (root.scene == kept) return;
    root.SetParent(nullptr);
    std::shared_ptr<SceneObject> self;
    // Must precede SetScene: the object is among the roots of its old scene, and Detach finds that
    // list by `scene`.
    root.Detach(self);
    root.SetScene(kept);
    kept->roots.push_back(std::move(self));
}

int World::Layer(std::string_view name) {
    const size_t place = static_cast<size_t>(std::ranges::find(layers, name) - layers.begin());
    // An unknown name gives the size of the list, so known names are still answered when all 32
    // are taken.
    if (place == 32) throw InvalidOperation("there are 32 layers already");
    if (place == layers.size()) layers.emplace_back(name);
    return static_cast<int>(place);
}

void World::Include(Behaviour& behaviour) {
    if (!behaviour.started) notStarted.emplace_back(&behaviour);
    updated.Add(behaviour);
    lateUpdated.Add(behaviour);
    physicsUpdated.Add(behaviour);
}

void World::Exclude(Behaviour& behaviour) {
    updated.Remove(behaviour);
    lateUpdated.Remove(behaviour);
    physicsUpdated.Remove(behaviour);
}

void World::StartNew() {
    // Those that come meanwhile start too: they would miss their first update otherwise.
    while (!notStarted.empty()) {
        for (const Handle<Behaviour>& behaviour : std::exchange(notStarted, {})) {
            // One included twice before its start is listed twice. One that is not running is
            // dropped here until Include lists it anew.
            if (!behaviour || !behaviour->running || behaviour->started) continue;
            behaviour->started = true;
            Guarded("OnStart", [&] { behaviour->OnStart(); });
        }
    }
}

}  // namespace dawn
