/*
 * Sends each line to the terminal, if its level is at most `shown`, and to the reader whatever its
 * level.
 */
#include "engine/base/Log.h"

#include <cstdio>

#include "engine/base/Errors.h"

namespace dawn {

namespace {
LogReader reader;
LogLevel shown = LogLevel::Message;
}  // namespace

void Log(LogLevel level, std::string_view text) {
    if (level <= shown) {
        const char* mark = level == LogLevel::Error ? "error: " : level == LogLevel::Warning ? "warning: " : "";
        std::fprintf(stderr, "%s%.*s\n", mark, static_cast<int>(text.size()), text.data());
    }
    if (reader) {
        // The copy keeps the function alive if it calls SetLogReader while it runs.
        LogReader current = reader;
        current(level, std::string(text));
    }
}

void LogCurrentException(std::string_view where) {
    try {
        // Rethrows to find the type, so this must be called from within a catch block: without a
        // current exception, `throw` ends the program.
        throw;
    } catch (const Cancelled&) {
    } catch (const std::exception& error) {
        LogError(std::string(where) + ": " + error.what());
    } catch (...) {
        LogError(std::string(where) + ": unknown error");
    }
}

LogReader SetLogReader(LogReader next) {
    std::swap(reader, next);
    return next;
}

void SetLogLevel(LogLevel level) { shown = level; }

}  // namespace dawn
