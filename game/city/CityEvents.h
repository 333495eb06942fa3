#pragma once

#include "engine/motion/Curve.h"
#include "framework/entities/EntityController.h"
#include "framework/localization/LocalizableText.h"
#include "framework/time/IntradayTime.h"
#include "game/modules/Center.h"

// What makes a city need more oil: the night, and storms.
namespace dawn {

struct NightMechanicSettings : SettingsComponent {
    TimeRangeInfo timeRange{{22, 0}, {6, 0}};
    Curve multiplier;  // from the beginning of the night to its end
    void Describe(Fields& fields) override;
};

class NightMechanicController : public EntityController, public ICenterPart, public INight {
public:
    void SetEntity(Entity& e) override;
    const Property<float>& ConsumptionMultiplier() const override { return consumptionMultiplier; }
    void PrepareLoad(Lifetime& whileLoaded) override;

private:
    void Recalculate();
    const NightMechanicSettings* settings = nullptr;
    Property<float> consumptionMultiplier{1};
};

struct SandStormMechanicSettings : SettingsComponent {
    LocalizableText title;
    float initialDelay = 0, checkPeriod = 60;  // seconds
    // The chance grows by this with each failed attempt since the last storm.
    float chanceToStart = 0;
    float duration = 60;
    float oilMultiplierAtStart = 1, oilMultiplierAtEnd = 1.5f;
    void Describe(Fields& fields) override;
};

struct SandStormMechanicStatus : Component {
    int startAttempts = 0;
    Property<bool> active{false};
    Property<float> timePassed{0};
    void Save(SaveStream& s) override { s(startAttempts, active, timePassed); }
};

// Comes by chance, or, in manual mode, when a tutorial lets it come.
class SandStormMechanicController : public EntityController, public ICenterPart, public ISandStorm {
public:
    void SetEntity(Entity& e) override;

    std::string Title() const { return settings->title.Localize(); }
    const Property<bool>& IsActive() const { return status->active; }
    float TimeLeft() const { return settings->duration - status->timePassed; }
    const Property<float>& OilConsumptionMultiplier() const override { return oilConsumptionMultiplier; }

    bool IsManualMode() const { return isManualMode; }
    void StartEvent();
    void FinishEvent();

    void PrepareLoad(Lifetime& whileLoaded) override;
    void Unload(bool) override { running.Renew(); }

private:
    void Schedule();
    void RunClock();

    const SandStormMechanicSettings* settings = nullptr;
    SandStormMechanicStatus* status = nullptr;
    bool isManualMode = false;
    Property<float> oilConsumptionMultiplier{1};
    Lifetime running;
};

struct SandStormFinishedMessage {};

}  // namespace dawn
