/*
 * Fills in the parameters of the analytics events about modules: construction, speed-up and
 * facility upgrades. The messages hold only a pointer to the module and read its state when
 * FillInParameters runs, so the module must still exist then. AddIndex is shared by them and tells
 * modules of one kind apart.
 */
#include "game/modules/ModuleMessages.h"

#include "game/modules/ModulePlaces.h"
#include "game/modules/ModuleProperty.h"
#include "game/modules/Places.h"
#include "game/modules/ProductionModule.h"

namespace dawn {

// Adds which of the modules it is, where a city has several of the kind.
void ModuleAnalyticMessage::AddIndex(EventParameters& parameters) const {
    const int context = static_cast<int>(module->RefContext());
    // The index counts from zero at the first place of the kind, so the third room reports 2.
    auto add = [&](RefContext first) { parameters.Add("index", context - static_cast<int>(first)); };
    // Water and oil are tested before the production check and report their raw context, not an
    // offset from the first hall. Modules that match no branch get no index.
    if (module->RefContext() == Places::Module_Water || module->RefContext() == Places::Module_Oil) {
        parameters.Add("index", context);
    } else if (As<const ProductionModuleController>(module)) {
        add(Places::Module_Resource_1);
    } else if (module->ModuleType() == ModuleType::Dormitory) {
        add(Places::Module_Room_1);
    }
}

void ModuleCreateOrUpgradeAnalyticMessage::FillInParameters(EventParameters& parameters) const {
    const bool isProduction = As<const ProductionModuleController>(module) != nullptr;
    // Production modules share one name in this event, so the index is what distinguishes them.
    parameters.Add("name", isProduction ? "ProductionModule" : module->ModuleInvariant());
    AddIndex(parameters);
    parameters.Add("status", IsFinished ? "finish" : "start");
    parameters.Add("context", IsBuild ? "build" : "upgrade");
}

void ModuleSpeedUpAnalyticMessage::FillInParameters(EventParameters& parameters) const {
    parameters.Add("name", module->ModuleInvariant());
    AddIndex(parameters);
    parameters.Add("time", LeftMinutes);
    parameters.Add("is_ticket", IsTicket);
}

void ModuleFacilityUpgradeAnalyticMessage::FillInParameters(EventParameters& parameters) const {
    parameters.Add("name", module->ModuleInvariant());
    AddIndex(parameters);
    parameters.Add("upgrade_track", module->Level().Get());
    const auto& properties = module->Properties();
    // At most the first two properties are reported. A module with fewer leaves out the parameters
    // of those it lacks, and sends no zeros.
    if (properties.size() > 0) {
        parameters.Add("facility1_cur", properties[0]->Level().Get());
        parameters.Add("facility1_max", properties[0]->LevelCap());
    }
    if (properties.size() > 1) {
        parameters.Add("facility2_cur", properties[1]->Level().Get());
        parameters.Add("facility2_max", properties[1]->LevelCap());
    }
}

}  // namespace dawn
