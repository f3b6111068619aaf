/*
 * Adds the tournaments' named states to the list that AllVisits builds. WithTmnt makes each state:
 * it announces one tournament before the game starts and, once the player is home, runs the
 * visit's lead, which prepares scores and opens a window. Leads are stored and run later, so they
 * look tournaments up when they run. Scores given through PlayedTmnt::Count are followed by
 * PlayedTmnt::Sync before a window opens. The states fall into three groups: single players for
 * medals, clubs, and players in the remaining kinds.
 */
#include "clubs/clubs_hub.h"
#include "common/l.h"
#include "competitions/tournaments/tmnt_helper.h"
#include "competitions/tournaments/tmnt_windows.h"
#include "engine/scene/scene.h"
#include "match3/mode/start/ui_m3_level_description.h"
#include "progression/inventory/available_items.h"
#include "progression/inventory/limits.h"
#include "records/shared/limits_enums.h"
#include "testing/game/played_game.h"
#include "testing/game/played_tmnt.h"
#include "testing/game/still_there.h"
#include "testing/gateway/tournaments_service.h"
#include "testing/visits/visits.h"

namespace game {
namespace {

using Steps = std::function<void(PlayedGame&)>;

// The player's tournaments are at the gateway, with opponents from its clubs. Nothing opens by itself: a visit goes
// where it wants to.
GameState WithTmnt(std::string name, std::string about, EnumTmntType type, Steps lead, float pause = 0.7f) {
  // The lead is moved into the state's own closure, so a state may be copied and run long after
  // the function that listed it has returned.
  return {.name = std::move(name),
          .about = std::move(about),
          .level = 40,
          .knows_everything = true,
          .with_server = true,
          .before_start =
              [type](PlayedGame& game) {
                // The hold is set before the game starts, so it is already in force while the
                // player comes home. It isn't set on the game object, so the lead below has to
                // undo it.
                UITmntHelper::HoldCheckFullscreenDialog(true);
                PlayedTmnt::Announce(game, type);
              },
          .lead =
              [pause, lead = std::move(lead)](PlayedGame& game) {
                game.ComeHome();
                lead(game);
                // Many leads open a window without waiting for it; the pause gives it time to
                // appear. The hold ends after that, so a dialog that was held back can't get in
                // first.
                game.Step(pause);
                UITmntHelper::HoldCheckFullscreenDialog(false);
              }};
}

// Looks the tournament up anew at each call and hands out a reference to the hub's own object. It
// asks for what the player is allowed to enter; JoinChampions shows a kind that needs a step
// before that.
template <class T>
T& Find() {
  return StillThere(G::self->tmnt_hub->FindAllowed<T>());
}

// WinMedals spares the levels that the medals would take.
void WinMedals(PlayedGame& game, int golden) {
  // Each medal gets a level of its own, from 1 on: with golden = 2, levels 1 and 2 count one
  // golden medal each.
  for (int i = 0; i < golden; ++i)
    PlayedTmnt::Count(Find<TmntIndividual>(), 1 + i, std::uint32_t(EnumTmntMedal::Golden));
  // One Sync after the loop covers all the medals, so callers can open a window right away.
  PlayedTmnt::Sync(game);
}

// A window that would go by itself
void HoldStill(PlayedGame& game, const WindowClass& type) {
  // The type must be the very class that was opened, for the search goes by it. The wait has a
  // limit of 5, and the window then gets 0.4 more to come in before time slows down.
  game.StepUntil([&type] { return UI::Find(type) != nullptr; }, 5);
  game.Step(0.4f);
  // At a scale of 0.01 a scaled second lasts a hundred, so whatever would take the window away is
  // still far off when somebody looks at it.
  engine::Scenes::Get().SetTimeScale(0.01f);
}

void AddIndividualVisits(Visits& visits) {
  // Takes no pause, so these visits get the default of 0.7. A visit that needs another one calls
  // WithTmnt itself, as rout_medal does.
  const auto add = [&visits](const char* name, const char* about, Steps lead) {
    visits.push_back(WithTmnt(name, about, EnumTmntType::Individual, std::move(lead)));
  };
  add("rout", "the society rout's league, with goals for golden medals ahead", [](PlayedGame& game) {
    // Two medals leave the player short of a goal, so the league's window itself comes up. With
    // four, as in rout_goal, the same call leads to the reward's window.
    WinMedals(game, 2);
    UITmntIndividual::OpenFromIdleMode(Find<TmntIndividual>());
    game.Await<UITmntIndividual>();
    game.Step(2);
  });
  add("rout_goal", "a goal for golden medals is handed out", [](PlayedGame& game) {
    WinMedals(game, 4);
    UITmntIndividual::OpenFromIdleMode(Find<TmntIndividual>());
    game.Await<UITmntRewardCongrats>();
  });
  // No medal is counted here, and that is the whole difference from rout: the same window opens
  // for a player without a score.
  add("rout_greeting", "the society rout before the player has opponents", [](PlayedGame& game) {
    UITmntIndividual::OpenFromIdleMode(Find<TmntIndividual>());
    game.Await<UITmntIndividual>();
  });
  add("rout_welcome", "the invitation to the society rout", [](PlayedGame&) {
    UITmntIndividualWelcome::Open(Find<TmntIndividual>(), UITmntIndividualWelcome::Mode::WELCOME);
  });
  add("rout_medals", "what the society rout's medals are worth",
      [](PlayedGame&) { UITmntIndividualWelcome::Open(Find<TmntIndividual>(), UITmntIndividualWelcome::Mode::INFO); });
  add("rout_leagues", "all leagues of the society rout",
      [](PlayedGame&) { UITmntIndividualLeagues::Open(EnumTmntIndividualLeague::Noble); });
  add("rout_new_league", "the player has come into a higher league",
      [](PlayedGame&) { UITmntNewLeagueCongrats::Open(EnumTmntIndividualLeague::King, EnumTmntPromotion::Up); });
  // The medal's window has several classes, and SelectType picks one by the level's configuration,
  // here a default one. The choice is kept in type, so that HoldStill waits for the class that was
  // opened.
  const auto show_medal = [](PlayedGame& game) {
    const WindowClass& type = *UITmntIndividualMedalAndScore::SelectType(M3ConfLevel());
    UI::OpenAsync<UITmntIndividualMedalAndScore>(type,
                                                 {.init = [](auto& window) { window.Init(EnumTmntMedal::Golden, 5); }})
        .Forget();
    HoldStill(game, type);
  };
  // The pause is 0 because HoldStill has already let the window come in and has slowed time down.
  visits.push_back(WithTmnt("rout_medal", "a medal for a level that was won", EnumTmntType::Individual, show_medal, 0));
}

// The individual tournament is there from WithTmnt; this announces three more, so that four kinds
// are there together. They have to be announced before one of them is looked up and given a score.
void ShowIcons(PlayedGame& game) {
  for (const EnumTmntType type : {EnumTmntType::Champs, EnumTmntType::Bugz, EnumTmntType::RainbowRush})
    game.gateway.Get<TournamentsService>().Announce(type);
  WinMedals(game, 2);
  // Champs is looked up with FindAvailable, as in JoinChampions, because the player has not taken
  // part in it yet.
  PlayedTmnt::Count(StillThere(G::self->tmnt_hub->FindAvailable(EnumTmntType::Champs)), 1, 1);
  PlayedTmnt::Sync(game);
  // WithTmnt came home before the scores were there, so the player comes home once more with the
  // tournaments and scores in place.
  game.ComeHome();
}

// Window::Tmnt names the tournament that belongs to the window, so the caller can't pair the wrong
// two. The signature is that of Steps, which lets clubs_championship pass ShowTable itself as its
// lead.
template <class Window>
void ShowTable(PlayedGame& game) {
  Window::OpenFromIdleMode(Find<typename Window::Tmnt>());
  game.Await<Window>();
  game.Step(2);
}

// Opens a window by its class name and doesn't wait for it; the pause in WithTmnt is what lets it
// appear.
void OpenInfo(const char* window) {
  UI::OpenAsync(WindowClass::Named(window)).Forget();
}

// SetCups sets what each member has won for the club.
void SetCups(PlayedGame& game, std::uint32_t cups) {
  // Each score is replaced, not raised: after SetCups(game, 3) every member has 3, whatever was
  // there before. It writes to the gateway's tournament 1 without a Sync, and at() throws if there
  // is no such tournament.
  for (auto& [member, score] : game.gateway.Get<TournamentsService>().tournaments.at(1).scores) score = cups;
}

void AddClubsVisits(Visits& visits) {
  const auto add = [&visits](const char* name, const char* about, EnumTmntType type, Steps lead) {
    visits.push_back(WithTmnt(name, about, type, std::move(lead)));
  };
  using enum EnumTmntType;
  // Three cups from each member leave the party unfinished. The longer Step gives the window time
  // to move after it has opened.
  add("tea_party", "the club has come some way to its tea party", Chest, [](PlayedGame& game) {
    SetCups(game, 3);
    ShowTable<UITmntChest>(game);
    game.Step(4);
  });
  // Thirty cups from each member finish the party. The Sync and the second ComeHome stand before
  // ShowTable, so the table opens for a game that has already met the result.
  add("tea_party_over", "the club has had its tea party", Chest, [](PlayedGame& game) {
    SetCups(game, 30);
    PlayedTmnt::Sync(game);
    game.ComeHome();
    ShowTable<UITmntChest>(game);
    game.Step(8);
  });
  add("tea_party_welcome", "the invitation to the club's tea party", Chest,
      [](PlayedGame&) { UITmntChestWelcome::Open(Find<TmntChest>()); });
  add("tea_party_info", "how a club gets to its tea party", Chest, [](PlayedGame&) { OpenInfo("UITmntChestInfo"); });
  add("tea_party_ready", "the club's tea party is ready", Chest, [](PlayedGame& game) {
    // The rewards are those of the last milestone in the configuration, so the window follows it
    // when the gifts change. The list of milestones must not be empty.
    UITmntChestCongrats::Open(L::T("Поздравляем! Все готово к чаепитию! Время начинать!"),
                              SeparateAvailableItems(G::self->tmnt_hub->config().chest.milestones.back().rewards), {});
    game.Await<UITmntChestCongrats>();
  });
  // The clubs' scores stay as the gateway made them; nothing is counted for this visit.
  add("clubs_championship", "the clubs of the league", Clubs, ShowTable<UITmntClubs>);
  add("clubs_championship_team", "who has won cups for the player's club", Clubs, [](PlayedGame& game) {
    ShowTable<UITmntClubs>(game);
    game.Press("top_mark_right");
    game.Step(1);
  });
  add("clubs_championship_welcome", "the invitation to the clubs' championship", Clubs,
      [](PlayedGame&) { UITmntClubsWelcome::Open(Find<TmntClubs>()); });
  add("clubs_championship_info", "how clubs compete", Clubs, [](PlayedGame&) { OpenInfo("UITmntClubsInfo"); });
  // Goes the same way as the medal's window in AddIndividualVisits, again with a pause of 0 below,
  // but this window needs no init.
  const auto show_cup = [](PlayedGame& game) {
    const WindowClass& type = *UITmntClubsWinCup::SelectType(M3ConfLevel());
    UI::OpenAsync(type).Forget();
    HoldStill(game, type);
  };
  visits.push_back(WithTmnt("clubs_cup", "a cup for the club, for a level that was won", Clubs, show_cup, 0));
  add("cupcakes", "the cupcake marathon with a new record", BakeryMarathon, [](PlayedGame& game) {
    // The bakery's scores are counted for a club, so the player must be in one by now: last_club
    // is used without a check.
    const std::uint32_t club = G::self->clubs_hub->last_club->id;
    // Level n counts n, so the seven levels bring 1 + 2 + ... + 7 = 28.
    for (std::uint32_t level = 1; level <= 7; ++level)
      PlayedTmnt::Count(Find<TmntBakeryMarathon>(), level, club, level);
    // The win streak is a limit of the player's, kept under the tournament's id, so it holds for
    // this marathon alone. Its 7 matches the seven levels counted above; change both together.
    G::self->limits->Set({EnumLimit::tmnt_bakery_marathon_win_streak, Find<TmntBakeryMarathon>().Info().id}, 7,
                         G::time_stamp());
    PlayedTmnt::Sync(game);
    ShowTable<UITmntBakeryMarathon>(game);
  });
  add("cupcakes_team", "what each member has baked", BakeryMarathon, [](PlayedGame& game) {
    ShowTable<UITmntBakeryMarathon>(game);
    game.Press("top_mark_right");
    game.Step(1);
  });
  // Without ShowTable the ratings can be handed in: an empty TmntRatingsBakeryMarathon stands for
  // a marathon that has no clubs to list.
  add("cupcakes_forming", "the cupcake marathon has no clubs yet", BakeryMarathon, [](PlayedGame& game) {
    UITmntBakeryMarathon::OpenWithPreloadedRating(Find<TmntBakeryMarathon>(),
                                                  Poly<TmntRatings>(TmntRatingsBakeryMarathon()));
    game.Await<UITmntBakeryMarathon>();
  });
  add("cupcakes_welcome", "the invitation to the cupcake marathon", BakeryMarathon,
      [](PlayedGame&) { UITmntBakeryMarathonWelcome::Open(Find<TmntBakeryMarathon>()); });
  add("cupcakes_info", "how cupcakes are baked", BakeryMarathon,
      [](PlayedGame&) { OpenInfo("UITmntBakeryMarathonInfo"); });
}

// A player who has taken part may go on.
TmntChamps& JoinChampions(PlayedGame& game) {
  // The order matters: FindAvailable finds the tournament before the player has taken part, and
  // Find serves once 12 points are counted and synced.
  PlayedTmnt::Count(StillThere(G::self->tmnt_hub->FindAvailable<TmntChamps>()), 1, 12);
  PlayedTmnt::Sync(game);
  return Find<TmntChamps>();
}

void AddPlayersVisits(Visits& visits) {
  const auto add = [&visits](const char* name, const char* about, EnumTmntType type, Steps lead) {
    visits.push_back(WithTmnt(name, about, type, std::move(lead)));
  };
  using enum EnumTmntType;
  add("champions", "the champions of high society", Champs, [](PlayedGame& game) {
    // The result can be dropped, since ShowTable finds the tournament again by itself.
    JoinChampions(game);
    ShowTable<UITmntChamps>(game);
  });
  add("champions_level", "the window before one of the champions' levels", Champs, [](PlayedGame& game) {
    JoinChampions(game);
    ShowTable<UITmntChamps>(game);
    game.Press("decor/green_btn");
    game.Await<UIM3LevelDescription>();
    game.Step(2);
  });
  add("champions_counted", "the champions' points are being counted", Champs, [](PlayedGame& game) {
    UITmntChamps::OpenFromIdleMode(JoinChampions(game));
    game.Await<UITmntChamps>();
    // The days pass while the window is open, so it has to change on the screen instead of opening
    // in its later state.
    game.MoveCalendar(3 * game.DAY);
    game.Step(2);
  });
  add("champions_welcome", "the invitation to high society", Champs,
      [](PlayedGame& game) { UITmntChampsWelcome::Open(JoinChampions(game)); });
  add("champions_info", "how one gets into high society", Champs, [](PlayedGame&) { OpenInfo("UITmntChampsInfo"); });
  add("garden_walk", "who makes the most bugs of chips", Bugz, [](PlayedGame& game) {
    PlayedTmnt::Count(Find<TmntBugz>(), 1, 32);
    PlayedTmnt::Sync(game);
    ShowTable<UITmntBugz>(game);
  });
  add("garden_walk_welcome", "the invitation to a walk in the garden", Bugz,
      [](PlayedGame&) { UITmntBugzWelcome::Open(Find<TmntBugz>()); });
  add("tmnt_rainbow_rush_welcome", "the invitation to a tournament of rainbows", RainbowRush,
      [](PlayedGame&) { UITmntRainbowRushWelcome::Open(Find<TmntRainbowRush>()); });
  add("tmnt_rainbow_rush_start", "the tournament of rainbows begins", RainbowRush,
      [](PlayedGame&) { UITmntRainbowRushStartEvent::Open(Find<TmntRainbowRush>()); });
  add("tmnt_rainbow_rush", "the player leads the tournament of rainbows", RainbowRush, [](PlayedGame& game) {
    // This tournament keeps its score in the game: it is started and scored directly, with no
    // Count or Sync. Start comes before AddScore.
    TmntRainbowRush& rush = Find<TmntRainbowRush>();
    rush.Start();
    rush.AddScore(1, 120);
    game.MoveCalendar(600);
    ShowTable<UITmntRainbowRush>(game);
  });
  // The bugs have no info window opened by name as the others do; their welcome window shows it in
  // another mode.
  add("garden_walk_info", "how bugs count", Bugz,
      [](PlayedGame&) { UITmntBugzWelcome::Open(Find<TmntBugz>(), UITmntBugzWelcome::Mode::INFO); });
}

}  // namespace

// The order here is the order within AllVisits, and visits_test picks each visit's language by
// that position.
void AddTournamentVisits(Visits& visits) {
  AddIndividualVisits(visits);
  AddClubsVisits(visits);
  AddPlayersVisits(visits);
  visits.push_back(
      WithTmnt("tmnt_icons", "the icons of tournaments in the house", EnumTmntType::Individual, ShowIcons));
  visits.push_back(
      WithTmnt("tmnt_announcement", "a clubs' tournament begins soon", EnumTmntType::Individual, [](PlayedGame& game) {
        // The individual tournament comes from WithTmnt; the clubs' one is announced 7200 ahead of
        // its start, and what AnnounceEarly returns goes straight into the window.
        UITmntIncomingAnnouncement::Open(
            game.gateway.Get<TournamentsService>().AnnounceEarly(EnumTmntType::Chest, 7'200));
      }));
}

}  // namespace game
