/*
 * Runs the layer that lies over a city: corner buttons, quest hints, the tabs at the bottom and
 * the panels that other features contribute. Waking builds those panels and collects them together
 * with the ones of the layout; showing then sets up subscriptions that are tied to `showing` and
 * end with it. A tap on a tab opens or closes a screen through UiManager, and the events that come
 * back, not the tap, decide which tab looks selected. The same events restart the quest hint and
 * fade canvas groups in and out.
 */
#include "game/screens/city/GameView.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Widgets.h"
#include "engine/frame/Frame.h"
#include "engine/frame/Timing.h"
#include "engine/input/Input.h"
#include "engine/motion/SceneTweens.h"
#include "framework/localization/Localization.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/ui/ScreenParts.h"
#include "framework/ui/Screens.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/motions/Motions.h"
#include "framework/ui/popups/Notifications.h"
#include "game/account/PersonalAccountController.h"
#include "game/cards/interface/HeroScreenIds.h"
#include "game/city/CenterController.h"
#include "game/city/CityScreenIds.h"
#include "game/effects/RewardFlight.h"
#include "game/modules/ModuleScreenIds.h"
#include "game/quests/QuestsController.h"
#include "game/resources/ResourceScreenIds.h"
#include "game/screens/city/GameViewTokens.h"
#include "game/screens/city/ProductionScreen.h"
#include "game/screens/city/QuestBoard.h"
#include "game/screens/city/ScheduleScreen.h"
#include "game/screens/city/StatInfoPopup.h"
#include "game/screens/city/WelcomeBackScreen.h"
#include "game/ui/GameViewPanels.h"

namespace dawn {

// ---- buttons ----

void ProfileButton::OnShow() {
    ScreenButton::OnShow();
    auto* account = ServicesRegistry::Get<PersonalAccountController>();
    if (!account) return;
    // Subscribing, rather than reading the index once, lets a portrait chosen while the view is
    // open appear here too.
    account->PlayerPortraitIndex().Subscribe(
        showing, [this, account](int index) { iconLoader.LoadImmediate(account->GetPortraitAtIndex(index)); });
}

void TasksIndicator::OnShow() {
    auto refresh = [this] {
        // The count comes from a virtual method of the button above, so a button that overrides it
        // gets its own number here.
        const int waiting = Owner().GetAbove<QuestsButton>()->AwaitingForClaim();
        amount->SetText(std::to_string(waiting));
        Owner().SetActive(waiting > 0);
    };
    refresh();
    Message::Receive<QuestIndicatorMessage>().Subscribe(showing, refresh);
    FoldOut();
    UiManager::Get().OnAfterHide().Subscribe(showing, [this](const auto& element) {
        if (std::ranges::find(resettingScreens, element->Type()) != resettingScreens.end() &&
            !UiManager::Get().LockedOrPreparing())
            FoldOut();
    });
}

void TasksIndicator::FoldOut() {
    folding.Renew();
    folding.EndWith(showing);
    auto& group = Owner().GetOrAdd<CanvasGroup>();
    group.alpha = 0;
    Owner().SetLocalScale({1, 1, 1});
    Sequence show;
    show.AppendInterval(0.3f);
    show.Append(FadeTo(&group, 1, 0.2f));
    show.Join(ScaleTo(&Owner(), 1.4f, 0.2f));
    show.Append(ScaleTo(&Owner(), 1, 0.2f));
    show.SetTime(TimeKind::Unscaled).Play(folding);
}

void TasksIndicator::Describe(Fields& fields) { FIELDS(amount, resettingScreens); }

int QuestsButton::AwaitingForClaim() const {
    const auto quests = QuestsController::Current();
    // No current controller counts as nothing to claim, so callers need no check of their own.
    return quests ? quests->Quests().AwaitingForClaim() : 0;
}

bool QuestsButton::Lists(const QuestCompletedAnalyticMessage& quest) const {
    return !quest.IsDailyQuest() && !quest.IsWeeklyQuest();
}

void QuestsButton::OnShow() {
    ScreenButton::OnShow();
    tasksIndicator->Show();
    RestartHint();
    const UiManager& ui = UiManager::Get();
    // A screen that opens silences the hint. The merged events below bring it back when a screen
    // has closed, the manager is free again or the quests have changed.
    ui.OnAfterShow().Subscribe(showing, [this] { hint.Renew(); });
    Merge(ui.OnAfterHide().AsUnit(), ui.OnNotLockedOrPreparing(), Message::Receive<QuestIndicatorMessage>().AsUnit())
        .Subscribe(showing, [this] { RestartHint(); });
}

// With something to claim, the button beats at once, and in the first city shines too. With
// nothing to claim, it waits for a quiet stretch, by default 7 s in the first city and 14 s
// elsewhere, then shines, and in the first city beats too. A new call drops the earlier hint with
// its timer and input watch, since they hang on `hint`.
void QuestsButton::RestartHint() {
    hint.Renew();
    shineBackground->Owner().SetActive(false);
    if (UiManager::Get().LockedOrPreparing() || !ICenter::Current()) return;
    // This asks how far the player has got, not where he is: one who returns to the first city
    // from a later one gets the longer delay.
    const bool isFirst = ICenter::Current()->Farthest().Index() == 0 && !ICenter::Current()->EventId();
    if (AwaitingForClaim() > 0) return ShowHint(true, isFirst);
    Frame::Get().After(
        hint, isFirst ? showDelayInFirstCenter : showDelayInOtherCenters,
        [this, isFirst] {
            const auto* tutorial = ServicesRegistry::Get<Tutorial>();
            if (tutorial && tutorial->IsAnyScenarioActive()) RestartHint();  // one thing is pointed at a time
            else ShowHint(isFirst, true);
        },
        TimeKind::Unscaled);
    // Input during the wait starts it over. Input after the hint has appeared takes it away,
    // because ShowHint does not renew `hint` and this watch lives on. The claim case has returned
    // before this point, so there the beating goes on through taps.
    Frame::Get().On(FrameStep::Update).Subscribe(hint, [this] {
        if (Input::Get().DidAnythingGoDown()) RestartHint();
    });
}

void QuestsButton::ShowHint(bool beats, bool shines) {
    shineBackground->Owner().SetActive(shines);
    // Runs when `hint` ends: a beat cut off at 1.08 would otherwise leave the button too large. It
    // holds handles because the objects may be gone by then.
    hint.Add(Subscription([button = Handle<SceneObject>(&Beating()), shine = shineBackground] {
        if (button) button->SetLocalScale({1, 1, 1});
        if (shine) shine->Owner().SetActive(false);
    }));
    if (!beats) return;
    Sequence twice;
    for (int i = 0; i < 2; ++i) {
        twice.Append(ScaleTo(&Beating(), 1.08f, 0.2f));
        twice.Append(ScaleTo(&Beating(), 1, 0.25f));
    }
    // Two beats of 0.45 s and a rest of 2.2 s make a loop of 3.1 s.
    twice.AppendInterval(2.2f);
    twice.SetLoops(Endless).SetTime(TimeKind::Unscaled).Play(hint);
}

void QuestsButton::Describe(Fields& fields) {
    ScreenButton::Describe(fields);
    FIELDS(tasksIndicator, shineBackground, showDelayInFirstCenter, showDelayInOtherCenters);
}

// ---- tabs ----

bool GameTab::IsThere() const { return type == Screens::GameView || HasScreen(type); }

void GameTab::OnShow() {
    // A tab without a screen leaves before it subscribes to anything. Its `isUnlocked` can still
    // hold the initial true, which is why GameTabsPanel asks IsThere as well when it counts open
    // tabs.
    if (!IsThere()) return Owner().SetActive(false);
    iconLoader.image = icon.Get();
    iconLoader.LoadImmediate(picture);
    captionText->SetKey(caption.Written());
    // Whoever visits a city that he has completed keeps what later ones have opened, and so the way back.
    const auto* city = As<CenterController>(ICenter::Current());
    const auto* tutorial = ServicesRegistry::Get<Tutorial>();
    // Reads `city` and `tutorial` unchecked; the conditions in `isOpened` call it only when both
    // are there.
    const auto isTold = [&](auto scenario) {
        return HasScenario(city->GetEntity(), scenario) && tutorial->IsCompleted(scenario);
    };
    const bool isOpened = city && (city->IsCompleted() || (tutorial && std::ranges::any_of(openedBy, isTold)));
    // `isOpened` is worked out once per showing and outweighs the condition: a tab opened that way
    // stays open even if the condition turns false.
    unlockCondition.Follow(showing, [this, isOpened](bool isMet) { isUnlocked = isMet || isOpened; });
    Message::Receive<ScenarioCompletedMessage>().Subscribe(showing, [this](const auto& message) {
        if (std::ranges::find(openedBy, message.info.type) != openedBy.end()) Unlock();
    });
    isUnlocked.Subscribe(showing, [this](bool isOpen) { skin->ActivateSkin(isOpen ? 1 : 0); });
    button->Clicks().Subscribe(showing, [this] {
        if (isUnlocked) Owner().GetAbove<GameTabsPanel>()->SetActive(*this);
        else if (showLockedWarning) ShowWarning(lockedText.Localize());
    });
    if (!attention) return;
    isUnlocked.Stream().First([](bool isOpen) { return isOpen; }).Subscribe(showing, [this] {
        attention->ShowAt(Owner(), showing);
    });
}

// The city's tab has no window of its own. To go there, it is enough that SetActive closes the
// window of the tab before.
void GameTab::Open(TransitionMode way) {
    if (type != Screens::GameView) UiManager::Get().ShowUiElement(type, {}, {.mode = way});
}

void GameTab::Close(TransitionMode way) {
    if (type != Screens::GameView) UiManager::Get().HideUiElement(type, way);
}

void GameTab::Describe(Fields& fields) {
    FIELDS(type, picture, caption, skin, button, icon, captionText, unlockCondition, openedBy, showLockedWarning,
           lockedText, attention);
}

GameTab* GameTabsPanel::CityTab() const {
    for (const auto& tab : tabs) {
        if (tab->type == Screens::GameView) return tab.Get();
    }
    return nullptr;
}

void GameTabsPanel::OnShow() {
    for (const auto& tab : tabs) {
        tab->Show();
        // A change in one tab counts the whole row again: with one open tab the panel hides, with
        // two it shows.
        tab->IsUnlocked().Subscribe(showing, [this] {
            const auto open =
                std::ranges::count_if(tabs, [](const auto& tab) { return tab->IsThere() && tab->IsUnlocked(); });
            Owner().SetActive(open > 1);  // else there is nowhere else to go
        });
    }
    // Cleared before Select, which would otherwise give the tab selected last time the open skin,
    // even if it is locked by now.
    active = nullptr;
    Select(CityTab());
    // Selects a tab when its screen appears, whatever opened it, and falls back to the city's tab
    // when that screen closes. Screens that belong to no tab change nothing.
    auto follow = [this](const Handle<UIElementBase>& element, bool isShown) {
        for (const auto& tab : tabs) {
            if (tab->type != Screens::GameView && tab->type == element->Type()) Select(isShown ? tab.Get() : CityTab());
        }
    };
    UiManager::Get().OnAfterShow().Subscribe(showing, [follow](const auto& element) { follow(element, true); });
    UiManager::Get().OnAfterHide().Subscribe(showing, [follow](const auto& element) { follow(element, false); });
    UiManager::Get().OnAfterUpdate().Subscribe(showing, [this] { StandOverWindow(); });
}

static int OrderOf(const UIElementBase& screen) {
    const Canvas* canvas = screen.Owner().Get<Canvas>();
    return canvas ? canvas->order : 0;
}

// Windows that a tab has opened leave room for the tabs, so that one gets from there to the others. No others do.
void GameTabsPanel::StandOverWindow() {
    // This runs after each update of UiManager, so padding and canvas are written only when they
    // differ. Otherwise `showing` would gather one cleanup after another, and the canvas would be
    // switched off and on each time.
    const UiManager& ui = UiManager::Get();
    const UIElementBase* window = active && active != CityTab() ? ui.GetActiveUiElement(active->type) : nullptr;
    // A lower screen that does not allow others means that the window does not lie directly on the
    // city. A window of order 20 above such a screen of order 10, for example, leaves `isOver`
    // false and the tabs down. `window` is read unchecked here; the test of `window` in `isOver`
    // comes first and guards it.
    const auto isBelow = [window](const Handle<UIElementBase>& other) {
        return other != window && !other->Info()->allowOther && OrderOf(*other) < OrderOf(*window);
    };
    const bool isOver = window && Owner().IsActive() && std::ranges::none_of(ui.ActiveElements(), isBelow);
    const float height = isOver ? Owner().MakeRect().Size().y : 0;
    if (auto* room = window ? window->Owner().Get<LayoutGroup>() : nullptr; room && room->bottom != height) {
        room->bottom = height;
        // A battle opens the same windows, and has no tabs.
        showing.Add(Subscription([room = Handle(room)] {
            if (room) room->bottom = 0;
        }));
    }
    Canvas& canvas = Owner().GetOrAdd<Canvas>();
    const int order = isOver ? OrderOf(*window) : 0;
    if (canvas.overridesOrder == isOver && canvas.order == order) return;
    canvas.overridesOrder = isOver;
    canvas.order = order;
    // The last one of an order lies on top.
    canvas.SetEnabled(false);
    canvas.SetEnabled(true);
}

void GameTabsPanel::OnHide() {
    for (const auto& tab : tabs) tab->Hide();
}

// Changes `active` and the skins, and opens nothing. SetActive in turn opens and closes screens
// without touching `active`, which follows once UiManager reports them.
void GameTabsPanel::Select(GameTab* tab) {
    if (active) active->skin->ActivateSkin(1);
    active = tab;
    if (active) active->skin->ActivateSkin(2);
}

void GameTabsPanel::SetActive(GameTab& tab) {
    if (active == &tab) return;
    // From the second tab to the fourth is Next, and back again is Previous. With no active tab
    // the second search gives the end of the list, so the way is Previous.
    const bool isFurther = std::ranges::find(tabs, &tab) > std::ranges::find(tabs, active);
    const TransitionMode way = isFurther ? TransitionMode::Next : TransitionMode::Previous;
    if (active) active->Close(way);
    tab.Open(way);
}

void GameTabsPanel::Describe(Fields& fields) { FIELD(tabs, AtLeast(1)); }

// ---- all of it ----

void GameView::Describe(Fields& fields) {
    FIELDS(heatFrame, sandstorm, centerEventPanel, agentsPanel, timePanel, temperaturePanel, waterPanel, oilPanel,
           currenciesPanel, questsButton, profileButton, settingsButton, scheduleButton, productionButton,
           managementButton, storeButton, tokenGroup, beltGroup, boardGroup, visitorGroup, statusGroup, tabsPanel,
           notifications, questNotifications);
}

void GameView::OnWake() {
    auto& round = tokenGroup->Add<GameViewTokens>();
    // Add moves the `more` button, which exists only once GameViewTokens has woken, so it is woken
    // here instead of later.
    round.WakeNow();
    std::vector<GameViewPanel> all = GameViewPanels();
    // Ascending, because a panel that is no token goes to sibling 0 and pushes the earlier ones
    // back: priorities 1, 2, 3 in one group end up as 3, 2, 1.
    std::ranges::stable_sort(all, {}, &GameViewPanel::priority);
    for (const GameViewPanel& panel : all) {
        // Indexed by the value of GameViewPlace, so the order here must match that of the enum.
        SceneObject* places[] = {tokenGroup.Get(), beltGroup.Get(), boardGroup.Get(), visitorGroup.Get(),
                                 statusGroup.Get()};
        UIElementBase& built = BuildPanel(panel.make(), *places[static_cast<size_t>(panel.place)]);
        if (panel.place == GameViewPlace::Token) round.Add(built, panel.priority);
        else built.Owner().SetSiblingIndex(0);
    }
    // Collects the topmost elements: returning false keeps the walk out of a panel, so elements
    // nested in it are not listed. This has to follow the building above, or the new panels would
    // be absent from Children.
    Owner().Walk([this](SceneObject& object) {
        auto* panel = object.Get<UIElementBase>();
        if (!panel || panel == this) return true;
        panels.push_back(panel);
        return false;
    });
    FlyRewardsTo(UntilDestroyed(), TargetType::Store, storeButton->Owner());
    FlyRewardsTo(UntilDestroyed(), TargetType::Agents, agentsPanel->Owner());
    for (const auto& tab : tabsPanel->tabs) {
        if (tab->type == Screens::CardCollection) FlyRewardsTo(UntilDestroyed(), TargetType::Cards, tab->icon->Owner());
        // The bag, which takes all the rest.
        if (tab->type == Screens::InventoryScreen)
            FlyRewardsTo(UntilDestroyed(), TargetType::Other, tab->icon->Owner());
    }
    // Before the first button there is no belt.
    NowAndEvery(0.5, TimeKind::Unscaled).Subscribe(UntilDestroyed(), [this] {
        // IsActiveSelf matters here. Below a belt that is switched off no child is active in the
        // scene, so a test for that could not bring the belt back.
        beltGroup->SetActive(
            std::ranges::any_of(beltGroup->Children(), [](const auto& button) { return button->IsActiveSelf(); }));
    });
}

// Numbers and sentences are put together by code: in another language, all is said anew.
void GameView::OnShow() {
    Localization::Get().Language().Changes().Subscribe(showing, [] {
        UiManager::Get().ShowUiElement(Screens::GameView, {}, {.force = true, .ignorePreparing = true});
    });
}

std::vector<Handle<UIElementBase>> GameView::Children() const { return panels; }

// ---- for layouts ----

void CanvasGroupScreenHandler::OnElementShown(UIElementBase& element, TransitionMode) {
    // The state for the screens already open is set at once, without a fade; later changes fade.
    // Both lifetimes are renewed first, so that a second showing does not subscribe twice.
    UiManager& ui = UiManager::Get();
    following.Renew();
    fading.Renew();
    element.Purges().Subscribe(following, [this](bool isShown) {
        if (!isShown) following.Renew();
    });
    auto isListed = [this](const Handle<UIElementBase>& shown) {
        return std::ranges::find(screens, shown->Type()) != screens.end() ||
               (besideGame && shown->Owner().GetHereOrBelow<BesideGame>(true));
    };
    isGroupVisible = std::ranges::none_of(ui.ActiveElements(), isListed);
    CanvasGroup& group = Group();
    group.alpha = isGroupVisible ? 1 : 0;
    group.interactable = group.blocksTaps = isGroupVisible;
    ui.OnAfterShow().Where(isListed).Subscribe(following, [this] {
        if (isGroupVisible) Fade(false);
    });
    // With two listed screens open, closing one leaves the group hidden until the other closes
    // too.
    ui.OnAfterHide().Where(isListed).Subscribe(following, [this, &ui, isListed] {
        const bool isOpen = std::ranges::any_of(ui.ActiveElements(), isListed);
        if (!isGroupVisible && !isOpen) Fade(true);
    });
}

CanvasGroup& CanvasGroupScreenHandler::Group() {
    // An empty `part`, or one that is not found, stands for the whole object.
    SceneObject* found = part.empty() ? nullptr : Owner().FindBelow(part);
    return (found ? *found : Owner()).GetOrAdd<CanvasGroup>();
}

void CanvasGroupScreenHandler::Fade(bool visible) {
    fading.Renew();
    isGroupVisible = visible;
    CanvasGroup& group = Group();
    // Taps switch at once while alpha takes 0.2 s, so a group that is fading out no longer reacts.
    // `showDelay` holds back the return of the picture, not that of the taps.
    group.interactable = group.blocksTaps = visible;
    FadeTo(&group, visible ? 1 : 0, 0.2f).SetDelay(visible ? showDelay : 0).SetTime(TimeKind::Unscaled).Play(fading);
}

void CanvasGroupScreenHandler::Describe(Fields& fields) { FIELDS(screens, besideGame, part, showDelay); }

void RegisterCityScreens(Types& types) {
    // StandOverWindow reads allowOther too: without it, this view could count as a screen below
    // the window and keep the tabs down.
    AddScreen<GameView>(types, Screens::GameView, {.allowOther = true, .ignoreSorting = true});
    AddScreen<WalletView>(types, Screens::Wallet, {.allowOther = true});
    AddScreen<WelcomeBackScreen>(types, Screens::WelcomeBack);
    types.Add<NewsPopup>();
    AddScreen<ProductionScreen>(types, Screens::Production);
    AddScreen<ScheduleScreen>(types, Screens::Schedule);
    AddScreen<StatInfoPopup>(types, Screens::StatInfo);
    AddScreen<StatInfoEventScreen>(types, Screens::EventStatInfo);
    types.Add<CenterCompletedIndicator>();
    types.Add<AnyIndicator>();
    types.Add<ScheduleDial>();
    types.Add<CanvasGroupScreenHandler>();
    types.Add<SandstormParticles>();
    RegisterCitySteps(types);
}

}  // namespace dawn
