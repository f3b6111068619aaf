// The merge field and the mahjong of live events: what their windows cost in each frame, and dealing the largest
// layout.
#include "events/mahjong/windows/ui_gvnt_mahjong_field.h"
#include "events/merge/windows/ui_gvnt_merge_field.h"
#include "records/events/mahjong_field.h"
#include "save/configs.h"
#include "testing/board/hint_player.h"
#include "testing/game/event_at_home.h"
#include "testing/game/mahjong_player.h"
#include "tools/bench/bench.h"

namespace {

using namespace game;

// Plays one game with the event's window open and measures it twice, with the window shown and
// hidden, so that the difference is what the window costs.
template <class Window>
void CompareFrames(Bench& bench, EnumGvntType type) {
  const auto played = std::make_shared<PlayedGame>(WithEvent(type));
  OpenEvent(MeetEvent(*played, type));
  SceneObject& window = played->Await<Window>().Owner();
  // The game is held by a shared pointer in the closure, because the benches run after this
  // function has returned; the window lives in that game.
  const auto run = [played, &window](bool is_shown) {
    // The window is only switched off, not closed, so both runs step the same game with the same
    // things loaded.
    window.SetActive(is_shown);
    for (int i = 0; i < 100; ++i) played->Step();
  };
  bench.ours([run] { run(true); });
  bench.against("without it", [run] { run(false); });
}

Bench merge_frames("100 frames with a merge field (the goal: 50 ms more)",
                   [](Bench& bench) { CompareFrames<UIGvntMergeField>(bench, EnumGvntType::Christmas22); });
Bench mahjong_frames("100 frames with mahjong (the goal: 50 ms more)",
                     [](Bench& bench) { CompareFrames<UIGvntMahjongField>(bench, EnumGvntType::MahjongBoatClub22); });

Bench dealing("deal and shuffle the largest mahjong layout, and play it (the goal: 5 ms)", [](Bench& bench) {
  // The configs are loaded once, outside the measured part, and shared by all runs.
  const auto packed = std::make_shared<PackedLevels>();
  bench.ours([packed] {
    const auto& level = packed->configs.Get<ConfMahjongField>("@gvnt/mahjong_boat_club22/levels/harbor");
    // The first seed is taken each time, so each run deals and plays the same layout. The result
    // goes to keep, so that the work is not optimized away.
    keep(MahjongPlayer(packed->configs, level, level.rseeds.front()).Play());
  });
});

}  // namespace
