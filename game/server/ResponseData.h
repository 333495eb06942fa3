#pragma once

#include <algorithm>
#include <cstdint>
#include <utility>

namespace dawn {

// These codes stand beside those that the server itself gives (ServerError).
constexpr int32_t ERROR_CODE_NOT_REGISTERED = -1;    // the server does not know this player yet
constexpr int32_t ERROR_CODE_INVALID_RESPONSE = -2;  // it is not the server who answered, or not this question
constexpr int32_t ERROR_CODE_NO_INTERNET = -3;

// The answer to a request. Requests never raise: whatever went wrong is a code, 0 for what has no code of its own.
//
//     ResponseData<ClanInfoResponse> info = co_await server.ClanInfo(clanId);
//     if (!info.isValid) ShowError(info.errorCode);
template <class T>
struct ResponseData {
    bool isValid = false;
    int32_t errorCode = 0;
    T data{};

    static ResponseData Valid(T data) { return {true, 0, std::move(data)}; }
    static ResponseData Error(int32_t code) { return {false, code, {}}; }
};

// A place in a table as a server has told it, limited to what one can count with. 0 for none.
constexpr int LimitedPlace(int place) { return std::clamp(place, 0, 1'000'000'000); }

}  // namespace dawn
