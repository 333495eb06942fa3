/*
 * Makes a CharacterCard for each hero in the settings, joined to his saved data by cardID, and
 * answers lookups, sorted lists and averages from those cards. SetEntity links settings and
 * status; for the GameInstance entity it also calls Load and then registers the collection as a
 * service. Card and status share one data object, so whatever a card changes there is what gets
 * saved. RegisterAsCurrent lets a second collection stand in for a while and brings the former
 * back when its lifetime ends.
 */
#include "game/cards/CharacterCardCollection.h"
#include "framework/core/SavedNumbers.h"
#include "game/cards/BattleRowsUIConfig.h"

#include <algorithm>

#include "framework/core/TypeAlias.h"
#include "framework/entities/EntityRx.h"
#include "game/cards/JokerCards.h"

namespace dawn {

void CharacterCardCollectionSettings::Describe(Fields& fields) { FIELDS(cards, configs, fullCharacterToShards); }

std::shared_ptr<CharacterCardData> CharacterCardCollectionStatus::GetData(CardID id) {
    for (const auto& one : data) {
        if (one->cardID == id) return one;
    }
    // A lookup that finds nothing adds an entry, which is saved from then on.
    data.push_back(std::make_shared<CharacterCardData>());
    data.back()->cardID = id;
    return data.back();
}

void CharacterCardCollectionStatus::Save(SaveStream& s) {
    s.List(data, [&s](std::shared_ptr<CharacterCardData>& one) {
        if (!one) one = std::make_shared<CharacterCardData>();
        one->Save(s);
    });
    s(availableToRoll);
}

float ResourceCoefSettings::RarityCoef(CardRarity rarity) {
    // Asks the account, so the coefficient stays the same while an event's city has its own
    // collection current.
    const auto* account = ICardCollection::OfAccount();
    const auto* settings = account ? account->GetEntity().GetStaticComponent<ResourceCoefSettings>() : nullptr;
    return settings ? settings->rarities.GetOr(rarity, 1) : 1;
}

// ---- the collection ----

CharacterCardCollectionController* CharacterCardCollectionController::OfAccount() {
    // Goes by the rewards service, which SetEntity registers for the GameInstance alone;
    // ICardCollection can point to an event's collection.
    return dynamic_cast<CharacterCardCollectionController*>(ServicesRegistry::Get<ICardCollectionForRewards>());
}

void CharacterCardCollectionController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    settings = &e.Settings<CharacterCardCollectionSettings>();
    status = &e.GetOrAddComponent<CharacterCardCollectionStatus>();
    if (e.Type() == TypeAlias::None || e.Type() != TypeNamed("GameInstance")) return;
    Load();
    RegisterAsCurrent(UntilDisabled(e));
    ServicesRegistry::Register<ICardCollectionForRewards>(UntilDisabled(e), *this);
}

void CharacterCardCollectionController::Load() {
    all.clear();
    for (const auto& config : CardConfigs()) {
        if (!config) continue;
        const auto saved = status->GetData(config->cardID);
        all.push_back(CreateCard(*config, saved));
        LimitSaved(saved->starLevel, 0, CharacterCard::MaxStarLevel);
        // The card itself knows its levels per star, so it has to exist before this limit: 15
        // stars with 10 each allow 150. The limit goes by the most stars, not by those he has.
        LimitSaved(saved->level, 0, all.back()->MaxLevel(CharacterCard::MaxStarLevel));
        for (Property<int>* count : {&saved->shards, &saved->skillLevel, &saved->skillUseAmount})
            LimitSaved(*count, 0, 1'000'000'000);
    }
    if (auto* initial = entity->GetInstanceComponent<InitialCardsStatus>()) {
        // The list is emptied before it is worked through, so a second Load gives nothing again.
        // StarLevelUp unlocks without asking for shards; a hero listed twice gets one more star.
        for (CardID id : std::exchange(initial->cards, {})) {
            if (CharacterCard* card = GetCard(id)) card->StarLevelUp();
            else LogError("The hero " + NameOf(id) + " cannot be given at the beginning: he is not in the game");
        }
    }
}

void CharacterCardCollectionController::RegisterAsCurrent(Lifetime& life) {
    const Handle<ICardCollection> before = ServicesRegistry::Get<ICardCollection>();
    ServicesRegistry::Register<ICardCollection>(life, *this);
    ServicesRegistry::Register<IManagerCards>(life, *this);
    life.Add(Subscription([before] {
        // The former collection may be gone by then, so it takes over only if its entity still has
        // it as controller. It goes through RegisterAsCurrent again, so that it covers both
        // services.
        if (before && before->GetEntity().GetExistingController<ICardCollection>() == before) {
            before->RegisterAsCurrent(UntilDisabled(before->GetEntity()));
        }
    }));
}

CharacterCard* CharacterCardCollectionController::GetCard(CardID id) const {
    for (const auto& card : all) {
        if (card->ID() == id) return card.get();
    }
    return nullptr;
}

CharacterCard& FindHero(CardID id) {
    // Searches the account's collection even in an event's city, and raises also when there is no
    // account collection.
    const auto* heroes = ICardCollection::OfAccount();
    if (CharacterCard* card = heroes ? heroes->GetCard(id) : nullptr) return *card;
    throw ArgumentError("id", Format("Hero with id {0} not found", NameOf(id)));
}

const BaseCardConfig* CharacterCardCollectionController::FindConfig(CardID id) const {
    if (const CharacterCard* card = GetCard(id)) return &card->Config();
    for (const auto& config : settings->configs) {
        if (config && config->cardID == id) return config.Get();
    }
    return nullptr;
}

void CharacterCardCollectionController::SetAsAvailable(CardID id) {
    auto& available = status->availableToRoll;
    if (std::find(available.begin(), available.end(), id) == available.end()) available.push_back(id);
}

void CharacterCardCollectionController::ResetSkills() {
    for (const auto& card : all) card->ResetSkill();
}

// ---- lists ----

namespace {

// The cards that fit, in ascending order of a key.
template <class Fits, class Key>
std::vector<CharacterCard*> Sorted(const std::vector<std::shared_ptr<CharacterCard>>& all, Fits fits, Key key) {
    // Each key is worked out once, not at every comparison, and equal keys keep the order of the
    // collection. The decltype is not evaluated, so the collection may be empty here.
    std::vector<std::pair<decltype(key(*all[0])), CharacterCard*>> keyed;
    for (const auto& card : all) {
        if (fits(*card)) keyed.emplace_back(key(*card), card.get());
    }
    std::stable_sort(keyed.begin(), keyed.end(), [](auto& a, auto& b) { return a.first < b.first; });
    std::vector<CharacterCard*> sorted;
    for (auto& [value, card] : keyed) sorted.push_back(card);
    return sorted;
}

int LockedPriority(const CharacterCard& card) {
    // Steps of 100 keep rarity from outweighing the place: a rarity of 2 gives 2 without a place,
    // 102 in a module and 402 in city 2.
    const LockedMode mode = card.GetLockedMode();
    const int rarity = static_cast<int>(card.Rarity());
    switch (mode.mode) {
        case LockedMode::None: return rarity;
        case LockedMode::Module: return 100 + rarity;
        case LockedMode::Center: return 200 + 100 * mode.centerIndex + rarity;
    }
    throw ArgumentOutOfRange("mode");
}

}  // namespace

bool CharacterCardCollectionController::IsInProgress(const CharacterCard& card) {
    if (card.IsUnlocked()) return false;
    const LockedMode mode = card.GetLockedMode();
    // A built module is enough in the loaded city. Elsewhere a later city has to be unlocked: with
    // 3 as the last one, a hero of city 2 counts and one of city 3 does not.
    if (mode.mode == LockedMode::Module) return card.CurrentModule()->IsBuilt();
    const auto* places = ServicesRegistry::Get<IHeroPlaces>();
    return mode.mode == LockedMode::Center && places && mode.centerIndex < places->LastUnlockedCenterNumber();
}

CharacterCardCollectionController::Cards CharacterCardCollectionController::GetSortedUnlockedCards() const {
    // The minus puts the strongest first while equal ones keep their order.
    return Sorted(
        all, [](auto& card) { return card.IsUnlocked(); }, [](auto& card) { return -card.Power().AsFloat(); });
}

CharacterCardCollectionController::Cards CharacterCardCollectionController::GetSortedInProgressCards() const {
    Cards cards = Sorted(all, &IsInProgress, [](auto& card) { return card.Rarity(); });
    // Reversing also turns round the order among heroes of equal rarity.
    std::reverse(cards.begin(), cards.end());
    return cards;
}

CharacterCardCollectionController::Cards CharacterCardCollectionController::GetSortedLockedCards() const {
    return Sorted(all, [](auto& card) { return !card.IsUnlocked() && !IsInProgress(card); }, &LockedPriority);
}

CharacterCardCollectionController::Cards CharacterCardCollectionController::GetSortedAllCards() const {
    Cards cards = GetSortedUnlockedCards();
    for (const Cards& more : {GetSortedInProgressCards(), GetSortedLockedCards()}) {
        cards.insert(cards.end(), more.begin(), more.end());
    }
    return cards;
}

// ---- numbers ----

int CharacterCardCollectionController::UnlockedCards() const {
    return static_cast<int>(std::count_if(all.begin(), all.end(), [](auto& card) { return card->IsUnlocked(); }));
}

int CharacterCardCollectionController::Average(const Property<int>& (CharacterCard::*value)() const) const {
    const int count = UnlockedCards();
    int sum = 0;
    for (const auto& card : all) {
        if (card->IsUnlocked()) sum += (card.get()->*value)();
    }
    // Levels 3 and 4 average 3, as the division drops the rest. Without unlocked heroes the result
    // is 0 rather than a division by zero.
    return count ? sum / count : 0;
}

void RegisterCards(Types& types) {
    types.Add<CharacterCardCollectionController>(21000);
    types.Add<CharacterCardCollectionSettings>(21001);
    types.Add<CharacterCardCollectionStatus>(21002);
    types.Add<InitialCardsStatus>(21079);
    types.Add<ResourceCoefSettings>(25002);
    RegisterCardSkills(types);
    RegisterJokerCards(types);
    types.Add<CharacterCardConfig>();
    types.Add<HeroGrowth>();
    types.Add<UnitCardConfig>();
    types.Add<FactionConfig>();
    types.Add<RoleConfig>();
    types.Add<BattleRowsUIConfig>();
    types.Add<BattlerHeroStatsConfig>();
    types.Add<PowerWeights>();
}

}  // namespace dawn
