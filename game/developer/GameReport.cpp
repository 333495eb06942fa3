#include "game/developer/GameReport.h"

#include <cmath>
#include <filesystem>

#include "engine/base/Log.h"
#include "engine/frame/Frame.h"
#include "engine/system/Device.h"
#include "engine/system/Files.h"
#include "engine/text/Format.h"
#include "framework/scenarios/ScenarioData.h"
#include "framework/session/IGameInstance.h"
#include "game/city/CenterController.h"
#include "game/modules/Production.h"

namespace dawn {

namespace {

constexpr const char* ActiveKey = "GameReportActive";
constexpr Currency Resources[] = {
    Currency::Water, Currency::Oil, Currency::CenterResource1, Currency::CenterResource2, Currency::CenterResource3,
    Currency::CenterResource4, Currency::CenterResource5, Currency::CenterResource6, Currency::CenterResource7,
    Currency::CenterResource8, Currency::CenterResource9, Currency::CenterResource10, Currency::CenterResource11,
    Currency::CenterResource12,
};

std::string Header() {
    std::string line = "Seconds Played;Session Number;Event;Context;";
    for (Currency resource : Resources) line += NameOf(resource) + ";";
    return line;
}

// What there is, what is made and what is used of it.
std::string Cell(Currency currency) {
    const auto* production = ProductionController::Current();
    const ProductionResource* resource = production ? production->TryGetResource(currency) : nullptr;
    if (!resource || !resource->IsUnlocked()) return "";
    return resource->Current().ToEFormat() + "/+" + resource->Production().ToEFormat() + "/–" + resource->Consumption().ToEFormat();
}

}  // namespace

GameReport& GameReport::Get() { return Frame::Get().Own<GameReport>(); }

void GameReport::SetActive(bool isOn) {
    Device::Get().settings.Set(ActiveKey, isOn ? 1 : 0);
    isActive = isOn;
    hasFailed = false;
    listening.Renew();
    if (!isOn) return;
    const ICenter* city = ICenter::Current();
    SetActiveFile(city ? city->EventId() : std::nullopt);
    Message::Receive<CenterPreLoadMessage>().Subscribe(listening, [this](const CenterPreLoadMessage& message) { SetActiveFile(message.eventId); });
    ServicesRegistry::Get<MessageService>()->OnMessagePublished().Subscribe(listening, [this](const AnyMessage& message) {
        struct ScenarioLine : IGameReportMessage {
            std::string ReportId() const override { return "scripted_scenario"; }
            std::string ReportContext() const override { return context; }
            std::string context;
        };
        if (const auto* line = message.As<IGameReportMessage>()) Write(*line);
        if (const auto* completed = message.As<ScenarioCompletedMessage>()) {
            ScenarioLine line;
            line.context = NameOf(completed->info.type);
            Write(line);
        }
    });
}

void GameReport::SetActiveFile(std::optional<EventID> event) {
    const std::string folder = Device::Get().dataFolder + "/Saves/";
    path = folder + (event ? "___GameReport_" + NameOf(*event) + ".csv" : "___GameReport.csv");
    std::error_code ignored;
    std::filesystem::create_directories(folder, ignored);
    if (ReadFile(path).value_or("").empty()) hasFailed = !AppendLine(path, Header());
}

// Whoever published it goes on, whatever becomes of the line. The file system complains once.
void GameReport::Write(const IGameReportMessage& message) {
    if (hasFailed || !message.ShouldBeInReport()) return;
    std::string line;
    if (const auto* account = ServicesRegistry::Get<IGameInstance>()) {
        const auto seconds = static_cast<int>(std::nearbyint(static_cast<float>(account->TotalTimePlayed().TotalSeconds())));
        line = Format("{0};{1};", seconds, account->SessionsCount());
    } else {
        line = ";;";
    }
    line += message.ReportId() + ";" + message.ReportContext() + ";";
    for (Currency resource : Resources) line += Cell(resource) + ";";
    hasFailed = !AppendLine(path, line);
}

}  // namespace dawn
