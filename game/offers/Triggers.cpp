/*
 * Turns game messages, closed screens and changing amounts or levels into streams that tell when
 * an offer may start. A kind of trigger supplies TriggerImplementation, and OfferTrigger::Trigger
 * filters it by the trigger's own conditions. ComplexTrigger merges several triggers and filters
 * the result by a second set of conditions. Conditions are checked whenever something fires, not
 * when the stream is made. The filters keep a pointer to their trigger, so it has to outlive the
 * subscriptions.
 */
#include "engine/reactive/Operator.h"
#include "framework/core/MessageService.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/ui/UiManager.h"
#include "game/cards/CardInfo.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/modes/BattlerMode.h"
#include "game/modes/VirodaMode.h"
#include "game/modules/ModuleMessages.h"
#include "game/modules/ModuleScreenIds.h"
#include "game/modules/Places.h"
#include "game/modules/WorkModule.h"
#include "game/offers/OfferTriggers.h"
#include "game/quests/Quest.h"
#include "game/quests/StoryTutorials.h"
#include "game/rewards/TimeSkips.h"
#include "game/truck/TravelTruck.h"
#include "game/ui/PriceButton.h"

namespace dawn {

// ---- in general ----

static bool IsAnyTrue(const OfferTriggerConditions& conditions) {
    // One true condition is enough, and an empty list counts as true. Without that, a trigger with
    // no conditions would never fire.
    return conditions.empty() ||
           std::ranges::any_of(conditions, [](const auto& condition) { return condition->IsTrue(); });
}

Stream<Unit> OfferTrigger::Trigger() const {
    // While useConditions is false, the conditions are ignored even if the list is filled.
    return TriggerImplementation().Where([this](Unit) { return !useConditions || IsAnyConditionsTrue(); });
}
bool OfferTrigger::IsAnyConditionsTrue() const { return IsAnyTrue(conditions); }
void OfferTrigger::Describe(Fields& fields) { FIELDS(useConditions, conditions); }

Stream<Unit> ComplexTrigger::Trigger() const {
    std::vector<detail::Source> all;
    for (const auto& trigger : triggers) all.push_back(trigger->Trigger().Untyped());
    // The shared conditions are applied after the merge, so a trigger has to pass both its own
    // conditions and these.
    return Stream<Unit>(detail::Merge(std::move(all))).Where([this](Unit) { return IsAnyTrue(conditions); });
}
// A single trigger that stands for a shortage makes the whole set one.
bool ComplexTrigger::IsShortage() const { return std::ranges::any_of(triggers, &OfferTrigger::IsShortage); }
void ComplexTrigger::Describe(Fields& fields) { FIELDS(conditions, triggers); }

// ---- the kinds. Only content names them ----

namespace offers {

// Tells each time that the amount falls, and to what.
static Stream<BigNumber> Falls(Currency currency) {
    const ICurrencyData* data = Data(currency);
    if (!data) return {};
    // The last amount is shared by the copies of the filter and starts at the value found when the
    // stream is made. Each change is stored, rises too: from 100, the changes 80, 120, 90 let 80
    // and 90 through. Two subscribers to one stream would share this value and disturb each other,
    // so each needs a stream of its own.
    auto before = std::make_shared<BigNumber>(data->Amount().Get());
    return data->Amount().Changes().Where([before](BigNumber now) { return now < std::exchange(*before, now); });
}

static Stream<Unit> Hidden(UiElementType screen) {
    return UiManager::Get()
        .OnAfterHide()
        .Where([screen](const auto& element) { return element && element->Type() == screen; })
        .AsUnit();
}

// Tells when the player has looked at a module, and closed its screen.
static Stream<ModuleController*> ModulesSeen() {
    return UiManager::Get()
        .OnAfterHide()
        .Where([](const auto& element) {
            // Both the type and the presence of the context are checked here, so the Select below
            // can hand on a module that is not null.
            return element &&
                   (element->Type() == Screens::ModuleScreen_Built || element->Type() == Screens::MainModule_Built) &&
                   element->Context().template Is<ModuleController>() && element->Context();
        })
        .Select([](const auto& element) { return element->Context().template Get<ModuleController>(); });
}
static bool IsManagedBy(const ModuleController& module, const std::vector<CardID>& cards) {
    const ICharacterCard* manager = module.ManagerInfo().Manager();
    // A module without a manager matches no list, and an empty list matches no manager.
    return manager && std::ranges::count(cards, manager->ID()) > 0;
}

struct CityQuestRewardedTrigger : OfferTrigger {
    Handle<const QuestInfo> quest;  // none: any quest
    Stream<Unit> TriggerImplementation() const override {
        // The quest is compared by the address of its info, so the handle has to lead to the very
        // same object, not to an equal one.
        return Message::Receive<QuestClaimedMessage>()
            .Where(
                [this](const QuestClaimedMessage& claimed) { return !quest || &claimed.quest->Info() == quest.Get(); })
            .AsUnit();
    }
    void Describe(Fields& fields) override {
        // The base has to be described as well, or content could not set useConditions and
        // conditions for this kind. The same holds for the other kinds that have fields of their
        // own.
        OfferTrigger::Describe(fields);
        FIELDS(quest);
    }
};

struct CurrencyUsedTrigger : OfferTrigger {
    Currency currency = Currency::Gems;
    // Any fall counts, whatever caused it and however small it is.
    Stream<Unit> TriggerImplementation() const override { return Falls(currency).AsUnit(); }
    void Describe(Fields& fields) override {
        OfferTrigger::Describe(fields);
        FIELDS(currency);
    }
};

struct ResourceLevelHasDroppedTrigger : OfferTrigger {
    Currency currency = Currency::Gems;
    int minAmount = 0;
    Stream<Unit> TriggerImplementation() const override {
        // Fires at each fall that ends at or below the limit, not just when the limit is crossed.
        // With minAmount 10, a fall from 15 to 8 fires and so does the next from 8 to 5, while one
        // from 20 to 12 does not.
        return Falls(currency).Where([this](BigNumber now) { return now <= minAmount; }).AsUnit();
    }
    void Describe(Fields& fields) override {
        OfferTrigger::Describe(fields);
        FIELDS(currency, minAmount);
    }
};

// Fires at once when it has no triggers, else when all of them have come to an end, which they never do.
struct GroupTrigger : OfferTrigger {
    std::vector<std::shared_ptr<OfferTrigger>> triggers;
    Stream<Unit> TriggerImplementation() const override {
        // The triggers in the list are never subscribed to. It only matters whether there are any.
        return triggers.empty() ? Stream<Unit>::Of({}) : Stream<Unit>();
    }
    void Describe(Fields& fields) override {
        OfferTrigger::Describe(fields);
        FIELDS(triggers);
    }
};

struct HeroStatsTrigger : OfferTrigger {
    CardID cardID = CardID::None;
    int minLevel = 20, maxShards = 0, starLevel = 2;
    Stream<Unit> TriggerImplementation() const override {
        const auto levels = Message::Receive<LevelUpMessage>().Where(
            [this](const auto& message) { return message.card->ID() == cardID; });
        const auto stars = Message::Receive<StarLevelUpAnalyticMessage>().Where(
            [this](const auto& message) { return message.card.ID() == cardID; });
        // These messages only give the occasion to look. The values are read from the account's
        // card afterwards, and a relocation prompts a look whatever hero is meant.
        return Merge(Message::Receive<RelocationMessage>().AsUnit(), levels.AsUnit(), stars.AsUnit())
            .Where([this](Unit) {
                const CharacterCard* card = ICardCollection::OfAccount()->GetCard(cardID);
                // The level is a lower bound, the shards an upper bound, and the star level has to
                // match exactly. With the defaults, a card of level 25 with 0 shards and star
                // level 2 passes, but one with a single shard or with star level 3 does not.
                return card && card->Level() >= minLevel && card->Shards() <= maxShards &&
                       card->StarLevel() == starLevel;
            });
    }
    void Describe(Fields& fields) override {
        OfferTrigger::Describe(fields);
        FIELDS(cardID, minLevel, maxShards, starLevel);
    }
};

struct InGameTrigger : OfferTrigger {
    Stream<Unit> TriggerImplementation() const override {
        // The game instance is used without a check, so it has to be registered before this stream
        // is asked for.
        return ServicesRegistry::Get<IGameInstance>()->OnSessionState(SessionState::InGame, true);
    }
};

// Fires when the module has come to exactly that level, and at each load that finds it there.
struct ModuleLevelTrigger : OfferTrigger {
    RefContext requiredBuiltModule = Places::Module_Resource_2;
    int targetLevel = 1;
    Stream<Unit> TriggerImplementation() const override {
        // The module is looked up once, when the stream is made. If there is no center or no such
        // module then, the stream stays silent, and the trigger has to be asked anew to find a
        // module that appears later.
        const ModuleController* module =
            ICenter::Current() ? ICenter::Current()->FindModule(requiredBuiltModule) : nullptr;
        if (!module) return {};
        // Unlike Changes, which Falls uses, this stream also covers the level that the module
        // already has. A higher level does not pass: with targetLevel 2, level 3 is ignored.
        return module->Level().Stream().Where([this](int level) { return level == targetLevel; }).AsUnit();
    }
    void Describe(Fields& fields) override {
        OfferTrigger::Describe(fields);
        FIELDS(requiredBuiltModule, targetLevel);
    }
};

// Fires when his module has workstations that he is not good enough for.
struct ModuleLockedSlotTrigger : OfferTrigger {
    std::vector<CardID> cards;
    Stream<Unit> TriggerImplementation() const override {
        return ModulesSeen()
            .Where([this](ModuleController* module) {
                const auto* work = dynamic_cast<WorkModuleController*>(module);
                // A module that is no work module has no slots to compare and is left out first.
                // With 3 slots of which 2 are available it fires, with all 3 available it does
                // not.
                return work && IsManagedBy(*module, cards) &&
                       work->AvailableWorkSlots() < work->WorkSlots().Slots().Count();
            })
            .AsUnit();
    }
    void Describe(Fields& fields) override {
        OfferTrigger::Describe(fields);
        FIELDS(cards);
    }
};

struct ModuleScreenClosedTrigger : OfferTrigger {
    RefContext module = Places::Module_Resource_2;
    int minLevel = 1;
    Stream<Unit> TriggerImplementation() const override {
        // Here a higher level passes too, unlike in ModuleLevelTrigger: with minLevel 2, a module
        // of level 5 fires whenever its screen is closed.
        return ModulesSeen()
            .Where([this](ModuleController* seen) { return seen->RefContext() == module && seen->Level() >= minLevel; })
            .AsUnit();
    }
    void Describe(Fields& fields) override {
        OfferTrigger::Describe(fields);
        FIELDS(module, minLevel);
    }
};

struct ModuleScreenWithHeroClosedTrigger : OfferTrigger {
    std::vector<CardID> cards;
    Stream<Unit> TriggerImplementation() const override {
        // Any module will do, whether it has work slots or not, as long as one of these cards
        // manages it.
        return ModulesSeen().Where([this](ModuleController* module) { return IsManagedBy(*module, cards); }).AsUnit();
    }
    void Describe(Fields& fields) override {
        OfferTrigger::Describe(fields);
        FIELDS(cards);
    }
};

struct NewHeroReceivedTrigger : OfferTrigger {
    CardID cardID = CardID::None;  // none: any hero
    Stream<Unit> TriggerImplementation() const override {
        // With a cardID set, unlocking any other card is ignored.
        return Message::Receive<CardUnlockedMessage>()
            .Where([this](const auto& message) { return cardID == CardID::None || message.cardID == cardID; })
            .AsUnit();
    }
    void Describe(Fields& fields) override {
        OfferTrigger::Describe(fields);
        FIELDS(cardID);
    }
};

// Fires when the player looks at a hero whom he can't train for want of something.
template <class T>
struct MissingForHeroTrigger : OfferTrigger {
    Stream<Unit> TriggerImplementation() const override { return Message::Receive<T>().AsUnit(); }
    // This is what ComplexTrigger::IsShortage looks for, so one such trigger marks the whole set
    // as a shortage.
    bool IsShortage() const override { return true; }
};
// Each message gets a type of its own, so that the two can be registered and chosen separately.
struct NotEnoughNitroTrigger : MissingForHeroTrigger<NotEnoughNitroMessage> {};
struct NotEnoughStarLevelResourceTrigger : MissingForHeroTrigger<NotEnoughStarLevelResourceMessage> {};

// None, Win and Lose are compared by number with the battle mode's last result, so their values
// have to stay equal to those of that enum. Any is handled before the comparison.
#define BATTLE_RESULTS(X) X(None, 0) X(Win, 1) X(Lose, 2) X(Any, 3)
NAMED_ENUM(BattleResult, int32_t, BATTLE_RESULTS)

struct ReturnFromBattleTrigger : OfferTrigger {
    BattleResult result = BattleResult::Any;
    Stream<Unit> TriggerImplementation() const override {
        return Message::Receive<ChangeGameModeMessage>()
            .Where([this](const ChangeGameModeMessage& change) {
                const auto* battles = dynamic_cast<BattlerMode*>(change.previousMode);
                // Only the way from a battle mode straight into a VirodaMode counts. Leaving a
                // battle for another kind of mode does not fire, even with Any.
                return battles && dynamic_cast<VirodaMode*>(change.newMode) &&
                       (result == BattleResult::Any ||
                        static_cast<int>(result) == static_cast<int>(battles->LastBattleResult()));
            })
            .AsUnit();
    }
    void Describe(Fields& fields) override {
        OfferTrigger::Describe(fields);
        FIELDS(result);
    }
};

struct ScenarioCompleteTrigger : OfferTrigger {
    AuxiliaryTutorialType scenario = Tutorials::C1_Main;
    Stream<Unit> TriggerImplementation() const override {
        // As with the game instance above, the tutorial service has to be registered before this
        // is called.
        return ServicesRegistry::Get<Tutorial>()->OnScenarioCompleted(scenario);
    }
    void Describe(Fields& fields) override {
        OfferTrigger::Describe(fields);
        FIELDS(scenario);
    }
};

struct ScreenClosedTrigger : OfferTrigger {
    UiElementType screen = UiElementType::Unknown;
    // Goes by the type of the screen alone, so whatever that screen was showing makes no
    // difference.
    Stream<Unit> TriggerImplementation() const override { return Hidden(screen); }
    void Describe(Fields& fields) override {
        OfferTrigger::Describe(fields);
        FIELDS(screen);
    }
};

struct StartConstructionTrigger : OfferTrigger {
    float minConstructionTime = 180;  // seconds
    Stream<Unit> TriggerImplementation() const override {
        // The limit itself is included: with the default, a construction of 180 seconds fires and
        // one of 179 does not.
        return Message::Receive<ModuleStartConstructionMessage>()
            .Where([this](const auto& message) { return message.Module->ConstructionTime() >= minConstructionTime; })
            .AsUnit();
    }
    void Describe(Fields& fields) override {
        OfferTrigger::Describe(fields);
        FIELDS(minConstructionTime);
    }
};

struct TimeSkipBoughtAtMiniStoreTrigger : OfferTrigger {
    Stream<Unit> TriggerImplementation() const override {
        return Message::Receive<TimeSkipBoughtAtMiniStoreMessage>().AsUnit();
    }
};

struct TimeSkipUsedTrigger : OfferTrigger {
    Stream<Unit> TriggerImplementation() const override {
        return Message::Receive<TimeSkipAnalyticMessage>()
            .Where([](const auto& message) { return message.IsUsed(); })
            .AsUnit();
    }
};

// The same for the truck.
struct UpgradeTrackTrigger : OfferTrigger {
    int targetTrackLevel = 1;
    Stream<Unit> TriggerImplementation() const override {
        const auto* truck = CenterTravelTruckController::Current();
        // Without a truck at this moment the stream never fires, even if one comes later, until
        // the trigger is asked again.
        if (!truck) return {};
        return truck->Level().Stream().Where([this](int level) { return level == targetTrackLevel; }).AsUnit();
    }
    void Describe(Fields& fields) override {
        OfferTrigger::Describe(fields);
        FIELDS(targetTrackLevel);
    }
};

}  // namespace offers

// Each concrete kind above needs its line here. The template MissingForHeroTrigger is not added
// itself, only the two types made from it.
void RegisterOfferTriggers(Types& types) {
    using namespace offers;
    types.Add<CityQuestRewardedTrigger>();
    types.Add<CurrencyUsedTrigger>();
    types.Add<ResourceLevelHasDroppedTrigger>();
    types.Add<GroupTrigger>();
    types.Add<HeroStatsTrigger>();
    types.Add<InGameTrigger>();
    types.Add<offers::ModuleLevelTrigger>();
    types.Add<ModuleLockedSlotTrigger>();
    types.Add<ModuleScreenClosedTrigger>();
    types.Add<ModuleScreenWithHeroClosedTrigger>();
    types.Add<NewHeroReceivedTrigger>();
    types.Add<NotEnoughNitroTrigger>();
    types.Add<NotEnoughStarLevelResourceTrigger>();
    types.Add<ReturnFromBattleTrigger>();
    types.Add<ScenarioCompleteTrigger>();
    types.Add<ScreenClosedTrigger>();
    types.Add<StartConstructionTrigger>();
    types.Add<TimeSkipBoughtAtMiniStoreTrigger>();
    types.Add<TimeSkipUsedTrigger>();
    types.Add<UpgradeTrackTrigger>();
}

}  // namespace dawn
