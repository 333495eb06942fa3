#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace dawn {

// A table that somebody exported as text: a line with the names of the columns, then a line for each row.
struct CsvTable {
    std::vector<std::string> columns;
    std::vector<std::vector<std::string>> rows;  // each with as many cells as there are columns

    // A separator between quotes belongs to its cell, which keeps the quotes. What a row has beyond the columns is left
    // out. Raises FormatError when there is no first line, or two columns have one name.
    static CsvTable Parse(std::string_view text, char separator);
    // Raises FileNotFound.
    static CsvTable FromFile(const std::string& path, char separator);
};

}  // namespace dawn
