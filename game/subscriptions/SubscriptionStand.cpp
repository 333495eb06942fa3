/*
 * Puts a seller of one-time subscriptions into the city and a sign over him. The stand waits for
 * the game to be in session, and then shows its marker, its model and its tappable part once, if
 * the service has something to offer. A tap goes to the service, which claims or opens the screen.
 * The sign follows the same service by itself and changes its picture whenever the subscription or
 * the daily reward changes.
 */
#include "game/subscriptions/SubscriptionStand.h"

#include "framework/input/Clicks.h"
#include "framework/session/IGameInstance.h"
#include "framework/ui/GiveWay.h"
#include "game/effects/EffectsDatabase.h"
#include "game/modules/ModuleBehaviour.h"
#include "game/subscriptions/OneTimeSubscriptions.h"

namespace dawn {

void OneTimeSubscriptionBehaviour::OnWake() {
    marker = CanvasEffectInstance(EffectsDatabase::Get().oneTimeSubscriptionInfo, &Owner());
    if (auto* game = ServicesRegistry::Get<IGameInstance>()) {
        game->OnSessionState(SessionState::InGame, true).Subscribe(UntilDestroyed(), [this] { Activate(); });
    }
}

void OneTimeSubscriptionBehaviour::Activate() {
    const auto* service = OneTimeSubscriptionService::Get();
    // A try that fails here leaves `activated` false, so the next InGame state may try again. Once
    // it has succeeded, further states add no second stand or click handler.
    if (activated || !service || !service->IsMechanicAvailable() || !service->AvailableConfig().Get()) return;
    activated = true;
    marker.Show();
    if (stand) stand->Instantiate(&Owner());
    MakeSolid(Owner(), size);
    OnClickWithinThresholdAsObservable(&Owner(), 0.02f).Subscribe(UntilDestroyed(), [] {
        GiveWay();
        OneTimeSubscriptionService::Get()->ClaimOrShowScreen();
    });
}

void OneTimeSubscriptionBehaviour::Describe(Fields& fields) { FIELDS(stand, size); }

void OneTimeSubscriptionsEffectHandler::OnPlay(const IContext&) {
    // Ends the subscription of an earlier play, so that a sign played again does not listen twice.
    playing.Renew();
    const auto* service = OneTimeSubscriptionService::Get();
    if (!service) return;
    // Either change recomputes the picture from both values, so the streams need to carry no more
    // than the fact of a change.
    Merge(service->IsSubscriptionActive().Stream().AsUnit(), service->IsDailyRewardAvailable().Stream().AsUnit())
        .Subscribe(playing, [this, service] {
            icon->sprite = pictures.at(!service->IsSubscriptionActive()    ? 0
                                       : service->IsDailyRewardAvailable() ? 1
                                                                           : 2);
        });
}

void OneTimeSubscriptionsEffectHandler::Describe(Fields& fields) {
    FIELDS(icon);
    // OnPlay picks index 0, 1 or 2 with at(), which throws on a shorter list.
    FIELD(pictures, AtLeast(3));
}

void RegisterSubscriptionStand(Types& types) {
    types.Add<OneTimeSubscriptionBehaviour>();
    types.Add<OneTimeSubscriptionsEffectHandler>();
}

}  // namespace dawn
