/*
 * Shows a chest as a drawn model or as a plain picture, and plays its motions one at a time.
 * OnShow chooses between the two, and SetOpening turns the lid of a model by changing its variant.
 * Each animation builds a tween and gives it to Play, which ends the one before. A plain picture
 * moves and throws sparks in the same way, but has no lid to open.
 */
#include "game/screens/rewards/ChestView.h"

#include "engine/base/Fields.h"
#include "engine/content/Assets.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/models/PropPicture.h"
#include "engine/motion/SceneTweens.h"

namespace dawn {

void ChestView::OnShow(ChestConfig& chest) {
    const SpriteSource& source = chest.rarity->picture;
    const auto* drawn = Assets::Get().Find<PropPicture>(source.guid);
    // The view needs a PropPicture of its own, because SetOpening changes the variant and the
    // asset found is shared.
    model = drawn ? std::make_shared<PropPicture>() : nullptr;
    if (!drawn) return picture.LoadImmediate(source);
    model->thing = drawn->thing;
    model->extent = drawn->extent;
    model->paint = drawn->paint;
    model->variant = drawn->variant;
    // This also puts the model on the image for the first time.
    SetOpening(0);
}

SceneObject& ChestView::Box() const { return As<Behaviour>(picture.image.Get())->Owner(); }

// The scale is set back to 1 after the old tween is killed, or a chest stopped in mid-punch would
// stay misshapen. Unscaled time keeps it moving while the game's time stands still.
void ChestView::Play(Tween next) {
    motion.Kill();
    Box().SetLocalScale({1, 1, 1});
    motion = next;
    motion.SetTime(TimeKind::Unscaled).Play(showing);
}

// Sets how far the chest is open, in tenths, as variants of the model.
void ChestView::SetOpening(float opening) {
    if (!model) return;
    // The lowest bit of the variant is kept and the tenths are stored above it: variant 1 at an
    // opening of 0.3 becomes 1 + 2 * 3 = 7. The clamp is needed because OutBack runs past 1.
    model->variant = model->variant % 2 + 2 * RoundToInt(Clamp01(opening) * 10);
    picture.image->ShowSprite(model.get(), Color::White(), false);
}

void ChestView::ThrowSparks() const {
    if (auto* thrown = sparks ? sparks->Get<ParticleSystem>() : nullptr) thrown->Play();
}

void ChestView::SpawnAnimate() {
    SetOpening(0);
    Sequence drop;
    drop.Append(ScaleTo(&Box(), 1, 0.35f).SetEase(Ease::OutBack));
    drop.Append(PunchScale(&Box(), {0.1f, -0.14f, 0}, 0.5f, 5));
    Play(drop);
    // This must follow Play, which sets the scale to 1. The drop then grows the chest from this
    // size.
    Box().SetLocalScale({0.2f, 0.2f, 1});
}

void ChestView::ShowPopupAnimate() {
    SetOpening(0);
    Play(PunchScale(&Box(), {0.06f, -0.08f, 0}, 0.7f, 7));
}

void ChestView::OpenAnimate() {
    Sequence open;
    open.Append(PunchScale(&Box(), {0.08f, -0.16f, 0}, 0.35f, 4));
    // The lid starts after the punch of 0.35 seconds and takes 0.45, so the sparks come at 0.8.
    open.Append(To([] { return 0.0f; }, [this](float now) { SetOpening(now); }, 1, 0.45f).SetEase(Ease::OutBack));
    open.OnComplete([this] { ThrowSparks(); });
    Play(open);
}

void ChestView::ShowRewardAnimate() {
    SetOpening(1);
    ThrowSparks();
    Play(PunchScale(&Box(), {0.05f, -0.09f, 0}, 0.3f, 4));
}

void ChestView::Describe(Fields& fields) { FIELDS(picture, sparks); }

}  // namespace dawn
