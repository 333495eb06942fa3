/*
 * Keeps the tree of scene objects: who owns whom, who is active, where each lies and how one ends.
 * Siblings() picks the owning list by `parent` and `scene`, so an object leaves its list before
 * either changes and joins the new one after. Activity is cached in `active` and pushed downwards
 * by UpdateActivity, while places in the world are worked out up the chain of parents at each
 * call. Callbacks may change the tree, so walks that run them go over handles and check each one.
 */
#include "engine/scene/SceneObject.h"

#include <algorithm>

#include "engine/base/Errors.h"
#include "engine/base/Fields.h"
#include "engine/frame/Frame.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"

namespace dawn {

SceneObject::SceneObject(World& world, std::string name) : world(&world), name(std::move(name)) {}
SceneObject::~SceneObject() = default;

// Parent and scene are set before Siblings() is asked, as it chooses the list by them. `active`
// starts out false, so the UpdateActivity at the end is what switches the object on, if all above
// it is active.
SceneObject& SceneObject::Create(std::string name, SceneObject* parent) {
    World& world = parent ? parent->GetWorld() : World::Get();
    std::shared_ptr<SceneObject> object(new SceneObject(world, std::move(name)));
    SceneObject& created = *object;
    created.parent = parent;
    created.scene = parent ? parent->scene : &world.CurrentScene();
    if (parent) created.layer = parent->layer;
    if (parent && parent->Rect()) created.MakeRect();
    created.Siblings().push_back(std::move(object));
    created.UpdateActivity();
    return created;
}

void SceneObject::SetLayer(int value, bool withChildren) {
    Walk([&](SceneObject& object) {
        object.layer = value;
        return withChildren;
    });
}

// ---- activity ----

void SceneObject::SetActive(bool value) {
    if (activeSelf == value || dying) return;
    activeSelf = value;
    UpdateActivity();
}

// Goes down only when the cached state differs from what the flags and the parent give now. The
// parent's `active` must be right already, so it is set before the children are called. A callback
// that switches the object again runs a nested round for the newer state.
void SceneObject::UpdateActivity() {
    bool now = activeSelf && !dying && (!parent || parent->active);
    if (active == now) return;
    active = now;
    if (!now) whileActive.Renew();
    // A callback may change what is being walked: each step looks again.
    for (const Handle<Behaviour>& behaviour : Behaviours()) {
        if (behaviour) behaviour->UpdateRunning();
    }
    // After a nested change `active` differs from `now`. The nested call has told the newer state
    // already, and telling the older one here would give subscribers the wrong last word.
    if (active == now && activeChanges.HasSubscribers()) activeChanges.Emit(now);
    for (const Handle<SceneObject>& child : Children()) {
        if (child) child->UpdateActivity();
    }
}

// ---- the tree ----

std::vector<std::shared_ptr<SceneObject>>& SceneObject::Siblings() { return parent ? parent->children : scene->roots; }

SceneObject& SceneObject::Child(size_t index) const {
    if (index >= children.size()) throw IndexError(name + " has no child " + std::to_string(index));
    return *children[index];
}

std::vector<Handle<SceneObject>> SceneObject::Children() const {
    std::vector<Handle<SceneObject>> list;
    list.reserve(children.size());
    for (const auto& child : children) list.emplace_back(child.get());
    return list;
}

// Hands ownership to the caller, who must list the object elsewhere or bury it, or it is freed
// with `self`. `parent` and `scene` must still be those under which it was listed.
void SceneObject::Detach(std::shared_ptr<SceneObject>& self) {
    auto& siblings = Siblings();
    auto place = std::find_if(siblings.begin(), siblings.end(), [this](auto& s) { return s.get() == this; });
    self = std::move(*place);
    siblings.erase(place);
}

void SceneObject::SetScene(Scene* value) {
    // A tree lies in one scene as a whole, so an equal scene here means that all below has it too.
    if (scene == value) return;
    scene = value;
    for (const auto& child : children) child->SetScene(value);
}

// Works per axis. A scale of 0 has no inverse and gives 0 instead of infinity.
static Vector3 Divided(Vector3 value, Vector3 scale) {
    auto divided = [](float value, float scale) { return scale == 0 ? 0 : value / scale; };
    return {divided(value.x, scale.x), divided(value.y, scale.y), divided(value.z, scale.z)};
}

void SceneObject::SetParent(SceneObject* newParent, bool keepInWorld) {
    if (newParent == parent || dying) return;
    // IsBelow is also true for the object itself. With a loop in the tree, the walks up the
    // parents would not end.
    if (newParent && newParent->IsBelow(*this)) throw InvalidOperation(name + " cannot be put below itself");
    Vector3 position = Position();
    Quaternion rotation = Rotation();
    Vector3 scale = WorldScale();
    std::shared_ptr<SceneObject> self;
    Detach(self);
    parent = newParent;
    if (newParent) SetScene(newParent->scene);
    Siblings().push_back(std::move(self));
    if (keepInWorld) {
        SetPosition(position);
        SetRotation(rotation);
        // World scale 1 below a parent of scale 2 gives 0.5 here, and 0.5 * 2 is 1 again.
        localScale = parent ? Divided(scale, parent->WorldScale()) : scale;
    }
    UpdateActivity();
}

bool SceneObject::IsBelow(const SceneObject& other) const {
    const SceneObject* above = this;
    while (above && above != &other) above = above->parent;
    return above != nullptr;
}

int SceneObject::SiblingIndex() const {
    auto& siblings = const_cast<SceneObject*>(this)->Siblings();
    auto place = std::find_if(siblings.begin(), siblings.end(), [this](auto& s) { return s.get() == this; });
    return static_cast<int>(place - siblings.begin());
}

void SceneObject::SetSiblingIndex(int index) {
    std::shared_ptr<SceneObject> self;
    Detach(self);
    auto& siblings = Siblings();
    // The index counts without the object itself, which is out of the list by now. Of three
    // siblings two are left, so INT32_MAX becomes 2, the end, and a negative index becomes 0.
    siblings.insert(siblings.begin() + std::clamp<int>(index, 0, static_cast<int>(siblings.size())), std::move(self));
}

SceneObject* SceneObject::FindChild(std::string_view path) const {
    size_t slash = path.find('/');
    std::string_view first = path.substr(0, slash);
    for (const auto& child : children) {
        if (child->name != first) continue;
        if (slash == std::string_view::npos) return child.get();
        // Names may repeat: when the rest of the path is not below this child, the next one with
        // the same name is tried.
        if (SceneObject* found = child->FindChild(path.substr(slash + 1))) return found;
    }
    return nullptr;
}

SceneObject* SceneObject::FindBelow(std::string_view childName) const {
    for (const auto& child : children) {
        if (child->name == childName) return child.get();
        if (SceneObject* found = child->FindBelow(childName)) return found;
    }
    return nullptr;
}

// The children are listed after the visit, so those that it adds are walked too.
void SceneObject::Walk(const std::function<bool(SceneObject&)>& visit) const {
    if (!visit(const_cast<SceneObject&>(*this))) return;
    for (const Handle<SceneObject>& child : Children()) {
        if (child) child->Walk(visit);
    }
}

// ---- behaviours ----

Behaviour& SceneObject::Add(std::shared_ptr<Behaviour> behaviour) {
    if (dying) throw InvalidOperation(name + " is being destroyed");
    behaviour->owner = this;
    behaviours.push_back(behaviour);
    if (rect) rect->parts = nullptr;
    behaviour->UpdateRunning();
    return *behaviour;
}

std::vector<Handle<Behaviour>> SceneObject::Behaviours() const {
    std::vector<Handle<Behaviour>> list;
    list.reserve(behaviours.size());
    for (const auto& behaviour : behaviours) list.emplace_back(behaviour.get());
    return list;
}

void SceneObject::Describe(Fields& fields) {
    struct ActionsOnly : Fields {
        explicit ActionsOnly(Fields& fields) : fields(fields) {}
        void Visit(const Field&) override {}
        void VisitAction(std::string_view name, const Callback<void()>& action) override {
            fields.AddAction(name, action);
        }
        Fields& fields;
    } actions(fields);
    for (const auto& behaviour : behaviours) behaviour->Describe(actions);
}

// ---- place ----

RectTransform& SceneObject::MakeRect() {
    if (!rect) {
        // Read before the rectangle is there, since x and y come from its anchors afterwards.
        // Setting it again turns it into an anchoredPosition, so the object does not move.
        Vector3 position = localPosition;
        rect = std::make_unique<RectTransform>(*this);
        SetLocalPosition(position);
    }
    return *rect;
}

Vector3 SceneObject::LocalPosition() const {
    if (!rect) return localPosition;
    Vector2 place = rect->AnchorPoint() + rect->anchoredPosition;
    return {place.x, place.y, localPosition.z};
}

void SceneObject::SetLocalPosition(Vector3 value) {
    localPosition = value;
    if (rect) rect->anchoredPosition = value.XY() - rect->AnchorPoint();
}

Vector3 SceneObject::ToWorld(Vector3 point) const {
    for (const SceneObject* object = this; object; object = object->parent) {
        Vector3 scaled{point.x * object->localScale.x, point.y * object->localScale.y, point.z * object->localScale.z};
        point = object->localRotation * scaled + object->LocalPosition();
    }
    return point;
}

// Undoes ToWorld in the opposite order: first the parents from the top down, then the shift, the
// turn and the scale. An axis scaled by 0 comes out as 0.
Vector3 SceneObject::ToLocal(Vector3 point) const {
    if (parent) point = parent->ToLocal(point);
    return Divided(localRotation.Inverse() * (point - LocalPosition()), localScale);
}

Vector3 SceneObject::Position() const { return parent ? parent->ToWorld(LocalPosition()) : LocalPosition(); }
void SceneObject::SetPosition(Vector3 value) { SetLocalPosition(parent ? parent->ToLocal(value) : value); }

Quaternion SceneObject::Rotation() const { return parent ? parent->Rotation() * localRotation : localRotation; }
void SceneObject::SetRotation(Quaternion value) {
    localRotation = parent ? parent->Rotation().Inverse() * value : value;
}

Vector3 SceneObject::WorldScale() const {
    if (!parent) return localScale;
    Vector3 above = parent->WorldScale();
    return {above.x * localScale.x, above.y * localScale.y, above.z * localScale.z};
}

void SceneObject::LookAt(Vector3 point) {
    Vector3 direction = point - Position();
    if (direction.SquaredLength() > 0) SetRotation(Quaternion::LookRotation(direction));
}

// ---- the end ----

void SceneObject::EndLifeOfTree() {
    for (const auto& child : children) child->EndLifeOfTree();
    for (const auto& behaviour : behaviours) behaviour->EndLife();
    EndLife();
}

void SceneObject::End() {
    if (dying) return;
    // The tree is noted before any callback runs, parents first. What a callback destroys by
    // itself reads none in the loop and is passed over.
    std::vector<Handle<SceneObject>> tree;
    Walk([&](SceneObject& below) {
        tree.emplace_back(&below);
        return true;
    });
    // Marked only at the top while the tree is switched off, so that it stays readable for the callbacks.
    dying = true;
    UpdateActivity();
    for (const Handle<SceneObject>& below : tree) {
        if (!below) continue;
        below->dying = true;
        for (const Handle<Behaviour>& behaviour : below->Behaviours()) {
            if (behaviour) behaviour->End();
        }
        // Asked again, since ending a behaviour may have destroyed the object.
        if (below) below->untilDestroyed.End();
    }
    std::shared_ptr<SceneObject> self;
    Detach(self);
    EndLifeOfTree();
    world->Bury(std::move(self));
}

void Destroy(SceneObject* object) {
    if (object && !object->IsDestroyed()) object->End();
}

void DestroyAfter(double seconds, SceneObject* object) {
    if (!object) return;
    // Holds a handle and not the pointer, so an object that went earlier is not touched.
    Frame::Get().After(object->UntilDestroyed(), seconds, [target = Handle<SceneObject>(object)] { Destroy(target); });
}

}  // namespace dawn
