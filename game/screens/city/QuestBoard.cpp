/*
 * Keeps the board on one quest and moves it to a better one when that changes. Follow runs when
 * the board is shown, on quest messages and at a steady interval: it asks Choose for a quest,
 * drops the bindings to the last one, and lets Present fill the board or writes a plain caption.
 * The lifetime `following` holds the bindings of the present quest and ends with `showing`, so
 * what belongs to one quest has to subscribe to `following`.
 */
#include "game/screens/city/QuestBoard.h"

#include "engine/frame/Frame.h"
#include "game/modules/Module.h"
#include "game/quests/CityQuests.h"
#include "game/quests/QuestsController.h"
#include "game/quests/QuestsUiConfig.h"
#include "game/ui/ResourcePanels.h"

namespace dawn {

// Whether the builders of what the quest asks for are at work, or have just gone.
static bool IsBeingBuilt(const Quest& quest) {
    // The cast gives null for other kinds of quest, which then count as not being built.
    const auto* level = dynamic_cast<const ModuleLevelQuestInfo*>(&quest.Info());
    const ModuleController* module = level ? level->Module() : nullptr;
    // For a required level of 3 the module must stand at level 2, and either be under construction
    // or already look like level 3 while its level has yet to follow.
    return module && module->Level() + 1 == level->requiredValue &&
           (module->IsConstructing() || module->VisualLevel() == level->requiredValue);
}

static float ShareOf(const Quest& quest) { return (quest.CurrentValue().Get() / quest.RequiredValue()).AsFloat(); }

// Finds the quest of those in the quests' window that is done, or nearly.
std::shared_ptr<Quest> QuestBoard::Choose() const {
    const auto controller = QuestsController::Current();
    if (!controller) return nullptr;
    Quests shown;
    for (int place = 0; place < QuestSystem::MaxActiveQuests; ++place) {
        if (auto quest = controller->Quests().GetMostPriorityQuest(place, shown)) shown.push_back(std::move(quest));
    }
    // Tuples compare from left to right: a claimable quest beats one being built, and that beats a
    // larger share. So a quest being built at 0.1 wins over an idle one at 0.9. Among equals
    // max_element keeps the first, which is the one from the lower place.
    const auto rank = [](const std::shared_ptr<Quest>& quest) {
        return std::tuple(quest->State() == QuestState::AwaitingForClaim, IsBeingBuilt(*quest), ShareOf(*quest));
    };
    const auto best = std::ranges::max_element(shown, {}, rank);
    return best == shown.end() ? nullptr : *best;
}

void QuestBoard::OnShow() {
    QuestsButton::OnShow();
    Follow();
    Merge(Message::Receive<QuestIndicatorMessage>().AsUnit(), Message::Receive<QuestClaimedMessage>().AsUnit())
        .Subscribe(showing, [this] { Follow(); });
    Frame::Get().Every(showing, 5, [this] { Follow(); });  // another one may have overtaken it
}

void QuestBoard::OnHide() {
    QuestsButton::OnHide();
    following.Renew();
}

void QuestBoard::Follow() {
    const std::shared_ptr<Quest> quest = Choose();  // it may begin now, which is told here, too
    // Ends the bindings of the quest before. Without this, click handlers would pile up and one
    // tap would claim old quests as well.
    following.Renew();
    following.EndWith(showing);
    skin->ActivateSkin(quest && quest->State() == QuestState::AwaitingForClaim ? 1 : 0);
    // Hidden without a transition first, because Present shows it again only for a quest that can
    // be claimed.
    reward->Hide(TransitionMode::Force);
    if (quest) return Present(*quest);
    const auto controller = QuestsController::Current();
    const bool isAllDone = controller && controller->Quests().AllQuestsCompleted();
    questText->SetKey(isAllDone ? "{quests.allDoneShort}" : caption.Written());
    progressText->SetText("");
    questProgress->Owner().SetActive(false);
}

void QuestBoard::Present(Quest& quest) {
    const QuestsUiConfig& config = QuestsUiConfig::Get();
    questText->SetText(config.GetDescription(quest));
    questIcon.LoadImmediate(config.GetNormalIcon(quest));
    questProgress->Owner().SetActive(true);
    // The quest is captured by reference here; the click handler below holds a shared pointer to
    // it, as the one in Follow ends with that call.
    quest.CurrentValue().Subscribe(following, [this, &quest](BigNumber value) {
        progressText->SetText(Format("{0}/{1}", WholePieces(value), quest.RequiredValue()));
        questProgress->SetValue(ShareOf(quest));
    });
    const auto brings = quest.Info().reward.AsRewardInfo();
    if (brings && quest.State() == QuestState::AwaitingForClaim) reward->Show(brings);
    claimButton->Clicks().Subscribe(following, [this, kept = quest.shared_from_this()] {
        kept->Claim(&claimButton->Owner());
        // Asked after the claim, since this quest may have been the last one open.
        auto quests = QuestsController::Current();
        if (quests && quests->Quests().AllQuestsCompleted()) quests->TryGrantReward();
    });
}

void QuestBoard::Describe(Fields& fields) {
    QuestsButton::Describe(fields);
    FIELDS(questText, progressText, questProgress, questIcon, reward, claimButton, skin);
}

}  // namespace dawn
