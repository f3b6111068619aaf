// Render layers say which cameras see an object; sorting layers say what is drawn over what.
#pragma once

#include <initializer_list>
#include <string_view>

namespace engine {

// RenderLayer gives the number of a render layer, 0 to 31; -1 if no layer has this name.
int RenderLayer(std::string_view name);
std::string_view RenderLayerName(int layer);  // empty if the number is free
unsigned LayerMask(std::initializer_list<std::string_view> names);
// Number 31 is for what no camera shows unless it asks for it by name.
constexpr unsigned EVERY_LAYER = ~(1u << 31);

// SortingLayer is a place in the one draw order, bottom to top. An unknown or empty name is the lowest layer,
// "Default".
class SortingLayer {
 public:
  SortingLayer() = default;
  SortingLayer(std::string_view name);
  SortingLayer(const char* name) : SortingLayer(std::string_view(name)) {}

  std::string_view Name() const;
  constexpr int Rank() const { return rank_; }
  constexpr bool operator==(const SortingLayer&) const = default;

 private:
  int rank_ = 0;
};

}  // namespace engine
