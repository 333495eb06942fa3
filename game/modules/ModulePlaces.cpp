#include "game/modules/ModulePlaces.h"

namespace dawn {

const std::vector<RefContext>& StandardModules() {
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

int OrderInCity(RefContext context) {
    const auto after = [](RefContext other, int steps) { return static_cast<int>(other) * 10 + steps; };
    switch (context) {
        case RefContext::Module_Water: return after(RefContext::Module_Room_Last, 1);
        case RefContext::Module_Oil: return after(RefContext::Module_Room_Last, 2);
        case RefContext::Module_Storehouse: return after(RefContext::Module_Resource_Last, 1);
        case RefContext::Module_Hospital: return after(RefContext::Module_Resource_Last, 2);
        default: return after(context, 0);
    }
}

RefContext FixedAfterWaterOilShift(RefContext context) {
    const int place = static_cast<int>(context) - static_cast<int>(RefContext::Module_Resource_1);
    if (place < 0 || context > RefContext::Module_Resource_Last) return context;
    if (place == 0) return RefContext::Module_Water;
    if (place == 3) return RefContext::Module_Oil;
    return GetContextForResourceModule(place < 3 ? place - 1 : place - 2);
}

}  // namespace dawn
