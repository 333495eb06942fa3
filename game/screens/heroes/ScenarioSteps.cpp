/*
 * Lets a scenario step find the button of one card, by its required cardID, in the collection
 * screen and take it as context; a card without a panel there gives nullptr.
 */
#include "framework/scenarios/InputObjects.h"
#include "game/screens/heroes/CardCollectionScreen.h"

namespace dawn {

namespace {

struct FindCardInCollectionScreen : FindUiElementAndSetAsContext<CardCollectionScreen> {
    void Describe(Fields& fields) override { FIELD(cardID, Required()); }
    Behaviour* GetElement(CardCollectionScreen& screen) const override {
        const BaseCardPanel* panel = screen.GetCardPanel(cardID);
        return panel ? panel->button.Get() : nullptr;
    }
    CardID cardID = CardID::None;
};

}  // namespace

void RegisterHeroSteps(Types& types) { types.Add<FindCardInCollectionScreen>(); }

}  // namespace dawn
