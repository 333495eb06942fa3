#include "game/screens/heroes/CardInfoScreen.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "engine/content/Assets.h"
#include "engine/motion/SceneTweens.h"
#include "framework/audio/AudioClipConfig.h"
#include "framework/localization/Tokens.h"
#include "framework/ui/Notifications.h"
#include "framework/ui/UiManager.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/cards/JokerCards.h"
#include "game/modules/Center.h"
#include "game/modules/Module.h"
#include "game/modules/ModuleManagers.h"
#include "game/offers/Offers.h"
#include "game/ui/Pointer.h"

namespace dawn {

static void Play(const char* sound) { AudioClipPlayback{Assets::Get().Find<AudioClipConfig>(sound)}.Play(); }

// ---- parts ----

void StatInfoRow::OnShow(const StatInfo& stat) {
    nameText->SetText(stat.name);
    currentValue->SetText(stat.currentValue);
    nextValue->SetText(stat.nextValue);
}

void StatInfoRow::Describe(Fields& fields) {
    fields.Add("nameText", nameText);
    fields.Add("currentValue", currentValue);
    fields.Add("nextValue", nextValue);
}

void HeroSkillPanel::OnShow(const HeroSkill& skill) {
    icon.LoadImmediate(skill.icon);
    nameText->SetText(skill.title);
    descriptionText->SetText(skill.description);
    growthText->SetText(skill.growth);
}

void HeroSkillPanel::Describe(Fields& fields) {
    fields.Add("icon", icon);
    fields.Add("nameText", nameText);
    fields.Add("descriptionText", descriptionText);
    fields.Add("growthText", growthText);
}

// ---- the hero ----

static std::string Profession(const CharacterCard& card) {
    const ModuleController* module = ModuleManagersUIConfig::FindModule(card.ID());
    if (!module) {
        const LockedMode place = card.GetLockedMode();
        if (place.mode == LockedMode::Center) return LocalizableText{"{heroes.inCity}"}.Localize({Tokens::Amount(place.centerIndex)});
        return LocalizableText{"{heroes.somewhere}"}.Localize();
    }
    const auto& words = *Assets::Get().FindUnique<ModuleManagersUIConfig>();
    const BigNumber effect = card.IsUnlocked() ? card.VirodaMultiplier() : card.Config().VirodaMultiplier(1);
    return Format("{0}. {1} {2}", module->Name(), words.GetManagerLabel(module->ModuleType()),
                  ModuleManagersUIConfig::FormatEffect(effect, module->ModuleType()));
}

// The first value that the next level raises, now and then.
static std::string SkillGrowth(int level, const TokenList& values, const TokenList& nextValues, const std::string& condition) {
    for (size_t i = 0; i < values.size() && i < nextValues.size(); ++i) {
        const std::string now = values[i].Localize(values), next = nextValues[i].Localize(nextValues);
        if (now != next) return LocalizableText{"{heroes.skillGrowth}"}.Localize({Tokens::Level(level), Tokens::Amount(now), {"[next]", next}, {"[condition]", condition}});
    }
    return LocalizableText{"{heroes.skillLevel}"}.Localize({Tokens::Level(level)});
}

static std::string CitySkillGrowth(const CharacterCard& card) {
    const SkillEffect& effect = *card.VirodaSkill().effect;
    const int level = card.VirodaSkillLevel(), uses = card.VirodaSkillUsagesToLevel() - card.VirodaSkillUsages();
    return SkillGrowth(level + 1, effect.DescriptionToken(level), effect.DescriptionToken(level + 1),
                       LocalizableText{"{heroes.afterUses}"}.Localize({Tokens::Amount(uses)}));
}

static std::string BattleSkillGrowth(const CharacterCard& card) {
    const IBattleSkill& skill = *card.Config().skill;
    const int level = card.CurrentSkillLevel();
    const TokenList values = skill.GetEffectTokens(card.Attack(), level);
    if (level == skill.MaxLevel()) return SkillGrowth(level, values, values, "");
    return SkillGrowth(level, values, skill.GetEffectTokens(card.Attack(), level + 1),
                       LocalizableText{"{heroes.atLevel}"}.Localize({Tokens::Level(skill.GetRequiredLevel(level + 1))}));
}

void CardInfoScreen::OnShow(CharacterCard& card) {
    ServicesRegistry::Register<IQuestHelper>(showing, *this);
    titleText->SetText(card.Config().name.Localize());
    icon.LoadImmediate(card.Config().picture);
    factionIcon.LoadImmediate(card.Config().faction ? card.Config().faction->icon : SpriteSource());
    roleIcon.LoadImmediate(card.Config().Role() ? card.Config().Role()->icon : SpriteSource());
    aboutText->SetText(card.Config().about.Localize());
    rarityText->SetText(RarityTitle(card));
    starsProgress->Show(&card);

    Merge(card.Level().Stream().AsUnit(), card.StarLevel().Stream().AsUnit(), card.Shards().Stream().AsUnit(),
          card.LevelCost().CurrencyChangedSub())
        .Subscribe(showing, [this, &card] { Refresh(card); });
    previousButton->Clicks().Subscribe(showing, [this] { Browse(-1); });
    nextButton->Clicks().Subscribe(showing, [this] { Browse(1); });
    starLevelButton->Clicks().Subscribe(showing, [&card] {
        UiManager::Get().ShowUiElement(UiElementInfo::Of<CardUpgradeInfoPopup>(), &card, {.force = true});
    });
    unlockButton->Clicks().Subscribe(showing, [&card] {
        UiManager::Get().ShowUiElement(UiElementType::NewHeroStatePanel, &card, {.force = true});
        card.StarLevelUp();
    });
    storeButton->Clicks().Subscribe(showing, [] {
        UiManager& ui = UiManager::Get();
        ui.HideUiElement(UiElementType::CardInfo);
        ui.HideUiElement(UiElementType::CardCollection);
        ui.ShowUiElement(UiElementType::Store);
    });
}

void CardInfoScreen::ShowSkills(const CharacterCard& card) {
    const CharacterCardConfig& hero = card.Config();
    std::vector<HeroSkill> all{
        {card.VirodaSkill().icon, card.VirodaSkill().name.Localize(), card.VirodaSkillDescription(), CitySkillGrowth(card)}};
    if (hero.skill) {
        all.push_back({hero.skillSkin.icon, hero.skillSkin.name.Localize(), hero.skillSkin.description.Localize(), BattleSkillGrowth(card)});
    }
    skills->ShowAll(all);
}

// Of a hero who isn't there yet, what he can become.
void CardInfoScreen::ShowStats(const CharacterCard& card) {
    const CharacterCardConfig& hero = card.Config();
    const int stars = card.IsUnlocked() ? card.StarLevel().Get() : CharacterCard::MaxStarLevel;
    const int level = card.IsUnlocked() ? card.Level().Get() : card.MaxLevel(stars);
    statsText->SetText(LocalizableText{card.IsUnlocked() ? "{heroes.stats}" : "{heroes.bestStats}"}.Localize(
        {{"[attack]", hero.Attack(stars, level).ToStatFormat()}, {"[defence]", hero.Defence(stars, level).ToStatFormat()},
         {"[health]", hero.Health(stars, level).ToStatFormat()}}));
}

void CardInfoScreen::Refresh(CharacterCard& card) {
    const bool isUnlocked = card.IsUnlocked();
    const int cap = card.MaxLevel(isUnlocked ? card.StarLevel().Get() : CharacterCard::MaxStarLevel);
    levelText->SetText(LocalizableText{"{modules.level}"}.Localize({Tokens::Level(Format("{0}/{1}", card.CurrentLevel(), cap))}));
    powerText->SetText(LocalizableText{"{heroes.power}"}.Localize({Tokens::Amount(card.Power().ToStatFormat())}));
    professionText->SetText(Profession(card));
    ShowSkills(card);
    ShowStats(card);
    if (card.IsMaxLevel()) shardsPanel->Hide(TransitionMode::Force);
    else shardsPanel->Show(&card);

    unlockButton->Owner().SetActive(!isUnlocked);
    unlockButton->SetInteractable(card.NeedUnlockOrUpgrade());
    const auto* offers = InAppsController::Current();
    storeButton->Owner().SetActive(!isUnlocked && offers && offers->GetActiveOfferWithCard(card.ID()));
    starLevelButton->Owner().SetActive(isUnlocked && !card.IsMaxLevel());
    starLevelIndicator->SetActive(isUnlocked && card.CanStarLevelUp());

    const bool canGrow = isUnlocked && card.CurrentLevel() != card.MaxLevel(CharacterCard::MaxStarLevel);
    if (!canGrow) {
        costs->Hide(TransitionMode::Force);
        return levelButton->Hide(TransitionMode::Force);
    }
    const CurrencyInstance cost = card.LevelCost();
    std::vector<PriceAmount> amounts;
    for (const auto& one : cost.Currencies()) amounts.push_back({one->type, one->amount});
    costs->ShowAll(amounts);
    levelButton->Show(PriceInfo(cost, [this, &card] { TryLevelUp(card); }, false).WithHelp());
}

void CardInfoScreen::TryLevelUp(CharacterCard& card) {
    if (!card.CanLevelUp()) {
        ShowWarning(LocalizableText{"{heroes.needsStars}"}.Localize());
        return PointAtControl(starLevelButton.Get());
    }
    if (!card.TryLevelUp()) return;
    Play("LevelUpSound");
    SceneObject& picture = As<Behaviour>(icon.image.Get())->Owner();
    picture.SetLocalScale({1.15f, 1.15f, 1});
    ScaleTo(&picture, 1, 0.35f).SetEase(Ease::OutBack).Play(showing);
}

// Through all heroes, round and round.
void CardInfoScreen::Browse(int step) {
    const auto all = ServicesRegistry::Get<ICardCollection>()->GetSortedAllCards();
    const auto place = std::ranges::find(all, Context().Get<CharacterCard>());
    if (place == all.end()) return;
    const int count = static_cast<int>(all.size());
    Show(all[static_cast<size_t>((place - all.begin() + step + count) % count)]);
}

void CardInfoScreen::ShowHelper(QuestContext context) {
    if (context == QuestContext::UpgradeCard) PointAtControl(levelButton.Get());
}

void CardInfoScreen::Describe(Fields& fields) {
    fields.Add("titleText", titleText);
    fields.Add("previousButton", previousButton);
    fields.Add("nextButton", nextButton);
    fields.Add("icon", icon);
    fields.Add("aboutText", aboutText);
    fields.Add("rarityText", rarityText);
    fields.Add("starsProgress", starsProgress);
    fields.Add("levelText", levelText);
    fields.Add("powerText", powerText);
    fields.Add("statsText", statsText);
    fields.Add("factionIcon", factionIcon);
    fields.Add("roleIcon", roleIcon);
    fields.Add("shardsPanel", shardsPanel);
    fields.Add("professionText", professionText);
    fields.Add("skills", skills);
    fields.Add("costs", costs);
    fields.Add("starLevelButton", starLevelButton);
    fields.Add("starLevelIndicator", starLevelIndicator);
    fields.Add("levelButton", levelButton);
    fields.Add("unlockButton", unlockButton);
    fields.Add("storeButton", storeButton);
}

// ---- one star more ----

void CardUpgradeInfoPopup::OnShow(CharacterCard& card) {
    currentStarsProgress->Show(&card);
    nextStarsProgress->incremectFakeLevel = true;
    nextStarsProgress->Show(&card);
    shardsPanel->Show(&card);
    Merge(card.StarLevel().Stream(), card.Shards().Stream()).Subscribe(showing, [this, &card] { Refresh(card); });
    upgradeButton->Clicks().Subscribe(showing, [this, &card] {
        if (!card.CanStarLevelUp()) return;
        Hide();
        card.StarLevelUp();
        Play("LevelUpSound");
    });
    const Currency joker = ToJoker(card.Rarity());
    Data(joker)->Amount().Subscribe(showing, [this](BigNumber jokers) { convertJokerButton->Owner().SetActive(jokers > 0); });
    convertJokerButton->Clicks().Subscribe(showing, [joker, &card] {
        UiManager::Get().ShowUiElement(UiElementType::JokerExchangePopup, JokerExchange{joker, card.ID()}, {.force = true});
    });
}

void CardUpgradeInfoPopup::Refresh(CharacterCard& card) {
    const int star = card.StarLevel(), level = card.Level();
    const CharacterCardConfig& hero = card.Config();
    auto row = [&](const char* name, auto value) {
        return StatInfo{LocalizableText{name}.Localize(), value(star), value(star + 1)};
    };
    stats->ShowAll(std::vector<StatInfo>{
        row("{heroes.levelCap}", [&](int stars) { return std::to_string(card.MaxLevel(stars)); }),
        row("{heroes.attack}", [&](int stars) { return hero.Attack(stars, level).ToStatFormat(); }),
        row("{heroes.defence}", [&](int stars) { return hero.Defence(stars, level).ToStatFormat(); }),
        row("{heroes.health}", [&](int stars) { return hero.Health(stars, level).ToStatFormat(); }),
    });

    const int missing = card.ShardsToStarLevel() - card.Shards();
    upgradeButton->Owner().SetActive(missing <= 0);
    if (missing <= 0) return buyButton->Hide(TransitionMode::Force);
    const SingleCurrencyInstance price(Currency::Gems, ToInt(ResourceCoefSettings::RarityCoef(card.Rarity()) * static_cast<float>(missing)));
    buyButton->Show(PriceInfo(price, [this, &card, missing] { BuyMissing(card, missing); }, false).WithHelp());
}

// Whoever buys a star gets what else it takes with it.
void CardUpgradeInfoPopup::BuyMissing(CharacterCard& card, int missingShards) {
    const SingleCurrencyInstance more = card.AdditionalResourcesToLevel();
    ICurrencyData& store = *Data(more.type);
    const BigNumber lacking = more.CanSpend() ? BigNumber::Zero : more.amount - store.Amount();
    const auto price = buyButton->Context().Get<PriceInfo>().price;
    if (!price->TrySpend(CurrencySpendContext::BeforeHeroStarLevelUpgrade(card.ID(), lacking.AsInt(), missingShards))) return;
    Hide();
    card.StarLevelUp();
    if (lacking > 0) store.Add(lacking);
    if (more.amount > 0) more.Spend(CurrencySpendContext::HeroStarLevelUpgrade(card.ID(), card.StarLevel(), false));
    Play("LevelUpSound");
}

void CardUpgradeInfoPopup::Describe(Fields& fields) {
    fields.Add("currentStarsProgress", currentStarsProgress);
    fields.Add("nextStarsProgress", nextStarsProgress);
    fields.Add("stats", stats);
    fields.Add("shardsPanel", shardsPanel);
    fields.Add("convertJokerButton", convertJokerButton);
    fields.Add("upgradeButton", upgradeButton);
    fields.Add("buyButton", buyButton);
}

}  // namespace dawn
