#pragma once

#include "engine/graphics/ParticleSystem.h"
#include "engine/motion/Tween.h"
#include "framework/presentation/Effects.h"

// Effects that take the shape of a thing in the city, or light it up.
namespace dawn {

// Makes all that can be seen of its object brighter, or darker.
class HighlightMaterialBehaviour : public Behaviour {
public:
    void Play(float fromValue, float toValue, float duration);

private:
    Lifetime playing;
};

class HighlightMaterialEffectHandler : public VisualEffectHandler {
public:
    ContextProperty gameObjectProperty = ContextProperty::GameObject;
    float fromValue = 0.5f, toValue = 0, duration = 0.5f;

    void OnPlay(const IContext& context) override;
    void Describe(Fields& fields) override;
};

// Particles from the surface of an object, the larger the larger that is.
class MeshRendererEffectHandler : public VisualEffectHandler {
public:
    ContextProperty target = ContextProperty::GameObject;
    std::vector<Handle<ParticleSystem>> particleSystems, resizableParticleSystems;
    float sizePerVolume = 0.1f, minSize = 0.5f, maxSize = 0.5f;

    void OnPlay(const IContext& context) override;
    void Describe(Fields& fields) override;

private:
    std::vector<Vector2> designedSizes;  // the sizes that resized particles had before
};

// Draws a line along the two edges of a building's ground that the camera sees, while a hero's skill acts on it.
class VirodaSkillEffectHandler : public VisualEffectHandler {
public:
    Handle<ParticleSystem> bottomLeft, bottomRight;

    void OnPlay(const IContext& context) override;
    void Describe(Fields& fields) override;
};

}  // namespace dawn
