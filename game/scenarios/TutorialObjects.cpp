/*
 * Switches bits of scene, camera and screen on and off for lessons, and holds the scenario steps
 * that drive them. Each object answers EnableObject and DisableObject, and most take their
 * settings from content through Describe. The steps find objects by tag through TutorialManager:
 * ToggleGameObjectStep switches one of them, while ShowBubbleStep and HideBubbleStep pick the
 * bubble places out of what they find and talk to those directly. Several objects keep what they
 * started in a member, because DisableObject needs it to end the effect, tween or instance again.
 */
#include "framework/scenarios/TutorialObjects.h"

#include "engine/content/EventList.h"
#include "engine/motion/SceneTweens.h"
#include "framework/camera/CameraController.h"
#include "framework/presentation/Effects.h"
#include "framework/presentation/TweenConstructor.h"
#include "framework/scenarios/ScenarioStep.h"
#include "framework/scenarios/ScenarioTags.h"
#include "framework/ui/GiveWay.h"
#include "framework/ui/popups/Bubble.h"
#include "game/scenarios/GameScenarios.h"
#include "game/truck/TruckInScene.h"

// Objects in scenes and on screens that scenarios switch on and off. Only content names them.
namespace dawn {

namespace {

// Does whatever designers name for its beginning and its end.
struct ActionTutorialObject : TutorialObject {
    // Both lists come from content; the int given to EnableObject is not passed on to them.
    EventList onEnable, onDisable;

    void EnableObject(int) override { Invoke(onEnable); }
    void DisableObject() override { Invoke(onDisable); }
    void Describe(Fields& fields) override {
        TutorialObject::Describe(fields);
        FIELDS(onEnable, onDisable);
    }
};

// A place where words appear. Steps of their own show and hide them.
struct BubbleTutorialObject : TutorialObject {
    AlignSettings settings;
    // The popup now on show here, or null. Show fills it when the popup arrives and Hide clears
    // it.
    Handle<UIElementBase> bubble;

    // Switching this object by tag does nothing, so a bubble appears only through Show, which
    // ShowBubbleStep calls with the words.
    void EnableObject(int) override {}
    void DisableObject() override {}
    void Show(const LocalizableText& message, Callback<void()> onShown) {
        // Without an anchor from content the bubble hangs on this object. The choice is written
        // into the settings and so holds for later bubbles too.
        if (!settings.anchorFrame) settings.anchorFrame = &Owner();
        // The popup may arrive after this object is gone, hence the handle instead of a bare
        // `this`. onShown is called in every case, even when nothing was shown, because
        // ShowBubbleStep counts these calls and would wait forever for one left out.
        ShowBubble(BubbleData::MessageOnly(message.Localize()), settings,
                   [self = Handle(this), onShown](UIElementBase* shown) {
                       // Takes away the bubble that was here before. It must come ahead of the
                       // assignment, since Hide clears the member and would otherwise close the
                       // new bubble at once.
                       if (self) self->Hide();
                       if (self && shown) self->bubble = shown;
                       onShown();
                   });
    }
    // Can be called at any time and more than once: with no bubble on show it does nothing.
    void Hide() {
        if (bubble) bubble->Hide();
        bubble = nullptr;
    }
    void Describe(Fields& fields) override {
        TutorialObject::Describe(fields);
        FIELDS(settings);
    }
};

// Keeps the camera near something.
struct CameraBoundsTutorialObject : TutorialObject {
    // The default ones are what the camera goes back to on disabling. They are set in content, not
    // read from the camera beforehand, so they have to match the limits the scene normally uses.
    Handle<SceneObject> leftBottom, rightTop, defaultLeftBottom, defaultRightTop;
    Vector2 defaultZoom, elasticZoom, defaultDefaultZoom, defaultElasticZoom;

    // Shared by both directions. The x and y of each pair go to the zoom as separate limits, first
    // the plain pair, then the elastic one. With no camera registered nothing happens.
    static void Set(SceneObject* from, SceneObject* to, Vector2 zoom, Vector2 elastic) {
        auto* camera = ServicesRegistry::Get<ICameraController>();
        if (!camera) return;
        camera->Movement().SetBounds(from, to);
        camera->Zoom().SetBounds(zoom.x, zoom.y, elastic.x, elastic.y);
    }
    void EnableObject(int) override { Set(leftBottom.Get(), rightTop.Get(), defaultZoom, elasticZoom); }
    void DisableObject() override {
        Set(defaultLeftBottom.Get(), defaultRightTop.Get(), defaultDefaultZoom, defaultElasticZoom);
    }
    void Describe(Fields& fields) override {
        TutorialObject::Describe(fields);
        FIELDS(leftBottom, rightTop, defaultZoom, elasticZoom, defaultLeftBottom, defaultRightTop, defaultDefaultZoom,
               defaultElasticZoom);
    }
};

struct CanvasEffectTutorialObject : TutorialObject {
    Handle<SceneObject> effectRoot;  // its own object, unless another is set
    CanvasEffectInfo effectInfo;
    CanvasEffectInstance effect;

    void EnableObject(int) override {
        // The instance is built anew at each enabling, so it uses the root that is set at that
        // moment.
        effect = CanvasEffectInstance(effectInfo, effectRoot ? effectRoot.Get() : &Owner());
        effect.Show();
    }
    // Putting an empty instance in its place is all that ends the effect here; OnDestroy does the
    // same for an object that goes away while still enabled.
    void DisableObject() override { effect = {}; }
    void OnDestroy() override { effect = {}; }
    void Describe(Fields& fields) override {
        TutorialObject::Describe(fields);
        FIELDS(effectRoot, effectInfo);
    }
};

// Lets the camera follow its object.
struct FocusCameraTutorialObject : TutorialObject {
    Vector3 offset;

    void EnableObject(int) override {
        if (auto* camera = ServicesRegistry::Get<ICameraController>()) {
            // The camera asks this function for its aim while the focus lasts. It remembers the
            // last point, so if the object disappears the camera stays where it was looking
            // instead of reading a dead object. At position (10, 0, 5) with an offset of (0, 2, 0)
            // the aim is (10, 2, 5).
            camera->Movement().FocusEveryFrame([self = Handle(this), last = Owner().Position() + offset]() mutable {
                if (self) last = self->Owner().Position() + self->offset;
                return last;
            });
        }
    }
    void DisableObject() override {
        // Stops whatever focus the camera has, not just the one this object started, as no record
        // of it is kept.
        if (auto* camera = ServicesRegistry::Get<ICameraController>()) camera->Movement().StopFocusEveryFrame();
    }
    void Describe(Fields& fields) override {
        TutorialObject::Describe(fields);
        FIELDS(offset);
    }
};

// Darkens everything but a part of the screen.
struct HighlightRectTutorialObject : TutorialObject {
    Handle<SceneObject> rect;  // its own object, unless another is set
    OverlayEffectInfo effectInfo;
    EffectInstance<OverlayEffectInfo> instance;

    void EnableObject(int) override {
        SceneObject* shown = rect ? rect.Get() : &Owner();
        instance = EffectInstance<OverlayEffectInfo>(effectInfo, shown);
        // The same object serves as the root of the effect and as the GameObject property in its
        // context, so both speak of one place.
        instance.Show(Context().Add(ContextProperty::GameObject, shown));
    }
    void DisableObject() override { instance = {}; }
    void OnDestroy() override { instance = {}; }
    void Describe(Fields& fields) override {
        TutorialObject::Describe(fields);
        FIELDS(rect, effectInfo);
    }
};

// Adds something that is only there for the lesson.
struct InstantiateTutorialObject : TutorialObject {
    Handle<SceneObject> parent;  // its own object, unless another is set
    GameObjectSource source;
    Handle<SceneObject> instance;

    void EnableObject(int) override {
        // Enabling twice would otherwise overwrite the handle and leave the first instance in the
        // scene with nobody to release it.
        DisableObject();
        instance = source.GetGameObjectSync(parent ? parent.Get() : &Owner());
        // The source may yield nothing; then there is nothing to activate, and DisableObject will
        // skip the release as well.
        if (instance) instance->SetActive(true);
    }
    void DisableObject() override {
        // Goes back to the source that made it. Clearing the handle afterwards keeps a second call
        // from releasing it twice.
        if (instance) source.Release(instance.Get());
        instance = nullptr;
    }
    void Describe(Fields& fields) override {
        TutorialObject::Describe(fields);
        FIELDS(parent);
        FIELD(source, Required());
    }
};

// Shakes the camera, as strongly as the context says.
struct ShakeCameraTutorialObject : TutorialObject {
    // The duration is that of one loop, not of the whole shake, which goes on until DisableObject.
    // The strength is that of one unit of context.
    float shakeDuration = 0.1f, shakeStrength = 0.1f;
    Tween tween;

    void EnableObject(int context) override {
        // Ends a shake that is still running, so that the new one starts from the resting place of
        // the camera and not from a shaken one.
        DisableObject();
        auto* camera = ServicesRegistry::Get<ICameraController>();
        if (!camera) return;
        // The context scales the shake alike on all three axes: with the default 0.1, a context of
        // 3 gives 0.3, and a context of 0 gives no strength at all.
        const float strength = static_cast<float>(context) * shakeStrength;
        tween =
            ShakePosition(&camera->Movement().Owner(), {strength, strength, strength}, shakeDuration).SetLoops(Endless);
        tween.Play(UntilDestroyed());
    }
    void DisableObject() override {
        // Rewinding comes before killing, as a killed tween could no longer put the camera back.
        // On the first enabling this runs on a tween that was never made.
        tween.Rewind();  // to where the camera was
        tween.Kill();
    }
    void Describe(Fields& fields) override {
        TutorialObject::Describe(fields);
        FIELDS(shakeDuration, shakeStrength);
    }
};

// A place that only has a name.
struct SimpleTutorialObject : TutorialObject {
    void EnableObject(int) override {}
    void DisableObject() override {}
};

struct StartTweenTutorialObject : TutorialObject {
    TweenConstructor tween;

    // Asks for the tween at each enabling. Disabling leaves it alone, so it plays to its end or
    // until this object is destroyed.
    void EnableObject(int) override { tween.GetTween().Play(UntilDestroyed()); }
    void DisableObject() override {}
    void Describe(Fields& fields) override {
        TutorialObject::Describe(fields);
        FIELDS(tween);
    }
};

struct ToggleTravelTruckMarker : TutorialObject {
    Handle<CenterTravelTruckBehaviour> travelTruckBehaviour;  // on its own object, unless another is set

    // Null when no truck is set and its own object has none either; both callers check for that.
    CenterTravelTruckBehaviour* Truck() const {
        return travelTruckBehaviour ? travelTruckBehaviour.Get() : Owner().Get<CenterTravelTruckBehaviour>();
    }
    void EnableObject(int) override {
        if (auto* truck = Truck()) truck->ShowMarker();
    }
    void DisableObject() override {
        if (auto* truck = Truck()) truck->HideMarker();
    }
    void Describe(Fields& fields) override {
        TutorialObject::Describe(fields);
        FIELDS(travelTruckBehaviour);
    }
};

struct ToggleTutorialGameObject : TutorialObject {
    Handle<SceneObject> go;  // its own, unless another is set
    // The state during the lesson. Disabling sets the opposite and doesn't restore what was there
    // before: with false, the object is hidden while enabled and shown afterwards, even if it was
    // hidden to begin with.
    bool enabledWhenTutorial = false;

    void Toggle(bool isActive) const { (go ? *go : Owner()).SetActive(isActive); }
    void EnableObject(int) override { Toggle(enabledWhenTutorial); }
    void DisableObject() override { Toggle(!enabledWhenTutorial); }
    void Describe(Fields& fields) override {
        TutorialObject::Describe(fields);
        FIELDS(go, enabledWhenTutorial);
    }
};

// ---- words at a place ----

void HideBubbles(const std::string& tag) {
    // One tag may stand for several objects of different kinds. Those that aren't bubble places
    // are passed over.
    for (const auto& object : TutorialManager::Get().GetTutorialObjects(tag)) {
        if (auto* place = As<BubbleTutorialObject>(object.Get())) place->Hide();
    }
}

// Shows words as soon as no window lies over the place, and goes on when all of them can be read.
struct ShowBubbleStep : ScenarioStep {
    TutorialObjectTag tutorialObjectTag;
    LocalizableText message;

    void Describe(Fields& fields) override {
        FIELD(tutorialObjectTag, Required());
        FIELD(message, Required());
    }
    void PerformState(IStackStateMachine& machine) override {
        // Registered before anything is shown, so it covers a cut at whatever point the step has
        // reached. It holds its own copy of the tag and doesn't need the step.
        WhenCutShort(machine, [tag = tutorialObjectTag] { HideBubbles(tag); });
        // Lets two frames go by, then looks after each update of the UI and shows the words at the
        // first one that finds the place uncovered. Everything hangs on `running`, so a step that
        // ends while waiting shows nothing.
        Frame::Get().AfterFrames(running, 2, [this, &machine] {
            UiManager::Get()
                .OnAfterUpdate()
                .First([](Unit) { return !IsCovered(); })
                .Subscribe(running, [this, &machine] { Show(machine); });
        });
    }
    // An element covers the place unless its info allows others beside it or it is a ground
    // screen. One covering element is enough to hold the words back.
    static bool IsCovered() {
        return std::ranges::any_of(UiManager::Get().ActiveElements(), [](const Handle<UIElementBase>& open) {
            return !open->Info()->allowOther && !As<IGroundScreen>(open.Get());
        });
    }
    void Show(IStackStateMachine& machine) {
        // Starts at 1 for this function itself, and the call at the end takes that 1 away. With
        // two places that answer at once the count runs 1, 2, 1, 2, 1, 0, and without the extra 1
        // it would reach 0 after the first place. With no place at all it goes from 1 to 0 and the
        // step completes right away.
        const auto missing = std::make_shared<int>(1);
        // May be called long after the step has ended. The copied token tells so, and then neither
        // the step nor the machine is touched.
        const auto arrived = [this, &machine, missing, here = CancellationToken(running)] {
            if (--*missing == 0 && !here.IsCancelled()) machine.StateCompleted(*this);
        };
        for (const auto& object : TutorialManager::Get().GetTutorialObjects(tutorialObjectTag)) {
            auto* place = As<BubbleTutorialObject>(object.Get());
            if (!place) continue;
            // Counted before Show, which may call back before it returns.
            ++*missing;
            place->Show(message, arrived);
        }
        arrived();
    }
};

struct HideBubbleStep : InstantStep {
    TutorialObjectTag tutorialObjectTag;
    void Describe(Fields& fields) override { FIELD(tutorialObjectTag, Required()); }
    void Do(IStackStateMachine&) override { HideBubbles(tutorialObjectTag); }
};

// Switches the first object with that tag.
struct ToggleGameObjectStep : InstantStep {
    TutorialObjectTag tag;
    bool flag = false;

    void Describe(Fields& fields) override {
        FIELD(tag, Required());
        FIELDS(flag);
    }
    void Do(IStackStateMachine& machine) override {
        TutorialObject* object = TutorialManager::Get().Find(tag);
        if (!object) return;
        if (!flag) return object->DisableObject();
        // Set up before enabling, so that a scenario cut short doesn't leave the object switched
        // on. The handle allows for an object that has gone by then. Switching off needs no such
        // undoing, which is why that case returned above.
        WhenCutShort(machine, [object = Handle(object)] {
            if (object) object->DisableObject();
        });
        // Objects that read their context, such as the camera shake, get 0 from this step.
        object->EnableObject(0);
    }
};

}  // namespace

// The types above are local to this file, so this is their one way out to content. A new object or
// step has to be added here as well.
void RegisterGameTutorialObjects(Types& types) {
    types.Add<ActionTutorialObject>();
    types.Add<BubbleTutorialObject>();
    types.Add<CameraBoundsTutorialObject>();
    types.Add<CanvasEffectTutorialObject>();
    types.Add<FocusCameraTutorialObject>();
    types.Add<HighlightRectTutorialObject>();
    types.Add<InstantiateTutorialObject>();
    types.Add<ShakeCameraTutorialObject>();
    types.Add<SimpleTutorialObject>();
    types.Add<StartTweenTutorialObject>();
    types.Add<ToggleTravelTruckMarker>();
    types.Add<ToggleTutorialGameObject>();
    types.Add<ShowBubbleStep>();
    types.Add<HideBubbleStep>();
    types.Add<ToggleGameObjectStep>();
}

}  // namespace dawn
