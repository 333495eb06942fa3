/*
 * Keeps the stats of each survivor and changes them for everybody once an hour of the city's
 * clock. On each Update, a stat asks the mechanic of its type whether its owner should complain,
 * and the mechanic looks at the others to limit how many do. The one for temperature also sets its
 * stat straight from the generator and publishes messages for sweaty faces at intervals. What
 * these mechanics start hangs on lifetimes, and renewing one stops it.
 */
#include "game/survivors/Needs.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "engine/random/Random.h"
#include "framework/clock/IntradayTimeController.h"
#include "framework/core/MessageService.h"
#include "framework/core/SavedNumbers.h"
#include "framework/scenarios/Tutorial.h"
#include "game/modules/Center.h"
#include "game/modules/MainModule.h"
#include "game/modules/ModulePlaces.h"
#include "game/quests/StoryTutorials.h"
#include "game/survivors/AgentsController.h"

namespace dawn {

// ---- one survivor's ----

void AgentStatus::StatInfo::Update(float delta) {
    // The value changes first because ShouldComplain reads it back through this object. Without a
    // mechanic for the type, the complaint stays as it was.
    value = std::clamp(value + delta, 0.0f, MaxValue);
    const AgentsController* agents = AgentsController::Current();
    const AgentStatMechanic* mechanic = agents ? agents->StatMechanic(type) : nullptr;
    if (mechanic) isComplaining = mechanic->ShouldComplain(*this);
}

void AgentStatus::StatInfo::Save(SaveStream& s) {
    s(value, isComplaining);
    if (!s.IsLoading()) return;
    // Brings a loaded value back into the range that Update keeps.
    float saved = value;
    LimitSaved(saved, 0, MaxValue);
    value = saved;
}

AgentStatus::StatInfo& AgentStatus::GetStat(StatType type) {
    // A stat comes into being when it is first asked for. Each has its own allocation, so the
    // reference stays good while others are added.
    if (const auto* found = stats.Find(type)) return **found;
    auto made = std::make_shared<StatInfo>(type);
    stats.Set(type, made);
    return *made;
}

bool AgentStatus::FixWaterOil() {
    // The exchange hands back the old reference, so the result tells whether the shift changed
    // anything.
    const RefContext before = std::exchange(workRefContext, FixedAfterWaterOilShift(workRefContext));
    return workRefContext != before;
}

void AgentStatus::Save(SaveStream& s) {
    s(homeRefContext, workRefContext);
    s.Map(stats, [&s](StatType& type, std::shared_ptr<StatInfo>& info) {
        s(type);
        // The type is read first because the stat has to be made with it before its own fields can
        // be loaded into it.
        if (s.IsLoading()) info = std::make_shared<StatInfo>(type);
        s(*info);
    });
}

// ---- everybody's ----

void StatSettings::Describe(Fields& fields) { FIELDS(stat, deltaPerTick, complaintThreshold, complaintChance); }

void AgentStatMechanic::Initialize() {
    ICenter::Current()->TimeController().ScheduleEveryHour(running, [this] {
        if (!isRunning) return;
        for (const auto& agent : agents.Agents()) agent->Stat(Stat()).Update(settings.deltaPerTick);
    });
    // Set after scheduling, so a call that came during it would change no stat.
    isRunning = true;
}

int AgentStatMechanic::ComplaintsAmount() const {
    const auto& all = agents.Agents().Items();
    return static_cast<int>(
        std::ranges::count_if(all, [this](const auto& agent) { return agent->Stat(Stat()).IsComplaining().Get(); }));
}

// Whole division: 10 survivors allow 3 complaints, and fewer than 3 survivors allow none.
int AgentStatMechanic::MaxComplaints() const { return agents.Agents().Count() / 3; }

float AgentStatMechanic::AveragePercent() const {
    float sum = 0;
    for (const auto& agent : agents.Agents()) sum += agent->Stat(Stat()).Percent();
    // With no survivors, the divisor is 1 and the average 0.
    return sum / static_cast<float>(std::max(1, agents.Agents().Count()));
}

bool AgentStatMechanic::ShouldComplain(const AgentStatus::StatInfo& info) const {
    if (info.Percent() > settings.complaintThreshold) return false;
    // Whoever complains already goes on until he is above the threshold, whatever the limit and
    // the chance. A new complaint needs both: with 10 survivors and 3 complaining, there is no
    // fourth.
    return info.IsComplaining() ||
           (ComplaintsAmount() < MaxComplaints() && Random::Engine().Float() < settings.complaintChance);
}

// ---- heat ----

void TemperatureStatMechanic::Initialize() {
    MainModuleController* generator = MainModuleController::Current();
    if (!generator) return;
    AgentStatMechanic::Initialize();
    // The count is followed too, so that a newcomer gets the value of the current heat at once.
    Merge(generator->TemperatureRatio().Stream().AsUnit(), agents.Agents().CountChanges().AsUnit())
        .Subscribe(running, [this, generator] {
            // The stat runs against the heat: a ratio of 0.25 gives three quarters of MaxValue,
            // and a ratio of 1 gives 0.
            const float value = (1 - generator->TemperatureRatio()) * AgentStatus::StatInfo::MaxValue;
            for (const auto& agent : agents.Agents()) agent->Stat(Stat()).Set(value);
        });
    ToggleFaces(true);
    ServicesRegistry::Register<TemperatureStatMechanic>(running, *this);
}

void TemperatureStatMechanic::ToggleFaces(bool active) {
    // Both are stopped first, so switching on twice doesn't leave two timers or two waits for the
    // tutorial.
    showingFaces.Renew();
    waitingForTutorial.Renew();
    if (!active) return;
    const AgentsSettings& all = agents.Settings();
    const auto* tutorial = ServicesRegistry::Get<Tutorial>();
    if (!tutorial || tutorial->IsCompleted(Tutorials::C1_Main)) return StartShowingFaces(all.interval);
    // This interval holds until the tutorial is completed; StartShowingFaces then renews the
    // lifetime, which ends the old timer before the normal one starts.
    StartShowingFaces(all.mainTutorialInterval);
    tutorial->OnScenarioCompleted(Tutorials::C1_Main).Subscribe(waitingForTutorial, [this, &all] {
        StartShowingFaces(all.interval);
    });
}

void TemperatureStatMechanic::StartShowingFaces(float interval) {
    showingFaces.Renew();
    Frame::Get().Every(showingFaces, interval, [this] {
        const AgentsSettings& all = agents.Settings();
        for (const auto& agent : agents.Agents()) {
            // A low value means hot here. Somebody who can't work shows the face each time, a hot
            // one only by chance.
            const bool isHot = agent->Stat(Stat()).Value() < all.statThreshold;
            if (!agent->CanWork() || (isHot && Random::Engine().Float() <= all.sweatyFaceChance)) {
                Message::Publish(SweatyFaceMessage(agent->GameObject(), agent->GameObject()));
            }
        }
    });
}

}  // namespace dawn
