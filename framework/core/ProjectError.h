#pragma once

#include <exception>
#include <optional>
#include <string>

#include "engine/base/Enums.h"

namespace dawn {

#define PROJECT_ERRORS(X)                                                                          \
    X(Unknown, 0) X(NoConnection, 20) X(ServerTimeFetchingFailed, 21)                              \
    X(Saves, 100) X(NoSaveAtPath, 101) X(IncompatibleSave, 102) X(SaveDeserializationException, 103) \
    X(BackupSaveFail, 104) X(CloudSaveFail, 105)                                                   \
    X(Logic, 200) X(NoEntityWithType, 201) X(Relocation, 202) X(SwitchingGameMode, 203)            \
    X(Versions, 300) X(ObsoleteVersion, 301)                                                       \
    X(InEditorOnly, 550)
NAMED_ENUM(ProjectErrors, int32_t, PROJECT_ERRORS)

// Why a flow failed. It is never raised: a state fails with it, and whoever started the flow reads it.
struct ProjectError {
    ProjectErrors code = ProjectErrors::Unknown;
    std::string message;
    std::exception_ptr innerException;

    static ProjectError Message(std::string text) { return {ProjectErrors::Unknown, std::move(text), nullptr}; }
    // Makes one of what was raised, but nothing of a cancelled wait, which is no error.
    static std::optional<ProjectError> From(std::exception_ptr raised, ProjectErrors code);
};

}  // namespace dawn
