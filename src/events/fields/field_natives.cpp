/*
 * Lets scripts drive the merge and mahjong windows: two window types with a few of their methods,
 * and one waiting function, go into a list for the script binding. The wait finds both tiles
 * through the window's view, then polls them once a tick until both are merged.
 */
#include "events/fields/field_natives.h"

#include "events/mahjong/mahjong_field.h"
#include "events/mahjong/windows/mahjong_field_view.h"
#include "events/mahjong/windows/ui_gvnt_mahjong_field.h"
#include "events/merge/windows/ui_gvnt_merge_field.h"
#include "ui/natives/scene_natives.h"

namespace game {
namespace {

// UIWaitMerge waits until the player has taken both tiles, in one pair or in two. It fails when the window closes
// before.
Wait<> Script_UIWaitMerge(UIGvntMahjongField& event_ui, SceneObject& tile_1, SceneObject& tile_2) {
  const MahjongFieldView* const view = event_ui.field_view();
  const MahjongTile *const first = view ? view->GetMahjongTileByView(tile_1) : nullptr,
                           *const second = view ? view->GetMahjongTileByView(tile_2) : nullptr;
  if (!first || !second) co_await Fail{};
  const std::shared_ptr<const MahjongField> level = view->GetField();  // the tiles go with it
  const Ref<UIGvntMahjongField> window(&event_ui);
  // The tiles are asked before the window, so a merge that completes in the tick the window goes
  // still counts as success.
  while (!first->IsMerged() || !second->IsMerged()) {
    if (!window) co_await Fail{};
    co_await NextTick{};
  }
}

}  // namespace

const NativeList& EventFieldNatives() {
  // Built on the first call and kept, so the returned reference stays valid.
  static const NativeList natives{
      WindowType<UIGvntMergeField>("UIGvntMergeFieldBase")
          .Method<&UIGvntMergeField::EnableHelps>("EnableHelps", {"value"})
          .Method<&UIGvntMergeField::CompleteTutorialMode>("CompleteTutorialMode"),
      WindowType<UIGvntMahjongField>("UIGvntMahjongFieldBase")
          .Method<&UIGvntMahjongField::EnableHelps>("EnableHelps", {"value"}),
      Fn("UIWaitMerge", Script_UIWaitMerge,
         {"event_ui:UIGvntMahjongFieldBase", "tile_1:Transform", "tile_2:Transform"}),
  };
  return natives;
}

}  // namespace game
