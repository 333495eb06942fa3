#pragma once

#include "engine/audio/AudioSource.h"
#include "framework/audio/BackgroundMusicController.h"

namespace dawn {

// On a place or a screen that has a tune of its own, which is heard for as long as it is there.
class TuneOfPlace : public Behaviour {
public:
    AudioClipPlayback tune;
    MusicType type = MusicType::Main;  // what it takes the place of
    void Describe(Fields& fields) override { FIELDS(tune, type); }

protected:
    void OnEnable() override;
};

// What else is heard at a place, over and over, and how long its walls answer.
class AirOfPlace : public AudioSource {
public:
    AirOfPlace();
    float echo = 0;  // in seconds; 0 leaves that as it is
    void Describe(Fields& fields) override;

protected:
    void OnEnable() override;
};

}  // namespace dawn
