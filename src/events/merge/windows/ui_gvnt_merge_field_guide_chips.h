// UIGvntMergeFieldGuideChips shows the chain that leads to an item of the merge field. Items that the player has never
// had are question marks.
#pragma once

#include <cstdint>

#include "engine/input/pointer_events.h"
#include "events/windows/ui_gvnt_base.h"
#include "ui/place.h"

namespace game {

struct ProtoMergeItem;

class UIGvntMergeFieldGuideChips final : public UIGvntBase, public PointerClickHandler {
 public:
  static constexpr const char* NAME = "UIGvntMergeFieldGuideChips";

  void SafeStart() override;
  void OnPointerClick(PointerEvent&) override { CloseSelf(); }

  std::uint32_t chip_id = 0;

 private:
  static constexpr int COLUMNS_COUNT = 4;  // of the layout; between them there are arrows

  struct Level {
    const ProtoMergeItem* item;
    bool is_known;
  };
  using Chain = std::vector<Level>;

  void ShowChain(const Chain& chain);
  void FillSlot(Place slot, const Level& level, int number);
  void HideArrows(int used_slots);
  void PlaceTooltip();
  void ShowTooltip();
  Task<void> ShowTooltipAtFirst();
  Task<void> HideTooltip();

  Ref<SceneObject> chip_slot;  // none when the field lacks the item
  Place tooltip;               // may be none
  Routine hiding;
};

}  // namespace game
