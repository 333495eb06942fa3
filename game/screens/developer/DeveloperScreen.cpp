/*
 * Gathers tools for developers: a list of action buttons, windows for heroes, time skips and logs,
 * and a frame counter. ShowDeveloperTools starts it by collecting log lines into shared state,
 * which the log window and the button over the city read later. Clicks travel upwards as hierarchy
 * messages: a button sends its action or its hero, and the screen or the hero window above handles
 * it. The action list is built from the controllers found at that moment, so it has to be built
 * again to show a change.
 */
#include "game/screens/developer/DeveloperScreen.h"

#include <cmath>
#include <deque>

#include "engine/base/Log.h"
#include "engine/content/Assets.h"
#include "engine/frame/Frame.h"
#include "framework/core/HierarchyMessage.h"
#include "framework/saves/AllSavesController.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/session/IGameCycle.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/values/UIHelper.h"
#include "game/account/GameInstanceController.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/clans/ClanController.h"
#include "game/developer/DummyGameMode.h"
#include "game/developer/GameReport.h"
#include "game/developer/LaunchPresets.h"
#include "game/minigames/alchemy/Alchemy.h"
#include "game/modes/EventsMode.h"
#include "game/modes/VirodaMode.h"
#include "game/modules/Center.h"
#include "game/modules/ConstructionController.h"
#include "game/offers/CumulativeAds.h"
#include "game/offers/GemsBonusOffer.h"
#include "game/raids/RaidMechanic.h"
#include "game/rating/RateUs.h"
#include "game/roguelite/RogueliteEvent.h"
#include "game/roguelite/RogueliteGambling.h"
#include "game/screens/developer/SandboxScreen.h"
#include "game/sevendays/Event7D.h"
#include "game/survivors/Hydration.h"
#include "game/totems/TotemsMechanic.h"
#include "game/ui/GameViewPanels.h"

namespace dawn {

namespace {

// What was logged since the tools are there.
struct Tools {
    bool areShown = false;
    std::deque<std::string> lines;
    // Emitted after a line has been added, so a subscriber finds the new line in the list.
    Subject<Unit> logged;
};
Tools& Here() { return Frame::Get().Own<Tools>(); }

// Rounds rather than cuts: a slider value of 2.9999 counts as 3, where a bare cast would give 2.
int Rounded(const Slider& slider) { return static_cast<int>(std::nearbyint(slider.Value())); }

// Lets a slider run over whole numbers from 0 to most and keeps its label written as value/most,
// such as 7/59. The subscription holds references to both controls, so they must live as long as
// the showing does.
void Prepare(Slider& slider, Label& value, int most, Lifetime& showing) {
    slider.isWhole = true;
    slider.low = 0;
    slider.high = static_cast<float>(most);
    const auto write = [&slider, &value] { value.SetText(Format("{0}/{1}", Rounded(slider), slider.high)); };
    slider.SetSilently(0);
    slider.Changes().Subscribe(showing, write);
    write();
}

}  // namespace

void ShowDeveloperTools() {
    // A second call must stop here, or the reader would wrap itself and add each line twice.
    if (std::exchange(Here().areShown, true)) return;
    GameReport::Get().Resume();
    // Setting an empty reader hands back the one in use. The new reader calls that one first, so
    // it still gets its lines.
    LogReader before = SetLogReader({});
    SetLogReader([before = std::move(before)](LogLevel level, const std::string& text) {
        if (before) before(level, text);
        Tools& tools = Here();
        // A full list is emptied whole: with 250 lines held, the next one starts a new list of
        // one.
        if (static_cast<int>(tools.lines.size()) >= TechLogs::maxLines) tools.lines.clear();
        tools.lines.push_back(level == LogLevel::Error ? UIHelper::Colorize(text, "#FF7A6A") : text);
        tools.logged.Emit();
    });
}

// The setup runs here and again after each click. On a click the message goes first, so the setup
// sees what the action has changed, as the report button needs for its on or off text.
void TechButton::OnShow(const CheatContext& context) {
    text->SetText(context.name);
    button->Owner().SetName(context.name);  // for --tap
    if (auto* surface = button->Owner().Get<Image>()) surface->color = context.color;
    const auto setUp = [this, setup = context.onSetup] {
        if (setup) setup(*this);
    };
    button->Clicks().Subscribe(showing, [this, context, setUp] {
        SendHierarchy(*this, TechActionChosen{context});
        setUp();
    });
    setUp();
}
void TechButton::Describe(Fields& fields) { FIELDS(button, text); }

// ---- heroes ----

void TechHeroButton::OnShow(CharacterCard& card) {
    image.LoadImmediate(card.Config().portrait);
    nameText->SetText(card.Config().name.Localize());
    button->Clicks().Subscribe(showing, [this, &card] { SendHierarchy(*this, TechHeroChosen{&card}); });
}
void TechHeroButton::Describe(Fields& fields) { FIELDS(image, nameText, button, skinSwitcher); }

void TechHeroSelector::OnShow() {
    auto* cards = ServicesRegistry::Get<CharacterCardCollectionController>();
    if (!cards) return;
    int highest = 1;
    // One slider serves all heroes, so its top is the highest level that any card can reach at its
    // full stars. With cards that end at 40 and 60 it runs to 60, also for the hero who ends at
    // 40.
    for (const auto& card : cards->All()) highest = std::max(highest, card->MaxLevel(card->MaxStarLevel));
    heroes->ShowAll(cards->All());
    Prepare(*levelSlider, *levelValue, highest, showing);
    levelSlider->Set(1);
    // The first hero is chosen without a click. The panels have to be there already, because
    // OnMessage goes through them to mark him.
    if (!cards->All().empty()) OnMessage({cards->All().front().get()});
    addButton->Clicks().Subscribe(showing, [this] {
        // The slider can stand at 0, but a level is at least 1.
        if (selected) selected->UnlockAndSetLevel(std::max(Rounded(*levelSlider), 1));
    });
    addCardButton->Clicks().Subscribe(showing, [this] {
        // Here the same slider is a number of shards, and 0 is passed on as it is.
        if (selected) selected->AddShards(Rounded(*levelSlider), CurrencyAddContext::Unknown());
    });
}
void TechHeroSelector::OnMessage(const TechHeroChosen& chosen) {
    selected = chosen.card;
    // Goes over all panels and not only the new one, so the hero chosen before loses his mark.
    for (TechHeroButton* panel : heroes->Panels())
        panel->skinSwitcher->ActivateSkin(panel->Context().Get<CharacterCard>() == chosen.card ? 1 : 0);
}
void TechHeroSelector::Describe(Fields& fields) {
    FIELDS(scroll, heroes, levelSlider, levelValue, addButton, addCardButton);
}

// ---- time ----

void TechTimeSkipSelector::OnShow() {
    Prepare(*minutesSlider, *minutesValue, 59, showing);
    Prepare(*hoursSlider, *hoursValue, 23, showing);
    Prepare(*daysSlider, *daysValue, 30, showing);
    skipButton->Clicks().Subscribe(showing, [this] {
        // The sliders are read at the click and keep their places: 1 day, 2 hours and 30 minutes
        // skip 26.5 hours, and a second click skips as much again.
        SkipGameTime(TimeSpan(Rounded(*daysSlider), Rounded(*hoursSlider), Rounded(*minutesSlider), 0));
    });
}
void TechTimeSkipSelector::Describe(Fields& fields) {
    FIELDS(minutesSlider, minutesValue, hoursSlider, hoursValue, daysSlider, daysValue, skipButton);
}

// ---- the rest ----

void TechLogs::OnShow() {
    const auto write = [this] {
        std::string all;
        for (const std::string& line : Here().lines) all += line + "\n";
        logsText->SetText(all);
    };
    Here().logged.Subscribe(showing, write);
    // Lines that came while the window was closed appear at once.
    write();
}

void TechCanvasParent::OnShow() {
    const Canvas* canvas = Owner().GetAbove<Canvas>();
    // Numbers given to windows start above the canvas they lie in: over a canvas of order 10 the
    // first gets 11, the next 12. On a new showing the larger value is kept, so a window raised
    // later still gets a number above the old ones.
    frontOrder = std::max(frontOrder, canvas ? canvas->order : 0);
    heroSelector->Show();
    logs->Show();
    timeSkip->Show();
}

// Takes the next number from the parent each time, even if the window is in front already, so the
// latest caller has the highest order. Without a TechCanvasParent above it nothing happens.
void TechCanvasBringToFrontOnClick::BringToFront() {
    auto* windows = Owner().GetAbove<TechCanvasParent>();
    if (!windows) return;
    auto* canvas = Owner().Get<Canvas>();
    if (!canvas) canvas = &Owner().Add<Canvas>();
    canvas->overridesOrder = true;
    canvas->order = windows->GetFrontSortingOrder();
}

void DeveloperScreen::OnShow() {
    ShowActions();
    windows->Show();
    constexpr int framesBuffer = 80;
    // The counter and the start time live in the subscription, so each showing measures afresh.
    // The text changes every 80 frames: 80 frames in 1.6 seconds give 50.0.
    Frame::Get().On(FrameStep::Update).Subscribe(showing, [this, frames = 0, since = RealTime::Now()]() mutable {
        if (++frames < framesBuffer) return;
        // The lower bound keeps the division from zero when no time has passed.
        framesText->SetText(UIHelper::FormatFloat(frames / std::max(RealTime::Now() - since, 1e-6), "0.0"));
        frames = 0;
        since = RealTime::Now();
    });
}

void DeveloperScreen::OnMessage(const TechActionChosen& chosen) {
    chosen.action.onClick();
    if (chosen.action.hidesTools) Hide();
}

void DeveloperScreen::ShowActions() {
    // Inside this function the name Tools means this colour and hides the struct above. Entries
    // that name no colour keep the default from CheatContext.
    constexpr Color Tools{0.55f, 0.75f, 0.3f, 1}, Beginnings{0.3f, 0.68f, 0.66f, 1};
    GameReport& report = GameReport::Get();
    std::vector<CheatContext> all{
        {"Report", [&report] { report.SetActive(!report.IsActive()); }, Tools, false,
         [&report](TechButton& button) { button.text->SetText(report.IsActive() ? "Report: on" : "Report: off"); }},
        {"Save",
         [this] {
             ServicesRegistry::Get<IGameCycle>()->CreateManualSave();
             // The list is built again so that the new save can get its button while the tools
             // stay open.
             ShowActions();
         },
         Tools, false},
        {"Skip lesson", [] { ServicesRegistry::Get<Tutorial>()->ForceDestroyActiveScenarios(); }},
    };
    for (const auto& event : EventsMode::Get()->Events()) {
        // Empty places in the event list are skipped. The click looks the event up by its index
        // and doesn't hold the event itself.
        if (event)
            all.push_back({event->SceneName(), [index = event->Index()] { EventsMode::Get()->CheatLoadEvent(index); }});
    }
    if (auto* run = As<RogueliteEventController>(BaseEventController::Find(EventID::Roguelite))) {
        all.push_back({"Next difficulty", [run] { run->CheatUnlockNextDifficulty(); }});
        all.push_back({"All difficulties", [run] { run->CheatUnlockDifficulties(); }});
    }
    if (const auto* chest = ServicesRegistry::Get<RogueliteGamblingController>())
        all.push_back({"1000 draws", [chest] { LogMessage(chest->CheatRolls(1000)); }, Tools, false});
    if (auto* gems = GemsBonusOfferController::Get(); gems && gems->CheatOffer()) {
        all.push_back({"Gems bonus", [gems] { gems->TryStartOffer(*gems->CheatOffer(), true); }});
    }
    if (auto* videos = CumulativeAdsController::Get())
        all.push_back({"Video watched", [videos] { videos->OnAdRewardReceived(); }, Tools, false});
    if (auto* account = GameInstanceController::Get()->GetEntity().GetInstanceComponent<GameInstanceStatus>()) {
        all.push_back({"Rate us", [account] {
                           account->inAppReview->GetController<InAppReviewController>()->CheatShowRateScreen();
                       }});
    }
    if (ClanController* clan = ClanController::Get()) {
        all.push_back({"Clan: no waiting", [clan] {
                           clan->CheatResetLastUpdateClanTime();
                           clan->CheatResetLastCreateOrJoinClanTime();
                       }});
        all.push_back({"Clash rewards", [] {
                           ClanEventsController::Get()->CheatOpenRewardWindowForCurrentEvent(ClanEventType::ClashEvent);
                       }});
        all.push_back({"Clan raid rewards", [] {
                           ClanEventsController::Get()->CheatOpenRewardWindowForCurrentEvent(ClanEventType::RaidEvent);
                       }});
    }
    if (TotemsMechanic* totems = TotemsMechanic::Get())
        all.push_back({"All totems", [totems] { totems->DebugGrantAllTotems(); }});
    if (RaidMechanic* raids = RaidMechanic::Get(); raids && raids->IsActive()) {
        all.push_back({"New raids", [raids] { raids->ForceRefresh(); }});
        all.push_back({"Next raid tier", [raids] { raids->TryUpgradeTier(); }});
    }
    if (auto* water = HydrationMechanic::Current()) {
        all.push_back({"All thirsty", [water] { water->DebugDehydrateAll(); }});
        all.push_back({"One thirsty", [water] { water->DebugDehydrateRandom(); }});
    }
    if (auto* days = Event7DService::Get()) {
        all.push_back({"Seven days anew", [days] {
                           days->Reset();
                           days->Run();
                       }});
    }
    if (auto* kitchen = AlchemyService::Get())
        all.push_back({"All recipes", [kitchen] { kitchen->CheatResolveAllRecipes(); }});
    if (ICenter::Current()) {
        all.push_back({"Build all", [] {
                           for (ModuleController* module : ICenter::Current()->Modules())
                               ConstructionController::Get().ConstructForce(*module);
                       }});
    }
    for (const LaunchConfig* config : Assets::Get().FindAll<LaunchConfig>())
        all.push_back({config->Name(), [config] { config->Launch(); }, Beginnings});
    // Only the path is kept for the click, so the save object itself isn't needed then.
    for (const auto& save : ServicesRegistry::Get<AllSavesController>()->ManualSaves())
        all.push_back({save->SaveName(),
                       [path = save->Path()] { ServicesRegistry::Get<IGameCycle>()->HotLoadGame(path); }, Beginnings});
    IGameMode *city = VirodaMode::Get(), *nowhere = &DummyGameMode::Get();
    // Name and target are both settled when the list is built: from the dummy mode the button
    // leads home, from any other mode to the dummy.
    all.push_back({Game::Mode() == nowhere ? "Home" : "DummyScene",
                   [target = Game::Mode() == nowhere ? city : nowhere] { Game::LoadGameMode(*target); }});
    all.push_back(
        {"Sandbox", [] { UiManager::Get().ShowUiElement(UiElementInfo::Of<SandboxScreen>(), {}, {.force = true}); }});
    actions->ShowAll(all);
}

void DeveloperScreen::Describe(Fields& fields) { FIELDS(framesText, actions, windows); }

void DeveloperButton::OnShow() {
    // Checked only when the button is shown, so ShowDeveloperTools must have run before that for
    // it to appear.
    Owner().SetActive(Here().areShown);
    button->Clicks().Subscribe(
        showing, [] { UiManager::Get().ShowUiElement(UiElementInfo::Of<DeveloperScreen>(), {}, {.force = true}); });
}

void RegisterDeveloperScreens(Types& types) {
    types.Add<DeveloperScreen>();
    types.Add<SandboxScreen>();
    types.Add<TechCanvasBringToFrontOnClick>();
    AddGameViewPanel<DeveloperButton>(types, GameViewPlace::Token, GameViewPriorities::City + 50);
}

}  // namespace dawn
