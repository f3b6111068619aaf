// UIDecorSelection offers the styles of a piece of furniture. The picked style shows in the house at once. It is paid
// for and kept when the player confirms it, and taken back otherwise.
#pragma once

#include <cstdint>
#include <memory>

#include "records/shop/shop.h"
#include "ui/place.h"
#include "world/decor/decor_preview.h"
#include "world/decor/ui_exchange_base.h"

namespace game {

class HighlightingDecor;

class UIDecorSelection final : public UIShopBase<ConfShopDecor> {
 public:
  static constexpr const char* NAME = "UIDecorSelection";

  void SelectSlot(std::int32_t index, bool force);
  void ConfirmSelection();
  // A window that turns to another piece calls RollbackChoice, is configured anew, and calls FillContent.
  void RollbackChoice();
  void FillContent();

  void Start() override;
  void OnClose() override;
  bool OnAndroidBack() override;

  Ref<DecorPlaceholder> source_placeholder;  // that was pressed; set by who opens it

 private:
  void CreatePreview();
  void Highlight();
  void SetupSlots();
  void SetupSlot(Place plate, std::int32_t item_index);
  void OnApproved(const ConfShopItemBase& shop_item, PurchaseResult result);
  void CompleteWithItemSelected(std::int32_t item_id);
  void ApplyWorldChanges(std::int32_t item_id) const;
  void MakeSpawnForPlaceholders() const;
  void Rollback(DecorPreview::RollbackMode mode);
  void ResetHighlighting();

  std::unique_ptr<DecorPreview> preview;
  bool choice_confirmed = false;
  bool is_for_task = false;  // whose scene comes next
  Ref<SceneObject> light_go;
  Ref<HighlightingDecor> highlighting;
};

}  // namespace game
