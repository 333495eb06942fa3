#include "game/city/CityEvents.h"

#include "engine/frame/Frame.h"
#include "engine/random/Random.h"
#include "framework/clock/IntradayTimeController.h"
#include "framework/core/MessageService.h"
#include "framework/core/SavedNumbers.h"
#include "framework/entities/EntityRx.h"

namespace dawn {

// ---- the night ----

void NightMechanicSettings::Describe(Fields& fields) { FIELDS(timeRange, multiplier); }

void NightMechanicController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    settings = e.GetStaticComponent<NightMechanicSettings>();
}

void NightMechanicController::PrepareLoad(Lifetime& whileLoaded) {
    ServicesRegistry::Register<INight>(whileLoaded, *this);
    Recalculate();
    Frame::Get().Every(whileLoaded, 1, [this] { Recalculate(); });
}

void NightMechanicController::Recalculate() {
    const TimeSpan time = ICenter::Current()->TimeController().CenterTimeOfDay();
    const IntradayTime now{time.Hours(), time.Minutes()};
    const TimeRangeInfo& night = settings->timeRange;
    const bool isNight = night.startTime != night.finishTime && night.IsValidTime(now);
    consumptionMultiplier = isNight ? settings->multiplier.At(night.Progress(now)) : 1;
}

// ---- storms ----

void SandStormMechanicSettings::Describe(Fields& fields) {
    FIELDS(title, initialDelay);
    FIELD(checkPeriod, AtLeast(1));
    FIELDS(chanceToStart);
    FIELD(duration, AtLeast(1));
    FIELDS(oilMultiplierAtStart, oilMultiplierAtEnd);
}

void SandStormMechanicController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    settings = e.GetStaticComponent<SandStormMechanicSettings>();
    status = &e.GetOrAddComponent<SandStormMechanicStatus>();
    float passed = status->timePassed;
    LimitSaved(passed, 0, settings->duration);
    status->timePassed = passed;
    const auto multiplier = [this] {
        if (!status->active) return 1.0f;
        return Lerp(settings->oilMultiplierAtStart, settings->oilMultiplierAtEnd,
                    status->timePassed / settings->duration);
    };
    oilConsumptionMultiplier.Follow(UntilDisabled(e), multiplier, status->active, status->timePassed);
}

// The first city's storm belongs to the story.
void SandStormMechanicController::PrepareLoad(Lifetime& whileLoaded) {
    ServicesRegistry::Register<ISandStorm>(whileLoaded, *this);
    ServicesRegistry::Register<SandStormMechanicController>(whileLoaded, *this);
    if (ICenter::Current()->Index() == 0 && !ICenter::Current()->EventId()) isManualMode = true;
    running.Renew();
    if (isManualMode) return;
    if (status->active) RunClock();
    else Schedule();
}

void SandStormMechanicController::Schedule() {
    running.Renew();
    Frame::Get().AfterAndEvery(running, settings->initialDelay, settings->checkPeriod, [this] {
        const float chance = settings->chanceToStart * static_cast<float>(++status->startAttempts);
        if (chance < 1 && Random::Engine().Float() >= chance) return;
        status->startAttempts = 0;
        StartEvent();
    });
}

void SandStormMechanicController::StartEvent() {
    status->timePassed = 0;
    status->active = true;
    if (!isManualMode) RunClock();
}

void SandStormMechanicController::RunClock() {
    running.Renew();
    Frame::Get().On(FrameStep::Update).Subscribe(running, [this] {
        status->timePassed = status->timePassed + Frame::Get().Step();
        if (status->timePassed >= settings->duration) FinishEvent();
    });
}

void SandStormMechanicController::FinishEvent() {
    running.Renew();
    status->active = false;
    status->timePassed = 0;
    if (!isManualMode) Schedule();
    Message::Publish(SandStormFinishedMessage{});
}

}  // namespace dawn
