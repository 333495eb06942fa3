/*
 * Leads the player through a raid, from looking at a camp to taking the reward. OpenRaid picks the
 * window by status: the preview for a raid that is available or running, the claim for one that is
 * won or lost. The preview opens RaidScreen, whose base RaidArmyScreen fills heroes and troops and
 * leaves the prediction and the start to its children. All of them work on the same shared
 * RaidInstance: input panels write amounts straight into its army, and the screens read power,
 * losses and price back from it. Status changes make an open window refresh or close.
 */
#include "game/screens/raids/RaidScreens.h"

#include "engine/frame/Timing.h"
#include "framework/core/MessageService.h"
#include "framework/localization/Tokens.h"
#include "framework/localization/UnitWords.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/popups/Notifications.h"
#include "game/modules/StorageModules.h"
#include "game/raids/RaidScreenIds.h"
#include "game/screens/raids/BarScreens.h"
#include "game/screens/raids/RaidTiers.h"
#include "game/screens/raids/TroopsScreens.h"

namespace dawn {

// Whether others have taken the camp's place, under the player's eyes.
static bool HasGone(const RaidInstance& raid) {
    // Asking has a side effect: each call on an expired raid shows the warning, so it belongs into
    // a handler of status changes, not into code that runs often.
    if (raid.Status() != RaidStatus::Expired) return false;
    ShowWarning(LocalizableText{"{raids.campGone}"}.Localize());
    return true;
}

// ---- how many go ----

void RaidTroopsInputPanel::OnShow(RaidInstance& raid) {
    // The screen must set type before showing the panel. The kind opposite is the one FavoredEnemy
    // names for it, and both pointers lead into the raid's own armies, so what is set here is what
    // will be sent.
    const TroopsType enemyType = RaidsExtensions::FavoredEnemy(type);
    troops = &raid.PlayerArmy().GetTroops(type);
    favoredEnemyTroops = &raid.EnemyArmy().GetTroops(enemyType);
    nameText->SetText(Skin(RaidsExtensions::ToCurrency(type))->Name());
    slider->isWhole = true;
    // Has to come before the amount is set below, as max gets its value in this subscription.
    FollowOwned();
    playerMiniPanel->Show(TroopsMiniPanelContext::Player(type));
    // UpdateView and MovePost ask later whether this part is active, so it is decided before the
    // first update.
    enemy->SetActive(favoredEnemyTroops->GetAmount() > 0);
    enemyMiniPanel->Show(TroopsMiniPanelContext::Enemy(enemyType, favoredEnemyTroops->TroopsLevel()));
    targetAmountText->SetText("×" + BigNumber(favoredEnemyTroops->GetAmount()).ToString());
    ShowCrowd(enemyOthers, enemyType, favoredEnemyTroops->GetAmount(), false);
    // The panel opens with all available troops chosen. That call also shows the cost, which is
    // hidden again at once, so that it appears only when the amount changes later.
    SetAmountWithoutNotify(max);
    costText->Owner().SetActive(false);
    // The slider can't ask for more than max, even after rounding. Code that moves it uses
    // SetSilently, which keeps this handler for the player's own moves.
    slider->Changes().Subscribe(showing,
                                [this](float value) { SetAmountWithNotify(std::min(RoundToInt(value), max)); });
    plus->Clicks().Subscribe(showing, [this] {
        if (troops->GetAmount() < max) SetAmountWithNotify(troops->GetAmount() + 1);
    });
    minus->Clicks().Subscribe(showing, [this] {
        if (troops->GetAmount() > 0) SetAmountWithNotify(troops->GetAmount() - 1);
    });
    // Cards can change the power while the amount stays the same, so the view is updated without
    // touching the amount.
    raid.PlayerArmy().OnAnyCardUpdated().Subscribe(showing, [this] { UpdateView(); });
}

// Counts the player's troops again: more of them may be fetched while the screen waits below another one.
void RaidTroopsInputPanel::FollowOwned() {
    Data(RaidsExtensions::ToCurrency(type))->Amount().Subscribe(showing, [this] {
        max = AvailableTroops(type);
        slider->high = static_cast<float>(max);
        // The chosen amount stays as it was when more troops arrive. It is set again because the
        // upper end of the slider has just changed.
        slider->SetSilently(static_cast<float>(troops->GetAmount()));
        maxText->SetText(UIHelper::FormatNumber(max));
    });
    // Hidden first, so that a kind without production leaves the button hidden on the early
    // return.
    readyButton->Owner().SetActive(false);
    TroopsProduction* production = RaidMechanic::Get()->GetProduction(type);
    if (!production) return;
    production->State().Subscribe(showing, [this, production] {
        readyButton->Owner().SetActive(production->State() == TroopsProductionState::TroopsReady);
        readyButton->SetText(LocalizableText{"{raids.fromBar}"}.Localize(
            {Tokens::Amount(UIHelper::FormatNumber(production->TroopsReady()))}));
    });
    readyButton->Clicks().Subscribe(
        showing, [this] { UiManager::Get().ShowUiElement(Screens::RaidTroopsScreen, type, {.force = true}); });
}

void RaidTroopsInputPanel::ShowCrowd(std::vector<SpriteLoader>& crowd, TroopsType kind, int amount, bool isPlayer) {
    // The first extra picture appears from 5 troops, the second from 20; 12 troops show only the
    // first. The crowd may have no more than two entries, or Many would be read past its end.
    constexpr int Many[] = {5, 20};
    for (size_t i = 0; i < crowd.size(); ++i) {
        if (amount >= Many[i]) crowd[i].LoadImmediate(RaidsUiConfig::Get().GetTroopsIcon(kind, isPlayer));
        else crowd[i].Load(nullptr);
    }
}

void RaidTroopsInputPanel::MovePost() {
    // Places the post between the two sides by their share of the power. With 300 against 100 the
    // share is 0.75, and a postRange from 0.2 to 0.8 puts the post at 0.65. If both are 0 it
    // stands in the middle of the range, which also avoids dividing by zero. Without an enemy our
    // background takes the full width.
    const auto ours = static_cast<float>(troops->RealPower()),
               theirs = static_cast<float>(favoredEnemyTroops->RealPower());
    const float share = ours + theirs > 0 ? ours / (ours + theirs) : 0.5f;
    const float at = enemy->IsActive() ? postRange.x + (postRange.y - postRange.x) * share : 1;
    // Anchors are fractions of the parent's width, so with an offset and a width of 0 a part fills
    // exactly the space between them. The post has both anchors at one point and would vanish
    // without its own width, which is therefore passed in.
    const auto stretch = [](SceneObject& part, float from, float to, float width = 0) {
        RectTransform& rect = *part.Rect();
        rect.anchorMin.x = from;
        rect.anchorMax.x = to;
        rect.pivot.x = 0.5f;
        rect.anchoredPosition.x = 0;
        rect.sizeDelta.x = width;
    };
    stretch(*oursBackground, 0, at);
    stretch(*theirsBackground, at, 1);
    stretch(*post, at, at, post->Rect()->sizeDelta.x);
    post->SetActive(enemy->IsActive());
}

// For callers that refresh the whole screen themselves afterwards, as Select does; it updates only
// this panel.
void RaidTroopsInputPanel::SetAmountWithoutNotify(int amount) {
    troops->SetAmount(amount);
    UpdateView();
    ShowCost();
}
void RaidTroopsInputPanel::SetAmountWithNotify(int amount) {
    troops->SetAmount(amount);
    // Total power, prediction and price depend on all three kinds, so the change is announced
    // beyond this panel.
    SendHierarchy(*this, RaidArmyChanged{});
    ShowCost();
}

void RaidTroopsInputPanel::ShowCost() {
    const IResourceSkin* oil = Skin(ToResource(SupplyId::Oil));
    costText->SetText(Format("{0} {1}", UIHelper::FormatNumber(troops->StartRaidPrice()), oil ? oil->Name() : ""));
    costText->Owner().SetActive(true);
    // Drops the timer of the previous change, or quick clicks would hide the label too early. With
    // a costShowTime of 2 and changes at 0 and 1.5, it disappears at 3.5. Tying it to showing ends
    // the timer when the panel closes.
    costShowing.Renew();
    costShowing.EndWith(showing);
    After(costShowTime).Subscribe(costShowing, [this] { costText->Owner().SetActive(false); });
}

void RaidTroopsInputPanel::UpdateView() {
    // The screen updates all its panels at once, perhaps before this one has been shown.
    if (!troops) return;
    const RaidsUiConfig& config = RaidsUiConfig::Get();
    // A notifying set would come back through the slider's handler and announce the amount again.
    slider->SetSilently(static_cast<float>(troops->GetAmount()));
    currentText->SetText(UIHelper::FormatNumber(troops->GetAmount()));
    powerText->SetText(BigNumber(troops->RealPower()).ToString());
    powerText->color = config.GetTroopsPowerColor(troops->Modifier());
    modifierPanel->Show(troops.Get());
    ShowCrowd(others, type, troops->GetAmount(), true);
    MovePost();
    targetPowerText->SetText(BigNumber(favoredEnemyTroops->RealPower()).ToString());
    targetPowerText->color = config.GetTroopsPowerColor(favoredEnemyTroops->Modifier());
    // The enemy's modifier is worth showing only if heroes act on troops that are really there.
    if (favoredEnemyTroops->HeroModifiers().empty() || !enemy->IsActive())
        targetModifierPanel->Hide(TransitionMode::Inner3);
    else targetModifierPanel->Show(favoredEnemyTroops.Get());
}

void RaidTroopsInputPanel::Describe(Fields& fields) {
    FIELD(others, Between(2, 2));
    FIELD(enemyOthers, Between(2, 2));
    FIELDS(nameText, post, oursBackground, theirsBackground, postRange, readyButton);
    FIELDS(playerMiniPanel, powerText, modifierPanel, enemy, enemyMiniPanel, targetAmountText, targetPowerText,
           targetModifierPanel, minus, currentText, slider, maxText, plus, costText, costShowTime);
}

// ---- gathering an army ----

void RaidArmyScreen::OnShow(RaidInstance& shown) {
    // Holds a share of the raid for as long as the screen is open; OnHide lets go of it.
    raid = shown.shared_from_this();
    if (raid->Status() != RaidStatus::Available) {
        // The closing waits a frame, so that the screen is not hidden in the middle of its own
        // OnShow.
        AfterFrames(1).Subscribe(showing, [this] { Hide(); });
        return;
    }
    // The three hero panels share this value, so they can agree on one of them. -1 fits none of
    // their indexes 0 to 2.
    const auto picked = std::make_shared<Property<int>>(-1);
    for (size_t i = 0; i < heroes.size(); ++i) {
        const int index = static_cast<int>(i);
        const auto suggested = raid->SuggestedHeroes(index, false);
        // The first suggestion goes into the raid before the panel is shown, so that the panel
        // opens with it. Without suggestions the place stays as it is.
        if (!suggested.empty()) raid->SetHero(index, suggested[0]);
        heroes[i]->heroIndex = index;
        heroes[i]->picked = picked;
        heroes[i]->Show(raid);
    }
    for (size_t i = 0; i < troops.size(); ++i) {
        // OnShow of the panel reads type, so it has to be set first. Select addresses the panels
        // by the same index, which is why its amounts must follow the order of AllTroopsTypes.
        troops[i]->type = AllTroopsTypes[i];
        troops[i]->Show(raid);
    }
    quickSelectButton->Clicks().Subscribe(showing, [this] {
        Select({AvailableTroops(TroopsType::Moto), AvailableTroops(TroopsType::Cars),
                AvailableTroops(TroopsType::Trucks)});
    });
    // Empty braces fill the array with zeros, so no troops remain chosen.
    withdrawAllButton->Clicks().Subscribe(showing, [this] { Select({}); });
    raid->StatusChanges().Subscribe(showing, [this] {
        if (HasGone(*raid)) Hide();
        else UpdateState();
    });
    // Oil changes what the player can afford but not the army, so updating the line of losses is
    // enough. A price without a store has nothing to follow.
    if (const ICurrencyData* oil = raid->StartPrice().Store())
        oil->Amount().Changes().Subscribe(showing, [this] { UpdateLosses(*raid); });
    UpdateState();
}

void RaidArmyScreen::OnHide() {
    // Heroes are freed only if the raid did not start; one that is under way keeps them.
    if (raid && raid->Status() == RaidStatus::Available) raid->ResetHeroes();
    raid = nullptr;
    startButton->Hide();
    for (const auto& panel : heroes) panel->Hide(TransitionMode::Inner3);
    for (const auto& panel : troops) panel->Hide(TransitionMode::Inner3);
}

void RaidArmyScreen::Select(const std::array<int, 3>& amounts) {
    // Changes all amounts first and refreshes the screen once, instead of once for each kind.
    for (size_t i = 0; i < troops.size(); ++i) troops[i]->SetAmountWithoutNotify(amounts[i]);
    UpdateState();
}

void RaidArmyScreen::UpdateState() {
    // A late change may still arrive after OnHide has cleared the raid.
    if (!raid) return;
    for (const auto& panel : troops) panel->UpdateView();
    const int player = raid->PlayerPower(), enemy = raid->EnemyArmy().RealPower();
    playerPower->SetText(PowerText(player));
    enemyPower->SetText(PowerText(enemy));
    // Equal power counts for the player: 500 against 500 gives skin 1.
    lossesSkin->ActivateSkin(player >= enemy ? 1 : 0);
    // The two buttons take turns: choosing all is offered for an empty army, taking back once it
    // has some power.
    quickSelectButton->Owner().SetActive(player == 0);
    withdrawAllButton->Owner().SetActive(player > 0);
    // Both callbacks use raid without a check when they run; OnHide hides the button along with
    // clearing it.
    PriceInfo price = PriceOf(*raid, [this] { StartRaid(*raid); });
    startButton->Show(price.WithGain([this] { return Brings(*raid); }));
    // Comes after the button is shown, as it sets whether that button is blocked.
    UpdateLosses(*raid);
}

void RaidArmyScreen::UpdateLosses(const RaidInstance& shown) {
    const RaidsUiConfig& config = RaidsUiConfig::Get();
    const bool isReady = shown.AreHeroesAssigned() && shown.IsTroopsAssigned();
    startButton->SetBlocked(!isReady);
    // A missing hero is named before missing troops, so the player sees one reason at a time.
    if (!shown.AreHeroesAssigned()) config.DisplayNoHero(*losses);
    else if (!isReady) config.DisplayNoTroops(*losses);
    else ShowPrediction(shown);
    // Appended to what ShowPrediction has just written. Since that text is set anew each time, the
    // price lines do not pile up.
    if (isReady) losses->SetText(losses->Text() + LineOfTroopsPrice(shown.StartPrice()));
}

void RaidArmyScreen::Describe(Fields& fields) {
    FIELD(heroes, Between(3, 3));
    FIELD(troops, Between(3, 3));
    FIELDS(playerPower, losses, enemyPower, lossesSkin, quickSelectButton, withdrawAllButton, startButton);
}

// ---- against a camp ----

void RaidScreen::OnShow(RaidInstance& raid) {
    RaidArmyScreen::OnShow(raid);
    equalizeButton->Clicks().Subscribe(showing, [this, &raid] { Select(raid.RecommendedTroops()); });
    durationText->SetText(TwoSectionsTime(raid.Duration(), false));
    placeText->SetText(raid.View().title.Localize());
    place.LoadImmediate(raid.View().picture);
}
void RaidScreen::UpdateState() {
    RaidArmyScreen::UpdateState();
    // The base returns early without a raid, so the same check is needed here.
    if (raid) ShowArmy(*raid);
}

// Shows how much of the army will be lost. Who it will be is up to chance.
void RaidScreen::ShowArmy(const RaidInstance& shown) {
    // Shares a row of pictures among the kinds by power, then colours part of each kind as lost.
    // With powers 600, 300 and 100 and 10 places, the kinds end at 6, 9 and 10. If 500 power is
    // lost, half of each kind is gone: 3 of 6, 1 of 3 and 0 of 1 pictures get the lost colour.
    const RaidPrediction prediction = shown.GetPrediction();
    cupSkin->ActivateSkin(prediction.status == RaidStatus::Victory ? 1 : 0);
    float power = 0;
    size_t units = 0;
    for (TroopsType type : AllTroopsTypes) {
        const RaidArmyTroops& troops = shown.PlayerArmy().GetTroops(type);
        power += static_cast<float>(troops.RealPower());
        units += static_cast<size_t>(troops.GetAmount());
    }
    // A small army gets no more pictures than it has troops: 4 troops fill 4 places even if the
    // row has 10.
    const auto places = static_cast<float>(std::min(units, army.size()));
    const float lost = power > 0 ? prediction.playerLoseTroopsPower / power : 0;
    size_t next = 0;
    float until = 0;
    for (TroopsType type : AllTroopsTypes) {
        const float share = power > 0 ? static_cast<float>(shown.PlayerArmy().GetTroops(type).RealPower()) / power : 0;
        const auto first = static_cast<float>(next);
        // The sum is rounded, not each share, so errors don't add up. Three equal shares of 10
        // places end at 3, 7 and 10, where rounding each alone would give only 9.
        until += share * places;
        const auto last = std::min(static_cast<size_t>(RoundToInt(until)), army.size());
        const float gone = lost * (static_cast<float>(last) - first);
        for (; next < last; ++next) {
            // The middle of a picture decides: with 1.5 gone, the first at 0.5 is lost and the
            // second at 1.5 is not.
            army[next].loadedColor = static_cast<float>(next) - first + 0.5f < gone ? lostColor : Color::White();
            army[next].LoadImmediate(RaidsUiConfig::Get().GetTroopsIcon(type, true));
        }
    }
    // Empties the rest of the row, which may still show a larger army from the last update.
    for (; next < army.size(); ++next) army[next].Load(nullptr);
}

void RaidScreen::ShowPrediction(const RaidInstance& raid) {
    // Uses the overload that shows a word for how heavy the losses are, not a number.
    RaidsUiConfig::Get().DisplayLosses(*losses, raid.GetPrediction().losses);
}
void RaidScreen::StartRaid(RaidInstance& raid) {
    // The start comes before Hide, because OnHide resets the heroes of a raid that is still
    // available. If it fails, the screen stays open with all choices kept.
    if (raid.TryStartRaid()) Hide();
}
void RaidScreen::Describe(Fields& fields) {
    RaidArmyScreen::Describe(fields);
    FIELDS(equalizeButton, durationText, placeText, place, army, lostColor, cup, cupSkin);
}

// ---- with the clan ----

void ClanRaidScreen::ShowPrediction(const RaidInstance& raid) {
    // Shows the power that the army brings in place of a prediction of losses.
    losses->SetText(noLossesText.Localize({Tokens::Amount(UIHelper::FormatNumber(raid.PlayerPower()))}));
    losses->color = noLosesTextColor;
}
Gain ClanRaidScreen::Brings(const RaidInstance& raid) const { return ClanRaidController::Get()->Brings(raid); }
void ClanRaidScreen::StartRaid(RaidInstance& raid) {
    if (ClanRaidController::Get()->TrySendOnRaid(raid)) Hide();
}
void ClanRaidScreen::Describe(Fields& fields) {
    RaidArmyScreen::Describe(fields);
    FIELDS(noLossesText, noLosesTextColor);
}

// ---- one camp ----

void OpenRaid(const std::shared_ptr<RaidInstance>& raid) {
    switch (raid->Status()) {
        case RaidStatus::Available:
        case RaidStatus::InProgress:
            return UiManager::Get().ShowUiElement(UiElementInfo::Of<RaidPreview>(), raid, {.force = true});
        case RaidStatus::Victory:
        case RaidStatus::Defeat:
            return UiManager::Get().ShowUiElement(UiElementInfo::Of<RaidClaim>(), raid, {.force = true});
        // An expired raid opens nothing.
        default: break;
    }
}

void RaidPreview::OnShow(RaidInstance& raid) {
    titleText->SetText(raid.View().title.Localize());
    descriptionText->SetText(raid.View().description.Localize());
    picture.LoadImmediate(raid.View().picture);
    enemyMoto->Show(&raid.EnemyArmy().GetTroops(TroopsType::Moto));
    enemyCars->Show(&raid.EnemyArmy().GetTroops(TroopsType::Cars));
    enemyTrucks->Show(&raid.EnemyArmy().GetTroops(TroopsType::Trucks));
    rewards->ShowAll(raid.RewardInfos());
    // The handler keeps its own share of the raid to hand on to the next screen.
    startButton->Clicks().Subscribe(showing, [this, kept = raid.shared_from_this()] {
        UiManager::Get().ShowUiElement(UiElementInfo::Of<RaidScreen>(), kept, {.force = true});
        Hide();
    });
    raid.StatusChanges().Subscribe(showing, [this, &raid] {
        if (HasGone(raid)) Hide();
        else UpdateState(raid);
    });
    UpdateState(raid);
}

void RaidPreview::UpdateState(RaidInstance& raid) {
    // Ends whatever the previous status started: the bar, the ticking price or a pending hide. The
    // new scope still ends with the showing.
    progress.Renew();
    progress.EndWith(showing);
    // No real price is -1, so the next ShowSpeedUp surely builds the button.
    speedUpPrice = -1;
    const bool isRunning = raid.Status() == RaidStatus::InProgress;
    // A raid that is over has no place in the preview. The hide is delayed by a frame, as this may
    // run inside OnShow.
    if (!isRunning && raid.Status() != RaidStatus::Available) {
        AfterFrames(1).Subscribe(progress, [this] { Hide(); });
        return;
    }
    startButton->Owner().SetActive(!isRunning);
    progressBar->Owner().SetActive(isRunning);
    if (!isRunning) {
        speedUpButton->Hide(TransitionMode::Inner3);
        supportRequestPanel->Hide(TransitionMode::Inner3);
        return;
    }
    const auto timer = raid.FinishTimer();
    progressBar->Follow(progress, [timer] { return timer->Progress(); });
    progressTimer->Follow(progress, [&raid] { return raid.FinishTimer(); });
    supportRequestPanel->Show(SupportFor(raid));
    // The price is asked for again and again while the raid runs; renewing progress stops it.
    NowAndEvery(1).Subscribe(progress, [this, &raid] { ShowSpeedUp(raid); });
}

void RaidPreview::ShowSpeedUp(RaidInstance& raid) {
    const SingleCurrencyInstance price = raid.SpeedUpCost();
    // Leaves the button alone while the price is the same, instead of building it anew at each
    // tick.
    if (price.amount == speedUpPrice) return;
    speedUpPrice = price.amount;
    speedUpButton->Show(PriceInfo(
        price,
        [kept = raid.shared_from_this()] {
            // A speed-up may succeed without ending the raid, so the result opens only if the
            // status has moved past InProgress. This relies on the order of the enum. The kept
            // share lets the callback outlive the preview.
            if (kept->TrySpeedUp() && kept->Status() > RaidStatus::InProgress) OpenRaid(kept);
        },
        PaidByController));
}

void RaidPreview::Describe(Fields& fields) {
    FIELDS(titleText, picture, descriptionText, enemyMoto, enemyCars, enemyTrucks, rewards, progressBar, progressTimer,
           supportRequestPanel, speedUpButton, startButton);
}

static BigNumber RoomForOil(const RaidInstance& raid) {
    const auto* tank = ISupplyReceiver::GetAtHome(SupplyId::Oil);
    // Without a tank there is no room at all, so the whole reward counts as too much.
    return tank ? WholePieces(tank->Store().CanBeAdded(raid.OilReward())) : BigNumber::Zero;
}

void RaidClaim::OnShow(RaidInstance& shown) {
    raid = shown.shared_from_this();
    const bool isWon = raid->Status() == RaidStatus::Victory;
    skinSwitcher->ActivateSkin(isWon ? 0 : 1);
    moto->Show(&raid->PlayerArmy().GetTroops(TroopsType::Moto));
    cars->Show(&raid->PlayerArmy().GetTroops(TroopsType::Cars));
    trucks->Show(&raid->PlayerArmy().GetTroops(TroopsType::Trucks));
    const RaidArmy& army = raid->PlayerArmy();
    // Kinds that were not sent have no losses and don't stand in the way of the happier title.
    const bool areAllBack = std::ranges::all_of(
        army.AllTroops(), [&army](const auto& troops) { return army.GetLosses(troops->troopsType) == 0; });
    lossesTitle->SetText(LocalizableText{areAllBack ? "{raids.allBack}" : "{raids.lost}"}.Localize());
    if (isWon) rewards->ShowAll(raid->RewardInfos());
    else rewards->Hide(TransitionMode::Inner3);
    const BigNumber room = RoomForOil(*raid);
    // Tells the room only when a won reward does not fit: with room for 30 and a reward of 50 it
    // names 30. Otherwise the text is cleared.
    roomText->SetText(isWon && room < raid->OilReward() ? roomLeft.Localize({Tokens::Amount(room.ToString())}) : "");
    claimButton->label->SetText(LocalizableText{isWon ? "{ui.claim}" : "{raids.home}"}.Localize());
    claimButton->Clicks().Subscribe(showing, [this] {
        if (!raid->WouldSpillOil()) return Claim();
        // The question may still be open when this window is gone, so the handle is checked before
        // use.
        const auto claim = [self = Handle(this)] {
            if (self) self->Claim();
        };
        // Names the surplus, 20 for a reward of 50 with room for 30. The room is worked out again
        // here, as the tank may have changed since the window opened.
        spillQuestion.Show(claim, {}, {Tokens::Amount((raid->OilReward() - RoomForOil(*raid)).ToString())});
    });
}
void RaidClaim::Claim() {
    // Takes the raid out before Hide, because OnHide claims whatever is still there. A second call
    // finds null and claims nothing.
    const auto claimed = std::exchange(raid, nullptr);
    Hide();
    if (claimed) claimed->Claim();
}
void RaidClaim::OnHide() {
    // Closing the window without the button claims too, unless oil would be spilled. Then the raid
    // stays unclaimed, and OpenRaid can show it again.
    const auto left = std::exchange(raid, nullptr);
    if (left && !left->WouldSpillOil()) left->Claim();
}
void RaidClaim::Describe(Fields& fields) {
    FIELDS(titleText, skinSwitcher, lossesTitle, moto, cars, trucks, rewardsTitle, rewards, roomText, roomLeft,
           spillQuestion, claimButton);
}

void RegisterRaidScreens(Types& types) {
    // One call registers the parts and the bar and troops screens as well, so the caller needs no
    // other for them.
    RegisterRaidParts(types);
    RegisterBarScreens(types);
    RegisterBarInCity(types);
    RegisterTroopsScreens(types);
    types.Add<RaidHeroPickSheet>();
    types.Add<RaidScreen>();
    types.Add<ClanRaidScreen>();
    types.Add<RaidPreview>();
    types.Add<RaidClaim>();
    types.Add<RaidsTierInfoPopup>();
}

}  // namespace dawn
