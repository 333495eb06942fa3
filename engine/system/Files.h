#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Files, whole. Bytes travel as std::string. What the system refuses is logged with its reason and answered as a value.
// Folders on the way to a file are made when it is written.
namespace dawn {

bool FileExists(const std::string& path);
// Gives nothing when there is no such file.
std::optional<std::string> ReadFile(const std::string& path);
// Reads a file that is needed here and there while the program lives. Gives "" when there is no such file.
std::string_view KeepFileOpen(const std::string& path);

// The file has either its old bytes or all of the new ones, whatever happens meanwhile.
[[nodiscard]] bool ReplaceFile(const std::string& path, std::string_view bytes);
// Replaces a file from another thread, which must not log. Gives what went wrong.
[[nodiscard]] std::string TryReplaceFile(const std::string& path, std::string_view bytes);
// After this call, a power cut can't bring back the file that was replaced.
void SettleFolderOf(const std::string& path);
[[nodiscard]] bool AppendLine(const std::string& path, std::string_view line);
// Gives true as well when there was none.
bool DeleteFile(const std::string& path);

// The paths of all files in the folder and everything below it, in order of name; only those with the ending, if any.
std::vector<std::string> ListFiles(const std::string& folder, std::string_view ending = {});

}  // namespace dawn
