// DecorPlaceholderFestive is a place for festive decor. Without a choice of the player's it shows its default, if any.
#pragma once

#include <string>

#include "records/enum_names.h"
#include "world/festival/decor_placeholder_with_preview.h"
#include "world/festival/festive_decor_state.h"

namespace game {

class DecorPlaceholderFestive final : public DecorPlaceholderWithPreview {
 public:
  static constexpr const char* NAME = "decor_placeholder_festive";
  static void Fields(auto& field) {
    DecorPlaceholderWithPreview::Fields(field);
    field("slot", &DecorPlaceholderFestive::SlotName, &DecorPlaceholderFestive::SetSlotName);
    field("default_prefab", &DecorPlaceholderFestive::default_prefab);
  }

  void Refresh(bool animated) override;
  void RegisterPlaceholder();  // with the location, which has one for each slot

  void Start() override { RegisterPlaceholder(); }
  void OnDisabled() override;
  void LateUpdate() override;

  std::string SlotName() const { return std::string(ToEnumName<EnumFestiveDecorSlot>(std::int32_t(slot))); }
  void SetSlotName(const std::string& name) { slot = ParseEnum<EnumFestiveDecorSlot>(name); }

  inline static TapEventDelegate OnTapEvent;

  EnumFestiveDecorSlot slot = EnumFestiveDecorSlot::None;
  std::string default_prefab;

 private:
  TapEventDelegate& GetTapDelegate() override { return OnTapEvent; }
  std::string GetSelectedDecorPrefab() override;
  Subscription SubscribeToSelection() override;

  std::string current_displayed_prefab;
  bool registered = false;
};

}  // namespace game
