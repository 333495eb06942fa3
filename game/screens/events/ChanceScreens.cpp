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
#include "game/modules/Places.h"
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

void ChipMechanicModifierButton::Describe(Fields& fields) { FIELDS(modified, button, text, skin); }

// ---- chips ----

void ChipMechanicQuestsButton::OnShow() {
    QuestsButton::OnShow();
    FlyRewardsTo(showing, Currency::EventChipResource, Owner());
}

void ChipMechanicQuestsButton::OnTap() {
    const auto* quests = QuestsController::Current();
    const auto ready = quests ? quests->Quests().GetQuest([](const Quest& quest) {
        return quest.State() == QuestState::AwaitingForClaim &&
               quest.Info().reward.HasCurrency(Currency::EventChipResource);
    })
                              : nullptr;
    if (!ready) return QuestsButton::OnTap();
    ready->Claim();
    rewardSound.Play();
}

void ChipMechanicQuestsButton::Describe(Fields& fields) {
    QuestsButton::Describe(fields);
    FIELDS(rewardSound);
}

void ChipsPanel::OnShow() {
    const ICurrencyData* chips = Data(Currency::EventChipResource);
    if (!chips) return;
    costIcon.LoadImmediate(Icon(Currency::EventChipResource));
    chips->Amount().Subscribe(showing, [this] { Refresh(); });
    questsButton->Show();
    if (const ModuleController* house = ICenter::Current()->FindModule(Places::Module_Other_1))
        FocusOnModule(showing, *house);
}

void ChipsPanel::Refresh() {
    cost->SetText(Format("{0}/{1}", Data(Currency::EventChipResource)->DisplayedValue(),
                         ServicesRegistry::Get<IChipMechanic>()->ChipCost()));
}

void ChipsPanel::OnHide() {
    questsButton->Hide();
    if (ICenter::Current()) LeaveModule(ICenter::Current()->FindModule(Places::Module_Other_1));
}

void ChipsPanel::Describe(Fields& fields) { FIELDS(costIcon, cost, questsButton); }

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
    FIELDS(resultText, chipsPanel, x1ModifierButton, x2ModifierButton, priceButton, skipButton, dealSound, winSound);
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
        if (face.isWinning)
            PunchScale(Handle(&Owner()), {0.15f, 0.15f, 0}, TurnTime, 1, 0).SetTime(TimeKind::Unscaled).Play(turning);
        return;
    }
    TurnOver(Owner(), turning, [this] { ShowFace(); });
}

void BlackjackCardView::ShowFace() {
    const auto& face = Context().Get<BlackjackCardFace>();
    icon.LoadImmediate(face.icon);
    skin->ActivateSkin(face.isWinning ? 2 : face.isOpen ? 1 : 0);
}

void BlackjackCardView::Describe(Fields& fields) { FIELDS(icon, skin); }

void BlackjackTipPanel::OnShow(int combination) {
    const auto* game = ServicesRegistry::Get<EventBlackjackController>();
    if (!game) return;
    const BlackjackCombinationInfo& info = game->Combinations().at(static_cast<size_t>(combination));
    size_t place = 0;
    for (SpriteLoader* suit : {&first, &second, &third}) {
        suit->LoadImmediate(place < info.requiredSuits.size() ? game->GetSuitIcon(info.requiredSuits[place])
                                                              : SpriteSource{{"❔", ""}});
        ++place;
    }
    reward->Show(std::make_shared<CurrencyRewardInfo>(info.reward));
}

void BlackjackTipPanel::Describe(Fields& fields) { FIELDS(first, second, third, reward); }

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
    tipsButton->Clicks().Subscribe(showing, [] {
        UiManager::Get().ShowUiElement(UiElementInfo::Of<BlackjackRewardTipsPopup>(), {}, {.force = true});
    });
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
    const auto other =
        std::ranges::find_if(hand.cards, [](const BlackjackCardInfo* card) { return card->suit != CardSuit::Joker; });
    const int changed =
        joker == Joker::Itself || other == hand.cards.end()
            ? -1
            : static_cast<int>(std::ranges::find(hand.cards, CardSuit::Joker, &BlackjackCardInfo::suit) -
                               hand.cards.begin());
    std::vector<CardSuit> wanted =
        isOver && hand.combination ? hand.combination->requiredSuits : std::vector<CardSuit>();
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
    FIELDS(tipsButton, tips, cards, dealer);
    ChanceScreen::Describe(fields);
}

// ---- the cylinder ----

constexpr float LoadTime = 0.6f, RollTime = 2;

void RouletteRewardPanel::OnShow(const RouletteReward& shown) {
    reward->Show(shown.reward);
    skin->ActivateSkin(shown.isShot ? 1 : 0);
}

void RouletteRewardPanel::Describe(Fields& fields) { FIELDS(reward, skin); }

void RouletteCylinderPanel::OnShow(const ItemsToShow& shown) {
    PanelsLayout::OnShow(shown);
    seats.resize(shown.count);
    Place();
}

void RouletteCylinderPanel::Load(const std::vector<size_t>& rewards) {
    chambers = std::max<size_t>(rewards.size(), 1);
    for (size_t i = 0; i < rewards.size(); ++i) seats.at(rewards[i]).chamber = static_cast<int>(i);
    Move();
}

void RouletteCylinderPanel::LoadAll() {
    chambers = std::max<size_t>(seats.size(), 1);
    for (size_t i = 0; i < seats.size(); ++i) seats[i].chamber = static_cast<int>(i);
    Place();
}

void RouletteCylinderPanel::Unload(size_t reward) {
    seats.at(reward).chamber = -1;
    Move();
}

void RouletteCylinderPanel::Unload() {
    for (Seat& seat : seats) seat.chamber = -1;
    Move();
}

void RouletteCylinderPanel::Reset() {
    moving.Renew();
    rolling.Renew();
    seats.clear();
    turned = 0;
    moved = 1;
}

void RouletteCylinderPanel::Move() {
    const auto panels = Panels();
    for (size_t i = 0; i < panels.size(); ++i) {
        seats[i].from = panels[i]->Owner().MakeRect().anchoredPosition;
        seats[i].fromScale = panels[i]->Owner().LocalScale().x;
    }
    moving.Renew();
    moved = 0;
    To([this] { return moved; },
       [this](float now) {
           moved = now;
           Place();
       },
       1, LoadTime)
        .SetEase(Ease::OutQuad)
        .SetTime(TimeKind::Unscaled)
        .Play(moving);
}

void RouletteCylinderPanel::Roll(int chamber, float seconds, float delay) {
    constexpr float Swing = 0.25f, SwingTime = 0.1f;
    rolling.Renew();
    const float count = static_cast<float>(chambers);
    turned = std::fmod(turned, count);
    const float end = turned + std::fmod(static_cast<float>(chamber) - turned + count, count);
    const auto turn = [this](float to, float time) {
        return To([this] { return turned; },
                  [this](float now) {
                      turned = now;
                      Place();
                  },
                  to, time);
    };
    if (seconds <= 0) {
        moving.Renew();
        moved = 1;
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
    constexpr float Radius = 205, Side = 410, Height = 690, AtSide = 0.58f, Loaded = AtSide * 1.3f;
    const auto panels = Panels();
    const size_t lines = (panels.size() + 1) / 2;
    for (size_t i = 0; i < panels.size(); ++i) {
        const Seat& seat = seats[i];
        const bool isLoaded = seat.chamber >= 0;
        const float angle = (static_cast<float>(seat.chamber) - turned) / static_cast<float>(chambers) * 2 * Pi;
        const float line = (static_cast<float>(i % lines) + 0.5f) / static_cast<float>(lines);
        const Vector2 place = isLoaded ? Vector2{Sin(angle), Cos(angle)} * Radius
                                       : Vector2{i < lines ? -Side : Side, Height * (0.5f - line)};
        panels[i]->Owner().GetOrAdd<LayoutElement>().ignored = true;
        RectTransform& rect = panels[i]->Owner().MakeRect();
        rect.anchorMin = rect.anchorMax = rect.pivot = {0.5f, 0.5f};
        rect.sizeDelta = {220, 190};
        rect.anchoredPosition = Lerp(seat.from, place, moved);
        const float scale = Lerp(seat.fromScale, isLoaded ? Loaded : AtSide, moved);
        panels[i]->Owner().SetLocalScale({scale, scale, 1});
    }
}

// ---- the second shot ----

constexpr Vector3 ArrowDisabledScale{0, 1.4f, 1};

void RouletteBonusSpinPanel::OnShow() {
    changing.Renew();
    normalArrows->SetLocalScale({1, 1, 1});
    bonusArrows->SetLocalScale(ArrowDisabledScale);
    SetMode(false);
}

void RouletteBonusSpinPanel::ActivateBonusMode(const SpriteSource& won) {
    leftIcon.LoadImmediate(won);
    rightIcon.LoadImmediate(won);
    Change(true);
}

void RouletteBonusSpinPanel::Change(bool isBonus) {
    changing.Renew();
    Sequence change;
    change.Append(ScaleTo(isBonus ? normalArrows : bonusArrows, ArrowDisabledScale, LoadTime / 2));
    change.AppendCallback([this, isBonus] { SetMode(isBonus); });
    change.Append(ScaleTo(isBonus ? bonusArrows : normalArrows, 1, LoadTime / 2));
    change.SetTime(TimeKind::Unscaled).Play(changing);
}

void RouletteBonusSpinPanel::SetMode(bool isBonus) {
    const auto* skills = ServicesRegistry::Get<IEventSkillController>();
    const std::string luck = UIHelper::AsIntPercent(RoundToInt(skills ? skills->LuckyChance() : 0));
    label->SetText(isBonus ? textWithoutPercent.Localize() : textWithPercent.Localize({Tokens::Amount(luck)}));
    skin->ActivateSkin(isBonus ? 1 : 0);
}

void RouletteBonusSpinPanel::Describe(Fields& fields) {
    FIELDS(label, normalArrows, bonusArrows, leftIcon, rightIcon, skin, textWithPercent, textWithoutPercent);
}

// ---- the revolver ----

void EventRouletteScreen::OnShow() {
    stepTime = LoadTime + RollTime + 0.2f;
    ChanceScreen::OnShow();
    const auto* game = ServicesRegistry::Get<EventRouletteController>();
    if (!game) return;
    rewards = game->AllRewards();
    round = {};
    cylinder->Reset();
    ServicesRegistry::Get<IChipMechanic>()->Modified().Subscribe(showing, [this] { ShowRewards(0); });
    shotEffect->SetActive(false);
    bonusSpinPanel->Show();
}

int EventRouletteScreen::Begin() {
    round = ServicesRegistry::Get<EventRouletteController>()->Play();
    ShowRewards(0);
    std::vector<size_t> loaded;
    for (size_t i = 0; i < round.cylinder.size(); ++i) loaded.push_back(RewardIn(static_cast<int>(i)));
    cylinder->Load(loaded);
    cylinder->Roll(round.first.chamber, RollTime, LoadTime);
    return round.second ? 2 : 1;
}

void EventRouletteScreen::ShowStep(int step) {
    const auto& shot = step == 0 ? round.first : *round.second;
    cylinder->Roll(shot.chamber, 0);
    ShowRewards(step + 1);
    Fire(step > 0 && shot.chamber == round.first.chamber);
    ShowResult(&shot.reward);
    cylinder->Unload(RewardIn(shot.chamber));
    if (step > 0 || !round.second) return;
    bonusSpinPanel->ActivateBonusMode(Icon(shot.reward.type));
    cylinder->Roll(round.second->chamber, RollTime, LoadTime);
}

void EventRouletteScreen::OnFinished() {
    cylinder->Unload();
    if (round.second) bonusSpinPanel->ActivateNormalMode();
}

size_t EventRouletteScreen::RewardIn(int chamber) const {
    const std::string& id = round.cylinder.at(static_cast<size_t>(chamber)).analyticsId;
    return static_cast<size_t>(std::ranges::find(rewards, id, &RouletteRewardInfo::analyticsId) - rewards.begin());
}

// A chamber that was fired before only clicks, though its reward comes twice.
void EventRouletteScreen::Fire(bool isEmpty) {
    (isEmpty ? blankSound : shotSound).Play();
    if (isEmpty) return;
    cylinder->Recoil();
    shotEffect->SetActive(true);
    Frame::Get().After(showing, 0.3f, [this] { shotEffect->SetActive(false); }, TimeKind::Unscaled);
}

void EventRouletteScreen::ShowRewards(int shots) {
    auto* game = ServicesRegistry::Get<IChipMechanic>();
    std::vector<RouletteReward> shown;
    for (size_t i = 0; i < rewards.size(); ++i) {
        const bool isShot =
            (shots > 0 && i == RewardIn(round.first.chamber)) || (shots > 1 && i == RewardIn(round.second->chamber));
        ManagedCurrencyInfo reward = rewards[i].currency;
        if (game->Modified()) reward.Modify(static_cast<float>(game->ModifierCost()));
        shown.push_back({std::make_shared<CurrencyRewardInfo>(reward), isShot});
    }
    cylinder->ShowAll(shown);
}

void EventRouletteScreen::Describe(Fields& fields) {
    FIELDS(bonusSpinPanel, cylinder, shotEffect, shotSound, blankSound);
    ChanceScreen::Describe(fields);
}

}  // namespace dawn
