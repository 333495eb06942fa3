/*
 * Sets up a screen that shows what the engine can do without the game: a city, a camera to move
 * over it, a bar on top and a panel of widgets. Open registers the types and adds the Showcase;
 * OnWake then builds the parts in turn and makes the buildings tappable. Taps on buildings, the
 * build button, the slider and the input field end in Say, which writes into the one label that
 * AddTopBar made. What is subscribed or played is tied to an object with UntilDestroyed, so it
 * ends with that object.
 */
#include "player/showcase/Showcase.h"

#include "engine/audio/AudioClip.h"
#include "engine/base/Types.h"
#include "engine/camera/Camera.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Widgets.h"
#include "engine/content/Assets.h"
#include "engine/models/SolidModel.h"
#include "engine/models/figures/FigureModel.h"
#include "engine/models/ground/GroundModel.h"
#include "engine/motion/SceneTweens.h"
#include "engine/motion/SkeletalAnimation.h"
#include "engine/physics/Collider.h"
#include "engine/text/Format.h"
#include "engine/text/Markup.h"
#include "framework/camera/CameraController.h"
#include "framework/core/MessageRouting.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/input/InputController.h"
#include "player/showcase/ShowcaseCity.h"

namespace dawn {

namespace {

// A building that answers to taps.
class Tappable : public Behaviour, public IPointerClickHandler {
public:
    Callback<void()> onTap;
    void OnPointerClick(PointerEvent& event) override {
        if (event.canClick) onTap();
    }
};

Handle<Sprite> Emoji(const std::string& glyph) { return Assets::Get().Find<Sprite>(glyph); }

void RegisterTypes() {
    Types& types = Types::Get();
    RegisterGraphics(types);
    RegisterCanvas(types);
    RegisterModels(types);
    RegisterFigures(types);
    RegisterGrounds(types);
    RegisterCamera(types);
    RegisterAudio(types);
    RegisterMotion(types);
    RegisterMessageRouting(types);  // clips of animals name a channel
}
}  // namespace

Showcase& Showcase::Open() {
    RegisterTypes();
    Assets::Get().SetStandIn<Sprite>(Sprite::Named);
    return SceneObject::Create("showcase").Add<Showcase>();
}

void Showcase::OnWake() {
    SceneObject& city = BuildShowcaseCity();
    AddCamera();
    AddTopBar();
    AddWidgets();
    for (BuildingModel* building : city.GetAllHereAndBelow<BuildingModel>()) {
        SceneObject& object = building->Owner();
        // A building stands on its origin, so the box is raised by half its height: one of 15 is
        // centred at 7.5 and reaches from 0 to 15.
        object.Add<BoxCollider>([&](BoxCollider& collider) {
            collider.size = building->size;
            collider.center = {0, building->size.y / 2, 0};
        });
        object.Add<Tappable>([&](Tappable& tappable) {
            tappable.onTap = [this, &object, building] {
                Say(Format("Tapped: {0} · Нажато: {1}", NameOf(building->shape), building->sign->glyph));
                PunchScale(&object, {0.08f, 0.12f, 0.08f}, 0.5f).Play(object.UntilDestroyed());
            };
        });
    }
    // The large one is tapped once, just in time for ./play --showcase --unseen --for 3s --picture a.png
    Frame::Get().After(UntilDestroyed(), 2.8, [] {
        // Shares of the window rather than pixels, so the tap follows its size: in a window of
        // 1000 x 2000 it is at 500, 1260.
        const Vector2 window = Application::Get().windowSize;
        Input::Get().Tap({window.x * 0.5f, window.y * 0.63f});
    });
}

void Showcase::AddCamera() {
    InputController& input = SceneObject::Create("input", &Owner()).Add<InputController>();
    input.Initialize();
    ServicesRegistry::Register(UntilDestroyed(), input);
    // The rig carries the place and the angle, and the eye only sits 150 behind it. Whoever moves
    // the rig moves the view without turning it, as the people button does.
    SceneObject& rig = SceneObject::Create("camera rig", &Owner());
    rig.SetRotation(Quaternion::Euler({35, 45, 0}));
    rig.SetPosition({-6, 0, -6});
    SceneObject& eye = SceneObject::Create("camera", &rig);
    eye.SetLocalPosition({0, 0, -150});
    // Half the height that is seen, so 84 from top to bottom at first; 42 lies between the 20 and
    // 60 of the zoom below.
    eye.Add<Camera>().orthographicSize = 42;
    eye.Add<SceneRaycaster>();
    rig.Add<CameraMovementController>();
    rig.Add<OrthographicCameraZoomController>([](auto& zoom) {
        zoom.defaultZoom = {20, 60};
        zoom.elasticZoom = {16, 70};
    });
    rig.Add<CameraController>();
}

void Showcase::AddTopBar() {
    SceneObject& canvas = Canvas::Create("top").Owner();
    canvas.SetParent(&Owner());
    SceneObject& bar = Widgets::Row("bar", canvas, "Header");
    RectTransform& rect = *bar.Rect();
    // Anchored to both upper corners with its pivot on the top edge: a sizeDelta of 0 makes it as
    // wide as the canvas, and 150 is its height.
    rect.anchorMin = {0, 1};
    rect.anchorMax = {1, 1};
    rect.pivot = {0.5f, 1};
    rect.anchoredPosition = {0, 0};
    rect.sizeDelta = {0, 150};
    Widgets::Picture("face", bar, 110).sprite = Emoji("👩‍🚀");
    SceneObject& words = Widgets::Box("words", bar);
    Label& name = Widgets::Text("name", words, "Title");
    name.SetText("Убежище «Рассвет» · Dawn");
    name.align = Align::Left;
    said = &Widgets::Text("said", words);
    said->align = Align::Left;
    Say("Tap a building · Нажмите на здание");
    Image& sun = Widgets::Picture("sun", bar, 110);
    sun.sprite = Emoji("☀️");
    Sequence turning;
    // A quarter turn in 2 seconds. Incremental starts each lap where the last one ended, at 90,
    // 180, 270, so the sun doesn't jump back.
    turning.Append(SpinLocalBy(&sun.Owner(), {0, 0, 90}, 2));
    turning.SetLoops(Endless, LoopMode::Incremental).Play(UntilDestroyed());
}

void Showcase::AddWidgets() {
    SceneObject& canvas = Canvas::Create("widgets", 1).Owner();
    canvas.SetParent(&Owner());
    SceneObject& panel = Widgets::Box("panel", canvas, "Box");
    panel.Get<LayoutGroup>()->fills = true;
    RectTransform& rect = *panel.Rect();
    // Anchored to both lower corners, 24 above the edge; -48 leaves 24 free on either side.
    rect.anchorMin = {0, 0};
    rect.anchorMax = {1, 0};
    rect.pivot = {0.5f, 0};
    rect.anchoredPosition = {0, 24};
    rect.sizeDelta = {-48, 800};

    SceneObject& buttons = Widgets::Row("buttons", panel);
    Button& build = Widgets::TextButton("build", buttons, "ButtonGreen");
    build.SetText("Build · Строить");
    build.Clicks().Subscribe(UntilDestroyed(),
                             [this, times = 0]() mutable { Say(Format("Built {0} times · Построено: {0}", ++times)); });
    Button& people = Widgets::TextButton("people", buttons);
    people.SetText("People · Люди");
    people.Clicks().Subscribe(UntilDestroyed(), [&panel] {
        // The camera's parent is the rig from AddCamera, so the view keeps its angle.
        Camera::All()[0]->Owner().Parent()->SetPosition(Parades);
        Camera::All()[0]->orthographicSize = 15;
        panel.SetActive(false);
    });
    Button& off = Widgets::TextButton("off", buttons);
    off.SetText("Off");
    off.SetInteractable(false);

    SceneObject& choices = Widgets::Row("choices", panel);
    Widgets::Switch("switch", choices).SetSilently(true);
    Widgets::Switch("other", choices);
    Slider& slider = Widgets::Bar("slider", choices);
    // Set before the subscription, so the greeting in the top bar isn't replaced by a slider value
    // at the start.
    slider.SetSilently(0.6f);
    slider.Changes().Subscribe(UntilDestroyed(), [this](float value) { Say(Format("Slider: {0:0.00}", value)); });
    Dropdown& language = Widgets::Choice("language", choices);
    language.options = {"English", "Русский"};
    language.SetSilently(1);

    InputField& input = Widgets::Input("input", panel);
    input.hint->SetText("Write here · Пишите здесь");
    // Labels read tags such as the color one in the list below, so what somebody types passes
    // through Literal first.
    input.Ended().Subscribe(UntilDestroyed(), [this](const std::string& text) { Say(Literal(text)); });

    ScrollView& list = Widgets::Scroll("list", panel);
    list.Owner().GetOrAdd<LayoutElement>().flexible = {1, 1};
    static constexpr std::array goods{"🥫 Canned food · Консервы", "💧 Water · Вода",        "🛢️ Oil · Нефть",
                                      "🔩 Bolts · Болты",          "🔋 Batteries · Батареи", "💊 Medicine · Лекарства",
                                      "🌽 Corn · Кукуруза"};
    for (size_t i = 0; i < goods.size(); ++i) {
        SceneObject& row = Widgets::Row(Format("row {0}", i), *list.content, "Card");
        row.Get<LayoutGroup>()->fills = true;
        Label& label = Widgets::Text("name", row);
        label.SetText(goods[i]);
        label.align = Align::Left;
        label.Owner().Add<LayoutElement>().flexible = {1, 0};
        // A panel in a panel.
        SceneObject& inner = Widgets::Row("amount", row, "Inner");
        Widgets::Text("text", inner).SetText(Format("<color=#FFD27A>{0}</color> / 20K", (i + 1) * 1250));
    }
}

void Showcase::Say(const std::string& text) {
    // Quiet as long as AddTopBar has not made the label.
    if (said) said->SetText(text);
}

}  // namespace dawn
