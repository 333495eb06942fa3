#include "game/app/tests/CityTest.h"
#include "game/modes/VirodaMode.h"
#include "game/screens/surveys/SurveyScreens.h"
#include "game/subscriptions/OneTimeSubscriptions.h"
#include "game/surveys/SurveyScreenIds.h"

namespace dawn {

// In the second city, where players have something to say.
class SurveysTest : public CityTest {
protected:
    SurveysTest() {
        VirodaMode::Get()->CheatLoadCenter(1);
        Pass(15);
    }
    static SurveyServiceStatus Status() { return SurveyService::Get()->Status(); }
    void Begin() {
        OneTimeSubscriptionService::Get()->isNewSubscriptionAvailable = false;  // it would offer itself in between
        Tap("surveyPanel");
        Pass(1);
        Tap("actionButton");
        Pass(1);
    }
    SurveyScreen& Survey() { return *As<SurveyScreen>(ui.GetActiveUiElement(Screens::SurveyScreen)); }
    void Choose(size_t option) {
        Survey().options->Panels()[option]->button->Click();
        Pass();
    }
    void Answer() {
        Tap("answerButton");
        Pass(1);
    }
    static int Gems() { return Data(Currency::Gems)->Amount()->AsInt(); }
};

TEST_F(SurveysTest, AnswersArePaidForOnce) {
    ASSERT_EQ(Status(), SurveyServiceStatus::Available);
    const int gems = Gems();
    Begin();
    ASSERT_TRUE(ui.IsShowing(Screens::SurveyScreen));
    EXPECT_FALSE(Survey().answerButton->Owner().IsActive()) << "nothing is chosen";
    for (size_t option : {0, 2, 4, 4}) Choose(option);
    Answer();
    EXPECT_EQ(Text("progressText"), "2/5");
    Choose(0);
    Choose(3);
    Answer();
    Choose(1);
    Answer();
    Survey().ratings->Panels()[0]->button->Click();
    Pass();
    Answer();
    EXPECT_EQ(Gems(), gems);
    Survey().emailField->SetText("anna@example.org");
    Tap("answerButton");
    EXPECT_EQ(Gems() - gems, 40) << "with the last answer, not with the thanks";
    Pass(1);
    Tap("close");
    EXPECT_EQ(Status(), SurveyServiceStatus::NotAvailable);
    for (const char* told : {"answer_01=1 answer_02=0 answer_03=1", "answer_single=\"SurveyWhen_bed\"", "answer_rate=0",
                             "email=***", "survey_finished"}) {
        EXPECT_TRUE(IsTold(told)) << told;
    }
    Restart();
    EXPECT_EQ(Status(), SurveyServiceStatus::NotAvailable);
}

TEST_F(SurveysTest, WhoLeavesIsAskedAgainUnlessHeWouldRatherNot) {
    Begin();
    Choose(0);
    Answer();
    Tap("close");
    Pass(1);
    Tap("laterButton");
    Pass(1);
    EXPECT_EQ(Status(), SurveyServiceStatus::Available);
    EXPECT_FALSE(IsTold("survey_cancelled"));
    Begin();
    EXPECT_EQ(Text("progressText"), "1/5");
    Tap("close");
    Pass(1);
    Tap("dontRemindButton");
    Pass(1);
    EXPECT_EQ(Status(), SurveyServiceStatus::NotAvailable);
    Restart();
    EXPECT_EQ(Status(), SurveyServiceStatus::NotAvailable);
}

}  // namespace dawn
