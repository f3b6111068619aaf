#include "testing/gateway/derby_service.h"

#include <algorithm>

#include "records/progression/stock_enums.h"
#include "testing/gateway/account_service.h"
#include "testing/gateway/gateway.h"

namespace game {
namespace {

constexpr std::uint32_t FIRST_OPPONENT = 501;
constexpr std::uint32_t PRIZES[] = {1000, 500, 250};  // coins

RaceTop Participant(std::uint32_t id, std::string name, EnumPlayerAvatar avatar, std::uint32_t now) {
  RaceTop participant;
  participant.player_id = id;
  participant.name = std::move(name);
  participant.avatar = avatar;
  participant.jtime = participant.last_update = now;
  return participant;
}

}  // namespace

DerbyService::DerbyService(Gateway& gateway)
    : opponents{{"Clara", EnumPlayerAvatar::CharacterMother, 2400},
                {"Peter", EnumPlayerAvatar::CharacterJoe, 3600},
                {"Ada", EnumPlayerAvatar::GenericFemale, 5400},
                {"Mark", EnumPlayerAvatar::CharacterJames, 0}},
      gateway(gateway) {
  gateway.On<RPC_RACE_SYNC>([this](RPC_RACE_SYNC& call) {
    for (DerbyInfo& derby : derbies) Refresh(derby);
    call.rsp.stamp = this->gateway.now();
    call.rsp.derbies = derbies;
  });
  gateway.On<RPC_RACE_JOIN>([this](RPC_RACE_JOIN& call) {
    call.rsp.stamp = this->gateway.now();
    call.rsp.race = Join(call.req.derby_id);
  });
  gateway.On<RPC_RACE_UPDATE>([this](RPC_RACE_UPDATE& call) {
    RaceInfo* const race = FindRace(call.req.race_id);
    if (!race) throw Gateway::Refusal();
    for (DerbyInfo& derby : derbies) Refresh(derby);
    RaceTop& me = race->top.front();
    if (race->status == EnumRaceStatus::Active && call.req.score > me.score) {
      me.score = call.req.score;
      me.last_update = this->gateway.now();
    }
    for (DerbyInfo& derby : derbies) Refresh(derby);
    call.rsp.stamp = this->gateway.now();
    call.rsp.race_summary.race_id = race->race_id;
    call.rsp.race_summary.derby_id = race->derby_id;
    call.rsp.race_summary.status = race->status;
    call.rsp.race_summary.top = race->top;
  });
}

DerbyInfo& DerbyService::Begin(std::uint32_t seconds, std::uint32_t target_score) {
  DerbyInfo& derby = derbies.emplace_back();
  derby.derby_id = ++last_id;
  derby.status = EnumDerbyStatus::Active;
  derby.stime = derby.ctime = gateway.now();
  derby.ftime = derby.stime + seconds;
  derby.target_score = target_score;
  derby.prohibition_interval = 600;
  return derby;
}

std::uint32_t DerbyService::PlayerScore() const {
  return derbies.back().races.back().top.front().score;
}

RaceInfo& DerbyService::Join(std::uint32_t derby_id) {
  const auto derby = std::ranges::find(derbies, derby_id, &DerbyInfo::derby_id);
  if (derby == derbies.end()) throw Gateway::Refusal();
  Refresh(*derby);
  const auto running = std::ranges::find(derby->races, EnumRaceStatus::Active, &RaceInfo::status);
  if (running != derby->races.end()) return *running;
  if (derby->status != EnumDerbyStatus::Active) throw Gateway::Refusal();
  RaceInfo& race = derby->races.emplace_back();
  race.race_id = ++last_id;
  race.derby_id = derby_id;
  race.league_id = 1;
  race.target_score = derby->target_score;
  race.status = EnumRaceStatus::Active;
  race.score_emul_time_step = 60;
  race.score_emul_time_total = 600;
  racing = opponents;
  race.max_members = std::uint32_t(racing.size() + 1);
  race.top.push_back(Participant(AccountService::PLAYER_ID, "", EnumPlayerAvatar::CharacterRire, gateway.now()));
  for (std::uint32_t i = 0; i < racing.size(); ++i)  // they have been waiting for the player
    race.top.push_back(Participant(FIRST_OPPONENT + i, racing[i].name, racing[i].avatar, gateway.now() - 90 + 20 * i));
  for (std::uint32_t place = 1; place <= std::size(PRIZES); ++place) {
    RaceReward& reward = race.rewards.emplace_back();
    reward.place = place;
    reward.proto_id = std::uint32_t(EnumStock::MONEY);
    reward.amount = PRIZES[place - 1];
  }
  return race;
}

// A race is over when the player is through, or as many others as there are prizes, or the derby is.
void DerbyService::Refresh(DerbyInfo& derby) {
  const std::uint32_t now = gateway.now(), counted = std::min(now, derby.ftime);
  if (now >= derby.ftime) derby.status = EnumDerbyStatus::Finished;
  for (RaceInfo& race : derby.races) {
    if (race.status != EnumRaceStatus::Active) continue;
    for (std::size_t i = 1; i < race.top.size(); ++i) {
      RaceTop& one = race.top[i];
      const std::uint32_t pace = racing[i - 1].seconds_per_level;
      if (pace == 0) continue;
      one.score = std::min((counted - one.jtime) / pace, race.target_score);
      one.last_update = one.jtime + one.score * pace;
    }
    const auto through = std::ranges::count(race.top, race.target_score, &RaceTop::score);
    if (race.top.front().score >= race.target_score || through >= std::ssize(race.rewards) ||
        derby.status == EnumDerbyStatus::Finished)
      race.status = EnumRaceStatus::Finished;
  }
}

RaceInfo* DerbyService::FindRace(std::uint32_t race_id) {
  for (DerbyInfo& derby : derbies)
    for (RaceInfo& race : derby.races)
      if (race.race_id == race_id) return &race;
  return nullptr;
}

}  // namespace game
