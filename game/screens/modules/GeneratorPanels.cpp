#include "game/screens/modules/GeneratorPanels.h"

#include "engine/canvas/Widgets.h"
#include "engine/frame/Timing.h"
#include "framework/ui/popups/Notifications.h"
#include "framework/ui/values/TemperatureSettings.h"
#include "framework/ui/values/UIHelper.h"
#include "game/modules/Center.h"
#include "game/modules/Places.h"
#include "game/narrative/NarrativeModule.h"
#include "game/survivors/AgentsController.h"

namespace dawn {

void ModuleTemperaturePanel::OnShow(MainModuleController& generator) {
    Widgets::SetLook(*temperatureBar->filled, "BarTint");
    Merge(generator.Active().Stream().AsUnit(), generator.TemperatureRatio().Stream().AsUnit(),
          TemperatureSettings::OnModeChanged().AsUnit())
        .Subscribe(showing, [this, &generator] { UpdateInfo(generator); });
}

void ModuleTemperaturePanel::UpdateInfo(const MainModuleController& generator) {
    constexpr float Least = 0.06f;  // a bar that is not empty
    const float ratio = generator.TemperatureRatio();
    temperatureBar->SetValue(std::clamp(ratio, Least, 1.0f), IsShowing());
    if (auto* bar = temperatureBar->filled->Get<Image>()) bar->color = gradient.At(ratio);
    const float degrees = UIHelper::ToDegrees(generator.Temperature(ratio));
    currentTemperature->SetText(UIHelper::FormatNumber(RoundToInt(degrees)) + UIHelper::DegreesSymbol());
    const bool isCool = ratio < AgentsController::Current()->TemperatureThreshold();
    const LocalizableText advice{!generator.Active() ? "{generator.isOff}"
                                 : isCool            ? "{generator.isFine}"
                                                     : "{generator.isWeak}"};
    temperatureAdvice->SetText(advice.Localize());
}

void ModuleTemperaturePanel::Describe(Fields& fields) {
    FIELDS(temperatureBar, currentTemperature, temperatureAdvice, gradient);
}

void ModuleVentPanel::OnShow(MainModuleController& generator) {
    currentSpeed = generator.Active() ? normalSpeed : 0;
    Frame::Get().On(FrameStep::Update).Subscribe(showing, [this, &generator] {
        const float step = Frame::Get().UnscaledStep();
        const float wanted = generator.Active() ? normalSpeed : 0, change = normalSpeed / transitionDuration * step;
        currentSpeed += std::clamp(wanted - currentSpeed, -change, change);
        SceneObject& fan = ventImage->Owner();
        fan.SetLocalRotation(Quaternion::Euler({0, 0, -currentSpeed * step}) * fan.LocalRotation());
    });
    generator.Active().Subscribe(showing, [this](bool isActive) { activeToggle->SetSilently(isActive); });
    activeToggle->Changes().Subscribe(showing, [this, &generator] { ToggleActive(generator); });
}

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

// ---- what the next level brings ----

std::vector<UnlockedModuleInfo> UnlockedByMainModule() {
    std::vector<UnlockedModuleInfo> fresh, built;
    const ICenter& center = *ICenter::Current();
    const int nextLevel = center.FindModule(Places::Module_Main)->Level() + 1;
    for (ModuleController* module : center.Modules()) {
        const auto& next = module->NextLevel();
        if (module->IsMaxLevel() || next.requirement != Places::Module_Main || next.level != nextLevel) continue;
        if (dynamic_cast<const NarrativeModuleController*>(module)) continue;  // those have a story of their own
        auto& group = module->IsBuilt() ? built : fresh;
        // All dormitories count as one.
        auto isAlike = [&](const UnlockedModuleInfo& other) {
            return other.module->ModuleType() == ModuleType::Dormitory && module->ModuleType() == ModuleType::Dormitory;
        };
        const auto alike = std::ranges::find_if(group, isAlike);
        if (alike != group.end()) ++alike->count;
        else group.push_back({module, !module->IsBuilt()});
    }
    fresh.insert(fresh.end(), built.begin(), built.end());
    return fresh;
}

void UnlockedModuleInfoPanel::OnShow(const UnlockedModuleInfo& unlocked) {
    const ModuleController& module = *unlocked.module;
    previewIcon.LoadImmediate(module.GetPreviewPicture(module.Level() + 1));
    const std::string times =
        unlocked.count > 1 ? Format("{0} x{1}", module.BaseName(), unlocked.count) : module.BaseName();
    nameText->SetText(times);
    newText->SetText(LocalizableText{unlocked.isNew ? "{modules.new}" : "{modules.nextLevel}"}.Localize());
    bubbleInvoker->Show(BubbleData::TitleMessage(times, module.Description()));
}

void UnlockedModuleInfoPanel::Describe(Fields& fields) { FIELDS(previewIcon, nameText, newText, bubbleInvoker); }

void UnlockedByMainModulePanel::OnShow(MainModuleController& generator) {
    Owner().SetActive(!generator.IsMaxLevel());
    const int level = generator.Level();
    const SingleCurrencyInstance now = generator.ResourceConsumptionPerMinute(level);
    const SingleCurrencyInstance next = generator.ResourceConsumptionPerMinute(level + 1);
    consumption->Show(Figure{Icon(next.type), UIHelper::PerMinute((next.amount - now.amount).AsFloat(), true, "N0"),
                             ResourceBubble(&generator.ResourceSkin())});
    const int cooler = generator.GetCoolingLevel(level + 1) - generator.GetCoolingLevel(level);
    if (cooler > 0)
        cooling->Show(Figure{{{.guid = "❄️"}},
                             Format("+{0}", cooler),
                             BubbleData::MessageOnly(LocalizableText{"{modules.cooling}"}.Localize())});
    else cooling->Hide();
    layout->ShowAll(UnlockedByMainModule());
}

void UnlockedByMainModulePanel::Describe(Fields& fields) { FIELDS(titleText, consumption, cooling, layout); }

}  // namespace dawn
