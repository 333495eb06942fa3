/*
 * Looks up host names and asks single UDP questions without holding up a frame. Both methods are
 * coroutines that hand the work to the system and then wait until it is finished, the time is up
 * or the caller cancels. LookUp leaves the search to the C library's asynchronous resolver and
 * copies out what it found. Ask opens a non-blocking socket for its one question and looks for the
 * answer once a frame.
 */
#include "engine/net/Datagrams.h"

#include <netdb.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>
#include <memory>

#include "engine/frame/Frame.h"

namespace dawn {

namespace {

// A question to the resolver, which works on while the game does.
struct LookingUp {
    // The request points into host and hints, so the object must stay where it is while the
    // resolver works.
    std::string host;
    addrinfo hints{};
    gaicb request{};

    explicit LookingUp(std::string name) : host(std::move(name)) {
        // Without a socket type the resolver would list an address once for each kind of socket.
        hints.ai_socktype = SOCK_DGRAM;
        request.ar_name = host.c_str();
        request.ar_request = &hints;
        gaicb* list[] = {&request};
        if (getaddrinfo_a(GAI_NOWAIT, list, 1, nullptr) != 0) throw InvalidOperation("the resolver is busy");
    }
    bool IsDone() const { return gai_error(const_cast<gaicb*>(&request)) != EAI_INPROGRESS; }
};

struct GiveUp {
    void operator()(LookingUp* looking) const {
        // The resolver may be writing into it: then it stays.
        if (!looking->IsDone() && gai_cancel(&looking->request) != EAI_CANCELED) return;
        if (looking->request.ar_result) freeaddrinfo(looking->request.ar_result);
        delete looking;
    }
};

struct Socket {
    int id;
    explicit Socket(int family) : id(socket(family, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0)) {}
    Socket(const Socket&) = delete;
    ~Socket() {
        if (id >= 0) close(id);
    }
};

// On a UDP socket connect sends nothing. It fixes the peer, so that recv takes datagrams from that
// address and port only, and a refusal comes back as an error. Any size but 4 is read as 16 bytes,
// so the caller must check the size first.
bool Connect(const Socket& socket, const NetAddress& address, uint16_t port) {
    if (address.size() == 4) {
        sockaddr_in to{.sin_family = AF_INET, .sin_port = htons(port)};
        std::memcpy(&to.sin_addr, address.data(), 4);
        return connect(socket.id, reinterpret_cast<sockaddr*>(&to), sizeof to) == 0;
    }
    sockaddr_in6 to{.sin6_family = AF_INET6, .sin6_port = htons(port)};
    std::memcpy(&to.sin6_addr, address.data(), 16);
    return connect(socket.id, reinterpret_cast<sockaddr*>(&to), sizeof to) == 0;
}

}  // namespace

Task<std::vector<NetAddress>> NetDatagrams::LookUp(std::string host, CancellationToken cancel) {
    std::unique_ptr<LookingUp, GiveUp> looking(new LookingUp(std::move(host)));
    const double end = RealTime::Now() + LookUpLimit;
    co_await Until([looking = looking.get(), end] { return looking->IsDone() || RealTime::Now() > end; }, cancel);

    std::vector<NetAddress> addresses;
    // After the limit the resolver may still be writing, so the result is read only when it is
    // done. A failed search is done too, and leaves an empty list.
    if (!looking->IsDone()) co_return addresses;
    for (const addrinfo* found = looking->request.ar_result; found; found = found->ai_next) {
        const uint8_t* bytes;
        size_t count;
        if (found->ai_family == AF_INET) {
            bytes = reinterpret_cast<const uint8_t*>(&reinterpret_cast<sockaddr_in*>(found->ai_addr)->sin_addr);
            count = 4;
        } else if (found->ai_family == AF_INET6) {
            bytes = reinterpret_cast<const uint8_t*>(&reinterpret_cast<sockaddr_in6*>(found->ai_addr)->sin6_addr);
            count = 16;
        } else {
            continue;
        }
        addresses.emplace_back(bytes, bytes + count);
    }
    co_return addresses;
}

Task<std::optional<Datagram>> NetDatagrams::Ask(NetAddress address, uint16_t port, Datagram question, double seconds,
                                                CancellationToken cancel) {
    if (address.size() != 4 && address.size() != 16) co_return std::nullopt;
    Socket socket(address.size() == 4 ? AF_INET : AF_INET6);
    if (!Connect(socket, address, port)) co_return std::nullopt;
    if (send(socket.id, question.data(), question.size(), 0) < 0) co_return std::nullopt;

    double end = RealTime::Now() + seconds;
    Datagram answer(2048);
    while (RealTime::Now() < end) {
        co_await NextFrame(cancel);
        ssize_t size = recv(socket.id, answer.data(), answer.size(), 0);
        // An empty datagram counts as an answer. EAGAIN means that nothing has come yet, so the
        // next frame looks again.
        if (size >= 0) {
            answer.resize(static_cast<size_t>(size));
            co_return answer;
        }
        if (errno != EAGAIN) break;  // nobody listens there
    }
    co_return std::nullopt;
}

}  // namespace dawn
