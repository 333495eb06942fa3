/*
 * Shows the city's heat in small panels that CityHeatPanel puts together: the switch with its fan,
 * the temperature with advice, and the water that cooling uses. CityHeatPanel finds the generator
 * and hands it to the vent and temperature panels, and the latter hands it on to the coolness
 * panel. Each panel then keeps itself up to date through subscriptions bound to `showing`. Control
 * goes the other way in one place, where the toggle switches the generator on or off.
 */
#include "game/screens/city/HeatPanels.h"

#include "engine/canvas/Widgets.h"
#include "engine/frame/Timing.h"
#include "framework/localization/UnitWords.h"
#include "framework/ui/popups/Notifications.h"
#include "framework/ui/values/TemperatureSettings.h"
#include "framework/ui/values/UIHelper.h"
#include "game/modules/ModuleTap.h"
#include "game/modules/StorageModules.h"
#include "game/survivors/AgentsController.h"
#include "game/ui/ResourcePanels.h"

namespace dawn {

// It is either pictures or the number, not both. With five icons, 3 steps light the first three,
// while 7 steps hide all five and show the number 7.
void CoolnessPanel::OnShow(MainModuleController& generator) {
    const int steps = generator.GetCoolingLevel(generator.Level() + (showNextLevel ? 1 : 0));
    const bool isMany = steps > static_cast<int>(icons.size());
    moreText->Owner().SetActive(isMany);
    moreText->SetText(Format("❄️ {0}", steps));
    for (size_t i = 0; i < icons.size(); ++i) icons[i]->Owner().SetActive(!isMany && static_cast<int>(i) < steps);
}

void CoolnessPanel::Describe(Fields& fields) {
    FIELDS(showNextLevel);
    FIELD(icons, AtLeast(5));
    FIELDS(moreText);
}

// The order of the checks decides the advice. A generator that is off comes first, then a ratio
// still below what people bear. If even the quiet ratio is too hot, the generator itself falls
// short, and it matters whether it is being built. Only what is left is put down to a storm or the
// dark.
static LocalizableText AdviceOnHeat(const MainModuleController& generator) {
    const float tooHot = AgentsController::Current()->TemperatureThreshold();
    if (!generator.Active()) return {"{generator.isOff}"};
    if (generator.TemperatureRatio() < tooHot) return {"{generator.isFine}"};
    if (generator.QuietTemperatureRatio() >= tooHot)
        return {generator.IsConstructing() ? "{generator.isGrowing}" : "{generator.isWeak}"};
    // There may be no storm service, so it is checked before its multiplier is read.
    const auto* storm = ServicesRegistry::Get<ISandStorm>();
    return {storm && storm->OilConsumptionMultiplier() > 1 ? "{generator.isInStorm}" : "{generator.isDark}"};
}

// The advice also depends on construction and on the storm, which none of the merged streams
// report directly. The beat of one second picks those up, and runs on unscaled time.
void ModuleTemperaturePanel::OnShow(MainModuleController& generator) {
    Widgets::SetLook(*temperatureBar->filled, "BarTint");
    generator.Level().Subscribe(showing, [this, &generator] { coolness->Show(&generator); });
    // What is to be done about it may change while it is as hot as it can be.
    Merge(generator.Active().Stream().AsUnit(), generator.TemperatureRatio().Stream().AsUnit(),
          TemperatureSettings::OnModeChanged().AsUnit(), NowAndEvery(1, TimeKind::Unscaled).AsUnit())
        .Subscribe(showing, [this, &generator] { UpdateInfo(generator); });
}

void ModuleTemperaturePanel::UpdateInfo(const MainModuleController& generator) {
    constexpr float Least = 0.06f;  // a bar that is not empty
    const float ratio = generator.TemperatureRatio();
    // Only the bar is clamped. Its colour and the degrees are taken from the ratio as it is, so
    // the number can go on rising when the bar is full.
    temperatureBar->SetValue(std::clamp(ratio, Least, 1.0f), IsShowing());
    if (auto* bar = temperatureBar->filled->Get<Image>()) bar->color = gradient.At(ratio);
    const float degrees = UIHelper::ToDegrees(generator.Temperature(ratio));
    currentTemperature->SetText(UIHelper::FormatNumber(RoundToInt(degrees)) + UIHelper::DegreesSymbol());
    temperatureAdvice->SetText(AdviceOnHeat(generator).Localize());
}

void ModuleTemperaturePanel::Describe(Fields& fields) {
    FIELDS(temperatureBar, currentTemperature, temperatureAdvice, coolness, gradient);
}

void ModuleVentPanel::OnShow(MainModuleController& generator) {
    // Starts at the speed that fits the present state, so a running fan doesn't spin up anew each
    // time the panel is shown.
    currentSpeed = generator.Active() ? normalSpeed : 0;
    Frame::Get().On(FrameStep::Update).Subscribe(showing, [this, &generator] {
        const float step = Frame::Get().UnscaledStep();
        // The speed changes by at most this much a frame, so going from rest to full takes
        // transitionDuration. With the defaults that is 220 / 1.2, about 183 degrees a second
        // gained each second.
        const float wanted = generator.Active() ? normalSpeed : 0, change = normalSpeed / transitionDuration * step;
        currentSpeed += std::clamp(wanted - currentSpeed, -change, change);
        SceneObject& fan = ventImage->Owner();
        fan.SetLocalRotation(Quaternion::Euler({0, 0, -currentSpeed * step}) * fan.LocalRotation());
    });
    // Set silently, so that a change of the generator isn't taken for a tap and sent back to
    // ToggleActive.
    generator.Active().Subscribe(showing, [this](bool isActive) { activeToggle->SetSilently(isActive); });
    activeToggle->Changes().Subscribe(showing, [this, &generator] { ToggleActive(generator); });
}

// Goes by the generator's state, not by the toggle's. Switching on needs fuel for the current
// level; without it the toggle is put back and the player is told why. Switching off needs
// nothing.
void ModuleVentPanel::ToggleActive(MainModuleController& generator) {
    const bool wasActive = generator.Active();
    const SingleCurrencyInstance fuel = generator.GetResourceConsumption(generator.Level());
    if (!wasActive && !fuel.CanSpend()) {
        activeToggle->SetSilently(false);
        return ShowNotification(Icon(fuel.type), LocalizableText{"{generator.noWater}"}.Localize());
    }
    (wasActive ? activeOffSound : activeOnSound).Play();
    generator.SetActive(!wasActive);
}

void ModuleVentPanel::Describe(Fields& fields) {
    FIELDS(ventImage, activeToggle, activeOnSound, activeOffSound, normalSpeed, transitionDuration);
}

// ---- all of it ----

void CityHeatPanel::OnShow() {
    MainModuleController* generator = MainModuleController::Current();
    WaterModuleController* water = WaterModuleController::Current();
    // The water module has to exist but need not be built; in that case only its button is hidden
    // below.
    if (!generator || !generator->IsBuilt() || !water) return Owner().SetActive(false);
    vent->Show(generator);
    temperature->Show(generator);
    Merge(water->ResourceChanged(), generator->ResourceConsumption().Changes().AsUnit(),
          generator->Active().Stream().AsUnit())
        .Subscribe(showing, [this, generator, water] {
            waterAmountText->SetText("💧 " + WholePieces(water->Stored()).ToString());
            // Counts as water used only while the generator runs and consumes the very currency
            // that the water module stores.
            const BigNumber used = generator->Active() && generator->ConsumedCurrency() == water->StoredCurrency()
                                       ? generator->ResourceConsumptionPerMinute(generator->Level()).amount
                                       : BigNumber::Zero;
            const std::string flow = UIHelper::WithSign("-", used.ToString(), "");
            // An empty flow stays empty, or the unit would stand there without a number.
            waterConsumptionText->SetText(flow.empty() ? flow : flow + UnitWords::Current().perMinute);
            waterProgress->SetValue(water->Ratio(), IsShowing());
        });
    generatorButton->Clicks().Subscribe(showing, [generator] { GoToModule(generator); });
    waterButton->Clicks().Subscribe(showing, [water] { GoToModule(water); });
    waterButton->Owner().SetActive(water->IsBuilt());
}

void CityHeatPanel::Describe(Fields& fields) {
    FIELDS(vent, temperature, waterProgress, waterAmountText, waterConsumptionText, generatorButton, waterButton);
}

}  // namespace dawn
