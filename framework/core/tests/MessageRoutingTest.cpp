/*
 * Sends messages through buses, channels, gates, filters and reactors, and checks who hears them.
 * Listeners write down what reaches them as text, so one comparison covers the class of the
 * messages, their order and the object they name. A published message goes to the bus named after
 * its class, while a channel gets what is sent to it directly or through a gate. The fixture sets
 * up the types, the assets and the message service before each test, and the listeners find their
 * channels among those assets.
 */
#include "framework/core/MessageRouting.h"

#include <gtest/gtest.h>

#include "engine/base/Types.h"
#include "engine/content/Assets.h"
#include "engine/frame/Frame.h"
#include "engine/scene/World.h"

namespace dawn {

struct GemsFound : BaseContextMessage {
    using BaseContextMessage::BaseContextMessage;
};
// Derives from GemsFound to show that a bus goes by the exact class: its listeners do not hear
// this one.
struct ManyGemsFound : GemsFound {
    using GemsFound::GemsFound;
};
// Has no context base, so a reactor cannot be handed it as it is.
struct LevelReached {
    int level;
};

// Writes each message down as its class, then " to " and the name of its destination if it has
// one, then "; ". The text only grows, so a test compares everything heard so far.
class Listener : public MessageReactor {
public:
    std::string heard;

protected:
    // typeid of a reference to a polymorphic class gives the class of the actual message, not the
    // interface.
    void React(const IContextMessage& message) override {
        heard += Types::NameFor(typeid(message));
        if (auto* place = message.Get<SceneObject>(ContextProperty::Destination)) heard += " to " + place->Name();
        heard += "; ";
    }
};

class MessageRoutingTest : public testing::Test {
protected:
    // The members are already built when this body runs, so the frame, the world and the service
    // exist by then.
    MessageRoutingTest() {
        // The registry of types is shared by the whole process, so each test starts by emptying
        // it, whatever ran before, and empties it again at the end.
        Types::Get().Clear();
        RegisterMessageRouting(Types::Get());
        // The bus has to bear the name of the message class, since publishing finds it by that;
        // the name of the channel is free.
        Assets::Get().AddText("messages", R"({ Bus: { GemsFound: {} }, Channel: { Clicks: {} } })");
        ServicesRegistry::Register(life, messages);
        SequenceSSM::CreateAndRun({InitEtherState()});
    }
    ~MessageRoutingTest() override { Types::Get().Clear(); }

    // Makes an object with a listener on the bus or channel of that name; a bus is found as a
    // Channel too. Listeners on one bus are reached in the order in which they were made, which
    // the first test relies on.
    Listener& Listen(const char* channel) {
        return SceneObject::Create("Listener").Add<Listener>([&](Listener& listener) {
            listener.receiver = Assets::Get().Find<Channel>(channel);
        });
    }

    // Members are built in this order and destroyed in reverse, so the frame and the world outlast
    // the service and its registration.
    Frame frame;
    World world;
    Lifetime life;
    MessageService messages;
};

TEST_F(MessageRoutingTest, ABusCarriesWhatIsPublishedAsItsClass) {
    Listener& listener = Listen("GemsFound");
    SceneObject& counter = SceneObject::Create("Counter");
    // Set after the listener is already on the bus, and still in force for the next message.
    listener.modifier.entries = {{ContextProperty::Destination, &counter}};
    Listener& later = Listen("GemsFound");

    // Only the first of the three is heard: the second is of a derived class, and the third has no
    // bus among the assets, which is no error.
    Message::Publish(GemsFound());
    Message::Publish(ManyGemsFound());
    Message::Publish(LevelReached{2});
    EXPECT_EQ(listener.heard, "GemsFound to Counter; ");
    EXPECT_EQ(later.heard, "GemsFound to Counter; ") << "what one adds, those after it read";

    // With the first listener off, its modifier adds nothing either, so the later one now hears
    // the message without a destination.
    Destroy(&counter);
    listener.SetEnabled(false);
    Message::Publish(GemsFound());
    EXPECT_EQ(later.heard, "GemsFound to Counter; GemsFound; ");
    EXPECT_EQ(listener.heard, "GemsFound to Counter; ");
}

TEST_F(MessageRoutingTest, GatesPassOnAndPublish) {
    Listener& onBus = Listen("GemsFound");
    Listener& onChannel = Listen("Clicks");
    auto* clicks = Assets::Get().Find<Channel>("Clicks");
    // The second value makes the gate publish what it sends as well, so one Send reaches both the
    // channel and the bus.
    const Gate gate{clicks, true};
    gate.Send(GemsFound());
    // Muting stops the channel alone: the second message is still published, so the bus has heard
    // two and the channel one.
    Invoke({{clicks, "Mute"}});
    gate.Send(GemsFound());
    EXPECT_EQ(onChannel.heard, "GemsFound; ");
    Invoke({{clicks, "Unmute"}});
    // Sent straight to the channel, past the gate, so nothing is published: the channel catches up
    // to two and the bus stays at two.
    clicks->Send(GemsFound());
    EXPECT_EQ(onChannel.heard, "GemsFound; GemsFound; ");
    EXPECT_EQ(onBus.heard, "GemsFound; GemsFound; ");
}

TEST_F(MessageRoutingTest, FiltersPassWhatConcernsTheirObject) {
    Listener& listener = SceneObject::Create("Listener").Add<Listener>();
    SceneObject &door = SceneObject::Create("Door"), &window = SceneObject::Create("Window");
    auto& filter = SceneObject::Create("Filter").Add<GameObjectMessageFilter>();
    filter.trueValue = &door;
    // A gate can lead straight to a reactor, with no channel between them; this listener has no
    // receiver set.
    filter.gate.gate = &listener;
    // The message is about the window and the filter waits for the door, so it is dropped without
    // a trace.
    filter.Send(GemsFound(&window));
    EXPECT_EQ(listener.heard, "");
    filter.Send(GemsFound(&door));
    EXPECT_EQ(listener.heard, "GemsFound; ");
}

// These reactors take published messages by class, so LevelReached needs no bus. As it carries no
// context, the listener is handed an EmptyContextMessage in its place and the level is not passed
// on; GemsFound arrives as itself.
TEST_F(MessageRoutingTest, AReactorCanFollowAnyClassOfMessages) {
    Listener& listener = SceneObject::Create("Listener").Add<Listener>();
    SceneObject::Create("Levels").Add<ExactMessageReactor<LevelReached>>().reactor = &listener;
    SceneObject::Create("Gems").Add<ExactMessageReactor<GemsFound>>().reactor = &listener;
    Message::Publish(LevelReached{2});
    Message::Publish(GemsFound());
    EXPECT_EQ(listener.heard, "EmptyContextMessage; GemsFound; ");
}

TEST_F(MessageRoutingTest, AnimationsTellWhereTheyPlay) {
    Listener& listener = Listen("Clicks");
    // The receiver is looked up through its object by the interface, so this also checks that the
    // component can be found that way.
    IAnimationEvents& receiver =
        *SceneObject::Create("Figure").Add<AnimationVisitorReceiver>().Owner().Get<IAnimationEvents>();
    // The asset of the event names the channel to send to. Of the three events only this one is
    // heard: the next has another function name, and the last has no asset and is passed over
    // quietly.
    receiver.OnAnimationEvent({.function = "Visit", .asset = Assets::Get().Find<Channel>("Clicks")});
    receiver.OnAnimationEvent({.function = "Step", .asset = Assets::Get().Find<Channel>("Clicks")});
    receiver.OnAnimationEvent({.function = "Visit"});
    EXPECT_EQ(listener.heard, "AnimationVisitMessage; ");
}

}  // namespace dawn
