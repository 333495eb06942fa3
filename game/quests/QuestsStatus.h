#pragma once

#include <optional>
#include <string>
#include <vector>

#include "framework/entities/Component.h"
#include "game/numbers/BigNumber.h"

namespace dawn {

// A quest in saves: its description, and the number of the copy made from that.
struct QuestID {
    int32_t id = 0, index = 0;

    bool operator==(const QuestID&) const = default;
    std::string ToString() const;
    void Save(SaveStream& s) { s(id, index); }
};

}  // namespace dawn

template <>
struct std::hash<dawn::QuestID> {
    size_t operator()(const dawn::QuestID& id) const noexcept {
        return static_cast<uint32_t>(id.id) * 31u + static_cast<uint32_t>(id.index);
    }
};

namespace dawn {

// What is saved of quests.
class QuestsStatus : public Component {
public:
    bool rewardGranted = false;  // the player was told that all are done

    // Whether the quest was claimed, and is never made again.
    bool IsCompleted(QuestID id) const;
    void Complete(QuestID id);
    // Whether the quest is done and not claimed yet. It stays so, whatever becomes of what it has followed.
    bool IsAwaitingClaim(QuestID id) const;
    const std::vector<QuestID>& AwaitingClaim() const { return unclaimed; }
    // Notes that the quest is done. False when it was done before, also before it began anew.
    bool AddToAwaitingForClaim(QuestID id);

    std::optional<BigNumber> GetValue(QuestID id) const { return Find(currentValues, id); }
    void SetValue(QuestID id, BigNumber value) { currentValues.Set(id, value); }
    std::optional<BigNumber> GetRequiredValue(QuestID id) const { return Find(requiredValues, id); }
    void SetRequiredValue(QuestID id, BigNumber value) { requiredValues.Set(id, value); }

    // Forgets the quest, which begins anew.
    void Clear(QuestID id);
    // Forgets all quests but those claimed ones that `stays` names. They don't count as done for the first time again.
    void Wipe(const Callback<bool(QuestID)>& stays = {});
    // Remembers also what was done before a wipe.
    bool WasEverDone(QuestID id) const;

    void Save(SaveStream& s) override;

private:
    using Values = OrderedMap<QuestID, BigNumber>;
    static std::optional<BigNumber> Find(const Values& values, QuestID id);
    void LoadFirstForm(SaveStream& s);

    std::vector<QuestID> claimed, unclaimed;
    std::vector<QuestID> awaitingForClaim;  // all that ever were done
    Values currentValues, requiredValues;
};

}  // namespace dawn
