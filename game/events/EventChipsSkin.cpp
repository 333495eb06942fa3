/*
 * Gives chips the icon, name and description that fit the player's present event, and falls back
 * to the plain skin. OfEvent is asked anew on each call, so the look follows the player without
 * any state kept here.
 */
#include "game/events/EventChipsSkin.h"

#include "framework/ui/UiManager.h"
#include "game/events/BaseEventController.h"

namespace dawn {

// None where they are plain chips.
static const ResourceSkin* OfEvent() {
    if (const auto* here = BaseEventController::Current()) return here->Settings().chipsResource.Get();
    const auto* mode = EventsMode::Get();
    // Reached outside the cities of events: the first event by index that has its own chips and a
    // showing screen decides. Without a mode the loop never runs.
    for (size_t i = 0; mode && i < mode->Events().size(); ++i) {
        const auto* event = BaseEventController::At(static_cast<int>(i));
        if (event && event->Settings().chipsResource && UiManager::Get().IsShowing(event->EventScreen())) return event->Settings().chipsResource.Get();
    }
    return nullptr;
}

SpriteSource EventChipsSkin::Icon() const {
    const ResourceSkin* own = OfEvent();
    return own ? own->Icon() : ResourceSkin::Icon();
}
std::string EventChipsSkin::Name() const {
    const ResourceSkin* own = OfEvent();
    return own ? own->Name() : ResourceSkin::Name();
}
std::string EventChipsSkin::Description(const TokenList& tokens) const {
    const ResourceSkin* own = OfEvent();
    return own ? own->Description(tokens) : ResourceSkin::Description(tokens);
}

}  // namespace dawn
