/*
 * Turns claimed rewards into pictures that fly to a counter. OnMessage queues a claim, CheckQueue
 * starts Show if none is running, and Show launches the rewards one by one before it calls
 * CheckQueue for the next claim. Launch settles start and destination and sends them on as a
 * context message. RewardEffectHandler reads such a context when it plays and makes the counter
 * jump on release. Screens add their counters through FlyRewardsTo, which finds the modifier in
 * the ServicesRegistry.
 */
#include "game/effects/RewardFlight.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "engine/base/Log.h"
#include "engine/canvas/Canvas.h"
#include "engine/content/Assets.h"
#include "engine/motion/SceneTweens.h"
#include "engine/scene/RectTransform.h"
#include "framework/presentation/MagnetParticles.h"
#include "framework/session/RunningGame.h"
#include "framework/ui/Taps.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/skins/SkinSwitcher.h"

namespace dawn {

// Ending the lifetime here sends the first message through the renewal in OnMessage, which ties it
// to the running game.
void ResourceClaimedMessageModifier::OnWake() {
    ServicesRegistry::Register(UntilDestroyed(), *this);
    flying.End();  // nothing is on its way yet
}

void ResourceClaimedMessageModifier::RegisterEntry(Lifetime& life, TargetType targetType, SceneObject& target,
                                                   SpriteSource only) {
    target.GetOrAdd<MagnetParticlesTarget>().scaleIcon = true;
    auto entry = std::make_shared<Entry>(Entry{targetType, &target, std::move(only)});
    registeredEntries.push_back(entry);
    // The cleanup holds a handle because the screen may outlive this object. It erases by shared
    // pointer, so only this registration goes, even if the same target was registered twice.
    life.Add(Subscription([flight = Handle(this), entry] {
        if (flight) std::erase(flight->registeredEntries, entry);
    }));
}

void ResourceClaimedMessageModifier::OnMessage(const RewardsClaimedMessage& message) {
    if (flying.HasEnded()) {  // what a game still had on its way has gone with it
        queue.clear();
        // A Show cancelled midway never reaches the line that clears this flag, and CheckQueue
        // would then start nothing in the new game.
        isShowing = false;
        flying.Renew();
        flying.EndWith(RunningGame::Get().life);
    }
    Claimed claimed{message.Get<SceneObject>(ContextProperty::Sender),
                    message.Get<SceneObject>(ContextProperty::Destination), message.rewards};
    if (message.instantShow) {
        // An instant claim skips the queue and takes its starts from the first one again.
        spawnIndex = -1;
        Start(flying, [this, claimed](CancellationToken cancel) { return Show(claimed, cancel); });
        return;
    }
    queue.push_back(std::move(claimed));
    CheckQueue();
}

void ResourceClaimedMessageModifier::CheckQueue() {
    if (queue.empty()) {
        spawnIndex = -1;
        return;
    }
    // The Show that is running calls CheckQueue itself when it is done.
    if (isShowing) return;
    const Claimed next = std::move(queue.front());
    queue.pop_front();
    Start(flying, [this, next](CancellationToken cancel) { return Show(next, cancel); });
}

// The claim is taken by value, since the coroutine goes on after its caller has returned. An empty
// claim passes straight on to the next one.
Task<> ResourceClaimedMessageModifier::Show(Claimed claimed, CancellationToken cancel) {
    if (!claimed.rewards.empty()) {
        isShowing = true;
        for (const RewardClaimedSkin& reward : claimed.rewards) {
            Guarded("a reward on its way", [&] { Launch(claimed, reward); });  // the others still fly
            // Also waits after the last reward, which keeps claims apart: with 0.2 seconds, three
            // rewards start at 0, 0.2 and 0.4, and the next claim at 0.6.
            co_await Seconds(static_cast<double>(showTime), cancel);
        }
        isShowing = false;
    }
    CheckQueue();
}

void ResourceClaimedMessageModifier::Launch(const Claimed& claimed, const RewardClaimedSkin& reward) {
    // With three starts the index runs from -1 to 0, 1, 2 and back to 0. It moves on even when the
    // sender is there and no default start is needed.
    if (!defaultStart.empty()) spawnIndex = (spawnIndex + 1) % static_cast<int>(defaultStart.size());
    SceneObject* start = claimed.sender.Get();
    if (!start && !defaultStart.empty()) start = defaultStart[static_cast<size_t>(spawnIndex)].Get();
    SceneObject* destination = claimed.destination ? claimed.destination.Get() : DestinationOf(reward);
    // A destination hidden in a fold can't be seen, so the reward flies to what opens the fold.
    const IFold* fold = destination && !destination->IsActive() ? destination->GetAbove<IFold>() : nullptr;
    if (fold) destination = fold->Opener();
    // Without both ends the reward is skipped; only its flight is lost, as nothing is granted
    // here.
    if (!start || !destination) return;

    EmptyContextMessage message;
    message.Add(ContextProperty::Sender, start);
    message.Add(ContextProperty::Position, start->Position());
    message.Add(ContextProperty::GameObject, start);
    message.Add(ContextProperty::Destination, destination);
    message.Add(ContextProperty::Subject, destination);
    message.Add(ContextProperty::SpriteSource, reward.sprite);
    // The loaded sprite is added only if the assets have it; the SpriteSource above is there in
    // any case.
    if (auto* sprite = Assets::Get().Find<Sprite>(reward.sprite.RuntimeKey()))
        message.Add(ContextProperty::Sprite, sprite);
    message.Add(ContextProperty::BigNumber, reward.amount);
    if (reward.rewardInfo) message.Add(ContextProperty::UseTypeInsteadProperty, reward.rewardInfo);
    SendToReactor(message);
}

// Elements without an Info are passed over on the way up, so parts of one screen lead to the same
// element.
static const UIElementBase* ScreenOf(const SceneObject& object) {
    const auto* element = object.GetHereOrAbove<UIElementBase>();
    while (element && !element->Info()) element = element->Owner().GetAbove<UIElementBase>();
    return element;
}

// Tests only the centre of the place. It counts as covered when the object found there belongs to
// another screen; if nothing is found, it is open to view.
static bool IsCovered(const SceneObject& place) {
    Screen& screen = Screen::Get();
    const SceneObject* there = screen.Find(screen.ToPixel(place.Rect()->WorldRect().Center()));
    return there && ScreenOf(*there) != ScreenOf(place);
}

SceneObject* ResourceClaimedMessageModifier::ShownPlace(TargetType targetType, const SpriteSource& sprite) const {
    std::vector<SceneObject*> places;
    // Its own counter comes before a place for all of the type.
    for (const bool isOwn : {true, false}) {
        for (const auto& entry : registeredEntries) {
            // The first pass takes entries made for this very picture, the second those without
            // one. Registration order holds within each pass.
            if (entry->targetType != targetType || (isOwn ? entry->only != sprite : !entry->only.IsEmpty())) continue;
            if (entry->target && entry->target->IsActive()) places.push_back(entry->target.Get());
        }
    }
    const auto seen = std::ranges::find_if(places, [](const SceneObject* place) { return !IsCovered(*place); });
    // If all places are covered, the first still serves; null means that no active place fits.
    return seen != places.end() ? *seen : places.empty() ? nullptr : places.front();
}

SceneObject* ResourceClaimedMessageModifier::DestinationOf(const RewardClaimedSkin& reward) const {
    if (SceneObject* shown = ShownPlace(reward.targetType, reward.sprite)) return shown;
    if (entries.empty()) return nullptr;
    // No screen shows a fitting place, so the configured entry for the type comes next. Failing
    // that, the last entry's type is looked up among the shown places before its own target is
    // used.
    auto entry = std::ranges::find(entries, reward.targetType, &Entry::targetType);
    if (entry != entries.end() && entry->target) return entry->target.Get();
    SceneObject* rest = ShownPlace(entries.back().targetType, reward.sprite);
    return rest ? rest : entries.back().target.Get();
}

void FlyRewardsTo(Lifetime& showing, TargetType targetType, SceneObject& target) {
    auto* flight = ServicesRegistry::Get<ResourceClaimedMessageModifier>();
    if (flight) flight->RegisterEntry(showing, targetType, target);
}

void FlyRewardsTo(Lifetime& showing, Currency currency, SceneObject& target) {
    auto* flight = ServicesRegistry::Get<ResourceClaimedMessageModifier>();
    const TargetType type = ToTargetType(currency);
    if (flight)
        flight->RegisterEntry(showing, type, target, type == TargetType::Other ? Icon(currency) : SpriteSource());
}

void RewardEffectHandler::OnPlay(const IContext& context) {
    // Kept before the check for a picture, so the counter jumps on release even if no picture is
    // set.
    counter = context.Get<SceneObject>(ContextProperty::Destination);
    if (!picture) return;
    spriteLoader.image = picture.Get();
    const IRewardInfo* info = context.Get<IRewardInfo>();
    const auto* hero = As<const CardRewardInfo>(info);
    if (card) card->SetActive(hero != nullptr);
    const auto* heroes = ServicesRegistry::Get<ICardCollectionForRewards>();
    // The portrait needs a card reward with a real id and a collection that knows the card;
    // otherwise it is hidden.
    const ICard* shown = heroes && hero && hero->id != CardID::None ? heroes->GetCard(hero->id) : nullptr;
    if (portrait) portrait->Owner().SetActive(shown != nullptr);
    portraitLoader.image = portrait.Get();
    if (shown) portraitLoader.LoadImmediate(shown->Portrait());
    if (auto* skin = card && hero ? card->Get<SkinSwitcher>() : nullptr)
        skin->ActivateSkin(static_cast<int>(hero->rarity));
    // The reward's own icon wins over the SpriteSource in the context.
    spriteLoader.LoadImmediate(info ? info->Icon() : context.Get<SpriteSource>(ContextProperty::SpriteSource));
}

void RewardEffectHandler::OnRelease() {
    spriteLoader.Purge();
    portraitLoader.Purge();
    // Taking the counter out leaves null behind, so a second release doesn't make it jump again.
    const Handle<SceneObject> jumping = std::exchange(counter, nullptr);
    if (!jumping) return;
    Sequence jump;
    jump.Append(ScaleTo(jumping, 1.2f, 0.1f));
    jump.Append(ScaleTo(jumping, 1, 0.15f));
    // The jump begins as this effect is released, so it can't depend on the handler's lifetime.
    // Unscaled time lets it finish its 0.25 seconds while game time is slowed or stopped.
    jump.SetTime(TimeKind::Unscaled).Play(Lifetime::Forever());
}

// ---- fields ----

void ResourceClaimedMessageModifier::Entry::Describe(Fields& fields) { FIELDS(targetType, target); }
void ResourceClaimedMessageModifier::Describe(Fields& fields) {
    ExactMessageReactor::Describe(fields);
    // DestinationOf falls back on the last entry, so there has to be one.
    FIELD(entries, AtLeast(1));
    FIELD(defaultStart, AtLeast(1));
    FIELDS(showTime);
}
void RewardEffectHandler::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(picture, portrait, card);
}

}  // namespace dawn
