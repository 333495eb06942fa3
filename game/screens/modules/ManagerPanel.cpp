#include "game/screens/modules/ManagerPanel.h"

#include "engine/base/Fields.h"
#include "engine/content/Assets.h"
#include "engine/frame/Timing.h"
#include "engine/motion/SceneTweens.h"
#include "framework/localization/Tokens.h"
#include "framework/localization/UnitWords.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/values/UIHelper.h"
#include "game/cards/CardInfo.h"
#include "game/cards/interface/HeroScreenIds.h"
#include "game/modules/Center.h"
#include "game/modules/TemporaryEffects.h"
#include "game/modules/WhatIsLeft.h"
#include "game/modules/WorkModule.h"

namespace dawn {

// Writes the time in one unit, rounded up: "2h" for 61 minutes.
static std::string FormatCooldownTime(TimeSpan left) {
    const UnitWords& words = UnitWords::Current();
    if (left.TotalHours() > 1) return Format("{0}{1}", std::ceil(left.TotalHours()), words.hoursShort);
    if (left.TotalMinutes() > 1) return Format("{0} {1}", std::ceil(left.TotalMinutes()), words.minutesAlone);
    return Format("{0}{1}", std::ceil(left.TotalSeconds()), words.secondsShort);
}

// ---- the hero on the module's screen ----

// Whether the hero is shown. The first cities introduce heroes one by one.
static bool IsVisible(ModuleController& module, const CharacterCard& card) {
    const ICenter& center = *ICenter::Current();
    if (center.EventId() || center.Index() > 1 || card.IsUnlocked()) return true;
    auto* work = dynamic_cast<WorkModuleController*>(&module);
    if (center.Index() == 0) return false;
    if (!work) return true;
    return std::ranges::any_of(work->WorkSlots().Slots().Items(),
                               [](const auto& slot) { return slot->RequiredLevel() > 0; });
}

void ModuleManagerPanel::OnShow(ModuleController& module) {
    auto* card = dynamic_cast<CharacterCard*>(module.ManagerInfo().Manager());
    if (!card) return Owner().SetActive(false);
    nameText->SetText(card->Config().name.Localize());
    const auto* work = dynamic_cast<const WorkModuleController*>(&module);
    Merge(card->Level().Stream().AsUnit(), card->StarLevel().Stream().AsUnit(),
          work ? work->Totems().OnChanged() : Stream<Unit>())
        .Subscribe(showing, [this, &module, card] { Update(module, *card); });
    ScaleTo(starLevelUpgradeAvailable.Get(), 1.2f, 0.5f)
        .SetLoops(Endless, LoopMode::BackAndForth)
        .SetTime(TimeKind::Unscaled)
        .Play(showing);
    cardButton->Owner().SetActive(HasScreen(Screens::CardInfo));
    cardButton->Clicks().Subscribe(showing, [card] {
        UiManager::Get().ShowUiElement(Screens::CardInfo, CardInfoScreenContext::DefaultOpen(*card), {.force = true});
    });
}

void ModuleManagerPanel::Update(const ModuleController& module, CharacterCard& card) {
    Owner().SetActive(IsVisible(const_cast<ModuleController&>(module), card));
    const bool isUnlocked = card.IsUnlocked();
    picture.loadedColor = isUnlocked ? Color::White() : LockedHeroColor;
    picture.LoadImmediate(card.Config().head);
    lockedText->Owner().SetActive(!isUnlocked);
    levelText->Owner().SetActive(isUnlocked);
    levelText->SetText(LocalizableText{"{modules.shortLevel}"}.Localize({Tokens::Level(card.Level().Get())}));
    const bool canGrow = isUnlocked && HasScreen(Screens::CardInfo);
    const bool hasLevel = canGrow && card.CanLevelUp() && card.ResourcesToLevel().CanSpend();
    levelUpgradeAvailable->SetActive(hasLevel);
    starLevelUpgradeAvailable->SetActive(canGrow && !hasLevel && card.CanStarLevelUp() &&
                                         card.AdditionalResourcesToLevel().CanSpend());

    effectIcon.LoadImmediate(isUnlocked ? module.ManagerInfo().EffectIcon() : SpriteSource());
    const auto& words = *Assets::Get().FindUnique<ModuleManagersUIConfig>();
    const std::string effect = words.GetManagerEffect(card, module.ModuleType());
    effectText->SetText(isUnlocked ? words.GetManagerLabel(module.ModuleType()) + " " + effect : "");

    if (isUnlocked && card.HasVirodaSkill()) skillPanel->Show(&card);
    else skillPanel->Hide();
}

void ModuleManagerPanel::Describe(Fields& fields) {
    FIELDS(picture, nameText, levelText, effectIcon, effectText, lockedText, levelUpgradeAvailable,
           starLevelUpgradeAvailable, skillPanel, cardButton);
}

// ---- his skill ----

void CardSkillMiniPanel::OnShow(CharacterCard& card) {
    icon.LoadImmediate(card.VirodaSkill().icon);
    button->Clicks().Subscribe(showing, [&card] {
        UiManager::Get().ShowUiElement(UiElementInfo::Of<CardSkillPopup>(), &card, {.force = true});
    });
    NowAndEvery(0.25, TimeKind::Unscaled).Subscribe(showing, [this, &card] { Update(card); });
}

void CardSkillMiniPanel::Update(const CharacterCard& card) {
    auto* effects = dynamic_cast<CenterTemporaryEffectsController*>(ServicesRegistry::Get<ITemporaryEffects>());
    const TemporaryEffectStatus* effect = effects ? effects->FindEffect(card.ID()) : nullptr;
    const auto& cooldown = card.VirodaSkillCooldownTimer().Get();
    effectProgress->Owner().SetActive(effect != nullptr);
    if (effect) {
        skin->ActivateSkin(1);
        timeLeft->SetText(UIHelper::FormatTime(effect->timer->TimeLeft(), true));
        effectProgress->SetValue(1 - effect->timer->Progress());
    } else {
        skin->ActivateSkin(cooldown ? 2 : 0);
        timeLeft->SetText(cooldown ? FormatCooldownTime(cooldown->TimeLeft()) : "");
    }
}

void CardSkillMiniPanel::Describe(Fields& fields) { FIELDS(icon, skin, timeLeft, effectProgress, button); }

static float UsesShare(const CharacterCard& card) {
    return static_cast<float>(card.VirodaSkillUsages()) / static_cast<float>(card.VirodaSkillUsagesToLevel());
}

void CardSkillPopup::OnShow(CharacterCard& card) {
    nameText->SetText(card.VirodaSkill().name.Localize());
    icon.LoadImmediate(card.VirodaSkill().icon);
    description->SetText(card.VirodaSkillDescription());
    levelProgress->SetValue(UsesShare(card));
    card.VirodaSkillLevel().Changes().Subscribe(showing, [this, &card](int level) { FillUp(card, level); });
    card.VirodaSkillLevel().Subscribe(showing, [this, &card] { ShowLevel(card); });
    card.VirodaSkillUsages().Changes().Subscribe(showing, [this, &card] {
        if (levelProgress->Value() < UsesShare(card)) levelProgress->SetValue(UsesShare(card), true);
    });
    NowAndEvery(0.1, TimeKind::Unscaled).Subscribe(showing, [this, &card] { ShowTips(card); });
}

// The reward is his already. It shows when the bar is full.
void CardSkillPopup::FillUp(CharacterCard& card, int newLevel) {
    const float seconds = levelProgress->totalAnimationTime * (1 - levelProgress->Value());
    levelProgress->SetValue(1, true);
    Frame::Get().After(
        showing, seconds,
        [this, &card, newLevel] {
            card.VirodaSkill().LevelUpData(newLevel - 1).rewardForUp.CreateReward()->OnAfterClaimed(&reward->Owner());
            levelProgress->SetValue(0);
            description->SetText(card.VirodaSkillDescription());
        },
        TimeKind::Unscaled);
}

void CardSkillPopup::ShowTips(const CharacterCard& card) {
    const auto& timer = card.VirodaSkillCooldownTimer().Get();
    const SingleCurrencyInstance price = card.VirodaSkillUsePrice();
    useButton->SetBlocked(timer || !card.IsWorking());
    cooldownTip->Owner().SetActive(timer != nullptr);
    const Gain gain = card.IsWorking() ? card.VirodaSkillBrings() : Gain::Nothing("{heroes.noBuilding}");
    const IResourceSkin* skin = Skin(price.type);
    const std::string tip =
        price.CanSpend() ? WhatIsLeftAfter(price)
                         : LocalizableText{"{heroes.needsMore}"}.Localize({Tokens::Name(skin ? skin->Name() : "")});
    const std::string& whyNot = gain.Why();
    resourceTip->Owner().SetActive(!timer && !(tip + whyNot).empty());
    resourceTip->SetText(whyNot.empty() ? tip : whyNot);
    if (timer) {
        const LocalizableText tip{"{heroes.rests}"};
        cooldownTip->SetText(tip.Localize({Tokens::Time(UIHelper::FormatTime(timer->TimeLeft(), true))}));
    }
}

void CardSkillPopup::ShowLevel(CharacterCard& card) {
    levelText->SetText(LocalizableText{"{modules.shortLevel}"}.Localize({Tokens::Level(card.VirodaSkillLevel() + 1)}));
    reward->Show(card.VirodaSkillRewardForLevel().AsRewardInfo());
    const SingleCurrencyInstance price = card.VirodaSkillUsePrice();
    useButton->Show(PriceInfo(
                        price, [this, &card] { UseSkill(card); }, PaidByController)
                        .WithHelp()
                        .WithGain([&card] { return card.VirodaSkillBrings(); }));
}

void CardSkillPopup::UseSkill(CharacterCard& card) {
    const Currency paid = card.VirodaSkillUsePrice().type;
    if (!card.TryUseSkill()) return;
    if (paid == Currency::Water) waterSound.Play();
    if (paid == Currency::Oil) oilSound.Play();
}

void CardSkillPopup::Describe(Fields& fields) {
    FIELDS(icon, nameText, description, levelText, levelProgress, reward, cooldownTip, resourceTip, useButton,
           waterSound, oilSound);
}

}  // namespace dawn
