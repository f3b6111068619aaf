/*
 * Plays the server of races against made-up opponents whose results are complete from the start. A
 * sync hands out the rushes and races; joining a rush adds a race with the player first and the
 * opponents after, and scores that the player sends are appended to that race. Calls that name an
 * unknown rush or race are refused.
 */
#include "testing/gateway/rainbow_rush_service.h"

#include <algorithm>

#include "testing/gateway/account_service.h"
#include "testing/gateway/gateway.h"

namespace game {
namespace {

constexpr std::uint32_t FIRST_RACER = 701, RUSH_RACE_TIME = 3600;

}  // namespace

RainbowRushService::RainbowRushService(Gateway& its_gateway)
    : opponents{{"Clara", EnumPlayerAvatar::CharacterMother, 700, 260},
                {"Peter", EnumPlayerAvatar::CharacterJoe, 900, 180},
                {"Ada", EnumPlayerAvatar::GenericFemale, 1300, 210},
                {"Mark", EnumPlayerAvatar::CharacterJames, 3000, 150}},
      gateway(its_gateway) {
  gateway.On<RPC_RUSH_SYNC>([this](RPC_RUSH_SYNC& call) {
    call.rsp.stamp = gateway.now();
    call.rsp.rushes = rushes;
    call.rsp.races = races;
  });
  gateway.On<RPC_RUSH_JOIN_RACE>([this](RPC_RUSH_JOIN_RACE& call) { call.rsp.race = Join(call.req.rush_id); });
  gateway.On<RPC_RUSH_SAVE_SCORE>([this](RPC_RUSH_SAVE_SCORE& call) {
    RushRace& race = FindRace(call.req.race_id);
    auto& history = race.players.front().score_history;
    history.insert(history.end(), call.req.score_records.begin(), call.req.score_records.end());
    call.rsp.race = race;
  });
  // Leaving changes nothing; the lookup only refuses an unknown race.
  gateway.On<RPC_RUSH_LEAVE_RACE>([this](RPC_RUSH_LEAVE_RACE& call) { FindRace(call.req.race_id); });
}

Rush& RainbowRushService::Begin(std::uint32_t seconds) {
  Rush& rush = rushes.emplace_back();
  rush.id = ++last_id;
  rush.status = EnumRushStatus::Active;
  rush.ctime = rush.stime = rush.srtime = gateway.now();
  rush.ftime = rush.frtime = rush.stime + seconds;
  return rush;
}

// Sums the records of the first racer, whom Join makes the player. It needs a race, so a join must
// come before it, and again after Forget.
std::uint32_t RainbowRushService::PlayerScore() const {
  std::uint32_t sum = 0;
  for (const RushScoreRecord& record : races.back().players.front().score_history) sum += record.score;
  return sum;
}

RushRace RainbowRushService::Join(std::uint32_t rush_id) {
  if (std::ranges::find(rushes, rush_id, &Rush::id) == rushes.end()) throw Gateway::Refusal();
  RushRace& race = races.emplace_back();
  race.rush_id = rush_id;
  // Counted after the row is added, so ids begin at 1, and begin there again after Forget.
  race.race_id = std::uint32_t(races.size());
  race.players.emplace_back().player_id = AccountService::PLAYER_ID;
  for (const Opponent& opponent : opponents) {
    RushRacePlayer& player = race.players.emplace_back();
    // The size already counts the player and this row, so the four default opponents get 703 to
    // 706.
    player.player_id = FIRST_RACER + std::uint32_t(race.players.size());
    player.name = opponent.name;
    player.avatar = opponent.avatar;
    // Clara, at 700 seconds a level, gets records at 700, 1400, 2100, 2800 and 3500: five times
    // 260, or 1300. A step of 0 would never end the loop.
    for (std::uint32_t time = opponent.seconds_per_level; time < RUSH_RACE_TIME; time += opponent.seconds_per_level) {
      RushScoreRecord& record = player.score_history.emplace_back();
      record.ctime = time;
      record.score = opponent.score_per_level;
    }
  }
  return race;
}

RushRace& RainbowRushService::FindRace(std::uint32_t race_id) {
  const auto race = std::ranges::find(races, race_id, &RushRace::race_id);
  if (race == races.end()) throw Gateway::Refusal();
  return *race;
}

}  // namespace game
