// LocationObject is something in a location that the story changes: it comes or goes, or moves between numbered
// states, broken and restored. The save knows it by its path, so a renamed object starts anew.
#pragma once

#include <cstdint>
#include <string_view>

#include "engine/base/engine_ns.h"
#include "engine/scene/component.h"

namespace game {

class LocationObject : public Component {
 public:
  static constexpr const char* NAME = "location_object";
  static void Fields(auto& field) {
    field("state", &LocationObject::FirstState, &LocationObject::SetFirstState);
    field("is_enabled", &LocationObject::IsEnabledAtFirst, &LocationObject::SetEnabledAtFirst);
  }

  std::uint32_t GetUUID() const;
  static std::uint32_t GetUUID(std::string_view full_path);

  // SetState and SetEnabled only note the change: their callers show it, and save it.
  void SetState(std::int32_t new_state, bool enabled);
  void SetEnabled(bool enabled) { is_enabled = enabled; }

  void ShowState();  // at once and without animation
  void ResetToAsset() { SetState(first_state, is_enabled_at_first); }

  std::int32_t state = -1;
  bool is_enabled = true;

 private:
  std::int32_t FirstState() const { return first_state; }
  void SetFirstState(std::int32_t value) { state = first_state = value; }
  bool IsEnabledAtFirst() const { return is_enabled_at_first; }
  void SetEnabledAtFirst(bool value) { is_enabled = is_enabled_at_first = value; }

  std::int32_t first_state = -1;
  bool is_enabled_at_first = true;
};

// Puts it into the state with its animation, and keeps that in the save.
void SwitchAnimatedState(LocationObject& object, std::int32_t new_state);

}  // namespace game
