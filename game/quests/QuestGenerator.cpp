/*
 * Makes numbered copies of a quest template, paced by how many copies another generator has made.
 */
#include "game/quests/QuestGenerator.h"

#include "engine/content/Assets.h"
#include "engine/text/Format.h"

namespace dawn {

std::shared_ptr<const QuestInfo> QuestInstanceGenerator::Generate(bool force) {
    if (!force) {
        // With activatorNumber 3 and activatorStep 1.5, copies come once the trigger has made 3, 4
        // and 6. Forced copies skip this check and leave the threshold alone.
        if (IsLastInstanceGenerated() || !trigger || trigger->LastGeneratedNumber() < FloorToInt(currentActivator))
            return nullptr;
        currentActivator += entry.activatorStep;
    }
    ++lastGeneratedNumber;
    const auto copy = Assets::Copy(*entry.source, Format("{0}_{1:D3}", entry.source->Name(), lastGeneratedNumber));
    copy->ModifyRequiredValues(entry.modifier, lastGeneratedNumber);
    return copy;
}

}  // namespace dawn
