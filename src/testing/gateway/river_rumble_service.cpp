/*
 * Builds contests whose whole course is settled at the join. Begin puts an item in the timetable;
 * a join or a rejoin works out participants and steps afresh from the opponents list, and nothing
 * is stored about who has joined.
 */
#include "testing/gateway/river_rumble_service.h"

#include <algorithm>

#include "save/configs.h"
#include "testing/gateway/gateway.h"

namespace game {
namespace {

constexpr std::uint32_t FIRST_PLAYER = 601;

// Id, name and avatar depend on the index alone, so an index means the same player in each list.
// Index 13 is id 614, Vera, with avatar 3.
std::vector<RiverRumbleParticipant> MakePlayers(std::uint32_t first, std::uint32_t count) {
  constexpr const char* NAMES[] = {"Clara", "Peter", "Ada", "Mark", "Inga", "Igor", "Vera"};
  constexpr std::uint32_t CHARACTERS = 12;
  std::vector<RiverRumbleParticipant> players;
  for (std::uint32_t i = first; i < first + count; ++i) {
    RiverRumbleParticipant& player = players.emplace_back();
    player.id = FIRST_PLAYER + i;
    player.name = NAMES[i % std::size(NAMES)];
    player.avatar = EnumPlayerAvatar(2 + i % CHARACTERS);
  }
  return players;
}

}  // namespace

RiverRumbleService::RiverRumbleService(Gateway& its_gateway) : gateway(its_gateway) {
  gateway.On<RPC_RIVER_RUMBLE_SYNC>([this](RPC_RIVER_RUMBLE_SYNC& call) { call.rsp.timetable.items = timetable; });
  gateway.On<RPC_RIVER_RUMBLE_JOIN>([this](RPC_RIVER_RUMBLE_JOIN& call) { call.rsp.info = Join(call.req.id); });
  gateway.On<RPC_RIVER_RUMBLE_REJOIN>([this](RPC_RIVER_RUMBLE_REJOIN& call) { call.rsp.info = Join(call.req.id); });
}

RiverRumbleTimetableItem& RiverRumbleService::Begin(std::uint32_t seconds) {
  RiverRumbleTimetableItem& item = timetable.emplace_back();
  item.id = ++last_id;
  item.start_stamp = gateway.now();
  item.duration = seconds;
  item.min_level = 20;
  item.min_time_until_end_for_start = 600;
  item.proto_id = Configs::ID("@river_rumble/lilies");
  return item;
}

// Join makes the last of the remaining opponents drop out first.
RiverRumbleJoinInfo RiverRumbleService::Join(std::uint32_t id) const {
  const auto item = std::ranges::find(timetable, id, &RiverRumbleTimetableItem::id);
  if (item == timetable.end()) throw Gateway::Refusal();
  RiverRumbleJoinInfo info;
  info.item = *item;
  // The list must hold at least one number and must not rise from stage to stage, or the count of
  // losers below would wrap around.
  info.participants = MakePlayers(0, opponents.front());
  for (std::size_t i = 0; i < opponents.size(); ++i) {
    // The last stage has no next one, so nobody loses there. By default the first step has 99
    // players: indexes 0 to 83 win and the 15 from 84 on lose. At the last step all 4 win.
    const std::uint32_t next = i + 1 < opponents.size() ? opponents[i + 1] : opponents[i];
    RiverRumbleStepInfo& step = info.steps.emplace_back();
    step.count_players = opponents[i];
    step.win_players = MakePlayers(0, next);
    step.lose_players = MakePlayers(next, opponents[i] - next);
  }
  return info;
}

}  // namespace game
