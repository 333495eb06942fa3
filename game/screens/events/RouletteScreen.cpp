/*
 * Plays a revolver game whose outcome is settled before anything moves. The screen gets a round
 * from the controller, then builds one Sequence that loads the cylinder, rolls it, fires, perhaps
 * rolls and fires again, and unloads. The cylinder keeps a seat for each reward, under the same
 * index as in the screen's list. Its tweens change only a few numbers, from which Place works out
 * all positions anew. Loading has to come before a roll, as it sets the number of chambers that
 * the roll counts with.
 */
#include "game/screens/events/RouletteScreen.h"

#include <cmath>

#include "engine/canvas/Layout.h"
#include "engine/frame/Frame.h"
#include "engine/motion/SceneTweens.h"
#include "engine/scene/RectTransform.h"
#include "framework/localization/Tokens.h"
#include "framework/ui/values/UIHelper.h"
#include "game/events/EventSkills.h"

namespace dawn {

// ---- the cylinder ----

constexpr float LoadTime = 0.6f, RollTime = 2;

void RouletteSoundsConfig::Describe(Fields& fields) {
    FIELDS(loadingBullets, unloadingBullets, cylinderRolling, shot, blankShot, rewardReceived, extraRoll);
}

void RouletteRewardPanel::OnShow(const RouletteReward& shown) {
    reward->Show(shown.reward);
    skin->ActivateSkin(shown.isShot ? 1 : 0);
}

void RouletteRewardPanel::Describe(Fields& fields) { FIELDS(reward, skin); }

// Resizing keeps the seats that exist, so rewards shown again after a shot stay in their chambers.
// New seats start outside the cylinder.
void RouletteCylinderPanel::OnShow(const ItemsToShow& shown) {
    PanelsLayout::OnShow(shown);
    seats.resize(shown.count);
    Place();
}

void RouletteCylinderPanel::LoadAll() {
    // At least 1, because Place and Roll divide by it.
    chambers = std::max<size_t>(seats.size(), 1);
    for (size_t i = 0; i < seats.size(); ++i) seats[i].chamber = static_cast<int>(i);
    Place();
}

// Drops the seats, which come back unloaded with the next OnShow. With moved at 1, Place takes the
// target alone and ignores where a reward came from.
void RouletteCylinderPanel::Reset() {
    seats.clear();
    turned = 0;
    moved = 1;
}

// The position in the list is the chamber, the value is the reward. With {4, 0, 2} there are 3
// chambers, and rewards 4, 0 and 2 go into chambers 0, 1 and 2. A reward named twice ends in the
// later chamber.
void RouletteCylinderPanel::Load(Sequence& game, const std::vector<size_t>& rewards) {
    Move(game, [this, rewards] {
        chambers = std::max<size_t>(rewards.size(), 1);
        for (size_t i = 0; i < rewards.size(); ++i) seats.at(rewards[i]).chamber = static_cast<int>(i);
    });
}
// The number of chambers stays, so the other rewards keep their angles and a gap is left.
void RouletteCylinderPanel::Unload(Sequence& game, size_t reward) {
    Move(game, [this, reward] { seats.at(reward).chamber = -1; });
}
void RouletteCylinderPanel::UnloadAll(Sequence& game) {
    Move(game, [this] {
        for (Seat& seat : seats) seat.chamber = -1;
    });
}

// Moves the rewards whose chamber the change has set there, or back to their places.
void RouletteCylinderPanel::Move(Sequence& game, Callback<void()> change) {
    // The start positions are read when this step plays, not when the sequence is built, since
    // earlier steps will have moved the panels by then. Rewards whose seat doesn't change start at
    // their target and so stand still.
    game.AppendCallback([this, change = std::move(change)]() mutable {
        const auto panels = Panels();
        for (size_t i = 0; i < panels.size(); ++i) {
            seats[i].from = panels[i]->Owner().MakeRect().anchoredPosition;
            seats[i].fromScale = panels[i]->Owner().LocalScale().x;
        }
        change();
    });
    game.Append(To([] { return 0.0f; },
                   [this](float now) {
                       moved = now;
                       Place();
                   },
                   1, LoadTime)
                    .SetEase(Ease::OutQuad));
}

// It swings back a little first, and beyond the chamber at the end.
void RouletteCylinderPanel::Roll(Sequence& game, int chamber, float seconds) {
    constexpr float Swing = 0.25f, SwingTime = 0.1f;
    // Computed when the step plays, as an earlier roll changes where this one starts. With 6
    // chambers, turned at 14 and chamber 1 wanted, from is 2, the way forward is 5, and two full
    // turns add 12, so end is 19, which is chamber 1 again. The stops are 2, 1.75, 18.75 and 19.
    // If the chamber is already on top, the two turns remain.
    game.AppendCallback([this, chamber] {
        const float count = static_cast<float>(chambers), from = std::fmod(turned, count);
        const float end = from + std::fmod(static_cast<float>(chamber) - from + count, count) + 2 * count;
        stops = {from, from - Swing, end - Swing, end};
    });
    // Each part starts at the stop where the last one ended, so the cylinder doesn't jump. The
    // stops are read through the member while playing, because they aren't known yet here.
    const auto turn = [&](size_t part, float time, Ease ease) {
        game.Append(To([] { return 0.0f; },
                       [this, part](float share) {
                           turned = stops[part] + (stops[part + 1] - stops[part]) * share;
                           Place();
                       },
                       1, time)
                        .SetEase(ease));
    };
    // The three parts add up to `seconds`: 0.1, 1.8 and 0.1 for a roll of 2. It must be longer
    // than the two swings.
    turn(0, SwingTime, Ease::InQuad);
    turn(1, seconds - 2 * SwingTime, Ease::OutQuad);
    turn(2, SwingTime, Ease::Linear);
}

void RouletteCylinderPanel::Recoil() {
    // Back to full size first, so that a recoil doesn't start from the middle of an earlier one.
    Owner().SetLocalScale({1, 1, 1});
    PunchScale(&Owner(), {-0.1f, -0.1f, 0}, 0.2f, 1, 0).SetTime(TimeKind::Unscaled).Play(showing);
}

// Places the rewards, which turn with the cylinder while their pictures stay upright.
void RouletteCylinderPanel::Place() {
    constexpr float Radius = 205, Side = 410, Height = 690, AtSide = 0.58f, Loaded = AtSide * 1.3f;
    const auto panels = Panels();
    // Half the rewards, rounded up, stand on the left and the others on the right. Of 5, the first
    // 3 are on the left at heights 230, 0 and -230, and the last 2 on the right at 230 and 0.
    const size_t lines = (panels.size() + 1) / 2;
    for (size_t i = 0; i < panels.size(); ++i) {
        const Seat& seat = seats[i];
        const bool isLoaded = seat.chamber >= 0;
        // Zero when the chamber equals `turned`, which puts it on top, at (0, 205). Of 6 chambers,
        // the next one is 60 degrees clockwise from there.
        const float angle = (static_cast<float>(seat.chamber) - turned) / static_cast<float>(chambers) * 2 * Pi;
        const float line = (static_cast<float>(i % lines) + 0.5f) / static_cast<float>(lines);
        const Vector2 place = isLoaded ? Vector2{Sin(angle), Cos(angle)} * Radius
                                       : Vector2{i < lines ? -Side : Side, Height * (0.5f - line)};
        // Takes the panel out of the automatic layout, which would otherwise compete with the
        // position set here.
        panels[i]->Owner().GetOrAdd<LayoutElement>().ignored = true;
        RectTransform& rect = panels[i]->Owner().MakeRect();
        rect.anchorMin = rect.anchorMax = rect.pivot = {0.5f, 0.5f};
        rect.sizeDelta = {220, 190};
        rect.anchoredPosition = Lerp(seat.from, place, moved);
        const float scale = Lerp(seat.fromScale, isLoaded ? Loaded : AtSide, moved);
        panels[i]->Owner().SetLocalScale({scale, scale, 1});
    }
}

// ---- the second shot ----

constexpr Vector3 ArrowDisabledScale{0, 1.4f, 1};

// Sets the arrows and the mode directly, without a tween, so nothing of an earlier second shot is
// left.
void RouletteBonusSpinPanel::OnShow() {
    changing.Renew();
    normalArrows->SetLocalScale({1, 1, 1});
    bonusArrows->SetLocalScale(ArrowDisabledScale);
    SetMode(false);
}

void RouletteBonusSpinPanel::ActivateBonusMode(const SpriteSource& won) {
    leftIcon.LoadImmediate(won);
    rightIcon.LoadImmediate(won);
    Change(true);
}

// Narrows one pair of arrows to nothing, swaps text and skin at that moment, then widens the other
// pair. Both halves together take LoadTime, which is also how long Play waits before the second
// roll.
void RouletteBonusSpinPanel::Change(bool isBonus) {
    changing.Renew();
    Sequence change;
    change.Append(ScaleTo(isBonus ? normalArrows : bonusArrows, ArrowDisabledScale, LoadTime / 2));
    change.AppendCallback([this, isBonus] { SetMode(isBonus); });
    change.Append(ScaleTo(isBonus ? bonusArrows : normalArrows, 1, LoadTime / 2));
    change.SetTime(TimeKind::Unscaled).Play(changing);
}

void RouletteBonusSpinPanel::SetMode(bool isBonus) {
    const auto* skills = ServicesRegistry::Get<IEventSkillController>();
    // Without the skill service the chance reads as 0 percent.
    const std::string luck = UIHelper::AsIntPercent(RoundToInt(skills ? skills->LuckyChance() : 0));
    label->SetText(isBonus ? textWithoutPercent.Localize() : textWithPercent.Localize({Tokens::Amount(luck)}));
    skin->ActivateSkin(isBonus ? 1 : 0);
}

void RouletteBonusSpinPanel::Describe(Fields& fields) {
    FIELDS(label, normalArrows, bonusArrows, leftIcon, rightIcon, skin, textWithPercent, textWithoutPercent);
}

// ---- the revolver ----

void EventRouletteScreen::OnShow() {
    ChanceScreen::OnShow();
    const auto* game = ServicesRegistry::Get<EventRouletteController>();
    if (!game) return;
    // The rewards are read and the round is emptied before the subscription, as ShowRewards uses
    // both.
    rewards = game->AllRewards();
    round = {};
    cylinder->Reset();
    // The prizes depend on the modifier, so they are shown again when it changes.
    ServicesRegistry::Get<ChipGameController>()->Modified().Subscribe(showing, [this] { ShowRewards(0); });
    shotEffect->SetActive(false);
    bonusSpinPanel->Show();
}

Sequence EventRouletteScreen::Play() {
    round = ServicesRegistry::Get<EventRouletteController>()->Play();
    // Clears the marks of the round before.
    ShowRewards(0);
    std::vector<size_t> loaded;
    for (size_t i = 0; i < round.cylinder.size(); ++i) loaded.push_back(RewardIn(static_cast<int>(i)));
    Sequence game;
    game.AppendCallback([this] { sounds->loadingBullets.Play(); });
    cylinder->Load(game, loaded);
    Shoot(game, 0);
    if (round.second) {
        // Reads `round` only when it plays, so the round has to stay as it is until the sequence
        // is over.
        game.AppendCallback([this] {
            sounds->extraRoll.Play();
            bonusSpinPanel->ActivateBonusMode(Icon(round.first.reward.type));
        });
        game.AppendInterval(LoadTime);
        Shoot(game, 1);
        game.AppendCallback([this] { bonusSpinPanel->ActivateNormalMode(); });
    }
    game.AppendCallback([this] { sounds->unloadingBullets.Play(); });
    cylinder->UnloadAll(game);
    return game;
}

// Shot 1 requires a second result in the round; Play checks that before it asks for one.
void EventRouletteScreen::Shoot(Sequence& game, int shot) {
    const int chamber = (shot == 0 ? round.first : *round.second).chamber;
    game.AppendCallback([this] {
        sounds->cylinderRolling.Play();
        revolver->Play("Cocking");
    });
    cylinder->Roll(game, chamber, RollTime);
    game.AppendCallback([this, shot, chamber] {
        ShowRewards(shot + 1);
        Fire(shot > 0 && chamber == round.first.chamber);
        sounds->rewardReceived.Play();
        ShowResult(shot == 0 ? &round.first.reward : &round.second->reward);
    });
    cylinder->Unload(game, RewardIn(chamber));
}

// Translates a chamber into an index in `rewards`, by id. If no reward has that id, the result is
// the size of the list, on which the cylinder's `at` throws.
size_t EventRouletteScreen::RewardIn(int chamber) const {
    const std::string& id = round.cylinder.at(static_cast<size_t>(chamber)).analyticsId;
    return static_cast<size_t>(std::ranges::find(rewards, id, &RouletteRewardInfo::analyticsId) - rewards.begin());
}

// Fires a chamber. One that was fired before only clicks, though its reward comes twice.
void EventRouletteScreen::Fire(bool isEmpty) {
    (isEmpty ? sounds->blankShot : sounds->shot).Play();
    revolver->Play(isEmpty ? "Click" : "Shot");
    if (isEmpty) return;
    cylinder->Recoil();
    shotEffect->SetActive(true);
    Frame::Get().After(showing, 0.3f, [this] { shotEffect->SetActive(false); }, TimeKind::Unscaled);
}

void EventRouletteScreen::ShowRewards(int shots) {
    auto* game = ServicesRegistry::Get<IChipMechanic>();
    std::vector<RouletteReward> shown;
    for (size_t i = 0; i < rewards.size(); ++i) {
        const bool isShot =
            (shots > 0 && i == RewardIn(round.first.chamber)) || (shots > 1 && i == RewardIn(round.second->chamber));
        shown.push_back({PrizeNow(rewards[i].currency, game->Modified() ? game->ModifierCost() : 1), isShot});
    }
    cylinder->ShowAll(shown);
}

void EventRouletteScreen::Describe(Fields& fields) {
    FIELDS(bonusSpinPanel, cylinder, revolver, shotEffect);
    // Required, since the steps of the game use the sounds without a null check.
    FIELD(sounds, Required());
    ChanceScreen::Describe(fields);
}

}  // namespace dawn
