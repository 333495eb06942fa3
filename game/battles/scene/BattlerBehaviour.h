#pragma once

#include "engine/motion/Tween.h"
#include "game/battles/scene/BattlerFigure.h"

namespace dawn {

class GroundMark;
class CameraController;
class ICharacterSelector;
class Template;

// On the scene of a battle: shows everybody who stands on the field of the running mode, and where heroes can be put.
class BattlerBehaviour : public Behaviour, public IUpdated {
public:
    Handle<Template> figure, slot;
    std::vector<Handle<Sprite>> rowIcons;  // over empty slots: who belongs there, from the front row
    // The place where enemies wait until they are let in.
    std::optional<Vector3> enemiesComeFrom;

    std::vector<Handle<BattlerFigure>> Figures() const { return figures; }
    void LetEnemiesIn();
    // Whether everybody has reached his place.
    bool AllStand() const;
    void Cheer();
    void CalmDown();

    void Update() override;
    void Describe(Fields& fields) override;

private:
    void Follow(IBattleController& controller);
    void AddFigure(const std::shared_ptr<BattlerAgent>& agent);
    void ShowSlots();
    void ShowRows(const ICharacterSelector* selector);

    IBattleController* shown = nullptr;
    std::vector<Handle<BattlerFigure>> figures;
    std::vector<Handle<SceneObject>> slots;
    std::vector<Handle<GroundMark>> rows;  // the marks on the ground below the slots
    Lifetime showing;
};

// Has a camera of its own, in the place of the city's: the player sees both sides while he sets up his heroes, and from
// nearer when they fight.
class BattleCameraBehaviour : public Behaviour {
public:
    struct View {
        Vector3 focus;
        float zoom = 60;                  // metres from there
        std::optional<Vector3> rotation;  // that of the behaviour, unless it has its own
        void Describe(Fields& fields);
    };
    Handle<Template> rig;
    Vector3 cameraRotation{45, 0, 0};
    View preparation, battle;
    float cameraTransitionDuration = 1.2f;

    // Moves the camera in real time, whatever the battle's speed.
    void GlideTo(const View& view, float duration);
    // Follows that object until it is gone or another view is chosen.
    void StayOn(SceneObject* moving);
    void OnBattleStarted() { GlideTo(battle, cameraTransitionDuration); }
    void Describe(Fields& fields) override;

protected:
    void OnStart() override;
    void OnDisable() override;

private:
    Handle<CameraController> camera, city;
};

}  // namespace dawn
