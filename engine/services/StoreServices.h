#pragma once

#include <optional>

#include "engine/base/Enums.h"
#include "engine/tasks/Script.h"

// What the store does for the game itself: reviews and new versions.
namespace dawn {

#define REVIEW_ERRORS(X) X(NoError, 0) X(ErrorRequestingFlow, 1) X(ErrorLaunchingFlow, 2) X(PlayStoreNotFound, 3)
NAMED_ENUM(ReviewError, int32_t, REVIEW_ERRORS)

#define UPDATE_ERRORS(X)                                                                                    \
    X(NoError, 0) X(NoErrorPartiallyAllowed, 1) X(ErrorUnknown, 2) X(ErrorApiNotAvailable, 3)               \
    X(ErrorInvalidRequest, 4) X(ErrorUpdateUnavailable, 5) X(ErrorUpdateNotAllowed, 6)                      \
    X(ErrorDownloadNotPresent, 7) X(ErrorUpdateInProgress, 8) X(ErrorInternalError, 9)                      \
    X(ErrorUserCanceled, 10) X(ErrorUpdateFailed, 11) X(ErrorPlayStoreNotFound, 12) X(ErrorAppNotOwned, 13)
NAMED_ENUM(UpdateError, int32_t, UPDATE_ERRORS)

struct StoreUpdateInfo {
    UpdateError error = UpdateError::NoError;
    bool isUpdateAvailable = false;
};

// The store may give no operation at all: then there is no task.
class IStoreReview {
public:
    virtual ~IStoreReview() = default;
    virtual std::optional<Task<ReviewError>> RequestFlow() = 0;
    // Is called after the flow was given.
    virtual std::optional<Task<ReviewError>> LaunchFlow() = 0;
};

class IStoreUpdate {
public:
    virtual ~IStoreUpdate() = default;
    virtual std::optional<Task<StoreUpdateInfo>> GetInfo() = 0;
    // If there is no error, the store then replaces the program and starts it anew.
    virtual std::optional<Task<UpdateError>> Start() = 0;
};

// The answers of such a service. Nothing means that the store gives no operation.
template <class T>
using OperationScript = Script<std::optional<T>>;

class StoreReviewStandIn : public IStoreReview {
public:
    OperationScript<ReviewError> requesting{ReviewError::PlayStoreNotFound};
    OperationScript<ReviewError> launching{ReviewError::NoError};

    std::optional<Task<ReviewError>> RequestFlow() override;
    std::optional<Task<ReviewError>> LaunchFlow() override;
};

class StoreUpdateStandIn : public IStoreUpdate {
public:
    OperationScript<StoreUpdateInfo> asking{StoreUpdateInfo{}};
    OperationScript<UpdateError> starting{UpdateError::ErrorUpdateFailed};

    std::optional<Task<StoreUpdateInfo>> GetInfo() override;
    std::optional<Task<UpdateError>> Start() override;
};

}  // namespace dawn
