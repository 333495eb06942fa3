/*
 * Fills the panel for a hero who joins, plays a sound and starts the tween that reveals his
 * picture. OnShow leaves that tween in `reveal`, where OnTap looks to decide between finishing it
 * and hiding the panel.
 */
#include "game/screens/heroes/NewHeroStatePanel.h"

#include "engine/base/Fields.h"
#include "engine/content/Assets.h"
#include "framework/audio/AudioClipConfig.h"

namespace dawn {

void NewHeroStatePanel::OnShow(CharacterCard& card) {
    icon.LoadImmediate(card.Config().picture);
    faction.Show(card);
    nickname->SetText(card.Config().name.Localize());
    skin->ActivateSkin(static_cast<int>(card.Rarity()));
    rarity->SetText(RarityTitle(card));
    professionText->SetText(Profession(card));
    skills->Show(&card);
    AudioClipPlayback{Assets::Get().Find<AudioClipConfig>("RewardSound")}.Play();

    const Handle<Graphic> picture = As<Graphic>(icon.image.Get());
    if (!picture) return;
    // One number drives both brightness and size: 0 is black at 0.7 of the size, 0.5 gives 0.85,
    // and 1 is the full picture.
    auto show = [picture](float light) {
        if (!picture) return;
        picture->color = {light, light, light, 1};
        const float size = 0.7f + 0.3f * light;
        picture->Owner().SetLocalScale({size, size, 1});
    };
    // The tween waits 0.4 seconds, and without this call the picture could be seen bright before
    // it starts.
    show(0);
    reveal = To([] { return 0.0f; }, show, 1, 1.2f);
    // Unscaled time lets the reveal run on while the game's time is slowed or stopped.
    reveal.SetEase(Ease::InOutQuad).SetDelay(0.4f).SetTime(TimeKind::Unscaled).Play(showing);
}

void NewHeroStatePanel::OnTap() {
    if (reveal.IsPlaying()) reveal.Complete();
    else Hide();
}

void NewHeroStatePanel::Describe(Fields& fields) {
    FIELDS(nickname, rarity, icon);
    faction.AddTo(fields);
    FIELDS(professionText, skills, skin);
}

}  // namespace dawn
