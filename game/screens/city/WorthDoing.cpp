/*
 * Gathers up to three suggestions for a returning player, a building, a chest and a hero, and
 * draws each one as a panel. The finders append to one shared vector, and a finder without a
 * candidate leaves it as it is, so the list may be empty. Every entry carries a callback that
 * opens the fitting screen. The panel does not run it on a click but sends it up the hierarchy,
 * where WelcomeBackScreen passes it to Continue.
 */
#include "game/screens/city/WorthDoing.h"

#include "engine/base/Fields.h"
#include "framework/core/HierarchyMessage.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/localization/Tokens.h"
#include "game/cards/CardInfo.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/cards/interface/HeroScreenIds.h"
#include "game/chests/Chests.h"
#include "game/city/CenterController.h"
#include "game/modules/ModuleTap.h"
#include "game/narrative/NarrativeModule.h"
#include "game/resources/ResourceScreenIds.h"

namespace dawn {

namespace {

// It was chosen, so whatever else waits comes after it.
void Open(UiElementType screen, Value shown = {}) {
    UiManager::Get().ShowUiElement(screen, std::move(shown),
                                   {.force = true, .persistent = true, .priority = UiPriorities::Highest + 1});
}

// Adds the building with the lowest level, for that is the one that was forgotten.
void AddBuilding(std::vector<WorthDoing>& all, CenterController& center) {
    ModuleController* found = nullptr;
    for (ModuleController* module : center.Modules()) {
        // A building under construction is passed over even if its level is the lowest.
        const bool isPossible = (!module->IsBuilt() || module->CanBeUpgraded()) && !module->IsConstructing() &&
                                module->CanStartConstruction(true);
        // The strict comparison keeps the first of equals: with possible levels 3, 1 and 1 the
        // second module wins.
        if (isPossible && (!found || module->Level() < found->Level())) found = module;
    }
    if (!found) return;
    WorthDoing building{.picture = found->PreviewIcon()};
    // The title names the level that the work leads to, so a building at level 2 is announced with
    // 3.
    building.title = LocalizableText{found->IsBuilt() ? "{worth.upgrade}" : "{worth.build}"}.Localize(
        {Tokens::Name(found->Name()), Tokens::Level(found->Level() + 1)});
    // Everything that a building with a story costs has been brought by then.
    const bool hasStory = dynamic_cast<NarrativeModuleController*>(found) != nullptr;
    const CurrencyInstance cost = found->ConstructionCost();
    if (hasStory) building.note = "✔️";
    else
        for (const auto& price : cost.Currencies()) building.prices.push_back({price});
    // The story is tested before the main building, so a module that were both would open the
    // narrative screen.
    const bool isMain = dynamic_cast<MainModuleController*>(found) != nullptr;
    const UiElementType screen = hasStory ? Screens::NarrativeModule_Upgrade
                                 : isMain ? Screens::MainModule_Upgrade
                                          : Screens::ModuleScreen_NotBuilt;
    // The module is held by plain pointer, so it has to be alive still when the entry is chosen.
    building.go = [screen, found] { Open(screen, found); };
    all.push_back(std::move(building));
}

void AddChest(std::vector<WorthDoing>& all) {
    const auto* chests = ServicesRegistry::Get<ChestMechanicController>();
    if (!chests || !HasScreen(Screens::Store) || !chests->IsFreeAvailable(ChestType::Common)) return;
    all.push_back({.picture = {{.guid = "🎁"}},
                   .title = LocalizableText{"{worth.chest}"}.Localize(),
                   .note = LocalizableText{"{worth.inStore}"}.Localize(),
                   .go = [] { Open(Screens::Store); }});
}

void AddHero(std::vector<WorthDoing>& all) {
    const auto* heroes = ServicesRegistry::Get<ICardCollection>();
    if (!heroes) return;
    for (CharacterCard* hero : heroes->GetSortedAllCards()) {
        // The first hero in the collection's order who passes all three tests is taken, and the
        // return below ends the search.
        if (!hero->IsUnlocked() || !hero->CanLevelUp() || !hero->LevelCost().CanSpend()) continue;
        WorthDoing training{.picture = hero->Config().picture};
        training.title = LocalizableText{"{worth.train}"}.Localize({Tokens::Name(hero->Config().name.Localize())});
        training.prices = {{std::make_shared<SingleCurrencyInstance>(hero->ResourcesToLevel())}};
        // The context is made now and kept by value, so the callback does not need the hero
        // pointer later.
        training.go = [shown = CardInfoScreenContext::DefaultOpen(*hero)] { Open(Screens::CardInfo, shown); };
        return all.push_back(std::move(training));
    }
}

}  // namespace

std::vector<WorthDoing> WhatIsWorthDoing(CenterController& center) {
    std::vector<WorthDoing> all;
    AddBuilding(all, center);
    AddChest(all);
    AddHero(all);
    return all;
}

void WorthDoingPanel::OnShow(const WorthDoing& shown) {
    picture.LoadImmediate(shown.picture);
    titleText->SetText(shown.title);
    noteText->SetText(shown.note);
    noteText->Owner().SetActive(!shown.note.empty());
    prices->ShowAll(shown.prices);
    prices->Owner().SetActive(!shown.prices.empty());
    // The callback is copied into the subscription, so a click does not depend on the reference
    // passed to OnShow.
    button->Clicks().Subscribe(showing, [this, go = shown.go] { SendHierarchy(*this, WorthDoingChosen{go}); });
}

void WorthDoingPanel::Describe(Fields& fields) { FIELDS(picture, titleText, noteText, prices, button); }

}  // namespace dawn
