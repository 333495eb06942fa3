/*
 * Counts ended runs for two quests by listening for RogueliteDeploymentEndedMessage, one from a
 * given difficulty up and the other at any. Both need a visible run to be created, and one that is
 * open within the given time to be possible. The controller is fetched anew at each call, because
 * it may be null.
 */
#include "game/roguelite/RogueliteQuests.h"

#include "framework/ui/UiManager.h"
#include "game/events/EventScreenIds.h"
#include "game/quests/QuestHelper.h"
#include "game/roguelite/RogueliteEvent.h"
#include "game/roguelite/RogueliteMessages.h"

namespace dawn {

static bool IsRunVisible() {
    const RogueliteEventController* run = RogueliteEventController::Get();
    return run && run->IsVisible();
}

void CompleteRogueliteEventQuestInfo::Follow(Quest& quest) const {
    // Both sides count from 0: difficulty 1 takes levels 1 and 2 but not 0. The filter holds this
    // pointer, so the info must outlive the subscription.
    quest.Count(Message::Receive<RogueliteDeploymentEndedMessage>().Where(
        [this](const auto& message) { return message.RogueliteLevel >= difficulty; }));
}

TokenList CompleteRogueliteEventQuestInfo::DescriptionTokens(const Quest&) const {
    const RogueliteEventController* run = RogueliteEventController::Get();
    return {Tokens::Amount(difficulty + 1), Tokens::Event(run ? run->Name() : "")};  // as its map counts them
}

Callback<void()> CompleteRogueliteEventQuestInfo::HelperAction() const {
    return [] {
        // Checked on use, since the event may have gone after the action was made.
        if (!IsRunVisible()) return;
        PointAt(QuestContext::RogueliteEvent);
        UiManager::Get().ShowUiElement(Screens::EventHubScreen);
    };
}

bool CompleteRogueliteEventQuestInfo::CreationConditionMet() const { return IsRunVisible(); }
bool CompleteRogueliteEventQuestInfo::IsPossibleWithin(TimeSpan time) const {
    const RogueliteEventController* run = RogueliteEventController::Get();
    // At most one step past the latest completed: after index 2, difficulty 3 is possible and 4 is
    // not.
    return run && run->IsOpenWithin(time) && difficulty <= run->LatestCompletedDifficultyIndex() + 1;
}

void CompleteRogueliteEventQuestInfo::Describe(Fields& fields) {
    QuestInfo::Describe(fields);
    FIELD(difficulty, AtLeast(0));
}

void FinishRogueliteQuestInfo::Follow(Quest& quest) const {
    quest.Count(Message::Receive<RogueliteDeploymentEndedMessage>());
}
bool FinishRogueliteQuestInfo::CreationConditionMet() const { return IsRunVisible(); }
bool FinishRogueliteQuestInfo::IsPossibleWithin(TimeSpan time) const {
    const RogueliteEventController* run = RogueliteEventController::Get();
    return run && run->IsOpenWithin(time);
}

}  // namespace dawn
