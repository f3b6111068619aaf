/*
 * Registers the selection windows with their prefabs. One class is registered under four names,
 * each pairing a number of slots with a prefab laid out for it, so the two must be changed
 * together. The square's window has a single registration without a name or slots.
 */
#include "world/festival/register_festival.h"

#include "ui/windows/needs_opener.h"
#include "ui/windows/window_class.h"
#include "world/festival/ui_festival_square_decor_selection.h"
#include "world/festival/ui_festive_decor_selection.h"

namespace game {
void RegisterFestival() {
  WindowClass::Register<UIFestiveDecorSelection>(
      "UIFestiveDecorSingleSelection", {.max_slots = 1},
      {.prefab = "ui/placement_1_object", .has_tint = false, .is_modal = true});
  WindowClass::Register<UIFestiveDecorSelection>(
      "UIFestiveDecorDoubleSelection", {.max_slots = 2},
      {.prefab = "ui/placement_2_objects", .has_tint = false, .is_modal = true});
  WindowClass::Register<UIFestiveDecorSelection>(
      "UIFestiveDecorTripleSelection", {.max_slots = 3},
      {.prefab = "ui/placement_3_objects", .has_tint = false, .is_modal = true});
  // Zero slots doesn't mean an empty window: it stands for a list that scrolls and takes any
  // number of pieces.
  WindowClass::Register<UIFestiveDecorSelection>(
      "UIFestiveDecorMultipleSelection", {.max_slots = 0},
      {.prefab = "ui/placement_n_objects", .has_tint = false, .is_modal = true});
  WindowClass::Register<UIFestivalSquareDecorSelection>(
      {.prefab = "ui/event/pirate21/pirate21_chose_decor", .has_tint = false});
  NeedsOpener::Add<UIOwnedDecorSelection, UIFestivalSquareDecorSelection>();
}

}  // namespace game
