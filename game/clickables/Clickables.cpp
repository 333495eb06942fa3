/*
 * Lays out scrap in the city, sends vultures over it and grants a reward when one of them is
 * tapped. Activate finds the root in the scene, places the scrap that is left and starts a timer,
 * and Spawn sets the next timer each time. A vulture moves itself in Update and shares the
 * controller's list of occupied places: it gets one through TakeFreePoint and gives it back
 * through Leave. Subscriptions and timers hang on the lifetime that Deactivate renews. The
 * autopilot catches vultures through the same Collect as a tap.
 */
#include "game/clickables/Clickables.h"

#include <cmath>

#include "engine/content/Assets.h"
#include "engine/frame/Frame.h"
#include "engine/models/SolidModel.h"
#include "engine/physics/Collider.h"
#include "engine/random/Random.h"
#include "framework/autopilot/AutopilotPlayer.h"
#include "framework/clock/IntradayTimeController.h"
#include "framework/core/MessageService.h"
#include "framework/core/TypeAlias.h"
#include "framework/input/Clicks.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/time/TimeSystem.h"
#include "game/effects/EffectsDatabase.h"
#include "game/resources/BalanceModifier.h"
#include "game/resources/ResourceSkin.h"

namespace dawn {

namespace {
// Units per second, degrees per second, and units. A full circle takes 360 / 50 = 7.2 seconds.
constexpr float MoveSpeed = 30, RotateSpeed = 50, RotationRadius = 20;

// A sequence of its own: what flies by changes nobody else's luck.
Random& Luck() { return Frame::Get().Own<Random>(); }
float Between(float low, float high) { return Luck().Float(low, high); }

SceneObject& MakeThing(std::string name, SceneObject& parent, Vector3 place, const char* picture, float size) {
    SceneObject& object = SceneObject::Create(std::move(name), &parent);
    object.SetLocalPosition(place);
    object.Add<PropModel>([&](PropModel& model) {
        model.picture = Assets::Get().Find<Sprite>(picture);
        model.size = {size, size, size};
    });
    object.Add<BoxCollider>([&](BoxCollider& collider) {
        // Larger than the picture, so that a near miss still counts. Scrap of size 1.8 gets a box
        // of 2.34, which reaches from 0.27 below its place to 2.07 above.
        collider.size = Vector3{size, size, size} * 1.3f;
        collider.center = {0, size / 2, 0};
    });
    return object;
}
}  // namespace

// ---- settings ----

void ClickableShiftSettings::Describe(Fields& fields) {
    FIELD(cooldownMin, AtLeast(0));
    FIELDS(cooldownMax);
    FIELD(stayMin, AtLeast(0));
    FIELDS(stayMax);
    FIELD(sojournMin, AtLeast(0));
    FIELDS(sojournMax);
}
void ClickableSettings::Describe(Fields& fields) { FIELDS(type, amount, dayShift, nightShift, reward); }
void CenterClickablesSettings::Describe(Fields& fields) { FIELDS(nightRange, options); }
const ClickableSettings* CenterClickablesSettings::Find(ClickableType type) const {
    // Gives the first option of this type, or null if there is none. The pointer leads into
    // options, so it holds only as long as that list is not changed.
    const auto found = std::ranges::find(options, type, &ClickableSettings::type);
    return found == options.end() ? nullptr : &*found;
}
void CenterClickableRoot::Describe(Fields& fields) { FIELDS(scraps, sojournPoints, nest); }

// ---- the city's ----

void CenterClickablesController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    settings = e.GetStaticComponent<CenterClickablesSettings>();
    status = &e.GetOrAddComponent<CenterClickablesStatus>();
}

Task<> CenterClickablesController::Load(bool first) {
    // Only noted here; PlaceScrap reads it once Activate has found the scene.
    isFirstLoad = first;
    return Task<>::From();
}

void CenterClickablesController::Activate() {
    SceneObject* scene = GetEntity().GameObject();
    root = settings && scene ? scene->GetHereOrBelow<CenterClickableRoot>(true) : nullptr;
    // Without settings, scene or root nothing below starts. Spawn checks root again, because
    // SpawnVultureManually can call it at any time.
    if (!root) return;
    ServicesRegistry::Register(active, *this);
    // Sized before the first vulture can come, since a vulture's point is an index into this list.
    occupied.assign(root->sojournPoints.size(), false);
    PlaceScrap();
    if (settings->Find(ClickableType::Vultures) && !occupied.empty()) WaitForVulture();
    if (auto* tutorial = ServicesRegistry::Get<Tutorial>()) {
        tutorial->OnActivationRestriction().Subscribe(active, [this](bool isRestricted) {
            // Kept in a field too, so that a vulture that spawns during the restriction starts out
            // hidden.
            areVulturesHidden = isRestricted;
            for (const auto& vulture : vultures) {
                if (vulture) vulture->SetVisible(!isRestricted);
            }
        });
    }
}

void CenterClickablesController::Deactivate() {
    // Comes first, so that no tap, timer or tutorial change reaches things while they are being
    // destroyed.
    active.Renew();
    for (const auto& thing : std::exchange(things, {})) Destroy(thing);
    for (const auto& vulture : std::exchange(vultures, {})) {
        if (vulture) Destroy(&vulture->Owner());
    }
    // Another Activate without a Load then lays out only the scrap that is left, not the full
    // amount.
    isFirstLoad = false;
}

// Scrap is only laid out once. What was not collected lies elsewhere the next time.
void CenterClickablesController::PlaceScrap() {
    const ClickableSettings* option = settings->Find(ClickableType::Scraps);
    int32_t& left = status->spawned[static_cast<int32_t>(ClickableType::Scraps)];
    if (!option) return;
    // Not more than there are places: an amount of 5 with 3 places counts as 3. Otherwise pieces
    // that were never laid out would stay in the count.
    if (isFirstLoad) left = std::min(option->amount, static_cast<int>(root->scraps.size()));
    std::vector<Vector3> places = root->scraps;
    // Shuffles the copy from the back, swapping each place with itself or one before it. This
    // relies on Int leaving out its upper end. The first places of the result then get the scrap.
    for (size_t i = places.size(); i > 1; --i)
        std::swap(places[i - 1], places[static_cast<size_t>(Luck().Int(0, static_cast<int>(i)))]);
    for (size_t i = 0; i < places.size() && static_cast<int>(i) < left; ++i) {
        SceneObject& scrap = MakeThing("Scrap", root->Owner(), places[i], "🔩", 1.8f);
        things.push_back(&scrap);
        OnClickWithinThresholdAsObservable(&scrap, 0.02f)
            .First()
            .Subscribe(active, [this, option, scrap = Handle<SceneObject>(&scrap)] {
                // The saved count goes down with each piece, so the next layout has one fewer. The
                // scrap is destroyed last, because Grant still needs its position.
                --status->spawned[static_cast<int32_t>(ClickableType::Scraps)];
                Grant(*option, *scrap);
                Destroy(scrap);
            });
    }
}

void CenterClickablesController::Grant(const ClickableSettings& option, SceneObject& at) const {
    SingleCurrencyInstance reward = option.reward.GetValue();
    // The modifier is applied before granting, so the number shown below is the amount that was
    // really granted.
    if (const auto* modifier = ServicesRegistry::Get<IBalanceModifierService>())
        reward = modifier->ModifyModuleCost(reward);
    reward.Grant({});
    EffectsDatabase::Get().poofEffect.Show(at.Position());
    EffectsDatabase::Get().resourceReceived.Show(
        at.Position(),
        Context().Add(ContextProperty::SpriteSource, Icon(reward.type)).Add(ContextProperty::BigNumber, reward.amount));
}

const ClickableShiftSettings& CenterClickablesController::Shift() const {
    const DateTime now = IntradayTimeController::Current()->CenterDateTime();
    // Needs an option for vultures and does not check for it. Activate and Spawn look for one
    // before they get here, and a vulture exists only after Spawn did.
    const ClickableSettings& option = *settings->Find(ClickableType::Vultures);
    return settings->nightRange.IsValidTime({now.Hour(), now.Minute()}) ? option.nightShift : option.dayShift;
}

void CenterClickablesController::WaitForVulture() {
    // One shot, with times of the shift in which it is set. Spawn calls this again at its end, so
    // every extra call from outside starts a second chain beside the first.
    TimeSystem::Get().AddTimer(active, Between(Shift().cooldownMin, Shift().cooldownMax), [this] { Spawn(); });
}

void CenterClickablesController::Spawn(bool isInSight) {
    if (!root || !settings->Find(ClickableType::Vultures)) return;
    // One place to take now and one to move on to, as Next keeps the old place until it has a new
    // one. With three places, a vulture still comes when one is occupied, but not when two are.
    if (std::ranges::count(occupied, false) >= 2) {
        SceneObject& object = MakeThing("Vulture", root->Owner(), root->nest, "🦅", 4);
        // Destroyed vultures leave null handles behind, which are dropped before the list grows.
        std::erase(vultures, nullptr);
        vultures.push_back(&object.Add<Vulture>([this, isInSight](Vulture& vulture) {
            // Set here because OnWake already asks the controller for times and places.
            vulture.controller = this;
            vulture.startsInSight = isInSight;
        }));
        vultures.back()->SetVisible(!areVulturesHidden);
        OnClickWithinThresholdAsObservable(&object, 0.03f).First().Subscribe(active, [this, vulture = vultures.back()] {
            Collect(*vulture);
        });
    }
    // Also reached when there was no room, or the chain of timers would end there.
    WaitForVulture();
}

void CenterClickablesController::Collect(Vulture& vulture) {
    // The reward comes before Destroy, because its effects appear where the vulture is.
    Grant(*settings->Find(ClickableType::Vultures), vulture.Owner());
    Destroy(&vulture.Owner());
    Message::Publish(VultureCollectedMessage{});
}

std::vector<Handle<Vulture>> CenterClickablesController::ActiveVultures() const {
    auto there = vultures;
    // While vultures are hidden the list is empty, so the autopilot cannot catch what a player
    // cannot tap.
    std::erase_if(there, [this](const auto& vulture) { return !vulture || areVulturesHidden; });
    return there;
}

std::optional<size_t> CenterClickablesController::TakeFreePoint() {
    // Draws among the free places only and marks the result, which stays taken until
    // Vulture::Leave. With places 0 and 2 of three occupied, free holds just 1, the draw gives
    // index 0 and the result is 1.
    std::vector<size_t> free;
    for (size_t i = 0; i < occupied.size(); ++i) {
        if (!occupied[i]) free.push_back(i);
    }
    if (free.empty()) return {};
    const size_t taken = free[static_cast<size_t>(Luck().Int(0, static_cast<int>(free.size())))];
    occupied[taken] = true;
    return taken;
}

// ---- a vulture ----

void Vulture::OnWake() {
    // Drawn once for the whole visit, by the shift of its arrival. The sojourn is drawn anew in
    // Next, by the shift of that moment.
    stay = Between(controller->Shift().stayMin, controller->Shift().stayMax);
    Next();
    if (!startsInSight || !point) return;
    // Next has just taken a first place; the vulture is put on the edge of its circle and at once
    // sent on to a second, so it is seen crossing the city. Others start at the nest.
    Owner().SetLocalPosition(Point() + Vector3{RotationRadius, 0, 0});
    Next();
}

// Without a place the target is the nest, which is all that sends a vulture home.
Vector3 Vulture::Point() const { return point ? controller->root->sojournPoints[*point] : controller->root->nest; }

// Flies to another place, or once more around this one where all others are taken.
void Vulture::Next() {
    // Drawn even before a place is found: if none is free, this is the time for circling on here.
    // The old place is given up only after the new one is taken, so the same one cannot be drawn
    // again.
    sojourn = Between(controller->Shift().sojournMin, controller->Shift().sojournMax);
    const auto next = controller->TakeFreePoint();
    if (!next) return;
    Leave();
    point = next;
    isCircling = false;
}

void Vulture::Leave() {
    // The controller may be gone, or may have sized its list anew for another root. A second call
    // does nothing, since point is empty by then; OnDestroy relies on that after a flight home.
    if (controller && point && *point < controller->occupied.size()) controller->occupied[*point] = false;
    point.reset();
}

void Vulture::Update() {
    if (!controller || !controller->root) return;
    const float step = Frame::Get().Step();
    const Vector3 now = Owner().LocalPosition();
    stay -= step;
    // Its time is up, even in the middle of a circle. Giving up the place makes this true only
    // once.
    if (stay <= 0 && point) {
        Leave();
        isCircling = false;
    }
    if (isCircling) {
        // Degrees become radians: a step of 0.02 seconds turns it by 1 degree. The sojourn runs
        // down only here, so the flight to a place does not count.
        angle -= RotateSpeed * step * 3.14159265f / 180;
        Owner().SetLocalPosition(Point() + Vector3{std::cos(angle), 0, std::sin(angle)} * RotationRadius);
        sojourn -= step;
        if (sojourn <= 0) Next();
        return;
    }
    // Straight to the edge of its circle, or home.
    const Vector3 way = Point() - now;
    // Over a place it stops at the circle's edge, 20 units from the middle, and at home within
    // half a unit.
    const float length = way.Length(), end = point ? RotationRadius : 0.5f;
    // Flies on only if a whole step still fits before the edge. With a step of 0.02 seconds that
    // is 0.6 units, so the circle begins at 20.6 or less. Length is above 0.5 here, so the
    // division is not by zero.
    if (length > end + MoveSpeed * step) return Owner().SetLocalPosition(now + way * (MoveSpeed * step / length));
    if (!point) return Destroy(&Owner());
    // The negated way points from the middle to the vulture, so the circle begins where it
    // arrives, without a jump. Coming from 20 units along x, it starts at angle 0.
    angle = std::atan2(-way.z, -way.x);
    isCircling = true;
}

void Vulture::SetVisible(bool isVisible) {
    // The collider goes with the picture, or a hidden vulture could still be tapped. Update is not
    // touched, so it flies on and its time runs down.
    Owner().Get<PropModel>()->SetEnabled(isVisible);
    Owner().Get<BoxCollider>()->SetEnabled(isVisible);
}

void RegisterVultureQuests(Types& types);

// The automated player has an eye for them, too.
struct CatchVulturesState : IAutopilotState {
    AutopilotActionResult Perform() override {
        auto* city = ServicesRegistry::Get<CenterClickablesController>();
        const auto vultures = city ? city->ActiveVultures() : std::vector<Handle<Vulture>>{};
        // The list is also empty without an active city, so city is not null after this line.
        if (vultures.empty()) return AutopilotActionResult::Fail();
        city->Collect(*vultures[0]);
        return AutopilotActionResult::Success();
    }
};
struct CatchVultures : SimpleActionConfig<CatchVulturesState> {};

void RegisterClickables(Types& types) {
    types.Add<CatchVultures>();
    types.Add<CenterClickablesSettings>(21127);
    types.Add<CenterClickablesStatus>(21128);
    types.Add<CenterClickablesController>(21126);
    types.Add<CenterClickableRoot>();
    RegisterVultureQuests(types);
}

}  // namespace dawn
