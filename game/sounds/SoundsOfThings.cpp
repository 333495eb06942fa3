/*
 * Gives looping sounds to the props and buildings of a city once it is loaded. What each one plays
 * is looked up by its shape in the SoundsOfThings asset. Props get theirs at once, buildings when
 * their level is above 0. Without that asset or an AudioService nothing is listened for.
 */
#include "game/sounds/SoundsOfThings.h"

#include "engine/audio/AudioSource.h"
#include "engine/base/Types.h"
#include "engine/content/Assets.h"
#include "framework/audio/AudioService.h"
#include "framework/core/MessageService.h"
#include "game/city/CenterController.h"
#include "game/modules/Module.h"
#include "game/modules/ModuleBehaviour.h"

namespace dawn {

namespace {

struct Listening {
    Lifetime life;
};

// Adds a sound, but things that content gave one of their own keep that.
void Add(const SoundsOfThings::Thing* thing, SceneObject& object) {
    // No thing means that the shape has no entry. The search also finds a sound added here before,
    // so a second call for the same object adds nothing.
    if (!thing || object.GetHereOrBelow<AudioSource>(true)) return;
    auto& source = SceneObject::Create("Sound", &object).Add<AudioSource>();
    source.clip = thing->clip;
    source.reach = thing->reach;
    source.loop = true;
    source.output = NameOf(MixerGroupId::Effects);
    source.Play();
}

void AddSounds(const CenterController& city, const SoundsOfThings& sounds) {
    if (!city.CenterObject()) return;
    for (const auto* prop : city.CenterObject()->GetAllHereAndBelow<PropModel>(true)) {
        Add(sounds.props.Find(prop->shape), prop->Owner());
    }
    for (const ModuleController* module : city.Modules()) {
        // Modules that have no object in the scene, or one without a BuildingModel, stay silent.
        auto* building = module->InScene() ? module->InScene()->Owner().Get<BuildingModel>() : nullptr;
        if (!building) continue;
        // It looks like itself from the frame after that on.
        module->Level()
            .Stream()
            .First([](int level) { return level > 0; })
            .Subscribe(building->UntilDestroyed(), [=, &sounds] {
                // The shape is looked up inside the callback, so it is the one of that later
                // frame. Both waits end with the building, whose pointer they hold; the sounds are
                // held by reference and must outlive them.
                Frame::Get().Next(building->UntilDestroyed(),
                                  [=, &sounds] { Add(sounds.buildings.Find(building->shape), building->Owner()); });
            });
    }
}

}  // namespace

void SoundsOfThings::Thing::Describe(Fields& fields) {
    FIELD(clip, Required());
    FIELD(reach, AtLeast(0));
}

StackState InitSoundsOfThings() {
    return [] {
        const auto* sounds = Assets::Get().FindUnique<SoundsOfThings>();
        Lifetime& life = Frame::Get().Own<Listening>().life;
        // Renewed before the check below, so that a former subscription ends even if there is
        // nothing to play now.
        life.Renew();
        if (!sounds || !ServicesRegistry::Get<AudioService>()) return;
        Message::Receive<CenterLoadedMessage>().Subscribe(
            life, [sounds](const CenterLoadedMessage& message) { AddSounds(*message.center, *sounds); });
    };
}

void RegisterSoundsOfThings(Types& types) { types.Add<SoundsOfThings>(); }

}  // namespace dawn
