/*
 * Plays small battles with made-up units and checks damage, effects, skills, targets and endings
 * against figures that can be worked out by hand. The fixture loads the units from text and is
 * itself the IBattleController that a BattleInstance is given, with two UnitGroups as its sides.
 * Add puts a unit into a group and refreshes the field, which yields the agent that a test then
 * hits, heals or places. Tests move time on themselves: by OnUpdate or Advance on one agent, by
 * Tick on a battle, or by whole frames.
 */
#include <gtest/gtest.h>

#include "engine/base/Types.h"
#include "engine/content/Assets.h"
#include "engine/frame/Frame.h"
#include "engine/graphics/Sprite.h"
#include "framework/presentation/EffectsManager.h"
#include "game/battles/BattleInstance.h"
#include "game/battles/SkillEffects.h"
#include "game/cards/interface/HeroesTest.h"

namespace dawn {

void RegisterBattles(Types& types);
void RegisterCards(Types& types);
void RegisterEntities(Types& types);

namespace {

// Stats has attack 10, defence 0 and health 100, so a plain hit costs 10. Peace sets health alone,
// for a unit that hurts nobody, and Armour has defence 4.
constexpr const char* Units = R"({
    CommonProgressiveValueAsset: { Stars: { type: "Power", baseValue: 1, table: [{ delta: 1 }] } },
    FactionConfig: { Cats: { factionMultipliers: [{ faction: "Mice", attackMultiplier: 1.5 }] }, Mice: {} },
    BattlerHeroStatsConfig: { Peace: { health: { baseValue: 100 } },
        Stats: { attack: { baseValue: 10 }, defence: { baseValue: 0 }, health: { baseValue: 100 } },
        Armour: { attack: { baseValue: 10 }, defence: { baseValue: 4 }, health: { baseValue: 100 } } },
    AutoAttackInfo: { Hit: { effects: [{ class: "InstantDamageEffect", targetType: "Enemy",
        damage: { attackModifier: 1 } }] } },
    SkillInfo: {
        Plain: {
            cooldown: 10, target: { targetType: "Self" },
                effects: [{ class: "InstantHealEffect", heal: { baseValue: 5 } }],
            levels: [{ skilllevel: 1, unitLevel: 1, power: 10 }, { skilllevel: 2, unitLevel: 10, power: 25 },
                { skilllevel: 3, unitLevel: 20, power: 60 }],
        },
        Bomb: {
            cooldown: 1, castType: "Projectile", target: { targetType: "Closest", sideType: "Enemy" },
                area: { areaType: "Circle", radius: 2 },
            effects: [{ class: "InstantDamageEffect", targetType: "Enemy", damage: { baseValue: 30 } }],
        },
        Later: {
            cooldown: 1, target: { targetType: "Closest", sideType: "Enemy" },
            effects: [{ class: "StunEffect", delay: 500, duration: { baseValue: 2 } }],
        },
    },
    EntityBuilder: { StormerUnit: { components: [{ class: "FightingSettings", skillDash: 2 }] } },
    UnitCardConfig: {
        Stormer: { cardID: "Cook", statStarLevelMultiplier: "Stars", heroStatsConfig: "Stats", autoAttack: "Hit",
            possibleRow: "Front", skill: "Later", config: "StormerUnit" },
        Cat: { cardID: "Cook", statStarLevelMultiplier: "Stars", heroStatsConfig: "Stats", autoAttack: "Hit",
            faction: "Cats", possibleRow: "Front" },
        Mouse: { cardID: "Digger", statStarLevelMultiplier: "Stars", heroStatsConfig: "Stats", autoAttack: "Hit",
            faction: "Mice", possibleRow: "Front", skill: "Plain" },
        Dove: { cardID: "Digger", statStarLevelMultiplier: "Stars", heroStatsConfig: "Peace", autoAttack: "Hit",
            possibleRow: "Front" },
        Rat: { cardID: "Digger", statStarLevelMultiplier: "Stars", heroStatsConfig: "Stats", autoAttack: "Hit",
            faction: "Mice", possibleRow: "Back" },
        Knight: { cardID: "Digger", statStarLevelMultiplier: "Stars", heroStatsConfig: "Armour", autoAttack: "Hit",
            faction: "Mice", possibleRow: "Front" },
        Bomber: { cardID: "Cook", statStarLevelMultiplier: "Stars", heroStatsConfig: "Stats", autoAttack: "Hit",
            possibleRow: "Front", skill: "Bomb" },
        Sleeper: { cardID: "Cook", statStarLevelMultiplier: "Stars", heroStatsConfig: "Stats", autoAttack: "Hit",
            possibleRow: "Front", skill: "Later" },
    },
})";

struct BattleTest : testing::Test, IBattleController {
    Frame frame;
    Property<BattlerTimeScaleMode> speed{BattlerTimeScaleMode::X1};
    Property<bool> skills{true};
    UnitGroup player, enemy;
    Lifetime life;

    // The type registry is shared by all tests, so it is emptied before and after each. The types
    // come before the text, which names their classes.
    BattleTest() {
        Types& types = Types::Get();
        types.Clear();
        RegisterGraphics(types);
        RegisterNumbers(types);
        RegisterEntities(types);
        RegisterCards(types);
        RegisterBattles(types);
        Assets::Get().AddText("units.json5", Units);
    }
    ~BattleTest() override { Types::Get().Clear(); }
    const Property<BattlerTimeScaleMode>& TimeScaleMode() const override { return speed; }
    const Property<bool>& PlayerSkills() const override { return skills; }

    // Field runs after each unit, so that the new one has an agent to return. Tests go on using
    // references from earlier calls, so Field must keep the agents of units that stay.
    BattlerAgent& Add(BattleSide side, const char* name, int level = 1) {
        auto& group = side == BattleSide::Player ? player : enemy;
        auto unit = std::make_shared<BattlerUnitInfo>(*Assets::Get().Find<BaseCardConfig>(name), 1, level, side);
        group.AddUnit(unit);
        Field({&player, &enemy});
        return **std::ranges::find(Agents(), unit, &BattlerAgent::Unit);
    }
    // Rounds the number of steps, since 0.95 / 0.05 in floats may come out just below 19 and would
    // lose a step if cut off.
    static void Update(BattlerAgent& agent, float seconds) {
        for (int i = 0; i < std::lround(seconds / 0.05f); ++i) agent.OnUpdate(0.05f);
    }
};

TEST_F(BattleTest, ShieldsReductionAndHealthTakeDamageInTurn) {
    BattlerAgent& cat = Add(BattleSide::Player, "Cat");
    cat.AddShield(10);
    // The shield takes 10 of the 25 and health the other 15.
    cat.ReceiveDamage(25, 1);
    EXPECT_EQ(cat.CurrentHealth(), 85);
    EXPECT_EQ(cat.Info().CurrentShield, 0);
    // More than 100 percent must not turn a blow into healing, so 85 stays 85.
    cat.StatModifiers[static_cast<size_t>(BattleStat::DamageReduction)].Add = 150;
    cat.ReceiveDamage(1000, 1);
    EXPECT_EQ(cat.CurrentHealth(), 85);
    // A reduction of -100 doubles damage: the 10 here costs 20, and the 60 further down costs 120,
    // more than full health.
    cat.StatModifiers[static_cast<size_t>(BattleStat::DamageReduction)].Add = -100;
    cat.ReceiveDamage(10, 1);
    EXPECT_EQ(cat.CurrentHealth(), 65);
    cat.Heal(1000);
    EXPECT_EQ(cat.CurrentHealth(), 100) << "nobody gets healthier than healthy";
    cat.ReceiveDamage(60, 1);
    EXPECT_FALSE(cat.Alive());
    cat.Heal(100);
    EXPECT_LE(cat.CurrentHealth(), 0);  // for good
}

TEST_F(BattleTest, EffectsLastAsLongAsTheySayAndOverlap) {
    BattlerAgent& cat = Add(BattleSide::Player, "Cat");
    cat.ReceiveDamage(60, 1);
    const auto addHealth = [&](float percent) {
        cat.TemporaryEffects.Add(
            std::make_shared<ChangeStatTemporaryEffect>(1.0f, BattleStat::Health, StatModifierType::Mult, percent));
    };
    // Health keeps its share of the maximum: 40 of 100 becomes 60 of 150, and 40 again when the
    // second is over.
    addHealth(50);
    EXPECT_EQ(cat.CurrentHealth(), 60);  // of 150
    Update(cat, 1);
    EXPECT_FLOAT_EQ(cat.CurrentHealth(), 40);

    cat.TemporaryEffects.Add(std::make_shared<PeriodicTemporaryEffect>(3.0f, false, 10.0f));
    // This one ends after half a second without having hit, so just the longer one takes its 10
    // three times.
    cat.TemporaryEffects.Add(std::make_shared<PeriodicTemporaryEffect>(0.5f, false, 10.0f));
    Update(cat, 0.95f);
    EXPECT_FLOAT_EQ(cat.CurrentHealth(), 40);
    Update(cat, 5);
    EXPECT_FLOAT_EQ(cat.CurrentHealth(), 10);  // three times

    cat.TemporaryEffects.Add(std::make_shared<StunTemporaryEffect>(2.0f));
    Update(cat, 1);
    // Begun one second into the first, so the stun lasts until 3 seconds, not 4: at 2.95 it still
    // holds, at 3.05 no longer.
    cat.TemporaryEffects.Add(std::make_shared<StunTemporaryEffect>(2.0f));
    Update(cat, 1.95f);
    EXPECT_TRUE(cat.IsStunned());
    Update(cat, 0.1f);
    EXPECT_FALSE(cat.IsStunned());

    // Takes the whole maximum away for one second. The cat outlives that, but its 10 health do not
    // come back, or the point of damage below would leave it 9.
    addHealth(-100);
    Update(cat, 2);
    EXPECT_TRUE(cat.Alive());
    cat.ReceiveDamage(1, 1);  // without health it is no immortal
    EXPECT_FALSE(cat.Alive());

    BattlerAgent& mouse = Add(BattleSide::Enemy, "Mouse");
    // Compared with later instead of zero, so the test does not depend on the energy a unit starts
    // with.
    const float energy = mouse.Info().CurrentEnergy;
    mouse.UpdateStunCounter(1);
    Update(mouse, 1);
    EXPECT_EQ(mouse.Info().CurrentEnergy, energy) << "nobody rests while he sees stars";
    mouse.UpdateStunCounter(-1);
    Update(mouse, 1);
    EXPECT_GT(mouse.Info().CurrentEnergy, energy);
}

TEST_F(BattleTest, SkillsGrowWithTheirUnit) {
    const auto& plain = *Assets::Get().Find<SkillInfo>("Plain");
    struct {
        // The rows begin at unit levels 1, 10 and 20. Level 0 is below the first, so the skill
        // counts as level 1 but gives no power; 35 stays on the last row.
        int unit, skill, power;
    } cases[] = {{0, 1, 0}, {9, 1, 10}, {10, 2, 25}, {35, 3, 60}};
    for (auto [unit, skill, power] : cases) {
        EXPECT_EQ(plain.CurrentLevel(unit), skill);
        EXPECT_EQ(plain.GetPower(unit), power);
    }
    EXPECT_EQ(plain.GetRequiredLevel(2), 10);
    // Past the end of the table the last row answers, while a level below 1 is an error.
    EXPECT_EQ(plain.GetRequiredLevel(7), 20);
    EXPECT_THROW(plain.GetRequiredLevel(0), ArgumentOutOfRange);
    // 10 + 0.5 * 100 + 2 * 3: the base, a share of the attack and a part for each skill level.
    EXPECT_EQ((SkillEffectValueFormula{10, 0.5f, 2}.GetValue(100, 3)), 66);
    EXPECT_EQ(plain.GetEffectTokens(1, 1).at(0).Localize(), "5");
}

TEST_F(BattleTest, TargetsAndAreas) {
    BattlerAgent& cat = Add(BattleSide::Player, "Cat");
    BattlerAgent& near = Add(BattleSide::Enemy, "Mouse");
    BattlerAgent& far = Add(BattleSide::Enemy, "Rat");
    cat.PlaceAt({}, {0, 0, 1});
    near.PlaceAt({0, 0, 5}, {0, 0, -1});
    far.PlaceAt({0, 0, 7}, {0, 0, -1});
    far.ReceiveDamage(10, 1);
    const auto find = [&](SkillTargetType type, SideType side) {
        return TargetSelector{type, side}.FindTarget(cat, Agents());
    };
    // The current target ignores the side asked for: the mouse is found though allies were wanted.
    EXPECT_EQ(find(SkillTargetType::CurrentTarget, SideType::Ally), &near);
    EXPECT_EQ(find(SkillTargetType::Farthest, SideType::Enemy), &far);
    EXPECT_EQ(find(SkillTargetType::MostDamaged, SideType::Any), &far);
    EXPECT_EQ(find(SkillTargetType::MostDamaged, SideType::Ally), &cat);

    // The circle lies around the target at 5, not around the cat, so the rat at 7 is exactly 2
    // away. Without a target it has no centre and holds nobody.
    EXPECT_TRUE((AreaSelector{AreaType::Circle, 2}.Includes(cat, &near, far)));  // the edge counts
    EXPECT_FALSE((AreaSelector{AreaType::Circle, 2}.Includes(cat, nullptr, far)));
    // A sector does not work from a bare point: the rat is 1 away, well within 9, and still left
    // out.
    EXPECT_FALSE((AreaSelector{AreaType::Sector, 9, 90}.Includes(Vector3{0, 0, 6}, far)));
    // 90 degrees open 45 to each side of the direction, so 44 is in and 46 out.
    for (auto [degrees, isIn] : {std::pair{44.0f, true}, {46.0f, false}}) {
        const Vector3 at = Quaternion::AngleAxis(degrees, {0, 1, 0}) * Vector3{0, 0, 3};
        EXPECT_EQ(IsInsideSector({}, 4, {0, 0, 1}, 90, at), isIn) << degrees;
    }
    // The rat had 90 left and the mouse 100, so both are dead, and the dead must not be chosen.
    far.ReceiveDamage(100, 1);
    near.ReceiveDamage(100, 1);
    EXPECT_EQ(find(SkillTargetType::Closest, SideType::Enemy), nullptr);
}

TEST_F(BattleTest, UnitsStepOutOfTheirRowAndAdvanceWhenTheFrontIsGone) {
    BattlerAgent& cat = Add(BattleSide::Player, "Cat");
    BattlerAgent& mouse = Add(BattleSide::Enemy, "Mouse");
    BattlerAgent& rat = Add(BattleSide::Enemy, "Rat");
    BattleInstance battle(*this);
    const float before = cat.MoveTarget().z;
    cat.SetTarget(&rat);
    EXPECT_FLOAT_EQ(cat.MoveTarget().z - before, BattlerAgent::MAX_OFFSET_FROM_TARGET);
    // Otherwise the step towards the target would still be part of the distance measured below.
    cat.SetTarget(nullptr);
    mouse.ReceiveDamage(100, 1);
    EXPECT_FLOAT_EQ(cat.MoveTarget().z - before, 2 * Layout().shiftOffset);  // the middle row was empty
}

TEST_F(BattleTest, ProjectilesLandAndDelayedEffectsNeedBothAlive) {
    BattlerAgent& bomber = Add(BattleSide::Player, "Bomber");
    BattlerAgent& sleeper = Add(BattleSide::Player, "Sleeper");
    BattlerAgent& mouse = Add(BattleSide::Enemy, "Mouse");
    BattleInstance battle(*this);
    bomber.PlaceAt({}, {0, 0, 1});
    mouse.PlaceAt({0, 0, 8}, {0, 0, -1});  // the last step of its flight ends exactly there
    bomber.AddEnergy(100);
    ASSERT_TRUE(bomber.UseSkill());
    EXPECT_FALSE(bomber.UseSkill());
    // 40 steps are 2 seconds, enough for the bomb to land. Its 30 is a base value, so the bomber's
    // attack adds nothing.
    for (int i = 0; i < 40; ++i) bomber.Advance(0.05f);
    EXPECT_EQ(mouse.CurrentHealth(), 70);

    sleeper.AddEnergy(100);
    sleeper.UseSkill();
    for (int i = 0; i < 20; ++i) sleeper.Advance(0.05f);
    // The stun that still waits already counts as an effect on the mouse. Its sender dies first,
    // so it must not set in.
    ASSERT_EQ(mouse.TemporaryEffects.Effects().size(), 1u);
    sleeper.ReceiveDamage(1000, 1);
    Update(mouse, 1);
    EXPECT_FALSE(mouse.IsStunned());
}

TEST_F(BattleTest, WhatIsUnderWayWhenABattleEndsHurtsNobodyInTheNext) {
    for (const float later : {0.1f, 0.8f}) {  // still winding up, and in the air
        BattlerAgent& bomber = Add(BattleSide::Player, "Bomber");
        BattlerAgent& first = Add(BattleSide::Enemy, "Dove");
        first.PlaceAt({0, 0, 20}, {0, 0, -1});
        bool isOver = false;
        bomber.Events().Subscribe(
            life, [&](const BattlerAgentEvent& event) { isOver |= event.kind == BattlerAgentEvent::Kind::SkillOver; });
        BattleInstance battle(*this);
        bomber.StartSkill(first.Position());
        for (float passed = 0; passed < later; passed += 0.05f) bomber.Advance(0.05f);
        // Ending the battle has to end the skill as well, and to report it with SkillOver.
        battle.Dispose();
        EXPECT_TRUE(isOver) << later;

        enemy.Setup({});
        BattlerAgent& next = Add(BattleSide::Enemy, "Dove");
        // Stands where the bomb was aimed, so one still under way would take 30 from it in the 3
        // seconds that follow.
        next.PlaceAt({0, 0, 20}, {0, 0, -1});
        const BattleInstance another(*this);
        for (int i = 0; i < 60; ++i) bomber.Advance(0.05f);
        EXPECT_EQ(next.CurrentHealth(), 100) << later;
        player.Setup({});
        enemy.Setup({});
    }
}

TEST_F(BattleTest, SomeStormAheadWhileTheyUseTheirSkill) {
    BattlerAgent& stormer = Add(BattleSide::Player, "Stormer");
    BattlerAgent& mouse = Add(BattleSide::Enemy, "Mouse");
    BattleInstance battle(*this);
    stormer.PlaceAt({}, {0, 0, 1});
    mouse.PlaceAt({0, 0, 8}, {0, 0, -1});
    stormer.AddEnergy(100);
    ASSERT_TRUE(stormer.UseSkill());
    for (int i = 0; i < 10; ++i) stormer.Advance(0.05f);
    EXPECT_NEAR(stormer.Position().z, 1, 0.01f);
    for (int i = 0; i < 40; ++i) stormer.Advance(0.05f);
    // The dash stops with the skill. The tolerance leaves room for one step of 2 * 0.05 = 0.1.
    EXPECT_NEAR(stormer.Position().z, 2 * stormer.Info().Fighting().Skill().seconds, 0.11f);  // no further
}

TEST_F(BattleTest, CatsHitMiceHarderThanTheyAreHit) {
    BattlerAgent& cat = Add(BattleSide::Player, "Cat");
    BattlerAgent& mouse = Add(BattleSide::Enemy, "Mouse");
    BattleInstance battle(*this);
    while (mouse.CurrentHealth() == 100) battle.Tick();
    // 10 * 1.5 for a cat against a mouse. The faction of the mouse has no multipliers, so it hits
    // back with a plain 10.
    EXPECT_EQ(mouse.CurrentHealth(), 85);
    while (cat.CurrentHealth() == 100) battle.Tick();
    EXPECT_EQ(cat.CurrentHealth(), 90);
}

TEST_F(BattleTest, ArmourStopsABlowBeforeItsFactionCounts) {
    Add(BattleSide::Player, "Cat");
    BattlerAgent& knight = Add(BattleSide::Enemy, "Knight");
    BattleInstance battle(*this);
    while (knight.CurrentHealth() == 100) battle.Tick();
    // Gives 91. With the faction first it would be 1.5 * 10 - 4 = 11 and leave 89.
    EXPECT_EQ(knight.CurrentHealth(), 100 - 1.5f * (10 - 4));
}

TEST_F(BattleTest, TheSameBattleAtEverySpeedSeenOrNot) {
    std::string first;
    // -1 ticks the battle by hand, and the three speeds must match that result, down to each
    // unit's health and the battle's length.
    for (int speedOrUnseen : {-1, 0, 1, 2}) {
        player.Setup({}), enemy.Setup({});
        for (const char* name : {"Cat", "Bomber", "Sleeper"}) Add(BattleSide::Player, name);
        for (const char* name : {"Mouse", "Mouse", "Rat", "Rat"}) Add(BattleSide::Enemy, name);
        BattleInstance battle(*this);
        std::string end;
        battle.OnFinished().Subscribe(life, [&](bool won) {
            end = won ? "won" : "lost";
            for (const auto& agent : Agents()) end += Format(" {0}", agent->CurrentHealth());
            end += Format(" after {0}", battle.Seconds());
        });
        if (speedOrUnseen < 0) {
            while (battle.IsRunning()) battle.Tick();
        } else {
            speed = static_cast<BattlerTimeScaleMode>(speedOrUnseen);
            battle.Start();
            // Frames of 0.013, 0.053 and 0.093 seconds take turns, so the outcome must not depend
            // on how long they are. The limit keeps a battle without an end from hanging the test.
            for (int i = 0; i < 100000 && battle.IsRunning(); ++i) frame.Run(0.013 + 0.04 * (i % 3));
            EXPECT_EQ(frame.TimeScale(), 1);
        }
        if (first.empty()) first = end;
        EXPECT_EQ(end, first);
        EXPECT_NE(end, "");
    }
}

TEST_F(BattleTest, WhoCanHurtNobodyHasLost) {
    Add(BattleSide::Player, "Dove");
    Add(BattleSide::Enemy, "Dove");
    BattleInstance battle(*this);
    std::string end;
    battle.OnFinished().Subscribe(life, [&](bool won) { end = won ? "won" : "lost"; });
    // Neither dove has any attack, so no blow can decide it. The battle has to end by itself
    // within these ticks, and against the player.
    for (int i = 0; i < 10000 && battle.IsRunning(); ++i) battle.Tick();
    EXPECT_EQ(end, "lost");
}

TEST_F(BattleTest, NobodyStandsThereTwice) {
    BattlerAgent& cat = Add(BattleSide::Player, "Cat");
    Add(BattleSide::Player, "Bomber");
    int gone = 0;
    AgentRemoved().Subscribe(life, [&] { ++gone; });
    // The bomber came second and so has place 1. Calling Field twice checks that its agent is
    // removed once and that the cat keeps the very same one.
    player.SetUnit(1, nullptr);
    Field({&player, &enemy});
    Field({&player, &enemy});
    ASSERT_EQ(Agents().size(), 1u);
    EXPECT_EQ(Agents()[0].get(), &cat);
    EXPECT_EQ(gone, 1);
}

}  // namespace
}  // namespace dawn
