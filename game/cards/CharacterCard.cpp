/*
 * Turns shards into a hero's stars, currency into his levels, and uses of his city skill into
 * skill levels. The numbers live in the CharacterCardData that the card shares with the saved
 * collection, so a change here is a change to the save. TryLevelUp, TryBuyStarLevel and
 * TryUseSkill check and take the price, then call LevelUp, StarLevelUp and UseSkill, which don't
 * check whether it was paid.
 */
#include "game/cards/CharacterCard.h"

#include <algorithm>

#include "engine/content/Assets.h"
#include "framework/core/MessageService.h"
#include "framework/entities/EntityController.h"
#include "framework/time/TimeSystem.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/cards/interface/SkillTargets.h"
#include "game/resources/BalanceModifier.h"

namespace dawn {

// ---- what designers set ----

void LevelUpgradeCost::Describe(Fields& fields) {
    FIELDS(resourceType);
    FIELD(resources, Required());
}

SingleCurrencyInstance LevelUpgradeCost::Resources(int level) const {
    const SingleCurrencyInstance cost(resourceType, resources->Get(level));
    const auto* modifier = ServicesRegistry::Get<IBalanceModifierService>();
    return modifier ? modifier->ModifyHeroUpgradeCost(cost) : cost;
}

void ShardsLevelUpgradeCost::Describe(Fields& fields) {
    FIELD(initialLevel, Between(1, CharacterCard::MaxStarLevel));
    FIELD(shards, Required());
    FIELD(unlockedShards, Required());
}

void HeroGrowth::Describe(Fields& fields) {
    FIELDS(rarity);
    FIELD(statStarLevelMultiplier, Required());
    FIELDS(virodaMultiplier);
    FIELD(shardsUpgradeCost, Required());
    FIELD(levelUpgradeCost, Required());
    FIELD(starLevelUpgradeCost, Required());
    FIELD(maxLevelMultiplier, AtLeast(1));
}

std::string CharacterCardConfig::Mistake() const {
    for (const CharacterCardConfig* other : Assets::Get().FindAll<CharacterCardConfig>()) {
        // Looks only at those listed before this one, so of two heroes with the same cardID just
        // the later is reported.
        if (other == this) break;
        if (cardID != CardID::None && other->cardID == cardID) return "it has the cardID of " + other->Name();
    }
    return "";
}

void CharacterCardConfig::Describe(Fields& fields) {
    BaseCardConfig::Describe(fields);
    FIELDS(name, about, head);
    FIELD(growth, Required());
    FIELDS(virodaMultiplier);
    FIELD(virodaSkill, Required());
    FIELDS(raidSkill);
}

// One picture is enough for all places.
void CharacterCardConfig::OnLoaded() {
    if (portrait.IsEmpty()) portrait = picture;
    if (head.IsEmpty()) head = picture;
    if (!growth) return;
    rarity = growth->rarity;
    statStarLevelMultiplier = growth->statStarLevelMultiplier;
    if (!virodaMultiplier) virodaMultiplier = growth->virodaMultiplier;
}

// ---- what is saved ----

void CharacterCardData::Save(SaveStream& s) {
    s(cardID, starLevel, shards, level);
    // Older data holds only the four values above, and the skill fields then stay as they are. The
    // order of the values is the format.
    if (!s.Since(900)) return;
    s(skillLevel, skillUseAmount);
    std::shared_ptr<SimpleTimer> timer = cooldownTimer;
    s.ObjectIfExists(timer);
    cooldownTimer = std::move(timer);
}

// ---- stars ----

CharacterCard::CharacterCard(const CharacterCardConfig& config, std::shared_ptr<CharacterCardData> saved)
    : config(config), data(std::move(saved)) {
    // A timer that is present means that the skill is not ready, so an expired one is dropped. Any
    // other goes on with a new callback. That holds a bare pointer to the data and is bound to
    // life, which is declared after data and so is destroyed before it.
    const std::shared_ptr<SimpleTimer> timer = data->cooldownTimer;
    if (!timer) return;
    if (timer->IsExpired()) data->cooldownTimer = nullptr;
    else timer->Restart(life, [data = data.get()] { data->cooldownTimer = nullptr; });
}

int CharacterCard::ShardsToStarLevel() const {
    return IsUnlocked() ? config.ShardsToStarLevel(data->starLevel) : config.ShardsForUnlock();
}

float CharacterCard::Progress() const {
    const int needed = ShardsToStarLevel();
    // A price of 0 counts as reached, which avoids a division by zero. The result may exceed 1: 30
    // shards where 20 are needed give 1.5.
    return needed > 0 ? static_cast<float>(data->shards) / static_cast<float>(needed) : 1;
}

void CharacterCard::AddShards(int amount, const CurrencyAddContext& context) {
    data->shards = data->shards + amount;
    if (amount < 1) return;
    CurrencyAddContext report = context;
    report.SetCurrency("hero_fragment");
    report.SetAmount(amount);
    report.SetBalanceAfter(data->shards.Get());
    report.AddParam("hero", NameOf(ID()));
    CurrencyLogger::Add(report);
}

void CharacterCard::StarLevelUp() {
    // Both are read before the star is added, because the lock and the price depend on starLevel.
    const bool wasUnlocked = IsUnlocked();
    const int needed = ShardsToStarLevel();
    // A star may be given without enough shards; then those he has are used up, and the count
    // stops at 0.
    data->shards = data->shards - std::min<int>(data->shards, needed);
    // Unlocking jumps to the initial level: with 3 as that level, 0 becomes 3, and the next time 3
    // becomes 4.
    data->starLevel = std::max(config.InitialStarLevel(), data->starLevel + 1);
    Message::Publish(CardStarUpMessage{ID(), data->starLevel});
    if (wasUnlocked) {
        CurrencySpendContext report("hero_star_upgrade",
                                    {{"hero", NameOf(ID())}, {"star_level", data->starLevel.Get()}});
        report.SetCurrency("hero_fragment");
        report.SetAmount(needed);
        report.SetBalanceAfter(data->shards.Get());
        CurrencyLogger::Spend(report);
    } else {
        Message::Publish(CardUnlockedMessage{ID()});
    }
    // A hero just unlocked is still at level 0 and gets his first level free.
    if (data->level < 1) LevelUp();
    Message::Publish(StarLevelUpAnalyticMessage(*this));
}

static SingleCurrencyInstance PriceOfMissingShards(const CharacterCard& card) {
    // With 12 of 20 shards and a coefficient of 1.5, 8 are missing and cost 12 gems.
    const int missing = card.ShardsToStarLevel() - card.Shards();
    return {Currency::Gems, ToInt(ResourceCoefSettings::RarityCoef(card.Rarity()) * static_cast<float>(missing))};
}

CurrencyInstance CharacterCard::MissingShardsCost() const {
    const SingleCurrencyInstance more = AdditionalResourcesToLevel();
    CurrencyInstance price;
    // Asks for no more than the player owns: of 500 needed with 300 in store, the price names 300.
    // TryBuyStarLevel adds the other 200 before it spends all 500.
    if (more.amount > 0) price.Add(more.type, std::min(more.amount, Data(more.type)->Amount().Get()));
    price.Add(PriceOfMissingShards(*this));
    return price;
}

// Whoever buys a star gets what else it takes with it.
bool CharacterCard::TryBuyStarLevel() {
    const int missing = ShardsToStarLevel() - Shards();
    if (missing <= 0 || IsMaxLevel()) return false;
    // Read before StarLevelUp, which may raise the level from 0 to 1 and so change this amount.
    const SingleCurrencyInstance more = AdditionalResourcesToLevel();
    ICurrencyData& store = *Data(more.type);
    const BigNumber lacking = more.CanSpend() ? BigNumber::Zero : more.amount - store.Amount();
    // Gems go first, so a failed payment leaves hero and store as they were.
    if (!PriceOfMissingShards(*this).TrySpend(
            CurrencySpendContext("buying_before_hero_star_upgrade", Currency::Gems,
                                 {{"hero", NameOf(ID())}, {"ruli", lacking.AsInt()}, {"hero_fragment", missing}})))
        return false;
    StarLevelUp();
    if (lacking > 0) store.Add(lacking);
    if (more.amount > 0)
        more.Spend(
            CurrencySpendContext("hero_star_upgrade", {{"hero", NameOf(ID())}, {"star_level", StarLevel().Get()}}));
    return true;
}

void StarLevelUpAnalyticMessage::FillInParameters(EventParameters& parameters) const {
    parameters.Add("hero_id", NameOf(card.ID()));
    parameters.Add("level", card.Level().Get());
    parameters.Add("star_level", card.MaxLevel(card.StarLevel()));
    parameters.Add("power", static_cast<int>(card.Config().Attack(card.StarLevel(), card.Level()).AsLong()));
}

// ---- levels ----

CurrencyInstance CharacterCard::LevelCost() const {
    CurrencyInstance cost;
    cost.Add(ResourcesToLevel());
    const SingleCurrencyInstance more = AdditionalResourcesToLevel();
    if (more.amount > 0) cost.Add(more);
    return cost;
}

bool CharacterCard::TryLevelUp() {
    // The limit is checked first, because TrySpend takes the price as soon as it is asked.
    if (!CanLevelUp() || !LevelCost().TrySpend(CurrencySpendContext("hero_level_upgrade",
                                                                    {{"hero", NameOf(ID())}, {"level", Level() + 1}})))
        return false;
    LevelUp();
    return true;
}

void CharacterCard::LevelUp() {
    data->level = data->level + 1;
    Message::Publish(LevelUpMessage{this});
}

void CharacterCard::UnlockAndSetLevel(int level) {
    if (data->level >= level) return;
    // Adds stars until their limit covers the level: for level 25 with 10 levels a star, 3 stars
    // are needed. The count of turns ends the loop if the limit never gets there. No shards are
    // taken, and one message stands for the whole jump.
    for (int i = 0; i < 100 && MaxLevel(data->starLevel) < level; ++i) {
        data->starLevel = std::max(config.InitialStarLevel(), data->starLevel + 1);
    }
    data->level = level;
    Message::Publish(LevelUpMessage{this});
}

int CharacterCard::CurrentSkillLevel() const {
    if (!config.skill) return 1;
    return IsUnlocked() ? config.skill->CurrentLevel(data->level) : config.skill->MaxLevel();
}

// ---- in the city ----

BigNumber CharacterCard::VirodaMultiplier() const {
    if (!IsUnlocked()) return 1;
    const IManagedModule* module = CurrentModule();
    return BaseVirodaMultiplier() * (module ? module->Totems().GetEffectValue(TotemEffectType::HeroMultiplier) : 1);
}

LockedMode CharacterCard::GetLockedMode() const {
    if (currentModule) return {.mode = LockedMode::Module, .moduleName = currentModule->Name()};
    const auto* places = ServicesRegistry::Get<IHeroPlaces>();
    const int center = places ? places->CenterOf(ID()) : 0;
    return center ? LockedMode{.mode = LockedMode::Center, .centerIndex = center} : LockedMode{};
}

// ---- his skill in the city ----

std::string CharacterCard::VirodaSkillDescription() const {
    return VirodaSkill().description.Localize(VirodaSkill().effect->DescriptionToken(data->skillLevel));
}

bool CharacterCard::TryUseSkill() {
    // Payment comes last, so nothing is taken while he isn't working, the skill is cooling down or
    // its effect declines.
    if (!IsWorking() || data->cooldownTimer.Get() || !VirodaSkillBrings().OrSayWhyNot() ||
        !VirodaSkillUsePrice().TrySpend(CurrencySpendContext("hero_skill", {{"hero", NameOf(ID())}})))
        return false;
    UseSkill();
    return true;
}

void CharacterCard::UseSkill() {
    const int level = data->skillLevel;
    VirodaSkill().effect->Use(*this, level);
    // A direct call may come during a cooldown. Without this, the old timer's callback would clear
    // the new timer and end the cooldown early.
    ResetSkill();
    data->cooldownTimer = TimeSystem::Get().AddTimer(life, VirodaSkill().cooldownInSeconds,
                                                     [data = data.get()] { data->cooldownTimer = nullptr; });
    // Where 5 uses are needed, the fifth finds a count of 4, raises the level and sets the count
    // back to 0.
    const bool levelUp = data->skillUseAmount + 1 >= VirodaSkillUsagesToLevel();
    if (levelUp) LevelUpVirodaSkill();
    data->skillUseAmount = levelUp ? 0 : data->skillUseAmount + 1;
    Message::Publish(VirodaSkillUsedAnalyticMessage(ID(), level, levelUp));
}

void CharacterCard::LevelUpVirodaSkill() {
    // Claimed before the level rises, because the reward is looked up by the current skillLevel.
    VirodaSkillRewardForLevel().CreateReward()->Claim(
        CurrencyAddContext("hero_level_up_skill", {{"hero", NameOf(ID())}, {"level", data->skillLevel + 1}}));
    data->skillLevel = data->skillLevel + 1;
}

void CharacterCard::ResetSkill() {
    if (const std::shared_ptr<SimpleTimer> timer = data->cooldownTimer) timer->Cancel();
    data->cooldownTimer = nullptr;
}

void VirodaSkillUsedAnalyticMessage::FillInParameters(EventParameters& parameters) const {
    parameters.Add("hero_id", NameOf(card));
    parameters.Add("current_skill_level", skillLevel);
    parameters.Add("is_levelup", levelUp);
}

}  // namespace dawn
