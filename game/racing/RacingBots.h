#pragma once

#include "engine/content/Asset.h"
#include "engine/motion/Curve.h"
#include "engine/random/Random.h"
#include "game/racing/PointsSources.h"

// How rivals get ahead: each follows a curve, from the start of the race (0) to its end (1).
namespace dawn {

// Makes the curve of a rival from how somebody plays.
class RacingBotCurve : public Asset {
public:
    struct ActivitySettings {
        int minInterval = 1, maxInterval = 1;  // seconds; the end is left out
        int Draw(Random& random) const {
            return maxInterval > minInterval ? random.Int(minInterval, maxInterval) : minInterval;
        }
        void Describe(Fields& fields);
    };
    int sampleIntervalInSeconds = 15;
    std::vector<ActivitySettings> activities;  // how often he does what earns points, for each source
    float offlineChance = 0;                   // how likely he is away in a part of the race
    ActivitySettings offlineTime, onlineTime;

    Curve Generate(int totalTimeInSeconds, const std::vector<std::shared_ptr<IPointsSource>>& sources,
                   Random& random) const;
    void Describe(Fields& fields) override;
};

// One rival of a race: a curve drawn by hand, or one that always comes out the same.
struct RacingEventBotTemplate {
    Curve curve;
    Handle<const RacingBotCurve> player;
    int seed = 1;

    Curve CurveFor(int totalTimeInSeconds, const std::vector<std::shared_ptr<IPointsSource>>& sources) const;
    void Describe(Fields& fields);
};

}  // namespace dawn
