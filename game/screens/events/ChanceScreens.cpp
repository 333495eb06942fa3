#include "game/screens/events/ChanceScreens.h"

#include <cmath>

#include "engine/canvas/Layout.h"
#include "engine/frame/Frame.h"
#include "engine/motion/SceneTweens.h"
#include "engine/scene/RectTransform.h"
#include "framework/localization/Tokens.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/values/UIHelper.h"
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
    button->SetText(UIHelper::FormatMultiplierFloat(modified ? game->ModifierCost() : 1, "0"));
    game->Modified().Subscribe(showing, [this](bool isRaised) { UpdateState(isRaised); });
    button->Clicks().Subscribe(showing, [this, game] { game->Modified() = modified; });
}

void ChipMechanicModifierButton::UpdateState(bool isRaised) {
    constexpr float Depth = 7, Seconds = 0.1f;
    const bool isChosen = isRaised == modified;
    skin->ActivateSkin(isChosen ? 1 : 0);
    tween.Kill();
    tween = To([this] { return sunk; }, [this](float now) { Sink(now); }, isChosen ? Depth : 0, Seconds);
    tween.SetEase(Ease::OutBounce).SetTime(TimeKind::Unscaled).Play(showing);
}

void ChipMechanicModifierButton::Sink(float depth) {
    sunk = depth;
    RectTransform& rect = button->Owner().MakeRect();
    button->Owner().GetOrAdd<LayoutElement>().ignored = true;
    rect.Stretch();
    rect.SetOffsetMin({0, -depth});
    rect.SetOffsetMax({0, -depth});
}

void ChipMechanicModifierButton::Describe(Fields& fields) { FIELDS(modified, button, skin); }

// ---- chips ----

void ChipMechanicQuestsButton::OnShow() {
    QuestsButton::OnShow();
    FlyRewardsTo(showing, Currency::EventChipResource, Owner());
}

void ChipMechanicQuestsButton::OnTap() {
    const auto quests = QuestsController::Current();
    const auto ready = quests ? quests->Quests().GetQuest([](const Quest& quest) {
        return quest.State() == QuestState::AwaitingForClaim &&
               quest.Info().reward.HasCurrency(Currency::EventChipResource);
    })
                              : nullptr;
    // Over the window of the game, which lets nothing else open.
    if (!ready) return UiManager::Get().ShowUiElement(screen, {}, {.mode = mode, .force = true});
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
    auto* game = ServicesRegistry::Get<ChipGameController>();
    if (!game) return Hide();
    chipsPanel->Show();
    x1ModifierButton->Show();
    x2ModifierButton->Show();
    Block(false);
    skipButton->Clicks().Subscribe(showing, [this] {
        accelerator.OnClick();
        skipButton->Owner().SetActive(false);
    });
    accelerator.OnShow(*this);
    game->Modified().Subscribe(showing, [this] { UpdateCost(); });
    resultText->SetText("");
}

void ChanceScreen::OnHide() {
    accelerator.OnHide();
    Finish();
    chipsPanel->Hide();
    x1ModifierButton->Hide();
    x2ModifierButton->Hide();
    priceButton->Hide();
    if (auto* game = ServicesRegistry::Get<ChipGameController>()) game->Modified() = false;
}

void ChanceScreen::UpdateCost() {
    chipsPanel->Refresh();
    const auto* game = ServicesRegistry::Get<ChipGameController>();
    priceButton->Show(PriceInfo(SingleCurrencyInstance(game->Currency(), game->ChipCost()), [this] { Roll(); })
                          .WithSpendContext(EventGambling(Event()))
                          .WithHelp());
}

void ChanceScreen::Block(bool isBlocked) {
    priceButton->SetBlocked(isBlocked);
    x1ModifierButton->button->SetInteractable(!isBlocked);
    x2ModifierButton->button->SetInteractable(!isBlocked);
    skipButton->Owner().SetActive(isBlocked);
}

void ChanceScreen::Roll() {
    resultText->SetText("");
    isPlaying = true;
    Block(true);
    Sequence game = Play();
    game.AppendCallback([this] { Finish(); });
    accelerator.Setup(game).SetTime(TimeKind::Unscaled).Play(showing);
}

// Whoever closes the screen has what he has won.
void ChanceScreen::Finish() {
    if (!std::exchange(isPlaying, false)) return;
    if (auto* game = ServicesRegistry::Get<ChipGameController>()) game->PayAll();
    Block(false);
    OnFinished();
}

void ChanceScreen::ShowResult(const SingleCurrencyInstance* reward) {
    if (!reward) return resultText->SetText(LocalizableText{"{event.nothing}"}.Localize());
    ServicesRegistry::Get<ChipGameController>()->PayNext();
    const ResourceSkin* skin = Skin(reward->type);
    resultText->SetText((skin ? skin->Name() + ": " : "") + UIHelper::FormatNumberDelta(reward->amount));
    Message::Publish(RewardsClaimedMessage(&resultText->Owner(), {ClaimedSkinOf(*reward)}));
}

void ChanceScreen::Describe(Fields& fields) {
    FIELDS(resultText, chipsPanel, x1ModifierButton, x2ModifierButton, priceButton, skipButton);
}

// ---- cards ----

const AudioClipPlayback& BlackjackSoundsConfig::GetCardAppears(size_t card) const {
    return card == 0 ? firstCardAppears : card == 1 ? secondCardAppears : thirdCardAppears;
}
const AudioClipPlayback& BlackjackSoundsConfig::GetCardReveals(size_t card) const {
    return card == 0 ? firstCardReveals : card == 1 ? secondCardReveals : thirdCardReveals;
}
void BlackjackSoundsConfig::Describe(Fields& fields) {
    FIELDS(firstCardAppears, secondCardAppears, thirdCardAppears, firstCardReveals, secondCardReveals, thirdCardReveals,
           comboReveals, reward, roundFinished);
}

void BlackjackCardView::OnShow(const BlackjackCardFace& face) {
    suit = face.suit;
    way = turned = 0;
    size = 1;
    shown = -1;
    isWinning = false;
    Put();
}

Tween BlackjackCardView::Move(float& value, float to) {
    constexpr float duration = 0.6f;
    return To([&value] { return value; },
              [this, &value](float now) {
                  value = now;
                  Put();
              },
              to, duration)
        .SetTarget(Handle<Mortal>(this));
}
Tween BlackjackCardView::Deal() { return Move(way, 1).SetEase(Ease::OutQuad); }
Tween BlackjackCardView::Turn(bool isUp) { return Move(turned, isUp ? 1 : 0); }
Tween BlackjackCardView::Win() {
    return Move(size, 1.2f).SetLoops(2, LoopMode::BackAndForth).OnStep([this] { isWinning = true; });
}
void BlackjackCardView::SetSuit(const SpriteSource& other) { suit = other; }

// The deck lies at the dealer's hand. A card changes its face while it is seen from the side.
void BlackjackCardView::Put() {
    constexpr Vector2 deck{-455, -60}, whole{230, 260};
    constexpr float sizeOnDeck = 0.5f, tilt = 80;
    RectTransform& rect = Owner().MakeRect();
    Owner().GetOrAdd<LayoutElement>().ignored = true;
    rect.anchorMin = rect.anchorMax = rect.pivot = {0.5f, 0.5f};
    rect.sizeDelta = whole;
    rect.anchoredPosition = Lerp(deck, Context().Get<BlackjackCardFace>().place, way);
    const float scale = size * (sizeOnDeck + (1 - sizeOnDeck) * way);
    Owner().SetLocalScale({scale * std::max(std::abs(Cos(turned * Pi)), 0.02f), scale, 1});
    Owner().SetLocalRotation(Quaternion::Euler({0, 0, (1 - way) * tilt}));
    ShowFace(turned < 0.5f ? 0 : isWinning ? 2 : 1);
}

void BlackjackCardView::ShowFace(int look) {
    if (std::exchange(shown, look) == look) return;
    icon.LoadImmediate(look > 0 ? suit : Context().Get<BlackjackCardFace>().back);
    skin->ActivateSkin(look);
}

void BlackjackCardView::Describe(Fields& fields) { FIELDS(icon, skin); }

void BlackjackTipPanel::OnShow(int combination) {
    auto* game = ServicesRegistry::Get<EventBlackjackController>();
    if (!game) return;
    const BlackjackCombinationInfo& info = game->Combinations().at(static_cast<size_t>(combination));
    size_t place = 0;
    for (SpriteLoader* suit : {&first, &second, &third}) {
        suit->LoadImmediate(place < info.requiredSuits.size() ? game->GetSuitIcon(info.requiredSuits[place])
                                                              : SpriteSource{{"❔", ""}});
        ++place;
    }
    game->Modified().Subscribe(showing, [this, game, &info](bool isRaised) {
        reward->Show(PrizeNow(info.reward, isRaised ? game->ModifierCost() : 1));
    });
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
    Gather({});
}

// All cards are on the deck again, the hand on top.
void EventBlackjackScreen::Gather(const std::vector<const BlackjackCardInfo*>& hand) {
    constexpr int slots = EventBlackjackController::MaxSlots;
    constexpr float between = 245;
    const BaseEventController* event = BaseEventController::Current();
    const SpriteSource back = event ? event->Settings().smallIcon : SpriteSource();
    std::vector<BlackjackCardFace> faces{{back, back}};
    for (int i = slots - 1; i >= 0; --i) {
        const auto card = static_cast<size_t>(i);
        faces.push_back(
            {card < hand.size() ? hand[card]->suitIcon : back, back, {between * static_cast<float>(i - 1), 0}});
    }
    cards->ShowAll(faces);
}

Sequence EventBlackjackScreen::Play() {
    const auto hand = ServicesRegistry::Get<EventBlackjackController>()->Play();
    Gather(hand.cards);
    if (dealer) {
        dealer->Play("Action");
        dealer->Queue("Idle", true);
    }
    Sequence game;
    const auto views = cards->Panels();
    const auto view = [&](size_t card) { return views[views.size() - 1 - card]; };
    const auto hear = [&](const AudioClipPlayback& sound) { game.AppendCallback([sound] { sound.Play(); }); };
    const auto deal = [&](size_t card) {
        hear(sounds->GetCardAppears(card));
        game.Append(view(card)->Deal());
    };
    const auto turnUp = [&](size_t card) {
        hear(sounds->GetCardReveals(card));
        game.Append(view(card)->Turn(true));
    };
    deal(0);
    deal(1);
    turnUp(0);
    turnUp(1);
    deal(2);
    turnUp(2);

    // A joker that stands in for another suit is turned over, and comes back as that one.
    const auto isJoker = [](const BlackjackCardInfo* card) { return card->suit == CardSuit::Joker; };
    const auto other = std::ranges::find_if_not(hand.cards, isJoker);
    if (hand.hasJoker && other != hand.cards.end()) {
        const auto joker = static_cast<size_t>(std::ranges::find_if(hand.cards, isJoker) - hand.cards.begin());
        game.AppendInterval(0.2f);
        game.Append(view(joker)->Turn(false));
        game.AppendCallback([card = view(joker), suit = (*other)->suitIcon] { card->SetSuit(suit); });
        game.AppendInterval(0.1f);
        turnUp(joker);
    }
    game.AppendInterval(0.2f);
    if (hand.combination && !hand.combination->requiredSuits.empty()) {
        hear(sounds->comboReveals);
        bool isFirst = true;
        for (size_t i = 0; i < hand.cards.size(); ++i) {
            const CardSuit suit = hand.cards[i]->suit;
            if (suit != hand.combination->requiredSuits[0] && !(hand.hasJoker && suit == CardSuit::Joker)) continue;
            if (std::exchange(isFirst, false)) game.Append(view(i)->Win());
            else game.Join(view(i)->Win());
        }
    }
    if (hand.combination) hear(sounds->reward);
    game.AppendCallback([this, hand] {
        blackRewardSkin->ActivateSkin(hand.combination ? 1 : 0);
        ShowResult(hand.combination ? &hand.reward : nullptr);
    });
    game.AppendInterval(1);
    return game;
}

void EventBlackjackScreen::OnFinished() {
    blackRewardSkin->ActivateSkin(0);
    sounds->roundFinished.Play();
    Message::Publish(BlackjackFinished{});
}

void EventBlackjackScreen::Describe(Fields& fields) {
    FIELDS(tipsButton, tips, cards, dealer, blackRewardSkin);
    FIELD(sounds, Required());
    ChanceScreen::Describe(fields);
}

// ---- the cylinder ----

constexpr float LoadTime = 0.6f, RollTime = 2;

void RouletteSoundsConfig::Describe(Fields& fields) {
    FIELDS(loadingBullets, unloadingBullets, cylinderRolling, shot, blankShot, rewardReceived, extraRoll);
}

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

void RouletteCylinderPanel::LoadAll() {
    chambers = std::max<size_t>(seats.size(), 1);
    for (size_t i = 0; i < seats.size(); ++i) seats[i].chamber = static_cast<int>(i);
    Place();
}

void RouletteCylinderPanel::Reset() {
    seats.clear();
    turned = 0;
    moved = 1;
}

void RouletteCylinderPanel::Load(Sequence& game, const std::vector<size_t>& rewards) {
    Move(game, [this, rewards] {
        chambers = std::max<size_t>(rewards.size(), 1);
        for (size_t i = 0; i < rewards.size(); ++i) seats.at(rewards[i]).chamber = static_cast<int>(i);
    });
}
void RouletteCylinderPanel::Unload(Sequence& game, size_t reward) {
    Move(game, [this, reward] { seats.at(reward).chamber = -1; });
}
void RouletteCylinderPanel::UnloadAll(Sequence& game) {
    Move(game, [this] {
        for (Seat& seat : seats) seat.chamber = -1;
    });
}

// Moves the rewards whose chamber the change has set there, or back to their places.
void RouletteCylinderPanel::Move(Sequence& game, Callback<void()> change) {
    game.AppendCallback([this, change = std::move(change)]() mutable {
        const auto panels = Panels();
        for (size_t i = 0; i < panels.size(); ++i) {
            seats[i].from = panels[i]->Owner().MakeRect().anchoredPosition;
            seats[i].fromScale = panels[i]->Owner().LocalScale().x;
        }
        change();
    });
    game.Append(To([] { return 0.0f; },
                   [this](float now) {
                       moved = now;
                       Place();
                   },
                   1, LoadTime)
                    .SetEase(Ease::OutQuad));
}

// It swings back a little first, and beyond the chamber at the end.
void RouletteCylinderPanel::Roll(Sequence& game, int chamber, float seconds) {
    constexpr float Swing = 0.25f, SwingTime = 0.1f;
    game.AppendCallback([this, chamber] {
        const float count = static_cast<float>(chambers), from = std::fmod(turned, count);
        const float end = from + std::fmod(static_cast<float>(chamber) - from + count, count) + 2 * count;
        stops = {from, from - Swing, end - Swing, end};
    });
    const auto turn = [&](size_t part, float time, Ease ease) {
        game.Append(To([] { return 0.0f; },
                       [this, part](float share) {
                           turned = stops[part] + (stops[part + 1] - stops[part]) * share;
                           Place();
                       },
                       1, time)
                        .SetEase(ease));
    };
    turn(0, SwingTime, Ease::InQuad);
    turn(1, seconds - 2 * SwingTime, Ease::OutQuad);
    turn(2, SwingTime, Ease::Linear);
}

void RouletteCylinderPanel::Recoil() {
    Owner().SetLocalScale({1, 1, 1});
    PunchScale(&Owner(), {-0.1f, -0.1f, 0}, 0.2f, 1, 0).SetTime(TimeKind::Unscaled).Play(showing);
}

// Places the rewards, which turn with the cylinder while their pictures stay upright.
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
    ChanceScreen::OnShow();
    const auto* game = ServicesRegistry::Get<EventRouletteController>();
    if (!game) return;
    rewards = game->AllRewards();
    round = {};
    cylinder->Reset();
    ServicesRegistry::Get<ChipGameController>()->Modified().Subscribe(showing, [this] { ShowRewards(0); });
    shotEffect->SetActive(false);
    bonusSpinPanel->Show();
}

Sequence EventRouletteScreen::Play() {
    round = ServicesRegistry::Get<EventRouletteController>()->Play();
    ShowRewards(0);
    std::vector<size_t> loaded;
    for (size_t i = 0; i < round.cylinder.size(); ++i) loaded.push_back(RewardIn(static_cast<int>(i)));
    Sequence game;
    game.AppendCallback([this] { sounds->loadingBullets.Play(); });
    cylinder->Load(game, loaded);
    Shoot(game, 0);
    if (round.second) {
        game.AppendCallback([this] {
            sounds->extraRoll.Play();
            bonusSpinPanel->ActivateBonusMode(Icon(round.first.reward.type));
        });
        game.AppendInterval(LoadTime);
        Shoot(game, 1);
        game.AppendCallback([this] { bonusSpinPanel->ActivateNormalMode(); });
    }
    game.AppendCallback([this] { sounds->unloadingBullets.Play(); });
    cylinder->UnloadAll(game);
    return game;
}

void EventRouletteScreen::Shoot(Sequence& game, int shot) {
    const int chamber = (shot == 0 ? round.first : *round.second).chamber;
    game.AppendCallback([this] {
        sounds->cylinderRolling.Play();
        revolver->Play("Cocking");
    });
    cylinder->Roll(game, chamber, RollTime);
    game.AppendCallback([this, shot, chamber] {
        ShowRewards(shot + 1);
        Fire(shot > 0 && chamber == round.first.chamber);
        sounds->rewardReceived.Play();
        ShowResult(shot == 0 ? &round.first.reward : &round.second->reward);
    });
    cylinder->Unload(game, RewardIn(chamber));
}

size_t EventRouletteScreen::RewardIn(int chamber) const {
    const std::string& id = round.cylinder.at(static_cast<size_t>(chamber)).analyticsId;
    return static_cast<size_t>(std::ranges::find(rewards, id, &RouletteRewardInfo::analyticsId) - rewards.begin());
}

// Fires a chamber. One that was fired before only clicks, though its reward comes twice.
void EventRouletteScreen::Fire(bool isEmpty) {
    (isEmpty ? sounds->blankShot : sounds->shot).Play();
    revolver->Play(isEmpty ? "Click" : "Shot");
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
        shown.push_back({PrizeNow(rewards[i].currency, game->Modified() ? game->ModifierCost() : 1), isShot});
    }
    cylinder->ShowAll(shown);
}

void EventRouletteScreen::Describe(Fields& fields) {
    FIELDS(bonusSpinPanel, cylinder, revolver, shotEffect);
    FIELD(sounds, Required());
    ChanceScreen::Describe(fields);
}

}  // namespace dawn
