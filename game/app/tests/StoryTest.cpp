/*
 * Plays scenarios of the cities without a player, and checks the names that guides point at.
 * StoryTest runs the steps of each scenario directly and taps through the dialogues; RadioManTest
 * starts two scenes and varies the moment when a hero joins. The last check plays nothing: it
 * gathers widget names from the types and the event settings, then looks up the controls of the
 * guide steps in the content.
 */
#include <functional>
#include <set>

#include "engine/system/Files.h"
#include "framework/input/InputController.h"
#include "framework/scenarios/Scenario.h"
#include "framework/scenarios/Scenarios.h"
#include "framework/scenarios/StoryScreenIds.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/ui/Screens.h"
#include "game/app/tests/CityTest.h"
#include "game/cards/CharacterCard.h"
#include "game/modes/VirodaMode.h"
#include "game/modules/MainModule.h"
#include "game/modules/Places.h"
#include "game/modules/WorkModule.h"
#include "game/quests/QuestsController.h"
#include "game/survivors/AgentsController.h"

namespace dawn {

// Plays every moment that a city has in store, as a reader does who taps through all he is told.
class StoryTest : public CityTest, public testing::WithParamInterface<int> {
protected:
    // Does what the guide of the first minutes insists on, faster than he can ask for it.
    static void DoTheFirstSteps() {
        MainModuleController::Current()->SetActive(true);
        for (const RefContext place : {Places::Module_Resource_1, Places::Module_Resource_1, Places::Module_Water})
            AgentsController::Current()->TryToAssignTo(dynamic_cast<WorkModuleController&>(Module(place)));
        Give(Currency::CenterResource1, 100);
        EXPECT_EQ(Module(Places::Module_Food).TryStartConstruction(), ConstructionResult::ConstructionStarted);
        const auto quest = QuestsController::Current()->Quests().GetQuest(
            [](const Quest& each) { return each.Info().Name() == "C1_FirstScrappers"; });
        // The quest has to be done by the steps above before it can be claimed. ASSERT_TRUE leaves
        // only this function, which must return void for it.
        ASSERT_TRUE(quest && quest->State() == QuestState::AwaitingForClaim);
        quest->Claim();
    }
};

TEST_P(StoryTest, CanBePlayedToItsEnd) {
    if (GetParam() > 0) VirodaMode::Get()->CheatLoadCenter(GetParam());
    Pass(20);
    auto& tutorial = *ServicesRegistry::Get<Tutorial>();
    const std::string city = ICenter::Current()->CenterEntity().Blueprint()->Name();
    int moments = 0;
    for (const AssetId scenario : ScenariosOf(ICenter::Current()->CenterEntity())) {
        const EntityBuilder* blueprint = EntityBuilder::Find(scenario);
        const auto* told = blueprint->GetComponent<ScenarioStepsComponent>();
        ++moments;
        Entity* entity = tutorial.GetEntity().GetDimension().CreateEntity(blueprint);
        // The steps are copied, so that the run leaves those of the blueprint as they are.
        auto played = SequenceSSM::CreateAndRun(CopiesOf(told->steps), {}, entity);
        // After 400 passes a scenario that hangs ends up in the check below instead of running
        // forever. A pass with a dialogue taps it on. Without one, pass 20 of FirstSteps does what
        // its guide asks; otherwise, while the interface is locked, the windows over the game view
        // are closed every eighth pass, at i = 7, 15, 23.
        for (int i = 0; i < 400 && !played->IsFinished(); ++i) {
            Pass(1);
            const bool isTold = ui.IsShowing(Screens::Dialogue);
            if (isTold)
                EXPECT_EQ(ui.ActiveElements().back()->Type(), Screens::Dialogue)
                    << blueprint->Name() << " covers what is said";
            if (isTold) Tap("continueButton");
            else if (i == 20 && blueprint->Name() == "FirstSteps") DoTheFirstSteps();
            else if (ui.IsLocked() && i % 8 == 7)
                ui.HideElementsExcept(TransitionMode::OpenOrClose, {Screens::GameView});
        }
        // What a guide tells of may not be there yet.
        const auto* moment = entity->MainController<Scenario>();
        EXPECT_TRUE(played->IsCompleted() || (moment && moment->IsWaiting())) << blueprint->Name() << " in " << city;
        // A guide that narrows the input has to give it back, or the player would be stuck after
        // it.
        EXPECT_FALSE(ServicesRegistry::Get<InputController>()->RestrictedMode()) << blueprint->Name();
        ui.HideElementsExcept(TransitionMode::Force, {Screens::GameView});
        Pass(1);
    }
    // Without a scenario the loop would check nothing and the test would pass.
    EXPECT_GT(moments, 0);
}

// After how many seconds of the quiet before his scene he joins the team.
class RadioManTest : public CityTest, public testing::WithParamInterface<int> {};

TEST_P(RadioManTest, IsNoStrangerToHisTeam) {
    VirodaMode::Get()->CheatLoadCenter(4);
    Pass(20);
    ICenter::Current()->CenterEntity().GetOrAddComponent<QuestsStatus>().Complete(
        {Assets::Get().Find<QuestInfo>("C5_Power3")->Id(), 0});
    auto& tutorial = *ServicesRegistry::Get<Tutorial>();
    tutorial.GetEntity()
        .GetOrAddComponent<TutorialStatusComponent>()
        .completed.clear();  // this game tells nothing else
    for (const char* scene : {"TheProphetIsKnown", "TheProphet"}) {
        const int blueprint = Assets::Get().Find<EntityBuilder>(scene)->Id();
        (void)tutorial.CreateScenarioEntity(tutorial.GetEntity().GetDimension(), blueprint)
            ->MainController()
            ->Initialize();
    }
    std::string heard;
    for (int second = 0; second < 200; ++second) {
        if (second == GetParam()) {
            auto* he = ServicesRegistry::Get<ICardCollection>()->GetCard(*ParseEnum<CardID>("Prophet"));
            dynamic_cast<CharacterCard&>(*he).UnlockAndSetLevel(1);
        }
        Pass(1);
        if (!ui.IsShowing(Screens::Dialogue)) continue;
        // Each dialogue adds one word and is skipped at once. The check after the loop thus also
        // demands that there was exactly one in the 200 seconds.
        heard += CanRead(LocalizableText{"{prophetKnown.1}"}.Localize()) ? "known " : "stranger ";
        Tap("skipButton");
        Pass(1);
    }
    EXPECT_EQ(heard, GetParam() < 60 ? "known " : "stranger ");
}
// With 0 and 20 he joins in time to be known, with 100 too late; the test draws the line at 60.
INSTANTIATE_TEST_SUITE_P(Joining, RadioManTest, testing::Values(0, 20, 100));

// A guide frames widgets by their names: those of fields, of panels, or of parts that only a layout has.
TEST_F(CityTest, GuidesPointAtWhatIsThere) {
    std::set<std::string> known;
    const std::function<void(const std::shared_ptr<Object>&)> learn = [&](const std::shared_ptr<Object>& object) {
        // A type whose name is known already is left at once, which also ends the recursion when
        // types link to each other in a circle.
        if (!As<Behaviour>(object) || !known.insert(Types::NameFor(typeid(*object))).second) return;
        EachField add([&](const Field& field) {
            known.insert(std::string(field.name));
            // A list is judged by its elements, so a list of panels leads to the fields of one
            // panel. A link is followed by making a target and describing it.
            const FieldType& type = field.type.kind == FieldKind::List ? *field.type.element : field.type;
            if (type.kind == FieldKind::Link && type.makeTarget) learn(std::shared_ptr<Object>(type.makeTarget()));
        });
        object->Describe(add);
    };
    for (const auto& type : Types::Get().All()) {
        if (type->make) learn(type->make());
    }
    // Buttons of events are called as their settings say.
    const std::function<void(const Json&)> learnTags = [&](const Json& json) {
        if (json.GetKind() == Json::Kind::Object) {
            for (const char* tag : {"buttonInputTag", "buttonHubInputTag"}) {
                if (json[tag].GetKind() == Json::Kind::Text) known.insert(json[tag].AsText());
            }
        }
        for (const Json& inner : json) learnTags(inner);
    };
    for (const std::string& file : ListFiles("content/events", ".json5"))
        learnTags(Json::Parse(ReadFile(file).value_or("")));
    std::vector<std::string> mistakes;
    std::string file;
    const std::function<void(const Json&)> look = [&](const Json& json) {
        const bool isGuide = json.GetKind() == Json::Kind::Object && json["class"].GetKind() == Json::Kind::Text &&
                             json["class"].AsText() == "GuideStep";
        for (const Json& control : isGuide ? json["controls"] : Json::List()) {
            // An index in brackets is cut off: panels[2] is looked up as panels. Without a bracket
            // find() gives npos and substr() keeps the whole name.
            const std::string name = control.AsText().substr(0, control.AsText().find('['));
            if (!known.contains(name))
                mistakes.push_back(file + ": line " + std::to_string(control.Line()) + ": there is no " +
                                   control.AsText());
        }
        for (const Json& inner : json) look(inner);
    };
    for (const std::string& each : ListFiles("content", ".json5")) {
        file = each;
        look(Json::Parse(ReadFile(each).value_or("")));
    }
    // Compared with an empty list rather than counted, so that a failure prints the mistakes
    // themselves with file and line.
    EXPECT_EQ(mistakes, std::vector<std::string>());
}

// Range() leaves out its end, so the parameters are 0 to 4; 0 stays in the city that a new game
// begins with, the others are loaded by number.
INSTANTIATE_TEST_SUITE_P(InAllCities, StoryTest, testing::Range(0, 5));

}  // namespace dawn
