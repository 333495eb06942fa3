#pragma once

namespace dawn {

class IAds;
class IAnalyticsSink;
class IAttribution;
class IDatagrams;
class IGameServices;
class IHttpClient;
class INotificationCenter;
class IOnlineServices;
class IPlatformStore;
class ISocial;
class IStoreReview;
class IStoreUpdate;

// Everything that the game talks to beyond the machine it runs on. The program has one; a test has its own
// (StandIns.h).
//
//     Outside::Get().ads.Show(unit);
struct Outside {
    static Outside& Get();

    IHttpClient& http;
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
