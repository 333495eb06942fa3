/*
 * Keeps the bars, effect pictures, level and faction icon over a unit in step with its agent.
 * OnPlay finds the agent in the context and subscribes to its health and shield, which drive the
 * two health bars and the shield bar, while the energy bar is given a function to follow. The
 * effects panel works the other way: it keeps a handle to the agent and groups its effects afresh
 * whenever it is drawn. One lifetime holds the subscriptions, so OnPlay and OnRelease both renew
 * it to cut the ties to the unit shown before.
 */
#include "game/battles/scene/UnitBars.h"

#include <algorithm>

#include "engine/canvas/Widgets.h"
#include "engine/content/Assets.h"
#include "game/battles/BattleInstance.h"

namespace dawn {

// ---- two bars ----

static void Paint(ProgressBar& bar, Color color) {
    auto* filled = bar.filled ? bar.filled->Get<Image>() : nullptr;
    if (!filled) return;
    if (filled->look) Widgets::SetLook(*bar.filled, "BarTint");
    filled->color = color;
}

// One bar jumps and the other catches up. From 0.8 to 0.5 the front jumps to 0.5 and the back
// sinks after it, so the loss shows between them; from 0.5 to 0.7 the back jumps ahead and the
// front grows into it.
void BattlerProgressBar::Show(float share) {
    share = Clamp01(share);  // a blow may take more than was left
    const bool grows = share > currentValue;
    Paint(*backProgress, grows ? positiveDeltaColor : negativeDeltaColor);
    if (frontColor) Paint(*frontProgress, *frontColor);
    backProgress->enableDecreaseAnimation = true;
    const auto& jumps = grows ? backProgress : frontProgress;
    const auto& moves = grows ? frontProgress : backProgress;
    jumps->SetValue(share);
    moves->SetValue(share, initialized, currentValue);
    currentValue = share;
    initialized = true;
}

// The next Show then sets both bars without a movement that starts from the share of the unit
// shown before.
void BattlerProgressBar::Hide() {
    initialized = false;
    currentValue = 1;
}

void BattlerProgressBar::Describe(Fields& fields) {
    FIELDS(backProgress, frontProgress, negativeDeltaColor, positiveDeltaColor);
}

// Beside that of the health, so its parts have names of their own.
void BattlerShieldBar::Describe(Fields& fields) {
    fields.Add("shieldBack", backProgress);
    fields.Add("shieldFront", frontProgress);
}

// ---- effects ----

void TemporaryEffectsUIConfig::Describe(Fields& fields) {
    FIELDS(damageOverTimeIcon, healOverTimeIcon, stunIcon, gainPlate, lossPlate, statEffects);
}

// The ids of damage and stun are tested first, since what is left is read as a BattleStat. An id
// without an entry there gets the healing icon, so a stat left out of the config shows that too.
Sprite* TemporaryEffectsUIConfig::GetIcon(const BattlerAgentTemporaryEffect& effect) const {
    const int id = effect.ID().id;
    if (id == PeriodicTemporaryEffect::DamageID) return damageOverTimeIcon.Get();
    if (id == StunTemporaryEffect::StunID) return stunIcon.Get();
    const auto* icon = statEffects.Find(static_cast<BattleStat>(id));
    return (icon ? *icon : healOverTimeIcon).Get();
}

// The pointers in the groups lead to the agent's own effects, so use them before these change.
std::vector<BattlerUnitEffectsPanel::Shown> BattlerUnitEffectsPanel::Groups() const {
    std::vector<Shown> groups;
    if (!shown) return groups;
    for (const auto& effect : shown->TemporaryEffects.Effects()) {
        if (effect->ID().id == DelayedEffect::DelayedID) continue;
        const auto found = std::ranges::find(groups, effect->ID(), &Shown::id);
        if (found == groups.end()) groups.push_back({effect->ID(), effect.get(), 1});
        else found->last = effect.get(), ++found->count;
    }
    // The good ones go to the front before the cut, so the bad ones are dropped first: with
    // maxElements 4, two good and three bad kinds leave both good and the first two bad.
    std::ranges::stable_partition(groups, [](const Shown& group) { return group.id.isPositive; });
    groups.resize(std::min(groups.size(), static_cast<size_t>(maxElements)));
    return groups;
}

void BattlerUnitEffectsPanel::Draw(Painter& painter, const Placed& place, Color tint) const {
    const auto* config = Assets::Get().FindUnique<TemporaryEffectsUIConfig>();
    const std::vector<Shown> groups = Groups();
    const float side = place.rect.height;
    Placed one = place;
    // Squares as high as the panel, centred as a row: three of side 20 begin 30 left of the
    // middle.
    one.rect = {place.rect.Center().x - side * static_cast<float>(groups.size()) / 2, place.rect.y, side, side};
    for (const Shown& group : groups) {
        // A single one runs out like a clock; several say how many they are.
        const Sprite* icon = config ? config->GetIcon(*group.last) : nullptr;
        const Sprite* plate = config ? (group.id.isPositive ? config->gainPlate : config->lossPlate).Get() : nullptr;
        if (plate) painter.DrawSprite(one, *plate, tint, FillWay::None, 1);
        if (icon) {
            constexpr float margin = 0.12f;
            Placed inner = one;
            inner.rect = {one.rect.x + side * margin, one.rect.y + side * margin, side * (1 - 2 * margin),
                          side * (1 - 2 * margin)};
            // With 0.5 of 2 seconds left, a quarter of the icon is drawn over a faint whole one.
            const float left = group.count > 1 ? 1 : group.last->TimeLeft() / group.last->Duration();
            painter.DrawSprite(inner, *icon, tint.WithAlpha(tint.a * 0.35f), FillWay::None, 1);
            painter.DrawSprite(inner, *icon, tint, FillWay::Around, Clamp01(left));
        }
        if (group.count > 1) {
            TextLayout count =
                TextLayout::Fit(ToText(group.count), {.size = side * 0.7f, .bold = true}, one.rect.Size(), true);
            count.outline = Color::Hex(0x17130F);
            painter.DrawText(one, count, tint);
        }
        one.rect.x += side;
    }
}

void BattlerUnitEffectsPanel::Describe(Fields& fields) {
    Graphic::Describe(fields);
    FIELDS(maxElements);
}

// ---- over a unit ----

void UnitBarHandler::OnPlay(const IContext& context) {
    showing.Renew();
    health.Hide();
    auto* agent = context.Get<BattlerAgent>();
    if (!agent) return;
    // Holds a handle, as the agent may be gone when a change arrives.
    const auto update = [this, agent = Handle(agent)] {
        if (!agent) return;
        // Measured against full health, so a shield of 25 on 100 health fills a quarter. The
        // condition avoids a division by zero.
        const float shieldShare = agent->MaxHealth() > 0 ? agent->Info().CurrentShield / agent->MaxHealth() : 0;
        health.Show(agent->HealthShare());
        shield->Owner().SetActive(shieldShare > 0);
        shield->SetValue(shieldShare);
    };
    agent->Info().CurrentHealth.Changes().Subscribe(showing, update);
    agent->Info().CurrentShield.Subscribe(showing, update);
    energy->Owner().SetActive(agent->Info().Skill() != nullptr);
    energy->Follow(showing, [agent = Handle(agent)] {
        return agent ? agent->Info().CurrentEnergy / BattlerAgent::AGENT_MAX_ENERGY : 0;
    });
    effects->Show(agent);
    level->SetText(ToText(agent->Info().Level));
    if (const auto* battle = ServicesRegistry::Get<IBattleController>()) {
        battle->CurrentState().Subscribe(
            showing, [this](BattleState state) { level->Owner().SetActive(state == BattleState::NotActive); });
    }
    const FactionConfig* crew = agent->Info().CardConfig.faction.Get();
    factionIcon.image = faction.Get();
    factionIcon.LoadImmediate(crew ? crew->icon : SpriteSource());
}

void UnitBarHandler::OnRelease() {
    showing.Renew();
    effects->Show(nullptr);
    factionIcon.Purge();
}

void UnitBarHandler::Describe(Fields& fields) { FIELDS(health, shield, energy, effects, faction, level); }

}  // namespace dawn
