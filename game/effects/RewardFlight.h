#pragma once

#include <deque>

#include "engine/canvas/Graphic.h"
#include "framework/core/MessageRouting.h"
#include "framework/presentation/Effects.h"
#include "game/rewards/Reward.h"

namespace dawn {

// Claimed rewards fly, one after the other, from where they were earned to where the player will find them. A screen
// that shows such a place says so for as long as it is open:
//
//     FlyRewardsTo(showing, TargetType::Gems, gemsCounter->Owner());
class ResourceClaimedMessageModifier : public ExactMessageReactor<RewardsClaimedMessage> {
public:
    struct Entry {
        TargetType targetType = TargetType::Other;
        Handle<SceneObject> target;
        SpriteSource only;  // counts only for rewards with that picture; none: for all of the type
        void Describe(Fields& fields);
    };
    std::vector<Entry> entries;  // where things fly if no screen shows a better place; the last is for all the rest
    std::vector<Handle<SceneObject>> defaultStart;  // rewards that come from nowhere begin at these, in turn
    float showTime = 0.2f;                          // between two rewards

    // Rewards fly to the target that was registered first, of those that no window covers.
    void RegisterEntry(Lifetime& life, TargetType targetType, SceneObject& target, SpriteSource only = {});

    void Describe(Fields& fields) override;

protected:
    void OnWake() override;
    void OnMessage(const RewardsClaimedMessage& message) override;

private:
    struct Claimed {
        Handle<SceneObject> sender, destination;  // the destination of the message, if it says one
        RewardClaimedSkins rewards;
    };
    void CheckQueue();
    Task<> Show(Claimed claimed, CancellationToken cancel);
    void Launch(const Claimed& claimed, const RewardClaimedSkin& reward);
    SceneObject* ShownPlace(TargetType targetType, const SpriteSource& sprite) const;
    SceneObject* DestinationOf(const RewardClaimedSkin& reward) const;

    std::vector<std::shared_ptr<Entry>> registeredEntries;
    std::deque<Claimed> queue;
    Lifetime flying;  // until their game is left
    bool isShowing = false;
    int spawnIndex = -1;
};

void FlyRewardsTo(Lifetime& showing, TargetType targetType, SceneObject& target);
// Leads rewards to the counter of one currency. Currencies without a type of their own don't take each other's.
void FlyRewardsTo(Lifetime& showing, Currency currency, SceneObject& target);

// The picture that flies. Its counter jumps when it arrives.
class RewardEffectHandler : public VisualEffectHandler {
public:
    Handle<Image> picture;
    Handle<Image> portrait;    // for the hero's picture
    Handle<SceneObject> card;  // the card around both

    void OnPlay(const IContext& context) override;
    void OnRelease() override;
    void Describe(Fields& fields) override;

private:
    SpriteLoader spriteLoader, portraitLoader;
    Handle<SceneObject> counter;
};

}  // namespace dawn
