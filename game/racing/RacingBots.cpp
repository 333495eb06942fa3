/*
 * Makes the points curve of a rival by playing through the race in advance. Generate draws the
 * moments at which each source pays, removes those that fall into offline stretches, adds up the
 * rest, and samples the sum at fixed steps. Time is in seconds while drawing and a share from 0 to
 * 1 in the curve. CurveFor uses the hand-drawn curve instead when no player is set.
 */
#include "game/racing/RacingBots.h"

namespace dawn {

void RacingBotCurve::ActivitySettings::Describe(Fields& fields) {
    // At least 1, because the loops in Generate move on by these intervals and would never end
    // with 0.
    FIELD(minInterval, AtLeast(1));
    FIELD(maxInterval, AtLeast(1));
}
void RacingBotCurve::Describe(Fields& fields) {
    FIELD(sampleIntervalInSeconds, AtLeast(1));
    FIELD(activities, AtLeast(1));
    FIELD(offlineChance, Between(0, 1));
    FIELDS(offlineTime, onlineTime);
}
void RacingEventBotTemplate::Describe(Fields& fields) { FIELDS(player, seed, curve); }

static CurveKey Step(float time, float value) { return {.time = time, .value = value, .step = true}; }

Curve RacingBotCurve::Generate(int totalTimeInSeconds, const std::vector<std::shared_ptr<IPointsSource>>& sources,
                               Random& random) const {
    struct ActivityEvent {
        float time;
        int points;
    };
    const auto total = static_cast<float>(totalTimeInSeconds);
    std::vector<ActivityEvent> events;
    // Activity i belongs to source i; what is left over in the longer list is ignored.
    for (size_t i = 0; i < std::min(activities.size(), sources.size()); ++i) {
        for (int t = activities[i].Draw(random); t <= totalTimeInSeconds; t += activities[i].Draw(random)) {
            events.push_back({static_cast<float>(t) / total, sources[i]->Amount()});
        }
    }
    // The events were added source by source, but the sum below needs them in order of time. A
    // stable sort keeps equal times in a fixed order, so a seed gives the same curve again.
    std::ranges::stable_sort(events, {}, &ActivityEvent::time);

    for (int p = 0; p < totalTimeInSeconds;) {
        const bool isOffline = random.Fraction() < offlineChance;
        const int length = (isOffline ? offlineTime : onlineTime).Draw(random);
        if (isOffline) {
            // With 100 seconds in all, a stretch of 30 from second 20 removes events from 0.2 up
            // to, but not including, 0.5.
            std::erase_if(events, [&](const ActivityEvent& event) {
                return event.time >= static_cast<float>(p) / total &&
                       event.time < static_cast<float>(p + length) / total;
            });
        }
        p += length;
    }

    Curve raw, baked;
    float sum = 0, before = 0;
    for (const ActivityEvent& event : events) {
        sum += static_cast<float>(event.points);
        raw.Add(Step(event.time, sum));
    }
    raw.Add(Step(0, 0));
    raw.Add(Step(1, sum));
    // Points show at the next sample: with steps of 15 seconds, those earned at second 16 appear
    // at 30. Samples without a change add no key.
    for (int t = 0; t < totalTimeInSeconds;) {
        t += sampleIntervalInSeconds;
        const float now = raw.At(static_cast<float>(t) / total);
        if (now == before) continue;
        baked.Add(Step(static_cast<float>(t) / total, now));
        before = now;
    }
    baked.Add(Step(0, 0));
    baked.Add(Step(1, sum));
    return baked;
}

Curve RacingEventBotTemplate::CurveFor(int totalTimeInSeconds,
                                       const std::vector<std::shared_ptr<IPointsSource>>& sources) const {
    if (!player) return curve;
    // A new generator for each call, so the same seed, length and sources repeat the curve. A
    // loaded race relies on this, as only the index of the curve is saved.
    Random random(seed);
    return player->Generate(totalTimeInSeconds, sources, random);
}

}  // namespace dawn
