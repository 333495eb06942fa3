/*
 * Shows a roguelite run from outside: the map of difficulties, their mutators and rewards, and the
 * popups for a finished run and its final reward. The state lives in Run(), and the panels mostly
 * take just a difficulty index and read the rest from there. They redraw when the run's status or
 * that of the final reward changes, for which RunChanges is the shared signal. The map picks the
 * difficulty to start with, passes it to its panels and opens whichever popup is due. Claiming
 * changes the run, and that signal or the closing of the difficulty popup brings the map up to
 * date.
 */
#include "game/screens/roguelite/RogueliteMap.h"

#include "engine/frame/Frame.h"
#include "framework/localization/Tokens.h"
#include "framework/localization/UnitWords.h"
#include "framework/ui/Aligners.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/popups/Notifications.h"
#include "framework/ui/values/UIHelper.h"
#include "game/roguelite/RogueliteMessages.h"
#include "game/roguelite/RogueliteScreenIds.h"
#include "game/screens/rewards/RewardsClaimedScreen.h"

namespace dawn {

namespace {

// Difficulties count from 0 in code and from 1 on screen, so index 0 reads "1. " before its name.
std::string NameOfDifficulty(int difficulty) {
    return UIHelper::Colorize(Format("{0}. ", difficulty + 1), "#FFF891") +
           Run().Difficulty(difficulty).name.Localize();
}

std::string RewardName(FinalRewardType type) { return LocalizableText{"{ebb.raft." + NameOf(type) + "}"}.Localize(); }

// Tells when the run is in another state, or what waits from it.
Stream<Unit> RunChanges() {
    // Several panels draw themselves just from this subscription, with no first call of their own,
    // so they count on the streams giving their present value when subscribed to. Handlers must
    // bear being run again with nothing changed.
    return Merge(Run().Status().Stream().AsUnit(), Run().FinalReward().FinalRewardStatus().Stream().AsUnit());
}

// The heroes who would go out there, or who have.
std::vector<CardID> HeroesOf(int difficulty) {
    // Only the difficulty of the active run shows the heroes in its card set; any other one shows
    // the cards from its config.
    if (Run().Status() != EventStatus::Active || difficulty != Run().CurrentDifficultyIndex())
        return Run().Difficulty(difficulty).cardsConfig->Cards();
    std::vector<CardID> all;
    for (const auto& [module, hero] : Run().Cards().cachedSet) all.push_back(hero);
    return all;
}

std::vector<RogueliteMutatorContext> AsContexts(const MutatorSetConfig& set) {
    std::vector<RogueliteMutatorContext> all;
    // Sets the config alone, so isActive keeps its default.
    for (const auto* mutator : set.All()) all.push_back({mutator});
    return all;
}

}  // namespace

// ---- mutators ----

// Puts those together that stand at the same place in both lists.
static std::vector<MutatorPair> PairsOf(const MutatorSetConfig& set, const DifficultyInfo& difficulty) {
    // What counts as active is decided by the difficulty passed in, which needn't be the one that
    // the set belongs to.
    const auto active = difficulty.mutatorsConfig->All();
    const auto at = [&](const auto& list, size_t i) {
        // The shorter list is filled up with null configs: three positive and one negative mutator
        // give three pairs, the last two without a negative side. RogueliteMutatorPanel draws such
        // a side blank.
        const RogueliteMutatorConfig* config = i < list.size() ? list[i].Get() : nullptr;
        return RogueliteMutatorContext{config, config && std::ranges::count(active, config) > 0};
    };
    std::vector<MutatorPair> pairs;
    for (size_t i = 0; i < std::max(set.positive.size(), set.negative.size()); ++i)
        pairs.push_back({at(set.positive, i), at(set.negative, i)});
    return pairs;
}

// Reads the config unchecked, so callers must rule out null. Skin 0 is for an inactive mutator, 1
// for an active positive one and 2 for an active negative one.
static void ShowMutator(const RogueliteMutatorContext& mutator, SpriteLoader& icon, SkinSwitcher& skin) {
    icon.LoadImmediate(mutator.config->icon);
    skin.ActivateSkin(!mutator.isActive ? 0 : mutator.config->IsPositive() ? 1 : 2);
}

void RogueliteMutatorPanel::OnShow(const RogueliteMutatorContext& mutator) {
    // The empty side of a pair. Picture and texts are cleared too, since the panel may have shown
    // a mutator before.
    if (!mutator.config) {
        icon.LoadImmediate(SpriteSource());
        skin->ActivateSkin(3);
        title->SetText("");
        return description->SetText("");
    }
    ShowMutator(mutator, icon, *skin);
    title->SetText(mutator.config->Name());
    description->SetText(mutator.config->Description(mutator.isActive));
}

void RogueliteMutatorPanel::Describe(Fields& fields) { FIELDS(icon, title, description, skin); }

// Unlike the panel above, this has no blank form and needs a context with a config.
void RogueliteMutatorChip::OnShow(const RogueliteMutatorContext& mutator) {
    ShowMutator(mutator, icon, *skin);
    title->SetText(mutator.config->Name());
    bubble->Show(BubbleData::TitleMessage(mutator.config->Name(), mutator.config->Description()));
}

void RogueliteMutatorChip::Describe(Fields& fields) { FIELDS(icon, title, bubble, skin); }

void UniversalMutatorPanel::OnShow(const MutatorPair& pair) {
    positive->Show(pair.positive);
    negative->Show(pair.negative);
}

void UniversalMutatorPanel::Describe(Fields& fields) { FIELDS(positive, negative); }

void RogueliteMutatorSetPanel::OnShow(MutatorSetConfig& set) {
    setIcon.LoadImmediate(set.icon);
    setName->SetText(set.name.Localize());
    setDescription->SetText(set.description.Localize());
    // Active here means that the mutator is also in the set of the last difficulty. That list must
    // not be empty, as back() is taken unchecked.
    mutators->ShowAll(PairsOf(set, Run().Difficulties().back()));
}

void RogueliteMutatorSetPanel::Describe(Fields& fields) { FIELDS(setIcon, setName, setDescription, mutators); }

// The difficulty isn't used here; ShowPanel takes it from the context when the first tab is drawn.
void RogueliteMutatorsScreen::OnShow(int) {
    tabs->SetCaptions({LocalizableText{"{ebb.rulesFirst}"}.Localize(), LocalizableText{"{ebb.rulesAll}"}.Localize()});
    tabs->OnRadioButtonSelected().Subscribe(showing, [this](int tab) { ShowPanel(tab); });
    ShowPanel(0);
}

// The two tabs share the screen, so the grid of the other tab is hidden before this one is filled.
// Tab 0 shows one merged list as seen from the chosen difficulty, any other tab the set of each
// difficulty.
void RogueliteMutatorsScreen::ShowPanel(int tab) {
    tabs->SetActiveButton(tab);
    (tab == 0 ? static_cast<UIElementBase&>(*allSets) : *activeSet).Hide(TransitionMode::Force);
    setPanel->SetActive(tab == 0);
    if (tab != 0) {
        // The set panels take a non-const set, so the const is cast away for them. Their OnShow
        // just reads it.
        std::vector<MutatorSetConfig*> sets;
        for (const DifficultyInfo& difficulty : Run().Difficulties())
            sets.push_back(const_cast<MutatorSetConfig*>(difficulty.mutatorsConfig.Get()));
        return allSets->ShowAll(sets);
    }
    const DifficultyInfo& mine = Run().Difficulty(Context().Get<int>());
    setIcon.LoadImmediate(mine.mutatorsConfig->icon);
    setName->SetText(mine.mutatorsConfig->name.Localize());
    setDescription->SetText(mine.mutatorsConfig->description.Localize());
    // Gathers the pairs of each difficulty's set but marks them by the mutators of the chosen one,
    // so those that don't apply there are listed as inactive.
    std::vector<MutatorPair> pairs;
    for (const DifficultyInfo& difficulty : Run().Difficulties()) {
        for (const MutatorPair& pair : PairsOf(*difficulty.mutatorsConfig, mine)) pairs.push_back(pair);
    }
    // Active pairs move to the front, and within both groups the order of difficulties stays.
    // Inactive A, active B, inactive C, active D becomes B, D, A, C.
    std::ranges::stable_partition(pairs, &MutatorPair::IsActive);
    activeSet->ShowAll(pairs);
}

void RogueliteMutatorsScreen::Describe(Fields& fields) {
    FIELDS(tabs, setPanel, setIcon, setName, setDescription, activeSet, allSets);
}

// ---- heroes, and the difficulty itself ----

void RogueliteCardPanel::OnShow(CharacterCard& card) {
    picture.LoadImmediate(card.Config().head);
    // Without a faction or a role an empty sprite is loaded, so that a reused panel doesn't keep
    // the icon of another hero.
    faction.LoadImmediate(card.Config().faction ? card.Config().faction->icon : SpriteSource());
    role.LoadImmediate(card.Config().Role() ? card.Config().Role()->icon : SpriteSource());
    // A card below level 1 is shown with level 1 and gets the guest mark.
    level->SetText(std::to_string(std::max(card.Level().Get(), 1)));
    guest->SetActive(card.Level() < 1);
    skin->ActivateSkin(static_cast<int>(card.Rarity()));
}

void RogueliteCardPanel::Describe(Fields& fields) { FIELDS(picture, faction, role, level, guest, skin); }

void RogueliteDifficultyPanel::OnShow(int difficulty) {
    const DifficultyInfo& info = Run().Difficulty(difficulty);
    icon.LoadImmediate(info.icon);
    label->SetText(NameOfDifficulty(difficulty));
    duration->SetText(TwoSectionsTime(TimeSpan::FromMinutes(Run().ApproximateInstanceDurationInMinutes(info))));
    // Only the skin follows the run: 0 when the difficulty can be played, 1 when it can't. The
    // other values are set once per showing.
    RunChanges().Subscribe(showing,
                           [this, difficulty] { saturateSkin->ActivateSkin(Run().IsAvailable(difficulty) ? 0 : 1); });
}

void RogueliteDifficultyPanel::Describe(Fields& fields) { FIELDS(icon, label, duration, saturateSkin); }

// ---- rewards ----

void RogueliteRewardBubble::OnShow(const RogueliteRewardContent& reward) {
    title->SetText(reward.title);
    content->ShowAll(reward.rewards);
}

void RogueliteRewardBubble::Describe(Fields& fields) { FIELDS(title, content); }

void RogueliteFinalRewardPanel::OnShow(const FinalRewardContext& context) {
    const DifficultyInfo& difficulty = Run().Difficulty(context.difficulty);
    title->SetText(RewardName(context.type));
    typeSkinSwitcher->ActivateSkin(static_cast<int>(context.type));
    reachedState->SetActive(context.isReached);
    const auto* reward = difficulty.GetFinalRewards(context.type);
    // Without a reward of this type the index is put past the end, which makes the needed amount
    // 0. With a minMilestoneIndex of 2 and five milestones, the amount of the third one is shown.
    const size_t milestone = reward ? static_cast<size_t>(reward->minMilestoneIndex) : difficulty.milestones.size();
    const BigNumber needed =
        milestone < difficulty.milestones.size() ? difficulty.milestones[milestone].requirement.amount : 0;
    requirementText->SetText(needed.ToString() + UnitWords::Current().perMinute);
    requirementText->Owner().SetActive(!context.isReached);
}

void RogueliteFinalRewardPanel::OnPointerClick(PointerEvent&) {
    if (!IsShowing()) return;
    const auto& context = Context().Get<FinalRewardContext>();
    const auto* reward = Run().Difficulty(context.difficulty).GetFinalRewards(context.type);
    // A difficulty may lack this type of reward, and then there is nothing to list in a bubble.
    if (!reward) return;
    // Since the bubble allows others beside it, the map's IsOnTop passes over it and it doesn't
    // hold back a waiting popup.
    UiManager::Get().ShowUiElement(UiElementInfo::Of<RogueliteRewardBubble>({.allowOther = true, .closesOnBack = true}),
                                   RogueliteRewardContent{RewardName(context.type), AsRewardInfos(reward->rewards)},
                                   {.force = true, .align = AlignSettings(*this)});
}

void RogueliteFinalRewardPanel::Describe(Fields& fields) {
    FIELDS(title, requirementText, typeSkinSwitcher, reachedState);
}

void RogueliteDifficultyRewardsPanel::OnShow(int difficulty) {
    Merge(RunChanges(), Run().MilestonesCompleted().Stream().AsUnit()).Subscribe(showing, [this, difficulty] {
        Refresh(difficulty);
    });
}

void RogueliteDifficultyRewardsPanel::Refresh(int number) {
    const DifficultyInfo& difficulty = Run().Difficulty(number);
    const bool isCurrent = number == Run().CurrentDifficultyIndex();
    // A run that is over but not yet completed still counts as running here, so its milestones
    // stay listed for claiming.
    const bool isRunning =
        isCurrent && (Run().Status() == EventStatus::Active || Run().Status() == EventStatus::WaitingForComplete);
    milestoneProgress->SetText(
        Format("{0}/{1}", isRunning ? Run().MilestonesCompleted().Get() : 0, difficulty.milestones.size()));
    // The two lists take turns. The running difficulty shows its milestone controllers one by one;
    // otherwise the rewards of all milestones are joined into one sum. The list not in use is
    // hidden, or both would be seen.
    if (isRunning) {
        rewards->Hide(TransitionMode::Force);
        reached->ShowAll(Run().MilestoneControllers());
    } else {
        std::vector<RewardInfo> all;
        for (const ObjectiveInfo& milestone : difficulty.milestones) all.push_back(milestone.reward);
        reached->Hide(TransitionMode::Force);
        rewards->ShowAll(AsRewardInfos(JoinReward(all)));
    }
    // The index of the milestone being worked on: with 2 of 5 done it is 2, and with all 5 done it
    // stays at 4, the last one. Without a run it is -1, so no milestone is marked.
    const int count = static_cast<int>(difficulty.milestones.size()),
              next = isRunning ? std::min<int>(Run().MilestonesCompleted(), count - 1) : -1;
    milestoneProgressPanel->Show(
        MilestonesOnTheWay{.eventIndex = Run().Index(), .count = count, .reached = next, .marked = next});
    // Extra rewards belong to the current difficulty, so the others get an empty list and their
    // panel is switched off.
    const auto extra = isCurrent ? Run().GetExtraRewards() : std::vector<RewardInfo>();
    extraPanel->SetActive(!extra.empty());
    extraRewardsLabel->SetText(foundText.Localize({Tokens::Amount(extra.size())}));
    extraRewards->ShowAll(AsRewardInfos(extra));
    // A final reward already waiting for this difficulty decides the type. Failing that, an active
    // run gives the type for the milestones completed so far, and in any other state Gold stands
    // in.
    const auto* waiting = Run().FinalReward().GetRewardForDifficulty(number);
    const auto type = waiting ? waiting->type
                      : Run().Status() == EventStatus::Active
                          ? difficulty.GetRewardForMilestone(Run().CompletedMilestonesCount())
                          : FinalRewardType::Gold;
    finalReward->Show(FinalRewardContext{number, type, isRunning});
}

void RogueliteDifficultyRewardsPanel::Describe(Fields& fields) {
    FIELDS(milestoneProgress, milestoneProgressPanel, reached, rewards, extraPanel, extraRewardsLabel, extraRewards,
           foundText, finalReward);
}

void RogueliteFinalRewardProgressPanel::OnShow(int difficulty) {
    RunChanges().Subscribe(showing, [this, difficulty] {
        const RogueliteFinalReward* reward = Run().FinalReward().GetRewardForDifficulty(difficulty);
        // Nothing waits for this difficulty, so the panel is left as it was; its owners are the
        // ones who hide it.
        if (!reward) return;
        finalReward->Show(FinalRewardContext{difficulty, reward->type, true});
        const int count = static_cast<int>(Run().Difficulty(difficulty).milestones.size());
        // Capped at the number of milestones: a last run with 7 on a difficulty that has 5 reads
        // 5/5.
        milestoneProgress->SetText(Format("{0}/{1}", std::min(Run().MilestonesOfLastRun(), count), count));
        spinnerSlot->Show(
            RewardInfo::AbsoluteResource(Currency::RogueliteSkillResource, reward->spinnerCount, true).AsRewardInfo());
        // At least one minute, as it is the divisor below. A count of 120 over 60 minutes is shown
        // as 2 per minute.
        const int minutes = std::max(Run().WaitFinalRewardTimeInMinutes(), 1);
        spinnerProduceSpeed->SetText((reward->spinnerCount / minutes).ToString() + UnitWords::Current().perMinute);
        // The lambdas hold the timer itself and not the reward, whose pointer may not outlive this
        // call. Once the reward is ready there is no timer, and the progress is shown as full.
        const std::shared_ptr<SimpleTimer> timer = reward->IsReady() ? nullptr : reward->claimTimer;
        cooldownTime->Follow(showing, [timer] { return timer; });
        cooldownProgress->Follow(showing, [timer] { return timer ? timer->Progress() : 1; });
    });
}

void RogueliteFinalRewardProgressPanel::Describe(Fields& fields) {
    FIELDS(stateText, milestoneProgress, finalReward, spinnerSlot, spinnerProduceSpeed, cooldownProgress, cooldownTime);
}

// ---- the way there ----

void RogueliteDifficultyStartPanel::OnShow(int difficulty) {
    // The difficulty must be set before the event is loaded, or the run would load with the one
    // chosen before. The message counts difficulties from 1.
    startButton->Clicks().Subscribe(showing, [difficulty] {
        Message::Publish(RogueliteEventStartedMessage(difficulty + 1));
        Run().SetDifficulty(difficulty);
        EventsMode::Get()->LoadEvent(Run().Index());
    });
    continueButton->Clicks().Subscribe(showing, [] { EventsMode::Get()->LoadEvent(Run().Index()); });
    // The technologies open once at least one event has been completed; until then a tap shows why
    // they are locked.
    technologyButton->Clicks().Subscribe(showing, [this] {
        if (Run().EventsCompleted() > 0)
            UiManager::Get().ShowUiElement(Screens::RogueliteTechnologies, {}, {.force = true});
        else ShowWarning(technologyLockedText.Localize());
    });
    RunChanges().Subscribe(showing, [this, difficulty] { Refresh(difficulty); });
}

void RogueliteDifficultyStartPanel::Refresh(int difficulty) {
    const EventStatus status = Run().Status();
    const bool isMine = difficulty == Run().CurrentDifficultyIndex(), isAvailable = Run().IsAvailable(difficulty);
    // Start and continue share one place: continue appears just for the difficulty whose run is
    // active. In other cases the start button is seen, but it can be pressed only if the
    // difficulty is available and the event is ready.
    const bool goesOn = status == EventStatus::Active && isMine;
    continueButton->Owner().SetActive(goesOn);
    startButton->Owner().SetActive(!goesOn);
    startButton->SetInteractable(isAvailable && status == EventStatus::ReadyToStart);
    technologySkins->ActivateSkin(Run().EventsCompleted() > 0 ? 1 : 0);
    hintText->SetText(Hint(difficulty));
    // There is a timer to show while this run goes on, or while an available difficulty waits for
    // its scheduled start. The lambda asks the run each time, so it follows the timer that the run
    // has at that moment.
    const auto timer = [isTimed = goesOn || (isAvailable && status == EventStatus::Scheduled)] {
        return isTimed ? Run().Timer() : nullptr;
    };
    cooldownTime->Follow(showing, timer);
    cooldownProgress->Owner().SetActive(timer() != nullptr);
    // Shown as what is left: a timer at a quarter of its way fills three quarters of the bar.
    cooldownProgress->Follow(showing, [timer] { return timer() ? 1 - timer()->Progress() : 0; });
}

std::string RogueliteDifficultyStartPanel::Hint(int difficulty) const {
    // After the last run of these days, the next one doesn't wait for its raft.
    const auto& reward = Run().FinalReward().CurrentReward();
    const bool waitsForRaft = reward && !reward->IsReady() && Run().GetCycleTime().Active;
    // The hint names the milestones needed on the difficulty before this one. Index 0 has none
    // before it, so this relies on the first difficulty being available.
    if (!Run().IsAvailable(difficulty))
        return lockedText.Localize({Tokens::Amount(Run().Difficulty(difficulty - 1).milestonesCountForCompletion)});
    switch (Run().Status()) {
        case EventStatus::Scheduled: return (waitsForRaft ? waitText : scheduledText).Localize();
        case EventStatus::ReadyToStart: return readyText.Localize();
        // No hint is needed for the difficulty being played, while the others say that another run
        // is going on.
        case EventStatus::Active: return difficulty == Run().CurrentDifficultyIndex() ? "" : otherText.Localize();
        default: return "";
    }
}

void RogueliteDifficultyStartPanel::Describe(Fields& fields) {
    FIELDS(hintText, cooldownProgress, cooldownTime, startButton, continueButton, technologyButton, technologySkins,
           lockedText, waitText, scheduledText, readyText, otherText, technologyLockedText);
}

// ---- the map ----

void RogueliteMapScreen::OnShow() {
    // What follows goes through Run(), so without a controller the screen closes before touching
    // it.
    if (!RogueliteEventController::Get()) return Hide();
    Message::Publish(RogueliteScreenOpenedMessage());
    Run().LookAt(showing);
    titleText->SetText(Run().Name());
    icon.LoadImmediate(Run().Settings().icon);
    const auto& waiting = Run().FinalReward().CurrentReward();
    const bool isRunning = Run().Status() == EventStatus::Active || Run().Status() == EventStatus::WaitingForComplete;
    const int last = static_cast<int>(Run().Difficulties().size()) - 1;
    // A waiting final reward comes first, then a run in progress, then the difficulty after the
    // latest completed one. With four difficulties, a latest index of 1 opens 2, and 3 stays at 3.
    currentDifficulty = waiting     ? waiting->difficultyNumber
                        : isRunning ? Run().CurrentDifficultyIndex()
                                    : std::min(Run().LatestCompletedDifficultyIndex() + 1, last);
    // The first two sources aren't bounded above. At least one difficulty must exist, since clamp
    // needs a lower limit that isn't above the upper one.
    currentDifficulty = std::clamp(currentDifficulty, 0, last);
    nextButton->Clicks().Subscribe(showing, [this] { ShowAnotherDifficulty(1); });
    previousButton->Clicks().Subscribe(showing, [this] { ShowAnotherDifficulty(-1); });
    // The lambda reads currentDifficulty when tapped, so it opens the difficulty seen then and not
    // the first one.
    infoButton->Clicks().Subscribe(showing, [this] {
        UiManager::Get().ShowUiElement(Screens::RogueliteDifficultyPopup, currentDifficulty, {.force = true});
    });
    mutatorsButton->Clicks().Subscribe(showing, [this] {
        UiManager::Get().ShowUiElement(Screens::RogueliteMutatorsInfo, currentDifficulty, {.force = true});
    });
    // Closing the difficulty popup also counts as a change: rewards may have been claimed in it,
    // and the next popup may be due.
    const auto popupsHidden = UiManager::Get().OnAfterHide().Where([](const Handle<UIElementBase>& element) {
        return element && element->Type() == Screens::RogueliteDifficultyPopup;
    });
    Merge(RunChanges(), popupsHidden.AsUnit()).Subscribe(showing, [this] {
        UpdateView();
        OpenWhatWaits();
    });
}

void RogueliteMapScreen::ShowAnotherDifficulty(int step) {
    const int count = static_cast<int>(Run().Difficulties().size());
    // Wraps round at both ends. The count is added because % keeps the sign in C++: with four
    // difficulties, going back from 0 gives (0 - 1 + 4) % 4 = 3.
    currentDifficulty = (currentDifficulty + step + count) % count;
    UpdateView();
}

void RogueliteMapScreen::UpdateView() {
    const DifficultyInfo& difficulty = Run().Difficulty(currentDifficulty);
    switchPanel->Show(currentDifficulty);
    setName->SetText(difficulty.mutatorsConfig->name.Localize());
    mutators->ShowAll(AsContexts(*difficulty.mutatorsConfig));
    std::vector<CharacterCard*> heroes;
    const auto* account = ICardCollection::OfAccount();
    // Heroes whose card the account doesn't have are left out, and a card named twice is shown
    // once.
    for (CardID id : HeroesOf(currentDifficulty)) {
        CharacterCard* card = account ? account->GetCard(id) : nullptr;
        if (card && !std::ranges::count(heroes, card)) heroes.push_back(card);
    }
    cardsLayout->ShowAll(heroes);
    startFooter->Show(currentDifficulty);
    // The difficulty shows either the progress of its final reward or its list of rewards. The
    // unused panel is hidden before the other is shown.
    const bool isOnItsWay = Run().FinalReward().GetRewardForDifficulty(currentDifficulty);
    (isOnItsWay ? static_cast<UIElementBase&>(*rewardsPanel) : *finalRewardProgressPanel).Hide(TransitionMode::Force);
    (isOnItsWay ? static_cast<UIElementBase&>(*finalRewardProgressPanel) : *rewardsPanel).Show(currentDifficulty);
}

// One after the other, and after whatever else lies over the map, such as a chest from the one before.
void RogueliteMapScreen::OpenWhatWaits() {
    // Both checks capture nothing, so they can be passed as plain function pointers and stay valid
    // after this method returns.
    const auto isOver = [] { return Run().Status() == EventStatus::WaitingForComplete; };
    const auto isHome = [] {
        return Run().FinalReward().FinalRewardStatus() == FinalRewardControllerStatus::NeedClaim;
    };
    // The popup waits for its condition, which asks again whether the reason still holds and
    // whether the map is on top. Its priority is one below the default, and the request is tied to
    // this showing, so leaving the map drops it.
    const auto open = [this](UiElementType popup, int difficulty, bool (*waits)()) {
        UiManager::Get().ShowUiElement(popup, difficulty,
                                       {.force = true,
                                        .persistent = true,
                                        .priority = UiPriorities::Default - 1,
                                        .condition = [this, waits] { return waits() && IsOnTop(); },
                                        .cancel = CancellationToken(showing)});
    };
    // The finished run goes first and the final reward is asked for only when no run is waiting.
    // This method is run again after a change or after the difficulty popup closes, which then
    // brings up the second one.
    if (isOver()) open(Screens::RogueliteDifficultyPopup, Run().CurrentDifficultyIndex(), isOver);
    else if (isHome())
        open(Screens::RogueliteFinalRewardPopup, Run().FinalReward().CurrentReward()->difficultyNumber, isHome);
}

// Passes over elements that allow others beside them, and over empty handles, then compares the
// last one left with the map. With nothing left the answer is no.
bool RogueliteMapScreen::IsOnTop() const {
    auto open = UiManager::Get().ActiveElements();
    std::erase_if(open, [](const auto& element) { return !element || element->Info()->allowOther; });
    return !open.empty() && open.back() == this;
}

void RogueliteMapScreen::Describe(Fields& fields) {
    FIELDS(titleText, icon, previousButton, switchPanel, nextButton, setName, mutators, mutatorsButton, cardsLayout,
           rewardsPanel, finalRewardProgressPanel, infoButton, startFooter);
}

// ---- how it went ----

void RogueliteDifficultyPopup::OnShow(int difficulty) {
    difficultyPanel->Show(difficulty);
    rewardsPanel->Show(difficulty);
    // Both buttons claim. UpdateState shows at most one of them: claimButton when there is
    // something to take, continueButton when the run is over and there isn't.
    claimButton->Clicks().Subscribe(showing, [this] { Claim(); });
    continueButton->Clicks().Subscribe(showing, [this] { Claim(); });
    Merge(RunChanges(), Run().MilestonesCompleted().Stream().AsUnit()).Subscribe(showing, [this, difficulty] {
        UpdateState(difficulty);
    });
}

void RogueliteDifficultyPopup::UpdateState(int difficulty) {
    const bool isOver = Run().Status() == EventStatus::WaitingForComplete;
    // Claimable rewards belong to the current run, so for other difficulties they are ignored even
    // if the run has some.
    const bool isThisRun =
        (isOver || Run().Status() == EventStatus::Active) && difficulty == Run().CurrentDifficultyIndex();
    const bool canClaim = std::ranges::any_of(Run().MilestoneControllers(), &MilestoneController::CanClaim);
    const bool hasRewards = isThisRun && (canClaim || !Run().GetExtraRewards().empty());
    // Nothing can be claimed from here, yet the run still has milestone rewards; the state text
    // then tells him to take them there.
    const bool waitsThere = isThisRun && !hasRewards && Run().HasMilestonesRewards();
    // While a finished run awaits its claim, the progress of the final reward stays hidden, so the
    // popup deals with one thing at a time.
    const bool isOnItsWay = Run().FinalReward().GetRewardForDifficulty(difficulty) && !isOver;
    if (isOnItsWay) finalRewardProgressPanel->Show(difficulty);
    else finalRewardProgressPanel->Hide(TransitionMode::Force);
    const bool isOn = Run().Status() == EventStatus::Active;
    runTime->Owner().SetActive(isOn && isThisRun);
    runTime->Follow(showing, [goesOn = isOn && isThisRun] { return goesOn ? Run().Timer() : nullptr; });
    // The event timer is for the time between runs: no run active or awaiting completion, no final
    // reward pending, and the difficulty available.
    if (!isOver && !isOn && !Run().FinalReward().CurrentReward() && Run().IsAvailable(difficulty))
        timerPanel->Show(&Run());
    else timerPanel->Hide(TransitionMode::Force);
    // With the run over he has to leave through claim or continue, which is why the close button
    // goes; OnBackButton keeps the same rule.
    closeButton->Owner().SetActive(!isOver);
    claimButton->Owner().SetActive(hasRewards);
    continueButton->Owner().SetActive(isOver && !hasRewards);
    titleText->SetText((isOver ? overTitle : title).Localize());
    const bool hasEarned = hasRewards || Run().MilestonesCompleted() > 0;  // he may have taken all of it on the way
    stateText->SetText(isOver       ? (hasEarned ? overText : nothingText).Localize()
                       : waitsThere ? LocalizableText{"{ebb.takeThere}"}.Localize()
                                    : "");
}

void RogueliteDifficultyPopup::Claim() {
    // Read before claiming, because ClaimReached may change the status and the choice below
    // depends on how it was.
    const bool isOver = Run().Status() == EventStatus::WaitingForComplete;
    const Rewards claimed = Run().ClaimReached();
    if (!isOver) return Show(Context());  // what was taken is no longer listed
    // With nothing claimed the rewards screen is skipped and the popup just closes.
    if (!claimed.empty())
        UiManager::Get().ShowUiElement(UiElementInfo::Of<RewardsClaimedScreen>(), claimed, {.force = true});
    Hide();
}

// What was earned can't be waved away.
void RogueliteDifficultyPopup::OnBackButton() {
    if (Run().Status() != EventStatus::WaitingForComplete) Hide();
}

void RogueliteDifficultyPopup::Describe(Fields& fields) {
    FIELDS(closeButton, titleText, difficultyPanel, timerPanel, runTime, stateText, finalRewardProgressPanel,
           rewardsPanel, claimButton, continueButton, title, overTitle, overText, nothingText);
}

void RogueliteFinishedPopup::OnShow(BaseEventController& event) {
    EventOverPopup::OnShow(event);
    // Reaching the number needed for completion is enough to win: with 3 needed, 3 is a victory
    // and 2 a defeat, even if the difficulty has more milestones.
    const bool hasWon = Run().MilestonesCompleted() >= Run().CurrentDifficulty().milestonesCountForCompletion;
    titleText->SetText((hasWon ? victoryTitle : defeatTitle).Localize());
    aboutText->SetText((hasWon ? victoryDes : defeatDes).Localize());
    winPicture->SetActive(hasWon);
}

void RogueliteFinishedPopup::Describe(Fields& fields) {
    FIELDS(titleText, winPicture);
    EventOverPopup::Describe(fields);
    FIELDS(victoryTitle, victoryDes, defeatTitle, defeatDes);
}

void RogueliteFinalRewardPopup::OnShow(int newDifficulty) {
    const std::vector<RewardInfo> all = Run().GetFinalRewards(newDifficulty);
    // Leaves before difficulty is set, so OnHide gets no new number to claim for.
    if (all.empty()) return Hide();
    difficulty = newDifficulty;
    rewards->ShowAll(AsRewardInfos(all));
    // The button just closes the popup. The claim is made in OnHide, so closing it another way
    // takes the rewards as well.
    claimButton->Clicks().Subscribe(showing, [this] { Hide(); });
}

void RogueliteFinalRewardPopup::OnHide() {
    // Resetting to -1 while reading makes a second hide without a new showing claim nothing.
    const int claimed = std::exchange(difficulty, -1);
    // The event may have gone while the popup was open, so the controller is checked before Run()
    // is used.
    if (claimed < 0 || !RogueliteEventController::Get()) return;
    // The rewards panel is passed along as the place that the claimed rewards come from.
    for (const auto& reward : Run().ClaimFinalRewards(claimed)) reward->OnAfterClaimed(&rewards->Owner());
}

void RogueliteFinalRewardPopup::Describe(Fields& fields) { FIELDS(rewards, claimButton); }

}  // namespace dawn
