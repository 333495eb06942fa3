/*
 * Follows quests about hero levels, stars, skills and chests. CardLevelQuestInfo may have to
 * choose its hero: Resolve draws one and keeps it in resolvedCard, Follow stores it with the
 * quest, and Recall brings it back later. The quests that count heroes go over the whole
 * collection again after each relevant message, while those for chests and skills count the
 * messages themselves. The helper callbacks look up heroes when they run, so they go by the state
 * at that moment.
 */
#include "game/quests/HeroQuests.h"

#include <algorithm>

#include "engine/random/Picks.h"
#include "framework/core/MessageService.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/popups/Notifications.h"
#include "game/cards/CardInfo.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/cards/interface/HeroScreenIds.h"
#include "game/chests/Chests.h"
#include "game/modules/ModuleTap.h"
#include "game/quests/QuestAutopilot.h"
#include "game/quests/QuestHelper.h"
#include "game/resources/ResourceScreenIds.h"

namespace dawn {

namespace {

CharacterCard* FindCard(CardID id) {
    const auto* cards = ServicesRegistry::Get<ICardCollection>();
    return cards ? cards->GetCard(id) : nullptr;
}
std::string NameOfCard(const CharacterCard* card) { return card ? card->Config().name.Localize() : ""; }

// A null card and a hero without a module both end in the warning. PointAt comes after that check,
// so nothing is pointed at when no module opens.
void OpenModuleOf(const CharacterCard* card) {
    auto* module = card ? As<ModuleController>(card->CurrentModule()) : nullptr;
    if (!module) return ShowWarning(LocalizableText{"{quests.noHeroWorks}"}.Localize());
    PointAt(QuestContext::VirodaSkill);
    OpenModule(*module);
}

}  // namespace

// ---- levels and stars ----

CardID CardLevelQuestInfo::Resolve() const {
    const auto* cards = ServicesRegistry::Get<ICardCollection>();
    // A hero set in the data wins over any draw.
    if (card != CardID::None) return resolvedCard = card;
    // A hero once drawn stays until Recall's subscription clears him, so repeated calls agree.
    // Without a collection the result is None.
    if (resolvedCard != CardID::None || !cards) return resolvedCard;
    std::vector<CharacterCard*> weakest;
    for (const auto& each : cards->All()) {
        // The list holds the working heroes of the lowest level so far. With levels 5, 3, 3 and 4,
        // the 5 goes in, the first 3 clears it out, the second 3 joins and the 4 is skipped, so
        // the draw is between two heroes.
        if (!each->IsWorking() || (!weakest.empty() && each->Level() > weakest[0]->Level())) continue;
        if (!weakest.empty() && each->Level() < weakest[0]->Level()) weakest.clear();
        weakest.push_back(each.get());
    }
    // With nobody at work the list is empty, and the hero stays None so that a later call can try
    // again.
    if (!weakest.empty()) resolvedCard = RandomElement(weakest)->ID();
    return resolvedCard;
}

// Reads the hero without drawing one, so showing the quest never makes the choice.
CharacterCard* CardLevelQuestInfo::Card() const { return FindCard(resolvedCard); }

bool CardLevelQuestInfo::InnerActivationConditionMet(const IQuestParent&) const {
    // This check may already draw the hero, and Follow then keeps the same one.
    const CharacterCard* found = FindCard(Resolve());
    return found && found->IsWorking();
}

void CardLevelQuestInfo::Follow(Quest& quest) const {
    // Must come first: a hero saved with the quest has to be restored before a new one could be
    // drawn.
    Recall(quest);
    if (!quest.SavedValue()) Resolve();
    // If the hero can't be found, the first of the collection takes his place, as the level below
    // is read without a check.
    if (!Card()) resolvedCard = ServicesRegistry::Get<ICardCollection>()->All().at(0)->ID();
    // Keeps the hero's ID as the saved value, which Recall turns back into resolvedCard.
    quest.Remember(static_cast<int>(resolvedCard));
    quest.Measure(Card()->Level().Stream());
}

// What the status keeps is the hero, not how far he is.
void CardLevelQuestInfo::Recall(Quest& quest) const {
    // This object holds the hero, not the quest, so he has to be cleared when the quest returns to
    // None, or the next quest would get him again.
    if (const auto saved = quest.SavedValue()) resolvedCard = static_cast<CardID>(saved->AsInt());
    // The next one is drawn anew.
    quest.State()
        .Changes()
        .Where([](QuestState state) { return state == QuestState::None; })
        .First()
        .Subscribe(quest.WhileItExists(), [this] { resolvedCard = CardID::None; });
}

TokenList CardLevelQuestInfo::DescriptionTokens(const Quest& quest) const {
    // The name is passed as a function because the hero may not be known yet when the tokens are
    // made.
    return Tokens::Append(QuestInfo::DescriptionTokens(quest), Tokens::Card([this] { return NameOfCard(Card()); }));
}

Callback<void()> CardLevelQuestInfo::HelperAction() const {
    return [this] {
        if (!Card()) return;
        PointAt(QuestContext::UpgradeCard);
        UiManager::Get().ShowUiElement(Screens::CardInfo, CardInfoScreenContext::DefaultOpen(*Card()), {.force = true});
    };
}

void CardLevelQuestInfo::Describe(Fields& fields) {
    LaterQuestInfo::Describe(fields);
    FIELDS(card);
}

// Saves a full count instead of adding steps, so an extra message does no harm. `value` picks what
// is compared: with `required` at 5, heroes at 4, 5 and 7 give 2.
void MainCardsCountQuestInfo::FollowCount(Quest& quest, const Stream<Unit>& changes,
                                          const Property<int>& (CharacterCard::*value)() const) const {
    const auto count = [this, &quest, value] {
        const auto* cards = ServicesRegistry::Get<ICardCollection>();
        if (!cards) return;
        quest.SetSavedValue(static_cast<int>(
            std::ranges::count_if(cards->All(), [&](const auto& card) { return ((*card).*value)() >= required; })));
    };
    // The subscription ends with the quest's activity, which matters because `count` holds a
    // reference to the quest.
    changes.Subscribe(quest.WhileActive(), count);
    // Counts at once, or heroes who already qualify wouldn't show until the next message.
    count();
}

TokenList MainCardsCountQuestInfo::DescriptionTokens(const Quest& quest) const {
    // Passes `required` as a level token for stars as well.
    return Tokens::Append(QuestInfo::DescriptionTokens(quest), Tokens::Level(required));
}

Callback<void()> MainCardsCountQuestInfo::HelperAction() const { return WayByScenario(helpScenario); }

void MainCardsCountQuestInfo::Describe(Fields& fields) {
    LaterQuestInfo::Describe(fields);
    FIELDS(helpScenario);
}

void MainCardsCountLevelRequire::Follow(Quest& quest) const {
    FollowCount(quest, Message::Receive<LevelUpMessage>().AsUnit(), &CharacterCard::Level);
}
void MainCardsCountLevelRequire::Describe(Fields& fields) {
    MainCardsCountQuestInfo::Describe(fields);
    // The base class leaves `required` out, since the two kinds read it under different names.
    fields.Add("RequireLevel", required);
}
void MainCardsCountStarRequire::Follow(Quest& quest) const {
    FollowCount(quest, Message::Receive<CardStarUpMessage>().AsUnit(), &CharacterCard::StarLevel);
}
void MainCardsCountStarRequire::Describe(Fields& fields) {
    MainCardsCountQuestInfo::Describe(fields);
    fields.Add("RequireStars", required);
}

// ---- chests and skills ----

void OpenChestQuestInfo::Follow(Quest& quest) const {
    // Chests from sources other than these two bring no progress.
    quest.Count(
        Message::Receive<ChestObtainingAnalyticMessage>().Where([](const ChestObtainingAnalyticMessage& message) {
            return message.source == ChestObtainingContext::Store || message.source == ChestObtainingContext::Offer;
        }));
}

Callback<void()> OpenChestQuestInfo::HelperAction() const {
    return [] {
        PointAt(QuestContext::StoreChest);
        UiManager::Get().ShowUiElement(Screens::Store);
    };
}

void UseCardSkillQuestInfo::Follow(Quest& quest) const {
    // The filter reads `card` from this object, which therefore has to outlive the subscription.
    quest.Count(Message::Receive<VirodaSkillUsedAnalyticMessage>().Where(
        [this](const VirodaSkillUsedAnalyticMessage& message) { return message.card == card; }));
}
TokenList UseCardSkillQuestInfo::DescriptionTokens(const Quest& quest) const {
    return Tokens::Append(QuestInfo::DescriptionTokens(quest), Tokens::Card(NameOfCard(FindCard(card))));
}
Callback<void()> UseCardSkillQuestInfo::HelperAction() const {
    return [this] { OpenModuleOf(FindCard(card)); };
}
// The other methods tolerate a missing hero, but the quest would be pointless, so it isn't
// created.
bool UseCardSkillQuestInfo::CreationConditionMet() const { return FindCard(card) != nullptr; }
void UseCardSkillQuestInfo::Describe(Fields& fields) {
    QuestInfo::Describe(fields);
    FIELDS(card);
}

void UseAnyCardSkillQuestInfo::Follow(Quest& quest) const {
    quest.Count(Message::Receive<VirodaSkillUsedAnalyticMessage>());
}
Callback<void()> UseAnyCardSkillQuestInfo::HelperAction() const {
    return [] {
        const auto& all = ServicesRegistry::Get<ICardCollection>()->All();
        // The projection turns each pointer into its card, so that IsWorking can be called on it.
        // The first hero at work is taken; if there is none, null leads to the warning.
        const auto working =
            std::ranges::find_if(all, &CharacterCard::IsWorking, &std::shared_ptr<CharacterCard>::operator*);
        OpenModuleOf(working != all.end() ? working->get() : nullptr);
    };
}

void RegisterHeroQuests(Types& types) {
    types.Add<CardLevelQuestInfo>();
    types.Add<MainCardsCountLevelRequire>();
    types.Add<MainCardsCountStarRequire>();
    types.Add<OpenChestQuestInfo>();
    types.Add<UseCardSkillQuestInfo>();
    types.Add<UseAnyCardSkillQuestInfo>();
    // The quests for one particular hero, CardLevelQuestInfo and UseCardSkillQuestInfo, are not in
    // this list.
    FulfilByPlaying<MainCardsCountLevelRequire, MainCardsCountStarRequire, OpenChestQuestInfo,
                    UseAnyCardSkillQuestInfo>();
}

}  // namespace dawn
