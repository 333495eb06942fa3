#pragma once

#include "engine/base/Math.h"

// What most things in the world are made of.
namespace dawn::paints {

constexpr Color Concrete = Color::Hex(0xA9A296), Dark = Color::Hex(0x3A3733), Steel = Color::Hex(0x8A9099);
constexpr Color Wood = Color::Hex(0x9B7443), Glass = Color::Hex(0x31455A), Lamp = Color::Hex(0xFFBC5C);
constexpr Color Rust = Color::Hex(0x9A5A36), Red = Color::Hex(0xC0392B);
constexpr Color White = Color::Hex(0xDDD6C6), Fire = Color::Hex(0xFF9A3C), Cold = Color::Hex(0x9FE8D8);

}  // namespace dawn::paints
