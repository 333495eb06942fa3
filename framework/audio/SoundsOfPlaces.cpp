#include "framework/audio/SoundsOfPlaces.h"

#include "engine/scene/RectTransform.h"
#include "framework/core/ServicesRegistry.h"

namespace dawn {

void TuneOfPlace::OnEnable() {
    auto* music = ServicesRegistry::Get<BackgroundMusicController>();
    if (music) music->PlayInstead(WhileEnabled(), type, tune, Owner().Rect() != nullptr);
}

AirOfPlace::AirOfPlace() {
    loop = playsAtOnce = true;
    output = NameOf(MixerGroupId::Effects);
}

void AirOfPlace::Describe(Fields& fields) {
    AudioSource::Describe(fields);
    FIELD(echo, Between(0, 10));
}

void AirOfPlace::OnEnable() {
    AudioSource::OnEnable();
    if (echo > 0) AudioMixer::Get().SetRoom(echo);
}

}  // namespace dawn
