#include "game/modules/WhatIsLeft.h"

#include <algorithm>
#include <cmath>

#include "framework/localization/Tokens.h"
#include "framework/localization/UnitWords.h"
#include "framework/ui/values/UIHelper.h"
#include "game/modules/MainModule.h"
#include "game/resources/WhatIsMissing.h"

namespace dawn {

// Whether this puts off the generator's next level: it could begin now and then no more, or much of its price is gone.
// While the generator's equipment has to come first, nobody saves for its level.
static bool PutsOff(const CurrencyInstance& price, const MainModuleController& generator) {
    constexpr float Much = 0.2f;
    if (generator.IsConstructing() || !generator.CanBeUpgraded() || !generator.CanStartConstruction(false))
        return false;
    const bool canBegin = generator.CanStartConstruction(true);
    const CurrencyInstance level = generator.ConstructionCost();
    return std::ranges::any_of(price.Currencies(), [&](const auto& part) {
        const BigNumber needed = level.Get(part->type);
        const ICurrencyData* store = Data(part->type);  // none for things of the merge board
        return store && needed > 0 && !store->CanSpend(part->amount + needed) &&
               (canBegin || part->amount >= needed * Much);
    });
}

// Writes a warning so that it can be told from good news.
static std::string Warning(const std::string& text) { return UIHelper::FormatColor(text, false); }

std::string WhatIsLeftAfter(const CurrencyInstance& price, const ModuleController* built, bool canPay) {
    for (const auto& part : price.Currencies()) {
        if (const std::string why = WhyNeedsLargerStore(*part); !why.empty()) return Warning(why);
    }
    const auto* generator = MainModuleController::Current();
    if (!canPay || !generator || !generator->IsBuilt() || !price.CanSpend()) return "";
    for (const auto& part : price.Currencies()) {
        if (generator->CanSpare(*part)) continue;
        const std::string time =
            Format("{0} {1}", std::floor(generator->MinutesLeft(part->amount)), UnitWords::Current().minutesAlone);
        return Warning(LocalizableText{"{generator.left}"}.Localize({Tokens::Time(time)}));
    }
    if (built == generator || !PutsOff(price, *generator)) return "";
    return LocalizableText{"{generator.waits}"}.Localize(
        {Tokens::Module(generator->Name()), Tokens::Level(generator->Level() + 1)});
}

std::string LineOfWhatIsLeft(const SingleCurrencyInstance& price) {
    const bool isPaidElsewhere = price.Store() != Data(price.type);
    const std::string left = isPaidElsewhere ? "" : WhatIsLeftAfter(price);
    return left.empty() ? left : "\n<size=30>" + left + "</size>";
}

}  // namespace dawn
