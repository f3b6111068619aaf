#include "engine/scene/layers.h"

#include <algorithm>
#include <array>
#include <iterator>

namespace engine {
namespace {

// Layouts and art name these. The positions are the numbers.
constexpr std::array<std::string_view, 32> kRenderLayers = {"Default",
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
constexpr std::string_view kSortingLayers[] = {
    "Default", "Location_Object_Top", "Mats",     "Chips",   "Sprites", "HUD M3",
    "HUD",     "Chapter Rewards",     "Settings", "Loading", "System"};

}  // namespace

int RenderLayer(std::string_view name) {
  const auto found = std::find(kRenderLayers.begin(), kRenderLayers.end(), name);
  return name.empty() || found == kRenderLayers.end() ? -1 : int(found - kRenderLayers.begin());
}

std::string_view RenderLayerName(int layer) {
  return layer >= 0 && layer < int(kRenderLayers.size()) ? kRenderLayers[std::size_t(layer)] : std::string_view();
}

unsigned LayerMask(std::initializer_list<std::string_view> names) {
  unsigned mask = 0;
  for (const std::string_view name : names)
    if (const int layer = RenderLayer(name); layer >= 0) mask |= 1u << layer;
  return mask;
}

SortingLayer::SortingLayer(std::string_view name) {
  const auto found = std::find(std::begin(kSortingLayers), std::end(kSortingLayers), name);
  if (found != std::end(kSortingLayers)) rank_ = int(found - std::begin(kSortingLayers));
}

std::string_view SortingLayer::Name() const {
  return kSortingLayers[rank_];
}

}  // namespace engine
