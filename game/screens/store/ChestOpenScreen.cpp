/*
 * Plays chest results one after the other. For each result the chest opens, its rewards come up
 * singly, and a grid then shows them together, until no result is left and the screen hides. The
 * state tells what a tap means at the moment, and one shared motion carries the animations, whose
 * completion callbacks move the sequence on. Starting a new motion kills the one before it, so
 * only one chain of callbacks is under way.
 */
#include "game/screens/store/ChestOpenScreen.h"

#include "engine/base/Fields.h"
#include "engine/content/Assets.h"
#include "engine/frame/Frame.h"
#include "engine/motion/SceneTweens.h"
#include "framework/audio/AudioClipConfig.h"
#include "framework/localization/Tokens.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/rewards/HeroGift.h"

namespace dawn {

// Gives the account's own card for a card reward, and null for any other kind. Callers take null
// as "not a hero" and hide the hero parts.
static CharacterCard* FindHero(const IRewardInfo& reward) {
    const auto* card = dynamic_cast<const CardRewardInfo*>(&reward);
    return card ? ICardCollection::OfAccount()->GetCard(card->id) : nullptr;
}

static void PlaySound(const char* name) { AudioClipPlayback{Assets::Get().Find<AudioClipConfig>(name)}.Play(); }

// ---- one reward ----

void ChestRewardPanel::OnShow(IRewardInfo& shown) {
    reward->Show(Context());
    CharacterCard* hero = FindHero(shown);
    label->SetText(hero ? hero->Config().name.Localize() : shown.Name());
    if (hero) starsProgress->Show(hero);
    else starsProgress->Hide(TransitionMode::Force);
    if (hero && !hero->IsMaxLevel()) progressBar->Show(hero);
    else progressBar->Hide(TransitionMode::Force);
    rarity->SetText(hero ? RarityTitle(*hero) : "");
    // Zero or less once there are enough shards. With 30 of 50 it is 20, and the text names that
    // number; with 60 of 50 it is -10, and the text depends on whether the hero is unlocked. The
    // top level is asked first because there the count no longer matters.
    const int missing = hero ? hero->ShardsToStarLevel() - hero->Shards() : 0;
    const char* about = hero && hero->IsMaxLevel()   ? "{chest.allStars}"
                        : missing > 0                ? "{chest.shardsMissing}"
                        : hero && hero->IsUnlocked() ? "{chest.canGetStar}"
                                                     : "{chest.canJoin}";
    shardsText->SetText(hero ? LocalizableText{about}.Localize({Tokens::Amount(missing)}) : "");
}

void ChestRewardPanel::Describe(Fields& fields) {
    FIELDS(reward, label, rarity, starsProgress, progressBar, shardsText);
}

// ---- the screen ----

void ChestOpenScreen::OnShow() {
    skipButton->Clicks().Subscribe(showing, [this] { ShowAll(); });
    continueButton->Clicks().Subscribe(showing, [this] { ShowNextResult(); });
    ShowNextResult();
}

void ChestOpenScreen::OnHide() {
    rewardPanel->Hide(TransitionMode::Force);
    ChestResults::Get().ShowRest();
}

void ChestOpenScreen::ShowNextResult() {
    const auto result = ChestResults::Get().TakeNext();
    if (!result) return Hide();
    // The first list is shown one by one and feeds the counter; the second fills the grid at the
    // end. The index starts at -1 because ShowNextReward raises it before use.
    rewards = result->GetAllRewards(false);
    allRewards = result->GetAllRewards(true);
    index = -1;
    titleText->SetText(result->config->Name());
    ShowCount(static_cast<int>(rewards.size()));
    rewardPanel->Hide(TransitionMode::Force);
    rewardGrid->Hide(TransitionMode::Force);
    skipButton->Owner().SetActive(true);
    continueButton->Owner().SetActive(false);

    state = State::Opening;
    chest->Show(const_cast<ChestConfig*>(result->config.Get()));
    chest->SpawnAnimate();
    Sequence opening;
    opening.AppendInterval(0.5f);
    opening.AppendCallback([this] {
        chest->OpenAnimate();
        PlaySound("ChestSound");
    });
    // Together with the first half second this makes chestOpeningTime: 0.5 + 0.8 = 1.3. That field
    // must therefore not be below 0.5.
    opening.AppendInterval(chestOpeningTime - 0.5f);
    opening.OnComplete([this] { ShowNextReward(); });
    Play(opening);
}

void ChestOpenScreen::ShowCount(int left) {
    counter->SetText(std::to_string(left));
    counterState->SetActive(left > 0);
}

void ChestOpenScreen::ShowNextReward() {
    ++index;
    // Counts what is still to come after this one. With three rewards it goes 2, 1, 0, and the
    // fourth call gets -1 and turns to the grid. An empty result gets -1 at once.
    const int left = static_cast<int>(rewards.size()) - index - 1;
    if (left < 0) return ShowAll();
    ShowCount(left);
    if (index == 0) return Reveal();
    // The old reward shrinks before Reveal puts the next one in its place and grows it from the
    // same 0.4. Taps are ignored meanwhile, or the index would move on twice and a reward would be
    // passed over.
    state = State::Fading;
    Tween fading = ScaleTo(&rewardPanel->Owner(), 0.4f, 0.1f);
    fading.OnComplete([this] { Reveal(); });
    Play(fading);
}

void ChestOpenScreen::Reveal() {
    state = State::Appearing;
    const auto& reward = rewards[static_cast<size_t>(index)];
    rewardPanel->Show(reward);
    chest->ShowRewardAnimate();
    PlaySound("CardSound");
    if (dynamic_cast<const FullCardRewardInfo*>(reward.get())) {
        if (CharacterCard* hero = FindHero(*reward)) IntroduceHero(*hero);
    }
    rewardPanel->Owner().SetLocalScale({0.4f, 0.4f, 1});
    Tween appearing = ScaleTo(&rewardPanel->Owner(), 1, 0.35f);
    appearing.SetEase(Ease::OutBack).OnComplete([this] { state = State::Showing; });
    Play(appearing);
}

void ChestOpenScreen::ShowAll() {
    // Reached from the skip button as well as after the last reward, so a second call must not
    // start the grid again.
    if (state == State::Finished) return;
    state = State::Finished;
    chest->Hide(TransitionMode::Force);
    rewardPanel->Hide(TransitionMode::Force);
    ShowCount(0);
    skipButton->Owner().SetActive(false);
    continueButton->Owner().SetActive(true);

    rewardGrid->Show(allRewards);
    Sequence appearing;
    float delay = showInterval;
    for (const auto& panel : rewardGrid->Panels()) {
        panel->SetLocalScale({0, 0, 1});
        // Inserted at absolute times, so the panels overlap: with 0.2 between them they start at
        // 0.2, 0.4 and 0.6, and each takes 0.25.
        appearing.Insert(delay, ScaleTo(panel.Get(), 1, 0.25f).SetEase(Ease::OutBack));
        delay += showInterval;
    }
    Play(appearing);
}

void ChestOpenScreen::Play(Tween& next) {
    motion.Kill();
    motion = next;
    // Unscaled, so the screen goes on even when game time is slowed or stopped.
    motion.SetTime(TimeKind::Unscaled).Play(showing);
}

// Whoever taps in a hurry still sees each thing.
void ChestOpenScreen::Advance() {
    const double now = Frame::Get().UnscaledTime();
    // Only accepted taps set lastTap, so steady tapping still gets through: after one at 1.0, a
    // tap at 1.2 is dropped and one at 1.35 counts.
    if (now < lastTap + 0.3) return;
    lastTap = now;
    switch (state) {
        case State::Opening:
        case State::Showing: return ShowNextReward();
        case State::Appearing:
        // Jumps to the end of the motion and lets its callbacks run; for a reward that is what
        // turns Appearing into Showing, so the next tap goes on.
        case State::Finished: return motion.Complete(true);
        case State::Fading: return;
    }
}

void ChestOpenScreen::OnPointerClick(PointerEvent&) { Advance(); }

void ChestOpenScreen::OnBackButton() {
    // In the grid a tap only finishes the animation, so going back has to do what the continue
    // button does.
    if (state == State::Finished) ShowNextResult();
    else Advance();
}

void ChestOpenScreen::Describe(Fields& fields) {
    FIELDS(titleText, counterState, counter, chest, rewardPanel, rewardGrid, skipButton, continueButton,
           chestOpeningTime, showInterval);
}

}  // namespace dawn
