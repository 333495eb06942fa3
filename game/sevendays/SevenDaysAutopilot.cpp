/*
 * Lets the autopilot play the seven days event. Each Perform does one thing at most: it takes a
 * free pack, else opens a box, else goes on with a quest. A later step is tried only if those
 * before it found nothing, and the result is false if none did or no event runs.
 */
#include "framework/autopilot/AutopilotPlayer.h"
#include "game/quests/QuestAutopilot.h"
#include "game/sevendays/Event7D.h"

namespace dawn {

// Takes what the days up to today have for free, and does what they ask for.
struct PlaySevenDaysState : IAutopilotState {
    AutopilotActionResult Perform() override {
        auto* event = Event7DService::Get();
        return {event && event->IsEventRunning() && (TakePack(*event) || OpenBox(*event) || GoOn(*event))};
    }

private:
    static bool TakePack(Event7DService& event) {
        for (int day = 0; day <= event.GetEventDayIndex(); ++day) {
            for (const auto& pack : event.PacksConfig()[static_cast<size_t>(day)]->packs) {
                // Without the count the first free pack would be picked again each time, and boxes
                // and quests would never get their turn.
                if (!dynamic_cast<FreePrice*>(pack->price.get()) || event.Packs().PurchasedCount(*pack) > 0) continue;
                event.Packs().ProcessPurchase(*pack);
                return true;
            }
        }
        return false;
    }
    static bool OpenBox(Event7DService& event) {
        for (const auto& box : event.Milestones()->Rewards()) {
            if (!box->CanClaim()) continue;
            box->Claim();
            return true;
        }
        return false;
    }
    static bool GoOn(Event7DService& event) {
        for (int day = 0; day <= event.GetEventDayIndex(); ++day) {
            // The copy shares ownership of the quests, so they outlive a change of the day's list
            // while one is worked on.
            for (const auto& [quest, rewards] : std::vector(event.Quests().OfDay(day))) {
                if (GoOnWith(*quest)) return true;
            }
        }
        return false;
    }
};
struct PlaySevenDays : SimpleActionConfig<PlaySevenDaysState> {};

void RegisterSevenDaysAutopilot(Types& types) { types.Add<PlaySevenDays>(); }

}  // namespace dawn
