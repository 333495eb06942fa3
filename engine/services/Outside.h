#pragma once

namespace dawn {

class IAds;
class IAnalyticsSink;
class IAttribution;
class IDatagrams;
class IGameServices;
class INotificationCenter;
class IOnlineServices;
class IPlatformStore;
class ISocial;
class IStoreReview;
class IStoreUpdate;
class LocalHttp;

// Everything that the game talks to beyond the machine it runs on. The program has one; a test has its own
// (StandIns.h).
//
//     Outside::Get().ads.Show(unit);
struct Outside {
    static Outside& Get();

    LocalHttp& http;  // the program may serve addresses of its own there
    IDatagrams& datagrams;
    IPlatformStore& store;
    IStoreReview& review;
    IStoreUpdate& update;
    IAds& ads;
    IAnalyticsSink& firstAnalytics;
    IAnalyticsSink& secondAnalytics;
    IAttribution& attribution;
    ISocial& social;
    IGameServices& gameServices;
    INotificationCenter& notifications;
    IOnlineServices& online;
};

}  // namespace dawn
