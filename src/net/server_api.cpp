#include "net/server_api.h"

#include "common/l.h"
#include "common/platform.h"
#include "core/log.h"
#include "records/net/account_calls.h"
#include "records/net/save_calls.h"
#include "save/save_diff.h"

namespace game {
namespace {

std::optional<RemoteError> ErrorOf(const IRpc& call) {
  const RemoteError* error = call.isFailed() ? RemoteErrorOf(call) : nullptr;
  return error ? std::optional(*error) : std::nullopt;
}

std::string TextOf(const std::optional<RemoteError>& error) {
  return error ? error->ToString() : "";
}

template <class E>
std::string TextOf(const std::optional<RemoteError>& error, E result) {
  const EnumItem* item = TableOf(result).find(std::int32_t(result));
  return TextOf(error) + ", " + (item ? std::string(item->name) : std::to_string(std::int32_t(result)));
}

const RemoteError NO_SERVER(EnumServerError::GENERIC, "");

}  // namespace

std::string ServerAPI::IdentityResult::ToString() const {
  return TextOf(rpc_error);
}
std::string ServerAPI::SaveConflictResult::ToString() const {
  return TextOf(rpc_error);
}
std::string ServerAPI::RestorePlayerResult::ToString() const {
  return TextOf(rpc_error, restore_error);
}
std::string AddIdentityResult::ToString() const {
  return TextOf(rpc_error, add_error);
}

ServerAPI::ServerAPI(IServerInstallation& install, std::unique_ptr<HttpClient> client, bool use_server)
    : use_server(use_server), install(install), gateway(std::move(client)) {}

ServerAPI::~ServerAPI() {
  fetching.Cancel();
}

Task<std::string> ServerAPI::TryGetSessionTicket(bool auto_create_player) {
  while (getting_session()) co_await NextFrame{};
  if (session_ticket.empty()) {
    // Others wait for the ticket too, so fetching it goes on when whoever began it is gone.
    fetching = FetchSessionTicket(auto_create_player);
    co_await fetching.ToItsEnd();
  }
  co_return session_ticket;
}

Task<void> ServerAPI::FetchSessionTicket(bool auto_create_player) {
  if (auto_create_player && !HasAccount()) {
    CreatePlayerResult created = co_await TryCreatePlayer();
    if (created.IsOk()) install.AttachToServer(created.player_id, std::move(created.ext_id), created.reg_time);
  }
  if (HasAccount()) session_ticket = co_await DoLogin();
}

// Nobody knows the account of a game that was begun with the server off.
bool ServerAPI::HasAccount() const {
  return install.IsAttachedToServer() && (!use_server || install.EXT_ID() != FAKE_EXT_ID);
}

Task<ServerAPI::CreatePlayerResult> ServerAPI::TryCreatePlayer() {
  Log::Info("Creating player on the server");
  if (!use_server) co_return CreatePlayerResult{.ext_id = FAKE_EXT_ID, .player_id = FAKE_PLAYER_ID};
  RPC_CREATE_PLAYER call;
  call.req.client_version = install.CLIENT_VERSION();
  call.req.platform = Platform::Get();
  call.req.lang = std::uint32_t(L::GetSystemLanguage());
  if (billing_currency) call.req.billing_currency = billing_currency();
  if (country_code) call.req.country_code = country_code();
  if (!co_await gateway->Call(call)) co_return CreatePlayerResult{.rpc_error = ErrorOf(call)};
  co_return CreatePlayerResult{.ext_id = call.rsp.ext_id, .player_id = call.rsp.player_id, .reg_time = call.rsp.stamp};
}

Task<std::string> ServerAPI::DoLogin() {
  if (!use_server) co_return FAKE_SERVER_TICKET;
  RPC_LOGIN call;
  call.req.ext_id = install.EXT_ID();
  if (!co_await gateway->Call(call)) co_return std::string();
  co_return call.rsp.ticket;
}

Task<void> ServerAPI::ResetSession() {
  while (getting_session()) co_await NextFrame{};
  session_ticket.clear();
}

Task<bool> ServerAPI::Call(IRpc& call, double timeout) {
  return CallWithTicket(*this, *gateway, use_server, call, timeout);
}

Task<bool> CallWithTicket(ServerAPI& server_api, HttpClient& client, bool use_server, IRpc& call, double timeout) {
  if (!use_server) {
    call.setError(std::make_unique<RemoteError>(EnumRpcError::NET_ERROR, "Server is not used"));
    co_return false;
  }
  if (call.SetTicket("")) {
    const std::weak_ptr life = client.life;
    const std::string ticket = co_await server_api.TryGetSessionTicket(false);
    if (life.expired()) {  // a restart took the feature away
      call.setError(std::make_unique<RemoteError>(EnumRpcError::CLIENT_CANCELLED, ""));
      co_return false;
    }
    if (ticket.empty()) {
      call.setError(std::make_unique<RemoteError>(EnumServerError::BAD_AUTH, "No session ticket"));
      co_return false;
    }
    call.SetTicket(ticket);
  }
  co_return co_await client.Call(call, timeout);
}

Task<ServerAPI::VersionCheckResult> ServerAPI::CheckClientVersion() {
  RPC_CHECK_CLIENT_VERSION call;  // the version travels in a header
  if (!co_await gateway->Call(call)) co_return VersionCheckResult::Error;
  co_return call.rsp.recommended_client_update ? VersionCheckResult::UpdateRecommended : VersionCheckResult::OK;
}

Task<ServerAPI::IdentityResult> ServerAPI::TryGetIdentity(EnumClientIdentity id_type, std::string id) {
  if (!use_server) co_return IdentityResult{.rpc_error = NO_SERVER};
  RPC_GET_IDENTITY call;
  call.req.id_type = id_type;
  call.req.id_value = std::move(id);
  if (!co_await gateway->Call(call)) co_return IdentityResult{.rpc_error = ErrorOf(call)};
  const auto& found = call.rsp;
  co_return IdentityResult{.player_id = found.player_id,
                           .is_forced = found.is_forced,
                           .level = found.level,
                           .coins = found.coins,
                           .last_online = found.last_online};
}

Task<ServerAPI::RestorePlayerResult> ServerAPI::TryRestorePlayer(bool keep_my_data, EnumClientIdentity id_type,
                                                                 std::string id) {
  if (!use_server) co_return RestorePlayerResult{.rpc_error = NO_SERVER};
  RPC_RESTORE_GAME call;
  call.req.ticket = co_await TryGetSessionTicket(false);
  call.req.id_type = id_type;
  call.req.id_value = std::move(id);
  call.req.keep_my_data = keep_my_data;
  if (!co_await gateway->Call(call)) co_return RestorePlayerResult{.rpc_error = ErrorOf(call)};
  co_return RestorePlayerResult{.restore_error = call.rsp.error, .restored = std::move(call.rsp.restored)};
}

Task<ServerAPI::AddIdentityResult> ServerAPI::TryAddIdentity(EnumClientIdentity id_type, std::string id,
                                                             bool auto_create_player) {
  if (!use_server) co_return AddIdentityResult{};
  if (id.empty()) {
    const EnumItem* kind = TableOf(id_type).find(std::int32_t(id_type));
    Log::Error("Attempted to add empty identity " +
               (kind ? std::string(kind->name) : std::to_string(std::int32_t(id_type))));
    co_return AddIdentityResult{};
  }
  RPC_TRY_ADD_IDENTITY call;
  call.req.ticket = co_await TryGetSessionTicket(auto_create_player);
  call.req.id_type = id_type;
  call.req.id_value = std::move(id);
  if (!co_await gateway->Call(call)) co_return AddIdentityResult{.rpc_error = ErrorOf(call)};
  co_return AddIdentityResult{.add_error = call.rsp.error, .conflict_player_id = call.rsp.conflict_player_id};
}

Task<ServerAPI::SaveConflictResult> ServerAPI::CheckSaveConflict() {
  if (!use_server) co_return SaveConflictResult{};
  RPC_CHECK_SAVE_CONFLICT call;
  if (!co_await Call(call)) co_return SaveConflictResult{.rpc_error = ErrorOf(call)};
  SaveConflictResult result{.conflict_ext_id = call.rsp.conflict_ext_id};
  if (result.IsConflict()) OnDataConflict(result.conflict_ext_id, true);
  co_return result;
}

Task<bool> ServerAPI::IsPlayerRemoved() {
  if (!use_server) co_return true;
  if (!HasAccount()) co_return false;
  RPC_LOGIN call;
  call.req.ext_id = install.EXT_ID();
  if (co_await gateway->Call(call)) {
    session_ticket = std::move(call.rsp.ticket);  // the one before may be of no use any more
    co_return false;
  }
  const EnumServerError answer = RemoteErrorOf(call)->serr;
  co_return answer == EnumServerError::PLAYER_REMOVED || answer == EnumServerError::BAD_PLAYER;
}

Task<SaveRemoteResult> ServerAPI::SaveRemote(DataGame& new_state, DataGame& last_state, bool delta_save) {
  if (!use_server) co_return SaveRemoteResult{};
  const std::string ticket = co_await TryGetSessionTicket(false);
  // The player may have begun another game meanwhile, whose session this is.
  if (ticket.empty() || install.EXT_ID() != new_state.ext_id) co_return SaveRemoteResult{.rpc_error = NO_SERVER};

  RPC_SAVE_GAME call;
  call.req.ticket = ticket;
  call.req.delta_save = delta_save;
  if (!delta_save) {
    call.req.data = new_state;
    call.req.data.SetDirtyMaskDeep();
  } else if (!GetDiff(new_state, last_state, &call.req.data, &call.req.removed_ids)) {
    co_return SaveRemoteResult{};
  }
  if (!co_await gateway->Call(call)) co_return SaveRemoteResult{.rpc_error = ErrorOf(call)};
  const SaveRemoteResult result{.save_error = call.rsp.error, .conflict_ext_id = call.rsp.conflict_ext_id};
  if (!result.conflict_ext_id.empty()) OnDataConflict(result.conflict_ext_id, true);
  co_return result;
}

}  // namespace game
