#pragma once

#include <string>
#include <vector>

#include "engine/net/Datagrams.h"
#include "engine/tasks/Script.h"

namespace dawn {

using DatagramServer = Callback<Timed<Datagram>(const NetAddress& asked, const Datagram& question)>;

// Hosts inside the program that answer datagrams.
class LocalDatagrams : public IDatagrams {
public:
    // Other names and addresses go to `others`, or are unknown.
    explicit LocalDatagrams(IDatagrams* others = nullptr) : others(others) {}

    void Serve(std::string host, std::vector<NetAddress> addresses, DatagramServer server);

    Task<std::vector<NetAddress>> LookUp(std::string host, CancellationToken cancel = {}) override;
    Task<std::optional<Datagram>> Ask(NetAddress address, uint16_t port, Datagram question, double seconds = 3,
                                      CancellationToken cancel = {}) override;

private:
    struct Host {
        std::string name;
        std::vector<NetAddress> addresses;
        DatagramServer server;
    };
    IDatagrams* others;
    std::vector<Host> hosts;
};

}  // namespace dawn
