#pragma once

#include <string>

namespace dawn {

// A message that is also a line of the game report, by which developers study a session.
class IGameReportMessage {
public:
    virtual ~IGameReportMessage() = default;
    virtual std::string ReportId() const = 0;
    virtual std::string ReportContext() const = 0;
    virtual bool ShouldBeInReport() const { return true; }
};

}  // namespace dawn
