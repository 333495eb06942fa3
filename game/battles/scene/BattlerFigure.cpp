/*
 * Moves and animates the units' figures in a battle, and the objects they throw. Setup ties a
 * figure to its agent; from then on the agent's events start animations, sounds, effects and
 * strikes, while Update draws the figure towards the agent's position. The strike is the state
 * both share: OnEvent fills it at an attack, and Lunge turns it into an offset for Update. During
 * the setup before a battle, the pointer methods ask Slot which card the figure stands for, and
 * change the selector's cards, not the agent. Setup has to come first: Slot, Cheer and CalmDown
 * use the agent directly, while Update waits for it.
 */
#include "game/battles/scene/BattlerFigure.h"

#include <algorithm>

#include "engine/audio/AudioSource.h"
#include "engine/content/Assets.h"
#include "engine/models/SolidModel.h"
#include "engine/models/figures/FigureModel.h"
#include "engine/system/Hash.h"
#include "engine/templates/Template.h"
#include "framework/camera/CameraController.h"
#include "framework/movement/AnimHashes.h"
#include "game/battles/CharacterSelector.h"
#include "game/battles/scene/SkillStaging.h"
#include "game/effects/EffectsDatabase.h"

namespace dawn {

using Kind = BattlerAgentEvent::Kind;

// ---- what flies ----

void ThrownObject::FlyTo(Vector3 place, float seconds) {
    // The flight begins wherever the object is now, so it has to be put at its start before this
    // call.
    from = Owner().Position();
    to = place;
    // Update divides by the duration, so it must not be zero.
    duration = std::max(seconds, 0.01f);
}

void ThrownObject::Update() {
    elapsed += Frame::Get().Step();
    const float share = elapsed / duration;
    if (share >= 1) return Destroy(&Owner());
    // The factor 4 * share * (1 - share) is 0 at both ends and 1 halfway. With an arc of 0.25, a
    // way of 8 m is 2 m high in the middle.
    const float height = 4 * share * (1 - share) * arc * Distance(from, to);
    Owner().SetPosition(Lerp(from, to, share) + Vector3{0, height, 0});
    const Vector3 way = to - from;
    // A way of no length has no direction to look in, so the rotation stays as it was.
    if (way != Vector3())
        Owner().SetRotation(Quaternion::LookRotation(way) * Quaternion::Euler({spin * elapsed, 0, 0}));
}

void ThrownObject::Describe(Fields& fields) { FIELDS(arc, spin); }

// ---- a unit ----

void BattlerFigure::Setup(const std::shared_ptr<BattlerAgent>& shown) {
    agent = shown;
    const BattlerUnitInfo& unit = agent->Info();
    const bool isPlayer = unit.Side == BattleSide::Player;
    model->picture = Assets::Get().Find<Sprite>(unit.CardConfig.picture.guid);
    sounds = Assets::Get().FindUnique<FightSounds>();
    // The cast to unsigned keeps the remainder within 0 to 11, so the pitch lies between -6 and 5.
    // An id of 17 gives 5 - 6 = -1, and the same card sounds alike in every battle.
    pitch = static_cast<float>(static_cast<uint32_t>(unit.CardConfig.Id()) % 12) - 6;
    Owner().SetLocalScale(Vector3{1, 1, 1} * (size * unit.Scale()));
    Owner().SetPosition(agent->Position());
    Owner().SetRotation(Quaternion::LookRotation(agent->Facing()));
    // It stays null for enemies, hence the checks before each use.
    if (isPlayer) staging = &Owner().GetOrAdd<SkillUsageBehaviour>();
    const Color side = isPlayer ? playerSide : enemySide;
    shadow->SetDisc({0.6f, 0.6f}, side.WithAlpha(0.15f), side.WithAlpha(0.6f));
    model->own.numbers.Set("_OutlineWidth", outline);
    model->own.colors.Set("_OutlineColor", side);

    const EffectsDatabase& effects = EffectsDatabase::Get();
    bar = EffectInstance(isPlayer      ? effects.hpBar
                         : unit.IsBoss ? effects.hpBarBoss
                                       : effects.hpBarEnemy,
                         EffectTarget(&Owner()));
    bar.Show(Context::FromArgs(agent.get()));
    stun = EffectInstance(effects.stunEffect, EffectTarget(&Owner()));
    animator->SetController(unit.Fighting().Moves());
    animator->SetBool(AnimHashes::Battle, true);
    // The subscriptions capture this figure and are bound to its life, so that they end with it.
    agent->IsStunned().Changes().Subscribe(life, [this](bool isStunned) {
        stun.Toggle(isStunned);
        Act(isStunned ? "Stunned" : "Ready");
    });
    agent->Events().Subscribe(life, [this](const BattlerAgentEvent& event) { OnEvent(event); });
    // The new value isn't looked at: any change of Alive counts as the death of the unit.
    agent->Alive().Changes().Subscribe(life, [this] { OnDied(); });
}

void BattlerFigure::OnEvent(const BattlerAgentEvent& event) {
    const EffectsDatabase& effects = EffectsDatabase::Get();
    // Beside each other, so that each can be read.
    const auto place = [this] {
        // Four places in turn, 0.8 m apart: the first number appears at -0.4 m, then come 0.4, 1.2
        // and -1.2. Each call moves on by one, so it is called once for each number shown.
        numbers = (numbers + 1) % 4;
        return Owner().Position() + Vector3{static_cast<float>(numbers) * 0.8f - 1.2f, 0, 0};
    };
    const auto number = [&](const CanvasEffectInfo& info) {
        info.Show(place(), Context().Add(ContextProperty::Number, ToInt(event.amount)));
    };
    switch (event.kind) {
        case Kind::Attack: {
            const FightingSettings& fighting = agent->Info().Fighting();
            const auto [seconds, hitAt] = fighting.Attack();
            // For an attack, the amount is its speed. The lower limit keeps the divisions below
            // finite.
            const float speed = std::max(event.amount, 0.01f);
            // Both times shrink with the speed: a blow of 1.2 s that hits at 0.5 s takes 0.6 s and
            // hits at 0.25 s when the speed is 2. The elapsed time starts again at zero, and so
            // does the reach, which only melee sets.
            strike = {.hitAt = hitAt / speed, .length = seconds / speed};
            Act("Attack", speed);
            const Vector3 way = event.place - agent->Position();
            if (fighting.attackRange < MeleeRange) {
                // Stops 1.3 m before the target: from 3 m away it leaps 1.7 m, and from nearer
                // than 1.3 m it stays where it is.
                strike.reach = way.Normalized() * std::max(way.Length() - 1.3f, 0.0f);
            } else {
                // The shot leaves at half the time to the hit and flies for the other half, so it
                // arrives with the blow. The place and the time are copied, because the event is
                // gone by then.
                Frame::Get().After(life, strike.hitAt * 0.5, [this, place = event.place, time = strike.hitAt * 0.5f] {
                    Throw(shot, place, time);
                    PlayWithTool(&FightSounds::shots);
                });
            }
            break;
        }
        case Kind::Hit: PlayWithTool(&FightSounds::blows); break;
        case Kind::Skill: {
            if (sounds) {
                const FactionConfig* faction = agent->Info().CardConfig.faction.Get();
                sounds->skills.GetOr(faction ? faction->Name() : "", sounds->skill).Play(nullptr, pitch);
            }
            Act("Skill");
            if (staging) staging->StartSkill();
            ShowArea(*event.skill, event.place);
            const SkillInfoSkin& skin = agent->Info().CardConfig.skillSkin;
            skillName.Show(&Owner(), Context()
                                         .Add(ContextProperty::Text, skin.name.Localize())
                                         .Add(ContextProperty::SpriteSource, skin.icon));
            break;
        }
        case Kind::Cast:
            // Ends the show of the skill, or the wait for it, but a hero who has the stage keeps
            // it until SkillDone or SkillOver.
            if (staging) staging->StopSkill();
            // For a cast, the amount is the seconds of flight; with zero nothing is thrown.
            if (event.amount > 0) {
                // Everybody throws what his skill is about.
                const SpriteSource& about = agent->Info().CardConfig.skillSkin.icon;
                Throw(bomb, event.place, event.amount, Assets::Get().Find<Sprite>(about.guid));
            }
            break;
        case Kind::SkillDone:
            // Frees the stage, so that the next hero's skill can be shown.
            if (staging) staging->OnSkillEffectApplied();
            ShowArea(*event.skill, event.place);
            break;
        case Kind::SkillOver:
            if (staging) staging->GiveUp();
            break;
        case Kind::Damage:
            // Whoever is about to strike doesn't flinch.
            if (strike.elapsed >= strike.length && !agent->IsUsingSkill() && !agent->IsStunned()) Act("Hit");
            effects.ShowDamageEffect(place(), event.amount, event.modifier);
            break;
        case Kind::Heal: number(effects.healNumber); break;
        case Kind::Shield: number(effects.shieldNumber); break;
        case Kind::Effect: event.effect->Show(&Owner(), Context::FromArgs(const_cast<SkillInfo*>(event.skill))); break;
    }
}

void BattlerFigure::ShowArea(const SkillInfo& skill, Vector3 place) {
    if (!skill.area.IsCircleOrSector()) return;
    const bool isAhead = skill.area.areaType == AreaType::Sector;
    // A sector starts at the unit and is tied to it, while a circle lies at the place the skill
    // was aimed at.
    skillArea.Show(isAhead ? EffectTarget(&Owner()) : place, Context::FromArgs(const_cast<SkillInfo*>(&skill)));
}

void BattlerFigure::Throw(const Handle<Template>& thrown, Vector3 place, float seconds, Sprite* what) {
    if (!thrown) return;
    // The place is set while the object is made, since FlyTo takes it as the start of the flight.
    // It begins 1.3 m above the unit's position and ends 0.8 m above the target place.
    SceneObject& object = thrown->Instantiate(nullptr, [&](SceneObject& made) {
        made.SetPosition(Owner().Position() + Vector3{0, 1.3f, 0});
        if (auto* prop = made.Get<PropModel>(); prop && what) prop->picture = what;
    });
    if (auto* flight = object.Get<ThrownObject>()) flight->FlyTo(place + Vector3{0, 0.8f, 0}, seconds);
}

// The pointer to a member chooses between blows and shots. A tool that isn't listed falls back to
// the entry for None, and without that one nothing is heard.
void BattlerFigure::PlayWithTool(OrderedMap<FigureTool, AudioClipPlayback> FightSounds::* list) const {
    if (!sounds || !model || !model->picture) return;
    const AudioClipPlayback* found = (sounds->*list).Find(FigureLook::Of(*model->picture).tool);
    if (!found) found = (sounds->*list).Find(FigureTool::None);
    if (found) found->Play(nullptr, pitch * 0.5f);
}

void BattlerFigure::OnDied() {
    // Its OnDisable gives up the skill, so a fallen hero doesn't keep the others waiting for the
    // stage.
    if (staging) staging->SetEnabled(false);
    bar.Hide();
    stun.Hide();
    strike = {};
    shadow->SetEnabled(false);
    Act("Fall");
    if (sounds) sounds->fall.Play(nullptr, pitch);
    if (agent->Info().Side == BattleSide::Player) AudioMixer::Get().SetMood("Danger", 1);
    // Update leaves a dead unit alone, so the body lies where it fell until then. The effect takes
    // its position before the figure is destroyed.
    Frame::Get().After(life, DEAD_BODY_LIFETIME, [this] {
        EffectsDatabase::Get().deathEffect.Show(Owner().Position());
        Destroy(&Owner());
    });
}

void BattlerFigure::Act(const char* state, float speed) {
    // Set at each change of state, so that a state which interrupts a quick blow doesn't run at
    // the blow's speed.
    animator->SetSpeed(speed);
    animator->CrossFade(NameHash(state), 0.1f);
}

void BattlerFigure::WaitAt(Vector3 entrance) {
    Owner().SetPosition(entrance);
    coming = Coming::Waits;
}

void BattlerFigure::ComeIn() {
    // Only a waiting figure is let in; for one that stands or already runs, the call changes
    // nothing.
    if (coming == Coming::Waits) coming = Coming::Runs;
}

void BattlerFigure::Cheer() {
    if (agent->Alive()) Act("Happy");
}

void BattlerFigure::CalmDown() {
    if (agent->Alive()) Act("Ready");
}

// How far the unit has leapt: it reaches its target at the moment of the blow, and goes back.
Vector3 BattlerFigure::Lunge() const {
    if (strike.elapsed >= strike.length) return {};
    // For a hit at 0.4 s in a blow of 1 s, the leap begins at 0.14 s, the unit stays at its target
    // until 0.58 s, and it is back at 1 s.
    const float begin = strike.hitAt * 0.35f, back = strike.hitAt + (strike.length - strike.hitAt) * 0.3f;
    const float there = Clamp01((strike.elapsed - begin) / (strike.hitAt - begin));
    const float gone = Clamp01((strike.elapsed - back) / (strike.length - back));
    // Squared, so that it speeds up towards the blow: halfway through the leap, only a quarter of
    // the reach is covered.
    return strike.reach * (there * there * (1 - gone));
}

void BattlerFigure::Update() {
    // While the player drags it, the pointer sets its position; moving it here would pull it back
    // to its slot.
    if (!agent || isDragged || !agent->Alive() || coming == Coming::Waits) return;
    const float step = Frame::Get().Step();
    // Taken before the time moves on, so the frame in which the strike ends still counts as
    // fighting and brings the unit right back to its place.
    const bool isFighting = strike.elapsed < strike.length;
    strike.elapsed += step;
    if (isFighting && strike.elapsed >= strike.length) animator->SetSpeed(1);  // only the blow was quick
    const Vector3 to = agent->Position() + Lunge(), way = to - Owner().Position();
    // A unit moves in small steps, which are smoothed; from far away it runs.
    const float hurry = coming == Coming::Runs ? runSpeed : std::max(runSpeed, way.Length() * 4);
    // In a strike there is no limit, or the figure would lag behind its leap and miss the moment
    // of the hit.
    const float most = isFighting ? way.Length() : hurry * step;
    if (way.Length() <= most) coming = Coming::No;
    Owner().SetPosition(Owner().Position() + way.Normalized() * std::min(way.Length(), most));
    // It looks where it runs only over a longer way; small steps and leaps would make it twitch.
    const Vector3 ahead = !isFighting && way.Length() > 0.5f ? way : agent->Facing();
    // At 60 frames a second, each frame takes a fifth of the turn that is left. The limit of 1
    // keeps a long frame from turning too far.
    Owner().SetRotation(Slerp(Owner().Rotation(), Quaternion::LookRotation(ahead), std::min(step * 12, 1.0f)));
}

// ---- setting up ----

int BattlerFigure::Slot() const {
    // Looked up at each call, because the cards and the state of the battle change while the
    // figure stands there.
    const auto* selector = ServicesRegistry::Get<ICharacterSelector>();
    const auto* battle = ServicesRegistry::Get<IBattleController>();
    if (!selector || !battle || battle->CurrentState() != BattleState::NotActive || agent->Side() != BattleSide::Player)
        return -1;
    const auto& cards = selector->CharacterCards().Get();
    const auto found = std::ranges::find(cards, agent->Info().CardConfig.cardID);
    return found == cards.end() ? -1 : static_cast<int>(found - cards.begin());
}

void BattlerFigure::OnPointerClick(PointerEvent& event) {
    const int slot = Slot();
    // The slot is -1 for enemies and once the battle has begun; then a tap asks for the unit's
    // skills instead.
    if (slot >= 0) return ServicesRegistry::Get<ICharacterSelector>()->RemoveCard(slot);
    Message::Publish(ShowSkillInfoMessage{agent->Unit(), event.position});
}

void BattlerFigure::OnDragBegin(PointerEvent&) {
    isDragged = Slot() >= 0;
    // What it is dropped on lies below it.
    if (isDragged) Owner().Get<Collider>()->SetEnabled(false);
}

void BattlerFigure::OnDrag(PointerEvent& event) {
    const auto* camera = ServicesRegistry::Get<ICameraController>();
    // Without a point on the ground below the pointer, the figure stays where it last was.
    const auto place = isDragged && camera ? camera->Camera().GroundPoint(event.position) : std::nullopt;
    if (place) Owner().SetPosition(*place);
}

void BattlerFigure::OnDragEnd(PointerEvent&) {
    // From here on Update brings it back to its agent's place, whether or not its card was
    // swapped.
    isDragged = false;
    Owner().Get<Collider>()->SetEnabled(true);
}

void BattlerFigure::OnDrop(PointerEvent& event) {
    // This is the figure dropped on, and the event holds the one that was dragged. Both need a
    // slot, so nothing is swapped with an enemy.
    auto* other = event.dragged ? event.dragged->Get<BattlerFigure>() : nullptr;
    if (other && other->Slot() >= 0 && Slot() >= 0)
        ServicesRegistry::Get<ICharacterSelector>()->SwapCards(other->Slot(), Slot());
}

void BattlerFigure::Describe(Fields& fields) {
    FIELDS(model, animator, shadow, playerSide, enemySide, shot, bomb, skillArea, skillName, runSpeed, size, outline);
}

}  // namespace dawn
