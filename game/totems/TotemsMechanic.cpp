/*
 * Keeps the player's totems: a list of live Totem objects, each sharing its TotemData with the
 * saved status, so a changed amount is at once what will be saved. SetEntity must run before
 * Initialize, which builds the list from the status through the pointers set there. Later lookups
 * add entries when a kind and rarity is asked for the first time. Granting and melting both add
 * through AddTotem and publish messages, and those messages fill in their own analytics from the
 * mechanic's counts.
 */
#include "game/totems/TotemsMechanic.h"

#include <algorithm>
#include <numeric>

#include "engine/text/Text.h"
#include "framework/core/MessageService.h"
#include "framework/entities/EntityRx.h"
#include "framework/scenarios/Tutorial.h"
#include "game/modes/VirodaMode.h"
#include "game/modules/Center.h"
#include "game/modules/Module.h"
#include "game/resources/Payments.h"
#include "game/totems/TotemsModuleController.h"

namespace dawn {

#define TOTEMS_MECHANIC_TUTORIALS(X) X(C3_Totem, 159) X(C3_TotemEvolve, 160)
MORE_NAMES(AuxiliaryTutorialType, Tutorials, TOTEMS_MECHANIC_TUTORIALS)

// ---- what is set and saved ----

const TotemConfig* TotemsSettingsComponent::GetTotemConfig(int32_t id) const {
    // Empty handles in the list are passed over; an unknown id gives null.
    const auto found = std::ranges::find_if(all, [id](const auto& one) { return one && one->Id() == id; });
    return found == all.end() ? nullptr : found->Get();
}
const TotemConfig* TotemsSettingsComponent::GetTotemConfig(std::string_view stringId) const {
    const auto found =
        std::ranges::find_if(all, [stringId](const auto& one) { return one && one->StringId() == stringId; });
    return found == all.end() ? nullptr : found->Get();
}
void TotemsSettingsComponent::Describe(Fields& fields) {
    // Melting must take at least two totems to make one.
    FIELD(TotemsToUpgrade, AtLeast(2));
    FIELDS(all);
}

// Keeps one entry for each pair of kind and rarity. A new one starts with an amount of 0 and
// becomes part of what is saved, even if the player never gets such a totem.
std::shared_ptr<TotemData> TotemsStatusComponent::GetOrCreateData(const TotemID& id) {
    const auto found = std::ranges::find_if(totems, [&id](const auto& one) { return one->ID == id; });
    if (found != totems.end()) return *found;
    totems.push_back(std::make_shared<TotemData>());
    totems.back()->ID = id;
    return totems.back();
}

void TotemsStatusComponent::Save(SaveStream& s) {
    // From 2400 on, the stream handles the list as objects. The older form has only the contents
    // of each entry, so the entry is made here before it is read.
    if (s.Since(2400)) return s.ObjectList(totems);
    s.List(totems, [&s](std::shared_ptr<TotemData>& one) {
        one = std::make_shared<TotemData>();
        one->Save(s);
    });
}

// ---- to life ----

void TotemsMechanic::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    settings = &e.Settings<TotemsSettingsComponent>();
    status = &e.GetOrAddComponent<TotemsStatusComponent>();
    ServicesRegistry::Register(UntilDisabled(e), *this);
}

Task<bool> TotemsMechanic::Initialize(CancellationToken cancel) {
    totems.clear();
    // Builds the live list anew, so a second call does not double it.
    for (const auto& data : status->totems) {
        const TotemConfig* config = settings->GetTotemConfig(data->ID.ID);
        // Data whose kind is no longer in the settings gets no Totem, but stays in the status and
        // is saved again.
        if (!config) continue;
        // Written back into the data, because GetExistingTotem replaces Default in the same way
        // before it compares. Without this, the lookup would miss the entry and make a second one.
        if (data->ID.Rarity == TotemRarity::Default) data->ID.Rarity = config->rarity;
        totems.push_back(std::make_unique<Totem>(*config, data));
    }
    return EntityController::Initialize(cancel);
}

// ---- whether the player knows them ----

bool TotemsMechanic::IsKnown(AuxiliaryTutorialType scenario, bool hasAny) {
    if (!Game::IsIn<VirodaMode>() || !ICenter::Current()) return false;
    // Past number 3 the player is taken to know totems, even without having any. Up to 3, it takes
    // an entry in the list and a tutorial that is running or completed.
    if (ICenter::Current()->Farthest().Number() > 3) return true;
    const auto* tutorial = ServicesRegistry::Get<Tutorial>();
    return hasAny && tutorial && tutorial->IsScenarioCompletedOrRunning(scenario);
}
bool TotemsMechanic::IsAvailable() const { return IsKnown(Tutorials::C3_Totem, !totems.empty()); }
bool TotemsMechanic::IsEvolvingAvailable() const { return IsKnown(Tutorials::C3_TotemEvolve, !totems.empty()); }

bool TotemsMechanic::HasTotemsToEvolve() const {
    return std::ranges::any_of(totems, [this](const auto& totem) {
        // Each kind and rarity is counted by itself, and those that stand in modules count too.
        // With 3 needed, 2 Common and 1 CommonPlus of a kind are not enough; 3 Legendary are not
        // either, as they have no next rarity.
        return totem->Total() >= settings->TotemsToUpgrade && CanBeUpgraded(totem->Rarity());
    });
}

// ---- looking for them ----

Totem* TotemsMechanic::GetExistingTotem(const TotemID& id) {
    const TotemConfig* config = settings->GetTotemConfig(id.ID);
    return config ? &GetExistingTotem(*config, id.Rarity) : nullptr;
}
Totem* TotemsMechanic::GetExistingTotem(std::string_view stringId, TotemRarity rarity) {
    const TotemConfig* config = settings->GetTotemConfig(stringId);
    return config ? &GetExistingTotem(*config, rarity) : nullptr;
}
// Finds the entry or makes it, so it always gives a Totem. The new one joins both the live list
// and the status. Default means the kind's own rarity: for a kind that is Rare, asking for Default
// and for Rare gives the same object.
Totem& TotemsMechanic::GetExistingTotem(const TotemConfig& config, TotemRarity rarity) {
    const TotemID id{config.Id(), rarity == TotemRarity::Default ? config.rarity : rarity};
    const auto found = std::ranges::find_if(totems, [&id](const auto& totem) { return totem->ID() == id; });
    // The list holds pointers, so references to Totems stay valid when it grows.
    return found != totems.end() ? **found
                                 : *totems.emplace_back(std::make_unique<Totem>(config, status->GetOrCreateData(id)));
}

template <class Fits>
static std::vector<Totem*> Select(const std::vector<std::unique_ptr<Totem>>& totems, Fits fits) {
    std::vector<Totem*> selected;
    for (const auto& totem : totems) {
        if (fits(*totem)) selected.push_back(totem.get());
    }
    return selected;
}
TotemsMechanic::Totems TotemsMechanic::GetExistingTotems() const {
    // Leaves out entries that were only looked up, or whose last totem was melted.
    return Select(totems, [](const Totem& totem) { return totem.Total() > 0; });
}
TotemsMechanic::Totems TotemsMechanic::GetExistingTotemsForType(TotemType type) const {
    // Unlike GetExistingTotems, this includes entries with a total of 0.
    return Select(totems, [type](const Totem& totem) { return totem.Type() == type; });
}
bool TotemsMechanic::HasAnyTotemsOfType(TotemType type) const {
    return std::ranges::any_of(totems,
                               [type](const auto& totem) { return totem->Type() == type && totem->Total() > 0; });
}
// Available means that at least one is not booked: with a total of 2 and both in modules, the
// answer is false.
bool TotemsMechanic::HasAnyAvailableTotemsOfType(TotemType type) const {
    return std::ranges::any_of(totems,
                               [type](const auto& totem) { return totem->Type() == type && totem->IsAvailable(); });
}

// ---- getting and melting them ----

Totem& TotemsMechanic::AddTotem(const TotemConfig& config, TotemRarity rarity, int amount) {
    Totem& totem = GetExistingTotem(config, rarity);
    totem.data->TotalAmount = totem.data->TotalAmount + amount;
    return totem;
}

void TotemsMechanic::GrantTotem(const TotemConfig& config, int amount, const CurrencyAddContext& context) {
    // A grant gives the kind's own rarity; higher ones come from melting.
    AddTotem(config, config.rarity, amount);
    Message::Publish(EarnedMessage{});
    Message::Publish(TotemGetMessage(config, context.IsIgnored() ? "unknown" : context.SourceOfSink()));
}

// Only adds the better totem. The caller must take away the melted ones, as TotemEquation::Upgrade
// does with TryRemoveTotem. Null, with nothing changed, for a rarity that has no next one.
Totem* TotemsMechanic::TryEvolveTotem(const Totem& totem) {
    if (!CanBeUpgraded(totem.Rarity())) return nullptr;
    const TotemRarity source = totem.Rarity();
    Totem& result = AddTotem(totem.Config(), GetNextRarity(source), 1);
    // Published after the amount is raised, so the counts already include the new totem.
    Message::Publish(TotemUpgradedMessage(source, result.Rarity(), result));
    return &result;
}

// Takes totems away, first out of the named modules and then out of others if too few are left.
// With a total of 3, all placed, and one removed without naming a module, 2 remain for 3 places,
// so one more module must give up its totem. When the player has fewer than the amount, nothing
// changes and the answer is false.
bool TotemsMechanic::TryRemoveTotem(Totem& totem, int amount,
                                    const std::vector<Handle<ModuleController>>& releaseModules) {
    if (totem.Total() < amount) return false;
    for (const auto& module : releaseModules) {
        // An empty handle stands for a totem that was in no module.
        if (module) TotemsModuleController::Release(*module, totem);
    }
    totem.data->TotalAmount = totem.data->TotalAmount - amount;
    // Goes through a copy, since releasing may change the totem's own list. The condition is read
    // again for each module, so the rest keep their totems once the booked number fits the total.
    for (const auto& module : std::vector(totem.Modules())) {
        if (totem.Used() > totem.Total()) TotemsModuleController::Release(*module, totem);
    }
    return true;
}

void TotemsMechanic::DebugGrantAllTotems() {
    // Goes the usual way of granting, so messages are published for each kind.
    for (const auto& config : settings->all) GrantTotem(*config, 1);
}

// ---- in modules ----

void TotemsMechanic::OnTotemPlaced(ModuleController& module, const Totem* placed, const Totem* old) const {
    const TotemCounts used = UsedCounts();
    // Free places are all places in built modules less all booked totems: 9 places and 2 booked
    // give 7. The number is taken now and kept in the message, while the other counts are read
    // when the parameters are filled in.
    const int freeSlots = TotalSlots() - std::accumulate(used.begin(), used.end(), 0);
    Message::Publish(TotemPlacedMessage(module, placed, old, freeSlots));
}

int TotemsMechanic::TotalSlots() {
    int slots = 0;
    // Without a center there are no modules, and so no places.
    if (!ICenter::Current()) return slots;
    for (const ModuleController* module : ICenter::Current()->Modules())
        slots += module->IsBuilt() ? module->Totems().MaxSlots() : 0;
    return slots;
}

// ---- analytics ----

template <class Count>
static TotemCounts CountsOf(const std::vector<std::unique_ptr<Totem>>& totems, Count count) {
    TotemCounts counts{};
    // The rarity's number is the index, and all kinds of one rarity are added up: 2 of one Rare
    // kind and 3 of another make 5 at index 3.
    for (const auto& totem : totems) counts[static_cast<size_t>(totem->Rarity())] += count(*totem);
    return counts;
}
TotemCounts TotemsMechanic::TotalCounts() const {
    return CountsOf(totems, [](const Totem& totem) { return totem.Total().Get(); });
}
TotemCounts TotemsMechanic::UsedCounts() const {
    return CountsOf(totems, [](const Totem& totem) { return totem.Used(); });
}

std::string AsJson(const TotemCounts& counts) {
    Json json = Json::Object();
    // Starts at 1, because index 0 is Default, which is not a rarity of its own. Rarities with a
    // count of 0 are written too.
    for (size_t i = 1; i < counts.size(); ++i) json.Set(ToAnalyticsName(static_cast<TotemRarity>(i)), counts[i]);
    return json.Write(JsonLayout::Indented);
}

// Adds what is told of a totem; the values are empty for none.
static void Add(EventParameters& parameters, const TotemConfig* totem, TotemRarity rarity) {
    // All four keys are sent even without a totem, so the events keep the same form.
    parameters.Add("ID", totem ? totem->StringId() : "");
    parameters.Add("type", totem ? ToAnalyticsName(totem->type) : "");
    parameters.Add("effect", totem ? totem->GetEffect(rarity).AnalyticsName() : "");
    parameters.Add("rarity", totem ? ToLower(NameOf(rarity)) : "");
}

void TotemGetMessage::FillInParameters(EventParameters& parameters) const {
    parameters.Add("source", source);
    // The rarity of the kind is right here, as GrantTotem gives no other.
    Add(parameters, &totem, totem.rarity);
    parameters.Add("totem_count", AsJson(TotemsMechanic::Get()->TotalCounts()));
}

void TotemPlacedMessage::FillInParameters(EventParameters& parameters) const {
    // The placed totem may be null; Default is then only a filler, as its name is not written.
    Add(parameters, totem ? &totem->Config() : nullptr, totem ? totem->Rarity() : TotemRarity::Default);
    parameters.Add("totem_sum_count", AsJson(TotemsMechanic::Get()->TotalCounts()));
    parameters.Add("totem_placed_count", AsJson(TotemsMechanic::Get()->UsedCounts()));
    parameters.Add("totem_slots_free_count", freeSlots);
    parameters.Add("placement", module.ModuleInvariant());
    parameters.Add("replaced_totem", oldTotem ? oldTotem->StringId() : "");
}

void TotemUpgradedMessage::FillInParameters(EventParameters& parameters) const {
    // Describes the totem that came out, not those that were melted.
    Add(parameters, &totem.Config(), totem.Rarity());
}

}  // namespace dawn
