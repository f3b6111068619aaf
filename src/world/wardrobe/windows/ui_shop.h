// UIShop is the clothing shop: a character tries dresses on, and the one that the player confirms is bought and kept.
#pragma once

#include <cstdint>
#include <memory>

#include "engine/base/task.h"
#include "ui/place.h"
#include "world/decor/ui_exchange_base.h"
#include "world/wardrobe/wardrobe_characters.h"

namespace game {

class Character;
class IWardrobe;

class UIShop final : public UIExchangeBase {
 public:
  static constexpr const char* NAME = "UIShop";
  static constexpr std::int32_t UI_FIXED_OPTIONS = 3;  // more than these scroll
  static constexpr const char* DEFAULT_CHARACTER_PROTO_STRID = "@characters/rire";
  static constexpr float FADE_TIME = 0.25f;

  void PickItem(std::int32_t index);
  void ProceedWithPurchase();

  void Start() override;
  void OnClose() override;
  bool OnAndroidBack() override;

  // Whoever opens the window sets what follows.
  Ref<Character> character;         // none: the main one
  std::shared_ptr<IWardrobe> shop;  // none: the window's configuration
  bool apply_immediate = false;     // closes when a dress is confirmed; otherwise it only hides

  std::int32_t selected_item_index = -1;
  Ref<Character> avatar_character;

 private:
  void ResolveWardrobe();
  void CreateAvatar();
  void RefreshItems(bool animated);
  void RefreshFixedContent();
  void RefreshScrolledContent();
  void FillSlot(Place slot, std::int32_t index);
  Task<void> PlayPreview(bool animated);
  void OnApproved(const ConfShopItemBase& shop_item, PurchaseResult result);
  void ConfirmPurchase(const ConfShopItemBase& shop_item, bool new_purchase);

  void (UIShop::*RefreshContent)() = nullptr;
  WardrobeCharacters::Animations char_anims;
  Routine playing_preview;
  bool purchase_in_progress = false;
};

}  // namespace game
