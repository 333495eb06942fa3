/*
 * Plays a hand of the blackjack event as an animation. The controller settles the whole hand when
 * Play begins; what follows just shows it, step by step, in a sequence that is returned to the
 * caller. Gather puts the cards back on the deck, and each card view then moves by changing a few
 * numbers from which Put works out place, size, tilt and face. The tip panels list combinations by
 * their index in the controller's list, so that index must stay the original one even when the
 * list is filtered.
 */
#include "game/screens/events/BlackjackScreen.h"

#include <cmath>

#include "engine/canvas/Layout.h"
#include "engine/scene/RectTransform.h"
#include "framework/ui/UiManager.h"

namespace dawn {

const AudioClipPlayback& BlackjackSoundsConfig::GetCardAppears(size_t card) const {
    // Indices from 2 up share the third sound.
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
    // No look has the number -1, so the Put below is sure to load the back, even if the view
    // showed another card before.
    shown = -1;
    isWinning = false;
    Put();
}

// The tween keeps the reference and writes through it long after this call, so value has to be a
// field of this card and not a local.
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
    // Two loops of 0.6 seconds take the size from 1 to 1.2 and back. The step sets just the flag;
    // the winning look appears with the next Put.
    return Move(size, 1.2f).SetLoops(2, LoopMode::BackAndForth).OnStep([this] { isWinning = true; });
}
// Does not change the picture by itself: ShowFace loads the suit when the look changes. So it is
// to be called while the card lies face down, as Play does with a joker.
void BlackjackCardView::SetSuit(const SpriteSource& other) { suit = other; }

// The deck lies at the dealer's hand. A card changes its face while it is seen from the side.
void BlackjackCardView::Put() {
    constexpr Vector2 deck{-455, -60}, whole{230, 260};
    constexpr float sizeOnDeck = 0.5f, tilt = 80;
    RectTransform& rect = Owner().MakeRect();
    // Keeps a layout group on the parent from moving the card, as its position is set here.
    Owner().GetOrAdd<LayoutElement>().ignored = true;
    rect.anchorMin = rect.anchorMax = rect.pivot = {0.5f, 0.5f};
    rect.sizeDelta = whole;
    rect.anchoredPosition = Lerp(deck, Context().Get<BlackjackCardFace>().place, way);
    // Grows from half size on the deck to full size in place: halfway, with way at 0.5, the factor
    // is 0.75.
    const float scale = size * (sizeOnDeck + (1 - sizeOnDeck) * way);
    // The width follows the cosine of the turn: full at 0, none at 0.5, full again at 1. The
    // absolute value avoids a mirrored card, and 0.02 keeps the width from reaching zero. The face
    // below changes at 0.5, when the card is thinnest.
    Owner().SetLocalScale({scale * std::max(std::abs(Cos(turned * Pi)), 0.02f), scale, 1});
    Owner().SetLocalRotation(Quaternion::Euler({0, 0, (1 - way) * tilt}));
    ShowFace(turned < 0.5f ? 0 : isWinning ? 2 : 1);
}

void BlackjackCardView::ShowFace(int look) {
    // Put runs at every step of a tween, so the sprite is loaded just when the look really
    // changes.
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
        // A combination with fewer than three required suits fills the remaining places with a
        // question mark.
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
        // The index refers to the full list, which BlackjackTipPanel uses to look it up. If 0 and
        // 2 are the full combinations of four, the result is 0 and 2, not 0 and 1.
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
    // The first face stands for the deck itself and is not dealt. The hand follows from the last
    // slot to the first, so slot 0 is drawn on top. Slots 0, 1 and 2 will lie at -245, 0 and 245,
    // and a slot without a card shows the back on both sides.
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
    // Undoes the reversed order of Gather: with four panels, card 0 is panel 3 and card 2 is panel
    // 1, while panel 0 remains as the deck.
    const auto view = [&](size_t card) { return views[views.size() - 1 - card]; };
    // This and the two helpers below only append steps. The sound is captured by value because it
    // plays later.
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
    // A hand of nothing but jokers has no suit to borrow, so it is left as it is.
    if (hand.hasJoker && other != hand.cards.end()) {
        const auto joker = static_cast<size_t>(std::ranges::find_if(hand.cards, isJoker) - hand.cards.begin());
        game.AppendInterval(0.2f);
        game.Append(view(joker)->Turn(false));
        // Runs when the joker is face down again, so the turn that follows loads the borrowed
        // suit.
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
            // A card wins if it has the first required suit, or if it is a joker in a hand that
            // counts one.
            if (suit != hand.combination->requiredSuits[0] && !(hand.hasJoker && suit == CardSuit::Joker)) continue;
            // The first winner is appended and the rest join it, so they all pulse together
            // instead of one after another.
            if (std::exchange(isFirst, false)) game.Append(view(i)->Win());
            else game.Join(view(i)->Win());
        }
    }
    if (hand.combination) hear(sounds->reward);
    // The hand is copied, since Play has returned by the time this runs and the reward's address
    // must still be valid.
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
    // Required because Play and OnFinished use the sounds without a check, whereas the dealer may
    // be absent.
    FIELD(sounds, Required());
    ChanceScreen::Describe(fields);
}

}  // namespace dawn
