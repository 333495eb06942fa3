/*
 * Gives a run its own collection of heroes, made from the card set of its difficulty. Cache
 * settles which hero manages which module and keeps that in a saved map. PrepareLoad then loads
 * only the heroes in this map and makes the collection the current one, so the map must be filled
 * before. The account's cards are read for the choice and the starting levels, but not changed.
 */
#include "game/roguelite/RogueliteCards.h"

#include "game/roguelite/RogueliteEvent.h"

namespace dawn {

// The order of the list is the priority: if the player has the second and third of three heroes,
// the second is chosen. Without an account collection no hero counts as unlocked. The answer can
// change when the player unlocks a card, which is why a run uses the cached one.
CardID RogueliteCardInfo::GetCardID() const {
    const auto* account = ICardCollection::OfAccount();
    for (CardID id : cards) {
        const CharacterCard* card = account ? account->GetCard(id) : nullptr;
        if (card && card->IsUnlocked()) return id;
    }
    return cards.empty() ? CardID::None : cards.back();
}

void RogueliteCardInfo::Describe(Fields& fields) {
    FIELDS(moduleRefContext);
    FIELD(cards, AtLeast(1));
}

std::vector<CardID> RogueliteCardSetConfig::Cards() const {
    std::vector<CardID> all;
    for (const RogueliteCardInfo& info : set) all.push_back(info.GetCardID());
    return all;
}

void RogueliteCardSetConfig::Describe(Fields& fields) {
    FIELDS(levelUpgradeCost);
    FIELD(maxLevelMultiplier, AtLeast(1));
    FIELDS(virodaMultiplier, set);
}

void RogueliteCardsStatus::Cache(const RogueliteCardSetConfig& config) {
    // Cleared first, so that no module of an earlier set stays in the map.
    cachedSet.Clear();
    for (const RogueliteCardInfo& info : config.set) cachedSet.Set(info.moduleRefContext, info.GetCardID());
}

bool RogueliteCardsStatus::Has(CardID card) const {
    for (const auto& [module, hero] : cachedSet) {
        if (hero == card) return true;
    }
    return false;
}

// ---- the collection ----

RogueliteCardCollectionController* RogueliteCardCollectionController::Current() {
    // The registered collection can be another kind than this one; the cast then gives null.
    return dynamic_cast<RogueliteCardCollectionController*>(ServicesRegistry::Get<ICardCollection>());
}

void RogueliteCardCollectionController::PrepareLoad(Lifetime& whileLoaded) {
    configs = OfAccount()->GetEntity().GetStaticComponent<CharacterCardCollectionSettings>()->cards;
    // CardConfigs() hands out this list, so it is cut down to the heroes of the run before Load.
    std::erase_if(configs, [](const auto& config) {
        return !config || !RogueliteEventController::Get()->Cards().Has(config->cardID);
    });
    CharacterCardCollectionController::Load();
    RegisterAsCurrent(whileLoaded);
}

std::shared_ptr<CharacterCard> RogueliteCardCollectionController::CreateCard(
    const CharacterCardConfig& config, std::shared_ptr<CharacterCardData> data) const {
    // The card keeps a reference to this config, which must therefore be set and outlive the card.
    return std::make_shared<RogueliteCharacterCard>(config, std::move(data),
                                                    *RogueliteEventController::Get()->CurrentDifficulty().cardsConfig);
}

// The hero named by the caller is ignored, as the run's own assignment decides.
CardID RogueliteCardCollectionController::ManagerOf(RefContext module, CardID) const {
    return RogueliteEventController::Get()->GetModuleManager(module);
}

RogueliteCardCollectionController::Cards RogueliteCardCollectionController::GetSortedUnlockedCards() const {
    Cards cards = CharacterCardCollectionController::GetSortedUnlockedCards();
    std::erase_if(cards, [](const CharacterCard* card) { return !card->IsWorking(); });
    return cards;
}

CharacterCardData& RogueliteCardCollectionController::DataOf(const CharacterCard& card) const {
    return *GetEntity().GetInstanceComponent<CharacterCardCollectionStatus>()->GetData(card.ID());
}

void RogueliteCardCollectionController::TakeLevelsOfAccount() {
    for (const auto& card : All()) {
        // Heroes already unlocked in this run are skipped, so calling this again does not
        // overwrite levels gained in it.
        if (card->IsUnlocked()) continue;
        const CharacterCard* own = OfAccount() ? OfAccount()->GetCard(card->ID()) : nullptr;
        CharacterCardData& data = DataOf(*card);
        data.starLevel = CharacterCard::MaxStarLevel;
        // A hero at level 14 on the account begins at 14, and one the player does not have begins
        // at 1.
        data.level = own && own->IsUnlocked() ? own->Level().Get() : 1;
    }
}

void RogueliteCardCollectionController::ResetLevels() {
    // Applies to unlocked heroes too, and leaves their stars as they are.
    for (const auto& card : All()) DataOf(*card).level = 1;
}

}  // namespace dawn
