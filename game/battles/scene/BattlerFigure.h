#pragma once

#include "engine/input/Handlers.h"
#include "engine/models/figures/FigureLook.h"
#include "engine/models/ground/GroundMark.h"
#include "framework/audio/AudioClipConfig.h"
#include "framework/presentation/Effects.h"
#include "game/battles/BattleInstance.h"

namespace dawn {

class FigureModel;
class SkillUsageBehaviour;
class Template;

// The player wants to know what a unit can do.
struct ShowSkillInfoMessage {
    std::shared_ptr<BattlerUnitInfo> UnitInfo;
    Vector2 ScreenPosition;  // in pixels
};

// Flies from where it is to a place, in an arc, and is gone.
class ThrownObject : public Behaviour, public IUpdated {
public:
    float arc = 0.25f;  // its height, as a share of the way
    float spin = 360;   // degrees a second

    void FlyTo(Vector3 place, float seconds);
    void Update() override;
    void Describe(Fields& fields) override;

private:
    Vector3 from, to;
    float duration = 0, elapsed = 0;
};

// What is heard of fighters. Each has a pitch of his own.
class FightSounds : public Asset {
public:
    OrderedMap<FigureTool, AudioClipPlayback> blows, shots;  // by what fighters hold; None for all that isn't listed
    OrderedMap<std::string, AudioClipPlayback> skills;       // by the fighter's faction
    AudioClipPlayback skill;                                 // of fighters whose faction isn't listed
    AudioClipPlayback fall;

    void Describe(Fields& fields) override { FIELDS(blows, shots, skills, skill, fall); }
};

// Shows a unit: stands where it stands, and does what it does. Nothing of the fight depends on it. Before a battle, the
// player takes his heroes out with a tap and changes their places by dragging them.
class BattlerFigure : public Behaviour,
                      public IUpdated,
                      public IPointerClickHandler,
                      public IDragBeginHandler,
                      public IDragHandler,
                      public IDragEndHandler,
                      public IDropHandler {
public:
    Handle<FigureModel> model;
    Handle<Animator> animator;
    Handle<GroundMark> shadow;
    Color playerSide = Color::Hex(0x3FA7FF), enemySide = Color::Hex(0xFF4B3A);
    Handle<Template> shot, bomb;  // what it throws
    WorldEffectInfo skillArea;    // shows where the skill works
    CanvasEffectInfo skillName;   // the skill's name; its context has a Text and a SpriteSource
    float runSpeed = 9;
    float size = 1;         // of all figures
    float outline = 0.03f;  // the width of the line around each, in metres and in the colour of its side

    void Setup(const std::shared_ptr<BattlerAgent>& shown);
    BattlerAgent* Agent() const { return agent.get(); }
    // Waits there until it is let in, and runs to its place.
    void WaitAt(Vector3 entrance);
    void ComeIn();
    bool IsComing() const { return coming != Coming::No; }
    void Cheer();
    void CalmDown();

    void Update() override;
    void OnPointerClick(PointerEvent& event) override;
    void OnDragBegin(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnDragEnd(PointerEvent& event) override;
    void OnDrop(PointerEvent& event) override;
    void Describe(Fields& fields) override;

private:
    static constexpr double DEAD_BODY_LIFETIME = 5;
    static constexpr float MeleeRange = 4;  // who reaches less far runs up to his target
    void OnEvent(const BattlerAgentEvent& event);
    void OnDied();
    void Act(const char* state, float speed = 1);
    void PlayWithTool(OrderedMap<FigureTool, AudioClipPlayback> FightSounds::* sounds) const;
    void ShowArea(const SkillInfo& skill, Vector3 place);
    void Throw(const Handle<Template>& thrown, Vector3 place, float seconds, Sprite* what = nullptr);
    Vector3 Lunge() const;
    // The player's slot where the figure stands before the battle; -1 for others.
    int Slot() const;

    std::shared_ptr<BattlerAgent> agent;
    SkillUsageBehaviour* staging = nullptr;  // only the player's heroes have one
    EffectInstance<CanvasEffectInfo> bar;
    EffectInstance<WorldEffectInfo> stun;
    struct Strike {
        Vector3 reach;
        float elapsed = 0, hitAt = 0, length = 0;
    };
    Strike strike;
    const FightSounds* sounds = nullptr;
    float pitch = 0;  // half-tones
    enum class Coming { No, Waits, Runs } coming = Coming::No;
    bool isDragged = false;
    int numbers = 0;  // how many numbers were shown over it
    Lifetime life;
};

}  // namespace dawn
