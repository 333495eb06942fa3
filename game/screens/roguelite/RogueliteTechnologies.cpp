/*
 * Lets the player look through the technologies of a roguelite run and raise their levels. The
 * screen lists them as small panels; a tap on one sends a message up to the screen, which marks
 * the choice and fills the large panel beside them. The upgrade button there changes the
 * technology itself, and the streams of its level and of upgrades in general then redraw the
 * panels and move the tier bar. All of them read one shared technology controller, so the screen
 * checks that it exists before it shows any part.
 */
#include "game/screens/roguelite/RogueliteTechnologies.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Layout.h"
#include "engine/canvas/Widgets.h"
#include "engine/content/Assets.h"
#include "engine/frame/Frame.h"
#include "engine/motion/SceneTweens.h"
#include "engine/scene/RectTransform.h"
#include "framework/core/StringExtensions.h"
#include "framework/localization/Tokens.h"
#include "framework/localization/UnitWords.h"
#include "framework/ui/motions/Motions.h"
#include "framework/ui/values/UIHelper.h"
#include "game/modules/Places.h"
#include "game/roguelite/RogueliteEvent.h"
#include "game/screens/roguelite/RogueliteDraw.h"

namespace dawn {

namespace {

// Dereferences the service without a check, so it may be called only while the service is
// registered. EventTechnologiesScreen::OnShow makes sure of that for its parts.
RogueliteTechnologyController& Technologies() { return *ServicesRegistry::Get<RogueliteTechnologyController>(); }

// An index beyond either end gives the entry at that end, so tiers past the last name or
// background repeat the last one. The list must not be empty, because there would be no entry to
// clamp to.
template <class List>
const auto& Nearest(const List& list, int index) {
    return list.at(static_cast<size_t>(std::clamp(index, 0, static_cast<int>(list.size()) - 1)));
}

}  // namespace

// ---- tiers ----

std::string TechnologiesUiConfig::TierName(int tier) const {
    // Tiers count from 0, and each name covers maxNumbersForTier of them. With 5 to a name, tier 7
    // takes the second name (7 / 5 = 1) and the numeral III (7 % 5 + 1 = 3).
    return Nearest(tierNames, tier / maxNumbersForTier).Localize() + " " + TierNumber(tier);
}

std::string TechnologiesUiConfig::TierNumber(int tier) const { return ToRoman(tier % maxNumbersForTier + 1); }

SpriteSource TechnologiesUiConfig::TierBackground(int tier) const {
    return Nearest(tierBackgrounds, tier / maxNumbersForTier);
}

SpriteSource TechnologiesUiConfig::ResourceIcon(const TechnologyConfig& technology) const {
    // Houses are module technologies too, so they must be sorted out before the cast below, or
    // they would get the icon of a currency.
    if (IsHouse(technology.type)) return roomsResourceIcon;
    if (IsResource(technology.type)) return plusIcon;
    const auto* module = dynamic_cast<const ModuleTechnologyConfig*>(&technology);
    if (!module) return upIcon;
    // The distance from the first resource module is used directly as a Currency value, so both
    // enums must keep the same order. Only distances from 0 to 49 count as resource modules.
    const int hall = static_cast<int>(module->moduleType) - static_cast<int>(Places::Module_Resource_1);
    const Currency made = hall >= 0 && hall < 50                         ? static_cast<Currency>(hall)
                          : module->moduleType == Places::Module_Canteen ? Currency::EventLevelResource
                                                                         : Currency::Gems;
    const ResourceSkin* skin = RogueliteEventController::Get()->SkinOf(made);
    return skin ? skin->icon : SpriteSource();
}

void TechnologiesUiConfig::Describe(Fields& fields) {
    FIELDS(roomsResourceIcon, plusIcon, upIcon);
    // Tiers are divided by this number, so it must not be 0.
    FIELD(maxNumbersForTier, Between(1, 10));
    FIELD(tierNames, AtLeast(1));
    FIELD(tierBackgrounds, AtLeast(1));
}

void TechnologyTierPanel::OnShow() {
    ShowTier();
    Technologies().OnTechnologyUpgraded().Subscribe(showing, [this] { Grow(); });
}

void TechnologyTierPanel::ShowTier() {
    const auto& config = *Assets::Get().FindUnique<TechnologiesUiConfig>();
    tier = Technologies().TechnologyTier();
    tierTitle->SetText(config.TierName(tier));
    tierIcon.LoadImmediate(config.TierBackground(tier));
    tierNumber->SetText(config.TierNumber(tier));
    nextTierIcon.LoadImmediate(config.TierBackground(tier + 1));
    nextTierNumber->SetText(config.TierNumber(tier + 1));
    // The points between the two thresholds decide how many parts the bar has.
    Divide(Technologies().TechnologyPointsToTier(tier + 1) - Technologies().TechnologyPointsToTier(tier));
    ShowPoints(false);
}

void TechnologyTierPanel::ShowPoints(bool isAnimated) {
    // Counts from the start of the shown tier. If it starts at 10 points, the next at 16, and the
    // player has 13, the text is 3/6 and the bar is half full. The cap keeps the bar at full when
    // the total has already passed into the next tier while this one is still shown.
    const int from = Technologies().TechnologyPointsToTier(tier),
              needed = Technologies().TechnologyPointsToTier(tier + 1) - from;
    const int points = std::min(Technologies().TotalTechnologyPoints() - from, needed);
    pointsText->SetText(Format("{0}/{1}", points, needed));
    levelProgress->SetValue(needed > 0 ? static_cast<float>(points) / static_cast<float>(needed) : 0, isAnimated);
}

// The bar fills up before the next tier begins.
void TechnologyTierPanel::Grow() {
    // Must be read before ShowPoints starts the bar moving. If a full sweep takes 1 second and the
    // bar stands at 0.75, there are 0.25 seconds left.
    const float left = levelProgress->totalAnimationTime * (1 - levelProgress->Shown());
    ShowPoints(true);
    // The field still holds the tier on display, since only ShowTier changes it. A difference
    // means that this upgrade crossed a threshold.
    if (tier == Technologies().TechnologyTier()) return;
    Frame::Get().After(showing, left, [this] {
        ShowTier();
        for (const SpriteLoader* icon : {&tierIcon, &nextTierIcon}) {
            SceneObject& sign = As<Behaviour>(icon->image.Get())->Owner();
            // Back to normal size first, in case an earlier bounce was still under way. An even
            // number of loops then ends at this size again.
            sign.SetLocalScale({1, 1, 1});
            ScaleTo(&sign, 1.2f, 0.5f).SetEase(Ease::OutBounce).SetLoops(4, LoopMode::BackAndForth).Play(showing);
        }
    });
}

// Draws a line between each two points.
void TechnologyTierPanel::Divide(int points) {
    // Six points need five lines. Above 31 points there are still 30 lines, evenly spread, so a
    // part then stands for more than one point.
    const auto lines = static_cast<size_t>(std::clamp(points - 1, 0, 30));
    while (separators.size() < lines) {
        SceneObject& line = SceneObject::Create("separator", &levelProgress->Owner());
        line.Add<LayoutElement>().ignored = true;
        Widgets::SetLook(line, "Inner");
        separators.emplace_back(&line);
    }
    // Lines are kept and reused when the tier changes. Those not needed now are switched off, and
    // the others move to their new fractions of the width.
    for (size_t i = 0; i < separators.size(); ++i) {
        separators[i]->SetActive(i < lines);
        RectTransform& rect = separators[i]->MakeRect();
        const float at = static_cast<float>(i + 1) / static_cast<float>(lines + 1);
        rect.anchorMin = {at, 0};
        rect.anchorMax = {at, 1};
        rect.anchoredPosition = {};
        rect.sizeDelta = {4, -6};
    }
}

void TechnologyTierPanel::Describe(Fields& fields) {
    FIELDS(tierIcon, tierNumber, nextTierIcon, nextTierNumber, tierTitle, levelProgress, pointsText);
}

// ---- one of all ----

bool TechnologyInfoMiniPanel::PlaceRoute(const TechnologyController& technology) const {
    // Lays the connecting line into the gap between this panel and the one it requires. Returns
    // false when there is nothing to connect or the two aren't direct neighbours in the grid.
    const auto* group = Owner().Parent()->Get<LayoutGroup>();
    if (!technology.config.requiredTechnology || !group) return false;
    const auto& all = Technologies().Technologies();
    const auto indexOf = [&all](TechnologyType type) {
        return static_cast<int>(std::ranges::find(all, type, [](const auto& one) { return one->config.type; }) -
                                all.begin());
    };
    // Places in the grid are worked out from places in the list, so the panels must stand in the
    // same order as the controller's technologies.
    const int columns = static_cast<int>(std::max<size_t>(group->PerLine(), 1));
    const int here = indexOf(technology.config.type), there = indexOf(*technology.config.requiredTechnology);
    const int right = there % columns - here % columns, down = there / columns - here / columns;
    // With 4 columns, places 5 and 1 are one row apart and get a line. Places 4 and 3 follow each
    // other in the list but lie at opposite ends of two rows (3 + 1 = 4), so they get none.
    if (std::abs(right) + std::abs(down) != 1) return false;
    constexpr float Width = 16;
    const Vector2 gap = group->spacing, way{static_cast<float>(right), static_cast<float>(-down)};
    RectTransform& rect = input->Owner().MakeRect();
    // Anchors the line to the middle of the edge that faces the required panel, then shifts it by
    // half the spacing so that it fills the gap. Rows count downwards while y grows upwards, hence
    // the minus in the direction above.
    rect.anchorMin = rect.anchorMax = {0.5f + way.x / 2, 0.5f + way.y / 2};
    rect.pivot = {0.5f, 0.5f};
    rect.anchoredPosition = {way.x * gap.x / 2, way.y * gap.y / 2};
    rect.sizeDelta = right != 0 ? Vector2{gap.x, Width} : Vector2{Width, gap.y};
    return true;
}

// Called by the screen when the choice changes and by the panel's own refresh. The line shows once
// the requirement is met, or earlier if this panel is chosen.
void TechnologyInfoMiniPanel::OnSelected(bool selected) {
    selectedState->SetActive(selected);
    if (hasRoute) input->Show(selected || Technologies().IsRequirementMet(*Context().Get<TechnologyController>()));
    else input->Hide(TransitionMode::Force);
}

void TechnologyInfoMiniPanel::OnShow(TechnologyController& technology) {
    hasRoute = PlaceRoute(technology);
    nameText->SetText(technology.config.label.Localize());
    picture.LoadImmediate(technology.config.Icon());
    resourcePicture.LoadImmediate(Assets::Get().FindUnique<TechnologiesUiConfig>()->ResourceIcon(technology.config));
    // Cash decides whether an upgrade can be paid, and an upgrade of another technology may open
    // this one, so its own level isn't enough to follow.
    Merge(Data(Currency::RogueliteCash)->Amount().Stream().AsUnit(), technology.Level().Stream().AsUnit(),
          Technologies().OnTechnologyUpgraded())
        .Subscribe(showing, [this, &technology] {
            level->SetText(Format("{0} {1}", UnitWords::Current().levelShort, technology.Level().Get()));
            level->Owner().SetActive(technology.Level() > 0);
            const bool isOpen = Technologies().IsRequirementMet(technology);
            // 0: the requirement isn't met, 1: can be upgraded now, 2: open but can't be upgraded
            // now, 3: at the highest level. A closed technology gets 0 whatever else holds.
            skin->ActivateSkin(!isOpen ? 0 : technology.IsMaxLevel() ? 3 : technology.CanUpgrade() ? 1 : 2);
            const auto* screen = Owner().GetAbove<EventTechnologiesScreen>();
            OnSelected(screen && screen->Selected() == &technology);
        });
    button->Clicks().Subscribe(
        showing, [this] { SendHierarchy(*this, TechnologyChosen{Context().GetShared<TechnologyController>()}); });
}

void TechnologyInfoMiniPanel::Describe(Fields& fields) {
    FIELDS(picture, resourcePicture, nameText, level, button, input, selectedState, skin);
}

// ---- what it does ----

void TechnologyLevelPointPanel::OnShow(int state) {
    skin->ActivateSkin(state);
    // The panel may be shown again with another state, so the fading left by an earlier one is
    // undone. Only states 3 and 4, what the next level would add, keep pulsing.
    auto& group = Owner().GetOrAdd<CanvasGroup>();
    group.alpha = 1;
    if (state < 3) return;
    FadeTo(&group, 0.35f, 0.75f).SetLoops(Endless, LoopMode::BackAndForth).Play(showing);
}

void TechnologyChangePanel::OnShow(const TechnologyChange& change) {
    nameText->SetText(change.name);
    current->SetText(change.current);
    next->SetText(change.next);
    arrow->Owner().SetActive(!change.next.empty());
}

void TechnologyChangePanel::Describe(Fields& fields) { FIELDS(nameText, current, arrow, next); }

void TechnologyInfoPanel::OnShow(TechnologyController& technology) {
    title->SetText(technology.config.label.Localize());
    Merge(technology.Level().Stream().AsUnit(), Technologies().OnTechnologyUpgraded())
        .Subscribe(showing, [this, &technology] { Refresh(technology); });
}

void TechnologyInfoPanel::Refresh(TechnologyController& technology) {
    const int now = technology.Level();
    modulePicture.LoadImmediate(technology.config.Picture(now));
    const std::string& word = UnitWords::Current().level;
    level->SetText(technology.IsMaxLevel() ? Format("{0} {1}", word, now)
                                           : Format("{0} {1} › {2}", word, now, now + 1));
    changes->ShowAll(ChangesOf(technology.config, now));

    // Clears what only modules fill in. Otherwise the hero and points of the technology shown
    // before would stay, also when ShowModule finds no hero.
    heroText->SetText("");
    heroPicture.LoadImmediate(SpriteSource());
    firstPoints->ShowAll(std::vector<int>());
    secondPoints->ShowAll(std::vector<int>());
    if (const auto* ofModule = dynamic_cast<const ModuleTechnologyConfig*>(&technology.config))
        ShowModule(*ofModule, now);

    const bool isOpen = Technologies().IsRequirementMet(technology);
    // The required technology is dereferenced only when the requirement isn't met, which relies on
    // a technology without one counting as open.
    const TechnologyController* required =
        isOpen ? nullptr : Technologies().Find(*technology.config.requiredTechnology);
    requirementLabel->SetText(
        !required ? ""
                  : requirementText.Localize({Tokens::Source(required->config.label),
                                              Tokens::Level(technology.config.requiredTechnologyLevel)}));
    bestText->SetText(technology.IsMaxLevel() ? LocalizableText{"{modules.best}"}.Localize() : "");
    if (!isOpen || technology.IsMaxLevel()) return upgradeButton->Hide();
    // The press only raises the level. The subscription in OnShow then brings the new numbers
    // here.
    upgradeButton->ShowFor(now > 0, PriceInfo(technology.LevelUpCost(), [&technology] { technology.LevelUp(); }));
}

// The levels that are shown. Of what nobody has learnt yet, that is the first one. Rooms are there from the beginning.
static std::pair<int, int> ShownLevels(const TechnologyConfig& config, int now) {
    // Two equal levels mean that no change is shown. At the highest level the second is one past
    // it, so GetInfo is asked for that level as well.
    return now > 0 || IsHouse(config.type) ? std::pair(now, now + 1) : std::pair(1, 1);
}

void TechnologyInfoPanel::ShowModule(const ModuleTechnologyConfig& config, int now) {
    const auto [shown, after] = ShownLevels(config, now);
    const auto& tier = config.GetInfo(shown);
    const auto& next = config.GetInfo(after);
    const auto& last = config.GetInfo(config.MaxLevel());
    // One state for each point: 1 and 2 are there now as start and as maximum, 3 and 4 come with
    // the next level, 0 comes later. With most 5, starts 1 and 2, maximums 3 and 4, the row is 1,
    // 3, 2, 4, 0.
    const auto points = [](int most, int start, int nextStart, int max, int nextMax) {
        std::vector<int> all;
        for (int i = 0; i < most; ++i)
            all.push_back(i < start ? 1 : i < nextStart ? 3 : i < max ? 2 : i < nextMax ? 4 : 0);
        return all;
    };
    // The length comes from the last level, so the row stays equally long at every level.
    firstPoints->ShowAll(points(last.maxValue, tier.startValue, next.startValue, tier.maxValue, next.maxValue));
    secondPoints->ShowAll(points(last.secondMaxValue, tier.secondStartValue, next.secondStartValue, tier.secondMaxValue,
                                 next.secondMaxValue));

    const CardID id = RogueliteEventController::Get()->GetModuleManager(config.moduleType);
    const auto* cards = ServicesRegistry::Get<ICardCollection>();
    const CharacterCard* hero = cards ? cards->GetCard(id) : nullptr;
    if (!hero) return;
    heroPicture.LoadImmediate(hero->Config().head);
    heroText->SetText(Format("{0}, {1} {2}", hero->Config().name.Localize(), UnitWords::Current().levelShort,
                             std::max(hero->Level().Get(), 1)));
}

std::vector<TechnologyChange> TechnologyInfoPanel::ChangesOf(const TechnologyConfig& config, int now) const {
    std::vector<TechnologyChange> all;
    // The next value is left empty unless it is greater, and TechnologyChangePanel then hides its
    // arrow.
    const auto add = [&all](std::string name, const auto& current, const auto& next) {
        const BigNumber before = current, after = next;
        all.push_back({std::move(name), before.ToString(), after > before ? after.ToString() : ""});
    };
    const auto [shown, after] = ShownLevels(config, now);
    if (const auto* module = dynamic_cast<const ModuleTechnologyConfig*>(&config)) {
        const auto &tier = module->GetInfo(shown), &next = module->GetInfo(after);
        add(startText.Localize(), tier.startValue, next.startValue);
        add(maxText.Localize(), tier.maxValue, next.maxValue);
        if (!IsHouse(config.type)) return all;
        add(secondStartText.Localize(), tier.secondStartValue, next.secondStartValue);
        add(secondMaxText.Localize(), tier.secondMaxValue, next.secondMaxValue);
    } else if (const auto* resource = dynamic_cast<const ResourceTechnologyConfig*>(&config)) {
        add(amountText.Localize(), resource->GetInfo(shown).startValue, resource->GetInfo(after).startValue);
    } else if (const auto* gamble = dynamic_cast<const GambleTechnologyConfig*>(&config)) {
        const auto chances = [&](int level) {
            return RarityChances(
                ServicesRegistry::Get<RogueliteGamblingController>()->GetRarityWeights(gamble->rewardGroup, level));
        };
        // Uses the real level rather than ShownLevels, and stops at the highest, where both sets
        // are equal and no change is shown.
        const auto current = chances(now), next = chances(std::min(now + 1, config.MaxLevel()));
        for (size_t i = 0; i < current.size(); ++i) {
            all.push_back({RarityName(static_cast<EGamblingRewardRarity>(i)), UIHelper::AsIntPercent(current[i]),
                           next[i] == current[i] ? "" : UIHelper::AsIntPercent(next[i])});
        }
    }
    return all;
}

void TechnologyInfoPanel::Describe(Fields& fields) {
    FIELDS(modulePicture, title, level, heroPicture, heroText, firstPoints, secondPoints, changes, requirementLabel,
           bestText, upgradeButton, requirementText, startText, maxText, secondStartText, secondMaxText, amountText);
}

// ---- the screen ----

void EventTechnologiesScreen::OnShow() {
    if (!ServicesRegistry::Get<RogueliteTechnologyController>()) return Hide();
    // Must be cleared before the panels are shown, because each asks the screen for its selection
    // when it refreshes.
    selected = nullptr;
    tierPanel->Show();
    cash->Show(Currency::RogueliteCash);
    infoPanel->Hide(TransitionMode::Force);
    buttons->ShowAll(Technologies().Technologies());
    // Beside them there is room for one.
    Screen::Get().FollowShape(showing, [this](bool isWide) {
        // Runs for the shape of the screen, but never replaces a choice the player has made. On a
        // narrow screen the large panel stays hidden until a tap.
        if (isWide && !selected) OnMessage({Technologies().Technologies().front()});
    });
}

void EventTechnologiesScreen::OnMessage(const TechnologyChosen& message) {
    // Set before the panels are told, so that a later refresh of any of them finds the same
    // choice.
    selected = message.technology;
    for (TechnologyInfoMiniPanel* panel : buttons->Panels())
        panel->OnSelected(panel->Context().Get<TechnologyController>() == selected.get());
    infoPanel->Show(selected);
}

TechnologyInfoMiniPanel* EventTechnologiesScreen::GetPanel(int index) const {
    const auto panels = buttons->Panels();
    return index >= 0 && index < static_cast<int>(panels.size()) ? panels[static_cast<size_t>(index)] : nullptr;
}

void EventTechnologiesScreen::Describe(Fields& fields) { FIELDS(tierPanel, cash, infoPanel, buttons); }

}  // namespace dawn
