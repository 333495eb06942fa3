/*
 * Keeps the progress of quests by id and index, and reads and writes its saved form. Despite its
 * name, awaitingForClaim records what was ever done, and neither Clear nor Wipe shortens it;
 * unclaimed holds what waits for payment now. A done quest enters both, and Complete moves it from
 * unclaimed to claimed.
 */
#include "game/quests/QuestsStatus.h"

#include <algorithm>

#include "engine/text/Format.h"

namespace dawn {

std::string QuestID::ToString() const { return Format("questID ({0}, {1})", id, index); }

bool QuestsStatus::IsCompleted(QuestID id) const { return std::ranges::find(claimed, id) != claimed.end(); }

void QuestsStatus::Complete(QuestID id) {
    std::erase(unclaimed, id);
    claimed.push_back(id);
}

bool QuestsStatus::IsAwaitingClaim(QuestID id) const { return std::ranges::find(unclaimed, id) != unclaimed.end(); }

bool QuestsStatus::AddToAwaitingForClaim(QuestID id) {
    // A quest that was done, cleared and done again waits for payment anew, but the result is
    // false.
    if (!IsAwaitingClaim(id)) unclaimed.push_back(id);
    if (std::ranges::find(awaitingForClaim, id) != awaitingForClaim.end()) return false;
    awaitingForClaim.push_back(id);
    return true;
}

std::optional<BigNumber> QuestsStatus::Find(const Values& values, QuestID id) {
    const BigNumber* found = values.Find(id);
    return found ? std::optional(*found) : std::nullopt;
}

void QuestsStatus::Clear(QuestID id) {
    std::erase(claimed, id);
    std::erase(unclaimed, id);
    currentValues.Remove(id);
    requiredValues.Remove(id);
}

void QuestsStatus::Wipe(const Callback<bool(QuestID)>& stays) {
    std::erase_if(claimed, [&](QuestID id) { return !stays || !stays(id); });
    unclaimed.clear();
    currentValues.Clear();
    requiredValues.Clear();
}

bool QuestsStatus::WasEverDone(QuestID id) const { return std::ranges::count(awaitingForClaim, id) > 0; }

// ---- the saved form ----

namespace {

// All keys, then all values.
void SaveValues(SaveStream& s, OrderedMap<QuestID, BigNumber>& values) {
    std::vector<QuestID> keys;
    std::vector<BigNumber> amounts;
    for (const auto& [key, amount] : values) {
        keys.push_back(key);
        amounts.push_back(amount);
    }
    s.ObjectList(keys);
    s.ObjectList(amounts);
    if (!s.IsLoading()) return;
    // Checked before the map is cleared, so lists that don't match leave the old values in place.
    if (keys.size() != amounts.size()) throw SerializationError("the values of quests don't fit their names");
    values.Clear();
    for (size_t i = 0; i < keys.size(); ++i) values.Set(keys[i], amounts[i]);
}

}  // namespace

void QuestsStatus::Save(SaveStream& s) {
    // The order of the calls is the save format. A later field is read only where the save has it,
    // or all that follows would shift.
    if (!s.Since(400)) return LoadFirstForm(s);
    s.ObjectList(claimed);
    if (s.Since(1500)) s.ObjectList(awaitingForClaim);
    SaveValues(s, currentValues);
    SaveValues(s, requiredValues);
    s(rewardGranted);
    if (s.Since(3400)) s.ObjectList(unclaimed);
}

// Quests had no index yet.
void QuestsStatus::LoadFirstForm(SaveStream& s) {
    // Only the id was stored, so index keeps its default 0, the copy that required quests are
    // looked up by.
    s.List(claimed, [&s](QuestID& quest) { s(quest.id); });
    for (Values* values : {&currentValues, &requiredValues}) {
        bool exists = false;
        s(exists);
        if (!exists) continue;
        s.Map(*values, [&s](QuestID& quest, BigNumber& value) {
            // The amount follows only where this flag is true; reading it regardless would eat
            // into the next entry.
            bool hasValue = false;
            s(quest.id, hasValue);
            if (hasValue) s.Object(value);
        });
    }
    s(rewardGranted);
}

}  // namespace dawn
