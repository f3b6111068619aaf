// DecorPlaceholderBattlePass is a place for decor that seasons of the battle pass have brought.
#pragma once

#include <string>

#include "battlepass/decor/battle_pass_decor_state.h"
#include "world/festival/decor_placeholder_with_preview.h"

namespace game {

class DecorPlaceholderBattlePass final : public DecorPlaceholderWithPreview {
 public:
  static constexpr const char* NAME = "decor_placeholder_battle_pass";

  void Refresh(bool animated) override;

  inline static TapEventDelegate OnTapEvent;

  EnumBattlePassDecorSlot slot = EnumBattlePassDecorSlot::BACK;

 private:
  TapEventDelegate& GetTapDelegate() override { return OnTapEvent; }
  std::string GetSelectedDecorPrefab() override;
  SceneObject& SetupDecorInstance(SceneObject& decor) override;
  Subscription SubscribeToSelection() override;
};

}  // namespace game
