/*
 * Serves HTTP with libmicrohttpd, whose own thread takes in the questions while the frames answer
 * them. Begin makes a Question, and Carry queues it once it is whole and suspends its connection.
 * AnswerSome asks the server in a frame, and Give stores the response and resumes the connection,
 * so that Carry runs again and sends it; End deletes the Question. The mutex guards the queue, the
 * waiting questions and the table of callers. A second task in the frames hangs up on callers who
 * take too long.
 */
#include "engine/net/HttpListener.h"

#include <arpa/inet.h>
#include <ifaddrs.h>
#include <microhttpd.h>
#include <net/if.h>
#include <netinet/in.h>

#include <chrono>
#include <csignal>
#include <deque>
#include <map>
#include <mutex>
#include <set>

#include "engine/frame/Frame.h"

namespace dawn {

namespace {

constexpr std::chrono::milliseconds TimeInFrame{2};
constexpr unsigned MostConnections = 512, MostOfOneAddress = 32, SecondsIdle = 15;
// A question must be whole by then, and an answer taken, however busily somebody sends. Where there is little room
// left, nobody has that long.
constexpr std::chrono::seconds LongestTransfer{10}, WhenCrowded{2};
// Both lie below the limits of 512 and 32 connections, so that slow callers lose their places
// before newcomers are turned away.
constexpr size_t Crowd = 256, CrowdOfOneAddress = 24;
constexpr size_t BytesOfQuestion = 32 * 1024;  // with its headers

// How others in the same network find this machine.
std::string AddressInNetwork() {
    // Stays so when no IPv4 interface is up besides the loopback; otherwise the first one found
    // counts.
    std::string found = "127.0.0.1";
    ifaddrs* all = nullptr;
    if (getifaddrs(&all) != 0) return found;
    for (const ifaddrs* each = all; each; each = each->ifa_next) {
        if (!each->ifa_addr || each->ifa_addr->sa_family != AF_INET) continue;
        if ((each->ifa_flags & IFF_LOOPBACK) || !(each->ifa_flags & IFF_UP)) continue;
        char text[INET_ADDRSTRLEN];
        found = inet_ntop(AF_INET, &reinterpret_cast<const sockaddr_in*>(each->ifa_addr)->sin_addr, text, sizeof text);
        break;
    }
    freeifaddrs(all);
    return found;
}

}  // namespace

struct HttpListener::State {
    // What a caller asks, until he has his answer.
    struct Question {
        HttpRequest request;
        HttpResponse response;
        // Null until Carry's first call, which is how Carry tells the headers from the whole
        // question.
        MHD_Connection* connection = nullptr;
        enum { Arriving, Waiting, Answered } step = Arriving;
    };

    HttpServer server;
    MHD_Daemon* daemon = nullptr;
    std::string address;
    int port = 0;
    Lifetime life;

    std::mutex mutex;  // for what follows
    // The ones that no frame has taken yet; they are in asked too. The pointers stay valid because
    // libmicrohttpd doesn't end a request, and so doesn't call End, while its connection is
    // suspended.
    std::deque<Question*> arrived;
    std::set<Question*> asked;  // these wait for an answer: their connections stand still
    using Clock = std::chrono::steady_clock;
    struct Caller {
        int socket = -1;
        in_addr_t from = 0;
        Clock::time_point since;  // when it was the caller's turn
        bool isWaiting = false;   // it is ours
    };
    std::map<MHD_Connection*, Caller> callers;
    bool isLeaving = false;

    // The order matters. First the frames' callbacks end, so that no late Give comes. Then
    // isLeaving keeps Carry from suspending more, and the suspended connections are resumed, which
    // libmicrohttpd demands before it stops. The mutex must be free again by then, because
    // stopping waits for the thread, and End and Come lock it there.
    ~State() {
        life.End();
        if (!daemon) return;
        {
            const std::lock_guard lock(mutex);
            isLeaving = true;
            for (Question* question : asked) Release(*question, HttpResponse::NoConnection());
        }
        MHD_stop_daemon(daemon);
    }

    // ---- in the thread ----

    static in_addr AddressOf(MHD_Connection* connection) {
        const auto* from = MHD_get_connection_info(connection, MHD_CONNECTION_INFO_CLIENT_ADDRESS);
        return from ? reinterpret_cast<const sockaddr_in*>(from->client_addr)->sin_addr : in_addr{};
    }
    static void Come(void* self, MHD_Connection* connection, void**, MHD_ConnectionNotificationCode code) {
        auto& state = *static_cast<State*>(self);
        const std::lock_guard lock(state.mutex);
        if (code == MHD_CONNECTION_NOTIFY_CLOSED) {
            // Once closed, the socket's number may be given to something else, so HangUpOnTheSlow
            // must no longer find it here.
            state.callers.erase(connection);
        } else {
            const int socket = MHD_get_connection_info(connection, MHD_CONNECTION_INFO_CONNECTION_FD)->connect_fd;
            state.callers[connection] = {socket, AddressOf(connection).s_addr, Clock::now()};
        }
    }
    // The caller holds the mutex.
    void SetWaiting(MHD_Connection* connection, bool isWaiting) {
        const auto caller = callers.find(connection);
        if (caller == callers.end()) return;
        // The clock starts anew at each change of turn, so the time that the server takes is not
        // counted against the caller.
        caller->second.since = Clock::now();
        caller->second.isWaiting = isWaiting;
    }

    // What this returns is the context that Carry and End get. The url is only the path as it was
    // sent; AnswerSome puts the machine's address before it.
    static void* Begin(void*, const char* address, MHD_Connection* connection) {
        auto* question = new Question;
        question->request.url = address;  // without the machine's
        const in_addr from = AddressOf(connection);
        char text[INET_ADDRSTRLEN] = "?";
        inet_ntop(AF_INET, &from, text, sizeof text);
        question->request.from = text;
        return question;
    }
    static void End(void* self, MHD_Connection* connection, void** question, MHD_RequestTerminationCode) {
        {
            auto& state = *static_cast<State*>(self);
            const std::lock_guard lock(state.mutex);
            // A connection may be kept for another question, whose time starts here.
            state.SetWaiting(connection, false);
        }
        delete static_cast<Question*>(*question);
        *question = nullptr;
    }

    // Comes when the headers are there, once more for the question as a whole, and again with the answer.
    static MHD_Result Carry(void* self, MHD_Connection* connection, const char*, const char* method, const char*,
                            const char*, size_t* bodySize, void** context) {
        auto& state = *static_cast<State*>(self);
        auto& question = *static_cast<Question*>(*context);
        const std::string_view name = method;
        // MHD_NO closes the connection without an answer. A body is refused even with GET.
        if (*bodySize > 0 || (name != "GET" && name != "HEAD")) return MHD_NO;
        question.request.method = name == "HEAD" ? HttpMethod::Head : HttpMethod::Get;
        if (question.step == Question::Answered) return Reply(connection, question.response);
        if (question.step == Question::Waiting) return MHD_YES;
        if (!question.connection) {
            question.connection = connection;
            // Without a reply queued, MHD_YES means to go on reading and call again.
            return MHD_YES;
        }
        // Held until the connection is suspended. Otherwise a frame could answer and resume it
        // before the suspension, and it would then stand still for good.
        const std::lock_guard lock(state.mutex);
        if (state.isLeaving) return MHD_NO;
        question.step = Question::Waiting;
        state.arrived.push_back(&question);
        state.asked.insert(&question);
        state.SetWaiting(connection, true);
        MHD_suspend_connection(connection);
        return MHD_YES;
    }

    static MHD_Result Reply(MHD_Connection* connection, const HttpResponse& response) {
        // The caller sees the connection close with no status at all.
        if (response.outcome == HttpOutcome::NoConnection) return MHD_NO;
        // The copy makes the reply independent of the Question, which End deletes. Queuing takes a
        // reference of its own, so ours is given up whatever the result.
        MHD_Response* reply = MHD_create_response_from_buffer(
            response.body.size(), const_cast<char*>(response.body.data()), MHD_RESPMEM_MUST_COPY);
        for (const auto& [name, value] : response.headers) MHD_add_response_header(reply, name.c_str(), value.c_str());
        const MHD_Result result = MHD_queue_response(connection, static_cast<unsigned>(response.status), reply);
        MHD_destroy_response(reply);
        return result;
    }

    // ---- in the frames ----

    void HangUpOnTheSlow() {
        const std::lock_guard lock(mutex);
        std::map<in_addr_t, size_t> ofAddress;
        for (const auto& [connection, caller] : callers) ++ofAddress[caller.from];
        for (const auto& [connection, caller] : callers) {
            // With 25 connections from one address, those have 2 seconds each while other callers
            // keep their 10. Above 256 in all, everybody has 2.
            const bool isCrowded = callers.size() > Crowd || ofAddress[caller.from] > CrowdOfOneAddress;
            const auto latest = Clock::now() - (isCrowded ? WhenCrowded : LongestTransfer);
            // Only shuts the socket down, because the descriptor belongs to libmicrohttpd, which
            // notices the end and closes it. Who waits for us is spared.
            if (!caller.isWaiting && caller.since < latest) shutdown(caller.socket, SHUT_RDWR);
        }
    }

    void AnswerSome() {
        const auto end = std::chrono::steady_clock::now() + TimeInFrame;
        // Takes at least one question if there is one. The time is checked only between questions,
        // so a slow server call can overrun it.
        do {
            Question* question = nullptr;
            {
                // Locked only to take the question, so that the thread can go on while the server
                // works.
                const std::lock_guard lock(mutex);
                if (arrived.empty()) return;
                question = arrived.front();
                arrived.pop_front();
            }
            question->request.url.insert(0, address);
            // The 500 remains unless the server returns an answer.
            Timed<HttpResponse> answer{HttpResponse::Refused(500), 0};
            Guarded("a question from outside", [&] { answer = server(question->request); });
            if (answer.after <= 0) {
                Give(*question, std::move(answer.value));
            } else {
                // The connection stays suspended meanwhile, so the question is still there when
                // the call comes.
                CallAfter(life, answer.after,
                          [this, question, response = std::move(answer.value)] { Give(*question, response); });
            }
        } while (std::chrono::steady_clock::now() < end);
    }

    void Give(Question& question, HttpResponse response) {
        const std::lock_guard lock(mutex);
        // Taken out first, so that the destructor doesn't release it a second time.
        asked.erase(&question);
        SetWaiting(question.connection, false);
        Release(question, std::move(response));
    }

    // Resuming must come last: the thread may call Carry at once, and it reads step and response
    // without the mutex. The caller of Release holds the mutex.
    static void Release(Question& question, HttpResponse response) {
        question.response = std::move(response);
        question.step = Question::Answered;
        MHD_resume_connection(question.connection);
    }
};

HttpListener::HttpListener(HttpServer server, int port, Reach reach) : state(std::make_unique<State>()) {
    std::signal(SIGPIPE, SIG_IGN);  // who hangs up before his answer ends nothing but that
    state->server = std::move(server);
    sockaddr_in name{};
    name.sin_family = AF_INET;
    name.sin_port = htons(static_cast<uint16_t>(port));
    name.sin_addr.s_addr = htonl(reach == Reach::Network ? INADDR_ANY : INADDR_LOOPBACK);
    const auto silent = [](void*, const char*, va_list) {};
    // The thread may call in before this returns, so the server is set above, while address and
    // port, which only the frames' side reads, can follow. The name given decides where to listen,
    // and being IPv4 it lets AddressOf read addresses as sockaddr_in.
    state->daemon = MHD_start_daemon(
        MHD_USE_EPOLL_INTERNAL_THREAD | MHD_ALLOW_SUSPEND_RESUME | MHD_USE_SUPPRESS_DATE_NO_CLOCK | MHD_USE_ERROR_LOG,
        static_cast<uint16_t>(port), nullptr, nullptr, &State::Carry, state.get(), MHD_OPTION_EXTERNAL_LOGGER,
        static_cast<MHD_LogCallback>(silent), nullptr, MHD_OPTION_SOCK_ADDR, &name, MHD_OPTION_URI_LOG_CALLBACK,
        &State::Begin, nullptr, MHD_OPTION_NOTIFY_COMPLETED, &State::End, state.get(), MHD_OPTION_NOTIFY_CONNECTION,
        &State::Come, state.get(), MHD_OPTION_CONNECTION_LIMIT, MostConnections, MHD_OPTION_PER_IP_CONNECTION_LIMIT,
        MostOfOneAddress, MHD_OPTION_CONNECTION_TIMEOUT, SecondsIdle, MHD_OPTION_CONNECTION_MEMORY_LIMIT,
        BytesOfQuestion, MHD_OPTION_END);
    if (!state->daemon) throw InvalidOperation("port " + std::to_string(port) + " is taken");
    // For port 0 this is the one that the system chose.
    state->port = MHD_get_daemon_info(state->daemon, MHD_DAEMON_INFO_BIND_PORT)->port;
    state->address =
        "http://" + (reach == Reach::Network ? AddressInNetwork() : "127.0.0.1") + ":" + std::to_string(state->port);
    Frame::Get().On(FrameStep::Events).Subscribe(state->life, [state = state.get()] { state->AnswerSome(); });
    Frame::Get().Every(state->life, 0.5, [state = state.get()] { state->HangUpOnTheSlow(); }, TimeKind::Unscaled);
}

// Defined here because the unique_ptr needs the whole State to delete it.
HttpListener::~HttpListener() = default;

std::string HttpListener::Address() const { return state->address; }
int HttpListener::Port() const { return state->port; }

}  // namespace dawn
