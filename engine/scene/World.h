#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Behaviour.h"

namespace dawn {

// Objects that come and go together. Several scenes can be there at once.
class Scene : public Mortal {
public:
    const std::string& Name() const { return name; }
    std::vector<Handle<SceneObject>> Roots() const;

private:
    friend class World;
    friend class SceneObject;
    Scene(std::string name) : name(std::move(name)) {}
    std::string name;
    std::vector<std::shared_ptr<SceneObject>> roots;
};

// All scene objects of the running game, and the calls they get from the frame loop.
class World {
public:
    // Needs a frame loop, and ends before it.
    World();
    ~World();
    static World& Get();

    Scene& AddScene(std::string name);
    // Destroys the scene with all its objects.
    void RemoveScene(Scene* scene);
    std::vector<Handle<Scene>> Scenes() const;

    // Where objects without a parent go. There is always one.
    Scene& CurrentScene() const { return *current; }
    void SetCurrentScene(Scene& scene) { current = &scene; }
    // The object and all below it stay when its scene goes.
    void KeepAcrossScenes(SceneObject& root);

    // The number of a layer by its name: a new name takes the next of 32. What is put on none lies on "Default", 0.
    int Layer(std::string_view name);

    // Finds the first active and enabled behaviour in all scenes; for managers of which there is one.
    template <class T>
    T* Find() const {
        for (const auto& scene : scenes) {
            for (const auto& root : scene->roots) {
                for (T* found : root->template GetAllHereAndBelow<T>()) {
                    if (IsRunning(found)) return found;
                }
            }
        }
        return nullptr;
    }

private:
    friend class SceneObject;
    friend class Behaviour;
    friend void Destroy(Behaviour* behaviour);

    template <class T>
    static bool IsRunning(T* found) {
        Behaviour* behaviour = As<Behaviour>(found);
        return behaviour && behaviour->IsActiveAndEnabled();
    }

    // Behaviours that get a call in some step. One that leaves during the walk is passed over, one that comes waits
    // for the next.
    template <class T>
    struct Called {
        std::vector<std::pair<Behaviour*, T*>> members;
        bool anyGone = false;
        void Add(Behaviour& behaviour);
        void Remove(Behaviour& behaviour);
        template <class Call>
        void Each(Call call);
    };

    void Include(Behaviour& behaviour);
    void Exclude(Behaviour& behaviour);
    void StartNew();
    // Keeps an object to the end of the frame: control may still return into what was destroyed.
    void Bury(std::shared_ptr<Object> object) { graves.push_back(std::move(object)); }

    World* previous;
    Lifetime life;
    std::vector<std::unique_ptr<Scene>> scenes;
    Scene* current = nullptr;
    Scene* kept = nullptr;
    std::vector<std::string> layers{"Default"};
    std::vector<Handle<Behaviour>> notStarted;
    Called<IUpdated> updated;
    Called<ILateUpdated> lateUpdated;
    Called<IPhysicsUpdated> physicsUpdated;
    std::vector<std::shared_ptr<Object>> graves;
};

}  // namespace dawn
