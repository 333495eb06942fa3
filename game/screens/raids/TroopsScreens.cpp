/*
 * Shows one kind of troops: what they can do, their training and their level. RaidTroopsScreen
 * looks up the kind's TroopsProduction and hands it to the tabs, the stats and the training panel,
 * which subscribe to it and redraw themselves, so the production is the one state they share. A
 * tapped tab sends TroopsTabChosen up the hierarchy, and the screen shows itself again for that
 * kind. The upgrade popup works on the same production, so a new level reaches the screen behind
 * it through these subscriptions.
 */
#include "game/screens/raids/TroopsScreens.h"

#include "engine/frame/Timing.h"
#include "engine/motion/SceneTweens.h"
#include "framework/core/HierarchyMessage.h"
#include "framework/localization/Tokens.h"
#include "framework/localization/UnitWords.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/values/UIHelper.h"
#include "game/raids/RaidScreenIds.h"

namespace dawn {

void RaidTroopsTab::OnShow(TroopsProduction& production) {
    TroopsChanges(production).Subscribe(showing, [this, &production] {
        picture->Show(TroopsMiniPanelContext::Player(production.TroopsType()));
        picture->bubbleInvoker->Hide(TransitionMode::Inner3);  // a tap chooses them
        power->SetText(BigNumber(production.RawPower(AvailableTroops(production.TroopsType()))).ToString());
    });
    upgradeIndicator->Show(&production);
}
void RaidTroopsTab::OnPointerClick(PointerEvent&) {
    // The context is read only while the tab is showing, as a tab whose kind has no production is
    // hidden without one. The screen's OnMessage drops the message when this kind is already
    // chosen.
    if (IsShowing()) SendHierarchy(*this, TroopsTabChosen{Context().Get<TroopsProduction>()->TroopsType()});
}
void RaidTroopsTab::Describe(Fields& fields) { FIELDS(picture, power, upgradeIndicator, skinSwitcher); }

// ---- what they can do ----

void TroopsStatPanel::OnShow(const TroopsStat& stat) {
    // Without a skin the icon, name and bubble stay as they were, and the values are still shown.
    if (const ResourceSkin* skin = RaidsUiConfig::Get().GetStatSkin(stat.type)) {
        icon.LoadImmediate(skin->Icon());
        nameText->SetText(skin->Name());
        bubbleInvoker->Show(BubbleData::TitleMessage(skin->Name(), skin->Description()));
    }
    const auto text = [type = stat.type](int value) {
        return type == TroopsStatType::TrainingTime ? Format("{0} {1}", value, UnitWords::Current().minutesAlone)
                                                    : Format("{0}", value);
    };
    // stat is captured by value because the subscription outlives this call, and StatsOf builds
    // its list as a temporary. Levels count from 1 but GetStat from 0: at level 3, index 2 holds
    // the current value and index 3 the next. A next value equal to the current one is hidden.
    stat.production->Level().Subscribe(showing, [this, stat, text](int level) {
        const int now = stat.production->Config().GetStat(stat.type, level - 1);
        const int next = stat.production->Config().GetStat(stat.type, level);
        currentValue->SetText(text(now));
        nextValue->Owner().SetActive(stat.withNextLevel && next != now);
        nextValue->SetText("› " + text(next));
    });
}
void TroopsStatPanel::Describe(Fields& fields) { FIELDS(icon, nameText, currentValue, nextValue, bubbleInvoker); }

// With the next level shown, raid cost and training time are left out, as they are treated as not
// growing. The screen passes false and gets the whole list; the upgrade popup passes true.
static std::vector<TroopsStat> StatsOf(TroopsProduction& production, bool withNextLevel) {
    std::vector<TroopsStat> stats;
    for (TroopsStatType type : ValuesOf<TroopsStatType>()) {
        const bool grows = type != TroopsStatType::RaidCost && type != TroopsStatType::TrainingTime;
        if (grows || !withNextLevel) stats.push_back({&production, type, withNextLevel});
    }
    return stats;
}

// ---- training ----

void TroopsProductionPanel::OnShow(TroopsProduction& production) {
    slider->isWhole = true;
    // Each showing starts with a full batch, so an earlier choice is lost when the panel is shown
    // again. This comes before the subscriptions, so that they draw the amount chosen here.
    if (production.State() == TroopsProductionState::Available)
        production.SetTroopsSelected(production.CurrentLevelStats().trainCapacity);
    slider->Changes().Subscribe(showing, [this, &production](float value) { Select(production, RoundToInt(value)); });
    plusButton->Clicks().Subscribe(showing,
                                   [this, &production] { Select(production, production.TroopsSelected() + 1); });
    minusButton->Clicks().Subscribe(showing,
                                    [this, &production] { Select(production, production.TroopsSelected() - 1); });
    collectButton->Clicks().Subscribe(showing,
                                      [this, &production] { (void)production.TryClaim(&collectButton->Owner()); });
    Merge(production.State().Stream().AsUnit(), production.Level().Changes().AsUnit())
        .Subscribe(showing, [this, &production] { Update(production); });
    // A changed balance matters here only while a batch is being chosen. During training an Update
    // would merely restart the timers.
    production.ProductionCost().CurrencyChangedSub().Subscribe(showing, [this, &production] {
        if (production.State() == TroopsProductionState::Available) Update(production);
    });
}

// The amount is read back, since the production has the last word on it. If plus asks for one more
// and the production keeps the old number, nothing is redrawn. Outside the Available state the
// wish is ignored.
void TroopsProductionPanel::Select(TroopsProduction& production, int amount) {
    const int before = production.TroopsSelected();
    if (production.State() == TroopsProductionState::Available) production.SetTroopsSelected(amount);
    if (production.TroopsSelected() != before) Update(production);
}

// Redraws the panel for the production's state. Renewing progress first ends the timers of the
// previous drawing, which would otherwise run on beside the new ones. The price goes back to -1,
// so that ShowSpeedUp shows its button again even if the cost is the same as before.
void TroopsProductionPanel::Update(TroopsProduction& production) {
    progress.Renew();
    progress.EndWith(showing);
    speedUpPrice = -1;
    const TroopsProductionState state = production.State();
    const bool isIdle = state == TroopsProductionState::Available,
               isTraining = state == TroopsProductionState::InProgress;
    skinSwitcher->ActivateSkin(static_cast<int>(state));
    for (const Behaviour* part : std::initializer_list<const Behaviour*>{minusButton.Get(), plusButton.Get(),
                                                                         slider.Get(), trainingTimer.Get()}) {
        part->Owner().SetActive(isIdle);
    }
    progressBar->Owner().SetActive(isTraining);
    collectButton->Owner().SetActive(state == TroopsProductionState::TroopsReady);
    if (!isIdle) productionButton->Hide(TransitionMode::Inner3);
    if (!isTraining) {
        speedUpButton->Hide(TransitionMode::Inner3);
        supportPanel->Hide(TransitionMode::Inner3);
    }

    // The number means something else in each state: troops chosen, troops in training, or troops
    // waiting to be fetched. The text and the power below both use it, and the price is added only
    // while choosing.
    const int amount = isIdle       ? production.TroopsSelected()
                       : isTraining ? production.TroopsInProduction()
                                    : production.TroopsReady();
    const LocalizableText& text = isIdle ? selectedText : isTraining ? progressText : finishedText;
    amountText->SetText(text.Localize({Tokens::Amount(UIHelper::FormatNumber(amount))}) +
                        (isIdle ? LineOfTroopsPrice(production.ProductionCost()) : ""));
    powerText->SetText("⚔️ " + UIHelper::FormatNumber(production.RawPower(amount)));
    if (isIdle) {
        // The upper end is set before the value, so that an amount allowed by a new level isn't
        // measured against the old capacity. Setting it silently keeps the slider from calling
        // Select, which would lead back here.
        slider->high = static_cast<float>(production.CurrentLevelStats().trainCapacity);
        slider->SetSilently(static_cast<float>(amount));
        trainingTimer->SetText("⏱️ " + TwoSectionsTime(production.TrainTime(), false));
        productionButton->Show(
            PriceOfTroops(production.ProductionCost(), [&production] { (void)production.TryStartProduction(); }));
        productionButton->SetBlocked(amount < 1);
    } else if (isTraining) {
        const auto timer = production.FinishTimer();
        // What follows the timer is tied to progress and not to showing, so the Update at the end
        // of training stops it while the panel stays open.
        progressBar->Follow(progress, [timer] { return timer->Progress(); });
        progressTimer->Follow(progress, [&production] { return production.FinishTimer(); });
        supportPanel->Show(SupportFor(production));
        NowAndEvery(1).Subscribe(progress, [this, &production] { ShowSpeedUp(production); });
    }
}

// Runs every second, but shows the button again only when the price changes. std::exchange stores
// the new price and returns the old one: 12 after 12 returns at once, 11 after 12 goes on.
void TroopsProductionPanel::ShowSpeedUp(TroopsProduction& production) {
    if (std::exchange(speedUpPrice, production.SpeedUpCost()) == production.SpeedUpCost()) return;
    speedUpButton->Show(PriceInfo(
        SingleCurrencyInstance(Currency::Gems, speedUpPrice), [&production] { (void)production.TrySpeedUp(); },
        PaidByController));
}

void TroopsProductionPanel::Describe(Fields& fields) {
    FIELDS(amountText, powerText, trainingTimer, minusButton, slider, plusButton, progressBar, progressTimer,
           supportPanel, productionButton, speedUpButton, collectButton, skinSwitcher, selectedText, progressText,
           finishedText);
}

// ---- the screen ----

void RaidTroopsScreen::OnShow(TroopsType type) {
    TroopsProduction* production = RaidMechanic::Get()->GetProduction(type);
    for (size_t i = 0; i < tabs.size(); ++i) {
        // Tab i stands for AllTroopsTypes[i], so the tabs must be laid out in that order.
        TroopsProduction* other = RaidMechanic::Get()->GetProduction(AllTroopsTypes[i]);
        if (other) tabs[i]->Show(other);
        else tabs[i]->Hide(TransitionMode::Inner3);
        tabs[i]->skinSwitcher->ActivateSkin(AllTroopsTypes[i] == type ? 1 : 0);
    }
    // From here on the production is dereferenced, so a kind without one closes the screen first.
    if (!production) return Hide();
    titleText->SetText(Skin(RaidsExtensions::ToCurrency(type))->Name());
    picture.LoadImmediate(production->Config().picture);
    TroopsChanges(*production).Subscribe(showing, [this, production] {
        const int owned = AvailableTroops(production->TroopsType()), level = production->Level();
        ownedText->SetText(Format("×{0}   ⚔️ {1}", owned, UIHelper::FormatNumber(production->RawPower(owned))));
        levelIcon->Show(level);
        levelText->SetText(LocalizableText{"{raids.level}"}.Localize({Tokens::Level(level)}));
        upgradeButton->Owner().SetActive(!production->IsMaxLevel());
    });
    // Each step moves on to the favored enemy of the kind before. This relies on the three kinds
    // forming a ring: the third one's favored enemy is the first again, so the third is the one to
    // fear.
    TroopsType kind = type;
    for (const auto& panel : kinds) {
        panel->Show(TroopsMiniPanelContext::Player(kind));
        kind = RaidsExtensions::FavoredEnemy(kind);
    }
    stats->ShowAll(StatsOf(*production, false));
    productionPanel->Show(production);
    upgradeIndicator->Show(production);
    upgradeButton->Clicks().Subscribe(showing, [type] {
        UiManager::Get().ShowUiElement(UiElementInfo::Of<TroopsUpgradePopup>(), type, {.force = true});
    });
}

void RaidTroopsScreen::OnMessage(const TroopsTabChosen& chosen) {
    // Showing the same kind again would run OnShow anew and put the chosen batch back to full.
    if (chosen.type != Context().Get<TroopsType>()) Show(chosen.type);
}

void RaidTroopsScreen::Describe(Fields& fields) {
    // Exactly three entries are asked for; OnShow uses the tabs' positions as indices into
    // AllTroopsTypes.
    FIELD(tabs, Between(3, 3));
    FIELD(kinds, Between(3, 3));
    FIELDS(titleText, picture, levelIcon, levelText, ownedText, stats, productionPanel, upgradeButton,
           upgradeIndicator);
}

// ---- levels ----

void TroopsUpgradePopup::OnShow(TroopsType type) {
    // The kind must have a production. RaidTroopsScreen makes sure of that before it connects the
    // button that opens this popup.
    TroopsProduction& production = *RaidMechanic::Get()->GetProduction(type);
    titleText->SetText(Skin(RaidsExtensions::ToCurrency(type))->Name());
    picture.LoadImmediate(production.Config().picture);
    UpdateInfo(production);
    levelButton->Clicks().Subscribe(showing, [this, &production] {
        // A refused upgrade changes nothing. After the last level the popup closes before
        // UpdateInfo, which needs a next level to show. Otherwise the picture jumps to 1.2 times
        // its size and settles back to 1 within 0.35 seconds.
        if (!production.TryUpgrade()) return;
        upgradeSound.Play();
        if (production.IsMaxLevel()) return Hide();
        SceneObject& shown = As<Behaviour>(picture.image.Get())->Owner();
        shown.SetLocalScale({1.2f, 1.2f, 1});
        ScaleTo(&shown, 1, 0.35f).SetEase(Ease::OutBack).Play(showing);
        UpdateInfo(production);
    });
}

void TroopsUpgradePopup::UpdateInfo(TroopsProduction& production) {
    // Drops the subscription to the previous level's cost. If it stayed, the old and the new cost
    // would both switch levelButton, and the old one could enable it when the new one can't be
    // paid.
    level.Renew();
    level.EndWith(showing);
    const auto numbered = [](int number) { return LocalizableText{"{raids.level}"}.Localize({Tokens::Level(number)}); };
    tierText->SetText(Format("{0}  ›  {1}", numbered(production.Level()), numbered(production.Level() + 1)));
    stats->ShowAll(StatsOf(production, true));
    const CurrencyInstance cost = production.UpgradeCost();
    std::vector<PriceAmount> amounts;
    for (const auto& one : cost.Currencies()) amounts.push_back({one});
    costs->ShowAll(amounts);
    cost.CurrencyChangedSub().Subscribe(level, [this, cost] { levelButton->SetInteractable(cost.CanSpend()); });
}

void TroopsUpgradePopup::Describe(Fields& fields) {
    FIELDS(titleText, picture, tierText, stats, costs, levelButton, upgradeSound);
}

void RegisterTroopsScreens(Types& types) {
    AddScreen<RaidTroopsScreen>(types, Screens::RaidTroopsScreen);
    types.Add<TroopsUpgradePopup>();
}

}  // namespace dawn
