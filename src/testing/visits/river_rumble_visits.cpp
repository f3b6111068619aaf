// Visits to the river rumble.
#include "competitions/river_rumble/river_rumble_api.h"
#include "competitions/river_rumble/river_rumble_hub.h"
#include "competitions/river_rumble/windows/ui_river_rumble_choose_opponent.h"
#include "competitions/river_rumble/windows/ui_river_rumble_main_screen.h"
#include "competitions/river_rumble/windows/ui_river_rumble_notices.h"
#include "competitions/river_rumble/windows/ui_river_rumble_win.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "engine/device/preferences.h"
#include "match3/mode/result/ui_m3_quit.h"
#include "match3/mode/start/ui_m3_level_description.h"
#include "records/json.h"
#include "records/local/river_rumble.h"
#include "save/configs.h"
#include "testing/game/played_game.h"
#include "testing/game/played_tmnt.h"
#include "testing/game/still_there.h"
#include "testing/gateway/river_rumble_service.h"
#include "testing/gateway/tournaments_service.h"
#include "testing/visits/visits.h"

namespace game {
namespace {

using RumbleSteps = std::function<void(PlayedGame&)>;

// Fills in what the visits with a served contest share. The contest is begun at the gateway's
// service in before_start, so it is there before the lead runs, and a lead only has to walk to it.
GameState WithContest(std::string name, std::string about, RumbleSteps lead) {
  return {.name = std::move(name),
          .about = std::move(about),
          .level = 26,
          .knows_everything = true,
          .with_server = true,
          .before_start = [](PlayedGame& game) { game.gateway.Get<RiverRumbleService>().Begin(2 * game.DAY); },
          .lead = std::move(lead)};
}

// The device holds a contest by itself.
void PrepareDemo(PlayedGame& game) {
  game.Set(Settings::GAME_RIVER_RUMBLE_DEMO_MODE, true);
  RiverRumbleLocalDemoData data;
  RiverRumbleTimetableItem& item = data.timetable.emplace_back();
  item.id = 1;
  // The contest starts at the game's own present and lasts seven days from there, so the visit
  // falls inside it at once.
  item.start_stamp = game.now();
  item.duration = std::uint32_t(7 * game.DAY);
  item.proto_id = Configs::ID("@river_rumble/lilies");
  // ToJson gets a pointer to data, so the item has to be filled in before this line. The string
  // goes under the key that the demo API itself names.
  Preferences::Get().SetString(RiverRumbleDemoAPI::PREF_KEY, ToJson({RiverRumbleLocalDemoData::TABLE, &data}));
}

// The first time a lesson leads to the icon.
void MeetRumble(PlayedGame& game) {
  game.ComeHome();
  game.Press("river_rumble_btn");
  game.Require(game.WaitFor("UIRiverRumbleWelcome"), "The river rumble does not welcome the player");
}

// Goes on from the welcome to the choice of an opponent. The wait matters to BeginRumble, which
// presses a button of the same name next: without it that press could still fall on the welcome.
void JoinRumble(PlayedGame& game) {
  MeetRumble(game);
  game.Press("green_btn");
  game.Await<UIRiverRumbleChooseOpponent>();
}

// Joins, starts the contest and returns it, so that callers can go on changing it. No level is
// played: with levels_won at 3, M3Won is called three times, and with 0 not at all.
RiverRumble& BeginRumble(PlayedGame& game, int levels_won) {
  JoinRumble(game);
  game.Press("green_btn");
  game.Await<UIRiverRumbleMainScreen>();
  RiverRumble& rumble = StillThere(G::self->river_rumble_hub->FindFirstActive());
  // The main screen is already open when these wins are counted. A visit that needs a screen
  // opened after them has to leave and come back, as river_rumble_middle does.
  for (; levels_won > 0; --levels_won) rumble.M3Won();
  return rumble;
}

void LeaveRiver(PlayedGame& game) {
  game.Press("close_btn");
  game.ComeHome();
}

// Opens the progress window by hand, after the wins and the loss have been counted. The loss comes
// after the river is left, and before the window is given the contest.
void ShowRumbleProgress(PlayedGame& game, int levels_won, bool loses) {
  RiverRumble& rumble = BeginRumble(game, levels_won);
  LeaveRiver(game);
  if (loses) rumble.M3Lose();
  const auto init = [&rumble](auto& window) {
    // This pointer leads to the contest that BeginRumble found through the hub, not to a local of
    // this function, so the window may keep it after the return.
    window.rr = &rumble;
    window.show_progress = true;
  };
  UI::OpenAsync<UIRiverRumbleMainScreenBase>(StillThere(rumble.FindProto()).main_progress_ui, {.init = init}).Forget();
  // The contest's proto chooses the window, but this wait names one type. A proto with an
  // unrelated window would not satisfy it.
  game.Await<UIRiverRumbleMainProgress>();
}

}  // namespace

void AddRiverRumbleVisits(Visits& visits) {
  const auto add = [&](const char* name, const char* about, RumbleSteps lead) {
    visits.push_back(WithContest(name, about, std::move(lead)));
  };
  // Written out rather than passed to add, because WithContest would bring a server and begin a
  // contest there, while this one lives in the preferences.
  visits.push_back({.name = "river_rumble_demo",
                    .about = "a river rumble that needs no servers",
                    .level = 26,
                    .knows_everything = true,
                    .before_start = PrepareDemo,
                    .lead = MeetRumble});
  add("river_rumble", "a river rumble is offered", MeetRumble);
  add("river_rumble_opponents", "who takes part in the river rumble", [](PlayedGame& game) {
    JoinRumble(game);
    game.Step(6);
  });
  add("river_rumble_start", "the river before the first level", [](PlayedGame& game) { BeginRumble(game, 0); });
  add("river_rumble_middle", "the river after four levels", [](PlayedGame& game) {
    BeginRumble(game, 4);
    LeaveRiver(game);
    game.Press("river_rumble_btn");
    game.Await<UIRiverRumbleMainScreen>();
  });
  add("river_rumble_guide", "the river rumble's rules", [](PlayedGame& game) {
    BeginRumble(game, 0);
    game.Press("help_btn");
    game.Step(2);
  });
  add("river_rumble_leap", "a level of the river rumble was won", [](PlayedGame& game) {
    ShowRumbleProgress(game, 3, false);
    game.Step(4.5f);
  });
  add("river_rumble_fall", "a level of the river rumble was lost", [](PlayedGame& game) {
    ShowRumbleProgress(game, 2, true);
    game.Step(1.2f);
  });
  add("river_rumble_win", "the other bank is reached", [](PlayedGame& game) {
    // Seven wins are counted, and closing the main screen then has to bring the win window.
    // LeaveRiver would go home before that window was awaited.
    BeginRumble(game, 7);
    game.Press("close_btn");
    game.Await<UIRiverRumbleWin>();
  });
  add("river_rumble_icon", "the river rumble's icon in the house", [](PlayedGame& game) {
    BeginRumble(game, 2);
    LeaveRiver(game);
    game.Step(1.5f);
  });
  add("river_rumble_restart", "who has lost has to wait", [](PlayedGame& game) {
    BeginRumble(game, 2).M3Lose();
    LeaveRiver(game);
    game.Press("river_rumble_btn");
    game.Step(2);
  });
  add("river_rumble_end", "the river rumble is over", [](PlayedGame& game) {
    BeginRumble(game, 2);
    // The river is not left first: the day passes while its main screen is open.
    game.MoveCalendar(game.DAY);
    game.Press("continue_btn");
    game.WaitFor("UIRiverRumbleEnd", 60);
  });
  add("river_rumble_warning", "a level that would not count for the river rumble", [](PlayedGame& game) {
    RiverRumble& rumble = BeginRumble(game, 2);
    LeaveRiver(game);
    // Changed only once the player is home. With the sequence left alone, the same button leads to
    // the level's description, as in river_rumble_card.
    rumble.sequence = EnumRiverRumbleSequence::HighSociety;
    game.Press("play_btn");
    game.WaitFor("UIRiverRumbleWarning");
  });
  add("river_rumble_champions", "the river before a level of the champions", [](PlayedGame& game) {
    game.gateway.Get<TournamentsService>().Announce(EnumTmntType::Champs);
    // Sync has to follow the announcement and come before the search, which needs the tournament
    // to be known to the game.
    PlayedTmnt::Sync(game);
    PlayedTmnt::Count(StillThere(G::self->tmnt_hub->FindAvailable<TmntChamps>()), 1, 12);
    // The sequence changes while the main screen is open, so the screen is closed and opened again
    // to be seen with it.
    BeginRumble(game, 2).sequence = EnumRiverRumbleSequence::HighSociety;
    LeaveRiver(game);
    game.Press("river_rumble_btn");
    game.Await<UIRiverRumbleMainScreen>();
  });
  add("river_rumble_card", "the river rumble before a level", [](PlayedGame& game) {
    BeginRumble(game, 2);
    LeaveRiver(game);
    game.Press("play_btn");
    game.Await<UIM3LevelDescription>();
    game.Step(1);
  });
  add("river_rumble_quit", "what leaving a level costs in the river rumble", [](PlayedGame& game) {
    BeginRumble(game, 2);
    LeaveRiver(game);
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
