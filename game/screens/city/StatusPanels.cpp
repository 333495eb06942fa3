/*
 * Drives the status panels of the city view: currencies, time of day, temperature and supplies. A
 * panel looks up its controller when shown and switches its object off if what it needs is not
 * there; otherwise it draws the present state and subscribes to changes until `showing` ends.
 * Several use one function for the first drawing and for later updates, so both give the same
 * result. Taps lead on to a bubble, a module or another screen.
 */
#include "game/screens/city/StatusPanels.h"

#include <cmath>

#include "engine/canvas/Widgets.h"
#include "engine/frame/Timing.h"
#include "framework/clock/IntradayTimeController.h"
#include "framework/localization/UnitWords.h"
#include "framework/ui/values/TemperatureSettings.h"
#include "framework/ui/values/UIHelper.h"
#include "game/city/CenterController.h"
#include "game/city/CityScreenIds.h"
#include "game/effects/RewardFlight.h"
#include "game/modules/MainModule.h"
#include "game/modules/ModuleMessages.h"
#include "game/modules/ModuleTap.h"
#include "game/modules/StorageModules.h"
#include "game/screens/city/ScheduleScreen.h"
#include "game/ui/ResourcePanels.h"

namespace dawn {

// ---- currencies ----

void CurrencyInfoPanel::OnShow(Currency type) {
    // A currency without data has nothing to show, so the panel goes away before it subscribes to
    // anything.
    if (!Data(type)) return Owner().SetActive(false);
    iconLoader.image = icon.Get();
    iconLoader.LoadImmediate(Icon(type));
    FollowStore(showing, type, *text);
    FlyRewardsTo(showing, type, icon->Owner());
}

void CurrencyInfoPanel::OnPointerClick(PointerEvent&) {
    if (!IsShowing()) return;
    ShowBubble(ResourceBubble(ProductionOrResourceSkin(Context().Get<Currency>())),
               AlignSettings(*this, AlignMode::Bottom));
}

void CurrencyInfoPanel::Describe(Fields& fields) { FIELDS(icon, text); }

void CurrenciesPanel::OnShow() {
    Refresh();
    // A new module can make a further resource available, so the list is built again.
    Message::Receive<ModuleBuiltMessage>().Subscribe(showing, [this] { Refresh(); });
}

void CurrenciesPanel::Refresh() {
    // Gems come first in either case. If the city's settings name currencies, those follow;
    // otherwise it is the resources available from production, without water, oil and infinite
    // ones.
    std::vector<Currency> shown{Currency::Gems};
    const auto* city = As<const CenterController>(ICenter::Current());
    if (city && !city->CommonSettings().currencies.empty()) {
        shown.insert(shown.end(), city->CommonSettings().currencies.begin(), city->CommonSettings().currencies.end());
    } else if (const auto production = ProductionController::Current()) {
        for (const auto* resource : production->GetAvailableResourcesExcept({Currency::Water, Currency::Oil})) {
            if (!resource->IsInfinite()) shown.push_back(resource->Currency());
        }
    }
    currencies->ShowAll(shown);
}

// ---- the day ----

void CenterTimePanel::OnShow() {
    const auto* clock = IntradayTimeController::Current();
    const auto* schedule = ScheduleController::Current();
    if (!clock || !schedule) return Owner().SetActive(false);
    // The clock and the progress are polled every ten frames, while the icon changes only with the
    // phase. Between phases the bar keeps its last value.
    NowAndEveryFrames(10).Subscribe(showing, [this, clock, schedule] {
        const TimeSpan time = clock->CenterTimeOfDay();
        timeText->SetText(Format("{0:00}:{1:00}", time.Hours(), time.Minutes()));
        if (const auto* phase = schedule->ActivePhase().Get())
            phaseProgress->SetValue(phase->Progress({time.Hours(), time.Minutes()}));
    });
    schedule->ActivePhase().Subscribe(showing, [this](const auto* phase) {
        if (phase) phaseIcon.Load(IconOf(phase->phaseType));
    });
}

void CenterTimePanel::OnPointerClick(PointerEvent&) { UiManager::Get().ShowUiElement(Screens::Schedule); }

void CenterTimePanel::Describe(Fields& fields) { FIELDS(phaseIcon, timeText, phaseProgress); }

// ---- the generator ----

void CenterTemperaturePanel::OnShow() {
    const auto* generator = MainModuleController::Current();
    if (!generator) return Owner().SetActive(false);
    // The colour comes from the ratio itself, but the number from the temperature at that ratio,
    // converted to the unit in use. That is why a change of the unit has to redraw it, too.
    auto show = [this, generator] {
        const float ratio = generator->TemperatureRatio();
        temperatureBackground->color = gradient.At(ratio);
        const float degrees = UIHelper::ToDegrees(generator->Temperature(ratio));
        temperatureValue->SetText(Format("{0:N0}{1}", degrees, UIHelper::DegreesSymbol()));
    };
    show();
    Merge(generator->TemperatureRatio().Changes().AsUnit(), generator->Active().Changes().AsUnit(),
          TemperatureSettings::OnModeChanged().AsUnit())
        .Subscribe(showing, show);
}

void CenterTemperaturePanel::OnPointerClick(PointerEvent&) {
    if (auto* generator = MainModuleController::Current()) OpenModule(*generator);
}

void CenterTemperaturePanel::Describe(Fields& fields) { FIELDS(temperatureBackground, temperatureValue, gradient); }

// ---- supplies ----

// The module that makes a supply; none where a barrel has to do.
static StorageModuleController* ModuleOf(ISupplyReceiver* store) {
    // dynamic_cast turns null into null, so OnShow may ask for the module before it checks the
    // store.
    return dynamic_cast<StorageModuleController*>(store);
}

// How the supply changes now. While people eat and sleep nothing is made, but the generator runs on.
static BigNumber FlowNow(const ProductionResource& resource) {
    const auto* schedule = ScheduleController::Current();
    const auto* phase = schedule ? schedule->ActivePhase().Get() : nullptr;
    auto* source = dynamic_cast<WorkModuleController*>(resource.Module());
    // The full balance holds without an active phase, in the work phase, for a source that is no
    // work module, and in extra work mode. In other cases only the generator's use is left.
    if (!phase || phase->phaseType == PhaseType::Work || !source || source->ExtraWorkMode()) return resource.Balance();
    const auto* generator = MainModuleController::Current();
    BigNumber used = 0;
    if (generator && generator->Active()) {
        // The entries of this currency are added up: two of 5 and 7 a minute give a flow of -12.
        // If the generator is off, the flow is 0.
        for (const SingleCurrencyInstance& each : generator->ConsumptionPerMinute()) {
            if (each.type == resource.Currency()) used += each.amount;
        }
    }
    return -used;
}

void SupplyGameViewPanel::OnShow() {
    ISupplyReceiver* store = ISupplyReceiver::GetSupplyReceiver(supply);
    const StorageModuleController* module = ModuleOf(store);
    // The panel stays away without a store, in an event's city, and until its module is built.
    if (!store || ICenter::Current()->EventId() || (module && !module->IsBuilt())) {
        Owner().SetActive(false);
        // The first change of the module's level runs the whole setup again, with the same
        // context.
        if (module) module->Level().Changes().First().Subscribe(showing, [this] { Show(Context()); });
        return;
    }
    iconLoader.image = icon.Get();
    iconLoader.LoadImmediate(Icon(store->StoredCurrency()));
    FlyRewardsTo(showing, store->StoredCurrency(), icon->Owner());
    const auto production = ProductionController::Current();
    const ProductionResource* resource = production ? production->TryGetResource(store->StoredCurrency()) : nullptr;
    auto show = [this, store, resource, module] {
        // The town does not run on what is only brought to it.
        const bool isFull = store->Ratio() >= 1, isEmpty = module && store->Stored() < BigNumber::One;
        Widgets::SetLook(Owner(), isFull ? "GaugeFull" : isEmpty ? "GaugeEmpty" : "Gauge");
        if (isFull || isEmpty) fillText->SetKey(isFull ? "{city.full}" : "{city.empty}");
        else fillText->SetText(WholePieces(store->Stored()).ToString());
        const BigNumber balance = resource ? FlowNow(*resource) : BigNumber::Zero;
        const float value = balance.AsFloat();
        // A balance of exactly 0 takes the same skin as a gain.
        consumptionSkin->ActivateSkin(value >= 0 ? 1 : 0);
        // A smaller change would round to 0 at one decimal, so the text is hidden: 0.04 is left
        // out, 0.05 is shown.
        balanceText->Owner().SetActive(std::abs(value) >= 0.05f);
        // Below 100 one decimal is kept; larger amounts use the number format for deltas, with the
        // unit put behind.
        balanceText->SetText(std::abs(value) < 100
                                 ? UIHelper::PerMinute(value, true, "0.#")
                                 : UIHelper::FormatNumberDelta(balance) + UnitWords::Current().perMinute);
    };
    show();
    const auto* schedule = ScheduleController::Current();
    // Empty streams stand in for a missing resource or schedule, so Merge can take them. The phase
    // is followed because FlowNow depends on it, even when the stored amount does not change.
    Merge(store->ResourceChanged(), resource ? resource->OnChanged() : Stream<Unit>(),
          schedule ? schedule->ActivePhase().Changes().AsUnit() : Stream<Unit>())
        .Subscribe(showing, show);
}

void SupplyGameViewPanel::OnPointerClick(PointerEvent&) {
    // A supply without a module of its own leads to the map instead.
    if (auto* module = ModuleOf(ISupplyReceiver::GetSupplyReceiver(supply))) OpenModule(*module);
    else UiManager::Get().ShowUiElement(Screens::MapScreen);
}

void SupplyGameViewPanel::Describe(Fields& fields) { FIELDS(supply, icon, fillText, balanceText, consumptionSkin); }

}  // namespace dawn
