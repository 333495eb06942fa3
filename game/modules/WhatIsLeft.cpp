#include "game/modules/WhatIsLeft.h"

#include <algorithm>
#include <cmath>

#include "framework/localization/Tokens.h"
#include "framework/localization/UnitWords.h"
#include "game/modules/MainModule.h"

namespace dawn {

// He could begin with it now, and then no more.
static bool PutsOff(const CurrencyInstance& price, const MainModuleController& generator) {
    if (generator.IsMaxLevel() || generator.IsConstructing() || !generator.CanStartConstruction(true)) return false;
    const CurrencyInstance level = generator.ConstructionCost();
    return std::ranges::any_of(price.Currencies(), [&level](const auto& part) {
        return level.Get(part->type) > 0 && !Data(part->type)->CanSpend(part->amount + level.Get(part->type));
    });
}

std::string WhatIsLeftAfter(const CurrencyInstance& price, const ModuleController* built) {
    const auto* generator = MainModuleController::Current();
    if (!generator || !generator->IsBuilt() || !price.CanSpend()) return "";
    for (const auto& part : price.Currencies()) {
        if (generator->CanSpare(*part)) continue;
        const std::string time =
            Format("{0} {1}", std::floor(generator->MinutesLeft(part->amount)), UnitWords::Current().minutesAlone);
        return LocalizableText{"{generator.left}"}.Localize({Tokens::Time(time)});
    }
    if (built == generator || !PutsOff(price, *generator)) return "";
    return LocalizableText{"{generator.waits}"}.Localize(
        {Tokens::Module(generator->Name()), Tokens::Level(generator->Level() + 1)});
}

std::string LineOfWhatIsLeft(const SingleCurrencyInstance& price) {
    const std::string left = WhatIsLeftAfter(price);
    return left.empty() ? left : "\n<size=30>" + left + "</size>";
}

}  // namespace dawn
