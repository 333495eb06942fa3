#include "game/screens/events/ChanceScreens.h"

#include "engine/frame/Frame.h"
#include "framework/localization/Tokens.h"
#include "framework/ui/UIHelper.h"
#include "game/events/EventSkills.h"

namespace dawn {

// ---- the bet ----

void ChipMechanicModifierButton::OnShow() {
    auto* game = ServicesRegistry::Get<IChipMechanic>();
    if (!game) return;
    text->SetText(UIHelper::FormatMultiplierFloat(game->ModifierCost(), "0"));
    game->Modified().Subscribe(showing, [this](bool isRaised) { skin->ActivateSkin(isRaised ? 1 : 0); });
    button->Clicks().Subscribe(showing, [game] { game->Modified() = !game->Modified(); });
}

void ChipMechanicModifierButton::Describe(Fields& fields) {
    fields.Add("button", button);
    fields.Add("text", text);
    fields.Add("skin", skin);
}

// ---- any of them ----

void ChanceScreen::OnShow() {
    auto* game = ServicesRegistry::Get<IChipMechanic>();
    if (!game) return Hide();
    modifierButton->Show();
    skipButton->Owner().SetActive(false);
    skipButton->Clicks().Subscribe(showing, [this] { Finish(); });
    game->Modified().Subscribe(showing, [this] { UpdateCost(); });
    resultText->SetText("");
}

void ChanceScreen::OnHide() {
    playing.Renew();
    step = steps = 0;
    modifierButton->Hide();
    priceButton->SetBlocked(false);
    priceButton->Hide();
    if (auto* game = ServicesRegistry::Get<IChipMechanic>()) game->Modified() = false;
}

void ChanceScreen::UpdateCost() {
    const auto* game = ServicesRegistry::Get<IChipMechanic>();
    priceButton->Show(PriceInfo(SingleCurrencyInstance(game->Currency(), game->ChipCost()), [this] { Roll(); })
                          .WithSpendContext(CurrencySpendContext::EventGambling(Event()))
                          .WithHelp());
}

void ChanceScreen::Roll() {
    steps = Begin();
    step = 0;
    resultText->SetText("");
    dealSound.Play();
    priceButton->SetBlocked(true);
    modifierButton->button->SetInteractable(false);
    skipButton->Owner().SetActive(true);
    playing.Renew();
    Frame::Get().Every(playing, stepTime, [this] { Step(); }, TimeKind::Unscaled);
}

void ChanceScreen::Step() {
    if (step < steps) ShowStep(step++);
    if (step < steps) return;
    playing.Renew();
    priceButton->SetBlocked(false);
    modifierButton->button->SetInteractable(true);
    skipButton->Owner().SetActive(false);
}

void ChanceScreen::Finish() {
    while (step < steps) Step();
}

void ChanceScreen::ShowResult(const SingleCurrencyInstance* reward) {
    if (!reward) return resultText->SetText(LocalizableText{"{event.nothing}"}.Localize());
    winSound.Play();
    const ResourceSkin* skin = Skin(reward->type);
    resultText->SetText(UIHelper::FormatNumberDelta(reward->amount) + " " + (skin ? skin->Name() : ""));
    Message::Publish(RewardsClaimedMessage(&resultText->Owner(), {ClaimedSkinOf(*reward)}));
}

void ChanceScreen::Describe(Fields& fields) {
    fields.Add("resultText", resultText);
    fields.Add("modifierButton", modifierButton);
    fields.Add("priceButton", priceButton);
    fields.Add("skipButton", skipButton);
    fields.Add("dealSound", dealSound);
    fields.Add("winSound", winSound);
}

// ---- cards ----

void BlackjackCardView::OnShow(const BlackjackCardFace& face) {
    icon.LoadImmediate(face.icon);
    skin->ActivateSkin(face.isWinning ? 2 : face.isOpen ? 1 : 0);
}

void BlackjackCardView::Describe(Fields& fields) {
    fields.Add("icon", icon);
    fields.Add("skin", skin);
}

void BlackjackTipPanel::OnShow(int combination) {
    const auto* game = ServicesRegistry::Get<EventBlackjackController>();
    if (!game) return;
    const BlackjackCombinationInfo& info = game->Combinations().at(static_cast<size_t>(combination));
    icon.LoadImmediate(game->GetSuitIcon(info.requiredSuits.front()));
    count->SetText("×3");
    reward->Show(std::make_shared<CurrencyRewardInfo>(info.reward));
}

void BlackjackTipPanel::Describe(Fields& fields) {
    fields.Add("icon", icon);
    fields.Add("count", count);
    fields.Add("reward", reward);
}

void EventBlackjackScreen::OnShow() {
    ChanceScreen::OnShow();
    const auto* game = ServicesRegistry::Get<EventBlackjackController>();
    if (!game) return;
    std::vector<int> full;
    for (size_t i = 0; i < game->Combinations().size(); ++i) {
        if (game->Combinations()[i].IsFullCombination()) full.push_back(static_cast<int>(i));
    }
    tips->ShowAll(full);
    ShowCards(0, false);
}

int EventBlackjackScreen::Begin() {
    hand = ServicesRegistry::Get<EventBlackjackController>()->Play();
    ShowCards(0, false);
    return EventBlackjackController::MaxSlots + 1;
}

void EventBlackjackScreen::ShowStep(int step) {
    const bool isOver = step == EventBlackjackController::MaxSlots;
    ShowCards(step + 1, isOver);
    if (isOver) ShowResult(hand.combination ? &hand.reward : nullptr);
}

void EventBlackjackScreen::ShowCards(int open, bool isOver) {
    std::vector<CardSuit> wanted = isOver && hand.combination ? hand.combination->requiredSuits : std::vector<CardSuit>();
    std::vector<BlackjackCardFace> faces;
    for (int i = 0; i < EventBlackjackController::MaxSlots; ++i) {
        if (i >= open || i >= static_cast<int>(hand.cards.size())) {
            faces.push_back({SpriteSource(), false});
            continue;
        }
        const BlackjackCardInfo& card = *hand.cards[static_cast<size_t>(i)];
        auto found = std::ranges::find(wanted, card.suit);
        const bool standsIn = found == wanted.end() && hand.hasJoker && card.suit == CardSuit::Joker;
        const bool wins = found != wanted.end() || (isOver && standsIn);
        if (found != wanted.end()) wanted.erase(found);
        faces.push_back({card.suitIcon, true, wins});
    }
    cards->ShowAll(faces);
}

void EventBlackjackScreen::Describe(Fields& fields) {
    fields.Add("tips", tips);
    fields.Add("cards", cards);
    ChanceScreen::Describe(fields);
}

// ---- the cylinder ----

void RouletteRewardPanel::OnShow(const RouletteChamber& chamber) {
    reward->Show(chamber.reward);
    skin->ActivateSkin(chamber.isShot ? 2 : chamber.isAimedAt ? 1 : 0);
}

void RouletteRewardPanel::Describe(Fields& fields) {
    fields.Add("reward", reward);
    fields.Add("skin", skin);
}

void EventRouletteScreen::OnShow() {
    stepTime = 0.12f;
    ChanceScreen::OnShow();
    const auto* game = ServicesRegistry::Get<EventRouletteController>();
    if (!game) return;
    const auto* skills = ServicesRegistry::Get<IEventSkillController>();
    luckText->SetText(LocalizableText{"{event.luck}"}.Localize({Tokens::Amount(UIHelper::AsIntPercent(ToInt(std::nearbyint(skills ? skills->LuckyChance() : 0))))}));
    round = {.cylinder = game->GenerateRewardsPool()};
    ShowCylinder(-1, 0);
}

int EventRouletteScreen::Begin() {
    round = ServicesRegistry::Get<EventRouletteController>()->Play();
    ShowCylinder(-1, 0);
    return RollOfFirst() + (round.second ? static_cast<int>(round.cylinder.size()) + 1 + round.second->chamber : 0);
}

// Twice around, and on to the chamber that fires.
int EventRouletteScreen::RollOfFirst() const { return static_cast<int>(round.cylinder.size()) * 2 + round.first.chamber + 1; }

void EventRouletteScreen::ShowStep(int step) {
    const int chambers = static_cast<int>(round.cylinder.size()), first = RollOfFirst();
    if (step + 1 == first) {
        ShowCylinder(round.first.chamber, 1);
        return ShowResult(&round.first.reward);
    }
    if (step < first) return ShowCylinder(step % chambers, 0);
    const int second = step - first;
    const bool isLast = round.second && second == chambers + round.second->chamber;
    ShowCylinder(second % chambers, isLast ? 2 : 1);
    if (isLast) ShowResult(&round.second->reward);
}

void EventRouletteScreen::ShowCylinder(int aimedAt, int shots) {
    std::vector<RouletteChamber> chambers;
    for (size_t i = 0; i < round.cylinder.size(); ++i) {
        const int index = static_cast<int>(i);
        const bool isShot = (shots > 0 && index == round.first.chamber) || (shots > 1 && index == round.second->chamber);
        chambers.push_back({std::make_shared<CurrencyRewardInfo>(round.cylinder[i].currency), index == aimedAt, isShot});
    }
    cylinder->ShowAll(chambers);
}

void EventRouletteScreen::Describe(Fields& fields) {
    fields.Add("cylinder", cylinder);
    fields.Add("luckText", luckText);
    ChanceScreen::Describe(fields);
}

}  // namespace dawn
