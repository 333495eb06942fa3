/*
 * Carries out the moves on a LevelModel: dragging, tapping, selling, storing, delivering, and the
 * end of bubbles. New things reach a tile through Place and leave it through Remove, which change
 * the tile first and then tell the streams and the message service, so listeners find the model
 * already changed; a plain move is a Swap and goes through neither. Each move checks its
 * conditions before it changes the tiles. Bubbles end later, by timer or by message, and both ways
 * meet in EndBubble.
 */
#include "game/merge/MergeBoard.h"

#include <algorithm>

#include "engine/random/Picks.h"
#include "framework/core/MessageService.h"
#include "game/merge/MergeMessages.h"
#include "game/merge/MergeTwoService.h"

namespace dawn {

MergeBoard::MergeBoard(LevelModel& level) : level(level) {
    // The message may name a bubble that is no longer on this board; Remove then returns false and
    // nothing happens. A popped bubble leaves the very thing it held.
    Message::Receive<PopBubbleMessage>().Subscribe(life, [this](const PopBubbleMessage& popped) {
        EndBubble(*popped.bubbleInstance, &popped.bubbleInstance->Model());
    });
    // Things that were on the tiles before the board existed never went through Place, so their
    // bubbles are followed here.
    for (const TileModel& tile : level.Tiles()) {
        if (tile.Element()) FollowBubble(tile.Element());
    }
}

// ---- where ----

bool MergeBoard::IsFree(Cell cell) const {
    return level.IsValid(cell) && level[cell].State() == TileState::Open && !level[cell].Element();
}

// Ring r holds the cells whose larger distance in x or y is r, so a diagonal neighbour counts as
// near as a straight one. Cells outside the board are turned down by IsFree. No two cells of the
// board are further apart than the longer side less one, which is where the search ends.
std::optional<Cell> MergeBoard::GetNearestFreeTile(Cell origin, bool includeOrigin) const {
    if (includeOrigin && IsFree(origin)) return origin;
    const auto [x, y] = origin;
    for (int r = 1; r < std::max(level.Width(), level.Height()); ++r) {
        for (int k = 0; k <= 2 * r; ++k) {
            // One cell from each of the four sides, moving along with k. Around {2, 2} with r = 1,
            // k = 0 gives {1, 3}, {1, 1}, {3, 1} and {1, 1} again: corners come up twice, which
            // does no harm.
            for (const Cell cell :
                 {Cell{x - r + k, y + r}, {x - r + k, y - r}, {x + r, y - r + k}, {x - r, y - r + k}}) {
                if (IsFree(cell)) return cell;
            }
        }
    }
    return {};
}

// ---- merging ----

ElementModel* MergeBoard::MergeResult(Cell one, Cell other) const {
    if (!level.IsValid(one) || !level.IsValid(other) || one == other) return nullptr;
    // The two cells are not alike: the dragged thing must lie on an open tile, while its target
    // may also be blocked.
    if (level[one].State() != TileState::Open || level[other].State() == TileState::Closed) return nullptr;
    const ElementPtr &first = level[one].Element(), &second = level[other].Element();
    if (!first || !second || first->Type() == ElementType::Bubble || second->Type() == ElementType::Bubble)
        return nullptr;
    if (!first->CanMergeWith(*second) && !second->CanMergeWith(*first)) return nullptr;
    const bool isTool = first->Type() == ElementType::Merger || first->Type() == ElementType::Separator;
    // The grade is taken from the thing that is worked on, not from the tool. Grade 3 becomes 4
    // with a merger and 2 with a separator, whichever of the two was dragged.
    const ElementModel& source = (isTool ? second : first)->Model();
    const bool separates = first->Type() == ElementType::Separator || second->Type() == ElementType::Separator;
    return level.GetElementModel({source.Group().ID(), source.Grade() + (separates ? -1 : 1)});
}
bool MergeBoard::CanMerge(Cell one, Cell other) const { return MergeResult(one, other) != nullptr; }

MergeBoard::DropResult MergeBoard::Drop(Cell from, Cell to) {
    if (!level.IsValid(from) || !level.IsValid(to) || from == to || !level[from].Element() ||
        level[from].State() != TileState::Open) {
        return DropResult::Returned;
    }
    // Call this only once MergeResult has given something, since it reads the elements of both
    // tiles unchecked.
    const auto separates = [&] {
        return level[from].Element()->Type() == ElementType::Separator ||
               level[to].Element()->Type() == ElementType::Separator;
    };
    // A separator yields two things: one is placed near the target here, the other on the target
    // by Merge. Without a free tile nothing is merged, and the drop goes on as a plain swap if the
    // target is open.
    ElementModel* result = MergeResult(from, to);
    if (result &&
        (!separates() || PlaceNear(to, result->CreateInstance()))) {  // the second half needs a place of its own
        Merge(from, to, *result);
        return DropResult::Merged;
    }
    // Reached when nothing merged. An empty open target takes the thing, a filled one swaps with
    // it, and a blocked or closed one sends it back.
    if (level[to].State() != TileState::Open) return DropResult::Returned;
    level.Swap(from, to);
    return DropResult::Moved;
}

void MergeBoard::Merge(Cell first, Cell second, ElementModel& result) {
    // Published before anything changes: both elements must still be on their tiles to be named,
    // and the second tile's state must be the one from before OpenTiles.
    Message::Publish(MergeTwoElementMergedMessage{&level[first].Element()->Model(), &level[second].Element()->Model(),
                                                  &result, level[second].State()});
    Remove(level[first].Element(), false);
    Remove(level[second].Element(), false);
    OpenTiles(second);
    Place(second, {result.CreateInstance(), SpawnType::FromMerge, {}, {}});
    SpawnBonus(result, second);
}

// The tile itself is free, and those beside it can be seen.
void MergeBoard::OpenTiles(Cell merged) {
    const auto change = [this](Cell cell, TileState state) {
        // Without a change of state there is no signal, so a blocked neighbour that stays blocked
        // is not announced again.
        if (level[cell].State() == state) return;
        level[cell].SetState(state);
        tileChanged.Emit(cell);
    };
    change(merged, TileState::Open);
    for (const Cell cell :
         {Cell{merged.x - 1, merged.y}, {merged.x + 1, merged.y}, {merged.x, merged.y - 1}, {merged.x, merged.y + 1}}) {
        // Only the four straight neighbours are uncovered. One with a thing on it becomes blocked,
        // so that it can be merged onto but not dragged; an empty one opens fully.
        if (level.IsValid(cell) && level[cell].State() != TileState::Open)
            change(cell, level[cell].Element() ? TileState::Blocked : TileState::Open);
    }
}

void MergeBoard::SpawnBonus(ElementModel& result, Cell near) {
    const auto bonus = result.BonusSpawn();
    if (!bonus) return;
    const auto& available = result.AvailableInstances().Items();
    // A bubbled bonus holds another of the merge's own result, and none comes while a bubble of
    // that kind is among the available things.
    if (bonus->bubbled &&
        std::ranges::any_of(available, [](const ElementPtr& one) { return one->Type() == ElementType::Bubble; }))
        return;
    ElementModel* model = bonus->bubbled ? &result : level.GetElementModel(bonus->element);
    // The chance is rolled only when there is something to give. If no tile is free afterwards,
    // the bonus is left out.
    if (!model || Random::Engine().Float() > bonus->chance) return;
    PlaceNear(near, bonus->bubbled ? model->CreateBubble(level.BubblesConfig()) : model->CreateInstance());
}

std::optional<std::pair<Cell, Cell>> MergeBoard::FindPossibleMerge() const {
    std::vector<ElementPtr> open, blocked;
    for (const TileModel& tile : level.Tiles()) {
        const ElementPtr& element = tile.Element();
        if (!element || tile.State() == TileState::Closed || element->Type() == ElementType::Bubble ||
            element->Model().IsMaxGrade())
            continue;
        (tile.State() == TileState::Open ? open : blocked).push_back(element);
    }
    // Shuffled so that repeated calls don't keep naming the same pair.
    Shuffle(open);
    // The first cell of the pair is from an open tile in both rounds, as MergeResult demands. In
    // the second round the list is searched against itself, hence the check that a thing isn't
    // paired with itself.
    for (const auto* others : {&blocked, &open}) {
        for (const ElementPtr& one : open) {
            const auto other = std::ranges::find_if(
                *others, [&](const ElementPtr& each) { return each != one && &each->Model() == &one->Model(); });
            if (other != others->end()) return std::pair(one->CurrentPosition(), (*other)->CurrentPosition());
        }
    }
    return {};
}

// ---- coming ----

void MergeBoard::Place(Cell cell, Placed what) {
    // Doesn't look at what lies on the cell, so callers must pass one that is free.
    const ElementPtr element = what.element;
    level[cell].SetElement(element);
    FollowBubble(element);
    placed.Emit(what);
    if (element->Type() != ElementType::Bubble) Message::Publish(MergeTwoElementAddedMessage{&element->Model()});
}

bool MergeBoard::PlaceNear(Cell origin, ElementPtr element) {
    const auto cell = GetNearestFreeTile(origin, false);
    if (cell) Place(*cell, {std::move(element), SpawnType::FromMerge, origin, {}});
    return cell.has_value();
}

bool MergeBoard::PlaceInTheMiddle(ElementModel& model, SpawnType type, SceneObject* from) {
    const auto cell = GetNearestFreeTile(Middle(), true);
    if (cell) Place(*cell, {model.CreateInstance(), type, {}, from});
    return cell.has_value();
}

bool MergeBoard::TakeReward(ElementModel& model, SceneObject* from) {
    // The reward is spent only after it has found a place, so a full board leaves it waiting.
    if (level.GetRewardsCount(&model) <= 0 || !PlaceInTheMiddle(model, SpawnType::Default, from)) return false;
    level.SpendReward(&model);
    Message::Publish(
        AnalyticsEvent("merger_reward", {{"chain_id", NameOf(model.Group().ID())}, {"element_number", model.Grade()}}));
    return true;
}

bool MergeBoard::TakeFromStorage(StorageModel::Slot& slot, SceneObject* from) {
    if (!slot.element || !PlaceInTheMiddle(*slot.element, SpawnType::FromStorage, from)) return false;
    slot.element = nullptr;
    return true;
}

// ---- going ----

bool MergeBoard::IsThere(const ElementModelInstance& element) const {
    const Cell cell = element.CurrentPosition();
    // Compares the instance itself, not its kind: another thing of the same model on that tile
    // doesn't count.
    return level.IsValid(cell) && level[cell].Element().get() == &element;
}

// Takes the pointer by value, so the thing outlives its tile's hold on it and can still be handed
// to the listeners.
bool MergeBoard::Remove(ElementPtr element, bool withEffect, SceneObject* to) {
    if (!IsThere(*element)) return false;
    level[element->CurrentPosition()].SetElement(nullptr);
    removed.Emit({element, withEffect, to});
    Message::Publish(MergeTwoElementRemovedMessage{&element->Model()});
    return true;
}

bool MergeBoard::CanStore(const ElementModelInstance& element) const {
    return element.Type() != ElementType::Bubble && element.Type() != ElementType::Spawner &&
           level.Storage().HasFreeSlot();
}
bool MergeBoard::Store(ElementPtr element) {
    // The order matters: the free slot is made sure of before the thing leaves the board, and it
    // is stored only if it really was there.
    return CanStore(*element) && Remove(element, false) && level.Storage().TryAddToFreeSlot(element->Model());
}

bool MergeBoard::Sell(Cell cell, SceneObject* sender) {
    const ElementPtr element =
        level.IsValid(cell) && level[cell].State() == TileState::Open ? level[cell].Element() : nullptr;
    if (!element || !element->Model().CanSell() || element->Type() == ElementType::Bubble) return false;
    const ManagedCurrencyInfo* price = element->Model().SellPrice();
    // Payment comes after the removal, so a thing that is already gone is not paid for. One
    // without a price is still removed, and counts as sold.
    if (!Remove(element, true)) return false;
    if (!price) return true;
    ResourceReward paid(price->GetValue());
    paid.Claim();
    paid.OnAfterClaimed(sender);
    return true;
}

bool MergeBoard::CompleteOrder(OrdersChainModel& client, SceneObject* sender, const std::vector<SceneObject*>& goals) {
    const OrderModel* order = client.CurrentOrder();
    // The order is fetched before it is completed, because its goals are needed afterwards to
    // choose what leaves the board.
    if (!order || !client.TryCompleteCurrentOrder(sender)) return false;
    for (size_t i = 0; i < order->Goals().size(); ++i) {
        const auto& available = order->Goals()[i].element->AvailableInstances();
        // Takes the first available thing for each goal. Where fewer scene objects than goals were
        // passed, the rest leave without a target.
        if (!available.IsEmpty()) Remove(available[0], false, i < goals.size() ? goals[i] : nullptr);
    }
    Message::Publish(MergeTwoGrantClientRewardMessage{&client});
    return true;
}

// ---- tapping ----

MergeBoard::UseResult MergeBoard::Use(Cell cell, MergeTwoEnergy& energy) {
    const ElementPtr element =
        level.IsValid(cell) && level[cell].State() == TileState::Open ? level[cell].Element() : nullptr;
    if (!element || element->Type() == ElementType::Bubble) return UseResult::Nothing;
    if (const auto* consumable = As<ConsumableModel>(&element->Model())) {
        // Removed first, so its tile is already empty while the effect runs. The model belongs to
        // its group and not to the instance, so the pointer stays good.
        Remove(element, true);
        consumable->Consume();
        return UseResult::Consumed;
    }
    auto* spawner = As<SpawnerModelInstance>(element.get());
    if (!spawner) return UseResult::Nothing;
    // Energy, item and free tile are all checked before ConsiderSpawn, so a refused tap costs no
    // energy and places nothing.
    if (spawner->Spawner().UseEnergy() && energy.IsEmpty()) return UseResult::NoEnergy;
    const SpawnedItem item = spawner->GetItem();
    if (!item.model) return UseResult::Nothing;
    const auto free = GetNearestFreeTile(cell, false);
    if (!free) return UseResult::BoardFull;

    spawner->ConsiderSpawn();
    if (spawner->Spawner().UseEnergy()) energy.SpendOne();
    Place(*free, {item.model->CreateInstance(), SpawnType::Default, cell, {}});
    // The spawner goes only after its last item is placed, so that item lands beside it and not on
    // its tile. The local pointer keeps it alive for the message below.
    if (spawner->IsEmpty()) Remove(element, true);
    Message::Publish(MergeTwoElementSpawnedMessage{&element->Model(), item.model});
    return item.isRare ? UseResult::SpawnedRare : UseResult::Spawned;
}

// ---- bubbles ----

void MergeBoard::FollowBubble(const ElementPtr& element) {
    auto* bubble = As<BubbleModelInstance>(element.get());
    if (!bubble) return;
    const auto end = [this, bubble] {
        // Left to its timer, a bubble turns into what the config names for its price, not into
        // what it holds.
        EndBubble(*bubble, level.GetElementModel(bubble->BubblesConfig().GetElement(bubble->TotalPrice())));
    };
    // Its time may have run out before anyone subscribed, as with a saved bubble, so it ends at
    // once.
    if (bubble->TimerExpired()) return end();
    bubble->OnTimerEnd().Subscribe(life, end);
}

// A bubble ends once: whoever comes later finds that it is gone.
void MergeBoard::EndBubble(BubbleModelInstance& bubble, ElementModel* left) {
    const ElementPtr keep = bubble.shared_from_this();
    const Cell cell = bubble.CurrentPosition();
    // The cell was read before the removal and is checked again after it, because listeners to the
    // removal may have filled it. Where left is null, the bubble just goes.
    if (Remove(keep, true) && left && IsFree(cell)) Place(cell, {left->CreateInstance(), SpawnType::FromMerge, {}, {}});
}

}  // namespace dawn
