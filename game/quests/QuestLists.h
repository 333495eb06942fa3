#pragma once

#include <array>

#include "game/quests/QuestSystem.h"

// Where the quests of a city come from.
namespace dawn {

using QuestInfos = std::vector<Handle<const QuestInfo>>;

// Quests that are done once, in their order. A quest that is named twice is two quests.
class FiniteQuestProvider : public QuestProvider {
public:
    FiniteQuestProvider(const QuestInfos& infos, QuestsStatus& status, IQuestClaimer& claimer)
        : QuestProvider(status, claimer), infos(infos) {}

    void Load() override;
    void Begin() override;
    void Unload() override;
    Quests Current() const override { return quests; }
    int Total() const override { return static_cast<int>(infos.size()) - skippedQuests; }
    int Completed() const override { return Total() - static_cast<int>(quests.size()); }
    bool AllQuestsCompleted() const override { return quests.empty(); }
    void CompleteAll() override;
    void OnQuestStateChanged(Quest& quest) override;

protected:
    // Whether the quest at that place begins with the city, where nothing else is in its way.
    virtual bool BeginsAtLoad(const QuestInfo& info, size_t place) = 0;
    int TakeIndex(const QuestInfo& info) { return questIDsLoaded[info.Id()]++; }
    void Add(const QuestInfo& info, int index);

    const QuestInfos& infos;
    Quests quests;  // quests that are not claimed yet

private:
    void AddAfterLesson(const Handle<const QuestInfo>& entry, int index);

    OrderedMap<int32_t, int> questIDsLoaded;  // how many were made of each description
    int skippedQuests = 0;
    Lifetime loaded;
};

// Keeps one list for the whole screen. Quests that count events wait until they are among the first three. When fewer
// than three are left, others fill up the places, over and over again.
class LegacyQuestProvider : public FiniteQuestProvider {
public:
    LegacyQuestProvider(const QuestInfos& quests, const QuestInfos& repeatable, QuestsStatus& status,
                        IQuestClaimer& claimer)
        : FiniteQuestProvider(quests, status, claimer), repeatableQuests(repeatable) {}

    std::string ParentId() const override { return "Legacy"; }
    void Begin() override;
    void Unload() override;
    int Claimed() const override;
    void OnPaid() override { ActivateNext(); }
    void CompleteAll() override;

private:
    bool BeginsAtLoad(const QuestInfo& info, size_t place) override { return ShouldActivate(info, place); }
    bool ShouldActivate(const QuestInfo& info, size_t position) const;
    void ActivateNext();
    void GenerateRepeatableQuest();

    const QuestInfos& repeatableQuests;
    size_t repeatableQuestCounter = 0;
};

// ---- several lists for one screen ----

class QuestList : public Asset {
public:
    bool endless = false;  // begins anew after its last quest
    bool hidden = false;   // its quests run unseen, and show when they are done
    QuestInfos quests;

    void Describe(Fields& fields) override;
};

// For each list, how many quests began because the player was to see them. As many begin with the city.
struct QuestListStatus : Component {
    OrderedMap<int32_t, int> explicitQuestsCount;
    void Save(SaveStream& s) override { s(explicitQuestsCount); }
};

class ListQuestProvider : public FiniteQuestProvider {
public:
    ListQuestProvider(const QuestList& list, QuestListStatus& listStatus, QuestsStatus& status, IQuestClaimer& claimer)
        : FiniteQuestProvider(list.quests, status, claimer), questList(list), listStatus(listStatus) {}

    std::string ParentId() const override { return questList.Name(); }
    void Load() override;
    std::shared_ptr<Quest> GetActive(const Quests& except) override;
    void CompleteAll() override;
    void OnQuestStateChanged(Quest& quest) override;

private:
    bool BeginsAtLoad(const QuestInfo& info, size_t) override;
    int& ExplicitQuestsCount() { return listStatus.explicitQuestsCount[questList.Id()]; }

    const QuestList& questList;
    QuestListStatus& listStatus;
    int leftToStart = 0;
};

// Brings quests as a present on top: nobody is asked for what he cannot see, so they count for no bonus and no truck.
class HiddenListQuestProvider : public FiniteQuestProvider {
public:
    HiddenListQuestProvider(const QuestList& list, QuestsStatus& status, IQuestClaimer& claimer)
        : FiniteQuestProvider(list.quests, status, claimer), questList(list) {}

    std::string ParentId() const override { return questList.Name(); }
    std::shared_ptr<Quest> GetActive(const Quests&) override { return nullptr; }
    int Total() const override { return 0; }
    int Completed() const override { return 0; }
    void OnClaimed() override;

private:
    bool BeginsAtLoad(const QuestInfo&, size_t) override { return true; }
    const QuestList& questList;
};

// Three quests at a time walk through the list.
struct EndlessQuestListStatus : Component {
    struct Slot {
        int pointer = -1;  // the slot's place in the list; -1: never used
        int loopsCompleted = 0;
        bool isActive = false;
    };
    using Slots = std::array<Slot, QuestSystem::MaxActiveQuests>;

    OrderedMap<int32_t, Slots> entries;  // by the number of the list
    int completed = 0;                   // in all lists
    void Save(SaveStream& s) override;
};

class EndlessListQuestProvider : public QuestProvider {
public:
    EndlessListQuestProvider(const QuestList& list, EndlessQuestListStatus& endlessStatus, QuestsStatus& status,
                             IQuestClaimer& claimer)
        : QuestProvider(status, claimer), questList(list), endlessStatus(endlessStatus) {}

    std::string ParentId() const override { return questList.Name(); }
    void Load() override;
    void Unload() override;
    std::shared_ptr<Quest> GetActive(const Quests& except) override;
    Quests Current() const override;
    int Total() const override { return endlessStatus.completed + static_cast<int>(questList.quests.size()); }
    int Completed() const override { return endlessStatus.completed; }
    bool AllQuestsCompleted() const override { return false; }
    void CompleteAll() override;
    void OnQuestStateChanged(Quest& quest) override;

private:
    EndlessQuestListStatus::Slots& Slots() { return endlessStatus.entries[questList.Id()]; }
    std::shared_ptr<Quest> CreateQuest(size_t slot);
    bool IsRunning(int place);
    int AdvancePointer(size_t slot);
    std::optional<size_t> FreeSlot();

    const QuestList& questList;
    EndlessQuestListStatus& endlessStatus;
    std::array<std::shared_ptr<Quest>, QuestSystem::MaxActiveQuests> instances;
};

}  // namespace dawn
