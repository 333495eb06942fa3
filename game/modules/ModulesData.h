#pragma once

#include <vector>

#include "engine/base/Fields.h"
#include "framework/entities/EntityReferences.h"

// Every city has the same places for its modules, and each place has a RefContext by which everybody names it: the
// generator, the food module, the canteen and so on, then numbered rooms, production halls and others.
namespace dawn {

constexpr RefContext Numbered(RefContext first, int index) {
    return static_cast<RefContext>(static_cast<int>(first) + index);
}
constexpr RefContext GetContextForRoom(int index) { return Numbered(RefContext::Module_Room_1, index); }
constexpr RefContext GetContextForResourceModule(int index) { return Numbered(RefContext::Module_Resource_1, index); }
constexpr RefContext GetContextForOtherModule(int index) { return Numbered(RefContext::Module_Other_1, index); }
constexpr RefContext GetContextForNarrativeModule(int index) { return Numbered(RefContext::Module_Narrative_1, index); }

constexpr bool IsModule(RefContext context) {
    return context >= RefContext::Module_Main && context <= RefContext::Module_Oil && context != RefContext::OBSOLETE_1 &&
           context != RefContext::Module_Room_Last;
}
// Those that every city may have.
const std::vector<RefContext>& StandardModules();
// Water and oil once were two of the production halls. Gives the place that an old one is now.
RefContext FixedAfterWaterOilShift(RefContext context);

template <class T>
struct OptionalModuleData {
    bool exists = false;
    T module{};

    void Describe(Fields& fields) {
        fields.Add("exists", exists);
        fields.Add("module", module);
    }
};

// Something for each place: its blueprint, its scene object, its controller.
template <class T>
struct ModulesData {
    OptionalModuleData<T> mainBuilding, water, oil, foodProduction;
    T canteen{};
    OptionalModuleData<T> watchtower;
    std::vector<T> rooms, resourceProduction;
    OptionalModuleData<T> storehouse, hospital;
    std::vector<T> others, narratives;

    // Calls with the place and what is there, always in this order.
    template <class Visit>
    void ForEach(Visit visit) const {
        Walk(*this, visit);
    }
    template <class Visit>
    void ForEach(Visit visit) {
        Walk(*this, visit);
    }
    std::vector<T> Infos() const {
        std::vector<T> all;
        ForEach([&](RefContext, const T& module) { all.push_back(module); });
        return all;
    }
    // A blank one where the city has no such place.
    T GetByContext(RefContext wanted) const {
        T found{};
        ForEach([&](RefContext context, const T& module) {
            if (context == wanted) found = module;
        });
        return found;
    }
    // The same places, all blank.
    template <class U>
    ModulesData<U> SamePlaces() const {
        ModulesData<U> same;
        same.mainBuilding.exists = mainBuilding.exists;
        same.water.exists = water.exists;
        same.oil.exists = oil.exists;
        same.foodProduction.exists = foodProduction.exists;
        same.watchtower.exists = watchtower.exists;
        same.rooms.resize(rooms.size());
        same.resourceProduction.resize(resourceProduction.size());
        same.storehouse.exists = storehouse.exists;
        same.hospital.exists = hospital.exists;
        same.others.resize(others.size());
        same.narratives.resize(narratives.size());
        return same;
    }

    void Describe(Fields& fields) {
        fields.Add("mainBuilding", mainBuilding);
        fields.Add("water", water);
        fields.Add("oil", oil);
        fields.Add("foodProduction", foodProduction);
        fields.Add("canteen", canteen);
        fields.Add("watchtower", watchtower);
        fields.Add("rooms", rooms);
        fields.Add("resourceProduction", resourceProduction);
        fields.Add("storehouse", storehouse);
        fields.Add("hospital", hospital);
        fields.Add("others", others);
        fields.Add("narratives", narratives);
    }

private:
    template <class Self, class Visit>
    static void Walk(Self& self, Visit& visit) {
        auto one = [&](RefContext context, auto& place) {
            if (place.exists) visit(context, place.module);
        };
        auto many = [&](RefContext first, auto& places) {
            for (size_t i = 0; i < places.size(); ++i) visit(Numbered(first, static_cast<int>(i)), places[i]);
        };
        one(RefContext::Module_Main, self.mainBuilding);
        one(RefContext::Module_Food, self.foodProduction);
        visit(RefContext::Module_Canteen, self.canteen);
        one(RefContext::Module_Watchtower, self.watchtower);
        many(RefContext::Module_Room_1, self.rooms);
        one(RefContext::Module_Water, self.water);
        one(RefContext::Module_Oil, self.oil);
        many(RefContext::Module_Resource_1, self.resourceProduction);
        one(RefContext::Module_Storehouse, self.storehouse);
        one(RefContext::Module_Hospital, self.hospital);
        many(RefContext::Module_Other_1, self.others);
        many(RefContext::Module_Narrative_1, self.narratives);
    }
};

}  // namespace dawn
