/*
 * Shows a module in the scene and passes taps on to OnBuildingTapped. Initialize subscribes to the
 * module, and what changes there leads to UpdateLook, which works out the whole look anew from the
 * module's state. ArrangeEquipment makes a place for each piece of equipment, and
 * ModuleObjectBehaviour loads the piece when its grade first rises above 0. The lifetimes are
 * renewed before subscribing, so binding again replaces the old subscriptions instead of doubling
 * them.
 */
#include "game/modules/ModuleBehaviour.h"

#include <algorithm>

#include "engine/content/Assets.h"
#include "engine/frame/Frame.h"
#include "engine/motion/SceneTweens.h"
#include "engine/navigation/NavMesh.h"
#include "engine/physics/Collider.h"
#include "engine/random/Random.h"
#include "game/effects/EffectsDatabase.h"
#include "game/modules/ModuleProperty.h"
#include "game/modules/ModuleTap.h"
#include "game/modules/TemporaryEffects.h"

namespace dawn {

// ---- equipment ----

void ModuleObjectBehaviour::Bind(ModuleController& module) {
    bound.Renew();
    const Property<int>& grade = module.ObjectGrade(id);
    // Property levels begin at 1 even for a module not yet built, so its pieces are held at 0
    // until it is. The lambda keeps references, so module and grade must outlive the binding.
    const auto update = [this, &module, &grade] { Show(module, module.IsBuilt() ? grade.Get() : 0); };
    grade.Changes().Subscribe(bound, update);
    module.Level().Changes().Subscribe(bound, update);
    update();
}

void ModuleObjectBehaviour::Show(ModuleController& module, int grade) {
    if (grade == 0) return;
    const bool isNew = !object;
    if (isNew) {
        source = GameObjectSource(AssetReference(id.id));
        object = source.GetGameObjectSync(&Owner());
        // After a failed load the object stays empty, so the next change of grade or level tries
        // again.
        if (!object) return;
    }
    ShowGrade(*object, grade);
    // Collider, click dispatcher and handlers are set up once, with the first load; later calls
    // only change the grade.
    if (!isNew) return;
    if (const auto* model = object->Get<SolidModel>()) {
        const Vector3 size = model->Size();
        object->Add<BoxCollider>([size](BoxCollider& collider) {
            collider.size = size;
            collider.center = {0, size.y / 2, 0};
        });
        object->Add<ClickWithinThresholdDispatcher>();
    }
    for (auto* handler : object->GetAllHereAndBelow<IModuleObjectHandler>(true)) handler->OnInitialized(module);
}

void ModuleObjectBehaviour::ShowGrade(SceneObject& object, int grade) {
    const int look = ModuleObjectTierConfig::VisualLevelOf(grade);
    // Looks add up: at 3, Grade2 and Grade3 are on and Grade4 is off. The search stops at the
    // first missing number, so the children must be numbered without gaps from 2.
    for (int i = 2; SceneObject* better = object.FindBelow(Format("Grade{0}", i)); ++i) better->SetActive(look >= i);
}

// ---- the building ----

void MakeSolid(SceneObject& thing, Vector3 size) {
    thing.Add<BoxCollider>([size](BoxCollider& collider) {
        collider.size = size;
        collider.center = {0, size.y / 2, 0};
        collider.isStill = true;
    });
    // The collider lets the building be hit, the obstacle makes walkers go round it. Both stand on
    // the ground: a height of 4 puts the center at 2.
    thing.Add<NavMeshObstacle>([size](NavMeshObstacle& obstacle) {
        obstacle.size = size;
        obstacle.center = {0, size.y / 2, 0};
    });
}

void ModuleBehaviour::OnWake() {
    building = Owner().Get<BuildingModel>();
    if (!building) return;
    // Taken before UpdateLook overwrites the model. It is the look to return to, and it fills in
    // whatever a special look leaves open.
    own = {building->shape, building->walls, building->roof, {}};
    MakeSolid(Owner(), building->size);
}

ModuleController& ModuleBehaviour::Module() const { return *GetEntity().MainController<ModuleController>(); }

Task<bool> ModuleBehaviour::Initialize(CancellationToken cancel) {
    ModuleController& module = Module();
    initialized.Renew();
    ArrangeEquipment();
    const auto update = [this] { UpdateLook(); };
    module.VisualLevel().Changes().Subscribe(initialized, update);
    module.VisibleForConstruction().Changes().Subscribe(initialized, update);
    module.IsConstructing().Changes().Subscribe(initialized, update);
    if (!module.IsBuilt()) {
        // The price matters only to the sign of an unbuilt site. The subscription outlives the
        // building of it, hence the second check inside.
        module.ConstructionCost().CurrencyChangedSub().Subscribe(initialized, [this, &module] {
            if (!module.IsBuilt()) UpdateLook();
        });
    }
    // A construction's progress changes none of the properties above, so it is polled. The
    // comparison with the value last shown spares the work when nothing moved.
    Frame::Get().Every(initialized, 1, [this] {
        if (building && building->scaffolding != Scaffolding()) UpdateLook();
    });
    if (const auto* looks = ServicesRegistry::Get<IModuleLooks>())
        looks->OnLooksChanged().Subscribe(initialized, update);
    update();
    module.VisualLevel().Subscribe(initialized, [this](int level) {
        for (const auto& object : visibleOnBuilt) object->SetActive(level > 0);
    });
    // Only real changes: the bounce and the puff must not play for a level that was there at the
    // start.
    module.VisualLevel().Changes().Subscribe(initialized, [this] {
        PunchScale(&Owner(), {0.08f, 0.2f, 0.08f}, 0.6f).Play(initialized);
        EffectsDatabase::Get().poofEffect.Show(&Owner(), Context().Add(ContextProperty::GameObject, &Owner()));
    });
    if (const auto* effects = ServicesRegistry::Get<CenterTemporaryEffectsController>()) {
        buff = WorldEffectInstance(EffectsDatabase::Get().moduleBuff, &Owner());
        // The level's stream tells at once, so a skill that is already active shows its sparks
        // without waiting for an update.
        Merge(effects->OnEffectUpdated(place), module.VisualLevel().Stream().AsUnit()).Subscribe(initialized, [this] {
            ShowBuff();
        });
    }
    OnClickWithinThresholdAsObservable(&Owner(), 0.02f).Subscribe(initialized, [&module] { OnBuildingTapped(module); });
    return Task<bool>::From(true);
}

void ModuleBehaviour::OnChildClick(IClickDispatcher&) { OnBuildingTapped(Module()); }

// As long as a hero's skill acts on the module, its building stands in sparks.
void ModuleBehaviour::ShowBuff() {
    const auto* effects = ServicesRegistry::Get<CenterTemporaryEffectsController>();
    buff.Toggle(effects && effects->IsAnyEffectActive(place), Context().Add(ContextProperty::GameObject, &Owner()));
}

// Green where the player could build at once.
Sprite* ModuleBehaviour::SignOfSite() const {
    const ModuleController& module = Module();
    if (!module.VisibleForConstruction()) return nullptr;
    return Assets::Get().Find<Sprite>(module.CanStartConstruction(true) ? "BuildNow" : "BuildLater");
}

float ModuleBehaviour::Scaffolding() const { return Module().Scaffolding(); }

// What is not built yet is a building site; one that grows stands in scaffolding, less and less of it.
void ModuleBehaviour::UpdateLook() {
    if (!building) return;
    const ModuleController& module = Module();
    const int level = module.VisualLevel();
    const float scaffolding = Scaffolding();
    // A first construction is at level 0 too, but its scaffolding is at least 0.2, so it stands as
    // a building and not as a site.
    const bool isNew = (level == 0 && scaffolding == 0) || IsBuildingHidden();
    const auto* looks = ServicesRegistry::Get<IModuleLooks>();
    const BuildingLook* look = looks && !isNew ? looks->LookOf(module) : nullptr;
    if (!look) look = &own;
    // A special look may set only some of its parts; the others come from the building's own.
    building->shape = isNew ? BuildingShape::Site : look->shape.value_or(*own.shape);
    building->walls = look->walls.value_or(*own.walls);
    building->roof = look->roof.value_or(*own.roof);
    // One taps what one sees.
    if (auto* collider = Owner().Get<BoxCollider>()) {
        collider->size.y = isNew ? 1.5f : building->size.y;
        collider->center.y = collider->size.y / 2;
    }
    // Level 0 under scaffolding already uses the first tier.
    building->tier = std::clamp(level, 1, BuildingModel::MaxTier);
    building->sign = isNew ? Handle<Sprite>(SignOfSite()) : look->sign;
    if (!signPlace) {
        signPlace = &SceneObject::Create("SignPlace", &Owner());
        signPlace->Add<BoxCollider>([this](BoxCollider& collider) {
            // Reaches from 1 below the sign's height to 3 above it, so that the sign can be tapped
            // as well. Made once and then only switched on and off.
            collider.size = {3.4f, 4, 3.4f};
            collider.center = {0, building->SignHeight() + 1, 0};
            collider.isStill = true;
        });
    }
    signPlace->SetActive(isNew && building->sign);
    // Set before the roof is moved, because RoofHeight reads it.
    isFlat = isNew;
    if (roof) roof->SetLocalPosition({0, RoofHeight(), 0});
    // Remembered for the polling in Initialize, which compares against it.
    building->scaffolding = scaffolding;
}

// One place for each piece that any property ever brings.
void ModuleBehaviour::ArrangeEquipment() {
    ModuleController& module = Module();
    // The places are made once; when Initialize runs again, they are only bound anew.
    if (equipment.empty()) {
        std::vector<ModuleObjectIndexedID> all;
        for (const auto& property : module.Properties()) {
            for (const auto& row : property->Visual().table) {
                // Several properties may bring the same piece, which must not get two places.
                if (std::ranges::find(all, row.IndexedID()) == all.end()) all.push_back(row.IndexedID());
            }
        }
        for (size_t i = 0; i < all.size(); ++i) {
            SceneObject& place = SceneObject::Create(all[i].id, &Owner());
            place.SetLocalPosition(Spot(static_cast<int>(i), static_cast<int>(all.size())));
            equipment.push_back(&place.Add<ModuleObjectBehaviour>([&](auto& object) { object.id = all[i]; }));
        }
    }
    for (const auto& object : equipment) object->Bind(module);
}

Vector3 ModuleBehaviour::Spot(int number, int count) const {
    // More than 7 pieces take two rows, with the first one filled up: 9 pieces stand as 5 and 4.
    // The count must be at least 1, or inRow would be 0 and divide below.
    const int rows = count > 7 ? 2 : 1, inRow = (count + rows - 1) / rows;
    const float front = building ? building->size.z / 2 : 0;
    // Centers each piece in its share of the yard's width: five in a row stand at -0.4, -0.2, 0,
    // 0.2 and 0.4 of it. Two rows lie at a quarter and three quarters of its depth.
    const float column = (static_cast<float>(number % inRow) + 0.5f) / static_cast<float>(inRow) - 0.5f;
    const float row = (static_cast<float>(number / inRow) + 0.5f) / static_cast<float>(rows);
    return {column * yard.x, 0, -front - row * yard.y};
}

Vector3 ModuleBehaviour::Entrance() const {
    const float front = building ? building->size.z / 2 : 0;
    // Just beyond the yard, in world coordinates: a building 6 deep with a yard of 2 has it 5.8 in
    // front of its middle.
    return Owner().ToWorld({0, 0, -front - yard.y - 0.8f});
}

SceneObject& ModuleBehaviour::Roof() {
    // Made when first asked for, which may be before the first UpdateLook; that one moves it to
    // the right height later.
    if (!roof) {
        roof = &SceneObject::Create("Roof", &Owner());
        roof->SetLocalPosition({0, RoofHeight(), 0});
    }
    return *roof;
}

float ModuleBehaviour::RoofHeight() const {
    constexpr float Site = 2;
    return !building ? 0 : isFlat ? Site : building->size.y;
}

SceneObject* ModuleBehaviour::GetObject(const ModuleObjectIndexedID& id) const {
    for (const auto& object : equipment) {
        // Gives the place of the piece, which exists even while its model is not loaded.
        if (object && object->id == id) return &object->Owner();
    }
    return nullptr;
}

void ModuleBehaviour::Remove() {
    Owner().SetActive(false);
    // Switched off one by one, as they need not be children of this object.
    for (const auto& object : visibleOnBuilt) object->SetActive(false);
}

void ModuleBehaviour::Disable() {
    // The callbacks hold plain references to the module, so they must end before it goes.
    initialized.Renew();
    buff.Hide();
}

void ModuleBehaviour::Describe(Fields& fields) {
    EntityBehaviour::Describe(fields);
    FIELDS(place, yard, visibleOnBuilt);
}

}  // namespace dawn
