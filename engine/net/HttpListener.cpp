#include "engine/net/HttpListener.h"

#include <event2/buffer.h>
#include <event2/event.h>
#include <event2/http.h>
#include <netinet/in.h>

#include <algorithm>
#include <map>

#include "engine/frame/Frame.h"

namespace dawn {

struct HttpListener::State {
    HttpServer server;
    event_base* events = event_base_new();
    evhttp* http = evhttp_new(events);
    std::string address;
    std::map<evhttp_connection*, int64_t> waiting;  // for an answer; gone when the caller hung up
    int64_t questions = 0;
    Lifetime life;

    ~State() {
        life.End();
        evhttp_free(http);
        event_base_free(events);
    }

    void Ask(evhttp_request* request) {
        evhttp_connection* caller = evhttp_request_get_connection(request);
        evhttp_connection_set_closecb(
            caller, [](evhttp_connection* closed, void* state) { static_cast<State*>(state)->waiting.erase(closed); },
            this);
        int64_t question = waiting[caller] = ++questions;

        HttpMethod method = evhttp_request_get_command(request) == EVHTTP_REQ_HEAD ? HttpMethod::Head : HttpMethod::Get;
        Timed<HttpResponse> answer = server({.url = address + evhttp_request_get_uri(request), .method = method});
        CallAfter(life, std::max(answer.after, 0.0), [=, this, response = std::move(answer.value)] {
            auto found = waiting.find(caller);
            if (found == waiting.end() || found->second != question) return;
            waiting.erase(found);
            if (response.outcome == HttpOutcome::NoConnection) evhttp_connection_free(caller);
            else Reply(request, response);
        });
    }

    static void Reply(evhttp_request* request, const HttpResponse& response) {
        for (const auto& [name, value] : response.headers) {
            evhttp_add_header(evhttp_request_get_output_headers(request), name.c_str(), value.c_str());
        }
        evbuffer* body = evbuffer_new();
        evbuffer_add(body, response.body.data(), response.body.size());
        evhttp_send_reply(request, response.status, nullptr, body);
        evbuffer_free(body);
    }
};

HttpListener::HttpListener(HttpServer server, int port) : state(std::make_unique<State>()) {
    state->server = std::move(server);
    evhttp_set_allowed_methods(state->http, EVHTTP_REQ_GET | EVHTTP_REQ_HEAD);
    evhttp_set_gencb(
        state->http, [](evhttp_request* request, void* state) { static_cast<State*>(state)->Ask(request); },
        state.get());

    evhttp_bound_socket* bound = evhttp_bind_socket_with_handle(state->http, "127.0.0.1", static_cast<uint16_t>(port));
    if (!bound) throw InvalidOperation("port " + std::to_string(port) + " is taken");
    sockaddr_in name{};
    socklen_t size = sizeof name;
    getsockname(evhttp_bound_socket_get_fd(bound), reinterpret_cast<sockaddr*>(&name), &size);
    state->address = "http://127.0.0.1:" + std::to_string(ntohs(name.sin_port));

    Frame::Get().On(FrameStep::Events).Subscribe(state->life, [state = state.get()] {
        event_base_loop(state->events, EVLOOP_NONBLOCK);
    });
}

HttpListener::~HttpListener() = default;

std::string HttpListener::Address() const { return state->address; }

}  // namespace dawn
