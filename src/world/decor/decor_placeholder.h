// DecorPlaceholder is a place for one of a few pieces of furniture. Once woken, it shows what DecorState says.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "world/decor/decor_placeholder_base.h"

namespace game {

class DecorPlaceholder final : public DecorPlaceholderBase {
 public:
  static constexpr const char* NAME = "decor_placeholder";
  static void Fields(auto& field) {
    DecorPlaceholderBase::Fields(field);
    field("prefab_options", &DecorPlaceholder::prefab_options);
  }
  static constexpr std::int32_t EMPTY_DECOR_ID = -1;

  void WakeUp();
  void Select(std::int32_t decor_id, bool animated);  // an option that it does not have is the first
  bool HasSelectedDecor() const { return attached_decor_id != EMPTY_DECOR_ID; }
  std::int32_t GetSavedItemId() const;

  void Refresh(bool animated) override { Display(animated); }
  void ForceDecommission() override { selection_event_subscription.Leave(); }

  inline static TapEventDelegate OnTapEvent;

  std::vector<std::string> prefab_options;
  std::int32_t attached_decor_id = EMPTY_DECOR_ID;

 private:
  TapEventDelegate& GetTapDelegate() override { return OnTapEvent; }
  std::string GetSelectedDecorPrefab() override;
  void ValidatePrefabPaths() const;
  void OnStateChanged(std::uint32_t affected_id, std::int32_t new_option_id, bool animated);

  Subscription selection_event_subscription;
};

}  // namespace game
