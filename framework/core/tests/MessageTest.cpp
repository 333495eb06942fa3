/*
 * Tests how typed messages and registered services reach those who wait for them, and how a
 * context hands out its values. The fixture registers a message service for the length of its
 * life, and the static calls of Message depend on that registration. Handlers append to one
 * string, so its text shows both who was called and in which order.
 */
#include <gtest/gtest.h>

#include "framework/core/Context.h"
#include "framework/core/Messages.h"

namespace dawn {
namespace {

struct Built {
    int level;
};
struct BuiltHigh : Built {};
struct ICounted {
    virtual ~ICounted() = default;
    virtual int Count() const = 0;
};
struct Counted : Object, ICounted {
    int Count() const override { return 3; }
};

struct MessageTest : testing::Test {
    Lifetime life;
    MessageService service;
    std::string calls;

    MessageTest() { ServicesRegistry::Register(life, service); }
};

// A registration ends with its lifetime, and the latest one still alive answers. Ending first
// removes a, which b already hid; ending second leaves nothing, so Get gives null.
TEST(Services, TheLastRegisteredCountsAndNobodyStaysBeyondItsLife) {
    int a = 1, b = 2;
    Lifetime first, second;
    EXPECT_EQ(ServicesRegistry::Get<int>(), nullptr);
    ServicesRegistry::Register(first, a);
    ServicesRegistry::Register(second, b);
    EXPECT_EQ(ServicesRegistry::Get<int>(), &b);
    first.End();
    EXPECT_EQ(ServicesRegistry::Get<int>(), &b);
    second.End();
    EXPECT_EQ(ServicesRegistry::Get<int>(), nullptr);
    ServicesRegistry::Register(first, a);  // too late
    EXPECT_EQ(ServicesRegistry::Get<int>(), nullptr);
}

// Built{1} gives a1, then the nested Built{2} runs to its end as a2, b, late, all2 before the
// outer one goes on with b and all1. The late handler joined during the outer message, so it hears
// the nested one but not the outer one.
TEST_F(MessageTest, ReachThoseOfTheirTypeInOrderThenThoseWhoHearAll) {
    Message::Receive<Built>().Subscribe(life, [&](const Built& built) {
        calls += "a" + std::to_string(built.level);
        if (built.level == 1) {
            Message::Receive<Built>().Subscribe(life, [&] { calls += "late"; });
            Message::Publish(Built{2});
        }
    });
    Message::Receive<Built>().Subscribe(life, [&] { calls += "b"; });
    Message::Receive<BuiltHigh>().Subscribe(life, [&] { calls += "high"; });
    service.OnMessagePublished().Subscribe(life, [&](const AnyMessage& message) {
        if (auto* built = message.As<Built>()) calls += "all" + std::to_string(built->level) + " ";
        if (auto* counted = message.As<ICounted>()) calls += "counted" + std::to_string(counted->Count());
    });
    Message::Publish(Built{1});
    EXPECT_EQ(calls, "a1a2blateall2 ball1 ");

    calls.clear();
    // Published as Built, it reaches the Built handlers; published as BuiltHigh, it reaches
    // neither them nor As<Built>. As<ICounted> does find an interface of the published class.
    Message::Publish<Built>(BuiltHigh{{5}});
    Message::Publish(BuiltHigh{{5}});
    Message::Publish(Counted());
    EXPECT_EQ(calls, "a5blateall5 highcounted3");
}

TEST_F(MessageTest, ARaisingSubscriberStopsTheMessage) {
    Message::Receive<Built>().Subscribe(life, [] { throw FormatError("no"); });
    Message::Receive<Built>().Subscribe(life, [&] { calls += "second"; });
    service.OnMessagePublished().Subscribe(life, [&] { calls += "all"; });
    EXPECT_THROW(Message::Publish(Built{1}), FormatError);
    EXPECT_EQ(calls, "");
}

TEST_F(MessageTest, WithoutAServiceNothingIsPublished) {
    // Ending the life takes the service out of the registry: publishing then does nothing, while
    // subscribing raises an error.
    life.End();
    Message::Publish(Built{1});
    EXPECT_THROW(Message::Receive<Built>(), InvalidOperation);
}

TEST_F(MessageTest, OthersCanWaitForAService) {
    std::vector<int> seen;
    auto note = [&](int* number) { seen.push_back(*number); };
    int a = 1, b = 2;
    // The wait ends with its first call, so b is not noted here. Once b is registered, a new
    // handler is called at once and its end follows.
    OnRegistered<int>().Subscribe(life, note);
    PublishRegistered(a);
    PublishRegistered(b);
    EXPECT_EQ(seen, std::vector{1});
    Lifetime registered;
    ServicesRegistry::Register(registered, b);
    OnRegistered<int>().Subscribe(life, note, [&] { calls += "ended"; });
    EXPECT_EQ(seen, (std::vector{1, 2}));
    EXPECT_EQ(calls, "ended");
}

TEST_F(MessageTest, OthersHearOnceThatAServiceGoes) {
    std::vector<int> seen;
    int a = 1, b = 2;
    ServicesRegistry::Register(life, a);
    OnUnregistered<int>().Subscribe(life, [&](int* number) { seen.push_back(*number); });
    PublishRegistered(a);
    PublishUnregistered(b);
    PublishUnregistered(a);
    EXPECT_EQ(seen, std::vector{2});
}

TEST(ContextValues, AreFoundByNameOrByType) {
    Context context = Context::FromArgs(std::string("first"), 7);
    context.Add(ContextProperty::Number, 1).Add(ContextProperty::Number, 2).Add(ContextProperty::Text, "text");
    // The later value of a name wins. Asked by type alone, the unnamed 7 comes before the named
    // numbers. A missing name gives the default, a value of another type an error.
    EXPECT_EQ(context.Get<int>(ContextProperty::Number), 2);
    EXPECT_EQ(context.Get<int>(), 7);
    EXPECT_EQ(context.Get<std::string>(), "first");
    EXPECT_EQ(context.Get<int>(ContextProperty::Duration), 0);
    EXPECT_THROW(context.Get<int>(ContextProperty::Text), InvalidCast);

    const EmptyContextMessage message;
    EXPECT_EQ(message.Get<Object>(ContextProperty::Sender), nullptr);
    EXPECT_EQ(message.Get<Object>(), nullptr);
    message.Add(ContextProperty::Progress, 0.5f);
    EXPECT_EQ(message.Get<float>(ContextProperty::Progress), 0.5f);

    SingleArgumentContextMessage five(5);
    // The one argument answers to a name it was never given.
    EXPECT_EQ(five.Get<int>(ContextProperty::Color), 5);
    EXPECT_EQ(five.Get<std::string>(), "");
}

}  // namespace
}  // namespace dawn
