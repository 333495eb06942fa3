#pragma once

#include <optional>

#include "engine/frame/Frame.h"
#include "engine/navigation/NavMeshAgent.h"
#include "framework/movement/Agent.h"

namespace dawn {

// One walk that was asked for.
struct MovementInfo {
    enum class Status { Active, Completed, Canceled };
    Status status = Status::Active;
    double arriveTime = 0;  // expected, in game time
    Handle<MovementBehaviour> behaviour;
};

// Lets a figure go to places and tells when it is there. Its NavMeshAgent is made if the figure has none.
class MovementBehaviour : public Behaviour {
public:
    Handle<dawn::Animator> animator;  // the first one of the figure, unless another is set
    Handle<SceneObject> effectsRoot;  // where effects are attached

    // Walks at `speed` times the game's TimeScale. The callback comes on arrival, inside the call for one that is
    // there already. It never comes for an interrupted walk or one without a way: who needs an end sets a time limit.
    void MoveTo(Vector3 position, float speed, Callback<void()> callback = {},
                std::optional<float> arriveDistance = {});
    // Puts it there at once. The callback comes inside the call.
    void WarpTo(Vector3 position, const Callback<void()>& callback = {});
    void InterruptMovement();
    // True from the request to walk until it has arrived or was interrupted.
    bool PerformingMovement() const { return performingMovement; }
    // Tells that it sets out on a path. A walk that another one replaces does not finish; one that is interrupted does.
    Stream<NavMeshAgent*> OnMovementStarted() const { return onMovementStarted.Stream(); }
    Stream<NavMeshAgent*> OnMovementFinished() const { return onMovementFinished.Stream(); }

    // Shifts it by exactly that much, whatever is there. It cannot walk meanwhile. Ending the result stops it.
    Subscription PushTo(Vector3 delta, float duration);
    bool IsBlocked() const { return !pushes.empty(); }

    // Whether the figure follows its NavMeshAgent.
    void SetUpdatingAgent(bool value);

    NavMeshAgent& Agent();
    dawn::Animator* Animator();
    float StoppingDistance() { return arriveDistance.value_or(Agent().stoppingDistance); }

    void Describe(Fields& fields) override;

protected:
    void OnDisable() override;

private:
    friend class MovementSystem;
    struct Push {
        Vector3 delta, moved;
        float duration, elapsed = 0;
    };
    void StartPath(Vector3 position);
    void CompleteMovement();
    void Forget(MovementInfo::Status how);
    void AdvancePushes();
    void EndPush(const Push* push);

    Handle<NavMeshAgent> agent;
    Callback<void()> movementComplete;
    std::shared_ptr<MovementInfo> movementInfo;
    std::optional<float> arriveDistance;
    bool performingMovement = false;
    Subject<NavMeshAgent*> onMovementStarted, onMovementFinished;
    std::vector<std::shared_ptr<Push>> pushes;
    Lifetime pushing;
};

// Notices who has arrived. It looks at the three that are expected soonest in each frame.
class MovementSystem {
public:
    static MovementSystem& Get() { return Frame::Get().Own<MovementSystem>(); }
    MovementSystem();

    std::shared_ptr<MovementInfo> AddAgentsPath(MovementBehaviour& behaviour, const NavPath& path,
                                                float arriveDistance);

private:
    void Update();

    std::vector<std::shared_ptr<MovementInfo>> infos;  // the soonest is last
    Lifetime life;
};

}  // namespace dawn
