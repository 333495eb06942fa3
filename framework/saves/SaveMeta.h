#pragma once

#include <memory>
#include <optional>
#include <string>

#include "framework/core/ProjectError.h"
#include "framework/saves/GameState.h"

namespace dawn {

struct ChoiceComponent : Component {
    void Save(SaveStream& s) override { s(time); }
    DateTime time;
};

// A saved game as far as it can be told without reading it. A save has two records: an entity that tells when, by which
// version and after how much play it was written, and the game.
class SaveMeta {
public:
    // Gives nothing where the beginning of the file can't be read.
    static std::shared_ptr<SaveMeta> FromFile(std::string path);
    static std::shared_ptr<SaveMeta> FromCloud(std::string data);
    // Describes a save that is about to be written.
    SaveMeta(DateTime time, TimeSpan totalTimePlayed, DateTime chosen = {});

    int Version() const;
    DateTime SaveDateTime() const;
    TimeSpan TotalTimePlayed() const;
    // When the player decided to play this game and no other: he began it anew, or went back to it. No time if never.
    DateTime Chosen() const;
    void Choose(DateTime now);
    // What the player chose last goes on, and of that what was played longest.
    bool IsAheadOf(const SaveMeta& other) const;
    // Whether this program can read its version.
    bool IsCompatible() const;

    const std::string& Path() const { return path; }
    std::string FileName() const;  // without folder and ending
    // "2025-03-07 14-05-09 v0-26-3"
    std::string SaveName() const;

    bool IsCloud() const { return path.empty(); }
    bool IsBackup() const { return FileName().find("backup") != std::string::npos; }

    // The game, or why it cannot be had.
    struct Data {
        std::shared_ptr<GameState> gameState;
        std::optional<ProjectError> error;
    };
    Data ReadSaveData() const;
    // Whether each byte of the file is as it was written.
    bool IsAsWritten() const;

    // The whole save of a game. A checksum stands behind its records, where readers that know none do not look.
    std::string GetBytes(GameState& game) const;
    static std::string WithChecksum(std::string records);

private:
    friend class AllSavesController;
    explicit SaveMeta(std::shared_ptr<Entity> entity) : entity(std::move(entity)) {}
    static std::shared_ptr<SaveMeta> Describe(std::string_view data);
    std::optional<std::string> Bytes() const;

    std::shared_ptr<Entity> entity;
    std::string path;  // of a local one
    std::string data;  // of the cloud's copy
};

}  // namespace dawn
