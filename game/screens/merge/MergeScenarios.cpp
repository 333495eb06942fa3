#include "framework/core/MessageService.h"
#include "framework/scenarios/ScenarioStep.h"
#include "game/merge/MergeMessages.h"
#include "game/screens/merge/MergeTwoScreen.h"

// Steps and triggers by which scenarios use the merge board. Only content names them. Where the board is missing, none
// waits.
namespace dawn {

struct TryShowMergeStep : ScenarioStep {
    void PerformState(IStackStateMachine& machine) override {
        if (auto* service = MergeTwoService::Get()) service->OpenMergeScreen();
        machine.StateCompleted(*this);
    }
};

// Lets the player touch only some things, or all of them again.
struct ToggleMergerRestriction : ScenarioStep {
    bool isActive = false;
    bool specificType = true;  // false: the first thing that could be stored
    ElementType type = ElementType::Common;
    int grade = 0;
    void Describe(Fields& fields) override { FIELDS(isActive, specificType, type, grade); }
    void PerformState(IStackStateMachine& machine) override {
        if (auto* screen = MergeTwoScreen::Current()) {
            if (!isActive) screen->board->RemoveRestriction();
            else if (specificType) screen->board->SetRestriction(type, grade);
            else screen->board->SetRestriction();
        }
        machine.StateCompleted(*this);
    }
};

struct MergeTwoUnlockStorageStep : ScenarioStep {
    void PerformState(IStackStateMachine& machine) override {
        if (auto* screen = MergeTwoScreen::Current()) screen->ForceUnlockStorage();
        machine.StateCompleted(*this);
    }
};

// ---- waiting ----

// The base of what waits for something of that type and grade.
struct MergeElementTrigger : ScenarioTrigger {
    ElementType type = ElementType::Common;
    int grade = 0;
    void Describe(Fields& fields) override { FIELDS(type, grade); }

protected:
    void Test(const ElementModel& element) {
        if (element.Type() == type && element.Grade() == grade)
            Frame::Get().Next(enabled, [this] { InvokeOnTrigger(); });
    }
};
// Waits until such a thing comes onto the board.
struct WaitForMergeElementStep : MergeElementTrigger {
    void OnEnable(Entity*) override {
        if (!MergeTwoScreen::Current()) return InvokeOnTrigger();
        Message::Receive<MergeTwoElementAddedMessage>().Subscribe(enabled,
                                                                  [this](const auto& added) { Test(*added.element); });
    }
};
// Waits until such a thing comes of a merge.
struct WaitForMergeStep : MergeElementTrigger {
    // The group that the lesson speaks of: nobody waits where no two of it lie that make one.
    ElementGroupUid onlyIfPossibleIn = ElementGroupUid::None;
    void Describe(Fields& fields) override {
        MergeElementTrigger::Describe(fields);
        FIELDS(onlyIfPossibleIn);
    }
    void OnEnable(Entity*) override {
        if (!MergeTwoScreen::Current() || (onlyIfPossibleIn != ElementGroupUid::None && !CanBeMade()))
            return InvokeOnTrigger();
        Message::Receive<MergeTwoElementMergedMessage>().Subscribe(
            enabled, [this](const auto& merged) { Test(*merged.resultElement); });
    }
    bool CanBeMade() const {
        MergeTwoService& service = *MergeTwoService::Get();
        const auto& tiles = service.Level().Tiles();
        return std::ranges::any_of(tiles, [&](const TileModel& from) {
            const ElementPtr& part = from.Element();
            if (from.State() != TileState::Open || !part || part->Model().Group().ID() != onlyIfPossibleIn ||
                part->Model().Grade() != grade - 1)
                return false;
            return std::ranges::any_of(tiles, [&](const TileModel& to) {
                return &to != &from && to.State() != TileState::Closed &&
                       service.Board().CanMerge(from.Position(), to.Position());
            });
        });
    }
};
// Waits until a client has got what he wanted.
struct WaitForMergeOrderStep : ScenarioTrigger {
    void OnEnable(Entity*) override {
        if (!MergeTwoScreen::Current()) return InvokeOnTrigger();
        Message::Receive<MergeTwoGrantClientRewardMessage>().Subscribe(enabled, [this] { InvokeOnTrigger(); });
    }
};
struct WaitForMergerLoaded : ScenarioTrigger {
    void OnEnable(Entity*) override {
        // Not at once: what belongs to a new screen starts in its first frame.
        Frame::Get().On(FrameStep::Update).Subscribe(enabled, [this] {
            const auto* screen = MergeTwoScreen::Current();
            if (!screen || screen->board->IsShowing()) InvokeOnTrigger();
        });
    }
};

// Fires when so many things lie there that a lesson about them makes sense.
struct MergeTwoAlailableElementExistTrigger : ScenarioTrigger {
    int count = 1;
    void Describe(Fields& fields) override { FIELDS(count); }
    void OnEnable(Entity*) override {
        auto* service = MergeTwoService::Get();
        if (!service) return;
        service->Level()
            .AvailableInstancesCountForTutorial()
            .Stream()
            .First([this](int now) { return now >= count; })
            .Subscribe(enabled, [this] { InvokeOnTrigger(); });
    }
};

// Waits until the first free slot of the storage is filled.
struct MergeTwoWaitForAddToStorageStep : ScenarioTrigger {
    void OnEnable(Entity*) override {
        if (!MergeTwoScreen::Current()) return InvokeOnTrigger();
        const auto& slots = MergeTwoService::Get()->Level().Storage().Slots();
        const auto free = std::ranges::find(slots, nullptr, [](const auto& slot) { return slot->element; });
        if (free == slots.end()) return InvokeOnTrigger();
        Frame::Get().On(FrameStep::Update).Subscribe(enabled, [this, slot = *free] {
            if (slot->element) InvokeOnTrigger();
        });
    }
};

void RegisterMergeScenarios(Types& types) {
    types.Add<TryShowMergeStep>();
    types.Add<ToggleMergerRestriction>();
    types.Add<MergeTwoUnlockStorageStep>();
    types.Add<WaitForMergeElementStep>();
    types.Add<WaitForMergeStep>();
    types.Add<WaitForMergeOrderStep>();
    types.Add<WaitForMergerLoaded>();
    types.Add<MergeTwoAlailableElementExistTrigger>();
    types.Add<MergeTwoWaitForAddToStorageStep>();
}

}  // namespace dawn
