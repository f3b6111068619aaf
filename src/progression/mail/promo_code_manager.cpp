/*
 * Each code has one row, and its status drives the work. ProcessPromocode sets it to PENDING, Tick
 * picks a row and hands its code to the API, and OnCodeRedeemed writes the answer back and lets
 * the next request start. The reward has a state of its own in the same row, which
 * MarkRewardClaimed moves to CLAIMED. Rows are saved and loaded, while the list of unanswered
 * codes lives in memory only.
 */
#include "progression/mail/promo_code_manager.h"

#include <algorithm>
#include <utility>

#include "assets/files/hash.h"
#include "records/save/state.h"

namespace game {

UAPromoCodeManager::UAPromoCodeManager(std::unique_ptr<IUAPromoCodeAPI> promo_code_api,
                                       std::function<std::uint32_t()> GetTimeStamp)
    : promo_code_api(std::move(promo_code_api)), GetTimeStamp(std::move(GetTimeStamp)) {}

void UAPromoCodeManager::ProcessPromocode(const std::string& code) {
  LookupOrCreate(code).status = EnumPromoCodeStatus::PENDING;
  if (!std::ranges::count(unanswered, code)) unanswered.push_back(code);
}

void UAPromoCodeManager::Tick() {
  if (code_being_redeemed) return;
  // Filled before the call to Redeem, because an API that answers at once clears it from inside
  // that call.
  code_being_redeemed = FindFirstPendingCode();
  if (!code_being_redeemed) return;
  promo_code_api->Redeem(*code_being_redeemed,
                         [this](const DataPromoCodeResponse& response) { OnCodeRedeemed(response); });
}

// A stamp that lies ahead is from before the clock was set right.
std::optional<std::string> UAPromoCodeManager::FindFirstPendingCode() const {
  const std::uint32_t now = GetTimeStamp();
  // New codes go first, so they never wait behind retries.
  for (const DataPromoCode& row : codes)
    if (row.status == EnumPromoCodeStatus::PENDING) return row.code;
  for (const DataPromoCode& row : codes) {
    if (row.status != EnumPromoCodeStatus::ERR_SYSTEM) continue;
    // With now at 1000, a stamp of 940 is due (60 seconds), 941 is not yet (59), and 1200 is due
    // at once.
    if (row.redeem_stamp > now || now - row.redeem_stamp >= retry_timeout_sec) return row.code;
  }
  return std::nullopt;
}

// An error leaves the reward as it is: claimed, waiting, or none. A reward that was claimed is not given again.
void UAPromoCodeManager::OnCodeRedeemed(const DataPromoCodeResponse& response) {
  DataPromoCode& row = LookupOrCreate(response.code);
  row.status = response.status;
  row.redeem_stamp = GetTimeStamp();
  const bool is_claimed = row.reward_state == EnumPromoCodeRewardState::CLAIMED;
  if (response.status == EnumPromoCodeStatus::OK_REDEEMED && !is_claimed) {
    row.reward_state = EnumPromoCodeRewardState::PENDING;
    row.reward_id = response.reward_id;
    row.reward_amount = response.reward_amount;
    row.message_id = response.message_id;
    row.reward_claim_stamp = 0;
  }
  // The row is complete and the slot free before OnRedeemed fires, so a listener that saves gets
  // the new reward.
  code_being_redeemed.reset();
  // After ERR_SYSTEM the code stays listed, since it will be tried again.
  if (response.status != EnumPromoCodeStatus::ERR_SYSTEM) std::erase(unanswered, response.code);
  if (response.status == EnumPromoCodeStatus::OK_REDEEMED) OnRedeemed();
}

bool UAPromoCodeManager::IsRewardWaiting(const std::string& code) const {
  const auto row = std::ranges::find(codes, code, &DataPromoCode::code);
  return row != codes.end() && row->reward_state == EnumPromoCodeRewardState::PENDING;
}

void UAPromoCodeManager::MarkRewardClaimed(const std::string& code) {
  DataPromoCode* const row = FindExisting(code);
  if (!row) return;
  row->reward_state = EnumPromoCodeRewardState::CLAIMED;
  row->reward_claim_stamp = GetTimeStamp();
}

// The pointer leads into the vector and holds only until a row is added.
DataPromoCode* UAPromoCodeManager::FindExisting(const std::string& code) {
  const auto row = std::ranges::find(codes, code, &DataPromoCode::code);
  return row == codes.end() ? nullptr : &*row;
}

DataPromoCode& UAPromoCodeManager::CreateNew(const std::string& code) {
  DataPromoCode& row = codes.emplace_back();
  // Lookups compare the code itself, so two codes with the same checksum still keep separate rows.
  row.id = Hash::CRC32(code);
  row.code = code;
  row.status = EnumPromoCodeStatus::PENDING;
  return row;
}

DataPromoCode& UAPromoCodeManager::LookupOrCreate(const std::string& code) {
  DataPromoCode* const row = FindExisting(code);
  return row ? *row : CreateNew(code);
}

// A link may have come before the save was loaded.
void UAPromoCodeManager::Load(DataGame& state) {
  for (const DataPromoCode& saved : state.promo_codes) {
    if (DataPromoCode* const queued = FindExisting(saved.code)) {
      *queued = saved;
      // The saved row brings back its reward state, so a claimed reward stays claimed, while
      // PENDING keeps the newly followed link in the queue.
      queued->status = EnumPromoCodeStatus::PENDING;
    } else {
      codes.push_back(saved);
    }
  }
}

void UAPromoCodeManager::Save(DataGame& state) {
  state.promo_codes = codes;
}

}  // namespace game
