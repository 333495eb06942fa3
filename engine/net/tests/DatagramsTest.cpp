/*
 * Tests datagrams over real loopback sockets and then over hosts inside the program. Mirror is the
 * far end of the real ones, and it answers only when a test calls it, so that silence can be
 * tested as well. The tests turn the frames themselves until a task is done or their rounds run
 * out.
 */
#include "engine/net/LocalDatagrams.h"

#include <gtest/gtest.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <thread>

#include "engine/frame/Frame.h"

namespace dawn {
namespace {

// Answers every datagram with its bytes in reverse.
struct Mirror {
    int id = socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK, 0);
    uint16_t port = 0;

    Mirror() {
        // The port stays zero here, so bind lets the system choose a free one, and getsockname
        // then tells which.
        sockaddr_in name{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof name;
        bind(id, reinterpret_cast<sockaddr*>(&name), size);
        getsockname(id, reinterpret_cast<sockaddr*>(&name), &size);
        port = ntohs(name.sin_port);
    }
    ~Mirror() { close(id); }
    void Answer() {
        uint8_t bytes[64];
        sockaddr_in from;
        socklen_t size = sizeof from;
        ssize_t count = recvfrom(id, bytes, sizeof bytes, 0, reinterpret_cast<sockaddr*>(&from), &size);
        // The socket doesn't block, so a count below zero mostly means that nothing has come yet,
        // and a later round tries again.
        if (count < 0) return;
        std::reverse(bytes, bytes + count);
        sendto(id, bytes, static_cast<size_t>(count), 0, reinterpret_cast<sockaddr*>(&from), size);
    }
};

struct DatagramsTest : testing::Test {
    Frame frame;
    NetDatagrams net;

    template <class T>
    T Finish(Task<T> task, Callback<void()> meanwhile = nullptr) {
        // The rounds are bounded, so a task that never ends can't hang the test.
        for (int i = 0; i < 1000 && !task.IsDone(); ++i) {
            frame.Run(0.01);
            if (meanwhile) meanwhile();
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
        }
        return task.Result();
    }
};

TEST_F(DatagramsTest, AsksOneAddressAndWaitsOnlySoLong) {
    Mirror mirror;
    NetAddress here{127, 0, 0, 1};
    EXPECT_EQ(Finish(net.Ask(here, mirror.port, {1, 2, 3}), [&] { mirror.Answer(); }), (Datagram{3, 2, 1}));
    // Nobody calls Answer here, so the question gets no reply and the 0.05 seconds run out.
    EXPECT_EQ(Finish(net.Ask(here, mirror.port, {1}, 0.05)), std::nullopt);
    EXPECT_EQ(Finish(net.Ask({1, 2, 3}, mirror.port, {1})), std::nullopt) << "not an address";
}

TEST_F(DatagramsTest, KnowsThisMachineByName) {
    std::vector<NetAddress> found = Finish(net.LookUp("localhost"));
    EXPECT_NE(std::ranges::find(found, NetAddress{127, 0, 0, 1}), found.end());
    // Given up while the resolver is at it.
    (void)net.LookUp("somewhere.invalid");
}

TEST_F(DatagramsTest, HostsInsideTheProgramAnswerToo) {
    LocalDatagrams local;
    NetAddress first{10, 0, 0, 1}, second{10, 0, 0, 2};
    local.Serve("time", {first, second}, [=](const NetAddress& asked, const Datagram&) {
        // The default wait is 3 seconds: 4.0 comes too late and 0.1 in time.
        return Timed<Datagram>{{5}, asked == first ? 4.0 : 0.1};
    });
    auto finish = [&](auto task) {
        // 20 frames of 0.2 play 4 seconds, which is past that wait.
        for (int i = 0; i < 20; ++i) frame.Run(0.2);
        return task.Result();
    };
    EXPECT_EQ(finish(local.LookUp("time")), (std::vector{first, second}));
    EXPECT_TRUE(finish(local.LookUp("elsewhere")).empty());
    EXPECT_EQ(finish(local.Ask(first, 123, {1})), std::nullopt) << "too late";
    EXPECT_EQ(finish(local.Ask(second, 123, {1})), Datagram{5});
}

}  // namespace
}  // namespace dawn
