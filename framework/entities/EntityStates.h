#pragma once

#include <vector>

#include "framework/core/SequenceSSM.h"
#include "framework/entities/Dimension.h"

// Steps of start-up, loading and unloading. Without a dimension they work in the one that is current when they run.
namespace dawn {

class SetCurrentDimension : public InstantState {
public:
    explicit SetCurrentDimension(DimensionName name) : name(name) {}
    void Enter(IStackStateMachine& machine) override;

private:
    DimensionName name;
};

// Brings the first entity of the type to life, and makes one where there is none.
class InitOrCreate : public AsyncState {
public:
    explicit InitOrCreate(TypeAlias type, Dimension* dimension = nullptr) : type(type), dimension(dimension) {}
    // What cannot be initialised is taken for a damaged save.
    ProjectErrors CodeOfRaised() const override { return ProjectErrors::SaveDeserializationException; }

protected:
    Task<> Run(IStackStateMachine& machine) override;

private:
    TypeAlias type;
    Handle<Dimension> dimension;
};

// Brings all entities of the types to life, at the same time. A strict one fails when a type has none, or one of them
// an unusable blueprint; others go on without those.
class InitMainControllersForEntityTypes : public AsyncState {
public:
    InitMainControllersForEntityTypes(bool strict, std::vector<TypeAlias> types, Dimension* dimension = nullptr)
        : strict(strict), types(std::move(types)), dimension(dimension) {}
    ProjectErrors CodeOfRaised() const override { return ProjectErrors::SaveDeserializationException; }

protected:
    Task<> Run(IStackStateMachine& machine) override;

private:
    bool strict;
    std::vector<TypeAlias> types;
    Handle<Dimension> dimension;
};

// Makes one entity from each blueprint, without controllers.
class CreateEntitiesWithEntityBuildersState : public InstantState {
public:
    explicit CreateEntitiesWithEntityBuildersState(std::vector<int> ids) : entityBuildersIds(std::move(ids)) {}
    void Enter(IStackStateMachine& machine) override;

private:
    std::vector<int> entityBuildersIds;
};

class DisableMainControllersForEntityTypes : public InstantState {
public:
    DisableMainControllersForEntityTypes(Dimension* dimension, bool destroyEntities, std::vector<TypeAlias> types)
        : dimension(dimension), destroyEntities(destroyEntities), types(std::move(types)) {}
    void Enter(IStackStateMachine& machine) override;

private:
    Handle<Dimension> dimension;
    bool destroyEntities;
    std::vector<TypeAlias> types;
};

class DisableAllControllersInDimension : public InstantState {
public:
    explicit DisableAllControllersInDimension(DimensionName name) : name(name) {}
    void Enter(IStackStateMachine& machine) override;

private:
    DimensionName name;
};

}  // namespace dawn
