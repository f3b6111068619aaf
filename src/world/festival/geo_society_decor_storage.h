// The pieces of a festival theme that there are: those that the player has won, or those that a preview asks for.
#pragma once

#include <cstdint>

#include "engine/base/engine_ns.h"

namespace engine {
class SceneObject;
}

namespace game {

class IInventory;
struct ConfGeoSocietyThemeChild;
struct ProtoGeoSocietyLocationTheme;

class IGeoSocietyDecorStorage {
 public:
  virtual ~IGeoSocietyDecorStorage() = default;
  virtual bool HasDecor(const ConfGeoSocietyThemeChild& piece, const SceneObject& decor_child) const = 0;
  virtual bool HasAnyDecor(const ProtoGeoSocietyLocationTheme& theme) const = 0;
  virtual std::int32_t GetAmountReceivedDecors(const ProtoGeoSocietyLocationTheme& theme) const = 0;
};

class GeoSocietyDecorStorageInventory final : public IGeoSocietyDecorStorage {
 public:
  explicit GeoSocietyDecorStorageInventory(const IInventory& inventory) : inventory(inventory) {}

  bool HasDecor(const ConfGeoSocietyThemeChild& piece, const SceneObject& decor_child) const override;
  bool HasAnyDecor(const ProtoGeoSocietyLocationTheme& theme) const override;
  std::int32_t GetAmountReceivedDecors(const ProtoGeoSocietyLocationTheme& theme) const override;

 private:
  const IInventory& inventory;
};

// A bit for each child of the theme, by its place among its siblings.
class GeoSocietyDecorStorageDebug final : public IGeoSocietyDecorStorage {
 public:
  explicit GeoSocietyDecorStorageDebug(std::int64_t mask) { SetDecorMask(mask); }
  void SetDecorMask(std::int64_t mask) { enabled_indices = mask; }

  bool HasDecor(const ConfGeoSocietyThemeChild& piece, const SceneObject& decor_child) const override;
  bool HasAnyDecor(const ProtoGeoSocietyLocationTheme&) const override { return enabled_indices != 0; }
  std::int32_t GetAmountReceivedDecors(const ProtoGeoSocietyLocationTheme& theme) const override;

 private:
  bool IsSet(std::int32_t index) const { return (std::uint64_t(enabled_indices) >> (index & 63)) & 1; }

  std::int64_t enabled_indices = 0;
};

}  // namespace game
