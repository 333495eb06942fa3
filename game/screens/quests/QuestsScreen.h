#pragma once

#include "framework/presentation/DecorPreview.h"
#include "framework/ui/skins/SkinSwitcher.h"
#include "framework/ui/values/ProgressBar.h"
#include "game/city/CenterController.h"
#include "game/quests/QuestSystem.h"
#include "game/screens/rewards/RewardPanel.h"

namespace dawn {

class Types;

// The player has been shown a quest. Tutorials wait for this.
struct QuestShownMessage {
    std::shared_ptr<Quest> quest;
};

// Whether a scenario keeps the player where he is: then buttons that lead elsewhere only close their screen.
bool IsGoToQuestBlockedTutorial();

// Shows one quest: how far it is, what it pays, the way to it or the button that claims it.
class QuestPanel : public UIElement<dawn::Quest> {
public:
    int Index = 0;                       // the panel's place on the screen, which never changes
    std::shared_ptr<dawn::Quest> Quest;  // the quest that is shown, or about to be

    Handle<Image> smallIcon, normalIcon;
    Handle<TargetImage> previewIcon;  // shows the thing itself, where there is one
    Handle<Label> description, progressValue;
    Handle<ProgressBar> progressBar;
    Handle<SceneObject> gearsReward;
    Handle<RewardPanel> rewardPanel;
    Handle<Button> goButton, claimButton;
    Handle<SkinSwitcher> skin;  // 1: it can be claimed

    void Describe(Fields& fields) override;

protected:
    void OnWake() override;
    void OnShow(dawn::Quest& quest) override;
    void OnHide() override;

private:
    void OnGoButton();
    SpriteLoader smallLoader, normalLoader;
};

// Shows whose quests they are, how many of them are done, and the Gears that they have brought for the truck.
class QuestsCenterPanel : public UIElement<CenterController> {
public:
    Handle<Label> nameText, questsProgressValues;
    Handle<ProgressBar> questsProgress;
    Handle<RewardPanel> bonusPanel;  // the bonus for the present ten quests
    Handle<Label> bonusText;
    Handle<Button> truckButton;
    Handle<Label> gearsProgressText;
    Handle<SkinSwitcher> truckButtonSkin;  // 1: the truck's next level can be paid

    void Describe(Fields& fields) override;

protected:
    void OnShow(CenterController& center) override;
};

// The quests of the city, three at a time.
class QuestsScreen : public UIElement<> {
public:
    Handle<QuestsCenterPanel> questsCenterPanel;
    std::vector<Handle<QuestPanel>> questPanels;  // a claimed one moves to the end
    Handle<SceneObject> questsNotCompletedState;
    Handle<Label> questsCompletedState;
    float questHideTime = 1.5f;  // from a claim to the next quest in that place

    void Describe(Fields& fields) override;

protected:
    void OnWake() override;
    void OnShow() override;
    void OnHide() override;

private:
    std::shared_ptr<Quest> NextFor(const QuestPanel& panel) const;
    void OrderPanels();
    void OnClaimed(const std::shared_ptr<Quest>& quest);
    void ShowNext(QuestPanel& panel);
    void ShowAllCompleted();
    void TellOfAllCompleted();

    // Keeps the window's size as it is, so that nothing else comes under the finger.
    void KeepRoomOf(QuestPanel& panel);
    void FreeRooms();

    int lastLoadedCenter = -1;
    bool isShowingClaim = false;
    OrderedMap<const QuestPanel*, Handle<SceneObject>> rooms;
};

void RegisterQuestsScreens(Types& types);

}  // namespace dawn
