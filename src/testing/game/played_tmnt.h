// A tournament on the rig, without the levels that it takes.
#pragma once

#include "common/g.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "testing/game/played_game.h"
#include "testing/gateway/tournaments_service.h"

namespace game {

struct PlayedTmnt {
  // Announce is called before the game starts. It puts the player in a club for a day where the tournament needs one.
  static TournamentsService::Tournament& Announce(PlayedGame& game, EnumTmntType type) {
    if (TmntExtensions::IsForClubs(type)) {
      auto& clubs = game.gateway.Get<ClubsService>();
      clubs.Populate();
      clubs.Join("The Gardeners", "Vera");
      clubs.ClubOf(clubs.player_id)->info.member_ctime -= std::uint32_t(game.DAY);
    }
    return game.gateway.Get<TournamentsService>().Announce(type);
  }
  // Count acts as if a level had been won.
  static void Count(const ITmnt& tmnt, std::uint32_t level, std::uint32_t value, std::uint32_t value_extra1 = 0) {
    DataTmntMetric metric;
    metric.level = level;
    metric.value = value;
    metric.value_extra1 = value_extra1;
    G::self->tmnt_hub->AddMetric(tmnt, metric);
  }
  static void Sync(PlayedGame& game) {
    auto synced = G::self->tmnt_hub->Sync(true);
    game.StepUntil([&] { return synced.IsDone(); }, 10);
  }
};

}  // namespace game
