#pragma once

#include <string>

#include "engine/content/Loads.h"
#include "engine/scene/World.h"
#include "framework/core/SequenceSSM.h"

namespace dawn {

// Whoever has a scene of its own: a city, a timed event, a battle.
class ISceneController {
public:
    virtual ~ISceneController() = default;
    // The template that holds all objects of the scene.
    virtual std::string SceneName() const = 0;

private:
    friend class SceneLoading;
    friend StackState UnloadSceneState(ISceneController& owner);
    Handle<Scene> scene;
    LoadHandle load;
};

// Adds the scene to those that are there. One that cannot be loaded fails like a lost connection.
StackState LoadSceneState(ISceneController& owner);
StackState UnloadSceneState(ISceneController& owner);

}  // namespace dawn
