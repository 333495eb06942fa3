#pragma once

#include <string>

#include "engine/net/LocalDatagrams.h"
#include "engine/net/LocalHttp.h"
#include "engine/services/Ads.h"
#include "engine/services/Analytics.h"
#include "engine/services/Attribution.h"
#include "engine/services/GameServices.h"
#include "engine/services/NotificationCenter.h"
#include "engine/services/OnlineServices.h"
#include "engine/services/Outside.h"
#include "engine/services/PlatformStore.h"
#include "engine/services/StoreServices.h"

namespace dawn {

// Stands in for the services of the outside world, so that the whole game can be played without them. Each answers by
// its scripts: normally as a player would like it, after a short wait.
//
//     StandIns outside(folder);
//     outside.ads.loading.Next(false);
//     outside.http.Serve("http://game.local/", server);
class StandIns {
public:
    // The folder holds what the services remember. What nobody here serves goes to the network, if one is given.
    explicit StandIns(const std::string& folder, IHttpClient* network = nullptr, IDatagrams* datagrams = nullptr);
    ~StandIns();
    // Lets the answers that the game's start waits for come in the next frame, as nobody needs to wait for a stand-in.
    void AnswerAtOnce();
    StandIns(const StandIns&) = delete;
    StandIns& operator=(const StandIns&) = delete;

    EventLog events;

    LocalHttp http;
    LocalDatagrams datagrams;
    PlatformStoreStandIn store;
    StoreReviewStandIn review;
    StoreUpdateStandIn update;
    AdsStandIn ads;
    AnalyticsStandIn firstAnalytics{"first", events}, secondAnalytics{"second", events};
    AttributionStandIn attribution{events};
    SocialStandIn social{events};
    GameServicesStandIn gameServices;
    NotificationCenterStandIn notifications;
    OnlineServicesStandIn online;

private:
    Outside outside{http,        datagrams, store,        review,        update, ads, firstAnalytics, secondAnalytics,
                    attribution, social,    gameServices, notifications, online};
    Outside* previous;
};

}  // namespace dawn
