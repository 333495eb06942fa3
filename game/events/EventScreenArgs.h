#pragma once

#include "engine/base/Enums.h"

// What features open the screens of events with.
namespace dawn {

#define EVENT_INFO_ANIMATIONS(X) X(None, 0) X(HighlightButtons, 1)
NAMED_ENUM(EventInfoScreenAnimation, int32_t, EVENT_INFO_ANIMATIONS)
struct EventInfoScreenArgs {
    int EventIndex = 0;
    EventInfoScreenAnimation Animation = EventInfoScreenAnimation::None;
};

#define PROGRESS_OPEN_PLACES(X) X(AfterStartGame, 0) X(GameView, 1)
NAMED_ENUM(ProgressPopupOpenPlace, int32_t, PROGRESS_OPEN_PLACES)
struct ProgressPopupData {
    int tabIndex = 0;  // 0 the table, 1 the milestones
    ProgressPopupOpenPlace openPlace = ProgressPopupOpenPlace::GameView;
};

}  // namespace dawn
