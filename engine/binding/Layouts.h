#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/Enums.h"
#include "engine/base/OrderedMap.h"
#include "engine/canvas/WidePlace.h"
#include "engine/content/Asset.h"
#include "engine/content/Json.h"
#include "engine/graphics/Sprite.h"
#include "engine/scene/Behaviour.h"

namespace dawn {

// What a panel is like as a whole. It follows from its class's name unless its layout says it.
#define PANEL_SHAPES(X)                                                                            \
    X(Screen, 0)  /* all of the canvas: a header, a body that scrolls, buttons at the bottom */    \
    X(Popup, 1)   /* the same in a window in the middle */                                         \
    X(Bubble, 2)  /* a small window, as large as its content */                                    \
    X(View, 3)    /* all of the canvas, with the game behind it */                                 \
    X(Panel, 4)   /* as wide as what it lies in: a picture, texts beside it, buttons */            \
    X(Card, 5)    /* one of many in a grid: a picture with texts below it */                       \
    X(Chip, 6)    /* a small picture with a number */                                              \
    X(Button, 7)  /* is tapped as a whole */                                                       \
    X(Bar, 8)     /* something that fills */                                                       \
    X(List, 9)    /* a column of panels */                                                         \
    X(Grid, 10)   /* cards in rows */                                                              \
    X(Tabs, 11)   /* a row of buttons of which one is chosen */                                    \
    X(Sheet, 12)  /* a window at the bottom: above it the game can be seen */
NAMED_ENUM(PanelShape, int32_t, PANEL_SHAPES)

// What a layout says of one widget. Everything that is left out stays as it comes.
struct LayoutPart {
    std::string text;  // "{settings.music}"
    Handle<Sprite> sprite;
    std::string look, letters;  // names of a Look and a LetterLook
    std::optional<Color> color;
    // A direction with 0 stays as it comes. With `at`, a negative width is so much less than that of what it lies in.
    std::optional<Vector2> size;
    std::optional<Vector2> at;            // over the others (a "...Background" under them), at this share of the parent
    std::optional<Vector2> by;            // moved from there by so much
    std::optional<float> grow;            // takes what room is left, in that share
    std::vector<Json> column, row, grid;  // the names of those inside; a list in a column is a row, and so on
    std::optional<Vector2> align;
    std::optional<float> spacing, padding;
    int count = 0, columns = 0;  // a list has at least so many members; a grid so many columns, or a list 1 to stay one
    float cell = 0;              // of a grid: the least width of its cells, of which as many stand side by side as fit
    std::vector<Json> with;      // more behaviours
    Json set;                    // fields of its class that are no widgets
    bool hidden = false;
    bool head = false, footer = false;  // of a window: stays above or below what scrolls
    std::optional<WideSpot> wide;       // where it is when the window is wider than high

    void Describe(Fields& fields);
};

// How a class of screen or panel looks, in content/layouts under the class's name:
//
//     Layout: {
//         SettingsScreen: {
//             shape: "Popup",
//             column: [["playerAvatar", "playerName"], "musicToggle", "soundsToggle"],
//             parts: { versionText: { letters: "Small" } },
//         },
//     }
//
// A part that is no field of the class is there for its look only. One member of a list is "stars[0]". One named
// AnyScreen, AnyPopup and so on counts for all of that shape.
class Layout : public Asset {
public:
    Handle<Layout> like;  // the layout of another class, which counts for all that isn't said here
    std::optional<PanelShape> shape;
    LayoutPart whole;
    OrderedMap<std::string, LayoutPart> parts;
    bool isChecked = false;  // whether parts that the class doesn't have were reported

    void Describe(Fields& fields) override;
};

// What stands for a word in names until the game shows its own picture: { gems: "💎" }.
class Pictograms : public Asset {
public:
    OrderedMap<std::string, Handle<Sprite>> words;

    void Describe(Fields& fields) override;
};

}  // namespace dawn
