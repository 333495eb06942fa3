/*
 * Draws totems in the places of a module, in the popup that fills such a place and in the popup of
 * the inventory. A tap on a place opens the first popup with its slot. There each entry is Set,
 * Available or Locked, and the mode of the chosen one decides which button is offered. Placing and
 * taking out go through the module's places, whose change signal makes the module's panel show all
 * its places again.
 */
#include "game/screens/totems/TotemPanels.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Layout.h"
#include "engine/frame/Timing.h"
#include "framework/localization/Tokens.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/popups/Arrow.h"
#include "framework/ui/values/UIHelper.h"
#include "game/modules/Module.h"
#include "game/modules/ModuleTap.h"
#include "game/resources/ResourceScreenIds.h"
#include "game/totems/TotemScreenIds.h"
#include "game/totems/TotemsMechanic.h"

namespace dawn {

void TotemPanel::OnShow(ITotemSkin& skin) {
    const SpriteSource& type = TotemUiConfig::Get().GetTypeIcon(skin.Type());
    // A skin without an icon of its own is shown by the icon of its type.
    totemIcon.LoadImmediate(skin.Icon().IsEmpty() ? type : skin.Icon());
    typeIcon.LoadImmediate(type);
    skinSwitcher->ActivateSkin(static_cast<int>(skin.Rarity()));
}
void TotemPanel::Describe(Fields& fields) { FIELDS(totemIcon, typeIcon, skinSwitcher); }

// Shows the module of a totem; nothing for one that stands in none.
static void ShowModule(SpriteLoader& picture, const ModuleController* module) {
    // Switches the whole picture off, so that the one of an earlier module doesn't stay in sight.
    As<Behaviour>(picture.image.Get())->Owner().SetActive(module);
    if (module) picture.LoadImmediate(module->GetPreviewPicture(module->Level()));
}

std::string WhatItDoes(const Totem& totem) {
    const std::string value = totem.Effect().Value();
    // The space is added along with the value, so an effect without one leaves no blank at the
    // end.
    return totem.Effect().Name() + (value.empty() ? "" : " " + value);
}

void TotemPanelState::OnShow(TotemInventoryItem& item) {
    totemPanel->Show(item.totem.Get());
    nameText->SetText(item.totem->Name());
    effectText->SetText(WhatItDoes(*item.totem));
    const bool isInModule = item.mode == TotemStateMode::Locked && item.module;
    icon.LoadImmediate(isInModule ? item.module->CommonSettings().icon : SpriteSource());
    // The number of free ones makes sense for Available alone. The other modes clear the text,
    // which may be left from an earlier item.
    text->SetText(item.mode == TotemStateMode::Available ? UIHelper::FormatNumber(item.totem->AvailableAmount()) : "");
    selectedMark->SetActive(item.mode == TotemStateMode::Set);
    // Starts without a highlight. Choose sets it, and so has to run after the list is shown.
    highlightedState->SetActive(false);
}
void TotemPanelState::OnPointerClick(PointerEvent&) {
    // Sends a share of the item, so the receiver can keep it whatever becomes of this panel.
    if (auto item = Context().GetShared<TotemInventoryItem>()) SendHierarchy(*this, TotemItemChosen{item});
}
void TotemPanelState::Describe(Fields& fields) {
    FIELDS(totemPanel, icon, text, nameText, effectText, selectedMark, highlightedState);
}

// ---- in a module ----

void TotemModulePanel::OnShow(const TotemSlot& slot) {
    Totem* totem = slot.places->InSlot(slot.type);
    if (totem) totemPanel->Show(totem);
    else totemPanel->Hide(TransitionMode::Force);
    typeIcon.LoadImmediate(TotemUiConfig::Get().GetTypeIcon(slot.type));
    As<Behaviour>(typeIcon.image.Get())->Owner().SetActive(!totem);
    selectedState->SetActive(false);
    // Skin 2 is a filled place, 1 an empty one that a free totem could fill, 0 an empty one with
    // no free totem of the type.
    skinSwitcher->ActivateSkin(totem ? 2 : TotemsMechanic::Get()->HasAnyAvailableTotemsOfType(slot.type) ? 1 : 0);
}
void TotemModulePanel::OnPointerClick(PointerEvent&) {
    const auto slot = Context().Get<TotemSlot>();
    // Asks for totems of the type, free or not. So a place with skin 0 can still open the popup,
    // which then lists those standing in other modules.
    if (!slot.places || !TotemsMechanic::Get()->HasAnyTotemsOfType(slot.type)) return;
    // Marks the place while its popup is there, and clears the mark at the popup's first purge.
    // Both may be missing when this is called, hence the checks.
    const auto select = [panel = Handle<TotemModulePanel>(this)](UIElementBase* popup) {
        if (!panel || !popup) return;
        panel->selectedState->SetActive(true);
        popup->Purges().First().Subscribe(panel->showing, [panel] { panel->selectedState->SetActive(false); });
    };
    UiManager::Get().ShowUiElement(Screens::TotemModulePopup, slot,
                                   {.force = true, .callback = select, .align = AlignSettings(*this)});
}
void TotemModulePanel::Describe(Fields& fields) { FIELDS(typeIcon, totemPanel, skinSwitcher, selectedState); }

void TotemsModulePanel::OnShow(ModuleController& module) {
    auto* places = TotemsModuleController::Of(module);
    const TotemsMechanic* mechanic = TotemsMechanic::Get();
    // A module without places for totems, or a mechanic that isn't available, leaves no empty
    // panel behind.
    if (!places || !mechanic || !mechanic->IsAvailable()) return Hide(TransitionMode::Force);
    // StartWith draws the places once at the beginning; after that each change draws them all. The
    // index of a panel is taken as the number of its type, so the panels must be in the order of
    // TotemType.
    places->OnChanged().StartWith({}).Subscribe(showing, [this, places] {
        for (size_t i = 0; i < totems.size(); ++i) totems[i]->Show(TotemSlot{places, static_cast<TotemType>(i)});
    });
}
void TotemsModulePanel::Describe(Fields& fields) {
    FIELDS(label);
    FIELD(totems, AtLeast(TotemsModuleController::Slots));
}

// ---- choosing one for a place ----

void TotemModulePopup::OnShow(const TotemSlot& slot) {
    std::vector<std::shared_ptr<TotemInventoryItem>> items;
    Totem* active = slot.places->InSlot(slot.type);
    // A totem can be listed more than once: with some free and others in two other modules, it
    // gives one Available entry and two Locked ones. The totem in this place is left out of the
    // Available ones, as it gets its own entry below.
    for (Totem* totem : TotemsMechanic::Get()->GetExistingTotemsForType(slot.type)) {
        if (totem->IsAvailable() && totem != active)
            items.push_back(std::make_shared<TotemInventoryItem>(*totem, TotemStateMode::Available));
        for (const auto& module : totem->Modules()) {
            // What stands in this very module isn't offered as standing elsewhere.
            if (module == &slot.places->Module()) continue;
            items.push_back(std::make_shared<TotemInventoryItem>(*totem, TotemStateMode::Locked, module.Get()));
        }
    }
    // By mode first, then by rarity; equal ones keep the order in which they were collected.
    std::ranges::stable_sort(items, {}, [](const auto& item) { return std::pair(item->mode, item->totem->Rarity()); });
    // Put in after the sorting, so it is first whatever the order of the modes, and items.front()
    // below is sure to be it.
    if (active) items.insert(items.begin(), std::make_shared<TotemInventoryItem>(*active, TotemStateMode::Set));
    totemsGrid->ShowAll(items);
    Choose(active ? items.front() : nullptr);
    AfterFrames(2).Subscribe(showing, [this] { Align(place); });  // it may be larger in a wide window

    placeButton->Clicks().Subscribe(showing, [this, slot] {
        if (selected) slot.places->BookAndApply(*selected->totem);
        Hide();
    });
    takeOutButton->Clicks().Subscribe(showing, [this, slot] {
        slot.places->RemoveTotem(slot.type);
        Hide();
    });
    moduleButton->Clicks().Subscribe(showing, [this] {
        // Taken before Hide, so that the way to the module doesn't depend on what hiding does to
        // the choice.
        const Handle<ModuleController> module = selected ? selected->module : Handle<ModuleController>();
        Hide();
        GoToModule(module.Get());
    });
}

void TotemModulePopup::OnMessage(const TotemItemChosen& chosen) {
    Choose(chosen.item);
    // Another choice changes the texts and buttons, and with them the size of the window.
    Align(place);
}

// Places the popup. Where there is no room beside it, only its arrow moves sideways. The room above limits its height.
void TotemModulePopup::Align(const AlignSettings& settings) {
    // Remembers the settings for later calls. Those pass place itself, which needs no copying.
    if (&settings != &place) place = settings;
    SceneObject* window = Owner().FindChild("window");
    if (!window || !settings.anchorFrame || !settings.masterFrame) return;
    const float top = settings.masterFrame->MakeRect().WorldRect().Top() - settings.padding;
    const float bottom = settings.anchorFrame->MakeRect().WorldRect().Top() + settings.margin;
    // The room between the lower edge allowed and the top, but at least 600. With a master frame's
    // top at 1000, padding 20, an anchor's top at 200 and margin 10 it is 980 - 210 - 1 = 769;
    // with the anchor's top at 700 it would be 269, and 600 is used.
    window->GetOrAdd<SizeFitter>().most.y = std::max(top - bottom - 1, 600.0f);
    // The new limit has to take effect before the window is aligned by its size.
    RebuildLayout(Owner());
    const AlignMode side = AlignUtility::AlignElement(*window, settings);
    if (!Screen::Get().IsWide()) window->SetLocalPosition({0, window->LocalPosition().y, 0});
    // Comes last, since the arrow must point at the anchor from where the window has ended up.
    ShowArrow(*window, settings.anchorFrame->Rect()->WorldRect().Center(), side);
}

// Accepts null for no choice: the three buttons are then hidden and the title asks the player to
// choose.
void TotemModulePopup::Choose(const std::shared_ptr<TotemInventoryItem>& item) {
    selected = item;
    for (TotemPanelState* panel : totemsGrid->Panels()) {
        // Compares the items, not their totems, as one totem may have several entries. The Set
        // entry has its own mark and gets no highlight.
        panel->highlightedState->SetActive(item && item->mode != TotemStateMode::Set &&
                                           panel->Context().Get<TotemInventoryItem>() == item.get());
    }
    // An item has one mode, so no more than one of the three buttons is shown.
    const auto is = [&](TotemStateMode mode) { return item && item->mode == mode; };
    placeButton->Owner().SetActive(is(TotemStateMode::Available));
    takeOutButton->Owner().SetActive(is(TotemStateMode::Set));
    const ModuleController* module = is(TotemStateMode::Locked) ? item->module.Get() : nullptr;
    moduleButton->Owner().SetActive(module);
    if (module) moduleButton->SetText(LocalizableText{"{totems.standsIn}"}.Localize({Tokens::Module(module->Name())}));
    ShowModule(modulePicture, module);
    titleText->SetText(item ? item->totem->Name() : LocalizableText{"{totems.choose}"}.Localize());
    totemName->SetText(item ? TotemUiConfig::Get().GetRarityName(item->totem->Rarity()) : "");
    // A totem that could be or is in this place is checked against the module, and the reason it
    // gives, if there is one, goes on a line of its own under the description. A Locked one isn't
    // checked.
    const std::string less =
        item && !is(TotemStateMode::Locked) ? Context().Get<TotemSlot>().places->Brings(*item->totem).Why() : "";
    totemDes->SetText(item ? item->totem->Description() + (less.empty() ? "" : "\n" + less) : "");
}

void TotemModulePopup::Describe(Fields& fields) {
    FIELDS(titleText, totemName, totemDes, totemsGrid, modulePicture, placeButton, takeOutButton, moduleButton);
}

// ---- in the inventory ----

void TotemInventoryPopup::OnShow(TotemInventoryItem& item) {
    const Totem& totem = *item.totem;
    totemPanel->Show(item.totem.Get());
    titleText->SetText(totem.Name());
    rarityText->SetText(TotemUiConfig::Get().GetRarityName(totem.Rarity()));
    totemDes->SetText(totem.Description());
    // Decides between two views: the module it stands in with a button to go there, or the number
    // of free ones.
    const bool isInModule = item.mode == TotemStateMode::Locked && item.module;
    amount->SetText(isInModule ? ""
                               : LocalizableText{"{totems.free}"}.Localize({Tokens::Amount(totem.AvailableAmount())}));
    moduleName->SetText(isInModule ? item.module->Name() : "");
    ShowModule(modulePicture, isInModule ? item.module.Get() : nullptr);
    moduleButton->Owner().SetActive(isInModule);
    moduleButton->Clicks().Subscribe(showing, [this, module = item.module] {
        // Both windows are closed before going to the module, this popup first and then the
        // inventory behind it.
        Hide();
        UiManager::Get().HideUiElement(Screens::InventoryScreen);
        GoToModule(module.Get());
    });
}
void TotemInventoryPopup::Describe(Fields& fields) {
    FIELDS(titleText, totemPanel, rarityText, totemDes, amount, modulePicture, moduleName, moduleButton);
}

}  // namespace dawn
