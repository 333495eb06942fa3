/*
 * Holds the content against itself and against the code that uses it. The tests collect what is
 * wrong as strings in a list and compare it with an empty one, so that a single run names every
 * culprit it finds instead of stopping at the first. Some go through the loaded assets and need
 * the running city of CityTest; others read the files under "content" by a relative path, so the
 * working folder has to be the one that holds it. Several also count what they looked at, since a
 * search that finds nothing would otherwise pass.
 */
#include <filesystem>
#include <regex>

#include "engine/binding/Binding.h"
#include "engine/binding/Layouts.h"
#include "engine/binding/PanelClasses.h"
#include "engine/content/Assets.h"
#include "engine/graphics/Font.h"
#include "engine/models/PropPicture.h"
#include "engine/models/Things.h"
#include "engine/system/Files.h"
#include "framework/localization/TextsFile.h"
#include "game/app/tests/CityTest.h"
#include "game/battles/arena/ArenaQuests.h"
#include "game/battles/campaign/BattleQuests.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/city/CenterSettings.h"
#include "game/modules/ModuleProperty.h"
#include "game/quests/CityQuests.h"
#include "game/quests/QuestAutopilot.h"
#include "game/quests/QuestsController.h"
#include "game/quests/QuestsUiConfig.h"

namespace dawn {

using Mistakes = std::vector<std::string>;

// The extension is compared with its dot, as std::filesystem gives it: ".txt", not "txt". A file
// that can't be read arrives as empty text, and a folder that isn't there makes the iterator
// throw.
static void ForEachFile(const char* folder, const char* extension,
                        Callback<void(const std::string& file, const std::string& text)> read) {
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        if (entry.path().extension() == extension)
            read(entry.path().string(), ReadFile(entry.path().string()).value_or(""));
    }
}

// A multiset, because a translation may put its tokens in another order but must use each as
// often: "[a] of [b]" equals "[b]: [a]", while "[a] [a]" differs from "[a]". Only letters, digits
// and underscores count between the brackets, so "[two words]" is plain text here.
static std::multiset<std::string> TokensIn(const std::string& text) {
    static const std::regex token(R"(\[\w+\])");
    std::multiset<std::string> tokens;
    for (std::sregex_iterator found(text.begin(), text.end(), token); found != std::sregex_iterator(); ++found)
        tokens.insert(found->str());
    return tokens;
}

TEST_F(CityTest, TheContentHasNoMistakes) { EXPECT_EQ(Assets::Get().Check(true), Mistakes()); }

// What a layout sets on a part may lead to others, which are there only once the panel has its widgets.
TEST_F(CityTest, LayoutsNameOnlyWhatTheirScreensHave) {
    int bound = 0;
    for (const Layout* layout : Assets::Get().FindAll<Layout>()) {
        const std::shared_ptr<Behaviour> panel = MakePanelNamed(layout->Name());
        // Not each layout belongs to a panel class. Those without one are passed over, which is
        // why the bound ones are counted.
        if (!panel) continue;
        SceneObject& object = SceneObject::Create(layout->Name(), UiManager::Get().Root(ScalerType::ExpandedSafe));
        object.SetActive(false);
        object.Add(panel);
        BindWidgets(*panel);
        ++bound;
    }
    EXPECT_EQ(Assets::Get().Check(true), Mistakes());
    // If names and classes drifted apart, nearly all layouts would be skipped above and the check
    // would have little left to look at.
    EXPECT_GT(bound, 500);
}

TEST_F(CityTest, NothingGoesWrongInAQuietDay) {
    Mistakes errors;
    // The reader holds a reference to the local list, so the former one must be put back before
    // the test ends.
    const LogReader before = SetLogReader([&](LogLevel level, const std::string& text) {
        // Lower levels are the graver ones: Message itself and whatever lies above it are not held
        // against the day.
        if (level < LogLevel::Message) errors.push_back(text);
    });
    Pass(12 * 60);
    SetLogReader(before);
    EXPECT_EQ(errors, Mistakes());
}

TEST_F(CityTest, ModulesAreManagedByHeroesOfTheGame) {
    Mistakes mistakes;
    int managed = 0;
    for (const EntityBuilder* module : Assets::Get().FindAll<EntityBuilder>()) {
        const auto* settings = module->GetComponent<ModuleManagerSettings>();
        if (!settings || !settings->HasManager()) continue;
        ++managed;
        // The manager is looked up in the collection of the running game, so an id without a card
        // there shows up as a mistake of the module.
        if (!ServicesRegistry::Get<ICardCollection>()->GetCard(settings->managerID)) mistakes.push_back(module->Name());
    }
    EXPECT_EQ(mistakes, Mistakes());
    EXPECT_GT(managed, 0);
}

TEST_F(CityTest, EveryQuestHasItsTurnAndItsLook) {
    Mistakes mistakes;
    for (const EntityBuilder* city : Assets::Get().FindAll<EntityBuilder>()) {
        const auto* settings = city->GetComponent<QuestsSettings>();
        if (!settings) continue;
        // A copy, since the quests of the lists are added to it and the asset itself must stay as
        // it was.
        QuestInfos main = settings->quests;
        for (const auto& list : settings->lists) {
            // Quests of endless lists stay out of all the checks below, and an ordinary quest that
            // waits for one of them is reported.
            if (!list->endless) main.insert(main.end(), list->quests.begin(), list->quests.end());
        }
        for (const std::vector<int>& slot : settings->slotPriorities) {
            for (int list : slot) {
                // In the Legacy mode the number isn't compared with the lists. Otherwise it is an
                // index: with three lists 2 is fine and 3 is a mistake.
                const bool isThere =
                    settings->mode == QuestsMode::Legacy || list < static_cast<int>(settings->lists.size());
                if (!isThere) mistakes.push_back(city->Name() + " shows a list that it doesn't have");
            }
        }
        for (const auto& quest : main) {
            const Handle<const QuestInfo>& before = quest->requiredQuest;
            // The quest waited for has to be another one, and one of the same city: nothing in
            // this city would ever release it otherwise.
            if (before && (before == quest || std::ranges::find(main, before) == main.end())) {
                mistakes.push_back(quest->Name() + " waits for " + before->Name() + " for ever");
            }
            if (dynamic_cast<const WinBattleQuestInfo*>(quest.Get()) ||
                dynamic_cast<const PlayArenaQuestInfo*>(quest.Get())) {
                mistakes.push_back(quest->Name() + " counts what its city does not hear of");
            }
            if (!QuestsUiConfig::Get().entries.Contains(quest->UiEntry()))
                mistakes.push_back(quest->Name() + " has no look");
        }
    }
    EXPECT_EQ(mistakes, Mistakes());
}

// Otherwise the player would be asked for what he can't build yet, and the list would stand still.
TEST_F(CityTest, QuestsAskForWhatTheChapterAllows) {
    Mistakes mistakes;
    int seen = 0;
    for (const EntityBuilder* city : Assets::Get().FindAll<EntityBuilder>()) {
        const auto* settings = city->GetComponent<QuestsSettings>();
        const auto* modules = city->GetComponent<CenterModulesSettings>();
        if (!settings || !modules) continue;
        // The highest level of the main module that the building asks for on its way to the
        // quest's level. For a quest of level 3 the steps 0, 1 and 2 are read; if they ask for
        // main levels 1, 2 and 2, the answer is 2. A place without a module, or a module that
        // isn't constructed, gives 0.
        const auto chapterOf = [&](const ModuleLevelQuestInfo& quest) {
            const auto* place = modules->modules.Find(quest.module);
            const auto* module = place ? Assets::Get().Find<EntityBuilder>(place->config) : nullptr;
            const auto* building = module ? module->GetComponent<ModuleConstructionSettings>() : nullptr;
            int chapter = 0;
            // The smaller of the two limits keeps the index within the building's levels when a
            // quest asks for more than there are.
            for (int level = 0; building && level < std::min(quest.requiredValue, building->MaxLevel()); ++level) {
                const auto& next = building->Info(level);
                if (next.requirement == Places::Module_Main) chapter = std::max(chapter, next.level);
            }
            return chapter;
        };
        for (const auto& list : settings->lists) {
            // Begins anew for each list, as the order of quests matters only within one.
            int chapter = 0;
            for (const auto& each : list->quests) {
                const auto* quest = dynamic_cast<const ModuleLevelQuestInfo*>(each.Get());
                if (!quest) continue;
                ++seen;
                // The chapter is the highest one that the quests so far have needed. If one of
                // them needed main level 3, a later quest for main level 3 or 2 comes too late,
                // while one for level 4 is in its place.
                if (quest->module != Places::Module_Main) chapter = std::max(chapter, chapterOf(*quest));
                else if (quest->requiredValue <= chapter) mistakes.push_back(quest->Name() + " comes too late");
            }
        }
    }
    EXPECT_EQ(mistakes, Mistakes());
    EXPECT_GT(seen, 0);
}

// Otherwise who has just paid for a level would get the next one for less. Equipment may change what it is paid in.
TEST_F(CityTest, PricesRiseFromLevelToLevel) {
    Mistakes mistakes;
    // A set, so that a module which several cities share is checked and reported once.
    std::set<const EntityBuilder*> modules;
    for (const EntityBuilder* city : Assets::Get().FindAll<EntityBuilder>()) {
        const auto* settings = city->GetComponent<CenterModulesSettings>();
        if (!settings) continue;
        for (const auto& [place, module] : settings->modules)
            modules.insert(Assets::Get().Find<EntityBuilder>(module.config));
    }
    EXPECT_GT(modules.size(), 50u);
    for (const EntityBuilder* module : modules) {
        // Kept by currency, so each has a row of its own: 10 scrap, 5 gems, 12 scrap is fine, but
        // 10 scrap, 5 gems, 10 scrap is not.
        OrderedMap<Currency, BigNumber> last;
        const auto see = [&](const SingleCurrencyInstance& price, const char* what, int level) {
            // Prices in water and oil may stay the same from one level to the next, but not fall.
            // In other currencies an equal price is already a mistake.
            const bool isFromTank =
                price.type == Currency::Water || price.type == Currency::Oil;  // no more than it holds
            const BigNumber* before = last.Find(price.type);
            if (before && (isFromTank ? price.amount < *before : price.amount <= *before))
                mistakes.push_back(Format("{0}: {1} {2} costs no more {3} than before", module->Name(), what, level,
                                          NameOf(price.type)));
            // Set after a mistake too, so the next price is compared with the one right before it.
            last.Set(price.type, price.amount);
        };
        if (const auto* building = module->GetComponent<ModuleConstructionSettings>()) {
            // The cost at index 0 is that of level 1, hence the added one in the message.
            for (int level = 0; level < building->MaxLevel(); ++level)
                for (const SingleCurrencyInstance& price : building->levels[static_cast<size_t>(level)].cost)
                    see(price, "level", level + 1);
        }
        const auto* equipment = module->GetComponent<ModulePropertiesSettings>();
        // Each piece of equipment starts cheap again, so the prices of the building or of the
        // piece before must be forgotten first. One whose cost is of another class than CostInfo
        // has no levels to go through here.
        for (size_t i = 0; equipment && i < equipment->properties.size(); ++i) {
            const auto* cost = dynamic_cast<const CostInfo*>(equipment->properties[i].cost.get());
            last.Clear();
            for (int level = 1; cost && level <= equipment->properties[i].leveling.MaxLevel(); ++level)
                see(cost->GetRaw(level), i == 0 ? "equipment's level" : "second equipment's level", level);
        }
    }
    EXPECT_EQ(mistakes, Mistakes());
}

// A new kind needs a line beside its class: see game/quests/QuestAutopilot.h.
TEST_F(CityTest, TheAutomatedPlayerCanFulfilEachKindOfQuest) { EXPECT_EQ(QuestsNobodyFulfils(), Mistakes()); }

// Needs no city, as it reads only the files. The tokens are compared only when both languages are
// there, since a missing one is a null pointer.
TEST(ContentTest, EachTextIsThereInAllLanguagesWithTheSameTokens) {
    Mistakes mistakes;
    ForEachFile("content/texts", ".txt", [&](const std::string& file, const std::string& text) {
        for (const Translations& one : ReadTexts(text, {})) {
            const std::string *english = one.texts.Find("en"), *russian = one.texts.Find("ru");
            const std::string place = file + ": line " + std::to_string(one.line) + ": " + one.key;
            if (!english || !russian) mistakes.push_back(place + ": a language is missing");
            else if (TokensIn(*english) != TokensIn(*russian))
                mistakes.push_back(place + ": the translation has other tokens");
        }
    });
    EXPECT_EQ(mistakes, Mistakes());
}

TEST_F(CityTest, AllTextsThatContentNamesAreThere) {
    Mistakes missing;
    // Finds strings that are nothing but a key in braces, such as "{shop.title}"; a key amid other
    // words is not matched. The group leaves out the quotes but keeps the braces, and so it is
    // looked up. The backslash before the last quote has to stay: without it the raw literal would
    // end there.
    const std::regex key(R"("(\{[\w.]+\})\")");
    ForEachFile("content", ".json5", [&](const std::string& file, const std::string& text) {
        for (std::sregex_iterator found(text.begin(), text.end(), key); found != std::sregex_iterator(); ++found) {
            if (!Localization::Get().Knows(found->str(1))) missing.push_back(file + ": " + found->str(1));
        }
    });
    EXPECT_EQ(missing, Mistakes());
}

// One without is drawn flat, as the system's font has it.
TEST_F(CityTest, AllSignsThatContentNamesHaveAPicture) {
    Mistakes missing;
    const auto look = [&](const std::string& file, const std::string& text) {
        // The path begins with the folder as ForEachFile was given it, so the prefix is relative
        // too.
        if (file.starts_with("content/developer/")) return;
        // Goes from sign to sign instead of byte to byte, because one sign may take several bytes
        // and cutting it would give a name that no picture has. The step is made at the end of the
        // loop, to where the sign ends.
        for (size_t place = 0; place < text.size();) {
            bool isPicture = false;
            const size_t end = EndOfGlyph(text, place, isPicture);
            const std::string sign = text.substr(place, end - place);
            // A sign that stands for a thing is accepted as it is; any other needs a PropPicture
            // whose name is the sign itself.
            if (isPicture && !IsThing(sign) && !Assets::Get().Find<PropPicture>(sign))
                missing.push_back(file + ": " + sign);
            place = end;
        }
    };
    ForEachFile("content", ".json5", look);
    ForEachFile("content", ".txt", look);
    EXPECT_EQ(missing, Mistakes());
}

}  // namespace dawn
