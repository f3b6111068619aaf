// Visits to the rainbow rush.
#include "competitions/rainbow_rush/rainbow_rush_hub.h"
#include "competitions/rainbow_rush/windows/ui_rainbow_rush.h"
#include "competitions/rainbow_rush/windows/ui_rainbow_rush_start_event.h"
#include "competitions/rainbow_rush/windows/ui_rainbow_rush_welcome.h"
#include "match3/mode/result/ui_m3_quit.h"
#include "match3/mode/start/ui_m3_level_description.h"
#include "progression/inventory/limits.h"
#include "testing/game/played_game.h"
#include "testing/game/still_there.h"
#include "testing/gateway/rainbow_rush_service.h"
#include "testing/visits/visits.h"
#include "tutorials/tutorial.h"

namespace game {
namespace {

constexpr std::uint32_t RUSH_TIME = 3600;

RainbowRush& JoinRush(PlayedGame& game) {
  game.Await<UIRainbowRushWelcome>();
  game.Press("green_btn");
  game.Await<UIRainbowRushStartEvent>();
  game.Press("continue_btn");
  game.Await<UIRainbowRush>();
  game.Step(1);
  return StillThere(G::self->rainbow_rush_hub->FindAllowed());
}

void RushOn(PlayedGame& game) {
  JoinRush(game);
  game.Press("close_btn");
  game.ComeHome();
  game.MoveCalendar(RUSH_TIME / 3);
  game.WinLevel();
  game.ComeHome();
}

void FinishRush(PlayedGame& game) {
  RushOn(game);
  game.MoveCalendar(RUSH_TIME);
  game.Step(5);
  if (!UI::Exists<UIRainbowRush>()) UI::HandleAndroidBackButton();  // something else came first
  game.Await<UIRainbowRush>();
  game.Step(1);
}

}  // namespace

void AddRainbowRushVisits(Visits& visits) {
  const auto add = [&](const char* name, const char* about, std::function<void(PlayedGame&)> lead,
                       std::vector<RainbowRushService::Opponent> opponents = {}) {
    visits.push_back({.name = name,
                      .about = about,
                      .level = 26,
                      .knows_everything = true,
                      .with_server = true,
                      .before_start =
                          [opponents](PlayedGame& game) {
                            auto& servers = game.gateway.Get<RainbowRushService>();
                            if (!opponents.empty()) servers.opponents = opponents;
                            servers.Begin(std::uint32_t(2 * game.DAY));
                          },
                      .lead = std::move(lead)});
  };
  const std::vector<RainbowRushService::Opponent> slow = {{"Clara", EnumPlayerAvatar::CharacterMother, 3000, 10},
                                                          {"Peter", EnumPlayerAvatar::CharacterJoe, 3000, 5}};
  add("rainbow_rush", "a rainbow rush is offered", [](PlayedGame& game) { game.Await<UIRainbowRushWelcome>(); });
  add("rainbow_rush_start", "the first race begins", [](PlayedGame& game) {
    game.Await<UIRainbowRushWelcome>();
    game.Press("green_btn");
    game.Await<UIRainbowRushStartEvent>();
    game.Step(1);
  });
  add("rainbow_rush_race", "a race for rainbows after a level", [](PlayedGame& game) {
    RushOn(game);
    game.Press("rainbow_rush_btn");
    game.Await<UIRainbowRush>();
    game.Step(1);
  });
  add("rainbow_rush_lesson", "the table of a race for rainbows is explained", [](PlayedGame& game) {
    game.Await<UIRainbowRushWelcome>();
    game.Press("green_btn");
    game.Await<UIRainbowRushStartEvent>();
    Tutorial::debug_skip_all.Set(false);
    game.Press("continue_btn");
    game.Await<UIRainbowRush>();
    game.Step(2);
  });
  add("rainbow_rush_guide", "the rainbow rush's rules", [](PlayedGame& game) {
    JoinRush(game);
    game.Press("info_btn");
    game.Step(2);
  });
  add("rainbow_rush_icon", "the rainbow rush's icon in the house", [](PlayedGame& game) {
    RushOn(game);
    game.Step(6);
    game.ComeHome();
  });
  add("rainbow_rush_end", "the race for rainbows is won", FinishRush, slow);
  add(
      "rainbow_rush_prize", "the first of a race for rainbows gets the prize",
      [](PlayedGame& game) {
        FinishRush(game);
        game.Press("green_btn");
        game.Step(4);
      },
      slow);
  add("rainbow_rush_pause", "the next race for rainbows begins later", [](PlayedGame& game) {
    FinishRush(game);
    game.Press("green_btn");
    game.ComeHome();
    game.Press("rainbow_rush_btn");
    game.Await<UIRainbowRushWelcome>();
    game.Step(1);
  });
  add("rainbow_rush_card_start", "the way into a race for rainbows before a level", [](PlayedGame& game) {
    G::self->limits->Inc(EnumLimit::rush_first_start, G::time_stamp());  // or the welcome would begin it
    game.ComeHome();
    game.Press("play_btn");
    game.Await<UIM3LevelDescription>();
    game.Step(1);
  });
  add("rainbow_rush_card", "the race for rainbows before a level", [](PlayedGame& game) {
    RushOn(game);
    game.Press("play_btn");
    game.Await<UIM3LevelDescription>();
    game.Step(1);
  });
  add("rainbow_rush_quit", "what leaving a level costs in the race for rainbows", [](PlayedGame& game) {
    RushOn(game);
    game.OpenLevel();
    game.MakeMove();
    game.Step(3);
    UI::HandleAndroidBackButton();
    game.Await<UIM3Quit>();
    game.Press("btn2");
    game.Step(2);
  });
}

}  // namespace game
