/*
 * Turns a module into a row of small figures and shows how full a store is. FiguresOf tests the
 * module for one ability after another and appends what applies, so the order of the tests is the
 * order on the screen. ModuleStatsPanel builds that list anew four times a second, and Update
 * redraws only the places whose figure looks different. StoragePanel listens to its store's
 * changes instead.
 */
#include "game/screens/modules/StatPanels.h"

#include "engine/frame/Timing.h"
#include "framework/localization/UnitWords.h"
#include "framework/ui/values/UIHelper.h"
#include "game/modules/CanteenModule.h"
#include "game/modules/LivingModule.h"
#include "game/modules/MainModule.h"
#include "game/modules/OtherModules.h"
#include "game/modules/StorageModules.h"
#include "game/survivors/Hospital.h"
#include "game/survivors/Hydration.h"
#include "game/survivors/VirodaAgent.h"

namespace dawn {

BubbleData ResourceBubble(const IResourceSkin* resource, const ModuleController& shown) {
    // A resource belongs here if it is the module's own skin or is produced by this very module;
    // both are compared by address. Null matches neither and goes to the general overload.
    const auto* made = dynamic_cast<const ProductionResource*>(resource);
    const bool isMadeHere = resource == &shown.ResourceSkin() || (made && made->Module() == &shown);
    return isMadeHere ? BubbleData::TitleMessage(resource->Name(), resource->Description()) : ResourceBubble(resource);
}

namespace {

using Figures = std::vector<Figure>;

void AddAmounts(Figures& figures, const ModuleController& module, const char* sign, const CurrencyAmounts& amounts,
                const std::string& unit = "") {
    for (const SingleCurrencyInstance& one : amounts) {
        const IResourceSkin* skin = ProductionOrResourceSkin(one.type);
        // A currency may have no skin, and its figure then has an empty name.
        figures.push_back({Icon(one.type), UIHelper::WithSign(sign, one.amount.ToString()) + unit,
                           ResourceBubble(skin, module), skin ? skin->Name() : ""});
    }
}

// The text is shown as it is, while the name and the explanation are keys that get localized here.
void Add(Figures& figures, const char* icon, std::string text, const char* name, const char* explanation) {
    figures.push_back({{{.guid = icon}},
                       std::move(text),
                       BubbleData::MessageOnly(LocalizableText{explanation}.Localize()),
                       LocalizableText{name}.Localize()});
}

std::string Seconds(float seconds) { return UIHelper::FormatTime(seconds, true); }

Figures FiguresOf(ModuleController& module) {
    Figures figures;
    // The first three branches exclude one another: a workplace, the generator, or a module that
    // spares oil. The tests after them stand alone, so one module can collect figures from
    // several.
    if (auto* work = dynamic_cast<WorkModuleController*>(&module)) {
        AddAmounts(figures, module, "-", work->ConsumptionProvider().CurrentConsumption());
        // Each cook makes one meal at a time.
        const bool isKitchen = dynamic_cast<CanteenModuleController*>(work) && !ICenter::IsRoguelite();
        // Three cooks show as 3 meals, whatever the production provider says. In a roguelite
        // center a canteen is read like other workplaces.
        if (isKitchen) AddAmounts(figures, module, "+", {{work->ProductionCurrency(), work->Workers().Count()}});
        else AddAmounts(figures, module, "+", work->ProductionProvider().CurrentProduction(false));
        // Food production shows a fixed "x1" for its working hours in place of a cycle time.
        if (dynamic_cast<FoodProductionModuleController*>(work)) {
            Add(figures, "⏱️", "x1", "{modules.workingHours}", "{modules.workingHours.about}");
        } else {
            Add(figures, "⏱️", Seconds(work->TemporaryProductionTime()), "{modules.cycle}", "{modules.cycleTime}");
        }
    } else if (auto* generator = dynamic_cast<MainModuleController*>(&module)) {
        AddAmounts(figures, module, "-", generator->ConsumptionPerMinute(), UnitWords::Current().perMinute);
        Add(figures, "❄️", std::to_string(generator->GetCoolingLevel(generator->Level())), "{modules.coolingName}",
            "{modules.cooling}");
    } else if (const float spared = -module.OilConsumption(); spared > 0) {
        // A negative consumption is a gain: -12 is shown as +12. Zero or a real consumption adds
        // no figure.
        Add(figures, "⚡", "+" + BigNumber(spared).ToString(), "{modules.power}", "{modules.power.about}");
    }
    if (auto* home = dynamic_cast<LivingModuleController*>(&module)) {
        Add(figures, "👥", Format("{0}/{1}", home->Occupants().Count(), home->OccupantSlots()), "{modules.beds}",
            "{modules.occupants}");
        Add(figures, "⏱️", Seconds(LivingModuleController::BedInteractionTime), "{modules.nap}", "{modules.napTime}");
    }
    if (auto* provider = dynamic_cast<IAgentNeedsProvider*>(&module)) {
        for (const auto& [need, amount] : provider->Needs()) {
            // A need that the module doesn't serve at present, at zero or below, gets no figure.
            if (amount > 0)
                figures.push_back({StatSkins::Of(need).Icon(), "+" + amount.ToString(),
                                   ResourceBubble(&StatSkins::Of(need)), StatSkins::Of(need).Name()});
        }
    }
    if (auto* tower = dynamic_cast<WatchtowerModuleController*>(&module)) {
        const IResourceSkin& skin = tower->ResourceSkin();
        // The value is a fraction despite its name: 0.25 is shown as 25%.
        figures.push_back(
            {skin.Icon(), BigNumber(tower->SpeedPercent() * 100).ToString() + "%", ResourceBubble(&skin), skin.Name()});
    }
    if (auto* hospital = dynamic_cast<HospitalModuleController*>(&module)) {
        const IResourceSkin& skin = hospital->ResourceSkin();
        figures.push_back(
            {skin.Icon(), UIHelper::AsFloatPercent(hospital->CureChance(), "F1"), ResourceBubble(&skin), skin.Name()});
    }
    if (const auto* drinks = HydrationMechanic::Current(); drinks && dynamic_cast<WaterModuleController*>(&module)) {
        // Counts the survivors of the whole center, not just those who work at the water.
        const int all = ICenter::Current()->Survivors()->Count();
        Add(figures, "🥤", Format("{0}/{1}", drinks->DrunkAgentsAmount().Get(), all), "{modules.drunkName}",
            "{modules.drunk}");
    }
    return figures;
}

}  // namespace

// So much changes them that they are simply read again and again.
void ModuleStatsPanel::OnShow(ModuleController& module) {
    // Clears what the former module left, so that Update begins with hidden panels and shows each
    // figure afresh.
    for (const auto& panel : figures) panel->Hide();
    NowAndEvery(0.25, TimeKind::Unscaled).Subscribe(showing, [this, &module] { Update(FiguresOf(module)); });
}

void ModuleStatsPanel::Update(const std::vector<Figure>& shown) {
    for (size_t i = 0; i < figures.size(); ++i) {
        FigurePanel& panel = *figures[i];
        // With six panels and four figures, the last two are hidden. Figures beyond the last panel
        // are not shown.
        if (i >= shown.size()) panel.Hide();
        else if (!panel.IsShowing() || !panel.Context().Get<Figure>().LooksLike(shown[i])) panel.Show(shown[i]);
    }
}

void ModuleStatsPanel::Describe(Fields& fields) { FIELD(figures, AtLeast(6)); }

void StoragePanel::OnShow(ModuleController& module) {
    auto* store = dynamic_cast<StorageModuleController*>(&module);
    // A module that stores nothing switches the whole panel off.
    if (!store) return Owner().SetActive(false);
    // The added first value draws the bar at once, before the store changes.
    store->ResourceChanged().StartWith({}).Subscribe(showing, [this, store] {
        progress->SetValue(store->Ratio(), IsShowing());
        progressText->SetText(Data(store->StoredCurrency())->DisplayedValue() + "/" + store->Cap().ToString());
    });
}

void StoragePanel::Describe(Fields& fields) { FIELDS(progress, progressText); }

}  // namespace dawn
