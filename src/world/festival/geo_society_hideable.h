// Marks an object of a location that a piece of a festival theme may take the place of.
#pragma once

#include <string>

#include "engine/base/engine_ns.h"
#include "engine/scene/component.h"
#include "records/enum_names.h"
#include "records/progression/rewards_enums.h"

namespace game {

class GeoSocietyHideable final : public Component {
 public:
  static constexpr const char* NAME = "geo_society_hideable";
  static void Fields(auto& field) { field("slot", &GeoSocietyHideable::SlotName, &GeoSocietyHideable::SetSlotName); }

  std::string SlotName() const { return std::string(ToEnumName<EnumGeoSocietyHideableObject>(std::int32_t(slot))); }
  void SetSlotName(const std::string& name) { slot = ParseEnum<EnumGeoSocietyHideableObject>(name); }

  EnumGeoSocietyHideableObject slot = EnumGeoSocietyHideableObject::None;
};

// Marks an object that shows all themes to whoever edits a layout; the game passes over it.
class GeoSocietyThemesPreview final : public Component {
 public:
  static constexpr const char* NAME = "geo_society_themes_preview";
  static void Fields(auto&) {}
};

}  // namespace game
