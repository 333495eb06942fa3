/*
 * Turns taps into changes of one TotemEquation and draws the whole screen from it. Taps on listed
 * totems and on places of the equation arrive as messages with an index or a place; the handlers
 * change the equation and call Refresh, which rebuilds the places, the result, the hint and the
 * list. The equation exists from OnShow to OnHide, and the other methods need it. A successful
 * upgrade also opens a popup with the new totem and those that went into it.
 */
#include "game/screens/totems/TotemEvolveScreen.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "engine/canvas/Canvas.h"
#include "engine/content/Assets.h"
#include "framework/audio/AudioClipConfig.h"
#include "framework/localization/Tokens.h"
#include "framework/ui/UiManager.h"
#include "game/modules/Module.h"
#include "game/resources/ResourceScreenIds.h"
#include "game/totems/TotemScreenIds.h"
#include "game/totems/TotemsMechanic.h"

namespace dawn {

static SpriteSource IconOf(const Handle<ModuleController>& module) {
    return module ? module->CommonSettings().icon : SpriteSource();
}

// ---- what can be melted ----

void TotemEvolvePanel::OnShow(const TotemEvolveModel& model) {
    // Has to come before the switch of skins below: showing the panel picks the skin by rarity,
    // and an unavailable totem must then override it with skin 0.
    totemPanel->Show(model.unit.totem.Get());
    nameText->SetText(model.unit.totem->Name());
    moduleIcon.LoadImmediate(IconOf(model.unit.module));
    selectedMark->SetActive(model.state == TotemEquation::State::Selected);
    // Without its colours it is of no use now.
    if (model.state == TotemEquation::State::Unavailable) totemPanel->skinSwitcher->ActivateSkin(0);
}
void TotemEvolvePanel::Describe(Fields& fields) { FIELDS(totemPanel, nameText, moduleIcon, selectedMark); }

// ---- the equation ----

void TotemEquationItemPanel::OnShow(const TotemEquationItem& item) {
    const bool isSeen = item.state == TotemEquationItem::Filled || item.state == TotemEquationItem::FullPreview;
    if (isSeen) totemPanel->Show(item.totem.Get());
    else totemPanel->Hide(TransitionMode::Force);
    const bool isTyped = item.state == TotemEquationItem::TypePreview;
    // The totem is read for TypePreview alone, where Refresh has put in the evolving one. An empty
    // place may have none.
    if (isTyped) typeIcon.LoadImmediate(TotemUiConfig::Get().GetTypeIcon(item.totem->Type()));
    As<Behaviour>(typeIcon.image.Get())->Owner().SetActive(isTyped);
    moduleIcon.LoadImmediate(IconOf(item.module));
    // The number of the state is the number of the skin: Empty 0, Filled 1, FullPreview 2,
    // TypePreview 3. The order of the enum and of the skins must change together.
    skinSwitcher->ActivateSkin(item.state);
    // Set back to 1 for the other states, since the group stays on the panel and would keep it
    // faint after a preview.
    totemPanel->Owner().GetOrAdd<CanvasGroup>().alpha = item.state == TotemEquationItem::FullPreview ? 0.35f : 1;
}
void TotemEquationItemPanel::Describe(Fields& fields) { FIELDS(totemPanel, typeIcon, moduleIcon, skinSwitcher); }

void TotemProgressPanel::OnShow(const TotemProgress& progress) {
    const auto step = [](const std::string& from, const std::string& to) { return from + " › " + to; };
    const TotemUiConfig& words = TotemUiConfig::Get();
    nameText->SetText(progress.to->Name());
    rarityText->SetText(step(words.GetRarityName(progress.from->Rarity()), words.GetRarityName(progress.to->Rarity())));
    // Name and values are joined into one line: values of 5 and 8 read as the effect's name, then
    // "5 › 8".
    effectText->SetText(progress.to->Effect().Name() + " " +
                        step(progress.from->Effect().Value(), progress.to->Effect().Value()));
}
void TotemProgressPanel::Describe(Fields& fields) { FIELDS(nameText, rarityText, effectText); }

// ---- the screen ----

void TotemEvolveScreen::OnShow() {
    // Begins with a new equation, so nothing chosen during an earlier visit is left.
    model.emplace();
    upgradeButton->Clicks().Subscribe(showing, [this] { Upgrade(); });
    Refresh();
}

// The player came from the inventory, and is back there.
void TotemEvolveScreen::OnHide() {
    // Without a model the screen wasn't in use, and the inventory must not be opened.
    if (!model) return;
    model.reset();
    UiManager::Get().ShowUiElement(Screens::InventoryScreen);
}

UIElementBase* TotemEvolveScreen::Reveal(const Callback<bool(const TotemEvolveModel&)>& fits) {
    const auto found = std::ranges::find_if(units, fits);
    // The layout counts in the order of units, so the place found there is passed on, not the
    // index that the totem has in the model.
    return found == units.end() ? nullptr : inventoryLayout->Reveal(static_cast<size_t>(found - units.begin()));
}

void TotemEvolveScreen::OnMessage(const TotemEvolveModel& tapped) {
    if (!model->TryAdd(tapped.index)) return;
    Refresh();
    // Refresh may have moved the totem within the list, so it is looked up by its index in the
    // model.
    Reveal([index = tapped.index](const TotemEvolveModel& unit) { return unit.index == index; });
}
void TotemEvolveScreen::OnMessage(const TotemEquationItem& tapped) {
    // Previews and empty places have nothing to take out. The result is Filled too, but its place
    // is Needed(): with 3 needed and 3 chosen, its place 3 isn't below 3, and the tap is dropped.
    if (tapped.state != TotemEquationItem::Filled || tapped.place >= model->Chosen().size()) return;
    model->Remove(tapped.place);
    Refresh();
}

void TotemEvolveScreen::Refresh() {
    Totem* evolving = model->Evolving();
    std::vector<TotemEquationItem> inputs;
    for (size_t i = 0; i < model->Needed(); ++i) {
        // Starts out Empty. With no evolving totem, the places that nothing was chosen for stay
        // so.
        TotemEquationItem& item = inputs.emplace_back(TotemEquationItem{.totem = evolving, .place = i});
        if (i < model->Chosen().size()) {
            // Chosen() holds indices into Units(): if it begins with 4, the first place shows
            // Units()[4].
            const TotemUnit& unit = model->Units()[model->Chosen()[i]];
            item = {TotemEquationItem::Filled, unit.totem, unit.module, i};
        } else if (evolving) {
            // Under Typed rules a free place shows just the type that is asked for, otherwise a
            // faint picture of the evolving totem.
            const bool isTyped = GetUpgradeRules(evolving->Rarity()) == TotemUpgradeRules::Typed;
            item.state = isTyped ? TotemEquationItem::TypePreview : TotemEquationItem::FullPreview;
        }
    }
    equation->ShowAll(inputs);
    result->Show(TotemEquationItem{
        evolving ? TotemEquationItem::Filled : TotemEquationItem::Empty, model->Result(), {}, model->Needed()});
    if (evolving) progress->Show(TotemProgress{evolving, model->Result()});
    else progress->Hide(TransitionMode::Force);
    // The first chosen totem that stands in a module. The hint about its leaving goes before the
    // general ones, and is shown even when the equation has begun.
    const auto hangs = std::ranges::find_if(inputs, [](const auto& item) { return bool(item.module); });
    hintText->Owner().SetActive(!evolving || hangs != inputs.end());
    if (hangs != inputs.end())
        hintText->SetText(LocalizableText{"{totems.leaves}"}.Localize({Tokens::Module(hangs->module->Name())}));
    else
        hintText->SetText(LocalizableText{model->Units().empty() ? "{totems.none}" : "{totems.hint}"}.Localize(
            {Tokens::Amount(model->Needed())}));

    // What still fits comes first, and other types are of no use now.
    units.clear();
    for (size_t i = 0; i < model->Units().size(); ++i) {
        // Keeps the index from the model, because the place in the list changes with the hidden
        // ones left out and the sorting below.
        if (model->StateOf(i) != TotemEquation::State::Hidden)
            units.push_back({model->Units()[i], i, model->StateOf(i)});
    }
    // Stable, so both groups keep the order of the model: Available, Unavailable, Selected at
    // indices 0, 1, 2 are listed as 0, 2, 1.
    std::ranges::stable_partition(units,
                                  [](const auto& unit) { return unit.state != TotemEquation::State::Unavailable; });
    inventoryLayout->ShowAll(units);
    upgradeButton->SetInteractable(model->CanUpgrade());
}

void TotemEvolveScreen::Upgrade() {
    // What goes in is noted down before the upgrade, since the choice can't be relied on after it.
    const Handle<Totem> from = model->Evolving();
    std::vector<Handle<Totem>> consumed;
    for (size_t unit : model->Chosen()) consumed.push_back(model->Units()[unit].totem);
    Totem* made = model->Upgrade();
    // Nothing was made, so there is no sound, no popup and nothing to redraw.
    if (!made) return;
    AudioClipPlayback{Assets::Get().Find<AudioClipConfig>("LevelUpSound")}.Play();
    UiManager::Get().ShowUiElement(UiElementInfo::Of<NewTotemPopup>(), TotemProgress{from, made, consumed},
                                   {.force = true});
    Refresh();
}

void TotemEvolveScreen::Describe(Fields& fields) {
    FIELDS(equation, result, progress, hintText, inventoryLayout, upgradeButton);
}

void NewTotemPopup::OnShow(const TotemProgress& made) {
    std::vector<ITotemSkin*> consumed;
    for (const auto& totem : made.consumed) consumed.push_back(totem.Get());
    items->ShowAll(consumed);
    totemPanel->Show(made.to.Get());
    progress->Show(made);
}
void NewTotemPopup::Describe(Fields& fields) { FIELDS(items, totemPanel, progress); }

void RegisterTotemScreens(Types& types) {
    // Two of these popups, for the inventory and for a module, are opened from outside this screen
    // but are registered here with the rest.
    types.Add<TotemInventoryPopup>();
    types.Add<NewTotemPopup>();
    AddScreen<TotemModulePopup>(types, Screens::TotemModulePopup);
    AddScreen<TotemEvolveScreen>(types, Screens::TotemsEvolveScreen);
}

}  // namespace dawn
