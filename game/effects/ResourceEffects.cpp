/*
 * Small handlers that take a value from the context when an effect plays and put it on a label,
 * bar, image or graphic. Most set it once; the fade runs a tween, and the progress handler asks
 * its callback again in Update. Handlers that hold a picture, tween or callback let go of it in
 * OnRelease.
 */
#include "game/effects/ResourceEffects.h"

#include "engine/base/Errors.h"
#include "engine/base/Fields.h"
#include "engine/scene/RectTransform.h"
#include "framework/ui/values/UIHelper.h"
#include "game/numbers/BigNumber.h"

namespace dawn {

void NumberEffectHandler::OnPlay(const IContext& context) {
    if (!text) return;
    // The type also decides how the value is read: a BigNumber or an int. Any other type set in
    // the content throws as soon as the effect plays with a label.
    if (type == ContextProperty::BigNumber) {
        const BigNumber number = context.Get<BigNumber>(type);
        text->SetText(asDelta ? UIHelper::FormatNumberDelta(number) : number.ToString());
    } else if (type == ContextProperty::Number) {
        text->SetText(UIHelper::FormatNumber(context.Get<int>(type), asDelta));
    } else {
        throw ArgumentOutOfRange("type");
    }
}

void FillImageProgressBarEffectHandler::OnPlay(const IContext& context) {
    if (progress) progress->SetValue(context.Get<float>(ContextProperty::Number));
}

void SpriteEffectHandler::OnPlay(const IContext& context) {
    if (!image) return;
    spriteLoader.image = image.Get();
    // A SpriteSource goes first; a ready Sprite is read only when the source is empty.
    const auto source = context.Get<SpriteSource>(ContextProperty::SpriteSource);
    if (!source.IsEmpty()) spriteLoader.LoadImmediate(source);
    else image->sprite = context.Get<Sprite>(ContextProperty::Sprite);
}
void SpriteEffectHandler::OnRelease() {
    spriteLoader.Purge();
    // Clears the image so that it doesn't keep pointing at a picture the loader has let go.
    if (image) image->sprite = nullptr;
}

void GraphicColorEffectHandler::OnPlay(const IContext& context) {
    if (target) target->color = context.Get<Color>(ContextProperty::Color);
}

void FadeOutEffectHandler::OnPlay(const IContext& context) {
    if (!target) return;
    Owner().MakeRect().Stretch();
    Owner().SetLocalScale({1, 1, 1});
    // Starts from the colour the graphic has now. Both callbacks hold their own handle and check
    // it, since the graphic can vanish while the tween runs.
    tween = To([graphic = target] { return graphic ? graphic->color : Color{}; },
               [graphic = target](Color now) {
                   if (graphic) graphic->color = now;
               },
               targetColor, context.Get<float>(ContextProperty::Duration));
    tween.Play(UntilDestroyed());
}

void ProgressEffectHandler::OnPlay(const IContext& context) {
    progress = context.Get<ProgressSource>(ContextProperty::Progress);
}
void ProgressEffectHandler::Update() {
    // The callback may overshoot: 1.3 fills the image to 1. After OnRelease it is empty and the
    // image stays as it was.
    if (progress && image) image->fill = Clamp01(progress());
}

// ---- fields ----

void NumberEffectHandler::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(type, text, asDelta);
}
void FillImageProgressBarEffectHandler::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(progress);
}
void SpriteEffectHandler::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(image);
}
void GraphicColorEffectHandler::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(target);
}
void FadeOutEffectHandler::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(target, targetColor);
}
void ProgressEffectHandler::Describe(Fields& fields) {
    Behaviour::Describe(fields);
    FIELDS(image);
}

}  // namespace dawn
