#include "game/truck/TruckInScene.h"

#include <cmath>

#include "engine/canvas/Canvas.h"
#include "engine/content/Assets.h"
#include "engine/frame/Application.h"
#include "engine/frame/Timing.h"
#include "engine/motion/SceneTweens.h"
#include "framework/camera/BesideWindows.h"
#include "framework/camera/CameraController.h"
#include "framework/core/TypeAlias.h"
#include "framework/input/Clicks.h"
#include "framework/ui/GiveWay.h"
#include "framework/ui/UiManager.h"
#include "game/effects/EffectsDatabase.h"
#include "game/modules/ModuleBehaviour.h"
#include "game/resources/CurrencyProviders.h"
#include "game/truck/CompletedShow.h"
#include "game/truck/TruckScreenIds.h"

namespace dawn {

// ---- in the city ----

void CenterTravelTruckBehaviour::OnWake() {
    model = &Owner().GetOrAdd<TruckModel>();
    MakeSolid(Owner(), model->Size());
    OnClickWithinThresholdAsObservable(&Owner(), 0.02f).Subscribe(UntilDestroyed(), [this] {
        if (!truck || UiManager::Get().IsShowing(Screens::TravelTruckScreen)) return;
        GiveWay();
        UiManager::Get().ShowUiElement(Screens::TravelTruckScreen);
    });
    ServicesRegistry::Register(UntilDestroyed(), *this);
}

void CenterTravelTruckBehaviour::Activate(CenterTravelTruckController& controller) {
    truck = &controller;
    following.Renew();
    Merge(controller.Level().Stream().AsUnit(), Data(Currency::Gears)->Amount().Stream().AsUnit())
        .Subscribe(following, [this] { Refresh(); });
}

void CenterTravelTruckBehaviour::SetMarker(bool isShown) {
    hasMarker = isShown;
    Refresh();
}

void CenterTravelTruckBehaviour::Refresh() {
    if (!truck) return;
    model->level = truck->VisualLevel();
    model->hasOpossum = truck->HasOpossum();
    const char* sign = truck->IsReadyToLeave() ? "🏁" : truck->CanUpgrade() ? "🔧" : "";
    model->sign = hasMarker && *sign ? Assets::Get().Find<Sprite>(sign) : nullptr;
}

void CenterTravelTruckBehaviour::Leave() {
    if (wayOut.empty()) return;
    HideMarker();
    engineSound.Play();
    std::vector<Vector3> way;
    for (Vector2 place : wayOut) way.push_back(Owner().Parent()->ToWorld({place.x, 0, place.y}));
    MoveThrough(&Owner(), std::move(way), wayOutTime, 0.05f)
        .SetEase(Ease::InQuad)
        .OnComplete([] {
            if (auto* camera = ServicesRegistry::Get<ICameraController>()) camera->Movement().StopFocusEveryFrame();
        })
        .Play(UntilDestroyed());
    if (auto* camera = ServicesRegistry::Get<ICameraController>()) {
        constexpr float Speed = 14;  // less than the truck's: it is lost from sight in the end
        camera->Movement().FocusEveryFrame([truck = Handle(&Owner())] { return truck ? truck->Position() : Vector3(); },
                                           Speed);
    }
}

void CenterTravelTruckBehaviour::Describe(Fields& fields) { FIELDS(wayOut, wayOutTime, engineSound); }

// ---- from near ----

void CenterTravelTruckPreviewBehaviour::OnWake() {
    model = Owner().GetHereOrBelow<TruckModel>(true);
    camera = Owner().GetHereOrBelow<Camera>(true);
    homeTurn = model->Owner().LocalRotation();
    spotlight = &SceneObject::Create("Spotlight", &Owner()).Add<GroundMark>([](GroundMark& mark) {
        mark.isLight = true;
        mark.SetDisc({9, 9}, Color::Hex(0xFFE9B8, 0.75f), Color::Hex(0xFFE9B8, 0));
        mark.own.numbers.Set("_Glow", 0);
    });
}

void CenterTravelTruckPreviewBehaviour::OnEnable() {
    const Gestures& gestures = Input::Get().gestures;
    gestures.SwipeStart().Subscribe(WhileEnabled(), [this] { isSwiping = true, velocity = {}; });
    gestures.SwipeEnd().Subscribe(WhileEnabled(), [this] { isSwiping = false; });
    gestures.Swipe().Subscribe(WhileEnabled(), [this](const Gesture& gesture) {
        if (gesture.fingers > 1 || isAnimationPlaying) return;
        const Vector2 window = Application::Get().windowSize,
                      degrees{-gesture.delta.x / window.x * swipeSpeed.x, -gesture.delta.y / window.y * swipeSpeed.y};
        velocity = degrees / std::max(Frame::Get().UnscaledStep(), 0.001f);
        Turn(degrees);
    });
    gestures.Pinch().Subscribe(WhileEnabled(), [this](const Gesture& gesture) {
        if (isAnimationPlaying) return;
        const float homeZoom = HomeZoom(), share = 1 + gesture.pinch / Application::Get().windowSize->Length();
        camera->orthographicSize =
            Clamp(camera->orthographicSize * share, homeZoom * zoomRange.x, homeZoom * zoomRange.y);
    });
}

void CenterTravelTruckPreviewBehaviour::Turn(Vector2 degrees) {
    SceneObject& truck = model->Owner();
    truck.SetLocalRotation(Quaternion::Euler({0, degrees.x, 0}) * truck.LocalRotation());
    SceneObject& rig = *camera->Owner().Parent();
    Vector3 angles = rig.LocalRotation().EulerAngles();
    angles.x = Clamp(angles.x + degrees.y, tiltRange.x, tiltRange.y);
    rig.SetLocalRotation(Quaternion::Euler(angles));
}

void CenterTravelTruckPreviewBehaviour::Update() {
    if (isSwiping || isAnimationPlaying || velocity.Length() < 1) return;
    const float step = Frame::Get().UnscaledStep();
    velocity = velocity * (1 - Clamp01(movementInertiaFadeSpeed * step));
    Turn(velocity * step);
}

// ---- its light ----

Tween CenterTravelTruckPreviewBehaviour::SetLights(float end) {
    return To([this] { return dusk; },
              [this](float now) {
                  dusk = now;
                  ShowLights();
              },
              end, lightTransitionDuration)
        .SetTarget(Handle(this));
}

void CenterTravelTruckPreviewBehaviour::ShowLights() {
    constexpr float Steps = 8;  // each is drawn anew
    const float share = std::round(dusk * Steps) / Steps;
    for (Renderer* renderer : Owner().GetAllHereAndBelow<Renderer>()) {
        const bool isLit = renderer == model.Get();
        renderer->own.colors.Remove("_TintColor");
        if (share > 0) {
            const Color hour = renderer->GetColor("_TintColor");
            renderer->own.colors.Set("_TintColor", Lerp(hour, isLit ? spotlightTint : duskTint, share));
        }
        if (isLit && share > 0) renderer->own.numbers.Set("_Glow", share);
        else if (isLit) renderer->own.numbers.Remove("_Glow");
    }
    spotlight->own.numbers.Set("_Glow", share);
}

void CenterTravelTruckPreviewBehaviour::Activate(CenterTravelTruckController& controller) {
    model->level = controller.VisualLevel();
    model->hasOpossum = controller.HasOpossum();
    dusk = 0;
    ShowLights();
    SceneObject& rig = *camera->Owner().Parent();
    rig.SetLocalPosition(startSnapshot->Owner().LocalPosition());
    rig.SetLocalRotation(startSnapshot->Owner().LocalRotation());
    camera->orthographicSize = ZoomBesideSheet(startSnapshot->fieldOfView);
    Screen::Get().FollowShape(WhileEnabled(), [this](bool) {
        if (isAnimationPlaying) return;
        tween.Kill();
        tween = MoveCameraHome();
        tween.Play(WhileEnabled());
    });
    controller.Level().Changes().Subscribe(WhileEnabled(),
                                           [this, &controller] { ShowUpgrade(controller.VisualLevel()); });
}

float CenterTravelTruckPreviewBehaviour::HomeZoom() const { return ZoomBesideSheet(defaultSnapshot->fieldOfView); }

Sequence CenterTravelTruckPreviewBehaviour::MoveCamera(Vector3 place, float zoom) const {
    Sequence move;
    move.Append(MoveLocalTo(camera->Owner().Parent(), place, cameraTransitionTime));
    move.Join(To([eye = camera] { return eye->orthographicSize; },
                 [eye = camera](float size) { eye->orthographicSize = size; }, zoom, cameraTransitionTime)
                  .SetTarget(camera));
    return move;
}

Sequence CenterTravelTruckPreviewBehaviour::MoveCameraHome() const {
    constexpr Vector3 BelowTheDisplay{0, 1.6f, 0};  // in a wide window it covers what stands on the truck's roof
    const SceneObject& home = defaultSnapshot->Owner();
    Sequence move =
        MoveCamera(home.LocalPosition() + (Screen::Get().IsWide() ? BelowTheDisplay : Vector3()), HomeZoom());
    move.Join(RotateLocalTo(camera->Owner().Parent(), home.LocalRotation().EulerAngles(), cameraTransitionTime));
    return move;
}

Tween CenterTravelTruckPreviewBehaviour::TurnTo(Quaternion turn) const {
    const Vector3 ahead = turn * Vector3{0, 0, 1};
    return RotateLocalTo(&model->Owner(), {0, std::atan2(ahead.x, ahead.z) * RadiansToDegrees, 0},
                         cameraTransitionTime);
}

void CenterTravelTruckPreviewBehaviour::ShowUpgrade(int visualLevel) {
    tween.Complete(true);
    isAnimationPlaying = true;
    velocity = {};
    // What is behind it is shown from there.
    const Vector3 place = TruckModel::PlaceOfNews(visualLevel);
    const Quaternion turn = Quaternion::Euler({0, place.z < -5 ? 140.0f : 0, 0}) * homeTurn;
    const Vector3 news = turn * place;
    SceneObject* truck = &model->Owner();

    spotlight->Owner().SetLocalPosition(truck->LocalPosition() + Vector3{news.x, 0, news.z} * 0.6f);

    tween = Sequence();
    tween.Append(MoveCamera(truck->LocalPosition() + news, HomeZoom() * closeness));
    tween.Join(TurnTo(turn));
    tween.Join(SetLights(1));
    tween.AppendCallback([this, visualLevel, news] {
        model->level = visualLevel;
        EffectsDatabase::Get().poofEffect.Show(model->Owner().Position() + news);
    });
    tween.Append(PunchScale(truck, {0.04f, 0.12f, 0.04f}, 0.6f));
    tween.AppendInterval(newsTime);
    tween.Append(MoveCameraHome());
    tween.Join(TurnTo(homeTurn));
    tween.Join(SetLights(0));
    tween.AppendCallback([this] { isAnimationPlaying = false; });
    tween.Play(WhileEnabled());
}

void CenterTravelTruckPreviewBehaviour::Describe(Fields& fields) {
    FIELD(startSnapshot, Required());
    FIELD(defaultSnapshot, Required());
    FIELDS(cameraTransitionTime, newsTime, closeness, zoomRange, tiltRange, swipeSpeed, movementInertiaFadeSpeed,
           lightTransitionDuration, duskTint, spotlightTint);
}

void RegisterTruck(Types& types) {
    types.Add<CenterTravelTruckSettings>(21124);
    types.Add<CenterTravelTruckStatus>(21125);
    types.Add<CenterTravelTruckController>(21123);
    types.Add<TruckModel>();
    types.Add<CenterTravelTruckBehaviour>();
    types.Add<CenterTravelTruckPreviewBehaviour>();
    types.Add<CenterCompletedShowController>();
    types.Add<CenterCompletedShowBehaviour>();
}

}  // namespace dawn
