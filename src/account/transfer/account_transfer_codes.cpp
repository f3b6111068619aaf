/*
 * Obtains a transfer code for the player on one device and turns such a code back into an account
 * on another. The giving side has the servers make a code and then registers it as an identity of
 * the player. The restoring side offers the same code as its own identity and learns the owner
 * from the conflict that comes back. A restore goes through the format check, the lookup, the
 * identity check and the game loop in this order, and it redeems the code from a callback once the
 * game loop reports success.
 */
#include "account/transfer/account_transfer_codes.h"

#include <algorithm>
#include <memory>

#include "analytics/stats_util.h"
#include "common/g.h"
#include "common/game_loop.h"
#include "common/l.h"
#include "common/settings.h"
#include "core/log.h"
#include "core/text/text.h"
#include "records/net/account_calls.h"
#include "records/net/remote_error.h"

namespace game {
namespace {

constexpr double TIMEOUT = 3;
// This counts the first try too, and it applies to FindOwner alone; the other calls are made once.
constexpr int ATTEMPTS = 3;

// The text is joined on first use and kept. Its length and its number of dashes serve as the
// measure for a typed code; the other characters of the pattern aren't compared.
const std::string& FullPattern() {
  static const std::string pattern =
      std::string(Settings::ACCOUNT_TRANSFER_CODE_PREFIX) + Settings::ACCOUNT_TRANSFER_CODE_PATTERN;
  return pattern;
}

void LogFailure(IRpc& call) {
  // A call can fail without a remote error to show, and then a question mark is logged.
  const RemoteError* const error = RemoteErrorOf(call);
  Log::Error(Format("{0} error: {1}", {call.getName(), error ? error->ToString() : std::string("?")}));
}

// A restore that has come to nothing leaves the code good for another try.
Task<void> RedeemIf(bool is_restored, std::string code) {
  if (is_restored) co_await AccountTransferCodes::RedeemCode(code);
}

}  // namespace

// IsLikelyTransferCode counts the dashes, wherever they are.
bool AccountTransferCodes::IsLikelyTransferCode(std::string_view text) {
  if (!text.starts_with(Settings::ACCOUNT_TRANSFER_CODE_PREFIX) || text.size() != FullPattern().size()) return false;
  if (std::ranges::count(text, '-') != std::ranges::count(FullPattern(), '-')) return false;
  // Lower-case letters fail here, since TryRestoreByCode trims the text but doesn't change its
  // case.
  return std::ranges::all_of(text, [](char c) { return c == '-' || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9'); });
}

bool AccountTransferCodes::ShouldShowInSettings() {
  return debug_force_allow_codes.IsSet() || Settings::ACCOUNT_TRANSFER_CODE_SHOW_IN_SETTINGS;
}

bool AccountTransferCodes::ShouldShowOnUpdate() {
  return debug_force_allow_codes.IsSet() || Settings::ACCOUNT_TRANSFER_CODE_SHOW_ON_UPDATE;
}

// The code is given out once the servers know it as an identity of this player: the other device runs into that.
Task<std::string> AccountTransferCodes::RequestCode() {
  ServerAPI& api = this->api;  // a restart takes this object away
  RPC_ACCOUNT_TRANSFER_CODE_REQUEST call;
  if (!co_await api.Call(call, TIMEOUT)) {
    LogFailure(call);
    co_return std::string();
  }
  const std::string code = call.rsp.account_transfer_code;
  const auto added = co_await api.TryAddIdentity(EnumClientIdentity::ACCOUNT_TRANSFER_CODE, code, false);
  // Any other outcome, a conflict included, drops the code that the servers have just made, and
  // the caller gets the empty string.
  if (added.IsOk()) co_return code;
  Log::Error(Format("Error adding transfer code as identity: '{0}'", {added.ToString()}));
  co_return std::string();
}

// A conflict is the answer hoped for and ends the loop at once, as does a reply without an RPC
// error. After error, error, conflict the third result is returned; after three errors the last
// one is, with its rpc_error still set for the caller.
Task<AddIdentityResult> AccountTransferCodes::FindOwner(ServerAPI& api, std::string code) {
  AddIdentityResult result;
  for (int attempt = 0; attempt < ATTEMPTS; ++attempt) {
    result = co_await api.TryAddIdentity(EnumClientIdentity::ACCOUNT_TRANSFER_CODE, code, false);
    if (result.IsConflict() || !result.rpc_error) break;
  }
  co_return result;
}

Task<AccountTransferCodes::RestoreResult> AccountTransferCodes::TryRestoreByCode(std::string code) {
  using enum RestoreStatus;
  ServerAPI& api = this->api;  // a restart takes this object away
  // The lookup, the identity check and the redeeming below all use the trimmed text.
  code = Trim(code);
  if (!IsLikelyTransferCode(code)) {
    Log::Error("String doesn't look like an account transfer code");
    co_return RestoreResult{CodeInvalidFormat};
  }
  RPC_ACCOUNT_TRANSFER_CODE_LOOKUP lookup;
  lookup.req.account_transfer_code = code;
  co_await api.Call(lookup, TIMEOUT);
  if (const RemoteError* const error = RemoteErrorOf(lookup)) {
    LogFailure(lookup);
    co_return RestoreResult{error->rerr == EnumRpcError::NET_ERROR ? NetworkError : InternalServerError};
  }
  const std::uint32_t owner = lookup.rsp.player_id;
  if (lookup.rsp.status == EnumAccountTransferCodeState::NotFound) co_return RestoreResult{CodeNotFound};
  if (lookup.rsp.status == EnumAccountTransferCodeState::Redeemed)
    co_return RestoreResult{owner == StatsUtil::GetInGamePlayerId() ? CodeAlreadyRedeemedByMe : CodeAlreadyRedeemed};

  const AddIdentityResult identity = co_await FindOwner(api, code);
  // Success here means a conflict, which shows that another account holds the code. Without one
  // there is either an RPC error or no other account to restore.
  if (!identity.IsConflict()) {
    if (identity.rpc_error) co_return RestoreResult{NetworkError};
    Log::Error("No identity conflict detected with the transfer code");
    co_return RestoreResult{NoIdentityConflict};
  }
  // The lookup and the conflict must name the same player before the game is replaced. If they say
  // 41 and 52, the restore stops here.
  if (identity.conflict_player_id != owner) {
    Log::Error(Format("Player id mismatch between code owner {0} and identity owned {1}.",
                      {std::to_string(owner), std::to_string(identity.conflict_player_id)}));
    co_return RestoreResult{CodeAlreadyRedeemed};
  }
  // The callback and this coroutine share the flag. It starts as false, so a restore that ends
  // without calling the callback counts as failed.
  const auto is_restored = std::make_shared<bool>(false);
  const GameLoop::GameRestorePreparations redeem = [code, is_restored](bool is_done) {
    *is_restored = is_done;
    return RedeemIf(is_done, code);
  };
  co_await G::self->game_loop->TryRestoreGame(EnumClientIdentity::ACCOUNT_TRANSFER_CODE, code, true, nullptr, redeem);
  co_return *is_restored ? RestoreResult{OK, owner} : RestoreResult{NetworkError};
}

// It is static and takes the API from G::self when called, because the object that began the
// restore may be gone after a restart.
Task<void> AccountTransferCodes::RedeemCode(std::string code) {
  RPC_ACCOUNT_TRANSFER_CODE_REDEEM call;
  call.req.account_transfer_code = code;
  if (!co_await G::self->server_api->Call(call, TIMEOUT)) LogFailure(call);
}

std::string AccountTransferCodes::GetErrorDescription(RestoreStatus status) {
  switch (status) {
    case RestoreStatus::CodeInvalidFormat:
      return L::T(
          "This doesn't look like a valid Brellwick secret code. Please enter (or paste) the exact code from the "
          "previous version of the game.");
    case RestoreStatus::CodeNotFound:
      return L::T("Code not found. Go to the previous version of Brellwick to get a valid secret code.");
    case RestoreStatus::CodeAlreadyRedeemed:
      return L::T(
          "Looks like this code has already been used. Go to the previous version of Brellwick to get another one. "
          "Don't share it with anyone.");
    case RestoreStatus::CodeAlreadyRedeemedByMe:
      return L::T("You have already successfully restored your progress using this code.");
    case RestoreStatus::NoIdentityConflict:
      return L::T(
          "No other accounts found with this secret code. Looks like you've already restored your progress. Contact "
          "support if this seems wrong.");
    case RestoreStatus::NetworkError:
      return L::T("A network occured. Please make sure you have a stable Internet connection and try again.");
    case RestoreStatus::InternalServerError: return L::T("An error occured on our server. Please try again later.");
    case RestoreStatus::OK: break;
  }
  return {};
}

}  // namespace game
