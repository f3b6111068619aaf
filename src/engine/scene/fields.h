// Fields are what layouts, animations and tools may read and write of a component, by name. A component lists
// them once:
//
//   static void Fields(auto& field) {
//     field("color", &Image::color);
//     field("anchors", &RectTransform::Anchors, &RectTransform::SetAnchors);
//   }
//
// Kinds: bool, int, float, std::string, Vec2, Vec3, Color, Insets, Rect, SortingLayer, Ref<Sprite> (by art
// path), Ref<component> (by the path of its object), lists of these, and enumerations that have a NamesOf.
#pragma once

#include <array>
#include <string_view>

#include "engine/base/math.h"

namespace engine {

// Insets are distances from the four sides of a rectangle.
struct Insets {
  float left = 0, bottom = 0, right = 0, top = 0;

  constexpr float Width() const { return left + right; }
  constexpr float Height() const { return bottom + top; }
  constexpr bool operator==(const Insets&) const = default;
};

// An enumeration's names in layouts, by number: constexpr auto NamesOf(ImageKind) { return Names("simple",
// "sliced"); }
template <class... Texts>
constexpr std::array<std::string_view, sizeof...(Texts)> Names(const Texts&... texts) {
  return {std::string_view(texts)...};
}

}  // namespace engine
