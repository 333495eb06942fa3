/*
 * Lists the standard places of a city, sorts them and converts old ones. The arithmetic works on
 * the numeric values of RefContext, so renumbering Places changes the results here.
 */
#include "game/modules/ModulePlaces.h"
#include "game/modules/Places.h"

namespace dawn {

const std::vector<RefContext>& StandardModules() {
    // Built at the first call and then shared, so callers may keep the reference.
    static const std::vector<RefContext> all = [] {
        std::vector<RefContext> modules = {Places::Module_Main,       Places::Module_Food,
                                           Places::Module_Canteen,    Places::Module_Watchtower,
                                           Places::Module_Storehouse, Places::Module_Hospital};
        for (int i = 0; i < 14; ++i) modules.push_back(GetContextForRoom(i));
        modules.push_back(Places::Module_Water);
        modules.push_back(Places::Module_Oil);
        for (int i = 0; i < 14; ++i) modules.push_back(GetContextForResourceModule(i));
        return modules;
    }();
    return all;
}

int OrderInCity(RefContext context) {
    // Factor ten leaves room between neighbours: if the last room were 40, it would get 400, water
    // 401 and oil 402, still before the 410 of place 41.
    const auto after = [](RefContext other, int steps) { return static_cast<int>(other) * 10 + steps; };
    switch (context) {
        case Places::Module_Water: return after(Places::Module_Room_Last, 1);
        case Places::Module_Oil: return after(Places::Module_Room_Last, 2);
        case Places::Module_Storehouse: return after(Places::Module_Resource_Last, 1);
        case Places::Module_Hospital: return after(Places::Module_Resource_Last, 2);
        default: return after(context, 0);
    }
}

// Halls close the gaps that water and oil leave: old offsets 1 and 2 become 0 and 1, and 4 becomes
// 2. Convert a value only once, since a second pass would shift it again, from 2 to 1.
RefContext FixedAfterWaterOilShift(RefContext context) {
    const int place = static_cast<int>(context) - static_cast<int>(Places::Module_Resource_1);
    if (place < 0 || context > Places::Module_Resource_Last) return context;
    if (place == 0) return Places::Module_Water;
    if (place == 3) return Places::Module_Oil;
    return GetContextForResourceModule(place < 3 ? place - 1 : place - 2);
}

}  // namespace dawn
