/*
 * Turns the state of a raid army into icons, numbers, colours and words. A screen hands a
 * RaidArmyTroops to a panel, which reads amount, level, power or losses at that moment and passes
 * a smaller context to the mini panel inside it. Colours and pictures come from the one
 * RaidsUiConfig asset, asked for anew at each showing. The troops panels subscribe to nothing, so
 * whoever changes an army has to show them again; only PlayerTroopsIndicator listens for changes
 * itself. The price helpers at the end serve the screens where troops are paid for.
 */
#include "game/screens/raids/RaidParts.h"

#include <algorithm>

#include "engine/content/Assets.h"
#include "framework/core/TextFormatter.h"
#include "framework/localization/Tokens.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/values/UIHelper.h"
#include "game/modules/WhatIsLeft.h"
#include "game/raids/RaidSkill.h"
#include "game/resources/WhatIsMissing.h"

namespace dawn {

// ---- the common look ----

const RaidsUiConfig& RaidsUiConfig::Get() {
    const auto* config = Assets::Get().FindUnique<RaidsUiConfig>();
    // Throwing here lets callers use the reference without a null check.
    if (!config) throw InvalidOperation("there is no RaidsUiConfig");
    return *config;
}

Color RaidsUiConfig::GetTroopsPowerColor(TroopsModifier modifier) const {
    switch (modifier) {
        case TroopsModifier::None: return regularTroopsColor;
        case TroopsModifier::Strengthen: return strongTroopsColor;
        case TroopsModifier::Weaken: return weakTroopsColor;
    }
    throw ArgumentOutOfRange("troopsModifier");
}
const SpriteSource& RaidsUiConfig::GetTroopsIcon(TroopsType type, bool isPlayer) const {
    // The order of each list must match ToIndex. A list that is too short makes at() throw.
    return (isPlayer ? troopsPlayer : troopsEnemy).at(static_cast<size_t>(RaidsExtensions::ToIndex(type)));
}
const SpriteSource& RaidsUiConfig::GetTroopsBg(TroopsType type) const {
    return troopsBg.at(static_cast<size_t>(RaidsExtensions::ToIndex(type)));
}
const ResourceSkin* RaidsUiConfig::GetStatSkin(TroopsStatType type) const {
    // Null means that this stat has no skin, so callers have to check.
    const auto* skin = stats.Find(type);
    return skin ? skin->Get() : nullptr;
}

void RaidsUiConfig::SetupLevelIcon(Image& image, int level) const {
    // Level 2 is the first with an icon. With 5 icons and 3 colours, level 8 gives step 6, so icon
    // 1 in colour 1. Level 20 gives step 18, so icon 3, and colour 18 / 5 = 3 is cut to 2, the
    // last one.
    const int step = level - 2, icons = static_cast<int>(levelIcons.size()),
              tiers = static_cast<int>(levelTierColors.size());
    // Empty lists must be caught here: step % icons would divide by zero, and tiers - 1 would give
    // the index -1.
    const bool isShown = step >= 0 && icons > 0 && tiers > 0;
    image.sprite = isShown ? levelIcons[static_cast<size_t>(step % icons)] : nullptr;
    image.color =
        isShown ? levelTierColors[static_cast<size_t>(std::min(step / icons, tiers - 1))] : Color::White().WithAlpha(0);
}

static void Display(Label& text, const std::string& words, Color color) {
    text.SetText(words);
    text.color = color;
}
void RaidsUiConfig::DisplayLosses(Label& text, int losses) const {
    // Expects losses as a positive count and puts the minus in front itself. Anything below 1
    // becomes a plain 0 in its own colour.
    Display(text, losses < 1 ? "0" : "-" + UIHelper::FormatNumber(losses), losses < 1 ? noLossesColor : lossesColor);
}
void RaidsUiConfig::DisplayLosses(Label& text, Losses losses) const {
    const LossesLook* look = losses == Losses::Heavy    ? &heavyLosses
                             : losses == Losses::Medium ? &mediumLosses
                             : losses == Losses::Light  ? &lightLosses
                                                        : throw ArgumentOutOfRange("losses");
    Display(text, look->text.Localize(), look->color);
}
// This and the next method borrow the colour of heavy losses, so changing that colour in the asset
// changes these warnings too.
void RaidsUiConfig::DisplayNoHero(Label& text) const { Display(text, noHero.Localize(), heavyLosses.color); }
void RaidsUiConfig::DisplayNoTroops(Label& text) const { Display(text, noTroops.Localize(), heavyLosses.color); }

void RaidsUiConfig::LossesLook::Describe(Fields& fields) { FIELDS(text, color); }
void RaidsUiConfig::Describe(Fields& fields) {
    FIELDS(regularTroopsColor, strongTroopsColor, weakTroopsColor, lossesColor, noLossesColor, noHero, noTroops);
    // Three entries in each list, one for each kind of troops, as the getters index them without a
    // fallback.
    FIELD(troopsPlayer, Between(3, 3));
    FIELD(troopsEnemy, Between(3, 3));
    FIELD(troopsBg, Between(3, 3));
    FIELDS(lightLosses, mediumLosses, heavyLosses, levelIcons, levelTierColors, stats, bubbleTitle, bubblePowerText,
           bubbleFormationEffectText, bubbleHeroEffectText);
}

// ---- troops ----

TroopsMiniPanelContext TroopsMiniPanelContext::Player(TroopsType type) {
    // Needs an existing RaidMechanic. A kind without production counts as level 1, which shows no
    // level icon.
    const TroopsProduction* production = RaidMechanic::Get()->GetProduction(type);
    return {type, production ? production->Level() : 1, true};
}

void TroopsMiniPanel::OnShow(const TroopsMiniPanelContext& context) {
    icon.LoadImmediate(RaidsUiConfig::Get().GetTroopsIcon(context.Type, context.isPlayer));
    // On the road an empty source is loaded in place of the background.
    iconBackground.LoadImmediate(isOnRoad ? SpriteSource() : RaidsUiConfig::Get().GetTroopsBg(context.Type));
    levelIcon->Show(context.Level);
    bubbleInvoker->Show(ResourceBubble(Skin(RaidsExtensions::ToCurrency(context.Type))));
}
void TroopsMiniPanel::Describe(Fields& fields) { FIELDS(icon, iconBackground, isOnRoad, levelIcon, bubbleInvoker); }

static TroopsMiniPanelContext SignOf(const RaidArmyTroops& troops) {
    return {troops.troopsType, troops.TroopsLevel(), troops.IsPlayer()};
}

void RaidTroopsPanel::OnShow(RaidArmyTroops& troops) {
    if (troops.GetAmount() < 1) return Hide(TransitionMode::Inner3);
    icon->Show(SignOf(troops));
    amountText->SetText("×" + BigNumber(troops.GetAmount()).ToString());
    powerText->SetText(BigNumber(troops.RealPower()).ToString());
}
void RaidTroopsPanel::Describe(Fields& fields) { FIELDS(icon, amountText, powerText); }

void RaidTroopsLossesPanel::OnShow(RaidArmyTroops& troops) {
    // The test is on the amount, not on the losses: troops that lost nobody stay visible and show
    // 0.
    if (troops.GetAmount() < 1) return Hide(TransitionMode::Inner3);
    icon->Show(SignOf(troops));
    RaidsUiConfig::Get().DisplayLosses(*lossesText, troops.GetLosses());
}
void RaidTroopsLossesPanel::Describe(Fields& fields) { FIELDS(icon, lossesText); }

Stream<Unit> TroopsChanges(const TroopsProduction& production) {
    const ICurrencyData& army = *Data(RaidsExtensions::ToCurrency(production.TroopsType()));
    return Merge(army.Amount().Stream().AsUnit(), production.Level().Changes().AsUnit());
}

void PlayerTroopsIndicator::OnShow() {
    const RaidMechanic* raids = RaidMechanic::Get();
    const TroopsProduction* production = raids && raids->IsActive() ? raids->GetProduction(troopsType) : nullptr;
    // One null covers three cases: no raid mechanic, raids not active yet, or no production of
    // this kind.
    if (!production) return Owner().SetActive(false);
    TroopsChanges(*production).Subscribe(showing, [this, production] {
        // A change may be a new level as well as a new amount, so the icon is shown again together
        // with the power.
        icon->Show(TroopsMiniPanelContext::Player(troopsType));
        powerText->SetText(BigNumber(production->RawPower(AvailableTroops(troopsType))).ToString());
    });
}
void PlayerTroopsIndicator::Describe(Fields& fields) { FIELDS(troopsType, icon, powerText); }

void PlayerArmySuppliesPanel::OnShow() {
    if (!RaidMechanic::Get() || !RaidMechanic::Get()->IsActive()) return Owner().SetActive(false);
    for (const auto& indicator : {moto, cars, trucks}) indicator->Show();
}
void PlayerArmySuppliesPanel::Describe(Fields& fields) { FIELDS(moto, cars, trucks); }

// ---- why they are as strong as they are ----

static std::string Signed(int percent) { return UIHelper::FormatNumber(percent, true) + "%"; }
// Only the amount gets the colour, green for a gain and red for a loss; the words around it keep
// theirs. The callers count 0 as a gain.
static std::string Judged(const LocalizableText& text, const std::string& amount, bool isGain) {
    return text.Localize({Tokens::Amount(amount).Formatted({.color = Color::Hex(isGain ? 0x8BD65C : 0xF8603D)})});
}

void RaidTroopsEffectPanel::OnShow(const TroopsEffect& effect) {
    icon.LoadImmediate(effect.icon);
    iconBackground.LoadImmediate(effect.background);
    modificatorText->SetText(effect.text);
}
void RaidTroopsEffectPanel::Describe(Fields& fields) { FIELDS(icon, iconBackground, modificatorText); }

// Rounding hides float noise: 0.85 gives -15, though the product may be slightly off.
int RaidTroopsModifierBubble::PowerToPercent(float power) { return RoundToInt((power - 1) * 100); }

void RaidTroopsModifierBubble::OnShow(RaidArmyTroops& troops) {
    const RaidsUiConfig& config = RaidsUiConfig::Get();
    titleText->SetText(config.bubbleTitle.Localize());
    // The headline comes from the whole factor. The lines below are worked out one by one and are
    // not summed up to it.
    const int all = PowerToPercent(troops.Factor());
    powerText->SetText(Judged(config.bubblePowerText, Signed(all), all >= 0));
    std::vector<TroopsEffect> lines;
    // The formation line is for the player's troops only; for enemies the bubble lists just the
    // heroes.
    if (troops.IsPlayer()) {
        const int formation = PowerToPercent(troops.FormationModifier());
        lines.push_back({config.GetTroopsIcon(troops.troopsType, true), config.GetTroopsBg(troops.troopsType),
                         Judged(config.bubbleFormationEffectText, Signed(formation), formation >= 0)});
    }
    for (const auto& hero : troops.HeroModifiers()) {
        // The sign is turned round: a skill factor of 0.2 reads as -20%, one of -0.15 as +15%.
        const int effect = RoundToInt(-100 * RaidSkillInfo::Of(*hero)->GetFactor(hero->Level()));
        lines.push_back({hero->Config().head, {}, Judged(config.bubbleHeroEffectText, Signed(effect), effect >= 0)});
    }
    effects->ShowAll(lines);
}
void RaidTroopsModifierBubble::Describe(Fields& fields) { FIELDS(titleText, powerText, effects); }

void RaidTroopsModifierPanel::OnShow(RaidArmyTroops& troops) {
    std::string arrows;  // one for each hero
    // The direction depends on whose troops these are, not on the hero's factor.
    for (size_t i = 0; i < troops.HeroModifiers().size(); ++i) arrows += troops.IsPlayer() ? " ⬆️" : " ⬇️";
    modificatorText->SetText(Signed(RaidTroopsModifierBubble::PowerToPercent(troops.Factor())) + arrows);
    // Troops without any modifier share skin 1 with strengthened ones.
    skin->ActivateSkin(troops.Modifier() == TroopsModifier::Weaken ? 0 : 1);
}
void RaidTroopsModifierPanel::OnPointerClick(PointerEvent&) {
    // Context() belongs to the current showing, so clicks outside of one are dropped.
    if (!IsShowing()) return;
    UiManager::Get().ShowUiElement(UiElementInfo::Of<RaidTroopsModifierBubble>(), Context(),
                                   {.force = true, .align = AlignSettings(*this)});
}
void RaidTroopsModifierPanel::Describe(Fields& fields) { FIELDS(modificatorText, skin); }

// ---- what they cost ----

static std::string FewerCostLess() { return LocalizableText{"{raids.fewerCostLess}"}.Localize(); }

PriceInfo PriceOfTroops(const SingleCurrencyInstance& price, Callback<void()> pay) {
    PriceInfo info(price, std::move(pay), PaidByController);
    // Help is offered only if the tank could hold the price. Beyond that the player is expected to
    // send or train fewer.
    return WhyNeedsLargerStore(price).empty() ? info.WithHelp() : info;  // no store sells more than the tank holds
}

std::string LineOfTroopsPrice(const SingleCurrencyInstance& price) {
    if (price.CanSpend()) return LineOfWhatIsLeft(price);
    // Starts with a line break because callers append it to text that is already in a label.
    return "\n<size=30>" + UIHelper::FormatColor(FewerCostLess(), false) + "</size>";
}

void RegisterRaidParts(Types& types) {
    types.Add<RaidsUiConfig>();
    types.Add<RaidTroopsModifierBubble>();
}

}  // namespace dawn
