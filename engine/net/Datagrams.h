#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/tasks/Task.h"

namespace dawn {

// The bytes of an IPv4 address (4) or an IPv6 address (16).
using NetAddress = std::vector<uint8_t>;
using Datagram = std::vector<uint8_t>;

// Names of hosts, and single questions by UDP.
class IDatagrams {
public:
    virtual ~IDatagrams() = default;
    // Gives the addresses in the resolver's order; none for a name that it doesn't know, or still looks for after
    // LookUpLimit.
    static constexpr double LookUpLimit = 3;  // seconds
    virtual Task<std::vector<NetAddress>> LookUp(std::string host, CancellationToken cancel = {}) = 0;
    // Gives the first answer of that address, or nothing when there is none in time.
    virtual Task<std::optional<Datagram>> Ask(NetAddress address, uint16_t port, Datagram question, double seconds = 3,
                                              CancellationToken cancel = {}) = 0;
};

// The real network.
class NetDatagrams : public IDatagrams {
public:
    Task<std::vector<NetAddress>> LookUp(std::string host, CancellationToken cancel = {}) override;
    Task<std::optional<Datagram>> Ask(NetAddress address, uint16_t port, Datagram question, double seconds = 3,
                                      CancellationToken cancel = {}) override;
};

}  // namespace dawn
