/*
 * Brings a city and its people into a known state and then checks that they are where their tasks
 * say. FillTheCity and Please prepare the city and PassHours lets it run. WhatIsWrong then
 * compares tasks with positions, and with the places kept at work, in beds and in the canteen. The
 * current city and its controllers are looked up again at each call, so the helpers also serve the
 * city that GoTo has loaded.
 */
#pragma once

#include "engine/navigation/NavMeshAgent.h"
#include "framework/clock/IntradayTimeController.h"
#include "game/app/tests/CityTest.h"
#include "game/modes/VirodaMode.h"
#include "game/modules/CanteenModule.h"
#include "game/modules/MainModule.h"
#include "game/survivors/AgentsController.h"
#include "game/survivors/InteractionHosts.h"
#include "game/survivors/PhaseTasks.h"

namespace dawn {

class SurvivorsTest : public CityTest {
protected:
    static AgentsController& Agents() { return *AgentsController::Current(); }
    static IntradayTimeController& Clock() { return ICenter::Current()->TimeController(); }
    // An hour counts as 30 units of the host's time, so PassHours(2) passes 60.
    void PassHours(double hours) { host.Pass(hours * 30, 0.1); }

    // All modules at their best, all beds taken, everybody at work.
    void FillTheCity() {
        for (ModuleController* module : ICenter::Current()->Modules()) {
            module->SetLevel(module->MaxLevel());
            // This ends only because Upgrade brings a property nearer to its maximum each time.
            for (const auto& property : module->Properties()) {
                while (!property->IsMaxLevel()) property->Upgrade();
            }
        }
        MainModuleController::Current()->SetActive(true);
        PassHours(2);
        for (ModuleController* module : ICenter::Current()->Modules()) {
            // Modules without work give null and are skipped. The others take people until
            // TryToAssignTo refuses, so one module is filled before the next gets anybody.
            auto* work = As<WorkModuleController>(module);
            while (work && Agents().TryToAssignTo(*work)) {}
        }
    }
    // Meets all needs of the survivors, so that mood and thirst make no difference.
    void Please() {
        Give(Currency::Water, 100'000);
        Give(Currency::CenterFood, 100'000);
        for (const auto& agent : Agents().Agents()) {
            for (const StatType need : {StatType::Food, StatType::Rest}) agent->AddToStat(need, 100);
        }
    }
    void GoTo(int city) {
        VirodaMode::Get()->LoadCenter(city);
        Pass(10);
    }

    template <class Host>
    static int OccupiedPoints() {
        int count = 0;
        for (Host* host : ICenter::Current()->CenterObject()->GetAllHereAndBelow<Host>()) {
            for (const InteractionInfo& info : host->Root().Infos()) count += info.IsOccupied;
        }
        return count;
    }
    // Without a module the second condition holds for everybody; with one, only those whose
    // current work it is are counted.
    template <class T>
    static int CountTasks(const ModuleController* at = nullptr) {
        return static_cast<int>(std::ranges::count_if(Agents().Agents().Items(), [at](const auto& agent) {
            return As<T>(agent->Brain().CurrentTask()) && (!at || agent->CurrentWork() == at);
        }));
    }
    // Tells what is wrong with those who live here, if anything. Whoever walks around dinner is on his way,
    // and so is at any time whoever goes home to rest.
    static std::string WhatIsWrong() {
        // Troubles are collected instead of stopping at the first, and an empty string means that
        // none was found.
        std::string wrong;
        for (const auto& agent : Agents().Agents()) {
            // Home is where one belongs unless the task says otherwise. After dinner that is the
            // workplace during the first sitting and home at other times.
            const ModuleController* place = agent->Home();
            AgentTask* task = agent->Brain().CurrentTask();
            if (As<WorkTask>(task)) place = agent->CurrentWork();
            else if (As<DinnerTask>(task)) place = Agents().Canteen();
            else if (As<AfterDinnerTask>(task) && Agents().CurrentPhase() == PhaseType::Dinner_1st)
                place = agent->CurrentWork();
            if (!task) wrong += "somebody does nothing; ";
            const bool isDinner =
                Agents().CurrentPhase() == PhaseType::Dinner_1st || Agents().CurrentPhase() == PhaseType::Dinner_2nd;
            // The velocity times itself is the squared speed, so the limit of 1 needs no root.
            const bool isWalking = Dot(agent->NavMeshAgent()->Velocity(), agent->NavMeshAgent()->Velocity()) > 1;
            const float toTable =
                Distance(agent->GameObject()->Position(), Agents().Canteen()->InScene()->Owner().Position());
            const bool hasJustEaten = isDinner && As<AfterDinnerTask>(task) && toTable < 8;
            // Walking excuses nobody outside dinner unless he rests: a worker who is still far off
            // at another hour is reported.
            const bool isOnHisWay = ((isDinner || As<RestTask>(task)) && isWalking) || hasJustEaten;
            if (!place || isOnHisWay) continue;
            const float away = Distance(agent->GameObject()->Position(), place->InScene()->Owner().Position());
            // The condition takes in both tasks before the choice is made. Somebody 20 m from his
            // place is thus fine while resting, but reported while working, as 20 > 18.
            const float reach = As<RestTask>(task) || As<AfterDinnerTask>(task) ? 35 : 18;  // or at the campfire
            if (away > reach)
                wrong += Format("{0} is {1} m from {2}; ", ReadableName(typeid(*task).name()), away, place->Name());
        }
        for (ModuleController* module : ICenter::Current()->Modules()) {
            auto* work = As<WorkModuleController>(module);
            if (!work) continue;
            // Compared for equality, so a worker without a slot is noticed as well as a slot
            // without a worker.
            const auto taken = std::ranges::count_if(work->WorkSlots().Slots().Items(),
                                                     [](const auto& slot) { return slot->occupied; });
            if (taken != CountTasks<WorkTask>(work)) wrong += work->Name() + " keeps a place for nobody; ";
        }
        // Beds, seats and the queue may hold fewer than have the task, as some are still on their
        // way, but not more.
        if (OccupiedPoints<BedInteractionHost>() > CountTasks<SleepTask>()) wrong += "a bed is kept for nobody; ";
        if (OccupiedPoints<TableInteractionHost>() > CountTasks<DinnerTask>()) wrong += "a seat is kept for nobody; ";
        if (static_cast<int>(Agents().Canteen()->WaitingForFood().size()) > CountTasks<DinnerTask>())
            wrong += "nobody queues; ";
        return wrong;
    }
};

}  // namespace dawn
