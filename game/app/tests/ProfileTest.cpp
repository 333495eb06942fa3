/*
 * Tests the player's profile and the window that explains needs. The fixture stands in for the
 * profile server, so a test picks the server's reply by setting answer before it confirms. Names
 * are followed from typing through cleaning to display, and the needs test supplies averages of
 * its own.
 */
#include "engine/text/Markup.h"
#include "framework/ui/testing/ScreenTest.h"
#include "game/account/AccountScreenIds.h"
#include "game/account/PersonalAccountController.h"
#include "game/app/App.h"
#include "game/modules/ModuleScreenIds.h"
#include "game/screens/city/StatInfoPopup.h"
#include "game/screens/shell/PersonalAccountPopup.h"

namespace dawn {

struct ProfileTest : PlayingTest, IProfileServer {
    ProfileTest() : PlayingTest({.dataFolder = FreshFolder(), .seed = 1}) {
        App::Initialize({.skipTutorials = true});
        Pass(10);
        // The fixture registers itself as the server, bound to life, so that confirming a profile
        // ends in UpdateProfile below.
        ServicesRegistry::Register<IProfileServer>(life, *this);
    }
    // Replies a moment later with whatever answer holds: 0 accepts the profile, and the 5 used
    // below refuses it.
    Task<int> UpdateProfile(std::string, int) override { return AnswerWith(Timed{answer, 0.1}); }

    int answer = 0;
    Lifetime life;
};

TEST_F(ProfileTest, PlayersChooseWhoTheyAre) {
    auto& account = *ServicesRegistry::Get<PersonalAccountController>();
    Open(Screens::Settings);
    Tap("profileButton");
    auto& popup = *ui.GetActiveUiElement<PersonalAccountPopup>();
    EXPECT_FALSE(popup.confirmButton->IsInteractable());

    // The name carries a size tag, which has to come out as plain letters at the end.
    popup.playerName->SetText("<size=900>Anna");
    popup.playerName->Focus();
    popup.playerName->EndEdit();
    popup.avatars->Panels()[2]->button->Click();
    answer = 5;
    Tap("confirmButton");
    EXPECT_EQ(Text("messageText"), "That didn't work. Try again in a while. (5)");
    // A refused update leaves the portrait at -1, though the third avatar is already picked in the
    // popup.
    EXPECT_EQ(account.PlayerPortraitIndex().Get(), -1);
    answer = 0;
    Tap("confirmButton");
    EXPECT_EQ(account.PlayerPortraitIndex().Get(), 2);
    EXPECT_FALSE(popup.confirmButton->IsInteractable());
    popup.Hide();
    Pass();
    EXPECT_EQ(Text("playerName"), Literal("<size=900>Anna")) << "a name is no markup";
}

TEST_F(ProfileTest, ANameIsWhatOthersCanSeeOfIt) {
    // Outer blanks go, inner ones shrink to one space and invisible characters vanish. Names end
    // at 20 characters, and the cut comes before the last trim: 19 letters and " yz" are cut to 19
    // letters and a space, which leaves 19.
    const std::pair<std::string, std::string> names[] = {
        {"  Anna  ", "Anna"},
        {"Anna\n\t of the  dunes", "Anna of the dunes"},
        {"\u202eAnna\u200b", "Anna"},
        {"\u3164 \u2800", ""},
        {std::string(100'000, 'x'), std::string(20, 'x')},
        {std::string(19, 'x') + " yz", std::string(19, 'x')},
    };
    for (const auto& [typed, name] : names) EXPECT_EQ(PersonalAccountController::AsName(typed), name);

    auto& account = *ServicesRegistry::Get<PersonalAccountController>();
    // A zero-width space alone cleans to an empty name, and that must not replace the present one.
    const std::string before = account.PlayerName();
    (void)account.UpdateProfile("\u200b", -1);
    Pass();
    EXPECT_EQ(account.PlayerName().Get(), before);
}

TEST_F(ProfileTest, NeedsAreExplainedWithTheCitysAverage) {
    struct Needs : IAverageNeeds {
        // Rest gets a share of its own, so that a page showing the wrong need's average is
        // noticed.
        float AveragePercent(StatType need) const override { return need == StatType::Rest ? 0.25f : 1; }
    } needs;
    ServicesRegistry::Register<IAverageNeeds>(life, needs);
    Open(Screens::StatInfo, 2);
    const auto& popup = *ui.GetActiveUiElement<StatInfoPopup>();
    // Joins the texts of those pages whose centre lies inside the scroll view. A single page in
    // the result shows that its neighbours are scrolled away.
    const auto seen = [&popup] {
        std::string texts;
        for (const StatInfoPanel* page : popup.panels->Panels()) {
            const Rect view = page->Owner().GetAbove<ScrollView>()->Owner().Rect()->WorldRect();
            if (view.Contains(page->Owner().Rect()->WorldRect().Center()))
                texts += page->name->Text() + " " + page->percentText->Text();
        }
        return texts;
    };
    EXPECT_EQ(seen(), "Rest 25%");
    popup.tabs->radioButtons[1]->Click();
    Pass(1);
    EXPECT_EQ(seen(), "Meals 100%");
}

}  // namespace dawn
