#pragma once

#include <string>
#include <vector>

#include "engine/net/Datagrams.h"
#include "engine/scene/Behaviour.h"
#include "framework/time/ServerTimeController.h"

// Where the time comes from. DateTime() stands for no answer.
namespace dawn {

// Web sites tell the time with every answer.
class HTTPTime {
public:
    static constexpr double timeout = 6;  // seconds for each site
    static const std::vector<std::string> servers;

    // The first answer of all sites, which are asked at once.
    static Task<HttpTimeResponse> GetNetworkTime();
    static HttpTimeResponse NoAnswer();
    static Task<HttpTimeResponse> GetNetworkTime(std::string server);
};

// Time servers, by NTP version 3.
class NTPTime {
public:
    static constexpr double timeout = 3;  // seconds for each address
    static const std::vector<std::string> ntpServer;

    // Asks the address that answered last time, then all hosts at once.
    static Task<DateTime> GetNetworkTime();
    static Task<DateTime> GetTimeFromAddress(NetAddress address);
};

// A clock in a scene, apart from the game's time. It shows the device's time where no time server answers.
class NTPDate : public Behaviour {
public:
    // Asks anew, unless it is asking already.
    void Reset();

    bool IsTimeInitialized() const { return isTimeInitialized; }
    DateTime Date() const;

private:
    void OnWake() override { Reset(); }
    Task<> Refresh(CancellationToken cancel);

    bool isAsking = false, isTimeInitialized = false;
    DateTime ntpDate;
    double updateTime = 0;
};

}  // namespace dawn
