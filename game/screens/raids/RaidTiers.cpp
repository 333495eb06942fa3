/*
 * Shows how far the player is through the raid tiers, in a small panel with a bar and in a popup
 * with the details. Both read the same RaidsTierInfo from RaidMechanic and withdraw when it is
 * null. The panel redraws after a claimed victory; on a tier upgrade it plays a timed sequence
 * that pays the tiers and ends by asking for the popup, which a tap opens too. The popup follows
 * the tier's index and counts while it is open.
 */
#include "game/screens/raids/RaidTiers.h"

#include <algorithm>

#include "engine/reactive/Combine.h"
#include "framework/core/MessageService.h"
#include "framework/localization/Tokens.h"
#include "framework/ui/UiManager.h"
#include "game/chests/ChestScreenIds.h"

namespace dawn {

// The rarity's number is shifted by one and clamped: -1 and below give the first colour, 0 the
// second, 2 and above the last. The table and the upper bound must grow together.
Color ColorOf(RaidRarity rarity) {
    static constexpr uint32_t colors[] = {0x8BD65C, 0x5FA9E6, 0xB98AD8, 0xF5B94A};
    return Color::Hex(colors[std::clamp(static_cast<int>(rarity) + 1, 0, 3)]);
}

// ---- on the screens with raids ----

void RaidsTierPanel::OnShow() {
    RaidMechanic& raids = *RaidMechanic::Get();
    const RaidsTierInfo* tier = raids.TierInfo();
    if (!tier) return Owner().SetActive(false);
    raids.ShowTiers(showing, Owner());
    raidsLevelText->SetText(Format("{0}", tier->CurrentTierNumber()));
    UpdateCurrentTierProgress(tier->isFinal, tier->completed, tier->total);
    Message::Receive<RaidStatusMessage>().Subscribe(showing, [this, tier](const RaidStatusMessage& message) {
        // A count of 0 leaves the bar alone, because ShowNewTier draws the full bar first and the
        // new count after it.
        const bool isWon = message.raidInstance->Status() == RaidStatus::Claimed && message.raidInstance->IsVictory();
        if (isWon && tier->completed > 0) UpdateCurrentTierProgress(tier->isFinal, tier->completed, tier->total);
    });
    Message::Receive<RaidTierUpgradeMessage>().Subscribe(showing, [this](const RaidTierUpgradeMessage& message) {
        // Renewed before the check, so a further upgrade replaces the sequence of the one before.
        // Levels count from 1 and indices from 0: level 3 gives index 2, and ShowNewTier also
        // reads index 1. Level 1 has no tier before it, hence the return.
        levelUp.Renew();
        levelUp.EndWith(showing);
        if (message.level < 2) return;
        Start(levelUp,
              [this, index = message.level - 1](CancellationToken cancel) { return ShowNewTier(index, cancel); });
    });
}

// On the final tier the bar is full, the text is empty and total is not divided by. Otherwise 3 of
// 5 gives 0.6 and "3/5".
void RaidsTierPanel::UpdateCurrentTierProgress(bool isFinal, int completed, int total) {
    progress->SetValue(isFinal ? 1 : static_cast<float>(completed) / static_cast<float>(total), true);
    progressText->SetText(isFinal ? "" : Format("{0}/{1}", completed, total));
}

// Shows first a word about the new tier, and at last the tier itself, when he has looked into the chest of the old one.
Task<> RaidsTierPanel::ShowNewTier(int index, CancellationToken cancel) {
    RaidMechanic& raids = *RaidMechanic::Get();
    const RaidsTierInfo& tier = *raids.TierInfo();
    if (const auto& dialogue = raids.Settings().GetTier(index).levelUpDialogue)
        co_await PerformDialogue(dialogue, cancel);
    // The counts in tier may already belong to the new one, so the old tier's full bar comes from
    // its settings. With raidsForUp at 5 it reads 5/5.
    const int done = raids.Settings().GetTier(index - 1).raidsForUp;
    UpdateCurrentTierProgress(false, done, done);
    co_await Seconds(0.2, cancel);
    raidsLevelText->SetText(Format("{0}", tier.CurrentTierNumber()));
    raids.PayTiers();
    UpdateCurrentTierProgress(tier.isFinal, tier.completed, tier.total);
    co_await Seconds(0.2, cancel);
    UiManager::Get().ShowUiElement(UiElementInfo::Of<RaidsTierInfoPopup>(), {},
                                   {.force = true,
                                    .persistent = true,
                                    .condition = [] { return !UiManager::Get().IsShowing(Screens::ChestOpenScreen); },
                                    .cancel = cancel});
}

void RaidsTierPanel::OnPointerClick(PointerEvent&) {
    if (IsShowing()) UiManager::Get().ShowUiElement(UiElementInfo::Of<RaidsTierInfoPopup>(), {}, {.force = true});
}
void RaidsTierPanel::Describe(Fields& fields) { FIELDS(raidsLevelText, progress, progressText); }

// ---- all about it ----

void RaidsTierRarityPanel::OnShow(const TierRarity& shown) {
    nameText->SetText(LocalizableText{"{raidRarity." + NameOf(shown.rarity) + "}"}.Localize());
    nameText->color = ColorOf(shown.rarity);
    nowText->SetText(shown.now > 0 ? Format("×{0}", shown.now) : "–");
    nextText->SetText(shown.next > 0 ? Format("×{0}", shown.next) : "–");
}
void RaidsTierRarityPanel::Describe(Fields& fields) { FIELDS(nameText, nowText, nextText); }

void RaidsTierInfoPopup::OnShow() {
    const RaidMechanic& raids = *RaidMechanic::Get();
    const RaidsTierInfo* tier = raids.TierInfo();
    if (!tier) return Hide();
    tier->currentTierIndex.Subscribe(showing, [this, &raids, tier](int index) {
        const RaidTierConfig &now = raids.Settings().GetTier(index), &next = raids.Settings().GetTier(index + 1);
        // Indices count from 0 and levels from 1, so index 0 reads as level 1 with level 2 next.
        levelText->SetText((tier->isFinal ? finalLevel : level).Localize({Tokens::Level(index + 1)}));
        nextLevelText->SetText(tier->isFinal ? "" : nextLevel.Localize({Tokens::Level(index + 2)}));
        std::vector<TierRarity> rarities;
        for (RaidRarity rarity :
             {RaidRarity::UncommonGreen, RaidRarity::RareBlue, RaidRarity::EpicPurple, RaidRarity::LegendaryGolden}) {
            // Counts a tier's templates of this rarity. With 2 green now, and 3 green and 1 blue
            // next, the rows are green 2 and 3, blue 0 and 1; a rarity that neither tier has gets
            // no row.
            const auto count = [rarity](const RaidTierConfig& config) {
                return static_cast<int>(std::ranges::count_if(
                    config.templates, [rarity](const auto& each) { return each->rarity == rarity; }));
            };
            if (count(now) + count(next) > 0) rarities.push_back({rarity, count(now), count(next)});
        }
        rarityPanel->ShowAll(rarities);
        rewardsTitle->Owner().SetActive(!tier->isFinal);
        rewards->ShowAll(AsRewardInfos(tier->isFinal ? std::vector<RewardInfo>() : now.rewards));
    });
    Merge(tier->completed.Stream(), tier->total.Stream()).Subscribe(showing, [this, tier] {
        progressLabel->SetText(tier->isFinal ? ""
                                             : progressText.Localize({Token{"[completed]", tier->completed.Get()},
                                                                      Token{"[required]", tier->total.Get()}}));
    });
}
void RaidsTierInfoPopup::Describe(Fields& fields) {
    FIELDS(levelText, nextLevelText, progressLabel, rarityPanel, rewardsTitle, rewards, level, nextLevel, finalLevel,
           progressText);
}

}  // namespace dawn
