/*
 * Finds out the present time from the Date header of web sites or from NTP servers. Both ways send
 * several questions at once and let FirstTime pick a usable answer, with DateTime() passed along
 * as the sign of failure. NTPTime first tries the address kept in the device settings, and AskHost
 * replaces that address when another one answers. NTPDate asks NTPTime once per Reset and then
 * runs on by real time from the moment of the answer.
 */
#include "framework/time/NetworkTime.h"

#include <algorithm>
#include <functional>

#include "engine/frame/Frame.h"
#include "engine/net/HttpDate.h"
#include "engine/net/LocalHttp.h"
#include "engine/services/Outside.h"
#include "engine/system/Device.h"
#include "engine/system/Encoding.h"

namespace dawn {

namespace {

// The first that is a time, of questions asked at once; `none` when all are over without one.
template <class T, class IsTime>
Task<T> FirstTime(std::vector<Task<T>> answers, IsTime isTime, T none) {
    // Gives the index of the first usable answer, or the count of answers if there is none. When
    // several are usable at the same check, the one earliest in the list wins, not the one that
    // came first.
    const auto found = [answers, isTime] {
        return std::ranges::find_if(answers,
                                    [&](const Task<T>& answer) {
                                        // Result is read only from tasks that are done and haven't
                                        // failed, so one failed question doesn't spoil the others.
                                        return answer.IsDone() && !answer.HasFailed() &&
                                               std::invoke(isTime, answer.Result());
                                    }) -
               answers.begin();
    };
    const auto count = std::ssize(answers);
    // A finished answer without a time doesn't end the waiting; only a usable one does, or the end
    // of all questions.
    co_await Until([=] { return found() < count || std::ranges::all_of(answers, &Task<T>::IsDone); });
    const auto first = found();
    co_return first < count ? answers[static_cast<size_t>(first)].Result() : none;
}

}  // namespace

// ---- web sites ----

const std::vector<std::string> HTTPTime::servers = {"https://www.iana.org/", "https://www.debian.org/",
                                                    "https://www.wikipedia.org/"};

HttpTimeResponse HTTPTime::NoAnswer() { return {{}, "any", "Time fetch failed from all servers."}; }

Task<HttpTimeResponse> HTTPTime::GetNetworkTime() {
    std::vector<Task<HttpTimeResponse>> answers;
    for (const std::string& server : servers) answers.push_back(GetNetworkTime(server));
    return FirstTime(std::move(answers), &HttpTimeResponse::IsSuccess, NoAnswer());
}

Task<HttpTimeResponse> HTTPTime::GetNetworkTime(std::string server) {
    // A HEAD request is enough, as the time is in the headers. Each way to fail returns an empty
    // time with its own error text, so the caller can tell them apart.
    const HttpResponse response =
        co_await Outside::Get().http.Send({.url = server, .method = HttpMethod::Head, .timeLimit = timeout});
    if (response.outcome != HttpOutcome::Success) co_return HttpTimeResponse{{}, server, response.error};
    const std::string date = response.Header("Date");
    if (date.empty()) co_return HttpTimeResponse{{}, server, "Date header not found in the response."};
    const DateTime time = ParseHttpDate(date);
    co_return HttpTimeResponse{time, server, time == DateTime() ? "Failed to parse server timestamp." : ""};
}

// ---- time servers ----

const std::vector<std::string> NTPTime::ntpServer = {"0.pool.ntp.org", "1.pool.ntp.org", "2.pool.ntp.org"};

namespace {

// Where the address is remembered that answered last.
constexpr std::string_view TimeServerKey = "timeServer";

NetAddress RememberedAddress() {
    try {
        const std::string bytes = Base64Decode(Device::Get().settings.Get(TimeServerKey, ""));
        // An IPv4 address has 4 bytes and an IPv6 address 16. Anything else, also text that isn't
        // Base64, gives an empty address, and GetNetworkTime goes straight to the hosts.
        if (bytes.size() == 4 || bytes.size() == 16) return NetAddress(bytes.begin(), bytes.end());
    } catch (const FormatError&) {}
    return {};
}

void RememberAddress(const NetAddress& address) {
    Device::Get().settings.Set(TimeServerKey, Base64Encode(std::string(address.begin(), address.end())));
}

uint64_t BigEndian(const Datagram& reply, size_t at) {
    // The first byte is widened before the shift, because from 0x80 on it would reach the sign bit
    // of an int. The caller makes sure that four bytes follow `at`.
    return uint64_t{reply[at]} << 24 | reply[at + 1] << 16 | reply[at + 2] << 8 | reply[at + 3];
}

bool IsTime(DateTime time) { return time != DateTime(); }

// The first of its addresses that answers.
Task<DateTime> AskHost(std::string host) {
    const std::vector<NetAddress> addresses = co_await Outside::Get().datagrams.LookUp(std::move(host));
    // Addresses are tried one after another, so each silent one can cost the full timeout before
    // the next is asked.
    for (const NetAddress& address : addresses) {
        const DateTime time = co_await NTPTime::GetTimeFromAddress(address);
        if (!IsTime(time)) continue;
        RememberAddress(address);
        co_return time;
    }
    co_return DateTime();
}

}  // namespace

Task<DateTime> NTPTime::GetNetworkTime() {
    // The hosts are asked only after this address has failed, so a remembered server that is gone
    // delays the answer by up to 3 seconds.
    if (const NetAddress remembered = RememberedAddress(); !remembered.empty()) {
        const DateTime time = co_await GetTimeFromAddress(remembered);
        if (IsTime(time)) co_return time;
    }
    std::vector<Task<DateTime>> answers;
    for (const std::string& host : ntpServer) answers.push_back(AskHost(host));
    co_return co_await FirstTime(std::move(answers), IsTime, DateTime());
}

Task<DateTime> NTPTime::GetTimeFromAddress(NetAddress address) {
    // An NTP packet without extensions has 48 bytes. The time of sending starts at byte 40: four
    // bytes of seconds since 1900, then four bytes of fraction.
    constexpr size_t size = 48, transmitTime = 40;
    Datagram question(size);
    question[0] = 0x1B;  // version 3, from a client
    const std::optional<Datagram> reply =
        co_await Outside::Get().datagrams.Ask(std::move(address), 123, std::move(question), timeout);
    // Servers that are asked too often send a time of 0.
    if (!reply || reply->size() < size) co_return DateTime();
    const uint64_t seconds = BigEndian(*reply, transmitTime), fraction = BigEndian(*reply, transmitTime + 4);
    // Without this check a 0 would become the first of January 1900, which is not DateTime() and
    // would pass for a time.
    if (seconds == 0) co_return DateTime();
    // The fraction counts in units of 1/2^32 second: 0x80000000 * 1000 >> 32 is 500 milliseconds.
    // The product stays far below 64 bits. A millisecond has 10,000 ticks.
    const uint64_t milliseconds = seconds * 1000 + (fraction * 1000 >> 32);
    co_return DateTime(1900, 1, 1) + TimeSpan(static_cast<int64_t>(milliseconds) * 10'000);
}

// ---- the clock in a scene ----

void NTPDate::Reset() {
    // Keeps a second Refresh from running beside the first; Refresh clears the flag as soon as its
    // answer is there.
    if (isAsking) return;
    isAsking = true;
    Start(UntilDestroyed(), [this](CancellationToken cancel) { return Refresh(cancel); });
}

Task<> NTPDate::Refresh(CancellationToken cancel) {
    DateTime time = co_await WaitFor(NTPTime::GetNetworkTime(), cancel);
    isAsking = false;
    if (time == DateTime()) {
        LogWarning("NTP is using device time.");
        time = Device::Get().utcTime();
    }
    // The time and the real time at which it was heard belong together: Date adds what has passed
    // since the second to the first, so set both or neither.
    ntpDate = time;
    updateTime = RealTime::Now();
    isTimeInitialized = true;
}

DateTime NTPDate::Date() const { return ntpDate + TimeSpan::FromSeconds(RealTime::Now() - updateTime); }

}  // namespace dawn
