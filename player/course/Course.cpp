#include "player/course/Course.h"

#include <cstdio>

#include "engine/text/Format.h"
#include "game/modes/VirodaMode.h"
#include "game/modules/Module.h"
#include "game/modules/ModuleProperty.h"
#include "game/quests/QuestsController.h"
#include "game/resources/CurrencyProviders.h"
#include "game/survivors/AgentsController.h"
#include "player/course/Visitor.h"

namespace dawn {

namespace {

// How long the player plays, and then stays away. The last session has no end.
struct Session {
    double seconds, away;
};
constexpr Session Sessions[] = {{75 * Minute, 11 * Hour}, {1e9, 0}};
// He may be at an event when the truck is ready. The second city belongs to the first hour.
constexpr double Longest = 6 * Hour, LongestWay = 5 * Minute, Shortest = Hour;

constexpr Currency Resources[] = {Currency::CenterResource1,
                                  Currency::CenterResource2,
                                  Currency::Water,
                                  Currency::CenterFood,
                                  Currency::Oil,
                                  Currency::Gems};

std::string Clock(double seconds) {
    const int minutes = static_cast<int>(seconds / Minute + 1e-6);
    return Format("{0}:{1:00}", minutes / 60, minutes % 60);
}

class Course {
public:
    Course(const std::string& dataFolder, std::optional<uint64_t> seed) : player(dataFolder, seed) {}

    bool Play() {
        std::puts(
            "played quests bought idle people  scrap planks  water   food    oil   gems  modules (level.equipment) at "
            "quests");
        for (const Session& session : Sessions) {
            player.Visit(session.seconds, [this] { return Watch(); });
            if (end != End::None) break;
            Tell(Format("leaves for {0}", Clock(session.away)));
            player.StayAway(session.away);
        }
        std::printf("Nothing was new for %s from %s on, and never for longer.\n", Clock(longestGap).c_str(),
                    Clock(gapFrom).c_str());
        if (player.LoggedErrors() > 0) std::printf("The game logged %d errors.\n", player.LoggedErrors());
        return end == End::Arrived && player.LoggedErrors() == 0;
    }

private:
    enum class End { None, Leaving, Arrived, Stuck };

    bool Watch() {
        TellNews();
        if (end == End::None && VirodaMode::Get()->LastUnlockedCenterNumber() > 1) {
            Tell("has done everything");
            end = End::Leaving;
            left = player.Played();
        }
        if (end == End::Leaving) {
            const bool isThere = ICenter::Current() && ICenter::Current()->Number() == 2;
            if (!isThere && player.Played() < left + LongestWay) return true;
            end = isThere ? End::Arrived : End::Stuck;
            Tell(end == End::Arrived ? "has arrived in the second city" : "has not arrived in the second city");
        }
        if (end != End::None) return end == End::Arrived && player.Played() < Shortest;
        CountPurchases();
        if (player.Played() >= nextRow) PrintRow();
        if (player.Played() <= Longest) return true;
        Tell("is stuck");
        end = End::Stuck;
        return false;
    }

    void CountPurchases() {
        const int levels = SumOfLevels();
        if (levels != lastLevels) lastBought = player.Played();
        longestIdle = std::max(longestIdle, player.Played() - lastBought);
        bought += std::max(0, levels - std::exchange(lastLevels, levels));
    }

    void PrintRow() {
        nextRow += 10 * Minute;
        const QuestSystem& quests = QuestsController::Current()->Quests();
        std::printf("%6s %3d/%-2d %6d %4s %6d", Clock(player.Played()).c_str(), quests.Completed(), quests.Total(),
                    std::exchange(bought, 0), Clock(std::exchange(longestIdle, 0) * 60).c_str(),
                    AgentsController::Current()->Count());
        for (const Currency resource : Resources) std::printf(" %6s", Data(resource)->DisplayedValue().c_str());
        std::printf(" ");
        for (const ModuleController* module : ICenter::Current()->Modules()) {
            if (!module->IsBuilt()) continue;
            std::printf(" %s %d", module->Name().c_str(), module->Level().Get());
            for (const auto& property : module->Properties()) std::printf(".%d", property->Level().Get());
        }
        std::printf(" at");
        Quests shown;
        for (int slot = 0; slot < QuestSystem::MaxActiveQuests; ++slot) {
            const auto quest = quests.GetMostPriorityQuest(slot, shown);
            if (!quest) continue;
            std::printf(" %s", quest->Info().Name().c_str());
            shown.push_back(quest);
        }
        std::puts("");
        std::fflush(stdout);
    }

    void TellNews() {
        std::string all;
        for (const auto& [time, what] : player.WhatWasNew().Take()) all += (all.empty() ? "" : ", ") + what;
        if (all.empty()) return;
        std::printf("%6s   new: %s\n", Clock(player.Played()).c_str(), all.c_str());
        if (player.Played() - lastNews > longestGap) longestGap = player.Played() - lastNews, gapFrom = lastNews;
        lastNews = player.Played();
    }

    void Tell(const std::string& what) const {
        std::printf("%6s the player %s\n", Clock(player.Played()).c_str(), what.c_str());
    }

    Visitor player;
    End end = End::None;
    double left = 0, nextRow = 10 * Minute;
    double lastBought = 0, longestIdle = 0;
    double lastNews = 0, longestGap = 0, gapFrom = 0;
    int lastLevels = 0, bought = 0;
};

}  // namespace

bool PlayCourse(const std::string& dataFolder, std::optional<uint64_t> seed) { return Course(dataFolder, seed).Play(); }

}  // namespace dawn
