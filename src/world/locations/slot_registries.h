// Registries in which a location finds its decor placeholders; they enter themselves.
#pragma once

#include <map>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/scene/component.h"
#include "records/progression/items_enums.h"
#include "records/save/progress_enums.h"

namespace game {

class DecorPlaceholderBase;
class DecorPlaceholderFestive;

// SpatialDecorRegistry lies on a part of a location, and has the placeholders that wait for the camera to come near.
class SpatialDecorRegistry final : public Component {
 public:
  std::vector<Ref<DecorPlaceholderBase>> placeholders;
};

// DecorSlotRegistry lies on the location, and has one placeholder for each slot, the latest.
template <class Slot, class Placeholder>
class DecorSlotRegistry final : public Component {
 public:
  void RegisterPlaceholder(Slot slot, Placeholder& placeholder) { map[slot] = &placeholder; }

  Placeholder* FindPlaceholder(Slot slot) const {
    const auto found = map.find(slot);
    return found == map.end() ? nullptr : found->second.Get();
  }

  std::vector<Placeholder*> AllPlaceholders() const {
    std::vector<Placeholder*> all;
    for (const auto& [slot, placeholder] : map)
      if (placeholder) all.push_back(placeholder.Get());
    return all;
  }

 private:
  std::map<Slot, Ref<Placeholder>> map;
};

using FestiveDecorSlotRegistry = DecorSlotRegistry<EnumFestiveDecorSlot, DecorPlaceholderFestive>;

}  // namespace game
