// Account transfer codes carry a player's progress from one device to another: the old device asks for a code, the new
// one takes it, and the game that the code belongs to is restored there.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "core/pref.h"
#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "net/server_api.h"

namespace game {

class AccountTransferCodes {
 public:
  enum class RestoreStatus : std::int32_t {
    OK = 0,
    CodeInvalidFormat = 1,
    CodeNotFound = 2,
    CodeAlreadyRedeemed = 3,
    CodeAlreadyRedeemedByMe = 4,
    NoIdentityConflict = 5,
    NetworkError = 6,
    InternalServerError = 7,
  };
  struct RestoreResult {
    RestoreStatus status = RestoreStatus::OK;
    std::uint32_t restored_player_id = 0;

    bool IsOK() const { return status == RestoreStatus::OK; }
  };

  explicit AccountTransferCodes(ServerAPI& api) : api(api) {}

  Task<std::string> RequestCode();  // empty when none could be had
  Task<RestoreResult> TryRestoreByCode(std::string code);
  static Task<void> RedeemCode(std::string code);  // it works no more

  static bool IsLikelyTransferCode(std::string_view text);
  static std::string GetErrorDescription(RestoreStatus status);
  static bool ShouldShowInSettings();
  static bool ShouldShowOnUpdate();

  inline static PrefToggle debug_force_allow_codes{"PartnershipFeatures_account_transfer_codes_force_enable"};

 private:
  // FindOwner offers the code as an identity of this player: the answer shows whose it is.
  static Task<AddIdentityResult> FindOwner(ServerAPI& api, std::string code);

  ServerAPI& api;
};

}  // namespace game
