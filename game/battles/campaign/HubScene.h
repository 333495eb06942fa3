#pragma once

#include "engine/scene/Behaviour.h"
#include "engine/templates/Template.h"
#include "framework/presentation/TweenConstructor.h"

// What the player sees behind the map of battles: a drive without an end, and on the way things that are picked up
// while he earns from his victories. That is only for show: his income doesn't depend on it.
namespace dawn {

class Camera;
class Collider;

// Moves its object from start to end, again and again.
class BattlerHubEnvironmentMover : public Behaviour, public IUpdated {
public:
    float Duration = 10, InitialOffset = 0;  // in seconds
    Vector3 StartPosition, EndPosition;

    void Update() override;
    void Describe(Fields& fields) override;
};

// Lets things along the road come and go by chance.
class BattlerHubPropsSwitcher : public Behaviour, public IUpdated {
public:
    struct Entry {
        Handle<SceneObject> Prop;
        float Chance = 1;
        void Describe(Fields& fields);
    };
    std::vector<Entry> Props;
    float SwitchDelay = 10, SwitchPeriod = 10;

    void Update() override;
    void Describe(Fields& fields) override;

protected:
    void OnStart() override;

private:
    void Switch();
    double lastSwitchTime = 0;
};

// Something along the road that is picked up in passing.
class BattlerHubCollectible : public Behaviour {
public:
    static constexpr double AwayFor = 4;
    Handle<SceneObject> look;  // what vanishes when it is taken

    void Collect();
    void Describe(Fields& fields) override;

protected:
    void OnStart() override;
};
struct BattlerHubNosCollected {
    BattlerHubCollectible* Collectible;
};
// What was picked up has arrived at the button.
struct OnNitraCollected {};

class BattlerHubBehaviour : public Behaviour {
public:
    Handle<Collider> gathererCollider;
    Handle<Template> projectileTemplate;
    Handle<dawn::Camera> camera;
    float depth = 20, movetime = 1.2f;
    OrderedMap<std::string, Handle<SceneObject>> lands;  // by the boss at the end of each

    // Sets the place on the screen, in pixels, to which collected things fly.
    void SetTargetPosition(Vector2 pixel);
    // Shows the land of the next boss.
    void ShowLand();
    void Describe(Fields& fields) override;

protected:
    void OnStart() override;

private:
    void OnCollected(BattlerHubCollectible& collectible);
    Vector3 targetPosition;
};

}  // namespace dawn
