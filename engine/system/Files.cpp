#include "engine/system/Files.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <cstring>
#include <filesystem>

#include "engine/base/Log.h"
#include "engine/text/Format.h"

namespace dawn {

namespace {

std::string WhyRefused(std::string_view what, const std::string& path) {
    return Format("can't {0} {1}: {2}", what, path, std::strerror(errno));
}
bool Refused(std::string_view what, const std::string& path) {
    LogError(WhyRefused(what, path));
    return false;
}

// Where a file is replaced, the disk has the new one before this says yes.
bool Write(const std::string& path, int flags, std::string_view bytes) {
    std::error_code ignored;  // opening the file tells
    std::filesystem::create_directories(std::filesystem::path(path).parent_path(), ignored);
    int file = open(path.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC | flags, 0644);
    if (file < 0) return false;
    while (!bytes.empty()) {
        ssize_t written = write(file, bytes.data(), bytes.size());
        if (written < 0 && errno == EINTR) continue;
        if (written <= 0) break;
        bytes.remove_prefix(static_cast<size_t>(written));
    }
    bool done = bytes.empty() && (flags != O_TRUNC || fsync(file) == 0);
    int reason = errno;
    close(file);
    errno = reason;
    return done;
}

// Games that were ended while they wrote that file have left "path.123.new". One that is young may still be written,
// also on another machine: its age is taken by the clock of the folder, which has just dated the file itself.
void RemoveLeftovers(const std::filesystem::path& path) {
    namespace fs = std::filesystem;
    std::error_code error, ignored;
    const auto now = fs::last_write_time(path, error);
    if (error) return;
    const std::string stem = path.filename().string() + ".";
    fs::directory_iterator walk(path.has_parent_path() ? path.parent_path() : ".", error), end;
    for (; !error && walk != end; walk.increment(error)) {
        const std::string name = walk->path().filename().string();
        const size_t ending = name.find_first_not_of("0123456789", stem.size());
        if (!name.starts_with(stem) || ending == name.npos || name.substr(ending) != ".new") continue;
        const auto written = walk->last_write_time(ignored);
        if (!ignored && std::chrono::abs(now - written) > std::chrono::minutes(1)) fs::remove(walk->path(), ignored);
    }
}

}  // namespace

bool FileExists(const std::string& path) {
    std::error_code ignored;
    return std::filesystem::is_regular_file(path, ignored);
}

std::optional<std::string> ReadFile(const std::string& path) {
    if (!FileExists(path)) return std::nullopt;
    std::string bytes;
    std::FILE* file = std::fopen(path.c_str(), "rb");
    bool failed = !file;
    if (file) {
        char part[16384];
        while (size_t count = std::fread(part, 1, sizeof part, file)) bytes.append(part, count);
        failed = std::ferror(file);
        std::fclose(file);
    }
    if (failed) {
        Refused("read", path);
        return std::nullopt;
    }
    return bytes;
}

std::string_view KeepFileOpen(const std::string& path) {
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) return {};
    const off_t size = lseek(file, 0, SEEK_END);
    void* bytes = size > 0 ? mmap(nullptr, static_cast<size_t>(size), PROT_READ, MAP_PRIVATE, file, 0) : MAP_FAILED;
    close(file);
    if (bytes == MAP_FAILED) return {};
    return {static_cast<const char*>(bytes), static_cast<size_t>(size)};
}

bool ReplaceFile(const std::string& path, std::string_view bytes) {
    const std::string error = TryReplaceFile(path, bytes);
    if (!error.empty()) LogError(error);
    return error.empty();
}

std::string TryReplaceFile(const std::string& path, std::string_view bytes) {
    // Two games may share a folder, and write the same file at the same time.
    const std::string fresh = Format("{0}.{1}.new", path, getpid());
    if (Write(fresh, O_TRUNC, bytes) && rename(fresh.c_str(), path.c_str()) == 0) {
        RemoveLeftovers(path);
        return "";
    }
    std::string error = WhyRefused("write", path);
    unlink(fresh.c_str());
    return error;
}

void SettleFolderOf(const std::string& path) {
    const int folder = open(std::filesystem::path(path).parent_path().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (folder < 0) return;
    fsync(folder);
    close(folder);
}

bool AppendLine(const std::string& path, std::string_view line) {
    return Write(path, O_APPEND, std::string(line) + "\n") || Refused("write", path);
}

bool DeleteFile(const std::string& path) {
    return unlink(path.c_str()) == 0 || errno == ENOENT || Refused("delete", path);
}

std::vector<std::string> ListFiles(const std::string& folder, std::string_view ending) {
    std::vector<std::string> paths;
    std::error_code error;
    auto options = std::filesystem::directory_options::skip_permission_denied;
    std::filesystem::recursive_directory_iterator walk(folder, options, error), end;
    for (; !error && walk != end; walk.increment(error)) {
        std::string path = walk->path().string();
        std::error_code ignored;
        if (path.ends_with(ending) && walk->is_regular_file(ignored)) paths.push_back(std::move(path));
    }
    std::ranges::sort(paths);
    return paths;
}

}  // namespace dawn
