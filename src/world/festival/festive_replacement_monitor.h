// FestiveReplacementMonitor lets the player change festive decor, and notes for which slots there is a choice now.
#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "world/festival/decor_placeholder_festive.h"
#include "world/festival/owned_decor_monitor.h"
#include "world/festival/ui_festive_decor_selection.h"

namespace game {

class IInventory;

class FestiveReplacementMonitor final
    : public OwnedDecorMonitor<OwnedFestiveDecor, DecorPlaceholderFestive, UIFestiveDecorSelection> {
 public:
  FestiveReplacementMonitor(Configs& configs, const IInventory& inventory, Action on_done);

  void RefreshOwnedDecorStats(bool update_tutorial_marks);  // marks the slots that have got a second piece or more
  Shop ResolveOwnedDecor(EnumFestiveDecorSlot slot);        // none for a slot without pieces
  Shop GetShop(SceneObject& pending_object) override;

 private:
  bool CheckExistingUI(const Shop& shop) override;
  void OnRetargeted(DecorPlaceholderFestive& placeholder) override;
  void FillOwnedForSlot(OwnedFestiveDecor& owned_for_slot) const;

  const IInventory& inventory;
  std::vector<Shop> shops;  // by slot, in the order of the configuration
  std::map<EnumFestiveDecorSlot, std::vector<const ProtoFestiveDecor*>> all_decor;
  std::map<EnumFestiveDecorSlot, std::int32_t> owned_decor_stats;
};

}  // namespace game
