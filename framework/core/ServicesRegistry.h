#pragma once

#include "engine/reactive/Lifetime.h"

namespace dawn {

// Finds the one object of a type that serves everybody: the message service, the time system, the loaded city.
// Any type can be asked for; a class and its interface are two places.
//
//     ServicesRegistry::Register<ICardCollection>(whileLoaded, cards);   // until that lifetime ends
//     if (auto* cards = ServicesRegistry::Get<ICardCollection>()) ...
template <class Generation>
class ServicesOf {
public:
    // Gives nothing when nobody is registered.
    template <class T>
    static T* Get() {
        return service<T>;
    }

    // The last one registered counts.
    template <class T>
    static void Register(Lifetime& life, T& registered) {
        service<T> = &registered;
        life.Add(Subscription([&registered] {
            if (service<T> == &registered) service<T> = nullptr;
        }));
    }

    // Empties the place ahead of time, whoever is there.
    template <class T>
    static void Unregister() {
        service<T> = nullptr;
    }

private:
    template <class T>
    static inline T* service = nullptr;
};

// An older generation of the framework has a registry of its own: see framework/legacy/Services.h.
using ServicesRegistry = ServicesOf<struct CurrentGeneration>;

}  // namespace dawn
