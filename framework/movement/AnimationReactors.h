#pragma once

#include "framework/core/MessageRouting.h"
#include "framework/presentation/AnimationCommands.h"

// What designers have happen at moments of an object's animations. Both want an AnimationsCallbackReceiver beside them,
// and make it if there is none.
namespace dawn {

// One thing to do: a message through the gate where there is one, or else the actions.
struct AnimationReaction {
    EventList callback;
    std::optional<Gate> gate;

    void Run() const;
    void Describe(Fields& fields);
};

class AnimationEventReactor : public Behaviour {
public:
    std::string context;  // the event's text
    AnimationReaction reaction;
    void Describe(Fields& fields) override;

protected:
    void OnStart() override;
};

class AnimationAssetReactor : public Behaviour {
public:
    struct Entry {
        Handle<Asset> context;  // the event's asset
        AnimationReaction reaction;
        void Describe(Fields& fields);
    };
    std::vector<Entry> entries;
    void Describe(Fields& fields) override;

protected:
    void OnStart() override;
};

}  // namespace dawn
