/*
 * Fills the signs over modules and workstations from live game data. ModuleBadge::OnPlay takes the
 * module from the context, waits for the InGame state and hands over to the subclass's OnInGame,
 * which subscribes on playing. Those callbacks hold the module by reference or pointer, so playing
 * has to end before the module does. OnRelease renews the lifetimes, which ends the subscriptions.
 * WorkstationSlotEffectHandler does without the base and follows a slot instead of a module.
 */
#include "game/effects/city/ModuleBadges.h"

#include <cmath>

#include "engine/base/Fields.h"
#include "engine/input/Input.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/localization/Tokens.h"
#include "framework/localization/UnitWords.h"
#include "framework/session/IGameInstance.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/motions/Motions.h"
#include "framework/ui/values/UIHelper.h"
#include "game/modules/CanteenModule.h"
#include "game/modules/MainModule.h"
#include "game/modules/StorageModules.h"
#include "game/modules/WorkModule.h"
#include "game/ui/ResourcePanels.h"

namespace dawn {

static void Toggle(const Handle<SceneObject>& object, bool on) {
    if (object) object->SetActive(on);
}

void ModuleBadge::OnPlay(const IContext& context) {
    // Whatever an earlier play left subscribed ends first, even if no module is found this time.
    playing.Renew();
    const auto* game = ServicesRegistry::Get<IGameInstance>();
    const Handle<ModuleController> module = context.Get<ModuleController>();
    if (!game || !module) return;
    game->OnSessionState(SessionState::InGame, true).First().Subscribe(playing, [this, module] {
        if (module) OnInGame(*module);
    });
}

void ModuleBadge::OnRelease() {
    playing.Renew();
    construction.Renew();
}

void ModuleBadge::FollowConstruction(const ModuleController& module, const Handle<ProgressBar>& progress,
                                     const Handle<Label>& timeLeft) {
    // Renewed before the early return, so the updates of a finished construction stop even when
    // there is no new timer.
    construction.Renew();
    const std::shared_ptr<SimpleTimer> timer = module.ConstructionTimer();
    if (progress) progress->Owner().SetActive(timer != nullptr);
    if (!timer) return;
    // The callbacks share ownership of the timer, so it stays valid for as long as they may run.
    if (progress) progress->Follow(construction, [timer] { return timer->Progress(); });
    const auto update = [timer, timeLeft] {
        if (timeLeft) timeLeft->SetText(UIHelper::FormatTime(timer->TimeLeft(), true));
    };
    Frame::Get().Every(construction, 0.1, update);
    // Fills the text at once; otherwise the old one would stand for the first tenth of a second.
    update();
}

// ---- level, construction and news ----

void ModuleInfoEffectHandler::OnPlay(const IContext& context) {
    // Hidden before the base call, so that nothing OnInGame decides about the canvas is undone
    // here. The canvas tells whether there is a building, the alpha whether the player has just
    // moved.
    Toggle(canvas, false);
    if (canvasGroup) canvasGroup->alpha = 0;
    ModuleBadge::OnPlay(context);
    const Gestures& gestures = Input::Get().gestures;
    const auto isOverCity = [](const Gesture& gesture) { return !gesture.isOverUI && !UiManager::Get().IsLocked(); };
    // Only a start over the open city brings the sign up, but the end of any swipe schedules the
    // fade-out.
    gestures.SwipeStart().Where(isOverCity).Subscribe(playing, [this] {
        staying.Renew();
        Fade(1);
    });
    gestures.SwipeEnd().Subscribe(playing, [this] {
        // Drops a fade-out that still waits. With showTime 2, a swipe over the city 1.5 seconds
        // after the last one ended keeps the sign up; without one it starts to fade at 2 seconds
        // and is gone at 2.5, if transitionTime is 0.5.
        staying.Renew();
        Frame::Get().After(staying, static_cast<double>(showTime), [this] { Fade(0); });
    });
}

void ModuleInfoEffectHandler::OnRelease() {
    ModuleBadge::OnRelease();
    // These two lifetimes do not hang on playing, so they are ended by hand; a waiting fade-out
    // could otherwise start after the release.
    price.Renew();
    staying.Renew();
    visibleTween.Kill();
    icon.Purge();
}

void ModuleInfoEffectHandler::Fade(float alpha) {
    if (!canvasGroup) return;
    visibleTween.Kill();
    visibleTween = FadeTo(canvasGroup, alpha, transitionTime);
    visibleTween.Play(UntilDestroyed());
}

void ModuleInfoEffectHandler::OnInGame(ModuleController& module) {
    icon.LoadImmediate(module.PreviewIcon());
    const auto updateLevel = [this, &module] { UpdateLevel(module); };
    const auto updateIcons = [this, &module] { UpdateIcons(module); };
    module.Level().Subscribe(playing, updateLevel);
    module.PropertyLevels().Subscribe(playing, updateLevel);
    module.IsConstructing().Subscribe(playing, [this, &module] {
        Toggle(canvas, module.IsBuilt() || module.IsConstructing());
        FollowConstruction(module, constructionProgress, constructionTimeLeft);
    });
    module.Level().Subscribe(playing, [this, &module, updateIcons] {
        // Each level asks for the cost again and follows what it gets. Without the renewal the
        // subscriptions would pile up, one more for each level.
        price.Renew();
        module.ConstructionCost().CurrencyChangedSub().Subscribe(price, updateIcons);
    });

    module.CanBeUpgraded().Changes().Subscribe(playing, updateIcons);
    module.IsConstructing().Changes().Subscribe(playing, updateIcons);
    module.HasSomethingNew().Changes().Subscribe(playing, updateIcons);
    if (const ICharacterCard* manager = module.ManagerInfo().Manager()) {
        manager->StarLevel().Changes().Subscribe(playing, updateIcons);
    }
    // The subscriptions to Changes() wait for a change, so the first state is set here.
    UpdateIcons(module);
}

void ModuleInfoEffectHandler::UpdateLevel(const ModuleController& module) {
    Toggle(canvas, module.IsBuilt() || module.IsConstructing());
    if (!text) return;
    // The text for the maximum needs the module and all its properties at their highest level.
    // Otherwise at least 1 is shown, so a first construction, still at level 0, reads as level 1.
    bool isComplete = module.IsMaxLevel();
    for (const auto& property : module.Properties()) isComplete = isComplete && property->IsMaxLevel();
    text->SetText(isComplete ? maxLevelText.Localize()
                             : levelText.Localize({Tokens::Level(std::max(module.Level().Get(), 1))}));
}

void ModuleInfoEffectHandler::UpdateIcons(ModuleController& module) {
    // An upgrade hides news, and news hides the manager. If all three apply, only the upgrade sign
    // is on; once construction starts, canUpgrade turns false and the news sign takes over.
    const bool canUpgrade = module.CanBeUpgraded() && !module.IsConstructing() && module.CanStartConstruction(true);
    const bool isNew = !canUpgrade && module.HasSomethingNew();
    const ICharacterCard* manager = module.ManagerInfo().Manager();
    Toggle(upgradeIcon, canUpgrade);
    Toggle(newIcon, isNew);
    Toggle(managerIcon, !canUpgrade && !isNew && manager && !manager->IsUnlocked());
}

// ---- the generator runs dry ----

void MainModuleWarningEffectHandler::OnPlay(const IContext& context) {
    Toggle(canvas, false);
    ModuleBadge::OnPlay(context);
}

void MainModuleWarningEffectHandler::OnRelease() {
    ModuleBadge::OnRelease();
    fuelIcon.Purge();
}

void MainModuleWarningEffectHandler::OnInGame(ModuleController& module) {
    const auto* generator = As<MainModuleController>(&module);
    if (!generator) return;
    fuelIcon.LoadImmediate(Icon(generator->ConsumedCurrency()));
    const auto fuel = [generator]() -> const ProductionResource& {
        return ProductionController::Current()->GetResource(generator->ConsumedCurrency());
    };
    const auto update = [this, generator, fuel] {
        // Rounded up before the comparison: with timeToShow 10, 9.2 minutes become 10 and stay
        // hidden, while 8.3 become 9 and are shown. A fuel balance of 0 or more gives no warning,
        // however few the minutes.
        const float minutes = std::ceil(generator->MinutesLeft());
        const bool isScarce = generator->Active() && fuel().Balance() < 0 && timeToShow > minutes;
        Toggle(canvas, isScarce);
        if (isScarce && timeLeft) timeLeft->SetText(Format("{0} {1}", minutes, UnitWords::Current().minutesAlone));
    };
    fuel().OnChanged().Subscribe(playing, update);
    update();
}

// ---- what there is to eat ----

void CanteenStockEffectHandler::OnPlay(const IContext& context) {
    Toggle(canvas, false);
    ModuleBadge::OnPlay(context);
}

void CanteenStockEffectHandler::OnRelease() {
    ModuleBadge::OnRelease();
    foodIcon.Purge();
    mealIcon.Purge();
}

void CanteenStockEffectHandler::OnInGame(ModuleController& module) {
    const auto* canteen = As<CanteenModuleController>(&module);
    const ICurrencyData* stored = Data(Currency::CenterFood);
    if (!canteen || !stored) return;
    foodIcon.LoadImmediate(Icon(Currency::CenterFood));
    Toggle(raw, Skin(Currency::CenterFood));
    stored->Amount().Subscribe(playing, [this](BigNumber amount) { food->SetText(WholePieces(amount).ToString()); });
    canteen->DinnersReady().Subscribe(playing, [this](int ready) { dinners->SetText(ToText(ready)); });
    canteen->CurrentMeal().Subscribe(playing, [this](Currency meal) { mealIcon.LoadImmediate(Icon(meal)); });
    // The labels are kept up to date even at level 0, so they are right when the canvas appears.
    canteen->Level().Subscribe(playing, [this](int level) { Toggle(canvas, level > 0); });
}

// ---- workstations ----

void WorkstationSlotEffectHandler::OnPlay(const IContext& context) {
    playing.Renew();
    const auto* slot = context.Get<WorkstationSlot>();
    if (!slot) return;
    // Assigned and unassigned exclude each other, but the lock is a question of its own: an empty
    // slot that is not available shows both the unassigned sign and the lock.
    slot->OnChanged().Subscribe(playing, [this, slot] {
        const bool isAssigned = slot->IsAgentAssigned();
        for (const auto& icon : assignedIcons) Toggle(icon, isAssigned);
        Toggle(unassignedIcon, !isAssigned);
        Toggle(lockIcon, !slot->IsAvailable());
    });
}

// ---- fields ----

void ModuleInfoEffectHandler::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(canvas, canvasGroup, text, levelText, maxLevelText, icon, constructionProgress, constructionTimeLeft,
           managerIcon, upgradeIcon, newIcon, transitionTime, showTime);
}

void MainModuleWarningEffectHandler::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(canvas, timeLeft, fuelIcon, timeToShow);
}

void CanteenStockEffectHandler::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(canvas, raw, food, dinners, foodIcon, mealIcon);
}

void WorkstationSlotEffectHandler::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(assignedIcons, unassignedIcon, lockIcon);
}

}  // namespace dawn
