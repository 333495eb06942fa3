/*
 * Tests the HTTP client against a real listener on this machine, and then LocalHttp, which needs
 * no network. In HttpTest the path of a request chooses what Serve does: refuse, stay silent, hang
 * up or echo the path after a short wait. Finish runs the frames that carry both sides until the
 * task is done. The LocalHttp test counts its frames instead, so that it can look between two
 * moments.
 */
#include <gtest/gtest.h>

#include <thread>

#include "engine/frame/Frame.h"
#include "engine/net/HttpClient.h"
#include "engine/net/HttpListener.h"

namespace dawn {
namespace {

// Real connections, to a server on this machine.
struct HttpTest : testing::Test {
    Frame frame;
    HttpClient http;
    HttpListener listener{[this](const HttpRequest& request) { return Serve(request); }};

    Timed<HttpResponse> Serve(const HttpRequest& request) {
        // The request holds the whole URL, so the listener's own address is cut off to leave the
        // path.
        std::string path = request.url.substr(listener.Address().size());
        if (path == "/missing") return {HttpResponse::Refused(404), 0};
        if (path == "/silent") return {{}, Never};
        // On the server's side, NoConnection means hanging up without an answer, and the client
        // has to report the same outcome.
        if (path == "/hangs-up") return {HttpResponse::NoConnection(), 0};
        return {{.body = "asked for " + path, .headers = {{"Date", "Sun, 06 Nov 1994 08:49:37 GMT"}}}, 0.05};
    }

    template <class T>
    void Finish(const Task<T>& task) {
        for (int i = 0; i < 1000 && !task.IsDone(); ++i) {
            frame.Run(0.01);
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
        }
        // ASSERT_TRUE returns from its function without a value, so Finish has to be void and the
        // callers fetch the result themselves.
        ASSERT_TRUE(task.IsDone());
    }
    HttpResponse Get(const std::string& path, double timeLimit = 30) {
        Task<HttpResponse> task = http.Send({.url = listener.Address() + path, .timeLimit = timeLimit});
        Finish(task);
        return task.Result();
    }
};

TEST_F(HttpTest, BringsStatusBodyAndHeaders) {
    HttpResponse response = Get("/city?name=a+b&rand=5");
    EXPECT_EQ(response.outcome, HttpOutcome::Success) << response.error;
    EXPECT_EQ(response.body, "asked for /city?name=a+b&rand=5");
    EXPECT_EQ(response.Header("date"), "Sun, 06 Nov 1994 08:49:37 GMT");
    EXPECT_EQ(response.Header("none"), "");

    // Serve gives a body here as well, but a Head request must bring only the headers.
    Task<HttpResponse> head = http.Send({.url = listener.Address(), .method = HttpMethod::Head});
    Finish(head);
    EXPECT_EQ(head.Result().body, "");
    EXPECT_NE(head.Result().Header("Date"), "");
}

TEST_F(HttpTest, SaysWhatWentWrong) {
    // The listener is gone at the end of this line while its address is kept, so nobody listens at
    // that port any more.
    std::string deserted = HttpListener([](const HttpRequest&) { return Timed<HttpResponse>{}; }).Address();
    Task<HttpResponse> nobody = http.Send({.url = deserted});
    Finish(nobody);
    EXPECT_EQ(nobody.Result().outcome, HttpOutcome::NoConnection);
    EXPECT_EQ(nobody.Result().status, 0);
    EXPECT_NE(nobody.Result().error, "");

    EXPECT_EQ(Get("/missing").outcome, HttpOutcome::Failure);
    EXPECT_EQ(Get("/missing").status, 404);
    EXPECT_EQ(Get("/hangs-up").outcome, HttpOutcome::NoConnection);
    // The server would never answer, so only the limit of 0.1 ends this.
    EXPECT_EQ(Get("/silent", 0.1).outcome, HttpOutcome::NoConnection);

    Task<HttpResponse> strange = http.Send({.url = "file:///etc/passwd"});
    Finish(strange);
    EXPECT_EQ(strange.Result().outcome, HttpOutcome::Failure);
}

TEST_F(HttpTest, CarriesManyAtOnceAndEndsTheCancelledOnes) {
    Lifetime leaving;
    std::vector<Task<HttpResponse>> staying, cancelled;
    for (int i = 0; i < 20; ++i) {
        // Even numbers are cancelled and odd ones stay, so staying[3] is request 7, which is the i
        // * 2 + 1 below.
        std::string url = listener.Address() + "/" + std::to_string(i);
        (i % 2 ? staying : cancelled).push_back(i % 2 ? http.Send({url}) : http.Send({url}, leaving));
    }
    frame.Run(0.01);
    // Only the staying ones are waited for, so the cancelled ones have to be over by then too.
    leaving.End();
    Finish(WhenAll(staying));
    for (size_t i = 0; i < staying.size(); ++i) {
        EXPECT_EQ(staying[i].Result().body, "asked for /" + std::to_string(i * 2 + 1));
        EXPECT_THROW(cancelled[i].Result(), Cancelled);
    }
}

struct LocalHttpTest : testing::Test {
    Frame frame;
};

TEST_F(LocalHttpTest, AnswersByAddressAndInTime) {
    LocalHttp others, http(&others);
    others.Serve("http://far/", [](const HttpRequest&) { return Timed<HttpResponse>{{.body = "far"}, InsideTheCall}; });
    http.Serve("http://near/", [](const HttpRequest&) { return Timed<HttpResponse>{{.body = "near"}, 1}; });
    http.Serve("http://near/late", [](const HttpRequest&) { return Timed<HttpResponse>{{}, Never}; });

    // InsideTheCall makes the answer ready when Send returns, so no frame is needed.
    EXPECT_EQ(http.Send({"http://far/x"}).Result().body, "far");
    Task<HttpResponse> near = http.Send({"http://near/x"});
    Task<HttpResponse> late = http.Send({.url = "http://near/late", .timeLimit = 2});
    Task<HttpResponse> nobody = http.Send({"http://nobody/"});
    // 7 frames of 0.2 make 1.4 seconds: after the answer due at 1, before the limit of 2.
    for (int i = 0; i < 7; ++i) frame.Run(0.2);
    EXPECT_EQ(near.Result().body, "near");
    EXPECT_EQ(nobody.Result().outcome, HttpOutcome::NoConnection);
    EXPECT_FALSE(late.IsDone());
    // 4 more make 2.2 seconds, which is past the limit.
    for (int i = 0; i < 4; ++i) frame.Run(0.2);
    EXPECT_EQ(late.Result().outcome, HttpOutcome::NoConnection);
}

}  // namespace
}  // namespace dawn
