/*
 * Expands the short id of an effect to its path, loads the asset at the first Get and keeps it; as
 * a field, only the id is read and written.
 */
#include "world/locations/lazy_vfx.h"

#include "assets/assets.h"

namespace game {

std::string LazyVFX::Id2VFX(const std::string& id) {
  // "@smoke/dust" becomes "effects/locations/smoke/dust". An id that doesn't begin with the sign
  // stays as it is, even if the sign occurs later.
  if (!id.starts_with(VFX_SHORTEN_TOKEN)) return id;
  std::string path;
  for (const char sign : id) {
    if (sign == VFX_SHORTEN_TOKEN)
      path += VFX_DEFAULT_ROOT;
    else
      path += sign;
  }
  return path;
}

const LayoutAsset* LazyVFX::Get() {
  // A load that fails leaves asset null, so the next Get tries again.
  if (IsSet() && !asset) asset = Assets::LoadRawAsset<LayoutAsset>(Id2VFX(vfx_id));
  return asset.get();
}

bool ReadValue(const Data& data, const FieldScope& scope, LazyVFX& value) {
  value = {};
  return data.IsNone() || ReadValue(data, scope, value.vfx_id);
}

Data WriteValue(const FieldScope&, const LazyVFX& value) {
  return value.vfx_id;
}

}  // namespace game
