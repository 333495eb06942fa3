#pragma once

#include "framework/ui/popups/Bubble.h"
#include "framework/ui/skins/SkinSwitcher.h"
#include "game/raids/RaidMechanic.h"
#include "game/ui/PriceButton.h"
#include "game/ui/ResourcePanels.h"

// How all screens show troops.
namespace dawn {

// The colours, pictures and words for troops. The game has one of these.
class RaidsUiConfig : public Asset {
public:
    Color regularTroopsColor{1, 1, 1, 1}, strongTroopsColor{0, 1, 0, 1}, weakTroopsColor{1, 0, 0, 1};
    Color lossesColor{1, 0, 0, 1}, noLossesColor{0, 1, 0, 1};
    LocalizableText noHero, noTroops;
    std::vector<SpriteSource> troopsPlayer, troopsEnemy, troopsBg;  // by ToIndex; troopsBg lie below the others
    struct LossesLook {
        LocalizableText text;
        Color color;
        void Describe(Fields& fields);
    };
    LossesLook lightLosses, mediumLosses, heavyLosses;
    std::vector<Handle<Sprite>> levelIcons;
    std::vector<Color> levelTierColors;  // after all icons come the same ones in the next colour
    OrderedMap<TroopsStatType, Handle<const ResourceSkin>> stats;
    LocalizableText bubbleTitle, bubblePowerText, bubbleFormationEffectText, bubbleHeroEffectText;

    static const RaidsUiConfig& Get();
    Color GetTroopsPowerColor(TroopsModifier modifier) const;
    const SpriteSource& GetTroopsIcon(TroopsType type, bool isPlayer) const;
    const SpriteSource& GetTroopsBg(TroopsType type) const;
    const ResourceSkin* GetStatSkin(TroopsStatType type) const;
    void SetupLevelIcon(Image& image, int level) const;
    void DisplayLosses(Label& text, int losses) const;
    void DisplayLosses(Label& text, Losses losses) const;
    void DisplayNoHero(Label& text) const;
    void DisplayNoTroops(Label& text) const;
    void Describe(Fields& fields) override;
};

// Shows the icon of the troops' level; the first level has none.
class TroopsLevelPanel : public UIElement<int> {
public:
    Handle<Image> icon;
    void Describe(Fields& fields) override { FIELDS(icon); }

protected:
    void OnShow(int level) override { RaidsUiConfig::Get().SetupLevelIcon(*icon, level); }
};

// A kind of troops with its level. A tap explains them.
struct TroopsMiniPanelContext {
    TroopsType Type = TroopsType::Moto;
    int Level = 1;
    bool isPlayer = true;

    static TroopsMiniPanelContext Player(TroopsType type);
    static TroopsMiniPanelContext Enemy(TroopsType type, int level = 1) { return {type, level, false}; }
};
class TroopsMiniPanel : public UIElement<TroopsMiniPanelContext> {
public:
    SpriteLoader icon, iconBackground;
    bool isOnRoad = false;  // the road serves as ground for the picture
    Handle<TroopsLevelPanel> levelIcon;
    Handle<BubbleInvoker> bubbleInvoker;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const TroopsMiniPanelContext& context) override;
};

// Shows how many troops of a kind an army has, and how strong they are. Hides where there are none.
class RaidTroopsPanel : public UIElement<RaidArmyTroops> {
public:
    Handle<TroopsMiniPanel> icon;
    Handle<Label> amountText, powerText;
    void Describe(Fields& fields) override;

protected:
    void OnShow(RaidArmyTroops& troops) override;
};

// Shows how many troops of a kind are lost.
class RaidTroopsLossesPanel : public UIElement<RaidArmyTroops> {
public:
    Handle<TroopsMiniPanel> icon;
    Handle<Label> lossesText;
    void Describe(Fields& fields) override;

protected:
    void OnShow(RaidArmyTroops& troops) override;
};

// Shows the power of all troops of a kind that wait for orders. Only players who know raids see it.
class PlayerTroopsIndicator : public UIElement<> {
public:
    TroopsType troopsType = TroopsType::Moto;
    Handle<TroopsMiniPanel> icon;
    Handle<Label> powerText;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};
class PlayerArmySuppliesPanel : public UIElement<> {
public:
    Handle<PlayerTroopsIndicator> moto, cars, trucks;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

// Tells when the player's troops of a kind change, in number or in level.
Stream<Unit> TroopsChanges(const TroopsProduction& production);

// ---- why troops are as strong as they are ----

struct TroopsEffect {
    SpriteSource icon, background;
    std::string text;
};
class RaidTroopsEffectPanel : public UIElement<TroopsEffect> {
public:
    SpriteLoader icon, iconBackground;
    Handle<Label> modificatorText;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const TroopsEffect& effect) override;
};

// Lists what strengthens or weakens troops: whom they stand against, and which heroes.
class RaidTroopsModifierBubble : public UIElement<RaidArmyTroops> {
public:
    Handle<Label> titleText, powerText;
    Handle<PanelsLayout<RaidTroopsEffectPanel>> effects;

    // Turns a factor into per cent more or less: 1.2 is 20.
    static int PowerToPercent(float power);
    void Describe(Fields& fields) override;

protected:
    void OnShow(RaidArmyTroops& troops) override;
};

// Shows by how many per cent the troops are stronger or weaker. A tap tells why.
class RaidTroopsModifierPanel : public UIElement<RaidArmyTroops>, public IPointerClickHandler {
public:
    Handle<Label> modificatorText;
    Handle<SkinSwitcher> skin;  // 0: they are weakened, 1: they are not

    void OnPointerClick(PointerEvent&) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow(RaidArmyTroops& troops) override;
};

// What troops cost to train or to send. The player says how many, so he never has to wait for a larger tank.
PriceInfo PriceOfTroops(const SingleCurrencyInstance& price, Callback<void()> pay);
// A small line about that price, to stand below other words.
std::string LineOfTroopsPrice(const SingleCurrencyInstance& price);

void RegisterRaidParts(Types& types);

}  // namespace dawn
