#include "framework/presentation/Effects.h"
#include "framework/scenarios/InputObjects.h"
#include "framework/scenarios/TutorialObjects.h"
#include "game/screens/merge/MergeTwoScreen.h"

// The hands that point at things on the merge board, and the taps that scenarios wait for there.
namespace dawn {

namespace {

// Shows a hand over something on the board, until the lesson ends: also to whoever leaves the board and comes back.
// Where there is nothing to point at, there is no hand.
class BoardPointer : public TutorialObject {
public:
    void EnableObject(int) final {
        isWanted = true;
        HideHand();
        const auto* screen = MergeTwoScreen::Current();
        if (!screen) return;
        ShowHand(*screen);
        // The player may have merged it, moved it or given it away.
        Frame::Get().Every(following, 0.3f, [this, board = screen->board] {
            if (board && !board->DraggingElement() && HasMoved()) EnableObject(-1);
        });
    }
    void DisableObject() final {
        isWanted = false;
        HideHand();
    }
    void Describe(Fields& fields) override {
        TutorialObject::Describe(fields);
        FIELDS(pointerInfo);
    }

protected:
    virtual void ShowHand(const MergeTwoScreen& screen) = 0;
    virtual void HideHand() {
        pointer = {};
        ends.clear();
        following.Renew();
    }

    void OnEnable() override {
        if (!isWanted) return;
        // By then the board is laid.
        Frame::Get().Next(WhileEnabled(), [this] {
            if (isWanted) EnableObject(-1);
        });
    }
    void OnDisable() override { HideHand(); }

    // With a destination, the hand drags it there.
    void Point(SceneObject& at, SceneObject* destination = nullptr) {
        pointer = EffectInstance<OverlayEffectInfo>(pointerInfo, &at);
        ends.emplace_back(&at, at.Position());
        if (destination) ends.emplace_back(destination, destination->Position());
        if (destination) pointer.Show(Context().Add(ContextProperty::Destination, destination));
        else pointer.Show();
    }

private:
    bool HasMoved() const {
        return ends.empty() || std::ranges::any_of(ends, [](const auto& end) {
                   return !end.first || end.first->Position() != end.second;
               });
    }

    OverlayEffectInfo pointerInfo;
    EffectInstance<OverlayEffectInfo> pointer;
    std::vector<std::pair<Handle<SceneObject>, Vector3>> ends;  // of its way, as they were
    Lifetime following;
    bool isWanted = false;
};

// Points at a thing, or shows how to merge two of a kind. Meanwhile, a generator gives the same thing again and again.
class MergePointerTutorialObject : public BoardPointer {
    ElementType targetType = ElementType::Common;
    int targetGrade = 0;
    bool hasSecondTarget = false;
    std::weak_ptr<ElementModelInstance> spawner;

    void ShowHand(const MergeTwoScreen& screen) override {
        const auto found = screen.board->FindElements(targetType, targetGrade);
        for (MergeElementBehaviour* first : found) {
            if (!hasSecondTarget) {
                Point(first->Owner());
                return SetTutorialMode(first->ModelInstance(), true);
            }
            for (MergeElementBehaviour* second : found) {
                if (second != first && &second->ModelInstance()->Model() == &first->ModelInstance()->Model())
                    return Point(first->Owner(), &second->Owner());
            }
        }
    }
    void HideHand() override {
        BoardPointer::HideHand();
        SetTutorialMode(spawner.lock(), false);
    }
    void SetTutorialMode(const ElementPtr& element, bool value) {
        auto* generator = dynamic_cast<GeneratorModelInstance*>(element.get());
        if (generator) generator->tutorialMode = value;
        if (generator && value) spawner = element;
        else spawner.reset();
    }
    void Describe(Fields& fields) override {
        BoardPointer::Describe(fields);
        FIELDS(targetType, targetGrade, hasSecondTarget);
    }
};

// Points from the first thing that could be stored to the shelf.
class MergeTwoMoveToStorageTutorialObject : public BoardPointer {
    void ShowHand(const MergeTwoScreen& screen) override {
        const TileModel* tile = screen.board->FindStorable();
        if (auto* view = tile ? screen.board->FindView(tile->Element().get()) : nullptr)
            Point(view->Owner(), &screen.storage->Owner());
    }
};

class FindMergerElementStep : public FindUiElementAndSetAsContext<MergeTwoScreen> {
    ElementType type = ElementType::Common;
    int grade = 0;

    void Describe(Fields& fields) override { FIELDS(type, grade); }
    void Do(IStackStateMachine& machine) override {
        SetContextUiElement(machine, nullptr);  // nothing old, where there is no such thing
        FindUiElementAndSetAsContext::Do(machine);
    }
    Behaviour* GetElement(MergeTwoScreen& screen) const override {
        const auto found = screen.board->FindElements(type, grade);
        return found.empty() ? nullptr : found.front();
    }
};

// Waits until the player takes the first thing from the shelf.
class MergeTwoWaitForRemoveFromStorageStep : public InteractWithGenericUiElement<MergeTwoStoragePopup> {
    Behaviour* GetElement(MergeTwoStoragePopup& popup) const override {
        for (MergeTwoStorageSlotPanel* panel : popup.layout->Panels()) {
            if (panel->Context().Get<StorageModel::Slot>()->element) return panel->takeButton.Get();
        }
        return nullptr;
    }
};

class MergeTwoWaitForOpenStorageStep : public WaitForGenericUIElementOpenStep<MergeTwoStoragePopup> {};

}  // namespace

void RegisterMergeTutorial(Types& types) {
    types.Add<MergePointerTutorialObject>();
    types.Add<MergeTwoMoveToStorageTutorialObject>();
    types.Add<FindMergerElementStep>();
    types.Add<MergeTwoWaitForRemoveFromStorageStep>();
    types.Add<MergeTwoWaitForOpenStorageStep>();
}

}  // namespace dawn
