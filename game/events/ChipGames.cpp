/*
 * Runs two games of chance for an event's chips: a hand of three cards and a shot at a cylinder of
 * rewards. Each Play draws by weights from the settings tables, puts the prize on a list of owed
 * prizes in the entity's status component, and publishes messages about the result. Nothing is
 * granted there: PayNext and PayAll take prizes off that list and grant them. SetEntity has to run
 * first, because it hands the base class the settings and status that cost, factor and payment
 * rely on. Play takes no chips itself, so the caller pays before it.
 */
#include "game/events/ChipGames.h"

#include <algorithm>

#include "engine/random/Picks.h"
#include "engine/text/Text.h"
#include "game/events/BaseEventController.h"
#include "game/events/EventMessages.h"

namespace dawn {

CurrencySpendContext EventGambling(EventID event) {
    return CurrencySpendContext("event_gambling", {{"event_id", ToLower(NameOf(event))}});
}

void ChipGameSettings::Describe(Fields& fields) {
    // ChipCost is baseCost times the factor, so with both at 1 or more a game costs at least one
    // chip, raised or not.
    FIELD(baseCost, AtLeast(1));
    FIELD(modifier, AtLeast(1));
    FIELDS(hoursToEventFinish);
}

void ChipGameStatus::SaveOwed(SaveStream& s) {
    if (!s.Since(3200)) return;
    s.List(owed, [&s](SingleCurrencyInstance& prize) {
        s(prize.type);
        s.Object(prize.amount);
    });
}

void ChipGameController::BeforeLoad(Lifetime& whileLoaded) {
    ServicesRegistry::Register<IChipMechanic>(whileLoaded, *this);
    ServicesRegistry::Register<ChipGameController>(whileLoaded, *this);
}

void ChipGameController::PayNext() {
    auto& owed = gameStatus->owed;
    if (owed.empty()) return;
    // A copy, since erasing would leave a reference dangling. The prize leaves the list before it
    // is granted, so a call to PayNext from within the grant could not pay it again.
    const SingleCurrencyInstance prize = owed.front();
    owed.erase(owed.begin());
    prize.Grant();
}
void ChipGameController::PayAll() {
    while (!gameStatus->owed.empty()) PayNext();
}

void ChipGameController::Load() {
    // Comes before the early return below, so leftovers are paid at each load and not just at the
    // first.
    PayAll();
    if (std::exchange(gameStatus->everLoaded, true)) return;
    // Decided once, at the first load, and kept. With hoursToEventFinish at 24, a player who first
    // comes with 10 hours left is a late starter; one with 30 hours left is not, and does not
    // become one later.
    gameStatus->lateStarted =
        game->hoursToEventFinish >= GetEntity().MainController<BaseEventController>()->TimeLeft().Hours();
}

int ChipGameController::ChipsLeft() { return Data(dawn::Currency::EventChipResource)->Amount()->AsInt(); }

namespace {

SingleCurrencyInstance Drawn(const ManagedCurrencyInfo& info, int factor) {
    SingleCurrencyInstance reward = info.GetValue();
    reward.amount *= factor;
    return reward;
}

// Slots beyond the list get nothing added, whereas GetWeight repeats its last entry for them.
float Extra(const std::vector<float>& bySlot, int slot) {
    return slot < static_cast<int>(bySlot.size()) ? bySlot[static_cast<size_t>(slot)] : 0;
}

}  // namespace

std::shared_ptr<IRewardInfo> PrizeNow(ManagedCurrencyInfo prize, int factor) {
    // A timed prize is first turned into a fixed amount at its present value, and only then
    // multiplied. The parameter is a copy, so the settings keep the original.
    if (prize.IsTimed()) prize = ManagedCurrencyInfo::Absolute(prize.type, prize.GetValue().amount, false);
    prize.Modify(static_cast<float>(factor));
    return std::make_shared<CurrencyRewardInfo>(prize);
}

// ---- cards ----

float BlackjackCardInfo::GetWeight(int slot) const {
    // Weights {5, 2} give 5, 2, 2 for slots 0 to 2. The test for empty comes first because size()
    // - 1 would wrap around at zero.
    return slotsWeight.empty() ? 0 : slotsWeight[std::min(static_cast<size_t>(slot), slotsWeight.size() - 1)];
}

bool BlackjackCombinationInfo::IsFullJokerCombination() const {
    return std::ranges::count(requiredSuits, CardSuit::Joker) == EventBlackjackController::MaxSlots;
}

// Order does not matter, and cards that are not required are ignored. Each match uses up its card,
// so a suit required twice needs two cards. For three stars required and star, joker, star dealt,
// two stars are found and the joker fills the third. A second missing suit fails, and hasJoker is
// then false again.
bool BlackjackCombinationInfo::IsMatch(const std::vector<CardSuit>& suits, bool& hasJoker) const {
    hasJoker = false;
    bool canStandIn = IsFullCombination() && std::ranges::count(suits, CardSuit::Joker) == 1;
    std::vector<CardSuit> left = suits;
    for (CardSuit suit : requiredSuits) {
        const auto found = std::ranges::find(left, suit);
        if (found != left.end()) left.erase(found);
        else if (std::exchange(canStandIn, false)) hasJoker = true;
        else return hasJoker = false;
    }
    return true;
}

void EventBlackjackStatus::Save(SaveStream& s) {
    if (s.Since(500)) s(everLoaded);
    s(lateStarted, jokerCombinationImmunity);
    SaveOwed(s);
}

void EventBlackjackController::SetEntity(Entity& e) {
    ChipGameController::SetEntity(e);
    settings = e.GetStaticComponent<EventBlackjackSettings>();
    status = &e.GetOrAddComponent<EventBlackjackStatus>();
    // The base class gets the same two objects, so both levels work on one state.
    Take(settings, *status);
}

void EventBlackjackController::BeforeLoad(Lifetime& whileLoaded) {
    ChipGameController::BeforeLoad(whileLoaded);
    ServicesRegistry::Register(whileLoaded, *this);
}

SpriteSource EventBlackjackController::GetSuitIcon(CardSuit suit) const {
    const auto card = std::ranges::find(settings->blackjackCards, suit, &BlackjackCardInfo::suit);
    return card == settings->blackjackCards.end() ? SpriteSource() : card->suitIcon;
}

float EventBlackjackController::CalculateCardWeight(const BlackjackCardInfo& card, int slot) const {
    float weight = card.GetWeight(slot);
    if (status->jokerCombinationImmunity != 0 && card.suit == settings->jokerTriggerCardSuit)
        weight += Extra(settings->jokerTriggerCardWeightModifiers, slot);
    if (status->lateStarted && card.suit == settings->lateStartCardSuit)
        weight += Extra(settings->lateStartCardWeightModifiers, slot);
    // Both modifiers can apply to one card and may be negative: 10 - 4 - 8 gives -2, which counts
    // as 0.
    return std::max(weight, 0.0f);
}

const BlackjackCardInfo* EventBlackjackController::GetRandomCardForSlot(int slot) const {
    std::vector<float> weights;
    for (const BlackjackCardInfo& card : settings->blackjackCards) weights.push_back(CalculateCardWeight(card, slot));
    const int drawn = RandomIndexByWeight(weights);
    // A negative index from the draw falls back to the first card.
    return &settings->blackjackCards.at(static_cast<size_t>(std::max(drawn, 0)));
}

std::vector<const BlackjackCardInfo*> EventBlackjackController::DealCards() const {
    std::vector<const BlackjackCardInfo*> cards;
    if (isTutorial) {
        const auto& all = settings->blackjackCards;
        // These are positions in the card table, not slots. The outer cards are both number 1 and
        // the middle one is from number 2 on, so the hand shows a pair around another card. With
        // three cards in the table it is 1, 2, 1.
        const int last = static_cast<int>(all.size()) - 1, middle = last > 2 ? Random::Engine().Int(2, last) : 2;
        for (int index : {1, middle, 1}) cards.push_back(&all.at(static_cast<size_t>(index)));
        return cards;
    }
    for (int slot = 0; slot < MaxSlots; ++slot) cards.push_back(GetRandomCardForSlot(slot));
    return cards;
}

EventBlackjackController::Hand EventBlackjackController::Play() {
    Message::Publish(EventChipsSpentMessage{ChipCost(), EventID::Ranch});
    Hand hand{.cards = DealCards()};
    std::vector<CardSuit> suits;
    for (const auto* card : hand.cards) suits.push_back(card->suit);
    // The first match wins, so the order of the table decides when a hand fits several
    // combinations.
    for (const BlackjackCombinationInfo& combination : settings->blackjackCombinations) {
        if (!combination.IsMatch(suits, hand.hasJoker)) continue;
        hand.combination = &combination;
        break;
    }
    // Has to stay above the return for a lost hand, since the wait also runs down in hands that
    // win nothing.
    CountDownJokers(hand);
    if (!hand.combination) return hand;
    const std::string& id = hand.combination->id;
    hand.reward = Drawn(hand.combination->reward, Factor());
    Owe(hand.reward);
    Message::Publish(BlackjackResultAnalyticsMessage(ChipCost(), ChipsLeft(), id, hand.hasJoker));
    Message::Publish(BlackjackGameReportMessage(ChipCost(), id));
    // A second report for the joker carries 0 chips, because the first one already has the cost.
    if (hand.hasJoker) Message::Publish(BlackjackGameReportMessage(0, id));
    return hand;
}

// The wait is counted four times in each hand, as designers expect.
void EventBlackjackController::CountDownJokers(const Hand& hand) {
    // With a setting of 10 and no wait running, three jokers set 10 in the first step and the
    // other three leave 7; the next hands leave 3, then 0. Three jokers while more than 4 are left
    // do not restart the wait.
    int& left = status->jokerCombinationImmunity;
    for (int step = 0; step < 4; ++step) {
        left = std::max(left - 1, 0);
        if (left == 0 && hand.combination && hand.combination->IsFullJokerCombination())
            left = settings->jokerCombinationImmunity;
    }
}

void BlackjackCardInfo::Describe(Fields& fields) {
    FIELDS(suit, suitIcon);
    FIELD(slotsWeight, AtLeast(1));
}
void BlackjackCombinationInfo::Describe(Fields& fields) {
    FIELD(requiredSuits, AtMost(EventBlackjackController::MaxSlots));
    FIELDS(reward);
    FIELD(id, Required());
}
void EventBlackjackSettings::Describe(Fields& fields) {
    ChipGameSettings::Describe(fields);
    FIELDS(jokerCombinationImmunity, jokerTriggerCardSuit, jokerTriggerCardWeightModifiers, lateStartCardSuit,
           lateStartCardWeightModifiers);
    // The tutorial hand reads positions 1 and 2, so it needs three cards.
    FIELD(blackjackCards, AtLeast(3));
    FIELD(blackjackCombinations, AtLeast(1));
}

// ---- the cylinder ----

void EventRouletteController::SetEntity(Entity& e) {
    ChipGameController::SetEntity(e);
    settings = e.GetStaticComponent<EventRouletteSettings>();
    status = &e.GetOrAddComponent<EventRouletteStatus>();
    Take(settings, *status);
}

void EventRouletteController::BeforeLoad(Lifetime& whileLoaded) {
    ChipGameController::BeforeLoad(whileLoaded);
    ServicesRegistry::Register(whileLoaded, *this);
}

std::vector<RouletteRewardInfo> EventRouletteController::AllRewards() const {
    std::vector<RouletteRewardInfo> all;
    for (const auto& group : settings->rewards) all.insert(all.end(), group.rewards.begin(), group.rewards.end());
    return all;
}

std::vector<RouletteRewardInfo> EventRouletteController::GenerateRewardsPool() const {
    // A copy, from which rewards are removed as they are taken, so that none gets into the pool
    // twice.
    auto groups = settings->rewards;
    // The cheapest chips, which a tutorial lets the player win.
    std::string preferred;
    float cheapest = 0;
    // Outside a tutorial this runs over an empty list, and preferred stays empty.
    for (const auto& group : isTutorial ? groups : std::vector<RouletteRewardGroupInfo>()) {
        for (const RouletteRewardInfo& reward : group.rewards) {
            const float amount = reward.currency.GetValue().amount.AsFloat();
            if (reward.currency.type != dawn::Currency::EventChipResource || (!preferred.empty() && amount >= cheapest))
                continue;
            preferred = reward.analyticsId;
            cheapest = amount;
        }
    }
    std::vector<RouletteRewardInfo> pool;
    // Moves one reward from the group to the pool: the wanted one if the group has it, otherwise
    // one at random.
    const auto take = [&](RouletteRewardGroupInfo& group, const std::string& wanted) {
        if (group.rewards.empty()) return;
        auto found = std::ranges::find(group.rewards, wanted, &RouletteRewardInfo::analyticsId);
        if (found == group.rewards.end())
            found = group.rewards.begin() + Random::Engine().Int(0, static_cast<int>(group.rewards.size()));
        pool.push_back(*found);
        group.rewards.erase(found);
    };
    for (auto& group : groups) take(group, preferred);
    std::vector<float> weights;
    for (const auto& group : groups) weights.push_back(group.weight);
    // Both extras may come from the same group, as the weights stay the same. Four groups give 4 +
    // 2 = 6 chambers.
    for (int extra = 0; extra < 2; ++extra) {
        const int group = RandomIndexByWeight(weights);
        if (group >= 0) take(groups[static_cast<size_t>(group)], "");
    }
    // Only the preferred reward keeps a weight, so Fire can hit no other chamber. Without any
    // chips among the rewards the normal weights stay.
    if (!preferred.empty()) {
        for (RouletteRewardInfo& reward : pool) reward.weight = reward.analyticsId == preferred ? 1 : 0;
    }
    return pool;
}

EventRouletteController::Shot EventRouletteController::Fire(const std::vector<RouletteRewardInfo>& cylinder,
                                                            const Shot* before) {
    std::vector<float> weights;
    for (const RouletteRewardInfo& reward : cylinder) weights.push_back(std::max(reward.weight, 0.0f));
    Shot shot{.chamber = std::max(RandomIndexByWeight(weights), 0)};
    // Hitting the chamber of the shot before doubles this shot only. A prize of 50 at a plain bet
    // gives 50 and then 100; with a bet raised by 2 it gives 100 and then 200.
    const int again = before && before->chamber == shot.chamber ? 2 : 1;
    shot.reward = Drawn(cylinder.at(static_cast<size_t>(shot.chamber)).currency, Factor() * again);
    Owe(shot.reward);
    return shot;
}

EventRouletteController::Round EventRouletteController::Play() {
    Round round{.cylinder = GenerateRewardsPool()};
    // The pool comes in the order of the groups. Shots refer to chambers by position, so the
    // cylinder must keep its order from here on.
    Shuffle(round.cylinder);
    const int chipsAfterBet = ChipsLeft();
    const auto idOf = [&](const Shot& shot) { return round.cylinder[static_cast<size_t>(shot.chamber)].analyticsId; };
    round.first = Fire(round.cylinder, nullptr);
    const BaseEventController* event = GetEntity().MainController<BaseEventController>();
    if (event->TryToDoubleProc()) round.second = Fire(round.cylinder, &round.first);
    Message::Publish(EventChipsSpentMessage{ChipCost(), EventID::Bullet});
    Message::Publish(RouletteResultAnalyticsMessage(ChipCost(), chipsAfterBet, idOf(round.first),
                                                    round.second ? idOf(*round.second) : ""));
    return round;
}

void RouletteRewardInfo::Describe(Fields& fields) {
    FIELD(weight, AtLeast(0));
    FIELD(analyticsId, Required());
    FIELDS(currency);
}
void RouletteRewardGroupInfo::Describe(Fields& fields) {
    FIELD(weight, AtLeast(0));
    // A group gives one reward and may be drawn for both extras, 1 + 2 = 3, so a group of three
    // cannot run out.
    FIELD(rewards, AtLeast(3));
}
void EventRouletteSettings::Describe(Fields& fields) {
    ChipGameSettings::Describe(fields);
    FIELD(rewards, AtLeast(1));
}

}  // namespace dawn
