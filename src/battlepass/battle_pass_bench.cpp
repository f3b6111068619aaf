// A season with sixty steps, against the time that its main window may take beside drawing.
#include <memory>

#include "battlepass/battle_pass_hub.h"
#include "battlepass/windows/ui_battle_pass_main_base.h"
#include "common/object_tree.h"
#include "engine/canvas/scroll_view.h"
#include "testing/game/played_game.h"
#include "testing/game/test_season.h"
#include "tools/bench/bench.h"
#include "ui/place.h"
#include "ui/ui.h"

namespace game {
namespace {

constexpr const char* SEASON = "@season/honey_fair";

// The tracks are lengthened in the loaded configs, hence the const_cast, and before RunSeason, so
// that the season starts with them.
std::shared_ptr<PlayedGame> RunLongSeason() {
  const auto game = std::make_shared<PlayedGame>(GameState{.level = 26, .knows_everything = true});
  game->ComeHome();
  for (const std::uint32_t id : G::self->conf->Get<ProtoBattlePass>(SEASON).parts) {
    auto* track = const_cast<ProtoBattlePassPartRewards*>(G::self->conf->Find<ProtoBattlePassPartRewards>(id));
    if (!track) continue;
    // A new row goes in at index 1, so the first row and the last keep their places. The copy
    // comes from one of the first three rows: with 7 rows it is row 1, with 8 row 2. A track
    // therefore needs at least three rows to begin with.
    for (auto* row : {&track->regular, &track->vip})
      while (row->size() < 60) row->insert(row->begin() + 1, row->at(row->size() % 3));
  }
  RunSeason(SEASON);
  return game;
}

void Open(PlayedGame& game) {
  G::self->battle_pass_hub->FindActive()->OpenMainUI();
  while (!UI::Find<UIBattlePassMainBase>()) game.scenes.Step(Harness::FRAME);
  game.scenes.Step(Harness::FRAME);
}

const Bench opening("open and close a season with sixty steps", [](Bench& bench) {
  const auto game = RunLongSeason();
  // The lambda shares ownership of the game, which has to outlive this setup. It waits until the
  // window is gone, so that each run opens it afresh.
  bench.ours([game] {
    Open(*game);
    UI::Find<UIBattlePassMainBase>()->CloseSelf();
    while (UI::Find<UIBattlePassMainBase>()) game->scenes.Step(Harness::FRAME);
  });
  bench.against("the limit", 0.03);
});

const Bench scrolling("a frame of a season's track that scrolls", [](Bench& bench) {
  const auto game = RunLongSeason();
  Open(*game);
  game->Step(3);
  auto& scroll = Place(UI::Find<UIBattlePassMainBase>()->Owner())["panel_anchor/panel_anim/content/scroll_view"]
                     .As<engine::ScrollView>();
  // The positions run 1/60, 2/60 up to 59/60, then jump back to 0, so that the track moves in each
  // frame.
  bench.ours([game, &scroll, frame = 0]() mutable {
    scroll.SetHorizontalPosition(float(++frame % 60) / 60);
    game->scenes.Step(Harness::FRAME);
  });
  bench.against("the limit", 0.0005);
});

}  // namespace
}  // namespace game
