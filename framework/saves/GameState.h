#pragma once

#include <memory>
#include <vector>

#include "framework/core/SequenceSSM.h"
#include "framework/entities/Dimension.h"

namespace dawn {

// The game that is saved: the player's dimension, and one for each city and each timed event that was ever entered.
class GameState final : public Object, public IBinarySerializable {
public:
    // The running one. None before the first has begun.
    static GameState* Get();
    // Puts a game in the place of the one before.
    static void Run(std::shared_ptr<GameState> state);

    // Makes the dimension when it is first asked for.
    Dimension& GetDimension(DimensionName name);
    Dimension* GetExistingDimension(DimensionName name) const;
    const std::vector<std::shared_ptr<Dimension>>& Dimensions() const { return dimensions; }
    // Never saved.
    Dimension& Temp() { return temp; }

    void Save(SaveStream& s) override { s.ObjectList(dimensions); }

private:
    std::vector<std::shared_ptr<Dimension>> dimensions;
    Dimension temp{DimensionName::GameTemp};
};

// What the program keeps whatever becomes of the game.
class ApplicationState final : public Object, public IBinarySerializable {
public:
    static ApplicationState* Get();
    // Reads it from its file, or makes a new one where there is none that can be read.
    static void Load();
    static void SaveToFile();

    Dimension& Application() { return *application; }
    Dimension& Temp() { return temp; }

    void Save(SaveStream& s) override { s.Object(application); }

private:
    std::shared_ptr<Dimension> application = std::make_shared<Dimension>(DimensionName::Application);
    Dimension temp{DimensionName::AppTemp};
};

// A step of start-up that says where the dimensions are.
StackState ConfigureDimensions();

}  // namespace dawn
