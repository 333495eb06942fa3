/*
 * Runs the cooking board: taps on items fill the two slots of one AlchemyEquation, the service
 * works out its result, and a bake message resolves it, burns fuel and shows the new dish. The
 * equation belongs to the screen, and the merge panel gets a bare pointer to it, so a change to it
 * here is followed by another merger->Show. After a bake the finished equation is kept alive apart
 * and an empty one takes its place, so the next pair can be chosen while the dish is still on
 * display.
 */
#include "game/screens/alchemy/AlchemyScreen.h"

#include <algorithm>

#include "engine/frame/Frame.h"
#include "framework/core/MessageService.h"
#include "framework/ui/lists/Scrolling.h"

namespace dawn {

void AlchemyScreen::OnShow() {
    auto* alchemy = AlchemyService::Get();
    if (!alchemy) return Hide();
    equation = std::make_unique<AlchemyEquation>();
    ShowContent();
    for (UIElementBase* part :
         std::initializer_list<UIElementBase*>{itemInfoScreen.Get(), replicaBubble.Get(), menuScreen.Get()})
        part->Hide();
    // ShowReplica switches the hint off, and the closing of the bubble is what brings it back
    // through ShowContent.
    replicaBubble->Purges().Subscribe(showing, [this](bool isShown) {
        if (!isShown) ShowContent();
    });
    infoButton->Clicks().Subscribe(showing, [this, alchemy] { menuScreen->Show(&alchemy->GetSection()); });
    // isOpen pairs Enter with Exit, so being shown twice without a hide between doesn't enter
    // twice.
    if (!std::exchange(isOpen, true)) alchemy->Enter();
}

void AlchemyScreen::OnHide() {
    for (UIElementBase* part :
         std::initializer_list<UIElementBase*>{section.Get(), merger.Get(), newItemScreen.Get(), itemInfoScreen.Get(),
                                               replicaBubble.Get(), menuScreen.Get()})
        part->Hide();
    equation = nullptr;
    // Where OnShow gave up for want of a service, isOpen is still false and the null service isn't
    // touched.
    if (std::exchange(isOpen, false)) AlchemyService::Get()->Exit();
}

void AlchemyScreen::ShowSection() { section->ShowAll(AlchemyService::Get()->GetSection().Items()); }

void AlchemyScreen::ShowContent() {
    const auto* alchemy = AlchemyService::Get();
    ShowSection();
    // He may be cooking the next dish already.
    if (!merger->IsShowing() || merger->Context().Get<AlchemyEquation>() != equation.get())
        merger->Show(equation.get());
    newItemScreen->Hide();
    hint->Owner().SetActive(true);
    recipesText->SetText(Format("{0} / {1}", alchemy->RevealedRecipesCount(), alchemy->Recipes().size()));
}

// The index of the item in the book, or the book's end for one that isn't there.
static size_t PlaceOf(int itemId) {
    const auto& items = AlchemyService::Get()->GetSection().Items();
    // With the ids 4, 7 and 9 in the book, 7 gives 1 and 5 gives 3, which is one past the last
    // place.
    return static_cast<size_t>(std::ranges::find(items, itemId, &AlchemyItem::Id) - items.begin());
}

AlchemyItemPanel* AlchemyScreen::FindPanel(int itemId) const {
    return dynamic_cast<AlchemyItemPanel*>(section->Reveal(PlaceOf(itemId)));
}

// ---- cooking ----

void AlchemyScreen::OnMessage(const AlchemyItemTapped& tapped) {
    AlchemyItem* item = tapped.panel->Item();
    if (!item || !equation) return;
    // The slots fill in order and one item may take both; a third tap is ignored.
    if (!equation->first) equation->first = item;
    else if (!equation->second) equation->second = item;
    else return;
    AlchemyService::Get()->CalculateEquation(*equation);
    merger->Show(equation.get());
}

void AlchemyScreen::OnMessage(const AlchemyBakeMessage&) {
    // Without a result no fuel is spent. The recipe is used unchecked below, so a result has to
    // come with its recipe.
    if (!equation || !equation->result) return;
    auto* alchemy = AlchemyService::Get();
    const AlchemyRecipe* recipe = equation->recipe;
    AlchemyItem& result = *equation->result;
    // Must be read before ResolveRecipe, after which the result is displayable and would no longer
    // pass for new.
    newItemScreen->isNew = !result.isDisplayable;
    newItemScreen->food = recipe->FoodReward();
    alchemy->ResolveRecipe(*equation);
    alchemy->ConsumeFuel();
    ScrollToItem(*section, PlaceOf(result.Id()));
    equation->isCooked = true;
    merger->Show(equation.get());
    // The board keeps what it shows until it is shown anew.
    const std::shared_ptr<AlchemyEquation> finished = std::move(equation);
    // Freeing the equation here would leave the merge panel with a pointer to dead memory.
    Frame::Get().Keep(showing, finished);
    equation = std::make_unique<AlchemyEquation>();
    // The id is captured and not the panel, so the panel is looked up at the moment the target is
    // asked for.
    newItemScreen->SetIconTarget([this, id = result.Id()]() -> SceneObject* {
        const AlchemyItemPanel* place = FindPanel(id);
        return place ? &place->icon->Owner() : nullptr;
    });
    newItemScreen->Show(&result);
    newItemScreen->OnMoveCompleted().First().Subscribe(newItemScreen->Showing(), [this, recipe] {
        if (!recipe->Replica()) return ShowContent();
        newItemScreen->Hide();
        ShowSection();
        ShowReplica(*recipe->Replica());
    });
    Message::Publish(AlchemyCookedMessage{});
}

void AlchemyScreen::ShowReplica(const LocalizableText& text) {
    // Hiding an open bubble can run ShowContent, which turns the hint on, so the hint is switched
    // off last.
    replicaBubble->Hide();
    replicaBubble->Show(text.Localize());
    hint->Owner().SetActive(false);
}

void AlchemyScreen::OnMessage(const AlchemyMenuItemTapped& tapped) { itemInfoScreen->Show(tapped.item); }

void AlchemyScreen::Describe(Fields& fields) {
    FIELDS(recipesText, merger, hint, scroll, section, infoButton, newItemScreen, itemInfoScreen, menuScreen,
           replicaBubble);
}

}  // namespace dawn
