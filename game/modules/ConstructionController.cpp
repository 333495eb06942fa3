#include "game/modules/ConstructionController.h"

#include <algorithm>

#include "framework/time/TimeSystem.h"
#include "game/modules/ModuleMessages.h"

namespace dawn {

namespace {
const IConstructionTerms& Terms() { return *ServicesRegistry::Get<IConstructionTerms>(); }
}  // namespace

int ConstructionControllerSettings::TicketTimeInMinutes(Currency ticketCurrency) const {
    switch (ticketCurrency) {
        case Currency::ConstructionTicketsSmall: return ticketTimeInMinutesSmall;
        case Currency::ConstructionTicketsMedium: return ticketTimeInMinutesMedium;
        case Currency::ConstructionTicketsBig: return ticketTimeInMinutesBig;
        default: return 0;
    }
}

void ConstructionControllerSettings::Describe(Fields& fields) {
    fields.Add("maxConstructions", maxConstructions, AtLeast(1));
    fields.Add("speedUpPerMinuteCost", speedUpPerMinuteCost);
    fields.Add("ticketTimeInMinutesSmall", ticketTimeInMinutesSmall);
    fields.Add("ticketTimeInMinutesMedium", ticketTimeInMinutesMedium);
    fields.Add("ticketTimeInMinutesBig", ticketTimeInMinutesBig);
}

void ConstructionController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    ServicesRegistry::Register<ConstructionController>(life, *this);
}

int ConstructionController::MaxConstructions() const {
    return Terms().AdditionalBuilders() + Terms().ConstructionSettings().maxConstructions;
}

void ConstructionController::StartConstruction(ModuleController& module) {
    auto onFinished = [this, module = Handle<ModuleController>(&module)] {
        if (module) OnConstructionFinished(*module);
    };
    module.SetConstructionTimer(
        TimeSystem::Get().AddTimer(UntilDisabled(module.GetEntity()), module.ConstructionTime(), onFinished));
    modulesConstructing.push_back(&module);
}

SingleCurrencyInstance ConstructionController::SpeedUpCost(const ModuleController& construction) const {
    if (Terms().IsSpeedUpFree()) return {};
    return dawn::SpeedUpCost(construction.ConstructionTimer().get(), Terms().ConstructionSettings().speedUpPerMinuteCost);
}

int ConstructionController::TicketTimeInMinutes(Currency ticketCurrency) const {
    return Terms().ConstructionSettings().TicketTimeInMinutes(ticketCurrency);
}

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
    if (module.ConstructionTimer() && module.ConstructionTimer()->IsExpired()) OnConstructionFinished(module);
}

void ConstructionController::ConstructForce(ModuleController& module) {
    if (!module.IsBuilt()) module.OnConstructionFinished();
}

void ConstructionController::Load(ModuleController& module) {
    modulesConstructing.push_back(&module);
    const auto timer = module.ConstructionTimer();
    if (timer->IsExpired()) return OnConstructionFinished(module);
    timer->Restart(UntilDisabled(module.GetEntity()), [this, module = Handle<ModuleController>(&module)] {
        if (module) OnConstructionFinished(*module);
    });
}

void ConstructionController::Unload(ModuleController& module) {
    Forget(module);
    if (auto timer = module.ConstructionTimer()) timer->Cancel();
}

void ConstructionController::Forget(ModuleController& module) {
    std::erase_if(modulesConstructing, [&](const auto& known) { return known == &module || !known; });
}

}  // namespace dawn
