/*
 * Turns spawner configs into models, and models into the instances that give things. A config
 * creates a SpawnerModel, FillElements then links it to the elements of the finished level, and
 * CreateInstance picks the kind of instance by the config's limit and timers. Instances count
 * their interactions, and that count decides when a generator rests or which thing a container
 * gives next. Generators that rest and containers that open later share SpawnerTimer for waiting,
 * prices and saving.
 */
#include "game/merge/Spawners.h"

#include <algorithm>
#include <cmath>

#include "engine/random/Random.h"
#include "framework/time/TimeSystem.h"
#include "game/merge/LevelData.h"
#include "game/merge/LevelModel.h"

namespace dawn {

void SpawnerElementDataConfig::Entry::Describe(Fields& fields) {
    FIELDS(element);
    // GetItem adds up the weights and subtracts them from its draw, which a negative one would
    // upset.
    FIELD(weight, AtLeast(0));
}
void ExhaustConfig::Describe(Fields& fields) { FIELDS(exhaustTime, exhaustAmount, resetPrice); }
void UnlockTimerConfig::Describe(Fields& fields) { FIELDS(unlockTime, resetPrice); }
void SpawnerElementDataConfig::Describe(Fields& fields) {
    ElementDataConfig::Describe(fields);
    FIELDS(spawnerType, useEnergy, limit, exhaust, unlockTimer, elements);
}

std::shared_ptr<ElementModel> SpawnerElementDataConfig::CreateModel(int grade, ElementGroupModel& group) const {
    return std::make_shared<SpawnerModel>(grade, group, *this);
}

// ---- the model ----

// The counter of an instance has one byte.
int SpawnerModel::Limit() const {
    // The first case that fits wins: a container gives as many things as it lists, whatever its
    // limit says; then comes an explicit limit, then the amount after which a generator rests.
    // Zero means that none of these is set.
    const int limit = spawner.spawnerType == SpawnerType::Container ? static_cast<int>(spawner.elements.size())
                      : spawner.limit                               ? *spawner.limit
                      : spawner.exhaust                             ? spawner.exhaust->exhaustAmount
                                                                    : 0;
    // A configured 300 becomes 255, the highest count that one byte can reach.
    return std::clamp(limit, 0, 255);
}

void SpawnerModel::FillElements(const LevelModel& level) {
    for (const auto& entry : spawner.elements) {
        ElementModel* element = level.GetElementModel(entry.element);
        if (!element)
            throw InvalidOperation(
                Format("{0} gives {1} {2}, which there isn't", Name(), entry.element.groupUid, entry.element.grade));
        elements.push_back(element);
        // Ends at the lowest weight of the list, which GetItem compares with to mark a draw as
        // rare.
        rareWeight = std::min(rareWeight, entry.weight);
        const auto& group = element->Group().Elements();
        // Better things of the group can be merged from this one, so the spawner is noted as their
        // source.
        for (size_t grade = static_cast<size_t>(element->Grade()); grade < group.size(); ++grade)
            group[grade]->AddSource(*this);
    }
    // GetItem needs at least one element: with none, size() - 1 would wrap around.
    if (elements.empty()) throw InvalidOperation(Name() + " has nothing to give");
}

SpawnedItem SpawnerModel::GetItem() const {
    int total = 0;
    for (const auto& entry : spawner.elements) total += entry.weight;
    // With weights 5, 3 and 2 the total is 10. A draw of 6 is not below 5, so 5 is taken off, and
    // the 1 that is left falls below 3: the second element is given. It is not rare, since the
    // lowest weight is 2.
    int draw = total > 0 ? Random::Engine().Int(0, total) : 0;
    for (size_t i = 0; total > 0 && i < elements.size(); ++i) {
        const int weight = spawner.elements[i].weight;
        if (draw < weight) return {elements[i], weight == rareWeight};
        draw -= weight;
    }
    // Reached when all weights are zero; the first element is given then.
    return GetItem(0);
}
SpawnedItem SpawnerModel::GetItem(int index) const {
    // An index past the end gives the last element, and a thing taken by index is never marked as
    // rare.
    return {elements[std::min(static_cast<size_t>(index), elements.size() - 1)], false};
}

ElementPtr SpawnerModel::CreateInstance() {
    // The limit is checked first, so a limited spawner becomes a container even if it also has an
    // exhaust config, and an unlock timer has no effect without a limit.
    if (spawner.IsLimited() && spawner.unlockTimer) return std::make_shared<TimedContainerModelInstance>(*this);
    if (spawner.IsLimited()) return std::make_shared<ContainerModelInstance>(*this);
    if (spawner.exhaust) return std::make_shared<ExhaustableGeneratorModelInstance>(*this);
    return std::make_shared<GeneratorModelInstance>(*this);
}

// ---- waiting ----

int SpawnerTimer::TotalPrice() const {
    // Rounded up: 90 seconds at 3 a minute make 4.5, so the price is 5. Halfway through the wait,
    // CurrentPrice takes half of that 5 and rounds 2.5 up to 3.
    return static_cast<int>(std::ceil(duration / 60 * static_cast<float>(minutePrice)));
}
int SpawnerTimer::CurrentPrice() const {
    return timer ? static_cast<int>(
                       std::ceil((1 - std::clamp(timer->Progress(), 0.0f, 1.0f)) * static_cast<float>(TotalPrice())))
                 : 0;
}
void SpawnerTimer::SkipTimer() {
    // The copy keeps the timer alive while it finishes, because its callback sets the member to
    // null.
    if (const auto running = timer) running->FastForward();
}

std::shared_ptr<ElementData> SpawnerTimer::TimerData(const ElementModel& model, uint8_t interactionsCounter) const {
    auto data = std::make_shared<SpawnerWithTimerData>(model.Info());
    data->interactionsCounter = interactionsCounter;
    // The data shares the running timer, so its progress is saved along with the count.
    data->timer = timer;
    return data;
}

// ---- a generator that rests ----

ExhaustableGeneratorModelInstance::ExhaustableGeneratorModelInstance(SpawnerModel& model)
    : SpawnerModelInstance(model),
      SpawnerTimer(spawner.Config().exhaust->exhaustTime, spawner.Config().exhaust->resetPrice) {}

void ExhaustableGeneratorModelInstance::Recover() {
    interactionsCounter = 0;
    timer = nullptr;
}

void ExhaustableGeneratorModelInstance::ConsiderSpawn() {
    ++interactionsCounter;
    // With a limit of 3 the third spawn starts the rest. A timer that already runs is neither
    // replaced nor restarted.
    if (interactionsCounter < spawner.Limit() || timer) return;
    timer = TimeSystem::Get().AddTimer(waiting, duration, [this] { Recover(); });
}

void ExhaustableGeneratorModelInstance::LoadFromData(const ElementData& data) {
    const auto* saved = As<const SpawnerWithTimerData>(&data);
    if (!saved) return;
    interactionsCounter = saved->interactionsCounter;
    timer = saved->timer;
    // A running timer gets its callback anew, as that isn't part of the saved data. If the timer
    // has ended, or the count is used up with no timer left, the rest is over; without Recover the
    // generator would stay exhausted. A lower count without a timer is kept.
    if (timer && timer->IsActive()) timer->Restart(waiting, [this] { Recover(); });
    else if (timer || interactionsCounter >= spawner.Limit()) Recover();
}

// ---- a container ----

SpawnedItem ContainerModelInstance::GetItem() const {
    // A container gives its list in order, with the count as index: 0 gives the first thing, 1 the
    // second. Other limited spawners draw by weight.
    return spawner.Config().spawnerType == SpawnerType::Container ? spawner.GetItem(interactionsCounter)
                                                                  : spawner.GetItem();
}

std::shared_ptr<ElementData> ContainerModelInstance::ToData() const {
    auto data = std::make_shared<ContainerData>(model.Info());
    data->interactionsCounter = interactionsCounter;
    return data;
}
void ContainerModelInstance::LoadFromData(const ElementData& data) {
    if (const auto* saved = As<const ContainerData>(&data)) interactionsCounter = saved->interactionsCounter;
}

TimedContainerModelInstance::TimedContainerModelInstance(SpawnerModel& model)
    : ContainerModelInstance(model),
      SpawnerTimer(spawner.Config().unlockTimer->unlockTime, spawner.Config().unlockTimer->resetPrice) {
    // A new container begins its wait at once, and having no timer means that the wait is over.
    timer = TimeSystem::Get().AddTimer(waiting, duration, [this] { timer = nullptr; });
}

void TimedContainerModelInstance::LoadFromData(const ElementData& data) {
    const auto* saved = As<const SpawnerWithTimerData>(&data);
    if (!saved) return;
    interactionsCounter = saved->interactionsCounter;
    // Drops the wait that the constructor began, so that its callback can't clear the loaded timer
    // later.
    waiting.Renew();
    // A saved timer that has ended counts as none, which leaves the container open.
    timer = saved->timer && saved->timer->IsActive() ? saved->timer : nullptr;
    if (timer) timer->Restart(waiting, [this] { timer = nullptr; });
}

}  // namespace dawn
