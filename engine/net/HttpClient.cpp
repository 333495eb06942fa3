#include "engine/net/HttpClient.h"

#include <curl/curl.h>

#include <algorithm>

#include "engine/frame/Frame.h"

namespace dawn {

struct HttpClient::Transfer {
    CURL* handle = curl_easy_init();
    HttpResponse response;
    TaskSource<HttpResponse> source;
    char errorText[CURL_ERROR_SIZE] = "";

    ~Transfer() { curl_easy_cleanup(handle); }
};

namespace {

size_t TakeBody(char* data, size_t, size_t size, void* response) {
    static_cast<HttpResponse*>(response)->body.append(data, size);
    return size;
}

size_t TakeHeader(char* data, size_t, size_t size, void* response) {
    auto& headers = static_cast<HttpResponse*>(response)->headers;
    std::string_view line(data, size);
    if (line.starts_with("HTTP/")) headers.clear();  // after a redirection: only the last answer counts
    size_t colon = line.find(':');
    if (colon == line.npos) return size;
    std::string_view value = line.substr(colon + 1);
    size_t first = value.find_first_not_of(" \t\r\n"), last = value.find_last_not_of(" \t\r\n");
    headers.emplace_back(line.substr(0, colon), first == value.npos ? "" : value.substr(first, last - first + 1));
    return size;
}

HttpOutcome OutcomeOf(CURLcode result, long status) {
    switch (result) {
        case CURLE_OK:
            return status < 400 ? HttpOutcome::Success : HttpOutcome::Failure;
        case CURLE_COULDNT_RESOLVE_PROXY:
        case CURLE_COULDNT_RESOLVE_HOST:
        case CURLE_COULDNT_CONNECT:
        case CURLE_OPERATION_TIMEDOUT:
        case CURLE_SSL_CONNECT_ERROR:
        case CURLE_PEER_FAILED_VERIFICATION:
        case CURLE_GOT_NOTHING:
        case CURLE_SEND_ERROR:
        case CURLE_RECV_ERROR:
            return HttpOutcome::NoConnection;
        default:
            return HttpOutcome::Failure;
    }
}

}  // namespace

HttpClient::HttpClient() : transfersInCurl(curl_multi_init()) {
    Frame::Get().On(FrameStep::Events).Subscribe(life, [this] { Look(); });
}

HttpClient::~HttpClient() {
    while (!transfers.empty()) Remove(transfers.back()->handle);
    curl_multi_cleanup(transfersInCurl);
}

Task<HttpResponse> HttpClient::Send(HttpRequest request, CancellationToken cancel) {
    auto transfer = std::make_shared<Transfer>();
    CURL* handle = transfer->handle;
    curl_easy_setopt(handle, CURLOPT_URL, request.url.c_str());
    curl_easy_setopt(handle, CURLOPT_NOBODY, request.method == HttpMethod::Head ? 1L : 0L);
    curl_easy_setopt(handle, CURLOPT_TIMEOUT_MS, static_cast<long>(request.timeLimit * 1000));
    curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(handle, CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(handle, CURLOPT_MAXREDIRS, 5L);
    curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(handle, CURLOPT_ERRORBUFFER, transfer->errorText);
    curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, TakeBody);
    curl_easy_setopt(handle, CURLOPT_WRITEDATA, &transfer->response);
    curl_easy_setopt(handle, CURLOPT_HEADERFUNCTION, TakeHeader);
    curl_easy_setopt(handle, CURLOPT_HEADERDATA, &transfer->response);

    curl_multi_add_handle(transfersInCurl, handle);
    transfers.push_back(transfer);
    transfer->source.FailWhenCancelled(cancel, [this, weak = std::weak_ptr(transfer)] {
        if (auto running = weak.lock()) Remove(running->handle);
    });
    return transfer->source.Task();
}

void HttpClient::Look() {
    int count = 0;
    curl_multi_perform(transfersInCurl, &count);
    while (CURLMsg* message = curl_multi_info_read(transfersInCurl, &count)) {
        if (message->msg != CURLMSG_DONE) continue;
        CURLcode result = message->data.result;
        std::shared_ptr<Transfer> transfer = Remove(message->easy_handle);
        HttpResponse& response = transfer->response;
        long status = 0;
        curl_easy_getinfo(transfer->handle, CURLINFO_RESPONSE_CODE, &status);
        response.status = static_cast<int>(status);
        response.outcome = OutcomeOf(result, status);
        if (status >= 400) response.error = HttpResponse::Refused(response.status).error;
        if (result != CURLE_OK) response.error = curl_easy_strerror(result);
        if (*transfer->errorText) response.error = transfer->errorText;
        transfer->source.Complete(std::move(response));
    }
}

std::shared_ptr<HttpClient::Transfer> HttpClient::Remove(void* handle) {
    auto found = std::find_if(transfers.begin(), transfers.end(), [=](auto& t) { return t->handle == handle; });
    std::shared_ptr<Transfer> transfer = std::move(*found);
    transfers.erase(found);
    curl_multi_remove_handle(transfersInCurl, handle);
    return transfer;
}

}  // namespace dawn
