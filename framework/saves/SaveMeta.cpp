/*
 * Writes, reads and compares the description that stands as the first record of a save, before the
 * game. `Describe` parses that record alone, from a file or from the cloud's bytes, so that saves
 * can be listed and compared cheaply. The game is parsed in `ReadSaveData`, after the checksum and
 * then the version have been found good. A local save keeps its path and is read from disk again
 * each time its bytes are needed, while one from the cloud keeps the bytes themselves.
 */
#include "framework/saves/SaveMeta.h"

#include <filesystem>

#include "engine/base/Log.h"
#include "engine/system/Files.h"
#include "engine/text/Format.h"
#include "framework/core/TypeAlias.h"
#include "framework/core/VersionsController.h"
#include "framework/entities/Components.h"

namespace dawn {

// Stamps the save with the version of the running program, so a `VersionsController` must be
// registered before this is called.
SaveMeta::SaveMeta(DateTime time, TimeSpan totalTimePlayed, DateTime chosen) : entity(std::make_shared<Entity>()) {
    const VersionsController& running = *ServicesRegistry::Get<VersionsController>();
    entity->AddInstanceComponent(std::make_shared<TypeComponent>(TypeAlias::SaveController));
    auto& version = entity->AddInstanceComponent<VersionComponent>();
    version.major = running.Major();
    version.minor = running.Minor();
    version.build = running.Build();
    entity->AddInstanceComponent<DateTimeComponent>().dateTime = time;
    entity->AddInstanceComponent<TimeSpanComponent>().timeSpan = totalTimePlayed;
    // A default time means that no choice was ever made. The component is then left out, and
    // `Chosen` gives the default time again.
    if (chosen != DateTime()) Choose(chosen);
}

std::shared_ptr<SaveMeta> SaveMeta::Describe(std::string_view data) {
    try {
        // Only the entity is asked for, so the game behind it is not parsed and damage there goes
        // unnoticed until the checksum is compared.
        auto [entity] = SaveStream::LoadFromBytes<Entity>(data);
        // The getters dereference these three components without a test, so a record that lacks
        // one gets it here with default values.
        entity->GetOrAddComponent<VersionComponent>();
        entity->GetOrAddComponent<DateTimeComponent>();
        entity->GetOrAddComponent<TimeSpanComponent>();
        return std::shared_ptr<SaveMeta>(new SaveMeta(std::move(entity)));
    } catch (const std::exception&) {
        return nullptr;
    }
}

std::shared_ptr<SaveMeta> SaveMeta::FromFile(std::string path) {
    auto meta = Describe(ReadFile(path).value_or(""));
    if (meta) meta->path = std::move(path);
    return meta;
}

std::shared_ptr<SaveMeta> SaveMeta::FromCloud(std::string data) {
    auto meta = Describe(data);
    // The bytes are moved only after they were parsed. The path stays empty, and by that `IsCloud`
    // and `Bytes` know where the save comes from.
    if (meta) meta->data = std::move(data);
    return meta;
}

// ---- the checksum ----

namespace {

constexpr std::string_view ChecksumMark = "SUM:";

std::string ChecksumOf(std::string_view bytes) {
    uint64_t sum = 14695981039346656037u;  // FNV-1a
    // The cast matters where `char` is signed: a byte above 127 would otherwise be extended with
    // ones and change the upper bits of the sum. Overflow of the product wraps, as the algorithm
    // wants.
    for (const char byte : bytes) sum = (sum ^ static_cast<uint8_t>(byte)) * 1099511628211u;
    return std::string(ChecksumMark) + std::string(reinterpret_cast<const char*>(&sum), sizeof sum);
}

// Saves of older versions may have none.
bool HasItsChecksum(std::string_view bytes, int version) {
    // Four bytes of mark and eight of sum, so the last 12 bytes are compared. Without the mark the
    // version decides: 0.26.3 counts as 2603, below 3100, and passes, while from 3100 on a save
    // without a mark is refused.
    constexpr size_t size = ChecksumMark.size() + sizeof(uint64_t);
    constexpr int firstWithChecksum = 3100;
    if (bytes.size() < size) return false;
    const std::string_view records = bytes.substr(0, bytes.size() - size), checksum = bytes.substr(records.size());
    if (!checksum.starts_with(ChecksumMark)) return version < firstWithChecksum;
    return checksum == ChecksumOf(records);
}

}  // namespace

std::string SaveMeta::GetBytes(GameState& game) const {
    // The entity has to be the first record, because `Describe` reads from the beginning and stops
    // after it.
    return WithChecksum(SaveStream::GetBytes({entity.get(), &game}));
}

std::string SaveMeta::WithChecksum(std::string records) { return records + ChecksumOf(records); }

// ---- what it tells ----

int SaveMeta::Version() const { return entity->GetInstanceComponent<VersionComponent>()->AppVersion(); }
DateTime SaveMeta::SaveDateTime() const { return entity->GetInstanceComponent<DateTimeComponent>()->dateTime; }
TimeSpan SaveMeta::TotalTimePlayed() const { return entity->GetInstanceComponent<TimeSpanComponent>()->timeSpan; }

DateTime SaveMeta::Chosen() const {
    const auto* choice = entity->GetInstanceComponent<ChoiceComponent>();
    return choice ? choice->time : DateTime();
}
void SaveMeta::Choose(DateTime now) { entity->GetOrAddComponent<ChoiceComponent>().time = now; }

// Pairs compare the time of choice first, and the time played only where those are equal. A game
// chosen at 12:00 with one hour of play is ahead of one chosen at 11:00 with fifty. Of two equal
// saves neither is ahead.
bool SaveMeta::IsAheadOf(const SaveMeta& other) const {
    return std::pair(Chosen(), TotalTimePlayed()) > std::pair(other.Chosen(), other.TotalTimePlayed());
}

bool SaveMeta::IsCompatible() const {
    return ServicesRegistry::Get<VersionsController>()->IsCompatibleSaveVersion(Version());
}

std::string SaveMeta::FileName() const { return std::filesystem::path(path).stem().string(); }

std::string SaveMeta::SaveName() const {
    const auto& version = *entity->GetInstanceComponent<VersionComponent>();
    return Format("{0:yyyy-MM-dd HH-mm-ss} v{1}-{2}-{3}", SaveDateTime(), version.major, version.minor, version.build);
}

std::optional<std::string> SaveMeta::Bytes() const { return IsCloud() ? data : ReadFile(path); }

bool SaveMeta::IsAsWritten() const {
    const std::optional<std::string> bytes = Bytes();
    return bytes && HasItsChecksum(*bytes, Version());
}

SaveMeta::Data SaveMeta::ReadSaveData() const {
    const std::optional<std::string> bytes = Bytes();
    if (!bytes) return {.error = ProjectError{ProjectErrors::NoSaveAtPath, "Нет сейва в " + path}};
    try {
        // What a damaged one says of its version means nothing.
        if (!HasItsChecksum(*bytes, Version())) throw SerializationError("it is not as it was written");
        // Tested before the game is parsed, as the records of an incompatible version may be laid
        // out differently. It has an error of its own, so that callers can tell it from damage.
        if (!IsCompatible()) {
            const int running = ServicesRegistry::Get<VersionsController>()->Version();
            return {.error = ProjectError{ProjectErrors::IncompatibleSave,
                                          Format("Current v{0}; Save v{1}", running, Version())}};
        }
        auto [meta, game] = SaveStream::LoadFromBytes<Entity, GameState>(*bytes);
        return {.gameState = std::move(game)};
    } catch (const std::exception& error) {
        // A wrong checksum ends here too, through the exception thrown above, and is reported like
        // a failure to parse.
        LogError(Format("the save {0} cannot be read: {1}", IsCloud() ? "of the cloud" : FileName(), error.what()));
        return {.error = ProjectError{ProjectErrors::SaveDeserializationException}};
    }
}

}  // namespace dawn
