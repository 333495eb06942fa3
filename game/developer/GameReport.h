#pragma once

#include "framework/core/MessageService.h"
#include "game/analytics/ReportMessages.h"
#include "game/resources/EventID.h"

namespace dawn {

// One line for each thing that happens in the game, with what the city has at that moment: for a spreadsheet. It lies
// beside the saves, and each event has one of its own.
class GameReport {
public:
    static GameReport& Get();  // of the running game

    void SetActive(bool isOn);
    // Goes on writing if it did so when the program ended.
    void Resume();
    bool IsActive() const { return isActive; }
    const std::string& Path() const { return path; }

private:
    void SetActiveFile(std::optional<EventID> event);
    void Follow();
    void Write(const std::string& id, const std::string& context);

    bool isActive = false, hasFailed = false;
    std::string path;
    Lifetime listening;
};

}  // namespace dawn
