/*
 * Looks up how players are shown, from one server call or, while the mock network is on, from
 * made-up records. GetSocialPlayers picks the source; GetSocialPlayer takes the server whichever
 * is on and wraps the front of the list in an optional. A failed call ends as an empty list, so a
 * caller can't tell it from ids that nobody knows.
 */
#include "account/social/social_player_manager.h"

#include <utility>

#include "account/profile/player_profile.h"
#include "account/social/facebook_network_mock.h"
#include "analytics/stats_util.h"
#include "common/g.h"
#include "core/log.h"
#include "net/server_api.h"
#include "records/net/social_calls.h"

namespace game {
namespace {

Task<std::vector<SocialPlayer>> PlayersFromServer(std::vector<std::uint32_t> ids) {
  constexpr double TIMEOUT = 3;
  RPC_GET_SOCIAL_PLAYERS call;
  call.req.ids = std::move(ids);
  // Whatever a failed call has left in the reply is dropped: the list is the server's answer or
  // empty.
  if (!co_await G::self->server_api->Call(call, TIMEOUT)) call.rsp.players.clear();
  co_return call.rsp.players;
}

Task<std::vector<SocialPlayer>> MadeUpPlayers(std::vector<std::uint32_t> ids) {
  std::vector<SocialPlayer> players(ids.size());
  for (std::size_t i = 0; i < ids.size(); ++i) {
    const bool is_me = ids[i] == StatsUtil::GetInGamePlayerId();
    players[i].id = ids[i];
    players[i].avatar = is_me ? G::self->player_profile->avatar : EnumPlayerAvatar::SocialFacebook;
    // The fake id follows the place in the request, not the player: a friend asked for second gets
    // the id for index 1, and the same friend asked for alone gets the one for index 0.
    players[i].soc_id = is_me ? G::self->facebook()->GetId() : FacebookNetworkMock::GetFakeFriendId(i);
  }
  co_await Seconds{1};
  co_return players;
}

}  // namespace

Task<std::vector<SocialPlayer>> SocialPlayerManager::GetSocialPlayers(std::vector<std::uint32_t> ids) {
  return FacebookNetworkMock::IsEnabled() ? MadeUpPlayers(std::move(ids)) : PlayersFromServer(std::move(ids));
}

Task<std::optional<SocialPlayer>> SocialPlayerManager::GetSocialPlayer(std::uint32_t id) {
  const std::vector<std::uint32_t> ids{id};
  const std::vector<SocialPlayer> players = co_await PlayersFromServer(ids);
  if (!players.empty()) co_return players.front();
  Log::Error("Player with ID " + std::to_string(id) + " not found.");
  co_return std::nullopt;
}

}  // namespace game
