#pragma once

#include "framework/session/IGameCycle.h"
#include "framework/ui/testing/ScreenTest.h"
#include "game/app/App.h"
#include "game/clans/ClanChat.h"
#include "game/clans/ClanController.h"
#include "game/clans/ClanSupport.h"
#include "game/modules/Center.h"
#include "game/modules/ConstructionController.h"
#include "game/resources/CurrencyProviders.h"
#include "gameserver/GameServer.h"

namespace dawn {

// A game whose server the test has in hand, and another player there.
class ClanTest : public PlayingTest {
protected:
    // The server lets clans compete in what is counted by `clash`.
    explicit ClanTest(const std::string& clash = "gem_counter")
        : PlayingTest({.dataFolder = FreshFolder(), .seed = 1}),
          server({.folder = host.device.dataFolder + "/test_server", .salt = Settings().Salt(), .clashes = {clash}}) {
        host.outside.http.Serve("http://test/", server.Serving());
        App::Initialize({.skipTutorials = true, .server = "http://test/"});
        Pass(12);
    }

    template <class T>
    T Wait(Task<T> task, double seconds = 6) {
        Pass(seconds);
        return task.Result();
    }
    static ClanController& Clan() { return *ClanController::Get(); }
    static ClanEventsController& Events() { return *ClanEventsController::Get(); }
    static ClanSupportController& Support() { return *ClanSupportController::Get(); }
    static ClanChatController& Chat() { return *ClanChatController::Get(); }
    void Found(const std::string& name) {
        ASSERT_TRUE(Wait(Clan().CreateClan(name, "Fox|Red", "Come in.", 1)).isValid);
    }
    // The friend joins the player's clan.
    void Invite() {
        ASSERT_TRUE(Wait(other->Register("Friend <b>", 2), 1).isValid);
        ASSERT_TRUE(Wait(other->ClanJoinRequest(Clan().Id()), 1).isValid);
    }

    // The player begins anew, on that server.
    void PlayOn(GameServer& there) {
        ServicesRegistry::Get<IGameCycle>()->TryCreateAutoSave();
        host.outside.http.Serve("http://test/", there.Serving());
        ServicesRegistry::Get<IGameCycle>()->Continue();
        Pass(20);
    }

    struct Settings : IServerSettingsConfig {
        std::string Path() const override { return "http://test/"; }
        std::string Salt() const override { return "a cup of water at noon"; }
    };
    GameServer server;
    std::shared_ptr<QuillonServerUser> other = std::make_shared<QuillonServerUser>("other device", "1.0.0", Settings());
    Lifetime life;
};

}  // namespace dawn
