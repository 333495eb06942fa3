/*
 * Runs constructions from the first timer to the finished module. StartConstruction gives the
 * module a new timer, while Load takes up the one that the module has kept; both put it in the
 * list that CanStartConstruction counts. Timers that run out, SpeedUp and FastForwardSeconds all
 * end in OnConstructionFinished, which frees the builder before the module and the listeners hear
 * of it.
 */
#include "game/modules/ConstructionController.h"

#include "framework/scenarios/Tutorial.h"
#include "framework/time/TimeSystem.h"
#include "game/modules/ModuleMessages.h"

namespace dawn {

#define CONSTRUCTION_CONTROLLER_TUTORIALS(X) X(C1_SkipConstruction, 12)
MORE_NAMES(AuxiliaryTutorialType, Tutorials, CONSTRUCTION_CONTROLLER_TUTORIALS)

int ConstructionControllerSettings::TicketTimeInMinutes(Currency ticketCurrency) const {
    switch (ticketCurrency) {
        case Currency::ConstructionTicketsSmall: return ticketTimeInMinutesSmall;
        case Currency::ConstructionTicketsMedium: return ticketTimeInMinutesMedium;
        case Currency::ConstructionTicketsBig: return ticketTimeInMinutesBig;
        default: return 0;
    }
}

void ConstructionControllerSettings::Describe(Fields& fields) {
    FIELD(maxConstructions, AtLeast(1));
    FIELDS(speedUpPerMinuteCost, ticketTimeInMinutesSmall, ticketTimeInMinutesMedium, ticketTimeInMinutesBig);
}

void ConstructionController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    // Static, because settings keeps pointing to it for entities that bring no settings of their
    // own.
    static const ConstructionControllerSettings usual;
    settings = e.GetStaticComponent<ConstructionControllerSettings>();
    if (!settings) settings = &usual;
    ServicesRegistry::Register<ConstructionController>(life, *this);
}

int ConstructionController::MaxConstructions() const {
    const auto* more = ServicesRegistry::Get<IAdditionalBuilders>();
    // Two builders of the city's own and one bought make three; without the service only the
    // city's own count.
    return settings->maxConstructions + (more ? more->AdditionalBuilders() : 0);
}

void ConstructionController::StartConstruction(ModuleController& module) {
    // The timer may outlast the module, so the callback holds a handle and checks it.
    auto onFinished = [this, module = Handle<ModuleController>(&module)] {
        if (module) OnConstructionFinished(*module);
    };
    module.SetConstructionTimer(
        TimeSystem::Get().AddTimer(UntilDisabled(module.GetEntity()), module.ConstructionTime(), onFinished));
    modulesConstructing.push_back(&module);
}

SingleCurrencyInstance ConstructionController::SpeedUpCost(const ModuleController& construction) const {
    // A scenario shows how it is done.
    const auto* tutorial = ServicesRegistry::Get<Tutorial>();
    if (tutorial && tutorial->IsScenarioRunning(Tutorials::C1_SkipConstruction)) return {};
    return dawn::SpeedUpCost(construction.ConstructionTimer().get(), settings->speedUpPerMinuteCost);
}

// The module leaves the list first, so whoever reacts to the end already finds a free builder.
// SpeedUp comes here with the timer still running, hence the Cancel: otherwise it would finish the
// module a second time.
void ConstructionController::OnConstructionFinished(ModuleController& module) {
    Forget(module);
    if (auto timer = module.ConstructionTimer()) timer->Cancel();
    module.SetConstructionTimer(nullptr);
    module.OnConstructionFinished();
    Message::Publish(ConstructionFinishedMessage{&module});
}

void ConstructionController::FastForward(ModuleController& construction, TimeSpan span) {
    if (auto timer = construction.ConstructionTimer()) timer->SkipTime(span);
}

void ConstructionController::FastForwardSeconds(ModuleController& module, int seconds) {
    FastForward(module, TimeSpan::FromSeconds(seconds));
    // If the construction has already been finished, its timer is gone, and this does not finish
    // it twice.
    if (module.ConstructionTimer() && module.ConstructionTimer()->IsExpired()) OnConstructionFinished(module);
}

// Goes past the list, the timer and ConstructionFinishedMessage; a module that is built stays as
// it is.
void ConstructionController::ConstructForce(ModuleController& module) {
    if (!module.IsBuilt()) module.OnConstructionFinished();
}

// The module must have a timer. One that ran out in the meantime finishes inside this call, others
// go on with a new callback.
void ConstructionController::Load(ModuleController& module) {
    modulesConstructing.push_back(&module);
    const auto timer = module.ConstructionTimer();
    if (timer->IsExpired()) return OnConstructionFinished(module);
    timer->Restart(UntilDisabled(module.GetEntity()), [this, module = Handle<ModuleController>(&module)] {
        if (module) OnConstructionFinished(*module);
    });
}

// Only stops the timer and leaves it with the module, because Load needs it again.
void ConstructionController::Unload(ModuleController& module) {
    Forget(module);
    if (auto timer = module.ConstructionTimer()) timer->Cancel();
}

void ConstructionController::Forget(ModuleController& module) {
    // Handles of modules that no longer exist go too, or they would keep builders busy.
    std::erase_if(modulesConstructing, [&](const auto& known) { return known == &module || !known; });
}

}  // namespace dawn
