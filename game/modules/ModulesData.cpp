/*
 * Lists the module places that a city may have, and translates old places of production halls into
 * present ones, from before water and oil got places of their own.
 */
#include "game/modules/ModulesData.h"

namespace dawn {

const std::vector<RefContext>& StandardModules() {
    // Built on the first call and kept, so callers may hold on to the reference.
    static const std::vector<RefContext> all = [] {
        std::vector<RefContext> modules = {RefContext::Module_Main,       RefContext::Module_Food,
                                           RefContext::Module_Canteen,    RefContext::Module_Watchtower,
                                           RefContext::Module_Storehouse, RefContext::Module_Hospital};
        for (int i = 0; i < 14; ++i) modules.push_back(GetContextForRoom(i));
        modules.push_back(RefContext::Module_Water);
        modules.push_back(RefContext::Module_Oil);
        for (int i = 0; i < 14; ++i) modules.push_back(GetContextForResourceModule(i));
        return modules;
    }();
    return all;
}

RefContext FixedAfterWaterOilShift(RefContext context) {
    const int place = static_cast<int>(context) - static_cast<int>(RefContext::Module_Resource_1);
    if (place < 0 || context > RefContext::Module_Resource_Last) return context;
    if (place == 0) return RefContext::Module_Water;
    if (place == 3) return RefContext::Module_Oil;
    // Halls close the gaps: old places 1 and 2 become 0 and 1, and 4 becomes 2. Convert a value
    // only once, since a second pass would shift it again.
    return GetContextForResourceModule(place < 3 ? place - 1 : place - 2);
}

}  // namespace dawn
