#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/content/Asset.h"
#include "engine/reactive/Property.h"
#include "engine/system/DateTime.h"
#include "framework/assets/SpriteLoader.h"
#include "framework/localization/Tokens.h"
#include "game/quests/QuestsStatus.h"
#include "game/rewards/RewardInfo.h"

namespace dawn {

class Quest;
class SceneObject;
class TargetImage;

#define QUEST_STATES(X)                                                        \
    X(None, 0)             /* does not run */                                  \
    X(Active, 1) X(AwaitingForClaim, 2) /* done, but not paid */               \
    X(RewardTaken, 3)
NAMED_ENUM(QuestState, int32_t, QUEST_STATES)

// Who made a quest: a list of quests, the daily quests.
class IQuestParent {
public:
    virtual ~IQuestParent() = default;
    // The name by which analytics know it.
    virtual std::string ParentId() const = 0;
    virtual void OnQuestStateChanged(Quest& quest) = 0;
    virtual int Completed() const = 0;         // how many quests were paid for
    virtual int AwaitingForClaim() const = 0;  // how many are done and wait to be paid for
};

// Who pays for quests.
class IQuestClaimer {
public:
    virtual ~IQuestClaimer() = default;
    // The reward flies from the sender, if there is one.
    virtual void Claim(Quest& quest, SceneObject* sender) = 0;
};

// A task for the player, as designers describe it. Each kind of quest is a class that says what it follows:
//
//     class WinBattleQuestInfo : public QuestInfo {
//         void Follow(Quest& quest) const override { quest.Count(Message::Receive<BattleWon>()); }
//     };
//
// How a kind looks and what it says stands in QuestsUiConfig, under the name of its class.
class QuestInfo : public Asset {
public:
    int requiredValue = 1;
    Handle<const QuestInfo> requiredQuest;  // to be claimed before this one begins
    RewardInfo reward;

    // Called when the quest begins: measures or counts something until it is done.
    virtual void Follow(Quest& quest) const = 0;
    // Called when the player was paid for it in an earlier session. It is only shown: finds what its words need.
    virtual void Recall(Quest& quest) const {}
    // For an aim that is only known when the quest first begins. It stays what it was then.
    virtual std::optional<BigNumber> DrawRequiredValue() const { return {}; }

    virtual TokenList DescriptionTokens(const Quest& quest) const { return {Tokens::Amount(requiredValue)}; }
    // A quest without an icon of its own shows that of its kind.
    virtual SpriteSource Icon() const { return {}; }
    // Shows the thing itself in the icon's place. False when there is none.
    virtual bool ShowPreview(TargetImage&) const { return false; }
    // The entry of the QuestsUiConfig that its quests have.
    virtual std::string UiEntry() const;
    // Leads the player to where it is done; none when there is no such place.
    virtual Callback<void()> HelperAction() const { return {}; }

    // False for a quest that makes no sense now. It is left out until the next load.
    virtual bool CreationConditionMet() const { return true; }
    // Whether a player who gets it now can do it within that time. Quests of a day or a week are drawn from such ones.
    virtual bool IsPossibleWithin(TimeSpan time) const { return CreationConditionMet(); }
    // Whether it runs before the player sees it.
    virtual bool IsAlwaysActive() const { return true; }
    virtual bool InnerActivationConditionMet(const IQuestParent& parent) const { return true; }

    // Whether what it follows is there only as long as one city is loaded. So it can stand in the lists of cities, and
    // in none of the day or the week: those begin before any city, and outlast it.
    virtual bool BelongsToCity() const { return false; }
    // Whether what it asks for stays with the player when a city that he has finished begins anew. Then it pays once.
    virtual bool OutlivesCity() const { return false; }

    // Raises what copy number `instanceNumber` of a repeated quest asks for: see QuestGenerator.h.
    virtual void ModifyRequiredValues(float modifier, int instanceNumber) {}
    std::string Mistake() const override;
    void Describe(Fields& fields) override;

protected:
    void RaiseRequiredValue(float modifier, int instanceNumber);
};

// A quest that the player has: how far he is, and whether he was paid.
class Quest : public Object, public std::enable_shared_from_this<Quest> {
public:
    struct Owner {
        QuestsStatus& status;
        IQuestParent& parent;
        IQuestClaimer& claimer;
    };
    // The index tells several quests of one description apart.
    Quest(const QuestInfo& info, int index, Owner owner) : ID{info.Id(), index}, info(info), owner(owner) {}
    // Keeps the description alive, as nobody else does.
    Quest(std::shared_ptr<const QuestInfo> own, int index, Owner owner) : Quest(*own, index, owner) {
        ownInfo = std::move(own);
    }

    const QuestID ID;
    const QuestInfo& Info() const { return info; }
    const Property<QuestState>& State() const { return state; }
    const Property<BigNumber>& CurrentValue() const { return currentValue; }
    BigNumber RequiredValue() const { return required.value_or(info.requiredValue); }
    TokenList DescriptionTokens() const { return info.DescriptionTokens(*this); }
    const IQuestParent& Parent() const { return owner.parent; }

    // Pays the reward, if the quest waits for that.
    void Claim(SceneObject* sender = nullptr);

    // ---- for whoever owns it ----

    // Goes on where the quest was left, also when it was paid for long ago. The status knows from then on that it was
    // drawn.
    void Resume();
    void Activate();
    void Deactivate() { SetState(QuestState::None); }
    // Ends the quest as if the player had done it.
    void ForceComplete();
    // Makes the reward of the quest, which counts as paid from then on.
    std::shared_ptr<IReward> CreateReward();

    // ---- for its kind, in Follow ----

    // Sets the quest as far as the latest value says.
    template <class T>
    void Measure(const Stream<T>& values) {
        values.Subscribe(active, [this](const T& value) { SetValue(value); });
    }
    // Adds one for each signal, or the amount that it brings. The status keeps the count.
    template <class T>
    void Count(const Stream<T>& signals) {
        if (auto saved = SavedValue()) SetSavedValue(*saved);
        signals.Subscribe(active, [this](const T& signal) {
            if constexpr (std::is_same_v<T, BigNumber>) SetSavedValue(currentValue + signal);
            else SetSavedValue(currentValue + BigNumber::One);
        });
    }
    // Sets how far the player is. The quest is done at the required value.
    void SetValue(BigNumber value);
    void SetSavedValue(BigNumber value);
    std::optional<BigNumber> SavedValue() const { return owner.status.GetValue(ID); }
    // Lets the status keep a value of its own for this quest, instead of how far the player is.
    void Remember(BigNumber value) { owner.status.SetValue(ID, value); }
    // Lasts until the quest is done or ends.
    Lifetime& WhileActive() { return active; }
    Lifetime& WhileItExists() { return life; }

private:
    void SetState(QuestState next);
    void OnCompleted();
    void TellAnalytics();
    void TakeRequiredValue();

    const QuestInfo& info;
    std::shared_ptr<const QuestInfo> ownInfo;
    const Owner owner;
    Property<QuestState> state{QuestState::None};
    Property<BigNumber> currentValue;
    std::optional<BigNumber> required;
    Lifetime active, life;
};

// ---- what quests tell ----

// A quest was claimed and paid for.
struct QuestClaimedMessage {
    std::shared_ptr<Quest> quest;
};
// The player has done all quests of his city. This comes once in each city.
struct AllQuestCompleted {};
// A quest is done or paid for: indicators count anew.
struct QuestIndicatorMessage {};

// Comes the first time that a quest is done, and when it is paid for.
class QuestCompletedAnalyticMessage : public IEverywhereAnalyticsMessage {
public:
    explicit QuestCompletedAnalyticMessage(const std::shared_ptr<Quest>& quest);

    const std::shared_ptr<dawn::Quest> Quest;
    const QuestState State;
    int completedQuests = 0;  // how many quests of the day, or of the city, are done

    bool IsDailyQuest() const { return Quest->Parent().ParentId() == "daily_quests"; }
    bool IsWeeklyQuest() const { return Quest->Parent().ParentId() == "weekly_quests"; }
    std::string Id() const override;
    void FillInParameters(EventParameters& parameters) const override;
};

}  // namespace dawn
