// These interfaces are what the save and the client of the servers ask of each other.
#pragma once

#include <optional>
#include <string>

#include "engine/base/task.h"
#include "records/net/remote_error.h"

namespace game {

struct DataGame;

// IServerInstallation tells who the player is to the servers, as the save on this device knows it.
class IServerInstallation {
 public:
  virtual ~IServerInstallation() = default;
  virtual std::string EXT_ID() const = 0;  // empty while the player has no account there
  virtual std::string CLIENT_VERSION() const = 0;
  virtual bool IsAttachedToServer() const = 0;
  virtual void AttachToServer(std::uint32_t player_id, std::string ext_id, std::uint32_t reg_time) = 0;
};

struct SaveRemoteResult {
  std::optional<RemoteError> rpc_error;
  RpcErrorSaveGame save_error = RpcErrorSaveGame::NONE;
  std::string conflict_ext_id;  // the account that owns the server's copy, when it is another

  bool IsOk() const { return !rpc_error && save_error == RpcErrorSaveGame::NONE; }
  // IsUncertain means that no server has said whether it took the save.
  bool IsUncertain() const { return rpc_error && rpc_error->serr == EnumServerError::NONE; }
  std::string ToString() const;
};

// ICloudSave keeps the player's state at the servers.
class ICloudSave {
 public:
  virtual ~ICloudSave() = default;
  // SaveRemote sends the whole state, or with `delta_save` what differs from the one that the servers acknowledged
  // last. Both states must live as long as the task; their tables may be put in another order.
  virtual Task<SaveRemoteResult> SaveRemote(DataGame& new_state, DataGame& last_state, bool delta_save) = 0;
};

}  // namespace game
