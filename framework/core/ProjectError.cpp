/*
 * Rethrows an exception to sort it by type into an error value or, for Cancelled, into nothing;
 * the pointer given must not be null.
 */
#include "framework/core/ProjectError.h"

#include "engine/base/Errors.h"

namespace dawn {

std::optional<ProjectError> ProjectError::From(std::exception_ptr raised, ProjectErrors code) {
    try {
        std::rethrow_exception(raised);
    } catch (const Cancelled&) {
        return std::nullopt;
    } catch (const std::exception& error) {
        return ProjectError{code, error.what(), raised};
    } catch (...) {
        return ProjectError{code, "unknown error", raised};
    }
}

}  // namespace dawn
