/*
 * Holds the decisions of an automated player in a city: what to claim, build, staff, buy or open,
 * and when to save instead. Content entries create the states through InnerCreateState; Init then
 * collects the modules or cards, and Perform makes an attempt and tells whether it succeeded. Most
 * states pass candidates in order of preference to an action with its chain off, whereas quests
 * get actions through ActionFor. MustSaveFor holds back the upgrades of modules and properties
 * alike while the generator's next level is within reach.
 */
#include "engine/base/Types.h"
#include "engine/random/Random.h"
#include "framework/core/MessageService.h"
#include "framework/entities/EntityReferences.h"
#include "framework/scenarios/Tutorial.h"
#include "game/autopilot/AutopilotActions.h"
#include "game/autopilot/VarnhollowAutopilot.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/chests/Chests.h"
#include "game/city/CenterController.h"
#include "game/city/CenterOfflineController.h"
#include "game/events/FtueEvent.h"
#include "game/modules/ConstructionController.h"
#include "game/modules/MainModule.h"
#include "game/modules/ModuleProperty.h"
#include "game/modules/Production.h"
#include "game/modules/WorkModule.h"
#include "game/quests/QuestAutopilot.h"
#include "game/quests/QuestsController.h"
#include "game/truck/TravelTruck.h"

// What the automated player may have in its list, and how each of them decides what to try.
namespace dawn {

#define AUTOPILOT_STATES_TUTORIALS(X) X(C2_AfterFirstBattle, 57)
MORE_NAMES(AuxiliaryTutorialType, Tutorials, AUTOPILOT_STATES_TUTORIALS)

namespace {

using Result = AutopilotActionResult;

// The order of the items is their priority, and nothing after the first success is tried. Items
// are dereferenced unchecked, so they must not be null. An empty list fails.
template <class Items, class Try>
Result FirstSuccess(const Items& items, Try&& tryOne) {
    for (const auto& item : items) {
        if (tryOne(*item)) return Result::Success();
    }
    return Result::Fail();
}

std::vector<Handle<ModuleController>> FindModules(const std::vector<RefContext>& places) {
    std::vector<Handle<ModuleController>> found;
    for (const RefContext place : places) {
        // Places without a module in the current city are left out, so the result can be shorter
        // than the list, or empty.
        if (ModuleController* module = ICenter::Current()->FindModule(place)) found.push_back(module);
    }
    return found;
}

std::vector<Handle<ModuleController>> AllModules() {
    const auto modules = ICenter::Current()->Modules();
    return {modules.begin(), modules.end()};
}

std::vector<CharacterCard*> ManagersOf(const std::vector<Handle<ModuleController>>& modules) {
    std::vector<CharacterCard*> managers;
    for (const auto& module : modules) {
        // Modules without a manager add nothing, so positions here don't match those in `modules`.
        const ICharacterCard* manager = module->ManagerInfo().Manager();
        if (manager) managers.push_back(ServicesRegistry::Get<ICardCollection>()->GetCard(manager->ID()));
    }
    return managers;
}

// ---- quests ----

class ClaimQuestAutopilotState : public IAutopilotState {
    Result Perform() override {
        auto city = QuestsController::Current();
        if (!city) return Result::Fail();
        // Goes from the last slot to the first and claims one quest per call. The loop is left
        // right after a claim, so it doesn't go on with quests that the claim may have changed.
        for (int slot = QuestSystem::MaxActiveQuests - 1; slot >= 0; --slot) {
            const auto quest = city->Quests().GetMostPriorityQuest(slot);
            if (!quest || quest->State() != QuestState::AwaitingForClaim) continue;
            quest->Claim();
            return Result::Success();
        }
        return Result::Fail();
    }
};

class CompleteQuestsAutopilotState : public IAutopilotState {
    Result Perform() override {
        auto city = QuestsController::Current();
        if (!city) return Result::Fail();
        // Quests already found for earlier slots. The search gets them so that it can offer a
        // different one for the next slot.
        Quests taken;
        for (int slot = 0; slot < QuestSystem::MaxActiveQuests; ++slot) {
            const auto quest = city->Quests().GetMostPriorityQuest(slot, taken);
            if (!quest) continue;
            taken.push_back(quest);
            // Quests in other states, and those without an action, are passed over, and the next
            // slot gets its turn.
            const auto action = quest->State() == QuestState::Active ? ActionFor(*quest) : nullptr;
            if (action && action->Perform()) return Result::Success();
        }
        return Result::Fail();
    }
};

// ---- modules ----

// Minutes of production that an absence brings at most.
float MadeUntilTheNextVisit() {
    // Minutes counted for each hour of the offline limit: a limit of 10 hours gives 60 minutes of
    // production.
    constexpr float OfAnHour = 6;
    const VirodaMode* cities = VirodaMode::Get();
    const auto* city = cities ? cities->CurrentCenter() : nullptr;
    const auto* offline = city ? city->GetEntity().GetExistingController<CenterOfflineController>() : nullptr;
    // With 0, saving makes sense only for a goal whose price is already in stock.
    return offline ? offline->OfflineLimitHours() * OfAnHour : 0;
}

// The generator's next level opens the next chapter of a city. When the city makes what it lacks until the next visit,
// he saves: nothing else is bought that would leave too little for it.
bool MustSaveFor(const CurrencyInstance& price) {
    const auto* generator = MainModuleController::Current();
    // Without a next level that can be started there is nothing to save for.
    if (!generator || generator->IsMaxLevel() || !generator->CanStartConstruction(false)) return false;
    const CurrencyInstance goal = generator->ConstructionCost();
    const float patience = MadeUntilTheNextVisit();
    bool isTouched = false;
    for (const auto& part : goal.Currencies()) {
        const ProductionResource* goods = ProductionController::Current()->TryGetResource(part->type);
        // What the city doesn't produce has no bearing on the decision.
        if (!goods) continue;
        // Say the goal needs 1000, 400 are there and the limit is 60 minutes. At 20 a minute the
        // missing 600 can be made, since 1200 would come in. At 5 a minute only 300 would, so he
        // doesn't save at all.
        if (part->amount - goods->Current() > goods->Balance() * patience) return false;
        // With a goal of 1000, a price of 200 is refused at a stock of 400, but not at 1300, where
        // 1100 remain. The loop goes on after a hit, because a later resource that is out of reach
        // still calls off the saving.
        isTouched |= price.Get(part->type) > 0 && goods->Current() - price.Get(part->type) < part->amount;
    }
    return isTouched;
}

class ModulesAutopilotState : public IAutopilotState {
public:
    explicit ModulesAutopilotState(std::vector<RefContext> places) : places(std::move(places)) {}
    // Has to run before Perform, which works on the modules found here and not on the places.
    void Init() override { modules = FindModules(places); }

protected:
    const std::vector<RefContext> places;
    std::vector<Handle<ModuleController>> modules;
};

class UpgradeModuleAutopilotState : public ModulesAutopilotState {
    using ModulesAutopilotState::ModulesAutopilotState;
    Result Perform() override {
        return FirstSuccess(modules, [](ModuleController& module) {
            const bool isNew = !module.IsBuilt();  // which he would not put off
            // The generator is exempt because it is the goal itself. A refusal concerns this
            // module alone, and the next one is still tried.
            if (!isNew && &module != MainModuleController::Current() && MustSaveFor(module.ConstructionCost()))
                return Result::Fail();
            return UpgradeModuleAction(module, ActionsChain::Off).Perform();
        });
    }
};

class UpgradePropertyAutopilotState : public ModulesAutopilotState {
public:
    UpgradePropertyAutopilotState(std::vector<RefContext> places, int index)
        : ModulesAutopilotState(std::move(places)), index(index) {}

private:
    Result Perform() override {
        return FirstSuccess(modules, [this](ModuleController& module) {
            // Modules may have different numbers of properties; those without this one are
            // skipped.
            if (index >= static_cast<int>(module.Properties().size())) return Result::Fail();
            const ModulePropertyController& property = *module.Properties()[static_cast<size_t>(index)];
            // The highest level is ruled out first, before the price of a next one is read.
            if (property.IsMaxLevel() ||
                MustSaveFor(CurrencyInstance(property.UpgradeCost().type, property.UpgradeCost().amount)))
                return Result::Fail();
            UpgradePropertyAction upgrade(module, index, ActionsChain::Off);
            if (!upgrade.Perform()) return Result::Fail();
            // The condition does the buying: up to five more levels after the first, so six at
            // most in a call. Whether the next is cheap is asked anew each time, because its price
            // is read afresh.
            for (int held = 0; held < 5 && IsCheap(property) && upgrade.Perform(); ++held) {}
            return Result::Success();
        });
    }
    // What costs next to nothing is bought as a person does it, who keeps the button down.
    static bool IsCheap(const ModulePropertyController& property) {
        if (property.IsMaxLevel() || !property.CanUpgrade()) return false;
        const SingleCurrencyInstance cost = property.UpgradeCost();
        // At a price of 5 he must be able to spend 100.
        return Data(cost.type)->CanSpend(cost.amount * 20);
    }
    const int index;
};

// Each module gets one worker before any gets more.
class AssignWorkerAutopilotState : public ModulesAutopilotState {
    using ModulesAutopilotState::ModulesAutopilotState;
    Result Perform() override {
        // The first pass looks at modules without workers, and the second, reached only if the
        // first achieved nothing, at all of them.
        for (const bool isFirstWorker : {true, false}) {
            const auto assign = [isFirstWorker](ModuleController& module) {
                auto* work = dynamic_cast<WorkModuleController*>(&module);
                // Modules that employ nobody by their nature fail the cast and are skipped in both
                // passes.
                if (!work || (isFirstWorker && work->Workers().Count() > 0)) return Result::Fail();
                return AssignWorkerAction(*work, ActionsChain::Off).Perform();
            };
            if (FirstSuccess(modules, assign)) return Result::Success();
        }
        return Result::Fail();
    }
};

// Nobody else turns it on: the scenario that asks a person to do it is skipped.
class RunGeneratorAutopilotState : public IAutopilotState {
    Result Perform() override {
        auto* generator = MainModuleController::Current();
        if (!generator || generator->Active()) return Result::Fail();
        const ICurrencyData* fuel = Data(generator->ConsumedCurrency());
        // Six times the consumption at the present level has to be in store: at 50 that makes 300.
        // Otherwise the generator stays off.
        const BigNumber forSomeHours = generator->GetResourceConsumption(generator->Level()).amount * 6;
        if (!fuel || fuel->Amount() < forSomeHours) return Result::Fail();
        generator->SetActive(true);
        return Result::Success();
    }
};

// ---- survivors, heroes, the truck ----

class HydrateAgentAutopilotState : public IAutopilotState {
    // Without the chain no water is fetched. The pause after a vain attempt is shared with the
    // quests' action, so either can silence the other for a while.
    Result Perform() override { return HydrateAgentAction(ActionsChain::Off).Perform(); }
};

// Gathering happens on the way, so it takes no time from whatever else he does.
class GatherSuppliesAutopilotState : public IAutopilotState {
    Result Perform() override {
        for (const SupplyId supply : {SupplyId::Water, SupplyId::Oil}) {
            // Announces the deed itself, because the Fail below would hide it. Both supplies are
            // tried, even when the first brought something.
            if (GatherSupplyAction(supply, 100).Perform()) Message::Publish(AutopilotActedMessage{Name()});
        }
        return Result::Fail();
    }
};

class UseInventoryItemAutopilotState : public IAutopilotState {
public:
    explicit UseInventoryItemAutopilotState(std::vector<Currency> items) : items(std::move(items)) {}

private:
    Result Perform() override { return UseInventoryItemAction(items).Perform(); }
    const std::vector<Currency> items;
};

class UseHeroSkillAutopilotState : public ModulesAutopilotState {
    using ModulesAutopilotState::ModulesAutopilotState;
    Result Perform() override {
        // The managers are looked up at each call, so a change of manager since Init counts.
        return FirstSuccess(ManagersOf(modules),
                            [](CharacterCard& card) { return UseHeroSkillAction(card).Perform(); });
    }
};

// Those who manage a module of the city come first, then everybody else whom the player can have.
class UpgradeHeroAutopilotState : public IAutopilotState {
    // Managers go in first and later cards are appended, which keeps them ahead in the order of
    // upgrades.
    void Init() override { cards = ManagersOf(AllModules()); }
    Result Perform() override {
        auto& collection = *ServicesRegistry::Get<ICardCollection>();
        const std::vector<CardID>& available = collection.AvailableToRoll();
        for (const CardID id : available) {
            CharacterCard* card = collection.GetCard(id);
            // The list lasts between calls, so without this search the same heroes would be added
            // each time.
            if (card && std::ranges::find(cards, card) == cards.end()) cards.push_back(card);
        }
        return FirstSuccess(cards, [&available](CharacterCard& card) {
            // A manager got into the list without this test, so it is made here for everyone.
            if (std::ranges::find(available, card.ID()) == available.end()) return Result::Fail();
            return UpgradeHeroLevelAction(card).Perform();
        });
    }
    std::vector<CharacterCard*> cards;
};

// Opens the free chest when there is one. Buys others for heroes whom the city's modules still lack, and one that he
// wishes for when there is plenty of gems.
class BuyChestAutopilotState : public IAutopilotState {
    void Init() override {
        managers = ManagersOf(AllModules());
        constexpr ChestType Wishes[] = {ChestType::Epic, ChestType::TotemRare, ChestType::TotemEpic,
                                        ChestType::Legendary};
        // Drawn once in Init, so that the wish stays the same between attempts and he can gather
        // gems for it.
        wish = Wishes[Random::Engine().Int(0, static_cast<int>(std::size(Wishes)))];
    }
    Result Perform() override {
        const auto* tutorial = ServicesRegistry::Get<Tutorial>();
        const bool hasBegun = tutorial && tutorial->IsCompleted(Tutorials::C2_AfterFirstBattle);
        if (!Game::IsIn<VirodaMode>() || !hasBegun) return Result::Fail();
        // Stops at the first chest opened, so there is one per call at most. A free one comes
        // before those for missing heroes, and the wish comes last, at twice its price in hand.
        return {OpenFree() || (Needs(CardRarity::Rare) && Buy(ChestType::Epic)) ||
                (Needs(CardRarity::Epic) && Buy(ChestType::Legendary)) || Buy(wish, 2)};
    }

    static ChestMechanicController& Chests() { return *ServicesRegistry::Get<ChestMechanicController>(); }
    static bool OpenFree() {
        const StoreChestConfig* chest = Chests().Settings().GetFreeChest();
        // While the timer runs, the chest can still be had if one for watching ads is available.
        if (!chest || (Chests().ChestTimer(ChestType::Common).Get() && Chests().AdsChestsAvailable() < 1)) return false;
        return Open(*chest);
    }
    bool Needs(CardRarity rarity) {
        // Heroes who have been unlocked leave the list for good, so it shrinks until no need is
        // left.
        std::erase_if(managers, [](const CharacterCard* card) { return card->IsUnlocked(); });
        return std::ranges::any_of(managers, [rarity](const CharacterCard* card) { return card->Rarity() == rarity; });
    }
    // Buys a chest when he has `wealth` times its price.
    static bool Buy(ChestType type, int wealth = 1) {
        // A chest of another kind than those of the store gives null, and then there is no price
        // and no purchase.
        const auto* chest = dynamic_cast<const StoreChestConfig*>(Chests().Settings().GetChest(type));
        const auto price = chest ? Chests().GetGemPrice(*chest) : std::nullopt;
        // The order matters: wealth is tested, then the price is paid once, and the chest is
        // opened only if that worked. With a price of 300 and a wealth of 2 he needs 600 and
        // spends 300.
        return price && Data(price->type)->CanSpend(price->amount * wealth) && Chests().TrySpend(*chest, *price) &&
               Open(*chest);
    }
    static bool Open(const ChestConfig& chest) {
        // Read before the opening, so the message carries the name that held at that moment.
        const std::string name = Chests().AnalyticsName(chest);
        const auto result = Chests().Open(chest, ChestSource::store);
        Message::Publish(ChestObtainingAnalyticMessage(result, ChestObtainingContext::Store, name));
        ChestResults::Get().Show(result);
        return true;
    }
    std::vector<CharacterCard*> managers;
    ChestType wish = ChestType::Epic;  // what he wishes for in this visit
};

// He doesn't wait when that costs him a tenth of his gems.
class SpeedUpConstructionAutopilotState : public IAutopilotState {
    Result Perform() override {
        // Runs over a copy, since speeding a construction up may change the controller's own list
        // during the loop.
        for (const auto& module : std::vector(ConstructionController::Get().ModulesConstructing())) {
            const SingleCurrencyInstance price = ConstructionController::Get().SpeedUpCost(*module);
            // At a price of 30 he needs 300. One that is too dear doesn't stop him from trying the
            // others.
            if (!Data(price.type)->CanSpend(price.amount * 10)) continue;
            if (module->TrySpeedUpConstruction()) return Result::Success();
        }
        return Result::Fail();
    }
};

// The fight at the harbour's wall, when the time to find heroes for it is up or all of them are there.
class GoToTheWallAutopilotState : public IAutopilotState {
    Result Perform() override {
        auto* event = CenterFtueEventController::Current();
        // While the timer runs he waits for missing heroes. Without a timer he goes at once,
        // whoever is missing.
        if (!event || event->Completed() || (event->Timer().Get() && !event->AllCardsUnlocked())) return Result::Fail();
        event->ClaimReward();
        return Result::Success();
    }
};

class UpgradeTruckAutopilotState : public IAutopilotState {
    Result Perform() override {
        auto* truck = CenterTravelTruckController::Current();
        if (!truck || !truck->TryUpgrade()) return Result::Fail();
        // TryUpgrade alone doesn't finish the job: this call has to follow each upgrade that
        // worked.
        truck->OnAfterUpgrade();
        return Result::Success();
    }
};

class RelocateAutopilotState : public IAutopilotState {
    Result Perform() override {
        const auto* truck = CenterTravelTruckController::Current();
        VirodaMode* cities = VirodaMode::Get();
        // ProcceedCompleting needs the concrete type, so a centre of any other type is not left
        // this way.
        auto* city = cities ? dynamic_cast<CenterController*>(cities->CurrentCenter()) : nullptr;
        if (!truck || !city || !truck->IsReadyToLeave()) return Result::Fail();
        // He hears out who says goodbye.
        const auto* tutorial = ServicesRegistry::Get<Tutorial>();
        if (tutorial && tutorial->IsAnyScenarioActive()) return Result::Fail();
        cities->CompleteCurrentCenter();
        // Uses the pointer fetched before the city was completed, because the current centre may
        // be another one by now.
        city->ProcceedCompleting();
        return Result::Success();
    }
};

// ---- their entries in content ----

template <class State>
struct ModulesActionConfig : ActionConfig {
    std::vector<RefContext> modules;
    // Needs a state that can be made from the list of places alone. Each call makes a new one, so
    // entries share no state.
    std::shared_ptr<IAutopilotState> InnerCreateState() const override { return std::make_shared<State>(modules); }
    void Describe(Fields& fields) override {
        ActionConfig::Describe(fields);
        // An entry has to name at least one module.
        FIELD(modules, AtLeast(1));
    }
};

}  // namespace

// The entries without settings: the template argument alone says which state they create.
struct BuyChest : SimpleActionConfig<BuyChestAutopilotState> {};
struct ClaimQuest : SimpleActionConfig<ClaimQuestAutopilotState> {};
struct CompleteQuests : SimpleActionConfig<CompleteQuestsAutopilotState> {};
struct GatherSupplies : SimpleActionConfig<GatherSuppliesAutopilotState> {};
struct GoToTheWall : SimpleActionConfig<GoToTheWallAutopilotState> {};
struct HydrateAgent : SimpleActionConfig<HydrateAgentAutopilotState> {};
struct Relocate : SimpleActionConfig<RelocateAutopilotState> {};
struct RunGenerator : SimpleActionConfig<RunGeneratorAutopilotState> {};
struct SpeedUpConstruction : SimpleActionConfig<SpeedUpConstructionAutopilotState> {};
struct UpgradeHero : SimpleActionConfig<UpgradeHeroAutopilotState> {};
struct UpgradeTruck : SimpleActionConfig<UpgradeTruckAutopilotState> {};
struct AssignWorker : ModulesActionConfig<AssignWorkerAutopilotState> {};
struct UpgradeModule : ModulesActionConfig<UpgradeModuleAutopilotState> {};
struct UseHeroSkill : ModulesActionConfig<UseHeroSkillAutopilotState> {};

// Takes the `modules` field and its description from the base. The state named there is never
// created, because InnerCreateState is overridden; the property's own state needs an index as well
// and couldn't be made by the base.
struct UpgradeProperty : ModulesActionConfig<UpgradeModuleAutopilotState> {
    int number = 1;  // from 1
    std::shared_ptr<IAutopilotState> InnerCreateState() const override {
        // Content counts from 1 and the state from 0, so 1 means the first property. The minimum
        // of 1 below matters: a negative index would pass the state's check against the size.
        return std::make_shared<UpgradePropertyAutopilotState>(modules, number - 1);
    }
    void Describe(Fields& fields) override {
        ModulesActionConfig::Describe(fields);
        FIELD(number, AtLeast(1));
    }
};

struct UseInventoryItem : ActionConfig {
    std::vector<Currency> items;
    std::shared_ptr<IAutopilotState> InnerCreateState() const override {
        return std::make_shared<UseInventoryItemAutopilotState>(items);
    }
    void Describe(Fields& fields) override {
        ActionConfig::Describe(fields);
        FIELD(items, AtLeast(1));
    }
};

// An entry has to be added here to be usable in content. The quest actions are registered along
// with them, since CompleteQuests finds its actions through that registration.
void RegisterGameAutopilot(Types& types) {
    types.Add<AssignWorker>();
    types.Add<BuyChest>();
    types.Add<ClaimQuest>();
    types.Add<CompleteQuests>();
    types.Add<GatherSupplies>();
    types.Add<GoToTheWall>();
    types.Add<HydrateAgent>();
    types.Add<Relocate>();
    types.Add<RunGenerator>();
    types.Add<SpeedUpConstruction>();
    types.Add<UpgradeHero>();
    types.Add<UpgradeModule>();
    types.Add<UpgradeProperty>();
    types.Add<UpgradeTruck>();
    types.Add<UseHeroSkill>();
    types.Add<UseInventoryItem>();
    RegisterQuestActions();
}

}  // namespace dawn
