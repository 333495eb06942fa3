/*
 * Carries messages from those who send to the reactions that designers set up. Ether listens to
 * what is published and hands each context message to the Bus asset named after its class. A
 * channel passes it to its subscribers unless it is muted, and a MessageReactor among them adds
 * its modifier's values before it reacts. A Gate sends on to one receiver, publishes, or does
 * both.
 */
#include "framework/core/MessageRouting.h"

#include "engine/base/Types.h"
#include "engine/content/Assets.h"
#include "engine/frame/Frame.h"

namespace dawn {

void Gate::Send(const IContextMessage& message) const {
    if (gate) gate->Send(message);
    // Published as the interface, so subscribers to the message's own class do not get it. The
    // ether still finds the right bus, because typeid there gives the class of the object itself.
    if (translateToEther) Message::Publish<IContextMessage>(message);
}

void Gate::Describe(Fields& fields) { FIELDS(gate, translateToEther); }

void AnimationVisitorReceiver::OnAnimationEvent(const ClipEvent& event) {
    auto* visitor = event.function == "Visit" ? As<IGameObjectVisitor>(event.asset.Get()) : nullptr;
    if (visitor) visitor->Visit(Owner());
}

// ---- channels ----

void Channel::Send(const IContextMessage& message) {
    if (!isMuted) messages.Emit(message);
}

void Channel::Describe(Fields& fields) {
    fields.AddAction("Mute", [this] { Mute(); });
    fields.AddAction("Unmute", [this] { Unmute(); });
}

void Channel::Visit(SceneObject& object) { Send(AnimationVisitMessage(&object, &object)); }

void Ether::Initialize(const MessageService& messages) {
    // Ends the earlier subscription, so that a second call does not send each message to its bus
    // twice.
    listening.Renew();
    messages.OnMessagePublished().Subscribe(listening, [](const AnyMessage& published) {
        const auto* message = published.As<IContextMessage>();
        auto* bus = message ? Assets::Get().Find<Bus>(Types::NameFor(typeid(*message))) : nullptr;
        if (bus) bus->Send(*message);
    });
}

StackState InitEtherState() {
    // The service is looked up when the step runs, so it must be registered by then; otherwise no
    // ether is made.
    return [] {
        auto* messages = ServicesRegistry::Get<MessageService>();
        if (messages) Frame::Get().Own<Ether>().Initialize(*messages);
    };
}

// ---- reactors ----

void Modifier::Entry::Describe(Fields& fields) { FIELDS(property, context); }

void Modifier::Describe(Fields& fields) { FIELDS(entries); }

void Modifier::Modify(const IContextMessage& message) const {
    // This has no effect on a SingleArgumentContextMessage, whose Add does nothing.
    for (const Entry& entry : entries) message.Add(entry.property, entry.context);
}

void MessageReactor::Describe(Fields& fields) { FIELDS(receiver, modifier); }

void MessageReactor::OnEnable() {
    if (!receiver) return;
    // Goes through Send rather than React, so that messages from the channel get the modifier's
    // values just as those from a gate do.
    receiver->OnMessage().Subscribe(WhileEnabled(), [this](const IContextMessage& message) { Send(message); });
}

void MessageReactor::Send(const IContextMessage& message) {
    modifier.Modify(message);
    React(message);
}

void ActionMessageReactor::Describe(Fields& fields) {
    MessageReactor::Describe(fields);
    FIELDS(action);
}

void DebugMessageReactor::Describe(Fields& fields) {
    MessageReactor::Describe(fields);
    FIELDS(debugMessage);
}

void GameObjectMessageFilter::Describe(Fields& fields) {
    MessageReactor::Describe(fields);
    FIELDS(property, trueValue, gate);
}

void GameObjectMessageFilter::React(const IContextMessage& message) {
    // Compares which object it is, not what it holds. With no trueValue set, a message that has
    // nothing under the property passes.
    if (message.Get<SceneObject>(property) == trueValue.Get()) gate.Send(message);
}

void RegisterMessageRouting(Types& types) {
    types.Add<Channel>();
    types.Add<Bus>();
    types.Add<Terminator>();
    types.Add<AnimationVisitorReceiver>();
    types.Add<ActionMessageReactor>();
    types.Add<DebugMessageReactor>();
    types.Add<GameObjectMessageFilter>();
}

}  // namespace dawn
