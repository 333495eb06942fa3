/*
 * Runs the lists from which a player gets quests. Finite lists load the entries not yet paid for,
 * begin some of them and drop each one when its reward is taken; their variants differ in which
 * quests begin and when. The endless list instead moves a few slots round and round its entries
 * and saves where each slot stands. Load comes before Begin, and Unload clears what both have
 * built. Quests report back through OnQuestStateChanged, often in the middle of a loop here, so
 * many loops walk over copies.
 */
#include "game/quests/QuestLists.h"

#include "engine/content/Assets.h"
#include "engine/text/Format.h"
#include "framework/core/MessageService.h"
#include "framework/core/SavedNumbers.h"
#include "framework/scenarios/ScenarioData.h"

namespace dawn {

void QuestList::Describe(Fields& fields) { FIELDS(endless, hidden, quests); }

// ---- quests that are done once ----

void FiniteQuestProvider::Load() {
    for (const auto& info : infos) {
        if (!info || !info->CreationConditionMet()) {
            // The index is taken in list order even for an entry that is left out, so it has its
            // number when it joins later.
            if (info) AddAfterLesson(info, TakeIndex(*info));
            ++skippedQuests;
            continue;
        }
        const int index = TakeIndex(*info);
        if (!status.IsCompleted({info->Id(), index})) Add(*info, index);
    }
    // Quests that were done but not paid come back first, whatever their activation conditions say
    // now. The loop uses a copy, as a quest may be claimed and removed at once.
    for (const auto& quest : Quests(quests)) {
        if (status.IsAwaitingClaim(quest->ID)) quest->Activate();
    }
}

// Some quests are done as soon as they begin, and tell how many there are by now.
void FiniteQuestProvider::Begin() {
    const Quests all = quests;
    // Places are those of the copy, so they don't shift when a quest leaves the list during the
    // loop.
    for (size_t place = 0; place < all.size(); ++place) {
        const QuestInfo& info = all[place]->Info();
        // Asked even for quests that Load has already activated: in a ListQuestProvider they too
        // use up one of the saved number of started quests. Those whose condition fails use up
        // none.
        const bool begins = ActivationConditionMet(info) && BeginsAtLoad(info, place);
        if (begins && all[place]->State() == QuestState::None) all[place]->Activate();
    }
}

// One that was left out may only wait for a scenario. It takes its place in the list as soon as that is over.
void FiniteQuestProvider::AddAfterLesson(const Handle<const QuestInfo>& entry, int index) {
    const auto isDue = [&entry](const ScenarioCompletedMessage&) { return entry->CreationConditionMet(); };
    // The entry must be an element of infos and stay where it is until Unload, since the search
    // below uses its address as its place in the list. Unload ends the subscription by renewing
    // the lifetime.
    Message::Receive<ScenarioCompletedMessage>().First(isDue).Subscribe(loaded, [this, &entry, index] {
        --skippedQuests;
        if (status.IsCompleted({entry->Id(), index})) return;
        // Looks for the first loaded quest whose description doesn't stand ahead of this entry.
        // With entries A, B, C, D, where A is paid and B was left out, the list holds C and D, and
        // B goes in before C.
        const auto later = std::ranges::find_if(quests, [&](const auto& quest) {
            return std::none_of(infos.data(), &entry, [&](const auto& info) { return info.Get() == &quest->Info(); });
        });
        const auto added = quests.insert(later, Make(*entry, index));
        const auto place = static_cast<size_t>(added - quests.begin());
        // The copied pointer keeps the quest alive if it is claimed at once and leaves the list,
        // which would also make the iterator invalid.
        if (ActivationConditionMet(*entry) && BeginsAtLoad(*entry, place)) std::shared_ptr(*added)->Activate();
    });
}

void FiniteQuestProvider::Add(const QuestInfo& info, int index) { quests.push_back(Make(info, index)); }

void FiniteQuestProvider::Unload() {
    // Renewed first, so that no finished scenario can add a quest to a list that is being cleared.
    loaded.Renew();
    for (const auto& quest : std::exchange(quests, {})) quest->Deactivate();
    awaitingForClaim.Clear();
    questIDsLoaded.Clear();
    skippedQuests = 0;
}

void FiniteQuestProvider::OnQuestStateChanged(Quest& quest) {
    QuestProvider::OnQuestStateChanged(quest);
    if (quest.State() != QuestState::RewardTaken) return;
    // The quest's own pointer in the list goes away here, so whoever caused the change must still
    // hold the quest.
    std::erase(quests, quest.shared_from_this());
    if (quests.empty()) allCompleted.Emit();
}

void FiniteQuestProvider::CompleteAll() {
    // Ends the quests without making rewards, yet tells listeners that they were claimed. The list
    // is emptied beforehand, so those listeners already find it empty.
    for (const auto& quest : std::exchange(quests, {})) {
        quest->Deactivate();
        Message::Publish(QuestClaimedMessage{quest});
    }
    allCompleted.Emit();
}

// ---- one list for the whole screen ----

void LegacyQuestProvider::Begin() {
    FiniteQuestProvider::Begin();
    while (!repeatableQuests.empty() && quests.size() < QuestSystem::MaxActiveQuests) ActivateNext();
}

void LegacyQuestProvider::Unload() {
    FiniteQuestProvider::Unload();
    repeatableQuestCounter = 0;
}

int LegacyQuestProvider::Claimed() const {
    OrderedMap<int32_t, int> indexes;
    int claimed = 0;
    for (const auto& info : infos) {
        if (!info) continue;
        // Counted before any condition is checked, so that repeated entries keep their numbers:
        // the first A in the list is index 0 and the second is index 1, even if one of them is
        // left out.
        const int index = indexes[info->Id()]++;
        if (info->CreationConditionMet() && status.IsCompleted({info->Id(), index})) ++claimed;
    }
    return claimed;
}

// Quests that are always active may begin at any place, the others only within the first
// MaxActiveQuests places.
bool LegacyQuestProvider::ShouldActivate(const QuestInfo& info, size_t position) const {
    return ActivationConditionMet(info) && (info.IsAlwaysActive() || position < QuestSystem::MaxActiveQuests);
}

// Begins one more quest at most.
void LegacyQuestProvider::ActivateNext() {
    if (!repeatableQuests.empty() && quests.size() < QuestSystem::MaxActiveQuests) GenerateRepeatableQuest();
    for (size_t i = 0; i < quests.size(); ++i) {
        if (quests[i]->State() != QuestState::None || !ShouldActivate(quests[i]->Info(), i)) continue;
        return std::shared_ptr(quests[i])->Activate();
    }
}

void LegacyQuestProvider::GenerateRepeatableQuest() {
    const QuestInfo* info;
    int index;
    // Goes round the templates until it finds a quest that isn't paid yet. If X and Y with index 0
    // are both completed, X comes up again with its next index. The remainder needs a list that
    // isn't empty, which ActivateNext checks.
    do {
        info = repeatableQuests[repeatableQuestCounter++ % repeatableQuests.size()].Get();
        index = TakeIndex(*info);
    } while (status.IsCompleted({info->Id(), index}));
    Add(*info, index);
    const auto added = quests.back();
    if (ShouldActivate(*info, quests.size() - 1)) added->Activate();
}

void LegacyQuestProvider::CompleteAll() {
    // The number is fixed beforehand, because claims can bring new repeatable quests into the list
    // and the loop might otherwise go on without end.
    for (size_t left = quests.size(); left > 0; --left) {
        const auto first = quests.front();
        first->ForceComplete();
        first->Claim();
    }
}

// ---- a list that the player sees ----

void ListQuestProvider::Load() {
    // Begin uses this number up, so it is taken afresh from the saved count at each load.
    leftToStart = ExplicitQuestsCount();
    FiniteQuestProvider::Load();
}

bool ListQuestProvider::BeginsAtLoad(const QuestInfo& info, size_t) {
    // Quests that are always active don't touch the number. With 2 left and the entries always
    // active, a, b and c, the first three begin and c rests.
    return info.IsAlwaysActive() || leftToStart-- > 0;
}

// Goes through the list in order and returns the first quest that runs and isn't excepted, or
// begins the first resting one that may begin, whichever comes first.
std::shared_ptr<Quest> ListQuestProvider::GetActive(const Quests& except) {
    for (const auto& quest : Quests(quests)) {
        if (quest->State() == QuestState::Active && !Contains(except, quest)) return quest;
        if (quest->State() != QuestState::None || !ActivationConditionMet(quest->Info())) continue;
        // Raised before Activate, since a quest that is done and claimed at once lowers the count
        // again.
        ++ExplicitQuestsCount();
        quest->Activate();
        return quest;
    }
    return nullptr;
}

void ListQuestProvider::OnQuestStateChanged(Quest& quest) {
    if (quest.State() == QuestState::RewardTaken && !quest.Info().IsAlwaysActive()) {
        ExplicitQuestsCount() = std::max(0, ExplicitQuestsCount() - 1);
    }
    FiniteQuestProvider::OnQuestStateChanged(quest);
}

void ListQuestProvider::CompleteAll() {
    FiniteQuestProvider::CompleteAll();
    // Deactivated quests end in None and not in RewardTaken, so OnQuestStateChanged hasn't lowered
    // the count for them.
    ExplicitQuestsCount() = 0;
}

// ---- a hidden list ----

void HiddenListQuestProvider::OnClaimed() {
    // A claim may have met the condition of several quests, so all that can begin now do, not just
    // the next one.
    for (const auto& quest : Quests(quests)) {
        if (quest->State() == QuestState::None && ActivationConditionMet(quest->Info())) quest->Activate();
    }
}

// ---- an endless list ----

namespace {

// Saves one field of all slots, with the number of slots in front.
template <class T>
void SaveSlots(SaveStream& s, EndlessQuestListStatus::Slots& slots, T EndlessQuestListStatus::Slot::* member) {
    auto count = static_cast<int>(slots.size());
    s(count);
    // When saving, both numbers are the same. When loading, the count comes from the save and has
    // to fit the fixed number of slots.
    if (count != static_cast<int>(slots.size())) throw SerializationError("an endless list of quests has three slots");
    for (auto& slot : slots) s(slot.*member);
}

// These two together number the quests.
constexpr int QuestsInAPass = 100'000, MostPasses = 20'000;

}  // namespace

void EndlessQuestListStatus::Save(SaveStream& s) {
    s.Map(entries, [&s](int32_t& list, Slots& slots) {
        s(list);
        // The fields are stored one after another for all slots, and loading reads them in this
        // same order.
        SaveSlots(s, slots, &Slot::pointer);
        SaveSlots(s, slots, &Slot::loopsCompleted);
        SaveSlots(s, slots, &Slot::isActive);
        if (!s.IsLoading()) return;
        for (Slot& slot : slots) {
            // A pointer of -1 means that the slot has had no quest yet. At both upper limits the
            // index made in CreateQuest is 99,999 + 20,000 * 100,000 = 2,000,099,999, which still
            // fits into 32 bits.
            LimitSaved(slot.pointer, -1, QuestsInAPass - 1);
            LimitSaved(slot.loopsCompleted, 0, MostPasses);
        }
    });
    s(completed);
    if (s.IsLoading()) LimitSaved(completed, 0, 1'000'000);
}

void EndlessListQuestProvider::Load() {
    for (size_t slot = 0; slot < instances.size(); ++slot) {
        // Free slots stay empty here and are filled when GetActive asks for a quest.
        if (Slots()[slot].isActive && Slots()[slot].pointer != -1) CreateQuest(slot);
    }
}

void EndlessListQuestProvider::Unload() {
    for (auto& instance : instances) {
        if (const auto quest = std::exchange(instance, nullptr)) quest->Deactivate();
    }
    awaitingForClaim.Clear();
}

Quests EndlessListQuestProvider::Current() const {
    Quests current;
    std::ranges::copy_if(instances, std::back_inserter(current), [](const auto& quest) { return quest != nullptr; });
    return current;
}

std::shared_ptr<Quest> EndlessListQuestProvider::GetActive(const Quests& except) {
    if (auto active = QuestProvider::GetActive(except)) return active;
    const auto slot = FreeSlot();
    return slot ? CreateQuest(*slot) : nullptr;
}

// Finds the free slot that is ahead of the others, which is the one whose quest was paid last.
std::optional<size_t> EndlessListQuestProvider::FreeSlot() {
    std::optional<size_t> best;
    auto& slots = Slots();
    // Passes count before places: a slot at place 0 of pass 1 is ahead of one at place 7 of pass
    // 0.
    auto progress = [&](size_t i) { return std::pair(slots[i].loopsCompleted, slots[i].pointer); };
    for (size_t i = 0; i < slots.size(); ++i) {
        if (!slots[i].isActive && (!best || progress(i) > progress(*best))) best = i;
    }
    return best;
}

// Moves the slot to the quest after the one that is farthest on.
int EndlessListQuestProvider::AdvancePointer(size_t slot) {
    // Starts just before the first quest, so fresh slots get place 0 of pass 0. With five quests
    // and slots at places 2, 4 and 3 of pass 0, the farthest is 4, so this slot moves to place 0
    // of pass 1.
    std::pair farthest(0, -1);
    for (const auto& each : Slots()) farthest = std::max(farthest, std::pair(each.loopsCompleted, each.pointer));
    auto& [loops, pointer] = farthest;
    if (++pointer >= static_cast<int>(questList.quests.size())) {
        pointer = 0;
        ++loops;
    }
    Slots()[slot].loopsCompleted = loops;
    return Slots()[slot].pointer = pointer;
}

bool EndlessListQuestProvider::IsRunning(int place) {
    for (size_t slot = 0; slot < instances.size(); ++slot) {
        if (instances[slot] && Slots()[slot].pointer == place) return true;
    }
    return false;
}

std::shared_ptr<Quest> EndlessListQuestProvider::CreateQuest(size_t slot) {
    const int count = static_cast<int>(questList.quests.size());
    // Kept to put the slot back as it was when no quest can begin.
    const EndlessQuestListStatus::Slot before = Slots()[slot];
    Slots()[slot].isActive = true;
    // The list may be shorter now than when the pointer was saved. An empty list gives -1, and the
    // loop below doesn't run.
    int place = Slots()[slot].pointer = std::min(before.pointer, count - 1);
    if (place == -1 && count > 0) place = AdvancePointer(slot);
    // Tries the slot's own place first and then those after the farthest slot, as many in all as
    // the list has entries, so it ends even if none of them can begin.
    for (int tries = 0; tries < count; ++tries, place = AdvancePointer(slot)) {
        const QuestInfo* info = questList.quests[static_cast<size_t>(place)].Get();
        if (!info || !info->CreationConditionMet() || !ActivationConditionMet(*info)) continue;
        // A slot that was already active when loaded takes its quest back without this check.
        if (!before.isActive && IsRunning(place)) continue;  // others were quicker: nobody wants it twice at once
        // Each pass has quests of its own.
        const int index = place + Slots()[slot].loopsCompleted * QuestsInAPass;
        // The index is part of the name: place 3 in pass 1 gives 3 + 1 * 100,000, so the name ends
        // in "___100003".
        std::shared_ptr<const QuestInfo> copy = Assets::Copy(*info, Format("{0}___{1}", info->Name(), index));
        const auto quest = std::make_shared<Quest>(std::move(copy), index, Owner());
        // Stored before Activate, so that OnQuestStateChanged finds the slot if the quest is paid
        // at once.
        instances[slot] = quest;
        quest->Activate();
        return quest;
    }
    Slots()[slot] = before;
    return nullptr;
}

void EndlessListQuestProvider::OnQuestStateChanged(Quest& quest) {
    QuestProvider::OnQuestStateChanged(quest);
    if (quest.State() != QuestState::RewardTaken) return;
    const auto found = std::ranges::find(instances, quest.shared_from_this());
    if (found != instances.end()) {
        *found = nullptr;
        const auto slot = static_cast<size_t>(found - instances.begin());
        Slots()[slot].isActive = false;
        // Moving on now puts this slot ahead of the others, so FreeSlot picks it for the next
        // quest.
        AdvancePointer(slot);
    }
    ++endlessStatus.completed;
}

void EndlessListQuestProvider::CompleteAll() {
    // Current returns a list of its own, so a claim that empties a slot doesn't disturb the loop.
    for (const auto& quest : Current()) {
        quest->ForceComplete();
        quest->Claim();
    }
}

}  // namespace dawn
