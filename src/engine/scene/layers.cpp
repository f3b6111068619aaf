/*
 * Turns layer names into numbers and back by searching two fixed tables, where the position of a
 * name is its number or rank. Render layers become bits of a mask, sorting layers a rank that
 * grows from bottom to top. Unknown names are treated differently: RenderLayer answers -1, while
 * SortingLayer stays at rank 0. Moving an entry changes the numbers behind the names, though not
 * the names that layouts hold.
 */
#include "engine/scene/layers.h"

#include <algorithm>
#include <array>
#include <iterator>

namespace engine {
namespace {

// Layouts and art name these. The positions are the numbers.
constexpr std::array<std::string_view, 32> RENDER_LAYERS = {"Default",
                                                            "UI",
                                                            "UIGame",
                                                            "lighting",
                                                            "avatar_01",
                                                            "avatar_02",
                                                            "m3",
                                                            "tutorial_mask",
                                                            "TransparentFX",
                                                            "",
                                                            "",
                                                            "",
                                                            "",
                                                            "",
                                                            "",
                                                            "",
                                                            "",
                                                            "",
                                                            "",
                                                            "",
                                                            "",
                                                            "",
                                                            "",
                                                            "",
                                                            "",
                                                            "",
                                                            "",
                                                            "",
                                                            "",
                                                            "",
                                                            "",
                                                            "m3_hidden"};

// Sorting layers are listed from bottom to top.
constexpr std::string_view SORTING_LAYERS[] = {
    "Default", "Location_Object_Top", "Mats",     "Chips",   "Sprites", "HUD M3",
    "HUD",     "Chapter Rewards",     "Settings", "Loading", "System"};

}  // namespace

int RenderLayer(std::string_view name) {
  const auto found = std::find(RENDER_LAYERS.begin(), RENDER_LAYERS.end(), name);
  // Free places hold empty names, so without the first test an empty name would be found at place
  // 9.
  return name.empty() || found == RENDER_LAYERS.end() ? -1 : int(found - RENDER_LAYERS.begin());
}

std::string_view RenderLayerName(int layer) {
  // A number outside 0 to 31 looks like a free one: both give an empty name.
  return layer >= 0 && layer < int(RENDER_LAYERS.size()) ? RENDER_LAYERS[std::size_t(layer)] : std::string_view();
}

unsigned LayerMask(std::initializer_list<std::string_view> names) {
  unsigned mask = 0;
  // {"UI", "m3"} gives 1 << 1 | 1 << 6, or 66, and an unknown name adds no bit. The 1 is unsigned
  // so that layer 31 gets an ordinary bit and not a sign.
  for (const std::string_view name : names)
    if (const int layer = RenderLayer(name); layer >= 0) mask |= 1u << layer;
  return mask;
}

SortingLayer::SortingLayer(std::string_view name) {
  const auto found = std::find(std::begin(SORTING_LAYERS), std::end(SORTING_LAYERS), name);
  // "Mats" gives rank 2. A name that isn't found leaves rank_ at its initial 0.
  if (found != std::end(SORTING_LAYERS)) rank_ = int(found - std::begin(SORTING_LAYERS));
}

std::string_view SortingLayer::Name() const {
  // rank_ is either 0 or a place that the constructor found, so it lies within the table.
  return SORTING_LAYERS[rank_];
}

}  // namespace engine
