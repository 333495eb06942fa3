/*
 * Each request takes the next answer of its script and gives a task that brings it after the
 * scripted delay.
 */
#include "engine/services/StoreServices.h"

namespace dawn {

namespace {

template <class T>
std::optional<Task<T>> Operation(OperationScript<T>& script) {
    Timed<std::optional<T>> answer = script.Take().front();
    // An empty answer means no operation, so its delay plays no part.
    if (!answer.value) return std::nullopt;
    return AnswerWith(Timed<T>{*answer.value, answer.after});
}

}  // namespace

std::optional<Task<ReviewError>> StoreReviewStandIn::RequestFlow() { return Operation(requesting); }
std::optional<Task<ReviewError>> StoreReviewStandIn::LaunchFlow() { return Operation(launching); }
std::optional<Task<StoreUpdateInfo>> StoreUpdateStandIn::GetInfo() { return Operation(asking); }
std::optional<Task<UpdateError>> StoreUpdateStandIn::Start() { return Operation(starting); }

}  // namespace dawn
