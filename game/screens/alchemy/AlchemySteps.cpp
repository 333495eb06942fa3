/*
 * Lets scenarios act on an open alchemy screen: find an item's panel, show a replica, or wait
 * until a part of the screen opens or closes. The waiting steps share one base, which asks WaitFor
 * for a stream, completes at once when there is none, and otherwise completes a frame after the
 * stream's first event. RegisterAlchemyScreens adds the screen and the steps to the types, and a
 * new step has to be added there too.
 */
#include "engine/base/Types.h"
#include "engine/frame/Frame.h"
#include "framework/scenarios/InputObjects.h"
#include "framework/scenarios/ScenarioStep.h"
#include "framework/ui/UiManager.h"
#include "game/minigames/MiniGameScreenIds.h"
#include "game/screens/alchemy/AlchemyScreen.h"

// Steps by which scenarios lead through the kitchen's book. All of them go on at once where it isn't open.
namespace dawn {

namespace {

AlchemyScreen* OpenBook() { return UiManager::Get().GetActiveUiElement<AlchemyScreen>(); }

struct FindAlchemyItemPanel : FindUiElementAndSetAsContext<AlchemyScreen> {
    int id = 0;
    void Describe(Fields& fields) override { FIELDS(id); }
    Behaviour* GetElement(AlchemyScreen& book) const override {
        // Unlike AlchemyScreen::FindPanel this doesn't call Reveal; it takes the first panel under
        // the book that holds the item at this moment.
        for (auto* panel : book.Owner().GetAllHereAndBelow<AlchemyItemPanel>()) {
            if (panel->Item() && panel->Item()->Id() == id) return panel;
        }
        return nullptr;
    }
};

struct ShowAlchemyReplica : ScenarioStep {
    LocalizableText text;
    void Describe(Fields& fields) override { FIELDS(text); }
    void PerformState(IStackStateMachine& machine) override {
        if (auto* book = OpenBook()) book->ShowReplica(text);
        // Completes without waiting for the bubble to close; WaitForAlchemyBubbleClosedStep is
        // there for that.
        machine.StateCompleted(*this);
    }
};

// Goes on a frame after something has happened.
struct AlchemyWaitStep : ScenarioStep {
    void PerformState(IStackStateMachine& machine) final {
        AlchemyScreen* book = OpenBook();
        const std::optional<Stream<Unit>> wait = book ? WaitFor(*book) : std::nullopt;
        if (!wait) return machine.StateCompleted(*this);
        // Only the first event counts, as a second one would complete the step twice. Both the
        // subscription and the delayed frame are bound to running, so they end with the step.
        wait->First().Subscribe(running, [this, &machine] {
            Frame::Get().Next(running, [this, &machine] { machine.StateCompleted(*this); });
        });
    }
    // Says what to wait for. None where it has happened already, or can't.
    virtual std::optional<Stream<Unit>> WaitFor(AlchemyScreen& book) const = 0;
    // With isShown false, the event of the part opening is passed over and the one of its closing
    // goes through.
    static Stream<Unit> Next(const UIElementBase& part, bool isShown) {
        return part.Purges().Where([isShown](bool now) { return now == isShown; }).AsUnit();
    }
};

struct WaitForAlchemyBubbleClosedStep : AlchemyWaitStep {
    std::optional<Stream<Unit>> WaitFor(AlchemyScreen& book) const override {
        if (!book.replicaBubble->IsShowing()) return {};
        return Next(*book.replicaBubble, false);
    }
};
struct WaitForAlchemyNewItemClosedStep : AlchemyWaitStep {
    bool waitForItemMoved = false;
    void Describe(Fields& fields) override { FIELDS(waitForItemMoved); }
    std::optional<Stream<Unit>> WaitFor(AlchemyScreen& book) const override {
        // A hidden screen counts as done for both kinds of wait, since its move can't come any
        // more.
        if (!book.newItemScreen->IsShowing()) return {};
        return waitForItemMoved ? book.newItemScreen->OnMoveCompleted() : Next(*book.newItemScreen, false);
    }
};
struct WaitForAlchemyNewItemOpenedStep : AlchemyWaitStep {
    std::optional<Stream<Unit>> WaitFor(AlchemyScreen& book) const override {
        // The reverse of the step above: here a screen that is already open has nothing to wait
        // for.
        if (book.newItemScreen->IsShowing()) return {};
        return Next(*book.newItemScreen, true);
    }
};

}  // namespace

void RegisterAlchemyScreens(Types& types) {
    AddScreen<AlchemyScreen>(types, Screens::AlchemyScreen);
    types.Add<FindAlchemyItemPanel>();
    types.Add<ShowAlchemyReplica>();
    types.Add<WaitForAlchemyBubbleClosedStep>();
    types.Add<WaitForAlchemyNewItemClosedStep>();
    types.Add<WaitForAlchemyNewItemOpenedStep>();
}

}  // namespace dawn
