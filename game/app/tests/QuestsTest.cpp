/*
 * Plays through the quest screen of the first city: claiming, filling the free places, and
 * announcing that all quests are done. The tests use the screen's buttons together with the quest
 * system behind it, so both have to agree.
 */
#include "game/app/tests/CityTest.h"
#include "game/quests/QuestsController.h"

namespace dawn {

// The first city with its quests, as players have them.
class QuestsInTheCityTest : public CityTest {
protected:
    // In the order in which a newcomer does them.
    std::string Shown() {
        std::string shown;
        Quests except;
        for (int slot = 0; slot < 3; ++slot) {
            // Quests already picked are handed back as exceptions, so no quest fills two places.
            // An empty place is null and reads as "-".
            except.push_back(QuestsController::Current()->Quests().GetMostPriorityQuest(slot, except));
            shown += (except.back() ? except.back()->Info().Name() : "-") + " ";
        }
        return shown;
    }
};

TEST_F(QuestsInTheCityTest, AQuestIsClaimedAndMakesRoomForTheNext) {
    Module(RefContext::Module_Food).SetLevel(1);
    Open(UiElementType::Quests);
    EXPECT_EQ(Text("questsProgressValues"), "0/30");
    EXPECT_EQ(Text("description"), "Hammers out! Build: Greenhouse");
    const BigNumber before = Data(Currency::CenterResource1)->Amount();
    SceneObject* claim = Find("claimButton");
    Tap("claimButton");
    // The pointer was taken before the first tap. The second click must neither pay the 70 again
    // nor count another quest.
    claim->Get<Button>()->Click();  // once more, while it goes away
    EXPECT_EQ((Data(Currency::CenterResource1)->Amount() - before).AsInt(), 70);
    EXPECT_EQ(Text("questsProgressValues"), "1/30");
    Pass(2);
    const std::string now = Shown();
    ui.HideUiElement(UiElementType::Quests);
    Open(UiElementType::Quests);
    Open(UiElementType::Quests);  // once more while it is open
    EXPECT_EQ(Shown(), now);
    EXPECT_NE(Find("questPanels[2]"), nullptr);
}

TEST_F(QuestsInTheCityTest, TheLastClaimIsAnnouncedAlsoWhenTheScreenClosesAtOnce) {
    QuestSystem& quests = QuestsController::Current()->Quests();
    int announcements = 0;
    Message::Receive<AllQuestCompleted>().Subscribe(Lifetime::Forever(), [&] { ++announcements; });
    // Stops one short of the total, so that the last claim is made on the screen.
    while (quests.Completed() < quests.Total() - 1) {
        const auto next = quests.GetQuest([](const Quest&) { return true; });
        next->ForceComplete();
        next->Claim();
    }
    quests.GetQuest([](const Quest&) { return true; })->ForceComplete();
    Open(UiElementType::Quests);
    Tap("claimButton");
    // The news waits until the screen is hidden, comes then exactly once, and is not repeated when
    // the screen opens again.
    EXPECT_EQ(announcements, 0);
    ui.HideUiElement(UiElementType::Quests);
    EXPECT_EQ(announcements, 1);
    Open(UiElementType::Quests);
    Pass(2);
    EXPECT_EQ(announcements, 1);
    EXPECT_NE(Find("questsCompletedState"), nullptr);
}

}  // namespace dawn
