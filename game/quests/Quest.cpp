/*
 * Carries a quest from its start to its payment. Activate fixes the required value and lets the
 * description's Follow subscribe to what it measures; the values come in through SetValue, which
 * moves the quest on to AwaitingForClaim once the aim is reached. Claim then hands it to the
 * owner's claimer, and CreateReward takes the last step to RewardTaken. Progress and drawn aims
 * are kept in the owner's status, from which Resume goes on in a later session.
 */
#include "game/quests/Quest.h"

#include <set>

#include "engine/base/Types.h"
#include "engine/content/Assets.h"
#include "framework/core/MessageService.h"
#include "game/modules/Center.h"
#include "game/quests/QuestsController.h"
#include "game/quests/QuestsUiConfig.h"

namespace dawn {

std::string QuestInfo::UiEntry() const { return Types::NameFor(typeid(*this)); }

// The first copy keeps its value: with a modifier of 2, copy 1 adds 0 and copy 4 adds 6.
void QuestInfo::RaiseRequiredValue(float modifier, int instanceNumber) {
    requiredValue += RoundToInt(static_cast<float>(instanceNumber - 1) * modifier);
}

void QuestInfo::Describe(Fields& fields) {
    FIELD(requiredValue, AtLeast(0));
    FIELDS(requiredQuest, reward);
}

std::string QuestInfo::Mistake() const {
    if (!Assets::Get().IsNamed(*this)) return "no list names this quest, so nobody gets it";
    if (!QuestsUiConfig::Get().entries.Contains(UiEntry()))
        return "the QuestsUiConfig doesn't say how a " + UiEntry() + " looks";
    // The set ends the walk in a loop that this quest only leads into: if A waits for B, and B and
    // C wait for each other, the check of A stops when B comes up again.
    std::set<const QuestInfo*> before;
    for (const QuestInfo* one = requiredQuest.Get(); one && before.insert(one).second; one = one->requiredQuest.Get()) {
        if (one == this) return "it waits for a quest that waits for it";
    }
    return "";
}

void Quest::Claim(SceneObject* sender) {
    if (state == QuestState::AwaitingForClaim) owner.claimer.Claim(*this, sender);
}

void Quest::Activate() {
    // The quest can be done, claimed and dropped from its list before this returns.
    const auto keep = shared_from_this();
    // Has to come before Follow, which may deliver a value at once that is compared with the aim.
    TakeRequiredValue();
    active.Renew();
    SetState(QuestState::Active);
    info.Follow(*this);
    // A quest that was done before stays done, even if what Follow measures now is less than the
    // aim.
    if (state == QuestState::Active && owner.status.IsAwaitingClaim(ID)) SetValue(RequiredValue());
}

void Quest::TakeRequiredValue() {
    // An aim that was drawn once is read back here, so a later start doesn't draw another. Without
    // one, RequiredValue falls back to the description.
    required = owner.status.GetRequiredValue(ID);
    if (required) return;
    required = info.DrawRequiredValue();
    if (required) owner.status.SetRequiredValue(ID, *required);
}

void Quest::SetState(QuestState next) {
    // The subscriptions end before the parent hears of the change, so nothing it does in answer
    // counts for this quest.
    if (next != QuestState::Active) active.End();
    state = next;
    owner.parent.OnQuestStateChanged(*this);
}

void Quest::SetValue(BigNumber value) {
    const auto keep = shared_from_this();  // whoever hears of it may claim it
    currentValue = value;
    if (value < RequiredValue()) return;
    currentValue = RequiredValue();
    SetState(QuestState::AwaitingForClaim);
    OnCompleted();
}

void Quest::SetSavedValue(BigNumber value) {
    // Saved before SetValue, which may lead straight to a claim. With 12 of 10 the status keeps
    // 10.
    owner.status.SetValue(ID, std::min(value, RequiredValue()));
    SetValue(value);
}

void Quest::ForceComplete() {
    SetState(QuestState::AwaitingForClaim);
    OnCompleted();
}

// Those of events are counted once more by themselves.
void Quest::TellAnalytics() {
    const QuestCompletedAnalyticMessage message(shared_from_this());
    Message::Publish(message);
    const auto event = ICenter::Current() ? ICenter::Current()->EventId() : std::nullopt;
    if (!event || message.IsDailyQuest() || message.IsWeeklyQuest()) return;
    Message::Publish(AnalyticsEvent(
        "event_quest_progress", {{"event_id", static_cast<int>(*event)},
                                 {"quest_name", info.Name()},
                                 {"status", state == QuestState::AwaitingForClaim ? "completed" : "reward_taken"}}));
}

void Quest::OnCompleted() {
    if (owner.status.AddToAwaitingForClaim(ID)) TellAnalytics();
    Message::Publish(QuestIndicatorMessage{});
}

void Quest::Resume() {
    if (owner.status.IsCompleted(ID)) {
        TakeRequiredValue();
        info.Recall(*this);
        currentValue = RequiredValue();
        // Set directly and not by SetState, so that the parent doesn't take an old payment for a
        // new one.
        state = QuestState::RewardTaken;
        return;
    }
    Activate();
    if (!SavedValue()) Remember(currentValue);  // some kinds keep something else there already
}

std::shared_ptr<IReward> Quest::CreateReward() {
    std::shared_ptr<IReward> reward = info.reward.CreateReward();
    // The parent may drop the quest here, while TellAnalytics still needs a shared pointer to it,
    // so the caller has to hold one. The new state also makes the report say "reward_taken".
    SetState(QuestState::RewardTaken);
    TellAnalytics();
    Message::Publish(QuestIndicatorMessage{});
    return reward;
}

// ---- analytics ----

QuestCompletedAnalyticMessage::QuestCompletedAnalyticMessage(const std::shared_ptr<dawn::Quest>& quest)
    : Quest(quest), State(quest->State()) {
    if (IsDailyQuest()) {
        completedQuests = quest->Parent().Completed() + quest->Parent().AwaitingForClaim();
    } else if (const QuestsController* city = QuestsController::Current()) {
        // Quests of the week get this count too, but FillInParameters leaves it out for them.
        completedQuests = city->Quests().Completed() + city->Quests().AwaitingForClaim();
    }
}

std::string QuestCompletedAnalyticMessage::Id() const {
    return IsDailyQuest() ? "daily_quest_progress" : IsWeeklyQuest() ? "weekly_quest_progress" : "quest_progress";
}

void QuestCompletedAnalyticMessage::FillInParameters(EventParameters& parameters) const {
    parameters.Add("quest_name", Quest->Info().Name());
    const bool isPeriodic = IsDailyQuest() || IsWeeklyQuest();
    if (!isPeriodic) parameters.Add("source_name", Quest->Parent().ParentId());
    parameters.Add("status", State == QuestState::AwaitingForClaim ? "completed" : "reward_taken");
    if (!IsWeeklyQuest()) parameters.Add(IsDailyQuest() ? "day_number" : "number", completedQuests);
}

}  // namespace dawn
