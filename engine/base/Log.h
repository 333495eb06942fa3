#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace dawn {

enum class LogLevel { Error = 0, Warning = 2, Message = 3 };

void Log(LogLevel level, std::string_view text);
inline void LogError(std::string_view text) { Log(LogLevel::Error, text); }
inline void LogWarning(std::string_view text) { Log(LogLevel::Warning, text); }
inline void LogMessage(std::string_view text) { Log(LogLevel::Message, text); }

// Logs the exception being handled, after a word on where it came up. Cancellation is not an error and stays silent.
void LogCurrentException(std::string_view where);

// Runs a callback that must not stop its caller: what it raises is logged.
template <class Callback>
void Guarded(std::string_view where, Callback&& callback) {
    try {
        callback();
    } catch (...) {
        LogCurrentException(where);
    }
}

// The reader gets every line of the log. It replaces the one before, which is returned so that it can be restored.
using LogReader = std::function<void(LogLevel, const std::string&)>;
LogReader SetLogReader(LogReader reader);

// Writes everything up to this level to the terminal.
void SetLogLevel(LogLevel level);

}  // namespace dawn
