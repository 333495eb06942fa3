#pragma once

#include "framework/assets/SpriteLoader.h"
#include "framework/entities/EntityController.h"
#include "framework/ui/UiElementType.h"
#include "game/events/EventScreenIds.h"
#include "game/modes/EventsMode.h"
#include "game/rewards/RewardDisplay.h"

// Games of chance that cost an event's chips. Whoever plays pays first. Then a game is over at once: it draws and says
// what happened. A screen takes its time to show it, and lets each prize arrive when the player sees it.
//
//     if (price.TrySpend(EventGambling(EventID::Ranch))) Show(game.Play());
//     ...
//     game.PayNext();
namespace dawn {

// What chips of an event are spent on.
CurrencySpendContext EventGambling(EventID event);

// What the screens of all of them need. The game of the loaded event is registered as this service.
class IChipMechanic {
public:
    virtual ~IChipMechanic() = default;
    // The raised bet: it multiplies the cost and the reward.
    virtual Property<bool>& Modified() = 0;
    virtual int ModifierCost() const = 0;
    virtual int ChipCost() const = 0;
    // The screen where the game is played.
    virtual UiElementType Screen() const = 0;
    dawn::Currency Currency() const { return dawn::Currency::EventChipResource; }

    bool isTutorial = false;  // the result is fixed beforehand
};

struct ChipGameSettings : SettingsComponent {
    int baseCost = 10, modifier = 2;
    int hoursToEventFinish = 0;  // who comes so late is a late starter
    void Describe(Fields& fields) override;
};
struct ChipGameStatus : Component {
    bool everLoaded = false, lateStarted = false;
    std::vector<SingleCurrencyInstance> owed;  // what was won, and has not been shown yet

protected:
    void SaveOwed(SaveStream& s);
};

class ChipGameController : public EntityController, public IEventPart, public IChipMechanic {
public:
    Property<bool>& Modified() override { return modified; }
    int ModifierCost() const override { return game->modifier; }
    int ChipCost() const override { return game->baseCost * Factor(); }

    void PayNext();
    // Pays all that is owed, also what a program that ended too early left open.
    void PayAll();

    void BeforeLoad(Lifetime& whileLoaded) override;
    void Load() override;

protected:
    void Take(const ChipGameSettings* settings, ChipGameStatus& itsStatus) {
        game = settings;
        gameStatus = &itsStatus;
    }
    int Factor() const { return modified ? game->modifier : 1; }
    void Owe(const SingleCurrencyInstance& prize) { gameStatus->owed.push_back(prize); }
    static int ChipsLeft();

private:
    const ChipGameSettings* game = nullptr;
    ChipGameStatus* gameStatus = nullptr;
    Property<bool> modified;
};

// What can be won, as it is worth now: some grows with the city.
std::shared_ptr<IRewardInfo> PrizeNow(ManagedCurrencyInfo prize, int factor = 1);

// ---- three cards out of a barn ----

#define CARD_SUITS(X) X(Chip, 0) X(Cash, 1) X(Horseshoes, 2) X(Star, 3) X(Joker, 4)
NAMED_ENUM(CardSuit, int32_t, CARD_SUITS)

struct BlackjackCardInfo {
    CardSuit suit = CardSuit::Chip;
    SpriteSource suitIcon;
    std::vector<float> slotsWeight;  // the last also counts for the slots after it
    float GetWeight(int slot) const;
    void Describe(Fields& fields);
};
// Cards have the first combination in the table whose suits they show. A single joker stands in for one suit of three.
struct BlackjackCombinationInfo {
    std::vector<CardSuit> requiredSuits;
    ManagedCurrencyInfo reward;
    std::string id;  // the name for analytics

    bool IsFullCombination() const { return requiredSuits.size() == 3; }
    bool IsFullJokerCombination() const;
    bool IsMatch(const std::vector<CardSuit>& suits, bool& hasJoker) const;
    void Describe(Fields& fields);
};
struct EventBlackjackSettings : ChipGameSettings {
    // Other cards come for a while after three jokers, and for late starters.
    int jokerCombinationImmunity = 0;
    CardSuit jokerTriggerCardSuit = CardSuit::Joker, lateStartCardSuit = CardSuit::Joker;
    std::vector<float> jokerTriggerCardWeightModifiers, lateStartCardWeightModifiers;  // added to weights, by slot
    std::vector<BlackjackCardInfo> blackjackCards;
    std::vector<BlackjackCombinationInfo> blackjackCombinations;
    void Describe(Fields& fields) override;
};
struct EventBlackjackStatus : ChipGameStatus {
    int jokerCombinationImmunity = 0;
    void Save(SaveStream& s) override;
};

class EventBlackjackController : public ChipGameController {
public:
    static constexpr int MaxSlots = 3;
    struct Hand {
        std::vector<const BlackjackCardInfo*> cards;
        const BlackjackCombinationInfo* combination = nullptr;  // none when nothing is won
        bool hasJoker = false;                                  // a joker stood in for a card
        SingleCurrencyInstance reward;
    };
    void SetEntity(Entity& e) override;
    UiElementType Screen() const override { return Screens::EventBlackjackScreen; }
    Hand Play();

    const std::vector<BlackjackCombinationInfo>& Combinations() const { return settings->blackjackCombinations; }
    SpriteSource GetSuitIcon(CardSuit suit) const;
    void BeforeLoad(Lifetime& whileLoaded) override;
    void OnEventFinished() override { *status = {}; }

private:
    std::vector<const BlackjackCardInfo*> DealCards() const;
    const BlackjackCardInfo* GetRandomCardForSlot(int slot) const;
    float CalculateCardWeight(const BlackjackCardInfo& card, int slot) const;
    void CountDownJokers(const Hand& hand);

    const EventBlackjackSettings* settings = nullptr;
    EventBlackjackStatus* status = nullptr;
};

// ---- a bullet out of a cylinder ----

struct RouletteRewardInfo {
    float weight = 1;
    std::string analyticsId;  // no other reward has it
    ManagedCurrencyInfo currency;
    void Describe(Fields& fields);
};
struct RouletteRewardGroupInfo {
    float weight = 1;
    std::vector<RouletteRewardInfo> rewards;
    void Describe(Fields& fields);
};
struct EventRouletteSettings : ChipGameSettings {
    std::vector<RouletteRewardGroupInfo> rewards;
    void Describe(Fields& fields) override;
};
struct EventRouletteStatus : ChipGameStatus {
    void Save(SaveStream& s) override {
        s(everLoaded, lateStarted);
        SaveOwed(s);
    }
};

class EventRouletteController : public ChipGameController {
public:
    struct Shot {
        int chamber = -1;
        SingleCurrencyInstance reward;
    };
    struct Round {
        std::vector<RouletteRewardInfo> cylinder;  // one of each group and two more
        Shot first;
        std::optional<Shot> second;  // with luck, the same chamber again pays double
    };
    void SetEntity(Entity& e) override;
    UiElementType Screen() const override { return Screens::EventRouletteScreen; }
    Round Play();
    // All that can be won, group by group.
    std::vector<RouletteRewardInfo> AllRewards() const;
    std::vector<RouletteRewardInfo> GenerateRewardsPool() const;
    void BeforeLoad(Lifetime& whileLoaded) override;
    void OnEventFinished() override { *status = {}; }

private:
    Shot Fire(const std::vector<RouletteRewardInfo>& cylinder, const Shot* before);
    const EventRouletteSettings* settings = nullptr;
    EventRouletteStatus* status = nullptr;
};

}  // namespace dawn
