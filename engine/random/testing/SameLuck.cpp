#include <gtest/gtest.h>

#include "engine/random/Random.h"

// A part of all test programs: each test has the same luck each time. GTEST_RANDOM_SEED=2 ./test game/merge tries
// another.
namespace dawn {
namespace {

struct SameLuck : testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override {
        Random::SetSeed(static_cast<uint64_t>(GTEST_FLAG_GET(random_seed)));
    }
};
const bool isListening = [] {
    testing::UnitTest::GetInstance()->listeners().Append(new SameLuck);
    return true;
}();

}  // namespace
}  // namespace dawn
