#pragma once

#include "engine/models/ground/GroundMark.h"
#include "framework/assets/SpriteLoader.h"
#include "game/analytics/AnalyticsMessages.h"
#include "game/minigames/wall/Enemy.h"
#include "game/minigames/wall/Guns.h"

// What the hero can pick up: gates to walk through, and barrels to shoot at.
namespace dawn {

// A change to what the gun can do or to the hero: an amount, or a percentage.
struct BuffInfo {
    BuffType type = BuffType::DamageAdd;
    float value = 0;

    // "BulletSpeed+20"
    std::string Id() const;
};
struct BuffTable : BuffInfo {
    float weight = 1;
    void Describe(Fields& fields);
};

class BuffWallConfig : public Asset {
public:
    float speed = 3;
    std::vector<BuffTable> positive, negative;

    // Draws a good one and a bad one, either of which may come first.
    void Roll(BuffInfo& buff1, BuffInfo& buff2) const;
    void Describe(Fields& fields) override;
};

class BuffBarrelConfig : public Asset {
public:
    std::vector<BuffTable> table;

    BuffInfo Roll() const;
    void Describe(Fields& fields) override;
};

// What each kind of buff looks like.
class BuffLooks : public Asset {
public:
    struct GradientInfo {
        Color topColor, bottomColor;
        void Describe(Fields& fields);
    };
    struct BuffUIInfo {
        BuffType id = BuffType::DamageAdd;
        SpriteSource icon;
        LocalizableText title;
        GradientInfo positiveColor, negativeColor;
        void Describe(Fields& fields);
    };
    std::vector<BuffUIInfo> buffs;

    const BuffUIInfo* FindInfo(BuffType type) const;
    void Describe(Fields& fields) override;
};

// One buff of a gate, to be read from the wall: a pane of light with its name over it.
class BuffWallSideBehaviour : public Behaviour {
public:
    Handle<BuffLooks> looks;
    CanvasEffectInfo label;  // Text, SpriteSource
    Vector2 size{4, 3};      // of the pane; 0 for none

    void Setup(const BuffInfo& info);
    const BuffInfo& Info() const { return info; }
    static std::string FormatValue(BuffType type, float value);

    void Describe(Fields& fields) override;

protected:
    void OnDisable() override { shown.Hide(); }

private:
    BuffInfo info;
    CanvasEffectInstance shown;
};

// Glides towards the hero, who takes what is on the side on which he passes.
class BuffWallBehaviour : public Behaviour, public IUpdated {
public:
    Handle<BuffWallConfig> config;
    Handle<BuffWallSideBehaviour> leftSide, rightSide;
    float lostBehind = 60;  // metres from where it came; nobody can reach it there

    void Update() override;
    void Describe(Fields& fields) override;

protected:
    void OnWake() override;
    void OnEnable() override;

private:
    Vector3 start;
};

// Gives what is in it to him who shoots it to pieces, and explodes at the wall.
class WallDefenceBarrelBehaviour : public WallDefenceEnemyBehaviour {
public:
    Handle<BuffBarrelConfig> buffConfig;
    Handle<BuffWallSideBehaviour> info;
    Handle<SceneObject> barrel, explosionEffect;

    void AttackPlayer() override;
    void TakeDamage(float damage, float pushback, DamageSource source) override;
    void Describe(Fields& fields) override;

protected:
    void OnWake() override;

private:
    void SendAnalytics() const;
};

void RegisterBuffs(Types& types);

}  // namespace dawn
