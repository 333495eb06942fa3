#pragma once

#include "engine/content/Asset.h"
#include "engine/content/EventList.h"
#include "engine/motion/Animator.h"
#include "framework/core/Context.h"
#include "framework/core/MessageService.h"
#include "framework/core/SequenceSSM.h"

// Designers let things react to what happens, without code. A reactor on a scene object listens to a channel, or to the
// bus of a class of messages, which gets all those that features publish:
//
//     Bus: { RewardsClaimedMessage: {} }                                              // an asset
//     ActionMessageReactor: { receiver: "RewardsClaimedMessage", action: [...] }      // on an object
//
// A message that nobody waits for is dropped in silence.
namespace dawn {

class Types;

// Takes messages: a channel, a reactor.
class IGate {
public:
    virtual ~IGate() = default;
    virtual void Send(const IContextMessage& message) = 0;
};

// What a component sends to.
struct Gate {
    Handle<IGate> gate;
    bool translateToEther = false;  // publish it too

    void Send(const IContextMessage& message) const;
    void Describe(Fields& fields);
};

// What an animation can name in its `Visit` events, to be told where it plays.
class IGameObjectVisitor {
public:
    virtual ~IGameObjectVisitor() = default;
    virtual void Visit(SceneObject& object) = 0;
};
class AnimationVisitorReceiver : public Behaviour, public IAnimationEvents {
    void OnAnimationEvent(const ClipEvent& event) override;
};

// Joins those who send with those who listen.
class Channel : public Asset, public IGate, public IGameObjectVisitor {
public:
    void Send(const IContextMessage& message) override;
    Stream<IContextMessage> OnMessage() const { return messages.Stream(); }

    // Drops what comes until it is unmuted.
    void Mute() { isMuted = true; }
    void Unmute() { isMuted = false; }
    bool IsMuted() const { return isMuted; }

    void Visit(SceneObject& object) override;
    void Describe(Fields& fields) override;

private:
    Subject<IContextMessage> messages;
    bool isMuted = false;
};

// Where designers let messages end.
class Terminator : public Asset, public IGate {
public:
    void Send(const IContextMessage&) override {}
};

// The channel of what is published as exactly the class after which it is named.
class Bus : public Channel {
public:
    void Describe(Fields&) override {}  // it is never muted
};

// Hands what is published to the buses.
class Ether {
public:
    void Initialize(const MessageService& messages);

private:
    Lifetime listening;
};
// The step of start-up that makes the ether.
StackState InitEtherState();

// Values that are added to a message on its way, for all who read it later.
struct Modifier {
    struct Entry {
        ContextProperty property = ContextProperty::UseTypeInsteadProperty;
        Handle<Mortal> context;

        void Describe(Fields& fields);
    };
    std::vector<Entry> entries;

    void Modify(const IContextMessage& message) const;
    void Describe(Fields& fields);
};

// The base of all that react. Without a receiver it gets only what gates send to it.
class MessageReactor : public Behaviour, public IGate {
public:
    Handle<Channel> receiver;
    Modifier modifier;

    void Send(const IContextMessage& message) override;
    void Describe(Fields& fields) override;

protected:
    virtual void React(const IContextMessage& message) = 0;
    void OnEnable() override;
};

class ActionMessageReactor : public MessageReactor {
public:
    EventList action;

    void Describe(Fields& fields) override;

protected:
    void React(const IContextMessage&) override { Invoke(action); }
};

class DebugMessageReactor : public MessageReactor {
public:
    std::string debugMessage = "DebugReactor reacted!";

    void Describe(Fields& fields) override;

protected:
    void React(const IContextMessage&) override { LogMessage(debugMessage); }
};

// Passes on the messages that concern one object.
class GameObjectMessageFilter : public MessageReactor {
public:
    ContextProperty property = ContextProperty::Sender;
    Handle<SceneObject> trueValue;
    Gate gate;

    void Describe(Fields& fields) override;

protected:
    void React(const IContextMessage& message) override;
};

// Hands each published message of a class to a reactor. One that carries no values of its own comes as an empty one,
// with those of the modifier. A feature derives from it to choose what the reactor gets.
template <class T>
class ExactMessageReactor : public Behaviour {
public:
    Handle<MessageReactor> reactor;
    Modifier modifier;

    void Describe(Fields& fields) override { FIELDS(reactor, modifier); }

protected:
    void OnEnable() override {
        auto* messages = ServicesRegistry::Get<MessageService>();
        if (messages)
            messages->Receive<T>().Subscribe(WhileEnabled(), [this](const T& message) { OnMessage(message); });
    }
    virtual void OnMessage(const T& message) {
        if constexpr (std::is_base_of_v<IContextMessage, T>) SendToReactor(message);
        else SendToReactor(EmptyContextMessage());
    }
    void SendToReactor(const IContextMessage& message) {
        modifier.Modify(message);
        if (reactor) reactor->Send(message);
    }
};

void RegisterMessageRouting(Types& types);

}  // namespace dawn
