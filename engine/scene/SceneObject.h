#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Math.h"
#include "engine/base/Object.h"
#include "engine/reactive/Stream.h"

namespace dawn {

class Behaviour;
class RectTransform;
class Scene;
class World;

// A thing in the world or on the screen: a place in a tree, with behaviours that make it do something.
// Its parent owns it, or its scene when it has none. Everybody else holds a Handle<SceneObject>.
class SceneObject final : public Mortal {
public:
    // Joins the parent, or the scene that is current (see World).
    static SceneObject& Create(std::string name, SceneObject* parent = nullptr);
    ~SceneObject() override;

    const std::string& Name() const { return name; }
    void SetName(std::string text) { name = std::move(text); }
    int Layer() const { return layer; }
    void SetLayer(int value, bool withChildren = false);

    // ---- activity: its own flag, and that of all above it ----

    bool IsActiveSelf() const { return activeSelf; }
    bool IsActive() const { return active; }
    void SetActive(bool value);
    // Ends when the object is deactivated, by whatever above it, and when it is destroyed.
    Lifetime& WhileActive() { return whileActive; }
    Lifetime& UntilDestroyed() { return untilDestroyed; }
    // Tells at every change from now on whether it is active.
    Stream<bool> ActiveChanges() const { return activeChanges.Stream(); }

    // ---- the tree ----

    SceneObject* Parent() const { return parent; }
    // Keeps its place and size in the world, or its values relative to the parent. Without a parent it stays in its
    // scene.
    void SetParent(SceneObject* newParent, bool keepInWorld = true);
    bool IsBelow(const SceneObject& other) const;  // or the same
    size_t ChildCount() const { return children.size(); }
    SceneObject& Child(size_t index) const;
    // The children that there are now. They may vanish while the list is walked.
    std::vector<Handle<SceneObject>> Children() const;
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    void MoveToFront() { SetSiblingIndex(INT32_MAX); }
    // "name" or "name/name": only downwards from here, one level a name.
    SceneObject* FindChild(std::string_view path) const;
    // The first with that name anywhere below, depth first.
    SceneObject* FindBelow(std::string_view childName) const;

    // ---- behaviours, asked for by class, base or interface, in the order in which they were added ----

    template <class T>
    T* Get() const;
    template <class T>
    std::vector<T*> GetAll() const;
    // `prepare` runs before the new behaviour wakes.
    template <class T>
    T& Add(std::function<void(T&)> prepare = {});
    template <class T>
    T& GetOrAdd();
    Behaviour& Add(std::shared_ptr<Behaviour> behaviour);
    std::vector<Handle<Behaviour>> Behaviours() const;

    // The behaviour of that class on the object itself, or on the nearest one above.
    template <class T>
    T* GetHereOrAbove() const;
    template <class T>
    T* GetAbove() const;
    // The first behaviour of that class on the object itself and below it, depth first.
    template <class T>
    T* GetHereOrBelow(bool alsoInactive = false) const;
    template <class T>
    std::vector<T*> GetAllHereAndBelow(bool alsoInactive = false) const;
    // Calls for the object and all below it, parents first. A false answer leaves out what is below that one.
    void Walk(const std::function<bool(SceneObject&)>& visit) const;

    // ---- place; for objects on a canvas it follows from their rectangle ----

    Vector3 LocalPosition() const;
    void SetLocalPosition(Vector3 value);
    Quaternion LocalRotation() const { return localRotation; }
    void SetLocalRotation(Quaternion value) { localRotation = value; }
    Vector3 LocalScale() const { return localScale; }
    void SetLocalScale(Vector3 value) { localScale = value; }

    Vector3 Position() const;
    void SetPosition(Vector3 value);
    Quaternion Rotation() const;
    void SetRotation(Quaternion value);
    Vector3 WorldScale() const;
    Vector3 ToWorld(Vector3 localPoint) const;
    Vector3 ToLocal(Vector3 worldPoint) const;
    Vector3 Forward() const { return Rotation() * Vector3{0, 0, 1}; }
    void LookAt(Vector3 point);

    // The rectangle of an object on a canvas; none for others.
    RectTransform* Rect() const { return rect.get(); }
    RectTransform& MakeRect();

    // Adds the actions of all its behaviours.
    void Describe(Fields& fields) override;

    World& GetWorld() const { return *world; }

private:
    friend class World;
    friend class Scene;
    friend class Behaviour;
    friend void Destroy(SceneObject* object);
    friend void Destroy(Behaviour* behaviour);

    SceneObject(World& world, std::string name);
    std::vector<std::shared_ptr<SceneObject>>& Siblings();
    void UpdateActivity();
    void End();
    void Detach(std::shared_ptr<SceneObject>& self);
    void EndLifeOfTree();
    void SetScene(Scene* value);

    World* world;
    Scene* scene = nullptr;
    SceneObject* parent = nullptr;
    std::string name;
    int layer = 0;
    bool activeSelf = true, active = false, dying = false;
    std::vector<std::shared_ptr<SceneObject>> children;
    std::vector<std::shared_ptr<Behaviour>> behaviours;

    Vector3 localPosition;
    Quaternion localRotation;
    Vector3 localScale{1, 1, 1};
    std::unique_ptr<RectTransform> rect;

    Lifetime whileActive, untilDestroyed;
    Subject<bool> activeChanges;
};

// The callbacks of what is destroyed run inside the call, with the tree still readable; then every handle to it reads
// none. Destroying twice, or nothing, does nothing. DestroyAfter lets that much game time pass first.
void Destroy(SceneObject* object);
void Destroy(Behaviour* behaviour);
void DestroyAfter(double seconds, SceneObject* object);
inline void Destroy(const Handle<SceneObject>& object) { Destroy(object.Get()); }

}  // namespace dawn

#include "engine/scene/Behaviour.h"
