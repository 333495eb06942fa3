#include "game/screens/city/ProductionScreen.h"

#include "engine/frame/Timing.h"
#include "framework/ui/values/UIHelper.h"
#include "game/modules/CanteenModule.h"
#include "game/modules/MainModule.h"
#include "game/modules/Places.h"
#include "game/modules/Production.h"
#include "game/modules/WorkModule.h"
#include "game/resources/CurrencyProviders.h"

namespace dawn {

// ---- how long the supplies last ----

static SupplyStatus Rate(BigNumber stock, BigNumber enoughForNow, BigNumber enoughForLong) {
    if (stock < enoughForNow) return SupplyStatus::NotEnough;
    return stock < enoughForLong ? SupplyStatus::Few : SupplyStatus::Enough;
}

static BigNumber Stock(const SingleCurrencyInstance& one) { return Data(one.type)->Amount(); }

SupplyStatus GetSupplyStatus(ModuleController* module) {
    const ISurvivors* survivors = ICenter::Current()->Survivors();
    const int people = survivors ? survivors->Count() : 0;
    if (people == 0 || !module) return SupplyStatus::Enough;
    if (auto* canteen = dynamic_cast<CanteenModuleController*>(module)) {
        return Rate(canteen->DinnersReady() * 2, people, people * 2);
    }
    if (auto* generator = dynamic_cast<MainModuleController*>(module)) {
        const BigNumber used = generator->ResourceConsumption();
        if (used == 0) return SupplyStatus::Enough;
        return Rate(Stock({generator->ConsumedCurrency(), used}), used * 12, used * 24);
    }
    auto* work = dynamic_cast<WorkModuleController*>(module);
    if (!work) return SupplyStatus::Enough;
    SupplyStatus worst = SupplyStatus::Enough;
    for (const SingleCurrencyInstance& input : work->ConsumptionProvider().ConsumptionResources(1)) {
        if (input.amount == 0) break;
        worst = std::max(worst, Rate(Stock(input), input.amount * people, input.amount * people * 2));
    }
    return worst;
}

void BasicResourceInfoPanel::OnShow(ModuleController& module) {
    const IResourceSkin& skin = module.ResourceSkin();
    resourceIcon.LoadImmediate(skin.Icon());
    nameText->SetText(module.Name());
    bubbleInvoker->Show(ResourceBubble(&skin));
    const SupplyStatus status = GetSupplyStatus(&module);
    statusText->SetText(LocalizableText{"{production." + NameOf(status) + "}"}.Localize());
    statusText->color = Color::Hex(status == SupplyStatus::Enough ? 0xB9FF72
                                   : status == SupplyStatus::Few  ? 0xFFD36B
                                                                  : 0xF8603D);
}

void BasicResourceInfoPanel::Describe(Fields& fields) { FIELDS(resourceIcon, nameText, statusText, bubbleInvoker); }

void EventResourceInfoPanel::OnShow(Currency currency) {
    const IResourceSkin* skin = ProductionOrResourceSkin(currency);
    resourceIcon.LoadImmediate(Icon(currency));
    nameText->SetText(skin ? skin->Name() : "");
    bubbleInvoker->Show(ResourceBubble(skin));
    incomeText->SetText(UIHelper::PerMinute((Income(currency).income * 60).AsFloat(), true, "N0"));
}

void EventResourceInfoPanel::Describe(Fields& fields) { FIELDS(resourceIcon, nameText, incomeText, bubbleInvoker); }

// ---- what comes and goes ----

void ProductionResourcePanel::OnShow(Currency currency) {
    const ProductionResource* resource = ProductionController::Current()->TryGetResource(currency);
    if (!resource) return Owner().SetActive(false);
    icon.LoadImmediate(resource->Icon());
    nameText->SetText(resource->Name());
    bubbleInvoker->Show(ResourceBubble(resource));
    resource->OnChanged().StartWith({}).Subscribe(showing, [this, resource] {
        currentText->SetText(resource->DisplayedCurrentValue());
        productionText->SetText("+" + resource->Production().ToString());
        consumptionText->SetText("−" + resource->Consumption().ToString());
    });
}

void ProductionResourcePanel::Describe(Fields& fields) {
    FIELDS(icon, nameText, currentText, productionText, consumptionText, bubbleInvoker);
}

void ProductionReviewTab::OnShow() {
    const bool isEvent = ICenter::Current()->EventId().has_value();
    eventResources->ShowAll(isEvent ? std::vector{Currency::EventCash, Currency::EventLevelResource}
                                    : std::vector<Currency>());
    constexpr RefContext basic[] = {Places::Module_Food, Places::Module_Canteen, Places::Module_Main};
    for (size_t i = 0; i < std::size(basic); ++i) {
        ModuleController* module = ICenter::Current()->FindModule(basic[i]);
        if (!isEvent && module && module->IsBuilt()) basicResources[i]->Show(module);
        else basicResources[i]->Hide(TransitionMode::Force);
    }
    std::vector<Currency> made;
    for (const ProductionResource* resource : ProductionController::Current()->GetAvailableResources()) {
        if (IsCenterResource(resource->Currency())) made.push_back(resource->Currency());
    }
    layout->ShowAll(made);
}

void ProductionReviewTab::Describe(Fields& fields) {
    FIELDS(eventResources);
    FIELD(basicResources, AtLeast(3));
    FIELDS(layout);
}

// ---- what is made of what ----

void ProductionLinkPanel::OnShow(ModuleController& module) {
    const auto& work = dynamic_cast<WorkModuleController&>(module);
    const auto used = work.ConsumptionProvider().ResourcesConsumed();
    for (size_t i = 0; i < inputs.size(); ++i) {
        inputs[i].LoadImmediate(i < used.size() ? Icon(used[i]) : SpriteSource());
    }
    arrowText->Owner().SetActive(!used.empty());
    outputIcon.LoadImmediate(Icon(work.ProductionCurrency()));
    nameText->SetText(module.Name());
    lockedState->SetActive(!module.IsBuilt());
}

void ProductionLinkPanel::Describe(Fields& fields) {
    FIELDS(nameText);
    FIELD(inputs, AtLeast(3));
    FIELDS(arrowText, outputIcon, lockedState);
}

void ProductionChainTab::OnShow() {
    const ICenter& center = *ICenter::Current();
    // In the first city there is nothing to it before a second resource comes.
    const ModuleController* second = center.FindModule(Places::Module_Resource_2);
    const bool isLocked = !center.EventId() && center.Index() == 0 && second && !second->IsBuilt();
    emptyState->Owner().SetActive(isLocked);
    std::vector<ModuleController*> makers;
    for (ModuleController* module : center.Modules()) {
        auto* work = dynamic_cast<WorkModuleController*>(module);
        if (!isLocked && work && !work->ProductionProvider().ResourcesProduced().empty()) makers.push_back(module);
    }
    links->ShowAll(makers);
}

void ProductionChainTab::Describe(Fields& fields) { FIELDS(emptyState, links); }

// ---- the screen ----

void ProductionScreen::OnShow() {
    tabs->radioButtonsGroup->SetCaptions(
        {LocalizableText{"{production.review}"}.Localize(), LocalizableText{"{production.chain}"}.Localize()});
    tabs->Show(0);
    tabs->OnTabSelected().Subscribe(showing, [this](int index) { ShowPanels(index); });
    ShowPanels(0);
}

void ProductionScreen::ShowPanels(int selectedIndex) {
    UIElementBase& shown = selectedIndex == 0 ? static_cast<UIElementBase&>(*reviewTab) : *chainTab;
    UIElementBase& hidden = selectedIndex == 0 ? static_cast<UIElementBase&>(*chainTab) : *reviewTab;
    hidden.Hide(TransitionMode::Force);
    shown.Show();
}

void ProductionScreen::Describe(Fields& fields) { FIELDS(tabs, reviewTab, chainTab); }

}  // namespace dawn
