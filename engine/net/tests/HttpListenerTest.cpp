/*
 * Puts an HttpListener under hostile, slow and oversized traffic and checks that an ordinary
 * client still gets its answer and that frames stay short. Raw sockets made by Connect play the
 * rude callers, while the HttpClient plays the polite one. Listener and client share the fixture's
 * frame, which moves on only when a test runs it. Ask does so and measures each frame on the way.
 */
#include "engine/net/HttpListener.h"

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <thread>

#include "engine/frame/Frame.h"
#include "engine/net/HttpClient.h"

namespace dawn {
namespace {

using Clock = std::chrono::steady_clock;

// `questions` stands before the listener, whose callback counts in it, so it is there before the
// first call and outlives the listener.
struct HttpListenerTest : testing::Test {
    Frame frame;
    int questions = 0;
    HttpListener listener{[this](const HttpRequest&) {
        ++questions;
        return Timed<HttpResponse>{{.body = "hello"}, 0};
    }};
    HttpClient http;

    // From another address than the polite ones have.
    int Connect(const char* from = "127.0.0.2") const {
        // Without blocking, connect returns before the connection stands, so one thread can open
        // hundreds in a row. An early send may fail and is tried again in a later round.
        const int caller = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0);
        sockaddr_in here{.sin_family = AF_INET},
            there{.sin_family = AF_INET, .sin_port = htons(static_cast<uint16_t>(listener.Port()))};
        inet_pton(AF_INET, from, &here.sin_addr);
        inet_pton(AF_INET, "127.0.0.1", &there.sin_addr);
        // Binding before connecting sets the address that the listener sees as the caller's.
        bind(caller, reinterpret_cast<sockaddr*>(&here), sizeof here);
        connect(caller, reinterpret_cast<sockaddr*>(&there), sizeof there);
        return caller;
    }
    // Plays on until the answer is there, and gives the longest frame.
    std::chrono::duration<double, std::milli> Ask(std::string& answer) {
        std::chrono::duration<double, std::milli> longest{0};
        const Task<HttpResponse> task = http.Send({listener.Address() + "/", HttpMethod::Get, 10});
        // The end is measured in real time, since the frames are told 0.01 seconds whatever they
        // really take.
        const auto end = Clock::now() + std::chrono::seconds(10);
        while (!task.IsDone() && Clock::now() < end) {
            const auto start = Clock::now();
            frame.Run(0.01);
            longest = std::max<decltype(longest)>(longest, Clock::now() - start);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        // Empty means no answer in time, but also an answer without a body, such as a failed one.
        answer = task.IsDone() ? task.Result().body : "";
        return longest;
    }
};

TEST_F(HttpListenerTest, NobodyOutsideEndsOrSlowsTheGame) {
    // The blank line ends a question. `headers` grows from `line` alone and never gets one, so its
    // request stays unfinished.
    const std::string line = "GET / HTTP/1.1\r\nHost: a\r\n", question = line + "\r\n";
    std::string pipeline, headers = line;
    for (int i = 0; i < 500; ++i) pipeline += question;
    while (headers.size() < 8'000'000) headers += "Many: " + std::string(100, 'x') + "\r\n";
    const struct {
        const char* what;
        std::string bytes;
        int connections;
        bool isHangingUp;
    } attacks[] = {
        {"500 questions at once, and gone", pipeline, 1, true},
        {"many who ask and are gone", question, 200, true},
        {"an address without end", "GET /" + std::string(8'000'000, 'a'), 4, false},
        {"headers without end", headers, 4, false},
        {"a body without end",
         "GET / HTTP/1.1\r\nHost: a\r\nContent-Length: 9000000\r\n\r\n" + std::string(9'000'000, 'b'), 4, false},
        {"many who say nothing", "", 1100, false},
        {"noise", std::string("\0\xff\r\n\r\nGET\r\n", 12), 20, false},
    };
    for (const auto& attack : attacks) {
        std::vector<int> callers;
        for (int i = 0; i < attack.connections; ++i) callers.push_back(Connect());
        std::vector<size_t> sent(callers.size());
        for (int round = 0; round < 50; ++round) {
            for (size_t i = 0; i < callers.size(); ++i) {
                // A socket may take only part of the bytes, so each caller goes on from where its
                // last send stopped.
                const std::string_view rest = std::string_view(attack.bytes).substr(sent[i]);
                // Without MSG_NOSIGNAL, a send to a connection that the listener has closed would
                // raise SIGPIPE and end the whole test.
                const ssize_t count = rest.empty() ? 0 : send(callers[i], rest.data(), rest.size(), MSG_NOSIGNAL);
                if (count > 0) sent[i] += static_cast<size_t>(count);
            }
            // Ten rounds of sending come first, so that there are questions to leave behind. With
            // `callers` empty, the other rounds do nothing.
            if (attack.isHangingUp && round == 10) {
                for (int caller : callers) close(caller);
                callers.clear();
            }
        }
        std::string answer;
        // The attackers that don't hang up are still connected while the polite client asks. The
        // limit is 50 milliseconds for the longest single frame, not for the whole answer.
        EXPECT_LT(Ask(answer).count(), 50) << attack.what;
        EXPECT_EQ(answer, "hello") << attack.what;
        for (int caller : callers) close(caller);
    }
}

// From more addresses than there is room for, or from the player's own, each with a byte now and then.
TEST_F(HttpListenerTest, SlowConnectionsLockNobodyOut) {
    for (const auto& [addresses, first] : {std::pair{20, "127.0.1."}, {1, "127.0.0."}}) {
        std::vector<int> callers;
        // 32 connections come from each address: caller 33 has 33 / 32 = 1 and so comes from
        // 127.0.1.2. The first case makes 640 connections, the second 32.
        for (int i = 0; i < addresses * 32; ++i)
            callers.push_back(Connect((first + std::to_string(1 + i / 32)).c_str()));
        const auto start = Clock::now();
        std::string answer;
        // An Ask that brings nothing is tried again, with one more byte from each slow caller in
        // between. One Ask can take 10 seconds, so the 20 are checked only between them.
        while (answer.empty() && Clock::now() - start < std::chrono::seconds(20)) {
            for (const int caller : callers) (void)send(caller, "G", 1, MSG_NOSIGNAL);
            Ask(answer);
        }
        EXPECT_EQ(answer, "hello") << first;
        EXPECT_LT(Clock::now() - start, std::chrono::seconds(8)) << first;
        for (const int caller : callers) close(caller);
    }
}

TEST_F(HttpListenerTest, AnAnswerWithoutEndIsGivenUp) {
    HttpListener endless(
        [](const HttpRequest&) { return Timed<HttpResponse>{{.body = std::string(3'000'000, 'x')}, 0}; });
    // The body is three times the size limit, so the client has to stop on the way and may keep at
    // most the limit.
    const Task<HttpResponse> task = http.Send({.url = endless.Address() + "/", .sizeLimit = 1'000'000});
    for (int i = 0; i < 3000 && !task.IsDone(); ++i) {
        frame.Run(0.01);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_EQ(task.Result().outcome, HttpOutcome::Failure);
    EXPECT_LE(task.Result().body.size(), 1'000'000u);
}

TEST_F(HttpListenerTest, AFrameAnswersSomeAndTheRestWaits) {
    HttpListener slow([this](const HttpRequest&) {
        ++questions;
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return Timed<HttpResponse>{{.body = "done"}, 0};
    });
    std::vector<Task<HttpResponse>> answers;
    for (int i = 0; i < 20; ++i) answers.push_back(http.Send({slow.Address() + "/"}));
    // Gives all 20 questions time to arrive, so that the one frame after it could find them all
    // waiting.
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    frame.Run(0.01);
    EXPECT_GE(questions, 1);
    // Each answer takes at least a millisecond, so a frame that answered everything would count
    // 20. Only `slow` is asked here, so the shared counter holds nothing else.
    EXPECT_LE(questions, 3);
    const auto all = WhenAll(answers);
    for (int i = 0; i < 2000 && !all.IsDone(); ++i) {
        frame.Run(0.01);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    for (const auto& answer : answers) EXPECT_EQ(answer.Result().body, "done");
}

}  // namespace
}  // namespace dawn
