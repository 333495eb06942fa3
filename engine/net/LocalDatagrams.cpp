/*
 * Stands in for the network with hosts registered by Serve: names and addresses found among them
 * are answered from memory, and all else goes to others if there is one.
 */
#include "engine/net/LocalDatagrams.h"

#include <algorithm>

namespace dawn {

void LocalDatagrams::Serve(std::string host, std::vector<NetAddress> addresses, DatagramServer server) {
    hosts.push_back({std::move(host), std::move(addresses), std::move(server)});
}

Task<std::vector<NetAddress>> LocalDatagrams::LookUp(std::string name, CancellationToken cancel) {
    auto host = std::ranges::find(hosts, name, &Host::name);
    if (host == hosts.end() && others) return others->LookUp(std::move(name), std::move(cancel));
    // An unknown name gives an empty list, as with the real resolver.
    return AnswerWith<std::vector<NetAddress>>({host == hosts.end() ? std::vector<NetAddress>() : host->addresses},
                                               cancel);
}

Task<std::optional<Datagram>> LocalDatagrams::Ask(NetAddress address, uint16_t port, Datagram question, double seconds,
                                                  CancellationToken cancel) {
    auto host =
        std::ranges::find_if(hosts, [&](const Host& h) { return std::ranges::count(h.addresses, address) > 0; });
    if (host == hosts.end() && others) {
        return others->Ask(std::move(address), port, std::move(question), seconds, std::move(cancel));
    }
    // Silence takes the whole time limit, as it would for a real question. With a limit of 3
    // seconds, an answer due after 3 still counts, while one due after 3.5 becomes nothing at 3.
    Timed<std::optional<Datagram>> answer{std::nullopt, seconds};
    if (host != hosts.end()) {
        Timed<Datagram> given = host->server(address, question);
        if (given.after <= seconds) answer = {std::move(given.value), given.after};
    }
    return AnswerWith(std::move(answer), cancel);
}

}  // namespace dawn
