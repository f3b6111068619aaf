#include "app/root.h"

#include "account/accounts.h"
#include "common/game_loop.h"
#include "core/log.h"
#include "common/settings.h"

namespace game {

// stub: the windows for maintenance, an update, and accounts that are removed or banned
void Root::OnServerError(IRpc& call) {
  const RemoteError* const error = RemoteErrorOf(call);
  if (error && error->serr == EnumServerError::BAD_AUTH) server_api->ResetSession().Forget();
}

bool Root::FacebookIsConnected() const {
  const FacebookNetwork* const network = socnet ? socnet->GetFacebook() : nullptr;
  return network && network->IsLoggedIn();
}

// stub: the network's own window, and the reward for coming
void Root::FacebookLogin(const std::function<void(SignInStatus)>& done) { done(SignInStatus::Error); }

// stub: the window that asks for an update
Task<bool> Root::CheckNeedUpdateClient() {
  if (server_api->use_server) co_await server_api->CheckClientVersion();
  co_return false;
}

void Root::ResetShowNeedUpdateClient() {
  update_client_window_shown = false;
  fatal_stop = false;
}

Task<ServerAPI::SaveConflictResult> Root::CheckSaveConflict() { return server_api->CheckSaveConflict(); }

Task<ServerAPI::AddIdentityResult> Root::CheckIdentityConflict(EnumClientIdentity id_type, std::string id_val,
                                                               std::function<void()> on_continue) {
  auto result = co_await server_api->TryAddIdentity(id_type, id_val, true);
  if (result.IsConflict())
    game_loop->TryRestoreGame(id_type, id_val, true, on_continue, nullptr).Forget();
  else if (on_continue)
    on_continue();
  co_return result;
}

// stub: the window with a way to the support
void Root::ShowLocalSaveIssueWarning(const GameData::SaveResult& result) {
  Log::Error("The game can't be saved: " + result.ToString());
}

}  // namespace game
