#pragma once

#include "engine/audio/AudioClip.h"
#include "engine/models/SolidModel.h"
#include "framework/core/SequenceSSM.h"

namespace dawn {

// What is heard of things that stand in a city, by what they look like. The nearer, the louder.
class SoundsOfThings : public Asset {
public:
    struct Thing {
        Handle<AudioClip> clip;
        float reach = 10;  // see AudioSource
        void Describe(Fields& fields);
    };
    OrderedMap<BuildingShape, Thing> buildings;  // once they are built
    OrderedMap<PropShape, Thing> props;

    void Describe(Fields& fields) override { FIELDS(buildings, props); }
};

// Lets each city sound as soon as it is loaded.
StackState InitSoundsOfThings();

void RegisterSoundsOfThings(Types& types);

}  // namespace dawn
