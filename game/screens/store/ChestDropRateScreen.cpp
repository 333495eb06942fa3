#include "game/screens/store/ChestDropRateScreen.h"

#include <numeric>

#include "engine/base/Fields.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/ui/UIHelper.h"
#include "game/cards/CharacterCardCollection.h"

namespace dawn {

void ChestDropRateItemPanel::OnShow(const ChestDropRateItem& item) {
    rewardPanel->Show(item.reward.AsRewardInfo());
    rateText->SetText(UIHelper::AsFloatPercent(item.rate, "F1"));
}

void ChestDropRateItemPanel::Describe(Fields& fields) {
    fields.Add("rewardPanel", rewardPanel);
    fields.Add("rateText", rateText);
}

// The larger, the further up.
static int Importance(const RewardInfo& reward) {
    if (!reward.IsCard()) return reward.HasCurrency(Currency::CardStarLevelResource) ? 1 : 0;
    const auto* hero = ServicesRegistry::Get<ICardCollection>()->GetCard(reward.card);
    const CardRarity rarity = hero ? hero->Rarity() : reward.rarity.value_or(CardRarity::Rare);
    return static_cast<int>(rarity) * 10000 + (reward.isFullCharacter ? 1000 : 1) + static_cast<int>(reward.card);
}

static std::vector<ChestDropRateItem> RatesOf(const ChestConfig& chest) {
    std::vector<ChestDropRateItem> items;
    for (const DropChance& chance : ServicesRegistry::Get<RollsMechanicController>()->CalculateDropChance(chest.dropsCollection)) {
        const auto total = static_cast<float>(std::reduce(chance.weights.begin(), chance.weights.end()));
        for (size_t i = 0; i < chance.weights.size(); ++i) {
            if (chance.weights[i] <= 0) continue;
            items.push_back({chance.list->rewards[i].reward, chance.counter * static_cast<float>(chance.weights[i]) / total});
        }
    }
    std::ranges::stable_sort(items, std::greater(), [](const auto& item) { return Importance(item.reward); });
    return items;
}

void ChestDropRateSectionPanel::OnShow(ChestConfig& chest) {
    header->SetText(chest.Name());
    layout->ShowAll(RatesOf(chest));
}

void ChestDropRateSectionPanel::Describe(Fields& fields) {
    fields.Add("header", header);
    fields.Add("layout", layout);
}

void ChestDropRateScreen::OnShow() {
    std::vector<ChestConfig*> chests;
    for (const auto& chest : ServicesRegistry::Get<ChestMechanicController>()->Settings().chests) {
        if (chest && chest->UsesDropCollection()) chests.push_back(chest.Get());
    }
    sections->ShowAll(chests);
}

void ChestDropRateScreen::Describe(Fields& fields) { fields.Add("sections", sections); }

}  // namespace dawn
