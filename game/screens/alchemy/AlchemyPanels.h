#pragma once

#include "engine/canvas/Controls.h"
#include "engine/graphics/ParticleSystem.h"
#include "framework/audio/AudioClipConfig.h"
#include "framework/core/HierarchyMessage.h"
#include "framework/ui/lists/PanelsLayout.h"
#include "framework/ui/skins/SkinSwitcher.h"
#include "framework/ui/values/ProgressBar.h"
#include "game/minigames/alchemy/Alchemy.h"

namespace dawn {

class AlchemyItemPanel;

// ---- what panels tell the screen ----

struct AlchemyItemTapped {
    AlchemyItemPanel* panel;
};
struct AlchemyMenuItemTapped {
    AlchemyItem* item;
};
struct AlchemyBakeMessage {};  // the dish is done

// Shows an item, or the room for one. What isn't known yet has no picture and can't be tapped.
class AlchemyItemPanel : public UIElement<>, public IPointerClickHandler {
public:
    Handle<Image> icon;
    Handle<Label> nameText;
    Handle<SkinSwitcher> skinSwitcher;  // 0: nothing to see, 1: known, 2 and 3: being cooked, for the first time
    Handle<SceneObject> servedBar;
    AudioClipPlayback clickSound;

    AlchemyItem* Item() const { return Context().Get<AlchemyItem>(); }
    void ActivateSkin(int index) { skinSwitcher->ActivateSkin(index); }

    void OnPointerClick(PointerEvent&) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    SpriteLoader iconLoader;
};

// Shows what comes out of the pot, after a while.
class AlchemyEquationResultItemPanel : public AlchemyItemPanel {
public:
    Handle<ProgressBar> progressBar;
    Handle<Image> dishIcon;  // the dish that is being cooked, over the bar
    Handle<ParticleSystem> effect;

    void StartProgressBar(const SpriteSource& dish);
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    void ShowProgress(bool isShown);
    SpriteLoader dishLoader;
};

class AlchemyFuelPanel : public UIElement<bool> {
public:
    Handle<SkinSwitcher> skinSwitcher;  // 1: it burns
    void Describe(Fields& fields) override { FIELDS(skinSwitcher); }

protected:
    void OnShow(bool hasFuel) override { skinSwitcher->ActivateSkin(hasFuel ? 1 : 0); }
};

// The board: two things, a pot and what will come of it.
class AlchemyMergePanel : public UIElement<AlchemyEquation>, public IHierarchyHandler<AlchemyItemTapped> {
public:
    Handle<AlchemyItemPanel> firstItem, secondItem;
    Handle<AlchemyEquationResultItemPanel> resultItem;
    std::vector<Handle<AlchemyFuelPanel>> fuels;
    Handle<Button> bakeButton;
    Handle<SkinSwitcher> skinSwitcher;  // 0: something is missing, 1: ready, 2: no fuel
    AudioClipPlayback bakeSound, nothingSound;
    LocalizableText noRecipe;

    void OnMessage(const AlchemyItemTapped& tapped) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow(AlchemyEquation& equation) override;
    void OnHide() override;

private:
    void UpdateState();
    void SwitchState(int state);
    void Bake();
};

// Shows for a moment what was found. Then that flies to its place in the book.
class AlchemyNewItemScreen : public UIElement<AlchemyItem> {
public:
    Handle<Image> icon;
    Handle<Label> nameText, descText, foodText;
    Handle<SkinSwitcher> skinSwitcher;  // 0: new, 1: known
    Handle<ParticleSystem> effect;
    AudioClipPlayback newItemSound, oldItemSound;
    float showTime = 1.6f, moveTime = 0.5f;

    bool isNew = true;
    BigNumber food;  // that it has brought
    // `place` is asked when the item leaves.
    void SetIconTarget(Callback<SceneObject*()> place) { target = std::move(place); }
    Stream<Unit> OnMoveCompleted() const { return onMoveCompleted.Stream(); }

    void Describe(Fields& fields) override;

protected:
    void OnShow(AlchemyItem& item) override;

private:
    void MoveIconToTarget();
    SpriteLoader iconLoader;
    Callback<SceneObject*()> target;
    Vector2 homeSize;
    std::optional<Vector3> home;
    Subject<Unit> onMoveCompleted;
};

class AlchemyRecipePanel : public UIElement<AlchemyRecipe> {
public:
    Handle<AlchemyItemPanel> firstItem, secondItem, resultItem;
    void Describe(Fields& fields) override;

protected:
    void OnShow(AlchemyRecipe& recipe) override;
};

// Tells about one item, and how one gets it.
class AlchemyItemInfoScreen : public UIElement<AlchemyItem> {
public:
    Handle<Image> icon;
    Handle<Label> nameText, descText;
    Handle<PanelsLayout<AlchemyRecipePanel>> recipesLayout;
    Handle<SkinSwitcher> skinSwitcher;  // 1: there are recipes to show
    Handle<Button> okButton;
    void Describe(Fields& fields) override;

protected:
    void OnShow(AlchemyItem& item) override;

private:
    SpriteLoader iconLoader;
};

class AlchemyMenuItemPanel : public UIElement<AlchemyItem>, public IPointerClickHandler {
public:
    Handle<Image> icon;
    Handle<Label> nameText, descText;
    void OnPointerClick(PointerEvent&) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow(AlchemyItem& item) override;

private:
    SpriteLoader iconLoader;
};

// The list of all that is known.
class AlchemyMenuScreen : public UIElement<AlchemySection> {
public:
    Handle<ScrollView> scroll;
    Handle<PanelsLayout<AlchemyMenuItemPanel>> menuLayout;
    Handle<Button> okButton;
    void Describe(Fields& fields) override;

protected:
    void OnShow(AlchemySection& section) override;
};

// What somebody has to say about a dish. The next tap takes it away.
class AlchemyReplicaBubble : public UIElement<std::string> {
public:
    Handle<Label> text;
    void Describe(Fields& fields) override { FIELDS(text); }

protected:
    void OnShow(const std::string& words) override;
};

}  // namespace dawn
