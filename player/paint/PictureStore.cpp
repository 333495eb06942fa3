/*
 * Keeps finished pictures as files in a folder of this build, one for each key. Use has to come
 * first: until it has made the folder, nothing is read or written. A file is a sum, then the
 * corners and scale, then four bitmaps, so Write and Read must go through the parts in the same
 * order. Whatever is cut short or altered fails the sum or a length check, and Read then says
 * false, so that Kept draws the picture again.
 */
#include "player/paint/PictureStore.h"

#include <cstring>
#include <filesystem>
#include <fstream>
#include <optional>
#include <vector>

#include "engine/system/Files.h"
#include "engine/workers/Workers.h"

namespace dawn {

namespace {

// Only looked at in Use, so one run may still write more than this; the next start then empties
// the folder.
constexpr uintmax_t MostBytesStored = 300u << 20;
// Later on it is no more what the next start shows first.
constexpr std::chrono::seconds Worthwhile{30};

// The steps of FNV-1a, but with eight bytes at a time as long as they last, then byte by byte: 20
// bytes make two words and four single steps. Files written with one way of summing can't be read
// with another.
uint64_t SumOf(std::string_view bytes) {
    uint64_t sum = 0xCBF29CE484222325, word = 0;
    size_t i = 0;
    for (; i + sizeof word <= bytes.size(); i += sizeof word) {
        std::memcpy(&word, bytes.data() + i, sizeof word);
        sum = (sum ^ word) * 0x100000001B3;
    }
    for (; i < bytes.size(); ++i) sum = (sum ^ static_cast<uint8_t>(bytes[i])) * 0x100000001B3;
    return sum;
}

// Copies the value's bytes as they lie in memory, so it is only for plain values without pointers.
template <class T>
void Add(std::string& bytes, const T& value) {
    bytes.append(reinterpret_cast<const char*>(&value), sizeof value);
}

// The counterpart of Add: cuts the value off the front. When too little is left, it changes
// neither the bytes nor the value.
template <class T>
bool Take(std::string_view& bytes, T& value) {
    if (bytes.size() < sizeof value) return false;
    std::memcpy(&value, bytes.data(), sizeof value);
    bytes.remove_prefix(sizeof value);
    return true;
}

// Most of a picture around a thing is clear: each row has only what lies between its clear ends.
void AddBitmap(std::string& bytes, const Bitmap& picture) {
    Add(bytes, picture.width);
    Add(bytes, picture.height);
    for (int y = 0; y < picture.height; ++y) {
        const uint32_t* row = picture.Row(y);
        // With a width of 10 and colour only in columns 3 to 6, from is 3 and to is 7: 16 bytes of
        // pixels instead of 40. In a row that is all clear both end at 0, and only the two numbers
        // are stored.
        int from = 0, to = picture.width;
        while (to > 0 && row[to - 1] == 0) --to;
        while (from < to && row[from] == 0) ++from;
        Add(bytes, from);
        Add(bytes, to);
        bytes.append(reinterpret_cast<const char*>(row + from), static_cast<size_t>(to - from) * 4);
    }
}

// May leave the picture half filled when it gives false, so the caller must not use it then.
bool TakeBitmap(std::string_view& bytes, Bitmap& picture) {
    int width = 0, height = 0;
    if (!Take(bytes, width) || !Take(bytes, height) || width < 0 || height < 0 || width > 8192 || height > 8192)
        return false;
    // Each row has at least its two ends, so a height that the bytes can't hold is refused before
    // room is made for the pixels.
    if (bytes.size() < static_cast<size_t>(height) * 2 * sizeof(int)) return false;
    // Only the part between the ends is copied below; the rest of each row stays as the new bitmap
    // has it, which has to be clear.
    picture = Bitmap(width, height);
    for (int y = 0; y < height; ++y) {
        int from = 0, to = 0;
        if (!Take(bytes, from) || !Take(bytes, to) || from < 0 || from > to || to > width) return false;
        const size_t size = static_cast<size_t>(to - from) * 4;
        if (bytes.size() < size) return false;
        std::memcpy(picture.Row(y) + from, bytes.data(), size);
        bytes.remove_prefix(size);
    }
    return true;
}

// Stored as it lies in memory: another order or type of these members changes the format.
struct Corners {
    int bodyX, bodyY, shadowX, shadowY, poolX, poolY;
    float scale;
};

}  // namespace

PictureStore& PictureStore::Get() {
    // Never destroyed: pictures are still being drawn while the program ends.
    static PictureStore& store = *new PictureStore;
    return store;
}

void PictureStore::Use(const std::string& where) {
    namespace fs = std::filesystem;
    std::error_code ignored;
    const fs::path program = fs::read_symlink("/proc/self/exe", ignored);
    const auto built = fs::last_write_time(program, ignored).time_since_epoch().count();
    // The name comes from the program's time and size, so another build gets another folder and
    // finds this one among the old.
    folder = where + "/" + std::to_string(PictureKey(built, fs::file_size(program, ignored)).value);
    // Nobody waits until thousands of old pictures are gone, and one worker is enough for them: a disk may take a
    // minute.
    std::vector<fs::path> old;
    for (const auto& other : fs::directory_iterator(where, ignored)) {
        if (other.path() != folder) old.push_back(other.path());
    }
    if (!old.empty())
        Later([old] {
            std::error_code anyway;
            for (const fs::path& each : old) fs::remove_all(each, anyway);
        });
    uintmax_t bytes = 0;
    // Filled only here; Write adds nothing, so Has tells of earlier starts alone.
    there.clear();
    for (const auto& entry : fs::directory_iterator(folder, ignored)) {
        if (entry.is_regular_file(ignored)) bytes += entry.file_size(ignored);
        there.insert(entry.path().filename());
    }
    if (bytes > MostBytesStored) {
        fs::remove_all(folder, ignored);
        there.clear();
    }
    fs::create_directories(folder, ignored);
    begun = std::chrono::steady_clock::now();
    // Creating the folder is the last to set the error, so only its failure counts, not that of an
    // earlier step such as listing a folder that isn't there yet. This is set last, so that a
    // thread that sees it for the first time also sees folder and begun.
    isUsed = !ignored;
}

// Goes by the file's name alone: Read may still refuse what is in it.
bool PictureStore::Has(const PictureKey& key) const { return isUsed && there.contains(std::to_string(key.value)); }

bool PictureStore::Read(const PictureKey& key, SolidPicture& picture) const {
    if (!isUsed || !FileExists(FileOf(key))) return false;
    const std::optional<std::string> file = ReadFile(FileOf(key));
    std::string_view bytes = file ? *file : std::string_view();
    uint64_t sum = 0;
    Corners corners{};
    // The order matters: the sum is taken off first, so that SumOf covers just what Write has
    // summed, and nothing else is believed before it fits. A file that can't be read counts as
    // empty and fails at the first Take.
    if (!Take(bytes, sum) || sum != SumOf(bytes) || !Take(bytes, corners)) return false;
    // Filled apart from the caller's picture, which stays untouched if a later part fails.
    SolidPicture read{.bodyX = corners.bodyX,
                      .bodyY = corners.bodyY,
                      .shadowX = corners.shadowX,
                      .shadowY = corners.shadowY,
                      .poolX = corners.poolX,
                      .poolY = corners.poolY,
                      .scale = corners.scale};
    for (Bitmap* part : {&read.body, &read.shadow, &read.light, &read.pool}) {
        if (!TakeBitmap(bytes, *part)) return false;
    }
    picture = std::move(read);
    return true;
}

// One that is damaged is drawn again, so nothing has to be waited for.
void PictureStore::Write(const PictureKey& key, const SolidPicture& picture) {
    if (!isUsed || std::chrono::steady_clock::now() - begun > Worthwhile) return;
    std::string bytes;
    Add(bytes, Corners{picture.bodyX, picture.bodyY, picture.shadowX, picture.shadowY, picture.poolX, picture.poolY,
                       picture.scale});
    for (const Bitmap* part : {&picture.body, &picture.shadow, &picture.light, &picture.pool}) AddBitmap(bytes, *part);
    std::string sum;
    // The sum needs the finished bytes but stands before them in the file, hence a string of its
    // own.
    Add(sum, SumOf(bytes));
    std::ofstream(FileOf(key), std::ios::binary) << sum << bytes;
}

}  // namespace dawn
