/*
 * Connects the framework's store with this game. The store asks the implementation below whether
 * purchases can be processed, and reports results to it; these become messages, which
 * TellThePlayer shows as notifications, while steps of a purchase go to analytics. InitInApps sets
 * this up once at start-up: first the listeners, then the store, then the session events that
 * drive it. AskToBuy and GrantPurchased stand beside that path, for the question before a payment
 * and the goods after it.
 */
#include "game/purchases/GamePurchases.h"

#include "engine/base/Log.h"
#include "engine/frame/Frame.h"
#include "engine/services/Attribution.h"
#include "engine/services/Outside.h"
#include "engine/text/Format.h"
#include "framework/core/MessageService.h"
#include "framework/localization/Tokens.h"
#include "framework/purchases/PurchaseButton.h"
#include "framework/session/GameStatusBuilder.h"
#include "framework/session/IGameCycle.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/popups/Confirmation.h"
#include "framework/ui/popups/Notifications.h"
#include "game/account/GameInstanceController.h"
#include "game/analytics/AnalyticsBindings.h"
#include "game/analytics/AnalyticsService.h"
#include "game/cards/interface/HeroScreenIds.h"
#include "game/chests/ChestScreenIds.h"
#include "game/purchases/DayTimer.h"
#include "game/purchases/PurchaseConfigs.h"
#include "game/purchases/PurchaseStatistics.h"

namespace dawn {

namespace {

class VarnhollowInAppCycleGameImplementation : public IInAppCycleGameImplementation {
public:
    // The controller is tested first, so without a game the answer is false and the session is not
    // looked at. The store's own condition is evaluated while the result is built.
    bool IsPurchaseProcessingAvailable() const override {
        return GameInstanceController::Get() && GameStatusBuilder()
                                                    .In(SessionState::WelcomeBack | SessionState::InGame)
                                                    .IgnoreUiManager()
                                                    .AddCondition([] { return InAppStore::Get()->IsActivated(); })
                                                    .BuildAsResult();
    }
    // Needs a running game: the controller is used without a check, unlike in
    // IsPurchaseProcessingAvailable.
    InAppsStatusComponent& GetStatus() const override {
        return GameInstanceController::Get()->GetEntity().GetOrAddComponent<InAppsStatusComponent>();
    }
    bool SaveGame() override { return Cycle().TrySaveNow(); }

    // The payment may take longer than an absence after which the game begins anew.
    void OnPurchaseInitiated() override { Cycle().DontLoadOnFocus(); }
    void OnPurchaseCantBeInitiated(InitiatePurchaseFailureReason reason) override {
        Message::Publish(InAppPurchaseErrorMessage{reason});
    }
    void OnPurchaseFailed(PurchaseFailure reason) override { Message::Publish(AnyInAppPurchaseFailed{reason}); }
    void OnPurchaseCompleted() override { Message::Publish(AnyInAppPurchaseCompleted{}); }
    void OnPurchasesRestored(bool) override { Message::Publish(InAppPurchasesRestoredMessage{}); }
    void OnStoreInitializationFailed(StoreFailure reason, const std::string& message) override {
        Message::Publish(FirstAnalyticsEvent(
            "in_app_store",
            {{"context", "initialization_failed"}, {"additional_context", NameOf(reason)}, {"message", message}}));
    }

    void Log(const PurchaseStep& step) override {
        Message::Publish(FirstAnalyticsEvent("in_app_purchase", {{"product_id", step.productId},
                                                                 {"product_alias", step.productId},
                                                                 {"context", step.context},
                                                                 {"additional_context", step.additionalContext},
                                                                 {"offer_context", step.offerContext},
                                                                 {"message", step.message}}));
        // Every step reaches analytics, but just those that carry a product count as income. For
        // them the message below leads to PurchaseCompletedHandler, which records the price and
        // currency once more as in_app_completed.
        if (!step.product) return;
        Message::Publish(InAppValidatedMessage{step.productId, step.offerContext,
                                               static_cast<float>(step.product->price), step.product->currencyCode});
        // The revenue is sent as text with two decimals, so a price of 4.9 becomes "4.90".
        Outside::Get().attribution.Send("af_purchase", {{"af_revenue", Format("{0:0.00}", step.product->price)},
                                                        {"af_currency", step.product->currencyCode}});
    }

private:
    static IGameCycle& Cycle() { return *ServicesRegistry::Get<IGameCycle>(); }
};

// Works through its registration in RegisterGamePurchases; nothing here calls it directly.
struct PurchaseCompletedHandler : AnalyticsMessageHandler<InAppValidatedMessage> {
    void InnerHandle(const InAppValidatedMessage& paid) const override {
        Message::Publish(AnalyticsEvent("in_app_completed", {{"product_id", paid.productId},
                                                             {"offer_context", paid.offerContext},
                                                             {"price", paid.price},
                                                             {"currency", paid.currency}}));
    }
};

}  // namespace

// Its subscriptions last until the program ends, so it must run only once. A second call would
// show each notification twice.
static void TellThePlayer() {
    auto say = [](const char* key) { return LocalizableText{key}.Localize(); };
    Lifetime& forever = Lifetime::Forever();
    // A hero, or what comes out of a chest, says it better.
    Message::Receive<AnyInAppPurchaseCompleted>().Subscribe(forever, [say] {
        // The check waits three frames, so that a chest or hero screen opened by the purchase has
        // time to appear. Checked at once, it could miss the screen and show the notification on
        // top.
        Frame::Get().AfterFrames(Lifetime::Forever(), 3, [say] {
            const UiManager& ui = UiManager::Get();
            if (!ui.IsShowing(Screens::ChestOpenScreen) && !ui.IsShowing(Screens::NewHeroStatePanel))
                ShowSuccess(say("{purchase.completed}"));
        });
    });
    Message::Receive<AnyInAppPurchaseFailed>().Subscribe(forever, [say] { ShowError(say("{purchase.failed}")); });
    Message::Receive<InAppPurchasesRestoredMessage>().Subscribe(forever,
                                                                [say] { ShowSuccess(say("{purchase.restored}")); });
    Message::Receive<InAppPurchaseErrorMessage>().Subscribe(forever, [say](const InAppPurchaseErrorMessage& error) {
        // Every reason other than GameNotReadyForProcessing gets the text about the store.
        const bool isGame = error.reason == InitiatePurchaseFailureReason::GameNotReadyForProcessing;
        ShowWarning(say(isGame ? "{purchase.gameNotReady}" : "{purchase.storeNotReady}"));
    });
}

StackState InitInApps() {
    return [] {
        // Listeners come before the store is activated, so that a result reported during
        // activation still finds them. None of this happens until start-up runs the returned step.
        TellThePlayer();
        auto& game = Frame::Get().Own<VarnhollowInAppCycleGameImplementation>();
        auto& store = Frame::Get().Own<InAppStore>();
        store.Activate(game);
        auto& cycle = *ServicesRegistry::Get<IGameCycle>();
        // The store is captured by reference in subscriptions that do not end. That holds because
        // the Frame owns it, not this function. IGameCycle must already be registered, as the
        // pointer is used without a check.
        cycle.OnSessionStart().Subscribe(Lifetime::Forever(), [&store] { store.OnGameLoaded(); });
        // Subscriptions may have ended meanwhile.
        cycle.OnApplicationReturn().Subscribe(Lifetime::Forever(), [&store] { store.ResolveSubscriptions(); });
    };
}

void AskToBuy(const StoreProductPtr& product, Callback<void(bool isBought)> answer) {
    StylizableConfirmationContext question;
    question.title.key = "{purchase.ask}";
    question.description.key = "{purchase.ask.about}";
    question.cancelText.key = "{purchase.ask.no}";
    question.confirmText.key = "{ui.buy}";
    // What it is for may have ended while he thought about it.
    const InAppPurchaseConfig* purchase = InAppStore::Get()->FindProduct(product->definition.id);
    // Brings is asked when the player confirms, not when the question opens, so an offer that ran
    // out in between answers false. A product without a config has nothing to ask and counts as
    // bought. Declining answers false without that check.
    question.Show([answer, purchase] { answer(!purchase || purchase->Brings().OrSayWhyNot()); },
                  [answer] { answer(false); }, {}, {Tokens::Amount(GetLocalizedPrice(product.get()))});
}

void GrantPurchased(const std::vector<RewardInfo>& rewards, const CurrencyAddContext& context) {
    for (const RewardInfo& info : rewards) {
        // Each reward has a guard of its own. If the second of three fails in Claim, its
        // OnAfterClaimed is skipped, but the third is still created and claimed.
        Guarded("purchase", [&] {
            const std::shared_ptr<IReward> reward = info.CreateReward();
            reward->Claim(context);
            reward->OnAfterClaimed();
        });
    }
}

void RegisterGamePurchases(Types& types) {
    RegisterPurchaseConfigs(types);
    RegisterPurchaseStatistics(types);
    RegisterDayTimer(types);
    types.Add<PurchaseCompletedHandler>();
}

}  // namespace dawn
