#pragma once

#include "framework/core/HierarchyMessage.h"
#include "framework/ui/popups/Confirmation.h"
#include "framework/ui/values/ProgressBar.h"
#include "framework/ui/values/TimerText.h"
#include "framework/ui/values/UIHelper.h"
#include "game/screens/clans/ClanSupportScreens.h"
#include "game/screens/raids/RaidHeroes.h"
#include "game/screens/rewards/RewardPanel.h"

namespace dawn {

// Chooses how many troops of one kind go, and shows whom they meet there that they beat easily.
class RaidTroopsInputPanel : public UIElement<RaidInstance> {
public:
    TroopsType type = TroopsType::Moto;
    Handle<TroopsMiniPanel> playerMiniPanel, enemyMiniPanel;
    Handle<SceneObject> enemy;  // the enemy's side, shown only where there is anybody
    Handle<Slider> slider;
    Handle<Button> plus, minus;
    Handle<Label> nameText, currentText, maxText, powerText, targetPowerText, targetAmountText;
    std::vector<SpriteLoader> others, enemyOthers;  // 2 pictures each, behind the first one when there are many
    // The road between both sides: the stronger one holds more of it.
    Handle<SceneObject> post, oursBackground, theirsBackground;
    Vector2 postRange{0.36f, 0.68f};
    Handle<Button> readyButton;  // shown when trained troops wait to be fetched; it leads there
    Handle<Label> costText;      // says for a while after each change what sending them costs
    float costShowTime = 1;
    Handle<RaidTroopsModifierPanel> modifierPanel, targetModifierPanel;

    void SetAmountWithoutNotify(int amount);
    void UpdateView();
    void Describe(Fields& fields) override;

protected:
    void OnShow(RaidInstance& raid) override;

private:
    void SetAmountWithNotify(int amount);
    void ShowCost();
    void ShowCrowd(std::vector<SpriteLoader>& crowd, TroopsType kind, int amount, bool isPlayer);
    void MovePost();
    void FollowOwned();

    Handle<RaidArmyTroops> troops, favoredEnemyTroops;
    int max = 0;
    Lifetime costShowing;
};

// The base of the two screens where heroes and troops are gathered and sent.
class RaidArmyScreen : public UIElement<RaidInstance>, public IHierarchyHandler<RaidArmyChanged> {
public:
    std::vector<Handle<RaidHeroPanel>> heroes;         // one for each place
    std::vector<Handle<RaidTroopsInputPanel>> troops;  // one for each kind
    Handle<Label> losses, playerPower, enemyPower;
    Handle<SkinSwitcher> lossesSkin;  // 1: the player is as strong as the enemy, or stronger
    Handle<PriceButton> startButton;
    Handle<Button> quickSelectButton, withdrawAllButton;

    void OnMessage(const RaidArmyChanged&) override { UpdateState(); }
    void Describe(Fields& fields) override;

protected:
    void OnShow(RaidInstance& raid) override;
    void OnHide() override;
    virtual void UpdateState();
    virtual std::string PowerText(int power) const { return BigNumber(power).ToString(); }
    void Select(const std::array<int, 3>& amounts);
    virtual void ShowPrediction(const RaidInstance& raid) = 0;
    virtual PriceInfo PriceOf(const RaidInstance& raid, Callback<void()> start) const {
        return PriceOfTroops(raid.StartPrice(), std::move(start));
    }
    virtual Gain Brings(const RaidInstance& raid) const { return {}; }
    virtual void StartRaid(RaidInstance& raid) = 0;

    std::shared_ptr<RaidInstance> raid;

private:
    void UpdateLosses(const RaidInstance& raid);
};

// Gathers an army against a camp on the map.
class RaidScreen : public RaidArmyScreen {
public:
    Handle<Button> equalizeButton;  // lets as many go as are enough
    Handle<Label> durationText, placeText;
    SpriteLoader place;
    std::vector<SpriteLoader> army;  // as many as there is room for; those that won't return are faded
    Color lostColor = Color::Hex(0xB9AC9670);
    Handle<Image> cup;
    Handle<SkinSwitcher> cupSkin;  // 1: the player will win
    void Describe(Fields& fields) override;

protected:
    void OnShow(RaidInstance& raid) override;
    void UpdateState() override;
    void ShowPrediction(const RaidInstance& raid) override;
    void StartRaid(RaidInstance& raid) override;

private:
    void ShowArmy(const RaidInstance& raid);
};

// Gathers an army for the clan's raid, from where everybody comes back.
class ClanRaidScreen : public RaidArmyScreen {
public:
    LocalizableText noLossesText{"{raids.noLosses}"};
    Color noLosesTextColor = Color::Hex(0x8BD65C);
    void Describe(Fields& fields) override;

protected:
    std::string PowerText(int power) const override { return UIHelper::FormatNumber(power); }
    void ShowPrediction(const RaidInstance& raid) override;
    // Whoever lacks oil for all sends fewer.
    PriceInfo PriceOf(const RaidInstance& raid, Callback<void()> start) const override {
        return {raid.StartPrice(), std::move(start), PaidByController};
    }
    Gain Brings(const RaidInstance& raid) const override;
    void StartRaid(RaidInstance& raid) override;
};

// ---- one camp ----

// Shows what waits in a camp, or how long the raid on it takes.
class RaidPreview : public UIElement<RaidInstance> {
public:
    Handle<Label> titleText, descriptionText;
    SpriteLoader picture;
    Handle<RaidTroopsPanel> enemyMoto, enemyCars, enemyTrucks;
    Handle<RewardLayout> rewards;
    Handle<Button> startButton;
    Handle<ProgressBar> progressBar;
    Handle<TimerText> progressTimer;
    Handle<PriceButton> speedUpButton;
    Handle<ClanSupportRequestPanel> supportRequestPanel;
    void Describe(Fields& fields) override;

protected:
    void OnShow(RaidInstance& raid) override;

private:
    void UpdateState(RaidInstance& raid);
    void ShowSpeedUp(RaidInstance& raid);
    Lifetime progress;
    BigNumber speedUpPrice;
};

// Shows how a raid ended. However the player closes it, he gets what it brought, unless oil would be spilt: then it
// waits on the map until there is room, or until he says that he does without.
class RaidClaim : public UIElement<RaidInstance> {
public:
    Handle<Label> titleText, lossesTitle, rewardsTitle;
    Handle<Label> roomText;             // shown when not all the oil fits into the tank
    Handle<SkinSwitcher> skinSwitcher;  // 0: victory
    Handle<RaidTroopsLossesPanel> moto, cars, trucks;
    Handle<RewardLayout> rewards;
    Handle<Button> claimButton;
    LocalizableText roomLeft;
    StylizableConfirmationContext spillQuestion;  // asked before any oil is lost
    void Describe(Fields& fields) override;

protected:
    void OnShow(RaidInstance& raid) override;
    void OnHide() override;

private:
    void Claim();
    std::shared_ptr<RaidInstance> raid;
};

// Opens the one of these two that fits the raid's state.
void OpenRaid(const std::shared_ptr<RaidInstance>& raid);

void RegisterRaidScreens(Types& types);

}  // namespace dawn
