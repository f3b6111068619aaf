/*
 * Keeps, for each slot that has festive decor in the configuration, the list of pieces the player
 * owns, and decides when the window to change them may open. The constructor sorts the configured
 * pieces by slot once; the owned lists are filled again from the inventory at each request. A
 * refresh compares the counts with the last known ones to mark slots for the tutorial, and puts a
 * piece into empty slots.
 */
#include "world/festival/festive_replacement_monitor.h"

#include <algorithm>

#include "common/g.h"
#include "events/ui/gvnt_helper.h"
#include "progression/inventory/inventory.h"
#include "records/progression/items.h"
#include "records/progression/tutorials_enums.h"
#include "save/configs.h"
#include "tutorials/tutorial.h"
#include "tutorials/tutorial_tags.h"
#include "world/camera/idle_camera_control.h"
#include "world/decor/windows/ui_decor_selection.h"
#include "world/idle/game_mode_idle.h"

namespace game {

bool IsIdleModeEntered() {
  return G::self->idle_mode->entered;
}

// Either the selection window for dresses and the like is open, or a running tutorial with the
// ChangeDress tag has the floor.
bool IsOtherDecorBeingChosen() {
  const Tutorial& tutorial = *G::self->tutorial;
  return UI::Find<UIDecorSelection>() ||
         IsActiveWithTag(tutorial.IsBusy(), tutorial.Tutorials(), *G::self->conf, EnumTutorialTag::ChangeDress);
}

FestiveReplacementMonitor::FestiveReplacementMonitor(Configs& configs, const IInventory& inventory, Action on_done)
    : OwnedDecorMonitor(std::move(on_done)), inventory(inventory) {
  configs.Foreach<ProtoFestiveDecor>([this](const ProtoFestiveDecor& decor) {
    auto& pieces = all_decor[decor.slot];
    // The first piece of a slot adds its entry, so the check must come before the push_back: a
    // slot with three pieces gets one entry, not three.
    if (pieces.empty()) shops.push_back(std::make_shared<OwnedFestiveDecor>(OwnedFestiveDecor{decor.slot, {}}));
    pieces.push_back(&decor);
  });
}

// The list is rebuilt in place. Entries are shared, so whoever still holds a Shop from an earlier
// call sees its list change.
void FestiveReplacementMonitor::FillOwnedForSlot(OwnedFestiveDecor& owned_for_slot) const {
  owned_for_slot.decor.clear();
  for (const ProtoFestiveDecor* decor : all_decor.at(owned_for_slot.slot))
    if (inventory.GetTotalAmount(decor->id) > 0) owned_for_slot.decor.push_back(decor);
}

FestiveReplacementMonitor::Shop FestiveReplacementMonitor::ResolveOwnedDecor(EnumFestiveDecorSlot slot) {
  const auto found = std::ranges::find(shops, slot, [](const Shop& shop) { return shop->slot; });
  if (found == shops.end()) return nullptr;
  FillOwnedForSlot(**found);
  return *found;
}

void FestiveReplacementMonitor::RefreshOwnedDecorStats(bool update_tutorial_marks) {
  for (const Shop& shop : shops) {
    FillOwnedForSlot(*shop);
    const auto count = std::int32_t(shop->decor.size());
    std::int32_t& known = owned_decor_stats[shop->slot];
    // With 1 known and 2 owned the slot is marked; at the next refresh 2 is not above 2, and no
    // new mark is set. The count is stored even when marks are not wanted, so pieces counted then
    // do not raise one later.
    if (update_tutorial_marks && count > 1 && count > known) FestiveDecorState::MarkForTutorial(shop->slot, true);
    known = count;
    // An empty place has nothing to press. An update has removed its piece, or the player was elsewhere when he won it.
    if (!FestiveDecorState::storage || FestiveDecorState::GetSelectedDecor(shop->slot)) continue;
    // Pieces for which WillPlace is true are passed over; the first other one owned fills the
    // slot.
    const auto piece = std::ranges::find_if_not(
        shop->decor, [](const ProtoFestiveDecor* decor) { return UIGvntHelper::WillPlace(*decor); });
    if (piece != shop->decor.end()) FestiveDecorState::FillEmptySlot(**piece);
  }
}

FestiveReplacementMonitor::Shop FestiveReplacementMonitor::GetShop(SceneObject& pending_object) {
  const auto* placeholder = pending_object.GetInParents<DecorPlaceholderFestive>();
  // While other decor is being chosen, a tap on festive decor yields no shop.
  if (!placeholder || IsOtherDecorBeingChosen()) return nullptr;
  Shop owned = ResolveOwnedDecor(placeholder->slot);
  return owned && !owned->decor.empty() ? owned : nullptr;
}

bool FestiveReplacementMonitor::CheckExistingUI(const Shop& shop) {
  const auto* window = UI::Find<UIFestiveDecorSelection>();
  return window && window->placeholder && window->placeholder->slot == shop->slot;
}

void FestiveReplacementMonitor::OnRetargeted(DecorPlaceholderFestive& placeholder) {
  G::self->idle_mode->camera_control->FocusCamera(placeholder.GetFocusViewport());
}

}  // namespace game
