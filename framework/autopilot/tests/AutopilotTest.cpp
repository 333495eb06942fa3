#include <gtest/gtest.h>

#include "engine/frame/Frame.h"
#include "framework/autopilot/AutopilotPlayer.h"

namespace dawn {
namespace {

// Notes when it is asked, and acts the first `energy` times.
struct NotingState : IAutopilotState {
    NotingState(std::string& notes, char name, int energy) : notes(notes), name(name), energy(energy) {}
    void Init() override { notes += '<'; }
    AutopilotActionResult Perform() override {
        notes += name;
        return {energy-- > 0};
    }
    void Stop() override { notes += '>'; }
    std::string& notes;
    const char name;
    int energy;
};

struct Config : IAutopilotConfig {
    const std::string& Name() const override { return name; }
    float TimeScale() const override { return 10; }
    float TickTime() const override { return 2; }
    std::vector<std::shared_ptr<IAutopilotState>> CreateStates() const override { return states; }
    std::string name = "Test";
    std::vector<std::shared_ptr<IAutopilotState>> states;
};

struct Player : AutopilotPlayer {
    using AutopilotPlayer::AutopilotPlayer;
    void Start() override { StartProcessing(); }
    void Stop() override { StopProcessing(); }
    void SetTimeScale(float value) override { scale = value; }
    float scale = 0;
};

TEST(AutopilotTest, TheFirstWhoCanActsAndSomeAreAskedOnlyNowAndThen) {
    Frame frame;
    std::string notes;
    Config config;
    config.states = {
        std::make_shared<NotingState>(notes, 'a', 1),
        std::make_shared<CounterAutopilotStateDecorator>(std::make_shared<NotingState>(notes, 'b', 9), 3),
        std::make_shared<NotingState>(notes, 'c', 9),
    };
    Player player(config);
    player.Start();
    EXPECT_EQ(player.scale, 10);
    for (int tick = 0; tick < 5; ++tick) frame.Run(0.2);
    EXPECT_EQ(notes,
              "<<<"
              "a"
              "ac"
              "ac"
              "ab"
              "ac");
    notes.clear();
    player.Stop();
    frame.Run(1);
    EXPECT_EQ(notes, ">>>");
    EXPECT_EQ(player.scale, 1);
}

}  // namespace
}  // namespace dawn
