/*
 * Fills the panels and screens of the alchemy game and passes taps on. The board shows an equation
 * in three item panels; a tap on an ingredient comes back to it as AlchemyItemTapped, upon which
 * it empties that slot, has AlchemyService calculate again and shows itself anew. Baking runs the
 * bar on the result panel, which sends AlchemyBakeMessage when the time is up. The other screens
 * present a found item, its recipes and the list of known items. Subscriptions and timers are
 * bound to `showing`, so they end when the element is hidden.
 */
#include "game/screens/alchemy/AlchemyPanels.h"

#include <algorithm>

#include "engine/canvas/Layout.h"
#include "engine/motion/SceneTweens.h"
#include "framework/localization/Tokens.h"
#include "framework/ui/ScreenParts.h"
#include "framework/ui/popups/Notifications.h"

namespace dawn {

// ---- an item ----

void AlchemyItemPanel::OnShow() {
    const AlchemyItem* item = Item();
    // An empty slot and an item not yet known look the same: skin 0, no name, no picture. The
    // checks below rely on isKnown also meaning that item isn't null.
    const bool isKnown = item && item->isDisplayable;
    ActivateSkin(isKnown ? 1 : 0);
    servedBar->SetActive(isKnown && item->isLastServed);
    nameText->SetText(isKnown ? item->Name() : "");
    iconLoader.image = icon.Get();
    if (isKnown) iconLoader.LoadImmediate(item->SpriteSource());
    else iconLoader.Load(nullptr);
}

void AlchemyItemPanel::OnPointerClick(PointerEvent&) {
    if (!Item() || !Item()->isDisplayable) return;
    clickSound.Play();
    PunchScale(&icon->Owner(), {0.2f, 0.2f, 0}, 0.25f).Play(showing);
    // Sends the panel and not the item, because the board has to know which slot was tapped, and
    // both may hold the same item.
    SendHierarchy(*this, AlchemyItemTapped{this});
}

void AlchemyItemPanel::Describe(Fields& fields) { FIELDS(icon, nameText, skinSwitcher, servedBar, clickSound); }

void AlchemyEquationResultItemPanel::OnShow() {
    AlchemyItemPanel::OnShow();
    // Takes away a bar left over from baking when the panel is shown again.
    ShowProgress(false);
}

void AlchemyEquationResultItemPanel::ShowProgress(bool isShown) {
    progressBar->Owner().SetActive(isShown);
    dishIcon->Owner().SetActive(isShown);
    if (isShown) effect->Play();
    else effect->Stop(true);
}

void AlchemyEquationResultItemPanel::StartProgressBar(const SpriteSource& dish) {
    dishLoader.image = dishIcon.Get();
    dishLoader.LoadImmediate(dish);
    // Must follow the immediate load, which is what puts the sprite of the dish into dishIcon.
    effect->sprite = dishIcon->sprite;
    ShowProgress(true);
    // First jumps back to empty, then runs to full with animation. Without the jump a second bake
    // would start from the full bar of the first.
    progressBar->SetValue(0);
    progressBar->SetValue(1, true);
    // Lasts as long as the animation of the bar. Hiding the panel before then drops the timer, and
    // no AlchemyBakeMessage is sent.
    Frame::Get().After(showing, static_cast<double>(progressBar->totalAnimationTime), [this] {
        ShowProgress(false);
        SendHierarchy(*this, AlchemyBakeMessage{});
    });
}

void AlchemyEquationResultItemPanel::Describe(Fields& fields) {
    AlchemyItemPanel::Describe(fields);
    FIELDS(progressBar, dishIcon, effect);
}

// ---- the board ----

void AlchemyMergePanel::OnShow(AlchemyEquation& equation) {
    firstItem->Show(equation.first);
    secondItem->Show(equation.second);
    // The result stays hidden until its recipe has been resolved, so a new mixture doesn't give
    // away what it makes.
    resultItem->Show(equation.recipe && equation.recipe->resolved ? equation.result : nullptr);
    // Skin, button and fuel panels are all set by UpdateState, and this subscription is the only
    // thing that calls it.
    AlchemyService::Get()->AvailableFuel().Subscribe(showing, [this] { UpdateState(); });
    bakeButton->Clicks().Subscribe(showing, [this] { Bake(); });
}

void AlchemyMergePanel::OnHide() {
    for (UIElementBase* part :
         std::initializer_list<UIElementBase*>{firstItem.Get(), secondItem.Get(), resultItem.Get()})
        part->Hide();
    for (const auto& fuel : fuels) fuel->Hide();
}

void AlchemyMergePanel::UpdateState() {
    const auto* equation = Context().Get<AlchemyEquation>();
    const int fuel = AlchemyService::Get()->AvailableFuel();
    const bool isReady = equation && equation->first && equation->second && !equation->isCooked;
    // Lack of fuel outweighs the rest: with fuel 0 the board shows state 2 even when both
    // ingredients lie there. Otherwise it is ready only with both slots filled and the equation
    // not cooked yet.
    SwitchState(fuel == 0 ? 2 : isReady ? 1 : 0);
    // Lights the panels from the front: with fuel 2 and four panels, 0 and 1 burn and 2 and 3
    // don't. Fuel beyond the number of panels isn't seen.
    for (size_t i = 0; i < fuels.size(); ++i) fuels[i]->Show(static_cast<int>(i) < fuel);
}

void AlchemyMergePanel::SwitchState(int state) {
    skinSwitcher->ActivateSkin(state);
    bakeButton->SetInteractable(state == 1);
}

void AlchemyMergePanel::OnMessage(const AlchemyItemTapped& tapped) {
    auto* equation = Context().Get<AlchemyEquation>();
    if (!equation) return;
    // Only the two ingredient slots can be emptied. A tap on the result ends in the return below.
    if (tapped.panel == firstItem.Get()) equation->first = nullptr;
    else if (tapped.panel == secondItem.Get()) equation->second = nullptr;
    else return;
    // Has to come before Show, which reads the recipe and result worked out here.
    AlchemyService::Get()->CalculateEquation(*equation);
    Show(equation);
}

void AlchemyMergePanel::Bake() {
    auto* equation = Context().Get<AlchemyEquation>();
    // The button is ready as soon as two ingredients lie there, whether or not they make anything.
    // A mixture without a result is turned away here, with a sound and a warning.
    if (!equation || !equation->result) {
        nothingSound.Play();
        return ShowWarning(noRecipe.Localize());
    }
    resultItem->StartProgressBar(equation->result->SpriteSource());
    // Skin 2 for a dish made before, 3 for the first time. Relies on an equation with a result
    // also having a recipe.
    resultItem->ActivateSkin(equation->recipe->resolved ? 2 : 3);
    // Disables the button, so a second click can't start another bake while this one runs.
    SwitchState(0);
    firstItem->ActivateSkin(2);
    secondItem->ActivateSkin(2);
    // Puts out the last burning panel ahead of time: with fuel 3 that is index 2. This is for the
    // eye only, the fuel of the service isn't changed here. The range check covers fuel 0, which
    // gives -1, and more fuel than panels.
    const int burning = AlchemyService::Get()->AvailableFuel() - 1;
    if (burning >= 0 && burning < static_cast<int>(fuels.size())) fuels[static_cast<size_t>(burning)]->Show(false);
    bakeSound.Play();
}

void AlchemyMergePanel::Describe(Fields& fields) {
    FIELDS(firstItem, secondItem, resultItem, fuels, bakeButton, skinSwitcher, bakeSound, nothingSound, noRecipe);
}

// ---- what was found ----

void AlchemyNewItemScreen::OnShow(AlchemyItem& item) {
    nameText->SetText(item.Name());
    descText->SetText(item.Description());
    foodText->SetText(LocalizableText{"{alchemy.food}"}.Localize({Tokens::Amount(food)}));
    skinSwitcher->ActivateSkin(isNew ? 0 : 1);
    iconLoader.image = icon.Get();
    iconLoader.LoadImmediate(item.SpriteSource());
    (isNew ? newItemSound : oldItemSound).Play();
    if (effect && isNew) effect->Play();
    RectTransform& rect = icon->Owner().MakeRect();
    // `home` is empty until a flight has begun, so up to then the icon is in place and its size is
    // noted. Later shows find it where the last flight left it and put it back with both values.
    if (!home) homeSize = rect.Size();
    else icon->Owner().SetLocalPosition(*home), rect.SetSize(homeSize);
    // With the defaults the icon rests 1.6 seconds and flies for 0.5, so the move is over after
    // about 2.1.
    Frame::Get().After(showing, static_cast<double>(showTime), [this] { MoveIconToTarget(); });
}

void AlchemyNewItemScreen::MoveIconToTarget() {
    const SceneObject* place = target ? target() : nullptr;
    // Without a place to fly to the move counts as done at once, so whoever waits for
    // OnMoveCompleted still goes on.
    if (!place || !place->Rect()) return onMoveCompleted.Emit();
    SceneObject& flying = icon->Owner();
    home = flying.LocalPosition();
    // As large as it will be: nothing is seen there yet.
    const auto* element = place->Get<LayoutElement>();
    const Vector2 size = element ? element->preferred : place->Rect()->Size();
    Sequence flight;
    flight.Append(MoveTo(&flying, place->Position(), moveTime).SetEase(Ease::InOutSine));
    // Joined to the move, so the icon changes size while it flies and both end together.
    flight.Join(To([&flying] { return flying.Rect()->Size(); }, [&flying](Vector2 now) { flying.Rect()->SetSize(now); },
                   size, moveTime)
                    .SetEase(Ease::InOutSine)
                    .SetTarget(&flying));
    flight.OnComplete([this] { onMoveCompleted.Emit(); });
    flight.Play(showing);
}

void AlchemyNewItemScreen::Describe(Fields& fields) {
    FIELDS(icon, nameText, descText, foodText, skinSwitcher, effect, newItemSound, oldItemSound, showTime, moveTime);
}

// ---- the book ----

void AlchemyRecipePanel::OnShow(AlchemyRecipe& recipe) {
    // Shown through item panels, so a part that isn't displayable appears as an empty slot here
    // too.
    firstItem->Show(&recipe.first);
    secondItem->Show(&recipe.second);
    resultItem->Show(&recipe.result);
}
void AlchemyRecipePanel::Describe(Fields& fields) { FIELDS(firstItem, secondItem, resultItem); }

void AlchemyItemInfoScreen::OnShow(AlchemyItem& item) {
    nameText->SetText(item.Name());
    descText->SetText(item.Description());
    iconLoader.image = icon.Get();
    iconLoader.LoadImmediate(item.SpriteSource());
    std::vector<AlchemyRecipe*> shown;
    // Trash lists no recipes, and other items just those already resolved. If none are left, skin
    // 0 is used and the layout gets an empty list.
    if (!IsTrash(item.Flags())) std::ranges::copy_if(item.recipes, std::back_inserter(shown), &AlchemyRecipe::resolved);
    skinSwitcher->ActivateSkin(shown.empty() ? 0 : 1);
    recipesLayout->ShowAll(shown);
    okButton->Clicks().Subscribe(showing, [this] { Hide(); });
}
void AlchemyItemInfoScreen::Describe(Fields& fields) {
    FIELDS(icon, nameText, descText, recipesLayout, skinSwitcher, okButton);
}

void AlchemyMenuItemPanel::OnShow(AlchemyItem& item) {
    nameText->SetText(item.Name());
    descText->SetText(item.Description());
    iconLoader.image = icon.Get();
    iconLoader.LoadImmediate(item.SpriteSource());
}
void AlchemyMenuItemPanel::OnPointerClick(PointerEvent&) {
    // Needs no check whether the item is known, as AlchemyMenuScreen lists only displayable ones.
    SendHierarchy(*this, AlchemyMenuItemTapped{Context().Get<AlchemyItem>()});
}
void AlchemyMenuItemPanel::Describe(Fields& fields) { FIELDS(icon, nameText, descText); }

void AlchemyMenuScreen::OnShow(AlchemySection& section) {
    std::vector<AlchemyItem*> known;
    std::ranges::copy_if(section.Items(), std::back_inserter(known), &AlchemyItem::isDisplayable);
    menuLayout->ShowAll(known);
    okButton->Clicks().Subscribe(showing, [this] { Hide(); });
}
void AlchemyMenuScreen::Describe(Fields& fields) { FIELDS(scroll, menuLayout, okButton); }

void AlchemyReplicaBubble::OnShow(const std::string& words) {
    text->SetText(words);
    HideOnAnyClick(*this);
}

}  // namespace dawn
