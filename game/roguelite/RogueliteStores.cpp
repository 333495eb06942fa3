/*
 * Sells things for a run in two ways. The skill store offers up to ITEMS_COUNT items, whose
 * remaining limits live in a saved status that the store's items share; once Purge has emptied it,
 * the next Initialize asks for a new choice. Equipment packs are counted in another saved status,
 * which EquipmentOfferController changes through references, and they can be unpacked only during
 * an active run.
 */
#include "game/roguelite/RogueliteStores.h"

#include <numeric>

#include "engine/random/Picks.h"
#include "framework/core/TypeAlias.h"
#include "game/roguelite/RogueliteEvent.h"

namespace dawn {

// ---- another few things each time ----

void RogueliteSkillStoreSettings::ItemSettings::Describe(Fields& fields) {
    FIELDS(reward, price);
    FIELD(limit, AtLeast(1));
}

void RogueliteSkillStoreStatus::Save(SaveStream& s) {
    s.List(items, [&s](std::shared_ptr<ItemStatus>& item) {
        // A slot without an object needs one before its fields can be read into it.
        if (!item) item = std::make_shared<ItemStatus>();
        s(*item);
    });
}

std::shared_ptr<IReward> RogueliteSkillStoreItem::Purchase() {
    // The status object is shared with the saved list, so the lower count is saved too. Callers
    // must make sure of IsAvailable first.
    --status->limit;
    return settings.reward.CreateReward();
}

void RogueliteSkillStore::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    settings = &e.Settings<RogueliteSkillStoreSettings>();
    status = &e.GetOrAddComponent<RogueliteSkillStoreStatus>();
}

Task<bool> RogueliteSkillStore::Initialize(CancellationToken cancel) {
    if (status->items.empty()) Refresh();
    else Load();
    return InGameStore::Initialize(std::move(cancel));
}

void RogueliteSkillStore::GenerateItemsData() {
    std::vector<int> ids(settings->items.size());
    std::iota(ids.begin(), ids.end(), 0);
    // Of ten items, six different ones are picked at random; four would all be offered, in the
    // order of the settings.
    if (ids.size() > ITEMS_COUNT) {
        Shuffle(ids);
        ids.resize(ITEMS_COUNT);
    }
    status->items.clear();
    for (int id : ids) {
        status->items.push_back(std::make_shared<RogueliteSkillStoreItem::Status>());
        *status->items.back() = {id, settings->items[static_cast<size_t>(id)].limit};
    }
}

RogueliteSkillStore::Items RogueliteSkillStore::LoadItems() {
    Items items;
    for (const auto& item : status->items) {
        const auto id = static_cast<size_t>(item->id);  // a negative one is far beyond the end
        if (id < settings->items.size())
            items.push_back(std::make_shared<RogueliteSkillStoreItem>(settings->items[id], item));
    }
    return items;
}

// ---- equipment ----

void RogueliteEquipmentConfig::Describe(Fields& fields) {
    FIELDS(name);
    FIELD(currencies, AtLeast(1));
}
void RogueliteStoreEquipmentSettings::Describe(Fields& fields) {
    FIELD(adsOffer, Required());
    FIELD(storeOffer, Required());
}

// Whether the player is in a run that goes on.
static bool IsInRun() {
    // Get() is dereferenced here, so IsRoguelite has to be asked first.
    return ICenter::IsRoguelite() && RogueliteEventController::Get()->Status() == EventStatus::Active;
}

bool EquipmentOfferController::Use() {
    if (amount < 1 || !IsInRun()) return false;
    RewardClaimedSkins skins;
    for (const SingleCurrencyInstance& one : config.currencies) {
        Data(one.type)->Add(one.amount);
        skins.push_back(ClaimedSkinOf(one));
    }
    used = true;
    amount = amount - 1;
    // Comes last, so that listeners already see the lower amount.
    Message::Publish(RewardsClaimedMessage(nullptr, skins));
    return true;
}

void RogueliteStoreEquipmentController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    const auto& settings = e.Settings<RogueliteStoreEquipmentSettings>();
    status = &e.GetOrAddComponent<RogueliteStoreEquipmentStatus>();
    // Both offers keep references to properties in the status, so it must be there before them.
    adsOffer =
        std::make_shared<EquipmentOfferController>(*settings.adsOffer, status->adsOfferUsed, status->adsOffersAmount);
    storeOffer = std::make_shared<EquipmentOfferController>(*settings.storeOffer, status->storeOfferUsed,
                                                            status->storeOffersAmount);
}

// The amounts stay, so packs that were not unpacked carry over to the next run.
void RogueliteStoreEquipmentController::Purge() { status->adsOfferUsed = status->storeOfferUsed = false; }

Gain RogueliteEquipmentOfferConfig::Brings() const { return IsInRun() ? Gain() : Gain::Nothing("{gain.over}"); }

bool RogueliteEquipmentOfferConfig::InnerTryApplyPurchase() {
    const RogueliteEventController* run = RogueliteEventController::Get();
    if (!run) return false;
    // In an active run, an amount of 2 goes to 3 and back to 2. Otherwise Use returns false and
    // the amount stays at 3, and the purchase still counts as applied.
    run->StoreEquipmentController().StoreOffer().Add(1);
    run->StoreEquipmentController().StoreOffer().Use();
    return true;
}

void RegisterRogueliteStores(Types& types) {
    types.Add<RogueliteSkillStoreSettings>(21148);
    types.Add<RogueliteSkillStoreStatus>(21149);
    types.Add<RogueliteSkillStore>(21147);
    types.Add<RogueliteEquipmentConfig>();
    types.Add<RogueliteStoreEquipmentSettings>(21109);
    types.Add<RogueliteStoreEquipmentStatus>(21110);
    types.Add<RogueliteStoreEquipmentController>(21108);
    types.Add<RogueliteEquipmentOfferConfig>();
}

}  // namespace dawn
