/*
 * Tests the merge board in two ways. The first tests set up a small board by hand, make single
 * moves and compare what lies there, often after a trip through the bytes of a save. The last one
 * plays many random moves on a board from the game's own config, keeps a tally from the board's
 * events and compares it with the tiles. In both, a level is made first and a board on top of it,
 * and a load replaces the two together, so that models and things from before belong to the old
 * level.
 */
#include <map>

#include "engine/random/Picks.h"
#include "framework/time/TimeSystem.h"
#include "game/app/tests/CityTest.h"
#include "game/merge/MergeMessages.h"
#include "game/merge/MergeRewards.h"
#include "game/merge/MergeTwoService.h"
#include "game/merge/Spawners.h"

namespace dawn {
namespace {

// Goes through real bytes, so that a field that is not saved is missed by the tests, and so that
// the result shares no timers or elements with the running level.
LevelData SavedAndLoaded(LevelModel& level) {
    LevelData data = level.ToData();
    return std::move(*std::get<0>(SaveStream::LoadFromBytes<LevelData>(SaveStream::GetBytes({&data}))));
}

// A board of three by three, with a few things to put on it.
class MergeRulesTest : public CityTest {
protected:
    MergeRulesTest() {
        // The last row of the board's text is y = 0: "~MechanicTools 0" lies at {2, 1} and is
        // blocked, "#MechanicTools 1" lies at {2, 0} and is closed. LootCrate 0 holds three things
        // in a fixed order, LootCrate 1 gives two after it is unlocked, and ScrapPile rests for
        // two minutes after three.
        Assets::Get().AddText("test.json5", R"({
            ElementGroupConfig: {
                TestTools: { id: "MechanicTools", grades: [{ canSell: true }, { canSell: true }, { canSell: true }] },
                TestBoxes: { id: "LootCrate", grades: [
                    { class: "SpawnerElementDataConfig", spawnerType: "Container",
                        elements: [[["MechanicTools", 0]], [["MechanicTools", 1]], [["MechanicTools", 0]]] },
                    { class: "SpawnerElementDataConfig", limit: 2, unlockTimer: { unlockTime: 600, resetPrice: 1 },
                        elements: [[["MechanicTools", 0]]] },
                ] },
                TestHeap: { id: "ScrapPile", grades: [
                    { class: "SpawnerElementDataConfig", useEnergy: true,
                        exhaust: { exhaustTime: 120, exhaustAmount: 3, resetPrice: 5 },
                      elements: [{ element: ["MechanicTools", 0], weight: 5 }, { element: ["MechanicTools", 1] }] }] },
                TestFruit: { id: "Pomegranate", grades: [{},
                    { spawnOnMergeMode: "Bubble", spawnOnMergeChance: 1, bubbleSkipPrice: 7 }] },
                TestTape: { id: "WildCard", grades: [{ type: "Merger", canSell: true }] },
                TestScissors: { id: "Separator", grades: [{ type: "Separator", canSell: true },
                    { type: "Separator", canSell: true }] },
            },
            MergeTwoStoreConfig: { TestStore: {} },
            MergeTwoBubblesConfig: { TestBubbles: { timerDuration: 60,
                entries: [[3, ["Separator", 0]], [10, ["MechanicTools", 0]], [25, ["WildCard", 0]]] } },
            LevelConfig: { TestLevel: {
                board: [["", "", ""], ["", "", "~MechanicTools 0"], ["", "", "#MechanicTools 1"]],
                availableElementGroups: ["TestTools", "TestBoxes", "TestHeap", "TestFruit", "TestTape", "TestScissors"],
                storage: { defaultSlotsCount: 1, slotPrices: [10, 20] }, store: "TestStore", bubbles: "TestBubbles",
            } },
        })");
        Load(nullptr);
    }
    // The board refers to the level and has to go first. References from Model and Put are no
    // longer good after this.
    void Load(const LevelData* data) {
        board.reset();
        level = std::make_unique<LevelModel>(*Assets::Get().Find<LevelConfig>("TestLevel"), data);
        board = std::make_unique<MergeBoard>(*level);
    }
    void Reload() {
        const LevelData data = SavedAndLoaded(*level);
        Load(&data);
    }
    // The group has to be one of the level's available ones, as the result is used without a
    // check.
    ElementModel& Model(ElementGroupUid group, int grade) { return *level->GetElementModel({group, grade}); }
    // Sets the tile directly and not by a drop, so none of the board's rules decide whether the
    // thing may lie there.
    ElementPtr Put(Cell cell, ElementGroupUid group, int grade = 0) {
        (*level)[cell].SetElement(Model(group, grade).CreateInstance());
        return (*level)[cell].Element();
    }
    // "MechanicTools 1", a bubble in brackets, or "".
    std::string At(Cell cell) {
        const ElementPtr& element = (*level)[cell].Element();
        if (!element) return "";
        const std::string name = Format("{0} {1}", element->Model().Group().ID(), element->Model().Grade());
        return element->Type() == ElementType::Bubble ? "(" + name + ")" : name;
    }
    TileState StateAt(Cell cell) { return (*level)[cell].State(); }
    // Counts blocked and closed tiles as well, so a fresh level already has two things.
    int Count() {
        return static_cast<int>(
            std::ranges::count_if(level->Tiles(), [](const TileModel& tile) { return tile.Element() != nullptr; }));
    }

    // Belongs to the service and not to the level, so what is spent stays spent after a Reload.
    MergeTwoEnergy& energy = *MergeTwoService::Get()->Energy();
    // Declared before the board, so that it is destroyed after it.
    std::unique_ptr<LevelModel> level;
    std::unique_ptr<MergeBoard> board;
};

using enum ElementGroupUid;
using Drop = MergeBoard::DropResult;
using Use = MergeBoard::UseResult;

TEST_F(MergeRulesTest, WhatGoesTogether) {
    struct Case {
        ElementInfoConfig dragged, partner;
        std::string result;  // in the partner's place
        int count;           // of what lies there then
    };
    // A count of 1 means that the two became one. With 2 they have changed places, which shows by
    // the dragged thing lying in the partner's place, or a Separator has split the partner:
    // MechanicTools 2 becomes MechanicTools 1 and a second thing beside it.
    const Case cases[] = {
        {{MechanicTools, 0}, {MechanicTools, 0}, "MechanicTools 1", 1},
        {{MechanicTools, 0}, {MechanicTools, 1}, "MechanicTools 0", 2},  // they change places
        {{MechanicTools, 2}, {MechanicTools, 2}, "MechanicTools 2", 2},
        {{ScrapPile, 0}, {ScrapPile, 0}, "ScrapPile 0", 2},
        {{WildCard, 0}, {MechanicTools, 1}, "MechanicTools 2", 1},
        {{MechanicTools, 1}, {WildCard, 0}, "MechanicTools 2", 1},
        {{WildCard, 0}, {MechanicTools, 2}, "WildCard 0", 2},
        {{WildCard, 0}, {Pomegranate, 0}, "WildCard 0", 2},  // can't be sold
        {{Separator, 0}, {MechanicTools, 2}, "MechanicTools 1", 2},
        {{Separator, 0}, {MechanicTools, 0}, "Separator 0", 2},
        {{WildCard, 0}, {Separator, 0}, "WildCard 0", 2},  // there is nothing below it
        {{Separator, 0}, {WildCard, 0}, "Separator 0", 2},
    };
    for (const Case& one : cases) {
        // Also takes away the two things that the level begins with, or the counts would be too
        // high by two.
        for (TileModel& tile : level->Tiles()) tile.SetElement(nullptr);
        Put({0, 0}, one.dragged.groupUid, one.dragged.grade);
        Put({1, 1}, one.partner.groupUid, one.partner.grade);
        // Has to be put together before the drop, which changes both places.
        const std::string what = At({0, 0}) + " on " + At({1, 1});
        board->Drop({0, 0}, {1, 1});
        EXPECT_EQ(At({1, 1}), one.result) << what;
        EXPECT_EQ(Count(), one.count) << what;
    }
}

TEST_F(MergeRulesTest, AMergeFreesItsTileAndUncoversItsNeighbours) {
    Put({1, 1}, MechanicTools);
    Put({0, 0}, MechanicTools, 1);
    // Three refusals, each for a reason of its own. The last is a pair that would match,
    // MechanicTools 1 on MechanicTools 1, but the partner's tile is still closed.
    EXPECT_EQ(board->Drop({2, 1}, {1, 1}), Drop::Returned) << "it is blocked";
    EXPECT_EQ(board->Drop({0, 0}, {2, 1}), Drop::Returned) << "another thing lies there";
    EXPECT_EQ(board->Drop({0, 0}, {2, 0}), Drop::Returned) << "it is closed";
    // The other MechanicTools 0 lies on the blocked tile {2, 1} and does not count.
    EXPECT_EQ(Model(MechanicTools, 0).AvailableInstances().Count(), 1) << "only what the player can use";
    // A blocked thing can't be dragged, but it can be merged with. That opens its tile and turns
    // the closed neighbour into a blocked one, which makes the next drop possible.
    EXPECT_EQ(board->Drop({1, 1}, {2, 1}), Drop::Merged);
    EXPECT_EQ(StateAt(Cell{2, 1}), TileState::Open);
    EXPECT_EQ(StateAt(Cell{2, 0}), TileState::Blocked) << "it can be seen now";
    EXPECT_EQ(board->Drop({2, 1}, {2, 0}), Drop::Merged);
    EXPECT_EQ(At({2, 0}), "MechanicTools 2");
    Reload();
    EXPECT_EQ(At({2, 0}), "MechanicTools 2");
    EXPECT_EQ(StateAt(Cell{2, 1}), TileState::Open);
    // What is left is MechanicTools 1 at {0, 0}, which was never used, and the merged one at {2,
    // 0}.
    EXPECT_EQ(Count(), 2);
}

TEST_F(MergeRulesTest, ContainersEndAndStayAsEmptyAsTheyWere) {
    Put({0, 0}, LootCrate);
    EXPECT_EQ(board->Use({0, 0}, energy), Use::Spawned);
    // The second save is made from a level that was itself just loaded, so the number of things
    // already given has to get through the load and out again.
    Reload();
    Reload();  // without anybody touching the board in between
    EXPECT_EQ(board->Use({0, 0}, energy), Use::Spawned);
    EXPECT_EQ(board->Use({0, 0}, energy), Use::Spawned);
    EXPECT_EQ(At({0, 0}), "") << "it was empty";
    // The list is 0, 1, 0. The two things of the level itself don't count, as their tiles are not
    // open.
    EXPECT_EQ(Model(MechanicTools, 0).CountAvailable(), 2);
    EXPECT_EQ(Model(MechanicTools, 1).CountAvailable(), 1) << "in the order of its list";

    Put({0, 0}, LootCrate, 1);
    EXPECT_EQ(board->Use({0, 0}, energy), Use::Nothing) << "locked";
    Pass(300);
    Reload();
    // Looked up after the Reload, which has made a new instance. Of 600 seconds 300 are left, five
    // minutes at one gem each.
    auto& locked = dynamic_cast<ITimerElement&>(*(*level)[{0, 0}].Element());
    EXPECT_NEAR(locked.Timer()->TimeLeft().TotalSeconds(), 300, 5);
    EXPECT_EQ(locked.CurrentPrice(), 5);
    locked.SkipTimer();
    // Its list has a single entry, which therefore has the smallest weight, and that is what
    // counts as rare.
    EXPECT_EQ(board->Use({0, 0}, energy), Use::SpawnedRare);
}

TEST_F(MergeRulesTest, GeneratorsRest) {
    // The pointer that Put returns is gone after this line, but the tile keeps the thing alive
    // until the Reload below.
    const auto& heap = dynamic_cast<const ITimerElement&>(*Put({0, 0}, ScrapPile));
    const BigNumber before = energy.Count();
    // The three uses reach exhaustAmount and cost one energy each.
    for (int i = 0; i < 3; ++i) EXPECT_EQ(board->Use({0, 0}, energy), Use::Spawned);
    EXPECT_EQ(energy.Count(), before - 3);
    EXPECT_EQ(board->Use({0, 0}, energy), Use::Nothing) << "it rests";
    // 120 seconds are two minutes at 5 gems, and after 60 of them one minute is left to pay for.
    EXPECT_EQ(heap.TotalPrice(), 10);
    Pass(60);
    EXPECT_EQ(heap.CurrentPrice(), 5);
    Reload();
    EXPECT_EQ(board->Use({0, 0}, energy), Use::Nothing);
    // Together with the 60 seconds before the Reload this is more than 120. Had the load begun the
    // rest anew, 62 would not be enough.
    Pass(62);
    // The weights are 5 and 1. A draw of 5 lies just past the share of the first thing and gives
    // the second, the rare one.
    Random::Engine().Script({5});
    EXPECT_EQ(board->Use({0, 0}, energy), Use::SpawnedRare);
    while (!energy.IsEmpty()) energy.SpendOne();
    // It has given only one thing since its rest, so it is the energy that stops it.
    EXPECT_EQ(board->Use({0, 0}, energy), Use::NoEnergy);
}

TEST_F(MergeRulesTest, BubblesPopOrBecomeSomethingCheaper) {
    // Merges two Pomegranate 0 into a Pomegranate 1. With a chance of 1 that merge also gives a
    // bubble, which is found among the instances of the same model. Returns null if there is none.
    const auto fruit = [this] {
        Put({0, 0}, Pomegranate);
        Put({1, 1}, Pomegranate);
        board->Drop({0, 0}, {1, 1});
        for (const ElementPtr& one : Model(Pomegranate, 1).AvailableInstances()) {
            if (one->Type() == ElementType::Bubble) return one;
        }
        return ElementPtr();
    };
    ElementPtr bubble = fruit();
    ASSERT_TRUE(bubble);
    const Cell cell = bubble->CurrentPosition();
    EXPECT_EQ(Model(Pomegranate, 1).CountAvailable(), 1) << "a bubble is none yet";
    (*level)[{1, 1}].SetElement(nullptr);
    fruit();
    // The two things of the level, the newly merged fruit and the bubble from the first merge,
    // which is still waiting.
    EXPECT_EQ(Count(), 3 + 1) << "there is one bubble of a kind";
    dynamic_cast<ITimerElement&>(*bubble).SkipTimer();
    EXPECT_EQ(At(cell), "Pomegranate 1");
    // The bubble is no longer on the board, but the test still holds it. Neither a second skip nor
    // the end of its 60 seconds may change the tile again.
    dynamic_cast<ITimerElement&>(*bubble).SkipTimer();
    Pass(61);
    EXPECT_EQ(At(cell), "Pomegranate 1") << "it ends once";

    for (TileModel& tile : level->Tiles()) tile.SetElement(nullptr);
    bubble = fruit();
    const Cell other = bubble->CurrentPosition();
    // Let go before the Reload, since it belongs to the level that is replaced there.
    bubble = nullptr;
    Reload();
    EXPECT_EQ(At(other), "(Pomegranate 1)");
    // Saved while the bubble still waits, so that one wait can end twice: first on the running
    // board and then during the load.
    const LevelData away = SavedAndLoaded(*level);
    Pass(61);
    // The price of 7 is above the first entry, 3, and not above the second, 10, so the second one
    // is given.
    EXPECT_EQ(At(other), "MechanicTools 0") << "for a price of 7";
    Load(&away);
    EXPECT_EQ(At(other), "MechanicTools 0") << "its time ran out while the game was closed";
}

TEST_F(MergeRulesTest, SavesOfOtherBoardsAreTakenAsFarAsTheyFit) {
    LevelData data = SavedAndLoaded(*level);
    // Grade 9 does not exist and becomes the highest, 2. So the two rewards of grade 9 and the
    // three of grade 2 add up to five of one model.
    data.tiles[0].element = std::make_shared<ElementData>(ElementInfoConfig{MechanicTools, 9});
    data.rewards = {{std::make_shared<ElementData>(ElementInfoConfig{MechanicTools, 9}), 2},
                    {std::make_shared<ElementData>(ElementInfoConfig{MechanicTools, 2}), 3}};
    // The level gives one slot by default, but all three saved ones are kept.
    data.storage.slots.assign(3, ElementData({MechanicTools, 7}));
    Load(&data);
    EXPECT_EQ(At({0, 0}), "MechanicTools 2");
    EXPECT_EQ(level->GetCurrentReward(), std::pair(&Model(MechanicTools, 2), 5));
    EXPECT_EQ(level->Storage().CountOf(Model(MechanicTools, 2)), 3);

    // With 8 tiles for 9 places the saved board is dropped as a whole, while rewards and storage
    // are still read. Bike is not among the level's groups, so its reward and its slot are left
    // out.
    data.tiles.pop_back();
    data.rewards.emplace_back(std::make_shared<ElementData>(ElementInfoConfig{Bike, 0}), 1);
    data.storage.slots[0].groupID = Bike;
    Load(&data);
    EXPECT_EQ(Count(), 2) << "the board begins anew";
    EXPECT_EQ(level->GetCurrentReward().second, 5);
    EXPECT_EQ(level->Storage().CountOf(Model(MechanicTools, 2)), 2);
    log.Take();
}

TEST_F(MergeRulesTest, AFullBoardTakesNothing) {
    level->AddReward(&Model(WildCard, 0));
    // MechanicTools 2 is the highest grade, so nothing can merge and make room.
    for (TileModel& tile : level->Tiles()) {
        tile.SetState(TileState::Open);
        Put(tile.Position(), MechanicTools, 2);
    }
    Put({0, 0}, ScrapPile);
    Put({1, 0}, Separator);
    EXPECT_EQ(board->Use({0, 0}, energy), Use::BoardFull);
    EXPECT_FALSE(board->TakeReward(Model(WildCard, 0)));
    EXPECT_EQ(level->GetRewardsCount(&Model(WildCard, 0)), 1);
    EXPECT_EQ(board->Drop({1, 0}, {1, 1}), Drop::Moved) << "there is no place for the second half";
    EXPECT_EQ(Count(), 9);

    // Holding the pointer keeps the instance alive after it has left the board, so its model can
    // still be asked for at the end.
    const ElementPtr stored = (*level)[{2, 2}].Element();
    EXPECT_TRUE(board->Store(stored));
    EXPECT_FALSE(board->Store(stored)) << "it is gone";
    EXPECT_EQ(Count(), 8);
    // Takes the one tile that storing has freed. The board is full again, so the stored thing has
    // to stay in its slot.
    EXPECT_TRUE(board->TakeReward(Model(WildCard, 0)));
    EXPECT_FALSE(board->TakeFromStorage(*level->Storage().Slots()[0]));
    EXPECT_EQ(level->Storage().CountOf(stored->Model()), 1);
}

// ---- the game's own board ----

// Somebody who does whatever comes to his mind. What lies there must always be what was put there and not taken.
TEST_F(CityTest, NothingDoublesAndNothingIsLost) {
    using Things = std::map<std::string, int>;
    // A bubble gets a name of its own, so that one that turns into its thing shows up as a change
    // in the tally.
    const auto nameOf = [](const ElementModelInstance& one) {
        return Format("{0} {1}{2}", one.Model().Group().ID(), one.Model().Grade(),
                      one.Type() == ElementType::Bubble ? " bubble" : "");
    };
    const LevelConfig& config = *Assets::Get().FindAll<LevelConfig>().front();
    std::unique_ptr<LevelModel> level;
    std::unique_ptr<MergeBoard> board;
    // Kept from the events of the board alone, while onBoard reads the tiles. A thing that appears
    // or goes without an event makes the two differ.
    Things expected;
    int gone = 0;
    Lifetime following;
    // Erases what comes to zero, or equal tallies would not compare as equal. A number below zero
    // stays and shows the mistake.
    const auto count = [](Things& things, const std::string& name, int change) {
        if ((things[name] += change) == 0) things.erase(name);
    };
    // Also checks that each thing knows its own place, and that its model lists it as available
    // exactly when the tile is open.
    const auto onBoard = [&] {
        Things things;
        for (const TileModel& tile : level->Tiles()) {
            if (!tile.Element()) continue;
            count(things, nameOf(*tile.Element()), 1);
            EXPECT_EQ(tile.Element()->CurrentPosition(), tile.Position());
            EXPECT_EQ(tile.Element()->Model().AvailableInstances().Contains(tile.Element()),
                      tile.State() == TileState::Open);
        }
        return things;
    };
    // Subscribes after the board is made, so what happens during the load does not reach the
    // tally. The tally itself is not reset, so a thing lost in a save shows up later.
    const auto load = [&](const LevelData* data) {
        board.reset();
        level = std::make_unique<LevelModel>(config, data);
        board = std::make_unique<MergeBoard>(*level);
        following.Renew();
        board->OnPlaced().Subscribe(
            following, [&](const MergeBoard::Placed& placed) { count(expected, nameOf(*placed.element), 1); });
        board->OnRemoved().Subscribe(following, [&](const MergeBoard::Removed& removed) {
            ++gone;
            count(expected, nameOf(*removed.element), -1);
        });
    };
    load(nullptr);
    expected = onBoard();
    MergeTwoEnergy& energy = *MergeTwoService::Get()->Energy();
    // A fixed seed, so that the choice of moves starts the same in each run.
    Random random(7);
    // The upper bound is not drawn itself, so the cell is on the board.
    const auto anyCell = [&] { return Cell{random.Int(0, level->Width()), random.Int(0, level->Height())}; };
    int merges = 0;
    // A thing of grade g counts 2 to the power of g, as two of one grade make one of the next.
    // Three of grade 2 count 12. Moving something between board, storage and rewards must not
    // change the sum.
    const auto worth = [&] {  // of all that is there, in storage and still to come
        double sum = 0;
        level->ForEachModel([&](ElementModel& model) {
            sum += std::ldexp(level->GetRewardsCount(&model) + level->Storage().CountOf(model), model.Grade());
        });
        for (const TileModel& tile : level->Tiles())
            sum += tile.Element() ? std::ldexp(1.0, tile.Element()->Model().Grade()) : 0;
        return sum;
    };

    struct ToCome {
        int held = 0;        // what containers and limited generators still have in them
        double seconds = 0;  // that things have to wait
        int popped = 0;      // bubbles whose time is over
    };
    // With after it tells what should be left once that many seconds have gone by. A wait of 90
    // seconds with 60 away counts 30; one of 40 counts 0, and if it is a bubble, it has popped.
    const auto toCome = [&](double after = 0) {
        ToCome sum;
        for (const TileModel& tile : level->Tiles()) {
            if (tile.State() != TileState::Open) continue;  // nobody can use it yet
            if (const auto* container = dynamic_cast<const ContainerModelInstance*>(tile.Element().get()))
                sum.held += container->InteractionsLeft();
            const auto* waiting = dynamic_cast<const ITimerElement*>(tile.Element().get());
            if (!waiting || waiting->TimerExpired()) continue;
            const double left = waiting->Timer()->TimeLeft().TotalSeconds() - after;
            sum.seconds += std::max(left, 0.0);
            sum.popped += left <= 0 && tile.Element()->Type() == ElementType::Bubble;
        }
        return sum;
    };

    // Of 100 moves about 45 are drops, 30 uses, 5 skipped timers and 8 go to or from storage. Two
    // are of the last kind, of which one in five saves and loads, some 400 in all.
    for (int move = 0; move < 100'000; ++move) {
        const Cell cell = anyCell();
        const double before = worth();
        const int kind = random.Int(0, 100);
        if (kind < 45) {
            const auto pair = board->FindPossibleMerge();
            gone = 0;
            // Takes a merge that is known to be possible two times out of three, as two random
            // cells seldom match.
            const auto result =
                pair && random.Int(0, 3) ? board->Drop(pair->first, pair->second) : board->Drop(cell, anyCell());
            const bool isMerged = result == MergeBoard::DropResult::Merged;
            merges += isMerged;
            // A merge uses up both things. Whatever else the drop did, it must not remove
            // anything.
            EXPECT_EQ(gone, isMerged ? 2 : 0);
        } else if (kind < 75) {
            if (energy.IsEmpty()) energy.Add(100);
            // This copy keeps the container alive after its last thing, so it can still be asked
            // how much is left. With 1 left before, the tile must no longer hold it; with 3 it
            // must.
            const ElementPtr used = (*level)[cell].Element();
            const auto* container = dynamic_cast<const ContainerModelInstance*>(used.get());
            const int left = container ? container->InteractionsLeft() : 0;
            const auto result = board->Use(cell, energy);
            if (container && (result == Use::Spawned || result == Use::SpawnedRare)) {
                EXPECT_EQ(container->InteractionsLeft(), left - 1);
                EXPECT_EQ((*level)[cell].Element() == used, left > 1) << "it goes with the last thing in it";
            }
        } else if (kind < 80) {
            // The copy matters here as well: a bubble whose timer is skipped gives up its tile
            // during the call.
            const ElementPtr element = (*level)[cell].Element();
            if (auto* waiting = dynamic_cast<ITimerElement*>(element.get())) waiting->SkipTimer();
        } else if (kind < 84) {
            const ElementPtr element = (*level)[cell].Element();
            if (element && (*level)[cell].State() == TileState::Open && board->Store(element))
                EXPECT_DOUBLE_EQ(worth(), before);
        } else if (kind < 88) {
            const auto& slots = level->Storage().Slots();
            if (board->TakeFromStorage(*slots[static_cast<size_t>(random.Int(0, static_cast<int>(slots.size())))]))
                EXPECT_DOUBLE_EQ(worth(), before);
        } else if (kind < 91) {
            // A new reward adds to the worth, so nothing is compared here.
            level->AddReward(
                level->GetElementModel({static_cast<ElementGroupUid>(random.Int(1, 19)), random.Int(0, 2)}));
        } else if (kind < 96) {
            ElementModel* next = level->GetCurrentReward().first;
            if (next && board->TakeReward(*next)) EXPECT_DOUBLE_EQ(worth(), before);
        } else if (kind < 98) {
            board->Sell(cell);
        } else if (random.Int(0, 5) == 0) {
            // Half of the time this is 0 and tests a plain save and load; otherwise it is up to an
            // hour.
            const double away = random.Int(0, 2) * random.Int(0, 3600);
            const ToCome then = toCome(away);
            const size_t things = static_cast<size_t>(
                std::ranges::count_if(level->Tiles(), [](const TileModel& tile) { return !!tile.Element(); }));
            // Saved before the sleep, so the loaded level has to work out by itself what has
            // happened in the meantime.
            const LevelData data = SavedAndLoaded(*level);
            host.Sleep(away);
            load(&data);
            EXPECT_NEAR(toCome().seconds, then.seconds, 1);
            // What a bubble leaves has another name and maybe another grade, so neither the tally
            // nor the worth can be foretold. Only the number of things has to stay the same, and
            // the tally is read anew.
            if (then.popped > 0) {  // each leaves one thing
                expected = onBoard();
                EXPECT_EQ(std::ranges::count_if(level->Tiles(), [](const TileModel& tile) { return !!tile.Element(); }),
                          things);
            } else {
                EXPECT_DOUBLE_EQ(worth(), before);
                EXPECT_EQ(toCome().held, then.held);
            }
        }
        // Stops at the first difference, since all later ones would follow from it. The cause may
        // lie up to 19 moves before the one that is named.
        if (move % 20 == 0) ASSERT_EQ(onBoard(), expected) << "after " << move << " moves, the last of kind " << kind;
    }
    // Guards the test itself: of about 45,000 drops at least one in nine has to merge, or the play
    // has hardly tried the rules.
    EXPECT_GT(merges, 5'000);
}

}  // namespace
}  // namespace dawn
