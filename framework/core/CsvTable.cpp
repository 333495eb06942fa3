/*
 * Cuts exported text into lines, and the lines into cells. Parse reads the column names first,
 * because their number sets the width of each row after them. TakeLine shortens the text it is
 * given, and that is what brings the loop over the rows to its end.
 */
#include "framework/core/CsvTable.h"

#include <algorithm>

#include "engine/base/Errors.h"
#include "engine/system/Files.h"

namespace dawn {

namespace {

std::string_view TakeLine(std::string_view& text) {
    const size_t end = text.find('\n');
    std::string_view line = text.substr(0, end);
    // Without a line break `end` is npos, and npos + 1 wraps to 0: the text would never shrink,
    // and Parse would not end.
    text.remove_prefix(end == text.npos ? text.size() : end + 1);
    if (line.ends_with('\r')) line.remove_suffix(1);
    return line;
}

// A separator lies between quotes when an odd number of them follows.
std::vector<std::string> Split(std::string_view line, char separator, bool heedQuotes) {
    std::vector<std::string> cells(1);
    // In a;"b;c";d two quotes follow the first separator, one the second and none the third, so
    // only the second stays in its cell.
    auto quotesLeft = heedQuotes ? std::count(line.begin(), line.end(), '"') : 0;
    for (char c : line) {
        if (heedQuotes && c == '"') --quotesLeft;
        if (c == separator && quotesLeft % 2 == 0) cells.emplace_back();
        else cells.back() += c;
    }
    return cells;
}

}  // namespace

CsvTable CsvTable::Parse(std::string_view text, char separator) {
    if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
    if (text.empty()) throw FormatError("a table needs a line with the names of its columns");
    CsvTable table;
    // Quotes are not heeded among the names: each separator starts a new column.
    for (std::string& column : Split(TakeLine(text), separator, false)) {
        if (std::find(table.columns.begin(), table.columns.end(), column) != table.columns.end()) {
            throw FormatError("two columns are called \"" + column + "\"");
        }
        table.columns.push_back(std::move(column));
    }
    while (!text.empty()) {
        table.rows.push_back(Split(TakeLine(text), separator, true));
        // A short or blank line is filled up with empty cells.
        table.rows.back().resize(table.columns.size());
    }
    return table;
}

CsvTable CsvTable::FromFile(const std::string& path, char separator) {
    auto text = ReadFile(path);
    if (!text) throw FileNotFound("there is no " + path);
    return Parse(*text, separator);
}

}  // namespace dawn
