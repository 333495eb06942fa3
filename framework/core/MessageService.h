#pragma once

#include <memory>
#include <typeinfo>
#include <vector>

#include "engine/base/Object.h"
#include "engine/reactive/Stream.h"
#include "framework/core/ServicesRegistry.h"

// Features talk to each other in messages. Any struct is one:
//
//     struct ModuleBuilt { TypeAlias module; int level; };
//
//     Message::Publish(ModuleBuilt{TypeNamed("HospitalModuleController"), 1});
//     Message::Receive<ModuleBuilt>().Subscribe(life, [this](const ModuleBuilt& built) { ... });
//
// Subscribers run inside Publish. They get what is published as exactly their type, neither a base nor a derived one.
namespace dawn {

// A message of any type, for those who listen to all. It lasts as long as the call.
class AnyMessage {
public:
    template <class T>
    explicit AnyMessage(const T& message) : type(typeid(T)), message(&message), object(ObjectIn(message)) {}

    // The message as the type it was published as, or, when it is an Object, as any class or interface of it.
    template <class T>
    const T* As() const {
        if (type == typeid(T)) return static_cast<const T*>(message);
        if constexpr (std::is_polymorphic_v<T>) return dynamic_cast<const T*>(object);
        else return nullptr;
    }

private:
    template <class T>
    static const Object* ObjectIn(const T& message) {
        if constexpr (std::is_polymorphic_v<T>) return dynamic_cast<const Object*>(&message);
        else return nullptr;
    }

    const std::type_info& type;
    const void* message;
    const Object* object;
};

class MessageService {
public:
    template <class T>
    void Publish(const T& message) const {
        const size_t index = IndexOf<T>();
        if (index < subjects.size() && subjects[index]) {
            auto keep = subjects[index];
            keep->Emit(&message);
        }
        all.Emit(AnyMessage(message));
    }

    template <class T>
    Stream<T> Receive() {
        return Stream<T>(SubjectAt(IndexOf<T>()));
    }

    // Tells of everything that is published, after those who asked for its type.
    Stream<AnyMessage> OnMessagePublished() const { return all.Stream(); }

private:
    static size_t NextIndex();
    template <class T>
    static size_t IndexOf() {
        static const size_t index = NextIndex();
        return index;
    }
    const std::shared_ptr<detail::SubjectSource>& SubjectAt(size_t index);

    std::vector<std::shared_ptr<detail::SubjectSource>> subjects;  // by type; made when somebody asks for it
    Subject<AnyMessage> all;
};

// The registered message service.
class Message {
public:
    // A message is dropped when there is no service.
    template <class T>
    static void Publish(const T& message) {
        if (auto* service = ServicesRegistry::Get<MessageService>()) service->Publish(message);
    }

    // For those who come after start-up: without a service it raises an error.
    template <class T>
    static Stream<T> Receive() {
        return Service().Receive<T>();
    }

private:
    static MessageService& Service();
};

}  // namespace dawn
