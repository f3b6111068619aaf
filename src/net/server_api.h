// ServerAPI speaks to the main gateway: it logs the player in, keeps the session's ticket for every call that needs
// one, and offers what accounts need. With the server off, what the game can't do without succeeds here.
//
// It outlives the calls that are made through it.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/base/event.h"
#include "engine/base/task.h"
#include "net/http_client.h"
#include "records/save/state.h"
#include "save/cloud_save.h"

namespace game {

struct AddIdentityResult {
  std::optional<RemoteError> rpc_error;
  RpcErrorAddIdentity add_error = RpcErrorAddIdentity::NONE;
  std::uint32_t conflict_player_id = 0;  // who has this identity already

  bool IsOk() const { return !rpc_error && add_error == RpcErrorAddIdentity::NONE; }
  bool IsConflict() const { return add_error == RpcErrorAddIdentity::EXISTS; }
  std::string ToString() const;
};

class ServerAPI : public ICloudSave {
 public:
  static constexpr const char* FAKE_EXT_ID = "unk:000";  // given out when the server is off
  static constexpr const char* FAKE_SERVER_TICKET = "offline";
  static constexpr std::uint32_t FAKE_PLAYER_ID = 1;

  enum class VersionCheckResult : std::int32_t { OK = 0, Error = 1, UpdateRecommended = 2 };

  struct CreatePlayerResult {
    std::optional<RemoteError> rpc_error;
    std::string ext_id;
    std::uint32_t player_id = 0;
    std::uint32_t reg_time = 0;

    bool IsOk() const { return !rpc_error; }
  };
  struct IdentityResult {
    std::optional<RemoteError> rpc_error;
    std::uint32_t player_id = 0;
    bool is_forced = false;
    std::uint32_t level = 0;
    std::int64_t coins = 0;
    std::uint32_t last_online = 0;

    bool IsOk() const { return !rpc_error; }
    bool IsValid() const { return player_id != 0; }
    bool IsEmptyProfile() const { return level <= 1 && coins == 0; }
    std::string ToString() const;
  };
  struct RestorePlayerResult {
    std::optional<RemoteError> rpc_error;
    RpcErrorRestoreGame restore_error = RpcErrorRestoreGame::NONE;
    DataGame restored;

    bool IsOk() const { return !rpc_error && restore_error == RpcErrorRestoreGame::NONE; }
    std::string ToString() const;
  };
  using AddIdentityResult = game::AddIdentityResult;
  struct SaveConflictResult {
    std::optional<RemoteError> rpc_error;
    std::string conflict_ext_id;

    bool IsConflict() const { return !conflict_ext_id.empty(); }
    std::string ToString() const;
  };
  using SaveRemoteResult = game::SaveRemoteResult;

  ServerAPI(IServerInstallation& install, std::unique_ptr<HttpClient> client, bool use_server);
  ~ServerAPI() override;

  bool HasActiveSession() const { return !session_ticket.empty(); }
  // TryGetSessionTicket gives an empty text when no ticket could be had. Whoever asks while a login is under way gets
  // its ticket.
  Task<std::string> TryGetSessionTicket(bool auto_create_player);
  Task<void> ResetSession();  // the next call that needs a ticket logs in again

  Task<VersionCheckResult> CheckClientVersion();
  Task<IdentityResult> TryGetIdentity(EnumClientIdentity id_type, std::string id);
  Task<RestorePlayerResult> TryRestorePlayer(bool keep_my_data, EnumClientIdentity id_type, std::string id);
  Task<AddIdentityResult> TryAddIdentity(EnumClientIdentity id_type, std::string id, bool auto_create_player);
  Task<SaveConflictResult> CheckSaveConflict();
  // IsPlayerRemoved logs in once more, and is true only if the servers say again that they don't know the player.
  Task<bool> IsPlayerRemoved();
  Task<SaveRemoteResult> SaveRemote(DataGame& new_state, DataGame& last_state, bool delta_save) override;

  // `Call` sends any call of the main gateway; see HttpClient::Call. It fills in the ticket where the request has a
  // place for it.
  Task<bool> Call(IRpc& call, double timeout = HttpClient::CALL_TIMEOUT_SEC);

  // OnDataConflict tells that the cloud save belongs to another account, and whether the player may keep the data of
  // this device.
  Event<const std::string&, bool> OnDataConflict;

  // `billing_currency` and `country_code` are facts of the player's store account, for the creation of an account; they
  // are empty while unknown.
  std::function<std::string()> billing_currency, country_code;

  HttpClient& client() const { return *gateway; }
  const bool use_server;

 private:
  Task<void> FetchSessionTicket(bool auto_create_player);
  Task<CreatePlayerResult> TryCreatePlayer();
  Task<std::string> DoLogin();
  bool HasAccount() const;
  bool getting_session() const { return !fetching.IsDone(); }

  IServerInstallation& install;
  const std::unique_ptr<HttpClient> gateway;
  std::string session_ticket;
  Task<void> fetching;
};

// CallWithTicket puts the ticket of the main session where the request has a place for it, then sends. Every client of
// a gateway calls this way.
Task<bool> CallWithTicket(ServerAPI& server_api, HttpClient& client, bool use_server, IRpc& call, double timeout);

}  // namespace game
