#pragma once

#include "framework/assets/SpriteLoader.h"
#include "framework/presentation/Effects.h"
#include "framework/ui/UIElement.h"
#include "framework/ui/values/ProgressBar.h"
#include "game/battles/BattlerAgent.h"

// What is to be seen of a unit's state, over its head and on screens.
namespace dawn {

// Two bars: the one in front shows what is there, the one behind it what has just gone or is about to come.
class BattlerProgressBar {
public:
    Handle<ProgressBar> backProgress, frontProgress;
    Color negativeDeltaColor = Color::Hex(0xFFF0C0), positiveDeltaColor = Color::Hex(0xB9FF72);

    // Moves the bars to that share. The first time they jump there.
    void Show(float share);
    void Hide();
    void Describe(Fields& fields);

protected:
    std::optional<Color> frontColor;  // none: the colour of its picture

private:
    bool initialized = false;
    float currentValue = 1;
};

class BattlerShieldBar : public BattlerProgressBar {
public:
    BattlerShieldBar() { frontColor = Color::Hex(0x8FD4FF); }
    void Describe(Fields& fields);
};

// A picture for each kind of effect.
class TemporaryEffectsUIConfig : public Asset {
public:
    Handle<Sprite> damageOverTimeIcon, healOverTimeIcon, stunIcon;
    Handle<Sprite> gainPlate, lossPlate;  // the pictures behind good and bad effects
    OrderedMap<BattleStat, Handle<Sprite>> statEffects;

    Sprite* GetIcon(const BattlerAgentTemporaryEffect& effect) const;
    void Describe(Fields& fields) override;
};

// The effects on a unit in a row, those of one kind as one picture with their number, the good ones first.
class BattlerUnitEffectsPanel : public Graphic {
public:
    int maxElements = 4;

    void Show(BattlerAgent* agent) { shown = agent; }

    struct Shown {
        EffectID id;
        const BattlerAgentTemporaryEffect* last;
        int count;
    };
    std::vector<Shown> Groups() const;
    void Draw(Painter& painter, const Placed& place, Color tint) const override;
    void Describe(Fields& fields) override;

private:
    Handle<BattlerAgent> shown;
};

// On the template of the bar over a unit. The context has the unit.
class UnitBarHandler : public VisualEffectHandler {
public:
    BattlerProgressBar health;
    Handle<ProgressBar> shield, energy;
    Handle<BattlerUnitEffectsPanel> effects;
    Handle<Image> faction;
    Handle<Label> level;  // only shown while nobody fights

    void OnPlay(const IContext& context) override;
    void OnRelease() override;
    void Describe(Fields& fields) override;

private:
    SpriteLoader factionIcon;
    Lifetime showing;
};

}  // namespace dawn
