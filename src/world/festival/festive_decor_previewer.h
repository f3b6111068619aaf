// Objects that a cutscene switches on to show festive decor in its slots, owned or not: all that an event's shop has,
// or one piece.
#pragma once

#include <cstdint>
#include <string>

#include "engine/base/engine_ns.h"
#include "engine/scene/component.h"
#include "records/enum_names.h"
#include "records/progression/items_enums.h"

namespace game {

class FestiveDecorPreviewer final : public Component {
 public:
  static constexpr const char* NAME = "festive_decor_previewer";
  static void Fields(auto& field) { field("shop_id", &FestiveDecorPreviewer::shop_id); }

  void SetPreviewOn(bool is_on);
  void OnEnabled() override { SetPreviewOn(true); }
  void OnDisabled() override { SetPreviewOn(false); }

  std::string shop_id;  // the "@" name of a ConfGvntDecorShop

 private:
  void SetPlaceholderDecor(bool is_on, const struct ProtoFestiveDecor& decor);
};

class FestiveDecorPreviewerSingle final : public Component {
 public:
  static constexpr const char* NAME = "festive_decor_previewer_single";
  static void Fields(auto& field) {
    field("slot", &FestiveDecorPreviewerSingle::SlotName, &FestiveDecorPreviewerSingle::SetSlotName);
    field("preview_prefab", &FestiveDecorPreviewerSingle::preview_prefab);
  }

  void SetPreviewOn(bool is_on);
  void OnEnabled() override { SetPreviewOn(true); }
  void OnDisabled() override { SetPreviewOn(false); }

  std::string SlotName() const { return std::string(ToEnumName<EnumFestiveDecorSlot>(std::int32_t(slot))); }
  void SetSlotName(const std::string& name) { slot = ParseEnum<EnumFestiveDecorSlot>(name); }

  EnumFestiveDecorSlot slot = EnumFestiveDecorSlot::None;
  std::string preview_prefab;
};

}  // namespace game
