#pragma once

#include "engine/canvas/Graphic.h"
#include "engine/templates/Template.h"
#include "framework/presentation/Effects.h"

// Somebody in the city sells the subscriptions that are paid for once.
namespace dawn {

// Where he stands, as soon as there is one for the player. A tap leads to it.
class OneTimeSubscriptionBehaviour : public Behaviour {
public:
    Handle<Template> stand;
    Vector3 size{3, 3, 3};  // that can be tapped
    void Describe(Fields& fields) override;

protected:
    void OnWake() override;

private:
    void Activate();

    CanvasEffectInstance marker;
    bool activated = false;
};

// The sign over him.
class OneTimeSubscriptionsEffectHandler : public VisualEffectHandler {
public:
    Handle<Image> icon;
    std::vector<Handle<Sprite>> pictures;  // on offer, a daily reward waits, all taken for today
    void OnPlay(const IContext& context) override;
    void OnRelease() override { playing.Renew(); }
    void Describe(Fields& fields) override;

private:
    Lifetime playing;
};

void RegisterSubscriptionStand(Types& types);

}  // namespace dawn
