/*
 * Answers the three calls of RiverRumbleAPI either through the server gateway or from a timetable
 * kept in the device's preferences. Create picks one of the two, and Call in the base class then
 * runs its OnCall, turning false or a standard exception into Failed. A successful join doesn't
 * return at once in either case: the servers' path waits after asking for the opponents' Facebook
 * ids, and the demo waits before it invents opponents and steps. The demo reads its timetable anew
 * at each call and remembers nothing of who has joined.
 */
#include "competitions/river_rumble/river_rumble_api.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "account/social/socnet_ids_mapping.h"
#include "common/g.h"
#include "common/partnership_features.h"
#include "core/log.h"
#include "engine/base/random.h"
#include "engine/device/preferences.h"
#include "net/server_api.h"
#include "records/json.h"
#include "records/local/river_rumble.h"
#include "save/game_data.h"

namespace game {
namespace {

constexpr float WAIT_SECONDS = 5;  // for the opponents' pictures; the demo takes as long

// They all carry the player's own id, so they can't be told apart by id.
std::vector<RiverRumbleParticipant> FakePlayers(std::uint32_t count, EnumPlayerAvatar avatar) {
  RiverRumbleParticipant player;
  player.id = G::self->game_data->PLAYER_ID();
  player.name = "fake_player";
  player.avatar = avatar;
  return std::vector(count, player);
}

}  // namespace

std::unique_ptr<RiverRumbleAPI> RiverRumbleAPI::Create(ServerAPI& server_api) {
  if (PartnershipFeatures::IsRiverRumbleDemoMode()) return std::make_unique<RiverRumbleDemoAPI>();
  return std::make_unique<RiverRumbleProdAPI>(server_api, G::GetEngineTime, Settings::USE_SERVER);
}

void RiverRumbleAPI::LogException(const std::exception& error) {
  Log::Error(error.what());
}

// The servers

bool RiverRumbleProdAPI::HasActiveSession() const {
  return api.server_api->HasActiveSession();
}

Task<bool> RiverRumbleProdAPI::Join(Task<bool> joining, const RiverRumbleJoinInfo& info) {
  // The info refers to the response of the call that is being awaited, so its participants can be
  // read only after this line.
  const bool has_joined = co_await joining.ToItsEnd();
  if (!has_joined) co_return false;
  co_await RequestFacebookPlayers(info.participants).ToItsEnd();
  co_return true;
}

// The list is taken by value, so the coroutine has its own copy while it is suspended.
Task<void> RiverRumbleProdAPI::RequestFacebookPlayers(std::vector<RiverRumbleParticipant> participants) {
  for (std::size_t first = 0; first < participants.size(); first += SocNetIdsMapping::MAX_IN_BATCH) {
    SocNetIdsMapping::PlayerIds batch;
    // The last batch may be smaller: if a batch held 50, then 120 participants would go out as 50,
    // 50 and 20.
    const std::size_t end = std::min(first + SocNetIdsMapping::MAX_IN_BATCH, participants.size());
    for (std::size_t i = first; i < end; ++i) batch.push_back(participants[i].id);
    G::self->facebook_ids->RequestBatch(std::move(batch));
  }
  // The wait is fixed and nothing checks whether the ids have come, so missing pictures don't make
  // the join fail.
  co_await Seconds{WAIT_SECONDS};
}

// The demo

std::vector<RiverRumbleTimetableItem> RiverRumbleDemoAPI::ExtractFromPrefs() {
  auto& preferences = Preferences::Get();
  const std::string text = preferences.GetString(PREF_KEY);
  RiverRumbleLocalDemoData data;
  std::string error;
  // A text that is empty or can't be parsed is replaced below by an empty record, and the caller
  // gets no contests.
  if (!text.empty() && FromJson({RiverRumbleLocalDemoData::TABLE, &data}, text, error)) return data.timetable;
  const RiverRumbleLocalDemoData none;
  preferences.SetString(PREF_KEY, ToJson({RiverRumbleLocalDemoData::TABLE, &none}));
  return {};
}

Task<bool> RiverRumbleDemoAPI::OnCall(RPC_RIVER_RUMBLE_SYNC& call) {
  co_await Seconds{WAIT_SECONDS};
  call.rsp.timetable.items = ExtractFromPrefs();
  co_return true;
}

Task<bool> RiverRumbleDemoAPI::OnCall(RPC_RIVER_RUMBLE_JOIN& call) {
  co_await Seconds{WAIT_SECONDS};
  co_return Invent(call.req.id, call.rsp.info);
}

// Answered just as a first join is, since the demo doesn't know whether the player has taken part
// before.
Task<bool> RiverRumbleDemoAPI::OnCall(RPC_RIVER_RUMBLE_REJOIN& call) {
  co_await Seconds{WAIT_SECONDS};
  co_return Invent(call.req.id, call.rsp.info);
}

bool RiverRumbleDemoAPI::Invent(std::uint32_t id, RiverRumbleJoinInfo& info) {
  constexpr std::int32_t SEED = 50;
  constexpr std::uint32_t PARTICIPANTS = 30;
  const auto timetable = ExtractFromPrefs();
  const auto item = std::ranges::find(timetable, id, &RiverRumbleTimetableItem::id);
  // The info stays untouched for an id that isn't listed, and Call reports Failed.
  if (item == timetable.end()) return false;
  info.item = *item;
  info.item.seed = SEED;
  info.steps = CreateSteps();
  info.participants = FakePlayers(PARTICIPANTS, EnumPlayerAvatar(2));
  return true;
}

// Made from the last step, with few players, to the first with a hundred. The weights say how many drop out between.
std::vector<RiverRumbleStepInfo> RiverRumbleDemoAPI::CreateSteps() {
  constexpr float WEIGHTS[] = {0.98f, 1.86f, 3.19f, 3.78f, 6.45f, 1.02f, 2.44f};
  constexpr std::uint32_t ALL = 100;
  auto& random = Random::Shared();
  // As k is at most the least weight, 0.98, no share is negative and the count can't fall from one
  // pass to the next.
  const float k = *std::ranges::min_element(WEIGHTS) * std::lerp(0.1f, 1.0f, random.Value());
  const auto share = [k](float weight) { return (weight - k) / weight; };
  float sum = 0;
  // The first weight is left out: the other six alone spread the players between the last step and
  // the hundred.
  for (std::size_t i = 1; i < std::size(WEIGHTS); ++i) sum += share(WEIGHTS[i]);

  std::vector<RiverRumbleStepInfo> steps;
  const auto add = [&steps](std::uint32_t count, std::uint32_t winners, std::uint32_t losers) {
    RiverRumbleStepInfo& step = steps.emplace_back();
    step.count_players = count;
    step.win_players = FakePlayers(winners, EnumPlayerAvatar::GenericFemale);
    step.lose_players = FakePlayers(losers, EnumPlayerAvatar::GenericFemale);
  };
  const std::uint32_t last = std::uint32_t(random.Range(1, 50));
  std::uint32_t count = last, dropped = 0;
  for (std::size_t i = std::size(WEIGHTS); i-- > 0;) {
    add(count, std::max(count, 1u), std::max(dropped, 1u));
    const float next = share(WEIGHTS[i]) * float(ALL - last) / sum + float(count);
    // With k near 0.98, the last weight's share is about 0.6 and the sum about 3.39. If 10 players
    // are left at the end, next is about 25.9, so 16 drop out and the step before has 26.
    dropped = std::uint32_t(std::min(std::lrint(next), long(ALL))) - count;
    count += dropped;
  }
  add(ALL, ALL, 3);
  std::ranges::stable_sort(steps, std::greater{}, &RiverRumbleStepInfo::count_players);
  return steps;
}

}  // namespace game
