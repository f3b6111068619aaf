// LazyVFX names an effect that is loaded when it is first shown. Layouts write its id: a path, in which "@" is short
// for the folder of the locations' effects.
#pragma once

#include <memory>
#include <string>

#include "assets/asset.h"
#include "engine/scene/field_values.h"

namespace game {

class LazyVFX {
 public:
  static constexpr std::string_view VFX_DEFAULT_ROOT = "effects/locations/";
  static constexpr char VFX_SHORTEN_TOKEN = '@';

  static std::string Id2VFX(const std::string& id);
  bool IsSet() const { return !vfx_id.empty(); }
  const LayoutAsset* Get();  // none without an id, or if there is no such effect

  std::string vfx_id;

 private:
  std::shared_ptr<LayoutAsset> asset;
};

bool ReadValue(const Data& data, const FieldScope& scope, LazyVFX& value);
Data WriteValue(const FieldScope& scope, const LazyVFX& value);

}  // namespace game
