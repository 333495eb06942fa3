#include "engine/canvas/Layout.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasParts.h"
#include "engine/canvas/Controls.h"
#include "engine/canvas/GradientTint.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/scene/RectTransform.h"

namespace dawn {

void LayoutGroup::Describe(Fields& fields) {
    FIELDS(kind, spacing, left, right, top, bottom, align, stretches, fills, cell, columns, page, folds);
}

void LayoutElement::Describe(Fields& fields) { FIELDS(least, preferred, flexible, ignored, widest); }

void SizeFitter::Describe(Fields& fields) { FIELDS(width, height, least, most, share, widest); }

// ---- sizes and places ----

namespace {

template <class T>
T* Enabled(T* part) {
    return part && part->IsEnabled() ? part : nullptr;
}

struct Child {
    SceneObject* object;
    RectTransform* rect;
    LayoutElement* element;
    float least = 0, preferred = 0, flexible = 0, given = 0;  // along the direction
    bool keepsSize = false;
    bool isSized = false;  // by its layout, not by what it holds
};

struct Cells {
    size_t columns;
    float width;
};
Cells CellsOf(const LayoutGroup& group, float inner) {
    const bool isGrid = group.kind == LayoutKind::Grid;
    float columns = static_cast<float>(isGrid ? group.columns : 0);
    const float width = isGrid ? group.cell.x : group.page;
    if (columns <= 0) columns = std::floor((inner + group.spacing.x) / (width + group.spacing.x));
    columns = std::max(columns, 1.0f);
    const float share = (inner - (columns - 1) * group.spacing.x) / columns;
    return {static_cast<size_t>(columns), group.stretches || !isGrid ? share : std::min(width, share)};
}
bool IsInPages(const LayoutGroup& group, float inner) {
    return group.kind == LayoutKind::Column && group.page > 0 && inner >= 2 * group.page + group.spacing.x;
}

}  // namespace

size_t LayoutGroup::PerLine() const {
    const float inner = Owner().MakeRect().Size().x - left - right;
    return kind == LayoutKind::Grid || IsInPages(*this, inner) ? CellsOf(*this, inner).columns : 1;
}

CanvasParts::CanvasParts(const SceneObject& object)
    : canvas(object.Get<Canvas>()),
      fading(object.Get<CanvasGroup>()),
      mask(object.Get<Mask>()),
      control(object.Get<Control>()),
      graphic(object.Get<Graphic>()),
      colors(object.Get<GradientTint>()),
      label(object.Get<Label>()),
      image(object.Get<Image>()),
      view(object.Get<ScrollView>()),
      particles(object.Get<ParticleSystem>()),
      group(object.Get<LayoutGroup>()),
      element(object.Get<LayoutElement>()),
      fitter(object.Get<SizeFitter>()) {}

CanvasParts& CanvasParts::Of(const SceneObject& object) {
    std::shared_ptr<CanvasParts>& parts = object.Rect()->parts;
    if (!parts) parts = std::make_shared<CanvasParts>(object);
    return *parts;
}

// First it looks for what has changed, so that everything that has a say in sizes can be a plain field. Then it places
// anew what holds any of that, or got another size itself.
class LayoutPass {
public:
    // What an object is to the one above it: one of its group, what it scrolls, or neither.
    enum class Role { Free, Content, Member };
    struct News {
        bool ofSize = false;  // it may ask for another one
        bool any = false;     // something is to be placed, here or below
    };

    static News Look(SceneObject& object, Vector2 above, Role role) {
        RectTransform* rect = object.Rect();
        if (!rect) return LookBelow(object, nullptr, {}).news;
        CanvasParts& parts = CanvasParts::Of(object);
        const Vector2 size = rect->SizeIn(above);
        News news;
        const auto note = [&news](auto& seen, const auto& now) {
            if (seen == now) return;
            seen = now;
            news.ofSize = true;
        };
        const LayoutElement* element = Enabled(parts.element);
        if (element) note(parts.element->seen, static_cast<const LayoutWishes&>(*element));
        if (element && element->ignored) role = Role::Free;
        const bool isAnswered = news.ofSize;  // by the group above, even if it ignores this one from now on
        if (parts.group) note(parts.group->seen, static_cast<const LayoutSettings&>(*parts.group));
        if (parts.fitter) note(parts.least, parts.fitter->least);
        if (parts.fitter) note(parts.most, parts.fitter->most);
        note(parts.flags, FlagsOf(parts));
        if (role != Role::Free || parts.fitter) note(parts.wishes, WishesOf(parts, size));
        if (role == Role::Member) {
            // What has been moved there and rests goes back into line.
            const bool rests = rect->anchoredPosition == parts.seenPlace;
            if (size != parts.size || (rests && rect->anchoredPosition != parts.place)) news.ofSize = true;
            parts.seenPlace = rect->anchoredPosition;
        }

        const Below below = LookBelow(object, &parts, size);
        note(parts.members, below.members);
        LayoutGroup* group = Enabled(parts.group);
        if (group && (news.ofSize || below.news.ofSize)) group->asked.isKnown = false;
        if (news.ofSize || below.news.ofSize || below.news.any || size != parts.size) parts.mustPlace = true;
        const bool followsContent =
            (group || parts.view) && !(element && element->preferred.x >= 0 && element->preferred.y >= 0);
        if (followsContent && below.news.ofSize) news.ofSize = true;
        return {isAnswered || (role != Role::Free && news.ofSize), parts.mustPlace};
    }

    void Arrange(SceneObject& object, Vector2 above) {
        RectTransform* rect = object.Rect();
        if (!rect) return ArrangeBelow(object, {});
        CanvasParts& parts = CanvasParts::Of(object);
        Vector2 size = rect->SizeIn(above);
        SizeFitter* fitter = Enabled(parts.fitter);
        const bool hasOtherRoom = fitter && (fitter->widest > 0 || fitter->share > 0) && fitter->room != above;
        if (!parts.mustPlace && size == parts.size && !hasOtherRoom) return;
        if (fitter) {
            fitter->room = above;
            if (fitter->width) rect->SetWidth(Within(WidthOf(object).preferred, fitter->least.x, fitter->most.x));
            constexpr float Around = 150;  // a window's sign, and what is seen of the rest
            const float most = std::max(fitter->most.y, fitter->share * above.y);
            const float high = fitter->widest > 0 ? std::min(most, above.y - Around) : most;
            if (fitter->widest > 0) {
                if (fitter->usual == 0) fitter->usual = rect->Size().x;
                const float wide = WidthFor(object, fitter->usual, std::min(fitter->widest, above.x - 60), high);
                rect->SetWidth(std::max(wide, fitter->least.x));
            }
            if (fitter->height) rect->SetHeight(Within(HeightOf(object, rect->Size().x), fitter->least.y, high));
            size = rect->SizeIn(above);
        }
        parts.mustPlace = false;
        parts.size = size;
        if (parts.label) parts.wishes = WishesOf(parts, size);
        if (LayoutGroup* group = Enabled(parts.group)) Place(object, *group, size);
        ArrangeBelow(object, size);
    }

    static void Touch(const SceneObject& object) {
        CanvasParts& parts = CanvasParts::Of(object);
        parts.mustPlace = true;
        if (parts.group) parts.group->asked.isKnown = false;
    }

private:
    struct Below {
        News news;
        uint64_t members = 0;
    };

    static Below LookBelow(const SceneObject& object, const CanvasParts* parts, Vector2 size) {
        Below below;
        const bool isGroup = parts && Enabled(parts->group);
        const SceneObject* content = parts && parts->view ? parts->view->content.Get() : nullptr;
        for (size_t i = 0; i < object.ChildCount(); ++i) {
            SceneObject& child = object.Child(i);
            if (!child.IsActiveSelf()) continue;
            below.members = below.members * 31 + reinterpret_cast<uintptr_t>(&child);
            const News news = Look(child, size,
                                   &child == content ? Role::Content
                                   : isGroup         ? Role::Member
                                                     : Role::Free);
            below.news.ofSize |= news.ofSize;
            below.news.any |= news.any;
        }
        return below;
    }

    static uint64_t FlagsOf(const CanvasParts& parts) {
        uint64_t flags = 1;
        const auto add = [&flags](bool flag) { flags = flags * 2 + flag; };
        add(Enabled(parts.group));
        add(Enabled(parts.element));
        add(Enabled(parts.fitter));
        add(Enabled(parts.control));
        add(Enabled(parts.view));
        add(Enabled(parts.graphic));
        add(parts.label && parts.label->Text().empty());
        add(parts.image && parts.image->sprite);
        add(parts.image && parts.image->look);
        add(parts.fitter && parts.fitter->width);
        add(parts.fitter && parts.fitter->height);
        return flags;
    }

    // Of what it shows itself. What has no size of its own keeps the one that it has.
    static Vector2 WishesOf(const CanvasParts& parts, Vector2 size) {
        if (Enabled(parts.group) || parts.view) return {};
        if (const Label* label = Enabled(parts.label))
            return {label->PreferredSize().x, label->PreferredSize(size.x).y};
        const Graphic* graphic = Enabled(parts.graphic);
        const Vector2 wishes = graphic ? graphic->PreferredSize() : Vector2{};
        return {wishes.x > 0 ? wishes.x : size.x, wishes.y > 0 ? wishes.y : size.y};
    }

    struct Width {
        float least, preferred;
        bool keepsSize = false;
    };

    static float Within(float value, float least, float most) {
        return std::max(least, most > 0 ? std::min(value, most) : value);
    }

    void ArrangeBelow(SceneObject& object, Vector2 size) {
        for (size_t i = 0; i < object.ChildCount(); ++i) {
            SceneObject& child = object.Child(i);
            if (child.IsActiveSelf()) Arrange(child, size);
        }
    }

    // Texts and pictures that show nothing, and groups that hold nothing else, leave no gap.
    static bool IsEmpty(const SceneObject& object) {
        const CanvasParts& parts = CanvasParts::Of(object);
        if (Enabled(parts.control)) return false;
        if (const Label* label = Enabled(parts.label)) return label->Text().empty();
        const Image* image = Enabled(parts.image);
        if (image && image->sprite) return false;
        if (Enabled(parts.view)) return false;
        if (!Enabled(parts.group)) return image && !image->look && object.ChildCount() == 0;
        const LayoutElement* own = Enabled(parts.element);
        if (own && own->preferred != Vector2{-1, -1}) return false;
        if (parts.group->before + parts.group->after > 0) return false;
        for (size_t i = 0; i < object.ChildCount(); ++i) {
            const SceneObject& child = object.Child(i);
            if (!child.IsActiveSelf() || !child.Rect()) continue;
            const LayoutElement* element = Enabled(CanvasParts::Of(child).element);
            if (!(element && element->ignored) && !IsEmpty(child)) return false;
        }
        return true;
    }

    static std::vector<Child> ChildrenOf(const SceneObject& object) {
        std::vector<Child> children;
        children.reserve(object.ChildCount());
        for (size_t i = 0; i < object.ChildCount(); ++i) {
            SceneObject& child = object.Child(i);
            if (!child.IsActiveSelf() || !child.Rect()) continue;
            LayoutElement* element = Enabled(CanvasParts::Of(child).element);
            if (element && element->ignored) continue;
            if (IsEmpty(child)) child.Rect()->sizeDelta = {};
            else children.push_back({&child, child.Rect(), element});
        }
        return children;
    }

    // The width that an object asks for without limits from outside.
    Width WidthOf(const SceneObject& object) {
        const LayoutElement* element = Enabled(CanvasParts::Of(object).element);
        const bool isSaid = element && element->preferred.x >= 0;
        Width width{0, 0};
        if (isSaid) width = {element->preferred.x, element->preferred.x};
        else width = WidthOfContent(object);
        // What it was given when there was room is none of its own wishes.
        if (width.keepsSize && element && element->flexible.x > 0) width = {0, 0};
        if (element && element->least.x >= 0) {
            width.least = element->least.x;
            width.preferred = std::max(width.preferred, width.least);
        }
        return width;
    }

    Width WidthOfContent(const SceneObject& object) {
        const CanvasParts& parts = CanvasParts::Of(object);
        if (LayoutGroup* group = Enabled(parts.group)) {
            LayoutGroup::Asked& asked = group->asked;
            if (!asked.isKnown) {
                const Width width = WidthOfGroup(object, *group);
                asked = {.isKnown = true, .least = width.least, .preferred = width.preferred};
            }
            return {asked.least, asked.preferred};
        }
        if (const Label* label = Enabled(parts.label)) {
            const float preferred = label->PreferredSize().x;
            return {label->wraps || label->shrinks ? std::min(preferred, label->size * 3) : preferred, preferred};
        }
        if (const ScrollView* view = Enabled(parts.view); view && view->content) return WidthOf(*view->content);
        const Graphic* graphic = Enabled(parts.graphic);
        float preferred = graphic ? graphic->PreferredSize().x : 0;
        const bool keepsSize = preferred <= 0;
        if (keepsSize) preferred = object.Rect()->Size().x;
        return {preferred, preferred, keepsSize};
    }

    Width WidthOfGroup(const SceneObject& object, const LayoutGroup& group) {
        Width width{0, 0};
        if (group.kind == LayoutKind::Grid) {
            const int count = static_cast<int>(ChildrenOf(object).size());
            const int columns = group.columns > 0 ? std::min(group.columns, count) : count;
            auto of = [&](int n) { return n * group.cell.x + std::max(0, n - 1) * group.spacing.x; };
            width = {group.columns > 0 ? of(columns) * 0.5f : of(std::min(count, 1)), of(columns)};
        } else {
            bool isFirst = true;
            for (const Child& child : ChildrenOf(object)) {
                const Width one = WidthOf(*child.object);
                if (group.kind == LayoutKind::Column) {
                    width = {std::max(width.least, one.least), std::max(width.preferred, one.preferred)};
                } else {
                    const float gap = isFirst ? 0 : group.spacing.x;
                    width = {width.least + one.least + gap, width.preferred + one.preferred + gap};
                }
                isFirst = false;
            }
        }
        const float padding =
            group.left + group.right + (group.kind == LayoutKind::Row ? group.before + group.after : 0);
        return {width.least + padding, width.preferred + padding};
    }

    float HeightOf(const SceneObject& object, float width) {
        const LayoutElement* element = Enabled(CanvasParts::Of(object).element);
        const float height =
            element && element->preferred.y >= 0 ? element->preferred.y : HeightOfContent(object, width);
        return element ? std::max(height, element->least.y) : height;
    }

    float HeightOfContent(const SceneObject& object, float width) {
        const CanvasParts& parts = CanvasParts::Of(object);
        if (LayoutGroup* group = Enabled(parts.group)) {
            LayoutGroup::Asked& asked = group->asked;
            if (asked.isKnown && asked.widthOfHeight == width) return asked.height;
            const float height = HeightOfGroup(object, *group, width);
            if (asked.isKnown) {
                asked.widthOfHeight = width;
                asked.height = height;
            }
            return height;
        }
        if (const Label* label = Enabled(parts.label)) return label->PreferredSize(width).y;
        if (const ScrollView* view = Enabled(parts.view); view && view->content) {
            return HeightOf(*view->content,
                            view->horizontal ? std::max(width, WidthOf(*view->content).preferred) : width);
        }
        const Graphic* graphic = Enabled(parts.graphic);
        const float preferred = graphic ? graphic->PreferredSize().y : 0;
        return preferred > 0 ? preferred : object.Rect()->Size().y;
    }

    float HeightOfGroup(const SceneObject& object, const LayoutGroup& group, float width) {
        std::vector<Child> children = ChildrenOf(object);
        const float inner =
            width - group.left - group.right - (group.kind == LayoutKind::Row ? group.before + group.after : 0);
        float height = 0;
        if (group.folds && IsInPages(group, inner)) {
            height = Fold(group, children, inner).height;
        } else if (group.kind == LayoutKind::Column && !IsInPages(group, inner)) {
            for (const Child& child : children) height += HeightOf(*child.object, WidthInColumn(group, child, inner));
            height += std::max(0.0f, children.size() - 1.0f) * group.spacing.y;
            if (children.empty()) height = 0;
        } else if (group.kind == LayoutKind::Row) {
            ShareWidth(group, children, inner);
            for (const Child& child : children) height = std::max(height, HeightOf(*child.object, child.given));
        } else {
            const Cells cells = CellsOf(group, inner);
            for (size_t row = 0; row * cells.columns < children.size(); ++row) {
                height += RowHeight(group, children, row, cells) + (row > 0 ? group.spacing.y : 0);
            }
        }
        return height + group.top + group.bottom +
               (group.kind == LayoutKind::Row ? 0 : HeightOfAbsent(group, children.size(), height, inner));
    }

    // Of members that are not there. At another width more or fewer of them stand side by side, in lines as high as
    // those that are there, so a window is as wide whichever of them the player has scrolled to.
    static float HeightOfAbsent(const LayoutGroup& group, size_t there, float height, float inner) {
        const bool isInLines = group.kind == LayoutKind::Grid || IsInPages(group, inner);
        const size_t perLine = isInLines ? CellsOf(group, inner).columns : 1;
        if (there == 0 || perLine == group.PerLine()) return group.before + group.after;
        const auto lines = [perLine](size_t count) { return static_cast<float>((count + perLine - 1) / perLine); };
        const float all = lines(there + static_cast<size_t>(group.absent));
        return (all / lines(there) - 1) * (height + group.spacing.y);
    }

    float WidthInColumn(const LayoutGroup& group, const Child& child, float inner) {
        const Width width = WidthOf(*child.object);
        if (width.keepsSize) return width.preferred;
        const bool stretches = group.stretches && !(child.element && child.element->flexible.x == 0);
        return stretches ? inner : std::min(width.preferred, std::max(inner, width.least));
    }

    void ShareWidth(const LayoutGroup& group, std::vector<Child>& children, float inner) {
        for (Child& child : children) {
            const Width width = WidthOf(*child.object);
            child.least = width.least;
            child.preferred = width.preferred;
            child.keepsSize = width.keepsSize;
            child.isSized = child.element && child.element->preferred.x >= 0;
            child.flexible = child.element ? std::max(0.0f, child.element->flexible.x) : 0;
        }
        Share(children, inner - std::max(0.0f, children.size() - 1.0f) * group.spacing.x, group.fills);
    }

    // Takes what is missing from those that prefer more than the least. Gives what is still missing then.
    static float Spare(std::vector<Child>& children, float missing, bool areSized) {
        float spare = 0;
        for (const Child& child : children) {
            if (child.isSized == areSized) spare += std::max(0.0f, child.preferred - child.least);
        }
        if (spare <= 0 || missing <= 0) return missing;
        const float share = std::min(1.0f, missing / spare);
        for (Child& child : children) {
            if (child.isSized == areSized) child.given -= std::max(0.0f, child.preferred - child.least) * share;
        }
        return missing - spare * share;
    }

    // Where there is too little room, a long text gives what it can spare, and only then the buttons beside it. What is
    // left goes to the flexible ones.
    static void Share(std::vector<Child>& children, float room, bool fills) {
        float wanted = 0, flexible = 0, count = 0;
        for (Child& child : children) {
            child.given = child.preferred;
            wanted += child.preferred;
            flexible += child.flexible;
            if (!child.keepsSize) ++count;
        }
        if (wanted > room) {
            const float missing = Spare(children, wanted - room, false);
            Spare(children, missing, true);
        } else if (wanted < room && flexible > 0) {
            for (Child& child : children) child.given += (room - wanted) * child.flexible / flexible;
        } else if (wanted < room && fills && count > 0) {
            // Alike, as far as their contents allow.
            const float even = room / static_cast<float>(children.size());
            const bool areEven = std::ranges::all_of(children, [&](const Child& c) { return c.preferred <= even; });
            for (Child& child : children) {
                if (!child.keepsSize) child.given = areEven ? even : child.preferred + (room - wanted) / count;
            }
        }
    }

    // ---- columns in a wide room ----

    struct Folded {
        struct Spot {
            float x, y, width, height;
        };
        std::vector<Spot> spots;  // from the upper left corner of the room
        float height = 0;
    };

    // Whether more room lets its members stand side by side.
    static bool IsSpreading(const SceneObject& object) {
        const LayoutGroup* group = Enabled(CanvasParts::Of(object).group);
        if (!group) return false;
        return group->kind == LayoutKind::Grid ? group->columns == 0 : group->page > 0 && !group->folds;
    }
    // Whether an object is such a group, or has one in it.
    static bool HoldsSpreading(const SceneObject& object) {
        const LayoutGroup* group = Enabled(CanvasParts::Of(object).group);
        if (!group || group->kind == LayoutKind::Row) return false;
        for (size_t i = 0; i < object.ChildCount(); ++i) {
            const SceneObject& child = object.Child(i);
            if (child.IsActiveSelf() && child.Rect() && (IsSpreading(child) || HoldsSpreading(child))) return true;
        }
        return false;
    }
    // How much of an object's height such groups take.
    float SpreadingIn(const SceneObject& object, float width) {
        if (IsSpreading(object)) return HeightOf(object, width);
        if (!HoldsSpreading(object)) return 0;
        float height = 0;
        for (const Child& child : ChildrenOf(object)) height += SpreadingIn(*child.object, width);
        return height;
    }

    // A text stands over what follows, unless that is a text in letters as large.
    static bool IsTitleOf(const SceneObject& object, const SceneObject& next) {
        const Label *title = CanvasParts::Of(object).label, *other = CanvasParts::Of(next).label;
        return title && (!other || other->size < title->size);
    }

    Folded Fold(const LayoutGroup& group, const std::vector<Child>& children, float inner) {
        const Cells cells = CellsOf(group, inner);
        Folded folded;
        float all = 0, spreading = 0, holding = 0, highest = 0;
        for (const Child& child : children) {
            const float width = WidthInColumn(group, child, cells.width), height = HeightOf(*child.object, width);
            folded.spots.push_back({(cells.width - width) * group.align.x, 0, width, height});
            all += height + group.spacing.y;
            highest = std::max(highest, height);
            if (IsSpreading(*child.object)) spreading += height;
            else holding = std::max(holding, SpreadingIn(*child.object, width));
        }
        // A long list has the whole width, and what belongs to it stands above it in the middle.
        if (std::max(spreading, holding) > all / 2) {
            for (size_t i = 0; i < children.size(); ++i) {
                Folded::Spot& spot = folded.spots[i];
                if (IsSpreading(*children[i].object) || HoldsSpreading(*children[i].object)) {
                    spot.width = WidthInColumn(group, children[i], inner);
                    spot.height = HeightOf(*children[i].object, spot.width);
                }
                spot.x = (inner - spot.width) * group.align.x;
                spot.y = folded.height + (i > 0 ? group.spacing.y : 0);
                folded.height = spot.y + spot.height;
            }
            return folded;
        }
        // The lowest columns that hold everything in its order.
        const auto put = [&](float most) {
            size_t column = 0;
            float y = 0;
            folded.height = 0;
            for (size_t i = 0; i < folded.spots.size(); ++i) {
                Folded::Spot& spot = folded.spots[i];
                float needed = spot.height;  // a title stays with what it names
                for (size_t next = i + 1;
                     next < children.size() && IsTitleOf(*children[next - 1].object, *children[next].object); ++next)
                    needed += group.spacing.y + folded.spots[next].height;
                if (y > 0 && y + needed > most) ++column, y = 0;
                spot.y = y;
                y += spot.height + group.spacing.y;
                folded.height = std::max(folded.height, y - group.spacing.y);
            }
            return column < cells.columns;
        };
        float most = std::max(highest, all / static_cast<float>(cells.columns) - group.spacing.y);
        while (!put(most)) most += 20;
        size_t column = 0;
        for (size_t i = 0; i < folded.spots.size(); ++i) {
            if (i > 0 && folded.spots[i].y == 0) ++column;
            folded.spots[i].x += static_cast<float>(column) * (cells.width + group.spacing.x);
        }
        const float unused = static_cast<float>(cells.columns - 1 - column) * (cells.width + group.spacing.x);
        for (Folded::Spot& spot : folded.spots) spot.x += unused * group.align.x;
        return folded;
    }

    // The width in which an object is low enough, or as low as it can be.
    float WidthFor(const SceneObject& object, float usual, float widest, float height) {
        if (widest <= usual) return usual;
        float best = usual, lowest = HeightOf(object, usual);
        for (const float times : {1.4f, 2.0f, 3.0f}) {
            const float width = std::min(usual * times, widest);
            if (lowest <= height || width <= best) break;
            const float there = HeightOf(object, width);
            if (there > lowest * 0.9f) continue;
            lowest = there;
            best = width;
        }
        return best;
    }

    void Widen(std::vector<Child>& children, Vector2 inner) {
        float room = inner.x;
        for (const Child& child : children) room -= child.given;
        for (Child& child : children) {
            if (!child.element || child.element->widest <= 0) continue;
            const float widest = std::min(child.element->widest, child.given + room);
            child.given = WidthFor(*child.object, child.given, widest, inner.y);
        }
    }

    float RowHeight(const LayoutGroup& group, const std::vector<Child>& children, size_t row, Cells cells) {
        if (group.kind == LayoutKind::Grid && group.cell.y > 0) return group.cell.y;
        float height = 0;
        for (size_t i = row * cells.columns; i < std::min(children.size(), (row + 1) * cells.columns); ++i) {
            height = std::max(height, HeightOf(*children[i].object, cells.width));
        }
        return height;
    }

    // ---- placing ----

    // Puts a child at its place, seen from the upper left corner downwards.
    static void Put(const Child& child, float x, float y, float width, float height) {
        RectTransform& rect = *child.rect;
        rect.anchorMin = rect.anchorMax = {0, 1};
        rect.sizeDelta = {width, height};
        rect.anchoredPosition = {x + width * rect.pivot.x, -y - height * (1 - rect.pivot.y)};
        CanvasParts& parts = CanvasParts::Of(*child.object);
        parts.place = parts.seenPlace = rect.anchoredPosition;
    }

    void Place(SceneObject& object, const LayoutGroup& group, Vector2 size) {
        std::vector<Child> children = ChildrenOf(object);
        if (children.empty()) return;
        Vector2 inner{size.x - group.left - group.right, size.y - group.top - group.bottom};
        (group.kind == LayoutKind::Row ? inner.x : inner.y) -= group.before + group.after;
        if (group.folds && IsInPages(group, inner.x)) PlaceFolded(group, children, inner.x);
        else if (group.kind == LayoutKind::Column && !IsInPages(group, inner.x)) PlaceColumn(group, children, inner);
        else if (group.kind == LayoutKind::Row) PlaceRow(group, children, inner);
        else PlaceGrid(group, children, inner);
    }

    void PlaceColumn(const LayoutGroup& group, std::vector<Child>& children, Vector2 inner) {
        std::vector<float> widths;
        for (Child& child : children) {
            widths.push_back(WidthInColumn(group, child, inner.x));
            child.preferred = HeightOf(*child.object, widths.back());
            child.flexible = child.element ? std::max(0.0f, child.element->flexible.y) : 0;
            const bool canShrink = child.flexible > 0;
            child.least = canShrink ? std::max(0.0f, child.element->least.y) : child.preferred;
        }
        const float gaps = static_cast<float>(children.size() - 1) * group.spacing.y;
        Share(children, inner.y - gaps, group.fills);
        float used = gaps;
        for (const Child& child : children) used += child.given;
        float y = group.top + group.before + (inner.y - used) * (1 - group.align.y);
        for (size_t i = 0; i < children.size(); ++i) {
            const float x = group.left + (inner.x - widths[i]) * group.align.x;
            Put(children[i], x, y, widths[i], children[i].given);
            y += children[i].given + group.spacing.y;
        }
    }

    void PlaceFolded(const LayoutGroup& group, const std::vector<Child>& children, float inner) {
        const Folded folded = Fold(group, children, inner);
        for (size_t i = 0; i < children.size(); ++i) {
            const Folded::Spot& spot = folded.spots[i];
            Put(children[i], group.left + spot.x, group.top + spot.y, spot.width, spot.height);
        }
    }

    void PlaceRow(const LayoutGroup& group, std::vector<Child>& children, Vector2 inner) {
        ShareWidth(group, children, inner.x);
        Widen(children, inner);
        float used = static_cast<float>(children.size() - 1) * group.spacing.x;
        for (const Child& child : children) used += child.given;
        float x = group.left + group.before + (inner.x - used) * group.align.x;
        for (const Child& child : children) {
            const float wanted = HeightOf(*child.object, child.given);
            const bool stretches =
                group.stretches && !child.keepsSize && !(child.element && child.element->flexible.y == 0);
            const float height = stretches ? inner.y : std::min(wanted, inner.y);
            Put(child, x, group.top + (inner.y - height) * (1 - group.align.y), child.given, height);
            x += child.given + group.spacing.x;
        }
    }

    void PlaceGrid(const LayoutGroup& group, std::vector<Child>& children, Vector2 inner) {
        const Cells cells = CellsOf(group, inner.x);
        float y = group.top + group.before;
        for (size_t row = 0; row * cells.columns < children.size(); ++row) {
            const size_t first = row * cells.columns, end = std::min(children.size(), first + cells.columns);
            const float height = RowHeight(group, children, row, cells);
            // A few stand in the middle.
            const bool areFew = children.size() < cells.columns;
            const float count = static_cast<float>(areFew ? children.size() : cells.columns);
            const float used = count * cells.width + (count - 1) * group.spacing.x;
            float x = group.left + (inner.x - used) * group.align.x;
            for (size_t i = first; i < end; ++i) {
                Put(children[i], x, y, cells.width, height);
                x += cells.width + group.spacing.x;
            }
            y += height + group.spacing.y;
        }
    }
};

void RebuildLayout(SceneObject& object) {
    const SceneObject* parent = object.Parent();
    const Vector2 above = parent && parent->Rect() ? parent->Rect()->Size() : Vector2{};
    if (!LayoutPass::Look(object, above, LayoutPass::Role::Free).any) return;
    LayoutPass().Arrange(object, above);
    // What holds it has its turn in the next layout of the whole.
    for (; parent; parent = parent->Parent()) {
        if (parent->Rect()) LayoutPass::Touch(*parent);
    }
}

}  // namespace dawn
