/*
 * Turns the survivors' needs into one mood for the city, and makes that mood visible. A timer
 * averages the needs each second and picks the matching range; a slower one lets a survivor say a
 * line whose triggers have fired. Messages about supplies and the main module make the survivors
 * react one after another, starting with the nearest. SetEntity must come before Load, which reads
 * the settings. Two lifetimes hold it together: one for everything between Load and Unload, and
 * one for the reaction being shown.
 */
#include "game/survivors/Happiness.h"

#include <algorithm>
#include <cmath>

#include "engine/base/CopyFields.h"
#include "engine/base/Fields.h"
#include "engine/camera/Camera.h"
#include "engine/random/Picks.h"
#include "game/effects/EffectsDatabase.h"
#include "game/modules/CanteenModule.h"
#include "game/modules/MainModule.h"
#include "game/modules/ModuleBehaviour.h"
#include "game/modules/ProductionModule.h"
#include "game/modules/StorageModules.h"
#include "game/survivors/AgentsController.h"

namespace dawn {

// ---- settings ----

int HappyRangeData::Percent() const { return static_cast<int>(std::floor(Multiplier * 100)) - 100; }

void HappyRangeData::Describe(Fields& fields) { FIELDS(Id, Min, Multiplier, Icon); }

void HappyReplicaConfig::Describe(Fields& fields) {
    FIELDS(triggers);
    // ShowReplica draws one of the texts, so there has to be one.
    FIELD(texts, AtLeast(1));
    FIELDS(weight, type, module);
}

void HappySettings::Describe(Fields& fields) {
    FIELDS(MaxHappyPercent);
    FIELD(HappyRanges, AtLeast(1));
    FIELDS(RandomReplicaInterval, replicaConfigs, ReactionDelay);
}

// Picks the highest Min that is not above the percent: with 0, 50 and 80, a percent of 60 gives
// the range from 50. The first range is the starting value and is returned when none fits, so it
// has to have the lowest Min. The others may come in any order.
const HappyRangeData& HappySettings::GetHappyRange(float percent) const {
    const HappyRangeData* found = &HappyRanges.front();
    for (const HappyRangeData& range : HappyRanges) {
        if (static_cast<float>(range.Min) <= percent && range.Min >= found->Min) found = &range;
    }
    return *found;
}

// ---- the mood ----

void HappyController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    settings = &e.Settings<HappySettings>();
}

void HappyController::Load(AgentsController& all) {
    agents = &all;
    loaded.Renew();
    // These two stand until some need runs, because UpdateHappy changes nothing without one.
    happyProgress = 1;
    happyData = &settings->HappyRanges.front();
    UpdateHappy();
    ServicesRegistry::Register<HappyController>(loaded, *this);
    ServicesRegistry::Register<IProductionModifier>(loaded, *this);
    Frame::Get().Every(loaded, 1, [this] { UpdateHappy(); });
    Frame::Get().Every(loaded, settings->RandomReplicaInterval, [this] { ShowReplica(); });
    for (const Handle<HappyReplicaConfig>& config : settings->replicaConfigs) {
        if (!config) continue;
        // The trigger callbacks keep a reference to the replica. It is allocated on its own, so
        // its address stays the same while the list grows.
        replicas.push_back(std::make_unique<HappyReplica>(config.Get()));
        WaitForTriggers(*replicas.back());
    }
    FollowSupplies();
}

void HappyController::Unload() {
    // Ends the timers and subscriptions first, since their callbacks refer to the replicas that
    // are freed below.
    loaded.Renew();
    reaction.Renew();
    for (const auto& replica : replicas) {
        for (const auto& trigger : replica->triggers) trigger->Cancel();
    }
    replicas.clear();
}

void HappyController::UpdateHappy() {
    const std::vector<const AgentStatMechanic*> needs = agents->AllStatMechanics();
    if (needs.empty()) return;
    float sum = 0;
    for (const AgentStatMechanic* need : needs) sum += need->AveragePercent();
    // Each need weighs the same, however many survivors complain of it: averages of 0.9 and 0.5
    // give 0.7.
    happyProgress = sum / static_cast<float>(needs.size());
    happyData = &settings->GetHappyRange(CurrentHappyPercent());
}

// ---- what they say ----

void HappyController::WaitForTriggers(HappyReplica& replica) {
    replica.isCandidate = false;
    replica.triggers.clear();
    for (const auto& trigger : replica.config->triggers) {
        if (!trigger) continue;
        auto copy = CopyOf<ScenarioTrigger>(*trigger);
        replica.triggers.push_back(copy);
        // Subscribed before it is enabled, so that a trigger which fires at once is not missed.
        copy->OnTrigger().Subscribe(loaded, [&replica] { replica.isCandidate = true; });
        copy->Enable(&GetEntity());
    }
}

void HappyController::ShowReplica() {
    const auto isThere = [](RefContext context) {
        const ModuleController* module = ICenter::Current() ? ICenter::Current()->FindModule(context) : nullptr;
        return context == RefContext::None || (module && module->IsBuilt());
    };
    // A trigger that gives no passing reason counts as lasting, and a single one of these keeps
    // its replica a candidate.
    const auto hasPassed = [](const auto& trigger) {
        const auto* reason = As<IPassingReason>(trigger.get());
        return reason && !reason->IsStillSo();
    };
    std::vector<HappyReplica*> candidates;
    for (const auto& replica : replicas) {
        // Only when all its reasons are gone does a replica go back to waiting. One whose module
        // is not built yet stays a candidate for a later round.
        if (replica->isCandidate && std::ranges::all_of(replica->triggers, hasPassed)) WaitForTriggers(*replica);
        if (replica->isCandidate && isThere(replica->config->module)) candidates.push_back(replica.get());
    }
    // Weights of 3 and 1 give chances of 75 and 25 percent.
    HappyReplica* said = RandomElementByWeight(candidates, [](HappyReplica* each) { return each->config->weight; });
    // Those that were not drawn start over as well, so old reasons don't pile up and get said long
    // afterwards.
    for (HappyReplica* candidate : candidates) WaitForTriggers(*candidate);
    if (!said) return;

    const auto isOnScreen = [](const Handle<VirodaAgentController>& agent) {
        const std::vector<Handle<Camera>> cameras = Camera::All();
        if (cameras.empty() || !agent->GameObject()) return false;
        const Vector3 place = cameras.front()->WorldToViewport(agent->GameObject()->Position());
        return place.x > 0 && place.x < 1 && place.y > 0 && place.y < 1;
    };
    const auto& all = agents->Agents().Items();
    std::vector<Handle<VirodaAgentController>> seen;
    std::ranges::copy_if(all, std::back_inserter(seen), isOnScreen);
    // One draw in any case, so that the city's luck is the same whether anybody looks or not.
    const Handle<VirodaAgentController> speaker = RandomElement(seen.empty() ? all : seen);
    // The candidates have been reset by now, so a line that nobody can say is dropped and not kept
    // for later.
    if (!speaker) return;
    EffectsDatabase::Get().replicaBubbleInfo.Show(
        speaker->GameObject(), Context()
                                   .Add(ContextProperty::Text, RandomElement(said->config->texts).Localize())
                                   .Add(ContextProperty::ReplicaType, said->config->type));
}

// ---- what they cheer or dread ----

void HappyController::React(EReplicaType type, Vector3 source) {
    std::vector<std::pair<int, Handle<VirodaAgentController>>> nearest;
    for (const auto& agent : agents->Agents()) {
        if (!agent->GameObject()) continue;
        Vector3 way = agent->GameObject()->Position() - source;
        // Height is left out, so only the distance along the ground decides who comes first.
        way.y = 0;
        // The squared distance is cut to a whole number: 3 and 4 along the axes give 25. Equal
        // numbers keep the order of arrival, thanks to the stable sort.
        nearest.emplace_back(static_cast<int>(Dot(way, way)), agent);
    }
    std::ranges::stable_sort(nearest, {}, [](const auto& each) { return each.first; });

    // What they still show of the last one ends too.
    reaction.Renew();
    const EffectsDatabase& effects = EffectsDatabase::Get();
    const auto& info = type == EReplicaType::Positive ? effects.positiveReactionEffect : effects.negativeReactionEffect;
    for (size_t i = 0; i < nearest.size(); ++i) {
        // Captures the survivor and the effect by value, because the delayed calls run after this
        // method has returned. The survivor may be gone by then.
        auto show = [this, agent = nearest[i].second, info] {
            if (!agent) return;
            WorldEffectInstance shown(info, agent->GameObject());
            shown.Show();
            // Hides the effect when the reaction ends, be it through the next one or through
            // Unload.
            reaction.Add(Subscription([shown]() mutable { shown.Hide(); }));
        };
        // With a delay of 0.2, the nearest reacts at once, the second after 0.2 and the third
        // after 0.4.
        if (i == 0) show();
        else Frame::Get().After(reaction, settings->ReactionDelay * static_cast<float>(i), show);
    }
}

void HappyController::FollowSupplies() {
    const auto react = [this](const ModuleController* module, EReplicaType type) {
        const ModuleBehaviour* scene = module ? module->InScene() : nullptr;
        // A module that is not in the scene has no position to react to, so its message passes
        // without effect.
        if (scene) React(type, scene->Owner().Position());
    };
    const auto follow = [&]<class Message>(Stream<Message> messages, EReplicaType type) {
        messages.Subscribe(loaded, [react, type](const Message& message) { react(message.Module, type); });
    };
    follow(Message::Receive<CanteenProductionEnoughMessage>(), EReplicaType::Positive);
    follow(Message::Receive<CanteenTableAddMessage>(), EReplicaType::Positive);
    follow(Message::Receive<FoodProductionEnoughMessage>(), EReplicaType::Positive);
    follow(Message::Receive<WaterProductionEnoughMessage>(), EReplicaType::Positive);
    follow(Message::Receive<CanteenProductionNotEnoughMessage>(), EReplicaType::Negative);
    follow(Message::Receive<FoodProductionNotEnoughMessage>(), EReplicaType::Negative);
    follow(Message::Receive<WaterProductionNotEnoughMessage>(), EReplicaType::Negative);
    // This message carries a flag instead of a module, so the source is the current main module
    // and the flag decides between cheer and dread.
    Message::Receive<MainModuleAnalyticMessage>().Subscribe(loaded, [react](const MainModuleAnalyticMessage& message) {
        react(MainModuleController::Current(), message.active ? EReplicaType::Positive : EReplicaType::Negative);
    });
}

}  // namespace dawn
