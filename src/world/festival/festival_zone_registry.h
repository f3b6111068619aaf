// The zones of a location that take the theme of a festival.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/scene/object.h"

namespace game {

class Location;

class FestivalZone {
 public:
  std::vector<std::uint32_t> GetAvailableThemes() const { return {}; }  // stub: what it can look like
};

class FestivalZoneRegistry {
 public:
  void ForeachZone(const std::function<void(const FestivalZone&)>&) const {}  // stub: the zones of festivals
  Task<void> AttachToLocation(Ref<Location>, bool) { co_return; }             // stub: shows their themes there
  void DetachFromLocation() {}                                                // stub: takes them away again
};

}  // namespace game
