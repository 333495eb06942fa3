#include "game/screens/modules/GeneratorPanels.h"

#include "framework/localization/UnitWords.h"
#include "framework/ui/values/UIHelper.h"
#include "game/modules/Center.h"
#include "game/modules/Places.h"
#include "game/narrative/NarrativeModule.h"
#include "game/survivors/AgentsController.h"

namespace dawn {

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
    const IResourceSkin& made = module.ResourceSkin();
    product->Show(Figure{made.Icon(), "", BubbleData::TitleMessage(made.Name(), made.Description())});
    newText->SetText(LocalizableText{unlocked.isNew ? "{modules.new}" : "{modules.nextLevel}"}.Localize());
    bubbleInvoker->Show(BubbleData::TitleMessage(times, module.Description()));
}

void UnlockedModuleInfoPanel::Describe(Fields& fields) {
    FIELDS(previewIcon, nameText, newText, product, bubbleInvoker);
}

void UnlockedByMainModulePanel::OnShow(MainModuleController& generator) {
    Owner().SetActive(!generator.IsMaxLevel());
    const int level = generator.Level();
    const SingleCurrencyInstance now = generator.ResourceConsumptionPerMinute(level);
    const SingleCurrencyInstance next = generator.ResourceConsumptionPerMinute(level + 1);
    consumption->Show(
        Figure{Icon(next.type), UIHelper::FormatNumberDelta(next.amount - now.amount) + UnitWords::Current().perMinute,
               ResourceBubble(&generator.ResourceSkin()), LocalizableText{"{generator.uses}"}.Localize()});
    const auto waits = [&](const ModuleController* module) {
        return module != &generator && !module->IsMaxLevel() &&
               module->NextLevel().requirement == Places::Module_Main && module->NextLevel().level > level;
    };
    const bool isAwaited = std::ranges::any_of(ICenter::Current()->Modules(), waits);
    titleText->SetText(LocalizableText{isAwaited ? "{generator.brings}" : "{generator.canWait}"}.Localize());
    const int cooler = generator.GetCoolingLevel(level + 1) - generator.GetCoolingLevel(level);
    if (cooler > 0)
        cooling->Show(Figure{{{.guid = "❄️"}},
                             Format("+{0}", cooler),
                             BubbleData::MessageOnly(LocalizableText{"{modules.cooling}"}.Localize()),
                             LocalizableText{"{modules.coolingName}"}.Localize()});
    else
        cooling->Show(Figure{
            {{.guid = "⚡"}},
            UIHelper::FormatNumberDelta(generator.GetOilProduction(level + 1) - generator.GetOilProduction(level)),
            BubbleData::MessageOnly(LocalizableText{"{generator.power}"}.Localize()),
            LocalizableText{"{modules.power}"}.Localize()});
    nextCoolness->Show(&generator);
    layout->ShowAll(UnlockedByMainModule());
}

void UnlockedByMainModulePanel::Describe(Fields& fields) {
    FIELDS(titleText, consumption, cooling, nextCoolness, layout);
}

}  // namespace dawn
