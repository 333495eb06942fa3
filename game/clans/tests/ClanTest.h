/*
 * Runs a whole game against a GameServer inside the test, with no network between them. The host's
 * http is pointed at the server before the app starts, and both use the same salt. Tests start a
 * task and let game time pass in `Wait`, while `other` talks to the server as a second user
 * without a game of its own. `PlayOn` moves the running game to another server, and `Change`
 * rewrites chosen answers on their way back.
 */
#pragma once

#include <functional>

#include "engine/system/Files.h"
#include "engine/system/Hash.h"
#include "engine/system/Signature.h"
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
#include "gameserver/protocol/Asker.h"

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

    // Passes the full time even when the task is done sooner, so what the game does meanwhile has
    // happened too when the result is read.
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
        // The save is made before the address is switched, so it holds what was reached on the
        // server that is being left.
        ServicesRegistry::Get<IGameCycle>()->TryCreateAutoSave();
        host.outside.http.Serve("http://test/", there.Serving());
        ServicesRegistry::Get<IGameCycle>()->Continue();
        Pass(20);
    }

    // The server answers such questions with what the test makes of its answers.
    void Change(const std::string& action, std::function<void(std::string& json)> change) {
        host.outside.http.Serve("http://test/", [this, action, change](const HttpRequest& request) {
            Timed<HttpResponse> answer = server.Serving()(request);
            if (request.url.find("action=" + action + "&") == std::string::npos) return answer;
            std::string& body = answer.value.body;
            std::string json = body.substr(body.find("&json=") + 6);
            change(json);
            // The hash covers the json and the salt, so it has to be made again after the change.
            body = "hash=" + Md5(json + Settings().Salt()) + "&json=" + json;
            const size_t sign = request.url.find("&sign=") + 6;
            const std::string signature = request.url.substr(sign, request.url.find('&', sign) - sign);
            const SigningKey key(Sha256(*ReadFile(host.device.dataFolder + "/test_server/key")));
            // The signature covers the request's own sign and the new body, so it is made last,
            // with the key from the test server's folder.
            answer.value.headers = {{"Sign", key.Sign(SignedAnswer(signature, body))}};
            return answer;
        });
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
