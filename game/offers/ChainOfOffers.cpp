/*
 * Runs chains of reward blocks that are taken in order, and saves how far the player got. The
 * controller builds a scope for each container, and the scope an instance for each chain, which
 * works directly on its entry in the saved status. A trigger leads to TryStart, a payment to
 * TryBuy or first to the Sale of its product, and Finish closes the chain when it is bought up or
 * out of time. A scope's activeOffer keeps a second chain from starting beside a running one. The
 * saved status has to be loaded before the scopes are built, because instances hold references
 * into it.
 */
#include "game/offers/ChainOfOffers.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/base/Types.h"
#include "framework/core/MessageService.h"
#include "framework/core/SavedNumbers.h"
#include "framework/core/TypeAlias.h"
#include "framework/entities/EntityRx.h"
#include "framework/time/TimeSystem.h"
#include "game/city/AbsenceNews.h"
#include "game/modes/EventsMode.h"

namespace dawn {

void GiveBought(const std::vector<RewardInfo>& rewards, const PriceImplementation& price) {
    // Just a price in a currency is logged as spent. The other kinds have no currency to name
    // here.
    if (auto* paid = dynamic_cast<const CurrencyPrice*>(&price)) {
        CurrencySpendContext spent("buying_chain_offer");
        spent.SetCurrency(paid->price.type);
        spent.SetAmount(paid->price.amount);
        CurrencyLogger::Spend(spent);
    }
    for (const RewardInfo& info : rewards) {
        Guarded("bought", [&] {
            const std::shared_ptr<IReward> reward = info.CreateReward();
            reward->Claim();
            reward->OnAfterClaimed();
            // The reward is claimed by now, so a missing name costs the log entry and not the
            // reward.
            try {
                CurrencyAddContext added("getting_chain_offer");
                added.SetCurrency(reward->RewardId());
                added.SetAmount(reward->RewardAmount());
                CurrencyLogger::Add(added);
            } catch (const NotImplemented&) {  // analytics have no name for it, such as the skin of a module
            }
        });
    }
}

void ChainOfOffersRewardConfig::Describe(Fields& fields) {
    FIELDS(additionalReward);
    FIELD(rewards, AtLeast(1));
    // TryBuy and Sale dereference the price without a check.
    FIELD(price, Required());
}

int ChainOfOffersConfig::NumberOfAdditionalRewards() const {
    return static_cast<int>(std::ranges::count(rewards, true, &ChainOfOffersRewardConfig::additionalReward));
}

void ChainOfOffersConfig::Describe(Fields& fields) {
    FIELDS(title, subTitle, popup, enableAdditionalReward, additionalReward);
    FIELD(rewards, AtLeast(1));
    FIELDS(triggers);
    // TryStart takes the duration from it when no event is running.
    FIELD(completion, Required());
}

void ChainOfOffersSettings::Describe(Fields& fields) {
    FIELD(configsContainer, Required());
    FIELDS(additionalContainers);
}

// ---- what is saved ----

void ChainOfferStatus::Reset() {
    const int id = ID;
    // Cancelled before it is let go, so that the timer of the old run cannot finish the new one.
    if (timer) timer->Cancel();
    timer = nullptr;
    currentBlockIndex = additionalRewardProgress = 0;
    // Cleared before finished, since IsActive would be true for a moment if finished went first.
    started = shown = purchased = false;
    finished = false;
    finishTime = {};
    ID = id;
}

// The order of the fields is the format of the save, for reading as well as for writing.
void ChainOfferStatus::Save(SaveStream& s) {
    s(ID, currentBlockIndex, additionalRewardProgress);
    s.ObjectIfExists(timer);
    s(started, finished, shown, finishTime, purchased);
}

// Creates the entry when a chain is first asked for. The entries are held by pointer, so the
// reference outlasts additions to the map, but not a load, which replaces them.
ChainOfferStatus& ChainOfOffersStatus::GetOfferStatus(const Asset& config) {
    auto& status = offers[config.Id()];
    if (!status) status = std::make_shared<ChainOfferStatus>();
    status->ID = config.Id();
    return *status;
}

void ChainOfOffersStatus::Save(SaveStream& s) {
    if (s.Since(3000)) {
        std::vector<std::shared_ptr<ChainOfferStatus>> all;
        for (const auto& [id, status] : offers) all.push_back(status);
        s.List(all, [&s](std::shared_ptr<ChainOfferStatus>& status) {
            // While loading, the list hands in empty pointers that need an object to read into.
            if (!status) status = std::make_shared<ChainOfferStatus>();
            status->Save(s);
        });
        // Saving is done here. What follows rebuilds the map from the entries that were read.
        if (!s.IsLoading()) return;
        offers.Clear();
        for (const auto& status : all) offers.Set(status->ID, status);
        return;
    }
    // Older games had one chain at a time.
    struct Completed {
        int id = 0;
        DateTime time;
        bool isPurchased = false;
        void Save(SaveStream& s) { s(id, time, isPurchased); }
    };
    auto current = std::make_shared<ChainOfferStatus>();
    std::vector<Completed> completed;
    s(current->ID, current->currentBlockIndex, current->additionalRewardProgress);
    s.ObjectIfExists(current->timer);
    s(completed);
    offers.Clear();
    // An ID of 0 means that no chain was stored. The whole old record has been read by now, so the
    // stream stands behind it.
    if (current->ID == 0) return;
    // A current chain that the old list does not show as purchased counts as started. Load then
    // lets its timer go on, or ends it as expired if it has none.
    const bool isDone =
        std::ranges::any_of(completed, [&](const Completed& one) { return one.id == current->ID && one.isPurchased; });
    current->purchased = isDone;
    current->finished = isDone;
    current->started = !isDone;
    offers.Set(current->ID, current);
}

// ---- one chain ----

// None for a block that costs no money.
static ChainOfOffersPurchaseConfig* ProductOf(const ChainOfOffersConfig& chain, int block) {
    const auto* price = dynamic_cast<InAppPrice*>(chain.rewards[static_cast<size_t>(block)].price.get());
    return price ? price->purchaseConfig.Get() : nullptr;
}

// A product may stand for several blocks. It pays for the last of them that the player has come to.
bool ChainOfferInstance::Sale::TryBuy() {
    // The sale's own block stands if the player has not come to any block with this product.
    int meant = block;
    // With one product on blocks 0 and 2 and the player at block 1, this finds block 0, and at
    // block 2 it finds block 2. The second limit is needed because the index equals the number of
    // blocks after the last one.
    for (int i = 0; i <= chain.CurrentBlockIndex() && i < static_cast<int>(chain.config.rewards.size()); ++i) {
        if (ProductOf(chain.config, i) == ProductOf(chain.config, block)) meant = i;
    }
    // Payment for the current block moves the chain on. For another block its rewards are given
    // below, and the progress stays as it is.
    if (chain.CurrentBlockIndex() == meant) return chain.TryBuy();
    const ChainOfOffersRewardConfig& paid = chain.config.rewards[static_cast<size_t>(meant)];
    GiveBought(paid.rewards, *paid.price);
    return true;
}

void ChainOfferInstance::Load() {
    loaded.Renew();
    sales.clear();
    // The upper limit is the number of blocks itself, which stands for a chain bought to the end.
    LimitSaved(status.currentBlockIndex, 0, static_cast<int>(config.rewards.size()));
    for (int block = 0; block < static_cast<int>(config.rewards.size()); ++block) {
        ChainOfOffersPurchaseConfig* product = ProductOf(config, block);
        // With a product on several blocks the last Sale replaces the earlier ones, which is why
        // Sale::TryBuy looks for the block that is meant. This is set up for finished chains, too,
        // so a late payment still finds its block.
        if (product) product->offerInstance = sales.emplace_back(std::make_shared<Sale>(*this, block));
    }
    if (status.finished) return;
    if (status.started) {
        // It may have had more blocks once.
        if (CurrentBlockIndex() == static_cast<int>(config.rewards.size())) Finish(false);
        else if (const auto timer = status.timer) timer->Restart(loaded, [this] { Finish(true); });
        else Finish(true);
    } else {
        config.triggers.Trigger().Subscribe(loaded, [this] { TryStart(); });
    }
}

// The old subscriptions end before the status is cleared. Load then finds a chain that has not
// started, and subscribes to the trigger again.
void ChainOfferInstance::Reset() {
    if (scope.activeOffer.Get().get() == this) scope.activeOffer = nullptr;
    Unload();
    status.Reset();
    Load();
}

// A refused start changes nothing, and the chain goes on listening to its trigger. A finished
// chain needs Reset before it can start again.
bool ChainOfferInstance::TryStart() {
    if (scope.activeOffer.Get() || status.started || status.finished) return false;
    status.currentBlockIndex = status.additionalRewardProgress = 0;
    const auto* event = EventsMode::Get() ? EventsMode::Get()->CurrentEvent() : nullptr;
    // During an event the chain lasts as long as the event does, whatever its completion says.
    const TimeSpan duration = event ? event->TimeLeft() : TimeSpan::FromHours(config.completion->GetDurationInHours());
    status.timer = TimeSystem::Get().AddTimer(loaded, duration, [this] { Finish(true); });
    status.started = true;
    // Set last, so whoever watches activeOffer finds a chain with its timer running.
    scope.activeOffer = shared_from_this();
    return true;
}

// What stands free behind a block that was bought belongs to that.
void ChainOfferInstance::PayFreeBlocks() {
    std::vector<RewardInfo> earned;
    int& next = status.currentBlockIndex;
    // The reference moves the saved index along, so a second call does not give the same blocks
    // again. With blocks 2 and 3 free, block 4 for money and the index at 2, it gives two blocks
    // and stops at 4. At index 0 nothing was bought, and nothing is given.
    for (; next > 0 && next < static_cast<int>(config.rewards.size()); ++next) {
        const ChainOfOffersRewardConfig& block = config.rewards[static_cast<size_t>(next)];
        if (!dynamic_cast<const FreePrice*>(block.price.get())) break;
        earned.insert(earned.end(), block.rewards.begin(), block.rewards.end());
    }
    if (const auto* chains = ChainOfOffersController::Current())
        PayAtTheEnd(UntilDisabled(chains->GetEntity()), {.sign = "🧺", .text = "{chain.over}"}, earned,
                    CurrencyAddContext("getting_chain_offer"));
}

// This can run twice for a chain: once when time is up, and again when a late payment takes the
// last block. The second run turns purchased to true.
void ChainOfferInstance::Finish(bool expired) {
    if (expired) PayFreeBlocks();
    if (status.timer) {
        status.finishTime = status.timer->FinishTime();
        status.timer->Cancel();
    }
    status.finished = true;
    status.purchased = !expired;
    // Another one may run already, if the last block was paid for and came late.
    if (scope.activeOffer.Get().get() == this) scope.activeOffer = nullptr;
    finished.Emit();
}

bool ChainOfferInstance::TryBuy() {
    const int index = CurrentBlockIndex();
    if (index >= static_cast<int>(config.rewards.size())) return false;
    const ChainOfOffersRewardConfig& block = config.rewards[static_cast<size_t>(index)];
    // The index moves before anything is given, so code reached from the rewards sees the next
    // block as current.
    status.currentBlockIndex = index + 1;
    GiveBought(block.rewards, *block.price);
    // Only marked blocks raise the progress. With three of them the gift comes with the third, and
    // comparing for equality keeps it from coming again.
    if (block.additionalReward && ++status.additionalRewardProgress == config.NumberOfAdditionalRewards()) {
        gift = config.additionalReward.CreateReward();
        gift->Claim();
    }
    Message::Publish(ChainOfferBoughtMessage(config.Name(), index, *block.price));
    // The message above names the block that was bought, the stream the one after it: block 0 is
    // reported as step 0 and emits 1.
    bought.Emit(index + 1);
    // Listeners of bought had their chance to take the gift and announce it. If it is still here,
    // it is shown now.
    if (const auto unannounced = TakeGift()) unannounced->OnAfterClaimed();
    if (index + 1 == static_cast<int>(config.rewards.size())) Finish(false);
    else if (status.finished) PayFreeBlocks();  // it ran out while he paid
    return true;
}

// ---- all of them ----

ChainOfferScope::ChainOfferScope(const ChainOfOffersConfigContainer& container, ChainOfOffersStatus& status)
    : container(container) {
    for (const auto& config : container.configs) {
        if (config)
            instances.push_back(std::make_shared<ChainOfferInstance>(*this, *config, status.GetOfferStatus(*config)));
    }
}

void ChainOfferScope::Load() {
    for (const auto& instance : instances) {
        // Must come before Load, which may finish the chain at once and then clears activeOffer.
        // The other way round an ended chain would be left active.
        if (instance->IsActive()) activeOffer = instance;
        instance->Load();
    }
}

// The status stays as it is, so a started chain goes on at the next Load.
void ChainOfferScope::Unload() {
    for (const auto& instance : instances) instance->Unload();
    activeOffer = nullptr;
}

void ChainOfOffersController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    settings = e.GetStaticComponent<ChainOfOffersSettings>();
    status = &e.GetOrAddComponent<ChainOfOffersStatus>();
}

void ChainOfOffersController::Load() {
    if (!settings) return;
    std::vector containers = settings->additionalContainers;
    // The main container goes first because MainOfferScope returns the first scope.
    containers.insert(containers.begin(), settings->configsContainer);
    // Instances keep a reference to their scope, so each scope lives on the heap and does not move
    // when the vector grows.
    for (const auto& container : containers) scopes.push_back(std::make_unique<ChainOfferScope>(*container, *status));
    for (const auto& scope : scopes) scope->Load();
}

void ChainOfOffersController::Unload() {
    // The list is emptied first, so a second call, such as Disable after Unload, finds nothing to
    // do.
    for (const auto& scope : std::exchange(scopes, {})) scope->Unload();
}

void ChainOfOffersController::Reset(const ChainOfOffersConfig& config) {
    for (const auto& scope : scopes) {
        for (const auto& chain : scope->Instances()) {
            // A loaded chain is reset through its instance, which also renews its subscriptions
            // and gives up activeOffer. For any other chain clearing the saved state below is
            // enough.
            if (&chain->Config() == &config) return chain->Reset();
        }
    }
    status->GetOfferStatus(config).Reset();
}

// Goes over the saved entries, so chains that no container lists now are cleared as well.
void ChainOfOffersController::Purge() {
    for (const auto& [id, offer] : status->offers) offer->Reset();
}

ChainOfferScope* ChainOfOffersController::GetChainOfferScope(const std::string& id) const {
    const auto found = std::ranges::find_if(scopes, [&id](const auto& scope) { return scope->ID() == id; });
    return found == scopes.end() ? nullptr : found->get();
}

void RegisterChains(Types& types) {
    types.Add<InAppPrice>();
    types.Add<CurrencyPrice>();
    types.Add<AdPrice>();
    types.Add<FreePrice>();
    types.Add<ChainOfOffersConfig>();
    types.Add<ChainOfOffersConfigContainer>();
    types.Add<ChainOfOffersSettings>(40013);
    types.Add<ChainOfOffersStatus>(40014);
    types.Add<ChainOfOffersController>(40012);
}

}  // namespace dawn
