#include "player/paint/Pictures.h"

#include <SDL2/SDL_ttf.h>

#include <algorithm>
#include <cmath>

#include "engine/base/Log.h"
#include "engine/base/Spent.h"
#include "engine/content/Assets.h"
#include "engine/graphics/Font.h"
#include "engine/graphics/Sprite.h"
#include "engine/models/PropPicture.h"
#include "engine/models/Things.h"
#include "engine/models/figures/FigureLook.h"
#include "engine/text/Text.h"
#include "player/paint/FigurePictures.h"
#include "player/paint/Surfaces.h"

namespace dawn {

namespace {

// From MostBytes on, NextFrame clears up in each frame. A single picture from Large on is
// forgotten after the pause even when there is room enough.
constexpr size_t MostBytes = 32u << 20, Large = 8u << 20;  // such as what covers the window while the game loads
constexpr int64_t Pause = 120;                             // pictures: what isn't shown for so long is forgotten
constexpr std::chrono::milliseconds TimeToPrepare{5};      // in a frame whose picture may be put off
constexpr int EmojiSize = 109;                             // the only one that the font has; others are made from it

// The surface's pixels, whose colours are already multiplied where it is an emoji.
Bitmap FromSurface(SDL_Surface* surface, bool isMultiplied) {
    // A text that can't be rendered becomes one pixel, so callers need not ask. Otherwise the
    // surface is freed here and must not be used afterwards.
    if (!surface) return Bitmap(1, 1);
    Bitmap picture(surface->w, surface->h);
    for (int y = 0; y < surface->h; ++y) {
        // Rows are found by the pitch, as a surface may have spare bytes at the end of each.
        const auto* row =
            reinterpret_cast<const uint32_t*>(static_cast<const uint8_t*>(surface->pixels) + y * surface->pitch);
        for (int x = 0; x < surface->w; ++x) {
            const uint32_t a = row[x] >> 24;
            // Letters become white with multiplied colours: an alpha of 0x80 gives 0x80808080.
            picture.Row(y)[x] = isMultiplied ? row[x] : a * 0x01010101u;
        }
    }
    SDL_FreeSurface(surface);
    return picture;
}

// The part that is not clear.
Bitmap Trimmed(const Bitmap& picture) {
    int left = picture.width, top = picture.height, right = 0, bottom = 0;
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            // An alpha below 8 of 255 counts as clear, so a faint haze doesn't widen the picture.
            if (picture.Row(y)[x] >> 24 < 8) continue;
            left = std::min(left, x);
            right = std::max(right, x + 1);
            top = std::min(top, y);
            bottom = std::max(bottom, y + 1);
        }
    }
    // Nothing was found, so left is still the width and right still 0. One pixel is given, since
    // later steps divide by the size.
    if (left >= right) return Bitmap(1, 1);
    Bitmap result(right - left, bottom - top);
    for (int y = 0; y < result.height; ++y) {
        std::copy_n(picture.Row(y + top) + left, result.width, result.Row(y));
    }
    return result;
}

// A picture larger than the target begins outside it: 14 pixels in 10 start at -2.
void DrawInMiddle(Bitmap& target, const Bitmap& picture) {
    Brush(target).Draw(picture, (target.width - picture.width) / 2, (target.height - picture.height) / 2);
}

// Keeps the proportions, and enlarges too: 200 by 100 in 50 by 50 has the scales 0.25 and 0.5,
// takes the smaller and becomes 50 by 25. The picture must not be empty, as its size divides.
Bitmap ResizedToFit(const Bitmap& picture, float width, float height) {
    const float scale =
        std::min(width / static_cast<float>(picture.width), height / static_cast<float>(picture.height));
    return picture.Resized(RoundToInt(static_cast<float>(picture.width) * scale),
                           RoundToInt(static_cast<float>(picture.height) * scale));
}

}  // namespace

void Pictures::NextFrame(bool sharp, bool canBePutOff) {
    isSharp = sharp;
    // A sharp frame must be whole, so it is never put off, whatever the caller allows.
    mayBePutOff = canBePutOff && !isSharp;
    isPutOff = isIncomplete = false;
    end = Clock::now() + TimeToPrepare;
    ++frame;
    const bool isTooMuch = bytes >= MostBytes;
    if (!isTooMuch && frame % Pause != 0) return;
    const Spent here("forgetting pictures");
    // What came too late to be shown is kept as if it had been.
    for (auto one = awaited.begin(); one != awaited.end();) {
        // Gives nothing while a worker is still at it; such a one stays in the list. An empty
        // result is dropped without being kept, so the next request begins anew.
        std::optional<Bitmap> made = one->second.Take();
        if (made && !made->IsEmpty()) Kept(PictureKey::Of(one->first), [&] { return std::move(*made); });
        one = made ? awaited.erase(one) : std::next(one);
    }
    for (auto entry = all.begin(); entry != all.end();) {
        // When there is too much, all that has not been shown for the pause goes, otherwise only
        // the large ones. What was shown since then stays in both cases, so the bytes may remain
        // above the limit and the next frame looks again.
        const bool isKept = !isTooMuch && entry->second.picture.Bytes() < Large;
        if (isKept || frame - entry->second.lastUse < Pause) {
            ++entry;
            continue;
        }
        // The sum has to follow each removal, or the limit would be reached too early from then
        // on.
        bytes -= entry->second.picture.Bytes();
        entry = all.erase(entry);
    }
}

// Has a size but no pixels yet: enough to lay things out before it is drawn.
Bitmap Pictures::OfSize(int width, int height) {
    Bitmap picture;
    picture.width = width;
    picture.height = height;
    return picture;
}

// Each plan writes to the place that it was given, so none of these pictures may be removed or
// moved between planning and this.
void Pictures::Finish() {
    const Spent here("surfaces and letters");
    Share(planned.size(), [this](size_t i) { *planned[i].picture = planned[i].draw(); });
    planned.clear();
}

// Draws as many of the planned pictures as the frame has time for and leaves the others planned
// for the next call. If the frame may not be put off at all, it is the same as Finish.
void Pictures::FinishInTime() {
    if (!mayBePutOff && !mayTakeTwo) return Finish();
    if (planned.empty()) return;
    const Spent here("surfaces and letters");
    GiveAtLeast(std::chrono::milliseconds(1));
    const auto left = std::chrono::duration_cast<std::chrono::microseconds>(end - Clock::now());
    // Taking the function out marks the plan as done. Those that no worker got to still have
    // theirs, and by that the next line tells them apart.
    ShareFor(left, planned.size(), [this](size_t i) { *planned[i].picture = std::exchange(planned[i].draw, {})(); });
    std::erase_if(planned, [](const Planned& one) { return !one.draw; });
    // Being late counts as well, even if all was drawn. What an earlier step has set stays set.
    isPutOff |= !planned.empty() || IsLate();
}

// Stands for a picture that isn't there yet. Callers know it by its address, not its size, as one
// that has failed is also a single pixel.
const Bitmap& Pictures::None() {
    static const Bitmap none(1, 1);
    return none;
}

// The plan is called here, on the asking thread, and gives a function that has all it needs; only
// that one runs on a worker. The first request begins the work and gets None, and so do later ones
// until the result can be taken. The function is told whether somebody waits for it.
template <class Plan>
const Bitmap& Pictures::Awaited(const PictureKey& key, int height, Plan plan, const std::string& file) {
    // What is there is handed out by Kept, which then has no need of the empty bitmap.
    if (Has(key)) return Kept(key, [] { return Bitmap(); });
    std::optional<Bitmap> made;
    if (isSharp) {
        made = plan()(true);
    } else {
        Coming<Bitmap>& coming = awaited[key.value];
        if (coming) made = coming.Take();
        else coming.Begin([draw = plan()] { return draw(false); }, {Need::Window, static_cast<float>(height)});
    }
    if (!made) return None();
    // A sharp frame has drawn it itself, so what a worker may have begun for the same key is
    // dropped too.
    awaited.erase(key.value);
    if (made->IsEmpty()) {
        LogWarning("the picture " + file + " can't be read");
        // A pixel is kept in place of what failed, so it is not tried and logged again in each
        // frame.
        made = Bitmap(1, 1);
    }
    return Kept(key, [&] { return std::move(*made); });
}

// Kept in two steps: once in the size of EmojiSize, from which each other height is made. A height
// of 0 asks for that first one.
const Bitmap& Pictures::Emoji(const std::string& glyph, int height) {
    const PictureKey original('e', glyph);
    // The game's own sign for it, or what stands in the world for it.
    const PropPicture* drawn = Has(original) ? nullptr : Assets::Get().Find<PropPicture>(glyph);
    // Once the first one is kept, this is false even for a modelled sign. That does no harm: the
    // other branch finds the same key and renders nothing.
    const bool isModelled = drawn || (!Has(original) && IsThing(glyph));
    const Bitmap& whole =
        isModelled
            ? Awaited(original, EmojiSize,
                      [&] {
                          return [build = drawn ? drawn->Plan() : [glyph] {
                              return BuildThing(glyph, 2);
                          }](bool isAwaited) { return Trimmed(DrawThing(build(), EmojiSize, EmojiSize, isAwaited)); };
                      })
            : Kept(original, [&] {
                  auto* font = static_cast<TTF_Font*>(Font::Emoji().InSize(EmojiSize));
                  if (!font) return Bitmap(1, 1);
                  return Trimmed(FromSurface(TTF_RenderUTF8_Blended(font, glyph.c_str(), {255, 255, 255, 255}), true));
              });
    if (height <= 0 || height == whole.height || &whole == &None()) return whole;
    return Kept(PictureKey('E', glyph, height), [&] {
        // The width follows the height: 100 by 80 at a height of 40 becomes 50 wide.
        return whole.Resized(RoundToInt(static_cast<float>(whole.width * height) / static_cast<float>(whole.height)),
                             height);
    });
}

namespace {

// The shape that a sprite's picture or letters lie on, and how much of it they fill.
struct Backing {
    Backing(const Sprite& sprite, int width, int height)
        : width(std::max(width, 1)), height(std::max(height, 1)), shape(sprite.shape) {
        // Without a shape nothing is drawn behind, and room stays 1, so the picture may fill the
        // whole size.
        if (shape == SpriteShape::None) return;
        const auto size = static_cast<float>(std::min(width, height));
        const bool isRound = shape == SpriteShape::Circle;
        const Color c = sprite.color;
        style.top = Lerp(c, Color::White().WithAlpha(c.a), 0.18f);
        style.bottom = {c.r * 0.8f, c.g * 0.8f, c.b * 0.8f, c.a};
        style.border = {c.r * 0.5f, c.g * 0.5f, c.b * 0.5f, c.a};
        style.borderWidth = sprite.glyph.empty() ? 0 : size * 0.05f;
        style.radius = isRound ? size / 2 : size * 0.18f;
        // What is square must fit between the round edges: in a circle of 100 it gets 66 by 66,
        // whose diagonal of about 93 is still inside.
        room = isRound ? 0.66f : 0.74f;
    }
    Bitmap Draw() const {
        Bitmap result(width, height);
        if (shape == SpriteShape::None) return result;
        const Bitmap surface = DrawSurface(style, width, height);
        // The surface may have fewer columns than the backing is wide, so the difference is passed
        // on to fill the width.
        Brush(result).Draw(surface, 0, 0, Color::White(), width - surface.width);
        return result;
    }
    float Wide() const { return static_cast<float>(width) * room; }
    float Tall() const { return static_cast<float>(height) * room; }

    int width, height;
    SpriteShape shape;
    SurfaceStyle style;
    float room = 1;
};

// How pictures are made that take long. Each has all that it needs with it.
auto PlanOfFile(const std::string& name, int width, int height) {
    const auto& folders = Assets::Get().Folders();
    // The file is looked for in the first of the folders, which is read now and not on the worker.
    return [file = (folders.empty() ? "" : folders.front() + "/pictures/") + name, width, height](bool) {
        const Bitmap whole = LoadPicture(file);
        // Given back empty, so that Awaited logs it; the resizing below would also divide by zero.
        if (whole.IsEmpty()) return whole;
        Bitmap fitting = ResizedToFit(whole, static_cast<float>(width), static_cast<float>(height));
        if (fitting.width == width && fitting.height == height) return fitting;
        // Other proportions than asked for leave clear edges, equal on both sides.
        Bitmap result(std::max(width, 1), std::max(height, 1));
        DrawInMiddle(result, fitting);
        return result;
    };
}

// The figure stands at the beginning of its "Idle" motion, or has no motion at all if it has none
// to look in.
auto PlanOfFace(const FigureLook& figure, const Backing& backing) {
    const Moment still{figure.Moves() ? figure.Moves()->Find("Idle") : nullptr, 0};
    return [backing, portrait = Portrait(figure, still, backing.width, backing.height)](bool isAwaited) {
        Bitmap face = portrait.Draw(isAwaited);
        if (backing.shape == SpriteShape::None) return face;
        Bitmap result = backing.Draw();
        for (size_t i = 0; i < face.pixels.size(); ++i) {
            // Where the backing is less than half opaque, the face is cut off, so it doesn't stick
            // out of a circle. Both are compared pixel by pixel, which is why the portrait has
            // exactly the backing's size.
            if (result.pixels[i] >> 24 < 128) face.pixels[i] = 0;
        }
        Brush(result).Draw(face, 0, 0);
        return result;
    };
}

auto PlanOfThing(const PropPicture& prop, const Backing& backing) {
    // Takes only what the prop's plan gives, not the prop itself, as the work may run later.
    return [backing, build = prop.Plan()](bool isAwaited) {
        Bitmap result = backing.Draw();
        DrawInMiddle(result, DrawThing(build(), RoundToInt(backing.Wide()), RoundToInt(backing.Tall()), isAwaited));
        return result;
    };
}

}  // namespace

// What is shown until the sprite is drawn in this size: the last finished picture of it,
// stretched, else its bare shape, else None. It has a key of its own, so it never passes for the
// finished one.
const Bitmap& Pictures::InItsPlace(const Sprite& sprite, int width, int height) {
    const PictureKey key('v', sprite.LookId(), width, height);
    if (Has(key)) return Kept(key, [] { return Bitmap(); });
    const auto last = lastSizes.find(sprite.LookId());
    // Both have to be looked up: the size may be remembered while its picture has been forgotten.
    const auto seen = last == lastSizes.end() ? all.end() : all.find(last->second);
    if (seen == all.end() && sprite.shape == SpriteShape::None) return None();
    // What is kept may move to make room.
    const Bitmap other = seen == all.end() ? Bitmap() : seen->second.picture;
    return Kept(key, [&] {
        return other.IsEmpty() ? Backing(sprite, width, height).Draw()
                               : other.Resized(std::max(width, 1), std::max(height, 1));
    });
}

// Files, figures and props take long and are awaited. Shapes and letters are drawn at once, unless
// their emoji is itself still awaited.
const Bitmap& Pictures::SpriteIn(const Sprite& sprite, int width, int height) {
    const PictureKey key('s', sprite.LookId(), width, height);
    const Backing backing(sprite, width, height);
    const auto awaited = [&](auto plan) -> const Bitmap& {
        const Bitmap& picture = Awaited(key, height, plan, sprite.file);
        if (&picture == &None()) return InItsPlace(sprite, width, height);
        lastSizes[sprite.LookId()] = key.value;
        return picture;
    };
    if (!sprite.file.empty()) return awaited([&] { return PlanOfFile(sprite.file, width, height); });
    if (auto* figure = As<const FigureLook>(&sprite)) return awaited([&] { return PlanOfFace(*figure, backing); });
    if (auto* prop = As<const PropPicture>(&sprite)) return awaited([&] { return PlanOfThing(*prop, backing); });
    if (Has(key)) return Kept(key, [] { return Bitmap(); });
    bool isPicture = false;
    const size_t end = sprite.glyph.empty() ? 0 : EndOfGlyph(sprite.glyph, 0, isPicture);
    const Bitmap& emoji = isPicture ? Emoji(sprite.glyph, 0) : None();
    // Nothing is kept yet, so that the next frame asks again.
    if (isPicture && &emoji == &None()) return emoji;
    return Kept(key, [&] {
        Bitmap result = backing.Draw();
        if (sprite.glyph.empty()) return result;
        if (isPicture) {
            DrawInMiddle(result, ResizedToFit(emoji, backing.Wide(), backing.Tall()));
            return result;
        }
        // A single character gets more of the height than several: in a rounded square of 100,
        // with 74 to fill, it is 59 against 46.
        const int size = std::max(4, RoundToInt(backing.Tall() * (end == sprite.glyph.size() ? 0.8f : 0.62f)));
        auto* font = static_cast<TTF_Font*>(Font::Get(true).InSize(size));
        const Bitmap text =
            Trimmed(FromSurface(TTF_RenderUTF8_Blended(font, sprite.glyph.c_str(), {255, 255, 255, 255}), false));
        const bool isTooWide = static_cast<float>(text.width) > backing.Wide();
        // The outline grows with the letters: 4 pixels at a size of 59, and one below 28.
        DrawInMiddle(result, (isTooWide ? ResizedToFit(text, backing.Wide(), static_cast<float>(height)) : text)
                                 .Outlined(Color::Black().WithAlpha(0.45f), std::max(1, size / 14)));
        return result;
    });
}

// Draws at most one picture at a time for a figure in a given size, unless the frame is sharp.
// Moments that come up meanwhile are skipped, and the last finished one is shown, so a slow
// drawing makes the motion coarser but doesn't hold up the frame.
const Bitmap& Pictures::FigureIn(const FigureLook& figure, const Moment& moment, int width, int height) {
    const PictureKey key('f', figure.LookId(), moment.motion, FrameOf(moment), width, height);
    Moving& its = moving[PictureKey(figure.LookId(), width, height).value];
    // Taken before anything else, so what has just come can be shown in this frame and the next
    // one can begin. It belongs to the moment in next, not to the one asked for now.
    if (std::optional<Bitmap> made = its.coming.Take()) {
        its.last = its.next;
        Kept(PictureKey::Of(its.next), [&] { return std::move(*made); });
    }
    if (isSharp || Has(key)) {
        its.last = key.value;
        return Kept(key, [&] { return Portrait(figure, moment, width, height).Draw(true); });
    }
    if (!its.coming) {
        its.next = key.value;
        // It is more urgent when there is nothing to show: at first, or after the last one was
        // forgotten.
        const Need need = Has(PictureKey::Of(its.last)) ? Need::Finer : Need::Window;
        its.coming.Begin([portrait = Portrait(figure, moment, width, height)] { return portrait.Draw(false); },
                         {need, static_cast<float>(height)});
    }
    return Has(PictureKey::Of(its.last)) ? Kept(PictureKey::Of(its.last), [] { return Bitmap(1, 1); }) : None();
}

const Bitmap& Pictures::Sign(const Sprite& sprite, int height) {
    const PictureKey key('i', sprite.LookId(), height);
    if (Has(key)) return Kept(key, [] { return Bitmap(); });
    // Without a shape it gets a wider field: 50 by 40 for a height of 40.
    const int width = sprite.shape == SpriteShape::None ? height * 5 / 4 : height;
    const Bitmap& picture = SpriteIn(sprite, width, height);
    if (!Has(PictureKey('s', sprite.LookId(), width, height))) return picture;  // not yet
    return Kept(key, [&] {
        // At a height of 56 the line is 2 pixels and the shadow 6 soft. That much room is added on
        // each side below, so the shadow isn't cut off; the sign thus has not exactly the height
        // asked for.
        const int line = std::max(1, height / 28), soft = std::max(2, height / 9);
        const Bitmap outlined = Trimmed(picture).Outlined(Color::Hex(0x231C16), line);
        Bitmap result(outlined.width + 2 * soft, outlined.height + 2 * soft);
        DrawInMiddle(result, outlined);
        Bitmap shadow = result.Silhouette(Color::Black().WithAlpha(0.4f), soft);
        Bitmap all(result.width, result.height);
        Brush brush(all);
        brush.Draw(shadow, 0, soft / 3);
        brush.Draw(result, 0, 0);
        return all;
    });
}

const Bitmap& Pictures::Surface(const SurfaceStyle& style, int width, int height) {
    // These sizes must be those that DrawSurface will give, as things are laid out by them before
    // it runs. The style is copied into the plan for the same reason.
    return Soon(PictureKey('l', style, width, height), style.Columns(width), height + 2 * style.Margin(),
                [=] { return DrawSurface(style, width, height); });
}

const Bitmap& Pictures::Soon(const PictureKey& key, int width, int height, std::function<Bitmap()> draw) {
    // Has to be asked before Keep, which puts the key in; otherwise nothing would ever be planned.
    const bool isNew = !Has(key);
    Bitmap& picture = Keep(key, [&] { return OfSize(width, height); });
    // Planned only once, however often it is asked for in a frame. The plan points to the kept
    // bitmap itself.
    if (isNew) planned.push_back({&picture, std::move(draw)});
    return picture;
}

const Pictures::Letter& Pictures::LetterOf(const Font& font, char32_t character, int size, bool isOutline) {
    auto [place, isNew] = letters.try_emplace(PictureKey(&font, character, size, isOutline).value);
    if (!isNew) return place->second;
    auto* opened = static_cast<TTF_Font*>(font.InSize(size));
    // The empty letter stays in the list, so a font that doesn't open isn't tried again for it.
    if (!opened) return place->second;
    std::string text;
    AppendCharacter(text, character);
    Bitmap shape = FromSurface(TTF_RenderUTF8_Blended(opened, text.c_str(), {255, 255, 255, 255}), false);
    int left = 0;
    // If the font can't tell, left stays 0.
    TTF_GlyphMetrics32(opened, character, &left, nullptr, nullptr, nullptr, nullptr);
    const int line = isOutline ? std::max(1, RoundToInt(static_cast<float>(size) * 0.075f)) : 0;
    Letter& letter = letters[PictureKey(&font, character, size, isOutline).value];
    // The size already includes the outline on both sides, so text can be set before it is drawn.
    // A shape that reaches 2 pixels left of its origin, with a line of 3, begins at -5; the ascent
    // grows by the line as well.
    letter = {OfSize(shape.width + 2 * line, shape.height + 2 * line), std::min(left, 0) - line,
              TTF_FontAscent(opened) + line};
    // Only the outline is put off; a plain letter has its pixels right away.
    if (isOutline)
        planned.push_back(
            {&letter.shape, [shape = std::move(shape), line] { return shape.Outlined(Color::White(), line); }});
    else letter.shape = std::move(shape);
    return letter;
}

}  // namespace dawn
