/*
 * Ties quests about modules, resources, dinners and videos to the game events that move them
 * forward. CreationConditionMet tells whether the city can offer a module quest at all, and Follow
 * leans on that, as it uses Module() or Property() without testing them. Follow hands Measure a
 * current value, such as a level, and hands Count separate steps, such as amounts earned.
 * HelperAction gives a callback that leads the player to the right place, and Describe lists a
 * quest's own fields after those of its base. RegisterQuests makes the classes known, together
 * with hero quests and conditions.
 */
#include "game/quests/CityQuests.h"

#include "framework/core/TypeAlias.h"
#include "game/ads/RewardedAds.h"
#include "game/modes/EventsMode.h"
#include "game/modes/VirodaMode.h"
#include "game/modules/CanteenModule.h"
#include "game/modules/Center.h"
#include "game/modules/ModuleMessages.h"
#include "game/modules/ModuleTap.h"
#include "game/modules/Places.h"
#include "game/modules/Production.h"
#include "game/quests/Conditions.h"
#include "game/quests/HeroQuests.h"
#include "game/quests/QuestAutopilot.h"
#include "game/quests/QuestsController.h"
#include "game/quests/QuestsUiConfig.h"

namespace dawn {

namespace {

// Gives null also when there is no current city, so a module that is found proves that a city
// exists.
ModuleController* FindModule(RefContext module) {
    return ICenter::Current() ? ICenter::Current()->FindModule(module) : nullptr;
}

// Without data for the currency the stream is empty, so a quest that follows it stands still
// instead of failing.
Stream<BigNumber> Changes(Currency currency) {
    const ICurrencyData* store = Data(currency);
    return store ? store->OnValueChangedByDelta() : Stream<BigNumber>();
}
// Turns losses into positive amounts, so that progress grows: a change of -30 comes out as 30, and
// a gain of 30 is dropped.
Stream<BigNumber> Spending(Currency currency) {
    return Changes(currency).Where([](BigNumber delta) { return delta < BigNumber::Zero; }).Select([](BigNumber delta) {
        return -delta;
    });
}

std::string NameOfResource(Currency currency) {
    const IResourceSkin* skin = ProductionOrResourceSkin(currency);
    return skin ? skin->Name() : "";
}

}  // namespace

// ---- modules ----

ModuleController* ModuleQuestInfo::Module() const { return FindModule(module); }

// An override has to call its base first, as here, or the quest loses the inherited fields.
void ModuleQuestInfo::Describe(Fields& fields) {
    QuestInfo::Describe(fields);
    FIELDS(module);
}

// Needs the module to exist, which CreationConditionMet has to establish beforehand.
void ModuleLevelQuestInfo::Follow(Quest& quest) const { quest.Measure(Module()->Level().Stream()); }

TokenList ModuleLevelQuestInfo::DescriptionTokens(const Quest& quest) const {
    return Tokens::Append(QuestInfo::DescriptionTokens(quest), Tokens::Module(Module()->Name()));
}

SpriteSource ModuleLevelQuestInfo::Icon() const { return Module()->GetPreviewPicture(requiredValue); }

// A required level of 1 or less means building the module, which has its own entry; from 2 on the
// usual one is used.
std::string ModuleLevelQuestInfo::UiEntry() const {
    return requiredValue <= 1 ? "FirstModuleLevel" : QuestInfo::UiEntry();
}

Callback<void()> ModuleLevelQuestInfo::HelperAction() const { return WayToModule(module, QuestContext::UpgradeModule); }

// Rejects a level that can't be reached: with a MaxLevel of 5, a quest for level 6 isn't created.
bool ModuleLevelQuestInfo::CreationConditionMet() const { return Module() && Module()->MaxLevel() >= requiredValue; }

ModulePropertyController* ModulePropertyLevelQuestInfo::Property() const {
    const ModuleController* found = Module();
    // As an unsigned number a negative index becomes huge, so the one comparison below rejects it
    // along with those past the end.
    const auto index = static_cast<size_t>(propertyIndex);
    return found && index < found->Properties().size() ? found->Properties()[index].get() : nullptr;
}

void ModulePropertyLevelQuestInfo::Follow(Quest& quest) const { quest.Measure(Property()->Level().Stream()); }

TokenList ModulePropertyLevelQuestInfo::DescriptionTokens(const Quest& quest) const {
    // A piece may have a name of its own at the required level. Where that is empty, the name of
    // its effect stands in.
    const std::string name = Property()->Name(requiredValue);
    return Tokens::Append(QuestInfo::DescriptionTokens(quest),
                          Tokens::Facility(name.empty() ? Property()->EffectSkin().Name() : name));
}

// Shows the module as it is now, since the quest raises its equipment and not the module itself.
SpriteSource ModulePropertyLevelQuestInfo::Icon() const { return Module()->GetPreviewPicture(Module()->Level()); }

// Gives false when the required level has no object or the object shows no picture, so the caller
// knows that the place wasn't filled.
bool ModulePropertyLevelQuestInfo::ShowPreview(TargetImage& place) const {
    const auto* piece = Property()->Visual().GetUpgradedObject(requiredValue);
    return piece && piece->ShowPicture(place);
}

Callback<void()> ModulePropertyLevelQuestInfo::HelperAction() const {
    // There are two places to point at: index 0 leads to the first, and any other index to the
    // second.
    return WayToModule(module, propertyIndex == 0 ? QuestContext::Property1 : QuestContext::Property2);
}

bool ModulePropertyLevelQuestInfo::CreationConditionMet() const {
    return Property() && Property()->MaxLevelCap() >= requiredValue;
}

void ModulePropertyLevelQuestInfo::Describe(Fields& fields) {
    ModuleQuestInfo::Describe(fields);
    FIELD(propertyIndex, AtLeast(0));
}

void AssignWorkersQuestInfo::Follow(Quest& quest) const {
    // The cast to a reference throws std::bad_cast for a module without workers.
    // CreationConditionMet tries the same cast with a pointer, which gives null instead.
    quest.Measure(dynamic_cast<WorkModuleController&>(*Module()).Workers().CountStream());
}

TokenList AssignWorkersQuestInfo::DescriptionTokens(const Quest& quest) const {
    return Tokens::Append(QuestInfo::DescriptionTokens(quest), Tokens::Module(Module()->Name()));
}

bool AssignWorkersQuestInfo::CreationConditionMet() const {
    // Covers a missing module too, since a dynamic_cast of null gives null.
    return dynamic_cast<const WorkModuleController*>(Module()) != nullptr;
}

void UpgradeAnyModuleQuestInfo::Follow(Quest& quest) const {
    using Upgraded = ModuleCreateOrUpgradeAnalyticMessage;
    // The modes are looked up for each message, not once at the start, so the answer is right
    // after the player moves to another city. Messages about constructions that aren't finished
    // are passed over.
    quest.Count(Message::Receive<Upgraded>().Where([](const Upgraded& message) {
        const VirodaMode* cities = VirodaMode::Get();
        return message.IsFinished && ((cities && cities->IsInLastCity()) || Game::IsIn<EventsMode>());
    }));
}

Callback<void()> UpgradeAnyModuleQuestInfo::HelperAction() const {
    return WayInOwnCity([] {
        // The city is looked up when the callback runs, and there may be none by then.
        if (!ICenter::Current()) return;
        // One that can grow at once, or else one whose equipment must grow first.
        for (const bool isReady : {true, false}) {
            // The first round takes a module that passes CanBeUpgraded as well, the second any
            // that could start construction. The return ends both rounds at the first match; if
            // nothing matches, nothing opens.
            for (ModuleController* module : ICenter::Current()->Modules()) {
                if (module->IsConstructing() || !module->CanStartConstruction(false)) continue;
                if (isReady && !module->CanBeUpgraded()) continue;
                PointAt(QuestContext::UpgradeModule);
                return OpenModule(*module);
            }
        }
    });
}

void FinishCityCenter::Follow(Quest& quest) const {
    // The present city is the starting point, and later arrivals must lie beyond it. Begun in city
    // 2, a move to 2 or 1 is ignored, while a move to 3 is measured as 3. The index is captured by
    // value because the filter outlives this call.
    const int begunIn = VirodaMode::Get()->Home().Index();
    quest.SetSavedValue(begunIn);
    quest.Measure(Message::Receive<RelocationMessage>()
                      .Select([](const RelocationMessage& message) { return message.centerIndex; })
                      .Where([begunIn](int index) { return index > begunIn; }));
}

TokenList FinishCityCenter::DescriptionTokens(const Quest& quest) const {
    return Tokens::Append(QuestInfo::DescriptionTokens(quest), Tokens::Level(requiredValue));
}

Callback<void()> FinishCityCenter::HelperAction() const { return WayByScenario(helpScenario); }

void FinishCityCenter::Describe(Fields& fields) {
    QuestInfo::Describe(fields);
    FIELDS(helpScenario);
}

// ---- resources ----

TokenList AmountQuestInfo::DescriptionTokens(const Quest& quest) const {
    // Replaces the base tokens instead of adding to them. The amount comes from the quest, as it
    // was drawn for that quest and `requiredValue` doesn't hold it.
    return {Tokens::Amount(quest.RequiredValue()), Tokens::Resource(NameOfResource(requirement.type))};
}

SpriteSource AmountQuestInfo::Icon() const { return dawn::Icon(requirement.type); }

void AmountQuestInfo::ModifyRequiredValues(float modifier, int number) {
    // The first quest keeps its amount, and each later one adds the modifier once more: with 0.5,
    // number 1 gives a factor of 1, number 2 gives 1.5 and number 3 gives 2.
    requirement.Modify(1 + static_cast<float>(number - 1) * modifier);
}

void AmountQuestInfo::Describe(Fields& fields) {
    ModuleQuestInfo::Describe(fields);
    FIELDS(requirement);
}

void ResourceQuestInfo::Follow(Quest& quest) const {
    // Losses are filtered out, so spending doesn't undo progress: of +50, -20 and +10, the quest
    // is handed 50 and 10.
    quest.Count(Changes(requirement.type).Where([](BigNumber delta) { return delta > BigNumber::Zero; }));
}

Callback<void()> ResourceQuestInfo::HelperAction() const {
    // The order matters: IsStarsFromEventModule uses the current city unchecked, and a module that
    // was found proves there is one.
    if (!Module() || !IsStarsFromEventModule()) return WayToModule(module);
    return WayToModule(module, QuestContext::EventStars);
}

// Holds back one case: a production resource asked for by an endless list while it is still
// locked. Other resources and other parents pass at once. If production or the resource can't be
// found, it counts as locked.
bool ResourceQuestInfo::InnerActivationConditionMet(const IQuestParent& parent) const {
    if (!IsProductionResource(requirement.type)) return true;
    if (!dynamic_cast<const EndlessListQuestProvider*>(&parent)) return true;
    const auto production = ProductionController::Current();
    const ProductionResource* resource = production ? production->TryGetResource(requirement.type) : nullptr;
    return resource && resource->IsUnlocked();
}

// Call it only while there is a current city. Roguelite is an event too, but its stars don't count
// as coming from the module.
bool ResourceQuestInfo::IsStarsFromEventModule() const {
    const auto event = ICenter::Current()->EventId();
    return requirement.type == Currency::EventLevelResource && event && event != EventID::Roguelite;
}

void SpendResourceQuestInfo::Follow(Quest& quest) const { quest.Count(Spending(requirement.type)); }

Callback<void()> SpendResourceQuestInfo::HelperAction() const {
    // A scenario set for the quest takes precedence over the way to the module.
    return helpScenario.empty() ? WayToModule(module) : WayByScenario(helpScenario);
}

void SpendResourceQuestInfo::Describe(Fields& fields) {
    AmountQuestInfo::Describe(fields);
    FIELDS(helpScenario);
}

void SpendOilQuestInfo::Follow(Quest& quest) const {
    using Changed = CurrencyAmountChangedMessage;
    // The message reports changes of various currencies, hence the filter by oil. A change of -5
    // is then counted as 5.
    quest.Count(Message::Receive<Changed>()
                    .Where([](const Changed& change) {
                        return change.currency == Currency::Oil && change.delta < BigNumber::Zero;
                    })
                    .Select([](const Changed& change) { return -change.delta; }));
}

TokenList SpendOilQuestInfo::DescriptionTokens(const Quest& quest) const {
    return {Tokens::Amount(quest.RequiredValue()), Tokens::Resource(NameOfResource(Currency::Oil))};
}

SpriteSource SpendOilQuestInfo::Icon() const { return dawn::Icon(Currency::Oil); }

Callback<void()> SpendOilQuestInfo::HelperAction() const { return WayToModule(Places::Module_Oil); }

// ---- survivors ----

void DinnerQuestInfo::Follow(Quest& quest) const { quest.Count(Message::Receive<DinnerFinishedMessage>()); }

// ---- the player ----

void WatchAdsQuestInfo::Follow(Quest& quest) const { quest.Count(Message::Receive<AdRewardMessage>()); }

// AmountQuestInfo and ModuleQuestInfo are left out, as they serve just as bases. A new quest class
// needs its line here, and its place in FulfilByPlaying is a separate choice: the level, worker
// and earning quests aren't in that list.
void RegisterQuests(Types& types) {
    types.Add<QuestID>(21087);
    types.Add<QuestsSettings>(21044);
    types.Add<QuestsStatus>(21045);
    types.Add<QuestListStatus>(30012);
    types.Add<EndlessQuestListStatus>(30011);
    types.Add<QuestsController>(21043);
    types.Add<QuestList>();
    types.Add<QuestsUiConfig>();

    types.Add<AssignWorkersQuestInfo>();
    types.Add<DinnerQuestInfo>();
    types.Add<FinishCityCenter>();
    types.Add<ModuleLevelQuestInfo>();
    types.Add<ModulePropertyLevelQuestInfo>();
    types.Add<ResourceQuestInfo>();
    types.Add<SpendOilQuestInfo>();
    types.Add<SpendResourceQuestInfo>();
    types.Add<UpgradeAnyModuleQuestInfo>();
    types.Add<WatchAdsQuestInfo>();
    FulfilByPlaying<DinnerQuestInfo, FinishCityCenter, SpendOilQuestInfo, SpendResourceQuestInfo,
                    UpgradeAnyModuleQuestInfo, WatchAdsQuestInfo>();
    RegisterHeroQuests(types);
    RegisterConditions(types);
}

}  // namespace dawn
