#pragma once

#include "engine/canvas/Graphic.h"
#include "engine/templates/Template.h"
#include "framework/presentation/Effects.h"

// Somebody in the city sells the subscriptions that are paid for once.
namespace dawn {

// The place where the seller stands, as soon as there is something for the player. A tap leads to it.
class OneTimeSubscriptionBehaviour : public Behaviour {
public:
    Handle<Template> stand;
    Vector3 size{3, 3, 3};  // of the part that can be tapped
    void Describe(Fields& fields) override;

protected:
    void OnWake() override;

private:
    void Activate();

    CanvasEffectInstance marker;
    bool activated = false;
};

// The sign over the seller.
class OneTimeSubscriptionsEffectHandler : public VisualEffectHandler {
public:
    Handle<Image> icon;
    std::vector<Handle<Sprite>> pictures;  // for an offer, for a daily reward, for a day when all is taken
    void OnPlay(const IContext& context) override;
    void OnRelease() override { playing.Renew(); }
    void Describe(Fields& fields) override;

private:
    Lifetime playing;
};

void RegisterSubscriptionStand(Types& types);

}  // namespace dawn
