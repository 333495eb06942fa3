/*
 * Plays the roguelite event in small steps, each of which reports whether it got something done.
 * TakeRewards collects what is finished, GoThere chooses a difficulty for a new run and loads the
 * event, and PlayThere spends what the city has earned. The helpers stop at their first success,
 * so repeated calls work through everything that can be afforded. The order of the attempts is
 * their priority.
 */
#include "game/roguelite/RogueliteAutopilot.h"

#include "framework/ui/UiManager.h"
#include "game/modes/VirodaMode.h"
#include "game/modules/WorkModule.h"
#include "game/roguelite/RogueliteEvent.h"
#include "game/roguelite/RogueliteScreenIds.h"
#include "game/survivors/AgentsController.h"

namespace dawn {

namespace {

// Applies to runs already begun; a new one is entered without waiting.
const TimeSpan BetweenVisits = TimeSpan::FromMinutes(30);

// Learns the cheapest technology that can be learnt.
bool Learn(const RogueliteTechnologyController& technologies) {
    TechnologyController* best = nullptr;
    for (const auto& one : technologies.Technologies()) {
        if (!one->CanUpgrade() || !technologies.IsRequirementMet(*one)) continue;
        // On equal costs the earlier technology stays chosen.
        if (!best || one->LevelUpCost().amount < best->LevelUpCost().amount) best = one.get();
    }
    // Paying comes last, as it has a lasting effect. If the cheapest one cannot be paid, no other
    // is tried.
    if (!best || !best->LevelUpCost().TrySpend(CurrencySpendContext::Ignore())) return false;
    best->LevelUp();
    return true;
}

bool Draw(RogueliteGamblingController& chest) {
    // The price is paid before the chest is played, so a failed payment draws nothing.
    if (!SingleCurrencyInstance(chest.Currency(), chest.ChipCost()).TrySpend(EventGambling(EventID::Roguelite)))
        return false;
    const RogueliteGamblingResult cards = chest.Play();
    // Keeps the card of the highest rarity, the first of them on a tie.
    chest.Grant(*std::ranges::max_element(cards, {}, &RogueliteGamblingRewardRarityInfo::rarity), nullptr);
    return true;
}

bool Equip(ModuleController& module) {
    // Goes from the last property to the first and stops after one upgrade.
    for (auto property = module.Properties().rbegin(); property != module.Properties().rend(); ++property) {
        if (!(*property)->IsMaxLevel() && (*property)->TryUpgrade()) return true;
    }
    return false;
}

// Builds what earns most first: that stands at the end.
bool Build() {
    auto modules = ICenter::Current()->Modules();
    std::ranges::reverse(modules);
    for (ModuleController* module : modules) {
        auto* work = dynamic_cast<WorkModuleController*>(module);
        // Free work places are filled before anything new is built. The assignment stands last in
        // the condition because it already acts, while the other tests only look.
        if (work && work->IsBuilt() && work->IsAssignAvailable() && AgentsController::Current()->TryToAssignTo(*work))
            return true;
    }
    for (ModuleController* module : modules) {
        // Takes modules that are not built yet as well as those that can be upgraded. Only a
        // construction that really started counts as a step; otherwise the next module is tried.
        if (!module->IsConstructing() && module->CanStartConstruction(true) &&
            (!module->IsBuilt() || module->CanBeUpgraded()) &&
            module->TryStartConstruction() == ConstructionResult::ConstructionStarted)
            return true;
    }
    // Equipment gets its turn when no construction could start, and hero levels come after that.
    if (std::ranges::any_of(modules, [](ModuleController* module) { return module->IsBuilt() && Equip(*module); }))
        return true;
    const auto* heroes = ServicesRegistry::Get<ICardCollection>();
    return std::ranges::any_of(heroes->GetSortedUnlockedCards(),
                               [](CharacterCard* hero) { return hero->TryLevelUp(); });
}

}  // namespace

bool PlayRunsState::IsMine(const BaseEventController& event) const { return event.ID() == EventID::Roguelite; }

bool PlayRunsState::TakeRewards() {
    if (!RogueliteEventController::Get()) return false;
    RogueliteEventController& run = *RogueliteEventController::Get();
    if (run.FinalReward().FinalRewardStatus() == FinalRewardControllerStatus::NeedClaim) {
        UiManager::Get().HideUiElement(Screens::RogueliteFinalRewardPopup);
        // NeedClaim is set only while a reward exists, so CurrentReward() is not null here.
        run.ClaimFinalRewards(run.FinalReward().CurrentReward()->difficultyNumber);
        return true;
    }
    if (run.Status() == EventStatus::WaitingForComplete) {
        run.ClaimReached();
        UiManager::Get().HideUiElement(Screens::RogueliteDifficultyPopup);
        UiManager::Get().HideUiElement(run.EventScreen());
        return true;
    }
    return Learn(run.TechnologyController());
}

bool PlayRunsState::GoThere() {
    if (!RogueliteEventController::Get()) return false;
    RogueliteEventController& run = *RogueliteEventController::Get();
    const bool isNew = run.Status() == EventStatus::ReadyToStart;
    const DateTime now = TimeSystem::Get().DateTimeNow();
    // With a last visit at 10:00, a run already begun is entered again from 10:30 on.
    if (!run.IsVisible() || run.IsLocked() || !run.IsActive() || (!isNew && now - lastVisit < BetweenVisits))
        return false;
    // Searches from the last difficulty down to an available one: of four, with the last two
    // locked, it goes from 3 to 1. The first is taken without a check.
    int difficulty = static_cast<int>(run.Difficulties().size()) - 1;
    while (difficulty > 0 && !run.IsAvailable(difficulty)) --difficulty;
    // Set before the event is loaded, and only for a new run; one already begun keeps its
    // difficulty.
    if (isNew) run.SetDifficulty(difficulty);
    lastVisit = now;
    EventsMode::Get()->LoadEvent(run.Index());
    return true;
}

bool PlayRunsState::PlayThere(BaseEventController&) {
    RogueliteEventController& run = *RogueliteEventController::Get();
    if (run.HasMilestonesRewards()) {
        run.ClaimReached();
        return true;
    }
    // The chain ends at the first success. False means that nothing could be done for now.
    return run.StoreEquipmentController().AdsOffer().Use() || run.StoreEquipmentController().StoreOffer().Use() ||
           Learn(run.TechnologyController()) || LearnSkill() || Draw(run.GamblingController()) || Build();
}

}  // namespace dawn
