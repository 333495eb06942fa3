/*
 * Runs the screens of a campaign battle: one for choosing the team and fighting, one for a victory
 * and one for a defeat. The battle screen starts with the selection panel and goes over to the
 * unit panels once the controller's state becomes Active. From then on each unit panel follows its
 * own agent and hands taps on to it. Subscriptions and most animations hang on the lifetime
 * showing, so they belong to one showing of an element. The result screens read teams and deeds
 * from the controller that the campaign's entity holds; the defeat screen can't do without it.
 */
#include "game/screens/battles/BattlerViewScreen.h"
#include "game/ui/ResourcePanels.h"

#include <algorithm>

#include "engine/content/Assets.h"
#include "engine/input/QuickTaps.h"
#include "engine/models/PropPicture.h"
#include "engine/motion/SceneTweens.h"
#include "framework/audio/AudioClipConfig.h"
#include "framework/localization/Tokens.h"
#include "framework/localization/UnitWords.h"
#include "framework/scenarios/Scenario.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/ui/UiManager.h"
#include "game/battles/campaign/BattlerOfflineController.h"
#include "game/battles/scene/BattlerFigure.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/cards/interface/HeroScreenIds.h"

namespace dawn {

// ---- one of the player's units ----

void BattlerAgentPanel::OnShow(BattlerAgent& agent) {
    const auto unit = agent.Unit();
    const BaseCardConfig& config = unit->CardConfig;
    picture.LoadImmediate(config.portrait);
    faction.LoadImmediate(config.faction ? config.faction->icon : SpriteSource());
    skillPicture.LoadImmediate(config.skillSkin.icon);
    // Ends a turn left over from an earlier showing before scale and side are reset, or the old
    // animation would go on changing them.
    turning.Renew();
    Owner().SetLocalScale({1, 1, 1});
    skill->SetActive(false);
    effects->Show(&agent);
    health.Hide();
    shield.Hide();
    // The event only says that something changed; the share is asked from the agent. The agent may
    // be gone while the panel still shows, and then the bar stands at 0.
    unit->CurrentHealth.Subscribe(showing,
                                  [this, agent = Handle(&agent)] { health.Show(agent ? agent->HealthShare() : 0); });
    // A shield is measured by the unit's full health, not by a maximum of its own: a shield of 50
    // on 200 health fills a quarter of the bar. The check of MaxHealth avoids a division by zero.
    unit->CurrentShield.Subscribe(showing, [this, agent = Handle(&agent)](float value) {
        shield.Show(agent && agent->MaxHealth() > 0 ? value / agent->MaxHealth() : 0);
    });
    // Both streams change the same result, so they are merged into one signal. A dead unit counts
    // as one without energy, which gives a full cooldown of 1.
    Merge(unit->CurrentEnergy.Stream().AsUnit(), agent.Alive().Stream().AsUnit())
        .Subscribe(showing, [this, unit, agent = Handle(&agent)] {
            const bool isAlive = agent && agent->Alive();
            const float missing = BattlerAgent::AGENT_MAX_ENERGY - (isAlive ? unit->CurrentEnergy : 0),
                        speed = agent ? agent->EnergyPerSecond() : 0;
            cooldown->SetValue(missing / BattlerAgent::AGENT_MAX_ENERGY);
            // With 30 energy missing and 4 gained per second, 7.5 is rounded up to 8, so the text
            // doesn't promise too much. It is empty when nothing is missing or nothing is gained,
            // which also avoids dividing by zero.
            cooldownText->SetText(missing > 0 && speed > 0 ? ToText(CeilToInt(missing / speed)) : "");
        });
    // The config is captured by reference, so the unit's card has to outlive this showing.
    agent.Alive().Subscribe(showing, [this, &config](bool isAlive) {
        dead->SetActive(!isAlive);
        cooldown->Owner().SetActive(isAlive);
        cooldownText->Owner().SetActive(isAlive);
        skin->ActivateSkin(isAlive ? static_cast<int>(config.rarity) : 2);
    });
    agent.Events()
        .Where([](const BattlerAgentEvent& event) { return event.kind == BattlerAgentEvent::Kind::Skill; })
        .Subscribe(showing, [this] {
            // A skill used again too soon starts the turn afresh: Renew drops both the running
            // animation and the planned way back. With the default times the panel shows the skill
            // side from 0.12 s, stands still at 0.24 s, turns back from 0.94 s and is done at 1.18
            // s.
            turning.Renew();
            TurnOver(true);
            Frame::Get().After(
                turning, 2 * fadeDuration + hideDuration, [this] { TurnOver(false); }, TimeKind::Unscaled);
        });
    // Asked again at each frame and kept in a property, through which the button, the frame and
    // those who listen to IsSkillAvailable learn of it.
    Frame::Get().On(FrameStep::Update).Subscribe(showing, [this, agent = Handle(&agent)] {
        isSkillAvailable = agent && agent->CanUseSkill();
    });
    isSkillAvailable.Subscribe(showing, [this](bool isAvailable) {
        skillButton->SetInteractable(isAvailable);
        availableFrame->SetActive(isAvailable);
    });
    skillButton->Clicks().Subscribe(showing, [agent = Handle(&agent)] {
        if (agent) agent->UseSkill();
    });
}

void BattlerAgentPanel::TurnOver(bool toSkill) {
    // Shrinks the width to 0, changes sides while nothing can be seen, and grows back. Both halves
    // hang on turning, so renewing it can stop them midway; whoever does so must turn again or
    // restore the scale, as OnShow does.
    ScaleTo(&Owner(), {0, 1, 1}, fadeDuration)
        .SetTime(TimeKind::Unscaled)
        .OnComplete([this, toSkill] {
            skill->SetActive(toSkill);
            ScaleTo(&Owner(), 1, fadeDuration).SetTime(TimeKind::Unscaled).Play(turning);
        })
        .Play(turning);
}

void BattlerAgentPanel::Describe(Fields& fields) {
    FIELDS(picture, faction, health, shield, cooldown, cooldownText, effects, availableFrame, dead, skillPicture, skill,
           skillButton, skin, fadeDuration, hideDuration);
}

// ---- what comes later ----

void BattlerConditionalPanel::OnElementShown(UIElementBase& element, TransitionMode) {
    // Without such a part below the owner nothing is hidden or shown.
    SceneObject* panel = Owner().FindBelow(part);
    if (!panel) return;
    const auto* tutorial = ServicesRegistry::Get<Tutorial>();
    const BattlerMode& mode = *BattlerMode::Get();
    const bool isFarEnough = mode.Index() >= minBattleIndex;
    // Each test guards the next. No scenario, no tutorial, or a mode that doesn't have this
    // scenario counts as told, since the panel would otherwise wait for something that can't
    // happen here.
    const bool isTold =
        !scenario || !tutorial || !HasScenario(mode.GetEntity(), *scenario) || tutorial->IsCompleted(*scenario);
    panel->SetActive(isFarEnough && isTold);
    // Whoever gets past this line has both a scenario and a tutorial, because isTold would be true
    // without them. Missing victories are not waited for: they are counted again when the element
    // is next shown.
    if (!isFarEnough || isTold) return;
    tutorial->OnScenarioCompleted(*scenario).Subscribe(element.Showing(), [shown = Handle(panel)] {
        if (shown) shown->SetActive(true);
    });
}

void BattlerConditionalPanel::Describe(Fields& fields) {
    FIELDS(part);
    FIELD(minBattleIndex, AtLeast(0));
    FIELDS(scenario);
}

// ---- the battle ----

void BattlerViewScreen::OnShow(BattlerController& shown) {
    controller = &shown;
    battleLevel->SetText(LocalizableText{"{battle.number}"}.Localize({Tokens::Level(shown.Level())}));
    // Places in a group may be empty, so each unit is checked before it is asked.
    bossLabel->Owner().SetActive(
        std::ranges::any_of(shown.Enemy().Units(), [](const auto& unit) { return unit && unit->IsBoss; }));
    infoButton->Clicks().Subscribe(showing, [this] {
        ShowBubble(BubbleData::TitleMessage(infoTitle.Localize(), info.Localize()), AlignSettings(*infoButton));
    });
    battlePanel->SetActive(false);
    // Before the fight the groups get only the two teams; OnBattleStarted shows them again
    // together with the units of the battle.
    playerGroup->Show(UnitGroupInfo{&shown.Player()});
    enemyGroup->Show(UnitGroupInfo{&shown.Enemy()});
    selectionPanel->Show(&shown);

    // Set silently, because a reported change would call TogglePlayerSkills and switch back what
    // has just been switched.
    shown.PlayerSkills().Subscribe(showing, [this](bool isOn) { autoSkillsToggle->SetSilently(isOn); });
    autoSkillsToggle->Changes().Subscribe(showing, [&shown] { shown.TogglePlayerSkills(); });
    shown.TimeScaleMode().Subscribe(showing, [this](BattlerTimeScaleMode mode) {
        timeButton->SetText(NameOf(mode));
        speed->ActivateSkin(static_cast<int>(mode));
    });
    timeButton->Clicks().Subscribe(showing, [&shown] { shown.ChangeTimeScale(); });
    timeButton->Owner().GetOrAdd<QuickTaps>().areTaken = false;  // there are but two speeds

    // Makes a test for one state. With First, each of the two subscriptions below reacts once per
    // showing.
    const auto is = [](BattleState wanted) { return [wanted](BattleState state) { return state == wanted; }; };
    shown.CurrentState().Stream().First(is(BattleState::Active)).Subscribe(showing, [this, &shown] {
        OnBattleStarted(shown);
    });
    closeButton->Owner().SetActive(true);
    // The result is on its way, so leaving is no longer offered; OnBackButton ignores this state
    // for the same reason.
    shown.CurrentState().Stream().First(is(BattleState::Finished)).Subscribe(showing, [this] {
        battlePanel->SetActive(false);
        closeButton->Owner().SetActive(false);
    });
    Message::Receive<ShowSkillInfoMessage>().Subscribe(showing, [this](const ShowSkillInfoMessage& message) {
        // The bubble is aligned to an image, so an anchor image is first moved to the place that
        // the message names.
        skillAnchor->SetPosition({message.ScreenPosition.x, message.ScreenPosition.y, 0});
        ShowSkillBubble(*message.UnitInfo, AlignSettings(*skillAnchor->Get<Image>()));
    });

    // Comes after all subscriptions, so that the start of the battle is noticed. Skills and speed
    // are switched only if they are not yet as wanted, since both calls change whatever is set.
    // The selection is confirmed last, when the team is filled.
    if (!IAutoPilot::IsActive()) return;
    if (!shown.PlayerSkills()) shown.TogglePlayerSkills();
    if (shown.TimeScaleMode() == BattlerTimeScaleMode::X1) shown.ChangeTimeScale();
    selectionPanel->AutoFill();
    selectionPanel->ConfirmSelection();
}

void BattlerViewScreen::OnBattleStarted(BattlerController& shown) {
    selectionPanel->Hide();
    playerGroup->Show(UnitGroupInfo{&shown.Player(), &shown.Battle()->PlayerUnits()});
    enemyGroup->Show(UnitGroupInfo{&shown.Enemy(), &shown.Battle()->EnemyUnits()});
    // Only the player's units that have a skill get a panel; others would have nothing to tap.
    std::vector<BattlerAgent*> withSkills;
    for (const auto& agent : shown.Battle()->Units()) {
        if (agent->Side() == BattleSide::Player && agent->Info().Skill()) withSkills.push_back(agent.get());
    }
    battlePanel->SetActive(true);
    agents->ShowAll(withSkills);
}

// A battle that runs waits for the answer. When it is over, its result is about to come.
void BattlerViewScreen::OnBackButton() {
    // Once OnHide has cleared the controller, this counts as a battle that hasn't begun, and the
    // player leaves without a question.
    const BattleState state = controller ? controller->CurrentState() : BattleState::NotActive;
    if (state == BattleState::NotActive) return Game::LeaveBattle();
    if (state == BattleState::Finished) return;
    controller->ToggleRealPause(true);
    // Keeps a handle of its own, since OnHide clears the member and the controller may be gone
    // when the answer comes.
    const auto goOn = [controller = controller] {
        if (controller) controller->ToggleRealPause(false);
    };
    // Either answer ends the pause. Who leaves does so only after the pause is lifted, so that
    // time doesn't stand still at home.
    leave.Show([goOn] { goOn(), Game::LeaveBattle(); }, goOn);
}

void BattlerViewScreen::OnHide() {
    controller = nullptr;
    selectionPanel->Hide();
    agents->Hide();
}

void BattlerViewScreen::Describe(Fields& fields) {
    FIELDS(battleLevel, bossLabel, infoButton, infoTitle, info, playerGroup, enemyGroup, selectionPanel, battlePanel,
           agents, autoSkillsToggle, timeButton, speed, closeButton, skillAnchor, leave);
}

// ---- won ----

void BattlerVictoryScreen::OnShow(const RewardInfos& won) {
    const BattlerMode& campaign = *BattlerMode::Get();
    AudioClipPlayback{Assets::Get().Find<AudioClipConfig>("LevelUpSound")}.Play();
    rewards->ShowAll(won);
    // The index has already moved on when this screen appears, so the battle just won is the one
    // before it: at index 1 that is battle 0. An index of 0 has no battle before it and so no
    // boss.
    const std::string boss = campaign.Index() > 0 ? BossOf(EnemiesOf(campaign.GetBattle(campaign.Index() - 1))) : "";
    if (const auto* controller = campaign.GetEntity().GetExistingController<BattlerController>()) {
        fighters.Show(controller->Player().Units());
        deeds->ShowAll(DeedsOf(controller->Agents()));
    }
    // As battles are counted from 0, the index after the victory is also the number that players
    // read: battle 0 is shown as 1.
    battleText->SetText(LocalizableText{boss.empty() ? "{battle.number}" : "{battle.bossNumber}"}.Localize(
        {Tokens::Name(boss), Tokens::Level(campaign.Index())}));
    if (const auto* offline = campaign.GetEntity().GetExistingController<BattlerOfflineController>()) {
        // The text compares the income before this victory with the one after it. An income of 2
        // per minute becomes 120 per hour.
        const auto perHour = [&](int won) { return WholePieces(offline->IncomePerMinute(won) * 60).ToString(); };
        incomeText->SetText(income.Localize(
            {Tokens::Source(perHour(campaign.Index() - 1)), Tokens::Amount(perHour(campaign.Index()))}));
    }
    if (auto* bubble = incomeText->Owner().Get<BubbleInvoker>())
        bubble->Show(ResourceBubble(ProductionOrResourceSkin(Currency::CardLevelResource)));
    nextButton->Owner().SetActive(campaign.HasUnfinishedBattle());
    nextButton->Clicks().Subscribe(showing, [] { Game::LoadGameMode(*BattlerMode::Get()); });
    homeButton->Clicks().Subscribe(showing, Game::LeaveBattle);
    // Comes last, as it moves the fighters and rewards that were filled in above.
    Celebrate();
}

// The sign falls in, they jump up one after the other, the chest shakes and opens, and what was in it comes out.
void BattlerVictoryScreen::Celebrate() {
    // The starting scale is set at once and not after the delay, so an object waits small for its
    // turn. Objects that are missing are passed over.
    const auto grow = [this](SceneObject* object, float from, float delay) {
        if (!object) return;
        object->SetLocalScale({from, from, 1});
        ScaleTo(object, 1, 0.35f).SetEase(Ease::OutBack).SetDelay(delay).SetTime(TimeKind::Unscaled).Play(showing);
    };
    grow(Owner().FindBelow("header"), 1.5f, 0);
    float delay = 0.2f;
    // The first fighter begins at 0.2 s, the second at 0.32 s, the third at 0.44 s.
    for (SpriteLoader* fighter : fighters.All()) {
        grow(&As<Behaviour>(fighter->image.Get())->Owner(), 0.01f, delay);
        delay += 0.12f;
    }
    // The chest below opens from 1.2 s (0.8 waiting and 0.4 shaking) to 1.55 s, so the rewards
    // come out while the lid is nearly up.
    grow(&rewards->Owner(), 0.01f, 1.5f);

    const auto* closed = As<const PropPicture>(chest->sprite.Get());
    if (!closed) return;
    // The chest gets a picture of its own, because opening it changes the variant, and the picture
    // it came with may be in use elsewhere.
    const auto own = std::make_shared<PropPicture>();
    own->thing = closed->thing;
    own->extent = closed->extent;
    own->paint = closed->paint;
    // The image is given a plain pointer, so openedChest has to keep the copy alive. The image is
    // switched first, as on a later showing the assignment to openedChest lets go of the copy
    // shown before.
    chest->sprite = own.get();
    openedChest = own;
    // Gives even variants from 0 to 20: halfway, 0.5 becomes 5 and then 10. OutBack shoots past 1,
    // so the value is clamped.
    const auto open = [this](float now) { openedChest->variant = 2 * RoundToInt(Clamp01(now) * 10); };
    Sequence opening;
    opening.AppendInterval(0.8f);
    opening.Append(PunchScale(&chest->Owner(), {0.08f, -0.1f, 0}, 0.4f, 5));
    opening.Append(To([] { return 0.0f; }, open, 1, 0.35f).SetEase(Ease::OutBack));
    opening.SetTime(TimeKind::Unscaled).Play(showing);
}

// Nothing is left to do on the field behind it.
void BattlerVictoryScreen::OnBackButton() { Game::LeaveBattle(); }

void BattlerVictoryScreen::Describe(Fields& fields) {
    fighters.AddTo(fields);
    FIELDS(chest, battleText, rewards, deeds, incomeText, income, nextButton, homeButton);
}

// ---- lost ----

std::string BattlerDefeatScreen::Advice(const BattlerController& controller) const {
    // Gives the first advice that applies: too few units, nobody in front, too weak, and otherwise
    // that it was close.
    const UnitGroup &player = controller.Player(), &enemy = controller.Enemy();
    const auto* cards = ServicesRegistry::Get<ICardCollection>();
    // Without a card collection the list is empty, could is 0, and nobody is told that more could
    // have come.
    const auto best = cards ? controller.Strongest(cards->GetSortedUnlockedCards()) : ICharacterSelector::Cards();
    // Empty places are left out. If 5 could fight and 1 did, the text speaks of 4 more.
    const int could = static_cast<int>(best.size() - std::ranges::count(best, CardID::None));
    const auto isInFront = [](const auto& unit) { return unit && BattleRows::RowOf(*unit) == 0; };
    if (player.Amount() < could) return tooFew.Localize({Tokens::Amount(could - player.Amount())});
    if (std::ranges::none_of(player.Units(), isInFront)) return noFront.Localize();
    // How much stronger the enemy is, in percent: 130 against 100 gives 30. Up to 10 it counts as
    // close, and so does a team without power, for which ahead stays 0.
    const float ahead = player.Power() > 0 ? (enemy.Power() / player.Power() - 1) * 100 : 0;
    return ahead > 10 ? tooWeak.Localize({Tokens::Amount(RoundToInt(ahead))}) : close.Localize();
}

void BattlerDefeatScreen::OnShow() {
    const auto* controller = BattlerMode::Get()->GetEntity().GetExistingController<BattlerController>();
    adviceText->SetText(Advice(*controller));
    fighters.Show(controller->Player().Units());
    deeds->ShowAll(DeedsOf(controller->Agents()));
    againButton->Clicks().Subscribe(showing, [] { Game::LoadGameMode(*BattlerMode::Get()); });
    heroesButton->Clicks().Subscribe(
        showing, [] { UiManager::Get().ShowUiElement(Screens::CardCollection, {}, {.force = true}); });
    homeButton->Clicks().Subscribe(showing, Game::LeaveBattle);
}

void BattlerDefeatScreen::OnBackButton() { Game::LeaveBattle(); }

void BattlerDefeatScreen::Describe(Fields& fields) {
    fighters.AddTo(fields);
    FIELDS(adviceText, deeds, againButton, heroesButton, homeButton, tooWeak, tooFew, noFront, close);
}

}  // namespace dawn
