/*
 * Carries HTTP transfers with libcurl in one background thread and hands the answers back in the
 * frames. Send keeps a transfer in transfers, queues its pointer in begun and wakes the thread.
 * Carry gives it to the multi handle and, when it is finished or cancelled, puts the pointer into
 * over; Look then completes its task in the Events step. The queues are shared under the mutex,
 * but transfers is used without it, so Send and Look must run in the same thread. AskAndWait goes
 * round all this and blocks.
 */
#include "engine/net/HttpClient.h"

#include <curl/curl.h>

#include <algorithm>
#include <atomic>

#include "engine/frame/Frame.h"

namespace dawn {

struct HttpClient::Transfer {
    explicit Transfer(const HttpRequest& request);
    HttpResponse Take();

    CURL* handle = curl_easy_init();
    HttpResponse response;
    size_t room;  // in bytes, for the rest of the answer
    CURLcode result = CURLE_OK;
    std::atomic<bool> isCancelled = false;
    TaskSource<HttpResponse> source;
    char errorText[CURL_ERROR_SIZE] = "";

    ~Transfer() { curl_easy_cleanup(handle); }
};

namespace {

// libcurl passes 1 as the first size, so the second is the number of bytes. Returning fewer than
// came makes libcurl stop with a write error, which OutcomeOf turns into Failure.
size_t TakeBody(char* data, size_t, size_t size, void* given) {
    auto& transfer = *static_cast<HttpClient::Transfer*>(given);
    if (size > transfer.room) return 0;  // ends it
    // With 100 bytes of room, a block of 60 leaves 40; a following block of 50 is then refused
    // whole.
    transfer.room -= size;
    transfer.response.body.append(data, size);
    return size;
}

size_t TakeHeader(char* data, size_t, size_t size, void* response) {
    auto& headers = static_cast<HttpResponse*>(response)->headers;
    std::string_view line(data, size);
    if (line.starts_with("HTTP/")) headers.clear();  // after a redirection: only the last answer counts
    size_t colon = line.find(':');
    if (colon == line.npos) return size;
    // Only the first colon divides, so the colons of a time stay in the value. Trimming also takes
    // off the line's end.
    std::string_view value = line.substr(colon + 1);
    size_t first = value.find_first_not_of(" \t\r\n"), last = value.find_last_not_of(" \t\r\n");
    headers.emplace_back(line.substr(0, colon), first == value.npos ? "" : value.substr(first, last - first + 1));
    return size;
}

HttpOutcome OutcomeOf(CURLcode result, long status) {
    switch (result) {
        case CURLE_OK: return status < 400 ? HttpOutcome::Success : HttpOutcome::Failure;
        case CURLE_COULDNT_RESOLVE_PROXY:
        case CURLE_COULDNT_RESOLVE_HOST:
        case CURLE_COULDNT_CONNECT:
        case CURLE_OPERATION_TIMEDOUT:
        case CURLE_SSL_CONNECT_ERROR:
        case CURLE_PEER_FAILED_VERIFICATION:
        case CURLE_GOT_NOTHING:
        case CURLE_SEND_ERROR:
        case CURLE_RECV_ERROR: return HttpOutcome::NoConnection;
        default: return HttpOutcome::Failure;
    }
}

}  // namespace

HttpClient::Transfer::Transfer(const HttpRequest& request) : room(request.sizeLimit) {
    curl_easy_setopt(handle, CURLOPT_URL, request.url.c_str());
    curl_easy_setopt(handle, CURLOPT_NOBODY, request.method == HttpMethod::Head ? 1L : 0L);
    curl_easy_setopt(handle, CURLOPT_TIMEOUT_MS, static_cast<long>(request.timeLimit * 1000));
    curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(handle, CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(handle, CURLOPT_MAXREDIRS, 5L);
    curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(handle, CURLOPT_QUICK_EXIT, 1L);  // nobody waits for a name that is still looked up
    // libcurl keeps the pointers to errorText, response and the transfer itself, so a Transfer
    // must not move while its handle lives.
    curl_easy_setopt(handle, CURLOPT_ERRORBUFFER, errorText);
    curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, TakeBody);
    curl_easy_setopt(handle, CURLOPT_WRITEDATA, this);
    curl_easy_setopt(handle, CURLOPT_HEADERFUNCTION, TakeHeader);
    curl_easy_setopt(handle, CURLOPT_HEADERDATA, &response);
}

// Moves the response out, so it gives the answer only once, after result is set.
HttpResponse HttpClient::Transfer::Take() {
    long status = 0;
    curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
    response.status = static_cast<int>(status);
    response.outcome = OutcomeOf(result, status);
    // Later lines win: the status is the plainest reason, then libcurl's general text for the
    // result, then its detailed message for this transfer.
    if (status >= 400) response.error = HttpResponse::Refused(response.status).error;
    if (result != CURLE_OK) response.error = curl_easy_strerror(result);
    if (*errorText) response.error = errorText;
    return std::move(response);
}

HttpResponse HttpClient::AskAndWait(const HttpRequest& request) {
    Transfer transfer(request);
    transfer.result = curl_easy_perform(transfer.handle);
    return transfer.Take();
}

// The thread member is declared after the queues, the mutex and isLeaving, so these exist before
// Carry starts.
HttpClient::HttpClient() : transfersInCurl(curl_multi_init()), thread([this] { Carry(); }) {
    Frame::Get().On(FrameStep::Events).Subscribe(life, [this] { Look(); });
}

HttpClient::~HttpClient() {
    {
        const std::lock_guard lock(mutex);
        isLeaving = true;
    }
    // Without this the thread could sleep in its poll for up to a second more. It must be joined
    // before the multi handle goes, since it uses that handle until its end.
    curl_multi_wakeup(transfersInCurl);
    thread.join();
    curl_multi_cleanup(transfersInCurl);
}

Task<HttpResponse> HttpClient::Send(HttpRequest request, CancellationToken cancel) {
    const auto transfer = std::make_shared<Transfer>(request);
    transfers.push_back(transfer);
    // Carry gets back from a finished handle to its transfer by this pointer.
    curl_easy_setopt(transfer->handle, CURLOPT_PRIVATE, transfer.get());

    // The weak pointer keeps the callback from holding the transfer alive. The callback only sets
    // a flag and wakes the thread, because the multi handle may be changed in that thread alone.
    transfer->source.FailWhenCancelled(cancel, [this, weak = std::weak_ptr(transfer)] {
        const auto running = weak.lock();
        if (!running) return;
        running->isCancelled = true;
        curl_multi_wakeup(transfersInCurl);
    });
    {
        const std::lock_guard lock(mutex);
        begun.push_back(transfer.get());
    }
    curl_multi_wakeup(transfersInCurl);
    return transfer->source.Task();
}

// Runs in a thread of its own.
void HttpClient::Carry() {
    std::vector<Transfer*> carried;
    // The push into over must be the thread's last touch: from then on Look may destroy the
    // transfer.
    const auto leave = [&](Transfer* transfer) {
        curl_multi_remove_handle(transfersInCurl, transfer->handle);
        std::erase(carried, transfer);
        const std::lock_guard lock(mutex);
        over.push_back(transfer);
    };
    while (true) {
        std::vector<Transfer*> added;
        {
            const std::lock_guard lock(mutex);
            if (isLeaving) break;
            added.swap(begun);
        }
        for (Transfer* transfer : added) {
            curl_multi_add_handle(transfersInCurl, transfer->handle);
            carried.push_back(transfer);
        }
        // Goes through a copy, because leave erases from carried.
        for (Transfer* transfer : std::vector(carried)) {
            if (transfer->isCancelled) leave(transfer);
        }
        int count = 0;
        curl_multi_perform(transfersInCurl, &count);
        while (CURLMsg* message = curl_multi_info_read(transfersInCurl, &count)) {
            if (message->msg != CURLMSG_DONE) continue;
            Transfer* transfer = nullptr;
            curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
            // Read before leave, since the message is no longer valid once its handle is removed.
            transfer->result = message->data.result;
            leave(transfer);
        }
        // Sleeps until the network stirs, a wakeup comes or a second has passed. A wakeup sent
        // just before the call still ends it, so nothing queued meanwhile is left lying.
        curl_multi_poll(transfersInCurl, nullptr, 0, 1000, nullptr);
    }
    for (Transfer* transfer : carried) curl_multi_remove_handle(transfersInCurl, transfer->handle);
}

void HttpClient::Look() {
    std::vector<Transfer*> left;
    {
        const std::lock_guard lock(mutex);
        left.swap(over);
    }
    for (Transfer* one : left) {
        const auto found = std::ranges::find(transfers, one, &std::shared_ptr<Transfer>::get);
        // Taken out of the list before completing, so that code which then runs may call Send and
        // change transfers, while this pointer keeps the transfer alive.
        const std::shared_ptr<Transfer> transfer = std::move(*found);
        transfers.erase(found);
        transfer->source.Complete(transfer->Take());
    }
}

}  // namespace dawn
