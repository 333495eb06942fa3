#include "engine/binding/PanelFrame.h"

#include <algorithm>
#include <utility>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Look.h"
#include "engine/canvas/Widgets.h"
#include "engine/scene/RectTransform.h"

namespace dawn {

namespace {

constexpr float ScreenWidth = 1080, WindowWidth = 1036, TallestWindow = 1930, TallestSheet = 1330;
// The wood around the canvas, and what of it can be seen below the sign.
constexpr float WideFrame = 28, NarrowFrame = 14, BelowSign = 52;
// Of a column in a wide window, and as many of them as one can read.
constexpr float PageWidth = 860, WidestScreen = 3 * ScreenWidth;
constexpr float SignHeight = 132, RoundSize = 108, MainHeight = 136;

// They stand on the wood when they come before all else.
std::optional<Node> TakeTabs(Arrangement& arrangement) {
    if (arrangement.body.empty()) return {};
    const WidgetField* first = arrangement.body[0].item;
    if (!first || first->kind != ItemKind::Panel || first->shape != PanelShape::Tabs || !first->words.Has({"tabs"}))
        return {};
    Node tabs = std::move(arrangement.body[0]);
    arrangement.body.erase(arrangement.body.begin());
    return tabs;
}

void MakeRound(const std::shared_ptr<Button>& made, const std::string& name, SceneObject& parent, Vector2 anchor,
               Vector2 by, const char* text, std::string_view look) {
    SceneObject& object = Widgets::AddButton(made, name, parent, look).Owner();
    object.Get<LayoutGroup>()->SetPadding(0);
    Widgets::Float(object, anchor, by, {RoundSize, RoundSize});
    made->label->SetText(text);
    Widgets::SetLetters(*made->label, "CloseText");
}

// Keeps a row as wide as on a phone, however wide the window becomes.
void KeepNarrow(SceneObject& row) {
    LayoutElement& element = row.GetOrAdd<LayoutElement>();
    element.preferred.x = ScreenWidth - 2 * NarrowFrame;
    element.least.x = 0;
    element.flexible.x = 0;
}

}  // namespace

PanelFrame::PanelFrame(BoundPanel& panel, WidgetMaker& maker)
    : panel(panel), maker(maker), floating(panel.layout.Floating()) {}

SceneObject& PanelFrame::Make(Arrangement& arrangement) {
    switch (panel.shape) {
        case PanelShape::Screen: return MakeScreen(arrangement);
        case PanelShape::Popup: return MakePopup(arrangement);
        case PanelShape::Sheet: return MakeSheet(arrangement);
        case PanelShape::View:
            panel.root.MakeRect().Stretch();
            MakeFloating(panel.root);
            return panel.root;
        case PanelShape::Bubble: return MakeBubble();
        case PanelShape::Card: return MakeCard();
        case PanelShape::Chip: {
            const bool isBare = panel.depth > 1 || IsOnPaper();
            return Group(LayoutKind::Row, isBare ? "" : "Chip", isBare ? 0 : 10);
        }
        case PanelShape::Bar: return panel.root;
        case PanelShape::Button: return MakeButton();
        case PanelShape::List: {
            SceneObject& list = Group(LayoutKind::Column, "", 0);
            // Code fills it: with more columns in a wide window, unless its layout says that it has one.
            if (arrangement.body.empty() && panel.layout.Whole().columns != 1)
                list.Get<LayoutGroup>()->page = PageWidth;
            return list;
        }
        case PanelShape::Grid: return MakeGrid();
        case PanelShape::Tabs: {
            SceneObject& tabs = Group(LayoutKind::Row, "", 0);
            tabs.Get<LayoutGroup>()->fills = true;
            return tabs;
        }
        case PanelShape::Panel: break;
    }
    return MakePanel(arrangement);
}

// ---- windows ----

// A column in the middle; what would have to scroll has more where there is room.
SceneObject& PanelFrame::MakeScreen(Arrangement& arrangement) {
    panel.root.MakeRect().Stretch();
    LayoutGroup& middle = panel.root.GetOrAdd<LayoutGroup>();
    middle.kind = LayoutKind::Row;
    middle.top = SignHeight / 2 + 20;
    middle.align = {0.5f, 0.5f};
    middle.stretches = panel.layout.Grows();
    MakeScenery();
    SceneObject& window = Widgets::Box("window", panel.root, "Wood");
    LayoutElement& element = window.Add<LayoutElement>();
    element.preferred = {ScreenWidth, -1};
    element.widest = WidestScreen;
    return MakeWindow(window, arrangement, NarrowFrame);
}

SceneObject& PanelFrame::MakePopup(Arrangement& arrangement) {
    panel.root.MakeRect().Stretch();
    MakeScenery();
    SceneObject& window = Widgets::Box("window", panel.root, "Wood");
    Widgets::Float(window, {0.5f, 0.5f}, {0, -20}, {WindowWidth, 600});
    window.Add<SizeFitter>([](SizeFitter& fitter) {
        fitter.most = {0, TallestWindow};
        fitter.widest = WidestScreen;
    });
    return MakeWindow(window, arrangement, WideFrame);
}

SceneObject& PanelFrame::MakeSheet(Arrangement& arrangement) {
    panel.root.MakeRect().Stretch();
    Widgets::SetLook(panel.root, "None");
    // Beside it the world can still be tapped; above it there is too little left.
    Screen::Get().FollowShape(panel.root.UntilDestroyed(), [ground = Handle(panel.root.Get<Image>())](bool isWide) {
        if (ground) ground->takesTaps = !isWide;
    });
    SceneObject& veil = SceneObject::Create("veil", &panel.root);
    Widgets::SetLook(veil, "Veil");
    veil.Get<Image>()->takesTaps = false;
    veil.Rect()->Stretch();
    veil.Add(std::make_shared<WidePlace>(panel.root, WideSpot{.hidden = true}));
    SceneObject& window = Widgets::Box("window", panel.root, "Wood");
    Widgets::Float(window, {0.5f, 0}, {0, -24}, {ScreenWidth, 600}).pivot = {0.5f, 0};
    window.Add<SizeFitter>([](SizeFitter& fitter) {
        fitter.most = {0, TallestSheet};
        fitter.share = 0.69f;
    });
    // Beside what it is about, where there is room.
    window.Add(std::make_shared<WidePlace>(panel.root, WideSpot{.at = Vector2{1, 0.5f}, .by = Vector2{-24, -16}}));
    window.Add<BesideGame>();
    return MakeWindow(window, arrangement, NarrowFrame);
}

// The city out of focus, below a string of bulbs; or what the layout wants behind the window.
void PanelFrame::MakeScenery() {
    const std::string_view behind = panel.layout.LookOfWhole("City");
    Widgets::SetLook(panel.root, behind);
    SceneObject& bulbs = SceneObject::Create("bulbs", &panel.root);
    Widgets::SetLook(bulbs, "BulbString");
    bulbs.Get<Image>()->takesTaps = false;
    RectTransform& rect = Widgets::Float(bulbs, {0, 1}, {}, {0, 230});
    rect.anchorMax = {1, 1};
    rect.pivot = {0.5f, 1};
    bulbs.SetActive(behind == "City");
}

// Wood with a sign at its upper edge; on it, tabs and the canvas with a body that scrolls and buttons at the bottom.
SceneObject& PanelFrame::MakeWindow(SceneObject& window, Arrangement& arrangement, float frame) {
    const bool hasSign = panel.shape != PanelShape::Sheet;
    LayoutGroup& wood = *window.Get<LayoutGroup>();
    wood.SetPadding(frame);
    wood.spacing = {};
    if (hasSign) wood.top = BelowSign;
    if (!hasSign) wood.bottom = frame + 24;  // it goes on below the screen's edge
    if (std::optional<Node> tabs = TakeTabs(arrangement)) {
        wood.top = SignHeight / 2 + 22;
        SceneObject& strip = Widgets::Row("strip", window);
        strip.Get<LayoutGroup>()->left = strip.Get<LayoutGroup>()->right = 16;
        strip.Get<LayoutGroup>()->fills = true;
        KeepNarrow(strip);
        maker.Make(*tabs, strip).GetOrAdd<LayoutElement>().flexible.x = 1;
    }
    SceneObject& canvas = Widgets::Box("canvas", window, "Canvas");
    canvas.Add<LayoutElement>().flexible = {1, 1};
    LayoutGroup& group = *canvas.Get<LayoutGroup>();
    group.SetPadding(4);  // what scrolls stays inside its seam
    group.spacing = {};
    if (wood.top == BelowSign) group.top = SignHeight / 2 - BelowSign + 16;
    MakeFloating(canvas, true);

    if (!arrangement.head.empty()) {
        SceneObject& head = Widgets::Box("head", canvas);
        head.Get<LayoutGroup>()->SetPadding(22);
        head.Get<LayoutGroup>()->bottom = 10;
        for (Node& node : arrangement.head) maker.Make(node, head);
    }
    ScrollView& scroll = Widgets::Scroll("body", canvas, TakeScroll());
    scroll.Owner().GetOrAdd<LayoutElement>().flexible = {1, 1};
    SceneObject& content = *scroll.content;
    content.Get<LayoutGroup>()->SetPadding(22);
    content.Get<LayoutGroup>()->spacing = {24, 24};
    content.Get<LayoutGroup>()->page = PageWidth;
    content.Get<LayoutGroup>()->folds = true;

    if (!arrangement.footer.empty()) MakeFooter(arrangement.footer, canvas);
    if (hasSign) MakeHeader(window, arrangement);
    else if (arrangement.close) Round(*arrangement.close, window, {1, 1}, {-70, 0}, "×");
    else MakeClose(window, {1, 1}, {-70, 0});
    MakeFloating(window);
    return content;
}

void PanelFrame::MakeHeader(SceneObject& window, Arrangement& arrangement) {
    SceneObject& header = Widgets::Row("header", window);
    RectTransform& rect = Widgets::Float(header, {0, 1}, {}, {0, SignHeight});
    rect.anchorMax = {1, 1};
    header.Get<LayoutGroup>()->left = header.Get<LayoutGroup>()->right = 150;
    SceneObject& sign = Widgets::Row("sign", header, "Sign");
    sign.Get<LayoutGroup>()->left = sign.Get<LayoutGroup>()->right = 68;
    sign.GetOrAdd<LayoutElement>().least = {500, SignHeight};
    if (arrangement.title) {
        maker.Make(*arrangement.title, sign, "TitleText").Get<Label>()->wraps = false;
    } else {
        Label& title = Widgets::Text("title", sign, "TitleText");
        const Words name(ClassNameOf(panel.owner));
        title.SetKey("{title." + name.Key() + "} " + name.Readable());
        title.wraps = false;
    }
    if (arrangement.help) Round(*arrangement.help, header, {0, 0.5f}, {72, 0}, "i", "Arrow");
    if (arrangement.close) {
        Round(*arrangement.close, header, {1, 0.5f}, {-72, 0}, "×");
    } else if (panel.shape == PanelShape::Screen || !arrangement.canRefuse) {
        MakeClose(header, {1, 0.5f}, {-72, 0});
    }
}

// The main button is the largest, and the others stand beside it.
void PanelFrame::MakeFooter(std::vector<Node>& buttons, SceneObject& canvas) {
    SceneObject& footer = Widgets::Row("footer", canvas);
    KeepNarrow(footer);
    LayoutGroup& row = *footer.Get<LayoutGroup>();
    row.left = row.right = 22;
    row.top = 10;
    row.bottom = 30;
    row.spacing = {24, 28};
    row.fills = row.stretches = true;
    if (buttons.size() > 2) {
        row.kind = LayoutKind::Grid;
        row.columns = 2;
        row.cell = {400, 0};
    }
    for (Node& node : buttons) {
        const bool hasLook = node.item && node.item->part && !node.item->part->look.empty();
        const bool isMain =
            node.item && (hasLook ? node.item->part->look : LookOfButton(node.item->words)) == "ButtonGreen";
        SceneObject& made = maker.Make(node, footer);
        LayoutElement& element = made.GetOrAdd<LayoutElement>();
        element.least.y = std::max(element.least.y, MainHeight);
        if (isMain && element.flexible.x < 0) element.flexible.x = 1.7f;
        Button* button = made.Get<Button>();
        if (isMain && button && button->label) button->label->size = std::max(button->label->size, 54.0f);
    }
}

// Screens that have no field for it can be closed too.
void PanelFrame::MakeClose(SceneObject& parent, Vector2 anchor, Vector2 by) {
    const LayoutPart* part = panel.layout.Part("close");
    if (part && part->hidden) return;
    auto made = std::make_shared<Button>();
    MakeRound(made, "close", parent, anchor, by, "×", "Close");
    if (part) panel.layout.Apply(*part, made->Owner(), made.get());
}

void PanelFrame::Round(WidgetField& item, SceneObject& parent, Vector2 anchor, Vector2 by, const char* text,
                       std::string_view look) {
    if (item.kind != ItemKind::Button) {
        SceneObject& object = maker.Make(item, parent);
        Widgets::SetLook(object, look);
        Widgets::Float(object, anchor, by, {RoundSize, RoundSize});
        return;
    }
    MakeRound(As<Button>(item.made), item.name, parent, anchor, by, text, look);
    maker.Finish(item, item.made->Owner());
}

// A window scrolls as a whole: a field for something that scrolls gets its body.
std::shared_ptr<ScrollView> PanelFrame::TakeScroll() {
    for (WidgetField& item : panel.items) {
        if (item.kind != ItemKind::Scroll || (item.isPlaced && !item.part)) continue;
        item.isPlaced = true;
        auto made = As<ScrollView>(item.made);
        if (made->HasOwner()) continue;
        item.type->setLink(item.value, made.get());
        return made;
    }
    return std::make_shared<ScrollView>();
}

// ---- parts of windows ----

SceneObject& PanelFrame::MakeBubble() {
    SceneObject& box = Group(LayoutKind::Column, "Bubble", 28);
    box.Add<SizeFitter>([](SizeFitter& fitter) {
        fitter.width = true;
        fitter.most = {760, 0};
    });
    return box;
}

SceneObject& PanelFrame::MakeCard() {
    SceneObject& card = Group(LayoutKind::Column, IsOnPaper() ? "" : "Card", 14);
    card.GetOrAdd<LayoutElement>().least = {200, 0};
    card.Get<LayoutGroup>()->spacing = {8, 8};
    return card;
}

SceneObject& PanelFrame::MakeButton() {
    const Words words = panel.outer ? panel.outer->words : Words(ClassNameOf(panel.owner));
    const bool isView = words.Has({"view"});
    if (!panel.root.Get<Image>()) {
        Widgets::SetLook(panel.root, panel.ownButton && isView ? "Tile" : LookOfButton(words));
    }
    SceneObject& face = Group(isView ? LayoutKind::Column : LayoutKind::Row, "", 12);
    face.Get<LayoutGroup>()->left = face.Get<LayoutGroup>()->right = 24;
    face.GetOrAdd<LayoutElement>().least = {150, 104};
    const bool hasText =
        std::ranges::any_of(panel.items, [](const WidgetField& item) { return item.kind == ItemKind::Text; });
    // One without any words is called by its name, unless designers say what is on it.
    const LayoutPart& whole = panel.layout.Whole();
    if (!hasText && whole.column.empty() && whole.row.empty()) {
        Label& label = Widgets::Text("label", face, "ButtonText");
        label.wraps = false;
        label.SetKey(CaptionOf(words));
        if (panel.ownButton) panel.ownButton->label = &label;
    }
    return face;
}

SceneObject& PanelFrame::MakeGrid() {
    SceneObject& grid = Group(LayoutKind::Grid, "", 0);
    LayoutGroup& group = *grid.Get<LayoutGroup>();
    group.cell = {290, 0};
    if (const int columns = panel.layout.Whole().columns; columns > 0) {
        group.columns = columns;
        group.stretches = true;
    }
    return grid;
}

// One with a single widget needs nothing around it.
SceneObject& PanelFrame::MakePanel(const Arrangement& arrangement) {
    const std::vector<Node>& body = arrangement.body;
    if (body.empty() || (body.size() == 1 && !body[0].IsGroup())) return Group(LayoutKind::Column, "", 0);
    const bool isInList = panel.depth == 1 && !panel.outer;
    return Group(LayoutKind::Column, IsOnPaper() ? "Inner" : isInList ? "Note" : "Box", 22);
}

void MakeBar(BoundPanel& panel, const WidgetMaker& maker) {
    SceneObject& object = panel.root;
    object.MakeRect();
    Widgets::SetLook(object, "Bar");
    LayoutElement& element = object.GetOrAdd<LayoutElement>();
    element.preferred = {300, 40};
    element.least.x = 120;
    element.flexible = {1, 0};
    for (WidgetField& item : panel.items) {
        if (item.isPlaced || (item.kind != ItemKind::Object && item.kind != ItemKind::Picture)) continue;
        item.isPlaced = true;
        SceneObject& filled = SceneObject::Create(item.name, &object);
        Image& image = Widgets::AsImage(filled, As<Image>(item.made));
        image.takesTaps = false;
        if (!item.part || !item.part->sprite) Widgets::SetLook(filled, "BarFill");
        filled.Add<LayoutElement>().ignored = true;
        filled.Rect()->Stretch(5);
        if (item.kind == ItemKind::Picture) image.way = FillWay::Right;
        return maker.Finish(item, filled);
    }
}

// ---- what all of them share ----

// Paper lies on canvas, and not on other paper.
bool PanelFrame::IsOnPaper() const {
    for (const SceneObject* above = panel.root.Parent(); above; above = above->Parent()) {
        const Image* image = above->Get<Image>();
        if (!image || !image->look || image->look->bottom.a < 0.5f) continue;
        const Look& look = *image->look;
        return !look.Has(LookDetails::Planks) && !look.Has(LookDetails::Nails) && !look.Has(LookDetails::City);
    }
    return false;
}

SceneObject& PanelFrame::Group(LayoutKind kind, std::string_view look, float padding) {
    SceneObject& object = panel.root;
    object.MakeRect();
    // What designers say of it counts at once, for what lies on it.
    if (!look.empty()) look = panel.layout.LookOfWhole(look);
    if (!look.empty() && !object.Get<Graphic>()) Widgets::SetLook(object, look);
    LayoutGroup& group = object.GetOrAdd<LayoutGroup>();
    group.kind = kind;
    group.SetPadding(padding);
    if (kind == LayoutKind::Row) {
        group.align = {0.5f, 0.5f};
        group.stretches = false;
    }
    under = &object;
    MakeFloating(object, true);
    return object;
}

void PanelFrame::MakeFloating() {
    if (under) MakeFloating(*under);
}

// Before all others come those that lie under them.
void PanelFrame::MakeFloating(SceneObject& parent, bool onlyBackgrounds) {
    std::vector<Node> later;
    for (Node& node : std::exchange(floating, {})) {
        const Words words(node.item ? node.item->name : node.name);
        if (onlyBackgrounds && !words.Has({"background"})) later.push_back(std::move(node));
        else maker.Make(node, parent);
    }
    floating = std::move(later);
}

}  // namespace dawn
