/*
 * Shows signs, messages and the map to the player, resets the camera's zoom, hands out rewards and
 * offers, and reports tutorial progress. Content fills the fields listed in Describe; instant
 * steps do their work in one call, while the message, zoom and truck steps replace their state,
 * push further ones or complete later. The module sign is shared between two steps through the
 * scenario's UI element: one stores it there, the other finds and destroys it. Where an optional
 * controller or target is missing, the steps mostly do nothing and let the scenario go on.
 */
#include "engine/frame/Frame.h"
#include "framework/camera/CameraController.h"
#include "framework/core/MessageRouting.h"
#include "framework/presentation/Effects.h"
#include "framework/scenarios/GiftStep.h"
#include "framework/scenarios/InputObjects.h"
#include "framework/scenarios/StoryScreenIds.h"
#include "framework/scenarios/TutorialObjects.h"
#include "framework/time/ServerTimeController.h"
#include "framework/ui/UiStates.h"
#include "game/analytics/AnalyticsService.h"
#include "game/city/CameraPerfectZoom.h"
#include "game/city/CenterController.h"
#include "game/city/CityScreenIds.h"
#include "game/city/MapScreenMode.h"
#include "game/modules/Module.h"
#include "game/modules/ModuleBehaviour.h"
#include "game/modules/Places.h"
#include "game/offers/AdsOffers.h"
#include "game/offers/Offers.h"
#include "game/resources/CurrencyProviders.h"
#include "game/rewards/RewardInfo.h"
#include "game/scenarios/GameScenarios.h"
#include "game/truck/TravelTruck.h"

// Steps that show something to the player, give him something or begin an offer. Only content names them.
namespace dawn {

namespace {

// ---- words and pictures ----

// Shows a sign over a module, until another step hides it.
struct ShowModuleHintStep : InstantStep {
    RefContext module = Places::Module_Main;
    // Content chooses the look, but Do overwrites the position mode and the release strategy.
    CanvasEffectInfo effect;
    LocalizableText message;

    // The scenario keeps the sign as its UI element.
    struct Hint : Behaviour {
        CanvasEffectInstance effect;
        // Hiding hangs on the destruction of this behaviour, so the sign goes whether the hiding
        // step, a cut scenario or the end of the module's object removes it.
        void OnDestroy() override { effect.Hide(); }
    };

    void Describe(Fields& fields) override { FIELDS(module, effect, message); }
    void Do(IStackStateMachine& machine) override {
        // Needs a current center. A module that isn't found or isn't in the scene gets no sign,
        // and the scenario goes on.
        const ModuleController* found = ICenter::Current()->FindModule(module);
        if (!found || !found->InScene()) return;
        auto& hint = found->InScene()->Owner().Add<Hint>();
        // Set before the instance is made from the effect: the sign has to stay with the module
        // and wait for an explicit Hide.
        effect.positionMode = PositionMode::SnapToTarget;
        effect.releaseStrategy = ReleaseStrategy::Manual;
        hint.effect = CanvasEffectInstance(effect, &found->InScene()->Owner());
        hint.effect.Show(Context().Add(ContextProperty::Text, message.Localize()));
        // Keeps a handle and not a bare pointer, because HideModuleHintStep may have destroyed the
        // sign long before this runs.
        WhenCutShort(machine, [hint = Handle(&hint)] { Destroy(hint.Get()); });
        // This is where HideModuleHintStep looks for the sign; without it, that step would find
        // nothing to remove.
        SetContextUiElement(machine, &hint);
    }
};
struct HideModuleHintStep : InstantStep {
    void Do(IStackStateMachine& machine) override {
        // The cast leaves any other kind of UI element alone, so the step does nothing if no
        // module sign is kept.
        if (auto* hint = As<ShowModuleHintStep::Hint>(ContextUiElement(machine))) Destroy(hint);
    }
};

struct ShowMessageStep : ScenarioStep {
    LocalizableText message;

    void Describe(Fields& fields) override { FIELD(message, Required()); }
    void PerformState(IStackStateMachine& machine) override {
        WhenCutShort(machine, [] { UiManager::Get().HideUiElement(Screens::TutorialMessageScreen); });
        // Hands over to the state that shows the screen, so completion comes from there and not
        // from this step.
        machine.ReplaceState(ShowUiElements(Screens::TutorialMessageScreen, message));
    }
};

struct ShowIntroMapScreenStep : InstantStep {
    void Do(IStackStateMachine&) override {
        UiManager::Get().ShowUiElement(Screens::MapScreen, MapScreenMode::IntroAnimation);
    }
};

// Moves the camera back to the zoom that the player has chosen.
struct RestorePerfectZoomStep : ScenarioStep {
    float resetTime = 0.5f;
    // Has an effect only if the zoom can start right away. While a window holds the camera, the
    // step completes immediately even with true.
    bool waitForComplete = false;

    void Describe(Fields& fields) override {
        FIELD(resetTime, AtLeast(0));
        FIELDS(waitForComplete);
    }
    void PerformState(IStackStateMachine& machine) override {
        auto* zoom = CameraPerfectZoomBehaviour::Get();
        if (!zoom || !ICenter::Current()) return machine.StateCompleted(*this);
        if (UiManager::Get().LockedOrPreparing()) {
            // A window has the camera now, and would leave it where the story had it.
            UiManager::Get().OnNotLockedOrPreparing().First().Subscribe(
                zoom->UntilDestroyed(), [zoom, city = ICenter::Current(), time = resetTime] {
                    // The window may have closed in another city; the reset meant for the earlier
                    // one is then dropped.
                    if (ICenter::Current() == city) zoom->ResetToDefault(time);
                });
            return machine.StateCompleted(*this);
        }
        const Tween tween = zoom->ResetToDefault(resetTime);
        // Without waiting, the tween runs on by itself and isn't killed when the step ends.
        if (!waitForComplete) return machine.StateCompleted(*this);
        // The flag it is given is ignored, so a tween that was broken off completes the step as
        // well, unless the step has been cancelled before.
        tween.WhenOver([this, &machine, here = CancellationToken(running)](bool) {
            if (!here.IsCancelled()) machine.StateCompleted(*this);
        });
        // Ties the tween to the step while it waits: a cut scenario stops the camera's way back
        // too.
        running.Add(Subscription([tween] { tween.Kill(); }));
    }
};

struct SendMessageStep : InstantStep {
    Handle<Channel> channel;

    void Describe(Fields& fields) override { FIELD(channel, Required()); }
    void Do(IStackStateMachine&) override {
        if (channel) channel->Send(EmptyContextMessage());
    }
};

// Sends a message, for scenarios of events.
struct SendChannelStep : SendMessageStep {};

// ---- offers and gifts ----

struct ActivateInAppOffer : InstantStep {
    Handle<LimitedOfferConfig> config;

    void Describe(Fields& fields) override { FIELD(config, Required()); }
    void Do(IStackStateMachine&) override {
        const auto* offers = InAppsController::Current();
        // The offer is found by the name of its config. If the controller, the config or the offer
        // is missing, nothing starts.
        const auto offer = offers && config ? offers->GetOffer(config->Name()) : nullptr;
        // Starts by the server's time, and the scenario goes on whatever comes of it.
        if (offer) offer->TryStart(ServerTimeController::Now());
    }
};

// Offers water for a video, which is the only kind that can be asked for.
struct GenerateAdOfferStep : InstantStep {
    void Do(IStackStateMachine&) override {
        if (auto* offers = AdsOfferController::Current()) offers->GenerateWaterOffer();
    }
};

struct GrantRewardStep : GiftStep {
    RewardInfo rewardInfo;
    bool silent = false;  // with this, chests don't open

    void Describe(Fields& fields) override {
        FIELD(rewardInfo, Required());
        FIELDS(silent);
    }
    void Give() override {
        // Created anew for each giving. Claiming comes first, and OnAfterClaimed follows on the
        // same object.
        const auto reward = rewardInfo.CreateReward(silent);
        reward->Claim();
        reward->OnAfterClaimed();
    }
};

// Gives the player what he lacks to have at least so much, each time that its scenario comes to it.
struct ValidateResourceAmountStep : InstantStep {
    dawn::Currency currency = Currency::CenterResource1;
    BigNumber amount;
    bool showAnimation = false;

    void Describe(Fields& fields) override { FIELDS(currency, amount, showAnimation); }
    void Do(IStackStateMachine&) override {
        // Dereferenced at once, so content may name only currencies that have a store.
        ICurrencyData& store = *Data(currency);
        // Makes repeating harmless: after a top-up the amount can be spent, so a second pass adds
        // nothing.
        if (store.CanSpend(amount)) return;
        // With 100 wanted and 30 in store, 70 are missing, and the player ends up with 100 and not
        // 130.
        const BigNumber missing = amount - store.Amount();
        // The quiet way adds straight to the store; the other sends the same amount through a
        // reward and its claim.
        if (!showAnimation) return (void)store.Add(missing);
        const auto reward = RewardInfo::AbsoluteResource(currency, missing, false).CreateReward();
        reward->Claim();
        reward->OnAfterClaimed();
    }
};

// ---- the truck ----

// Plays the steps again and again, until the truck has all its levels.
struct UpgradeTruckToMaxLevel : ScenarioStep {
    std::vector<std::shared_ptr<ScenarioStep>> stepsToRepeat;

    void Describe(Fields& fields) override { FIELD(stepsToRepeat, AtLeast(1)); }
    // Each round looks at the truck's level first and pushes the steps only if levels remain. The
    // final level, a missing truck or an empty list ends the repetition. The steps have to bring
    // the truck forward, or it doesn't end.
    void PerformState(IStackStateMachine& machine) override {
        const auto* truck = CenterTravelTruckController::Current();
        if (!truck || truck->IsFinalLevel() || stepsToRepeat.empty()) return machine.StateCompleted(*this);
        // The steps may all end at once.
        Frame::Get().Next(running, [this, &machine] { machine.PushStates(CopiesOf(stepsToRepeat)); });
    }
};

// ---- how far newcomers get ----

#define TUTORIAL_EVENT_TYPES(X) X(Step, 0) X(Start, 1) X(Finish, 2)
// The names are sent as analytics values through NameOf, so renaming an entry changes what is
// reported.
NAMED_ENUM(TutorialEventType, int32_t, TUTORIAL_EVENT_TYPES)

struct TutorialStepAnalyticsMessage : IEverywhereAnalyticsMessage {
    TutorialStepAnalyticsMessage(TutorialEventType type, int step) : type(type), step(step) {}
    std::string Id() const override { return "tutorial_step"; }
    // For step 4, step_number is 4 and tutorial_step is the text 4. Start and Finish leave
    // step_number out and put their name in tutorial_step, so their step value isn't reported.
    void FillInParameters(EventParameters& parameters) const override {
        const bool isStep = type == TutorialEventType::Step;
        parameters.Add("context", NameOf(type));
        if (isStep) parameters.Add("step_number", step);
        parameters.Add("tutorial_step", isStep ? std::to_string(step) : NameOf(type));
    }
    const TutorialEventType type;
    const int step;
};

struct DevToDevTutorialStep : InstantStep {
    TutorialEventType type = TutorialEventType::Step;
    int step = 0;

    void Describe(Fields& fields) override { FIELDS(type, step); }
    void Do(IStackStateMachine&) override {
        // Start becomes -1 and Finish -2, whatever step says; a plain step 7 stays 7. Describe
        // sets no lower bound, so content has to keep its step numbers from 0 upwards, or they
        // collide with these two.
        const int number = type == TutorialEventType::Start ? -1 : type == TutorialEventType::Finish ? -2 : step;
        AnalyticsService::Get().SendTutorialStep(number);
        // The message carries the type and the step as content gave them, not the number derived
        // above.
        Message::Publish(TutorialStepAnalyticsMessage(type, step));
    }
};

}  // namespace

// SendChannelStep is registered beside SendMessageStep although it adds no behaviour, so that
// content can use either name.
void RegisterFeatureSteps(Types& types) {
    types.Add<ShowModuleHintStep>();
    types.Add<HideModuleHintStep>();
    types.Add<ShowMessageStep>();
    types.Add<ShowIntroMapScreenStep>();
    types.Add<RestorePerfectZoomStep>();
    types.Add<SendMessageStep>();
    types.Add<SendChannelStep>();
    types.Add<ActivateInAppOffer>();
    types.Add<GenerateAdOfferStep>();
    types.Add<GrantRewardStep>();
    types.Add<ValidateResourceAmountStep>();
    types.Add<UpgradeTruckToMaxLevel>();
    types.Add<DevToDevTutorialStep>();
}

}  // namespace dawn
