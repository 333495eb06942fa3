#include "game/screens/events/ChanceScreens.h"

#include <cmath>

#include "engine/canvas/Layout.h"
#include "engine/frame/Frame.h"
#include "engine/motion/SceneTweens.h"
#include "engine/scene/RectTransform.h"
#include "framework/localization/Tokens.h"
#include "framework/ui/UIHelper.h"
#include "framework/ui/UiManager.h"
#include "game/effects/RewardFlight.h"
#include "game/events/EventSkills.h"
#include "game/quests/QuestsController.h"
#include "game/screens/modules/FocusOnModule.h"

namespace dawn {

// ---- the bet ----

void ChipMechanicModifierButton::OnShow() {
    auto* game = ServicesRegistry::Get<IChipMechanic>();
    if (!game) return;
    text->SetText(UIHelper::FormatMultiplierFloat(modified ? game->ModifierCost() : 1, "0"));
    game->Modified().Subscribe(showing, [this](bool isRaised) { skin->ActivateSkin(isRaised == modified ? 1 : 0); });
    button->Clicks().Subscribe(showing, [this, game] { game->Modified() = modified; });
}

void ChipMechanicModifierButton::Describe(Fields& fields) {
    fields.Add("modified", modified);
    fields.Add("button", button);
    fields.Add("text", text);
    fields.Add("skin", skin);
}

// ---- chips ----

void ChipMechanicQuestsButton::OnShow() {
    QuestsButton::OnShow();
    FlyRewardsTo(showing, ToTargetType(Currency::EventChipResource), Owner());
}

void ChipMechanicQuestsButton::OnTap() {
    const auto* quests = QuestsController::Current();
    const auto ready = quests ? quests->Quests().GetQuest([](const Quest& quest) {
        return quest.State() == QuestState::AwaitingForClaim && quest.Info().reward.HasCurrency(Currency::EventChipResource);
    }) : nullptr;
    if (ready) ready->Claim();
    else QuestsButton::OnTap();
}

void ChipsPanel::OnShow() {
    const ICurrencyData* chips = Data(Currency::EventChipResource);
    if (!chips) return;
    costIcon.LoadImmediate(Icon(Currency::EventChipResource));
    chips->Amount().Subscribe(showing, [this] { Refresh(); });
    questsButton->Show();
    if (const ModuleController* house = ICenter::Current()->FindModule(RefContext::Module_Other_1)) FocusOnModule(showing, *house);
}

void ChipsPanel::Refresh() {
    cost->SetText(Format("{0}/{1}", Data(Currency::EventChipResource)->DisplayedValue(), ServicesRegistry::Get<IChipMechanic>()->ChipCost()));
}

void ChipsPanel::OnHide() {
    questsButton->Hide();
    if (ICenter::Current()) LeaveModule(ICenter::Current()->FindModule(RefContext::Module_Other_1));
}

void ChipsPanel::Describe(Fields& fields) {
    fields.Add("costIcon", costIcon);
    fields.Add("cost", cost);
    fields.Add("questsButton", questsButton);
}

// ---- any of them ----

void ChanceScreen::OnShow() {
    auto* game = ServicesRegistry::Get<IChipMechanic>();
    if (!game) return Hide();
    chipsPanel->Show();
    x1ModifierButton->Show();
    x2ModifierButton->Show();
    skipButton->Owner().SetActive(false);
    skipButton->Clicks().Subscribe(showing, [this] { Finish(); });
    game->Modified().Subscribe(showing, [this] { UpdateCost(); });
    resultText->SetText("");
}

void ChanceScreen::OnHide() {
    playing.Renew();
    step = steps = 0;
    Block(false);
    chipsPanel->Hide();
    x1ModifierButton->Hide();
    x2ModifierButton->Hide();
    priceButton->Hide();
    if (auto* game = ServicesRegistry::Get<IChipMechanic>()) game->Modified() = false;
}

void ChanceScreen::UpdateCost() {
    chipsPanel->Refresh();
    const auto* game = ServicesRegistry::Get<IChipMechanic>();
    priceButton->Show(PriceInfo(SingleCurrencyInstance(game->Currency(), game->ChipCost()), [this] { Roll(); })
                          .WithSpendContext(CurrencySpendContext::EventGambling(Event()))
                          .WithHelp());
}

void ChanceScreen::Block(bool isPlaying) {
    priceButton->SetBlocked(isPlaying);
    x1ModifierButton->button->SetInteractable(!isPlaying);
    x2ModifierButton->button->SetInteractable(!isPlaying);
    skipButton->Owner().SetActive(isPlaying);
}

void ChanceScreen::Roll() {
    steps = Begin();
    step = 0;
    resultText->SetText("");
    dealSound.Play();
    Block(true);
    playing.Renew();
    Frame::Get().Every(playing, stepTime, [this] { Step(); }, TimeKind::Unscaled);
}

void ChanceScreen::Step() {
    if (step < steps) ShowStep(step++);
    if (step < steps) return;
    playing.Renew();
    Block(false);
    OnFinished();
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
    fields.Add("chipsPanel", chipsPanel);
    fields.Add("x1ModifierButton", x1ModifierButton);
    fields.Add("x2ModifierButton", x2ModifierButton);
    fields.Add("priceButton", priceButton);
    fields.Add("skipButton", skipButton);
    fields.Add("dealSound", dealSound);
    fields.Add("winSound", winSound);
}

// ---- cards ----

constexpr float TurnTime = 0.4f;

// It is changed while it is seen from the side.
static void TurnOver(SceneObject& object, Lifetime& life, Callback<void()> change) {
    Sequence turn;
    turn.Append(ScaleTo(&object, {0, 1, 1}, TurnTime / 2));
    turn.AppendCallback(std::move(change));
    turn.Append(ScaleTo(&object, {1, 1, 1}, TurnTime / 2));
    turn.SetTime(TimeKind::Unscaled).Play(life);
}

void BlackjackCardView::OnShow(const BlackjackCardFace& face) {
    turning.Renew();
    Owner().SetLocalScale({1, 1, 1});
    if (std::exchange(isOpen, face.isOpen) == face.isOpen) {
        ShowFace();
        if (face.isWinning) PunchScale(Handle(&Owner()), {0.15f, 0.15f, 0}, TurnTime, 1, 0).SetTime(TimeKind::Unscaled).Play(turning);
        return;
    }
    TurnOver(Owner(), turning, [this] { ShowFace(); });
}

void BlackjackCardView::ShowFace() {
    const auto& face = Context().Get<BlackjackCardFace>();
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
    size_t place = 0;
    for (SpriteLoader* suit : {&first, &second, &third}) {
        suit->LoadImmediate(place < info.requiredSuits.size() ? game->GetSuitIcon(info.requiredSuits[place]) : SpriteSource{{"❔", ""}});
        ++place;
    }
    reward->Show(std::make_shared<CurrencyRewardInfo>(info.reward));
}

void BlackjackTipPanel::Describe(Fields& fields) {
    fields.Add("first", first);
    fields.Add("second", second);
    fields.Add("third", third);
    fields.Add("reward", reward);
}

static std::vector<int> Combinations(bool onlyFull) {
    std::vector<int> all;
    const auto* game = ServicesRegistry::Get<EventBlackjackController>();
    for (size_t i = 0; game && i < game->Combinations().size(); ++i) {
        if (!onlyFull || game->Combinations()[i].IsFullCombination()) all.push_back(static_cast<int>(i));
    }
    return all;
}

void BlackjackRewardTipsPopup::OnShow() { panels->ShowAll(Combinations(false)); }

void EventBlackjackScreen::OnShow() {
    ChanceScreen::OnShow();
    tips->ShowAll(Combinations(true));
    tipsButton->Clicks().Subscribe(showing, [] { UiManager::Get().ShowUiElement(UiElementInfo::Of<BlackjackRewardTipsPopup>(), {}, {.force = true}); });
    ShowCards(0);
}

int EventBlackjackScreen::Begin() {
    hand = ServicesRegistry::Get<EventBlackjackController>()->Play();
    ShowCards(0);
    if (dealer) {
        dealer->Play("Action");
        dealer->Queue("Idle", true);
    }
    return EventBlackjackController::MaxSlots + (hand.hasJoker ? 3 : 1);
}

void EventBlackjackScreen::ShowStep(int step) {
    const int turns = step - EventBlackjackController::MaxSlots;
    const bool isOver = turns == (hand.hasJoker ? 2 : 0);
    const Joker joker = !hand.hasJoker || turns < 0 ? Joker::Itself : turns == 0 ? Joker::Turned : Joker::StandsIn;
    ShowCards(step + 1, joker, isOver);
    if (!isOver) dealSound.Play();
    if (isOver) ShowResult(hand.combination ? &hand.reward : nullptr);
}

void EventBlackjackScreen::ShowCards(int open, Joker joker, bool isOver) {
    const auto other = std::ranges::find_if(hand.cards, [](const BlackjackCardInfo* card) { return card->suit != CardSuit::Joker; });
    const int changed = joker == Joker::Itself || other == hand.cards.end()
                            ? -1
                            : static_cast<int>(std::ranges::find(hand.cards, CardSuit::Joker, &BlackjackCardInfo::suit) - hand.cards.begin());
    std::vector<CardSuit> wanted = isOver && hand.combination ? hand.combination->requiredSuits : std::vector<CardSuit>();
    const auto* event = BaseEventController::Current();
    const BlackjackCardFace back{event ? event->Settings().smallIcon : SpriteSource()};
    std::vector<BlackjackCardFace> faces;
    for (int i = 0; i < EventBlackjackController::MaxSlots; ++i) {
        if (i >= open || i >= static_cast<int>(hand.cards.size()) || (i == changed && joker == Joker::Turned)) {
            faces.push_back(back);
            continue;
        }
        const BlackjackCardInfo& card = *hand.cards[static_cast<size_t>(i)];
        auto found = std::ranges::find(wanted, card.suit);
        const bool standsIn = found == wanted.end() && hand.hasJoker && card.suit == CardSuit::Joker;
        const bool wins = found != wanted.end() || (isOver && standsIn);
        if (found != wanted.end()) wanted.erase(found);
        faces.push_back({i == changed ? (*other)->suitIcon : card.suitIcon, true, wins});
    }
    cards->ShowAll(faces);
}

void EventBlackjackScreen::Describe(Fields& fields) {
    fields.Add("tipsButton", tipsButton);
    fields.Add("tips", tips);
    fields.Add("cards", cards);
    fields.Add("dealer", dealer);
    ChanceScreen::Describe(fields);
}

// ---- the cylinder ----

void RouletteRewardPanel::OnShow(const RouletteChamber& chamber) {
    reward->Show(chamber.reward);
    skin->ActivateSkin(chamber.isShot ? 1 : 0);
}

void RouletteRewardPanel::Describe(Fields& fields) {
    fields.Add("reward", reward);
    fields.Add("skin", skin);
}

void RouletteCylinderPanel::OnShow(const ItemsToShow& shown) {
    PanelsLayout::OnShow(shown);
    Place();
}

void RouletteCylinderPanel::Load(float seconds) {
    spread = 0;
    To([this] { return spread; }, [this](float now) {
        spread = now;
        Place();
    }, 1, seconds).SetEase(Ease::OutQuad).SetTime(TimeKind::Unscaled).Play(loading);
}

void RouletteCylinderPanel::Roll(int chamber, float seconds, float delay) {
    constexpr float Swing = 0.25f, SwingTime = 0.1f;
    rolling.Renew();
    const float count = static_cast<float>(std::max<size_t>(Panels().size(), 1));
    turned = std::fmod(turned, count);
    const float end = turned + std::fmod(static_cast<float>(chamber) - turned + count, count);
    const auto turn = [this](float to, float time) {
        return To([this] { return turned; }, [this](float now) {
            turned = now;
            Place();
        }, to, time);
    };
    if (seconds <= 0) {
        loading.Renew();
        spread = 1;
        turned = end;
        return Place();
    }
    Sequence roll;
    roll.Append(turn(turned - Swing, SwingTime).SetEase(Ease::InQuad));
    roll.Append(turn(end + 2 * count - Swing, seconds - 2 * SwingTime).SetEase(Ease::OutQuad));
    roll.Append(turn(end + 2 * count, SwingTime));
    roll.SetDelay(delay).SetTime(TimeKind::Unscaled).Play(rolling);
}

void RouletteCylinderPanel::Recoil() {
    Owner().SetLocalScale({1, 1, 1});
    PunchScale(&Owner(), {-0.1f, -0.1f, 0}, 0.2f, 1, 0).SetTime(TimeKind::Unscaled).Play(showing);
}

// They turn with it, and their pictures stay upright.
void RouletteCylinderPanel::Place() {
    constexpr float Radius = 262;
    const auto panels = Panels();
    for (size_t i = 0; i < panels.size(); ++i) {
        const float angle = (static_cast<float>(i) - turned) / static_cast<float>(panels.size()) * 2 * Pi;
        panels[i]->Owner().GetOrAdd<LayoutElement>().ignored = true;
        RectTransform& rect = panels[i]->Owner().MakeRect();
        rect.anchorMin = rect.anchorMax = rect.pivot = {0.5f, 0.5f};
        rect.sizeDelta = {220, 190};
        rect.anchoredPosition = Vector2{Sin(angle), Cos(angle)} * (Radius * spread);
        panels[i]->Owner().SetLocalScale({spread, spread, 1});
    }
}

// ---- the revolver ----

constexpr float LoadTime = 0.4f, RollTime = 2;

void EventRouletteScreen::OnShow() {
    stepTime = LoadTime + RollTime + 0.2f;
    ChanceScreen::OnShow();
    const auto* game = ServicesRegistry::Get<EventRouletteController>();
    if (!game) return;
    round = {.cylinder = game->GenerateRewardsPool()};
    ServicesRegistry::Get<IChipMechanic>()->Modified().Subscribe(showing, [this] { ShowCylinder(0); });
    shotEffect->SetActive(false);
    luckText->SetText(Luck());
}

std::string EventRouletteScreen::Luck() const {
    const auto* skills = ServicesRegistry::Get<IEventSkillController>();
    return LocalizableText{"{event.luck}"}.Localize({Tokens::Amount(UIHelper::AsIntPercent(RoundToInt(skills ? skills->LuckyChance() : 0)))});
}

void EventRouletteScreen::ChangeLuckText(std::string text) {
    if (text != luckText->Text()) TurnOver(luckText->Owner(), showing, [this, text] { luckText->SetText(text); });
}

int EventRouletteScreen::Begin() {
    round = ServicesRegistry::Get<EventRouletteController>()->Play();
    ShowCylinder(0);
    cylinder->Load(LoadTime);
    cylinder->Roll(round.first.chamber, RollTime, LoadTime);
    return round.second ? 2 : 1;
}

void EventRouletteScreen::ShowStep(int step) {
    const auto& shot = step == 0 ? round.first : *round.second;
    cylinder->Roll(shot.chamber, 0);
    ShowCylinder(step + 1);
    Fire(step > 0 && shot.chamber == round.first.chamber);
    ShowResult(&shot.reward);
    if (step > 0 || !round.second) return;
    ChangeLuckText(LocalizableText{"{event.secondShot}"}.Localize());
    cylinder->Roll(round.second->chamber, RollTime, LoadTime);
}

// A chamber that was fired before only clicks, though its reward comes twice.
void EventRouletteScreen::Fire(bool isEmpty) {
    (isEmpty ? blankSound : shotSound).Play();
    if (isEmpty) return;
    cylinder->Recoil();
    shotEffect->SetActive(true);
    Frame::Get().After(showing, 0.3f, [this] { shotEffect->SetActive(false); }, TimeKind::Unscaled);
}

void EventRouletteScreen::ShowCylinder(int shots) {
    auto* game = ServicesRegistry::Get<IChipMechanic>();
    std::vector<RouletteChamber> chambers;
    for (size_t i = 0; i < round.cylinder.size(); ++i) {
        const int index = static_cast<int>(i);
        const bool isShot = (shots > 0 && index == round.first.chamber) || (shots > 1 && index == round.second->chamber);
        ManagedCurrencyInfo reward = round.cylinder[i].currency;
        if (game->Modified()) reward.Modify(static_cast<float>(game->ModifierCost()));
        chambers.push_back({std::make_shared<CurrencyRewardInfo>(reward), isShot});
    }
    cylinder->ShowAll(chambers);
}

void EventRouletteScreen::Describe(Fields& fields) {
    fields.Add("luckText", luckText);
    fields.Add("cylinder", cylinder);
    fields.Add("shotEffect", shotEffect);
    fields.Add("shotSound", shotSound);
    fields.Add("blankSound", blankSound);
    ChanceScreen::Describe(fields);
}

}  // namespace dawn
