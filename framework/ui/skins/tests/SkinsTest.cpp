/*
 * Checks the skins from the outside: text assets describe the objects, a switcher or a control
 * gets a new state, and the components are read afterwards. Numbered skins are tested on a
 * template without a screen, state skins on a popup that is opened and pressed. The circle needs
 * neither, since its mesh is built directly and counted.
 */
#include "engine/templates/Template.h"
#include "framework/ui/Screens.h"
#include "framework/ui/skins/CircleGraphic.h"
#include "framework/ui/skins/SkinSwitcher.h"
#include "framework/ui/testing/ScreenTest.h"

namespace dawn {

class SkinsTest : public ScreenTest {};

// Has nothing but the button, whose skins come from the layout in the test.
class HelpPopup : public UIElement<> {
public:
    Handle<Button> helpButton;
    void Describe(Fields& fields) override { FIELDS(helpButton); }

protected:
    void OnShow() override {}
};

TEST_F(SkinsTest, SkinsReachWhatIsBelowAPanel) {
    Assets::Get().AddText("skins", R"({ Template: { Panel: {
        with: ["SkinSwitcher"],
        children: {
            word: { with: ["Label", { class: "SkinReactor",
                skins: [{ color: "#FF0000" }, { color: "#00FF00", isActive: false }] }] },
            button: { size: [9, 9], with: ["Button",
                { class: "SkinReactor", skins: [{ position: [3, 4], size: [50, 60], alpha: 0.5, isInteractable: false },
                { alpha: 1 }] }] },
            inner: { with: ["SkinSwitcher", "Label", { class: "SkinReactor", skins: [{ color: "#FF0000" }] }] },
        },
    } } })");
    RegisterTemplates(Types::Get());
    SceneObject& panel = Assets::Get().Find<Template>("Panel")->Instantiate();
    SceneObject& word = *panel.FindChild("word");
    panel.Get<SkinSwitcher>()->ActivateSkin(0);
    EXPECT_EQ(word.Get<Label>()->color, Color::Hex(0xFF0000));
    EXPECT_EQ(panel.FindChild("inner")->Get<Label>()->color, Color::White()) << "it has a switcher of its own";
    SceneObject& button = *panel.FindChild("button");
    EXPECT_FALSE(button.Get<Button>()->IsInteractable());
    EXPECT_EQ(button.Get<CanvasGroup>()->alpha, 0.5f);
    panel.Get<SkinSwitcher>()->ActivateSkin(1);
    // No reactor has a look 7, so everything below still shows look 1.
    panel.Get<SkinSwitcher>()->ActivateSkin(7);
    EXPECT_FALSE(word.IsActiveSelf());
    EXPECT_EQ(button.Get<CanvasGroup>()->alpha, 1);
    EXPECT_EQ(button.Rect()->anchoredPosition, Vector2(3, 4)) << "what a look leaves out stays";
    EXPECT_EQ(button.Rect()->sizeDelta, Vector2(50, 60));
}

TEST(ShapesTest, CirclesHaveTheirPoints) {
    CircleGraphic circle;
    const Rect rect{-50, -50, 100, 100};
    // One vertex more than the 64 corners that detail sets by default.
    EXPECT_EQ(circle.BuildMesh(rect, Color::White()).vertices.size(), 65u);
    circle.mode = CircleMode::Edge;
    // Two triangles for each of the 64 sides make 128, with three indices each.
    EXPECT_EQ(circle.BuildMesh(rect, Color::White()).indices.size(), 3 * 128u);
    circle.mode = CircleMode::FillOutside;
    EXPECT_EQ(circle.BuildMesh(rect, Color::White()).vertices.size(), 72u);
}

TEST_F(SkinsTest, ControlsShowTheirState) {
    Assets::Get().AddText("skins", R"({ Layout: { HelpPopup: { column: ["helpButton"], parts: { helpButton: { with: [{
        class: "ControlSkins", duration: 0.1, normal: { scale: 1, color: "#FFFFFF" }, pressed: { scale: 0.8 },
        disabled: { color: "#808080", sprite: "🔒" },
    }] } } } } })");
    AddScreen<HelpPopup>(Types::Get(), Screens::HowToPopup);
    Open(Screens::HowToPopup);
    SceneObject& object = *Find("helpButton");
    Screen::Get().UpdateLayout();
    const Vector2 pixel = Screen::Get().ToPixel(object.MakeRect().WorldRect().Center());
    Input::Get().PointerDown(pixel);
    // After 0.07 of 0.1 seconds OutQuad has covered 1 - 0.3 * 0.3 = 0.91 of the way, so the scale
    // is near 1 - 0.2 * 0.91 = 0.818, just short of its end.
    Pass(0.07);
    EXPECT_GT(object.LocalScale().x, 0.8f) << "it takes its time";
    Pass(0.1);
    EXPECT_FLOAT_EQ(object.LocalScale().x, 0.8f);
    Input::Get().PointerUp(pixel);
    Pass();
    EXPECT_FLOAT_EQ(object.LocalScale().x, 1);
    object.Get<Button>()->SetInteractable(false);
    // Far shorter than the 0.1 seconds of the blend: the sprite must be there at once, while the
    // colour is only read after the next Pass().
    Pass(0.01);
    EXPECT_EQ(object.Get<Image>()->sprite->Name(), "🔒");
    Pass();
    EXPECT_EQ(object.Get<Image>()->color, Color::Hex(0x808080));
    EXPECT_FLOAT_EQ(object.LocalScale().x, 1) << "what a state leaves out stays";
}

}  // namespace dawn
