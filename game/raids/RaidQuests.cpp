/*
 * Tells quests about raids how far they have come, in two ways. Quests for claimed raids and
 * received troops count matching messages from the moment they follow. The others derive from
 * RaidProgressQuestInfo, which takes messages only as a sign to call Measure again and hands the
 * whole result to the quest. Measure reads the present state from RaidMechanic.
 */
#include "game/raids/RaidQuests.h"

#include <algorithm>

#include "framework/core/MessageService.h"
#include "framework/ui/UiManager.h"
#include "game/modules/Center.h"
#include "game/quests/QuestAutopilot.h"
#include "game/quests/QuestHelper.h"
#include "game/raids/RaidMechanic.h"
#include "game/raids/RaidScreenIds.h"

namespace dawn {

void ClaimRaidQuestInfo::Follow(Quest& quest) const {
    quest.Count(Message::Receive<RaidStatusMessage>().Where([](const RaidStatusMessage& message) {
        // The same message is sent at other turns of a raid too, so the status has to be checked.
        // A victory counts once it is claimed, and a claimed defeat does not count.
        return message.raidInstance->Status() == RaidStatus::Claimed && message.raidInstance->IsVictory();
    }));
}
Callback<void()> ClaimRaidQuestInfo::HelperAction() const {
    return [] {
        // Until raids are open to the player the helper does nothing.
        if (!RaidMechanic::Get() || !RaidMechanic::Get()->IsActive()) return;
        PointAt(QuestContext::RaidQuest);
        UiManager::Get().ShowUiElement(Screens::RaidsScreen, {}, {.force = true});
    };
}

void TroopsUpgradeQuestInfo::Follow(Quest& quest) const {
    quest.Count(
        Message::Receive<TroopsProductionActionMessage>().Where([](const TroopsProductionActionMessage& message) {
            // Other actions on a production send this message as well; only taking the troops
            // counts.
            return message.type == TroopsProductionActionMessage::ActionType::Received;
        }));
}
Callback<void()> TroopsUpgradeQuestInfo::HelperAction() const {
    return [] { UiManager::Get().ShowUiElement(Screens::BarScreen); };
}

// ---- how the player stands ----

void RaidProgressQuestInfo::Follow(Quest& quest) const {
    // A city's quests begin before its raids and troops are there.
    if (const auto saved = quest.SavedValue()) quest.SetSavedValue(*saved);
    // An inactive quest keeps its saved value and is not measured.
    if (quest.State() != QuestState::Active) return;
    // Holds `quest` by reference, so the subscription below must end with WhileActive.
    // RaidMechanic is checked here because the Measure methods use it without a check of their
    // own.
    const auto measure = [this, &quest] {
        if (const auto value = RaidMechanic::Get() ? Measure() : std::nullopt) quest.SetSavedValue(*value);
    };
    Merge(Message::Receive<CenterOpenedMessage>().AsUnit(), Message::Receive<RaidTierUpgradeMessage>().AsUnit(),
          Message::Receive<TroopsProductionActionMessage>().AsUnit(), Message::Receive<TroopsUpgradeMessage>().AsUnit())
        .Subscribe(quest.WhileActive(), measure);
    // What the player reached before the quest began sends no message any more, so the first value
    // is taken at once.
    measure();
}
void RaidProgressQuestInfo::Describe(Fields& fields) {
    LaterQuestInfo::Describe(fields);
    FIELDS(helpScenario);
}

// Gives the tier's number, not its index: index 2 counts as 3. Before raids are active there is
// none, and the saved value stays.
std::optional<BigNumber> OpenRaidLevelQuestInfo::Measure() const {
    const RaidsTierInfo* tier = RaidMechanic::Get()->TierInfo();
    return tier ? std::optional<BigNumber>(tier->CurrentTierNumber()) : std::nullopt;
}
TokenList OpenRaidLevelQuestInfo::DescriptionTokens(const Quest& quest) const {
    return Tokens::Append(LaterQuestInfo::DescriptionTokens(quest), Tokens::Level(requiredValue));
}

// Kinds that no city trains add nothing. Unlike the tier quest, this gives a value even when there
// is no production at all.
std::optional<BigNumber> TroopsPowerQuestInfo::Measure() const {
    BigNumber power;
    for (TroopsType type : AllTroopsTypes) {
        const TroopsProduction* production = RaidMechanic::Get()->GetProduction(type);
        if (production) power += production->RawPower(AvailableTroops(type));
    }
    return power;
}

// Counts kinds, not levels. With AllTroopsLevel 2 and productions at levels 1, 2 and 3 the result
// is 2, one short of the required 3.
std::optional<BigNumber> AllTroopsUpgradeQuestInfo::Measure() const {
    return static_cast<int>(std::ranges::count_if(AllTroopsTypes, [this](TroopsType type) {
        const TroopsProduction* production = RaidMechanic::Get()->GetProduction(type);
        return production && production->Level() >= AllTroopsLevel;
    }));
}
TokenList AllTroopsUpgradeQuestInfo::DescriptionTokens(const Quest& quest) const {
    // The text names the level to reach, since `requiredValue` is the number of kinds here.
    return Tokens::Append(LaterQuestInfo::DescriptionTokens(quest), Tokens::Level(AllTroopsLevel));
}
void AllTroopsUpgradeQuestInfo::Describe(Fields& fields) {
    RaidProgressQuestInfo::Describe(fields);
    FIELDS(AllTroopsLevel);
}

void RegisterRaidQuests(Types& types) {
    types.Add<ClaimRaidQuestInfo>();
    types.Add<TroopsUpgradeQuestInfo>();
    types.Add<OpenRaidLevelQuestInfo>();
    types.Add<TroopsPowerQuestInfo>();
    types.Add<AllTroopsUpgradeQuestInfo>();
    FulfilByPlaying<OpenRaidLevelQuestInfo, TroopsPowerQuestInfo, AllTroopsUpgradeQuestInfo>();
}

}  // namespace dawn
