#include "account/deletion/account_deleting_manager.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "account/deletion/ui_account_deleting.h"
#include "account/sign_in/sign_in.h"
#include "engine/device/preferences.h"
#include "records/autogen_bundle.h"
#include "records/local/account_deletion.h"
#include "records/meta_data.h"
#include "records/net/service_calls.h"
#include "ui/ui.h"

namespace game {
namespace {

std::uint32_t WholeSeconds(double seconds) {
  return seconds > 0 ? std::uint32_t(std::min<double>(seconds, std::numeric_limits<std::uint32_t>::max())) : 0;
}

DataAccountDeleting FullyChanged(DataAccountDeleting request) {
  MarkDirtyDeep(request);
  return request;
}

// IsGoneAlready means that the support knows of nothing that is left to cancel.
bool IsGoneAlready(const PublisherError& error) {
  return error.Code == 1023 ||
         (error.Code == 1020 && error.Description.find("Virtual user not found") != std::string::npos);
}

}  // namespace

// The manager loads at once, or a save before the first sync would forget a request that the gateway has not heard of.
AccountDeletingManager::AccountDeletingManager(std::unique_ptr<AccountDeletingAPI> api, GetStampCb clock)
    : api(std::move(api)), GetTime(std::move(clock)) {
  LoadFromLocal();
}

void AccountDeletingManager::SetAppleSignIn(AppleSignIn* network) {
  apple_sign_in = network;
}

DataAccountDeleting AccountDeletingManager::GetActive() const {
  const auto active = std::ranges::find(list, EnumAccountDeletingStatus::Started, &DataAccountDeleting::status);
  return active == list.end() ? DataAccountDeleting{} : *active;
}

std::int32_t AccountDeletingManager::GetRemainingDays() const {
  if (!HasActiveNoExpired()) return 0;
  return std::int32_t(std::ceil(float(GetActive().ftime - GetTime()) / float(DAY)));
}

bool AccountDeletingManager::CheckFirstUI() {
  if (showed_first_screen || !IsUnlocked() || !HasActiveNoExpired()) return false;
  showed_first_screen = true;
  UI::OpenAsync<UIAccountDeletingLast>().Forget();
  return true;
}

Task<bool> AccountDeletingManager::Sync() {
  LoadFromLocal();
  RPC_ACCOUNT_DELETING_SYNC call;
  for (const DataAccountDeleting& known : list) call.req.list.push_back(FullyChanged(known));
  const std::weak_ptr asked_about = list_version;
  const bool has_answer = co_await api->Call(call);
  if (!has_answer || asked_about.expired()) co_return false;
  list = call.rsp.list;
  co_return true;
}

// The support may answer when another account has taken this one's place: its ticket is none of that account's.
Task<bool> AccountDeletingManager::StartDeleting() {
  if (HasActive()) co_return false;
  const std::weak_ptr asked_about = list_version;
  co_await RevokeAppleIDAccess();
  if (asked_about.expired()) co_return false;
  const std::optional<Support::Ticket> ticket = co_await RequestAccountDeletionSupport();
  if (!ticket || asked_about.expired()) co_return false;
  DataAccountDeleting info;
  info.support_ticket_id = std::uint32_t(ticket->id);
  info.status = EnumAccountDeletingStatus::Started;
  info.stime = WholeSeconds(ticket->created_at);
  info.ftime = WholeSeconds(ticket->cancel_until);
  list.push_back(info);
  showed_first_screen = true;
  SaveChange();
  co_return co_await SendRequestToServer(info);
}

Task<bool> AccountDeletingManager::SendRequestToServer(DataAccountDeleting info) {
  RPC_ACCOUNT_DELETING_START call;
  call.req.info = FullyChanged(info);
  co_return co_await api->Call(call);
}

// The device forgets the request at once: the next sync would bring it back to the gateway.
Task<bool> AccountDeletingManager::CancelDeleting() {
  if (!HasActive()) co_return false;
  DataAccountDeleting info = GetActive();
  const std::weak_ptr asked_about = list_version;
  if (!co_await CancelAccountDeletionSupport(info.support_ticket_id) || asked_about.expired()) co_return false;
  info.status = EnumAccountDeletingStatus::Canceled;
  RPC_ACCOUNT_DELETING_CANCEL call;
  call.req.info = FullyChanged(info);
  list.clear();
  SaveChange();
  co_return co_await api->Call(call);
}

Task<void> AccountDeletingManager::RevokeAppleIDAccess() {
  if (auto* revocable = dynamic_cast<IAppleSignInRevocable*>(apple_sign_in.Get()))
    co_await revocable->RevokeAppleIDAccess();
}

Task<std::optional<IAccountDeletionSupport::Ticket>> AccountDeletingManager::RequestAccountDeletionSupport() {
  const auto ask = [](Support& support, Support::Done done) { support.RequestAccountDeletion(std::move(done)); };
  const auto answer = co_await AskSupport(ask);
  if (!answer || answer->error) co_return std::nullopt;
  co_return answer->ticket;
}

Task<bool> AccountDeletingManager::CancelAccountDeletionSupport(std::int64_t ticket_id) {
  const auto ask = [ticket_id](Support& support, Support::Done done) {
    support.CancelAccountDeletion(ticket_id, std::move(done));
  };
  const auto answer = co_await AskSupport(ask);
  co_return answer && (!answer->error || IsGoneAlready(*answer->error));
}

Task<std::optional<IAccountDeletionSupport::Answer>> AccountDeletingManager::AskSupport(
    std::function<void(Support&, Support::Done)> ask) {
  const bool is_in_flight = request && !*request;
  if (!PublisherAccounts::deletion || is_in_flight) co_return std::nullopt;
  const auto answer = request = std::make_shared<std::optional<Support::Answer>>();
  ask(*PublisherAccounts::deletion, [answer](Support::Answer given) { *answer = std::move(given); });
  while (!*answer) co_await NextFrame{};
  co_return *answer;
}

void AccountDeletingManager::SaveToLocal() const {
  AccountDeletingLocalData data;
  data.list = list;
  std::string text;
  if (MetaData::SaveText(data, text) == MetaIoError::NONE) Preferences::Get().SetString(LOCAL_STORAGE_KEY, text);
}

void AccountDeletingManager::SaveChange() {
  list_version = std::make_shared<const bool>();
  SaveToLocal();
  Preferences::Get().Flush();
}

void AccountDeletingManager::ForgetRequests() {
  list.clear();
  SaveChange();
}

void AccountDeletingManager::LoadFromLocal() {
  const std::string text = Preferences::Get().GetString(LOCAL_STORAGE_KEY, "");
  AccountDeletingLocalData data;
  if (!text.empty() && MetaData::LoadText(data, AutogenBundle::createById, text) == MetaIoError::NONE)
    list = std::move(data.list);
}

}  // namespace game
