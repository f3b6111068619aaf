// DecorPlaceholderBattlePass is a place for decor that seasons of the battle pass have brought.
#pragma once

#include <string>

#include "battlepass/decor/battle_pass_decor_state.h"
#include "world/festival/decor_placeholder_with_preview.h"
#include "world/locations/slot_registries.h"

namespace game {

class DecorPlaceholderBattlePass final : public DecorPlaceholderWithPreview {
 public:
  static constexpr const char* kName = "decor_placeholder_battle_pass";

  void Refresh(bool animated) override;
  void Start() override;  // registers with the location

  inline static TapEventDelegate OnTapEvent;

  EnumBattlePassDecorSlot slot = EnumBattlePassDecorSlot::BACK;

 private:
  TapEventDelegate& GetTapDelegate() override { return OnTapEvent; }
  std::string GetSelectedDecorPrefab() override;
  SceneObject& SetupDecorInstance(SceneObject& decor) override;
  Subscription SubscribeToSelection() override;
};

using BattlePassDecorSlotRegistry = DecorSlotRegistry<EnumBattlePassDecorSlot, DecorPlaceholderBattlePass>;

}  // namespace game
