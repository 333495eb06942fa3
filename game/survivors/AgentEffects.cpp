/*
 * Draws the signs over people, goods and houses: rising amounts, pictures of needs, bars that
 * fill, and water bubbles to tap. The free functions start effects and put what they show into a
 * Context; the handlers read it back in OnPlay and keep their sign up to date until OnRelease.
 * Both water bubbles share one base that moves them in and out, while the derived class decides
 * when they show and what a tap does. Handlers are used again, so OnPlay resets what the last
 * showing left behind. RegisterAgentEffects makes the classes known by type.
 */
#include "game/survivors/AgentEffects.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/base/Fields.h"
#include "engine/base/Types.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Controls.h"
#include "engine/motion/SceneTweens.h"
#include "framework/audio/AudioService.h"
#include "framework/input/InputController.h"
#include "framework/presentation/TweenConstructor.h"
#include "framework/scenarios/StoryScreenIds.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/popups/Notifications.h"
#include "game/effects/EffectsDatabase.h"
#include "game/modules/LivingModule.h"
#include "game/modules/ModuleBehaviour.h"
#include "game/modules/ModuleScreenIds.h"
#include "game/modules/StorageModules.h"
#include "game/modules/WhatIsLeft.h"
#include "game/quests/StoryTutorials.h"
#include "game/survivors/AgentsController.h"
#include "game/survivors/Hydration.h"
#include "game/survivors/VirodaAgent.h"
#include "game/ui/PriceButton.h"

namespace dawn {

// Rounds an amount, as tenths only tell something below one.
static BigNumber Readable(BigNumber amount) {
    // 12.4 becomes 12, while 0.3 stays 0.3 and does not turn into 0. An amount of a higher grade
    // passes unchanged, since its base alone is not the whole number.
    return amount.grade == 0 && amount >= 1 ? BigNumber(std::round(amount.base)) : amount;
}

void ShowReceivedResource(Lifetime& life, EffectTarget place, const SingleCurrencyInstance& received, float delay) {
    if (received.amount <= 0) return;  // the store is full
    // The lambda copies place and amount, because it runs after the delay, when the caller's
    // references may be gone.
    Frame::Get().After(life, delay, [place, received] {
        EffectsDatabase::Get().resourceReceived.Show(place,
                                                     Context()
                                                         .Add(ContextProperty::BigNumber, Readable(received.amount))
                                                         .Add(ContextProperty::SpriteSource, Icon(received.type)));
    });
}

void ShowReceivedStat(Lifetime& life, EffectTarget place, const StatAmount& received, float delay) {
    // The limit is higher than for resources: 0.4 of a resource is still shown, 0.4 of a need is
    // not.
    if (received.amount < 1) return;  // nobody feels that
    Frame::Get().After(life, delay, [place, received] {
        const StatSkin& skin = StatSkins::Of(received.type);
        EffectsDatabase::Get().statReceived.Show(place, Context()
                                                            .Add(ContextProperty::BigNumber, Readable(received.amount))
                                                            .Add(ContextProperty::Color, skin.color)
                                                            .Add(ContextProperty::SpriteSource, skin.Icon()));
    });
}

std::vector<CanvasEffectInstance> ShowStatChanges(VirodaAgentController& agent, const std::vector<StatAmount>& needs,
                                                  float seconds) {
    std::vector<CanvasEffectInstance> shown;
    for (const StatAmount& need : needs) {
        if (need.amount <= 0) continue;
        // The value is read now, before the need is met, so the bar starts where the agent stands.
        // The end is not limited here: 90 with 25 more gives 115, and the handler cuts that off
        // when it fills the bar.
        const float from = agent.Stat(need.type).Value();
        CanvasEffectInstance effect(EffectsDatabase::Get().agentStatChangeInfo, agent.GameObject());
        effect.Show(Context()
                        .Add(ContextProperty::StatChange, StatChangeInfo{need.type, from, from + need.amount.AsFloat()})
                        .Add(ContextProperty::Duration, seconds));
        shown.push_back(effect);
    }
    return shown;
}

namespace {

// ---- needs ----

struct StatPlace {
    StatType type = StatType::Temperature;
    Vector3 positionOffset;
    void Describe(Fields& fields) { FIELDS(type, positionOffset); }
};

// Shows the picture of a need, which has its place beside those of the others.
class AgentComplaintEffectHandler : public VisualEffectHandler {
public:
    Handle<Image> icon;
    std::vector<StatPlace> offsets;

    void OnPlay(const IContext& context) override { Show(context.Get<StatType>(), true); }
    void Describe(Fields& fields) override {
        VisualEffectHandler::Describe(fields);
        FIELDS(icon, offsets);
    }

protected:
    void OnWake() override {
        // Remembers the offset from the template once. Show adds to this one and not to the
        // current offset, or the picture would wander further with each use.
        if (auto* effect = Owner().Get<CanvasEffect>()) designed = effect->offset;
    }
    void Show(StatType type, bool isLow) {
        if (icon) iconLoader.image = icon.Get();
        iconLoader.LoadImmediate(StatSkins::Of(type, isLow).Icon());
        // A need without an entry in offsets sits at the designed place.
        const auto place = std::ranges::find(offsets, type, &StatPlace::type);
        auto* effect = Owner().Get<CanvasEffect>();
        if (effect) effect->offset = designed + (place == offsets.end() ? Vector3() : place->positionOffset);
    }

private:
    SpriteLoader iconLoader;
    Vector3 designed;
};

// Borrows the picture and its place from the complaint, but replaces OnPlay, since its context
// brings a StatChangeInfo and not a bare StatType. The bar then follows game time.
class AgentStatChangeEffectHandler : public AgentComplaintEffectHandler, public IUpdated {
public:
    Handle<Image> progressImage;

    void OnPlay(const IContext& context) override {
        change = context.Get<StatChangeInfo>(ContextProperty::StatChange);
        duration = context.Get<float>(ContextProperty::Duration);
        started = Frame::Get().GameTime();
        Show(change.type, false);
        if (progressImage) progressImage->color = StatSkins::Of(change.type).color;
        // Sets the bar at once, so that no frame shows the fill of the last use.
        Update();
    }
    void Update() override {
        const auto elapsed = static_cast<float>(Frame::Get().GameTime() - started);
        // Without a duration the bar stands at its end from the start, which also avoids dividing
        // by zero.
        const float share = duration > 0 ? Clamp01(elapsed / duration) : 1;
        // The needs count to 100 and the fill to 1. From 90 to 115, the bar is full at a share of
        // 0.4 and stays so for the rest.
        if (progressImage) progressImage->fill = Clamp01(Lerp(change.from, change.to, share) / 100);
    }
    void Describe(Fields& fields) override {
        AgentComplaintEffectHandler::Describe(fields);
        FIELDS(progressImage);
    }

private:
    StatChangeInfo change;
    float duration = 0;
    double started = 0;
};

// ---- water ----

// A bubble that says how much somebody would drink, and lets the player give it to him. It counts down when he does.
class HydrationBubble : public VisualEffectHandler {
public:
    Handle<Button> button;
    Handle<Label> text;
    Color enoughWaterColor = Color::White(), notEnoughWaterColor = Color::Hex(0xF8603D);
    AudioClipPlayback waterSound;
    TweenConstructor drinking;  // of so much water, before it goes

    // Starts hidden at scale zero. The flags are cleared by hand, because a release in the middle
    // of a tween drops its completion, and isInProgress would stay true.
    void OnPlay(const IContext&) override {
        playing.Renew();
        moving.Renew();
        isInProgress = isVisible = false;
        button->Owner().SetLocalScale({});
        button->Clicks().Subscribe(playing, [this] {
            // A tap counts only while the bubble stands still, so a second tap during the way out
            // does not pay twice.
            if (isVisible && !isInProgress) OnClick();
        });
    }
    void OnRelease() override {
        playing.Renew();
        moving.Renew();
    }
    void Describe(Fields& fields) override {
        VisualEffectHandler::Describe(fields);
        FIELD(button, Required());
        FIELD(text, Required());
        FIELDS(enoughWaterColor, notEnoughWaterColor, waterSound, drinking);
    }

protected:
    virtual void OnClick() = 0;
    virtual void OnMoved() {}

    bool IsInProgress() const { return isInProgress; }
    // May be called again while the bubble is visible: text and colour follow the new volume, but
    // only the step from hidden to visible starts a tween.
    void Show(BigNumber volume) {
        const auto* water = WaterModuleController::Current();
        text->SetText("-" + volume.ToString());  // it costs the town so much
        text->color = water && water->Stored() >= volume ? enoughWaterColor : notEnoughWaterColor;
        if (!std::exchange(isVisible, true)) Play(ScaleTo(&button->Owner(), 1, 0.3f).SetEase(Ease::OutBack));
    }
    // Does nothing when already hidden. With an amount drunk, the countdown plays first and the
    // shrinking waits for its whole duration; with 0 the bubble shrinks at once.
    void Hide(BigNumber drunk = 0) {
        if (!std::exchange(isVisible, false)) return;
        Tween leaving = ScaleTo(&button->Owner(), 0, 0.25f);
        if (drunk > 0) {
            const Context volume = Context().Add(ContextProperty::BigNumber, drunk);
            drinking.GetBrandNewTween(&volume).Play(moving);
            leaving.SetDelay(drinking.TotalDuration());
        }
        Play(leaving);
    }

    // Holds the subscriptions of one showing. Derived classes add theirs here, and these end with
    // the next OnPlay or OnRelease.
    Lifetime playing;

private:
    void Play(Tween tween) {
        isInProgress = true;
        tween.OnComplete([this] {
            // The flag must fall before OnMoved, as the dormitory's UpdateStatus returns early
            // while it is set and would miss what changed meanwhile.
            isInProgress = false;
            OnMoved();
        });
        tween.Play(moving);
    }
    bool isInProgress = false, isVisible = false;
    Lifetime moving;
};

// Hides what the townspeople say, need and bring while somebody talks to the player.
class QuietInTalks : public Behaviour, public ILateUpdated {
    void LateUpdate() override {
        // Asked anew in each frame, so nothing has to be undone when the talk ends. The group is
        // made transparent and deaf to taps instead of being switched off, so what is in it keeps
        // running.
        const bool isQuiet = UiManager::Get().IsShowing(Screens::Dialogue);
        CanvasGroup& group = Owner().GetOrAdd<CanvasGroup>();
        group.alpha = isQuiet ? 0 : 1;
        group.interactable = group.blocksTaps = !isQuiet;
    }
};

// Whether the player has just arrived, and learns one thing after the other: the first water is for the generator.
bool IsTakingFirstSteps() {
    // Without a Tutorial service nobody is taking first steps. A scenario that still runs but
    // counts as completed does not hold the bubbles back.
    const auto* tutorial = ServicesRegistry::Get<Tutorial>();
    return tutorial && std::ranges::any_of(std::array{Tutorials::C1_Main, Tutorials::C1_End}, [tutorial](auto steps) {
               return tutorial->IsScenarioRunning(steps) && !tutorial->IsCompleted(steps);
           });
}

// The bubble over a dormitory, for all who live there.
class DormHydrationEffectHandler : public HydrationBubble {
public:
    WorldEffectInfo dormParticles;  // over the house, when all in it drink

    void Describe(Fields& fields) override {
        HydrationBubble::Describe(fields);
        FIELDS(dormParticles);
    }
    void OnPlay(const IContext& context) override {
        // The base comes first: it renews the lifetime that the subscriptions below hang on.
        HydrationBubble::OnPlay(context);
        dorm = context.Get<LivingModuleController>();
        if (!dorm || !HydrationMechanic::Current()) return;
        const auto update = [this] { UpdateStatus(); };
        dorm->Occupants().CountStream().Subscribe(playing, [this, update] {
            // Drops the subscriptions to the former occupants before following the present ones.
            // Otherwise those who stay would be followed twice, and those who moved out would
            // still count.
            occupants.Renew();
            for (const auto& each : dorm->Occupants()) {
                VirodaAgentController::Of(*each).Hydration().HydrationStatus().Changes().Subscribe(occupants, update);
            }
            UpdateStatus();
        });
        // These are the other things UpdateStatus depends on: open screens, the water in store,
        // whether the house is built, and the first tutorials.
        Merge(UiManager::Get().OnAfterShow().AsUnit(), UiManager::Get().OnAfterHide().AsUnit(),
              WaterModuleController::Current()->ResourceChanged(), dorm->Level().Changes().AsUnit(),
              Message::Receive<ScenarioCompletedMessage>().AsUnit())
            .Subscribe(playing, update);
        // The bubble leaves on this message and not in OnClick, so it goes whoever made the house
        // drink. The message reaches the bubbles of all houses, hence the comparison.
        Message::Receive<DormHydrationMessage>().Subscribe(playing, [this](const DormHydrationMessage& message) {
            if (message.dorm != dorm.Get()) return;
            if (dorm->InScene()) dormParticles.Show(dorm->InScene()->FocusPosition());
            Hide(Required());
        });
    }
    void OnRelease() override {
        HydrationBubble::OnRelease();
        occupants.Renew();
    }

private:
    // Gives 0 when there is no mechanic, no dormitory or no finished house, and UpdateStatus hides
    // the bubble for 0.
    BigNumber Required() const {
        const auto* hydration = HydrationMechanic::Current();
        return hydration && dorm && dorm->IsBuilt() ? hydration->GetPossibleDrinkVolume(*dorm) : BigNumber(0);
    }
    void UpdateStatus() {
        // A running tween is not disturbed; OnMoved calls this again once it is over.
        if (IsInProgress()) return;
        const BigNumber volume = Required();
        if (volume > 0 && !UiManager::Get().IsShowing(Screens::ModuleScreen_Built) && !IsTakingFirstSteps())
            Show(volume);
        else Hide();
    }
    void OnMoved() override { UpdateStatus(); }
    void OnClick() override {
        auto* hydration = HydrationMechanic::Current();
        if (!hydration || !dorm) return;
        // Worked out before anybody drinks, because Required gives another volume afterwards.
        const std::string left = WhatIsLeftAfter(SingleCurrencyInstance{Currency::Water, Required()});
        if (!hydration->TryHydrateAll(*dorm, HydrationPlacement::DormBubble))
            return Message::Publish(NotEnoughResourceMessage{Currency::Water, Required()});
        waterSound.Play();
        if (!left.empty()) ShowNotification(Icon(Currency::Water), left);  // the generator drinks, too
    }

    Handle<LivingModuleController> dorm;
    Lifetime occupants;
};

// The bubble over somebody who is tired, for him alone. A tutorial lets the player tap it, too.
class AgentTiredEffectHandler : public HydrationBubble {
public:
    void OnPlay(const IContext& context) override {
        HydrationBubble::OnPlay(context);
        agent = context.Get<VirodaAgentController>();
        isAnswered = false;
        // Must be matched by RemoveAllowed in OnRelease, or the owner would stay tappable after
        // the bubble is gone.
        if (auto* input = ServicesRegistry::Get<InputController>()) input->AddAllowed(&Owner());
        if (agent && HydrationMechanic::Current()) Show(Volume());
    }
    void OnRelease() override {
        HydrationBubble::OnRelease();
        if (auto* input = ServicesRegistry::Get<InputController>()) input->RemoveAllowed(&Owner());
        agent = nullptr;
    }

private:
    // Follows both pointers unchecked, so callers make sure of the agent and the mechanic first.
    BigNumber Volume() const { return HydrationMechanic::Current()->GetPossibleDrinkVolume(agent->Hydration()); }
    void OnClick() override {
        auto* hydration = HydrationMechanic::Current();
        if (!hydration || !agent) return;
        // Set before Hide, so that OnMoved can tell the end of the way out from the end of the way
        // in, which calls it as well.
        isAnswered = true;
        // Volume is taken before the agent drinks, so the countdown shows what he is about to get.
        Hide(Volume());
        if (hydration->TryHydrate(*agent, HydrationPlacement::SurvivorBubble)) waterSound.Play();
    }
    void OnMoved() override {
        // The tired state ends only when the bubble has gone, not at the tap, so the countdown can
        // play to its end.
        if (agent && isAnswered) agent->ToggleTired(-1);
    }

    Handle<VirodaAgentController> agent;
    bool isAnswered = false;
};

}  // namespace

void RegisterAgentEffects(Types& types) {
    types.Add<AgentComplaintEffectHandler>();
    types.Add<AgentStatChangeEffectHandler>();
    types.Add<DormHydrationEffectHandler>();
    types.Add<AgentTiredEffectHandler>();
    types.Add<QuietInTalks>();
}

}  // namespace dawn
