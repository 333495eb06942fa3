#pragma once

#include "engine/base/Object.h"
#include "engine/text/Format.h"
#include "game/analytics/AnalyticsMessages.h"
#include "game/analytics/ReportMessages.h"

namespace dawn {

class CenterController;

// What the screen of the chase is shown with.
struct RoadChaseScreenContext {
    Handle<CenterController> targetCenter;  // whose road it is; none for that of the loaded city
    bool isImmortal = false, canExitManually = true;
};

// The index and the time are both -1 where nobody played.
struct RoadChaseFinishedMessage : AnalyticsEvent, IGameReportMessage {
    RoadChaseFinishedMessage(int index, float playtime)
        : AnalyticsEvent("chase_game_finish", {{"index", index}, {"playtime", playtime}}),
          index(index),
          playtime(playtime) {}
    std::string ReportId() const override { return Id(); }
    std::string ReportContext() const override { return Format("{0}/{1}", index, playtime); }
    const int index;
    const float playtime;  // in seconds
};

}  // namespace dawn
