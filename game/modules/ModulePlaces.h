#pragma once

#include <vector>

#include "framework/entities/EntityReferences.h"
#include "game/modules/Places.h"

// Every city has the same places for its modules. Everybody names them by their RefContext: the generator, the canteen,
// the third room.
namespace dawn {

constexpr RefContext Numbered(RefContext first, int index) {
    return static_cast<RefContext>(static_cast<int>(first) + index);
}
constexpr RefContext GetContextForRoom(int index) { return Numbered(Places::Module_Room_1, index); }
constexpr RefContext GetContextForResourceModule(int index) { return Numbered(Places::Module_Resource_1, index); }

constexpr bool IsWithin(RefContext context, RefContext first, RefContext last) {
    return context >= first && context <= last;
}
constexpr bool IsRoom(RefContext context) { return IsWithin(context, Places::Module_Room_1, Places::Module_Room_Last); }
// Water and oil are not among them.
constexpr bool IsResourceModule(RefContext context) {
    return IsWithin(context, Places::Module_Resource_1, Places::Module_Resource_Last) &&
           context != Places::Module_Water && context != Places::Module_Oil;
}
constexpr bool IsModule(RefContext context) {
    return IsWithin(context, Places::Module_Main, Places::Module_Oil) && context != Places::OBSOLETE_1 &&
           context != Places::Module_Room_Last;
}
// The modules that every city may have.
const std::vector<RefContext>& StandardModules();

// The order in which a city goes through its modules: the generator, food, the canteen, the watchtower, rooms, water,
// oil, production halls, then the rest.
int OrderInCity(RefContext context);

// Water and oil once were two of the production halls. Gives the place that an old one is now.
RefContext FixedAfterWaterOilShift(RefContext context);

}  // namespace dawn
