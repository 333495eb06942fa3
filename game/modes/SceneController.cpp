/*
 * Loads a template into a scene of its own and removes it again, keeping both scene and load in
 * the owner for the way back.
 */
#include "game/modes/SceneController.h"

#include "engine/content/Assets.h"
#include "engine/templates/Template.h"

namespace dawn {

class SceneLoading : public AsyncState {
public:
    explicit SceneLoading(ISceneController& owner) : owner(owner) {}
    ProjectErrors CodeOfRaised() const override { return ProjectErrors::NoConnection; }

protected:
    Task<> Run(IStackStateMachine&) override {
        owner.load = Assets::Get().Load<Template>(owner.SceneName());
        co_await owner.load.Done();
        World& world = World::Get();
        Scene& before = world.CurrentScene();
        owner.scene = &world.AddScene(owner.SceneName());
        // Instantiate fills the current scene, so the new one is current just for that call.
        world.SetCurrentScene(*owner.scene);
        owner.load.Result<Template>()->Instantiate();
        world.SetCurrentScene(before);
    }

private:
    ISceneController& owner;
};

StackState LoadSceneState(ISceneController& owner) { return std::make_shared<SceneLoading>(owner); }

StackState UnloadSceneState(ISceneController& owner) {
    return [&owner] {
        // There is no scene if the template failed to load, but the load is released anyway.
        if (owner.scene) World::Get().RemoveScene(owner.scene.Get());
        owner.load.Release();
    };
}

}  // namespace dawn
