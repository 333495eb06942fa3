/*
 * Offers the hero buffs in two ways: gates that give the buff of the side he passes, and barrels
 * that give theirs when shot to pieces. Both draw from weighted tables when they wake and store
 * the result in a BuffWallSideBehaviour, which also displays it. On contact or destruction that
 * stored buff is read back and handed to the hero's ApplyBuff, and an analytics event records it.
 * Barrels are enemies, and leave health, pushback and dying to the base class.
 */
#include "game/minigames/wall/Buffs.h"

#include "engine/base/Types.h"
#include "engine/frame/Seen.h"
#include "engine/random/Picks.h"
#include "game/minigames/MiniGameScene.h"
#include "game/minigames/wall/WallDefenceBehaviour.h"
#include "game/numbers/BigNumber.h"

namespace dawn {

// A negative number brings its own minus, so only zero and above need the plus: -20 gives
// "BulletSpeed-20", 0 gives "BulletSpeed+0".
std::string BuffInfo::Id() const { return Format(value < 0 ? "{0}{1}" : "{0}+{1}", NameOf(type), value); }

void BuffTable::Describe(Fields& fields) { FIELDS(type, value, weight); }

static constexpr auto WeightOf = [](const BuffTable& row) { return row.weight; };

void BuffWallConfig::Roll(BuffInfo& buff1, BuffInfo& buff2) const {
    const BuffInfo good = RandomElementByWeight(positive, WeightOf);
    // Without negative rows both sides carry the same good buff, so the hero gains whichever way
    // he goes.
    const BuffInfo bad = negative.empty() ? good : RandomElementByWeight(negative, WeightOf);
    const bool isGoodFirst = Random::Engine().Float() > 0.5f;
    buff1 = isGoodFirst ? good : bad;
    buff2 = isGoodFirst ? bad : good;
}

void BuffWallConfig::Describe(Fields& fields) {
    FIELDS(speed);
    // Roll draws from this list without checking it, so it needs at least one row; the negative
    // list may stay empty.
    FIELD(positive, AtLeast(1));
    FIELDS(negative);
}

BuffInfo BuffBarrelConfig::Roll() const { return RandomElementByWeight(table, WeightOf); }
void BuffBarrelConfig::Describe(Fields& fields) { FIELD(table, AtLeast(1)); }

// ---- how they look ----

const BuffLooks::BuffUIInfo* BuffLooks::FindInfo(BuffType type) const {
    // The first entry with this type wins. A type without an entry gives null, which Setup must
    // handle.
    const auto found = std::ranges::find(buffs, type, &BuffUIInfo::id);
    return found == buffs.end() ? nullptr : &*found;
}

void BuffLooks::GradientInfo::Describe(Fields& fields) { FIELDS(topColor, bottomColor); }
void BuffLooks::BuffUIInfo::Describe(Fields& fields) { FIELDS(id, icon, title, positiveColor, negativeColor); }
void BuffLooks::Describe(Fields& fields) { FIELDS(buffs); }

std::string BuffWallSideBehaviour::FormatValue(BuffType type, float value) {
    // DamageAdd is a plain amount, while the other types are shown as percentages.
    return UIHelper::FormatNumberDelta(BigNumber(value)) + (type == BuffType::DamageAdd ? "" : "%");
}

void BuffWallSideBehaviour::Setup(const BuffInfo& buff) {
    info = buff;
    const BuffLooks::BuffUIInfo* look = looks->FindInfo(info.type);
    Context context;
    // Without a look the label still shows the value, only without title and icon.
    context.Add(ContextProperty::Text,
                (look ? look->title.Localize() + "\n" : "") + FormatValue(info.type, info.value));
    if (look) context.Add(ContextProperty::SpriteSource, look->icon);
    if (look && size.x > 0) {
        // A value of exactly 0 takes the negative colours.
        const BuffLooks::GradientInfo& colors = info.value > 0 ? look->positiveColor : look->negativeColor;
        auto& pane = Owner().GetOrAdd<GroundMark>();
        pane.isInAir = true;
        // The GroundMark may already be there, so old corners go first; otherwise a second Setup
        // would add another pane to the first.
        pane.corners.clear();
        // The pane is centred on x and stands on the owner's origin: a size of 4 by 3 reaches from
        // -2 to 2 across and from 0 to 3 up.
        const float aside = size.x / 2;
        pane.AddQuad({{-aside, 0, 0}, colors.bottomColor}, {{aside, 0, 0}, colors.bottomColor},
                     {{aside, size.y, 0}, colors.topColor}, {{-aside, size.y, 0}, colors.topColor});
    }
    shown = CanvasEffectInstance(label, EffectTarget(&Owner()));
    shown.Show(context);
}

void BuffWallSideBehaviour::Describe(Fields& fields) {
    FIELD(looks, Required());
    FIELDS(label, size);
}

// ---- gates ----

void BuffWallBehaviour::OnWake() {
    start = Owner().Position();
    BuffInfo left, right;
    config->Roll(left, right);
    leftSide->Setup(left);
    rightSide->Setup(right);
    // A gate still on its way goes when the game ends, whoever wins.
    Message::Receive<WallDefenceFinishedMessage>().First().Subscribe(UntilDestroyed(), [this] { Destroy(&Owner()); });
}

void BuffWallBehaviour::OnEnable() {
    Owner().Get<Collider>()->Entered().Subscribe(WhileEnabled(), [this](const Handle<Collider>& other) {
        // Whatever has no hero on it or above it passes through without using up the gate.
        auto* hero = other ? other->Owner().GetHereOrAbove<WallDefenceHeroBehaviour>() : nullptr;
        auto* game = WallDefenceBehaviour::Current();
        if (!hero || !game) return;
        // It faces him: its left is where x is higher.
        const bool isLeft = hero->Owner().Position().x - Owner().Position().x >= 0;
        // With the gate at x 1, a hero at x 3 gets the left side and one at x 0 the right. Dead
        // centre counts as left. Both are copies, for ApplyBuff and the event.
        const BuffInfo taken = (isLeft ? leftSide : rightSide)->Info(),
                       skipped = (isLeft ? rightSide : leftSide)->Info();
        hero->ApplyBuff(taken.type, taken.value);
        Message::Publish(AnalyticsEvent(
            "wall_power_up",
            {{"id_scenario", game->Scenario()->Name()}, {"selected", taken.Id()}, {"dropped", skipped.Id()}}));
        // The gate goes after the first contact with the hero, so he gets one of the two buffs,
        // not both.
        Destroy(&Owner());
    });
}

void BuffWallBehaviour::Update() {
    Owner().SetPosition(Owner().Position() + Owner().Forward() * (config->speed * SeenStep()));
    // Measured from where the gate woke, not from the hero. With the defaults, 60 metres at speed
    // 3, that is about 20 seconds of movement.
    if (Distance(Owner().Position(), start) > lostBehind) Destroy(&Owner());
}

void BuffWallBehaviour::Describe(Fields& fields) {
    FIELD(config, Required());
    FIELD(leftSide, Required());
    FIELD(rightSide, Required());
    FIELDS(lostBehind);
}

// ---- barrels ----

void WallDefenceBarrelBehaviour::OnWake() {
    WallDefenceEnemyBehaviour::OnWake();
    // The drawn buff is kept in info alone; TakeDamage and SendAnalytics read it from there.
    info->Setup(buffConfig->Roll());
}

void WallDefenceBarrelBehaviour::TakeDamage(float damage, float pushback, DamageSource source) {
    // The two checks let only the hit that empties the health go on: a barrel already gone stops
    // here, one that survives stops after the base call. So the buff is given once.
    if (health->IsGone()) return;
    WallDefenceEnemyBehaviour::TakeDamage(damage, pushback, source);
    if (!health->IsGone()) return;
    const BuffInfo buff = info->Info();
    // Only a shot earns the buff. The explosion that AttackPlayer causes comes through here too,
    // but gives nothing and has sent its event already.
    if (source == DamageSource::Shot) {
        SendAnalytics();
        if (auto* game = WallDefenceBehaviour::Current()) game->hero->ApplyBuff(buff.type, buff.value);
    }
    // Only the parts are switched off here. The owner stays until the base class destroys it after
    // deathTime, which leaves the explosion time to be seen.
    info->Owner().SetActive(false);
    if (barrel) barrel->SetActive(false);
    if (explosionEffect) explosionEffect->SetActive(true);
    MiniGameDedicatedCameraBehaviour::ShakeCurrent(0.2f);
}

void WallDefenceBarrelBehaviour::AttackPlayer() {
    if (health->IsGone()) return;
    SetState(EnemyState::Attacking);
    // Sent before the barrel destroys itself, so the event carries the health it had on reaching
    // the wall.
    SendAnalytics();
    if (auto* game = WallDefenceBehaviour::Current())
        game->hero->TakeDamage(config->wallDamage, 0, DamageSource::Explosion);
    // Damage of the full maximum empties it whatever is left, and takes it through the same end as
    // a shot would.
    TakeDamage(MaxHealth(), 0, DamageSource::Explosion);
}

void WallDefenceBarrelBehaviour::SendAnalytics() const {
    const auto* game = WallDefenceBehaviour::Current();
    if (!game) return;
    // Health left in whole percent: 3 of 12 gives 25. The clamp keeps a last hit that overshoots
    // from reporting less than 0.
    const int left = std::clamp(RoundToInt(CurrentHealth() / MaxHealth() * 100), 0, 100);
    Message::Publish(AnalyticsEvent(
        "barrel_power_up", {{"id_scenario", game->Scenario()->Name()}, {"power_up", info->Info().Id()}, {"hp", left}}));
}

void WallDefenceBarrelBehaviour::Describe(Fields& fields) {
    WallDefenceEnemyBehaviour::Describe(fields);
    FIELD(buffConfig, Required());
    FIELD(info, Required());
    // These two may be missing, which is why TakeDamage tests them before use.
    FIELDS(barrel, explosionEffect);
}

void RegisterBuffs(Types& types) {
    types.Add<BuffWallConfig>();
    types.Add<BuffBarrelConfig>();
    types.Add<BuffLooks>();
    types.Add<BuffWallSideBehaviour>();
    types.Add<BuffWallBehaviour>();
    types.Add<WallDefenceBarrelBehaviour>();
}

}  // namespace dawn
