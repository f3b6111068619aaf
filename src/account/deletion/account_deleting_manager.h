// AccountDeletingManager asks for the deletion of the player's account, and takes that back. The publisher's support
// opens a ticket with a period for second thoughts; a gateway keeps the requests, and so does the device.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "account/publisher_accounts.h"
#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/scene/object.h"
#include "net/feature_gateways.h"
#include "records/save/services.h"

namespace game {

class AppleSignIn;

using AccountDeletingAPI = FeatureAPI<Settings::ACCOUNT_DELETING_GATEWAY>;

class AccountDeletingManager {
 public:
  using GetStampCb = std::function<std::uint32_t()>;

  static constexpr const char* LOCAL_STORAGE_KEY = "account_deleting";
  static constexpr std::uint32_t DAY = 86'400;

  AccountDeletingManager(std::unique_ptr<AccountDeletingAPI> api, GetStampCb clock);
  void SetAppleSignIn(AppleSignIn* network);

  static bool IsUnlocked() { return Settings::ACCOUNT_DELETING_BUTTON_ENABLED; }
  bool HasActive() const { return GetActive().status == EnumAccountDeletingStatus::Started; }
  DataAccountDeleting GetActive() const;  // or an empty one
  bool HasActiveNoExpired() const { return HasActive() && GetActive().ftime > GetTime(); }
  std::int32_t GetRemainingDays() const;  // rounded up
  bool CheckFirstUI();                    // reminds of a deletion once in a run; whether it does now

  Task<bool> Sync();
  Task<bool> StartDeleting();  // if only the gateway has failed, the request stands and is sent with the next sync
  Task<bool> CancelDeleting();
  void SaveToLocal() const;
  void LoadFromLocal();
  void ForgetRequests();  // when another account takes this one's place, which they must not delete

 private:
  using Support = IAccountDeletionSupport;

  void SaveChange();
  Task<void> RevokeAppleIDAccess();
  Task<std::optional<Support::Ticket>> RequestAccountDeletionSupport();
  Task<bool> CancelAccountDeletionSupport(std::int64_t ticket_id);
  // AskSupport gives no answer where there is no support, or while it is being asked already.
  Task<std::optional<Support::Answer>> AskSupport(std::function<void(Support&, Support::Done)> ask);
  Task<bool> SendRequestToServer(DataAccountDeleting info);

  const std::unique_ptr<AccountDeletingAPI> api;
  const GetStampCb GetTime;
  Ref<AppleSignIn> apple_sign_in;
  std::vector<DataAccountDeleting> list;
  std::shared_ptr<const bool> list_version = std::make_shared<const bool>();  // an answer about an older one is void
  std::shared_ptr<std::optional<Support::Answer>> request;                    // the latest to the support
  bool showed_first_screen = false;
};

}  // namespace game
