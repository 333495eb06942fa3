/*
 * Animates the scenery behind the battle map and the things picked up along it. Movers loop their
 * objects and switchers redraw the props by chance, each on its own. A collectible only reports
 * that something entered its collider; BattlerHubBehaviour receives that message, decides whether
 * it counts, hides the collectible and sends a projectile to the target position.
 * SetTargetPosition should therefore be called before the first pickup, and again when the camera
 * or the button moves.
 */
#include "game/battles/campaign/HubScene.h"

#include <cmath>

#include "engine/camera/Camera.h"
#include "engine/motion/SceneTweens.h"
#include "engine/random/Random.h"
#include "framework/core/MessageService.h"
#include "game/battles/campaign/BattlerOfflineController.h"

namespace dawn {

// ---- the way ----

void BattlerHubEnvironmentMover::Update() {
    const double time = Frame::Get().GameTime() + double{InitialOffset}, duration = double{Duration};
    // Keeps the fraction of the current round: 23 seconds with a duration of 10 give 2.3 - 2 =
    // 0.3. Because floor rounds down, a negative offset works too: -3 seconds give 0.7. A duration
    // of 0 holds the object at the start.
    const double share = duration > 0 ? time / duration - std::floor(time / duration) : 0;
    Owner().SetLocalPosition(Lerp(StartPosition, EndPosition, static_cast<float>(share)));
}

void BattlerHubEnvironmentMover::Describe(Fields& fields) {
    FIELD(Duration, AtLeast(0));
    FIELDS(StartPosition, EndPosition, InitialOffset);
}

void BattlerHubPropsSwitcher::OnStart() {
    // Lies in the future, so the first timed switch comes after delay and period together: 20
    // seconds with the defaults. The props are drawn once right away all the same.
    lastSwitchTime = Frame::Get().GameTime() + double{SwitchDelay};
    Switch();
}

void BattlerHubPropsSwitcher::Update() {
    const double now = Frame::Get().GameTime();
    if (now - lastSwitchTime <= double{SwitchPeriod}) return;
    lastSwitchTime = now;
    Switch();
}

void BattlerHubPropsSwitcher::Switch() {
    // Shared by all switchers and seeded with a constant, so the draws follow the same sequence in
    // each run.
    static Random scenery(11);  // what is only seen changes no luck
    for (const Entry& entry : Props) {
        // A chance of 0.3 shows the prop on a draw of 0.2 and hides it on 0.5. Each prop is drawn
        // separately.
        if (entry.Prop) entry.Prop->SetActive(entry.Chance >= scenery.Float());
    }
}

void BattlerHubPropsSwitcher::Entry::Describe(Fields& fields) {
    FIELDS(Prop);
    FIELD(Chance, Between(0, 1));
}

void BattlerHubPropsSwitcher::Describe(Fields& fields) { FIELDS(Props, SwitchDelay, SwitchPeriod); }

// ---- what lies on it ----

void BattlerHubCollectible::OnStart() {
    if (auto* collider = Owner().Get<Collider>()) {
        collider->Entered().Subscribe(UntilDestroyed(), [this] { Message::Publish(BattlerHubNosCollected{this}); });
    }
}

void BattlerHubCollectible::Collect() {
    if (!look) return;
    // Hides the look and not the owner, which carries this behaviour and the collider.
    look->SetActive(false);
    Frame::Get().After(UntilDestroyed(), AwayFor, [this] { look->SetActive(true); });
}

void BattlerHubCollectible::Describe(Fields& fields) { FIELDS(look); }

void BattlerHubBehaviour::OnStart() {
    Message::Receive<BattlerHubNosCollected>().Subscribe(
        UntilDestroyed(), [this](const BattlerHubNosCollected& message) { OnCollected(*message.Collectible); });
    const BattlerMode* campaign = BattlerMode::Get();
    const auto* offline = campaign ? campaign->GetEntity().GetExistingController<BattlerOfflineController>() : nullptr;
    // The gatherer's collider follows the income: while the player earns nothing it is off and
    // picks nothing up.
    if (offline)
        offline->Active().Subscribe(UntilDestroyed(),
                                    [this](bool isActive) { gathererCollider->SetEnabled(isActive); });
}

void BattlerHubBehaviour::ShowLand() {
    const BattlerMode& campaign = *BattlerMode::Get();
    std::string boss;
    // Looks ahead from the current battle to the first one with a named boss. If battles 3 and 4
    // have none and 5 does, the land of 5 is shown already at 3.
    for (int index = campaign.Index(); index <= campaign.LastBattleIndex() && boss.empty(); ++index) {
        for (const BattleUnit& enemy : campaign.GetBattle(index).enemies) {
            if (enemy.isBoss && enemy.config) boss = enemy.config->Name();
        }
    }
    for (const auto& [owner, land] : lands) land->SetActive(owner == boss);
}

// Turns the pixel into a point in the world, at depth along the camera's ray; it isn't updated
// when the camera moves later.
void BattlerHubBehaviour::SetTargetPosition(Vector2 pixel) { targetPosition = camera->ScreenRay(pixel).At(depth); }

void BattlerHubBehaviour::OnCollected(BattlerHubCollectible& collectible) {
    const BattlerMode* campaign = BattlerMode::Get();
    const auto* offline = campaign ? campaign->GetEntity().GetExistingController<BattlerOfflineController>() : nullptr;
    // Leaves the collectible lying there when the income is full or nothing could fly.
    if (!offline || offline->IsFull() || !projectileTemplate) return;
    const Vector3 from = collectible.Owner().Position();
    collectible.Collect();
    SceneObject& projectile =
        projectileTemplate->Instantiate(&Owner(), [from](SceneObject& made) { made.SetPosition(from); });
    // The message goes out on arrival, before the projectile is destroyed. The handle is captured
    // since the object must outlive the tween only by that step.
    MoveTo(&projectile, targetPosition, movetime)
        .OnComplete([projectile = Handle(&projectile)] {
            Message::Publish(OnNitraCollected{});
            Destroy(projectile);
        })
        .Play(UntilDestroyed());
}

void BattlerHubBehaviour::Describe(Fields& fields) {
    FIELDS(gathererCollider, projectileTemplate, camera, depth, movetime, lands);
}

}  // namespace dawn
