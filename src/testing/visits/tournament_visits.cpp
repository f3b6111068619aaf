#include "competitions/tmnt_windows.h"
#include "competitions/tournaments/ui_tmnt_helper.h"
#include "engine/scene/scene.h"
#include "testing/game/played_game.h"
#include "testing/game/played_tmnt.h"
#include "testing/gateway/tournaments_service.h"
#include "testing/visits/visits.h"

namespace game {
namespace {

using Steps = std::function<void(PlayedGame&)>;

// The player's tournaments are at the gateway, with opponents from its clubs. Nothing opens by itself: a visit goes
// where it wants to.
GameState WithTmnt(std::string name, std::string about, EnumTmntType type, Steps lead, float pause = 0.7f) {
  return {.name = std::move(name),
          .about = std::move(about),
          .level = 40,
          .knows_everything = true,
          .with_server = true,
          .before_start =
              [type](PlayedGame& game) {
                UITmntHelper::HoldCheckFullscreenDialog(true);
                game.gateway.Get<TournamentsService>().Announce(type);
              },
          .lead =
              [pause, lead = std::move(lead)](PlayedGame& game) {
                game.ComeHome();
                lead(game);
                game.Step(pause);
                UITmntHelper::HoldCheckFullscreenDialog(false);
              }};
}

template <class T>
T& Find() {
  return *G::self->tmnt_hub->FindAllowed<T>();
}

// Without the levels that it takes
void WinMedals(PlayedGame& game, int golden) {
  for (int i = 0; i < golden; ++i)
    PlayedTmnt::Count(Find<TmntIndividual>(), 1 + i, std::uint32_t(EnumTmntMedal::Golden));
  PlayedTmnt::Sync(game);
}

void AddIndividualVisits(Visits& visits) {
  const auto add = [&visits](const char* name, const char* about, Steps lead) {
    visits.push_back(WithTmnt(name, about, EnumTmntType::Individual, std::move(lead)));
  };
  add("rout", "the society rout's league, with goals for golden medals ahead", [](PlayedGame& game) {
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
  const auto show_medal = [](PlayedGame& game) {
    const WindowClass& type = *UITmntIndividualMedalAndScore::SelectType(M3ConfLevel());
    UI::OpenAsync<UITmntIndividualMedalAndScore>(type, [](auto& window) {
      window.Init(EnumTmntMedal::Golden, 5);
    }).Forget();
    game.StepUntil([&type] { return UI::Find(type) != nullptr; }, 5);
    game.Step(0.4f);
    engine::Scenes::Get().SetTimeScale(0.01f);  // it would go by itself
  };
  visits.push_back(WithTmnt("rout_medal", "a medal for a level that was won", EnumTmntType::Individual, show_medal, 0));
}

void ShowIcons(PlayedGame& game) {
  for (const EnumTmntType type : {EnumTmntType::Champs, EnumTmntType::Bugz, EnumTmntType::RainbowRush})
    game.gateway.Get<TournamentsService>().Announce(type);
  WinMedals(game, 2);
  PlayedTmnt::Count(*G::self->tmnt_hub->FindAvailable(EnumTmntType::Champs), 1, 1);
  PlayedTmnt::Sync(game);
  game.ComeHome();
}

}  // namespace

void AddTournamentVisits(Visits& visits) {
  AddIndividualVisits(visits);
  visits.push_back(
      WithTmnt("tmnt_icons", "the icons of tournaments in the house", EnumTmntType::Individual, ShowIcons));
  visits.push_back(
      WithTmnt("tmnt_announcement", "a clubs' tournament begins soon", EnumTmntType::Individual, [](PlayedGame& game) {
        UITmntIncomingAnnouncement::Open(
            game.gateway.Get<TournamentsService>().AnnounceEarly(EnumTmntType::Chest, 7'200));
      }));
}

}  // namespace game
