/*
 * Brings the sounds of the game to the samples that loudspeakers ask for. A source starts a sound
 * as a Playing, shared with the mixer, and hands it over in `begun` under a lock. At the end of
 * each frame the mixer's Follow sets how loud each sound should be by its output, its place and
 * the camera. Mix hands out samples and calls MakeBlock whenever a block is used up; MakeBlock
 * takes over what has begun, moves each loudness gently to its goal and adds everything up.
 */
#include "engine/audio/AudioSource.h"

#include <algorithm>

#include "engine/base/Types.h"
#include "engine/camera/Camera.h"
#include "engine/frame/Frame.h"

namespace dawn {

// ---- where it is ----

namespace {

struct Heard {
    float gain = 1, pan = 0;
};

// The ear is above the middle of the picture, as far away as the picture is wide.
Heard HearAt(const Camera& camera, Vector3 place, float reach) {
    const Vector3 seen = camera.WorldToViewport(place);
    // Half the height of the picture at that place. In perspective it grows with the distance, but
    // is at least 1.
    const float half = camera.isOrthographic ? camera.orthographicSize : std::max(1.0f, std::abs(seen.z) * 0.5f);
    const float aside = (seen.x * 2 - 1) * half * camera.Aspect(), ahead = (seen.y * 2 - 1) * half;
    // The last term is the height of the ear, so even in the middle of the picture the distance is
    // not 0.
    const float distance = std::sqrt(aside * aside + ahead * ahead + half * half * 0.5f);
    // Full loudness up to `reach`, then falling: with reach 10 and distance 20 it is 0.5. The pan
    // stops at 0.85, so the far ear still hears a little.
    return Heard{reach / std::max(distance, reach), Clamp(aside / (half * 0.7f), -0.85f, 0.85f)};
}

// Finds the camera that shows the window.
const Camera* FindCamera() {
    for (const Handle<Camera>& camera : Camera::All()) {
        if (camera->target.empty()) return camera.Get();
    }
    return nullptr;
}

}  // namespace

// ---- sources ----

bool AudioSource::Sound::IsOver() const { return !clip || (!loop && Frame::Get().UnscaledTime() >= end); }

void AudioSource::Play() {
    // Ends the sound of an earlier Play, while one-shots go on.
    std::erase_if(sounds, [](Sound& sound) {
        if (sound.isMain) End(sound);
        return sound.isMain;
    });
    Start({.clip = clip, .volume = 1, .isMain = true, .loop = loop}, 0);
}

void AudioSource::PlayOneShot(AudioClip* played, float howLoud, float higher) {
    Start({.clip = played, .volume = howLoud}, higher);
}

void AudioSource::Start(Sound sound, float higher) {
    // Finished sounds are dropped here too, so the list does not wait for the end of the frame.
    std::erase_if(sounds, [](const Sound& other) { return other.IsOver(); });
    // Without a clip, or on a source that is not active, nothing begins.
    if (!sound.clip || !IsActiveAndEnabled()) return;
    AudioMixer& mixer = AudioMixer::Get();
    sound.end = Frame::Get().UnscaledTime() + sound.clip->Seconds();
    if (!sound.loop) {  // no two times are quite the same
        sound.volume *= 1 + 0.1f * mixer.chance.Next();
        higher += sound.clip->varies * mixer.chance.Next();
    }
    sound.playing = std::make_shared<Playing>(sound.clip->GetScore(), sound.loop, higher, mixer.chance.Seed());
    sounds.push_back(sound);
    // Sets the loudness before the sound is handed over, because the first block starts directly
    // at the loudness it finds.
    Follow(mixer.Gain(output), reach > 0 ? FindCamera() : nullptr);
    const std::lock_guard lock(mixer.handover);
    // The copy in `sounds` keeps its own share of the Playing, so the source can still steer it.
    mixer.begun.push_back(std::move(sound.playing));
}

void AudioSource::Stop() {
    // The mixer has its own share of each Playing, so forgetting them here would not end them.
    for (Sound& sound : sounds) End(sound);
    sounds.clear();
}

bool AudioSource::IsPlaying() const {
    return std::ranges::any_of(sounds, [](const Sound& sound) { return !sound.IsOver(); });
}

void AudioSource::OnEnable() {
    AudioMixer::Get().sources.push_back(this);
    if (playsAtOnce) Play();
}

void AudioSource::Follow(float gain, const Camera* camera) {
    if (sounds.empty()) return;
    const bool wasHeard = sounds.front().playing->left + sounds.front().playing->right > 0;
    if (reach > 0 && !camera && wasHeard) return;  // a screen covers it all: it sounds as before
    // Without a reach it sounds the same everywhere. With one, the camera decides, and a sound
    // that begins while there is no camera is silent.
    const auto [near, pan] = reach <= 0 ? Heard{} : camera ? HearAt(*camera, Owner().Position(), reach) : Heard{0, 0};
    for (const Sound& sound : sounds) {
        // Below 0.03 it counts as silent, which lets MakeBlock skip sounds that repeat.
        const float loudness = near < 0.03f ? 0 : gain * volume * sound.volume * near;
        // The nearer side keeps its full loudness and only the other becomes softer: a pan of 0.5
        // gives left 0.5 and right 1.
        sound.playing->left = loudness * std::min(1.0f, 1 - pan);
        sound.playing->right = loudness * std::min(1.0f, 1 + pan);
        // The echo falls with the root: at a nearness of 0.25 the sound has a quarter of its
        // loudness, its echo half.
        sound.playing->room = loudness / std::sqrt(std::max(near, 0.03f));  // far things are heard by their echo
    }
}

void AudioSource::Describe(Fields& fields) {
    FIELDS(clip, loop, playsAtOnce);
    FIELD(volume, Between(0, 1));
    FIELDS(output);
    FIELD(reach, AtLeast(0));
    fields.AddAction("Play", [this] { Play(); });
    fields.AddAction("Stop", [this] { Stop(); });
}

// ---- the mixer, as the game sees it ----

AudioMixer& AudioMixer::Get() { return Frame::Get().Own<AudioMixer>(); }

AudioMixer::AudioMixer() {
    // At the end of the frame, when objects have moved to where the picture shows them. The
    // subscription is tied to `life`.
    Frame::Get().On(FrameStep::End).Subscribe(life, [this] { Follow(); });
}

float AudioMixer::Volume(const std::string& output) const {
    auto found = outputs.find(output);
    return found == outputs.end() ? 0 : found->second.volume;
}

float AudioMixer::Gain(const std::string& output) const {
    auto found = outputs.find(output);
    if (found == outputs.end()) return 1;
    const auto& [volume, hush, hushNow, end] = found->second;
    // From decibels to a factor: a volume of -6 with a hush of -14 is -20, so 0.1. From Silence
    // downwards it is exactly 0.
    return volume <= Silence ? 0 : Pow(10, (volume + hushNow) / 20);
}

void AudioMixer::Hush(const std::string& output, float decibels, float seconds) {
    Output& hushed = outputs[output];
    hushed.hush = -decibels;
    // A short hush does not cut a longer one off, but the depth is that of the latest call.
    hushed.hushEnd = std::max(hushed.hushEnd, Frame::Get().UnscaledTime() + seconds);
}

std::shared_ptr<std::atomic<float>> AudioMixer::Mood(const std::string& mood) {
    auto& found = moods[mood];
    // A mood can be asked for before anybody sets it. The score and the mixer then share one
    // value, so a later change is heard in music that already plays.
    if (!found) found = std::make_shared<std::atomic<float>>(0.0f);
    return found;
}

void AudioMixer::Follow() {
    constexpr float down = 0.15f, up = 0.9f;  // seconds
    for (auto& [name, output] : outputs) {
        const bool isHushed = Frame::Get().UnscaledTime() < output.hushEnd;
        // Goes a share of the remaining way: a step of 0.015 seconds covers a tenth of it on the
        // way down. The limit of 1 keeps a long frame from overshooting.
        const float share = std::min(1.0f, Frame::Get().UnscaledStep() / (isHushed ? down : up));
        output.hushNow += ((isHushed ? output.hush : 0) - output.hushNow) * share;
    }
    std::erase_if(sources, [](const auto& source) { return !source || !source->IsActiveAndEnabled(); });
    const Camera* camera = FindCamera();
    for (const Handle<AudioSource>& source : sources) {
        std::erase_if(source->sounds, [](const AudioSource::Sound& sound) { return sound.IsOver(); });
        source->Follow(Gain(source->output), camera);
    }
    // Without loudspeakers nobody takes what has begun.
    const std::lock_guard lock(handover);
    // A count of one means that `begun` alone still holds it, as its source has let go.
    std::erase_if(begun, [](const auto& playing) { return playing.use_count() == 1; });
}

// ---- and as the ear does ----

void AudioMixer::MakeBlock() {
    {
        // The lock is held just while pointers move, not while sound is computed, so a source that
        // starts something waits briefly.
        const std::lock_guard lock(handover);
        std::ranges::move(begun, std::back_inserter(heard));
        begun.clear();
    }
    block = {};
    for (const auto& playing : heard) {
        const bool isStopped = playing->isStopped;
        const float left = playing->left, right = playing->right, echo = playing->room;
        // A negative value marks a sound that has not been heard yet. It starts at its loudness at
        // once, so that its first stroke is not faded in.
        if (playing->leftNow < 0) playing->leftNow = left, playing->rightNow = right, playing->roomNow = echo;
        const bool isSilent = left + right + echo + playing->leftNow + playing->rightNow + playing->roomNow < 0.0002f;
        // A silent sound that does not repeat is still played, or it would never come to its end
        // and leave `heard`.
        if (isSilent && playing->performance.IsRepeated()) continue;  // it goes on from here when it is heard again
        AudioBuffer sound;
        playing->performance.Play(sound);
        const auto add = [&](std::array<float, AudioBlock>& to, const std::array<float, AudioBlock>& from, float& now,
                             float next) {
            const float step = (next - now) / AudioBlock;
            // The loudness changes evenly within the block and ends where the next block begins.
            for (size_t i = 0; i < AudioBlock; ++i) to[i] += from[i] * (now + step * static_cast<float>(i));
            now = next;
        };
        // Nothing jumps: a click would be heard.
        const auto towards = [isStopped](float now, float next) { return now + ((isStopped ? 0 : next) - now) * 0.2f; };
        // Each block goes a fifth of the way, so a stopped sound falls from 1 to 0.8, then 0.64,
        // and so on.
        add(block.left, sound.left, playing->leftNow, towards(playing->leftNow, left));
        add(block.right, sound.right, playing->rightNow, towards(playing->rightNow, right));
        add(block.room, sound.room, playing->roomNow, towards(playing->roomNow, echo));
    }
    std::erase_if(heard, [](const auto& playing) {
        // A stopped sound stays until it has faded out; one that has been played to its end goes
        // at once.
        const bool isGone = playing->isStopped && playing->leftNow + playing->rightNow + playing->roomNow < 0.0005f;
        return isGone || playing->performance.IsOver();
    });
    room.seconds = roomSeconds;
    room.Add(block);
    // Comes last, so that it holds the sum of all sounds after the room has had its turn.
    limiter.Hold(block);
    place = 0;
}

void AudioMixer::Mix(std::span<float> samples) {
    // `place` is kept between calls, so a request may end in the middle of a block and the next
    // one goes on there.
    for (size_t i = 0; i + 1 < samples.size(); i += 2, ++place) {
        if (place == AudioBlock) MakeBlock();
        samples[i] = block.left[place];
        samples[i + 1] = block.right[place];
    }
}

void RegisterAudio(Types& types) {
    types.Add<Instrument>();
    types.Add<AudioClip>();
    types.Add<AudioSource>();
}

}  // namespace dawn
