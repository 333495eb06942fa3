#pragma once

#include "engine/canvas/Controls.h"
#include "framework/ui/UIElement.h"
#include "framework/ui/skins/SkinSwitcher.h"
#include "framework/ui/values/ProgressBar.h"
#include "game/cards/CharacterCard.h"

// How all screens show heroes.
namespace dawn {

struct ModuleCommonSettings;

// Five stars in a row: bronze, from the sixth on silver, at last gold.
class StarsGraphic : public Graphic {
public:
    int starLevel = 0;

    void Draw(Painter& painter, const Placed& place, Color tint) const override;
    Vector2 PreferredSize() const override { return {5 * Step, Step}; }

private:
    static constexpr float Step = 50;
};

class CardStarsProgress : public UIElement<CharacterCard> {
public:
    Handle<StarsGraphic> stars;
    bool incremectFakeLevel = false;  // shows one more than there are

    void Describe(Fields& fields) override;

protected:
    void OnShow(CharacterCard& card) override;
};

// Shows how many shards he has, on the way to the next star.
class ShardUnlockProgressBar : public UIElement<CharacterCard> {
public:
    Handle<ProgressBar> progressBar;
    Handle<Label> progressValue;

    void Describe(Fields& fields) override;

protected:
    void OnShow(CharacterCard& card) override;
};

// Shows the signs of both, which explain themselves on a tap, and that of the faction once more, large behind the hero.
struct FactionAndRole {
    SpriteLoader factionBackground, factionIcon, roleIcon;

    void Show(const CharacterCard& card);
    void AddTo(Fields& fields);
};

// Whether the hero can get a star, and the player has all that this takes.
bool IsReadyForStar(const CharacterCard& card);
std::string RarityTitle(const CharacterCard& card);
// The settings of the module that he manages in this city, or else of his own in another. None for a hero without one.
const ModuleCommonSettings* ModuleOf(const CharacterCard& card);
// Tells where the hero works, and what he does there.
std::string Profession(const CharacterCard& card);

}  // namespace dawn
