/*
 * Draws one property of a module and sells its next level. OnShow sets what stays the same, then a
 * subscription to the level redraws the texts, the button and the picture, while a timer on
 * unscaled time repeats only the two texts that depend on more than the level. NextGoal and
 * NextUpgrade work out which coming level to announce, and in what words. The subscriptions end
 * with the showing lifetime, and shownObject remembers the picture between redraws.
 */
#include "game/screens/modules/PropertyPanel.h"

#include "engine/frame/Timing.h"
#include "framework/localization/Tokens.h"
#include "framework/ui/values/UIHelper.h"
#include "game/modules/WhatIsLeft.h"
#include "game/screens/modules/StatPanels.h"
#include "game/survivors/InteractionHosts.h"

namespace dawn {

void ModulePropertyPanel::OnShow(ModulePropertyController& property) {
    const IResourceSkin& skin = property.EffectSkin();
    effectIcon.LoadImmediate(skin.Icon());
    bubbleInvoker->Show(ResourceBubble(&skin, property.Module()));
    // Forgets the former property's object, so that the first ShowObject can't take an equal
    // pointer for work already done.
    shownObject = nullptr;
    property.Level().Subscribe(showing, [this, &property] {
        UpdateInfo(property);
        ShowObject(property);
    });
    NowAndEvery(0.25, TimeKind::Unscaled).Subscribe(showing, [this, &property] { ShowWhatFollows(property); });
}

// The next level of the tier that brings a new thing, or else the tier's last one.
static int NextGoal(const ModulePropertyController& property) {
    // At level 3 with a tier that ends at 10 and a new thing at 6, the loop tries 4, 5 and 6 and
    // returns 6. With nothing new up to 9 it returns 10 untested, so callers must expect a goal
    // without a new thing.
    const int last = property.NextTierLevel();
    for (int level = property.Level() + 1; level < last; ++level) {
        if (property.Visual().UpgradeAtLevel(level)) return level;
    }
    return last;
}

static std::string NextUpgrade(const ModulePropertyController& property) {
    const int next = NextGoal(property), now = property.Level();
    // The multiplier counts only if the goal is the tier's end. An earlier goal gets 1 and is told
    // by its name.
    const float multiplier = next == property.NextTierLevel() ? property.GetEffectMultiplierAtLevel(next) : 1;
    if (multiplier <= 1 && !property.Visual().UpgradeAtLevel(next)) return "";
    std::string what = property.Name(next);
    if (multiplier > 1) {
        what = "×" + UIHelper::FormatFloat(multiplier, "F1");
    } else if (what == property.Name(now)) {
        // The same name before and after would tell nothing, so the text speaks of more work if
        // the piece holds a workstation, and else adds "+1".
        const SceneObject* piece = property.GetUpgradingObject(now);
        const bool isForWork = piece && piece->GetHereOrBelow<WorkstationInteractionHost>(true);
        what = isForWork ? LocalizableText{"{modules.moreWork}"}.Localize() : what + " +1";
    }
    return LocalizableText{"{modules.nextUpgrade}"}.Localize({Tokens::Level(next), Tokens::Facility(what)});
}

// Shows what the next levels bring, and what the next one leaves for others. Much can change that.
void ModulePropertyPanel::ShowWhatFollows(const ModulePropertyController& property) {
    effectDelta->SetText(property.DisplayedUpgradeEffect());
    if (!property.CanUpgrade()) return nextUpgradeText->SetText("");
    const std::string next = NextUpgrade(property), left = WhatIsLeftAfter(property.UpgradeCost(), &property.Module());
    // The line break is there only if both parts have text.
    nextUpgradeText->SetText(next + (next.empty() || left.empty() ? "" : "\n") + left);
}

// Shows the thing that has the name above, or else the first that comes.
void ModulePropertyPanel::ShowObject(const ModulePropertyController& property) {
    const auto* object = property.Visual().GetUpgradedObject(property.Level());
    if (!object) object = property.Visual().UpgradeAtLevel(NextGoal(property));
    // The new pointer is stored before the comparison. The same object needs no second picture,
    // but null always goes on, to hide the old one.
    if (std::exchange(shownObject, object) == object && object) return;
    objectPicture->Owner().SetActive(object && object->ShowPicture(*objectPicture));
}

void ModulePropertyPanel::UpdateInfo(ModulePropertyController& property) {
    const int level = property.Level();
    const std::string name = property.Name(level);
    objectName->SetText(name.empty() ? property.EffectSkin().Name() : name);
    levelText->SetText(LocalizableText{"{modules.shortLevel}"}.Localize({Tokens::Level(level)}));
    // Capped by a module that can't grow either is as final as the property's own maximum.
    // Otherwise the text asks for one module level more: at level 4 it names 5.
    const bool isLast = property.IsMaxLevel() || (property.IsCappedLevel() && property.Module().IsMaxLevel());
    const bool canUpgrade = property.CanUpgrade();
    // A new tier has only begun where it can go on.
    progress->SetValue(canUpgrade ? property.Progress() : 1, IsShowing());
    effectDelta->Owner().SetActive(canUpgrade);
    // Called here too, so that these texts change together with the level and not at the timer's
    // next tick.
    ShowWhatFollows(property);
    lockedText->Owner().SetActive(!canUpgrade);
    lockedText->SetText(
        isLast ? LocalizableText{"{modules.best}"}.Localize()
               : LocalizableText{"{modules.capped}"}.Localize(
                     {Tokens::Module(property.Module().Name()), Tokens::Level(property.Module().Level() + 1)}));
    if (!canUpgrade) return upgradeButton->Hide();
    // This price holds for the present level. A change of level runs the method again and replaces
    // the button's price.
    const SingleCurrencyInstance price = property.UpgradeCost();
    // A property keeps itself alive while its button is on the screen.
    upgradeButton->Show(
        PriceInfo(price, [shown = property.shared_from_this()] { shown->TryUpgrade(); }, PaidByController).WithHelp());
}

void ModulePropertyPanel::Describe(Fields& fields) {
    FIELDS(effectIcon, objectPicture, objectName, levelText, effectDelta, progress, nextUpgradeText, bubbleInvoker,
           upgradeButton, lockedText);
}

}  // namespace dawn
