/*
 * Fills the small panel on a module's screen that holds what is special to its kind, and the popup
 * with the kitchen's meals. ModuleNuancesPanel::OnShow finds the kind by casts: canteen, hospital
 * or watchtower each get their own text and a button that opens more, and other modules hide the
 * panel. For a canteen the button leads to KitchenNuancesPopup, which sets the cook's level
 * against the table of dinners and gives each row to a DinnerOptionPanel.
 */
#include "game/screens/modules/NuancesPanel.h"

#include "framework/localization/Tokens.h"
#include "framework/localization/UnitWords.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/values/UIHelper.h"
#include "game/modules/Center.h"
#include "game/modules/ModuleScreenIds.h"
#include "game/modules/OtherModules.h"
#include "game/screens/modules/ManagerPanel.h"
#include "game/screens/modules/ResidentsPanels.h"
#include "game/survivors/Hospital.h"

namespace dawn {

void ModuleNuancesPanel::OnShow(ModuleController& module) {
    if (auto* kitchen = dynamic_cast<CanteenModuleController*>(&module)) {
        // ShowKitchen fills the panel and also tells whether there is anything to show; on false
        // the whole panel is switched off.
        Owner().SetActive(ShowKitchen(*kitchen));
    } else if (auto* hospital = dynamic_cast<HospitalModuleController*>(&module)) {
        icon.LoadImmediate(hospital->Visuals().hospitalBedIcon);
        titleText->SetText(LocalizableText{"{hospital.patients}"}.Localize());
        // StartWith gives the first counts at once, and later ones follow whenever the lists
        // change.
        hospital->OnGuysListsChange().StartWith({}).Subscribe(showing, [this, hospital] {
            const LocalizableText counts{"{hospital.counts}"};
            info->SetText(counts.Localize(
                {{"[inHospital]", hospital->GuysInHospital().size()}, {"[atHome]", hospital->GuysInDorms().size()}}));
        });
        moreButton->Clicks().Subscribe(
            showing, [] { UiManager::Get().ShowUiElement(UiElementInfo::Of<HospitalPopup>(), {}, {.force = true}); });
    } else if (dynamic_cast<WatchtowerModuleController*>(&module)) {
        icon.LoadImmediate({{.guid = "😡"}});
        titleText->SetText(LocalizableText{"{watchtower.trouble}"}.Localize());
        info->SetText(LocalizableText{"{watchtower.trouble.about}"}.Localize());
        moreButton->Clicks().Subscribe(showing, [] {
            // A city that belongs to an event has a stat screen of its own.
            UiManager::Get().ShowUiElement(ICenter::Current()->EventId() ? Screens::EventStatInfo : Screens::StatInfo,
                                           {}, {.force = true});
        });
    } else {
        Owner().SetActive(false);
    }
}

bool ModuleNuancesPanel::ShowKitchen(CanteenModuleController& kitchen) {
    // Nothing is subscribed in these cases. The check for a manager also matters to the popup,
    // which reads the kitchen's manager without testing it.
    if (ICenter::Current()->IsCompleted() || ICenter::IsRoguelite() || !kitchen.ManagerInfo().IsManagerExists())
        return false;
    // Icon, name and advice are set again with each new meal, and the cook's level is read at that
    // moment.
    kitchen.CurrentMeal().Subscribe(showing, [this, &kitchen] {
        icon.LoadImmediate(kitchen.ResourceSkin().Icon());
        titleText->SetText(kitchen.ResourceSkin().Name());
        const bool isBest = kitchen.DinnerSettings().IsBest(kitchen.ManagerInfo().Level());
        info->SetText(LocalizableText{isBest ? "{kitchen.bestCook}" : "{kitchen.betterCook}"}.Localize());
    });
    moreButton->Clicks().Subscribe(showing, [&kitchen] {
        UiManager::Get().ShowUiElement(UiElementInfo::Of<KitchenNuancesPopup>(), &kitchen, {.force = true});
    });
    return true;
}

void ModuleNuancesPanel::Describe(Fields& fields) { FIELDS(icon, titleText, info, moreButton); }

// ---- the kitchen's meals ----

void DinnerOptionPanel::OnShow(const DinnerOption& option) {
    const IResourceSkin* skin = Skin(option.meal);
    icon.LoadImmediate(Icon(option.meal));
    nameText->SetText(skin ? skin->Name() : "");
    valueText->SetText("🍽️ " + UIHelper::FormatFloat(option.dinner.value, "F0"));
    const LocalizableText locked{"{kitchen.needsCook}"};
    // The text is cleared for an open meal, so that a panel used before keeps no old level.
    lockedInfo->SetText(option.isLocked ? locked.Localize({Tokens::Level(option.dinner.managerLevel)}) : "");
}

void DinnerOptionPanel::Describe(Fields& fields) { FIELDS(icon, nameText, valueText, lockedInfo); }

void KitchenNuancesPopup::OnShow(CanteenModuleController& kitchen) {
    // The popup needs a kitchen with a manager who is a CharacterCard: a cast to a reference
    // throws if the type is another.
    const auto& cook = dynamic_cast<const CharacterCard&>(*kitchen.ManagerInfo().Manager());
    const auto& dinners = kitchen.DinnerSettings().table;
    // The last row is taken for the one with the highest demand, so the table must not be empty
    // and should rise by cook level. Its level is also the divisor of the progress below: level 15
    // of 20 gives 0.75.
    const int best = dinners.back().managerLevel, level = cook.CurrentLevel();
    managerPicture.loadedColor = cook.IsUnlocked() ? Color::White() : LockedHeroColor;
    managerPicture.LoadImmediate(cook.Config().head);
    managerLevelValue->SetText(LocalizableText{"{modules.level}"}.Localize({Tokens::Level(level)}));
    levelProgress->SetValue(static_cast<float>(level) / static_cast<float>(best));
    // The number stops at the demand of the last row: with 20 there, a cook of level 25 still
    // reads 20.
    managerLevelProgressValue->SetText(Format("{0} {1}", std::min(level, best), UnitWords::Current().levelShort));
    const CurrencyAmounts food = kitchen.ConsumptionProvider().ConsumptionResources(1);
    const LocalizableText tip{cook.IsUnlocked() ? "{kitchen.mealTakes}" : "{kitchen.noCook}"};
    // A meal that consumes nothing gives an empty list, and then zero is shown, as front() needs
    // at least one entry.
    tipText->SetText(tip.Localize({Tokens::Amount(food.empty() ? BigNumber::Zero : food.front().amount),
                                   Tokens::Name(cook.Config().name.Localize())}));
    for (size_t i = 0; i < dinnerOptions.size(); ++i) {
        if (i >= dinners.size()) {
            dinnerOptions[i]->Hide(TransitionMode::Force);
            continue;
        }
        // Row i is matched with the currency i places after MealTier1, so the tiers must follow
        // each other in the enum in the same order as the table's rows.
        const auto meal = static_cast<Currency>(static_cast<int>(Currency::MealTier1) + static_cast<int>(i));
        // A cook exactly at the row's level already unlocks it: level 10 opens a dinner that asks
        // for 10, level 9 does not.
        dinnerOptions[i]->Show(DinnerOption{dinners[i], meal, level < dinners[i].managerLevel});
    }
}

void KitchenNuancesPopup::Describe(Fields& fields) {
    FIELDS(managerPicture, managerLevelValue, levelProgress, managerLevelProgressValue, tipText);
    FIELD(dinnerOptions, AtLeast(3));
}

}  // namespace dawn
