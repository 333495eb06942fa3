#include "game/screens/city/QuestBoard.h"

#include "engine/frame/Frame.h"
#include "game/quests/QuestsController.h"
#include "game/quests/QuestsUiConfig.h"
#include "game/ui/ResourcePanels.h"

namespace dawn {

static float ShareOf(const Quest& quest) { return (quest.CurrentValue().Get() / quest.RequiredValue()).AsFloat(); }

std::shared_ptr<Quest> QuestBoard::Choose() const {
    const auto* controller = QuestsController::Current();
    if (!controller) return nullptr;
    std::shared_ptr<Quest> best;
    controller->Quests().GetQuest([&best](const Quest& quest) {
        const QuestState state = quest.State();
        if (state != QuestState::Active && state != QuestState::AwaitingForClaim) return false;
        const auto rank = [](const Quest& one) {
            return std::pair(one.State() == QuestState::AwaitingForClaim, ShareOf(one));
        };
        if (!best || rank(quest) > rank(*best)) best = std::const_pointer_cast<Quest>(quest.shared_from_this());
        return false;
    });
    return best;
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
    following.Renew();
    following.EndWith(showing);
    const std::shared_ptr<Quest> quest = Choose();
    skin->ActivateSkin(quest && quest->State() == QuestState::AwaitingForClaim ? 1 : 0);
    if (quest) return Present(*quest);
    questText->SetKey(caption.Written());
    progressText->SetText("");
    questProgress->Owner().SetActive(false);
}

void QuestBoard::Present(Quest& quest) {
    const QuestsUiConfig& config = QuestsUiConfig::Get();
    questText->SetText(config.GetDescription(quest));
    questIcon.LoadImmediate(config.GetNormalIcon(quest));
    questProgress->Owner().SetActive(true);
    quest.CurrentValue().Subscribe(following, [this, &quest](BigNumber value) {
        progressText->SetText(Format("{0}/{1}", WholePieces(value), quest.RequiredValue()));
        questProgress->SetValue(ShareOf(quest));
    });
    if (const auto reward = quest.Info().reward.AsRewardInfo()) {
        rewardIcon.LoadImmediate(reward->Icon());
        rewardText->SetText(reward->Amount());
    }
    claimButton->Clicks().Subscribe(following,
                                    [this, kept = quest.shared_from_this()] { kept->Claim(&claimButton->Owner()); });
}

void QuestBoard::Describe(Fields& fields) {
    QuestsButton::Describe(fields);
    FIELDS(questText, progressText, rewardText, questProgress, questIcon, rewardIcon, claimButton, skin);
}

}  // namespace dawn
