/*
 * Measures the entity framework: finding components and services, publishing messages, and saving
 * and loading. Entities is the common ground: it registers the types and services, holds the
 * dimension and fills it on demand. The component structures are compared by filling each with the
 * components of the same kind of entity and asking for the same type. Saving, loading and plain
 * copying all work on 10000 entities and report bytes per second, so their results can be set side
 * by side.
 */
#include <benchmark/benchmark.h>

#include <cstring>

#include "engine/frame/Frame.h"
#include "framework/core/TypeAlias.h"
#include "framework/core/VersionsController.h"
#include "framework/entities/ComponentStructures.h"
#include "framework/entities/Components.h"
#include "framework/entities/Dimension.h"

// What everything in the game is built of.
namespace dawn {
namespace {

struct Entities {
    // The type registry is shared by the whole program. It is cleared before the types are
    // registered and again at the end, so that no benchmark meets the types of the one before.
    Entities() {
        Types::Get().Clear();
        RegisterEntities(Types::Get());
        ServicesRegistry::Register(life, versions);
        ServicesRegistry::Register(life, messages);
    }
    ~Entities() { Types::Get().Clear(); }
    // Adds entities of five components each.
    void Add(int count) {
        // The blueprint number is the loop counter, so the entities differ from each other in
        // their data.
        for (int i = 0; i < count; ++i) {
            auto entity = std::make_shared<Entity>();
            entity->AddInstanceComponent(std::make_shared<TypeComponent>(TypeNamed("ModuleStatus")));
            entity->AddInstanceComponent(std::make_shared<BlueprintComponent>(i));
            entity->AddInstanceComponent<InitializedComponent>();
            entity->AddInstanceComponent<DateTimeComponent>();
            entity->AddInstanceComponent<LockComponent>();
            dimension.AddEntity(std::move(entity));
        }
    }

    Frame frame;
    Lifetime life;
    VersionsController versions;
    MessageService messages;
    Dimension dimension{DimensionName::General};
};

void FindingAComponent(benchmark::State& state) {
    Entities entities;
    entities.Add(1);
    const Entity& entity = *entities.dimension.GetAllEntities()[0];
    for (auto _ : state) benchmark::DoNotOptimize(entity.GetInstanceComponent<DateTimeComponent>());
}
BENCHMARK(FindingAComponent);

template <class Structure>
void FindingAComponentIn(benchmark::State& state) {
    Entities entities;
    entities.Add(1);
    Structure structure;
    // The components are taken from a finished entity, so each structure gets the same set in the
    // same order. DateTimeComponent, which is looked up below, is the fourth that Add puts in.
    for (const auto& component : entities.dimension.GetAllEntities()[0]->Components()) structure.Add(component);
    // The word template is needed because Structure is a template parameter; without it the <
    // after Get would be read as a comparison.
    for (auto _ : state) benchmark::DoNotOptimize(structure.template Get<DateTimeComponent>());
}
BENCHMARK(FindingAComponentIn<ArrayStructure>);
BENCHMARK(FindingAComponentIn<ListStructure>);
BENCHMARK(FindingAComponentIn<ListIsTypeStructure>);
BENCHMARK(FindingAComponentIn<DoubleArrayStructure>);
BENCHMARK(FindingAComponentIn<DoubleArrayList>);
BENCHMARK(FindingAComponentIn<SortedCustomStructure>);
BENCHMARK(FindingAComponentIn<SortedListStructure>);
BENCHMARK(FindingAComponentIn<AliasDictionaryStructure>);
BENCHMARK(FindingAComponentIn<UshortDictionaryStructure>);
BENCHMARK(FindingAComponentIn<TypeDictionaryStructure>);

void FindingAService(benchmark::State& state) {
    Entities entities;
    for (auto _ : state) benchmark::DoNotOptimize(ServicesRegistry::Get<MessageService>());
}
BENCHMARK(FindingAService);

void PublishingAMessageToOne(benchmark::State& state) {
    struct Rang {
        int times;
    };
    Entities entities;
    int sum = 0;
    Message::Receive<Rang>().Subscribe(entities.life, [&sum](const Rang& rang) { sum += rang.times; });
    for (auto _ : state) Message::Publish(Rang{1});
    benchmark::DoNotOptimize(sum);
}
BENCHMARK(PublishingAMessageToOne);

// ---- saves: the memory copy tells how fast they could be at best ----

void Saving10000Entities(benchmark::State& state) {
    Entities entities;
    entities.Add(10000);
    size_t bytes = 0;
    // Adds up the size of each result, which also puts the bytes to use; SetBytesProcessed wants
    // the total over all iterations.
    for (auto _ : state) bytes += SaveStream::GetBytes({&entities.dimension}).size();
    state.SetBytesProcessed(static_cast<int64_t>(bytes));
}
BENCHMARK(Saving10000Entities);

void Loading10000Entities(benchmark::State& state) {
    Entities entities;
    entities.Add(10000);
    const std::string saved = SaveStream::GetBytes({&entities.dimension});
    // The loaded dimension is a temporary, so taking it down again is part of the measured time.
    for (auto _ : state) benchmark::DoNotOptimize(SaveStream::LoadFromBytes<Dimension>(saved));
    state.SetBytesProcessed(state.iterations() * static_cast<int64_t>(saved.size()));
}
BENCHMARK(Loading10000Entities);

void CopyingTheSameBytes(benchmark::State& state) {
    Entities entities;
    entities.Add(10000);
    const std::string saved = SaveStream::GetBytes({&entities.dimension});
    // The target has its full size before the loop starts, so the loop times the copying and no
    // allocation.
    std::string copy(saved.size(), ' ');
    for (auto _ : state) {
        std::memcpy(copy.data(), saved.data(), saved.size());
        // Makes the compiler assume that memory is read here, so that it does not treat the
        // repeated equal copies as needless.
        benchmark::ClobberMemory();
    }
    state.SetBytesProcessed(state.iterations() * static_cast<int64_t>(saved.size()));
}
BENCHMARK(CopyingTheSameBytes);

}  // namespace
}  // namespace dawn
