/*
 * Lets the rest of the game show, give and demand things of the board. MergeTwoItem finds the
 * model by its configured element and wraps it in a reward, a reward info or a price; the reward
 * adds to the things that wait beside the board, and the price takes from its tiles. The service
 * is looked up when it is needed, because the board may not be loaded yet.
 */
#include "game/merge/MergeRewards.h"

#include "framework/core/MessageService.h"
#include "framework/localization/Tokens.h"
#include "framework/scenarios/Scenario.h"
#include "framework/ui/GiveWay.h"
#include "framework/ui/Screens.h"
#include "framework/ui/UiManager.h"
#include "game/merge/MergeTwoService.h"
#include "game/modules/Center.h"
#include "game/resources/Payments.h"

namespace dawn {

// ---- how it looks ----

std::string MergeTwoRewardInfo::Description(const TokenList& tokens) const {
    // A copy, as the caller's list is const and a consumable adds its own amount.
    TokenList all = tokens;
    if (const auto* consumable = As<ConsumableModel>(element.Get()))
        all.push_back(Tokens::Amount(consumable->Amount()));
    return virodaDesc ? element->VirodaDescription(all) : element->Description(all);
}

Callback<void()> MergeTwoRewardInfo::RedirectAction() const {
    const auto* board = MergeTwoService::Get();
    if (!board || !board->Energy()) return {};  // it is played in the player's cities
    return [] {
        GoThere([] {
            // Looked up again, because the service can be gone by the time this callback runs.
            if (auto* service = MergeTwoService::Get()) service->OpenMergeScreen("inventory_bubble");
        });
    };
}

// ---- given ----

void MergeTwoReward::Claim(CurrencyAddContext) {
    if (auto* service = MergeTwoService::Get()) service->Level().AddReward(element.Get(), amount.AsInt());
    Message::Publish(EarnedMessage{});
}
RewardClaimedSkins MergeTwoReward::ClaimedSkin() const {
    if (!element) return {};
    return {{.targetType = TargetType::Inventory,
             .rewardInfo = std::make_shared<MergeTwoRewardInfo>(*element, amount.ToString()),
             .amount = amount}};
}

BigNumber MergeTwoInventoryItem::Amount() const {
    auto* service = MergeTwoService::Get();
    return element && service ? service->Level().GetRewardsCount(element.Get()) : 0;
}

// ---- asked for ----

std::shared_ptr<const IResourceSkin> MergeTwoCurrencyInstance::Skin() const {
    if (!element) return std::make_shared<DummyResourceSkin>();
    return std::make_shared<MergeTwoRewardInfo>(*element, "1");
}
Stream<Unit> MergeTwoCurrencyInstance::CurrencyChangedSub() const {
    return element ? element->AvailableInstances().CountStream().AsUnit() : Stream<Unit>();
}
bool MergeTwoCurrencyInstance::CanSpend() const {
    // There is nothing to pay without an element or for a favoured autopilot; otherwise one
    // available instance is enough.
    return !element || IAutoPilot::IsFavoured() || element->CountAvailable() > 0;
}
void MergeTwoCurrencyInstance::Spend(CurrencySpendContext) const {
    auto* service = MergeTwoService::Get();
    // The same exceptions as in CanSpend, so that what was free there takes nothing here.
    if (element && service && !IAutoPilot::IsFavoured()) service->Level().RemoveFromTiles(element.Get());
}

// ---- by name ----

ElementModel* MergeTwoItem::Model() const {
    auto* service = MergeTwoService::Get();
    // Looked up on each call and not kept, since the level is destroyed when the service is
    // disabled.
    return service ? service->Level().GetElementModel(element) : nullptr;
}

std::shared_ptr<IReward> MergeTwoItem::CreateReward(int amount, bool) const {
    return std::make_shared<MergeTwoReward>(Model(), amount);
}
std::shared_ptr<IRewardInfo> MergeTwoItem::AsRewardInfo(int amount) const {
    // MergeTwoReward takes a pointer that may be null, but MergeTwoRewardInfo needs a reference,
    // so a missing model ends here.
    if (!Model()) throw InvalidOperation("the merge board has no " + Name());
    return std::make_shared<MergeTwoRewardInfo>(*Model(), std::to_string(amount));
}

}  // namespace dawn
