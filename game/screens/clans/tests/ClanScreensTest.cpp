/*
 * Plays the clan screens as a player would and checks what he can read and what the controllers
 * then hold. Open shows a screen and lets time pass, Write and Tap act on it, and Pass gives
 * replies time to arrive. The test server obeys orders: Next decides the fate of one coming
 * request, and Always holds until it is replaced. A second player, other, talks to the server
 * directly. Delays and passes belong together, so changing one number can leave a test checking
 * nothing.
 */
#include "engine/canvas/ScrollView.h"
#include "engine/content/FieldsJson.h"
#include "engine/scene/RectTransform.h"
#include "engine/text/Markup.h"
#include "framework/ui/Screens.h"
#include "framework/ui/lists/Scrolling.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/cards/interface/HeroesTest.h"
#include "game/city/CityScreenIds.h"
#include "game/clans/ClanRaid.h"
#include "game/clans/ClanScreenIds.h"
#include "game/clans/tests/ClanTest.h"
#include "game/modes/EventsMode.h"
#include "game/modules/StorageModules.h"
#include "game/raids/RaidMechanic.h"
#include "game/screens/clans/ClanChatScreen.h"
#include "game/screens/clans/ClanEventScreens.h"
#include "game/screens/clans/ClanInfoScreens.h"
#include "game/screens/clans/ClanRankingScreens.h"
#include "game/screens/clans/ClanSearchScreens.h"
#include "game/screens/clans/ClanSupportScreens.h"
#include "game/screens/clans/CreateOrChangeClanScreen.h"
#include "game/screens/clans/MyClanScreens.h"

namespace dawn {
namespace {

struct ClanScreensTest : ClanTest {
    // Time passes before the element is fetched, so that the screen is up and its first replies
    // can come in. T must be the type registered for the id, as the active element is looked up by
    // type.
    template <class T>
    T& Open(UiElementType type, Value context = {}) {
        PlayingTest::Open(type, std::move(context), {.force = true});
        Pass(3);
        return *ui.GetActiveUiElement<T>();
    }
    // Goes through focus and the end of editing, as typing does, and does not merely set the text.
    void Write(InputField& field, const std::string& text) {
        field.Focus();
        field.SetText(text);
        field.EndEdit();
    }
};

// Goes the whole way from the search to the player's own clan screen.
TEST_F(ClanScreensTest, APlayerFindsAClanAndJoins) {
    auto& search = Open<SearchClanScreen>(Screens::SearchClansScreen);
    Write(*search.searchInput->textField, "morning");
    Pass(2);
    // There must be one hit, as the button is then tapped by name and could otherwise belong to
    // another clan.
    ASSERT_EQ(search.clanInfoElemLayout->Panels().size(), 1u);
    Tap("infoButton");
    Pass(2);
    EXPECT_EQ(Text("clanName"), "Morning Water");
    Tap("joinButton");
    Pass(6);
    // This label is on the panel of the player's own clan, so joining has led there by itself.
    EXPECT_EQ(Text("nameText"), "Morning Water");
    EXPECT_TRUE(Clan().InClan());
    EXPECT_FALSE(ui.IsShowing(Screens::SearchClansScreen));
}

// A late reply for one clan must not overwrite another that was opened after it.
TEST_F(ClanScreensTest, TheScreenShowsTheClanItWasOpenedForLast) {
    const auto clans = Wait(Clan().SearchClans("", EClanSearchOption::ShowAll), 2).data;
    // The first reply is held back for 4 and Open lets 3 pass, so it falls due while the second
    // clan is on the screen.
    server.On("clanInfo").Next(Treatment::Fair, 4);
    Open<ClanInfoScreen>(Screens::ClanInfoScreen, clans[0].clanId).Hide();
    Open<ClanInfoScreen>(Screens::ClanInfoScreen, clans[1].clanId);
    Pass(5);
    EXPECT_EQ(Text("clanName"), clans[1].name);
}

// Takes one screen through an empty form, a lost connection, a refusal and at last success,
// without opening it again.
TEST_F(ClanScreensTest, FoundingAClanSaysWhatIsWrong) {
    auto& screen = Open<CreateOrChangeClanScreen>(Screens::CreateOrChangeClanScreen, EChangeClanScreenMode::Create);
    Tap("createButton");
    EXPECT_TRUE(CanRead("taken by everybody"));
    Write(*screen.clanName->textField, "Wolves");
    Write(*screen.clanDescription->textField, "Come in");
    server.On("clanCreate").Next(Treatment::NoConnection);
    Tap("createButton");
    Pass(1);
    EXPECT_TRUE(CanRead("The radio is silent. Check your connection. (-3)"));
    // Spent by the next tap, so the one after it meets the server's normal behaviour and founds
    // the clan.
    server.On("clanCreate").Next(ServerError::ClanNameInUse);
    Tap("createButton");
    Pass(1);
    // A name in use is a matter of the name, so the message belongs beside that field.
    EXPECT_TRUE(screen.nameError->Owner().IsActive());
    Tap("createButton");
    Pass(6);
    EXPECT_EQ(Text("nameText"), "Wolves");
    EXPECT_TRUE(Clan().IsLeader());
}

TEST_F(ClanScreensTest, WhoDoesNotWaitForASlowServerCanTryAgain) {
    // The impatient turn comes first, because the patient one ends with the player in a clan.
    for (const bool waits : {false, true}) {
        auto& screen = Open<CreateOrChangeClanScreen>(Screens::CreateOrChangeClanScreen, EChangeClanScreenMode::Create);
        Write(*screen.clanName->textField, "Wolves");
        Write(*screen.clanDescription->textField, "Come in");
        // The failure comes after 4, when the screen is long hidden, and the pass of 6 outlasts
        // it.
        if (!waits) server.On("clanCreate").Next(Treatment::HttpError, 4);
        Tap("createButton");
        if (!waits) screen.Hide();
        Pass(6);
        EXPECT_EQ(Clan().InClan(), waits);
    }
}

// The same as for founding: a request that was left behind must not block the next try to join.
TEST_F(ClanScreensTest, WhoDoesNotWaitToJoinCanTryAgain) {
    const auto clans = Wait(Clan().SearchClans("morning", EClanSearchOption::ShowAll), 2).data;
    for (const bool waits : {false, true}) {
        auto& screen = Open<ClanInfoScreen>(Screens::ClanInfoScreen, clans.at(0).clanId);
        if (!waits) server.On("clanRequestAdd").Next(Treatment::HttpError, 4);
        Tap("joinButton");
        // Hidden while the reply is still 4 away, so the button has to work again when the screen
        // is next opened.
        if (!waits) screen.Hide();
        Pass(6);
        EXPECT_EQ(Clan().InClan(), waits);
    }
}

// Hiding the panel while news is being sent must not leave its input locked for the next time.
TEST_F(ClanScreensTest, WhoDoesNotWaitForHisNewsCanWriteAgain) {
    Found("Wolves");
    auto& screen = Open<MyClanInfoScreen>(Screens::MyClanInfoScreen);
    server.On("clanUpdateInfo").Next(Treatment::HttpError, 4);
    Write(*screen.infoPanel->newsInputPanel->textField, "Tea at noon");
    screen.Hide();
    // Longer than the delay of 4, so the failed request is over before the second try.
    Pass(6);
    Write(*Open<MyClanInfoScreen>(Screens::MyClanInfoScreen).infoPanel->newsInputPanel->textField, "Tea at one");
    Pass(1);
    EXPECT_EQ(Clan().News().Get(), "Tea at one");
}

// Covers the three ways that news can go: nothing written, written and stored, written and
// refused.
TEST_F(ClanScreensTest, NewsAreSentOnceAndOnlyByTheLeader) {
    Found("Wolves");
    auto& screen = Open<MyClanInfoScreen>(Screens::MyClanInfoScreen);
    Pass(3);
    EXPECT_EQ(Clan().News().Get(), "") << "opening it is no news";
    InputField& news = *screen.infoPanel->newsInputPanel->textField;
    Write(news, "Tea at noon");
    Pass(1);
    EXPECT_EQ(Clan().News().Get(), "Tea at noon");
    server.On("clanUpdateInfo").Next(Treatment::HttpError);
    Write(news, "No tea");
    // Looked at after half a second, because UpdateClanNews puts the skin back to 0 one second
    // after the reply.
    Pass(0.5);
    EXPECT_EQ(screen.infoPanel->savingSkin->Index(), 3);
    // A refused change leaves the stored news as it was.
    EXPECT_EQ(Clan().News().Get(), "Tea at noon");
}

TEST_F(ClanScreensTest, TheLeaderSendsAMemberAway) {
    Found("Wolves");
    Invite();
    auto& screen = Open<ClanMembersScreen>(Screens::ClanMembersScreen, Clan().Id().Get());
    // The clan has two members by now, but the list holds one panel, and none once the other is
    // gone: the leader does not see himself here.
    ASSERT_EQ(screen.clanMemberElemsLayout->Panels().size(), 1u);
    Tap("settingsButton");
    Tap("kickMember");
    // The bubble must be gone as soon as its action is chosen, before the question is answered.
    EXPECT_FALSE(ui.IsShowing<ClanMemberActionBubble>());
    Tap("confirmButton");
    Pass(4);
    EXPECT_TRUE(screen.clanMemberElemsLayout->Panels().empty());
}

// The founder is alone in the clan, so the server has no members to object with.
TEST_F(ClanScreensTest, WhoClosesHisClanIsToldSo) {
    Found("Wolves");
    Open<MyClanInfoScreen>(Screens::MyClanInfoScreen);
    Tap("openSettingsButton");
    Tap("deleteClanButton");
    Tap("confirmButton");
    Pass(3);
    EXPECT_FALSE(Clan().InClan());
    EXPECT_TRUE(CanRead("The clan is closed"));
    // The info screen lay beneath the settings and must close along with them.
    EXPECT_FALSE(ui.IsShowing(Screens::MyClanInfoScreen));
}

// Each turn joins the same clan and is expelled from it, with a different screen open.
TEST_F(ClanScreensTest, WhoIsSentAwayIsToldWhateverHeDoes) {
    ASSERT_TRUE(Wait(other->Register("Friend", 2), 1).isValid);
    const std::string id = Wait(other->ClanCreate("Crows", "", "", 1), 1).data.clanId;
    const std::string me = ServerUserController::Get()->Me();
    for (const UiElementType screen : {Screens::MyClanInfoScreen, Screens::ClanChatScreen, Screens::GameView}) {
        ASSERT_TRUE(Wait(Clan().JoinClan(id)).isValid);
        if (screen != Screens::GameView) PlayingTest::Open(screen, {}, {.force = true});
        ASSERT_TRUE(Wait(other->ClanUserDelete(id, me), 1).isValid);
        // Stands for a long absence, after which the notice has to come up in a freshly loaded
        // game.
        if (screen == Screens::GameView) host.Sleep(1000);  // the game is loaded anew
        Pass(80);
        if (ui.IsShowing(Screens::WelcomeBack)) Tap("continueButton");
        Pass(3);
        // The two clan screens must have closed, while the game view is expected to stay.
        EXPECT_FALSE(ui.IsShowing(screen) && screen != Screens::GameView) << NameOf(screen);
        EXPECT_TRUE(CanRead("You are not in this clan any more")) << NameOf(screen);
        Tap("okButton");
        // As long as the first wait, so a notice that came back would have had the time to do so.
        Pass(80);
        EXPECT_FALSE(CanRead("You are not in this clan any more")) << "once is enough";
        // The next turn joins this clan again, so he is invited back first.
        ASSERT_TRUE(Wait(other->ClanInvite(id, me), 1).isValid);
    }
}

// The notice must survive a change of game mode that begins just when it is due.
TEST_F(ClanScreensTest, WhoIsSentAwayIsToldThoughHeChangesPlacesMeanwhile) {
    ASSERT_TRUE(Wait(other->Register("Friend", 2), 1).isValid);
    const std::string id = Wait(other->ClanCreate("Crows", "", "", 1), 1).data.clanId;
    ASSERT_TRUE(Wait(Clan().JoinClan(id)).isValid);
    Open<MyClanInfoScreen>(Screens::MyClanInfoScreen);
    ASSERT_TRUE(Wait(other->ClanUserDelete(id, ServerUserController::Get()->Me()), 1).isValid);
    // The message is published by hand, so that the load in the next line follows it without any
    // time between.
    Message::Publish(ClanExpelledActionData{id, "Crows", ""});
    EventsMode::Get()->CheatLoadEvent(0);
    Pass(20);
    EXPECT_TRUE(CanRead("You are not in this clan any more"));
}

// The status requests fail for 70 and are then answered for 70. The silence must neither swallow
// the notice nor keep the player in the clan.
TEST_F(ClanScreensTest, WhoIsSentAwayIsToldThoughTheServerFallsSilentThen) {
    ASSERT_TRUE(Wait(other->Register("Friend", 2), 1).isValid);
    const std::string id = Wait(other->ClanCreate("Crows", "", "", 1), 1).data.clanId;
    ASSERT_TRUE(Wait(Clan().JoinClan(id)).isValid);
    ASSERT_TRUE(Wait(other->ClanUserDelete(id, ServerUserController::Get()->Me()), 1).isValid);
    server.On("clanStatus").Always(Treatment::NoConnection);
    Pass(70);
    server.On("clanStatus").Always(Treatment::Fair);
    Pass(70);
    EXPECT_FALSE(Clan().InClan());
    EXPECT_TRUE(CanRead("You are not in this clan any more"));
}

// Being made leader while the game is not running is reported once, after it has loaded.
TEST_F(ClanScreensTest, WhoIsMadeLeaderWhileHeIsAwayHearsOfIt) {
    ASSERT_TRUE(Wait(other->Register("Friend", 2), 1).isValid);
    const std::string id = Wait(other->ClanCreate("Crows", "", "", 1), 1).data.clanId;
    ASSERT_TRUE(Wait(Clan().JoinClan(id)).isValid);
    ASSERT_TRUE(Wait(other->ClanMakeNewLeader(id, ServerUserController::Get()->Me()), 1).isValid);
    host.Sleep(1000);  // the game is loaded anew
    Pass(20);
    if (ui.IsShowing(Screens::WelcomeBack)) Tap("continueButton");
    Pass(3);
    EXPECT_TRUE(CanRead("You lead the clan from now on"));
    Tap("okButton");
    Pass(80);
    EXPECT_FALSE(CanRead("You lead the clan from now on")) << "once is enough";
}

// A player who must wait is told how long, even by a clan that takes nobody. The second pair has
// the closed door, where both texts could apply and the waiting time has to win.
TEST_F(ClanScreensTest, WhoHasJustLeftAClanSeesHowLongHeWaits) {
    Found("Wolves");
    ASSERT_TRUE(Wait(Clan().LeaveClan()).isValid);
    // Puts away the notice about the clan he has just closed.
    Tap("okButton");
    ASSERT_TRUE(Wait(other->Register("Friend", 2), 1).isValid);
    for (const auto& [name, door] : {std::pair{"Crows", 1}, {"Foxes", ClanController::ClanClosedRecruitmentLevel}}) {
        const std::string id = Wait(other->ClanCreate(name, "", "", door), 1).data.clanId;
        Open<ClanInfoScreen>(Screens::ClanInfoScreen, id);
        EXPECT_TRUE(CanRead("You may join a clan again in"));
        EXPECT_FALSE(CanRead("Takes nobody new"));
        // The other player removes himself from his clan, so that he can found the second one.
        ASSERT_TRUE(Wait(other->ClanUserDelete(id, Wait(other->ClanStatus(), 1).data.clanUserId), 1).isValid);
    }
}

// A long message must come through unchanged and be scrolled into view after sending.
TEST_F(ClanScreensTest, ALongLineOfMyOwnIsInSight) {
    Found("Wolves");
    Invite();
    for (int i = 0; i < 24; ++i) {
        // Lines go out in four groups of six, 0 to 5, 6 to 11 and so on, with a pause of 61 before
        // each, as the server can refuse those who write too fast.
        if (i % 6 == 0) host.Sleep(61);
        ASSERT_TRUE(Wait(other->SendMessage(Clan().Id(), "simple;Line " + std::to_string(i)), 0.2).isValid);
    }
    auto& screen = Open<ClanChatScreen>(Screens::ClanChatScreen);
    std::string text = "a & b <3";
    // Makes sixteen copies in all, with signs that markup or escaping could spoil.
    for (int i = 0; i < 15; ++i) text += " a & b <3";
    Write(*screen.footer->input->textField, text);
    Tap("sendButton");
    Pass(3);
    const ClanChatItem& last = *screen.messages->Panels().back();
    EXPECT_EQ(last.Context().Get<ChatMessage>().Text, text);
    EXPECT_TRUE(IsElementVisible(screen.View(), last.Owner()));

    server.On("wallMessageAdd").Next(ServerError::TooFast);
    Write(*screen.footer->input->textField, "And");
    Tap("sendButton");
    Pass(0.5);
    EXPECT_TRUE(CanRead("Not so fast"));
}

// Messages that arrive while the chat is open count as read, the player's own and those of others.
TEST_F(ClanScreensTest, WhatIsInSightIsNoNews) {
    Found("Wolves");
    Invite();
    auto& screen = Open<ClanChatScreen>(Screens::ClanChatScreen);
    Write(*screen.footer->input->textField, "Hello there");
    Tap("sendButton");
    Pass(3);
    EXPECT_FALSE(Chat().HasNewMessages());
    ASSERT_TRUE(Wait(other->SendMessage(Clan().Id(), "simple;Hello yourself"), 10).isValid);
    EXPECT_TRUE(CanRead("Hello yourself"));
    EXPECT_FALSE(Chat().HasNewMessages());

    server.On("wallMessageList").Always(Treatment::NoConnection);
    Pass(10);
    // A failed load must say so, and not pass for a chat in which nobody has written.
    EXPECT_TRUE(CanRead("server doesn't answer"));
    EXPECT_FALSE(CanRead("Nobody has said anything"));
}

// Names, descriptions and messages written by others are shown letter by letter, so a size tag in
// a name changes no size.
TEST_F(ClanScreensTest, WhatOthersWroteIsNoMarkup) {
    ASSERT_TRUE(Wait(other->Register("<size=900>Eve", 99), 1).isValid);
    const std::string id = Wait(other->ClanCreate("<size=900>x", "No|Such", "<color=#FF0000>y", 1), 1).data.clanId;
    ASSERT_TRUE(Wait(other->SendMessage(id, "simple;<b>z</b> [gems]"), 1).isValid);
    ASSERT_TRUE(Wait(Clan().JoinClan(id)).isValid);
    Wait(Chat().LoadMessages(), 1);
    Open<ClanInfoScreen>(Screens::ClanInfoScreen, id);
    EXPECT_EQ(Text("clanName"), Literal("<size=900>x"));
    EXPECT_EQ(Text("clanDescription"), Literal("<color=#FF0000>y"));
    // Labels are found by name, so the earlier screen is cleared away before the next is read.
    ui.HideAllElements();
    Open<ClanMembersScreen>(Screens::ClanMembersScreen, id);
    EXPECT_EQ(Text("memberName"), Literal("<size=900>Eve"));
    ui.HideAllElements();
    Open<ClanChatScreen>(Screens::ClanChatScreen);
    EXPECT_TRUE(CanRead("<b>z</b> [gems]"));
}

// The server's place for the player's clan can lag behind its points. The table gives a page, the
// clan's points and place, and the places that must come out.
TEST_F(ClanScreensTest, LeaderboardPutsTheClanWhereItsPointsBelong) {
    const struct {
        const char* what;
        std::vector<int> values;
        int mine, minePlace, from;
        bool isTop;
        std::string result;  // places with points
        int place;
    } cases[] = {
        {"between two of a page", {900, 800, 700}, 750, 60, 53, false, "54:800 55:750 56:700", 55},
        {"better than the whole page", {900, 800, 700}, 950, 60, 53, false, "54:900 55:800 56:700", 60},
        {"on an earlier page", {900, 800, 700}, 950, 10, 53, false, "54:800 55:700", 10},
        {"without points", {900, 800}, 0, 80, 53, false, "0:800", 80},
        {"in the podium", {900, 800, 700}, 850, 9, 1, true, "1:900 2:850 3:800", 2},
    };
    for (const auto& each : cases) {
        std::vector<LeaderboardClanData> list;
        for (int value : each.values) list.push_back({.clanId = std::to_string(value), .value = value});
        // In the first case 750 belongs between 800 and 700, so its place becomes 55 instead of
        // 60, and 900 drops off the front to keep three lines. In the podium 850 becomes second
        // and 700 drops off the end instead.
        const int place =
            FormatClans(list, {.clanId = "me", .value = each.mine, .pos = each.minePlace}, each.from, 3, each.isTop);
        std::string result;
        for (const auto& clan : list)
            result += (result.empty() ? "" : " ") + std::to_string(clan.pos) + ":" + std::to_string(clan.value);
        EXPECT_EQ(result, each.result) << each.what;
        EXPECT_EQ(place, each.place) << each.what;
    }
}

// Sending an army costs oil and one of two turns, but the bikes are still there afterwards.
TEST_F(ClanScreensTest, AnArmyHelpsTheClansRaidAndStays) {
    Found("Wolves");
    RaidMechanic::Get()->Activate(true);
    for (CardID id : {Heroes::Wrenchgirl, Heroes::Policegirl, Heroes::Cook})
        ServicesRegistry::Get<ICardCollection>()->GetCard(id)->UnlockAndSetLevel(1);
    Data(Currency::ArmyMoto)->Add(20);
    Data(ToResource(SupplyId::Oil))->Add(1000);
    const BigNumber oil = Data(ToResource(SupplyId::Oil))->Amount(), bikes = Data(Currency::ArmyMoto)->Amount();

    auto& screen = Open<ClanRaidEventScreen>(Screens::ClanRaidEventScreen);
    EXPECT_EQ(Text("countText"), "2/2");
    Tap("sendArmyButton");
    Pass(1);
    // Read before the start, to be compared with what the raid is credited with.
    const std::string power = Text("playerPower");  // everybody who is there goes
    Tap("startButton");
    Pass(3);
    const RaidClanEvent& raid = *ClanRaidController::Get()->TryGetRaidClanEvent();
    EXPECT_GT(raid.LocalValue(), 0);
    EXPECT_EQ(BigNumber(raid.LocalValue().Get()).ToString(), power);
    EXPECT_TRUE(screen.IsShowing());
    EXPECT_EQ(Text("countText"), "1/2");
    EXPECT_LT(Data(ToResource(SupplyId::Oil))->Amount(), oil);
    EXPECT_EQ(Data(Currency::ArmyMoto)->Amount(), bikes);
    Wait(Clan().Sync());
    // He is alone in the clan, so the clan's value must equal his own once they are in step.
    EXPECT_EQ(raid.ClanValue().Get(), raid.LocalValue().Get());

    Tap("sendArmyButton");
    Pass(1);
    const auto canGo = [this] { return Find("startButton")->GetHereOrBelow<Button>()->IsInteractable(); };
    EXPECT_TRUE(canGo());
    // Leaves 10 oil, too little for the whole army that is preselected; taking away ten makes it
    // affordable again.
    Data(ToResource(SupplyId::Oil))->Spend(Data(ToResource(SupplyId::Oil))->Amount() - 10, {});
    Pass(0.1);
    EXPECT_FALSE(canGo()) << "no store helps out: fewer can go";
    for (int i = 0; i < 10; ++i) Tap("minus");
    EXPECT_TRUE(canGo());
}

// Spending 210 gems takes the clash past its first stage, and the reward can then be claimed from
// the info screen.
TEST_F(ClanScreensTest, AStageThatTheClanHasDoneIsTakenWithJoy) {
    Found("Wolves");
    Data(Currency::Gems)->Add(500);
    Data(Currency::Gems)->Spend(210, CurrencySpendContext::Ignore());
    Wait(Clan().Sync());
    const BigNumber nitra = Data(Currency::CardLevelResource)->Amount();
    auto& screen = Open<MyClanInfoScreen>(Screens::MyClanInfoScreen);
    // Tapped at the middle of the clash panel's own button, which a search by name would not
    // guarantee.
    Input::Get().Tap(Screen::Get().ToPixel(screen.clashPanel->claimButton->Owner().Rect()->WorldRect().Center()));
    Pass(0.5);
    EXPECT_TRUE(CanRead("Stage 1 is done!"));
    EXPECT_GT(Data(Currency::CardLevelResource)->Amount(), nitra);
    Pass(3);
    EXPECT_FALSE(CanRead("Stage 1 is done!")) << "it goes by itself";
}

// The second tap comes while the first is unanswered and must not count as more help.
TEST_F(ClanScreensTest, WhoTapsTwiceWhileTheServerThinksHelpsOnce) {
    Found("Wolves");
    Invite();
    ASSERT_TRUE(Wait(other->SendSupportRequest(TypeSupport::BoostConstruction, 1, 600, "{}"), 1).isValid);
    Open<ClanSupportScreen>(Screens::ClanSupportScreen);
    const int left = Support().SupportRequestsCount();
    // Both possible requests are slowed by 2, so a second one would also still be under way.
    for (int i = 0; i < 2; ++i) server.On("helpAct").Next(Treatment::Fair, 2);
    Tap("supportButton");
    Tap("supportButton");
    Pass(3);
    EXPECT_EQ(Support().SupportRequestsCount(), left - 1);
    // This is what a second, needless request could have brought up.
    EXPECT_FALSE(CanRead("They manage without help"));
}

// The 30 gems he spends become his 30 points and put him first of two.
TEST_F(ClanScreensTest, ThePlayerSeesHisOwnPlaceAmongTheMembers) {
    Found("Wolves");
    Invite();
    Data(Currency::Gems)->Add(100);
    Data(Currency::Gems)->Spend(30, CurrencySpendContext::Ignore());
    Wait(Clan().Sync());
    auto& screen = Open<MembersLeaderboardScreen>(Screens::MembersLeaderboardScreen);
    ASSERT_EQ(screen.membersLayout->Panels().size(), 2u);
    EXPECT_EQ(screen.membersLayout->Panels()[0]->points->Text(), "30");
    // The separate panel for his own place is needed only when his line in the list is out of
    // sight.
    EXPECT_FALSE(screen.mePanel->IsShowing()) << "he stands in the list, and in sight";
}

// The lowest and the highest int must land on the first and the last page, not on a page worked
// out from an overflow.
TEST_F(ClanScreensTest, APlaceThatNoTableHasOverflowsNothing) {
    Found("Wolves");
    for (const auto& [place, page] : {std::pair{INT_MIN, "1 / 5"}, {INT_MAX, "5 / 5"}}) {
        Change("clanInfo", [&](std::string& json) {
            // The key with its quotes and colon is 9 characters long, so this is where the number
            // starts. It is replaced up to the next comma, so another field has to follow it.
            const size_t at = json.find("\"rating\":") + 9;
            json.replace(at, json.find(',', at) - at, std::to_string(place));
        });
        auto& screen = Open<ClansLeaderboardScreen>(Screens::ClansLeaderboardScreen);
        Pass(3);
        EXPECT_EQ(screen.currentPageText->Text(), page);
        screen.Hide();
        Pass(1);
    }
}

// Lines that arrive or drop out must leave the reader's place alone, until he asks for the end or
// writes.
TEST_F(ClanScreensTest, ReadingALongChatIsNotMovedByWhatArrives) {
    // As many lines as a server keeps.
    std::vector<ChatMessageData> wall;
    const auto add = [&](int id) {
        wall.push_back({.id = std::to_string(id),
                        .dtime = 100000 - id,
                        .userid = "p1",
                        .username = "Eve",
                        .text = "simple;line " + std::to_string(id) +
                                (id % 5 ? "" : " that is longer than the others and needs more room than one line")});
    };
    for (int i = 0; i < 200; ++i) add(i);
    // The wall is captured by reference, so lines added later are in later replies too.
    Change("wallMessageList", [&](std::string& json) {
        const size_t at = json.find("\"data\":") + 7;
        // Cuts off everything after the key and closes the object again, which works as long as
        // data is the last field.
        json.replace(at, json.size() - at, ToJson(wall).Write(JsonLayout::FormSafe) + "}");
    });
    Found("Wolves");
    Wait(Chat().LoadMessages(), 1);
    auto& screen = Open<ClanChatScreen>(Screens::ClanChatScreen);
    EXPECT_TRUE(CanRead("line 199")) << "it opens at the newest message";
    // Far fewer panels than the 200 messages: just a part of the list is built at a time.
    EXPECT_LT(screen.messages->Panels().size(), 60u);

    screen.messages->Reveal(100);
    Pass(1);
    // Finds the first line that reaches below the upper edge of the view, and gives its text and
    // height.
    const auto place = [&]() -> std::pair<std::string, float> {
        const float top = screen.View().Owner().Rect()->WorldRect().Top();
        for (const ClanChatItem* item : screen.messages->Panels()) {
            const Rect rect = item->Owner().Rect()->WorldRect();
            if (rect.y < top) return {item->Context().Get<ChatMessage>().Text, rect.Top()};
        }
        return {};
    };
    const auto before = place();
    for (int i = 200; i < 203; ++i) add(i);
    // Three lines came and ten went, so the same message now stands ten places earlier in the
    // list. Holding on to an index would move the text.
    wall.erase(wall.begin(), wall.begin() + 10);
    Wait(Chat().LoadMessages(), 1);
    EXPECT_EQ(place().first, before.first);
    // Small differences from laying out the lines again are allowed.
    EXPECT_NEAR(place().second, before.second, 2);
    Tap("goToDownViewButton");
    Pass(2);
    EXPECT_TRUE(CanRead("line 202"));
    EXPECT_FALSE(Chat().HasNewMessages());

    screen.messages->Reveal(100);
    Pass(1);
    // Makes sure that the end is out of sight, or the last check would prove nothing.
    EXPECT_FALSE(CanRead("line 202"));
    Write(*screen.footer->input->textField, "Hello");
    Tap("sendButton");
    Pass(4);
    EXPECT_TRUE(CanRead("line 202")) << "who writes wants to see it";
}

}  // namespace
}  // namespace dawn
