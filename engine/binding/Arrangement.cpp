#include "engine/binding/Arrangement.h"

#include <algorithm>

#include "engine/content/Assets.h"

namespace dawn {

namespace {

bool IsWindow(PanelShape shape) {
    return shape == PanelShape::Screen || shape == PanelShape::Popup || shape == PanelShape::Sheet;
}
bool IsClose(const WidgetField& item) {
    return IsButton(item) && item.words.Has({"close", "hide", "exit", "back"}) && !item.words.Has({"next", "ground"});
}
bool IsHelp(const WidgetField& item) { return IsButton(item) && item.words.Has({"info", "help", "question", "rules"}); }
bool IsMain(const Words& words) {
    return words.Has({"buy",    "price",  "purchase", "claim",    "collect", "get",    "take",    "upgrade",
                      "build",  "play",   "start",    "fight",    "ok",      "yes",    "confirm", "accept",
                      "use",    "go",     "free",     "continue", "reward",  "open",   "apply",   "create",
                      "send",   "donate", "join",     "evolve",   "skill",   "action", "ready",   "battle",
                      "attack", "save",   "exchange", "trade",    "craft",   "unlock", "next"});
}
bool IsRefusal(const Words& words) {
    return words.Has({"cancel", "delete", "leave", "decline", "no", "remove", "kick", "reject", "refuse", "skip"});
}
bool IsArrow(const Words& words) { return words.Has({"arrow", "prev", "previous", "left", "right", "forward"}); }
bool IsBackground(const Words& words) { return words.Has({"background", "back", "backdrop", "bg"}); }
bool IsLargePicture(const WidgetField& item) {
    return item.kind == ItemKind::Picture && !IsBackground(item.words) &&
           (item.words.EndsWith(
               {"picture", "portrait", "avatar", "image", "photo", "preview", "art", "icon", "sprite"}));
}
bool IsLarge(const WidgetField& item) {
    if (item.kind == ItemKind::List || item.kind == ItemKind::Scroll) return true;
    return item.kind == ItemKind::Panel &&
           (item.shape == PanelShape::Panel || item.shape == PanelShape::List || item.shape == PanelShape::Grid ||
            item.shape == PanelShape::Tabs || item.shape == PanelShape::Card);
}

WidgetField* Take(std::vector<WidgetField>& items, auto fits) {
    for (WidgetField& item : items) {
        if (item.isPlaced || !fits(item)) continue;
        item.isPlaced = true;
        return &item;
    }
    return nullptr;
}

// All that follow and fit, in one row; more rows where there are too many.
Node Gather(std::vector<WidgetField>& items, size_t first, const char* name, size_t perRow, auto fits) {
    std::vector<Node> members;
    for (size_t i = first; i < items.size(); ++i) {
        if (items[i].isPlaced || IsOverlay(items[i])) continue;
        if (!fits(items[i])) break;
        items[i].isPlaced = true;
        members.push_back(NodeOf(items[i]));
    }
    if (members.size() == 1) return std::move(members[0]);
    Node row = Node::Row(name, std::move(members));
    row.group.fills = true;
    if (row.children.size() > perRow) {
        row.group.kind = LayoutKind::Grid;
        row.group.columns = static_cast<int>(row.children.size() % 3 == 0 || perRow > 3 ? perRow : 2);
        row.group.cell = {260, 0};
        row.group.stretches = true;
    }
    return row;
}

// A picture and the texts that speak of the same thing: resourceIcon, resourceAmount.
bool Pair(std::vector<WidgetField>& items, WidgetField& item, std::vector<Node>& chain) {
    if (item.kind != ItemKind::Picture && item.kind != ItemKind::Text) return false;
    const std::string subject = item.words.Subject();
    const std::string_view first = subject.empty() ? std::string_view() : item.words.First();
    if (first.empty()) return false;
    WidgetField* picture = nullptr;
    std::vector<WidgetField*> texts;
    for (WidgetField& other : items) {
        if (other.isPlaced || other.words.First() != first || IsOverlay(other)) continue;
        if (other.kind == ItemKind::Picture && !picture) picture = &other;
        else if (other.kind == ItemKind::Text) texts.push_back(&other);
    }
    if (!picture || texts.empty()) return false;
    std::vector<Node> children;
    picture->isPlaced = true;
    children.push_back(NodeOf(*picture));
    children[0].isSmall = !picture->words.EndsWith({"avatar", "portrait", "picture"});
    for (WidgetField* text : texts) {
        text->isPlaced = true;
        children.push_back(NodeOf(*text));
    }
    chain.push_back(Node::Row(std::string(first), std::move(children)));
    return true;
}

// "costPanel" is an object around everything that speaks of the cost.
bool Wrap(std::vector<WidgetField>& items, WidgetField& item, PanelShape shape, std::vector<Node>& chain) {
    if (item.kind != ItemKind::Object || item.words.Count() < 2 ||
        !item.words.EndsWith({"root", "panel", "parent", "group", "container", "holder", "object"})) {
        return false;
    }
    const std::string subject = item.words.Subject();
    std::vector<WidgetField*> inside;
    for (WidgetField& other : items) {
        const std::string theirs = other.words.Subject();
        if (&other != &item && !other.isPlaced && !subject.empty() && theirs.starts_with(subject))
            inside.push_back(&other);
    }
    if (inside.empty()) return false;
    std::vector<Node> children;
    for (WidgetField* one : inside) {
        one->isPlaced = true;
        children.push_back(NodeOf(*one));
        children.back().isSmall = one->kind == ItemKind::Picture;
    }
    const bool isRow = std::ranges::none_of(inside, [](WidgetField* one) { return IsLarge(*one); });
    Node node = isRow ? Node::Row(item.name, std::move(children)) : Node::Column(item.name, std::move(children));
    node.item = &item;
    chain.push_back(std::move(node));
    return true;
}

}  // namespace

Node Node::Column(std::string name, std::vector<Node> children) {
    return {.name = std::move(name), .children = std::move(children)};
}

Node Node::Row(std::string name, std::vector<Node> children) {
    Node node{.name = std::move(name), .children = std::move(children)};
    node.group.kind = LayoutKind::Row;
    node.group.align = {0.5f, 0.5f};
    node.group.stretches = false;
    return node;
}

Node NodeOf(WidgetField& item) {
    item.isPlaced = true;
    Node node{.item = &item, .name = item.name};
    if (item.kind != ItemKind::List) return node;
    for (WidgetField& member : item.members) {
        if (member.isPlaced) continue;
        node.children.push_back(NodeOf(member));
        node.children.back().isSmall = member.kind == ItemKind::Picture;
    }
    const WidgetField& sample = item.members[0];
    const bool isCard = sample.kind == ItemKind::Panel && sample.shape == PanelShape::Card;
    const bool isInRow = sample.kind == ItemKind::Picture || sample.kind == ItemKind::Text || IsButton(sample) ||
                         (sample.kind == ItemKind::Panel && sample.shape == PanelShape::Chip) || isCard;
    if (isInRow) {
        node.group.kind = LayoutKind::Row;
        node.group.align = {0.5f, 0.5f};
        node.group.stretches = node.group.fills = isCard || IsButton(sample);
        const size_t perRow = isCard ? 3 : IsButton(sample) ? 4 : 6;
        if (node.children.size() > perRow) {
            node.group.kind = LayoutKind::Grid;
            node.group.columns = static_cast<int>(perRow);
            node.group.cell = {isCard ? 290.0f : 150.0f, 0};
            node.group.stretches = true;
        }
    }
    return node;
}

std::vector<Node> Chain(std::vector<WidgetField>& items, PanelShape shape) {
    std::vector<Node> chain;
    for (size_t i = 0; i < items.size(); ++i) {
        WidgetField& item = items[i];
        if (!item.isPlaced && !IsOverlay(item)) Wrap(items, item, shape, chain);
    }
    std::vector<Node> wrapped = std::exchange(chain, {});
    // Those stand where their object is named.
    auto addWrapped = [&](const WidgetField* upTo) {
        while (!wrapped.empty() && wrapped.front().item <= upTo) {
            chain.push_back(std::move(wrapped.front()));
            wrapped.erase(wrapped.begin());
        }
    };
    for (size_t i = 0; i < items.size(); ++i) {
        WidgetField& item = items[i];
        addWrapped(&item);
        if (item.isPlaced || IsOverlay(item)) continue;
        if (shape != PanelShape::Card && Pair(items, item, chain)) continue;
        if (IsButton(item)) {
            const bool areArrows = IsArrow(item.words);
            chain.push_back(Gather(items, i, "buttons", 3, [&](const WidgetField& other) {
                return IsButton(other) && IsArrow(other.words) == areArrows;
            }));
        } else if (item.kind == ItemKind::Panel && item.shape == PanelShape::Chip) {
            chain.push_back(Gather(items, i, "chips", 3, [](const WidgetField& other) {
                return other.kind == ItemKind::Panel && other.shape == PanelShape::Chip;
            }));
        } else if (item.kind == ItemKind::Panel && item.shape == PanelShape::Card) {
            chain.push_back(Gather(items, i, "cards", 3, [](const WidgetField& other) {
                return other.kind == ItemKind::Panel && other.shape == PanelShape::Card;
            }));
        } else {
            chain.push_back(NodeOf(item));
        }
    }
    return chain;
}

namespace {

Arrangement ArrangeWindow(std::vector<WidgetField>& items, PanelShape shape) {
    Arrangement arrangement;
    arrangement.close = Take(items, IsClose);
    arrangement.help = Take(items, IsHelp);
    arrangement.title = Take(items, [](const WidgetField& item) {
        return item.kind == ItemKind::Text && item.words.Has({"title", "header", "caption"});
    });
    std::vector<WidgetField*> decisions;
    for (WidgetField& item : items) {
        const bool decides = IsMain(item.words) || IsRefusal(item.words);
        const bool isButton = IsButton(item) && decides && !IsArrow(item.words);
        const bool isFooter = item.words.Has({"footer"}) || (item.part && item.part->footer);
        if (!item.isPlaced && (isButton || isFooter)) decisions.push_back(&item);
    }
    arrangement.canRefuse = std::ranges::any_of(decisions, [](WidgetField* item) { return IsRefusal(item->words); });
    if (decisions.size() <= 4) {
        // The one that says yes stands on the right.
        std::ranges::stable_sort(decisions, {}, [](WidgetField* item) { return !IsRefusal(item->words); });
        for (WidgetField* item : decisions) arrangement.footer.push_back(NodeOf(*item));
    }
    arrangement.body = Chain(items, shape);
    return arrangement;
}

// The picture stands at the left, a single button at the right, and what is large below all that.
Arrangement ArrangePanel(std::vector<WidgetField>& items) {
    Arrangement arrangement;
    WidgetField* picture = Take(items, IsLargePicture);
    const auto buttons =
        std::ranges::count_if(items, [](const WidgetField& item) { return !item.isPlaced && IsButton(item); });
    const bool hasLarge =
        std::ranges::any_of(items, [](const WidgetField& item) { return !item.isPlaced && IsLarge(item); });
    WidgetField* button = buttons == 1 && !hasLarge && picture ? Take(items, IsButton) : nullptr;
    std::vector<Node> beside, below;
    for (Node& node : Chain(items, PanelShape::Panel)) {
        const WidgetField* item = node.item ? node.item : node.children[0].item;
        (item && (IsLarge(*item) || IsButton(*item)) ? below : beside).push_back(std::move(node));
    }
    if (picture && !beside.empty()) {
        std::vector<Node> row;
        row.push_back(NodeOf(*picture));
        row.push_back(Node::Column("texts", std::move(beside)));
        row[1].grow = 1;
        row[1].group.spacing = {8, 8};
        row[1].group.align = {0, 0.5f};
        if (button) row.push_back(NodeOf(*button));
        arrangement.body.push_back(Node::Row("top", std::move(row)));
    } else {
        if (picture) arrangement.body.push_back(NodeOf(*picture));
        std::ranges::move(beside, std::back_inserter(arrangement.body));
        if (button) arrangement.body.push_back(NodeOf(*button));
    }
    std::ranges::move(below, std::back_inserter(arrangement.body));
    return arrangement;
}

}  // namespace

Arrangement Arrange(std::vector<WidgetField>& items, PanelShape shape) {
    if (IsWindow(shape)) return ArrangeWindow(items, shape);
    if (shape == PanelShape::Panel) return ArrangePanel(items);
    Arrangement arrangement;
    if (shape != PanelShape::Card) {
        arrangement.body = Chain(items, shape);
        return arrangement;
    }
    WidgetField* picture = Take(items, IsLargePicture);
    std::vector<Node> rest = Chain(items, shape);
    if (picture) arrangement.body.push_back(NodeOf(*picture));
    std::ranges::move(rest, std::back_inserter(arrangement.body));
    return arrangement;
}

// ---- what names mean ----

std::string CaptionOf(const Words& words) { return "{ui." + words.Key() + "} " + words.Readable(); }

Sprite* PictogramOf(const Words& words) {
    if (words.EndsWith({"indicator"})) return nullptr;  // it says that something waits, whatever that is
    static Handle<Pictograms> pictograms;               // to look for them takes long, and each widget asks
    if (!pictograms) pictograms = Assets::Get().FindUnique<Pictograms>();
    if (!pictograms) return nullptr;
    for (const std::string& word : words) {
        if (const Handle<Sprite>* found = pictograms->words.Find(word)) return found->Get();
    }
    return nullptr;
}

std::string_view LookOfButton(const Words& words) {
    if (words.Has({"ads", "ad", "video"})) return "ButtonBlue";
    if (words.Has({"delete", "leave", "kick", "remove", "reject"})) return "ButtonRed";
    if (IsRefusal(words)) return "Button";
    return IsMain(words) ? "ButtonGreen" : "Button";
}

std::string_view LettersOf(const Words& words, PanelShape shape) {
    if (words.Has({"title", "header", "name", "caption"})) return IsWindow(shape) ? "HeadingText" : "PanelTitleText";
    if (words.Has({"amount",  "count",    "counter", "value",   "level",    "cost",  "price",
                   "percent", "points",   "score",   "number",  "timer",    "time",  "left",
                   "place",   "position", "total",   "current", "required", "power", "grade"})) {
        return "ValueText";
    }
    return words.Has({"version", "id", "small", "note"}) ? "SmallText" : "BodyText";
}

bool IsButton(const WidgetField& item) {
    return item.kind == ItemKind::Button || (item.kind == ItemKind::Panel && item.shape == PanelShape::Button);
}

bool IsOwnButton(const WidgetField& item, PanelShape shape) {
    return item.kind == ItemKind::Button && !IsWindow(shape) &&
           (item.name == "button" || (item.words.Count() == 2 && item.words.Has({"panel", "self", "click", "main"})));
}

bool IsOverlay(const WidgetField& item) {
    if (item.kind == ItemKind::Helper) return true;
    if (item.kind == ItemKind::Picture) {
        return IsBackground(item.words) || item.words.Has({"outline", "selected", "glow", "frame", "filler", "fill"});
    }
    const bool isBare = item.kind == ItemKind::Object || item.kind == ItemKind::Panel;
    return isBare && item.shape == PanelShape::Panel &&
           item.words.Has({"indicator", "attention", "new",     "badge",   "mark",      "checkmark", "lock",
                           "locked",    "selected",  "outline", "claimed", "completed", "effect",    "effects",
                           "particle",  "particles", "glow",    "vfx",     "highlight", "discount",  "dot",
                           "frame",     "content",   "window",  "arrow",   "anim",      "animation"}) &&
           (item.kind == ItemKind::Object || item.words.Has({"indicator", "badge", "mark"}));
}

}  // namespace dawn
