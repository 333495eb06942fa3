/*
 * Runs a building through its levels as a cycle of three states kept in NarrativeStatus. During
 * Construction, SpendResource collects the parts of the price one by one, and TryStartConstruction
 * hands the building to the queue once all are in. OnConstructionFinished then moves to
 * StartScenario or ClaimReward, but the level stays as it was. ClaimRewardAndNextLevel closes the
 * cycle: it raises the level, gives the rewards and returns to Construction. The scenario step,
 * the automated player and a scenario that can't be created all end in that same method.
 */
#include "game/narrative/NarrativeModule.h"

#include <algorithm>

#include "engine/frame/Timing.h"
#include "framework/autopilot/AutopilotPlayer.h"
#include "framework/core/TypeAlias.h"
#include "framework/entities/Dimension.h"
#include "framework/localization/Tokens.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/popups/Notifications.h"
#include "game/effects/EffectsDatabase.h"
#include "game/modules/Center.h"
#include "game/modules/ConstructionController.h"
#include "game/modules/MainModule.h"
#include "game/modules/ModuleMessages.h"
#include "game/modules/ModulePlaces.h"
#include "game/modules/ModuleProperty.h"
#include "game/modules/ModuleScreenIds.h"
#include "game/modules/Places.h"
#include "game/narrative/NarrativeBadge.h"
#include "game/resources/Payments.h"

namespace dawn {

// ---- settings and status ----

void NarrativeSettings::AfterLevelInfo::Describe(Fields& fields) { FIELDS(rewards, story, scenario); }
void NarrativeSettings::Describe(Fields& fields) { FIELD(levels, AtLeast(1)); }

// Levels beyond the list use its last entry: with three entries, level 5 reads index 2. The list
// must hold at least one, which SetEntity sees to.
const NarrativeSettings::AfterLevelInfo& NarrativeSettings::GetInfo(int currentLevel) const {
    return levels.at(static_cast<size_t>(std::clamp(currentLevel, 0, static_cast<int>(levels.size()) - 1)));
}

void NarrativeStatus::Save(SaveStream& s) {
    s.List(spendResources, [&s](SingleCurrencyInstance& paid) {
        s(paid.type);
        s.Object(paid.amount);
    });
    s(currentLevelState);
}

// ---- paying ----

void NarrativeModuleController::SetEntity(Entity& e) {
    ModuleController::SetEntity(e);
    // Stands in for settings that are absent or have no levels, so that narrativeSettings can be
    // used without a check. It is static because only a pointer to it is kept.
    static const NarrativeSettings none = [] {
        NarrativeSettings settings;
        settings.levels.emplace_back();
        return settings;
    }();
    const auto* settings = e.GetStaticComponent<NarrativeSettings>();
    narrativeSettings = settings && !settings->levels.empty() ? settings : &none;
    narrativeStatus = &e.GetOrAddComponent<NarrativeStatus>();
}

bool NarrativeModuleController::HasResource(const SingleCurrencyInstance& currency) const {
    const auto isSame = [](const SingleCurrencyInstance& a, const SingleCurrencyInstance& b) {
        return a.type == b.type && a.amount == b.amount;
    };
    // What was paid when the level had another price still counts for today's.
    const auto isPrice = [&] {
        return std::ranges::any_of(ConstructionCost().Currencies(),
                                   [&](const auto& one) { return isSame(*one, currency); });
    };
    // Say 100 of a currency were paid and today's price is 150 of it. Asked about 150, the amounts
    // differ, but the type matches and 150 is in the price, so the part counts as brought. Asked
    // about 120, which is neither paid nor a price, the answer is no.
    return std::ranges::any_of(narrativeStatus->spendResources, [&](const SingleCurrencyInstance& paid) {
        return isSame(paid, currency) || (paid.type == currency.type && isPrice());
    });
}

bool NarrativeModuleController::SpendResource(const SingleCurrencyInstance& currency) {
    // The check comes before the spending, so a part that was brought already is not paid twice.
    // False therefore means either that or a failed payment.
    if (HasResource(currency) || !currency.TrySpend(CurrencySpendContext::Ignore())) return false;
    narrativeStatus->spendResources.emplace_back(currency.type, currency.amount);
    // Sent after the part is recorded, so that a listener who asks HasResource already finds it
    // there.
    onSpendResource.Emit();
    return true;
}

bool NarrativeModuleController::CanSpendAnyResource() const {
    return !IsMaxLevel() && std::ranges::any_of(ConstructionCost().Currencies(), [this](const auto& one) {
        return one->CanSpend() && !HasResource(*one);
    });
}

// ---- building ----

bool NarrativeModuleController::CanStartConstruction(bool checkCost) const {
    if (IsMaxLevel() || NarrativeState() != ENarrativeState::Construction || !IsRequirementMet()) return false;
    // The cost counts as met by parts already brought through SpendResource, not by what the
    // player could still pay. A level without a price passes.
    return !checkCost ||
           std::ranges::all_of(ConstructionCost().Currencies(), [this](const auto& one) { return HasResource(*one); });
}

bool NarrativeModuleController::HasConstructionRequirement() const {
    const ModuleController* required = RequiredForNextLevel();
    // With the required module at level 2 and a next level of 3 this is true; once that module
    // reaches 3 it is false. Without a required module it is false as well.
    return required && required->Level() < NextLevel().level;
}

ConstructionResult NarrativeModuleController::TryStartConstruction() {
    auto& queue = ConstructionController::Get();
    if (IsConstructing()) return ConstructionResult::AlreadyConstructing;
    if (!queue.CanStartConstruction()) return ConstructionResult::NotEnoughBuilders;
    // This answer also covers a level that can't be built for another reason: the last level is
    // reached, a reward or story still waits, or the requirement is not met.
    if (!CanStartConstruction(true)) return ConstructionResult::NotEnoughResources;
    queue.StartConstruction(*this);
    Message::Publish(ModuleCreateOrUpgradeAnalyticMessage(*this, false, Level() == 0));
    Message::Publish(ModuleStartConstructionMessage{this});
    // HasResource goes by type when the amount is in the price, so parts left here would count as
    // paid for the next level too.
    narrativeStatus->spendResources.clear();
    Message::Publish(PricePaidMessage{});  // all of it by now
    return ConstructionResult::ConstructionStarted;
}

void NarrativeModuleController::OnConstructionFinished() {
    HasSomethingNew() = true;
    // The level has not risen yet, so CurrentInfo is the entry of the level that the building
    // started from: the work from level 0 to 1 reads entry 0.
    narrativeStatus->currentLevelState =
        CurrentInfo().scenario != 0 ? ENarrativeState::StartScenario : ENarrativeState::ClaimReward;
}

// The quests of a city lead through all levels. In one that is completed, they were all paid. Nobody can have a
// look twice, and who left before the quests asked for it still gets his.
std::vector<RewardInfo> NarrativeModuleController::CurrentRewards() const {
    std::vector<RewardInfo> rewards = CurrentInfo().rewards;
    if (ICenter::Current() && ICenter::Current()->IsCompleted())
        std::erase_if(rewards, [](const RewardInfo& reward) {
            // Both conditions must hold for a reward to drop out. One that ends with the city
            // stays, and so does a skin, although it outlives the city.
            return reward.OutlivesCity() && reward.RewardType() != RewardType::ModuleSkin;
        });
    return rewards;
}

void NarrativeModuleController::ClaimRewardAndNextLevel() {
    // Makes a repeated claim harmless: after the first one the state is Construction again, so one
    // finished construction raises the level once.
    if (NarrativeState() == ENarrativeState::Construction) return;
    // Must be read before SetLevel, since CurrentInfo follows the level and would then give the
    // rewards of the next one.
    const std::vector<RewardInfo> rewards = CurrentRewards();
    HasSomethingNew() = true;
    // Set before the level rises, so that those who listen to the level, as the badge does,
    // already read the new state.
    narrativeStatus->currentLevelState = ENarrativeState::Construction;
    SetLevel(Level() + 1);
    const bool isBuild = Level() == 1;
    if (isBuild) Message::Publish(ModuleBuiltMessage{this});
    Message::Publish(ModuleCreateOrUpgradeAnalyticMessage(*this, true, isBuild));
    for (const auto& reward : CreateRewards(rewards)) {
        reward->Claim();
        reward->OnAfterClaimed();
    }
}

bool NarrativeModuleController::CanStartScenario() const {
    // The state stays StartScenario until the claim, so it can't tell by itself whether the story
    // is running. The check of telling keeps a second scenario from starting beside the first.
    return NarrativeState() == ENarrativeState::StartScenario && !telling;
}

// One that can't be played keeps nobody from the reward.
void NarrativeModuleController::StartScenario() {
    if (!CanStartScenario()) return;
    auto* tutorial = ServicesRegistry::Get<Tutorial>();
    Entity* entity = tutorial ? tutorial->CreateScenarioEntity(DimensionsUtility::GetDimension(DimensionName::GameTemp),
                                                               CurrentInfo().scenario)
                              : nullptr;
    if (!entity) return ClaimRewardAndNextLevel();
    // Set before Initialize, so that whatever the scenario does right away finds IsTelling true.
    telling = entity;
    (void)entity->MainController()->Initialize();
}

void ModuleNextLevelStep::PerformState(IStackStateMachine& machine) {
    auto* found = ICenter::Current() ? ICenter::Current()->FindModule(module) : nullptr;
    if (auto* narrative = dynamic_cast<NarrativeModuleController*>(found)) narrative->ClaimRewardAndNextLevel();
    // Reported even when no such building was found, so that the scenario doesn't stop at this
    // step.
    machine.StateCompleted(*this);
}

// ---- what one sees and taps ----

std::shared_ptr<PropertyEffectInfo> NarrativeModuleController::GetPropertyEffectInfo(int) {
    return std::make_shared<SimpleEffectInfo>(PropertyEffectType::Default);
}

const CanvasEffectInfo* NarrativeModuleController::ModuleInfoEffect() const {
    return &EffectsDatabase::Get().narrativeModuleInfo;
}

bool NarrativeModuleController::TakeTap() {
    if (IsMaxLevel()) {
        ShowSuccess(LocalizableText{"{narrative.done}", ""}.Localize({Tokens::Module(Name())}));
    } else if (HasConstructionRequirement() && (Level() == 0 || !CanSpendAnyResource())) {
        WarnOfRequirement();
    } else {
        UiManager::Get().ShowUiElement(Screens::NarrativeModule_Upgrade, this);
    }
    return true;
}

// Call this only when HasConstructionRequirement holds, as TakeTap does: the text needs the name
// of the required module.
void NarrativeModuleController::WarnOfRequirement() const {
    const ModuleController* required = ICenter::Current()->FindModule(NextLevel().requirement);
    ShowWarning(LocalizableText{"{narrative.later}", ""}.Localize(
        {Tokens::Module(required->BaseName()), Tokens::Level(NextLevel().level)}));
}

// ---- the automated player ----

// Brings what is there to a building with a story, builds, and claims.
struct RepairNarrativeModuleState : IAutopilotState {
    // Goes through ten numbered places and returns after the first thing done, be it a claim, one
    // part brought or a construction started. A building is thus finished over many calls, and
    // false means that nothing could be done at any of them.
    AutopilotActionResult Perform() override {
        const ICenter* center = ICenter::Current();
        for (int i = 0; center && i < 10; ++i) {
            auto* module =
                dynamic_cast<NarrativeModuleController*>(center->FindModule(Numbered(Places::Module_Narrative_1, i)));
            if (!module || module->IsMaxLevel() || module->IsConstructing()) continue;
            if (module->NarrativeState() == ENarrativeState::StartScenario) {
                module->ClaimRewardAndNextLevel();  // how the tale ends: he knows it
                return {true};
            }
            if (module->NarrativeState() == ENarrativeState::ClaimReward) {
                module->ClaimRewardAndNextLevel();
                return {true};
            }
            if (module->HasConstructionRequirement()) continue;
            const CurrencyInstance cost = module->ConstructionCost();
            for (const auto& one : cost.Currencies()) {
                if (CanGeneratorSpare(*one) && module->SpendResource(*one)) return {true};
            }
            // Fails while parts are missing, and the loop then turns to the next building, so one
            // that waits for resources doesn't hold up the others.
            if (module->TryStartConstruction() == ConstructionResult::ConstructionStarted) return {true};
        }
        return {false};
    }
};
struct RepairNarrativeModule : SimpleActionConfig<RepairNarrativeModuleState> {};

// Fires when a building has a story to tell, or with `isThere` off when it has none.
struct StoryToTellTrigger : ScenarioTrigger {
    RefContext module = Places::Module_Narrative_1;
    bool isThere = true;

    void Describe(Fields& fields) override { FIELDS(module, isThere); }
    void OnEnable(Entity*) override {
        const auto center = ICenter::Current();
        const auto* told = center ? dynamic_cast<NarrativeModuleController*>(center->FindModule(module)) : nullptr;
        if (!told) return;
        // The building is looked up once, on enabling; if it is missing, the trigger stays silent
        // even with isThere off. CanStartScenario is also false while the story is being told, so
        // isThere off fires then too.
        NowAndEvery(1).Subscribe(enabled, [this, told] {
            if (told->CanStartScenario() == isThere) InvokeOnTrigger();
        });
    }
};

void RegisterNarrative(Types& types) {
    types.Add<NarrativeSettings>(45020);
    types.Add<NarrativeStatus>(45021);
    types.Add<NarrativeModuleController>(45019);
    types.Add<NarrativeModuleInfoEffectHandler>();
    types.Add<ModuleNextLevelStep>();
    types.Add<RepairNarrativeModule>();
    types.Add<StoryToTellTrigger>();
    RegisterNarrativeConstruction(types);
}

}  // namespace dawn
