// A club's chat with the longest history, against the time that it may take beside drawing.
#include <memory>

#include "clubs/windows/ui_clubs_hub.h"
#include "common/object_tree.h"
#include "engine/canvas/scroll_view.h"
#include "testing/game/played_game.h"
#include "testing/gateway/clubs_service.h"
#include "testing/visits/visits.h"
#include "tools/bench/bench.h"
#include "ui/ui.h"

namespace game {
namespace {

std::shared_ptr<PlayedGame> EnterLongChat() {
  const GameState visit = FindVisit("club_chat");
  auto game = std::make_shared<PlayedGame>(visit);
  auto& servers = game->gateway.Get<ClubsService>();
  for (std::uint32_t i = 0; i < 200; ++i)
    servers.Say(201 + i % 7,
                "Уровень " + std::to_string(i) + ": сначала коробки в углу, потом ракета, и всё получится");
  visit.lead(*game);
  return game;
}

const Bench opening("open a club's longest chat", [](Bench& bench) {
  const auto game = EnterLongChat();
  // The copied pointer keeps the game alive for as long as the bench holds the lambda.
  const auto show_tab = [game](const char* tab) {
    UI::Find<UIClubsHub>()->PanelPart(std::string("marks_tgl/") + tab).As<Toggle>().Set(true);
    for (int frame = 0; frame < 3; ++frame) game->scenes.Step(Harness::FRAME), game->gateway.Pump(Harness::FRAME);
  };
  bench.ours([show_tab] {
    // The chat is left first, so that each run has to open it again.
    show_tab("mark_02");
    show_tab("mark_01");
  });
  bench.against("the limit", 0.03);
});

const Bench scrolling("a frame of a club's chat that scrolls", [](Bench& bench) {
  const auto game = EnterLongChat();
  auto& scroll = UI::Find<UIClubsHub>()->PanelPart("chat_scroll_view_anim").As<ScrollView>();
  bench.ours([game, &scroll, frame = 0]() mutable {
    // Goes through 1/60, 2/60 and on to 59/60, then back to 0, so the view moves in each frame.
    scroll.SetVerticalPosition(float(++frame % 60) / 60);
    game->scenes.Step(Harness::FRAME);
  });
  bench.against("the limit", 0.0005);
});

}  // namespace
}  // namespace game
