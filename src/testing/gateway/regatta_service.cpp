/*
 * Runs regattas for one player against scripted opponents. Hold opens a regatta, joining a round
 * builds the one group that the player can be in, and score syncs keep what the player sends and
 * answer with the opponents' script. The group ties these together: scores are refused without it,
 * a second join gets it back, and leaving drops it.
 */
#include "testing/gateway/regatta_service.h"

#include <algorithm>

#include "common/g.h"
#include "records/shared/player_avatars_enums.h"
#include "save/game_data.h"
#include "testing/gateway/gateway.h"

namespace game {

RegattaService::RegattaService(Gateway& gateway)
    : opponents{{"William", {{0, 0}, {1800, 1}}},
                {"Agatha", {{0, 0}, {900, 1}, {1500, 0}}},
                {"Peter", {{0, 0}, {3600, 1}, {7200, 2}}},
                {"", {{0, 0}}}},
      gateway(gateway) {
  gateway.On<RPC_REGATTA_SYNC>([this](RPC_REGATTA_SYNC& call) {
    call.rsp.stamp = this->gateway.now();
    // Finished is set only when a sync comes, so IsActive goes by the end time and not by the
    // status.
    for (RegattaInfo& regatta : regattas)
      if (regatta.ftime <= call.rsp.stamp) regatta.status = EnumRegattaStatus::Finished;
    call.rsp.regattas = regattas;
    if (group) call.rsp.groups = {*group};
  });
  gateway.On<RPC_REGATTA_SYNC_SCORES>([this](RPC_REGATTA_SYNC_SCORES& call) {
    if (!group || group->group_id != call.req.group_id) throw Gateway::Refusal();
    my_scores.insert(my_scores.end(), call.req.score_records.begin(), call.req.score_records.end());
    call.rsp.stamp = this->gateway.now();
    call.rsp.score_history = MakeHistory();
  });
  gateway.On<RPC_REGATTA_JOIN_ROUND>([this](RPC_REGATTA_JOIN_ROUND& call) {
    using enum EnumRegattaJoinRoundStatus;
    call.rsp.stamp = this->gateway.now();
    // Without this, a group whose regatta a test has removed would turn the next join into
    // AlreadyJoined.
    if (group && !std::ranges::count(regattas, group->regatta_id, &RegattaInfo::id)) group.reset();  // it is forgotten
    // The end is checked first: a player still in the group of an ended regatta hears NotActive,
    // and gets that group along with it.
    call.rsp.status = !IsActive(call.req.regatta_id) ? NotActive : group ? AlreadyJoined : Success;
    if (call.rsp.status == Success) group = MakeGroup(call.req.regatta_id);
    if (group) call.rsp.group = *group;
  });
  gateway.On<RPC_REGATTA_LEAVE_ROUND>([this](RPC_REGATTA_LEAVE_ROUND& call) {
    using enum EnumRegattaLeaveRoundStatus;
    call.rsp.stamp = this->gateway.now();
    call.rsp.status = group ? Success : AlreadyLeft;
    group.reset();
  });
}

RegattaInfo& RegattaService::Hold(std::uint32_t seconds) {
  RegattaInfo regatta;
  regatta.id = ++last_id;
  regatta.status = EnumRegattaStatus::Active;
  regatta.ctime = regatta.stime = regatta.srtime = gateway.now();
  regatta.ftime = regatta.stime + seconds;
  return regattas.emplace_back(regatta);
}

bool RegattaService::IsActive(std::uint32_t regatta_id) const {
  const auto regatta = std::ranges::find(regattas, regatta_id, &RegattaInfo::id);
  return regatta != regattas.end() && regatta->ftime > gateway.now();
}

RegattaGroup RegattaService::MakeGroup(std::uint32_t regatta_id) {
  // Scores of the round before must not count in the new group.
  my_scores.clear();
  RegattaGroup made;
  made.regatta_id = regatta_id;
  made.group_id = ++last_group_id;
  RegattaGroupPlayer& me = made.players.emplace_back();
  // The id comes from the running game, so its game data must be there when a round is joined.
  me.player_id = G::self->game_data->PLAYER_ID();
  for (std::size_t i = 0; i < opponents.size(); ++i) {
    RegattaGroupPlayer& opponent = made.players.emplace_back();
    opponent.player_id = FIRST_OPPONENT + std::uint32_t(i);
    opponent.name = opponents[i].name;
    opponent.avatar = EnumPlayerAvatar(std::uint32_t(EnumPlayerAvatar::GenericMale) + 1 + std::uint32_t(i));
  }
  return made;
}

// Gives the whole script whatever the time is, later records too, and leaves out the player's own
// scores. Agatha, at index 1, yields three records under id 900002, at 0, 900 and 1500 seconds.
std::vector<RegattaScoreRecord> RegattaService::MakeHistory() const {
  std::vector<RegattaScoreRecord> history;
  for (std::size_t i = 0; i < opponents.size(); ++i)
    for (const auto& [seconds, score] : opponents[i].scores) {
      RegattaScoreRecord& record = history.emplace_back();
      record.player_id = FIRST_OPPONENT + std::uint32_t(i);
      record.ctime = seconds;
      record.score = score;
    }
  return history;
}

}  // namespace game
