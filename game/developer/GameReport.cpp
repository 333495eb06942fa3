/*
 * Appends semicolon-separated lines to a file while the report is on. SetActive stores the choice,
 * picks the file and subscribes; the handlers turn messages into an id and a context, and Write
 * adds play time, session number and resource cells. The subscriptions share one lifetime, so
 * renewing it is what stops them. A failed append sets a flag that silences Write until the report
 * is switched on again or a header reaches an empty file.
 */
#include "game/developer/GameReport.h"

#include <algorithm>
#include <cmath>
#include <filesystem>

#include "engine/base/Log.h"
#include "engine/frame/Frame.h"
#include "engine/system/Device.h"
#include "engine/system/Files.h"
#include "engine/text/Format.h"
#include "framework/scenarios/ScenarioData.h"
#include "framework/session/IGameInstance.h"
#include "game/cards/CharacterCard.h"
#include "game/city/CenterController.h"
#include "game/modules/LivingModule.h"
#include "game/modules/ModuleMessages.h"
#include "game/modules/ModuleProperty.h"
#include "game/modules/Production.h"
#include "game/modules/WorkModule.h"
#include "game/quests/Quest.h"
#include "game/survivors/AgentsController.h"
#include "game/survivors/Hydration.h"

namespace dawn {

namespace {

constexpr const char* ActiveKey = "GameReportActive";
// The order here is the order of the columns. Header and Write both walk this array, and a file
// that already has content keeps its old header, so a change here puts new lines out of step with
// it.
constexpr Currency Resources[] = {
    Currency::Water,
    Currency::Oil,
    Currency::CenterResource1,
    Currency::CenterResource2,
    Currency::CenterResource3,
    Currency::CenterResource4,
    Currency::CenterResource5,
    Currency::CenterResource6,
    Currency::CenterResource7,
    Currency::CenterResource8,
    Currency::CenterResource9,
    Currency::CenterResource10,
    Currency::CenterResource11,
    Currency::CenterResource12,
};

// Four fixed columns, then one for each resource. Write must keep the same count, with a semicolon
// after the last one too.
std::string Header() {
    std::string line = "Seconds Played;Session Number;Event;Context;";
    for (Currency resource : Resources) line += NameOf(resource) + ";";
    return line;
}

// What there is, what is made and what is used of it.
std::string Cell(Currency currency) {
    const auto production = ProductionController::Current();
    const ProductionResource* resource = production ? production->TryGetResource(currency) : nullptr;
    // A missing or locked resource gives an empty cell. Write still adds its semicolon, so the
    // columns after it stay in place.
    if (!resource || !resource->IsUnlocked()) return "";
    // Stock, production and consumption in one cell, parted by slashes. The sign before
    // consumption is a long dash and not the ASCII minus, which matters to whoever splits the
    // cell.
    return resource->Current().ToEFormat() + "/+" + resource->Production().ToEFormat() + "/–" +
           resource->Consumption().ToEFormat();
}

}  // namespace

GameReport& GameReport::Get() { return Frame::Get().Own<GameReport>(); }

void GameReport::SetActive(bool isOn) {
    Device::Get().settings.Set(ActiveKey, isOn ? 1 : 0);
    isActive = isOn;
    hasFailed = false;
    // Ends the earlier subscriptions. Without it, switching on twice would write each line twice,
    // and switching off would leave the handlers running.
    listening.Renew();
    if (!isOn) return;
    const ICenter* city = ICenter::Current();
    // A city may be loaded already, and its message will not come again, so the file is chosen
    // now; the subscription below covers the cities loaded later.
    SetActiveFile(city ? city->EventId() : std::nullopt);
    Message::Receive<CenterPreLoadMessage>().Subscribe(
        listening, [this](const CenterPreLoadMessage& message) { SetActiveFile(message.eventId); });
    ServicesRegistry::Get<MessageService>()->OnMessagePublished().Subscribe(
        listening, [this](const AnyMessage& message) {
            // Messages that know how to report themselves arrive here. Those handled in Follow
            // need their text built by hand.
            const auto* line = message.As<IGameReportMessage>();
            if (line && line->ShouldBeInReport()) Write(line->ReportId(), line->ReportContext());
        });
    Follow();
}

void GameReport::Resume() {
    if (Device::Get().settings.Get(ActiveKey, 0) == 1) SetActive(true);
}

// Follows what happens in every city, again and again.
void GameReport::Follow() {
    Message::Receive<ScenarioCompletedMessage>().Subscribe(
        listening,
        [this](const ScenarioCompletedMessage& completed) { Write("scripted_scenario", NameOf(completed.info.type)); });
    Message::Receive<ModuleCreateOrUpgradeAnalyticMessage>().Subscribe(
        listening, [this](const ModuleCreateOrUpgradeAnalyticMessage& event) {
            // Only the start of a build or upgrade is written, not its end.
            if (!event.IsFinished) Write(event.Id(), event.module->Name() + (event.IsBuild ? "/build" : "/upgrade"));
        });
    Message::Receive<ModuleFacilityUpgradeAnalyticMessage>().Subscribe(
        listening, [this](const ModuleFacilityUpgradeAnalyticMessage& event) {
            std::string context = Format("{0}/{1}", event.module->Name(), event.module->Level().Get());
            // At most two properties are added. A module of level 3 with property levels 2, 5 and
            // 1 ends in "/3/2/5".
            for (size_t i = 0; i < std::min<size_t>(2, event.module->Properties().size()); ++i) {
                context += Format("/{0}", event.module->Properties()[i]->Level().Get());
            }
            Write(event.Id(), context);
        });
    Message::Receive<QuestCompletedAnalyticMessage>().Subscribe(
        listening, [this](const QuestCompletedAnalyticMessage& event) {
            // Only the moment when the reward can be claimed counts, and daily and weekly quests
            // are left out.
            if (event.State != QuestState::AwaitingForClaim || event.IsDailyQuest() || event.IsWeeklyQuest()) return;
            Write(event.Id(), Format("{0}/{1}/0", event.completedQuests, event.Quest->Info().Name()));
        });
    Message::Receive<WorkersCountChanged>().Subscribe(listening, [this](const WorkersCountChanged& changed) {
        Write("module_workers", Format("{0}/{1}", changed.module->Name(), changed.module->Workers().Count()));
    });
    Message::Receive<AgentHydratedMessage>().Subscribe(listening, [this](const AgentHydratedMessage& message) {
        const LivingModuleController* home = message.agent->Home();
        if (!home) return;
        const auto& occupants = home->Occupants().Items();
        // The place counts from 0, while the home is written from 1: index 0 and the first
        // occupant give "1/0". An agent not found among the occupants gets their number as its
        // place.
        const auto place = std::ranges::find(occupants, static_cast<IVirodaAgent*>(message.agent)) - occupants.begin();
        Write("worker_hydration", Format("{0}/{1}", home->Index() + 1, place));
    });
    Message::Receive<LevelUpMessage>().Subscribe(listening, [this](const LevelUpMessage& message) {
        Write("hero_level_up", Format("{0}/{1}", message.card->ID(), message.card->Level().Get()));
    });
    Message::Receive<VirodaSkillUsedAnalyticMessage>().Subscribe(
        listening, [this](const VirodaSkillUsedAnalyticMessage& event) {
            Write(event.Id(), Format("{0}/{1}", event.card, event.skillLevel));
        });
}

void GameReport::SetActiveFile(std::optional<EventID> event) {
    const std::string folder = Device::Get().dataFolder + "/Saves/";
    path = folder + (event ? "___GameReport_" + NameOf(*event) + ".csv" : "___GameReport.csv");
    // The error code keeps this call from throwing. A folder that could not be made shows itself
    // when the append fails.
    std::error_code ignored;
    std::filesystem::create_directories(folder, ignored);
    // A missing, unreadable or empty file gets the header. One with content is continued, so
    // several sessions can share it.
    if (ReadFile(path).value_or("").empty()) hasFailed = !AppendLine(path, Header());
}

// Whoever published it goes on, whatever becomes of the line. The file system complains once.
void GameReport::Write(const std::string& id, const std::string& context) {
    if (hasFailed) return;
    std::string line;
    if (const auto* account = ServicesRegistry::Get<IGameInstance>()) {
        const auto seconds =
            static_cast<int>(std::nearbyint(static_cast<float>(account->TotalTimePlayed().TotalSeconds())));
        line = Format("{0};{1};", seconds, account->SessionsCount());
    } else {
        // No game instance: two empty cells stand for seconds and session, and the event stays in
        // the third column.
        line = ";;";
    }
    line += id + ";" + context + ";";
    for (Currency resource : Resources) line += Cell(resource) + ";";
    // The first failure sets the flag, and later calls return at the top without touching the
    // disk.
    hasFailed = !AppendLine(path, line);
}

}  // namespace dawn
