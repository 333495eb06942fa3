/*
 * Turns the description of a template into a switched-off original and hands out copies of it.
 * OnLoaded creates the original and lets Builder fill it from the nodes, then follow the links
 * between its parts. Instantiate takes an instance from the pool or copies the original, and
 * Release puts it into the pool or destroys it. AutoReleaseToDatabase calls Release after its
 * delay, finding the template by the name of its object.
 */
#include "engine/templates/Template.h"

#include <algorithm>

#include "engine/base/Types.h"
#include "engine/content/Assets.h"
#include "engine/content/ContentReader.h"
#include "engine/frame/Frame.h"
#include "engine/scene/Copy.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"

namespace dawn {

void Template::Node::Describe(Fields& fields) {
    FIELDS(position, rotation, scale, size, isActive, layer, like, with, children);
}

void Template::Describe(Fields& fields) {
    // The root's fields stand beside `pooled`, so content writes `position` directly in the
    // template, not in a `root`.
    root.Describe(fields);
    FIELDS(pooled);
}

// Makes the original. Links are followed at the end, for they may lead to what is described further down.
class Template::Builder : public ContentReader {
public:
    explicit Builder(const std::string& name) : ContentReader(Assets::Get().FileOf(name), name) {}

    // Place and size come from the node alone, while Fill also takes layer, behaviours and
    // children from what the node is `like`.
    void Build(const Node& node, SceneObject& object) {
        if (node.size) object.MakeRect().sizeDelta = *node.size;
        object.SetLocalPosition(node.position);
        object.SetLocalRotation(Quaternion::Euler(node.rotation));
        object.SetLocalScale(node.scale);
        Fill(node, object);
    }

    void FollowLinks(SceneObject& root) {
        for (const Link& link : links) {
            const std::string& name = link.json->AsText();
            SceneObject* object = name == root.Name() ? &root : root.FindBelow(name);
            // What is no part of the template, or doesn't fit the link, is read in the usual way.
            // This names the base's Read because our own would put the link into the list that is
            // being walked.
            if (!object || !Set(link, *object)) ContentReader::Read(*link.json, *link.type, link.value);
        }
    }

    // A link counts as read before its name is looked up. The three pointers are used again in
    // FollowLinks, so the json, the type and the value must stay where they are until then.
    bool Read(const Json& json, const FieldType& type, void* value) override {
        const bool isLink = type.kind == FieldKind::Link && json.GetKind() == Json::Kind::Text;
        if (isLink) links.push_back({&json, &type, value});
        return isLink || ForgetLinksUnless([&] { return ContentReader::Read(json, type, value); });
    }

protected:
    bool ReadGiven(const Field& field, const Json& given) override {
        return ForgetLinksUnless([&] { return ContentReader::ReadGiven(field, given); });
    }

private:
    // What couldn't be used is gone, and so are the links in it.
    template <class Work>
    bool ForgetLinksUnless(Work isRead) {
        const size_t known = links.size();
        const bool is = isRead();
        // Links are only added at the end, so those past `known` came from the failed value, and
        // their pointers may lead into something already destroyed.
        if (!is) links.erase(links.begin() + static_cast<ptrdiff_t>(known), links.end());
        return is;
    }

    struct Link {
        const Json* json;
        const FieldType* type;
        void* value;
    };

    void Fill(const Node& node, SceneObject& object) {
        // What it is like goes first, so the node's own layer, set below, replaces the inherited
        // one. `depth` also counts on through children, so a child that is like the template
        // around it comes to an end too.
        if (node.like && depth < DeepestLikeness) {
            ++depth;
            Fill(node.like->root, object);
            --depth;
        }
        if (!node.layer.empty()) object.SetLayer(World::Get().Layer(node.layer));
        for (const Json& json : node.with) {
            std::shared_ptr<Behaviour> behaviour;
            if (ContentReader::Read(json, behaviour) && behaviour) object.Add(std::move(behaviour));
        }
        for (const auto& [name, child] : node.children) {
            SceneObject& below = SceneObject::Create(name, &object);
            below.SetActive(child.isActive);
            Build(child, below);
        }
    }

    // Lets the link lead to the object, or to the first of its behaviours that fits.
    static bool Set(const Link& link, SceneObject& object) {
        // setLink both tries and sets, so stopping at the first success leaves the first fitting
        // behaviour in the link.
        auto fits = [&](const Handle<Behaviour>& behaviour) { return link.type->setLink(link.value, behaviour.Get()); };
        return link.type->setLink(link.value, &object) || std::ranges::any_of(object.Behaviours(), fits);
    }

    static constexpr int DeepestLikeness = 8;  // a template that is like itself is a mistake, not the end

    std::vector<Link> links;
    int depth = 0;
};

void Template::OnLoaded() {
    SceneObject& object = SceneObject::Create(Name());
    // Switched off before anything is added, so that no behaviour of the original wakes.
    object.SetActive(false);
    World::Get().KeepAcrossScenes(object);
    original = &object;
    Builder builder(Name());
    builder.Build(root, object);
    builder.FollowLinks(object);
}

SceneObject& Template::Instantiate(SceneObject* parent, const Callback<void(SceneObject&)>& prepare) {
    // Pooled instances may have been destroyed meanwhile, which leaves null handles; without this,
    // back() could be one of them.
    std::erase(pool, nullptr);
    SceneObject& instance = pool.empty() ? Copy(*original, parent) : *pool.back();
    if (!pool.empty()) {
        pool.pop_back();
        // Only parent, position, rotation and scale are set anew; what else the last use changed
        // stays, unless `prepare` sees to it.
        instance.SetParent(parent, false);
        instance.SetLocalPosition(original->LocalPosition());
        instance.SetLocalRotation(original->LocalRotation());
        instance.SetLocalScale(original->LocalScale());
    }
    if (prepare) prepare(instance);
    // The original is off whatever the content says, so the described state is applied here, after
    // `prepare`.
    instance.SetActive(root.isActive);
    return instance;
}

void Template::Release(SceneObject& instance) {
    if (!pooled) return Destroy(&instance);
    // An instance that is in the pool twice would be handed to two callers.
    if (std::ranges::find(pool, &instance) != pool.end()) return;
    instance.SetActive(false);
    World::Get().KeepAcrossScenes(instance);
    pool.emplace_back(&instance);
}

void AutoReleaseToDatabase::Describe(Fields& fields) { FIELDS(delay); }

void AutoReleaseToDatabase::OnEnable() {
    Frame::Get().After(WhileEnabled(), delay, [this] {
        // The name is looked up when the time is over: an object renamed since then finds another
        // template, or none and stays.
        if (auto* made = Assets::Get().Find<Template>(Owner().Name())) made->Release(Owner());
    });
}

void RegisterTemplates(Types& types) {
    types.Add<Template>();
    types.Add<AutoReleaseToDatabase>();
}

}  // namespace dawn
